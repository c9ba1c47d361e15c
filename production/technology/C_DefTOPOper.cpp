#include "C_DefTOPOper.h"

#include "framework/data/ChosenColumns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/organisation/C_LabourRates.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/TSQLConnection.h"
#include "production/construction/C_TOB.h"

namespace Lookups {
const TLookupSql
    OperationDefinitions("SELECT GUID, CONCAT(IF(deleted, '(nieaktywna) ', ''), SymbolNazwa) AS SymbolNazwa, "
                         "AreaSymbol FROM v_pr_rcpo WHERE Res_Type = 'W' ORDER BY deleted, 2",
                         "GUID", "SymbolNazwa;AreaSymbol");
const TLookupSql WorkCentres("SELECT GUID, Symbol, Nazwa FROM v_area_nodes WHERE `Type` IN ('', 'W', 'G', 'N', 'PROD') "
                             "ORDER BY Symbol",
                             "GUID", "Symbol;Nazwa");
} // namespace Lookups

static constexpr char DefinitionNormFormat[] = "#,##0.######";

TShellDefTOPOper::TShellDefTOPOper()
{
    SetupShell(kmList, "P", "GUID");
    DefaultSQL = "SELECT P.*, GetJednostki2Str(P.jednostka, P.pr_jednostka_in, '') AS pr_jednostka_MulStr "
                 "FROM v_pr_rcpo P";
    FieldDefs() = {Col("SymbolNazwa", "Symbol nazwa", 34),
                   Col("towrsymb", "Symbol", 8),
                   Col("Opis", "Opis", 28).Hidden(),
                   Col("AreaNazwa", "Miejsce/gniazdo", 24),
                   Quantity("Ilosc", "Ilość", 7).Format(DefinitionNormFormat),
                   Col("pr_jednostka_MulStr", "Jednostka", 9),
                   Quantity("TPZ", "TPZ", 6),
                   Price("cena_kalulacyjna", "Cena kalkulacyjna").Needs(CostRights),
                   ChosenFrom(Col("Res_Type", "Typ zasobu", 16), Lookups::Dictionary("RESOURCE_TYPE")),
                   YesNo("IsTop", "TOP"),
                   YesNo("deleted", "Nieaktywna"),
                   Col("UnitPrice_Rate", "Stawka", 10).Hidden(),
                   YesNo("pr_podtyp_oper", "Zbiorcza").Hidden(),
                   Col("Top_oper_def_type", "Id typu def. oper.", 8).Hidden(),
                   ChosenFrom(Col("areaGUID", "Id miejsca", 12).Hidden(), Lookups::WorkCentres),
                   Col("jednostka", "Id Jednostki").Hidden(),
                   Col("pr_jednostka_in", "Id jednostka prod").Hidden(),
                   Col("IdnTowr", "Id towaru").Hidden(),
                   Col("idnNG", "Id nagłówka").Hidden()};
    GetDataSet()->SetIndexFieldNames("SymbolNazwa");
}

TShellEDefTOPOperPo::TShellEDefTOPOperPo()
{
    SetupShell(kmRecord, "P", "GUID");
    DefaultSQL = "SELECT P.* FROM rcpo P";
    FieldDefs() = {
        Col("towrsymb", "Symbol").Required(),
        Price("cena_kalulacyjna", "Cena").Needs(CostRights),
        Quantity("Ilosc", "Ilość").Format(DefinitionNormFormat).Rule("Ilosc >= 0", "Ilość nie może być ujemna."),
        Quantity("TPZ", "TPZ").Rule("TPZ >= 0", "TPZ nie może być ujemny."),
        Col("UnitPrice_Rate", "Stawka").OnChange([](TField *rate) { TakeAmountsOfRate(*rate, {"cena_kalulacyjna"}); }),
        OtherColumns()};
}

void TShellEDefTOPOperPo::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    constexpr int hours = 3; // operations of one unit stand together
    GetDataSet()->SetFieldValues(
        "Res_Type;IsTop;Ilosc;jednostka;Top_oper_def_type;TPZ;cena_kalulacyjna;pr_podtyp_oper;deleted",
        QVariantList{"W", 1, 1, hours, "O", 0, 0, 0, 0});
}

/// Technologists type the symbol, and get the first operation that has it. Foremen issue cards for a work centre.
QMap<QString, QString> TShellEDefTOPOperPo::Oddities() const
{
    const bool isNew = GetDataSet()->UpdateStatus() == usInserted;
    const auto changes = [&](const char *name) {
        return isNew || FieldByName(name)->Value() != FieldByName(name)->OldValue();
    };
    const QString symbol = FieldByName("towrsymb")->AsString();
    QMap<QString, QString> oddities;
    if (FieldByName("Res_Type")->AsString() != "W" || FieldByName("IsTop")->AsInteger() == 0 ||
        FieldByName("deleted")->AsInteger() != 0)
        return oddities; // nobody can choose it
    if (changes("towrsymb"))
        if (const QString other =
                SqlWork->GetStringValue({"SELECT Opis FROM v_pr_rcpo_praca WHERE towrsymb = ? AND GUID <> ? LIMIT 1",
                                         symbol, KeyValueAsString()});
            !other.isEmpty())
            oddities["towrsymb"] = QString("Symbol \"%1\" ma już operacja \"%2\".").arg(symbol, other);
    if (changes("areaGUID") && FieldByName("areaGUID")->AsString().isEmpty())
        oddities["areaGUID"] = "Bez miejsca jej operacje nie trafią na żadną kartę realizacji pracy.";
    return oddities;
}

/// Without its mark it is in no list any more, as if it had been deleted.
bool TShellEDefTOPOperPo::CanApply()
{
    PostIfEditing();
    if (HasRecords() && FieldByName("IsTop")->AsInteger() == 0) {
        CheckUnused();
        if (!DBScreenApp->AskYesNo("Bez znaku \"TOP\" ta definicja zniknie ze wszystkich list, jak usunięta.\n"
                                   "Czy na pewno ją zapisać?"))
            return RefuseFor("IsTop");
    }
    const QMap<QString, QString> oddities = HasRecords() ? Oddities() : QMap<QString, QString>();
    if (!oddities.isEmpty() &&
        !DBScreenApp->AskYesNo(oddities.values().join(u'\n') + "\nCzy mimo to zapisać tę definicję?", false))
        return RefuseFor(oddities.lastKey());
    return TDBAppShellModify::CanApply();
}

void TShellEDefTOPOperPo::ApplyRecord()
{
    TDBAppShellModify::ApplyRecord();
    SqlWork->ExecSQL({"CALL pr_TOP_Take_Centre(?)", KeyValueAsString()});
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), TobChanged);
}

void TShellEDefTOPOperPo::BeforeDeleteHook()
{
    CheckUnused();
}

void TShellEDefTOPOperPo::CheckUnused() const
{
    const QString key = KeyValueAsString();
    if (key == FreeCentreDefinition || key.startsWith("rcpo_"))
        throw EError("Tej definicji nie można usunąć: program sam tworzy z niej operacje.");
    if (SqlWork->GetValue({"SELECT 1 FROM zmpo WHERE rcpoGUID = ? LIMIT 1", key}).isValid())
        throw EError("Tej definicji nie można usunąć: są z niej operacje. Można ją oznaczyć jako nieaktywną.");
}

void TShellEDefTOPOperPo::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    RefreshLookups();
}
