#include "TTestContracts.h"
#include "crm/contracts/F_DBCKontraktyZlecenia.h"
#include "crm/frames/FR_CrmLog.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/Signs.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestMain.h"
#include "support/TTestMenu.h"

namespace {

class TContractStory : public TTestContracts
{
protected:
    TContractStory() { EXPECT_SOON(List.IsActive()); }

    void Command(const QStringList &way) { ChooseFromDataMenu(Main, way); }
    void Key(Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        TTestUser::TurnTo(Main);
        TTestUser::Key(Main, key, modifiers);
    }
    /// Through the wizard, and on the card that opens afterwards.
    void Make(const QString &command, const QString &number, const QString &subject,
              const std::function<void(TEData &card)> &fill = {})
    {
        Person.Expect([=](QDialog &wizard) {
            TTestUser::Type(wizard, number);
            TTestUser::Key(wizard, Qt::Key_Tab);
            TTestUser::Type(wizard, subject);
            TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
        });
        TTestCard::With([&] { Command({command}); },
                        [&](TEData &card) {
                            if (fill)
                                fill(card);
                            TTestUser::TakePicture(card);
                            TTestCard::Save(card);
                        });
        ASSERT_EQ(List["NrWewn"]->AsString(), number);
    }
    void Finish(const QString &comment)
    {
        Person.Expect([=](QDialog &wizard) {
            TTestUser::Type(wizard, comment);
            TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
            TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
        });
        Key(Qt::Key_F10, Qt::AltModifier);
    }
    /// As the list shows it.
    QString StateOf(const QString &number)
    {
        const QVariantList row = List.GetDataSet()->Lookup("NrWewn", number, "NameStatus;Progress").toList();
        return row.value(0).toString() + " " + row.value(1).value<TDecimal>().Rounded(0).ToString();
    }

    TTestMain Main{AppCenter->Find(siKontraktyZlecenia)->NewWindow()};
    TClientDataSetBrowseShell &List = TPlaces::Shell(siKontraktyZlecenia);
};

TEST_F(TContractStory, FinishingBothSubOrdersShowsOnTheOrderAndTheContract)
{
    EXPECT_EQ(DoubleKeys(Main).join(' '), "");
    const auto lasts = [](const QString &hours) {
        return [=](TEData &card) {
            card.findChild<TFormView *>()->GoTo("Duration");
            TTestUser::Key(card, Qt::Key_A, Qt::ControlModifier);
            TTestUser::Type(card, hours);
        };
    };
    Make("Nowy kontrakt", "K-200", "Hala sortowni");
    Make("Nowe zlecenie do kontraktu", "Z-200/1", "Konstrukcja");
    Make("Nowe zlecenie do produkcji", "P-200/1", "Słupy", lasts("30"));
    Key(Qt::Key_Up);
    Make("Nowe zlecenie do produkcji", "P-200/2", "Dźwigary", lasts("90 h"));
    EXPECT_EQ(StateOf("K-200"), "Zgłoszone 0");

    Finish("Odebrane {bez} uwag");
    EXPECT_EQ(StateOf("P-200/2"), "Zrealizowane 100");
    EXPECT_EQ(StateOf("Z-200/1"), "W realizacji 75");
    EXPECT_EQ(StateOf("K-200"), "W realizacji 75");
    EXPECT_TRUE(Logged(KeyOf("P-200/2")).endsWith("ADD_COMMENT"));

    Key(Qt::Key_Up);
    Finish({});
    EXPECT_EQ(StateOf("Z-200/1"), "Zrealizowane 100");
    EXPECT_EQ(StateOf("K-200"), "Zrealizowane 100");
    TTestUser::TakePicture(Main);
}

TEST_F(TContractStory, ACardTakesSubjectCommentAndHoursInOneSave)
{
    const QString key = KeyOf("P-101/1/1");
    ASSERT_TRUE(List.LocateKey(key));
    TTestCard::With(Main, Qt::Key_E, [&](TEData &card) {
        TTestCard::Enter(card, "opis", "Słupy główne");
        Note(card, "Zmiana <b>po</b> naradzie");
        Person.Expect([&](QDialog &hours) {
            Person.Expect([](QDialog &question) {
                EXPECT_TRUE(question.property(Signs::Foreseen).toBool()) << "also of who notes hours in a row";
                TTestUser::Press(question, "Tak");
            });
            TTestUser::Type(hours, "2 h");
            TTestUser::Press(hours, "OK");
        });
        auto *const log = card.findChild<TFRCrmLog *>();
        TTestUser::Press(*log, "Dodaj czas pracy");
        TTestUser::TurnTo(card);
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(List["Temat"]->AsString(), "Słupy główne");
    EXPECT_EQ(OfZlec(key, "opis"), "Słupy główne");
    EXPECT_EQ(Amount(key, "Work_Duration"), D("11.5"));
    EXPECT_TRUE(Logged(key).contains("CHANGE_TITLE")) << qPrintable(Logged(key));

    TShellCRMLog log;
    log.SetLogEvent(key);
    ASSERT_TRUE(log.Locate("zmiana_dotyczy", "ADD_COMMENT"));
    EXPECT_TRUE(DescribeLogEntry(*log.GetDataSet()).contains("Zmiana &lt;b&gt;po"));
}

TEST_F(TContractStory, AnOrderOfDaysLastsFromDayToDay)
{
    const QString key = KeyOf("P-101/1/1");
    ASSERT_TRUE(List.LocateKey(key));
    TTestCard::With(Main, Qt::Key_E, [](TEData &card) {
        TTestCard::Enter(card, "Duration", "10 dni");
        TTestCard::Save(card);
    });
    EXPECT_EQ(Amount(key, "Duration"), 240);
}

TEST_F(TContractStory, AnOrderMovesToAnotherContractButNeverUnderASubOrder)
{
    const QString order = KeyOf("Z-101/2");
    const auto moveUnder = [&](const QString &number) {
        ASSERT_TRUE(List.LocateKey(order));
        Person.Expect([number](QDialog &dialog) {
            dialog.findChild<TFGridList *>()->Shell()->Locate("NrWewn", number);
            TTestUser::Key(dialog, Qt::Key_Return);
        });
    };
    moveUnder("K-102");
    Command({"Specjalne...", "Zmień nadrzędne"});
    EXPECT_EQ(List["ParentGUID"]->AsString(), KeyOf("K-102"));

    moveUnder("P-101/2/1"); // sub-orders aren't offered
    Command({"Specjalne...", "Zmień nadrzędne"});
    EXPECT_EQ(Saved(order, "ParentGUID"), KeyOf("K-102"));
}

TEST_F(TContractStory, TheCaseShowsEveryKindAndKeepsOneThatNobodyChoseAnotherFor)
{
    const QString settlement = Event(NumberedKind, KeyOf("Z-103"), {{"nrwewn", "R-1"}});
    SqlWork->ExecSQL({"INSERT INTO zmng (GUID, rodzaj, nrzamw) VALUES (?, 27, 'ZM/7')", settlement});
    ASSERT_TRUE(List.LocateKey(KeyOf("P-103/1")));
    Key(Qt::Key_Tab, Qt::ControlModifier);
    Key(Qt::Key_Down);
    EXPECT_TRUE(TTestUser::Sees(Main, "ZM/7"));
    TTestUser::TakePicture(Main);

    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    Command({"Specjalne...", "Zmień rodzaj zdarzenia na ..."});
    EXPECT_EQ(Saved(settlement, "CONCAT(Rodzaj, '/', PodRodzaj)"), "13/4");
    Command({"Nalicz postęp realizacji planu"});
}

} // namespace
