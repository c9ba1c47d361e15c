#include "C_NadzorProd.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SeenFields.h"
#include "framework/filters/TFilterConteners.h"
#include "platform/data/Formats.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"

namespace {

TColumnDef Hours(const char *name, const char *label)
{
    return Money(name, label, 9).Format("#,##0.##\" h\"").ZeroAs("-").Sum();
}

/// The server gives a fraction.
TColumnDef Share(const char *name, const char *label)
{
    return Col(name, label, 8).Align(taRightJustify).OnGetText([](TField *share, QString &text, bool) {
        const TDecimal percent = (share->AsDecimal() * 100).Rounded(2);
        text = percent == 0 ? QString("brak") : FormatNumber("0.##", percent) + "%";
    });
}

TColumnDef Worth(const char *name, const char *label)
{
    return Money(name, label, 11).ZeroAs("").Sum();
}

constexpr int NamesOfRow = 6;
constexpr char ColumnsOfOrder[] = "NrPodZlec;NrZlec;NrKontr", ColumnsOfCentre[] = "AreaName;DivName";

void SetColumns(TClientDataSetBrowseShell &shell, std::initializer_list<TFieldDefsItem> columns)
{
    shell.FieldDefs() = {Col("NrPodZlec", "Z l e c e n i a|Podzlecenie", 12),
                         Col("NrZlec", "Z l e c e n i a|Zlecenie", 11),
                         Col("NrKontr", "Z l e c e n i a|Kontrakt", 9),
                         Col("AreaName", "Wydział / g n i a z d o|Gniazdo", 24),
                         Col("DivName", "Wydział / g n i a z d o|Wydział", 16),
                         Col("WydzialStatusNrPodZlec", "Wydział Status Podzlec.", 24).Hidden()};
    for (const TFieldDefsItem &column : columns)
        shell.FieldDefs()[column.FieldName] = column;
}

/// Whoever works in a production department begins with it.
void DefineCentreFilters(TClientDataSetBrowseShell &shell, const char *storedId, bool withPeriod)
{
    const auto oneOf = [](const char *field, const char *label, const char *key, const char *shown,
                          const TSqlText &rows) {
        return Filter(field, label).Named(field).LookUp(key, shown, rows).Flags({ffEqu, ffIN});
    };
    TFilterItem department = oneOf("ad.divGUID", "Wydział", "GUID", "Symbol;Nazwa", Departments);
    shell.DefineFilters(
        storedId,
        {oneOf("ad.NrPodZlec", "Podzlecenie", "NrWewn", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf("P")),
         oneOf("ad.NrZlec", "Zlecenie", "NrWewn", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf("Z")),
         BeginningWithOwn(department),
         oneOf("ad.AreaGUID", "Gniazdo", "GUID", "Symbol;Nazwa",
               "SELECT Symbol, Nazwa, GUID FROM v_area_nodes WHERE `Type` = 'G' ORDER BY Symbol")});
    if (withPeriod)
        shell.GetFilters()->Filters.Define(
            {Filter("DataOdDo", "Okres").Named("DataOdDo").Type(ftDate).Flags({ffBetween})});
    shell.RememberFilters();
}

} // namespace

TShell_GniazdaStan::TShell_GniazdaStan()
{
    SetupShell(kmList, "ad", {});
    Permissions = {};
    DefaultSQL = "SELECT ad.* FROM t_ad_pr_gniazda_zlec ad";
    SetColumns(*this, {
                          Quantity("Seria", "Serie|Seria"),
                          Quantity("SeriaDone", "Serie|Wykonano").Sum(),
                          Share("Progress", "Serie|Postęp"),
                          Hours("TimeCaps", "Dokumentac.|Deklar."),
                          Hours("TimeDone", "Dokumentac.|Wykorz."),
                          Hours("TimeCapsOBUN", "OBUN|Deklar."),
                          Hours("TimeDoneOBUN", "OBUN|Wykorz."),
                          Hours("TimeCaps_ALL", "Razem|Deklar."),
                          Hours("TimeDone_ALL", "Razem|Wykorz."),
                      });
    DefineCentreFilters(*this, "cds_GniazdaStan", false);
}

