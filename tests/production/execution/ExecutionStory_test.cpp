#include "../construction/TTestConstruction.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFDetailList.h"
#include "platform/data/EachRow.h"
#include "platform/forms/TFormView.h"
#include "production/execution/D_KRz.h"
#include "production/execution/E_KRz.h"
#include "production/execution/E_KRzRozlicz.h"
#include "production/technology/C_TOP.h"
#include "production/workcards/C_KartyPracy.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/Decimals.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestMain.h"
#include "support/TTestScreen.h"
#include "support/TTestTable.h"

namespace {

/// The foreman of the cutting shop, with the sample's cards: those of the columns are half done.
class TExecutionStory : public TTestConstruction
{
protected:
    TExecutionStory() : TTestConstruction("mistrz") {}

    /// Number of a position that has so many pieces left.
    static QString PositionWith(int left)
    {
        return SqlWork->GetStringValue(
            {"SELECT IDN FROM pr_krpo WHERE Seria - SeriaDone = ? AND `Status` < 2 AND SeriaDone > 0", left});
    }
    /// Number of the card with most positions to settle.
    static QString LargestCard()
    {
        return SqlWork->GetStringValue(
            "SELECT N.NrWewn FROM pr_krng N JOIN pr_krpo P ON P.krngGUID = N.GUID WHERE P.Seria > P.SeriaDone AND "
            "P.`Status` < 2 GROUP BY N.GUID ORDER BY COUNT(*) DESC LIMIT 1");
    }
    /// Pieces done, status and entries of its log.
    static QString State(const QString &position)
    {
        return SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', ROUND(SeriaDone), `Status`, (SELECT COUNT(*) FROM "
                                        "pr_krpo_r r WHERE r.krpoGUID = p.GUID)) FROM pr_krpo p WHERE IDN = ?",
                                        position});
    }
    static void Next(QDialog &wizard)
    {
        TTestUser::TakePicture(wizard);
        EXPECT_EQ(TooLargeForSmallScreens(wizard).join('\n'), "");
        TTestUser::Press(wizard, "Następny >");
    }
};

TEST_F(TExecutionStory, TheForemanScansAPositionAndTypesItsPieces)
{
    TTestMain main(AppCenter->Find(siKRz)->NewWindow());
    EXPECT_EQ(DoubleKeys(main).join(' '), "");
    EXPECT_TRUE(TTestUser::Sees(main, "Filtr: Wydział = \"W-1\""));
    const QString position = PositionWith(4), before = State(position);
    auto &cards = *main.findChild<TFDBChild *>()->FGL()->Shell();
    cards.LocateKey(SqlWork->GetStringValue({"SELECT krngGUID FROM pr_krpo WHERE IDN = ?", position}));
    auto &positions = *main.findChild<TFDetailList *>()->Shell();
    const auto shown = [&] {
        return positions.IsActive() ? positions.GetDataSet()->Lookup("IDN", position, "SeriaDone").toInt() : -1;
    };
    EXPECT_TRUE(QTest::qWaitFor([&] { return shown() == 6; }));
    const auto scan = [&](const QString &text) {
        Person.Expect([text](QDialog &question) { TTestClerk::Keys(question, text + "\n"); });
    };
    const auto design = [this](int columns) {
        SaveTechnology({TSqlText("UPDATE pr_tob SET Ilosc = ? WHERE GUID = ?", columns, Hall(3020400)),
                        TSqlText("CALL pr_Recalc_TOB_After_Edit(?, '')", SubOrder("P-101/1/1"))});
    };
    design(2); // of 4, meanwhile
    scan("999999999");
    ExpectTold(Person, "Nie odnaleziono pozycji lub karty rozliczeń");
    scan(position);
    Person.Expect([&](QDialog &window) {
        EXPECT_EQ(DoubleKeys(window).join(' '), "");
        EXPECT_EQ(TooLargeForSmallScreens(window).join('\n'), "");
        TTestUser::TakePicture(window);
        EXPECT_TRUE(TTestUser::Sees(window, "na kartach 10 szt., w dokumentacji 8"));
        // More than there is to do is cut, and nobody books that by mistake.
        ExpectTold(Person, "można rozliczyć 4 szt., a nie 30");
        TTestClerk::Keys(window, "30\n"); // on to the hours
        EXPECT_TRUE(TTestUser::Sees(window, "można rozliczyć 4 szt., a nie 30"));
        EXPECT_EQ(State(position), before);
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        EXPECT_EQ(State(position), before);
        TTestClerk::Keys(window, "31\n");
        // What the server refuses leaves the window with what was typed. What was put right is told of no more.
        window.findChild<TFormView *>()->GoTo(QString("New_SeriaDone"));
        TTestUser::Type(window, "3");
        SqlWork->ExecSQL({"UPDATE pr_krpo SET Status_Lock = 1 WHERE IDN = ?", position});
        ExpectTold(Person, "pozycja jest zablokowana");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        WaitForErrors();
        TTestUser::TurnTo(window);
        EXPECT_TRUE(window.isVisible());
        SqlWork->ExecSQL({"UPDATE pr_krpo SET Status_Lock = 0 WHERE IDN = ?", position});
        Person.Expect([](QDialog &question) { TTestUser::Key(question, Qt::Key_Escape); }); // the next id
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        EXPECT_FALSE(window.isVisible());
    });
    TTestUser::Key(main, Qt::Key_F4);
    EXPECT_EQ(State(position), "9 1 3");
    EXPECT_TRUE(QTest::qWaitFor([&] { return shown() == 9; })) << "the list below the cards stayed as it was";
    design(4);
}

