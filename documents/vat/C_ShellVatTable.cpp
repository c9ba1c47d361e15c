#include "C_ShellVatTable.h"

#include <QScopedValueRollback>

#include "documents/buffer/C_BufferCalls.h"
#include "documents/engine/C_KindRules.h"
#include "documents/values/C_PositionValues.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/D_VatRates.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"

namespace {

constexpr char TypedTableField[] = "blokada_przeliczenia_tab_vat";

const TSetting<bool> KeepsTypedVatOfImports("", "PrzeliczajTabelkeVatDlaZkImZTUE", true);

const struct
{
    int IdnVat;
    TSetting<bool> Visible;
} VatRateVisibility[]{{iv22, {TOPNGInfo::Path, "WidocznaStawkaVat22", true}},
                      {iv7, {TOPNGInfo::Path, "WidocznaStawkaVat7", true}},
                      {iv3, {TOPNGInfo::Path, "WidocznaStawkaVat3", true}},
                      {ivNotTaxable, {TOPNGInfo::Path, "WidocznaStawkaVatNiePodl", true}},
                      {ivZero, {TOPNGInfo::Path, "WidocznaStawkaVat0", true}},
                      {ivExempt, {TOPNGInfo::Path, "WidocznaStawkaVatZw", true}},
                      {iv6, {TOPNGInfo::Path, "WidocznaStawkaVat6", true}},
                      {iv5, {TOPNGInfo::Path, "WidocznaStawkaVat5", true}}};

/// Reads rows of positions by the columns that end so.
class TVatLineReader
{
public:
    explicit TVatLineReader(const TDataSet &rows, const QString &suffix = {})
        : FRows(rows), FIdnVat(rows["idnvat" + suffix]), FNet(rows["wartnet" + suffix]),
          FGross(rows["wartbrt" + suffix]), FNetInCurrency(rows["wartnetWal" + suffix]),
          FGrossInCurrency(rows.FindField("wartbrtWal" + suffix)),
          FMode(rows.FindField("Rodzaj_Przeliczenia" + suffix)), FCost(rows.FindField("koszt_nabycia" + suffix))
    {
    }

    TDecimal Amount(int row, const TField *field) const
    {
        return field ? ToDecimal(FRows.ValueAt(row, field)).value_or(0) : 0;
    }
    /// What it cost to bring the goods raises their value, but is not on the supplier's paper.
    TVatLine Line(int row, int sign) const
    {
        const TDecimal cost = Amount(row, FCost);
        return {FRows.ValueAt(row, FIdnVat).toInt(),
                sign * (Amount(row, FNet) - cost),
                sign * (Amount(row, FGross) - cost),
                sign * Amount(row, FNetInCurrency),
                sign * Amount(row, FGrossInCurrency),
                FMode && CountsFromGross(RecalcModeOf(FRows.ValueAt(row, FMode).toInt()))};
    }

private:
    const TDataSet &FRows;
    const TField *const FIdnVat, *const FNet, *const FGross, *const FNetInCurrency, *const FGrossInCurrency;
    const TField *const FMode, *const FCost;
};

} // namespace

bool VatFromGross(const TDataSet &header)
{
    const auto isTill = [](int kind) { return kind == dkParagon || kind == dkRachunek; };
    const int kind = header["rodzaj"]->AsInteger();
    if (IntegerOrZero(header, "Przeliczenie_B_N") == 1)
        return true;
    const TField *const becomes = header.FindField("rodzaj2");
    if (!becomes)
        return isTill(kind);
    return isTill(kind == dkWZ ? becomes->AsInteger() : kind) &&
           (OPNGInfo.DrukarkaFiskalna() || IntegerOrZero(header, "paragon_printed") != 0);
}

/// How often the positions of a production order count: once what it makes, less what its own products take of that.
/// All other materials are in their value.
static QList<int> SharesOfProduction(const TDataSet &positions, const QList<int> &rows)
{
    const TField *const goods = positions["idntowr"], *const quantity = positions["ilosc"];
    QList<int> shares;
    QHash<QString, TDecimal> left;
    for (const int row : rows) {
        const bool isMade = positions.ValueAt(row, positions["MagTyp"]).toInt() == mtReceipt,
                   hasRecipe = !positions.ValueAt(row, positions["RecepturaGUID"]).toString().isEmpty();
        shares += isMade ? 1 : hasRecipe ? -1 : 0;
        left[positions.ValueAt(row, goods).toString()] +=
            shares.last() * ToDecimal(positions.ValueAt(row, quantity)).value_or(0);
    }
    for (qsizetype i = 0; i < rows.size(); ++i)
        if (left[positions.ValueAt(rows[i], goods).toString()] <= 0)
            shares[i] = 0;
    return shares;
}

