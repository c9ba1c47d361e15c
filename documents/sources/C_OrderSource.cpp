#include "C_OrderSource.h"

#include "documents/buffer/D_OpngE.h"
#include "documents/buffer/E_OpngE.h"
#include "documents/editors/E_Sprzedaz.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/values/C_PositionRules.h"
#include "documents/wizard/E_RodzOperDlg.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/calendar/C_Kalendarz.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "shell/start/TDVerolan.h"

static const TSetting<bool> AsksForOrderPrices(TOPNGInfo::Path, "Pokaz_wybor_przepisywania_cen", true);
static const TSetting<bool> TakesOrdersRemarks(TOPNGInfo::Path, "PrzepiszUwagiZZamowienia", false);
static const TSetting<bool> TakesProductionRemarks(TOPNGInfo::Path, "PrzepiszUwagiZZlecenia", false);
static const TSetting<bool> TakesProductionOrdersKey(TOPNGInfo::Path, "PrzepiszGUIDZleceniaProd", false);
static const TSetting<bool> TakesOrdersCategories(TOPNGInfo::Path, "PrzepiszKatColZZamowienia", false);

static int NumberIn(const TDataSet &row, const char *name)
{
    const TField *const field = row.FindField(name);
    return field ? field->AsInteger() : 0;
}

TOrderSource::TOrderSource(const TDataSet &order, const TDataSet &positions, TOrderPrices prices)
    : FOrder(order), FPositions(positions), FPrices(prices), FKind(order["rodzaj"]->AsInteger())
{
}

QSet<int> TOrderSource::Kinds() const
{
    switch (FKind) {
    case dkZamowienieOdbiorcy:
    case dkZamowienieEksportowe:
        return {dkParagon, dkFaktura, dkRachunek, dkWZ, dkFakturaEksportowa, dkDostawaUE};
    case dkZamowienieDoDostawcy:
    case dkZamowienieImportowe:
        return {dkFakturaZakupu, dkPZ, dkImport, dkNabycieUE};
    default:
        return {Start().Kind};
    }
}

TNgTransact TOrderSource::Start() const
{
    const int ordered = NumberIn(FOrder, "idnmagazyn");
    const int dispatch = NumberIn(FOrder, "magazynwys") != 0 ? NumberIn(FOrder, "magazynwys") : ordered;
    TNgTransact start{.KontrGUID = FOrder["kontrGUID"]->AsString(), .Currency = NumberIn(FOrder, "waluta")};
    if (const TField *const rate = FOrder.FindField("kurs"); rate && FPrices == opOrdered)
        start.Rate = rate->AsDecimal();
    switch (FKind) {
    case dkZamowienieOdbiorcy:
    case dkZamowienieEksportowe:
        start.Kind = FOrder.FindField("rodzaj2") ? NumberIn(FOrder, "rodzaj2") : int(dkFaktura);
        start.SourceWarehouse = dispatch;
        return start;
    case dkZamowienieDoDostawcy:
    case dkZamowienieImportowe:
        start.Kind = dkFakturaZakupu;
        start.TargetWarehouse = dispatch;
        return start;
    case dkZamowienieWewnetrzne:
        start.Kind = dkMM;
        start.SourceWarehouse = ordered;
        start.TargetWarehouse = dispatch;
        return start;
    case dkZlecenieProdukcyjne:
        return StartOfProduction(start);
    default:
        throw EError("Zamówienia tego rodzaju nie realizuje się dokumentem.");
    }
}

/// The department's materials go out, or its products come in.
TNgTransact TOrderSource::StartOfProduction(TNgTransact start) const
{
    const TDataSet &department = FPositions.IsEmpty() ? FOrder : FPositions;
    const int warehouse = NumberIn(department, "idnmagazyn");
    if (NumberIn(department, "MagTyp") == mtIssue) {
        start.Kind = dkRW;
        start.SourceWarehouse = warehouse;
    } else {
        start.Kind = dkPW;
        start.TargetWarehouse = warehouse;
    }
    return start;
}

