#include <QTemporaryDir>

#include "../construction/TTestConstruction.h"
#include "crm/contracts/C_EKontraktyZlecenia.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TextFiles.h"
#include "masterdata/TChosenToday.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Signs.h"
#include "production/workcards/C_KartyPracy.h"
#include "production/workcards/E_KartyPracyRozliczDlg.h"
#include "production/workcards/E_Karty_Pracy_Wizard.h"
#include "production/workcards/E_Kp_OBUN_Hurt_Wizard.h"
#include "production/workcards/E_PokryciaAntykorozyjneWizard.h"
#include "production/workcards/GUI_KartyPracy.h"
#include "production/workcards/R_KartyPracy.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestScreen.h"
#include "support/TTestTable.h"

namespace {

/// The foreman, with the sample's cards: the columns are half welded.
class TWorkCards : public TTestConstruction
{
protected:
    TWorkCards() : TTestConstruction("mistrz") {}

    static QString CardOf(const char *order, const char *centre)
    {
        return SqlWork->GetStringValue(
            {"SELECT C.GUID FROM crm_commisions C JOIN crm_commisions z ON z.GUID = C.case_guid "
             "JOIN erp_area_nodes g ON g.GUID = C.areaGUID WHERE z.nrwewn = ? AND g.Symbol = ? "
             "AND C.Rodzaj = 14 AND C.PodRodzaj = 6 AND C.deleted = 0",
             order, centre});
    }
    static QString Number(const QString &card)
    {
        return SqlWork->GetStringValue({"SELECT idn FROM crm_commisions WHERE GUID = ?", card});
    }
    /// Pool, hours done, progress and status.
    static QString State(const QString &card)
    {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS(' ', ROUND(Duration, 2), ROUND(Work_Duration, 2), ROUND(Progress), `Status`) "
             "FROM crm_commisions WHERE GUID = ?",
             card});
    }
    static TDecimal Hours(const QString &card, const char *field)
    {
        return SqlWork->GetFloatValue("SELECT " + TSqlText(field) +
                                      TSqlText(" FROM crm_commisions WHERE GUID = ?", card));
    }
    /// Day and work centre of the card's last booking.
    static QString LastBooking(const QString &card)
    {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT(DATE(l.time_sheet_when), ' ', IF(l.areaGUID = 'NoName', l.areaGUID, g.Symbol)) "
             "FROM crm_log l LEFT JOIN erp_area_nodes g ON g.GUID = l.areaGUID WHERE l.commissionguid = ? "
             "AND l.Time_Sheet <> 0 ORDER BY l.idn DESC LIMIT 1",
             card});
    }
    static void EnterDay(QDialog &desk, const QDate &day)
    {
        for (TFormView *const view : desk.findChildren<TFormView *>())
            view->GoTo(QString(WorkDayField));
        TTestClerk::Keys(desk, day.toString("dd.MM.yyyy") + '\n');
    }
    static QString Refusal(const std::function<void()> &work)
    {
        try {
            work();
        } catch (const EError &error) {
            return error.Message();
        }
        return {};
    }
};

/// The hours typed behind that day wait until it has been read.
TEST_F(TWorkCards, ADoubtfulDayIsOnlyRemarkedOn)
{
    const QDate today = QDate::currentDate();
    Person.Expect([](QDialog &remark) {
        EXPECT_TRUE(remark.property(Signs::Remark).toBool());
        TTestUser::Press(remark, "OK");
    });
    WorkDayTyped(today.addMonths(-2), today);
    WorkDayTyped(today, today);
}

