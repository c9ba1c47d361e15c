#include "SortKeys.h"

#include <QtEndian>

#include <bit>
#include <cstring>

#include "Formats.h"

namespace {

constexpr quint64 SignBit = quint64(1) << 63;

quint64 KeyOf(qint64 value)
{
    return quint64(value) ^ SignBit;
}

/// The bits of floating numbers ascend like whole numbers once the negative ones are turned round.
quint64 KeyOf(double value)
{
    const quint64 bits = std::bit_cast<quint64>(value + 0.0); // no negative zero
    return bits & SignBit ? ~bits : bits | SignBit;
}

/// The key of a value that is a number or can be read as one; nothing for texts and bytes.
std::optional<quint64> KeyOf(const QVariant &value)
{
    constexpr qint64 day = 24 * 60 * 60 * 1000;
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return 0;
    case QMetaType::Bool:
    case QMetaType::Int:
    case QMetaType::LongLong:
        return KeyOf(value.toLongLong());
    case QMetaType::Double:
        return KeyOf(value.toDouble());
    case QMetaType::QDate:
        return KeyOf(value.toDate().toJulianDay());
    case QMetaType::QTime:
        return KeyOf(qint64(value.toTime().msecsSinceStartOfDay()));
    case QMetaType::QDateTime: {
        const QDateTime moment = value.toDateTime();
        return KeyOf(moment.date().toJulianDay() * day + moment.time().msecsSinceStartOfDay());
    }
    }
    // Decimals that a double cannot tell apart are the same to anybody who reads a sorted list.
    if (value.typeId() == qMetaTypeId<TDecimal>())
        return KeyOf(static_cast<const TDecimal *>(value.constData())->ToDouble());
    return std::nullopt;
}

/// Equal values share their place in the order, which is their key.
template <class TCompare>
std::vector<quint64> Ranks(const std::vector<int> &order, const TCompare &compare)
{
    std::vector<quint64> ranks(order.size());
    quint64 rank = 1;
    for (size_t i = 0; i < order.size(); ++i) {
        if (i > 0 && compare(order[i - 1], order[i]) != 0)
            ++rank;
        ranks[order[i]] = rank;
    }
    return ranks;
}

/// Texts in Polish order, nothing (a null text) before them.
std::vector<quint64> RanksOfTexts(const std::vector<QString> &texts)
{
    const int count = int(texts.size());
    QByteArray keys; // of all texts, one after another
    std::vector<qsizetype> places(count);
    // Most texts differ in the first bytes of their keys, which are compared as one number.
    std::vector<std::pair<quint64, int>> beginnings(count);
    for (int i = 0; i < count; ++i) {
        places[i] = keys.size();
        if (texts[i].isNull())
            keys += '\0';
        else
            AppendSortKey(keys, texts[i]);
        char beginning[sizeof(quint64)] = {};
        std::copy_n(keys.constData() + places[i], std::min(keys.size() - places[i], qsizetype(sizeof beginning)),
                    beginning);
        beginnings[i] = {qFromBigEndian<quint64>(beginning), i};
    }
    const auto compare = [&](int a, int b) {
        return std::strcmp(keys.constData() + places[a], keys.constData() + places[b]);
    };
    std::sort(beginnings.begin(), beginnings.end(), [&](const auto &a, const auto &b) {
        return a.first != b.first ? a.first < b.first : compare(a.second, b.second) < 0;
    });
    std::vector<int> order(count);
    std::transform(beginnings.begin(), beginnings.end(), order.begin(), [](const auto &item) { return item.second; });
    return Ranks(order, compare);
}

/// Whatever else there is: bytes, times beside texts.
std::vector<quint64> RanksOfValues(int count, const std::function<QVariant(int)> &value)
{
    std::vector<QVariant> values(count);
    std::vector<int> order(count);
    for (int i = 0; i < count; ++i) {
        values[i] = value(i);
        order[i] = i;
    }
    const auto compare = [&](int a, int b) { return CompareValues(values[a], values[b]); };
    std::sort(order.begin(), order.end(), [&](int a, int b) { return compare(a, b) < 0; });
    return Ranks(order, compare);
}

} // namespace

std::vector<quint64> SortKeys(int count, const std::function<QVariant(int)> &value)
{
    std::vector<quint64> keys(count);
    std::vector<QString> texts;
    bool hasNumbers = false;
    for (int i = 0; i < count; ++i) {
        const QVariant v = value(i);
        const std::optional<quint64> key = KeyOf(v);
        if (key) {
            keys[i] = *key;
            hasNumbers |= *key != 0;
        } else if (v.typeId() == QMetaType::QString) {
            texts.resize(count);
            texts[i] = v.toString();
        }
        if ((hasNumbers && !texts.empty()) || (!key && texts.empty()))
            return RanksOfValues(count, value);
    }
    return texts.empty() ? keys : RanksOfTexts(texts);
}
