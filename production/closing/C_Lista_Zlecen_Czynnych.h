#pragma once

#include <QDate>

#include "framework/data/TClientDataSetBrowseShell.h"

/// The right of the supervisor: at the level of editing he closes and reopens.
inline constexpr char ClosingRight[] = "Tesmar_NadzorProd";

/// The sub-orders in which a department has a share, with its masses and hours, in a period and since the beginning.
/// The user chooses department and period among the filters.
class TShellLista_Zlecen_Czynnych : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellLista_Zlecen_Czynnych();

    enum TGroup { Closed, Open, ToBeClosed };
    TGroup Group() const { return TGroup(FieldByName("Grupa")->AsInteger()); }
    /// Empty while the list is about all departments.
    QString DepartmentGUID() const;

protected:
    TSqlText GetPreOpenSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;

private:
    const TFilterItem &Condition(const char *name) const;
};

/// Closes a department's share in a sub-order, or opens it again. A refusal is raised.
void CloseAtDepartment(const QString &caseGUID, const QString &divGUID, const QDate &day);
void ReopenAtDepartment(const QString &caseGUID, const QString &divGUID);

/// The departments of production, to choose from. Whatever happens in a bay belongs to the department that it is a part
/// of.
inline constexpr char Departments[] =
    "SELECT GUID, Symbol, Nazwa FROM v_pr_division WHERE GUID = GUID_Wydzialu ORDER BY Symbol";
/// The one in which the user works; empty for everybody else.
QString OwnDepartment();
/// A condition on departments, which is that at first.
TFilterItem BeginningWithOwn(TFilterItem department);