TEST_F(TExecutionStory, TheRestOfTheHoursLeavesWhatPiecesWereTyped)
{
    TShellKRzRozlicz rows;
    ASSERT_TRUE(rows.Prepare(PositionWith(4), ksSettle, klPositions));
    rows.EditIfNeeded();
    rows["New_SeriaDone"]->SetValue(1);
    rows.RealizujReszteAll();
    EXPECT_EQ(rows["New_SeriaDone"]->AsDecimal(), 1);
    EXPECT_EQ(rows["New_TimeDone"]->AsDecimal(), rows["TimeToDoRest"]->AsDecimal());
    for (const bool told : {true, false}) { // other pieces have hours of their own, which nobody has typed
        rows.EditIfNeeded();
        rows["New_SeriaDone"]->SetValue(told ? 2 : 3);
        EXPECT_EQ(rows.Cuts().contains("zmienił się wpisany czas pracy"), told);
    }
}

TEST_F(TExecutionStory, HoursTypedBesideWrongPiecesStayAndLastPiecesTakeTheRestWithoutADoubt)
{
    TShellKRzRozlicz rows;
    ASSERT_TRUE(rows.Prepare(PositionWith(4), ksSettle, klPositions));
    rows.EditIfNeeded();
    const TDecimal typed = D("0.01"), rest = rows["TimeToDoRest"]->AsDecimal().Rounded(2);
    rows["New_SeriaDone"]->SetValue(1);
    rows["New_TimeDone"]->SetValue(QVariant::fromValue(typed));
    for (const int pieces : {2, 4, 3}) {
        rows["New_SeriaDone"]->SetValue(pieces);
        EXPECT_EQ(rows["New_TimeDone"]->AsDecimal(), pieces == 4 ? rest : typed) << pieces;
        EXPECT_EQ(rows.Cuts().contains("z ostatnią sztuką"), pieces == 4);
        EXPECT_EQ(rows.Cuts(true), "");
    }
}

TEST_F(TExecutionStory, AWholeCardIsSettledWhateverItsRowsAreSortedBy)
{
    TShellKRzRozlicz rows;
    ASSERT_TRUE(rows.Prepare(LargestCard(), ksSettle, klCard));
    rows.GetDataSet()->SetIndexFieldNames("New_SeriaDone"); // which settling changes
    rows.Realizuj100All(rows["New_AreaGUID"]->Value(), rows["New_WorkgroupGUID"]->Value(), QDate::currentDate());
    int open = 0;
    ReadEachRow(*rows.GetDataSet(), [&] {
        open += rows.IsOpen();
        EXPECT_TRUE(!rows.IsOpen() || rows["New_SeriaDone"]->AsDecimal() == rows["SeriaToDo"]->AsDecimal());
    });
    EXPECT_GT(open, 2);
}

