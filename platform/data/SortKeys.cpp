#include "SortKeys.h"

#include <QtEndian>

#include <algorithm>
#include <bit>
#include <future>
#include <span>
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

/// Ranks texts by their keys: by the first eight bytes, then those that share them by the next eight. So each key is
/// read once, however much the texts begin alike.
class TTextRanks
{
public:
    /// Texts in Polish order, nothing (a null text) before them.
    explicit TTextRanks(const std::vector<QString> &texts) : FPlaces(texts.size())
    {
        // Making the keys is most of the work, and none needs another one.
        constexpr size_t fewest = 10000;
        const size_t parts =
            std::clamp<size_t>(texts.size() / fewest, 1, std::max(1U, std::thread::hardware_concurrency()));
        FTextsInPart = texts.size() / parts + 1;
        FKeys.resize(parts);
        std::vector<std::future<void>> others;
        for (size_t part = 1; part < parts; ++part)
            others.push_back(std::async(std::launch::async, [&, part] { MakeKeys(texts, part); }));
        MakeKeys(texts, 0);
        for (std::future<void> &other : others)
            other.get();
    }

    std::vector<quint64> Ranks() const
    {
        std::vector<quint64> ranks(FPlaces.size());
        std::vector<TItem> items(FPlaces.size());
        for (size_t i = 0; i < items.size(); ++i)
            items[i].Text = int(i);
        quint64 rank = 0;
        std::vector<TAlike> rest = {{items, 0, false}}; // the first of them last
        while (!rest.empty()) {
            const TAlike alike = rest.back();
            rest.pop_back();
            if (alike.Items.size() > 1 && !alike.AreEqual) {
                Divide(alike, rest);
                continue;
            }
            ++rank;
            for (const TItem &item : alike.Items)
                ranks[item.Text] = rank;
        }
        return ranks;
    }

private:
    struct TItem
    {
        quint64 Piece; // of its key
        int Text;
    };
    /// Neighbours whose keys have the same bytes before `Depth`.
    struct TAlike
    {
        std::span<TItem> Items;
        qsizetype Depth;
        bool AreEqual;
    };

    void MakeKeys(const std::vector<QString> &texts, size_t part)
    {
        const size_t first = part * FTextsInPart, end = std::min(first + FTextsInPart, texts.size());
        qsizetype characters = 0;
        for (size_t i = first; i < end; ++i)
            characters += texts[i].size();
        // About what Polish names need; growing piece by piece takes a third of the whole work.
        QByteArray keys;
        keys.reserve(2 * characters + 16 * qsizetype(FTextsInPart));
        for (size_t i = first; i < end; ++i) {
            FPlaces[i] = keys.size();
            if (texts[i].isNull())
                keys += '\0';
            else
                AppendSortKey(keys, texts[i]);
        }
        FKeys[part] = std::move(keys);
    }

    /// Eight bytes of a text's key as a number in their order; behind its end a key has nothing but zeros.
    quint64 Piece(int text, qsizetype depth) const
    {
        const char *const key = FKeys[text / FTextsInPart].constData() + FPlaces[text] + depth;
        char bytes[sizeof(quint64)] = {};
        for (size_t i = 0; i < sizeof bytes && key[i] != 0; ++i)
            bytes[i] = key[i];
        return qFromBigEndian<quint64>(bytes);
    }

    void Divide(const TAlike &alike, std::vector<TAlike> &parts) const
    {
        for (TItem &item : alike.Items)
            item.Piece = Piece(item.Text, alike.Depth);
        std::ranges::sort(alike.Items, {}, &TItem::Piece);
        for (size_t last = alike.Items.size(); last > 0;) {
            const quint64 piece = alike.Items[last - 1].Piece;
            size_t first = last - 1;
            while (first > 0 && alike.Items[first - 1].Piece == piece)
                --first;
            const bool ended = (piece & 0xff) == 0;
            parts.push_back({alike.Items.subspan(first, last - first), alike.Depth + qsizetype(sizeof piece), ended});
            last = first;
        }
    }

    std::vector<QByteArray> FKeys; // one after another, those of so many texts in each
    size_t FTextsInPart;
    std::vector<qsizetype> FPlaces; // of each text's key there
};

/// Whatever else there is: bytes, times beside texts. Equal values share their rank.
std::vector<quint64> RanksOfValues(int count, const std::function<QVariant(int)> &value)
{
    std::vector<std::pair<QVariant, int>> order(count);
    for (int i = 0; i < count; ++i)
        order[i] = {value(i), i};
    std::sort(order.begin(), order.end(),
              [](const auto &a, const auto &b) { return CompareValues(a.first, b.first) < 0; });
    std::vector<quint64> ranks(count);
    quint64 rank = 1;
    for (int i = 0; i < count; ++i) {
        if (i > 0 && CompareValues(order[i - 1].first, order[i].first) != 0)
            ++rank;
        ranks[order[i].second] = rank;
    }
    return ranks;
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
    return texts.empty() ? keys : TTextRanks(texts).Ranks();
}
