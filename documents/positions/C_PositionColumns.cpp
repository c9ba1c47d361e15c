#include "C_PositionColumns.h"

#include "documents/register/C_Operacje.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/ChosenColumns.h"
#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/data/TLookupSql.h"
#include "framework/props/JClasses.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/organisation/D_Area_Nodes.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"

static void YesWhenGiven(TField *field, QString &text, bool)
{
    text = field->AsString().isEmpty() ? "" : "Tak";
}

/// A figure that follows from others of the row, whatever its own column holds.
static TColumnDef Worked(TColumnDef column, TDecimal (*figure)(const TDataSet &row))
{
    return column.ReadOnly().OnGetText(
        [format = column.Item.DisplayFormat, figure](TField *field, QString &text, bool) {
            text = FormatNumber(format, figure(*field->DataSet()));
        });
}

/// What it costs to bring the goods is part of their worth, and of no price on the supplier's paper.
static void WithoutCarriage(TField *field, QString &text, bool display)
{
    const TDecimal cost = AmountOrZero(*field->DataSet(), "koszt_nabycia");
    if (display && cost != 0)
        text = FormatNumber(MoneyFormat, field->AsDecimal() - cost);
}

static void BeforeDiscount(TField *field, QString &text, bool)
{
    if (const TDecimal price = GrossPriceOf(*field->DataSet()); price != field->AsDecimal())
        text = FormatNumber(PriceFormat, price);
}

static TDecimal PurchasePriceOf(const TDataSet &row)
{
    const TDecimal quantity = row["ilosc"]->AsDecimal();
    return quantity == 0 ? 0 : row["wartnet"]->AsDecimal().DividedBy(quantity, 4);
}

static TDecimal CostOf(const TDataSet &row)
{
    return RoundTo2(row["ilosc"]->AsDecimal() * AmountOrZero(row, "t_cenazkpnet"));
}

static TDecimal ProfitOf(const TDataSet &row)
{
    return row["wartnet"]->AsDecimal() - CostOf(row);
}

static TDecimal PercentOf(const TDecimal &part, const TDecimal &whole)
{
    return whole == 0 ? 0 : RoundTo2(Quotient(part * 100, whole));
}

/// What a sale brings, as far as it is known before its goods are valued.
static void AddProfit(TFieldDefsCollection &columns)
{
    columns["zysk"] = Worked(Money("zysk", "Zysk"), ProfitOf);
    columns["marza"] = Worked(Percent("marza", "Marża"), [](const TDataSet &row) {
        return PercentOf(ProfitOf(row), row["wartnet"]->AsDecimal());
    });
    columns["narzut"] =
        Worked(Percent("narzut", "Narzut"), [](const TDataSet &row) { return PercentOf(ProfitOf(row), CostOf(row)); });
    columns.Protect({"zysk", "marza", "narzut"}, ProfitRights);
}

/// What was found against what the books have.
static void AddStockTaking(TFieldDefsCollection &columns)
{
    columns["inwnnied"] = Worked(Quantity("inwnnied", "Niedobór"),
                                 [](const TDataSet &row) { return std::max(-row["ilosc"]->AsDecimal(), TDecimal()); });
    columns["inwnnadw"] = Worked(Quantity("inwnnadw", "Nadwyżka"),
                                 [](const TDataSet &row) { return std::max(row["ilosc"]->AsDecimal(), TDecimal()); });
    columns["wartmagbylo"] = Worked(Money("wartmagbylo", "Wartość było"), [](const TDataSet &row) {
        return RoundTo2(row["iloscbylo"]->AsDecimal() * row["cenanet"]->AsDecimal());
    });
    columns["wartnetjest"] = Worked(Money("wartnetjest", "Wartość jest"), [](const TDataSet &row) {
        return RoundTo2(row["iloscjest"]->AsDecimal() * row["cenanet"]->AsDecimal());
    });
}

