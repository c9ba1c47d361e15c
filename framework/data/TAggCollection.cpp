#include "TAggCollection.h"

#include <QRegularExpression>

#include "TAggLinkFieldList.h"
#include "TPersistentDataSetShell.h"
#include "framework/data/SeenFields.h"
#include "platform/data/Formats.h"

// Columns and their sums

void TAggLinkFieldList::AddLink(const TField &column, TField &sum)
{
    FSums[column.FieldName().toLower()] = sum.FieldName();
    sum.SetDisplayLabel(column.DisplayLabel());
    if (!column.DisplayFormat().isEmpty())
        sum.SetDisplayFormat(column.DisplayFormat());
}

TField *TAggLinkFieldList::FindLinkedField(const TField &column) const
{
    const QString sum = FSums.value(column.FieldName().toLower());
    return sum.isEmpty() || !column.DataSet() ? nullptr : column.DataSet()->FindField(sum);
}

// Sums beside the list

static const char *const Functions[] = {"SUM", "PRODUCT", "AVG", "MIN", "MAX"};

/// What an expression begins with; a sum for anything else.
static TSumFunction FunctionOf(const QString &expression)
{
    for (const TSumFunction function : {sfMul, sfAvg, sfMin, sfMax})
        if (expression.startsWith(QLatin1String(Functions[function]), Qt::CaseInsensitive))
            return function;
    return sfSUM;
}

void TAggCollection::AddFromAggregateLinks(const TAggLinkFieldList &links)
{
    if (!FShell.GetDataSet())
        return;
    for (const TField *field : FShell.GetDataSet()->Fields())
        if (const auto *const sum = qobject_cast<TAggregateField *>(links.FindLinkedField(*field));
            sum && MayBeSeen(*field))
            append({field->FieldName(), field->DisplayLabel(), field->DisplayFormat(), FunctionOf(sum->Expression()),
                    sum->Expression()});
}

QVariant TAggCollection::Aggregate(const QString &expression, bool ofChecked) const
{
    if (!FShell.IsActive())
        return {};
    // Marks may be the shell's, not the rows'; and those that a filter of the list hides count for every command.
    if (ofChecked && (FShell.CheckFieldName.isEmpty() || FShell.GetDataSet()->HidesRows())) {
        const QList<int> rows = FShell.CheckedRows();
        return FShell.GetDataSet()->AggregateOf({rows.begin(), rows.end()}, expression);
    }
    return FShell.GetDataSet()->Aggregate(expression, ofChecked ? QStringLiteral("[%1] <> 0").arg(FShell.CheckFieldName)
                                                                : QString());
}

QVariant TAggCollection::GetResult(const TAggItem &item, bool ofChecked) const
{
    static const QRegularExpression complete(QStringLiteral("\\b(SUM|PRODUCT|AVG|MIN|MAX|COUNT)\\s*\\("),
                                             QRegularExpression::CaseInsensitiveOption);
    if (!ByFieldValues && complete.match(item.RowExpr).hasMatch())
        return Aggregate(item.RowExpr, ofChecked);
    if (ByFieldValues && item.SumFunction == sfAvg)
        return Aggregate(QStringLiteral("SUM([%1]) / COUNT(*)").arg(item.AssociateField), ofChecked);
    const QString summedUp = ByFieldValues ? QStringLiteral("[%1]").arg(item.AssociateField) : item.RowExpr;
    return Aggregate(QStringLiteral("%1(%2)").arg(QLatin1String(Functions[item.SumFunction]), summedUp), ofChecked);
}

QString TAggCollection::GetDisplayResult(const TAggItem &item, bool ofChecked) const
{
    const QVariant result = GetResult(item, ofChecked);
    const QString format = item.DisplayFormat.isEmpty() ? QStringLiteral("###,##0.00") : item.DisplayFormat;
    return result.isNull() ? QString() : FormatVariant(format, result);
}

int TAggCollection::GetRowCount(bool ofChecked) const
{
    return Aggregate(QStringLiteral("COUNT(*)"), ofChecked).toInt();
}
