#include "TJClientDataSet.h"

#include "SqlWork.h"
#include "TFieldValidator.h"
#include "TShellHooks.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLDataSet.h"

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

void TJClientDataSet::DoOnNewRecord()
{
    if (TreeController.Active())
        TreeController.NewRecord();
    if (FShell)
        FShell->NewRecordHook();
    TClientDataSet::DoOnNewRecord();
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