TEST_F(TWorkCards, AForemanSettlesCardsByScannerAndKeys)
{
    const QString putting = CardOf("P-101/1/2", "SP1"), welding = CardOf("P-101/1/2", "SP2");
    ASSERT_FALSE(putting.isEmpty() || welding.isEmpty());
    const TDecimal pool = Hours(welding, "Duration");
    Person.Expect([&](QDialog &desk) {
        EXPECT_EQ(DoubleKeys(desk).join(' '), "");
        EXPECT_EQ(TooLargeForSmallScreens(desk).join('\n'), "");
        TTestClerk::Keys(desk, Number(putting) + "\n");
        ExpectTold(Person, "Nie znaleziono karty pracy o podanym identyfikatorze.");
        TTestClerk::Keys(desk, "7\n"); // on a button
        TTestUser::TurnTo(desk);
        TTestClerk::Keys(desk, Number(putting) + "\n");
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "3,,5");
        TTestUser::Key(desk, Qt::Key_F9);
        TTestClerk::Keys(desk, Number(welding)); // he hasn't seen that it was refused
        ExpectTold(Person, "nie jest jeszcze zapisany");
        TTestUser::Key(desk, Qt::Key_F4);
        TTestUser::TurnTo(desk);
        TTestClerk::Keys(desk, "3,5\n");
        TTestUser::TakePicture(desk);
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(Hours(putting, "Work_Duration"), TDecimal::FromUnits(35, 1));

        TTestClerk::Keys(desk, Number(welding) + "\n");
        TTestUser::Key(desk, Qt::Key_F4);
        BookOnWorkCard(
            {.CardGUID = welding, .Hours = 1, .AreaGUID = "NoName", .Day = QDate::currentDate()}); // a colleague
        TTestUser::Type(desk, "3"); // he thinks better of it, and presses the button's key
        for (QPushButton *const button : desk.findChildren<QPushButton *>())
            if (button->text().remove(u'&') == "Realizuj 100%")
                button->click();
        EXPECT_EQ(Hours(welding, "Work_Duration"), pool);
        EXPECT_EQ(Hours(welding, "`Status`"), 3);

        // More than is left may be the next card, scanned into the wrong field. This one needs no Enter behind it.
        TTestClerk::Keys(desk, Number(putting));
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "1000016\n");
        ExpectTold(Person, "Czy rozliczyć 1 000 016 godz.?", "Nie");
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(Hours(putting, "Work_Duration"), TDecimal::FromUnits(35, 1));
        TTestUser::TurnTo(desk);
        ExpectTold(Person, "Czy chcesz zachować dokonane zmiany", "Nie");
        TTestUser::Press(desk, "Wróć do wprowadznia");

        // What is finished takes nothing but a correction.
        ExpectTold(Person, "Karta pracy jest już zrealizowana.");
        TTestClerk::Keys(desk, Number(welding) + "\n");
        TTestUser::TurnTo(desk);
        TTestUser::Key(desk, Qt::Key_F4);
        TTestUser::Key(desk, Qt::Key_F11);
        TTestClerk::Keys(desk, "-2\n");
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(Hours(welding, "Work_Duration"), pool - 2);
        EXPECT_EQ(Hours(welding, "`Status`"), 2);

        ExpectTold(Person, "Nie znaleziono karty pracy o podanym identyfikatorze.");
        TTestClerk::Keys(desk, "1\n"); // an order
        ExpectTold(Person, "„12x” nie jest identyfikatorem");
        TTestClerk::Keys(desk, "12x\n");
        TTestClerk::Keys(desk, Number(putting) + "\n");
        EXPECT_TRUE(TTestUser::Sees(desk, "P-101/1/2"));
        TTestUser::TurnTo(desk);
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "1,5");
        ExpectTold(Person, "Czy chcesz zachować dokonane zmiany", "Tak");
        TTestUser::Press(desk, "Zamknij");
        EXPECT_EQ(Hours(putting, "Work_Duration"), 5);
    });
    ShowKartyPracyRozlicz(rmWorkCard);
}

