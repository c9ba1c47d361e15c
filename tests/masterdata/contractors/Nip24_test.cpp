#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "masterdata/contractors/C_EKontrah.h"
#include "masterdata/contractors/C_Nip24.h"
#include "support/TTestCard.h"
#include "support/TTestCompanyService.h"
#include "support/TTestMasterdata.h"

namespace {

class TNip24 : public TTestMasterdata
{
protected:
    TNip24()
    {
        Contractor.OpenForKeyWithDetails(SqlWork->GetValue("SELECT GUID FROM kontrah WHERE Symbol = 'DĄB-BUD'"),
                                         omEdit);
    }

    QString Refusal(void (TShlEKontrah::*ask)())
    {
        try {
            (Contractor.*ask)();
        } catch (const EError &error) {
            return error.Message();
        }
        return {};
    }

    TShlEKontrah Contractor;
};

TEST_F(TNip24, NameAndAddressComeOntoTheCard)
{
    TTestCompanyService service;
    service.Answer =
        R"({"Nazwa":"&quot;Żuraw&quot; &amp; Syn sp. z o.o.","Kod":"50-001","Miasto":"Wrocław","Ulica":"Długa 1"})";
    TTestCard::With([] { TPlaces::Place(siKontrahent)->ModifyItem({}, omNew); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "nip", "526-000-12-46");
                        TTestUser::Key(card, Qt::Key_Tab);
                        TTestUser::Press(card, "Pobierz dane kontrahenta");
                        TTestUser::TurnTo(card);
                        TTestCard::Save(card);
                    });
    EXPECT_TRUE(service.Request.startsWith("POST /nip24/index.php?mode=KontrahInfo&nip=5260001246&OwnerApp="));
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT CONCAT_WS('|', Symbol, nazwa, ulica) FROM kontrah WHERE nip = '5260001246'"),
        "ŻurawSynspzoo|Żuraw & Syn sp. z o.o.|Długa 1");
}

TEST_F(TNip24, AServerThatCannotProveItsNameHearsNothing)
{
    for (const auto &[name, trusted] : {std::pair("IP:127.0.0.1", false), {"DNS:inny.example", true}}) {
        TTestCompanyService service(name, trusted);
        EXPECT_TRUE(Refusal(&TShlEKontrah::VerifyVatPayer).contains("certyfikat")) << name;
        EXPECT_TRUE(service.Request.isEmpty());
    }
}

TEST_F(TNip24, OnlyAWholeAnswerChangesTheVatMark)
{
    TTestCompanyService service;
    for (const auto &[answer, missing] :
         {std::pair(R"({"status":1})", 40), {R"({"nip":"5212515898","sta)", 0}, {"{}", 0}, {"Błąd: limit", 0}}) {
        service.Answer = answer;
        service.Missing = missing;
        EXPECT_NE(Refusal(&TShlEKontrah::VerifyVatPayer), "") << answer;
        EXPECT_EQ(Contractor["vat"]->AsInteger(), 1);
    }
    service.Answer = R"({"status":"1","result":"Podmiot nie jest zarejestrowany"})";
    Person.Expect([](QDialog &report) {
        EXPECT_TRUE(TTestUser::Sees(report, "Podmiot nie jest zarejestrowany"));
        TTestUser::Press(report, "OK");
    });
    Contractor.VerifyVatPayer();
    EXPECT_EQ(Contractor["vat"]->AsInteger(), 0);
}

TEST_F(TNip24, WaitingCanBeGivenUp)
{
    TTestCompanyService service;
    service.Instead = [] { TTestUser::Press(ProgressWizard(), "Przerwij"); };
    EXPECT_EQ(Refusal(&TShlEKontrah::FillFromRegister), "");
    EXPECT_FALSE(ProgressWizard().isVisible());
    EXPECT_FALSE(Contractor.IsEditing());
}

TEST_F(TNip24, TheFullRecordIsStoredOnlyForTheSameNumber)
{
    TTestCompanyService service;
    const QByteArray rest =
        R"(","name":"O'Dąb: S.A.","street":"Nowa","streetNumber":"2","houseNumber":"3","city":"Kielce"})";
    service.Answer = R"({"nip":"1111111111)" + rest;
    EXPECT_TRUE(Refusal(&TShlEKontrah::FetchFullRegisterData).contains("innego numeru"));
    service.Answer = R"({"nip":"5212515898)" + rest;
    Contractor.FetchFullRegisterData();
    EXPECT_EQ(Contractor["nazwa"]->AsString(), "O'Dąb: S.A.");
    EXPECT_EQ(Contractor["ulica"]->AsString(), "Nowa 2/3");
    const TSqlText address("SELECT Adres FROM geo_int_adr_link WHERE objGUID = ?", Contractor.KeyValue());
    EXPECT_TRUE(SqlWork->GetStringValue(address).contains("Kielce"));
    service.Answer.replace("Kielce", "Gruszki"); // no town of the register
    Contractor.FetchFullRegisterData();
    EXPECT_TRUE(SqlWork->GetStringValue(address).contains("Gruszki"));
}

TEST(VIESData, TruthIsReadInAnyCase)
{
    for (const char *const valid : {"\"True\"", "\"true\"", "true"})
        EXPECT_TRUE(ReadVIESData(QString("{\"valid\":%1}").arg(valid))->IsPayer) << valid;
    EXPECT_FALSE(ReadVIESData(R"({"valid":"False"})")->IsPayer);
    EXPECT_FALSE(ReadVIESData(R"({"countryCode":"DE"})"));
}

} // namespace
