#include "E_AsortymentZDostaw.h"

#include "documents/engine/C_NgPo.h"
#include "documents/turnover/C_ZObrotyTowaru.h"
#include "documents/values/C_PositionFields.h"
#include "framework/data/CheckedRows.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/StandardActions.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/stock/C_StockRights.h"
#include "platform/data/Formats.h"

static const TSetting<bool> OffersAllOrders("", "AsortZDost_PokazWszystkieZlecTegoTowaru", false);
static const TSetting<bool> ShowsExpiryDate("", "PrzepiszTerminWaznosciZDostaw", true);

namespace {

/// In the order in which they are written.
using TPriceFields = QList<std::pair<QString, QVariant>>;

class TEAsortymentZDostaw : public TEWizardPersist, public IMainViewer
{
public:
    TEAsortymentZDostaw(const TDataSet &header, TClientDataSet &positions, const QString &searchText);
    ~TEAsortymentZDostaw() override;

    IDBGUIViewer *MainViewer() override { return CurrentPage() == DeliveriesPage ? FDeliveryList : FGoodsList; }

protected:
    bool ApplyResult() override;
    void CancelResult() override { SaveLayouts(); }
    void ActivePageShown(int page) override;

private:
    enum { GoodsPage, QuantityPage, DeliveriesPage };

    void BeginWithPosition();
    void AddGoodsPage();
    void AddQuantityPage();
    void AddDeliveriesPage();
    void AddDeliveryCommands();
    void FilterGoods();
    bool TakeGoods();
    void ReadDeliveries();
    void FilterDeliveries();
    void ShowSums();
    void SaveLayouts();

    /// What there is of the delivery in that row; what may come back where something is returned or corrected.
    TDecimal AvailableAt(int row) const;
    TDecimal Chosen() const;
    TPriceFields AgreedPrice();
    TPriceFields PriceOfSale() const;
    void WritePosition(const TDecimal &quantity, const TPriceFields &agreed);

    const TDataSet &FHeader;
    TClientDataSet &FPositions;
    const QString FSearchText;
    const int FKind;
    const bool FIsCorrection;
    const int FWarehouse;
    QString FGoods, FGoodsRead, FDelivery, FOrderNumber;
    TDecimal FQuantity = 1;
    TDecimal FTakenBefore; // by the position as it was saved, from that delivery
    int FSign;
    bool FHasPosition = false, FAllGoods = false, FAllOrders = OffersAllOrders(), FNoProvisional = true;

