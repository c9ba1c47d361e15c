#include "C_SalesStatement.h"

#include "C_Turnover.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "platform/data/TClientDataSet.h"

namespace {

const char *const PeriodColumns[] = {"datasprzed_Ms", "datasprzed_Kw", "datasprzed_Ty", "datasprzed_DzienTy"};
const char *const NameColumns[] = {"kontrsymbol", "kontrnazwa", "TowrSymb", "towrnazwa", "Kat_1"};

void AddColumns(TFieldDefsCollection &columns, std::initializer_list<TColumnDef> more)
{
    for (const TColumnDef &column : more)
        *columns.Add() = column;
}

TColumnDef SalesValue(const QString &name, const QString &label)
{
    return Money(name, label).ZeroAs(" ").Sum();
}

/// Below the list it is the share that one column's sum has in the other's.
TColumnDef SalesShare(const QString &name, const QString &label, const QString &part, const QString &whole)
{
    TColumnDef share = Percent(name, label);
    share.Item.SummaryOptions.AggExpression = QString("Sum(%1) * 100 / Sum(%2)").arg(part, whole);
    return share;
}

void AddPeriodsAndNames(TFieldDefsCollection &columns)
{
    AddColumns(columns, {Col("datasprzed_Ms", "Miesiąc sprzed.", 21).Format("*MY*"),
                         Col("datasprzed_Kw", "Kwartał sprzed.", 12).Format("*QY*"),
                         Col("datasprzed_Ty", "Tydzień sprzed.", 19).Format("*WY*"),
                         Col("datasprzed_DzienTy", "Dzień tyg.", 12).Format("*DW*"),
                         Col("datasprzed_Rok", "Rok sprzed.").Format("0\" rok\"").Hidden(),
                         Col("datasprzed", "Data sprzed.").Hidden(), Col("Kat_1", "Kategoria tow.", 22),
                         Col("kontrsymbol", "Symbol kontrah.", 14), Col("kontrnazwa", "Nazwa kontrah.", 30),
                         Col("TowrSymb", "Symbol towaru", 13), Col("towrnazwa", "Nazwa towaru", 34)});
}

void AddOrderedFigures(TFieldDefsCollection &columns)
{
    AddColumns(
        columns,
        {SalesValue("WartNetPierwotnaZM", "Zamówienia|Wart. zamów."),
         SalesValue("WartNetSprzedZM", "Zamówienia|Realiz."),
         SalesValue("WartNetNieSprzedZM", "Zamówienia|Nie sprzedane"),
         SalesShare("WartNetNieSprzedZM_Proc", "Zamówienia|Nie sprzed. %", "WartNetNieSprzedZM", "WartNetPierwotnaZM")
             .Hidden(),
         SalesValue("WartNetZwrotyZM", "Zamówienia|- zwroty").Hidden(),
         SalesShare("WartNetZwrotyZM_Proc", "Zamówienia|Zwroty %", "WartNetZwrotyZM", "WartNetSprzedZM").Hidden(),
         Quantity("IloscZM", "Ilość w zam.").Sum().Hidden()});
}

void AddSoldFigures(TFieldDefsCollection &columns, bool withOrders)
{
    AddColumns(columns,
               {Col("IleDocAll_Opis", "Sprzedaż|Dokumenty", 10), Quantity("Ilosc", "Sprzedaż|Ilość").Sum(),
                SalesValue("WartNetSprzed_FVWZ", "Sprzedaż|WZ+FV"), SalesValue("WartNetKorekty", "Sprzedaż|- korekty"),
                SalesShare("WartNetKorekty_Proc", "Sprzedaż|Korekty %", "WartNetKorekty", "WartNetSprzed").Hidden(),
                SalesValue("WartNetSprzed_Final", "Sprzedaż|= dochód")});
    if (withOrders)
        AddColumns(columns, {SalesValue("WartNetSprzedDodatkowoZM", "Sprzedaż|+ dodatk.").Hidden(),
                             Money("WartNetDoPlanuZm", "W y n i k|do planu").Format("+#,##0.00;-#,##0.00;\" \"").Sum(),
                             SalesShare("WartNetDoPlanuZm_Proc", "W y n i k|do planu %", "WartNetDoPlanuZm",
                                        "WartNetPierwotnaZM")
                                 .Hidden(),
                             SalesShare("WartNetSprzed_Final_Proc", "W y n i k|Doch./Zam.", "WartNetSprzed_Final",
                                        "WartNetPierwotnaZM")});
    AddColumns(columns, {Percent("Rabat", "Rabat").Hidden(), Col("IleDocAll", "Dok. wszyst.").Hidden(),
                         Col("IleDocSprzed", "Dok. sprzd.").Hidden(), Col("IleDocKorekty", "Dok. koryg.").Hidden(),
                         Quantity("IloscSprzed", "Ilość sprzed.").Sum().Hidden(),
                         Quantity("IloscKorekty", "Ilość koryg.").Sum().Hidden(),
                         SalesValue("WartNetSprzed", "Wartość sprzed.").Hidden(),
                         SalesValue("WartNetSprzed_ZW", "Wartość zwrot.").Hidden()});
}

void AddCorrectedFigures(TFieldDefsCollection &columns)
{
    AddColumns(columns, {Col("IleDocKorekty", "Dok. koryg.", 8).Sum(), Quantity("IloscSprzed", "Ilość sprzed.").Sum(),
                         Quantity("IloscKorekty", "Ilość koryg.").Sum(), Quantity("Ilosc_ZW", "Ilość zwroty").Sum(),
                         Quantity("Zwrot_platny", "Zwrot płatny").Sum().Hidden(),
                         SalesShare("IloscKorekty_Proc", "Koryg. %", "IloscKorekty", "IloscSprzed"),
                         SalesValue("WartNetSprzed", "Wartość sprzed."), SalesValue("WartNetKorekty", "Wartość koryg."),
                         SalesValue("WartNetSprzed_ZW", "Wartość zwrot."),
                         SalesShare("ZwrotowZM_Proc", "Zwroty/Zam.", "Ilosc_ZW", "IloscZM").Hidden(),
                         Quantity("IloscZM", "Ilość w zam.").Sum().Hidden()});
}

void AddWeekdays(TFieldDefsCollection &columns)
{
    AddColumns(columns, {Col("TowrSymb", "Symbol towaru", 13), Col("TowrNazwa", "Nazwa towaru", 34).Hidden(),
                         Col("datasprzed_Ms", "Miesiąc sprzed.", 15).Format("*MY*"),
                         Col("datasprzed_Ty", "Tydzień sprzed.", 24).Format("*WY*"), Col("okres", "Okres tyg.", 18),
                         Col("KontrSymbol", "Symbol kontrah.", 14).Hidden()});
    for (const auto &[name, label] : {std::pair("Pn", "Poniedziałek"),
                                      {"Wt", "Wtorek"},
                                      {"Sr", "Środa"},
                                      {"Cz", "Czwartek"},
                                      {"Pt", "Piątek"},
                                      {"So", "Sobota"},
                                      {"Nd", "Niedziela"},
                                      {"All", "Razem"}})
        AddColumns(columns, {Quantity(QString("Ilosc_") + name, label, 12).ZeroAs(" ").Sum()});
}

} // namespace

