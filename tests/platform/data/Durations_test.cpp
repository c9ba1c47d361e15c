#include "platform/data/Durations.h"
#include "support/Decimals.h"

TEST(Durations, WhatIsShownReadsBack)
{
    static const struct
    {
        QString Format, Value, Text;
    } cases[] = {
        {"TH#d#w#pw\"(brak)\"", "51", "51 godz."},
        {"TH#d#w#pw\"(brak)\"", "0", "(brak)"},
        {"TH\"\"", "0", "0"},
        {"TH", "1.5", "1,5 godz."},
        {"TH", "0.5", "30 min."},
        {"TH", "3.25", "3 godz. 15 min."},
        {"TH", "0.1667", "10 min."},
        {"TH", "1234", "1234 godz."},
        {"TH", "-2.25", "-2 godz. 15 min."},
        {"TH#Fmt1", "3.25", "3 h 15 m"},
        {"#Fmt2#pd", "19", "2.3"},
        {"#Fmt2", "5.3333", "0.5:20"},
        {"TH#n", "2.25", "2,25"},
        {"TH#n", "-2.5", "-2,5"},
        {"TM", "90", "1,5 godz."},
        {"TM", "75", "1 godz. 15 min."},
        {"TD#pd", "0.5", "4 godz."},
        {"TD#pd", "2.5", "2 dni 4 godz."},
        {"TD", "1", "1 dzień"},
    };
    for (const auto &one : cases) {
        EXPECT_EQ(FormatDurationText(one.Format, D(one.Value)), one.Text);
        EXPECT_EQ(ParseDurationText(one.Text, one.Format).value(), D(one.Value)) << one.Text.toStdString();
    }
    EXPECT_EQ(FormatDurationText("TH#v", D("2.25"), false), "2,25");
}

TEST(Durations, AsPeopleTypeThem)
{
    static const struct
    {
        QString Typed, Format, Value;
    } cases[] = {
        {"2 dni 3 godz", "TH#pd", "19"},
        {"2 dni 3 godz", "TH#d#pd24", "51"},
        {"2h 30", "TH", "2.5"},
        {"1 dzień 2", "TH", "26"},
        {"90 MIN", "TH", "1.5"},
        {"1:15", "TH", "1.25"},
        {"0:15", "TH#n", "0.25"},
        {"1,5", "TH", "1.5"},
        {",5", "TH", "0.5"},
        {"8", "TH", "8"},
        {"1,30", "TM", "90"},
        {"45", "TM", "45"},
        {"1 000 h", "TH", "1000"},
        {"", "TH", "0"},
        {"1 tydz", "TH", "168"},
        {"2 tyg", "TH#w#pd#pw", "80"},
        {"1 tydz", "TH#w#d#pd24#pw7\"brak\"", "168"},
        {"16 godz.", "TD#pd", "2"},
        {"4", "TD#pd", "0.5"}, // hours, as everywhere
        {"3", "TD#pd#v", "3"},
    };
    for (const auto &one : cases)
        EXPECT_EQ(ParseDurationText(one.Typed, one.Format).value(), D(one.Value)) << one.Typed.toStdString();
    for (const QString typed : {"długo", "h", "2x", "2 x 4", "1:2:3:4", "3:75", "11111111111111111111111111111111111x"})
        EXPECT_FALSE(ParseDurationText(typed, "TH")) << typed.toStdString();
}

TEST(Durations, HoursAndMinutes)
{
    for (const int minutes : {0, 5, 90, -90, 60 * 1234 + 7})
        EXPECT_EQ(ParseHoursMinutes(FormatHoursMinutes(minutes)).value(), minutes);
    EXPECT_EQ(FormatHoursMinutes(90), "1,30");
    EXPECT_EQ(ParseHoursMinutes("1,5"), 65);
    EXPECT_EQ(ParseHoursMinutes("130"), 7800);
    EXPECT_FALSE(ParseHoursMinutes("1h"));
}

TEST(Durations, EveryOneOfferedCanBeChosen)
{
    for (const QString &text : DurationPickList())
        EXPECT_TRUE(ParseDurationText(text, "TH"));
}
