#include "framework/props/TUpodobania.h"

TEST(TUpodobania, APlacesPreferencesComeBack)
{
    TUpodobania sales(2201, "DBPlacesSprzedaz");
    EXPECT_TRUE(sales.ReadBool("Używam domyślny magazyn", true));
    sales.DefineValue("Domyślny magazyn", upChoice, {"Główny", "Hala 2"});
    EXPECT_EQ(sales.ReadInteger("Domyślny magazyn", 1), 1);
    sales.WriteInteger("Domyślny magazyn", 0);
    sales.WriteBool("Używam domyślny magazyn", false);
    sales.WriteDate("Od dnia", QDate(2026, 12, 26));
    sales.WriteFloat("Marża", TDecimal::FromUnits(1250, 2));
    sales.WriteMemo("Uwagi", "linia 1\r\nlinia 2 <&> \"ąę\"");
    sales.WriteString("Filtr", QString(400, QChar(u'ż')));

    TUpodobania next(2201, "DBPlacesSprzedaz");
    next.SetPropsText(sales.GetPropsText());
    EXPECT_EQ(next.ReadInteger("Domyślny magazyn", 1), 0);
    EXPECT_FALSE(next.ReadBool("Używam domyślny magazyn", true));
    EXPECT_EQ(next.ReadDate("Od dnia"), QDate(2026, 12, 26));
    EXPECT_EQ(next.ReadFloat("Marża"), TDecimal::FromUnits(1250, 2));
    EXPECT_EQ(next.ReadMemo("Uwagi"), "linia 1\r\nlinia 2 <&> \"ąę\"");
    EXPECT_EQ(next.ReadString("Filtr").size(), 400);
    EXPECT_EQ(next.ReadDate("Do dnia"), QDate());
    EXPECT_EQ(next.DataSet().Lookup("Name", "Domyślny magazyn", "ValueList"), QVariant("Główny\r\nHala 2"));

    next.SetPropsText("<?xml version='1.0'?><DATAPACKET");
    EXPECT_EQ(next.ReadInteger("Domyślny magazyn", 1), 0) << "a damaged text changes nothing";
    next.WriteString("Domyślny magazyn", "abc");
    EXPECT_EQ(next.ReadInteger("Domyślny magazyn", 1), 1);
    next.WriteString("Używam domyślny magazyn", "");
    EXPECT_FALSE(next.ReadBool("Używam domyślny magazyn", false)) << "an empty value is none";
    EXPECT_FALSE(next.Edit());
}
