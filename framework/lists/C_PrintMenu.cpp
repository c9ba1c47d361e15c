#include "C_PrintMenu.h"

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"

void AddSysMenuReports(TPopupPresenterItems &items, const QString &placeGUID, int firstNumber)
{
    const auto rows = SqlWork->OpenQuery(
        TSqlText("SELECT s.idn, IFNULL(p.idn, 0) AS parent, IF(r.nazwa <> '', r.nazwa, s.caption) AS tytul "
                 "FROM sys_menu s LEFT JOIN rep_scenariusze r ON r.GUID = s.scenario "
                 "LEFT JOIN sys_menu p ON p.GUID = s.parentGUID WHERE s.miejsceguid = ? AND s.Visible = 1 "
                 "AND s.NoPresent = 0 AND (s.scenario = '' OR EXISTS (SELECT 1 FROM rep_sekcje k "
                 "WHERE k.scenario = s.scenario AND k.Not_Used = 0)) ORDER BY parent, s.lp",
                 placeGUID));
    for (; !rows->Eof(); rows->Next()) {
        const int parent = (*rows)["parent"]->AsInteger();
        items.AddReport({.Caption = (*rows)["tytul"]->AsString(),
                         .Number = firstNumber + (*rows)["idn"]->AsInteger(),
                         .Parent = parent > 0 ? firstNumber + parent : -1});
    }
}

QString GetSysMenuScenario(int idn)
{
    return SqlWork->GetStringValue(TSqlText("SELECT scenario FROM sys_menu WHERE idn = ?", idn));
}

bool ChoosePrintFromMenu(const QString &placeGUID, TPrintMenuKind kind, QString &scenario)
{
    static const QHash<TPrintMenuKind, QString> captions = {
        {pmkPreview, QStringLiteral("Wybierz podgląd wydruku")},
        {pmkPrint, QStringLiteral("Wybierz wydruk")},
        {pmkPDF, QStringLiteral("Wybierz wydruk do eksportu do PDF")}};
    TPopupPresenterItems items;
    AddSysMenuReports(items, placeGUID);
    if (items.CountVisible(pkPreview) == 0) {
        DBScreenApp->ShowMessage(QStringLiteral("Problem z uzyskaniem listy do menu :("));
        return false;
    }
    QMenu menu;
    items.FillMenu(pkPreview, &menu);
    int idn = 0;
    if (!DBScreenApp->ChooseReportFromMenu(idn, &menu, captions[kind], {}))
        return false;
    scenario = GetSysMenuScenario(idn);
    return true;
}
