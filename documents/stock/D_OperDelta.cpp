#include "D_OperDelta.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "documents/guards/C_SeenPrices.h"
#include "documents/settings/C_OPNGInfo.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"

namespace {

const TSetting<bool> KeepsToReservations("OPNGINFOPATH", "Rezerwacja aktywna", false);
const TSetting<bool> ClosesRealisedOrders("OPNGINFOPATH", "Zmiana_statusu_zm_po_zrealizowaniu_pozycji", false);
const TSetting<bool> RemovesUncorrectedPositions("OPNGINFOPATH", "Mozliwosc_usuwania_pozycji_niekorygowanych", false);
const TSetting<bool> AsksForPurchasePrices("OPNGINFOPATH", "Pytac_o_przeliczanie_cen_zakupu", true);

/// The current row of a dataset, as it is now or as it is stored.
struct TRowValues
{
    const TDataSet &Rows;
    bool Stored = false;

    QVariant operator[](const char *name) const { return Stored ? Rows[name]->OldValue() : Rows[name]->Value(); }
    QString Text(const char *name) const { return (*this)[name].toString(); }
    /// The server compares keys in any case.
    QString Key(const char *name) const { return Text(name).toUpper(); }
    int Integer(const char *name) const { return (*this)[name].toInt(); }
    TDecimal Number(const char *name) const { return (*this)[name].value<TDecimal>(); }
};

TStockPosition StockPositionOf(const TRowValues &row)
{
    return {.Goods = row.Key("idntowr"),
            .Direction = DocKinds(row.Integer("rodzaj")).StockDir,
            .From = row.Integer("zmagazynu"),
            .To = row.Integer("domagazynu"),
            .Quantity = row.Number("ilosc"),
            .Delivery = row.Key("GUID_dostawy"),
            .OrderPosition = row.Key("GUIDzm"),
            .Service = row.Integer("usluga") > 0,
            .Provisional = row.Integer("Tymczasowa") != 0};
}

TOrderPosition OrderPositionOf(const TRowValues &row)
{
    const TDocKindRec &kind = DocKinds(row.Integer("rodzaj"));
    return {.Kind = kind.Kind,
            .Key = {row.Integer("usluga") > 0 ? QString() : row.Key("idntowr"), row.Integer("idnmagazyn")},
            .Direction = TStockDir(row.Integer("MagTyp")),
            .Quantity = row.Number("ilosc"),
            .Realised = row.Number("zrealizowano"),
            .Reserves = row.Integer("reserve") != 0 && kind.IsOneOf({dkZamowienieOdbiorcy, dkZamowienieEksportowe,
                                                                     dkZlecenieProdukcyjne, dkZamowienieWewnetrzne}),
            .Standing = row.Integer("permanentne") == 1,
            .Provisional = row.Integer("Tymczasowa") != 0 || kind.IsOneOf({dkOferta, dkZapotrzebowanie})};
}

TPositionLabel PositionLabelOf(const TRowValues &row)
{
    return {row.Text("towrsymb"), row.Text("towrnazwa"), row.Number("ilosc")};
}

/// The books count a position in every warehouse that it names, whatever its kind.
void CheckWarehousesOfKind(const TStockPosition &position, int lp)
{
    const bool issues = position.Direction == sdIssue || position.Direction == sdTransfer;
    const bool receives = position.Direction == sdReceipt || position.Direction == sdTransfer;
    if (!position.Service && !position.Quantity.IsZero() &&
        ((position.From != 0 && !issues) || (position.To != 0 && !receives)))
        throw EError(QString("Magazyny pozycji %1 nie zgadzają się z jej rodzajem.").arg(lp));
}

QVariantList DistinctKeys(QStringList keys)
{
    keys.removeAll(QString());
    keys.removeDuplicates();
    return {keys.cbegin(), keys.cend()};
}

QString JsonText(const QJsonArray &rows)
{
    return QString::fromUtf8(QJsonDocument(rows).toJson(QJsonDocument::Compact));
}

QString QuantityText(const TDecimal &quantity)
{
    return FormatNumber("0.######", quantity);
}

std::pair<QString, TShortageReaction> ReactionToShortage(const TPositionChange &change, bool ofNewValues)
{
    const bool removed = !change.New || change.New->Quantity.IsZero();
    // It stands in the document's warehouse, and cannot go back to the other one alone.
    const bool moved =
        change.Old && change.New && (change.Old->From != change.New->From || change.Old->To != change.New->To);
    if (!ofNewValues)
        return {removed ? "Usuwana pozycja spowodowała zabranie towaru z magazynu w zbyt dużej ilości"
                        : "Modyfikowana ilość towaru jest za mała",
                change.New && !moved ? srRevert : srByHand};
    if (change.Old)
        return {"Modyfikacja pozycji (za duży rozchód z magazynu)", moved ? srByHand : srRevert};
    return {"Nowa pozycja (za duży rozchód z magazynu)", change.New->Direction == sdIssue ? srReduce : srByHand};
}

} // namespace

