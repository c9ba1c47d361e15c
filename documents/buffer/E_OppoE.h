#pragma once

#include "documents/positions/E_Positions.h"

class TDOpngE;
class TFRGV_po_grup_e;
struct TDiscountChange;

/// The window in which the positions of a document in the server's buffer are typed. A position lies on the server as
/// soon as it is left, and the server gives it its price and its values; whatever concerns many positions it does by
/// itself.
class TEOppoE : public TEPositions
{
    Q_OBJECT
public:
    TEOppoE(TDOpngE &module, const std::function<void()> &chooseContractor);

    /// Nothing waits here to be kept.
    bool HasChanges() const override;

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void SetUpGrid() override;
    void FollowPosts() override;
    void LockColumns() override;
    void Paint(TCellParams &cell) const override;
    bool ConfirmDeletion() const override;
    void DeletePosition() override;
    void DeleteZeroPositions() override;
    void CheckDeficit() override;
    int CountForgottenPositions() const override;

private:
    void AddTaggedCommands();
    void DeleteTagged(bool tagged);
    void AddRowCommands();
    void AddPieceCommands();
    /// Has the server do it to the ticked positions, with "1" to all. Some actions name a column there.
    void RunForTagged(const QString &action, const QString &value = {}, const QString &target = {});
    void RunFor(const QVariantList &ticked, const QString &action, const QString &value = {},
                const QString &target = {});
    void ChangeDiscounts(const TDiscountChange &change);
    void SetPriceClass();
    void SetCategory(int column);
    void SplitPosition();
    void MakePieces();
    void ChoosePiece();
    void RemovePieces();
    /// The server has changed more than one row.
    void ReadAgain();
    void NumberAsShown();

    TDOpngE &FModule;
    TFRGV_po_grup_e *FGroups = nullptr;
};

/// Until the user returns to the header, whose contractor can be chosen here too.
void ShowOppoE(TDOpngE &module, const std::function<void()> &chooseContractor);