void SetPositionName(TField *name, const QString &text)
{
    if (!text.isEmpty() && std::ranges::none_of(text, [](QChar sign) { return sign.isLetter(); }))
        throw EError("„" + text + "” to nie nazwa. Ilość wpisuje się w kolumnie „Ilość”.");
    if (text != name->AsString() && !GoodsOfCode(text).isEmpty() &&
        !DBScreenApp->AskYesNo("„" + text + "” to symbol towaru.\nCzy tak ma się nazywać ta pozycja?", false))
        throw EAbort(); // it stays in the cell, to be taken back
    name->SetValue(text);
}

static TFieldDefsCollection PositionColumns(bool foreignCurrency, bool stockTaking)
{
    const QString home = foreignCurrency ? " PLN" : "";
    TFieldDefsCollection columns{Col("towrsymb", "Symbol", 15),
                                 Col("towrnazwa", "Nazwa", 30).OnSetText(SetPositionName),
                                 Quantity("ilosc", stockTaking ? "+/-" : "Ilość", 7),
                                 Col("JednostkaStr", "J.m.", 4).ReadOnly(),
                                 ChosenFrom(Col("Jednostka", "Jednostka", 8), Lookups::Units),
                                 Quantity("iloscdo", "Ilość do", 6),
                                 Quantity("IleOpakowan", "Opak.", 5),
                                 Quantity("IloscJednPom", "Ilość w j.pom.", 8),
                                 Quantity("ilewopakowaniu", "W opak.", 7).ReadOnly(),
                                 Quantity("iloscbylo", "Ile było").ReadOnly(),
                                 Quantity("iloscjest", "Ile jest"),
                                 Quantity("wydano", "Wydano").ReadOnly(),
                                 Quantity("zrealizowano", "Zrealizowano", 8).ReadOnly(),
                                 YesNo("reserve", "Rezerwacja", 6),
                                 Price("cenanet", stockTaking ? "Cena zakupu" : "Cena netto", 9),
                                 Price("cenabrt", "Cena brutto", 10).OnGetText(BeforeDiscount),
                                 Percent("rabat", "Rabat", 6),
                                 Price("CenaNetWalzRab", "Po rabacie", 9),
                                 Money("wartnetWal", foreignCurrency ? "Wart net wal" : "Netto", 10),
                                 Money("wartnet", "Netto PLN", 10).ReadOnly(),
                                 ChosenFrom(Col("IdnVat", "VAT", 6), Lookups::ShortVatRates),
                                 Money("wartvat", "Kwota VAT" + home, 9),
                                 Money("wartbrt", "Brutto" + home, 10).OnGetText(WithoutCarriage),
                                 Col("odliczenieVAT", "Odliczenie VAT", 8).OneOf({"100%", "50%", "0%", "75%", "20%"}),
                                 Percent("stawkacla", "Stawka cła"),
                                 Money("WartClo", "Cło", 10).ReadOnly(),
                                 Worked(Price("Calc_CenaZakupu", "Cena zakupu", 10), PurchasePriceOf),
                                 Price("cena_dod_1", "Cena dodatkowa 1", 10),
                                 Col("lokalizacja", "Lokalizacja", 14).ReadOnly(),
                                 Col("nrseryjny", "Numery seryjne", 20),
                                 Col("termin_waznosci", "Termin ważności").OnSetText(SetPlannedDay),
                                 Col("TerminRealizacji", "Termin realizacji").Format("dd.mm.yyyy"),
                                 Col("t_pkwiu", "PKWiU towr.", 12).ReadOnly(),
                                 Col("t_pcn", "PCN towr.", 10).ReadOnly(),
                                 Col("t_jpkgtu", "JPK GTU towr.", 8).ReadOnly(),
                                 Col("uwagi", "Uwagi", 30),
                                 Col("uwagi2", "Uwagi 2", 30),
                                 Col("LP", "Lp", 4).ReadOnly(),
                                 Col("Osoba", "Dla kogo", 18).ReadOnly(),
                                 Col("towrnazwa2", "Druga nazwa", 30),
                                 Col("pkwiu", "PKWiU", 12),
                                 Col("GUID_dostawy", "Jest dost.", 6).ReadOnly().OnGetText(YesWhenGiven),
                                 Col("kod_partii", "Kod partii", 9).ReadOnly(),
                                 Col("nrDostawy", "Nr dostawy", 18).ReadOnly(),
                                 ChosenFrom(Col("areaGUID", "Miejsce", 16), Lookups::AreaNodes),
                                 Quantity("waga_jedn", "Waga jedn."),
                                 Quantity("waga", "Waga").ReadOnly(),
                                 Quantity("wymiar_x", "Wymiar X"),
                                 Quantity("wymiar_y", "Wymiar Y"),
                                 Quantity("wymiar_z", "Wymiar Z"),
                                 Price("cena_minimalna", "Cena minimalna", 10).ReadOnly(),
                                 Money("oplata_produktowa", "Opłata produktowa", 10),
                                 Money("koszt_nabycia", "Koszt nabycia", 10).ReadOnly(),
                                 Price("cenamag", "Cena mag.", 10).ReadOnly(),
                                 Money("wartmag", "Wartość mag.", 10).ReadOnly(),
                                 Quantity("iloscpozost", "Pozostało").ReadOnly(),
                                 Money("wartpozost", "Wartość pozostała").ReadOnly(),
                                 Percent("akcyzastawka", "Stawka akcyzy"),
                                 Col("info", "Info", 20),
                                 Col("info2", "Info 2", 20),
                                 Col("info3", "Info 3", 20),
                                 Col("info4", "Info 4", 20)};
    // A copy is called as this contractor wants it, and what follows from its figures follows anew.
    for (const char *const own : {"towrsymb", "IleOpakowan", "IloscJednPom", "CenaNetWalzRab", "nrseryjny"})
        columns[own].NotCopied = true;
    // What is chosen beside the table, or by a command.
    for (const char *const chosen :
         {"idntowr", "RecepturaGUID", "idncennik", "Rodzaj_Przeliczenia", "MagTyp", "St_Zakup"})
        *columns.Add() = Unseen(chosen);
    if (stockTaking)
        AddStockTaking(columns);
    columns.Protect({"Calc_CenaZakupu", "koszt_nabycia", "cenamag", "wartmag", "wartpozost"}, CostRights);
    // Five categories of the contractor, then five of the goods.
    for (int number = 0; number < 10; ++number) {
        const int type = number < 5 ? cctContractors : cctGoods;
        const QString field = QString("kat%1").arg(number);
        if (const QString name = DSlownPierw->GetCatColName(type, number % 5); !name.isEmpty())
            columns[field] = ChosenFrom(Col(field, name, 14), DSlownPierw->CatColValues(type, number % 5));
    }
    return columns;
}

