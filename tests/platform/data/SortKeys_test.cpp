#include <QVariantList>

#include <platform/data/Formats.h>
#include <platform/data/SortKeys.h>

TEST(SortKeys, StandInTheOrderOfTheirValues)
{
    const auto decimal = [](const char *text) { return QVariant::fromValue(*TDecimal::Parse(QString(text))); };
    const QDate day(2026, 12, 26);
    const QVariantList columns[] = {
        {QVariant(),
         "",
         "a",
         "A",
         "ą",
         "Ą",
         "b",
         "c",
         "ć",
         "ę",
         "E",
         "zebra",
         "źrebię",
         "żaba",
         "Żaba",
         "ż",
         "a b",
         "ab",
         "a-b",
         "a_b",
         "ab1",
         "ab10",
         "ab2",
         "żółw 🐢",
         "żółw",
         "ZAŻÓŁĆ GĘŚLĄ JAŹŃ",
         "zażółć gęślą jaźń",
         "10",
         "9",
         QString(300, 'x'),
         QString(301, 'x'),
         "a\u0328",
         "ß",
         "ss",
         "Müller",
         "Muller"},
        {5, QVariant(), -3, 0, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()},
        {qint64(1) << 62, qint64(-1), (qint64(1) << 62) + 1, QVariant()},
        {0.1, -0.1, 0.0, -0.0, 1e300, -1e300, QVariant(), 1e-300},
        {decimal("1.50"), decimal("1.5"), decimal("-20"), decimal("100.0001"), decimal("100"), QVariant()},
        {day, day.addDays(-1), QVariant(), QDate(1, 1, 1)},
        {QDateTime(day, QTime(1, 0)), QDateTime(day, QTime(0, 59, 59, 999)), QVariant(),
         QDateTime(QDate(1900, 1, 1), {})},
        {QTime(10, 0), "30:00:00", QVariant(), QTime(9, 0)},
        {true, false, QVariant()},
        {QByteArray("b"), QByteArray("\xff"), QByteArray(""), QVariant()},
    };
    for (const QVariantList &values : columns) {
        const std::vector<quint64> keys = SortKeys(int(values.size()), [&](int i) { return values[i]; });
        for (int a = 0; a < values.size(); ++a)
            for (int b = 0; b < values.size(); ++b) {
                const int order = CompareValues(values[a], values[b]);
                EXPECT_EQ(keys[a] < keys[b], order < 0) << a << " " << b << " " << testing::PrintToString(values[a])
                                                        << " " << testing::PrintToString(values[b]);
            }
    }
}

/// So many that several processors share the work.
TEST(SortKeys, OfALongListStandInOrderToo)
{
    const auto text = [](int i) { return QVariant(QString("Śruba %1").arg(i * 7919 % 50000)); };
    const int count = 50000;
    const std::vector<quint64> keys = SortKeys(count, text);
    std::vector<int> order(count);
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](int i) { return keys[i]; });
    EXPECT_TRUE(std::ranges::is_sorted(order, [&](int a, int b) { return CompareValues(text(a), text(b)) < 0; }));
}