static TVatLine TakenOff(const TVatLine &line)
{
    return {line.IdnVat, -line.Net, -line.Gross, -line.NetInCurrency, -line.GrossInCurrency, line.FromGross};
}

/// What an order holds beside its goods is a part of their value, also what the customer pays in advance. It counts
/// alone while the order names nothing else.
static QList<TVatLine> WithoutParts(const TDataSet &positions, const QList<int> &rows, const QList<TVatLine> &lines)
{
    constexpr int advance = 8;
    const TField *const kind = positions.FindField("rodzaj"), *const type = positions.FindField("usluga");
    if (!kind || rows.isEmpty())
        return lines;
    const int order = positions.ValueAt(rows[0], kind).toInt();
    const QList<int> shares = order == dkZlecenieProdukcyjne ? SharesOfProduction(positions, rows) : QList<int>();
    QList<TVatLine> whole;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const bool isAdvance =
            KindGroup(order) == dgOrders && type && positions.ValueAt(rows[i], type).toInt() == advance;
        if (const int share = shares.isEmpty() ? !isAdvance : shares[i]; share != 0)
            whole += share > 0 ? lines[i] : TakenOff(lines[i]);
    }
    return whole.isEmpty() ? lines : whole;
}

QList<TVatLine> SumPositions(const TDataSet &positions)
{
    QList<int> rows(positions.RecordCount());
    std::iota(rows.begin(), rows.end(), 0);
    return SumPositions(positions, rows);
}

QList<TVatLine> SumPositions(const TDataSet &positions, const QList<int> &rows)
{
    const TVatLineReader reader(positions);
    const TField *const corrects = positions.FindField("guidkorpo");
    const auto text = [&](int row, const TField *field) { return positions.ValueAt(row, field).toString(); };
    QList<TVatLine> lines;
    QHash<QString, int> corrected; // an invoice takes delivery notes along with what has corrected their rates
    for (const int row : rows) {
        lines += reader.Line(row, 1);
        if (corrects && !text(row, corrects).isEmpty())
            corrected[text(row, corrects)] = lines.last().IdnVat;
    }
    for (qsizetype i = 0; i < lines.size() && !corrected.isEmpty(); ++i) {
        const QString root = text(rows[i], corrects);
        lines[i].IdnVat = corrected.value(root.isEmpty() ? text(rows[i], positions["GUID"]) : root, lines[i].IdnVat);
    }
    return WithoutParts(positions, rows, lines);
}

QList<TVatLine> SumPositionChanges(const TDataSet &changes)
{
    const TVatLineReader now(changes), before(changes, "_Bylo");
    const auto changed = [&](int row) {
        return std::ranges::any_of(
            QStringList{"ilosc", "cenanet", "rabat", "idnvat", "kurs", "wartnetWal", "wartbrt", "cenabrt"},
            [&](const QString &name) {
                return now.Amount(row, changes[name]) != now.Amount(row, changes[name + "_Bylo"]);
            });
    };
    QList<TVatLine> lines;
    for (int row = 0; row < changes.RecordCount(); ++row)
        if (changed(row))
            lines << now.Line(row, 1) << before.Line(row, -1);
    return lines;
}

TShellVatTable::TShellVatTable(QObject *owner) : TVatRows(owner)
{
    GetDataSet()->SetOnFilterRecord([this](TDataSet *) { return IsRowShown(); });
}

void TShellVatTable::AttachVatDataSets(TDataSet *header, TDataSet *positions)
{
    FHeader = header;
    FPositions = positions;
}

void TShellVatTable::LoadFromHeader()
{
    Close();
    GetDataSet()->SetFiltered(false);
    DefaultSQL = {"SELECT V.ID AS IdVat, V.shortname AS vat_shortName, V.IdOrder AS idOrder, "
                  "V.visible = 1 AND V.not_used = 0 AS Offered, O.idVat IS NOT NULL AS Stored, O.netto AS Netto, "
                  "O.vat AS Vat, O.brutto AS Brutto, O.NettoWal, O.VatWal, O.BruttoWal, O.Fixed "
                  "FROM v_erp_vat V LEFT JOIN opng_vat O ON O.idVat = V.ID AND O.idnoper = ? ORDER BY V.IdOrder",
                  (*FHeader)["GUID"]->AsString()};
    Reopen();
    GetDataSet()->SetLogChanges(false);
    FTable.clear();
    WithAllRows([this] {
        ReadEachRow(*GetDataSet(), [this] {
            if (FieldByName("Stored")->AsBoolean())
                FTable[KeyValue().toInt()] = CurrentRow();
        });
    });
    const bool isStored = !FTable.isEmpty();
    if (!isStored)
        FTable = TableOfHeader();
    NoteCurrency();
    FLastOfPositions.reset();
    if (isStored || IsTyped())
        FLastOfPositions = TableOfPositions();
    ShowTable();
}

