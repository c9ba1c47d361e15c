#include "framework/data/TTimeFmtToolPersist.h"
#include "support/Decimals.h"

using TTool = TTimeFmtToolPersist;

TEST(TTimeFmtToolPersist, CustomFormats)
{
    static const struct
    {
        QString Format, Value, Text;
    } cases[] = {
        {"#TH;#pd;d;H.#;MM;\"(brak)\"", "1.5", "1,5 godz"},
        {"#TH;#pd;d;H.#;MM;\"(brak)\"", "0", "(brak)"},
        {"#TH;#pd;d;H.#;MM;\"(brak)\"", "19.3333", "2d 3 godz 20 min"},
        {"#TH;d;H.#;MM", "51", "2d 3 godz"},
        {"#TH;H.#", "51.2", "51,2 godz"},
        {"#TH;D.#", "36", "1,5 dn"},
        {"#TM;w;d.##;#pd;#pw", "3000", "1t 1,25d"},
        {"#TS;\"razem \"h\" godz.\";s\" s\"/0", "7200", "razem 2 godz. 0 s"},
        {"#TH;h;s", "1.0083", "1h 30s"}, // no unit in between loses anything
        {"#TH", "1.25", "1,25"},
    };
    for (const auto &one : cases) {
        TTool tool;
        tool.SetCustomFormatText(one.Format);
        EXPECT_EQ(tool.ValueToText(D(one.Value)), one.Text);
        if (one.Text[0].isDigit() || one.Text == "(brak)") { // words in front are nobody's to type
            EXPECT_EQ(tool.TextToValue(one.Text).value(), D(one.Value)) << one.Text.toStdString();
        }
    }
}

TEST(TTimeFmtToolPersist, FixedModesShowAndRead)
{
    static const struct
    {
        TTool::TDisplayFormatTimeMode Mode;
        QString Text;
    } cases[] = {
        {TTool::dftPointDH, "2,3"},       {TTool::dftPointHM, "51,00"},     {TTool::dftTime_dhms, "2d 03:00:00"},
        {TTool::dftTime_dhm, "2d 03:00"}, {TTool::dftTime_hms, "51:00:00"}, {TTool::dftTime_hm, "51:00"},
    };
    for (const auto &one : cases) {
        TTool tool;
        tool.SetDisplayFormatMode(one.Mode);
        EXPECT_EQ(tool.ValueToText(51), one.Text);
        EXPECT_EQ(tool.TextToValue(one.Text), 51) << one.Text.toStdString();
        EXPECT_EQ(tool.TextToValue(tool.ValueToText(-51, false)), -51);
    }
}

TEST(TTimeFmtToolPersist, TypedValues)
{
    TTool tool;
    tool.EditFormatMode = TTool::eftPointHM;
    EXPECT_EQ(tool.TextToValue("2,5"), D("2.0833")); // 2 hours 5 minutes
    EXPECT_FALSE(tool.TextToValue("2h"));

    tool.EditFormatMode = TTool::eftOnlyDigit;
    tool.TimeUnitsDefault = TTool::tusMinute;
    EXPECT_EQ(tool.TextToValue("90"), D("1.5"));
    EXPECT_EQ(tool.ValueToText(D("1.5"), false), "90");

    tool.EditFormatMode = TTool::eftDefault;
    tool.RoundTo = TTool::trtHour;
    EXPECT_EQ(tool.TextToValue("2 godz 59 min"), 2);
    EXPECT_EQ(tool.TextToValue(""), 0);
    EXPECT_FALSE(tool.TextToValue("długo"));
}
