#include "TPersistLayout.h"

#include "TDBSortAgent.h"
#include "platform/data/TDataSet.h"

TPersistLayout::TPersistLayout(QObject *owner, TDataSet *dataSet) : TStoredComponent(owner)
{
    Stored_Type = 201;
    SetDataSet(dataSet);
}

void TPersistLayout::SetDataSet(TDataSet *dataSet)
{
    if (FDataSet)
        disconnect(FDataSet, nullptr, this, nullptr);
    FDataSet = dataSet;
    if (!dataSet)
        return;
    // Fields made from a SELECT go when the dataset closes.
    connect(dataSet, &TDataSet::BeforeClose, this, &TPersistLayout::CaptureLayout);
    connect(dataSet, &TDataSet::AfterOpen, this, &TPersistLayout::ApplyLayout);
}

void TPersistLayout::CaptureLayout()
{
    if (!FDataSet || !FDataSet->Active())
        return;
    const TFieldDefsCollection former = std::exchange(Columns, TFieldDefsCollection::Of(*FDataSet));
    for (const auto &column : former) // that this SELECT has not
        if (!Columns.FindFieldDef(column->FieldName))
            *Columns.Add() = *column;
    IndexInfo = TDBSortAgent(FDataSet).GetSortText();
}

void TPersistLayout::ApplyLayout()
{
    if (!FDataSet || !FDataSet->Active() || Columns.Count() == 0)
        return;
    TFieldDefsCollection columns = TFieldDefsCollection::Of(*FDataSet);
    columns.CopyLayoutFrom(Columns);
    columns.ApplyToDataSet(*FDataSet);
    TDBSortAgent(FDataSet).ApplySortText(IndexInfo);
}

QString TPersistLayout::PropsToText()
{
    CaptureLayout();
    return TStoredComponent::PropsToText();
}

void TPersistLayout::TextToProps(const QString &text)
{
    if (text.contains(u'|') && !text.startsWith(u"object"))
        ReadLines(text);
    else
        TStoredComponent::TextToProps(text);
    ApplyLayout();
}

/// Older layouts have a line for each column: "cena=cena|2|Cena|#,##0.00|12|0|1|1|0", with "_" for an empty text.
void TPersistLayout::ReadLines(const QString &text)
{
    Columns.Clear();
    std::map<int, TFieldDefsItem> places;
    for (const QString &line : text.split(u'\n', Qt::SkipEmptyParts)) {
        QStringList values = line.section(u'=', 1).trimmed().split(u'|');
        if (values.size() < 8)
            continue;
        values.replaceInStrings(QRegularExpression(QStringLiteral("^_$")), QString());
        places[values[1].toInt()] = {.FieldName = values[0],
                                     .DisplayLabel = values[2],
                                     .DisplayWidth = values[4].toInt(),
                                     .DisplayFormat = values[3],
                                     .Alignment = TAlignment(qBound(0, values[7].toInt(), 2)),
                                     .Visible = values[6] != u"0"};
    }
    for (const auto &[place, column] : places)
        *Columns.Add() = column;
}
