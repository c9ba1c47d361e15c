#include "Values.h"

#include <QUuid>
#include <QVariantList>

#include "platform/data/Collation.h"
#include "platform/data/Formats.h"

QString NewGUIDString()
{
    return QUuid::createUuid().toString().toUpper();
}

int VarToIntDef(const QVariant &value, int otherwise)
{
    const auto number = ReadNumber(value);
    return number ? int(number->ToInt64()) : otherwise;
}

std::optional<int> CompareVariants(const QVariant &a, const QVariant &b, bool caseSensitive)
{
    if (a.isNull() || b.isNull())
        return std::nullopt;
    if (a.typeId() == QMetaType::QVariantList && b.typeId() == QMetaType::QVariantList) {
        const QVariantList left = a.toList(), right = b.toList();
        for (qsizetype i = 0; i < qMin(left.size(), right.size()); ++i)
            if (const auto order = CompareVariants(left[i], right[i], caseSensitive); order != 0)
                return order;
        return CompareValues(left.size(), right.size());
    }
    if (!caseSensitive && a.typeId() == QMetaType::QString && SameText(Held<QString>(a), PlainText(b)))
        return 0;
    return CompareValues(a, b);
}

bool VarEquals(const QVariant &a, const QVariant &b, bool caseSensitive)
{
    return CompareVariants(a, b, caseSensitive) == 0;
}

bool VarGreaterOrEqual(const QVariant &a, const QVariant &b, bool caseSensitive)
{
    return CompareVariants(a, b, caseSensitive) >= 0;
}

bool VarLessOrEqual(const QVariant &a, const QVariant &b, bool caseSensitive)
{
    const auto order = CompareVariants(a, b, caseSensitive);
    return order && *order <= 0;
}

bool VarBetween(const QVariant &value, const QVariant &low, const QVariant &high, bool caseSensitive)
{
    return VarGreaterOrEqual(value, low, caseSensitive) && VarLessOrEqual(value, high, caseSensitive);
}

QString MakeNumberFormat(int decimals, bool grouped)
{
    const QString whole = grouped ? QStringLiteral("#,##0") : QStringLiteral("0");
    return decimals > 0 ? whole + u'.' + QString(decimals, u'0') : whole;
}
