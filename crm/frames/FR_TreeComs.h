#pragma once

#include "crm/events/C_CommisionQueries.h"
#include "framework/lists/TFRGridView.h"

/// A plan, or any other event, with all that stands below it and the user sees, as a tree. An event dragged onto
/// another stands below that one from then on.
class TFRTreeComs : public TFRGridView
{
    Q_OBJECT
public:
    explicit TFRTreeComs(const QString &storedId);
    ~TFRTreeComs() override;

    /// Reads it.
    void SetRootGUID(const QString &root);
    const QString &RootGUID() const { return FRoot; }
    TShlComsTree &Rows() { return FRows; }

private:
    TShlComsTree FRows;
    QString FRoot;
};