TDOperDelta::TDOperDelta(const TDataSet &header, TClientDataSet &positions)
    : FHeader(header), FPositions(positions), FKind(DocKinds(header["rodzaj"]->AsInteger()))
{
    FPositions.CheckBrowseMode();
    const TField *const goods = FPositions["idntowr"];
    for (int row = 0; row < FPositions.RecordCount(); ++row)
        FGoods += FPositions.ValueAt(row, goods).toString();
    FPositions.ForEachChange([&](TUpdateStatus) { FGoods << goods->OldValue().toString() << goods->AsString(); });
    FGoods.removeDuplicates();
}

bool TDOperDelta::CheckDocumentGoods(bool interactive)
{
    FInteractive = interactive;
    ReadChanges();
    QStringList orders;
    for (const TPositionChange &change : std::as_const(FChanges))
        for (const auto &position : {change.Old, change.New})
            orders += position ? position->OrderPosition : QString();
    LoadOrderPositions(orders);
    if (!CheckOrderPositions())
        return false;
    FMoves = ComputeDocumentMoves(FChanges, FOrders, IsCorrectionDocument(FHeader));
    LoadDeliveries();
    if (!CheckShortages() || !CheckDeliveries() || !CheckStockOnDate())
        return false;
    CheckOrderRealisation();
    return true;
}

void TDOperDelta::Write() const
{
    QJsonArray stock, deliveries, orders;
    for (const auto &[key, figures] : FMoves.Stock.asKeyValueRange())
        if (figures != TStockFigures())
            stock += QJsonArray{key.Goods,
                                key.Warehouse,
                                figures.Quantity.ToString(),
                                figures.Ordered.ToString(),
                                figures.Owed.ToString(),
                                figures.Reserved.ToString()};
    for (const auto &[guid, delivery] : FDeliveries.asKeyValueRange())
        deliveries += QJsonArray{guid, delivery.Issued.ToString(), FMoves.Issued[guid].ToString()};
    for (const auto &[guid, realised] : FMoves.Realised.asKeyValueRange())
        orders += QJsonArray{guid, FOrders[guid].Realised.ToString(), realised.ToString()};
    SqlWork->ExecSQL({"CALL oper_Delta_Write(?, ?, ?, ?, ?, ?)", JsonText(QJsonArray::fromStringList(FGoods)),
                      JsonText(stock), JsonText(deliveries), JsonText(orders), OPNGInfo.AkceptujNiedobor(),
                      ClosesRealisedOrders()});
}

void TDOperDelta::ReadChanges()
{
    FChanges.clear();
    FRows.clear();
    FPositions.ForEachChange([&](TUpdateStatus status) {
        const TRowValues now{FPositions}, stored{FPositions, true};
        TPositionChange &change = FChanges.emplace_back();
        TChangedRow &row = FRows.emplace_back();
        row.Guid = now.Key("GUID");
        row.Lp = now.Integer("LP");
        row.Old = row.New = {now.Text("towrsymb"), now.Text("towrnazwa"), 0};
        if (status != usInserted) {
            change.Old = StockPositionOf(stored);
            row.Old = PositionLabelOf(stored);
        }
        if (status != usDeleted) {
            change.New = StockPositionOf(now);
            row.New = PositionLabelOf(now);
            CheckWarehousesOfKind(*change.New, row.Lp);
        }
    });
}

