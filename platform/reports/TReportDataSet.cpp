#include "TReportDataSet.h"

#include "platform/data/TDataSet.h"

TDBReportDataSet::TDBReportDataSet(const QString &name, TDataSet *dataSet, QObject *owner) : TReportDataSet(name, owner)
{
    SetDataSet(dataSet);
}

TDataSet *TDBReportDataSet::DataSet() const
{
    return FDataSet;
}

void TDBReportDataSet::SetDataSet(TDataSet *dataSet)
{
    if (FDataSet == dataSet)
        return;
    if (FDataSet)
        FDataSet->disconnect(this);
    FDataSet = dataSet;
    Forget();
    if (!dataSet)
        return;
    connect(dataSet, &TDataSet::AfterOpen, this, &TDBReportDataSet::Forget);
    connect(dataSet, &TDataSet::BeforeClose, this, &TDBReportDataSet::Forget);
    connect(dataSet, &QObject::destroyed, this, &TDBReportDataSet::Forget);
}

void TDBReportDataSet::Forget()
{
    FFields.clear();
    FRow = -1;
    ++FVersion;
}

bool TDBReportDataSet::MoveTo(int row)
{
    if (!FDataSet)
        return false;
    if (!FDataSet->Active())
        FDataSet->Open();
    if (!FDataSet->Active() || FDataSet->IsEmpty())
        return false;
    // Step by step a dataset also shows the rows it has kept back until now.
    if (row == 0)
        FDataSet->First();
    else if (row == FRow + 1 && FDataSet->RecNo() == row)
        FDataSet->Next();
    else if (row < FDataSet->RecordCount())
        FDataSet->SetRecNo(row + 1);
    else
        return false;
    if (row > 0 && FDataSet->Eof() && FDataSet->RecNo() <= row)
        return false;
    FRow = row;
    return true;
}

TField *TDBReportDataSet::Field(const QString &name) const
{
    if (const auto known = FFields.constFind(name); known != FFields.cend())
        return *known;
    TField *field = FDataSet ? FDataSet->FindField(name) : nullptr;
    if (field)
        FFields.insert(name, field);
    return field;
}

QVariant TDBReportDataSet::Value(const QString &field) const
{
    const TField *found = Field(field);
    return found && FDataSet->Active() && !FDataSet->IsEmpty() ? found->Value() : QVariant();
}

QString TDBReportDataSet::DisplayText(const QString &field) const
{
    const TField *found = Field(field);
    return found && FDataSet->Active() && !FDataSet->IsEmpty() ? found->DisplayText() : QString();
}
