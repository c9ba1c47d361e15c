#include "masterdata/currencies/D_Waluty.h"

#include "framework/data/SqlWork.h"
#include "masterdata/currencies/C_Waluty.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"

namespace {

constexpr int Euro = 978, Forint = 348;

class TDWaluty : public TTestMasterdata
{
};

TEST_F(TDWaluty, NothingIsValuedWithoutARate)
{
    const QDate day(2031, 5, 6);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "na dzień 6 maja 2031"));
        TTestUser::Press(dialog, "Nie");
    });
    EXPECT_FALSE(DWaluty->GetExchangeRate(Euro, 0, day));

    // Forints are quoted by the hundred and kept by one.
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
    std::optional<TDecimal> rate;
    TTestCard::With([&] { rate = DWaluty->GetExchangeRate(Forint, 0, day); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "kurs", "1,0935");
                        TTestUser::TakePicture(card);
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(rate, TDecimal::Parse(u"0.010935"));
    TShlKursy rates;
    rates.Context = QVariant::fromValue(TRatesOf{Forint});
    rates.Reopen();
    ASSERT_TRUE(rates.Locate("data", day));
    EXPECT_EQ(rates["kurs"]->DisplayText(), "1,0935");
    EXPECT_EQ(DWaluty->GetExchangeRate(Forint, 0, day), rate) << "nobody is asked twice";

    EXPECT_FALSE(DWaluty->GetExchangeRate(1, 0, day)) << "no such currency";
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Dla waluty PLN kurs zawsze jest równy 1,0000"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_EQ(DWaluty->GetExchangeRate(0, 0, day), TDecimal(1));
}

TEST_F(TDWaluty, CurrenciesAreFilledInInTheirList)
{
    TTestMain main(AppCenter->Find(siWaluty)->NewWindow());
    ASSERT_TRUE(TPlaces::Shell(siWaluty).LocateKey(Euro));
    TTestUser::TakePicture(main);
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        EXPECT_TRUE(card.Shell()->GetDataSet()->CanModify());
        card.Shell()->EditIfNeeded();
        card.Shell()->FieldByName("Opis")->SetValue("Euro, waluta strefy");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT Opis FROM waluty WHERE IDN = 978"), "Euro, waluta strefy");
}

TEST_F(TDWaluty, ANewRateIsTheLatestInTheList)
{
    TTestMain main(AppCenter->Find(siWaluty)->NewWindow());
    TShlWaluty &currencies = TPlaces::Shell<TShlWaluty>(siWaluty);
    ASSERT_TRUE(currencies.LocateKey(Euro));
    TTestCard::With(main, Qt::Key_K, [](TEData &card) {
        TTestCard::Enter(card, "kurs", "4,4444");
        card.Shell()->FieldByName("data")->SetValue(QDate(2040, 1, 2));
        TTestCard::Save(card);
    });
    EXPECT_EQ(currencies["KursBiez"]->DisplayText(), "4,4444");
    EXPECT_TRUE(QTest::qWaitFor([&] { return currencies.Kursy.Locate("data", QDate(2040, 1, 2)); }));
}

} // namespace
