#pragma once

#include "shell/window/TMainWindow.h"

/// A second main window for those who live in the CRM: its places alone, beside the rest of the program.
class TFCRM2SubMain : public TMainWindow
{
    Q_OBJECT
public:
    TFCRM2SubMain();

    bool IsOffered(int sysId) const override;
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    QString CaptionOf(const TAppNode &node) const override;
    QList<int> PanePlaces() const override;
    void RightsChanged() override;
    void UpdateCaption() override;

private:
    void BuildMenus();
};

/// Made when the user first wants it.
void ShowCRMMainWindow();
