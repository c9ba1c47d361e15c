#include "masterdata/addresses/FR_geo_int.h"

#include <QSettings>

#include "framework/data/SqlWork.h"
#include "masterdata/addresses/C_Geo_INT.h"
#include "platform/forms/TFormView.h"
#include "support/TTestMasterdata.h"

namespace {

class TFRgeo_int : public TTestMasterdata
{
protected:
    static void Enter(QDialog &dialog, const char *field, const char *text)
    {
        auto *const view = dialog.findChild<::TFRgeo_int *>()->findChild<TFormView *>();
        view->GoTo(field);
        if (auto *const line = qobject_cast<QLineEdit *>(view->ControlOf(field)))
            line->selectAll();
        TTestUser::Type(dialog, text);
        TTestUser::Key(dialog, Qt::Key_Tab);
    }
};

TEST_F(TFRgeo_int, AnAddressIsFoundWhileItIsTyped)
{
    const QString contractor = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'");
    QString address;
    Person.Expect([&](QDialog &dialog) {
        Enter(dialog, "geo_int_miejsca_ID", "Gnie");
        Enter(dialog, "geo_int_adresy_ID", "Kolej");
        Enter(dialog, "NrPos", "7");
        EXPECT_TRUE(TTestUser::Sees(dialog, "ul. Kolejowa 7, 62-200 Gniezno"));
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "OK");
    });
    ASSERT_TRUE(EditAddress(address, contractor, "kontrah"));
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT CONCAT(Adres, AdrTyp, provisional) FROM geo_int_adr_link WHERE GUID = ?", address}),
              "ul. Kolejowa 7, 62-200 Gniezno;F;0");
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT CONCAT_WS(', ', ulica, zipcode, NazwaMiasta) FROM kontrah WHERE GUID = ?", contractor}),
              "ul. Kolejowa 7, 62-200, Gniezno")
        << "the contractor's card shows it";

    const int before = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    QString none;
    EXPECT_FALSE(EditAddress(none, contractor, "kontrah"));
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link"), before);
}

TEST(GeoMaps, AnAddressIsOneValueOfThePage)
{
    QSettings file(QCoreApplication::applicationDirPath() + "/Geowww.Ini", QSettings::IniFormat);
    file.setValue("Mapa/Adr", "https://mapa.example/?n=#N&e=#E");
    file.setValue("Mapa/AdrForLoc", "https://mapa.example/?q=#L");
    EXPECT_EQ(GeoMaps::GetMapURL("Mapa", "Łąki 1 & 2#a", {}, {}),
              "https://mapa.example/?q=%C5%81%C4%85ki%201%20%26%202%23a");
    file.clear();
    file.sync();
    QFile::remove(file.fileName());
}

} // namespace
