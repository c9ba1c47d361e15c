#pragma once

#include "framework/editors/TEData.h"

class TShlRachBankowe;

/// A contractor's bank accounts: their list, and below it the one that is being edited.
class TERachBankowe : public TEData
{
    Q_OBJECT
public:
    explicit TERachBankowe(TShlRachBankowe &accounts);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoNew() override;
    void DoDelete() override;

private:
    TFormElement BankFilter();
    void ShowAccountsOfBank();
    void NumberEntered();
    bool ChooseMissingBank();

    TShlRachBankowe &FAccounts;
    QString FBank; // whose accounts are shown; empty: all
    bool FShowsBanks = false;
};
