#include "TurnoverColumns.h"

#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/C_SeenDocuments.h"

TColumnDef KindColumn(const QString &name, const QString &label)
{
    return Col(name, label, 7).Align(taLeftJustify).OnGetText([](TField *field, QString &text, bool) {
        text = field->IsNull() ? QString() : RodzajSymbol(field->AsInteger());
    });
}

namespace {

using TTurnoverColumns = std::vector<TRareColumn>;

TTurnoverColumns Together(std::initializer_list<TTurnoverColumns> groups)
{
    TTurnoverColumns all;
    for (const TTurnoverColumns &group : groups)
        all.insert(all.end(), group.begin(), group.end());
    return all;
}

/// Half of these cells belong to the side that the position is not on.
TColumnDef OfOneSide(TColumnDef column)
{
    return column.ZeroAs(" ");
}

/// Below the list stands the share that all the profit has in that sum.
TColumnDef ProfitShare(const QString &name, const QString &label, const QString &base)
{
    TColumnDef column = OfOneSide(Percent(name, label));
    column.Item.SummaryOptions.AggExpression = QString("Sum(zysk_r) * 100 / (%1)").arg(base);
    return column;
}

TTurnoverColumns WhatAndWho()
{
    return {
        {Col("datawplywu", "Data"), "PO.datawplywu"},
        {KindColumn("rodzaj", "Rodzaj"), "PO.rodzaj"},
        {Col("nrdokfin", "Numer", 15).Frozen(),
         "COALESCE(NULLIF(NG1.nrdokfin, ''), IF(NG.grupaoper = 2, NG.nrdokmag, NG.nrdokfin))"},
        {Col("kontrsymbol", "Kontrahent", 12), "NG.kontrsymbol"},
        {Col("towrsymb", "Symbol towaru", 13), "PO.towrsymb"},
        {Col("nazwa", "Nazwa", 26), "IFNULL(TW.Nazwa, PO.towrnazwa)"},
    };
}

TTurnoverColumns ShownFigures(const TTurnoverSides &sides)
{
    const auto share = [](const char *base) {
        return "ROUND(100 * " + ProfitOfTurnover() + " / NULLIF(" + base + ", 0), 2)";
    };
    return {
        {OfOneSide(Quantity("ilosc_r", "Rozchód|Ilość", 8)).Sum(), sides.Quantity(tsIssue) + " * (PO.Tymczasowa = 0)"},
        {OfOneSide(Money("wartnet_r", "Rozchód|Netto")).Sum(), sides.Value(tsIssue, "wartnet")},
        {OfOneSide(Money("zysk_r", "Rozchód|Zysk", 11)).Sum(), ProfitOfTurnover()},
        {ProfitShare("marza_r", "Rozchód|Marża", "Sum(wartnet_r)"), share("PO.znak * PO.wartnet")},
        {ProfitShare("narzut_r", "Rozchód|Narzut", "Sum(wartnet_r) - Sum(zysk_r)").Hidden(), share("PO.koszt")},
        {OfOneSide(Money("wartmag_r", "Rozchód|Wartość mag.")).Sum().Hidden(), sides.StockValue(tsIssue)},
        {OfOneSide(Quantity("ilosc_p", "Przychód|Ilość", 8)).Sum(),
         sides.Quantity(tsReceipt) + " * (PO.Tymczasowa = 0)"},
        {OfOneSide(Money("wartnet_p", "Przychód|Netto", 13)).Sum(), sides.Value(tsReceipt, "wartnet")},
        {OfOneSide(Money("wartmag_p", "Przychód|Wartość mag.")).Sum().Hidden(), sides.StockValue(tsReceipt)},
        // What was moved to another warehouse is left there.
        {OfOneSide(Quantity("iloscpozost", "Pozostało", 9)).Sum(), sides.IsOn(tsReceipt) + " * PO.iloscpozost"},
    };
}

TTurnoverColumns HiddenFigures(const TTurnoverSides &sides)
{
    TTurnoverColumns columns;
    for (const auto &[side, suffix, title] : {std::tuple(tsIssue, "r", "Rozchód|"), {tsReceipt, "p", "Przychód|"}}) {
        const auto name = [suffix = suffix](const char *stem) { return QString(stem) + suffix; };
        const auto label = [title = title](const char *words) { return QString(title) + words; };
        columns.insert(columns.end(),
                       {{OfOneSide(Price(name("cenanet_"), label("Cena netto"))).Sum(), sides.Price(side)},
                        {OfOneSide(Percent(name("rabat_"), label("Rabat"))), sides.IsOn(side) + " * ABS(PO.rabat)"},
                        {OfOneSide(Money(name("wartbrt_"), label("Brutto"))).Sum(), sides.Value(side, "wartbrt")},
                        {OfOneSide(Quantity(name("ilosc_t"), label("Ilość tymczasowa"))).Sum(),
                         sides.Quantity(side) + " * (PO.Tymczasowa <> 0)"}});
    }
    columns.insert(
        columns.end(),
        {
            {Price("cenanet", "Cena netto"), SeenValue("PO.cenanet")},
            {Price("cenabrt", "Cena brutto"), SeenValue("PO.cenabrt")},
            {Price("CenaNetZRab", "Cena netto z rabatem"), SeenValue("IFNULL(PO.wartnet / NULLIF(PO.ilosc, 0), 0)")},
            {Price("cenanetzrbt", "Cena z rabatem w walucie"),
             SeenValue("IF(PO.guidkorpo = '', IFNULL(PO.wartnetWal / NULLIF(PO.ilosc, 0), 0), "
                       "PO.cenanet * (100 - PO.rabat) / 100)")},
            {Price("cenamag", "Cena mag."), SeenValue("PO.cenamag")},
            {Money("WartNetWal", "Netto w walucie"), SeenValue("PO.znak * PO.wartnetWal")},
            {Money("wartvat", "Wartość VAT").Sum(), SeenValue("(PO.Tymczasowa = 0) * PO.wartvat")},
            {Money("odliczeniWartVat", "VAT wg odliczenia"),
             SeenValue("ROUND(PO.wartvat * CASE PO.odliczenieVAT WHEN 0 THEN 0 WHEN 1 THEN 0.5 WHEN 3 THEN 0.25 "
                       "WHEN 4 THEN 0.8 ELSE 1 END, 2)")},
            {Money("wartpozost", "Wartość pozostała").Sum(), SeenValue(sides.IsOn(tsReceipt) + " * PO.wartpozost")},
            {Money("wart_c_ewidenc", "Wartość w cenach ewid.").Sum(), SeenValue("ROUND(PO.ilosc * TW.cenaewid, 2)")},
            {Quantity("wydano", "Wydano").Sum(), "IF(PO.domagazynu <> 0, PO.wydano, 0)"},
            {Quantity("Dostepne", "Dostępne").Sum(),
             "CASE WHEN PO.domagazynu = 0 THEN 0 WHEN PO.Tymczasowa <> 0 THEN ABS(PO.ilosc) - PO.wydano "
             "ELSE LEAST(ABS(PO.ilosc) - PO.wydano, PO.iloscpozost) END"},
            {Quantity("zwrocono", "Zwrócono"), "IF(PO.rodzaj = 11, PO.wydano, 0)"},
            {Quantity("dostepne_do_zwrotu", "Dostępne do zwrotu"), "IF(PO.rodzaj = 11, PO.ilosc - PO.wydano, 0)"},
            {KindColumn("rodzaj_fin", "Rodzaj dok. fin."), "IFNULL(NG1.rodzaj, PO.rodzaj)"},
        });
    for (TRareColumn &column : columns)
        column.Column.Hidden();
    return columns;
}

TTurnoverColumns OfDocument()
{
    const auto warehouse = [](const char *column) {
        return "(SELECT Opis FROM Magazyny WHERE IdnMagazynu = PO." + TSqlText(column) + ")";
    };
    const auto order = [](const char *column) {
        return "IFNULL((SELECT Z." + TSqlText(column) +
               " FROM zmpo ZP JOIN zmng Z ON Z.GUID = ZP.idnng WHERE ZP.GUID = NULLIF(PO.GUIDzm, '')), '')";
    };
    return {
        {Col("nrdokmag", "Nr dok. mag.", 15), "NG.nrdokmag"},
        {Col("nrwewn", "Nr wewnętrzny", 15), "NG.nrwewn"},
        {Col("datawystaw", "Data wystawienia")},
        {Col("datasprzedFV", "Data sprzed (FV)"),
         "IF(PO.idnoperfin NOT IN ('', PO.idnoper), NG1.datasprzed, PO.datasprzed)"},
        {Col("dataplatnosci", "Termin płatności"), "IFNULL(NG1.dataplatnosci, NG.dataplatnosci)"},
        {Col("ZMagNazwa", "Z magazynu", 18), warehouse("zmagazynu")},
        {Col("DoMagNazwa", "Do magazynu", 18), warehouse("domagazynu")},
        {Col("dlmagazynu", "Dla magazynu", 18)},
        {Col("nrzamw", "Nr zamówienia", 15), order("nrzamw")},
        {Col("nrzamwkontr", "Nr zamówienia kontrahenta", 15), order("nrzamwkontr")},
        {Col("nr_zleceniakoszt", "Nr zlecenia w dokumencie", 15), "ZL.nr_zlecenia"},
        {Col("RodzajDowodu", "Rodzaj dowodu", 10), "NG.RodzajDowodu"},
        {Col("wzordekr", "Wzór dekretacji", 12), "NG.wzordekr"},
        {Col("Waluta", "Waluta", 6), "(SELECT Symbol FROM waluty WHERE IDN = NG.Waluta)"},
        {Col("idnuser", "Użytkownik", 12), "NG.idnuser"},
        {Col("opis", "Opis", 30), "NG.opis"},
        {Col("dotyczy", "Dotyczy", 30), "CAST(NG.dotyczy AS CHAR(2000))"},
        {Col("UwagiZNaglowka", "Uwagi z nagłówka", 30),
         "IF(" + VisibleDocuments("NG") + ", CAST(NG.uwagi AS CHAR(2000)), '')"},
        {Col("kontrnazwa", "Nazwa kontrahenta w dokumencie", 30), "NG.kontrnazwa"},
        {Col("NazwaKontrah", "Nazwa kontrahenta", 30), "K.nazwa"},
        {Col("TreeNodeK", "Kategoria hier. kontrah.", 28), "K.TreeNode"},
        {Col("PlatnFinSymb", "Płatnik", 13),
         "IFNULL((SELECT Symbol FROM kontrah WHERE GUID = NULLIF(NG1.platnikGUID, NG1.KontrGUID)), NG1.kontrsymbol)"},
        {Col("Akwizytor", "Akwizytor", 20), "(SELECT nazwa FROM kontrah WHERE GUID = NG.AkwizytorGUID)"},
    };
}

TTurnoverColumns OfPosition()
{
    const auto millimetres = [](const char *column) { return "1000 * PO." + TSqlText(column); };
    const auto size = [&](const char *column) {
        return "CAST(NULLIF(GREATEST(" + millimetres(column) + ", 0), 0) AS DOUBLE)";
    };
    TTurnoverColumns columns{
        {Col("towrnazwa", "Nazwa w dokumencie", 30)},
        {Col("towrnazwa2", "Druga nazwa", 30)},
        {Col("JednostkaNazwa", "J.m.", 5), "(SELECT Nazwa FROM Jednostki WHERE idn = PO.Jednostka)"},
        {Col("StawkaVat", "Stawka VAT", 6), "(SELECT shortname FROM v_erp_vat WHERE ID = PO.IdnVat)"},
        {Col("idn", "Kod partii")},
        {Col("nrseryjny", "Nr seryjny", 16)},
        {Col("termin_waznosci", "Termin ważności")},
        {Col("datadostawy", "Data dostawy"), "(SELECT D.datawplywu FROM oppo D WHERE D.GUID = PO.GUID_dostawy)"},
        {Quantity("ilosczreal", "Ilość zrealizowana")},
        {Col("zrealizowana", "Zrealizowana", 10),
         "CASE WHEN PO.zrealizowana = 0 THEN 'Nie' WHEN PO.zmagazynu <> 0 AND ABS(PO.ilosc) <> ABS(PO.ilosczreal) "
         "THEN 'Czesciowo' ELSE 'Tak' END"},
        {IsSet("tymczasowa", "Tymczasowa")},
        {Quantity("inwnbo", "BO inwentaryzacji")},
        {Quantity("waga", "Waga").Sum(), "PO.ilosc * (SELECT kg FROM v_towr_kg WHERE GUID = PO.idntowr)"},
        {Quantity("waga_pozycji", "Waga pozycji").Sum(), "PO.waga"},
        {Quantity("wymiar_x_mm", "Wymiar X [mm]"), millimetres("wymiar_x")},
        {Quantity("wymiar_y_mm", "Wymiar Y [mm]"), millimetres("wymiar_y")},
        {Quantity("wymiar_z_mm", "Wymiar Z [mm]"), millimetres("wymiar_z")},
        {Col("wymiar_xyz_mm", "Wymiary", 22), "CONCAT(NULLIF(CONCAT_WS(' × ', " + size("wymiar_x") + ", " +
                                                  size("wymiar_y") + ", " + size("wymiar_z") + "), ''), ' mm')"},
        {Col("info", "Nr zlecenia z pozycji dok.", 16)},
        {Col("info2", "Info 2", 16)},
        {Col("info3", "Info 3", 16)},
        {Col("info4", "Info 4", 16)},
        {Col("UwagiZPozycji", "Uwagi z pozycji", 30), "CAST(PO.uwagi AS CHAR(2000))"},
        {Col("pkwiu", "PKWiU", 12)},
        {Col("alocaltime", "Ostatnia zmiana"), "PO.`localtime`"},
    };
    for (int column = 0; column < PositionCategories; ++column)
        columns.push_back(
            {Col(QString("katcol%1").arg(column), PositionCategoryLabel(column), 16), PositionCategorySQL(column)});
    return columns;
}

TTurnoverColumns OfGoods()
{
    TTurnoverColumns columns{
        {Col("symbol", "Symbol z karty", 13), "TW.symbol"},
        {Col("Usluga", "Rodzaj karty towarowej", 14),
         "(SELECT DisplayValue "
         "FROM slowniki_pierwotne "
         "WHERE Slownik_GUID = 'TYP_KART_TOW' AND `Value` = CONCAT(TW.usluga))"},
        {Col("treenode", "Klasyf. towarów", 30), "TW.TreeNode"},
        {Col("wyroznik", "Wyróżnik", 10), "TW.wyroznik"},
        {Col("kategoria", "Kategoria", 20), "TW.kategoria"},
        {Col("kod_kreskowy", "Kod kreskowy", 14), "TW.Kod_kreskowy"},
        {Col("pcn", "PCN", 12), "TW.pcn"},
        {Col("klasyfikacja_ADRstr", "Klasyfikacja ADR", 20),
         "(SELECT opis FROM klasyfikacja_adr WHERE idn = TW.klasyfikacja_ADR)"},
    };
    for (int segment = 1; segment <= 6; ++segment) {
        const QString name = QString("nazwa_segment%1").arg(segment);
        columns.push_back({Col(name, QString("Segment nazwy %1").arg(segment), 14), TSqlText::Name("TW." + name)});
    }
    return columns;
}

} // namespace

std::vector<TRareColumn> MainTurnoverColumns(const TTurnoverSides &sides)
{
    return Together({WhatAndWho(), ShownFigures(sides), HiddenFigures(sides)});
}

std::vector<TRareColumn> RareTurnoverColumns()
{
    return Together({OfDocument(), OfPosition(), OfGoods()});
}
