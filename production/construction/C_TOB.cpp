#include "C_TOB.h"

#include "C_ETOB.h"
#include "D_TOB.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterItem.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

TShellTOBPersist_::TShellTOBPersist_(TTobView view)
{
    SetupShell(kmList, "tob", "GUID");
    FieldDefs() = TobColumns(view);
    GetDataSet()->SetIndexFieldNames("SortKey");
}

QString TShellTOBPersist_::ObjectName() const
{
    const TDataSet &object = *GetDataSet();
    QStringList name{M_Tesmar().KindOf(DefObj()).Nazwa + u' ' + object["Symbol"]->AsString()};
    if (const QString title = object["Nazwa"]->AsString(); !title.isEmpty())
        name += title;
    if (DefObj() == tobDetail)
        name += "w elemencie " + object["ElementyParent"]->AsString();
    return name.join(", ");
}

/// Names come by subqueries, which the server answers once for each value, and not by joins, which it makes for each
/// row. SortKey puts position 2 before 10.
TSqlText TShellTOBPersist_::GetDefaultSQL()
{
    const auto nameIn = [](const char *dictionary, const char *value) {
        return "(SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = " + TSqlText(dictionary) +
               " AND `Value` = " + value + ")";
    };
    const auto parameter = [](const QString &name) {
        return TSqlText(QString("IF(tob.%1 = '', '', IFNULL((SELECT S.DisplayValue FROM erp_asort_types A "
                                "JOIN slowniki_pierwotne S ON S.Slownik_GUID = A.%1_Slownik_GUID "
                                "WHERE A.GUID = tob.Asortyment AND S.`Value` = tob.%1), tob.%1)) AS %1_Str, ")
                            .arg(name));
    };
    return "SELECT tob.*, (SELECT Kind FROM pr_techn_def_obj WHERE IDN = tob.Def_Obj) AS Kind, "
           "(SELECT Nazwa FROM erp_asort_types WHERE GUID = tob.Asortyment) AS Asortyment_Nazwa, " +
           parameter("ParamA") + parameter("ParamB") + nameIn("'ATESTY_STALI'", "tob.Atest_ID") + " AS Atest_ID_Str, " +
           nameIn("'PROD_STATUSY_TOB'", "CAST(tob.Status_Tob AS CHAR)") + " AS status_tob_str, " +
           nameIn("'PROD_STATUSY_TOP'", "CAST(tob.Status_Top AS CHAR)") + " AS status_top_str, " +
           TSqlText("IF(tob.Def_Obj = 3, (SELECT E.Symbol FROM pr_tob E WHERE E.GUID = tob.ParentGUID), "
                    "IF(tob.Def_Obj < 0, pr_TOB_GetElementyParent(tob.GUID, tob.Def_Obj, ''), '')) AS ElementyParent, "
                    "IF(tob.koliaGUID = '', '', 'zakoliowany') AS CzyZakoliowany, "
                    "IF(tob.OsobaGUID = '', '', (SELECT CONCAT(nazwisko, ' ', imiona) FROM osoby O "
                    "WHERE O.GUID = tob.OsobaGUID)) AS osobastr, "
                    "IF(tob.Nr_Poz = '', tob.Symbol, LPAD(tob.Nr_Poz, 12, '0')) AS SortKey "
                    "FROM pr_tob tob WHERE tob.Case_GUID = ? AND tob.Def_Obj <> -4",
                    CaseGUID());
}

// The tree of a main window

static const QString LastCasePreference = "Case_GUID";

TShellTOB_::TShellTOB_(TTobView view) : TShellTOBPersist_(view), FView(view)
{
    DefineFilters("cds_TOP", {Filter("tob.Symbol", "Symbol")});
}

TSqlText TShellTOB_::GetDefaultSQL()
{
    const TSqlText all = TShellTOBPersist_::GetDefaultSQL();
    return FView == tvTechnology ? all : AddSQLWhere(all, "tob.Def_Obj > 0 AND tob.Def_Obj <> 3");
}

void TShellTOB_::ShowCase(const QString &caseGUID)
{
    Context = caseGUID;
    Reopen();
    Locate("ParentGUID", QString(""));
    if (ProfileStore) {
        Preferences().WriteString(LastCasePreference, caseGUID);
        ProfileStore->SaveStored(Preferences());
    }
}

QString TShellTOB_::LastCase()
{
    if (!ProfileStore)
        return {};
    ProfileStore->LoadStored(Preferences());
    return SqlWork->GetStringValue("SELECT GUID FROM (" + TShellKontraktyZleceniaChoice::SQLOf("P") +
                                   TSqlText(") P WHERE GUID = ?", Preferences().ReadString(LastCasePreference)));
}

