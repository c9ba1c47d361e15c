#include "E_Realizacja.h"

#include "C_PW_RW.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "documents/sources/C_OrderSource.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"

/// Materials leave a warehouse and products enter one: not on the same document. None when the user chose neither.
static std::optional<int> ChooseDirection(const QString &order)
{
    const auto open =
        SqlWork->OpenQuery({"SELECT DISTINCT P.MagTyp FROM zmpo P JOIN v_zmpo_realizacja R ON R.GUID = P.GUID "
                            "WHERE P.idnNG = ? AND P.idntowr <> '' AND R.DoRealizacji > 0 ORDER BY P.MagTyp",
                            order});
    if (open->RecordCount() < 2)
        return open->IsEmpty() ? int(mtNone) : (*open)["MagTyp"]->AsInteger();
    const int chosen =
        DBScreenApp->ChooseRadio("Realizuj", {"Przyjmij wyroby na magazyn", "Wydaj materiały do produkcji"});
    return chosen < 0 ? std::nullopt : std::optional<int>(chosen == 0 ? mtReceipt : mtIssue);
}

bool RealizeOrderPositions(const QString &order, std::optional<TMagTyp> wanted)
{
    const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", order});
    if (wanted ? !MayCreateDocument(wanted == mtIssue ? dkRW : dkPW) : !MayRealiseOrder(*header))
        return false;
    const auto direction = wanted ? std::optional(int(*wanted)) : ChooseDirection(order);
    if (!direction)
        return false;
    // Positions of the same goods share what there is.
    TFlatCDSShell positions(
        {"SELECT 1 AS Checked, P.*, R.DoRealizacji AS Otwarte, R.Dostepne, "
         "R.DoRealizacji, IF(R.Dostepne IS NULL, R.DoRealizacji, "
         "GREATEST(LEAST(R.DoRealizacji, R.Dostepne + R.DoRealizacji - SUM(R.DoRealizacji) OVER same), "
         "0)) AS MogeZrealizowac, J.Nazwa AS JednostkaStr "
         "FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja "
         "JOIN v_zmpo_realizacja R ON R.GUID = P.GUID LEFT JOIN Jednostki J ON J.idn = P.jednostka "
         "WHERE P.idnNG = ? AND P.idntowr <> '' AND P.MagTyp = ? AND (R.DoRealizacji > 0 OR P.permanentne = 1) "
         "WINDOW same AS (PARTITION BY P.idntowr, R.wydaje ORDER BY P.Lp, P.idn) ORDER BY P.Lp, P.idn",
         order, *direction});
    positions.CheckFieldName = "Checked";
    positions.FieldDefs() = {
        Col("towrsymb", "Symbol", 16),   Col("towrnazwa", "Nazwa", 42),  Quantity("MogeZrealizowac", "Realizuj teraz"),
        Col("JednostkaStr", "J.m.", 5),  Quantity("ilosc", "Zamówiono"), Quantity("zrealizowano", "Zrealizowano"),
        Quantity("Dostepne", "Dostępne")};
    positions.Reopen();
    TClientDataSet &rows = *positions.GetDataSet();
    if (rows.IsEmpty()) {
        DBScreenApp->ShowInfo(!wanted               ? "To zamówienie jest już zrealizowane w całości."
                              : wanted == mtReceipt ? "Na tym zleceniu nie ma już wyrobów do przyjęcia."
                                                    : "Na tym zleceniu nie ma już materiałów do wydania.");
        return false;
    }
    const QString customer =
        SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", (*header)["kontrGUID"]->Value()});
    const QString which = ConcatWithSeparator("Realizuj " + (*header)["nrzamw"]->AsString(), customer, ": ");
    if (!EDBChoiceExecuteEditable(which, positions, "MogeZrealizowac", {.Size = QSize(900, 420)}))
        return false;
    // Only the ones that he has ticked, in the quantities that he wants.
    ForEachRow(rows, [&] {
        const TDecimal quantity = rows["MogeZrealizowac"]->AsDecimal();
        if (rows["Checked"]->AsInteger() == 0 || quantity <= 0)
            return rows.Delete();
        rows.Edit();
        rows["DoRealizacji"]->SetValue(QVariant::fromValue(quantity));
    });
    rows.First();
    if (rows.IsEmpty()) {
        DBScreenApp->ShowInfo("Żadna pozycja nie jest zaznaczona.");
        return false;
    }
    return RealiseOrder(*header, rows);
}

/// Internal issues for the order, and production orders that make its goods: these have taken their materials.
static TSqlText MaterialsTakenBy(const QString &order)
{
    return {"SELECT GROUP_CONCAT(nr ORDER BY nr SEPARATOR ', ') "
            "FROM (SELECT O.nrdokmag AS nr FROM opng O "
            "JOIN zmng N ON N.GUID = ? AND N.nrzamw <> '' AND O.datawystaw >= DATE(N.datawystaw) "
            "WHERE O.rodzaj = ? AND O.deleted = 0 AND _Names_Number(O.dotyczy, N.nrzamw) UNION SELECT W.nrzamw "
            "FROM zmpo P JOIN v_planprodpo_zam V ON V.zmpoGUID = P.GUID AND V.ilosc > V.wydano "
            "JOIN zmpo M ON M.GUID = V.GuidZleceniaPo JOIN zmng W ON W.GUID = M.idnNG WHERE P.idnNG = ?) taken",
            order, int(dkRW), order};
}

bool IssueMaterialsByRecipes(const QString &order)
{
    if (!MayCreateDocument(dkRW))
        return false;
    TShellPW_RW needs;
    if (const QString taken = needs.MadeOfSame.Ask(MaterialsTakenBy(order));
        !taken.isEmpty() &&
        !DBScreenApp->AskYesNo(QString("Materiały na to zamówienie są już na dokumentach: %1.\nCzy wydać je jeszcze "
                                       "raz?")
                                   .arg(taken),
                               false))
        return false;
    TFlatCDSShell warehouses("SELECT IdnMagazynu, Opis FROM Magazyny WHERE `Status` = 0 ORDER BY IdnMagazynu");
    warehouses.KeyFieldName = "IdnMagazynu";
    warehouses.FieldDefs() = {Col("IdnMagazynu", "Nr", 5), Col("Opis", "Magazyn", 40)};
    warehouses.Reopen();
    if (!EDBChoiceExecute("Wybierz źródłowy magazyn dla dokumentu", warehouses) || !warehouses.HasRecords())
        return false;
    needs.IssueWarehouse = warehouses.KeyValue().toInt();
    if (!needs.FromOrder(order) || !EDBChoiceExecute("Zestaw pozycji do realizacji", needs, {.Size = QSize(900, 420)}))
        return false;
    return IssueDocument(needs.Start(), needs);
}
