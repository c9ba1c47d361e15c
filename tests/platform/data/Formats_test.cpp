#include "platform/data/Formats.h"
#include "support/Decimals.h"

TEST(Formats, Numbers)
{
    static const struct
    {
        QString Format, Value, Text;
    } cases[] = {
        {"###,##0.00", "1234567.891", "1 234 567,89"},
        {"###,##0.00", "0", "0,00"},
        {"#,##0.00", "99999.995", "100 000,00"},
        {"#,##0.00", "-0.001", "0,00"},
        {"0.00##", "1.5", "1,50"},
        {"0.00##", "1.23456", "1,2346"},
        {"#,##0.00;-#,##0.00;\"brak\"", "0", "brak"},
        {"#,##0.00;-#,##0.00;\"\"", "0.004", ""},
        {"#,##0.00;#,##0.00\" strata\"", "-1234.5", "1 234,50 strata"},
        {"0.00;", "-5", "-5,00"},
        {";-0.0;", "7.250", "7,25"},
        {"0.## %", "12.50", "12,5 %"},
        {"#,##0.00 zł", "1234", "1 234,00 zł"},
        {"0.00 \"kg;0\"", "5", "5,00 kg;0"},
        {"#,##0.[00]", "1234", "1 234,__"},
        {"#,##0.[00]", "1234.5", "1 234,50"},
        {"00000", "42", "00042"},
        {"00-000", "12345", "12-345"},
        {"#", "0", ""},
        {"", "1200.50", "1200,5"},
        {"yyyy-mm-dd", "1200.50", "1200,5"},
        {"TH\"(brak)\"", "3.25", "3 godz. 15 min."},
        {"TH\"(brak)\"", "0", "(brak)"},
        {"*MY*", "202403", "marzec 2024 r."},
        {"*MY*", "202413", ""},
        {"*QY*", "202404", "4 kw. 2024 r."},
        {"*WY*", "202453", "53 tydz. 2024 r."},
        {"*DW*", "1", "niedziela"},
        {"*DW*", "2", "poniedziałek"},
    };
    for (const auto &one : cases)
        EXPECT_EQ(FormatNumber(one.Format, D(one.Value)).replace(QChar::Nbsp, ' '), one.Text)
            << one.Format.toStdString();
    EXPECT_EQ(FormatNumber("0.00", 1.005), "1,01");
}

TEST(Formats, DatesAndTimes)
{
    static const struct
    {
        QString Format, Text;
    } cases[] = {
        {"yyyy-mm-dd", "2026-03-05"},
        {"dd.mm.yyyy hh:nn:ss", "05.03.2026 08:07:09"},
        {"YYYY-MM-DD HH:mm", "2026-03-05 08:07"},
        {"d mmmm yyyy", "5 marca 2026"},
        {"mmmm yyyy", "marzec 2026"},
        {"dddd, d.mm.yy \"r.\"", "czwartek, 5.03.26 r."},
        {"mmmmm yyyy", "marca 2026"},
        {"w\"t.\" i, e, f", "10t. 2026, 4, 64"},
        {"", "05.03.2026 08:07:09"},
    };
    const QDateTime moment(QDate(2026, 3, 5), QTime(8, 7, 9));
    for (const auto &one : cases)
        EXPECT_EQ(FormatDateTime(one.Format, moment), one.Text);
    EXPECT_EQ(FormatDateTime("", moment.date()), "05.03.2026");
    EXPECT_EQ(FormatDateTime("c", QTime(8, 7)), "08:07");
    EXPECT_EQ(FormatDateTime("yyyy-mm-dd", QDate()), "");
    EXPECT_EQ(FormatDateTime("w/i", QDate(2027, 1, 1)), "53/2026");
}

TEST(Formats, NumbersAsPeopleTypeThem)
{
    static const struct
    {
        QString Typed, Value;
    } cases[] = {{"1 234,50", "1234.50"},
                 {"1\u00a0234.5", "1234.5"},
                 {" -5 ", "-5"},
                 {"+7", "7"},
                 {"5,", "5"},
                 {",5", "0.5"},
                 {"-,5", "-0.5"},
                 {"0,", "0"},
                 {"1 250 000", "1250000"},
                 {"1.250,50", "1250.50"}, // as Germans write it
                 {"1,250.50", "1250.50"},
                 {"1.250.000", "1250000"},
                 {"1\u00a023,50", "123.50"}}; // a figure taken out of 1 234,50
    for (const auto &one : cases)
        EXPECT_EQ(ParseNumber(one.Typed).value().ToString(), one.Value);
    for (const QString typed :
         {"", "-", ",", "abc", "1,2,3", "12a", "1e3", "12 50", "1 2345", "5\t120", "12.34,5", "7,5,"})
        EXPECT_FALSE(ParseNumber(typed)) << typed.toStdString();
}