/// Lists name copies of the figures, made for showing; here the figures themselves are shown.
static QString FigureBehind(const QString &name)
{
    static const QHash<QString, QString> figures{{"ccenanetzrab", "CenaNetWalzRab"},
                                                 {"cwartnet", "wartnet"},
                                                 {"cwartvat", "wartvat"},
                                                 {"cwartbrt", "wartbrt"},
                                                 {"ccenabrt", "cenabrt"}};
    return figures.value(name.toLower(), name).toLower();
}

static QStringList ShownColumns(const QString &fieldList, bool foreignCurrency)
{
    QStringList shown;
    for (const QString &listed : fieldList.split(u';', Qt::SkipEmptyParts)) {
        const QString name = FigureBehind(listed);
        if (name == u"wartvat")
            shown += "idnvat";
        if (name != u"wartnet" || foreignCurrency) // in the home currency it says the same twice
            shown += name;
        // Whoever types sees at once what she has got, and in what it is counted.
        if (name == u"towrsymb")
            shown += "towrnazwa";
        else if (name == u"ilosc")
            shown += "jednostkastr";
    }
    shown.removeDuplicates();
    return shown;
}

/// The titles above those of the columns, in their order.
static const struct
{
    const char *Title;
    QStringList Fields;
} Bands[]{{"Towar/Usługa", {"towrsymb", "towrnazwa", "towrnazwa2"}},
          {"Ilość",
           {"ilosc", "JednostkaStr", "Jednostka", "iloscdo", "IleOpakowan", "IloscJednPom", "ilewopakowaniu",
            "iloscbylo", "iloscjest", "wydano", "zrealizowano", "iloscpozost"}},
          {"Ceny/Rabaty",
           {"cenanet", "rabat", "CenaNetWalzRab", "cenabrt", "Calc_CenaZakupu", "cena_dod_1", "cena_minimalna",
            "cenamag", "marza", "narzut"}},
          {"Wartość", {"wartnetWal", "wartnet", "IdnVat", "wartvat", "wartbrt", "wartmag", "wartpozost", "zysk"}},
          {"i n n e", {}},
          {"Kat. kolumnowe", {"kat0", "kat1", "kat2", "kat3", "kat4", "kat5", "kat6", "kat7", "kat8", "kat9"}}};