bool TOrderSource::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    FillHeader(document);
    // Prices are in the order's currency; the document may have been asked for in another.
    const int ordered = NumberIn(FOrder, "waluta"), wanted = document["Waluta"]->AsInteger();
    if (wanted != ordered)
        document.Set("Waluta", ordered);
    if (const TField *const rate = FOrder.FindField("kurs"); rate && rate->AsDecimal() > 0 && FPrices == opOrdered)
        TakeRateOf(FOrder, *document.GetNgDataSet());
    CopyOrderPositions(FPositions, document, FPrices);
    if (GoesAbroad(FOrder) && !GoesAbroad(*document.GetNgDataSet()))
        SetHomeVat(*document.GetPoDataSet());
    if (wanted != ordered)
        ChangeCurrency(*document.GetNgDataSet(), *document.GetPoDataSet(), wanted);
    document.CheckPositions(pcNoPositions | pcOnlyServices | pcAllZero);
    return true;
}

QString ConcernsOrder(const QString &number)
{
    return QString("%1 ...nr-u zamówienia").arg(number);
}

void TOrderSource::FillHeader(TINgPoCOM &document) const
{
    const auto take = [&](std::initializer_list<const char *> names) {
        for (const char *const name : names) {
            const TField *const ordered = FOrder.FindField(name);
            if (ordered && !ordered->AsString().isEmpty() && ordered->AsString() != u"0")
                document.SetIfThere(name, ordered->Value());
        }
    };
    const bool production = FKind == dkZlecenieProdukcyjne;
    KeepTypedBuyer(*document.GetNgDataSet(), FOrder);
    take({"AkwizytorGUID", "platnikGUID", "sposobplatn", "spedycja", "info1", "info2", "ZlecenieGUID", "areaGUID"});
    if (production ? TakesProductionRemarks() : TakesOrdersRemarks())
        take({"uwagi"});
    if (document.Kind().Kind == dkWZ && FOrder.FindField("rodzaj2"))
        document.Set("rodzaj2", FOrder["rodzaj2"]->Value());
    if (TakesOrdersCategories())
        take({"KatCol0", "KatCol1", "KatCol2", "KatCol3", "KatCol4"});
    if (production) {
        if (TakesProductionOrdersKey())
            document.Set("ZlecenieGUID", FOrder["GUID"]->Value());
        if (!FPositions.IsEmpty())
            document.Set("Wydzial", NumberIn(FPositions, "wydzial"));
    }
    DateStandingOrder(document);
    QString concerns = ConcernsOrder(FOrder["nrzamw"]->AsString());
    if (const TField *const theirs = FOrder.FindField("nrzamwkontr"); theirs && !theirs->AsString().isEmpty())
        concerns += QString(" Nr zam. odbiorcy: %1").arg(theirs->AsString());
    document.Set("dotyczy", concerns);
}

/// The goods of a standing order leave on the last working day before they are due.
void TOrderSource::DateStandingOrder(TINgPoCOM &document) const
{
    const TField *const due = FOrder.FindField("terminrealizacji");
    if (!due || due->IsNull() || NumberIn(FOrder, "zamwpermn") == 0 || !DocKinds(FKind).IsOrderOf(dpCustomer))
        return;
    SysKalendarz->ReadAgain();
    const QDate day = SysKalendarz->PriorWorkingDay(due->AsDate());
    for (const char *const date : {"datawystaw", "datasprzed", "datawplywu"})
        document.Set(date, day);
}

// With a clerk