    TFlatCDSShell FStock;
    TShellZObrotyTowaru FDeliveries;
    TFGridList *FGoodsList = nullptr, *FDeliveryList = nullptr;
    QLabel *FSums = nullptr;
};

/// A list that takes the room of its step.
TFGridList *NewWizardList(const char *storedId, TClientDataSetBrowseShell &rows)
{
    auto *const list = new TFGridList;
    const int line = list->fontMetrics().height();
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    list->setMinimumSize(line * 50, line * 14);
    list->SetStoredId(storedId);
    list->LoadLayout();
    list->SetShell(&rows);
    return list;
}

int StockWarehouse(const TDataSet &header)
{
    const int target = header["domagazynu"]->AsInteger();
    return target != 0 && header["rodzaj"]->AsInteger() != dkMM ? target : header["zmagazynu"]->AsInteger();
}

TEAsortymentZDostaw::TEAsortymentZDostaw(const TDataSet &header, TClientDataSet &positions, const QString &searchText)
    : TEWizardPersist("TEAsortymentZDostaw", "Kreator ..."), FHeader(header), FPositions(positions),
      FSearchText(searchText), FKind(header["rodzaj"]->AsInteger()),
      FIsCorrection(KindGroup(FKind) != dgOrders && (IsCorrectionDocument(header) || FKind == dkKorektaZbiorcza)),
      FWarehouse(StockWarehouse(header)), FSign(FKind == dkKorektaZbiorcza ? -1 : 1) // it takes goods back
{
    FOrderNumber =
        SqlWork->GetStringValue({"SELECT nr_zlecenia FROM zlec WHERE GUID = ?", header["zlecenieGUID"]->Value()});
    BeginWithPosition();
    AddGoodsPage();
    AddQuantityPage();
    AddDeliveriesPage();
}

TEAsortymentZDostaw::~TEAsortymentZDostaw()
{
    FGoodsList->SetShell(nullptr);
    FDeliveryList->SetShell(nullptr);
}

void TEAsortymentZDostaw::BeginWithPosition()
{
    if (!FPositions.Active() || FPositions.IsEmpty())
        return;
    FGoods = FPositions["idntowr"]->AsString();
    FHasPosition = !FGoods.isEmpty();
    FDelivery = FHasPosition ? FPositions["GUID_dostawy"]->AsString() : QString();
    FTakenBefore = SqlWork->GetFloatValue({"SELECT ABS(ilosc) "
                                           "FROM oppo "
                                           "WHERE GUID = ? AND GUID_dostawy = ? AND GUID_dostawy <> ''",
                                           FPositions["GUID"]->Value(), FDelivery});
    const TDecimal quantity = FPositions["ilosc"]->AsDecimal();
    if (quantity != 0)
        FQuantity = quantity;
    if (FIsCorrection) {
        if (FKind != dkKorektaZbiorcza)
            FSign = quantity.Sign() < 0 ? -1 : 1;
        FQuantity = FQuantity.Abs();
    }
}

// Goods

void TEAsortymentZDostaw::AddGoodsPage()
{
    FStock.DefaultSQL = TSqlText("SELECT T.GUID, T.symbol, TP.ilosc, "
                                 "LEFT(J.Nazwa, 8) AS Jednostka, TP.magazyn, T.Nazwa AS nazwa "
                                 "FROM TowrNg T JOIN TowrPo TP ON TP.idntowr = T.GUID AND TP.magazyn = ? "
                                 "LEFT JOIN Jednostki J ON J.idn = T.jednostka "
                                 "WHERE T.deleted = 0 AND ",
                                 FWarehouse) +
                        GoodsOfUser("T") + " ORDER BY T.symbol";
    FStock.FieldDefs() = {Col("symbol", "Symbol", 14), Quantity("ilosc", "Ilość"), Col("Jednostka", "J.m.", 6),
                          Col("magazyn", "Magazyn", 8), Col("nazwa", "Nazwa", 44)};
    FGoodsList = NewWizardList("GL_EAsortymentZDostawTowr1", FStock);
    FGoodsList->GL()->SetIndicators({});
    const bool isReceipt = DocKinds(FKind).StockDir == sdReceipt;
    FAllGoods = isReceipt;
    AddPage({.Title = "Wybór asortymentu",
             .Form = Form{Control(FGoodsList).Wide(), Input(FAllGoods, "Pokaż wszystkie towary w &magazynie")
                                                          .OnChange([this] { FilterGoods(); })
                                                          .Visible([isReceipt] { return !isReceipt; })},
             .Enabled = [this] { return !FHasPosition; },
             .Enter =
                 [this] {
                     if (!FStock.IsActive())
                         FStock.Reopen();
                     FilterGoods();
                 },
             .Next = [this] { return TakeGoods(); }});
    new TActionCore(this, {.Caption = "Wyszukaj po numerze seryjnym",
                           .Key = "Ctrl+J",
                           .Execute = [this] { TDBPlacesTowary::GoToSerialNumber(FStock); },
                           .Enabled = [this] { return CurrentPage() == GoodsPage; }});
}

void TEAsortymentZDostaw::FilterGoods()
{
    FStock.GetDataSet()->SetFilter("ilosc > 0");
    FStock.GetDataSet()->SetFiltered(!FAllGoods);
}

bool TEAsortymentZDostaw::TakeGoods()
{
    if (!FStock.HasRecords()) {
        DBScreenApp->ShowMessage("Wybierz towar.");
        return false;
    }
    FGoods = FStock.KeyValueAsString();
    return true;
}

void TEAsortymentZDostaw::AddQuantityPage()
{
    AddPage({.Title = "Zapotrzebowanie na ilość...",
             .Form = Form{Input(FQuantity, "Ilość").Width(12).Check([](const QVariant &quantity) {
                 if (quantity.value<TDecimal>() <= 0)
                     throw EError("Ilość musi być większa od zera.");
             })},
             .Enabled = [this] { return !FIsCorrection || !FHasPosition; }});
}

// Deliveries

void TEAsortymentZDostaw::AddDeliveriesPage()
{
    QStringList shown{"nr_zleceniakoszt", "nrdokmag", "ilosc_r", "ilosc_p", "JednostkaNazwa"};
    shown += FKind == dkMinusRW ? QStringList{"zwrocono", "dostepne_do_zwrotu"} : QStringList{"wydano", "Dostepne"};
    shown += {"wymiar_xyz_mm", "datawystaw", "datawplywu"};
    if (ShowsExpiryDate())
        shown += "termin_waznosci";
    TFieldDefsCollection columns;
    for (const QString &name : std::as_const(shown)) {
        columns[name] = FDeliveries.FieldDefs()[name];
        columns[name].Visible = true;
    }
    for (const auto &column : FDeliveries.FieldDefs())
        if (!shown.contains(column->FieldName, Qt::CaseInsensitive)) {
            columns[column->FieldName] = *column;
            columns[column->FieldName].Visible = false;
        }
    FDeliveries.FieldDefs() = columns;

    FDeliveryList = NewWizardList("GL_EAsortymentZDostaw1", FDeliveries);
    FDeliveryList->SetCheckMarks(true);
    FSums = new QLabel;
    connect(FDeliveries.DS(), &TDataSource::DataChange, FSums, [this] { ShowSums(); });
    const auto filter = [this] { FilterDeliveries(); };
    AddPage({.Title = "Dostawy",
             .Form = Form{Control(FDeliveryList).Wide(), Control(FSums),
                          Row{Input(FAllOrders, "&Pokaż wszystkie zlecenia tego towaru").OnChange(filter),
                              Input(FNoProvisional, "Bez tymczasowych").OnChange(filter)}},
             .Enter = [this] { ReadDeliveries(); }});
    AddDeliveryCommands();
}

void TEAsortymentZDostaw::AddDeliveryCommands()
{
    const auto toggle = [this] {
        FAllOrders = !FAllOrders;
        FilterDeliveries();
        GoToPage(DeliveriesPage);
    };
    new TActionCore(this, {.Caption = "Pokaż wszystkie zlecenia", .Key = "F7", .Execute = toggle, .Enabled = [this] {
                               return CurrentPage() == DeliveriesPage;
                           }});
}

void TEAsortymentZDostaw::ReadDeliveries()
{
    if (FGoodsRead != FGoods) {
        FDeliveries.FilterByGoods(FWarehouse, FDelivery, FGoods, FKind);
        FDeliveries.ReadShownColumns();
        FGoodsRead = FGoods;
        if (!FDelivery.isEmpty() && FDeliveries.LocateKey(FDelivery))
            FDeliveries.CheckCurrent();
    }
    FilterDeliveries();
}

void TEAsortymentZDostaw::FilterDeliveries()
{
    QStringList conditions;
    if (!FAllOrders)
        conditions += QString("(Checked <> 0 OR info = %1)").arg(QString::fromUtf8(SqlLiteral(FOrderNumber)));
    if (FNoProvisional)
        conditions += "tymczasowa = 0";
    FDeliveries.GetDataSet()->SetFilter(conditions.join(" AND "));
    FDeliveries.GetDataSet()->SetFiltered(!conditions.isEmpty());
    ShowSums();
}

TDecimal TEAsortymentZDostaw::AvailableAt(int row) const
{
    const TDataSet &rows = *FDeliveries.GetDataSet();
    const auto amount = [&](const char *column) {
        return ToDecimal(rows.ValueAt(row, rows.FieldByName(column))).value_or(0);
    };
    if (FIsCorrection)
        return amount("ilosc_r");
    const bool isOwn = rows.ValueAt(row, rows.FieldByName("GUID")).toString() == FDelivery;
    return amount("Dostepne") + amount("dostepne_do_zwrotu") + (isOwn ? FTakenBefore : 0);
}

TDecimal TEAsortymentZDostaw::Chosen() const
{
    TDecimal sum;
    for (const int row : FDeliveries.CheckedRows())
        sum += AvailableAt(row);
    return sum;
}

void TEAsortymentZDostaw::ShowSums()
{
    const auto text = [](const TDecimal &quantity) { return FormatNumber("###,##0.00##", quantity); };
    const TDecimal chosen = Chosen(), missing = FQuantity - chosen;
    FSums->setText(QString("Wybrano: %1      Ilość potrzebna: %2      Brakuje jeszcze: %3")
                       .arg(text(chosen), text(FQuantity), missing > 0 ? text(missing) : "-"));
}

void TEAsortymentZDostaw::ActivePageShown(int page)
{
    if (page == GoodsPage) {
        FGoodsList->GL()->setFocus();
        if (!FSearchText.isEmpty() && !FStock.Locate("symbol", FSearchText, loCaseInsensitive | loPartialKey))
            FGoodsList->GL()->SearchText(FSearchText);
    } else if (page == DeliveriesPage) {
        FDeliveryList->GL()->setFocus();
    }
}

void TEAsortymentZDostaw::SaveLayouts()
{
    FGoodsList->SaveLayout();
    FDeliveryList->SaveLayout();
}

// Positions

/// What the customer has paid for what he gives back.
TPriceFields TEAsortymentZDostaw::PriceOfSale() const
{
    const QVariantList sold =
        SqlWork->GetRowValues({"SELECT rabat, cenanet FROM oppo WHERE GUID = ?", FDeliveries.KeyValue()});
    return {{"rabat", sold.value(0)}, {"cenanet", sold.value(1)}};
}

/// The price of the position that the goods are taken for, with all that it follows from; empty when it has none.
TPriceFields TEAsortymentZDostaw::AgreedPrice()
{
    if (!FHasPosition || FPositions["cenanet"]->AsDecimal() == 0)
        return {};
    CountFromPrice(FPositions);
    TPriceFields price;
    const QString figure = GivenFigure(RecalcModeOf(FPositions["Rodzaj_Przeliczenia"]->AsInteger()));
    for (const QString &field : {QString("Rodzaj_Przeliczenia"), QString("idncennik"), QString("rabat"), figure})
        price += {field, FPositions[field]->Value()};
    return price;
}

/// From the current delivery into the current position. What the goods bring with them is overwritten.
void TEAsortymentZDostaw::WritePosition(const TDecimal &quantity, const TPriceFields &agreed)
{
    const auto write = [this](const char *field, const QVariant &value) {
        if (TField *const found = FPositions.FindField(field))
            TFieldRef(found).Assign(value);
    };
    if (FPositions["idntowr"]->AsString() != FGoods)
        write("idntowr", FGoods);
    write("GUID_dostawy", FDeliveries.KeyValue());
    write("ilosc", QVariant::fromValue(quantity));
    write("iloscdo", QVariant::fromValue(quantity));
    for (const auto &[field, value] : agreed)
        write(qPrintable(field), value);
    write("termin_waznosci", FDeliveries["termin_waznosci"]->Value());
    if (FKind != dkMM && FKind != dkRW && FKind != dkMinusRW)
        write("info", FDeliveries["info"]->Value());
    write("nrseryjny", FDeliveries["nrseryjny"]->Value());
    FPositions.Post();
}

bool TEAsortymentZDostaw::ApplyResult()
{
    const QList<int> ticked = ShowCheckedRows(FDeliveries);
    if (ticked.isEmpty()) {
        DBScreenApp->ShowMessage("Zaznacz dostawy, z których towar ma być wydany.");
        return false;
    }
    QStringList deliveries;
    for (const int row : ticked)
        deliveries += FDeliveries.GetDataSet()->BookmarkAt(row);
    if (FPositions.IsEditing() && !FHasPosition) // one that is new is gone when cancelled
        FPositions.Cancel();
    TClientDataSet &positions = FPositions;
    const qint64 before = positions.SavePoint();
    auto undo = qScopeGuard([&] {
        if (positions.IsEditing())
            positions.Cancel();
        positions.SetSavePoint(before);
    });
    QVariantMap first; // what further positions take over from it
    if (FHasPosition)
        for (const char *const field : {"GUIDzm", "GUID_ZmPo_MM"})
            if (const TField *const found = positions.FindField(field))
                first[field] = found->Value();
    const TPriceFields agreed = AgreedPrice();
    TDecimal taken;
    for (const QString &delivery : std::as_const(deliveries)) {
        if (taken >= FQuantity)
            break;
        FDeliveries.GetDataSet()->GotoBookmark(delivery);
        const TDecimal slice = std::min(AvailableAt(FDeliveries.GetDataSet()->RecNo() - 1), FQuantity - taken);
        if (slice <= 0)
            continue;
        if (taken != 0 || !FHasPosition) {
            positions.Append();
            positions["idntowr"]->SetValue(FGoods);
            for (const char *const field : {"GUIDzm", "GUID_ZmPo_MM"})
                if (first.contains(field))
                    positions[field]->SetValue(first[field]);
        }
        WritePosition(slice * FSign, agreed.isEmpty() && FKind == dkKorektaZbiorcza ? PriceOfSale() : agreed);
        taken += slice;
    }
    undo.dismiss();
    SaveLayouts();
    return true;
}

} // namespace

bool ShowDeliveriesWizard(const TDataSet &header, TClientDataSet &positions, const QString &searchText)
{
    return TEAsortymentZDostaw(header, positions, searchText).Execute();
}
