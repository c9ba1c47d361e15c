#include "../events/TTestEvents.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"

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

} // namespace