void TDOperDelta::LoadOrderPositions(const QStringList &guids)
{
    FOrders.clear();
    const QVariantList keys = DistinctKeys(guids);
    if (keys.isEmpty())
        return;
    const auto rows = SqlWork->OpenQuery({"SELECT GUID, rodzaj, idntowr, usluga, idnmagazyn, MagTyp, ilosc, reserve, "
                                          "zrealizowano, permanentne, Tymczasowa FROM zmpo WHERE GUID IN (?)",
                                          keys});
    for (const TRowValues row{*rows}; !rows->Eof(); rows->Next())
        FOrders[row.Key("GUID")] = OrderPositionOf(row);
}

/// Those that the changes name, and the changed positions themselves: others may have issued from them.
void TDOperDelta::LoadDeliveries()
{
    FDeliveries.clear();
    QMap<QString, TDecimal> own; // what each will still deliver of the same goods in the same place
    for (int i = 0; i < FChanges.size(); ++i)
        if (const auto &[before, after] = FChanges[i]; before && before != after) {
            const bool same = after && after->Goods == before->Goods && after->To == before->To &&
                              after->Provisional <= before->Provisional;
            own[FRows[i].Guid] = same ? after->Quantity.Abs() : 0;
        }
    const QVariantList keys = DistinctKeys(FMoves.Issued.keys() + own.keys());
    if (keys.isEmpty())
        return;
    const auto rows = SqlWork->OpenQuery(
        {"SELECT GUID, ABS(ilosc) AS ilosc, wydano, towrsymb, towrnazwa FROM oppo WHERE GUID IN (?)", keys});
    for (const TRowValues row{*rows}; !rows->Eof(); rows->Next())
        FDeliveries[row.Key("GUID")] = {own.value(row.Key("GUID"), row.Number("ilosc")), row.Number("wydano"),
                                        row.Text("towrsymb") + " - " + row.Text("towrnazwa")};
}

TStock TDOperDelta::LoadStock() const
{
    QStringList goods;
    for (const TStockMove &move : FMoves.Moves)
        goods += move.Key.Goods;
    TStock stock;
    const auto rows = SqlWork->OpenQuery(
        {"SELECT idntowr, magazyn, ilosc, zarezerwowano FROM TowrPo WHERE idntowr IN (?)", DistinctKeys(goods)});
    for (const TRowValues row{*rows}; !rows->Eof(); rows->Next())
        stock[{row.Key("idntowr"), row.Integer("magazyn")}] = {row.Number("ilosc"), 0, 0, row.Number("zarezerwowano")};
    return stock;
}

bool TDOperDelta::CheckShortages()
{
    if (std::ranges::none_of(FMoves.Moves, [](const TStockMove &move) { return move.Quantity < 0; }))
        return true;
    const TStock stock = LoadStock();
    const QList<TShortageRow> report = ShortageReport(stock);
    const QList<TNotebookRow> notebook = Notebook(stock);
    const bool byReservations =
        KeepsToReservations() && (FKind.Group == dgSales || FKind.IsOneOf({dkMM, dkWZ, dkRW, dkZwrot}));
    QStringList missing;
    for (const TNotebookRow &row : notebook)
        if (row.IsShort() && (byReservations || row.Stock.Quantity + row.Gives < row.Takes))
            missing += row.Goods.Symbol;
    const bool mayAccept = OPNGInfo.AkceptujNiedobor();
    if (missing.isEmpty() || (mayAccept && !FInteractive))
        return true;
    if (!FInteractive)
        throw EError("Braki lub niezgodności ilościowe towarów: " + missing.join(", "));

    const bool agreed = byReservations ? ShowNotebookDialog(notebook) : ShowShortageDialog(report, notebook, mayAccept);
    if (agreed && !mayAccept)
        ApplyShortageReactions(report);
    return agreed && mayAccept;
}

QList<TShortageRow> TDOperDelta::ShortageReport(const TStock &stock) const
{
    QList<TShortageRow> report;
    for (const auto &[move, left] : FindShortages(FMoves, stock)) {
        const TChangedRow &row = FRows[move.Change];
        auto [description, reaction] = ReactionToShortage(FChanges[move.Change], move.New);
        // The quantities of corrections and stock-takings follow from other figures.
        if (reaction == srReduce && (FKind.StockDir != sdIssue || FKind.SubType != dtOrdinary))
            reaction = srByHand;
        report += {row.Guid, row.Lp, row.Old, row.New, move.New, description, reaction, left};
    }
    return report;
}

