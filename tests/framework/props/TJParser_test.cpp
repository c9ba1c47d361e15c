#include <QVariantList>

#include "framework/props/TJParser.h"

#include "platform/data/Formats.h"

static QString Result(const QString &equation)
{
    TJParser parser;
    parser.SetEquation(equation);
    return PlainText(parser.Evaluate());
}

TEST(TJParser, Equations)
{
    static const struct
    {
        QString Equation, Result;
    } cases[] = {
        {"2+3*4", "14"},
        {"(2+3)*4", "20"},
        {"-2^2", "4"},
        {"2^3^2", "64"},
        {"1.1^2", "1.21"},
        {"0.1+0.2", "0.3"},
        {"7/0", "-"},
        {"IIF(1 > 2, 7/0, 3)", "3"},
        {"SUM(1, 7/0)", "-"},
        {"7 % 4", "3"},
        {"'10' + 5", "105"},
        {"5 + '10'", "15"},
        {"5 + ''", "5"},
        {"TRUE = 'x'", "0"},
        {"1 = TRUE", "0"},
        {"TRUE OR TRUE AND FALSE", "0"}, // from left to right
        {"NOT FALSE XOR FALSE", "1"},
        {"6 AND 3", "2"},
        {"'ABC' LIKE 'ab*'", "1"},
        {"'b1' LIKE '[!a]?'", "1"},
        {"MAX(2, 10, 9.5) - MIN(3, 1)", "9"},
        {"SUM('a','b')", "ba"},
        {"SQRT(16) + ABS(-2.5)", "6.5"},
        {"niezapisana + 1", "1"},
    };
    for (const auto &one : cases)
        EXPECT_EQ(Result(one.Equation), one.Result) << one.Equation.toStdString();
}

TEST(TJParser, Errors)
{
    static const struct
    {
        QString Equation, Message;
    } cases[] = {
        {"F(1,2", "Błąd składni"},
        {"x = NOT y", "Błąd składni"},
        {"2 2", "Błąd składni"},
        {"Brak(1)", "Nie znaleziono funkcji \"BRAK\""},
        {"IIF(1, 2)", "Błędne argumenty funkcji \"IIF\""},
        {"5 * 'abc'", "Przestawienie typów"},
        {"", "Pusty stos"},
    };
    for (const auto &one : cases) {
        try {
            Result(one.Equation);
            ADD_FAILURE() << one.Equation.toStdString();
        } catch (const EParseException &error) {
            EXPECT_EQ(error.Message(), one.Message);
        }
    }
}

TEST(TJParser, OneEquationForManyRows)
{
    TJParser parser;
    parser.SetEquation("IIF(stan > 0, Stan * cena, 0)");
    ASSERT_EQ(parser.VariableCount(), 2);
    EXPECT_EQ(parser.GetVariableName(0), "STAN");
    const auto row = [&](const QVariant &stock, const QVariant &price) {
        parser.SetVariable("stan", stock);
        parser.SetVariable("Cena", price);
        return parser.Evaluate();
    };
    EXPECT_EQ(PlainText(row(3, 2.5)), "7.5");
    EXPECT_EQ(PlainText(row(-3, 2.5)), "0");
    // An empty field leaves the row without a value; it does not keep the last row's.
    EXPECT_FALSE(row(3, {}).isValid());
    EXPECT_FALSE(row({}, 5).isValid());

    parser.RegisterFunction("Podwojenie", [](const QVariantList &a) { return a[0].toInt() * 2; });
    parser.SetEquation("podwojenie(ilosc)");
    parser.SetVariable("ilosc", 4);
    EXPECT_EQ(parser.Evaluate(), 8);
    EXPECT_EQ(parser.VariableCount(), 3);
}