/// He looks at his paper, and his fingers go on to the next card.
TEST_F(TWorkCards, BehindRefusedHoursNothingIsBookedOnTheCardBefore)
{
    const QString card = CardOf("P-101/1/2", "SP1");
    const TDecimal done = Hours(card, "Work_Duration"), pool = Hours(card, "Duration");
    Person.Expect([&](QDialog &desk) {
        for (const auto &[next, begins] : {std::pair("2\n", Qt::Key_F4), {"2\n", Qt::Key_F11}, {"2\n\n", Qt::Key_F4}}) {
            TTestUser::TurnTo(desk);
            TTestClerk::Keys(desk, Number(card) + "\n");
            TTestUser::Key(desk, Qt::Key_F4);
            TTestClerk::Keys(desk, "4:80");
            TTestUser::Key(desk, Qt::Key_F9);
            TTestClerk::Keys(desk, next);
            ExpectTold(Person, "nie jest jeszcze zapisany");
            TTestUser::Key(desk, begins);
            WaitForErrors();
            TTestUser::TurnTo(desk);
            ExpectTold(Person, "Podaj, ile godzin rozliczyć.");
            TTestUser::Key(desk, Qt::Key_F9); // what he has typed was no time
            WaitForErrors();
            TTestUser::TurnTo(desk);
            TTestUser::Press(desk, "Wróć do wprowadznia");
        }
        TTestUser::TurnTo(desk);
        TTestClerk::Keys(desk, Number(card) + "\n");
        TTestUser::Press(desk, "Zmień pulę godzin");
        TTestClerk::Keys(desk, "4:80");
        TTestUser::Key(desk, Qt::Key_F10);
        ExpectTold(Person, "nie jest jeszcze zapisana");
        TTestClerk::Keys(desk, Number(card) + "\n");
        WaitForErrors();
        TTestUser::TurnTo(desk);
        TTestClerk::Keys(desk, "4:80");
        TTestUser::Key(desk, Qt::Key_F10);
        TTestClerk::Keys(desk, "2\n");
        ExpectTold(Person, "nie jest jeszcze zapisana");
        TTestClerk::Keys(desk, "3");
        TTestUser::TurnTo(desk);
        TTestUser::Press(desk, "Wróć do wprowadznia");
        desk.close();
    });
    ShowKartyPracyRozlicz(rmWorkCard);
    EXPECT_EQ(Hours(card, "Work_Duration"), done);
    EXPECT_EQ(Hours(card, "Duration"), pool);
}

/// A card may have been issued after the work.
TEST_F(TWorkCards, HoursOfYesterdayAreKeptWhenTheNextCardIsTypedBehindThem)
{
    const QString card = CardOf("P-101/1/2", "SP1");
    const TDecimal done = Hours(card, "Work_Duration");
    const QDate yesterday = QDate::currentDate().addDays(-1);
    Person.Expect([&](QDialog &desk) {
        TTestClerk::Keys(desk, Number(card) + "\n");
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "1,5\n");
        EnterDay(desk, yesterday);
        ExpectTold(Person, "Czy chcesz zachować dokonane zmiany", "Tak");
        TTestClerk::Keys(desk, "7"); // he has forgotten to book them
        TTestUser::TurnTo(desk);
        desk.close();
    });
    ShowKartyPracyRozlicz(rmWorkCard);
    EXPECT_EQ(Hours(card, "Work_Duration"), done + TDecimal::FromUnits(15, 1));
    EXPECT_EQ(LastBooking(card), yesterday.toString(Qt::ISODate) + " SP1");
}

TEST_F(TWorkCards, WhoDoubtsTheDayOfTheCardBeforeTypesAnother)
{
    const QString card = CardOf("P-101/1/2", "SP1");
    const TDecimal done = Hours(card, "Work_Duration");
    const QDate today = QDate::currentDate();
    WorkDay.Choose(today.addDays(-1));
    Person.Expect([&](QDialog &desk) {
        TTestClerk::Keys(desk, Number(card) + "\n");
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "0,5\n");
        ExpectTold(Person, "z poprzedniej karty", "Anuluj");
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(Hours(card, "Work_Duration"), done);
        TTestUser::TurnTo(desk);
        TTestClerk::Keys(desk, today.addDays(-2).toString("dd.MM.yyyy"));
        TTestUser::Key(desk, Qt::Key_F9);
        TTestUser::TurnTo(desk);
        desk.close();
    });
    ShowKartyPracyRozlicz(rmWorkCard);
    EXPECT_EQ(LastBooking(card), today.addDays(-2).toString(Qt::ISODate) + " SP1");
    WorkDay.Choose(today);
}

/// The program in the hall runs on for weeks.
TEST(TChosenToday, ADayThatWasChosenHoldsUntilTheNext)
{
    const QDate monday(2026, 3, 30), tuesday = monday.addDays(1), friday = monday.addDays(-3);
    TChosenToday<QDate> day;
    EXPECT_EQ(day.ValueOr(monday, monday), monday);
    EXPECT_EQ(day.ValueOr(tuesday, tuesday), tuesday);
    day.Choose(friday, tuesday);
    EXPECT_EQ(day.ValueOr(tuesday, tuesday), friday);
    EXPECT_EQ(day.ValueOr(tuesday.addDays(1), tuesday.addDays(1)), tuesday.addDays(1));
}