/// For a document that was written without its rows.
TVatTable TShellVatTable::TableOfHeader() const
{
    const TDecimal rate = AmountOrZero(*FHeader, "kurs");
    TVatTable table;
    for (const TVatRateSlot &slot : VatRateSlots) {
        const TDecimal net = AmountOrZero(*FHeader, slot.NetField());
        const TDecimal vat = slot.HasVatField ? AmountOrZero(*FHeader, slot.VatField()) : 0;
        const TVatAmounts home{net, vat, net + vat};
        if (home != TVatAmounts())
            table[slot.IdnVat] = {home, InCurrencyAt(home, rate)};
    }
    return table;
}

TVatTable TShellVatTable::TableOfPositions() const
{
    const TDataSet *const source = ChangesDataSet ? ChangesDataSet : FPositions;
    if (!FollowsPositions || DataSetIsEmpty(source))
        return {};
    const bool fromGross = VatFromGross(*FHeader);
    return ChangesDataSet ? VatTableOfChanges(Corrected, SumPositionChanges(*source), fromGross, VatRateOfIdnVat)
                          : VatTableOf(SumPositions(*source), fromGross, VatRateOfIdnVat);
}

void TShellVatTable::RecalcFromPositions(bool mayAsk)
{
    if (!IsActive())
        LoadFromHeader();
    PostIfEditing();
    if (!FollowsPositions)
        return SetTable(InHeadersCurrency());
    const TVatTable ofPositions = TableOfPositions();
    if (!IsTyped())
        return SetTable(std::exchange(FLastOfPositions, ofPositions) == ofPositions ? FTable : ofPositions);
    if (mayAsk && GivesUpTypedTable(ofPositions))
        return FollowPositionsAgain();
    if (mayAsk)
        FLastOfPositions = ofPositions;
    SetTable(InHeadersCurrency(ofPositions));
}

/// In the document's own currency, as the paper has it: at another rate a typed table follows.
static bool AreWorthTheSame(const TVatTable &one, const TVatTable &other)
{
    return std::ranges::equal(one.asKeyValueRange(), other.asKeyValueRange(), [](const auto &a, const auto &b) {
        return a.first == b.first && a.second.InCurrency == b.second.InCurrency;
    });
}

bool TShellVatTable::GivesUpTypedTable(const TVatTable &ofPositions) const
{
    const TDocKindRec &kind = DocKinds((*FHeader)["rodzaj"]->AsInteger());
    const bool isConverted = IntegerOrZero(*FHeader, "Waluta") != FCurrency;
    if ((FLastOfPositions && (isConverted || AreWorthTheSame(ofPositions, *FLastOfPositions))) ||
        (kind.IsImport() && KeepsTypedVatOfImports()))
        return false;
    // Only a supplier's paper can be right against the positions.
    if (kind.Group != dgPurchases && kind.Kind != dkZakupInwestycyjny)
        return true;
    return VatTotals(FTable).Home == TVatAmounts() ||
           DBScreenApp->AskYesNo("Suma wartości wynikająca z pozycji dokumentu\nróżni się od wartości w tabelce VAT.\n"
                                 "Czy przeliczyć wartości na podstawie pozycji? \n"
                                 "(Wartości w tabelce VAT ulegną zmianie)");
}

void TShellVatTable::FollowPositionsAgain()
{
    CancelIfEditing();
    ChangeRow(*FHeader, [this] { PutValue(*FHeader, TypedTableField, 0); });
    FLastOfPositions.reset();
    RecalcFromPositions();
    Q_EMIT TableChanged();
}

/// In another currency a typed table is worth what it was; at another rate what was not typed at home follows, with the
/// duty that the positions bear.
TVatTable TShellVatTable::InHeadersCurrency(const TVatTable &ofPositions) const
{
    const int currency = IntegerOrZero(*FHeader, "Waluta");
    const TDecimal rate = AmountOrZero(*FHeader, "kurs"), duty = AmountOrZero(*FHeader, "wartclo");
    TVatTable table = FTable;
    for (const auto &[idnVat, row] : table.asKeyValueRange()) {
        // What was typed while there was no other currency is no second amount beside that of the paper.
        if (FCurrency == 0 && currency != 0 && row.Entry == veTypedAtHome)
            row.Entry = veTypedInCurrency;
        if (currency != FCurrency || (!FollowsPositions && row.InCurrency == TVatAmounts()))
            row.InCurrency = InCurrencyAt(row.Home, rate);
        else if (row.Entry == veTypedAtHome) {
            if (rate != FRate && duty.IsZero())
                row.Home = WithTypedTax(row, FRate, rate);
        } else if ((rate != FRate || duty != FDuty) && row.InCurrency != TVatAmounts()) {
            row.Home = AtExchangeRate(row.InCurrency, rate);
            if (!duty.IsZero())
                row.Home += BesideCurrency(ofPositions.value(idnVat), rate);
        }
    }
    return table;
}

