#include "C_WorkTimeStatements.h"

#include <QScopedValueRollback>

#include "C_RDB.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "production/statements/C_PrintTOB.h"
#include "production/statements/R_TOBPresentRep.h"

namespace {

struct TWorkTimeStatement
{
    int Number;
    TStatement Statement;
};

const QList<TWorkTimeStatement> &WorkTimeStatements()
{
    using C = TStatementColumn;
    using TColumns = QList<C>;
    const auto hours = [](const char *field, const char *title) { return C{field, title, 10, C::Amount, C::Total}; };
    const C number{"nr_ewid", "Nr ewid.", 9}, person{"osoba", "Nazwisko, imiona", 28}, account{"konto", "Zlecenie", 13},
        called{"opis", "Nazwa zlecenia", 34}, work{"rodzaj", "Rodzaj pracy", 18}, division{"wydzial", "Wydział", 8},
        day{"dzien", "Dzień", 11}, plain = hours("godz", "Godz."), night = hours("nocne", "Godz. nocne"),
                                   half = hours("godz150", "Godz. 150%"), twice = hours("godz200", "Godz. 200%"),
                                   all = hours("razem", "Razem"), cost{"koszt", "Koszt [zł]", 12, C::Amount, C::Total};
    const C total{"razem", "Wszystkie godziny", 16, C::Amount, C::Total};
    const TColumns everything{plain, night, half, twice, all};
    const auto statement = [](int menuNumber, const char *code, const char *caption, const TColumns &columns,
                              bool grouped = true) {
        return TWorkTimeStatement{menuNumber,
                                  {.Id = QString("PL_CP_") + code,
                                   .Caption = caption,
                                   .Table = {.Code = code, .Columns = columns, .Grouped = grouped}}};
    };
    static const QList<TWorkTimeStatement> statements{
        statement(11, "RD", "CP RD - lista raportów dziennych zatwierdzonych",
                  TColumns{account, work, number, person} + everything),
        statement(12, "ZB", "CP ZB - zestawienie godzin pracy brygad", TColumns{number, person} + everything),
        statement(18, "ZB2", "CP ZB2 - zestawienie godzin pracy brygad (nocne)",
                  {number, person, total, hours("nocne", "w tym nocne")}),
        statement(19, "ZB3", "CP ZB3 - zestawienie godzin pracy brygad (nadliczbowe)",
                  {number, person, total, hours("godz150", "w tym 150%"), hours("godz200", "w tym 200%")}),
        statement(13, "ZBO", "CP ZBO - zestawienie nadgodzin ", {day, division, half, twice}),
        statement(14, "ZM", "CP ZM - zestawienie godzin pracy wg dni i zleceń ",
                  TColumns{account, called, division} + everything),
        statement(16, "KZ", "CP KZ - zestawienie kosztów zleceń na wydziale", {account, called, work, all, cost}),
        statement(17, "KZA", "CP KZA - zestawienie ogólne kosztów zleceń ", {account, called, all, cost}, false)};
    return statements;
}

/// The filters are those of the list.
class TShellWorkTime : public TShellPrintStatement
{
public:
    TShellWorkTime(const TStatement &statement, const TShellAkordDRP &reports)
        : TShellPrintStatement(statement, {}), FCondition(TSqlText(reports.GetFilters()->GetSQLWhere()))
    {
        const QScopedValueRollback asTheyAre(reports.GetFilters()->SaveProfileAfterDlg, false); // not as last stored
        SetFilters(reports.GetFilters());
    }

    TSqlText CallFor(const TStatementTable &table) const override
    {
        return {"CALL fr_pl_CP(?, ?)", table.Code, QVariant::fromValue(Condition())};
    }
    /// The days of its reports: whoever reads hours asks of which month they are.
    QString Heading() const override
    {
        return SqlWork->GetStringValue("SELECT CONCAT('Raporty od ', DATE_FORMAT(MIN(A.data_wykonania), '%d.%m.%Y'), "
                                       "' do ', DATE_FORMAT(MAX(A.data_wykonania), '%d.%m.%Y')) "
                                       "FROM akord_drp_ng A JOIN akord_drp_po AP ON AP.GUID_ng = A.GUID "
                                       "LEFT JOIN Pracownicy P ON P.GUID = AP.GUID_pracownika "
                                       "WHERE " +
                                       Condition());
    }

private:
    TSqlText Condition() const
    {
        const TSqlText visible =
            FCondition.IsEmpty() ? VisibleReports("A") : FCondition + " AND " + VisibleReports("A");
        return Statement.Table.Code == u"RD" ? visible + " AND A.zamkniety = 1" : visible; // the approved ones
    }

    const TSqlText FCondition;
};

} // namespace

void AddWorkTimeStatements(TPopupPresenterItems &menu)
{
    // Costs tell what people earn: they are for those who settle the month.
    const bool seesCosts = User->GetLevel("Agregator_3") > rlNone;
    for (const TWorkTimeStatement &one : WorkTimeStatements())
        if (seesCosts || one.Statement.Table.Columns.last().Field != "koszt")
            menu.AddReport({one.Statement.Caption, one.Number});
}

bool PrintWorkTimeStatement(int number, const TShellAkordDRP &reports, TPrintKind kind)
{
    for (const TWorkTimeStatement &one : WorkTimeStatements())
        if (one.Number == number) {
            TShellWorkTime rows(one.Statement, reports);
            RTOBPresentRep->PresentShell(one.Statement.Id, &rows, {}, {}, {},
                                         TPresentMode(PrintKindToReportMode(kind)));
            return true;
        }
    return false;
}
