#include "C_ERP_cechy.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/forms/Later.h"
#include "shell/places/SysIds.h"

static const QString Number = "idn";

/// What a class can describe.
static TColumnDef AppliesTo()
{
    return Col("kontekst_tabel", "Dotyczy", 24)
        .Required()
        .OneOf({"Kontrahenci", "Towary", "Kontrahenci i towary", "Towary i receptury (zawartość w 100 g)",
                "Oferty cenowe"},
               {"kontrah;", "TowrNg;towrng_instancje;", "kontrah;TowrNg;towrng_instancje;",
                "TowrNg;towrng_instancje;rcng;", "oferty;"});
}

TShellERP_cechy_def::TShellERP_cechy_def()
    : TShlSlownik({.SysId = siERP_cechy_def,
                   .Caption = "Definicje cech ERP",
                   .Icon = "tag",
                   .Right = "SL_OGOLNE",
                   .Select = "SELECT * FROM erp_cechy_def",
                   .Order = "priorytet;nazwa",
                   .Columns = {Col("nazwa", "Nazwa klasy", 40), AppliesTo(), YesNo("ma_DataOd", "Ma pierwszą datę "),
                               Col("tekst_DataOd", "Opis 1. daty", 20), YesNo("ma_DataDo", "Ma drugą datę "),
                               Col("tekst_DataDo", "Opis 2. daty", 20),
                               Col("EditValue", "Wart. edytowalna?").OneOf({"Nie", "Tak", "Tak"}),
                               Col("priorytet", "Priorytet")}})
{
}

TSqlText TShellERP_cechy_def::PrepareBaseSQL()
{
    const TSqlText sql = TShlSlownik::PrepareBaseSQL();
    return Context.toString().isEmpty()
               ? sql
               : AddSQLWhere(sql, TSqlText("kontekst_tabel LIKE ?", ContainsText(Context.toString() + u';')));
}

// The card of a class

/// Whoever has one of its features would no longer show it.
static void KeepItsRecords(TField *tables)
{
    const QVariant number = (*tables->DataSet())["idn"]->Value();
    if (SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM erp_cechy c "
                                  "JOIN erp_cechy_links l ON l.Cecha_IDN = c.idn WHERE c.IdnCechyDef = ? "
                                  "AND LOCATE(CONCAT(';', l.objTable, ';'), CONCAT(';', ?)) = 0)",
                                  number, tables->Value()}))
        throw EError("Cechy tej klasy mają już kartoteki, których przestałaby dotyczyć.");
}

TShellEERP_cechy_def::TShellEERP_cechy_def()
{
    SetupShell(kmRecord, {}, Number);
    FieldDefs() = {Col("nazwa", "Nazwa klasy").Required(),
                   AppliesTo().OnValidate(KeepItsRecords),
                   Col("radio_button", "Wybór wartości")
                       .OneOf({"Wiele możliwych wartości", "Tylko jedna z wielu wartości"})
                       .Default("0"),
                   Col("EditValue", "Edycja")
                       .OneOf({"Brak edycji", "Edycja wartości znakowych", "Edycja wartości liczbowych"})
                       .Default("0"),
                   Col("priorytet", "Priorytet").Default("0"),
                   Col("tekst_DataOd", "Opis pierwszej daty").Default("'data nadania'"),
                   Col("tekst_DataDo", "Opis drugiej daty").Default("'data ważności'"),
                   OtherColumns()};
    DefaultSQL = "SELECT * FROM erp_cechy_def";
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
}

void TShellEERP_cechy_def::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    GetDataSet()->SetTempKeys(true, Number);
}

void TShellEERP_cechy_def::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    if (Context.toString().isEmpty())
        return;
    // Goods share their classes with their instances.
    const QStringList choices = AppliesTo().Item.EditorOptions.ComboValues;
    for (const QString &tables : choices)
        if (tables.startsWith(Context.toString() + u';'))
            return FieldByName("kontekst_tabel")->SetValue(tables);
}

TShellERP_cechy::TShellERP_cechy(TDBAppShellModify *definition)
{
    SetupShell(kmList, {}, Number);
    FieldDefs() = {Col("opis", "Cecha", 50).Required(), Col("priorytet", "Priorytet", 8),
                   YesNo("wymagane", "Wymagana")};
    DefaultSQL = "SELECT idn, IdnCechyDef, opis, priorytet, wymagane FROM erp_cechy ORDER BY priorytet, opis";
    Permissions |= spDelete;
    MasterLinkField = "IdnCechyDef";
    LinkToMasterInSQL = true;
    SetMasterShell(definition);
}

void TShellERP_cechy::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    GetDataSet()->SetTempKeys(true, Number);
}

// The features of a record

/// Digits, with a comma or point between.
static void CheckNumber(TField *value)
{
    static const QRegularExpression number("^(\\d+([.,]\\d+)?)?$");
    constexpr int numbers = 2; // def_EditValue
    if (value->DataSet()->FieldByName("def_EditValue")->AsInteger() == numbers &&
        !number.match(value->AsString()).hasMatch())
        throw EError("Niepoprawna wartość");
}

