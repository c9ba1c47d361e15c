#include <QVariantList>
#include <QVariantMap>

#include "platform/data/Formats.h"
#include "platform/data/TExpression.h"

/// One row of goods.
static const QVariantMap Goods{{"symbol", "ŚR-M5"},
                               {"nazwa", "Śruba 100%_ocynk"},
                               {"cena", QVariant::fromValue(*TDecimal::Parse(u"10.50"))},
                               {"ilosc", 3},
                               {"waga", 2.5},
                               {"data", QDate(2026, 3, 5)},
                               {"opis", {}},
                               {"stan min", 7}};

static QVariant Calculated(const QString &text)
{
    const TExpression expression(text);
    return expression.Evaluate([&](int name) { return Goods.value(expression.Names()[name].toLower()); });
}

TEST(TExpression, ConditionsAreThoseOfSql)
{
    const QVariant unknown;
    static const struct
    {
        QString Condition;
        QVariant Result;
    } cases[] = {
        {"symbol = 'śr-m5'", true},
        {"Symbol LIKE 'śr%' AND cena > 10.4", true},
        {"ilosc = 3 OR ilosc = 1 AND cena = 0", true},
        {"(ilosc = 3 OR ilosc = 1) AND cena = 0", false},
        {"NOT ilosc = 3", false},
        {"NOT data IS NULL AND opis IS NULL", true},
        {"opis IS NOT NULL", false},
        {"opis = ''", unknown},
        {"opis <> 'x'", unknown},
        {"opis = '' OR ilosc = 3", true},
        {"opis = '' AND ilosc = 4", false},
        {"ilosc IN (1, 2, 3)", true},
        {"ilosc IN (1, NULL)", unknown},
        {"ilosc IN ([stan min], 1 + 2)", true},
        {"data IN ('5.03.2026')", true},
        {"symbol IN (1,2,3,4,5,6,7,8,9,'śr-m5')", true},
        {"ilosc IN (1,2,4,5,6,7,8,9,10,NULL)", unknown},
        {"symbol NOT IN ('a', 'Śr-M5')", false},
        {"cena BETWEEN 10 AND 11 AND ilosc < 4", true},
        {"data BETWEEN '2026-03-01' AND '2026-03-31'", true},
        {"data = '5.03.2026'", true},
        {"data >= '2026-03-06'", false},
        {"nazwa LIKE '%100\\%\\_oc%'", true},
        {"nazwa LIKE '_ruba%'", true},
        {"nazwa NOT LIKE '%ruba'", true},
        {"[stan min] = 7 AND `stan min` <> 8", true},
        {"0.1 + 0.2 = 0.3", true},
        {"waga > 2.4 AND waga <= 2.5", true},
    };
    for (const auto &one : cases)
        EXPECT_EQ(Calculated(one.Condition), one.Result) << one.Condition.toStdString();
}

TEST(TExpression, CalculatesExactly)
{
    static const struct
    {
        QString Formula;
        QString Result;
    } cases[] = {
        {"1 + 2 * 3", "7"},
        {"-ilosc * 2 - -1", "-5"},
        {"ilosc * cena", "31.50"},
        {"Round(ilosc * cena / 7, 2)", "4.50"},
        {"10 / 4", "2.5"},
        {"cena / 0", ""},
        {"-7 % 3", "-1"},
        {"17 DIV 5", "3"},
        {"waga * 2", "5"},
        {"IIF(ilosc < 5, 'mało', 'dość')", "mało"},
        {"IfNull(opis, 'brak') + ' ' + ilosc", "brak 3"},
        {"Upper(Left(nazwa, 5)) + Substring(symbol, 3)", "ŚRUBA-M5"},
        {"data + 30", "2026-04-04"},
        {"data - '2026-03-01'", "4"},
        {"Year(data) * 100 + Month(data)", "202603"},
        {"Greatest(ilosc, 5, cena)", "10.50"},
        {"'it''s' + \" \\\"ok\\\"\"", "it's \"ok\""},
    };
    for (const auto &one : cases)
        EXPECT_EQ(PlainText(Calculated(one.Formula)), one.Result) << one.Formula.toStdString();
}

TEST(TExpression, SaysWhatCannotBeRead)
{
    for (const QString text : {"ilosc =", "(ilosc = 1", "ilosc = 1)", "ilosc symbol", "Brak(1)", "Round()", "'abc",
                               "ilosc NOT 3", "ilosc = NOT 3", "AND", "1.2.3 = 1", "ilosc IN 3", "? = 1"})
        EXPECT_THROW(TExpression{text}, EExpressionError) << text.toStdString();
    EXPECT_THROW(Calculated("ilosc * nazwa"), EExpressionError);
    EXPECT_TRUE(TExpression("  ").IsEmpty());
}

TEST(TExpression, KnowsItsNamesOnce)
{
    EXPECT_EQ(TExpression("cena * ilosc + CENA * [stan min]").Names(), QStringList({"cena", "ilosc", "stan min"}));
}

TEST(TExpression, TakesFurtherFunctions)
{
    const auto functions = [](const QString &name, TExpression::TFunction &function) {
        function = [](const QVariantList &arguments) { return PlainText(arguments[0]) + "!"; };
        return name == "Wołaj";
    };
    EXPECT_EQ(TExpression("Wołaj(Round(1.6))", functions).Evaluate({}), "2!");
}
