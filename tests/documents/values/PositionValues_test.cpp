#include "framework/data/SqlWork.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "support/TTestMasterdata.h"
#include "support/TTestPosition.h"

namespace {

using PositionValues = TTestMasterdata;

TEST_F(PositionValues, ComeOutAsTheBookkeeperHasThem)
{
    OPNGInfo.NaliczanieOplatyProduktowej.Set(true);
    QFile file(QCoreApplication::applicationDirPath() + "/database/tests/cases/position_values.txt");
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString cases = QString::fromUtf8(file.readAll());
    int run = 0;
    for (const QRegularExpressionMatch &found : QRegularExpression("(.+)\n  (.+)\n  -> (.+)").globalMatch(cases)) {
        SCOPED_TRACE(qPrintable(found.captured(1)));
        TTestPosition position;
        position.Set(found.captured(2));
        RecalcPositionFields(TPositionFields::Full(position), false, false);
        position.Expect(found.captured(3));
        ++run;
    }
    EXPECT_EQ(run, cases.count("\n  ->"));
}

TEST_F(PositionValues, FollowTypingAndSurviveAnUnknownRate)
{
    TTestPosition position;
    position.CalculateOnChange();
    position.Set("ilosc=2 cenanet=10");
    position.Expect("wartbrt=24.60");
    EXPECT_THROW(position.Set("idnvat=99"), EError);
    position.Set("idnvat=16");
    position.Expect("wartbrt=21.60");
}

TEST_F(PositionValues, TypedElsewhereCountFromAPriceThatSaysAsMuch)
{
    const std::pair<const char *, TRecalcMode> cases[]{
        {"Rodzaj_Przeliczenia=1 ilosc=100 wartnetWal=800", rmNetPrice},
        {"Rodzaj_Przeliczenia=1 ilosc=100 rabat=2 wartnetWal=800", rmNetPrice},
        {"Rodzaj_Przeliczenia=1 ilosc=3 wartnetWal=100", rmNetValue},
        {"Rodzaj_Przeliczenia=2 ilosc=10 cenanet=10 wartnetWal=90", rmNetPrice},
        {"Rodzaj_Przeliczenia=4 ilosc=150 wartbrt=1476", rmGrossPrice},
        {"Rodzaj_Przeliczenia=4 ilosc=150 rabat=2 wartbrt=1476", rmNetPrice},
        {"Rodzaj_Przeliczenia=4 ilosc=7 wartbrt=100", rmGrossValue},
        {"Rodzaj_Przeliczenia=4 ilosc=10 kurs=4 wartbrt=400", rmGrossValue}};
    for (const auto &[typed, mode] : cases) {
        TTestPosition position;
        position.Set(typed);
        RecalcPositionFields(TPositionFields::Full(position), false, false);
        PreferPrice(position);
        EXPECT_EQ(position["Rodzaj_Przeliczenia"]->AsInteger(), mode) << typed;
    }
}

TEST_F(PositionValues, AreRoundedHereAsOnTheServer)
{
    const std::pair<const char *, const char *> cases[]{
        {"1.2349", "1.23"}, {"1.235", "1.24"},      {"-1.235", "-1.24"},     {"2.675", "2.68"},
        {"1.005", "1.01"},  {"1.23499999", "1.23"}, {"1.234999996", "1.24"}, {"3000000000.125", "3000000000.13"}};
    for (const auto &[value, rounded] : cases) {
        EXPECT_EQ(RoundTo2(D(value)).ToString(), rounded);
        EXPECT_TRUE(SqlWork->GetFloatValue({"SELECT _Rnd2(?)", D(value)}) == D(rounded)) << value;
    }
    EXPECT_EQ(AsMoney(D("0.00025")).ToString(), "0.0002");
    EXPECT_EQ(AsMoney(D("-0.00035")).ToString(), "-0.0004");
    EXPECT_EQ(AsMoney(D("0.000251")).ToString(), "0.0003");
}

TEST_F(PositionValues, BeginInTheModeOfTheirDocument)
{
    const struct
    {
        int Kind, NextKind;
        bool Printer, GrossList;
        TRecalcMode Mode;
    } cases[]{{1, 1, true, false, rmNetValue},         {0, 0, false, false, rmNetValue},
              {0, 0, true, false, rmNetPriceViaGross}, {10, 0, true, false, rmNetPriceViaGross},
              {10, 1, true, false, rmNetValue},        {1, 1, false, true, rmGrossPrice},
              {87, 0, true, true, rmNetPriceViaGross}, {5, 5, false, true, rmNetValue}};
    const TRows positions({{"Rodzaj_Przeliczenia", ftInteger}}, {{int(rmNetValue)}});
    for (const auto &test : cases) {
        OPNGInfo.DrukarkaFiskalna.Set(test.Printer);
        OPNGInfo.CenyBruttoWCenniku.Set(test.GrossList);
        const TRows header({{"rodzaj", ftInteger}, {"rodzaj2", ftInteger}}, {{test.Kind, test.NextKind}});
        EXPECT_EQ(DefaultRecalcMode(header, positions), test.Mode) << &test - cases;
    }
}

} // namespace
