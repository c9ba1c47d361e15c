#include "masterdata/currencies/D_Waluty.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDetailList.h"
#include "masterdata/currencies/C_Waluty.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"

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
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        auto &table = *card.findChild<TDBGridMT *>();
        table.setFocus();
        table.FocusFieldColumn("NazwaWaluty");
        TTestUser::Type(card, "Korona");
        TTestUser::Key(card, Qt::Key_Return);
        TTestUser::Key(card, Qt::Key_Backspace, Qt::AltModifier);
        EXPECT_EQ(table.GetCurrentFieldName(), "NazwaWaluty") << "what was taken back";
        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
        EXPECT_EQ(table.GetCurrentFieldName(), "IDN") << "a new one begins there, wherever he just was";
        card.close();
    });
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
    const auto isOnNew = [&] {
        return currencies.Kursy.HasRecords() && currencies.Kursy["data"]->AsDate() == QDate(2040, 1, 2);
    };
    EXPECT_TRUE(QTest::qWaitFor(isOnNew)) << "and he stands on it";
}

TEST_F(TDWaluty, TheRateJustTypedIsCorrectedAndDeleted)
{
    TTestMain main(AppCenter->Find(siWaluty)->NewWindow());
    TShlWaluty &currencies = TPlaces::Shell<TShlWaluty>(siWaluty);
    ASSERT_TRUE(currencies.LocateKey(Euro));
    ASSERT_TRUE(QTest::qWaitFor([&] { return currencies.Kursy.HasRecords(); }));
    const QDate day(2041, 1, 2);
    main.findChild<TFDetailList *>()->GL()->setFocus();
    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        TTestCard::Enter(card, "kurs", "4,44");
        card.Shell()->FieldByName("data")->SetValue(day);
        TTestCard::Save(card);
    });
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        EXPECT_EQ(card.Shell()->FieldByName("data")->AsDate(), day);
        TTestCard::Enter(card, "kurs", "4,45");
        TTestCard::Save(card);
    });
    EXPECT_EQ(currencies["KursBiez"]->DisplayText(), "4,4500");
    EXPECT_EQ(currencies.Kursy["kurs"]->DisplayText(), "4,4500");
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_FALSE(currencies.Kursy.Locate("data", day));
}

TEST_F(TDWaluty, TheCurrentRateIsAnotherRecord)
{
    const QDate yesterday = QDate::currentDate().addDays(-1), older = yesterday.addDays(-2);
    SqlWork->ExecSQL("DELETE FROM kursy WHERE idnwaluty = 978");
    SqlWork->ExecSQL({"INSERT INTO kursy (idnwaluty, data, kurs) VALUES (978, ?, 4.2)", older});
    const QVariant rate = SqlWork->GetValue("SELECT idn FROM kursy WHERE idnwaluty = 978");
    const auto stored = [] {
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(ROUND(kurs, 1) ORDER BY data) FROM kursy "
                                       "WHERE idnwaluty = 978");
    };
    const auto edit = [&](const char *value) {
        TTestCard::With([&] { TPlaces::Place(siKursy)->ModifyItem(rate, omEdit, QVariant::fromValue(TRatesOf{Euro})); },
                        [&](TEData &card) {
                            TTestUser::Press(card, "Kurs aktualny");
                            EXPECT_EQ(card.Shell()->FieldByName("data")->AsDate(), yesterday);
                            TTestCard::Enter(card, "kurs", value);
                            TTestCard::Save(card);
                        });
    };
    edit("4,3");
    EXPECT_EQ(stored(), "4.2,4.3");
    edit("4,4");
    EXPECT_EQ(stored(), "4.2,4.4");
}

TEST_F(TDWaluty, ARateFarFromTheLastOneIsAskedAbout)
{
    const QDate today = QDate::currentDate();
    SqlWork->ExecSQL("DELETE FROM kursy WHERE idnwaluty = 978");
    SqlWork->ExecSQL({"INSERT INTO kursy (idnwaluty, data, kurs) VALUES (978, ?, 4.2)", today.addDays(-3)});
    TTestCard::With(
        [&] {
            TPlaces::Place(siKursy)->ModifyItem({}, omNew, QVariant::fromValue(TRatesOf{Euro, 0, today}));
        },
        [this](TEData &card) {
            TTestCard::Enter(card, "kurs", "42267");
            ExpectTold(Person, "ostatniego znanego: 4,20", "Nie");
            TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
            EXPECT_TRUE(card.isVisible());
            TTestCard::Enter(card, "kurs", "4,2267");
            TTestCard::Save(card);
        });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT MAX(kurs) < 5 FROM kursy WHERE idnwaluty = 978"), 1);
}

TEST_F(TDWaluty, CurrenciesHaveFlagsAndRatesBars)
{
    const auto cell = [](TShlSlownik &rows, const char *column) {
        TCellParams cell{rows.FieldByName(column)};
        rows.Dictionary().Cells(cell, *rows.GetDataSet());
        return cell;
    };
    TShlWaluty currencies;
    currencies.Reopen();
    const auto hasFlag = [&] { return !cell(currencies, "NazwaWaluty").Icon.pixmap(24, 15).isNull(); };
    for (currencies.GetDataSet()->First(); !currencies.GetDataSet()->Eof(); currencies.GetDataSet()->Next())
        EXPECT_TRUE(hasFlag()) << qPrintable(currencies["Symbol"]->AsString());
    SqlWork->ExecSQL("DELETE FROM waluty WHERE Symbol = 'SEK'"); // nobody has used it, and now it comes back
    currencies.Append();
    currencies["Symbol"]->SetValue("sek");
    EXPECT_EQ(currencies["Flaga"]->AsInteger(), 8);
    EXPECT_TRUE(hasFlag());
    currencies["Symbol"]->SetValue("ISK");
    EXPECT_FALSE(hasFlag());
    currencies.CancelIfEditing();

    TShlKursy rates;
    rates.Context = QVariant::fromValue(TRatesOf{Euro});
    rates.Reopen();
    const auto highest = rates.GetDataSet()->Aggregate("Max(kurs)").value<TDecimal>();
    ASSERT_TRUE(rates.Locate("kurs", QVariant::fromValue(highest)));
    EXPECT_EQ(cell(rates, "Przebieg").Bar, 1);
    rates.GetDataSet()->First(); // the newest
    EXPECT_EQ(cell(rates, "Przebieg").Color, QColor(Qt::blue));
    rates.GetDataSet()->Next();
    EXPECT_EQ(cell(rates, "Przebieg").Color, QColor(Qt::red));
}

} // namespace
