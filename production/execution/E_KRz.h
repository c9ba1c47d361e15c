#pragma once

#include "C_KRz.h"
#include "framework/editors/TEData.h"

/// One work-execution card: its positions, what was settled on each, and the hours that came from the time clocks.
class TEKRz : public TEData
{
    Q_OBJECT
public:
    explicit TEKRz(TShellEKRzNg &card);

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;

private:
    void AddCommands();
    QString StateText() const;
    void ReadDetails(const QVariant &position = {});
    void ShowLogOfPosition();
    void Reload(const QString &card);
    void Search();
    void Settle(const QString &key, int sign, int level);
    void SetPool();
    QString PositionId() const;

    TShellEKRzNg &FCard;
    TClientDataSetBrowseShell FLog, FImported;
};
