#include "C_Asortyment.h"

#include <QVariantList>

#include "framework/data/Columns.h"
#include "framework/data/RecordUses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "shell/places/SysIds.h"

static const QString AllFolders = "*", Top = "ALL";

/// Folders and items begin with the same factors.
static void SetFactors(TDataSet &row, bool isFolder)
{
    row.SetFieldValues("w_teor;w_pow;w_komas;IS_Folder", QVariantList{1, 1, 1, int(isFolder)});
}

// Folders

static TDictionary Folders()
{
    const TColumnDef symbol =
        Col("Symbol", "Symbol", 24).Required().OnGetText([](TField *field, QString &text, bool display) {
            const int count = field->DataSet()->FieldByName("Ile")->AsInteger();
            text = field->AsString() + (display && count > 0 ? QString("    (%1)").arg(count) : QString());
        });
    return {.SysId = siErp_Asort_Types,
            .Caption = "Typy asortymentu",
            .Group = "Towary",
            .Icon = "folder-open",
            .Right = "SL_TOWARY",
            .Select = "SELECT A.*, (SELECT COUNT(*) FROM erp_asort_types I WHERE I.ParentGUID = A.GUID "
                      "AND I.IS_Folder = 0) AS Ile FROM erp_asort_types A WHERE A.IS_Folder = 1",
            .Alias = "A",
            .Key = "GUID",
            .Order = "Symbol",
            .Columns = {symbol, Col("Nazwa", "Nazwa", 40), Col("Towr_Symb", "Symbol towr.", 12),
                        Unseen("Ile").Default("0")}};
}

TShellAsortymentFolders::TShellAsortymentFolders()
    : TShell_Tree_Nodes(Folders(), "Nazwa;Symbol;Towr_Symb;ParamA_Slownik_GUID;ParamB_Slownik_GUID")
{
}

void TShellAsortymentFolders::NewRecordHook()
{
    TShell_Tree_Nodes::NewRecordHook();
    SetFactors(*GetDataSet(), true);
    if (FieldByName(Parent)->AsString() == Top)
        FieldByName(Parent)->SetValue(AllFolders);
}

/// Items belong to the same place, and folders show how many they have.
void TShellAsortymentFolders::RecordsChanged(int place, const QVariantList &)
{
    if (place == PlaceId && GetChangeCount() == 0)
        CloseReopenKeepPosition();
}

QString TShellAsortymentFolders::WhyNotDelete(const QVariant &key) const
{
    const bool isEmpty = !HasChildren(key) && GetDataSet()->Lookup(KeyFieldName, key, "Ile").toInt() == 0;
    return isEmpty && key != AllFolders ? QString() : "Nie można usunąć niepustego katalogu!";
}

// Items

/// An empty factor is none.
static TColumnDef Factor(const char *name, const char *label, const char *format)
{
    return Col(name, label, 10).Format(QString::fromLatin1(format)).OnSetText([](TField *field, const QString &text) {
        field->SetValue(text.trimmed().isEmpty() ? "0" : text);
    });
}

static TDictionary Items()
{
    const TColumnDef cleaning =
        Col("ParamInt1", "Czyszczenie", 12).OneOf({"", "LS", "LAP", "nie podlega"}, {"-2", "0", "1", "2"});
    const auto parameters = [] {
        return TLookupSql(
            "SELECT GUID, Nazwa FROM slowniki_pierwotne_def WHERE Kategorie LIKE '%ASORTYMENT%' ORDER BY Nazwa", "GUID",
            "Nazwa");
    };
    return {.SysId = siErp_Asort_Types,
            .Caption = "Asortyment",
            .Right = "SL_TOWARY",
            .Select =
                "SELECT A.*, F.Nazwa AS Parent_Nazwa, J.Nazwa AS NazwaJednostki FROM erp_asort_types A "
                "LEFT JOIN erp_asort_types F ON F.GUID = A.ParentGUID LEFT JOIN Jednostki J ON J.idn = A.jednostka "
                "WHERE A.IS_Folder = 0",
            .Alias = "A",
            .Key = "GUID",
            .Order = "Symbol",
            .Columns =
                {Col("Symbol", "Symbol", 16).Required().OnValidate(OnlyOne("erp_asort_types", "GUID", "IS_Folder = 0")),
                 Col("Nazwa", "Nazwa", 40), Col("Towr_Symb", "Symbol towr.", 12),
                 Factor("w_teor", "Wsp.Masy", "#,##0.0000;-#,##0.0000;"),
                 Factor("w_komas", "Wsp.Komasacji", "#,##0.000;-#,##0.000;"),
                 Factor("w_pow", "Wsp.Pokrycia", "#,##0.000;-#,##0.000;"), cleaning,
                 Col("NazwaJednostki", "Jednostka", 8).ReadOnly(), Col("Parent_Nazwa", "Klasyfikacja", 24).ReadOnly()},
            .Fields = [parameters](TEEditRecord &card) {
                return Form{Row{Field("Symbol", "Symbol:").Width(20).Required(), card.FieldOf("Towr_Symb"),
                                Lookup("jednostka", "Jednostka:", Lookups::Units).Width(8)},
                            Field("Nazwa", "Nazwa:").Wide(),
                            Lookup("ParentGUID", "Podlega po asortyment ...:",
                                   TLookupSql("SELECT GUID, Nazwa, Symbol FROM erp_asort_types WHERE IS_Folder = 1 "
                                              "ORDER BY Nazwa",
                                              "GUID", "Nazwa;Symbol"))
                                .Wide()
                                .Required(),
                            Row{Lookup("ParamA_Slownik_GUID", "Parametry A w słowniku:", parameters()).Width(30),
                                Lookup("ParamB_Slownik_GUID", "Parametry B w słowniku:", parameters()).Width(30)},
                            Row{card.FieldOf("w_teor"), card.FieldOf("w_komas"), card.FieldOf("w_pow"),
                                card.FieldOf("ParamInt1")}};
            }};
}

TShellEAsortyment::TShellEAsortyment(TClientDataSetBrowseShell *folders) : TShlSlownik(Items())
{
    MasterLinkField = "ParentGUID";
    LinkToMasterInSQL = true;
    SetMasterShell(folders);
}

TSqlText TShellEAsortyment::GetMasterCondition()
{
    return GetMasterShell()->KeyValue() == AllFolders ? TSqlText() : TShlSlownik::GetMasterCondition();
}

void TShellEAsortyment::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    SetFactors(*GetDataSet(), false);
    GetDataSet()->SetFieldValues("ParentGUID;ParamInt1", QVariantList{GetMasterShell()->KeyValue(), -2});
}
