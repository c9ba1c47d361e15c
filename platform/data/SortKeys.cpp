#include "SortKeys.h"

#include <QCollator>

#include <bit>
#include <numeric>
#include <thread>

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

/// Runs a piece of pure computation over the numbers below count, side by side. Every part is told its range.
void InParallel(int count, const std::function<void(int from, int to)> &part)
{
    constexpr int worthAThread = 5000;
    const int threads = std::clamp(count / worthAThread, 1, std::clamp(QThread::idealThreadCount(), 1, 8));
    std::vector<std::jthread> running;
    for (int i = 1; i < threads; ++i)
        running.emplace_back(part, int(qint64(count) * i / threads), int(qint64(count) * (i + 1) / threads));
    part(0, count / threads);
}

/// Sorted by halves that grow together, each pair on a thread of its own.
template <class TLess>
void SortInParallel(std::vector<int> &items, const TLess &less, int from, int to, int depth = 3)
{
    constexpr int worthAThread = 10000;
    const auto at = [&](int place) { return items.begin() + place; };
    if (depth == 0 || to - from < worthAThread)
        return std::sort(at(from), at(to), less);
    const int middle = from + (to - from) / 2;
    {
        const std::jthread other([&, depth] { SortInParallel(items, less, from, middle, depth - 1); });
        SortInParallel(items, less, middle, to, depth - 1);
    }
    std::inplace_merge(at(from), at(middle), at(to), less);
}

/// Equal values share their place in the order, which is their key.
template <class TCompare>
std::vector<quint64> Ranks(int count, const TCompare &compare)
{
    std::vector<int> order(count);
    std::iota(order.begin(), order.end(), 0);
    SortInParallel(
        order, [&](int a, int b) { return compare(a, b) < 0; }, 0, count);
    std::vector<quint64> ranks(count);
    quint64 rank = 1;
    for (int i = 0; i < count; ++i) {
        if (i > 0 && compare(order[i - 1], order[i]) != 0)
            ++rank;
        ranks[order[i]] = rank;
    }
    return ranks;
}

/// Texts in Polish order.
std::vector<quint64> KeysOfTexts(const std::vector<QString> &texts)
{
    const int count = int(texts.size());
    std::vector<std::optional<QCollatorSortKey>> keys(count);
    InParallel(count, [&](int from, int to) {
        for (int i = from; i < to; ++i)
            if (!texts[i].isNull())
                keys[i] = PolishOrder().sortKey(texts[i]);
    });
    return Ranks(count, [&](int a, int b) {
        return keys[a] && keys[b] ? keys[a]->compare(*keys[b]) : int(keys[a].has_value()) - int(keys[b].has_value());
    });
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
            return Ranks(count, [&](int a, int b) { return CompareValues(value(a), value(b)); });
    }
    return texts.empty() ? keys : KeysOfTexts(texts);
}
