#pragma once

#include "C_TOBFillTowrNg.h"
#include "framework/editors/TEData.h"

class TFRWizardRows;

/// Gives the details of a sub-order their goods cards: a page each for the groups that no card fits, that several fit,
/// and that have theirs.
class TETobFillTowrNg : public TEData
{
    Q_OBJECT
public:
    explicit TETobFillTowrNg(TShellTOBFillTowrNg &groups);

protected:
    void Describe(TEditorPages &pages) override;
    bool CanNavigate(TNavigate) const override { return false; }
    void DoPresent(int kind) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

private:
    TFRWizardRows *NewGroupList(int number, const QString &filter, const QString &emptyText);
    void LoadDetails();
    void ChooseGoods();

    TShellTOBFillTowrNg &FGroups;
    TFRWizardRows *const FNone, *const FSeveral, *const FOne, *const FDetails;
};
