#pragma once

#include "C_KartyPracy.h"
#include "framework/editors/TEData.h"

class TFRKartaPracy;
class TFRWizardRows;

/// A work card with its operations and the log of its hours. Nothing is typed here: it is settled, looked for and
/// deleted.
class TEKartyPracy : public TEData
{
    Q_OBJECT

public:
    explicit TEKartyPracy(TShellE_KartyPracy &card);

protected:
    void Describe(TEditorPages &pages) override;
    void BindShell() override;
    bool LocateKey(const QVariant &key) override;
    void UpdateCaption() override;
    void DoDelete() override { DeleteCard(); }

private:
    void LoadCard();
    void SettleCard();
    void SearchCard();
    void DeleteCard();

    TShellE_KartyPracy &FShellOfCard;
    TFRKartaPracy *const FFacts;
    TFRWizardRows *const FLog, *const FOperations;
};