void TShellVatTable::NoteCurrency()
{
    FCurrency = IntegerOrZero(*FHeader, "Waluta");
    FRate = AmountOrZero(*FHeader, "kurs");
    FDuty = AmountOrZero(*FHeader, "wartclo");
}

void TShellVatTable::SetTable(const TVatTable &table)
{
    const bool changed = table != FTable;
    FTable = table;
    NoteCurrency();
    WriteToHeader();
    if (changed)
        ShowTable();
}

void TShellVatTable::ShowTable()
{
    {
        const QScopedValueRollback busy(FBusy, true);
        WithAllRows([this] { ChangeEveryRow(*GetDataSet(), [this] { PutRow(FTable.value(KeyValue().toInt())); }); });
        GetDataSet()->SetFiltered(true);
    }
    Q_EMIT TableChanged();
}

bool TShellVatTable::IsRowShown()
{
    const int idnVat = FieldByName("IdVat")->AsInteger();
    const auto hidden = [&](const auto &rate) { return rate.IdnVat == idnVat && !rate.Visible(); };
    return FTable.contains(idnVat) ||
           (FOffersAllRates && FieldByName("Offered")->AsBoolean() && std::ranges::none_of(VatRateVisibility, hidden));
}

void TShellVatTable::OfferAllRates(bool offer)
{
    FOffersAllRates = offer;
    if (IsActive())
        ReapplyFilter(GetDataSet());
    First();
}

void TShellVatTable::WriteToHeader()
{
    TDataSet &header = *FHeader;
    ChangeRow(header, [&] {
        for (const TVatRateSlot &slot : VatRateSlots) {
            const TVatAmounts amounts = FTable.value(slot.IdnVat).Home;
            PutAmount(header, slot.NetField(), amounts.Net);
            if (slot.HasVatField)
                PutAmount(header, slot.VatField(), amounts.Vat);
            PutAmount(header, slot.GrossField(), amounts.Gross);
        }
        const TVatRow totals = VatTotals(FTable);
        PutAmount(header, "netto", totals.Home.Net);
        PutAmount(header, "vat", totals.Home.Vat);
        PutAmount(header, "brutto", totals.Home.Gross + header["bezodliczen"]->AsDecimal());
        PutAmount(header, "nettoWal", totals.InCurrency.Net);
        PutAmount(header, "BruttoWal", totals.InCurrency.Gross);
    });
}

void TShellVatTable::SendRows()
{
    if (!FollowsPositions || IsTyped()) // otherwise the server sums them itself
        ChangeBuffer(Rows());
}

/// Statements that write the table to the server's copy of the document.
TSqlText TShellVatTable::Rows() const
{
    const QString document = (*FHeader)["GUID"]->AsString();
    TVatTable table = FTable;
    table[ivZero]; // without one there are no sums
    QList<QVariantList> rows;
    for (const auto &[idnVat, row] : table.asKeyValueRange()) {
        QVariantList values{document, idnVat, int(row.Entry)};
        for (const TVatColumn &column : VatColumns)
            values += QVariant::fromValue(row.*column.Side.*column.Amount);
        rows += values;
    }
    // It stands in the header's currency, and the clerk has been asked about the positions.
    return TSqlText("DELETE FROM opng_vat_e WHERE IdnOper = ?; ", document) +
           BuildInsertSQL("opng_vat_e",
                          {"idnoper", "idVat", "Fixed", "netto", "vat", "brutto", "NettoWal", "VatWal", "BruttoWal"},
                          rows) +
           TSqlText("; UPDATE opng_e SET vat_kurs = 0, vat_pozycji = '' WHERE GUID = ?", document);
}

void TShellVatTable::AfterPostHook()
{
    const int idnVat = KeyValue().toInt();
    const TVatRow row = CurrentRow();
    if (FBusy || row == FTable.value(idnVat))
        return;
    if (row == TVatRow{.Entry = row.Entry})
        FTable.remove(idnVat);
    else
        FTable[idnVat] = row;
    FLastOfPositions = TableOfPositions();
    ChangeRow(*FHeader, [this] {
        PutValue(*FHeader, TypedTableField, 1);
        WriteToHeader();
    });
    Q_EMIT TableChanged();
}