TShell_GniazdaOkres::TShell_GniazdaOkres()
{
    SetupShell(kmList, "ad", {});
    Permissions = {};
    DefaultSQL = "SELECT ad.* FROM t_ad_gniazda_okres ad";
    SetColumns(*this, {
                          Quantity("Seria", "R e a l i z a c j a|Narast.|Seria"),
                          Quantity("SeriaDone", "R e a l i z a c j a|Narast.|Wykonano").Sum(),
                          Share("Progress", "R e a l i z a c j a|Narast.|Postęp"),
                          Quantity("Seria_Okres", "R e a l i z a c j a|w okresie|Seria okres"),
                          Quantity("SeriaDone_Okres", "R e a l i z a c j a|w okresie|Realiz.").Sum(),
                          Share("Progress_Okres", "R e a l i z a c j a|w okresie|Postęp okres"),
                          Hours("TimeCaps", "G o d z.   n a r a s t.|Dokum.|Deklar."),
                          Hours("TimeDone", "G o d z.   n a r a s t.|Dokum.|Wykorz."),
                          Hours("TimeCapsOBUN", "G o d z.   n a r a s t.|OBUN|Deklar."),
                          Hours("TimeDoneOBUN", "G o d z.   n a r a s t.|OBUN|Wykorz."),
                          Hours("TimeCaps_ALL", "G o d z.   n a r a s t.|Razem|Deklar."),
                          Hours("TimeDone_ALL", "G o d z.   n a r a s t.|Razem|Wykorz."),
                          Share("TimeDoneProc_ALL", "G o d z.   n a r a s t.|% wyk.godz."),
                          Hours("Time_pozostalo", "G o d z.   n a r a s t.|Pozost."),
                          Hours("TimeCaps_Okres", "G o d z.   w   o k r e s i e|Dokum.|Deklar."),
                          Hours("TimeDone_Okres", "G o d z.   w   o k r e s i e|Dokum.|Wykorz."),
                          Hours("TimeCapsOBUN_Okres", "G o d z.   w   o k r e s i e|OBUN|Deklar."),
                          Hours("TimeDoneOBUN_Okres", "G o d z.   w   o k r e s i e|OBUN|Wykorz."),
                          Hours("TimeCaps_Okres_ALL", "G o d z.   w   o k r e s i e|Razem|Deklar."),
                          Hours("TimeDone_Okres_ALL", "G o d z.   w   o k r e s i e|Razem|Wykorz."),
                          Share("TimeDoneProc_Okres_ALL", "G o d z.   w   o k r e s i e|% wyk.godz."),
                          Worth("WartoscCaps_ALL", "R o b o c i z n a|Narast.|Robocizna"),
                          Worth("WartoscDone_ALL", "R o b o c i z n a|Narast.|Zrealiz."),
                          Worth("WartoscCaps_Okres_ALL", "R o b o c i z n a|w okresie|Robocizna"),
                          Worth("WartoscDone_Okres_ALL", "R o b o c i z n a|w okresie|Zrealiz."),
                      });
    for (const QString &column : (QString(ColumnsOfOrder) + ';' + ColumnsOfCentre).split(';'))
        FieldDefs()[column].Version = LayoutsKnowNeeds;
    DefineCentreFilters(*this, "cds_GniazdaOkres", true);
}

/// What is added up for a work centre has no order, and what is for an order no work centre.
void TShell_GniazdaOkres::AfterOpenHook()
{
    TClientDataSetBrowseShell::AfterOpenHook();
    for (TField *const column : GetDataSet()->FieldList(ColumnsOfOrder))
        ShowWhileNeeded(*column, ViewCode != "G");
    for (TField *const column : GetDataSet()->FieldList(ColumnsOfCentre))
        ShowWhileNeeded(*column, ViewCode != "P");
}

TSqlText TShell_GniazdaOkres::GetPreOpenSQL()
{
    const TFilterItem &period = *GetFilters()->Filters.FindByName("DataOdDo");
    const auto day = [&period](const QVariant &value) {
        return period.Narrows() ? period.Typed(value).toDate().toString(Qt::ISODate) : "";
    };
    return {"CALL ad_pr_Tool('GNIAZDA_okres', '', '', ?, ?, '', '')", day(period.ValueDown), day(period.ValueUp)};
}

/// The period is an argument of the call. The others ask for work centres of sub-orders, so sums are made of what they
/// leave.
TSqlText TShell_GniazdaOkres::PrepareFilteredSQL(const TSqlText &sql)
{
    TSqlText filtered = sql;
    for (const auto &filter : GetFilters()->Filters)
        if (filter->Name != "DataOdDo" && filter->Narrows())
            filtered = AddSQLWhere(filtered, filter->GetSQLCondition());
    if (ViewCode.isEmpty())
        return filtered;
    static const QHash<QString, QString> shares{
        {"Progress", "SUM(ad.SeriaDone) / NULLIF(SUM(ad.Seria), 0)"},
        {"Progress_Okres", "SUM(ad.SeriaDone_Okres) / NULLIF(SUM(ad.Seria), 0)"},
        {"TimeDoneProc_ALL", "SUM(ad.TimeDone_ALL) / NULLIF(SUM(ad.TimeCaps_ALL), 0)"},
        {"TimeDoneProc_Okres_ALL", "SUM(ad.TimeDone_Okres_ALL) / NULLIF(SUM(ad.TimeCaps_ALL), 0)"}};
    QStringList columns;
    for (const auto &column : FieldDefs()) {
        const QString usual = columns.size() < NamesOfRow ? "MIN(ad.%1)" : "SUM(ad.%1)";
        columns += shares.value(column->FieldName, usual.arg(column->FieldName)) + " AS " + column->FieldName;
    }
    return TSqlText("SELECT " + columns.join(", ") + " FROM (") + filtered +
           (ViewCode == "G" ? ") ad GROUP BY ad.AreaGUID ORDER BY DivName, AreaName"
                            : ") ad GROUP BY ad.PodzlecGUID ORDER BY NrPodZlec");
}
