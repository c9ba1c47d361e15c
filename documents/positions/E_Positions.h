#pragma once

#include <QTimer>

#include "G_OppoZmpo.h"
#include "framework/editors/TEData.h"

class TFRDP;
class TGridList;
class TPositionKeys;
struct TCellParams;

/// What all windows have in common in which positions are typed, whoever keeps them: the table with its keys, the
/// panels about the goods, and the commands for one position. Its derived classes say what becomes of many, and of a
/// change.
class TEPositions : public TEData
{
    Q_OBJECT
public:
    ~TEPositions() override;
    bool CloseQuery() override;

protected:
    /// The columns are names with ";" between.
    TEPositions(const QString &name, std::unique_ptr<TGUI_EOppoZmpo> position, const QString &columns);

    /// Deletes the current position.
    virtual void DeletePosition() = 0;
    /// Where nothing is left of a single one he is asked, as in other tables.
    virtual bool ConfirmDeletion() const { return true; }
    virtual void DeleteZeroPositions() = 0;
    /// Whether there is stock for all.
    virtual void CheckDeficit() = 0;
    /// Positions of quantity 0 that the user is asked about when he leaves.
    virtual int CountForgottenPositions() const = 0;

    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;
    void UpdateCaption() override;
    void DoNew() override;
    void keyPressEvent(QKeyEvent *event) override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

    virtual void SetUpGrid();
    void ShowPersons();
    /// To be run when a position has been posted and its price is known.
    void PositionPosted();
    void JudgePrice();
    virtual void FollowPosts();
    virtual void LockColumns();
    virtual void Paint(TCellParams &cell) const;

    TGridList &GL() const;
    const TDocKindRec &Kind() const { return FPosition.Kind(); }
    bool IsStockTaking() const;
    bool IsDeliveryDifference() const;

    /// For the current position, with what was being typed into it taken over.
    TCommand OfPosition(TCommand command);
    /// What was being typed is posted before, and the symbol typed behind it begins another position.
    void BetweenPositions(const std::function<void()> &work);
    /// For all positions, when there are any.
    void AddForAll(TCommand command, QMenu *menu);
    void AddGoodsCommands();
    void AddPositionCommands();
    void AddPriceCommands();
    void AddOrderCommands();
    /// What a collector, a file or a terminal has gathered becomes positions.
    void AddImportCommands();
    void AddViewCommands();
    /// Until the window is closed, a text typed into the field is given to the handler.
    void TakeTextsOf(const QString &field, const std::function<void(const QString &text)> &handler);
    /// For a field that gives the position its quantity.
    void TakeQuantitiesOf(const QString &field, const std::function<void(const QString &text)> &handler);

private:
    const std::unique_ptr<TGUI_EOppoZmpo> FOwnPosition;

protected:
    TGUI_EOppoZmpo &FPosition = *FOwnPosition;
    std::unique_ptr<TPositionKeys> FKeys;

private:
    TFormElement PositionTerms();
    TFormElement AboutGoods();
    QWidget *GoodsPanels();
    QString ContractorText() const;
    QString SumsText() const;
    void DescribeColumn(TElementProps &column);
    void PositionChanged(const TField *field);
    void CountTyped(const QString &text);
    TDecimal WholeUnitsIn(const TField &field, const QString &text);
    void CopyValue();
    void SaveLook();

    QString FColumns;
    const bool FLeavesSomeOut; // a delivery note's, which the invoice gives back
    std::unique_ptr<TUpodobania> FLook;
    TFRDP *FPanels = nullptr;
    std::map<QString, std::function<void(TField *, const QString &)>> FTakenFields; // and who has taken them before
    QString FBeginsOn;                                                              // the GUID of a position
    QTimer FSumsChanged; // one change of a position brings many
    bool FPriceChanged = false, FMayRaiseLimit = true;
    bool FShowsPanels, FShowsSums = true, FShowsTerms = true;
    bool FHasOrders = false, FShowsOrders = true;
};

/// A window for the positions of an open document saves nothing itself, so no command of it may say so.
void RenameSaveCommands(TEData &window);