QList<TNotebookRow> TDOperDelta::Notebook(const TStock &stock) const
{
    QMap<TStockKey, TNotebookRow> rows;
    for (const TStockMove &move : FMoves.Moves) {
        TNotebookRow &row = rows[move.Key];
        row.Goods = move.New ? FRows[move.Change].New : FRows[move.Change].Old;
        row.Warehouse = move.Key.Warehouse;
        row.Stock = stock[move.Key];
        (move.Quantity > 0 ? row.Gives : row.Takes) += move.Quantity.Abs();
    }
    for (const TOrderPosition &order : FOrders)
        if (rows.contains(order.Key) && order.Reserves)
            rows[order.Key].MyReserve += order.Quantity;
    return rows.values();
}

void TDOperDelta::ApplyShortageReactions(const QList<TShortageRow> &report)
{
    for (const TShortageRow &row : report) {
        if (row.Reaction == srByHand || !FPositions.Locate("GUID", row.Guid, loCaseInsensitive))
            continue;
        if (row.Reaction == srRevert) {
            FPositions.RevertRecord();
            continue;
        }
        FPositions.Edit();
        FPositions["ilosc"]->SetValue(
            QVariant::fromValue(QuantityWithoutShortage(row.New.Quantity, row.Left.Quantity)));
        FPositions.Post();
    }
}

bool TDOperDelta::CheckDeliveries() const
{
    for (const auto &[guid, delivery] : FDeliveries.asKeyValueRange()) {
        const TDecimal issued = delivery.Issued + FMoves.Issued[guid];
        if (issued >= 0 && issued <= delivery.Quantity)
            continue;
        const QString text =
            QString("Wydano z dostawy nie może zejść poniżej zera lub być większe od ilości w dostawie\n"
                    "Wydano: %1, Ilość: %2 \nTowar: %3 ")
                .arg(QuantityText(issued), QuantityText(delivery.Quantity), delivery.Goods);
        if (!FInteractive)
            throw EError(text);
        DBScreenApp->ShowWarning(text);
        return false;
    }
    return true;
}

/// Against the stock as it was on the document's date, without the document itself.
QStringList TDOperDelta::ShortfallsOnDate() const
{
    QStringList lines;
    QMap<TStockKey, TDecimal> left;
    for (int i = 0; i < FChanges.size(); ++i) {
        const std::optional<TStockPosition> &position = FChanges[i].New;
        if (!position || position->Service || position->From == 0 || position->Quantity.IsZero())
            continue;
        const TStockKey key{position->Goods, position->From};
        if (!left.contains(key)) {
            const TSqlText moves("SELECT IFNULL(SUM(ilosc), 0) FROM oppo_mag WHERE idntowr = ? AND magazyn = ? AND ",
                                 key.Goods, key.Warehouse);
            const QVariant day = FHeader["datawplywu"]->Value(), document = FHeader["GUID"]->Value();
            left[key] = SqlWork->GetFloatValue(
                "SELECT ilosc - (" + moves + TSqlText("datawplywu > ?) - (", day) + moves +
                TSqlText("IdnOper = ? AND datawplywu <= ?) FROM TowrPo WHERE idntowr = ? AND magazyn = ?", document,
                         day, key.Goods, key.Warehouse));
        }
        const TDecimal available = left[key];
        left[key] -= position->Quantity.Abs();
        if (left[key] < 0)
            lines += QString("Lp. %1, Towar: '%2', Ilość dostępna: '%3', Ilość: '%4', Braki: '%5' ")
                         .arg(QString::number(FRows[i].Lp), FRows[i].New.Symbol, QuantityText(available),
                              QuantityText(position->Quantity), QuantityText(left[key]));
    }
    return lines;
}

