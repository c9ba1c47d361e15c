#include "../events/TTestEvents.h"
#include "crm/events/C_Commisions.h"
#include "crm/eventtemplates/C_NewEventMenu.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/contractors/F_DBCKontrahent.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestMain.h"

namespace {

class EventCommands : public TTestEvents
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }
};

TEST_F(EventCommands, MailIsImportedOnce)
{
    const TInitCommsFlags mail{.AllowedKinds = {rzConclusion},
                               .Opis = "Od: klient\r\nSubject: Pęknięty spaw\r\nTemat: inny",
                               .GUID = "{mail-1}"};
    Person.Expect([&](QDialog &wizard) {
        Person.Expect([](QDialog &persons) { TTestUser::Press(persons, "OK"); });
        for (int page = 0; page < 3; ++page) { // sub-tasks, contractor, data
            TTestUser::Press(wizard, "Następny >");
        }
        TTestUser::TurnTo(wizard);
        TTestUser::Key(wizard, Qt::Key_Return);
    });
    EXPECT_EQ(ImportEvent(mail), mail.GUID);
    EXPECT_EQ(Saved(mail.GUID, "Temat"), "Pęknięty spaw");

    Person.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "już zaimportowane"));
        refusal.accept();
    });
    EXPECT_EQ(ImportEvent(mail), "");
}

TEST_F(EventCommands, AnyEventOpensByItsKey)
{
    EXPECT_FALSE(OpenEvent("{none}"));
    const QString task = Event({rzTask});
    ASSERT_TRUE(AddComment(task, "Czekamy na blachę"));
    EXPECT_EQ(Logged(task), "CREATE ADD_COMMENT");

    TTestCard::With([&] { EXPECT_TRUE(CreateTemplateFromEvent(task)); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "Temat", "Wzór zadania");
                        TTestUser::TakePicture(card);
                        TTestCard::Save(card);
                    });
    EXPECT_TRUE(
        IsCommisionTemplate(SqlWork->GetStringValue("SELECT GUID FROM crm_commisions WHERE Temat = 'Wzór zadania'")));
}

/// He only looks at a list, and nobody asks him whom an appointment is with.
TEST_F(EventCommands, AnAppointmentIsWithNobodyWhoIsMarkedBehindIt)
{
    TTestMain main(new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent)));
    QMenu menu;
    FillNewEventMenu(menu);
    const QList<QAction *> kinds = menu.actions();
    const auto appointment = std::ranges::find(kinds, QString("Termin"), &QAction::text);
    ASSERT_NE(appointment, kinds.end());
    Person.Expect([&](QDialog &wizard) {
        for (int page = 0; page < 2; ++page) // kind and sub-kind
            TTestUser::Press(wizard, "Następny >");
        TTestUser::Type(wizard, "Wizyta u dentysty");
        Person.Expect([](QDialog &persons) { TTestUser::Press(persons, "OK"); });
        TTestUser::Press(wizard, "Następny >");
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "Zapisz");
    });
    TTestCard::With([&] { (*appointment)->trigger(); }, [](TEData &card) { card.close(); });
    const QString made =
        SqlWork->GetStringValue("SELECT GUID FROM crm_commisions WHERE Temat = 'Wizyta u dentysty' AND Rodzaj = 10");
    ASSERT_NE(made, "");
    EXPECT_EQ(GetCommisionContractor(made), "");
}

} // namespace