bool TShellTOB_::ChooseCase()
{
    QVariant key = Context;
    if (!ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"))
        return false;
    ShowCase(key.toString());
    return true;
}

int TShellTOB_::AskFilters()
{
    if (!CaseGUID().isEmpty())
        return TShellTOBPersist_::AskFilters();
    ChooseCase();
    return -1; // it has been read, or is not wanted
}

void TShellTOB_::OpenData()
{
    const bool mayBegin = User && qMax(User->GetLevel(ConstructionRight), User->GetLevel(TechnologyRight)) >= rlCreate;
    if (mayBegin && !CaseGUID().isEmpty() &&
        !SqlWork->GetValue({"SELECT 1 FROM pr_tob WHERE Case_GUID = ? LIMIT 1", CaseGUID()}).isValid())
        SqlWork->ExecSQL({"CALL TOB_AppendRootElement(?, ?)", CaseGUID(), M_Tesmar().ChooseRootKind(false)});
    TShellTOBPersist_::OpenData();
}

/// One changed quantity changes rows all over the tree.
void TShellTOB_::RecordsChanged(int place, const QVariantList &)
{
    if (place == siTOB || place == siTOP)
        RefreshAllRows();
}

TShellTOBDetale::TShellTOBDetale(TShellTOB_ &tree) : TShellTOBPersist_(tvDetails), FTree(tree)
{
    Permissions = {};
    MasterLinkField = "ParentGUID";
    LinkToMasterInSQL = true;
    SetMasterShell(&tree);
}

TSqlText TShellTOBDetale::GetDefaultSQL()
{
    Context = FTree.Context;
    return AddSQLWhere(TShellTOBPersist_::GetDefaultSQL(), "tob.Def_Obj = 3");
}

void TShellTOBDetale::RecordsChanged(int place, const QVariantList &)
{
    if (place == siTOB)
        RefreshAllRows();
}

// Objects

TDimensions DimensionsOf(const TDataSet &object)
{
    return {object["Wymiar_X"]->AsDecimal(), object["Wymiar_Y"]->AsDecimal(), object["Wymiar_Z"]->AsDecimal()};
}

void LetMostAllowancesFollow(TDataSet &object, const std::function<bool()> &isTyped)
{
    for (const QString axis : {"X", "Y", "Z"})
        if (TField *const least = object.FindField("naddatek_min" + axis))
            least->OnChange = [&object, most = object["naddatek_max" + axis], isTyped,
                               followed = std::pair<QString, TDecimal>()](TField *changed) mutable {
                const TDecimal limit = most->AsDecimal();
                if (!isTyped() || !(limit.IsZero() || followed == std::pair(object.Bookmark(), limit)))
                    return;
                most->SetValue(changed->Value());
                followed = {object.Bookmark(), most->AsDecimal()};
            };
}

/// As one save; answers with its first value.
static QVariant SaveInTree(const TSqlText &statement)
{
    TSaveScope save(*SqlWork->GetConnection());
    const QVariant answer =
        statement.Text().startsWith("SELECT") ? SqlWork->GetValue(statement) : SqlWork->ExecSQL(statement);
    save.Commit();
    return answer;
}

void RecalcAfterEdit(const QString &caseGUID)
{
    SaveInTree({"CALL pr_Recalc_TOB_After_Edit(?, '')", caseGUID});
}

void TobChanged()
{
    TPlaces::Broadcast(RECORDSCHANGED, int(siTOB), QVariantList());
}

QString CaseOfObject(const QString &guid)
{
    return SqlWork->GetStringValue({"SELECT Case_GUID FROM pr_tob WHERE GUID = ?", guid});
}

QString GetTOBForCase(const QString &caseGUID)
{
    return SaveInTree({"SELECT pr_GetPersistantTOB_ForCase_GUID(?, ?, FALSE)", caseGUID, int(tobWhole)}).toString();
}

QString FindDrawing(const TDataSet &objects, const QString &guid, bool byTechnology)
{
    const QVariantList row =
        objects.Lookup("GUID", guid, byTechnology ? "Def_Obj;ParentGUID_tech" : "Def_Obj;ParentGUID").toList();
    if (row.isEmpty())
        return {};
    return row[0].toInt() == tobDrawing ? guid : FindDrawing(objects, row[1].toString(), byTechnology);
}

bool CheckEnableDelete(const QString &guid, QStringList &reasons)
{
    const auto state = SqlWork->OpenQuery({"CALL pr_TOB_Check_Enable_Delete(?)", guid});
    if (state->IsEmpty())
        return true;
    const auto number = [&](const char *name) { return (*state)[name]->AsInteger(); };
    static const std::pair<const char *, const char *> counted[] = {
        {"IlePotomkow", "Rekord ma %1 potomków"},
        {"Ile_TOP", "Rekord ma %1 oper. techn."},
        {"StatusTOB", "Rekod ma ustawiony status konstrukcyjny %1 "},
        {"StatusTOP", "Rekod ma ustawiony status technologiczny %1 "}};
    for (const auto &[name, text] : counted)
        if (number(name) > 0)
            reasons += QString(text).arg(number(name));
    if (number("Enabled") != 1)
        reasons += "Obiekt jest na karcie, przekazie albo w kolii.";
    const QVariant series = SqlWork->GetValue(
        {"SELECT s.Symbol FROM pr_tob g JOIN pr_tob s ON s.GUID = g.GUID_serii WHERE g.GUID = ?", guid});
    if (series.isValid())
        reasons += QString("Detal podpięty jest do serii <%1>. Po usunięciu seria zostanie przeliczona.")
                       .arg(series.toString());
    return number("Enabled") == 1 && number("StatusTOB") == 0 && (number("StatusTOP") == 0 || number("Ile_TOP") == 0);
}

bool ShowDuplicateSymbols(const QString &caseGUID)
{
    TClientDataSetBrowseShell twice;
    twice.SetupShell(kmList, {}, {});
    twice.DefaultSQL = {"CALL pr_TOB_Get_Powtorzone_Symbole(?)", caseGUID};
    twice.FieldDefs() = {Col("Obiekt", "Obiekt", 10), Col("Ile", "Ile razy", 10), Col("Symbol", "Symbol/nazwa", 20),
                         Col("Rysunek", "Rysunek", 20), Col("Element", "Element", 20)};
    twice.Reopen();
    if (!twice.HasRecords())
        return false;
    DBScreenApp->ShowWarning("Uwaga powtórzone symbole obiektów!");
    EDBChoiceExecute("Powtórzone symbole obiektów", twice);
    return true;
}

void ComputeGoodsSymbols(const QString &caseGUID, const QString &detailGUID)
{
    SaveInTree({"CALL pr_TOB_Set_Goods_Symbols(?, ?)", caseGUID, "" + detailGUID});
    if (const int without = SqlWork->GetIntegerValue(
            {"SELECT COUNT(*) FROM pr_tob WHERE Case_GUID = ? AND ? IN ('', GUID) AND SymbolTowrNg <> '' "
             "AND Def_Obj = 3 AND GUIDTowrNg = ''",
             caseGUID, "" + detailGUID}))
        DBScreenApp->ShowInfo(QString("Detale bez karty towaru: %1. Ich symbol złożono z symbolu asortymentu, gatunku, "
                                      "atestu i wyróżnika.")
                                  .arg(without));
}

// Technology and series

bool CanEditTechnology()
{
    return TPlaces::CanOpen(siTOP) && TPlaces::Place(siTOP)->HasCard();
}

void EditTechnologyOf(const TDataSet &object)
{
    const QString guid = object["GUID"]->AsString(), series = object["GUID_serii"]->AsString();
    if (!series.isEmpty())
        DBScreenApp->ShowInfo("UWAGA - detal ten jest włączony do serii i dla niej będzie edytowana technologia!");
    TPlaces::Place(siTOP)->ModifyItem(series.isEmpty() ? guid : series, omEdit);
}

bool DeleteOperations(const QString &guid, bool withChildren)
{
    const int chosen = DBScreenApp->ChooseRadio(
        "Usunąć operacje: ", {"Dla wszystkich", "Tylko dla Elementów (podzespołów)", "Tylko dla Detali (Serii)"});
    if (chosen < 0 ||
        !DBScreenApp->AskYesNo(QString("Czy na pewno usunąć operacje technologiczne: %1?\nTe, które są już na kartach "
                                       "pracy, pozostaną.")
                                   .arg(SqlWork->GetStringValue(
                                       {"SELECT CONCAT_WS(' ', Symbol, Nazwa) FROM pr_tob WHERE GUID = ?", guid})),
                               false))
        return false;
    constexpr int scopes[] = {0, tobElement, tobDetail};
    SaveInTree({"CALL pr_TOP_Delete_TOP(?, ?, ?)", guid, int(withChildren), scopes[chosen]});
    TobChanged();
    return true;
}

static bool SetSeriesMembership(const QString &detailGUID, bool member)
{
    const QString caseGUID = SqlWork->GetStringValue({"SELECT Case_GUID FROM pr_tob WHERE GUID = ?", detailGUID});
    const QStringList known = LinesToLookAt(caseGUID);
    const int result = SaveInTree({"SELECT pr_seria_Add_Detal_To_Seria(?, ?)", detailGUID, int(member)}).toInt();
    if (result != 0) {
        DBScreenApp->ShowWarning(result == -1
                                     ? "Brak odpowiedniej serii w rysunku! Należy stworzyć serie dla tego podzlecenia."
                                 : result == -3 ? "Detal nie był serii!"
                                                : "Błąd warstwy danych.\nTego detalu nie ma w bazie.");
        return false;
    }
    TobChanged();
    DBScreenApp->ShowInfo(QString(member ? "Pomyślnie dodano detal do serii!" : "Pomyślnie usnięto detal z serii!") +
                          "\nDane teraz zostaną odświeżone.");
    ShowLinesToLookAt(LinesToLookAt(caseGUID, known));
    return true;
}

bool AddDetailToSeries(const QString &detailGUID)
{
    return SetSeriesMembership(detailGUID, true);
}

bool RemoveDetailFromSeries(const QString &detailGUID)
{
    return SetSeriesMembership(detailGUID, false);
}