TEST_F(TWorkCards, ADayThatCannotBeMeantIsTypedAnew)
{
    const QString card = CardOf("P-101/1/1", "MAL");
    const QDate today = QDate::currentDate();
    Person.Expect([&](QDialog &desk) {
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "1\n");
        ExpectTold(Person, "Kartę wystawiono później");
        EnterDay(desk, today.addYears(-1));
        EnterDay(desk, today.addDays(1));
        ExpectTold(Person, "późniejsza niż dzisiejsza");
        TTestUser::Key(desk, Qt::Key_F9);
        WaitForErrors();
        TTestUser::TurnTo(desk);
        TTestClerk::Keys(desk, today.toString("dd.MM.yyyy") + '\n'); // he was led to it
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(LastBooking(card), today.toString(Qt::ISODate) + " MAL");
        TTestUser::TurnTo(desk);
        desk.close();
    });
    ShowKartyPracyRozlicz(rmWorkCard, Number(card).toInt());
}

/// Whoever comes second hears of it, whatever his screen shows.
TEST_F(TWorkCards, TheServerKeepsTheLimits)
{
    const QString card = CardOf("P-101/1/1", "MAL");
    const TDecimal left = Hours(card, "Duration - Work_Duration"), done = Hours(card, "Work_Duration");
    const QString centre = SqlWork->GetStringValue({"SELECT areaGUID FROM crm_commisions WHERE GUID = ?", card});
    const auto book = [&](const TDecimal &hours, const TDecimal &pool, const QDate &day = QDate::currentDate(),
                          bool correction = false) {
        return Refusal([&] {
            BookOnWorkCard({.CardGUID = card,
                            .Hours = hours,
                            .PoolChange = pool,
                            .AreaGUID = centre,
                            .Day = day,
                            .Correction = correction});
        });
    };
    EXPECT_TRUE(book(-done - 1, 0).contains("nie można wycofać więcej"));
    EXPECT_TRUE(book(0, -Hours(card, "Duration") - 1).contains("nie można odjąć więcej"));
    EXPECT_TRUE(book(1, 0, {}).contains("Podaj datę rozliczenia"));
    EXPECT_TRUE(book(0, -left - 1).contains("nie można odjąć więcej")) << "what was worked stays in the pool";
    EXPECT_EQ(book(0, 4), "");
    EXPECT_EQ(book(left + 4, 0), "");
    EXPECT_TRUE(book(left + 4, 0).contains("już zrealizowana"));
    EXPECT_EQ(book(-left - 4, 0, QDate::currentDate(), true), "");
    EXPECT_EQ(Hours(card, "Work_Duration"), done);
}

TEST_F(TWorkCards, CardsAreIssuedOnceAndFreeTheirOperationsWhenTheyGo)
{
    QString order = SubOrder("P-101/1/3");
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL pr_TOP_WSK_Create_MH_MR(?)", order});
        save.Commit();
    }
    const auto cards = [&] {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(nrwewn, ' ', deleted ORDER BY idn) FROM crm_commisions "
                                        "WHERE Rodzaj = 14 AND PodRodzaj = 6 AND case_guid = ?",
                                        order});
    };
    const auto issue = [&](bool some) {
        Person.Expect([&, some](QDialog &wizard) {
            TTestUser::Press(wizard, "Następny >");
            TTestUser::TakePicture(wizard);
            TTestUser::Press(wizard, "Następny >"); // the only department
            TTestUser::TakePicture(wizard);
            if (!some) {
                ExpectTold(Person, "Zaznacz karty");
                TTestUser::Press(wizard, "Następny >");
                return void(wizard.close());
            }
            TTestUser::Press(wizard, "Następny >");
            TTestUser::TakePicture(wizard);
            TTestUser::Press(wizard, "Zakończ");
        });
        ExecuteWorkCardsWizard(order, cmClassic);
    };
    issue(true);
    EXPECT_EQ(cards(), "P-101/1/3/KP-001 0");
    issue(false);

    const QString card = CardOf("P-101/1/3", "MAL");
    TTestCard::With([&] { DBPlacesKartyPracy()->ModifyItem(card, omEdit); },
                    [&](TEData &editor) {
                        EXPECT_EQ(DoubleKeys(editor).join(' '), "");
                        ExpectTold(Person, "Czy napewno", "Tak");
                        TTestUser::Key(editor, Qt::Key_D, Qt::ControlModifier);
                        TTestUser::TurnTo(editor);
                        EXPECT_TRUE(TTestUser::Sees(editor, "U S U N I Ę T A"));
                        editor.close();
                    });
    issue(true);
    EXPECT_EQ(cards(), "P-101/1/3/KP-001 1,P-101/1/3/KP-002 0");
}

