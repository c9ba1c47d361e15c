#pragma once

#include "framework/data/TLocalFilterPersist.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/Form.h"

/// Shows only those rows of a list that have one value in a column, in addition to all other filters. Nobody asks the
/// server for it.
class TAutoFieldFilter
{
public:
    /// It may also be without a shell.
    void SetDataSet(TDataSet *dataSet);

    /// The different values the column has in the rows shown without this filter, in their order.
    TChoices Values(const TField &field);
    void Apply(const TField &field, const QVariant &value);
    void Clear() { Switch(false); }
    bool Active() const { return FFilter.Active(); }
    QString FieldName() const { return FFieldName; }

private:
    void Switch(bool on);

    QPointer<TDataSet> FDataSet;
    TLocalFilterPersist FFilter;
    QString FFieldName;
};
