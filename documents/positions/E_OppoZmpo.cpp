#include "E_OppoZmpo.h"

#include "E_ZmpoToOsoba.h"
#include "G_PositionKeys.h"
#include "documents/buffer/FR_GV_po_grup_e.h"
#include "documents/engine/C_NgPo.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/prices/C_PositionPrice.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

namespace {

/// Each group is kept as soon as it is made.
class TGroupsDlg : public TFormDialog
{
public:
    explicit TGroupsDlg(QWidget *groups) : TFormDialog("Grupowane")
    {
        SetForm(Form{Control(groups)});
        AddButton("Zamknij", mrOk);
    }
};

class TGUI_OfDocument : public TGUI_EOppoZmpo
{
public:
    explicit TGUI_OfDocument(TINgPoCOM &document)
        : TGUI_EOppoZmpo(*document.GetNgDataSet(), *document.GetPoDataSet()), FRows(*document.GetPoShell())
    {
    }

    void SetGoods(const QVariant &goods) override
    {
        const bool isOther = goods.toString() != Value("idntowr");
        const QScopedValueRollback later(FRows.AsksLater, true);
        TGUI_EOppoZmpo::SetGoods(goods);
        if (isOther)
            FToAsk += Position["GUID"]->Value();
    }

    /// A question behind the symbol would take the quantity that is being typed.
    void Finished() override
    {
        if (FToAsk.isEmpty())
            return;
        const TDataSetPosition position(&Position);
        for (const QVariant &key : std::exchange(FToAsk, {}))
            if (Position.Locate("GUID", key) && !HasTypedPrice()) {
                AskForSpecialPrice(Position, Header);
                DataSetPostIfEditing(&Position);
            }
    }

private:
    TShlPo &FRows;
    QVariantList FToAsk;
};

} // namespace

void ShowOppoZmpo(TINgPoCOM &document, const QString &columns)
{
    const TDataSetFilterKeeper all(document.GetPoDataSet()); // the document's totals are those of all its positions
    TEOppoZmpo(document, columns).OpenRecord(*document.GetPoShell());
}

TEOppoZmpo::TEOppoZmpo(TINgPoCOM &document, const QString &columns)
    : TEPositions("EOppoZmpo", std::make_unique<TGUI_OfDocument>(document), columns), FDocument(document),
      FMany(document, FPosition)
{
    AddGoodsCommands();
    AddPositionCommands();
    AddPriceCommands();
    AddDocumentCommands();
    AddManyCommands();
    AddOrderCommands();
    AddOrderersCommands();
    AddImportCommands();
    AddViewCommands();
}

void TEOppoZmpo::PrepareRecord(const QVariant &key, TEditMode mode)
{
    FOpenedAt = FDocument.GetPoDataSet()->SavePoint();
    TEPositions::PrepareRecord(key, mode);
}

void TEOppoZmpo::SetUpGrid()
{
    TEPositions::SetUpGrid();
    const auto number = [](const QString &text) { return ReadTyped(text, ekNumber).value<TDecimal>(); };
    TakeQuantitiesOf("IleOpakowan", [=, this](const QString &text) {
        FDocument.Pozycje().QuantityFromPackages(ReadTyped(text, ekInteger).toInt());
    });
    TakeQuantitiesOf("IloscJednPom",
                     [=, this](const QString &text) { FDocument.Pozycje().QuantityFromAuxUnits(number(text)); });
}

// Rows

void TEOppoZmpo::DeletePosition()
{
    FDocument.Pozycje().RepostCurrentPosition();
}

void TEOppoZmpo::DeleteZeroPositions()
{
    FDocument.GetPoShell()->DeletePositions([this] { return (*this)["ilosc"]->AsDecimal() == 0; });
}

void TEOppoZmpo::ChooseContractor()
{
    FKeys->FinishPosition();
    if (TPlaces::Place(siKontrahent)->ChoiceForField(FDocument["KontrGUID"], "Wybierz kontrahenta"))
        View()->Refresh();
}

void TEOppoZmpo::CheckDeficit()
{
    if (FDocument.ComputeStockDelta())
        DBScreenApp->ShowInfo("Stany magazynowe pozwalają zapisać ten dokument.");
}

bool TEOppoZmpo::HasChanges() const
{
    const TClientDataSet &rows = *FDocument.GetPoDataSet();
    return (View() && View()->IsTyping()) || rows.SavePoint() != FOpenedAt || (rows.Modified() && FPosition.HasGoods());
}

void TEOppoZmpo::CancelUpdates()
{
    Shell()->CancelIfEditing();
    FDocument.GetPoDataSet()->SetSavePoint(FOpenedAt);
}

int TEOppoZmpo::CountForgottenPositions() const
{
    return FDocument.CountZeroQuantityWithDelivery();
}

