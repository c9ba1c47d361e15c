#pragma once

#include <QPointer>

#include "EError.h"
#include "TDataSet.h"

/// A field for code that shows a window before it is done with it. Fields are made anew whenever their dataset opens,
/// and anything can happen while a window is shown: this looks the field up at each use.
class TFieldRef
{
public:
    TFieldRef() = default;
    TFieldRef(TField *field)
        : FDataSet(field ? field->DataSet() : nullptr), FName(field ? field->FieldName() : QString())
    {
    }

    explicit operator bool() const { return !FName.isEmpty(); }
    TField *operator->() const
    {
        if (!FDataSet || !FDataSet->Active())
            throw EError(QString("Dane z polem \"%1\" zostały w międzyczasie zamknięte.").arg(FName));
        return FDataSet->FieldByName(FName);
    }
    /// Begins to edit the record if need be.
    void Assign(const QVariant &value) const
    {
        if (TDataSet *const rows = (*this)->DataSet(); !rows->IsEditing())
            rows->Edit();
        (*this)->SetValue(value);
    }

private:
    QPointer<TDataSet> FDataSet;
    QString FName;
};
