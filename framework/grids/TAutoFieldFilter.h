#pragma once

#include "framework/data/TLocalFilterPersist.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TDataSetModel.h"

/// What people read in a column at these places, each text once: with it a list of all values that it stands for.
TChoices ShownValues(const TDataSetModel &rows, int column, const QList<int> &places);
/// The field holds one of these; nothing at all is a value too.
TSqlText HoldsOneOf(const QString &fieldName, const QVariantList &values);

/// Shows only those rows of a list that have one value in a column, in addition to all other filters. Nobody asks the
/// server for it.
class TAutoFieldFilter
{
public:
    TAutoFieldFilter();

    /// The dataset may also be without a shell.
    void SetDataSet(TDataSet *dataSet);
    /// The list is going, while its rows may be shown elsewhere: nothing stays hidden that nobody could bring back.
    /// They hear of it once the window around the list, too, is gone.
    void LetGo();

    /// The ShownValues of the rows shown without this filter, in their order.
    TChoices Values(const TDataSetModel &rows, int column);
    /// One of those.
    void Apply(const TField &field, const TChoice &shown);
    /// "Jednostka = "szt"", and what else hides rows of the same list.
    QStringList Captions() const;
    void Clear() { Switch(false); }
    bool Active() const { return FActive; }
    /// What the filter row asks for. It holds beside the chosen value, also for rows that are read again.
    void SetTyped(const TSqlText &condition);
    QString FieldName() const { return FFieldName; }

private:
    void Switch(bool on);
    void Filter();

    QPointer<TDataSet> FDataSet;
    TLocalFilterPersist FFilter;
    QString FFieldName, FCaption;
    TSqlText FChosen, FTyped;
    bool FActive = false;
};