// Sales

TShlSalesStatement::TShlSalesStatement(const TSalesSubject &subject, TSalesFigures figures)
    : FSubject(subject), FFigures(figures)
{
    SetupShell(kmList, {}, {});
    if (figures == sfWeekdays)
        AddWeekdays(FieldDefs());
    else
        AddPeriodsAndNames(FieldDefs());
    if (figures == sfCorrections)
        AddCorrectedFigures(FieldDefs());
    if (figures == sfWithOrders)
        AddOrderedFigures(FieldDefs());
    if (figures == sfWithOrders || figures == sfSales)
        AddSoldFigures(FieldDefs(), figures == sfWithOrders);
}

void TShlSalesStatement::Show(const TSalesView &view)
{
    FView = view;
    Reopen();
}

void TShlSalesStatement::ArrangeColumns()
{
    if (!IsActive() || FFigures == sfWeekdays)
        return;
    for (const char *const period : PeriodColumns)
        FieldByName(period)->SetVisible(period == FView.Period || FView.Groups.contains(period));
    for (const char *const name : NameColumns) {
        const bool isBuyer = name == std::string_view("kontrsymbol") || name == std::string_view("kontrnazwa");
        const bool isClass = name == std::string_view("Kat_1");
        const bool isSaid = isClass   ? FView.Statement.endsWith("_Kat1")
                            : isBuyer ? FView.Statement.endsWith("_kontrahentow")
                                      : FView.Statement.endsWith("_towarow");
        FieldByName(name)->SetVisible((isSaid && FView.Names) || FView.Groups.contains(name));
    }
}

