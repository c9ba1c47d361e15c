#include "framework/data/TNumericEditCalculator.h"
#include "framework/props/PublishedProps.h"
#include "support/Decimals.h"

using TCalculator = TNumericEditCalculator;

static QString Plain(QString text)
{
    return text.replace(QChar::Nbsp, ' ');
}

TEST(TNumericEditCalculator, PicksTheUnitThatSuits)
{
    static const struct
    {
        TCalculator::TMultiplyFormat Kind;
        QString Value, Text;
    } cases[] = {
        {TCalculator::mfMetr, "1500", "1,5 km"},
        {TCalculator::mfMetr, "1250", "1 250 m"},
        {TCalculator::mfMetr, "-1200", "-1,2 km"},
        {TCalculator::mfMetr, "3", "3 m"},
        {TCalculator::mfMetr, "0.25", "25 cm"},
        {TCalculator::mfMetr, "0.0125", "12,5 mm"},
        {TCalculator::mfMetr, "0", ""},
        {TCalculator::mfMetr2, "2500000", "2,5 km2"},
        {TCalculator::mfMetr2, "0.25", "25 dm2"},
        {TCalculator::mfMetr3, "0.005", "5 dm3"},
        {TCalculator::mfWeight, "1200", "1,2 t"},
        {TCalculator::mfWeight, "0.005", "5 g"},
        {TCalculator::mfVolume, "0.25", "25 cl"},
        {TCalculator::mfSpeed, "0.5", "0,5 m/s"},
        {TCalculator::mfNone, "1500", "1500"},
    };
    for (const auto &one : cases) {
        TCalculator calculator;
        calculator.MultiplyFormat = one.Kind;
        const TDecimal value = D(one.Value);
        EXPECT_EQ(Plain(calculator.ValueToText(value)), one.Text);
        EXPECT_EQ(calculator.TextToValue(calculator.ValueToText(value)), value);
        EXPECT_EQ(calculator.TextToValue(calculator.ValueToText(value, false)), value);
    }
}

TEST(TNumericEditCalculator, ReadsUnits)
{
    TCalculator lengths;
    lengths.MultiplyFormat = TCalculator::mfMetr;
    EXPECT_EQ(lengths.TextToValue("15 cm"), D("0.15"));
    EXPECT_EQ(lengths.TextToValue("-2,5CM"), D("-0.025"));
    EXPECT_EQ(lengths.TextToValue("10 in"), D("0.254"));
    EXPECT_EQ(lengths.TextToValue("15"), 15);
    for (const QString typed : {"15 kg", "m", "1 2,3,4 m", "długi"})
        EXPECT_FALSE(lengths.TextToValue(typed)) << typed.toStdString();

    // A field that counts centimetres, shows millimetres and takes metres.
    lengths.DefaultCalcUnit = "cm";
    lengths.DefaultCalcOutUnit = "mm";
    lengths.DefaultCalcInUnit = "m";
    EXPECT_EQ(lengths.ValueToText(D("2.5")), "25 mm");
    EXPECT_EQ(lengths.TextToValue("2"), 200);
    lengths.DisplayFormatWithUnits = false;
    EXPECT_EQ(lengths.ValueToText(D("2.5")), "25");
}

TEST(TNumericEditCalculator, HoursInDaysOfWork)
{
    TCalculator hours;
    hours.MultiplyFormat = TCalculator::mfDuration;
    EXPECT_EQ(hours.ValueToText(D("10.5")), "1d 2,5 godz");
    EXPECT_EQ(hours.ValueToText(0), "(brak)");
    EXPECT_EQ(hours.TextToValue("1d 2,5 godz"), D("10.5"));
}

TEST(TNumericEditCalculator, LengthsAreasVolumes)
{
    EXPECT_EQ(FormatLengthWithUnit("m", 1500), "1,5 km");
    EXPECT_EQ(FormatLengthWithUnit("", D("2.5")), "250 cm");
    EXPECT_EQ(FormatLengthWithUnit("m", D("0.0125")), "12,5 mm");
    EXPECT_EQ(FormatLengthWithUnit("mm", D("-2.5")).replace(QChar::Nbsp, ' '), "-2 500 mm");
    EXPECT_EQ(FormatAreaM2(D("2.12345")), "2,123 m2");
    EXPECT_EQ(FormatVolume(D("1.5")) + FormatVolume(D("0.005")) + FormatVolume(D("0.0005")), "1,5 m35 dm3500 cm3");
    EXPECT_EQ(FormatVolume(0), "");
    EXPECT_EQ(ParseLengthText("-12,5", "mm"), D("-0.0125"));
    EXPECT_EQ(ParseLengthText("1 km", "mm"), 1000);
}

TEST(TNumericEditCalculator, SettingsAreStoredWhereTheyDiffer)
{
    TCalculator settings;
    EXPECT_TRUE(ReadProps(&settings).Nodes.empty());

    settings.MultiplyFormat = TCalculator::mfDuration;
    settings.DurationTool.SetCustomFormatText("#TM;#pd;d;H.#;MM;\"(brak)\"");
    settings.DurationTool.ZeroText = "nic";
    const TPropNode stored = ReadProps(&settings);
    TCalculator restored;
    EXPECT_TRUE(WriteProps(&restored, stored).isEmpty());
    EXPECT_EQ(restored, settings);
}