TEST_F(TExecutionStory, AForemanTypesPiecesWithoutLookingAndBeginsAnew)
{
    Person.Expect([this](QDialog &window) {
        const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
        const auto typed = [&](const char *column = "New_SeriaDone") {
            QStringList values;
            for (int row = 0; row < rows.RecordCount(); ++row)
                if (const auto figure = rows.ValueAt(row, rows[column]).value<TDecimal>(); figure != 0)
                    values += figure.Trimmed().ToString();
            return values.join(' ');
        };
        const auto beginAnew = [&] {
            for (TActionCore *const action : window.findChildren<TActionCore *>())
                if (action->text() == "Cofnij wszystkie zmiany")
                    action->trigger();
            EXPECT_EQ(typed(), "");
        };
        // The time that is proposed is taken by Enter alone.
        TTestClerk::Keys(window, "1\n\n2\n\n3");
        beginAnew();
        TTestClerk::Keys(window, "1\n\n1\n\n1\n");
        EXPECT_EQ(typed(), "1 1 1");
        // Where the server refuses one of them, he stands on that.
        const QVariant refused = rows.Lookup("New_SeriaDone", 1, "kp_IDN");
        const auto lock = [&](int locked) {
            SqlWork->ExecSQL({"UPDATE pr_krpo SET Status_Lock = ? WHERE IDN = ?", locked, refused});
        };
        lock(1);
        ExpectTold(Person, "pozycja jest zablokowana");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        WaitForErrors();
        TTestUser::TurnTo(window);
        EXPECT_EQ(rows["kp_IDN"]->Value(), refused);
        lock(0);
        beginAnew();
        TTestClerk::Keys(window, "1\n"); // no, all of them, and on to the next that has some left
        TTestUser::Key(window, Qt::Key_F4);
        TTestClerk::Keys(window, "1\n");
        EXPECT_TRUE(typed().endsWith(" 1")) << typed().toStdString();
        beginAnew();
        TTestClerk::Keys(window, "1\n99\n"); // of the first one, and he is on the next
        ExpectTold(Person, " h, a nie 99,00 h");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        TTestUser::TurnTo(window);
        TTestClerk::Keys(window, "0,1\n");
        EXPECT_EQ(typed("New_TimeDone"), "0.1");
        beginAnew();
        // Pieces that take the place of those taken back are pieces, also of the row before.
        for (const char *const first : {"2\n", "2\n\n"}) {
            TTestClerk::Keys(window, first);
            TTestUser::Key(window, Qt::Key_Backspace, Qt::AltModifier);
            TTestClerk::Keys(window, "1\n\n");
            EXPECT_EQ(typed(), "1");
            beginAnew();
        }
        // What is taken back is told of no more, and the others still are.
        const auto cut = [&] { return rows["kp_Tob_SymbolNazwa"]->AsString() + ": można rozliczyć"; };
        const QString first = cut();
        TTestClerk::Keys(window, "999\n\n999\n\n");
        TTestUser::Key(window, Qt::Key_Backspace, Qt::AltModifier);
        Person.Expect([&, second = cut()](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, first));
            EXPECT_FALSE(TTestUser::Sees(message, second));
            TTestUser::Press(message, "OK");
        });
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        TTestUser::TurnTo(window);
        beginAnew();
        int open = 0; // and the paper has a line more
        for (int row = 0; row < rows.RecordCount(); ++row)
            open += rows.ValueAt(row, rows["SeriaToDo"]).value<TDecimal>() > 0;
        TTestClerk::Keys(window, QString("1\n0:06\n").repeated(open) + "1\n0,5\n");
        EXPECT_TRUE(typed("New_TimeDone").endsWith(" 0.1")) << typed("New_TimeDone").toStdString();
        ExpectTold(Person, "Czy chcesz zachować", "Nie");
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(LargestCard(), ksSettle, klCard, false));
}

