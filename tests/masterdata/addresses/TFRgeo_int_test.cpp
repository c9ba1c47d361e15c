#include "masterdata/addresses/FR_geo_int.h"

#include <QTest>

#include "framework/data/SqlWork.h"
#include "masterdata/addresses/E_GeoSearch.h"
#include "platform/forms/TFormView.h"
#include "support/TTestMasterdata.h"
#include "support/Waits.h"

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
        EXPECT_SOON(TTestUser::Sees(dialog, "ul. Kolejowa 7, 62-200 Gniezno"));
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
    SqlWork->ExecSQL({"UPDATE kontrah SET ulica = 'Nowa 12a/3' WHERE GUID = ?", contractor});
    const TSqlText written{"SELECT Adres FROM geo_int_adr_link WHERE GUID = ?", address};
    EXPECT_EQ(SqlWork->GetStringValue(written), "Nowa 12a/3, 62-200 Gniezno") << "it can be typed there, too";
    SqlWork->ExecSQL({"UPDATE kontrah SET ulica = 'ul. Kolejowa 7' WHERE GUID = ?", contractor});
    SqlWork->ExecSQL("CALL geo_int_tools('search.ulice.miejsca.initialize', '', '', '', '', '')");
    SqlWork->ExecSQL({"DELETE FROM geo_int_adr_link WHERE objGUID = ? AND GUID <> ?", contractor, address});
    EXPECT_EQ(
        SqlWork->GetRowValues({"CALL p_geo_ConcatAddr_for_ID('', ?, 'kontrah', '%F%', '')", contractor}).mid(0, 3),
        (QVariantList{"ul. Kolejowa 7", "Gniezno", "62-200"}));

    const int before = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    QString none;
    EXPECT_FALSE(EditAddress(none, contractor, "kontrah"));
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link"), before);
}

TEST_F(TFRgeo_int, ATypedCodeComesBackWithItsPlace)
{
    const QString contractor = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'");
    QString address;
    Person.Expect([&](QDialog &dialog) {
        Enter(dialog, "geo_int_miejsca_ID", "Gnie");
        Enter(dialog, "ZipCode", "62-202");
        Enter(dialog, "geo_int_miejsca_ID", "Pozna");
        Enter(dialog, "geo_int_miejsca_ID", "Gnie");
        EXPECT_SOON(TTestUser::Sees(dialog, "62-202 Gniezno"));
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(EditAddress(address, contractor, "kontrah"));
}

TEST_F(TFRgeo_int, TheChoiceOfACountryBeginsAtTheOneGiven)
{
    QString code = "DE";
    Person.Expect([](QDialog &countries) { TTestUser::Key(countries, Qt::Key_Return); });
    EXPECT_TRUE(ChooseCountry(code));
    EXPECT_EQ(code, "DE");
}

TEST_F(TFRgeo_int, ABareKindOfAddressIsUnderstood)
{
    QString address = SqlWork->GetStringValue("SELECT GUID FROM geo_int_adr_link WHERE objTable = 'kontrah' LIMIT 1");
    SqlWork->ExecSQL({"UPDATE geo_int_adr_link SET AdrTyp = 'F' WHERE GUID = ?", address});
    Person.Expect([&](QDialog &dialog) {
        TTestUser::Press(dialog, "Adres korespondencyjny");
        TTestUser::Press(dialog, "OK");
    });
    ASSERT_TRUE(EditAddress(address, {}, "kontrah"));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT AdrTyp FROM geo_int_adr_link WHERE GUID = ?", address}), ";F;K;");
}

TEST_F(TFRgeo_int, TheFirstTownOfACountryNeedsAName)
{
    QString town;
    Person.Expect([&](QDialog &dialog) {
        Person.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); });
        TTestUser::Press(dialog, "OK");
        WaitForErrors();
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(EditForeignPlace(town, "AT"));

    Person.Expect([&](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Right);
        TTestUser::Type(dialog, "Wiedeń");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditForeignPlace(town, "AT"));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Nazwa FROM geo_int_miejsca WHERE ID = ?", town}), "Wiedeń");
}

} // namespace
