#include "TJClientDataSet.h"

#include "SqlWork.h"
#include "TFieldValidator.h"
#include "TPersistentDataSetBrowseShell.h"
#include "TShellHooks.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlClauses.h"
#include "platform/data/TSqlResult.h"
#include "platform/forms/TFormValue.h"

TJClientDataSet::TJClientDataSet(QObject *owner) : TClientDataSet(owner), TreeController(*this) {}

TJClientDataSet::~TJClientDataSet() = default;

// ---- Fields

void TJClientDataSet::CreateExtraFields()
{
    if (FieldDefs.Count() > 0) {
        FieldDefs.CompleteDataSet(*this);
        FieldDefs.CreateAggregateFields(*this);
        SetAggregatesActive(!AggregateFields().isEmpty());
    }
    ShowTempKeys();
    if (FShell)
        FShell->CreateExtraFields();
}

void TJClientDataSet::SetTempKeys(bool on, const QString &keyFieldName)
{
    TClientDataSet::SetTempKeys(on, keyFieldName);
    ShowTempKeys();
}

void TJClientDataSet::ShowTempKeys()
{
    TField *const key = TempKeys() ? FindField(KeyFieldName()) : nullptr;
    if (!key || key->OnGetText)
        return;
    key->OnGetText = [](TField *key, QString &text, bool) {
        if (key->IsNull() || key->AsInt64() > 0)
            return;
        if (key->AsInt64() < 0)
            text = QStringLiteral("Nowy");
        else if (key->DataSet()->UpdateStatus() == usInserted) // 0 is the number of some rows
            text = QStringLiteral("<Nowy>");
    };
}

std::optional<QString> TJClientDataSet::NameOf(const TField &field, const QVariant &value) const
{
    if (const auto name = NameInForms(field, value))
        return name;
    if (const TFieldDefsItem *const known = FieldDefs.FindFieldDef(field.FieldName())) {
        for (const TChoice &choice : known->EditorOptions.Choices(field))
            if (PlainText(choice.Value) == PlainText(value))
                return choice.Text;
        const TLookupList list = known->EditorOptions.List();
        if (const QString name = list.DataSet && list.DataSet->Active() ? LookupText(list, value) : QString();
            !name.isEmpty())
            return name;
    }
    return TClientDataSet::NameOf(field, value);
}

// ---- Rules

void TJClientDataSet::SetValidator(const QString &coreId, const TFieldValidator *header)
{
    FValidator = std::make_unique<TFieldValidator>(coreId, header);
}

void TJClientDataSet::ValidateField(TField *field)
{
    TClientDataSet::ValidateField(field);
    if (FValidator)
        FValidator->ValidateField(*field);
}

void TJClientDataSet::CheckRecord()
{
    TClientDataSet::CheckRecord();
    for (const auto &column : FieldDefs)
        if (!column->CustomConstraint.isEmpty())
            TCheckConstraint{column->CustomConstraint, column->ConstraintErrorMessage}.Check(*this);
    if (FValidator)
        FValidator->CheckConstraints(*this);
}

// ---- What happens, told to the shell

void TJClientDataSet::DoBeforeOpen()
{
    if (FShell)
        FShell->BeforeOpenHook();
    TClientDataSet::DoBeforeOpen();
}

void TJClientDataSet::DoAfterOpen()
{
    TClientDataSet::DoAfterOpen();
    if (FShell)
        FShell->AfterOpenHook();
}

void TJClientDataSet::DoAfterClose()
{
    TClientDataSet::DoAfterClose();
    if (FShell)
        FShell->AfterCloseHook();
}

void TJClientDataSet::DoAfterScroll()
{
    if (FShell)
        FShell->AfterScrollHook();
    TClientDataSet::DoAfterScroll();
}

void TJClientDataSet::DoOnCalcFields()
{
    if (FShell)
        FShell->CalcFieldsHook();
    TClientDataSet::DoOnCalcFields();
}

void TJClientDataSet::DoBeforeInsert()
{
    if (TreeController.Active())
        TreeController.BeforeInsert();
    if (FShell)
        FShell->BeforeInsertHook();
    TClientDataSet::DoBeforeInsert();
}

/// By column, the numbers that the server stores where a new record says nothing.
static QVariantMap NumbersOfNewRecords(const TClientDataSet &rows)
{
    static QHash<QString, QVariantMap> known;
    QString table = rows.Provider() ? rows.Provider()->TableName() : QString();
    if (rows.Provider() && table.isEmpty())
        table = TSqlClauses(rows.CommandText()).MainTable().Name;
    if (const auto found = known.constFind(table); found != known.cend())
        return *found;
    QVariantMap numbers;
    if (!table.isEmpty()) {
        const auto columns = SqlWork->GetConnection()->Select("SHOW COLUMNS FROM " + TSqlText::Name(table));
        for (int row = 0; row < columns->RowCount(); ++row)
            if (const auto number = ParseNumber(columns->Value(row, "Default").toString()); number && *number != 0)
                numbers[columns->Value(row, "Field").toString()] = QVariant::fromValue(*number);
    }
    return *known.insert(table, numbers);
}

void TJClientDataSet::DoOnNewRecord()
{
    if (TreeController.Active())
        TreeController.NewRecord();
    if (FShell)
        FShell->NewRecordHook();
    TClientDataSet::DoOnNewRecord();
    // A card shows beforehand what will be stored. In tables an empty cell tells what is still to be typed.
    const auto *const shell = dynamic_cast<TPersistentDataSetBrowseShell *>(FShell);
    if (!shell || shell->KeyMode != kmRecord)
        return;
    const QVariantMap numbers = NumbersOfNewRecords(*this);
    for (const auto &[column, number] : numbers.asKeyValueRange())
        if (TField *const field = FindField(column); field && field->IsNumeric() && field->IsNull())
            field->SetValue(number);
}

void TJClientDataSet::DoBeforePost()
{
    if (FShell && !FShell->CanPost())
        throw EAbort();
    if (FValidator)
        FValidator->ValidateRecord(*this);
    if (FShell)
        FShell->BeforePostHook();
    TClientDataSet::DoBeforePost();
}

void TJClientDataSet::DoAfterPost()
{
    TClientDataSet::DoAfterPost();
    if (FShell)
        FShell->AfterPostHook();
}

void TJClientDataSet::DoBeforeDelete()
{
    if (FShell)
        FShell->BeforeDeleteHook();
    TClientDataSet::DoBeforeDelete();
}

// ---- On the main connection

TBroxSQLClientDataSet::TBroxSQLClientDataSet(QObject *owner) : TJClientDataSet(owner)
{
    SetProvider(new TDataSetProvider(this, new TSQLDataSet(this, SqlWork->GetConnection())));
    Provider()->SetBinColumn("deleted");
}

/// Data modules are made before anybody has logged in.
void TBroxSQLClientDataSet::DoBeforeOpen()
{
    TSQLDataSet *const source = Provider() ? Provider()->DataSet() : nullptr;
    if (source && !source->SQLConnection())
        source->SetSQLConnection(SqlWork->GetConnection());
    TJClientDataSet::DoBeforeOpen();
}
