#include <QTextBlock>

#include "../events/TTestEvents.h"
#include "crm/reminders/C_EventMails.h"
#include "crm/reminders/D_Reminders.h"
#include "framework/props/Values.h"
#include "integration/mail/D_Mail.h"
#include "masterdata/contacts/C_PhoneNumber.h"
#include "support/TTestBooks.h"
#include "support/TTestMailServer.h"
#include "support/TTestPost.h"
#include "support/Waits.h"

namespace {

class Reminders : public TTestEvents
{
protected:
    void TearDown() override
    {
        TTestServer::Instance().Administer("DELETE FROM com_mailer_queue");
        ExpectBooksInOrder();
    }

    /// An event of the user, some minutes ago.
    static QString DueEvent(const QString &topic, int alert, const QString &person = User->GetUserGUID())
    {
        const QString event = Event({rzTask}, {}, {{"Temat", topic}});
        TUser_linksShellPersist links;
        links.SetEventGUID(event);
        if (!links.LocatePerson(person, plPerformer))
            links.AddPerson(person, plPerformer);
        EXPECT_TRUE(links.ApplyChanges());
        SqlWork->ExecSQL(
            {"UPDATE crm_usr_links SET Alert = ?, AlertAt = NOW() - INTERVAL 5 MINUTE WHERE commisionGUID = ? "
             "AND osoba = ? AND poziom = ?",
             alert, event, person, int(plPerformer)});
        return event;
    }
    static int AlertOf(const QString &event)
    {
        return SqlWork->GetIntegerValue({"SELECT MAX(Alert) FROM crm_usr_links WHERE commisionGUID = ?", event});
    }
    static void GiveAddress(const QString &address)
    {
        SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, osobaGUID, typ_medium, adres, priorytet) VALUES (?, ?, 3, ?, 7)",
                          "{" + address + "}", User->GetUserGUID(), address});
    }
};

TEST_F(Reminders, TheWindowListsTheUsersOwnAndPutsThemOff)
{
    SqlWork->ExecSQL("UPDATE crm_usr_links SET Alert = 0");
    DueEvent("Oddzwonić do Halmetu", alScreen);
    DueEvent("Sprawa kolegi", alScreen, Colleague());
    SetCommisionStatus(DueEvent("Zrobione", alScreen), csDone);
    TShellAlarmComs due;
    due.Reopen();
    ASSERT_EQ(due.GetDataSet()->RecordCount(), 1);
    EXPECT_EQ(due["Temat"]->AsString(), "Oddzwonić do Halmetu");
    EXPECT_TRUE(due.IsChecked());
    due.UncheckCurrent();
    due.ReopenKeepPosition();
    EXPECT_FALSE(due.IsChecked()) << "he has said so";
    PostponeReminder(due["idn"]->AsInteger(), 15);
    due.Reopen();
    EXPECT_FALSE(due.HasRecords());
}

TEST_F(Reminders, TheWindowTellsWhyItCannotBeUsedBehindACard)
{
    const QString event = DueEvent("Oddzwonić", alScreen), busy = "Okno edycji zgłoszeń jest już aktywne.";
    DReminders->ShowReminders();
    const auto windows = QApplication::topLevelWidgets();
    QWidget &reminders = **std::ranges::find(windows, "ECommsAlert", &QObject::objectName);
    EXPECT_FALSE(TTestUser::Sees(reminders, busy));
    TTestCard::With([&] { TPlaces::Place(siZgloszenia)->ModifyItem(event, omEdit); },
                    [&](TEData &card) {
                        EXPECT_TRUE(TTestUser::Sees(reminders, busy));
                        card.close();
                    });
    EXPECT_FALSE(TTestUser::Sees(reminders, busy));
    reminders.close();
}

TEST_F(Reminders, TwoWorkstationsSendOneLetterWhichCountsOnceItHasGone)
{
    const TTestMailServer smtp;
    smtp.AddSender("firma@brzezina.example");
    GiveAddress("malgosia@a.example");
    const QString first = DueEvent("Pierwsza <pilna>", alMail), second = DueEvent("Druga", alMail);
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET AlertAt = AlertAt - INTERVAL 1 HOUR WHERE commisionGUID = ?", first});
    EXPECT_TRUE(SendDueMailAlerts());
    EXPECT_TRUE(SendDueMailAlerts()) << "the other workstation finds the letter that waits";
    EXPECT_EQ(AlertOf(first), alMail);

    DMail->SendQueuedSoon();
    EXPECT_SOON(AlertOf(first) == alMailSent);
    EXPECT_EQ(AlertOf(second), alMail) << "an address gets one at a time";
    const QList<QJsonObject> letters = smtp.Take();
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0]["envelope"].toString(), "malgosia@a.example");
    EXPECT_EQ(letters[0]["head"]["Subject"].toString(), "Przypomnienie \"Pierwsza <pilna>\"");
    EXPECT_TRUE(letters[0]["body"].toString().contains("Pierwsza &lt;pilna&gt;"));

    SendDueMailAlerts();
    DMail->SendQueuedSoon();
    EXPECT_SOON(AlertOf(second) == alMailSent);
}

