#include <gtest/gtest.h>

#include "masterdata/addresses/C_Geo_INT.h"

TEST(GeoMaps, ServicesAndTheirAddresses)
{
    QFile file(QCoreApplication::applicationDirPath() + "/Geowww.Ini");
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("[Zdjęcia]\nAdr=https://zdjecia.example/?p=#N,#E\nAdrForLoc=https://zdjecia.example/?q=#L\nLanguage=pl\n"
               "[Mapa]\nAdrForLoc=https://mapa.example/#L\n");
    file.close();
    const auto remove = qScopeGuard([&] { file.remove(); });

    EXPECT_EQ(GeoMaps::Services(), QStringList({"Zdjęcia", "Mapa"})) << "in the order of the file";
    const TDecimal none(0), latitude = *TDecimal::Parse(u"54.35"), longitude = *TDecimal::Parse(u"18.65");
    EXPECT_EQ(GeoMaps::GetMapURL("Zdjęcia", "ul. A&B", none, none), "https://zdjecia.example/?q=ul.%20A%26B");
    EXPECT_EQ(GeoMaps::GetMapURL("Zdjęcia", "Sopot", latitude, longitude),
              "https://zdjecia.example/?p=54.35,18.65&language=pl&pagename=Sopot");
    EXPECT_EQ(GeoMaps::GetMapURL("Mapa", "Sopot", none, none), "") << "a service without an address";
}