std::optional<TOrderPrices> AskOrderPrices(int orderKind, bool isAbroad)
{
    const TDocKindRec &kind = DocKinds(orderKind);
    if (kind.IsOneOf({dkZlecenieProdukcyjne, dkZamowienieWewnetrzne}))
        return opOrdered;
    const bool buys = kind.IsOrderOf(dpSupplier);
    TUpodobania &preferences = DBPlacesSprzedaz()->Preferences();
    const int usual = preferences.ReadBool("Używam domyślnego przepisania cen")
                          ? preferences.ReadInteger(buys ? "Dla przychodu przypisz cenę" : "Dla rozchodu przypisz cenę")
                          : int(opOrderedAtRateOfDay);
    if (!AsksForOrderPrices() || (buys && !isAbroad))
        return TOrderPrices(usual);
    QStringList ways{"Cena walutowa i kurs z zamowienia", "Cena walutowa pobierana z zamowienia, ale kurs dzisiejszy",
                     "Cena walutowa zostaje naliczona od poczatku dla tego towaru"};
    if (!isAbroad) // there is no rate to choose
        ways = {"Cena z zamówienia", "Cena naliczona od początku dla tego towaru"};
    else if (buys)
        ways.removeLast();
    const int first = isAbroad ? opOrdered : opOrderedAtRateOfDay;
    const int chosen = DBScreenApp->ChooseRadio("Wybierz sposoby przepisywania cen z zamówień:", ways, usual - first);
    return chosen < 0 ? std::nullopt : std::optional(TOrderPrices(first + chosen));
}

static bool AskHowToRealise(const TOrderSource &source, TNgTransact &start)
{
    const int currency = start.Currency;
    if (source.Kinds().size() > 1) {
        if (ExecuteChooseKindDlg(start, source.Kinds()) < 0)
            return false;
        if (!DocKinds(start.Kind).Abroad)
            start.Currency = currency;
    }
    int temporary = start.Temporary.value_or(DefaultTemporaryOfKind(start.Kind));
    if (!ConfirmNewDocument(start.Kind, start.SourceWarehouse, start.TargetWarehouse, temporary))
        return false;
    start.Temporary = temporary;
    return true;
}

bool MayRealiseOrder(const TDataSet &order)
{
    const TOrderSource source(order, order);
    const bool production = order["rodzaj"]->AsInteger() == dkZlecenieProdukcyjne;
    if (!production)
        CheckWarehouseRights(source.Start().SourceWarehouse, source.Start().TargetWarehouse);
    const QSet<int> kinds = production ? QSet<int>{dkPW, dkRW} : source.Kinds();
    const auto mayMake = [](int kind) { return DVerolan->DocumentKindLevel(kind).Level >= rlCreate; };
    return std::any_of(kinds.begin(), kinds.end(), mayMake) ||
           MayCreateDocument(*std::min_element(kinds.begin(), kinds.end())); // says what is missing
}

bool RealiseOrder(TClientDataSet &order, TClientDataSet &positions)
{
    TNgTransact start = TOrderSource(order, positions).Start();
    const bool isForeign = start.Currency > 1;
    if (!AskHowToRealise(TOrderSource(order, positions), start))
        return false;
    const bool isAbroad = isForeign || start.Currency > 1;
    const auto prices = AskOrderPrices(order["rodzaj"]->AsInteger(), isAbroad);
    if (!prices)
        return false;
    TOrderSource source(order, positions, *prices);
    const TNgTransact ordered = source.Start();
    start.Rate = start.Currency == ordered.Currency ? ordered.Rate : 0;
    const auto edit = [&](auto &document, const auto &positions, const auto &show) {
        if (!document.NewDocument(start, &source))
            return false;
        if (!positions.HasRecords()) {
            DBScreenApp->ShowWarning("Z tych pozycji zamówienia nie można teraz niczego zrealizować.");
            return false;
        }
        TDBPlacesKontrahent::ShowRemarks(start.KontrGUID);
        return show(document);
    };
    if (EditsInBuffer(start.Kind)) {
        TDOpngE buffer;
        const auto close = qScopeGuard([&] {
            if (buffer.Header.IsActive())
                buffer.Close();
        });
        return edit(buffer, buffer.Positions, EditBufferedDocument);
    }
    TDSprzedaz sale;
    return edit(sale, sale.Positions(), EditDocument);
}