TEST_F(Reminders, OneThatMayHaveGoneIsNotSentAgain)
{
    const TTestMailServer smtp;
    smtp.AddSender("firma@brzezina.example");
    GiveAddress("cisza@a.example"); // its server never confirms
    const QString event = DueEvent("Niepewne", alMail);
    const auto anHourLater = [] {
        TTestServer::Instance().Administer("UPDATE com_mailer_queue SET created_at = created_at - INTERVAL 2 HOUR, "
                                           "taken_at = taken_at - INTERVAL 2 HOUR");
        return SendDueMailAlerts();
    };
    SendDueMailAlerts();
    DMail->SendQueuedSoon();
    EXPECT_SOON(AlertOf(event) == alMailSent);
    EXPECT_FALSE(anHourLater());

    // Nor when the workstation broke down while it sent.
    const QString broken = DueEvent("Przerwane", alMail);
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET AlertAt = AlertAt - INTERVAL 3 HOUR WHERE commisionGUID = ?", broken});
    SendDueMailAlerts();
    SqlWork->GetStringValue("CALL com_mailer_queue_tools('TAKE', 0, '')");
    EXPECT_TRUE(anHourLater());
    SqlWork->GetStringValue("CALL com_mailer_queue_tools('TAKE', 0, '')");
    EXPECT_EQ(AlertOf(broken), alMailSent);
}

TEST_F(Reminders, LettersTellNoPrivateCommentsAndNoMarkup)
{
    const QString event = Event({rzRequest}, {}, {{"Temat", "Reklamacja"}, {"Opis", "Rysa > 2 mm\ndruga linia"}});
    AddLogEntry(event, {.Action = "ADD_COMMENT", .After = "Klient <dzwonił>"});
    AddLogEntry(event, {.Action = "ADD_COMMENT", .After = "Tylko dla mnie", .Flags = lfPrivate});
    const QString body = BuildCommisionMailBody(event, mrColleague);
    EXPECT_TRUE(body.contains("Rysa &gt; 2 mm<br>druga linia"));
    EXPECT_TRUE(body.contains("Klient &lt;dzwonił&gt;"));
    EXPECT_FALSE(body.contains("Tylko dla mnie"));
    EXPECT_FALSE(body.contains("Wnioski"));

    AddLogEntry(event, {.Action = "ADD_COMMENT", .After = "Wymienimy <szybę>", .Flags = lfPublic});
    const QString answer = BuildCommisionMailBody(event, mrAnybody);
    EXPECT_TRUE(answer.contains("Wymienimy &lt;szybę&gt;"));
    EXPECT_FALSE(answer.contains("dzwonił")) << "the log calls it not public";

    SqlWork->ExecSQL(
        {"UPDATE crm_commisions SET www_tag_text = 'Szanowni Państwo\nceny < 100 zł' WHERE GUID = ?", event});
    EXPECT_TRUE(PrepareCommisionMail(event, {}, true, false).Body.contains("Państwo<BR>ceny &lt; 100"));
}

TEST_F(Reminders, AnAnswerStandsAboveWhatItAnswers)
{
    const TTestPost post;
    ASSERT_TRUE(SendCommisionMail(Event({rzLetter}, {}, {{"Temat", "Anfrage"}})));
    QTextDocument letter;
    letter.setHtml(post.Sent.value(0).Body);
    QTextCursor(&letter).insertText("Dziękujemy.\nOferta w piątek.");
    const QTextBlock answer = letter.begin().next();
    EXPECT_EQ(answer.text(), "Oferta w piątek.");
    EXPECT_LE(answer.charFormat().fontWeight(), int(QFont::Normal));
}

TEST_F(Reminders, WhoeverHasLeftTheFirmIsNotTickedForItsLetters)
{
    const QVariantList client = SqlWork->GetRowValues("SELECT GUID, kontrGUID FROM osoby WHERE idnuser = 'kontakt21'");
    const QString event = Event({rzRequest});
    AddCommisionUserLink(event, client[0].toString(), plClient);
    SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, osobaGUID, kontrGUID, typ_medium, adres) VALUES (?, ?, ?, ?, "
                      "'jan@firma.example')",
                      NewGUIDString(), client[0], client[1], int(mdEmail)});
    const auto ticked = [](const char *kind, const QVariant &key) {
        const auto rows = SqlWork->OpenClientDataSet({"CALL crm_GetMailAddr_For(?, ?, 0)", QString(kind), key});
        return rows->Lookup("email", "jan@firma.example", "checked").toString();
    };
    const QString before = ticked("K", client[1]);
    EXPECT_EQ(ticked("A", event), "1");
    SqlWork->ExecSQL(
        {"UPDATE osoby SET kontrGUID = (SELECT GUID FROM kontrah WHERE Symbol = 'HALMET') WHERE GUID = ?", client[0]});
    EXPECT_EQ(ticked("A", event) + ticked("K", client[1]), "00") << before.toStdString();
}

TEST_F(Reminders, AClientIsCalledFromTheEvent)
{
    const QString event = SqlWork->GetStringValue(
        {"SELECT MIN(P.commisionGUID) FROM v_crm_persons P JOIN kontakty K ON K.kontrGUID = P.kontrGUID "
         "WHERE K.osobaGUID = '' AND K.typ_medium IN (?, ?) AND K.adres <> '' AND K.nieaktywny = 0",
         int(mdTelefon), int(mdKomorka)});
    ASSERT_NE(event, "");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    const auto contact = ChooseEventContact(event);
    ASSERT_TRUE(contact);
    EXPECT_NE(contact->Address, "");
}

} // namespace