TEST_F(TExecutionStory, TheDayOfAWholeCardIsGivenOnce)
{
    Person.Expect([this](QDialog &window) {
        const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
        const auto days = [&] {
            QStringList shown;
            for (int row = 0; row < rows.RecordCount(); ++row)
                if (const QString day = rows.DisplayTextAt(row, rows["DateDone"]); day != "-")
                    shown += day;
            return shown.join(' ');
        };
        const QDate today = QDate::currentDate(), yesterday = today.addDays(-1);
        const QString now = today.toString("dd.MM.yyyy"), before = yesterday.toString("dd.MM.yyyy");
        TTestClerk::Keys(window, "1\n\n");
        EXPECT_EQ(days(), now);
        window.findChild<TFormView *>()->GoTo(QString("DateDone"));
        TTestClerk::Keys(window, before + "\n");
        window.findChild<TGridList *>()->setFocus();
        TTestClerk::Keys(window, "1\n\n1\n\n");
        EXPECT_EQ(days(), now + ' ' + before + ' ' + before) << "what was settled before keeps its day";
        for (int change = 0; change < 3; ++change) // two positions, and the day of all others
            TTestUser::Key(window, Qt::Key_Backspace, Qt::AltModifier);
        TTestClerk::Keys(window, now + "\n"); // in place of the other
        window.findChild<TGridList *>()->setFocus();
        TTestClerk::Keys(window, "1\n\n1\n\n");
        EXPECT_EQ(days(), now + ' ' + now + ' ' + now);
        ExpectTold(Person, "Czy chcesz zachować", "Nie");
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(LargestCard(), ksSettle, klCard, false));
}

TEST_F(TExecutionStory, ADayThatWasTypedIsProposedForTheNextPosition)
{
    const QDate today = QDate::currentDate(), yesterday = today.addDays(-1);
    Person.Expect([&](QDialog &window) {
        window.findChild<TFormView *>()->GoTo(QString("DateDone"));
        TTestClerk::Keys(window, yesterday.toString("dd.MM.yyyy") + "\n");
        ExpectTold(Person, "Czy chcesz zachować", "Nie");
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(PositionWith(4), ksSettle, klPositions, false));
    TShellKRzRozlicz rows;
    for (const auto &[sign, day] : {std::pair{ksSettle, yesterday}, {ksPool, today}}) { // nobody sees that of a pool
        ASSERT_TRUE(rows.Prepare(PositionWith(4), sign, klPositions));
        EXPECT_EQ(rows["DateDone"]->AsDate(), day);
    }
    WorkDay.Choose(today);
}

/// Below them, as on his paper.
TEST_F(TExecutionStory, WhatIsTypedBehindTheLastPositionIsForThoseAbove)
{
    const QDate yesterday = QDate::currentDate().addDays(-1);
    const QString card = LargestCard();
    Person.Expect([&, this](QDialog &window) {
        TTestClerk::Keys(window, "1\n\n1\n\n");
        for (const auto &[field, text] : {std::pair("DateDone", yesterday.toString("dd.MM.yyyy")),
                                          {"New_WorkgroupGUID", QString("B-MAL")},
                                          {"New_AreaGUID", QString("SP2")}}) {
            window.findChild<TFormView *>()->GoTo(QString(field));
            TTestClerk::Keys(window, text + "\n");
        }
        ExpectTold(Person, "inny dzień pracy", "Tak");
        ExpectTold(Person, "Brygadę wpisano", "Tak");
        ExpectTold(Person, "Gniazdo wpisano", "Tak");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_TRUE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    EXPECT_EQ(SqlWork->GetStringValue(
                  "SELECT GROUP_CONCAT(DATE(r.DateDone), ' ', w.Symbol, ' ', g.Symbol) FROM (SELECT * FROM pr_krpo_r "
                  "ORDER BY IDN DESC LIMIT 2) r JOIN erp_workgroups w ON w.GUID = r.WorkgroupGUID "
                  "JOIN erp_area_nodes g ON g.GUID = r.AreaGUID"),
              (yesterday.toString(Qt::ISODate) + " B-MAL SP2,").repeated(2).chopped(1));
    WorkDay.Choose(QDate::currentDate());
}

TEST_F(TExecutionStory, DaysThatWereTypedAtTheirPositionsStay)
{
    const QDate today = QDate::currentDate(), yesterday = today.addDays(-1);
    const QString card = LargestCard();
    Person.Expect([&](QDialog &window) {
        for (const QDate &day : {yesterday, today}) {
            window.findChild<TFormView *>()->GoTo(QString("DateDone"));
            TTestClerk::Keys(window, day.toString("dd.MM.yyyy") + "\n1\n\n");
        }
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_TRUE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(DATE(DateDone) ORDER BY IDN SEPARATOR ' ') FROM (SELECT * "
                                      "FROM pr_krpo_r ORDER BY IDN DESC LIMIT 2) r"),
              yesterday.toString(Qt::ISODate) + ' ' + today.toString(Qt::ISODate));
}

/// It was one late slip, or the first of a pile.
TEST_F(TExecutionStory, WhoLeavesTheDayOfTheCardBeforeIsAskedOnce)
{
    const QDate today = QDate::currentDate(), yesterday = today.addDays(-1);
    const auto settle = [] {
        TShellKRzRozlicz rows;
        EXPECT_TRUE(rows.Prepare(LargestCard(), ksSettle, klCard));
        rows.EditIfNeeded();
        rows["New_SeriaDone"]->SetValue(1);
        EXPECT_TRUE(rows.ApplyChanges());
        return SqlWork->GetValue("SELECT DATE(DateDone) FROM pr_krpo_r ORDER BY IDN DESC LIMIT 1").toDate();
    };
    for (const auto &[answer, day] : {std::pair{"Nie", today}, {"Tak", yesterday}}) {
        WorkDay.Choose(yesterday);
        ExpectTold(Person, "z poprzedniej karty", answer);
        EXPECT_EQ(settle(), day);
        EXPECT_EQ(settle(), day);
    }
    const QScopedValueRollback pause(WorkDay.Pause, std::chrono::minutes(0));
    EXPECT_EQ(settle(), yesterday);
    ExpectTold(Person, "z poprzedniej karty", "Nie"); // after his break he settles today's
    EXPECT_EQ(settle(), today);
}

TEST_F(TExecutionStory, TheBrigadeOfAWholeCardIsGivenOnce)
{
    Person.Expect([this](QDialog &window) {
        window.findChild<TFormView *>()->GoTo(QString("New_WorkgroupGUID"));
        TTestClerk::Keys(window, "B-MAL\n");
        const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
        const QString brigade = SqlWork->GetStringValue("SELECT GUID FROM erp_workgroups WHERE Symbol = 'B-MAL'");
        ASSERT_GT(rows.RecordCount(), 1);
        for (int row = 0; row < rows.RecordCount(); ++row)
            EXPECT_EQ(rows.ValueAt(row, rows["New_WorkgroupGUID"]).toString(), brigade);
        ExpectTold(Person, "Czy chcesz zachować", "Nie");
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(LargestCard(), ksSettle, klCard, false));
}

TEST_F(TExecutionStory, ABrigadeTypedBehindPiecesHasDoneOnlyThese)
{
    Person.Expect([this](QDialog &window) {
        const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
        TTestClerk::Keys(window, "1\n\n1\n");
        const QString position = rows["ID"]->AsString(), own = rows["New_WorkgroupGUID"]->AsString();
        window.findChild<TFormView *>()->GoTo(QString("New_WorkgroupGUID"));
        TTestClerk::Keys(window, "B-MAL\n");
        EXPECT_NE(rows["New_WorkgroupGUID"]->AsString(), own);
        for (int row = 0; row < rows.RecordCount(); ++row)
            EXPECT_EQ(rows.ValueAt(row, rows["New_WorkgroupGUID"]).toString() == own,
                      rows.ValueAt(row, rows["ID"]).toString() != position);
        ExpectTold(Person, "Czy chcesz zachować", "Nie");
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(LargestCard(), ksSettle, klCard, false));
}

TEST_F(TExecutionStory, ABrigadeChosenByMistakeLeavesNoWorkCentreBehind)
{
    TShellKRzRozlicz rows;
    ASSERT_TRUE(rows.Prepare(PositionWith(4), ksSettle, klPositions));
    const QString own = rows["New_AreaGUID"]->AsString();
    const auto choose = [&](const QString &symbol) {
        rows.EditIfNeeded();
        rows["New_WorkgroupGUID"]->SetValue(
            SqlWork->GetStringValue({"SELECT GUID FROM erp_workgroups WHERE Symbol = ?", symbol}));
        return rows["New_AreaGUID"]->AsString();
    };
    for (const char *const another : {"", "B-NOWA"}) { // which has none
        EXPECT_NE(choose("B-MAL"), own);
        EXPECT_EQ(choose(another), own);
    }
    const QString painters = choose("B-MAL");
    choose("B-CNC");
    rows["New_AreaGUID"]->SetValue(painters);
    EXPECT_EQ(choose(""), painters) << "which he has chosen himself";
}

TEST_F(TExecutionStory, APoolThatWasEmptyIsWorthItsHoursAgain)
{
    const QString position = SqlWork->GetStringValue("SELECT MIN(P.IDN) FROM pr_krpo P WHERE P.TimeDone = 0 AND "
                                                     "P.SeriaDone = 0 AND P.TimeCaps > 0 AND P.wartosc > 0 "
                                                     "AND P.Status_Lock = 0 AND P.`Status` = 0");
    const auto value = [&] {
        return SqlWork->GetStringValue({"SELECT ROUND(wartosc, 2) FROM pr_krpo WHERE IDN = ?", position});
    };
    const QString hours = SqlWork->GetStringValue({"SELECT TimeCaps FROM pr_krpo WHERE IDN = ?", position}),
                  before = value();
    for (const QString &pool : {QString("0"), hours}) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL pr_kr_Wizard('Wstaw_korekte_Time_Caps_dlaKrPo', ?, 0, ?, '', '', '')", position, pool});
        save.Commit();
        EXPECT_EQ(value(), pool == "0" ? "0.00" : before);
    }
}

/// The order was ticked because there was no other.
TEST_F(TExecutionStory, TheOnlyOrderIsNotMeantOnceThereAreOthers)
{
    const auto give = [operation = SqlWork->GetValue("SELECT MIN(GUID) FROM v_pr_krz_labour WHERE TypKarty = 'D' AND "
                                                     "PodzlecGUID = (SELECT GUID FROM crm_commisions "
                                                     "WHERE nrwewn = 'P-101/1/1')")](const QVariant &position) {
        const QVariant before = SqlWork->GetValue({"SELECT pr_krpo_GUID FROM zmpo WHERE GUID = ?", operation});
        SqlWork->ExecSQL({"UPDATE zmpo SET pr_krpo_GUID = ? WHERE GUID = ?", position, operation});
        return before;
    };
    Person.Expect([&](QDialog &wizard) {
        for (int step = 0; step < 3; ++step)
            Next(wizard);
        EXPECT_TRUE(TTestUser::Sees(wizard, "Etapy/wyróżniki"));
        TTestUser::Press(wizard, "< Wróć");
        TTestUser::Press(wizard, "< Wróć");
        const QVariant position = give("");
        Next(wizard);
        ExpectTold(Person, "Zaznacz podzlecenia");
        Next(wizard);
        give(position);
        TTestUser::Press(wizard, "Anuluj");
    });
    EXPECT_FALSE(ExecuteKRzWizard());
}

TEST_F(TExecutionStory, ThePlannerIssuesCardsAndTakesOneAway)
{
    Person.Expect([&](QDialog &wizard) {
        for (int step = 0; step < 6; ++step)
            Next(wizard);
        EXPECT_TRUE(TTestUser::Sees(wizard, "Stworzone karty realizacji"));
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKRzWizard());
    const QString card = SqlWork->GetStringValue(
        "SELECT K.GUID FROM pr_krng K JOIN crm_commisions C ON C.GUID = K.PodZlecGUID WHERE C.nrwewn = 'P-101/1/2'");
    ASSERT_FALSE(card.isEmpty());

    TTestCard::With([&] { TPlaces::Place(siKRz)->ModifyItem(card, omEdit); },
                    [&](TEData &window) {
                        EXPECT_EQ(DoubleKeys(window).join(' '), "");
                        EXPECT_EQ(TooLargeForSmallScreens(window).join('\n'), "");
                        TTestUser::Type(window, "99"); // there is none
                        TTestUser::Key(window, Qt::Key_F4);
                        TTestUser::Key(window, Qt::Key_Escape);
                        Person.Expect([](QDialog &settlement) {
                            TTestUser::Key(settlement, Qt::Key_F4);
                            TTestUser::Key(settlement, Qt::Key_F10, Qt::ControlModifier);
                        });
                        TTestUser::Key(window, Qt::Key_F6);
                        TTestUser::TakePicture(window);
                        EXPECT_FALSE(window.HasChanges());
                        TTestUser::Key(window, Qt::Key_Escape);
                    });
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM pr_krpo WHERE krngGUID = ? AND `Status` = 2", card}), 1);
}

} // namespace