bool TDOperDelta::CheckStockOnDate() const
{
    const int mode = StockOnDateMode();
    if (mode < 1 || FHeader["Tymczasowa"]->AsInteger() != 0 || FHeader["FVRUdoWZ"]->AsInteger() == 1)
        return true;
    QStringList lines = ShortfallsOnDate();
    if (lines.isEmpty())
        return true;
    lines = QStringList{"Istnieją już późniejsze dokumenty zawierające te towary. ",
                        "Stworzenie dokumentu z taką datą spowoduje powstanie przejściowego niedoboru! ", ""} +
            lines;
    if (!FInteractive)
        throw EError(lines.join('\n'));
    DBScreenApp->ShowStrings("Uwaga", lines);
    const bool mayPass = mode == 1 || (mode == 2 && FKind.Kind == dkInwentaryzacja);
    if (!mayPass || !DBScreenApp->AskYesNo("Czy mimo to zapisać?"))
        return false;
    if (EventLog)
        EventLog->WriteText(3, 5, "Zapis z komunikatem: " + lines.join(QString()), "opng", FHeader["GUID"]->AsString());
    return true;
}

/// A colleague may have taken out of the order what this document was made for. A correction only names it.
bool TDOperDelta::CheckOrderPositions() const
{
    QStringList gone;
    for (int i = 0; i < FChanges.size(); ++i) {
        const auto &[before, after] = FChanges[i];
        if (after && !after->OrderPosition.isEmpty() && !FOrders.contains(after->OrderPosition) &&
            (!before || before->OrderPosition != after->OrderPosition))
            gone += FRows[i].New.Symbol;
    }
    if (gone.isEmpty() || IsCorrectionDocument(FHeader))
        return true;
    const QString text = "Te pozycje usunięto w tym czasie z zamówienia na innym stanowisku: " + gone.join(", ") +
                         ".\nUsuń je także z dokumentu albo wpisz w nim na nowo.";
    if (!FInteractive)
        throw EError(text);
    DBScreenApp->ShowWarning(text);
    return false;
}

/// An invoice for delivery notes says nothing: they have said it.
void TDOperDelta::CheckOrderRealisation() const
{
    for (const auto &[guid, order] : FOrders.asKeyValueRange())
        if (const TDecimal added = FMoves.Realised[guid];
            FInteractive && added > 0 && order.Realised + added > order.Quantity)
            return DBScreenApp->ShowMessage("W zamówieniu pole \"zrealizowano\" przekracza już wartość pola \"Ilość\"");
}

void RemoveEmptyPositions(const TDataSet &header, TClientDataSet &positions)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    if (kind.Kind == dkInwentaryzacja)
        return;
    positions.CheckBrowseMode();
    const auto isZero = [&](int row, const char *name) {
        const TField *const field = positions.FindField(name);
        bool zero = true;
        positions.ReadRow(row, [&] { zero = !field || field->AsDecimal().IsZero(); });
        return zero;
    };
    std::optional<bool> uncorrectedGo;
    const auto goes = [&](int row) {
        // On an invoice for delivery notes stand those of others.
        if (!isZero(row, "ilosc") || (header["FVRUdoWZ"]->AsInteger() != 0 &&
                                      positions.ValueAt(row, positions["idnoper"]) != header["GUID"]->Value()))
            return false;
        if (!IsCorrectionDocument(header))
            return isZero(row, "Iloscdo");
        if (!isZero(row, "wartnet") || !isZero(row, "wartbrt"))
            return false;
        if (!isZero(row, "LocalDeleted"))
            return true;
        if (!uncorrectedGo)
            uncorrectedGo = RemovesUncorrectedPositions() &&
                            DBScreenApp->AskYesNo("Czy chesz usunąć pozycje niekorygowane (dotyczy pól wpływających "
                                                  "na wartość brutto, netto)?",
                                                  false);
        return *uncorrectedGo;
    };
    for (int row = positions.RecordCount() - 1; row >= 0; --row)
        if (goes(row)) {
            positions.SetRecNo(row + 1);
            positions.Delete();
        }
}

bool AsksForPurchasePricesOf(int kind)
{
    return DocKinds(kind).IsOneOf({dkFakturaZakupu, dkPZ, 62, 81}) && SeesCosts() && AsksForPurchasePrices();
}

void AskPurchasePriceUpdate(const TDataSet &header)
{
    if (AsksForPurchasePricesOf(header["rodzaj"]->AsInteger()) &&
        DBScreenApp->AskYesNo("Czy chcesz przeliczać ceny zakupu?"))
        WriteCenaZakupuIfZakup(header["GUID"]->AsString());
}
