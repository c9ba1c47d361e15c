#include "framework/data/GeoCoordinates.h"
#include "support/Decimals.h"

TEST(GeoCoordinates, EveryFormatReadsBack)
{
    static const struct
    {
        TGeoFormat Format;
        QString Text;
    } cases[] = {
        {gfNumber, "52.232222"},
        {gfDegreesSpaced, "52° 13' 56'' N"},
        {gfDegrees, "52°13'56''N"},
        {gfDegreesAndDecimal, "52° 13' 56'' N  (52,232222°)"},
        {gfDegreesAndDecimalTight, "52°13'56''N  (52,232222°)"},
        {gfDecimal, "52,232222°"},
        {gfFileName, "52_13_56_N"},
    };
    for (const auto &one : cases) {
        EXPECT_EQ(FormatGeoCoordinate(false, one.Format, D("52.232222")), one.Text);
        EXPECT_EQ(ParseGeoCoordinate(one.Text, false), D("52.232222")) << one.Text.toStdString();
    }
}

TEST(GeoCoordinates, PartsAndHemispheres)
{
    EXPECT_EQ(FormatGeoCoordinate(true, gfDegrees, D("-0.99999")), "01°00'W"); // no 60 minutes
    EXPECT_EQ(ParseGeoCoordinate("21° 30' W", true), D("-21.5"));
    EXPECT_EQ(ParseGeoCoordinate("-21,5", true), D("-21.5"));
    EXPECT_EQ(ParseGeoCoordinate("52°30\"N", false), D("52.008333"));
    for (const QString text : {"", "52° 61' N", "91", "52° E", "Warszawa"})
        EXPECT_FALSE(ParseGeoCoordinate(text, false)) << text.toStdString();
}