static int BandOf(const QString &field)
{
    constexpr int others = 4;
    for (int band = 0; band < int(std::size(Bands)); ++band)
        if (Bands[band].Fields.contains(field, Qt::CaseInsensitive))
            return band;
    return others;
}

QString BandOfPositionColumn(const QString &field)
{
    return Bands[BandOf(field)].Title;
}

void ShowPositionColumns(TJClientDataSet &positions, const QString &fieldList, bool foreignCurrency, bool withPrices)
{
    TFieldDefsCollection known = PositionColumns(foreignCurrency, fieldList == QLatin1String(StockTakingColumns));
    const QStringList shown = ShownColumns(fieldList, foreignCurrency);
    const bool isStockTaking = fieldList == QLatin1String(StockTakingColumns);
    if (!isStockTaking && !shown.contains("calc_cenazakupu")) // nothing is earned by buying
        AddProfit(known);
    known["Osoba"].Version = LayoutsKnowNeeds;
    QStringList order = shown;
    for (const auto &column : known)
        if (!shown.contains(column->FieldName, Qt::CaseInsensitive))
            order += column->FieldName;
    if (!isStockTaking)
        std::ranges::stable_sort(order, {}, BandOf);
    TFieldDefsCollection columns;
    for (const QString &name : std::as_const(order)) {
        TFieldDefsItem &added = columns[name] = known[name];
        added.Visible = shown.contains(name, Qt::CaseInsensitive);
        added.Optional = true;
        if (!withPrices && QStringList{MoneyFormat, PriceFormat, PercentFormat}.contains(added.DisplayFormat))
            added.ExtOptions.NeverVisible = true;
    }
    const TDataSetPosition quietly(&positions);
    positions.FieldDefs = columns;
    for (TField *const field : positions.Fields()) {
        ShowWhileNeeded(*field, true); // he may have got the right since
        field->SetVisible(false);
    }
    columns.ApplyToDataSet(positions);
}

QString PositionFieldsOf(const TDocKindRec &kind)
{
    const QString first = "towrsymb;ilosc;iloscdo;IleOpakowan;cenanet;rabat;CCenaNetzRab;wartnetwal;";
    const QString ofPurchase = "wartnet;CWartvat;CWartbrt;ilewopakowaniu;Ccenabrt;Calc_CenaZakupu;towrnazwa";
    if (kind.IsImport())
        return first + "stawkacla;wartclo;" + ofPurchase;
    if (kind.Buys() && kind.Group == dgPurchases)
        return first + ofPurchase;
    return first + "Cwartnet;CWartvat;CWartbrt;ilewopakowaniu;Ccenabrt;towrnazwa;Wartbrt";
}