TEST(Formats, APlannedDayLiesAheadAndNoEndBeforeItsBeginning)
{
    const QDate today = QDate::currentDate(), beginning = today.addDays(20);
    for (const int days : {0, 100, 300}) {
        const QDate planned = today.addDays(days);
        EXPECT_EQ(ParsePlanned(planned.toString("d.M"), {}), planned.startOfDay());
    }
    for (const QDate end : {beginning, beginning.addDays(200), beginning.addYears(1).addDays(-1)})
        EXPECT_EQ(ParsePlanned(end.toString("d.M"), {}, beginning), end.startOfDay());
    const QTime afternoon(14, 0);
    EXPECT_EQ(ParsePlanned("14:00", {}, beginning), QDateTime(beginning, afternoon));
    EXPECT_EQ(ParsePlanned("14:00", today.startOfDay(), beginning), QDateTime(today, afternoon)) << "it has a day";
}

TEST(Formats, DatesAsPeopleTypeThem)
{
    const QDate christmas(2026, 12, 26);
    for (const QString typed : {"2026-12-26", "26.12.2026", " 26.12.26 ", "26-12-2026", "26/12/2026", "26,12,2026"})
        EXPECT_EQ(ParseDate(typed), christmas) << typed.toStdString();
    for (const int days : {-150, -1, 0, 1, 150}) {
        const QDate near = QDate::currentDate().addDays(days);
        EXPECT_EQ(ParseDate(near.toString("d.M")), near);
    }
    for (const QString typed : {"", "31.02.2026", "26", "2026-26-12", "26.12.2026 14:30", "jutro"})
        EXPECT_FALSE(ParseDate(typed)) << typed.toStdString();
    EXPECT_EQ(ParseTime("8:05"), QTime(8, 5));
    EXPECT_EQ(ParseTime("8,05"), QTime(8, 5)) << "from the numeric keypad";
    EXPECT_EQ(ParseTime("7"), QTime(7, 0)) << "as papers write it";
    EXPECT_EQ(ParseTime("930"), QTime(9, 30));
    EXPECT_FALSE(ParseTime("25:00"));
    EXPECT_FALSE(ParseTime("24"));
    EXPECT_FALSE(ParseDateTime("7"));
    EXPECT_EQ(ParseDateTime("12.10"), ParseDate("12.10")->startOfDay()) << "a day, not ten past noon";
    EXPECT_EQ(ParseDateTime("26.12.2026 14:30"), QDateTime(christmas, QTime(14, 30)));
    EXPECT_EQ(ParseDateTime("2026-12-26T14:30:05.5"), QDateTime(christmas, QTime(14, 30, 5, 500)));
    EXPECT_FALSE(ParseDateTime("26.12.2026 25:00"));
}

TEST(Formats, PlainTextReadsBack)
{
    EXPECT_EQ(PlainText({}), "");
    EXPECT_EQ(PlainText(0.1), "0.1");
    EXPECT_EQ(PlainText(1e20), "100000000000000000000");
    EXPECT_EQ(PlainText(QVariant::fromValue(D("12.50"))), "12.50");
    const QDateTime moment(QDate(2026, 3, 5), QTime(8, 7, 9, 5));
    EXPECT_EQ(ParseDateTime(PlainText(moment)), moment);
}

TEST(Formats, OrderOfValues)
{
    EXPECT_LT(CompareValues({}, "a"), 0);
    EXPECT_EQ(CompareValues({}, {}), 0);
    // Polish letters follow their plain ones, case decides last.
    const QStringList names{"Adam", "lód", "lub", "ława", "Łódź", "zebra", "źrebię", "żaba", "Żaba"};
    for (int i = 1; i < names.size(); ++i)
        EXPECT_LT(CompareValues(names[i - 1], names[i]), 0) << names[i].toStdString();
    EXPECT_GT(CompareValues(10, 9), 0);
    EXPECT_EQ(CompareValues(5.5, QVariant::fromValue(D("5.50"))), 0);
    EXPECT_EQ(CompareValues(QDate(2026, 1, 5), "2026-01-05"), 0);
    EXPECT_LT(CompareValues(QDate(2026, 1, 5), QDateTime(QDate(2026, 1, 5), QTime(1, 0))), 0);
    EXPECT_GT(CompareValues(10, "9,5"), 0);
}