// Commands

void TEOppoZmpo::AddDocumentCommands()
{
    AddForAll({.Caption = "Przelicz wg kursu nagłówka",
               .Execute = [this] { CopyRateToPositions(*FDocument.GetNgDataSet(), *DataSet()); },
               .Visible = [this] { return FDocument.IsForeignCurrency(); }},
              Menu("Poz&ycje"));
    TPersistForm::AddAction({.Caption = "Wybierz kontrahenta",
                             .Execute = [this] { ChooseContractor(); },
                             .Visible = [this] { return NeedsContractor(Kind()); },
                             .Enabled = [this] { return CanModify(); }},
                            Menu("Poz&ycje"));
}

void TEOppoZmpo::AddManyCommands()
{
    QMenu *const tagged = Menu("&Dla zaznacz.");
    for (const TCommand &command : FMany.OfTagged())
        AddForAll(command, tagged);
    if (const QList<TCommand> categories = FMany.Categories(); !categories.isEmpty()) {
        QMenu *const menu = tagged->addMenu("Ustaw kategorię kolumnową");
        for (const TCommand &command : categories)
            AddForAll(command, menu);
    }
    tagged->addSeparator();
    AddForAll({.Caption = "Usuń Zaznaczone", .Execute = [this] { FMany.DeleteTagged(true); }}, tagged);
    AddForAll({.Caption = "Usuń Niezaznaczone", .Execute = [this] { FMany.DeleteTagged(false); }}, tagged);

    QMenu *const menu = Menu("Poz&ycje");
    menu->addSeparator();
    const auto isOrdinary = [this] {
        return !FDocument.IsCorrection() && !IsStockTaking() && !FPosition.IsOfInvoiceFromWZ();
    };
    AddForAll({.Caption = "Rozbij na pozycje", .Execute = [this] { FMany.SplitPosition(); }, .Visible = isOrdinary},
              menu);
    AddForAll({.Caption = "Wydziel pozycje", .Execute = [this] { FMany.ExtractQuantity(); }, .Visible = isOrdinary},
              menu);
    TPersistForm::AddAction({.Caption = "Import pozycji z pliku CSV",
                             .Execute = [this] { FKeys->FinishPosition(), FMany.ImportFromCsv(); },
                             .Visible = isOrdinary,
                             .Enabled = [this] { return CanModify(); }},
                            menu);
}

void TEOppoZmpo::AddOrderersCommands()
{
    TPersistForm::AddAction(
        OfPosition({.Caption = "Dodaj osobę do pozycji zamówienia",
                    .Key = "Alt+O",
                    .Execute = [this] { FKeys->FinishPosition(), ShowZmpoToOsoba(FDocument), ShowPersons(); },
                    .Visible = [this] { return Kind().Group == dgOrders && HasContractor(Kind()); }}),
        Menu("Poz&ycje"));
    AddForAll(
        {.Caption = "Grupowane",
         .Execute = [this] { GroupPositions(); },
         .Visible =
             [this] { return (Kind().Group == dgOrders && HasContractor(Kind())) || FPosition.IsOfInvoiceFromWZ(); }},
        Menu("Poz&ycje"));
    AddForAll({.Caption = "Agreguj pozycje zleceń",
               .Execute = [this] { MergePositions(); },
               .Visible = [this] { return Kind().Kind == dkZlecenieProdukcyjne; }},
              Menu("Poz&ycje"));
}

/// The server knows only what has been saved.
void TEOppoZmpo::OnServer(const std::function<void()> &work)
{
    if ((FDocument.IsNew() || FDocument.GetChangeCount() > 0) &&
        (!DBScreenApp->AskYesNo("Uwaga! Dokument zostanie zapisany! Czy kontynuwać operację?", false) ||
         !FDocument.ApplyChanges()))
        return;
    work();
    FDocument.RefreshRecord();
    FOpenedAt = FDocument.GetPoDataSet()->SavePoint();
}

void TEOppoZmpo::MergePositions()
{
    OnServer([this] {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL kelt_pr_tool('AGG_ZLEC', ?, '', '', '', '')", FDocument.GetHeaderGUID()});
        save.Commit();
    });
}

void TEOppoZmpo::GroupPositions()
{
    OnServer([this] {
        auto *const groups =
            new TFRGV_po_grup_e(FDocument.GetHeaderGUID(), SeesPricesOf(Kind()),
                                FPosition.IsOrder() ? TFRGV_po_grup_e::ofOrder : TFRGV_po_grup_e::ofDocument);
        groups->setMinimumSize(fontMetrics().horizontalAdvance('0') * 130, fontMetrics().height() * 32);
        groups->Reload();
        TGroupsDlg(groups).exec();
    });
}
