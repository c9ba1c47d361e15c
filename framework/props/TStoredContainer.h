#pragma once

#include "PublishedProps.h"
#include "TProfileStored.h"

/// The settings of several components in one profile, or a text of any kind.
class TStoredContainer : public TProfileStored
{
public:
    using TProfileStored::TProfileStored;

    QString GetPropsText() override { return FText; }
    void SetPropsText(const QString &text) override { FText = text; }

    /// Keeps what the component publishes, in place of what was kept of it before.
    void StoreComponent(const TPublished &component);
    /// Gives it back, to the component that was kept under the name (its own when empty).
    void RestoreComponent(const TPublished &component, const QString &name = {});

private:
    QString FText;
};
