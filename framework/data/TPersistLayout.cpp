#include "TPersistLayout.h"

#include "TDBSortAgent.h"
#include "platform/data/TClientDataSet.h"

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
    FOwnColumns.Clear();
    FOwnIndexInfo.reset();
    if (!dataSet)
        return;
    // Fields made from a SELECT go when the dataset closes.
    connect(dataSet, &TDataSet::BeforeClose, this, &TPersistLayout::CaptureLayout);
    connect(dataSet, &TDataSet::BeforeClose, this, &TPersistLayout::EndPassingOrder);
    connect(dataSet, &TDataSet::BeforeOpen, this, [this] {
        if (FDataSet->Fields().isEmpty())
            FOwnColumns.Clear();
    });
    connect(dataSet, &TDataSet::AfterOpen, this, &TPersistLayout::ApplyLayout);
    if (dataSet->Active())
        CaptureOwnLook();
}

void TPersistLayout::CaptureOwnLook()
{
    FOwnColumns = TFieldDefsCollection::Of(*FDataSet);
    // Rows that are read again are still in the order that the user has chosen.
    if (const QString order = TDBSortAgent(FDataSet).GetSortText(); !FOwnIndexInfo || order != IndexInfo)
        FOwnIndexInfo = order;
}

/// Only what users arrange.
static TFieldDefsItem LookOf(const TFieldDefsItem &column)
{
    return {.FieldName = column.FieldName,
            .DisplayLabel = column.DisplayLabel,
            .DisplayWidth = column.DisplayWidth,
            .DisplayFormat = column.DisplayFormat,
            .Alignment = column.Alignment,
            .Visible = column.Visible,
            .SummaryOptions = {.FooterFormat = column.SummaryOptions.FooterFormat},
            .Version = column.Version};
}

void TPersistLayout::CaptureLayout()
{
    if (!FDataSet || !FDataSet->Active())
        return;
    const TFieldDefsCollection former = std::exchange(Columns, {});
    for (const auto &column : TFieldDefsCollection::Of(*FDataSet)) {
        TFieldDefsItem *const look = Columns.Add();
        *look = LookOf(*column);
        // The program may call it otherwise one day.
        if (const auto *const own = FOwnColumns.FindFieldDef(column->FieldName);
            own && own->DisplayLabel == look->DisplayLabel)
            look->DisplayLabel.clear();
    }
    for (const auto &column : former) // that this SELECT has not
        if (!Columns.FindFieldDef(column->FieldName))
            *Columns.Add() = *column;
    IndexInfo = HasPassingOrder ? QString() : TDBSortAgent(FDataSet).GetSortText();
    IndexName.clear();
    IndexFieldNames.clear();
}

void TPersistLayout::EndPassingOrder()
{
    if (HasPassingOrder && FDataSet && FOwnIndexInfo && TDBSortAgent(FDataSet).GetSortText() != *FOwnIndexInfo)
        TDBSortAgent(FDataSet).ApplySortText(*FOwnIndexInfo);
}

/// Who has gone to no row yet begins with the first one in the user's order.
void TPersistLayout::ApplyLayout()
{
    if (!FDataSet || !FDataSet->Active())
        return;
    const bool isFirst = FDataSet->RecNo() <= 1;
    if (FOwnColumns.Count() == 0)
        CaptureOwnLook();
    TFieldDefsCollection columns = TFieldDefsCollection::Of(*FDataSet);
    columns.CopyLayoutFrom(FOwnColumns);
    columns.CopyLayoutFrom(Columns);
    columns.ApplyToDataSet(*FDataSet);
    ApplyOrder();
    if (isFirst && FDataSet->RecNo() > 1 && FDataSet->State() == dsBrowse)
        FDataSet->First();
}

void TPersistLayout::ApplyOrder()
{
    auto *const rows = qobject_cast<TClientDataSet *>(FDataSet);
    if (IndexInfo.isEmpty() && IndexFieldNames.isEmpty() && rows && rows->FindIndex(IndexName))
        return rows->SetIndexName(IndexName);
    QStringList ascending;
    for (const QString &name : (IndexFieldNames.isEmpty() ? IndexName : IndexFieldNames).split(u';'))
        if (FDataSet->FindField(name))
            ascending += name + "=0";
    const QString order = IndexInfo.isEmpty() ? ascending.join(u';') : IndexInfo;
    TDBSortAgent(FDataSet).ApplySortText(order.isEmpty() ? FOwnIndexInfo.value_or(QString()) : order);
}

QString TPersistLayout::PropsToText()
{
    CaptureLayout();
    return TStoredComponent::PropsToText();
}

void TPersistLayout::TextToProps(const QString &text)
{
    if (text.contains(u'=') && !text.startsWith(u"object") && !text.startsWith(u'['))
        ReadLines(text);
    else
        TStoredComponent::TextToProps(text);
    if (HasPassingOrder)
        IndexInfo = IndexName = IndexFieldNames = QString();
    ApplyLayout();
    if (FDataSet && !FDataSet->Active() && !IndexInfo.isEmpty()) { // a long list first reads what stands on top
        FOwnIndexInfo = TDBSortAgent(FDataSet).GetSortText();
        ApplyOrder();
    }
}

/// Older layouts have a line for each column: "cena=cena|2|Cena|#,##0.00|12|0|1|1|0", with "_" for an empty text; the
/// oldest have ";" instead of "|", which formats have too.
void TPersistLayout::ReadLines(const QString &text)
{
    static const QRegularExpression line(
        QStringLiteral("^[^=\\n]*=(.*?)[|;](\\d+)[|;](.*?)[|;](.*)[|;](\\d+)[|;]\\d[|;](\\d)[|;](\\d)[|;]-?\\d+\\s*$"),
        QRegularExpression::MultilineOption);
    const auto read = [](const QString &value) { return value == u'_' ? QString() : value; };
    std::multimap<int, TFieldDefsItem> places;
    for (const QRegularExpressionMatch &match : line.globalMatch(text))
        places.insert({match.captured(2).toInt(),
                       {.FieldName = match.captured(1),
                        .DisplayLabel = read(match.captured(3)),
                        .DisplayWidth = match.captured(5).toInt(),
                        .DisplayFormat = read(match.captured(4)),
                        .Alignment = TAlignment(qMin(match.captured(7).toInt(), int(taCenter))),
                        .Visible = match.captured(6) != u'0'}});
    Columns.Clear();
    for (const auto &[place, column] : places)
        *Columns.Add() = column;
}
