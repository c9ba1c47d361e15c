#pragma once

#include "C_Obun.h"
#include "framework/editors/TEData.h"

/// A deviation card: what departs from the documentation, and the work that this takes.
class TETOP_Obun : public TEData
{
    Q_OBJECT

public:
    explicit TETOP_Obun(TShellE_Obun &card);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void UpdateCaption() override;
    void DoDelete() override;

private:
    void AddCommands();
    void UpdateOperationColumns();
    void CopyOperations(bool all);
    void PasteOperations();
    void Mail();

    TShellE_Obun &FCard;
    TShellETOPZmPo_Obun &FOperations;
};