/// What a date means to the class; nothing when it has none.
static TColumnDef DateCaption(const char *name, const char *label, const char *hasDate)
{
    return Col(name, label, 13).ReadOnly().OnGetText([hasDate](TField *field, QString &text, bool) {
        text = field->DataSet()->FieldByName(hasDate)->AsInteger() == 0 ? QString() : field->AsString();
    });
}

TShellErpCechyLinks::TShellErpCechyLinks(const QVariant &objectGUID, const QString &objectTable)
    : FObject(objectGUID), FTable(objectTable)
{
    const TColumnDef value = Col("Value", "Wartość", 10).OnValidate(CheckNumber);
    FRows.FieldDefs = {Col("def_Nazwa", "Klasa cech", 18).ReadOnly(),
                       Col("cecha_opis", "Cecha", 26).ReadOnly(),
                       value,
                       DateCaption("tekst_DataOd", "Od ...|znaczenie", "ma_DataOd"),
                       Col("DataOd", "Od ...|data", 11),
                       DateCaption("tekst_DataDo", "Do ...|znaczenie", "ma_DataDo"),
                       Col("DataDo", "Do ...|data", 11).OnSetText(SetEndOf("DataOd")),
                       YesNo("fixed", "Blokada").ReadOnly(),
                       Col("GUI_Msg", "Uwagi", 24).ReadOnly()};
    SetupShell(&FRows, kmList, {}, "Cecha_IDN");
    DefaultSQL = "SELECT * FROM t_e_erp_cechy_links ORDER BY def_priorytet, def_Nazwa, cecha_priorytet, cecha_opis";
}

void TShellErpCechyLinks::Do(const char *action)
{
    SqlWork->ExecSQL(TSqlText("CALL erp_cechy_links_do(?, ?, ?, '', '', '')",
                              QString("edycja.%1.t_e_erp_cechy_links").arg(QLatin1String(action)), FObject, FTable));
}

void TShellErpCechyLinks::Prepare()
{
    Do("prepare");
    PostAndRead();
    FChanged = false;
}

void TShellErpCechyLinks::Recompute()
{
    PostIfEditing();
    PostAndRead();
}

void TShellErpCechyLinks::Save()
{
    TSaveScope save(*SqlWork->GetConnection());
    TSaveScope::AfterRollback(*SqlWork->GetConnection(), [this] {
        Do("reread");
        PostAndRead();
    });
    Do("apply");
    save.Commit();
    FChanged = false;
}

/// The server works out what follows; the list shows it.
void TShellErpCechyLinks::PostAndRead()
{
    const QScopedValueRollback posting(FPosting, true);
    if (IsActive())
        FRows.ApplyUpdates();
    Do("post");
    FVerdict = TVerdict(SqlWork->GetIntegerValue(TSqlText(
        "CALL erp_cechy_links_do('edycja.postcheck.t_e_erp_cechy_links', ?, ?, '', '', '')", FObject, FTable)));
    CloseReopenKeepPosition();
}

/// Only what the class provides for can be filled in.
void TShellErpCechyLinks::AfterScrollHook()
{
    TClientDataSetBrowseShell::AfterScrollHook();
    for (const auto &[field, allowed] :
         {std::pair("Value", "def_EditValue"), std::pair("DataOd", "ma_DataOd"), std::pair("DataDo", "ma_DataDo")})
        FieldByName(field)->SetReadOnly(FieldByName(allowed)->AsInteger() == 0);
}

/// Who types a value or a date means the feature.
void TShellErpCechyLinks::BeforePostHook()
{
    TClientDataSetBrowseShell::BeforePostHook();
    const bool isTyped = std::ranges::any_of(QStringList{"Value", "DataOd", "DataDo"}, [this](const QString &field) {
        return !FieldByName(field)->AsString().isEmpty();
    });
    if (!FPosting && isTyped && FieldByName("Checked")->AsInteger() == 0)
        FieldByName("Checked")->SetValue(FieldByName("def_radio_button")->AsInteger() == 1 ? 2 : 1);
    FieldByName("modified")->SetValue(1);
    FChanged = true;
}

/// Not while the list is on its way to another row.
void TShellErpCechyLinks::AfterPostHook()
{
    TClientDataSetBrowseShell::AfterPostHook();
    if (!FPosting)
        Later(this, [this] {
            if (!IsEditing())
                PostAndRead();
        });
}

void TShellErpCechyLinks::Mark(bool on)
{
    const bool oneOfMany = FieldByName("def_radio_button")->AsInteger() == 1;
    EditIfNeeded();
    FieldByName("Checked")->SetValue(oneOfMany ? 2 : int(on || FieldByName("cecha_wymagane")->AsInteger() == 1));
    Post();
}

void TShellErpCechyLinks::Choose(bool on)
{
    const QScopedValueRollback posting(FPosting, true);
    Mark(on);
    PostAndRead();
}

void TShellErpCechyLinks::ChooseMany(bool on, bool ofClass)
{
    const QScopedValueRollback posting(FPosting, true);
    const QVariant current = FieldByName("IdnCechyDef")->Value();
    ForEachRow(FRows, [&] {
        // Of a class with one option there is nothing to choose at once.
        if (FieldByName("def_radio_button")->AsInteger() == 0 &&
            (!ofClass || FieldByName("IdnCechyDef")->Value() == current))
            Mark(on);
    });
    PostAndRead();
}