TEST_F(TWorkCards, AnUnknownNumberIsAskedForAgain)
{
    const QString card = CardOf("P-101/1/1", "SP1");
    const auto type = [this](const QString &number) {
        Person.Expect([number](QDialog &question) { TTestClerk::Keys(question, number + "\n"); });
    };
    type("999999");
    ExpectTold(Person, "Nie znaleziono karty pracy o podanym identyfikatorze.");
    type(Number(card));
    EXPECT_EQ(TShellE_KartyPracy::FindKartaPracy(0), card);
}

TEST_F(TWorkCards, ASettledCardStays)
{
    const QString card = CardOf("P-101/1/1", "SP1");
    ExpectTold(Person, "nie mogą zostać usunięte");
    Person.Expect([](QDialog &refused) { refused.close(); });
    DBPlacesKartyPracy()->PrepareWorkCardDelete(0);
    DBPlacesKartyPracy()->PrepareWorkCardDelete(Number(card).toInt());
    EXPECT_FALSE(DBPlacesKartyPracy()->RunWorkCardDelete(TDBPlacesKartyPracy::fromEditor));
    EXPECT_EQ(Hours(card, "deleted"), 0);

    // Who may delete it all the same takes its hours off the order.
    const QVariantList booked =
        SqlWork->GetRowValues("SELECT idn, GUID FROM crm_commisions WHERE nrwewn = 'P-102/1/1/KP-001'");
    DBPlacesKartyPracy()->PrepareWorkCardDelete(0);
    DBPlacesKartyPracy()->PrepareWorkCardDelete(booked[0].toInt());
    EXPECT_TRUE(DBPlacesKartyPracy()->RunWorkCardDelete(TDBPlacesKartyPracy::anyCards));
    EXPECT_EQ(Hours(booked[1].toString(), "deleted"), 1);
    ExpectBooksInOrder();
}

TEST_F(TWorkCards, AClosedDepartmentsWorkIsNobodys)
{
    QString order = SubOrder("P-101/1/1");
    const QString card = CardOf("P-101/1/1", "SP2");
    SqlWork->ExecSQL({"UPDATE crm_div_links SET `Status` = 1, Date_close = CURRENT_DATE - INTERVAL 1 DAY WHERE "
                      "commisionGUID = ? AND divGUID = 'W-2'",
                      order});
    const TDecimal done = Hours(card, "Work_Duration");
    const QDate today = QDate::currentDate();
    Person.Expect([&](QDialog &desk) {
        // The hours of its last day are booked later.
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "2\n");
        EnterDay(desk, today.addDays(-1));
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(Hours(card, "Work_Duration"), done + 2);
        EXPECT_EQ(LastBooking(card), today.addDays(-1).toString(Qt::ISODate) + " SP2");

        TTestUser::TurnTo(desk);
        TTestUser::Key(desk, Qt::Key_F4);
        TTestClerk::Keys(desk, "1\n");
        ExpectTold(Person, "większa od daty zakończenia");
        EnterDay(desk, today);
        ExpectTold(Person, "Bez przydziału", "Nie");
        TTestUser::Key(desk, Qt::Key_F9);
        EXPECT_EQ(Hours(card, "Work_Duration"), done + 2);
        TTestUser::TurnTo(desk);
        ExpectTold(Person, "Bez przydziału", "Tak");
        TTestUser::Key(desk, Qt::Key_F9);
        TTestUser::TurnTo(desk);
        desk.close();
    });
    ShowKartyPracyRozlicz(rmWorkCard, Number(card).toInt());
    EXPECT_EQ(Hours(card, "Work_Duration"), done + 3);
    EXPECT_EQ(LastBooking(card), today.toString(Qt::ISODate) + " NoName");

    Person.Expect([](QDialog &wizard) {
        TTestUser::Press(wizard, "Następny >");
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKartyPracyWizard(order, woReopenAtDepartment));
    EXPECT_EQ(SqlWork->GetIntegerValue(
                  {"SELECT `Status` FROM crm_div_links WHERE commisionGUID = ? AND divGUID = 'W-2'", order}),
              0);
}

