#include "platform/data/Collation.h"

#include "platform/data/Formats.h"
#include "platform/data/TExpression.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestServer.h"

namespace {

/// The server is the judge.
struct TCollationTest : testing::Test
{
    TCollationTest()
    {
        Server.SetParams(TTestServer::Instance().Params());
        Server.Open();
    }
    QString AnswerOfServer(const TSqlText &expression)
    {
        const auto result = Server.Select("SELECT " + expression);
        return PlainText(result->Value(result->Rows()[0], 0));
    }

    TSQLConnection Server;
};

TEST_F(TCollationTest, ExpressionsAnswerAsTheServerDoes)
{
    for (const char *const text : {"'Müller GmbH' LIKE '%muller%'",
                                   "'Škoda' LIKE 'sk_da'",
                                   "'Łódź' LIKE 'lodz'",
                                   "'ŁÓDŹ' LIKE 'łódź'",
                                   "'abc ' LIKE 'abc'",
                                   "'Straße' LIKE 'strasse'",
                                   "'Straße' = 'STRASSE'",
                                   "'Müller  ' = 'muller'",
                                   "' a' = 'a'",
                                   "'' = '  '",
                                   "'zażółć' <> 'zazolc'",
                                   "'Müller' <= 'muller'",
                                   "'abc ' > 'ABC'",
                                   "'ąb' > 'az'",
                                   "'äb' > 'az'",
                                   "'Müller ' IN ('x', 'MULLER')",
                                   "'Müller ' IN ('1', '2', '3', '4', '5', '6', '7', '8', '9', 'MULLER')",
                                   "NullIf('é', 'E')",
                                   "5 NOT BETWEEN 10 AND NULL",
                                   "5 NOT BETWEEN NULL AND 3",
                                   "5 NOT BETWEEN 1 AND NULL",
                                   "5 BETWEEN NULL AND 3",
                                   "-5 NOT BETWEEN '' AND 3",
                                   "'b' NOT BETWEEN 'a' AND ''",
                                   "Round(1250, -2)",
                                   "Round(-1250.5, -2)",
                                   "Round(1249.99, -2)",
                                   "Round(49, -2)",
                                   "Round(1.5, NULL)",
                                   "Truncate(-1299.9, -2)"}) {
        const QVariant here = TExpression(text).Evaluate({});
        EXPECT_EQ(PlainText(here.typeId() == QMetaType::Bool ? here.toInt() : here), AnswerOfServer(text)) << text;
    }
}

TEST_F(TCollationTest, TheLettersOfEuropeAreEqualWhereTheServerSaysSo)
{
    QHash<QString, QString> keyOfWeight, weightOfKey;
    for (const auto &[first, last] : {std::pair(u'A', u'z'), {u'À', u'ž'}, {u'Ș', u'ț'}, {u'Ё', u'џ'}})
        for (char16_t code = first; code <= last; ++code) {
            const QString letter(QChar{code});
            const QString weight = AnswerOfServer({"HEX(WEIGHT_STRING(?))", letter}), key = CollationKey(letter);
            EXPECT_EQ(keyOfWeight.value(weight, key), key) << qPrintable(letter);
            EXPECT_EQ(weightOfKey.value(key, weight), weight) << qPrintable(letter);
            keyOfWeight[weight] = key;
            weightOfKey[key] = weight;
        }
}

} // namespace
