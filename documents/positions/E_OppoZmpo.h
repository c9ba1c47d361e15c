#pragma once

#include "G_ManyPositions.h"
#include "G_OppoZmpo.h"
#include "framework/editors/TEData.h"

class TFRDP;
class TGridList;
class TPositionKeys;

/// The window in which the positions of a document or an order are typed. It only sets fields: the document works out
/// what follows from them, and the editor of its header saves it.
class TEOppoZmpo : public TEData
{
    Q_OBJECT
public:
    /// The columns are names with ";" between.
    TEOppoZmpo(TINgPoCOM &document, const QString &columns);
    ~TEOppoZmpo() override;

    /// Since the window was opened.
    bool HasChanges() const override;
    /// Takes back just those changes.
    void CancelUpdates() override;
    bool CloseQuery() override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;
    void UpdateCaption() override;
    void DoNew() override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

private:
    TGridList &GL() const;
    bool IsStockTaking() const;
    bool IsDeliveryDifference() const;

    void AddGoodsCommands();
    void AddPositionCommands();
    void AddDocumentCommands();
    void AddManyCommands();
    void AddOrderCommands();
    void AddViewCommands();
    /// For the current position, with what was being typed into it taken over.
    TCommand OfPosition(TCommand command);
    /// For all positions, when there are any: what was being typed is posted.
    void AddForAll(TCommand command, QMenu *menu);

    TFormElement PositionTerms();
    QWidget *GoodsPanels();
    QString ContractorText() const;
    QString SumsText() const;

    void SetUpGrid();
    void DescribeColumn(TElementProps &column);
    /// Until the window is closed, a text typed into the field is given to the handler.
    void TakeTextsOf(const QString &field, const std::function<void(const QString &text)> &handler);
    void LockColumns();
    void Paint(TCellParams &cell) const;
    void PositionChanged(const TField *field);
    void PositionPosted();
    void DeleteZeroPositions();
    void ChooseContractor();
    void ImportFromCollector();
    void MergePositions();
    void CheckDeficit();

    TINgPoCOM &FDocument;
    QString FColumns;
    TGUI_EOppoZmpo FPosition;
    TGUI_ManyPositions FMany;
    std::unique_ptr<TPositionKeys> FKeys;
    std::unique_ptr<TUpodobania> FLook;
    TFRDP *FPanels = nullptr;
    QStringList FTakenFields;
    QTimer FSumsChanged; // one change of a position brings many
    qint64 FOpenedAt = 0;
    bool FPriceChanged = false, FMayRaiseLimit = true;
    bool FShowsPanels, FShowsSums = true, FShowsTerms = true;
};

/// A window for the positions of an open document saves nothing itself, so no command of it may say so.
void RenameSaveCommands(TEData &window);

/// Until the user returns to the header.
void ShowOppoZmpo(TINgPoCOM &document, const QString &columns);