TEST_F(TWorkCards, TheAssistantSettlesAChosenCard)
{
    QString order = SubOrder("P-101/1/1");
    const QString card = CardOf("P-101/1/1", "SP1");
    const TDecimal left = Hours(card, "Duration - Work_Duration");
    Person.Expect([](QDialog &wizard) {
        for (int step = 0; step < 3; ++step) {
            EXPECT_EQ(TooLargeForSmallScreens(wizard).join('\n'), "");
            TTestUser::Press(wizard, "Następny >");
            TTestUser::TakePicture(wizard);
        }
        TTestClerk::Keys(wizard, "3,5\n");
        TTestUser::Press(wizard, "< Wróć"); // which card is it?
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKartyPracyWizard(order, woChosenByUser));
    EXPECT_EQ(Hours(card, "Duration - Work_Duration"), left - TDecimal::FromUnits(35, 1));

    Person.Expect([&](QDialog &wizard) {
        for (int step = 0; step < 3; ++step)
            TTestUser::Press(wizard, "Następny >");
        BookOnWorkCard({.CardGUID = card, .Hours = 1, .AreaGUID = "NoName", .Day = QDate::currentDate()});
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(wizard, "Zakończ");
        TTestUser::Press(wizard, "Zakończ"); // all that is left
    });
    EXPECT_TRUE(ExecuteKartyPracyWizard(order, woChosenByUser));
    EXPECT_EQ(Hours(card, "Duration - Work_Duration"), 0);
}

TEST_F(TWorkCards, ADepartmentTakesOverWhatArrives)
{
    const auto transfer = [](const char *number) {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS(' ', C.`Status`, ROUND(SUM(z.zrealizowano))) FROM crm_commisions "
             "C JOIN zmpo z ON z.Commision_GUID = C.GUID AND z.rodzaj = 98 WHERE C.nrwewn = ?",
             number});
    };
    QString order = SubOrder("P-101/1/1");
    Person.Expect([](QDialog &wizard) {
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Key(wizard, Qt::Key_Space); // the details
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKartyPracyWizard(order, woConfirmTransfers));
    EXPECT_EQ(transfer("D/3"), "3 0") << "all at once, without its lines";

    Person.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_End); // the last of the operations
        for (int step = 0; step < 3; ++step)
            TTestUser::Press(wizard, "Następny >");
        TTestClerk::Keys(wizard, "1\n");
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "< Wróć"); // which transfer is it?
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKartyPracyWizard(order, woChosenByUser));
    EXPECT_EQ(transfer("E/3"), "9 1");

    Person.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_End);
        for (int step = 0; step < 3; ++step)
            TTestUser::Press(wizard, "Następny >");
        TTestUser::Key(wizard, Qt::Key_Space); // the whole line
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKartyPracyWizard(order, woChosenByUser));
    EXPECT_EQ(transfer("E/3"), "3 2");
}

