#include "C_SlownPierw.h"

#include <QVariantList>

#include "D_SlownPierw.h"
#include "framework/data/NextNumber.h"
#include "framework/data/RecordUses.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/AccountingYear.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

[[noreturn]] static void RaiseTaken(const TField &value)
{
    throw EError(QString("Wartość <%1> już znajduje się w zestawie. Proszę poprawić tę wartość!").arg(value.AsString()),
                 value);
}

/// Among the rows that are alike in the other field, if one is named; the row itself does not count.
static void CheckFree(const TPersistentDataSetShell &values, const QString &field, const QString &alike = {})
{
    const TDataSet &rows = *values.GetDataSet();
    const auto textAt = [&](int row, const QString &name) {
        return name.isEmpty() ? QString() : rows.ValueAt(row, rows.FieldByName(name)).toString();
    };
    const int current = rows.RecNo() - 1;
    const QString value = values.FieldByName(field)->AsString();
    const QString group = alike.isEmpty() ? QString() : values.FieldByName(alike)->AsString();
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (row != current && textAt(row, field).compare(value, Qt::CaseInsensitive) == 0 &&
            textAt(row, alike) == group)
            RaiseTaken(*values.FieldByName(field));
}

TColumnDef ColumnNumber()
{
    return Col("ColNr", "Kolumna", 10).OnGetText([](TField *field, QString &text, bool) {
        text = QString::number(field->AsInteger() + 1);
    });
}

TShellESlownPierwDef::TShellESlownPierwDef(TKind kind)
    : Kind(kind), DefinitionRight(kind == Dictionary ? "Definicja_SlowPierw_modyfi" : "Definicja_KatCol_modyfi")
{
    SetupShell(kmRecord, {}, "GUID");
    DefaultSQL = "SELECT * FROM slowniki_pierwotne_def";
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    if (kind == Dictionary) {
        FValues = std::make_unique<TShellESlownPierw>(this);
        LogId = siSlownikiPierwDef;
    } else {
        FValues = std::make_unique<TShellECatCol>(this);
        RightName = "KatCol_Edycja";
        Permissions = spEdit; // the columns are there from the start
    }
    SetReadOnly(OnlyLooks());
}

bool TShellESlownPierwDef::OnlyLooks()
{
    const QString right = "KatColTylkoOgladanie";
    return User->HasPlace(right) && !User->IsAdminModeActive() && User->GetLevelNoAdmin(right) >= rlView;
}

void TShellESlownPierwDef::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    FieldByName("Kategorie")->SetValue(Context.toString());
}

/// A dictionary is known for ever by the name that it was given first.
void TShellESlownPierwDef::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    const QVariant former = KeyValue(), name = FieldByName("Nazwa")->Value();
    if (GetDataSet()->State() != dsInsert || former == name)
        return;
    if (SqlWork->GetIntegerValue(TSqlText("SELECT COUNT(*) FROM slowniki_pierwotne_def WHERE GUID = ?", name)) > 0)
        RaiseTaken(*FieldByName("Nazwa"));
    FieldByName(KeyFieldName)->SetValue(name);
    for (TDBAppShellModify *const values : Details())
        values->GetDataSet()->ReplaceValue(values->MasterLinkField, former, name);
}

void TShellESlownPierwDef::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    if (LastApplyOK())
        DSlownPierw->NotifyChanged();
}

/// Somebody else has saved such a value in the meantime.
void TShellESlownPierwDef::AfterApplyErrors(const EDatabaseError &error)
{
    constexpr int duplicateKey = 1062;
    if (const auto *const refusal = dynamic_cast<const ESqlError *>(&error); refusal && refusal->Code == duplicateKey)
        throw EError("Wartości wprowadzone istnieją już na serwerze. Proszę odświeżyć dane (F5)");
}

// Values of dictionaries

TShellESlownPierw::TShellESlownPierw(TShellESlownPierwDef *dictionary)
{
    SetupShell(kmList, {}, "Slownik_GUID;Value;MasterKey");
    FieldDefs() = {Col("Value", "Wartość", 20).Required(),
                   Col("DisplayValue", "Wartość wyświetlana", 40),
                   Col("lp", "Lp", 6),
                   Col("param1", "Parametr 1", 12),
                   Col("param2", "Parametr 2", 12),
                   Col("param3", "Parametr 3", 12),
                   Col("param4", "Parametr 4", 12),
                   Col("param5", "Parametr 5", 12),
                   YesNo("System", "Systemowy?").ReadOnly()};
    DefaultSQL = "SELECT * FROM slowniki_pierwotne ORDER BY lp, DisplayValue";
    Permissions |= spDelete;
    MasterLinkField = "Slownik_GUID";
    LinkToMasterInSQL = true;
    SetMasterShell(dictionary);
}

void TShellESlownPierw::CheckNotSystem() const
{
    if (FieldByName("System")->OldValue().toInt() == 1)
        throw EError("Jest to wartość systemowa i nie podlega edycji!");
}

void TShellESlownPierw::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    FieldByName("System")->SetValue(0);
}

void TShellESlownPierw::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    CheckNotSystem();
    CheckFree(*this, "Value", "MasterKey");
    CheckKeysKept(*this);
    if (FieldByName("DisplayValue")->AsString().isEmpty())
        FieldByName("DisplayValue")->SetValue(FieldByName("Value")->Value());
}

void TShellESlownPierw::BeforeDeleteHook()
{
    CheckNotSystem();
    TDBAppShellModify::BeforeDeleteHook();
}

// Values of category columns

TShellECatCol::TShellECatCol(TShellESlownPierwDef *column)
{
    SetupShell(kmList, "K", "typ;colnr;klucz;rok");
    FieldDefs() = {Col("klucz", "Wartość", 8).Required(),
                   Col("valuex", "Wartość wyświetlana", 30).Required(),
                   Col("descr", "Opis", 40),
                   YesNo("nieaktywna", "Status nieaktywna?"),
                   Col("kontofk", "konto FK", 12),
                   Col("param1", "Param 1", 12),
                   Col("param2", "Param 2", 12),
                   Col("param3", "Param 3", 12),
                   Col("param4", "Param 4", 12),
                   Col("param5", "Param 5", 12)};
    Permissions |= spDelete;
    MasterLinkField = "typ;colnr";
    LinkToMasterInSQL = true;
    SetMasterShell(column);
}

TSqlText TShellECatCol::GetDefaultSQL()
{
    return TSqlText("SELECT K.* FROM katcols K WHERE K.klucz > 0 AND K.rok IN (0, ?) ORDER BY K.valuex",
                    AccountingYear());
}

/// The type of records and the column; definitions count columns from 0, values from 1.
static QVariantList ColumnOf(const TPersistentDataSetBrowseShell &definition)
{
    return {definition["Typ"]->Value(), definition["ColNr"]->AsInteger() + 1};
}

TSqlText TShellECatCol::GetMasterCondition()
{
    const QVariantList column = ColumnOf(*GetMasterShell());
    return TSqlText("K.typ = ? AND K.colnr = ?", column[0], column[1]);
}

void TShellECatCol::CopyMasterKey()
{
    GetDataSet()->SetFieldValues(MasterLinkField, ColumnOf(*GetMasterShell()));
}

void TShellECatCol::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    FieldByName("klucz")->SetValue(NextNumber(*GetDataSet(), "klucz"));
}

void TShellECatCol::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    CheckFree(*this, "klucz");
    CheckKeysKept(*this);
    if ((*GetMasterShell())["uniqueValue"]->AsInteger() == 1)
        CheckFree(*this, "valuex", "nieaktywna"); // what is no longer offered may come again
}