TSqlText TShlSalesStatement::GetDefaultSQL()
{
    return SalesStatement(FSubject, FView);
}

TSqlText SalesStatement(const TSalesSubject &subject, const TSalesView &view)
{
    const TSqlText sales = TurnoverOfUser("PO", "NG", "TW"), orders = OrdersOfUser("ZP", "ZM", "TW");
    if (subject.IsGoods)
        return {"CALL ad_t_tools(?, ?, ?, '', ?, ?, ?, '', '', '')",
                view.Statement,
                subject.Key,
                subject.Period,
                view.Condition,
                sales,
                orders};
    const char *const roles[] = {"", "G", "A"};
    return {"CALL ad_k_tools(?, ?, ?, '', ?, ?, ?, ?, '', '')",
            view.Statement,
            subject.Key,
            subject.Period,
            view.Condition,
            roles[subject.Role],
            sales,
            orders};
}

// The contractor

TSqlText AnalysedContractor(const QString &key)
{
    const auto profit = [](const char *figure, const char *name) {
        return TSqlText(SeesProfitOfTurnover() ? ", " : ", IF(TRUE, NULL, ") + figure +
               (SeesProfitOfTurnover() ? " AS " : ") AS ") + name;
    };
    return TSqlText("SELECT K.idn, K.GUID, K.Symbol AS symbol, K.nazwa AS Nazwa, K.nip, K.regon, K.KRS, K.kredyt, "
                    "K.zabezpieczenia, K.kapital_zakladowy, K.forma_prawna, NULLIF(K.nr_umowy, '.') AS nr_umowy, "
                    "K.zalozona, K.rabat, K.odpowiada, K.ostkontakt, K.msc_plan_sprzed, K.obrot_365, K.obrot_90") +
           profit("K.zysk_365", "zysk_365") + profit("K.zysk_90", "zysk_90") +
           profit("ROUND(100 * K.zysk_365 / NULLIF(K.obrot_365, 0), 2)", "Marza_365") +
           profit("ROUND(100 * K.zysk_90 / NULLIF(K.obrot_90, 0), 2)", "Marza_90") +
           ", LEFT(CONCAT_WS(', ', NULLIF(K.ulica, ''), NULLIF(TRIM(CONCAT(K.zipcode, ' ', K.NazwaMiasta)), '')), "
           "90) AS Adres, LEFT(CONCAT_WS(', ', NULLIF(K.W_ulica, ''), "
           "NULLIF(TRIM(CONCAT(K.W_ZipCode, ' ', K.W_NazwaMiasta)), '')), 90) AS AdresKor, " +
           PaymentName("P") +
           " AS Sposob_Platnosci, KK.Symbol AS PlatnikSymbol, LEFT(KK.nazwa, 75) AS PlatnikNazwa, "
           "A.Symbol AS AkwizytorSymb, O.Nazwisko AS GrupaDostep, C.nazwa AS KlasaCenowa, "
           "(SELECT LEFT(GROUP_CONCAT(NrRachunku SEPARATOR ', '), 250) FROM rachbankowe "
           "WHERE KontrGUID = K.GUID AND nieaktywny = 0) AS konta_bankowe "
           "FROM kontrah K LEFT JOIN kontrah KK ON KK.GUID = K.platnikGUID "
           "LEFT JOIN kontrah A ON A.GUID = K.AkwizytorGUID LEFT JOIN platnosc P ON P.idn = K.sposplat "
           "LEFT JOIN osoby O ON O.GUID = K.ugrpGUID LEFT JOIN klasycen C ON C.idn = K.klasacenowa" +
           TSqlText(" WHERE K.GUID = ?", key);
}

TSqlText DiscountsOfContractor(const QString &key)
{
    return {"CALL ad_k_tools('select_rabaty_matrab', ?, 0, '', '', '', '', '', '', '')", key};
}