TEST_F(TWorkCards, WhatGoesToThePaintShopHasACard)
{
    Person.Expect([this](QDialog &wizard) {
        const auto next = [&wizard] {
            EXPECT_EQ(TooLargeForSmallScreens(wizard).join('\n'), "");
            TTestUser::TakePicture(wizard);
            TTestUser::Press(wizard, "Następny >");
        };
        TTestUser::Key(wizard, Qt::Key_Space); // the columns
        next();
        const auto enter = [&](const char *pieces, const char *told = nullptr) {
            Person.Expect([pieces](QDialog &quantity) {
                TTestUser::Type(quantity, pieces);
                TTestUser::Press(quantity, "OK");
            });
            if (told) {
                ExpectTold(Person, told);
                Person.Expect([](QDialog &again) { TTestUser::Press(again, "OK"); });
            }
            TTestUser::Key(wizard, Qt::Key_F6);
            TTestUser::TurnTo(wizard);
        };
        TTestUser::Type(wizard, "S-9"); // there is none
        TTestUser::Key(wizard, Qt::Key_F6);
        TTestUser::Type(wizard, "S-1");
        enter("0");
        TTestUser::Key(wizard, Qt::Key_Down);
        ExpectTold(Person, "ile sztuk przekazano", "OK");
        TTestUser::Press(wizard, "Następny >");
        WaitForErrors();
        TTestUser::TurnTo(wizard);
        enter("12", "S-1: można przekazać 7 szt., a nie 12."); // he was led back to it
        next();
        Person.Expect([](QDialog &preview) { preview.close(); });
        TTestUser::Type(wizard, "AK/7");
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(CoatingWizard());
    const auto rows = SqlWork->OpenQuery("CALL pr_PokryciaAntykorozyjne(4, '', 0)");
    EXPECT_EQ(rows->RecordCount(), 1);
    EXPECT_EQ((*rows)["Przekazano_Na_W3"]->AsInteger(), 7) << "no more than there are";
}

TEST_F(TWorkCards, EveryDepartmentHasAPaper)
{
    const QString card = CardOf("P-101/1/1", "SP2"), pictures = qEnvironmentVariable("TEST_PICTURES");
    const QTemporaryDir folder;
    for (const TWorkCardPaper &paper : WorkCardPapers()) {
        const QString file = ";ExportFilename=" + QString(paper.Scenario) + ";OutputPath=";
        EXPECT_TRUE(RKartyPracyPresentRep->PresentObject(paper.Scenario, card, "PrintMode=HTML" + file + folder.path(),
                                                         "NoDialog"));
        if (!pictures.isEmpty())
            RKartyPracyPresentRep->PresentObject(paper.Scenario, card, "PrintMode=PDF" + file + pictures, "NoDialog");
        const QString written = QDir(folder.path()).entryInfoList({"*.html"}).value(0).filePath(),
                      text = ReadTextFile(written);
        QFile::remove(written);
        EXPECT_TRUE(text.contains("Karta pracy P-101/1/1/KP-") && text.contains(">RC3<")) << paper.Scenario;
        EXPECT_FALSE(text.contains("frxDB") || text.contains("[V_") || text.contains("###"));
    }
}

TEST(TWorkCardRules, HoursAndTheirShareFollowEachOther)
{
    EXPECT_EQ(WorkedPercent(4, 8), 50);
    EXPECT_EQ(WorkedPercent(6, 8), 75);
    EXPECT_EQ(WorkedPercent(6, 0), 0);
    EXPECT_EQ(WorkedPercent(-6, -5), 0) << "taking hours back finishes no card";
    EXPECT_EQ(WorkedHours(25, 8), 2);
    EXPECT_EQ(WorkedHours(100, TDecimal::FromUnits(833, 2)), TDecimal::FromUnits(833, 2));
}

/// Papers of both kinds of cards tell of the same day, also when there is work again on a finished one.
TEST_F(TWorkCards, CardsAreDueWhenTheirSubOrderIs)
{
    const QString card = CardOf("P-101/1/1", "MAL"), finished = CardOf("P-101/1/1", "SP2");
    const TDecimal left = Hours(finished, "Duration - Work_Duration");
    const auto book = [&](const TDecimal &hours) {
        BookOnWorkCard({.CardGUID = finished,
                        .Hours = hours,
                        .AreaGUID = "NoName",
                        .Day = QDate::currentDate(),
                        .Correction = hours < 0});
    };
    book(left);
    const QDateTime term = QDate::currentDate().addDays(40).startOfDay();
    TShellEKontraktyZlecenia order;
    ASSERT_TRUE(order.OpenForKeyWithDetails(SubOrder("P-101/1/1"), omEdit));
    order.EditIfNeeded();
    order["DeadLine"]->SetValue(term);
    order["Priorytet"]->SetValue(1);
    ASSERT_TRUE(order.ApplyChanges());
    EXPECT_EQ(SqlWork->GetValue({"SELECT DATE(DeadLine) FROM crm_commisions WHERE GUID = ?", card}).toDate(),
              term.date());
    EXPECT_EQ(Hours(card, "Priorytet"), 1);
    EXPECT_NE(Hours(finished, "Priorytet"), 1);
    book(-1);
    EXPECT_EQ(Hours(finished, "Priorytet"), 1);
}

} // namespace
