#include "framework/editors/TEWizardPersist.h"

#include "framework/editors/TFRGetValue.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

/// Somebody is employed in three steps; drivers are asked for their licence.
class TEmployment : public ::TEWizardPersist
{
public:
    TEmployment() : ::TEWizardPersist("EEmployment", "Nowy pracownik...")
    {
        TFormElement name = Input(Name, "Nazwisko:").Required();
        name.P.Name = "Nazwisko";
        AddPage({"Osoba", "Kto zaczyna pracę", Form{name}});
        AddPage({.Title = "Praca", .Form = Form{Input(Driver, "Jest kierowcą")}, .Next = [this] { return IsNew(); }});
        AddPage({.Title = "Prawo jazdy",
                 .Form = Form{Input(Licence, "Numer:"), Input(Country, "Kraj:")},
                 .Enabled = [this] { return Driver; }});
    }
    using ::TEWizardPersist::CurrentPage;

    QString Name, Licence, Country;
    bool Driver = false;
    int Employed = 0, GivenUp = 0;
    bool ServerRefuses = false;
    QList<bool> Known; // each time that it is asked

protected:
    bool IsNew()
    {
        if (!Known.isEmpty() && Known.takeFirst())
            throw EError("Taka osoba już pracuje.", "Nazwisko");
        return true;
    }
    bool ApplyResult() override { return IsNew() && !std::exchange(ServerRefuses, false) && ++Employed; }
    void CancelResult() override { ++GivenUp; }
};

class TEWizardPersist : public testing::Test
{
protected:
    TTestUser User;
};

TEST_F(TEWizardPersist, LeadsThroughTheStepsThatApply)
{
    TEmployment wizard;
    wizard.ServerRefuses = true;
    User.Expect([&](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Return);
        EXPECT_EQ(wizard.CurrentPage(), 0) << "the name is missing";
        TTestUser::Type(dialog, "Wójcik");
        TTestUser::Key(dialog, Qt::Key_Return);
        EXPECT_EQ(wizard.CurrentPage(), 1);
        EXPECT_TRUE(TTestUser::Sees(dialog, "Zakończ"));
        TTestUser::Key(dialog, Qt::Key_Space);
        EXPECT_FALSE(TTestUser::Sees(dialog, "Zakończ")) << "one more step for drivers";
        TTestUser::Key(dialog, Qt::Key_Return);
        EXPECT_EQ(wizard.CurrentPage(), 2);
        TTestUser::Type(dialog, "00123/26");
        TTestUser::Press(dialog, "Zakończ");
        EXPECT_TRUE(dialog.isVisible()) << "nothing entered is lost when the work fails";
        TTestUser::Press(dialog, "Zakończ");
    });
    EXPECT_TRUE(wizard.Execute());
    EXPECT_EQ(wizard.Name, "Wójcik");
    EXPECT_EQ(wizard.Licence, "00123/26");
    EXPECT_EQ(wizard.Employed, 1);
    EXPECT_EQ(wizard.GivenUp, 0);

    User.Expect([](QDialog &dialog) { TTestUser::Key(dialog, Qt::Key_Escape); });
    EXPECT_FALSE(wizard.Execute());
    EXPECT_EQ(wizard.GivenUp, 1);
}

TEST_F(TEWizardPersist, LeadsBackToWhatIsRefusedLater)
{
    TEmployment wizard;
    wizard.Driver = true;
    wizard.Known = {true, false, true};
    int refusals = 0;
    const QScopedValueRollback<decltype(TApplication::ShowError)> shown(TApplication::ShowError,
                                                                        [&](const std::exception &) { ++refusals; });
    User.Expect([&](QDialog &dialog) {
        const auto goOn = [&dialog] { TTestUser::Key(dialog, Qt::Key_F10, Qt::ControlModifier); };
        TTestUser::Type(dialog, "Wójcik");
        goOn(), goOn();
        EXPECT_SOON(refusals == 1);
        EXPECT_EQ(wizard.CurrentPage(), 0) << "by the next step";
        TTestUser::Type(dialog, "Wójcik-Lis");
        goOn(), goOn();
        TTestUser::Type(dialog, "00123/26");
        goOn();
        EXPECT_SOON(refusals == 2);
        EXPECT_EQ(wizard.CurrentPage(), 0) << "in the end";
        TTestUser::Type(dialog, "Wójcik-Maj");
        goOn(), goOn();
        TTestUser::Type(dialog, "00124/26");
        goOn();
    });
    EXPECT_TRUE(wizard.Execute());
    EXPECT_EQ(wizard.Name + ' ' + wizard.Licence, "Wójcik-Maj 00124/26");
}

TEST_F(TEWizardPersist, EnterLeadsThroughTheFieldsOfAStep)
{
    struct TVisit : ::TEWizardPersist
    {
        TVisit() : ::TEWizardPersist("EVisit", "Wizyta")
        {
            AddPage(
                {.Title = "Kto", .Form = Form{Input(Name, "Nazwisko:"), Input(Urgent, "Pilne"), Input(Day, "Dnia:")}});
            AddPage({.Title = "Gdzie", .Form = Form{Input(Street, "Ulica:"), Input(Town, "Miasto:")}});
        }
        QString Name, Street, Town;
        QDate Day;
        bool Urgent = false;
    } visit;
    User.Expect([](QDialog &dialog) {
        for (const char *const typed : {"Wójcik", "30.12.2026", "Lipowa 3", "Gniezno"}) {
            TTestUser::Type(dialog, typed);
            TTestUser::Key(dialog, Qt::Key_Return);
        }
    });
    EXPECT_TRUE(visit.Execute());
    EXPECT_EQ(visit.Name + visit.Day.toString(" d.M.yyyy ") + visit.Street + ", " + visit.Town,
              "Wójcik 30.12.2026 Lipowa 3, Gniezno");

    User.Expect([](QDialog &dialog) { // who has nothing to add
        TTestUser::Key(dialog, Qt::Key_F10, Qt::ControlModifier);
        TTestUser::Key(dialog, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_TRUE(visit.Execute());
}

TEST_F(TEWizardPersist, TabBehindTheLastFieldLeadsOn)
{
    struct TMeeting : ::TEWizardPersist
    {
        TMeeting() : ::TEWizardPersist("EMeeting", "Spotkanie")
        {
            for (int i = 0; i < 4; ++i)
                AddPage({.Title = QString::number(i), .Form = Form{Input(Notes[i], "Opis:").Lines(3)}});
        }
        using ::TEWizardPersist::CurrentPage;
        QString Notes[4];
    } meeting;
    User.Expect([&](QDialog &dialog) {
        const auto key = [&dialog](Qt::Key key) { TTestUser::Key(dialog, key); };
        for (const char *const typed : {"Most", "Dach"}) {
            TTestUser::Type(dialog, typed);
            key(Qt::Key_Tab), key(Qt::Key_Return);
        }
        key(Qt::Key_Tab), key(Qt::Key_Left), key(Qt::Key_Return);
        EXPECT_EQ(meeting.CurrentPage(), 1) << "arrows lead among the buttons as one sees them";
        for (int i = 0; i < 3; ++i)
            key(Qt::Key_Tab), key(Qt::Key_Return);
    });
    EXPECT_TRUE(meeting.Execute());
    EXPECT_EQ(meeting.Notes[0] + ' ' + meeting.Notes[1], "Most Dach");
}

TEST_F(TEWizardPersist, WhoGoesToTheEndStopsBeforeWhatCantBeTakenBack)
{
    struct TIssue : ::TEWizardPersist
    {
        TIssue() : ::TEWizardPersist("EIssue", "Wydanie kart")
        {
            for (const char *const title : {"Zlecenie", "Wydział", "Karty"})
                AddPage({.Title = title, .Form = Form{Text(title)}});
            AddPage({.Title = "Wydanie",
                     .Form = Form{Text("Trzy karty")},
                     .Next = [this] { return ++Issued; },
                     .Works = true});
            AddPage({.Title = "Wydane", .Form = Form{Text("Gotowe")}});
        }
        using ::TEWizardPersist::CurrentPage;
        int Issued = 0;
    } wizard;
    User.Expect([&](QDialog &dialog) {
        TTestUser::Press(dialog, "Na Koniec");
        EXPECT_EQ(wizard.CurrentPage(), 3);
        EXPECT_EQ(wizard.Issued, 0);
        EXPECT_FALSE(TTestUser::Sees(dialog, "Na Koniec"));
        TTestUser::Press(dialog, "Następny >");
        EXPECT_EQ(wizard.Issued, 1);
        TTestUser::Press(dialog, "Zakończ");
    });
    EXPECT_TRUE(wizard.Execute());
}

TEST_F(TEWizardPersist, AsksForTypedValues)
{
    TEditVariants questions;
    const auto add = [&](TEditVarItem::TVarEditItemType kind, const char *id, const char *page, const QVariant &value) {
        TEditVarItem &item = *questions.Add();
        item.VarEditItemType = kind;
        item.VarLabel = id;
        item.SetPageName(page);
        item.Value = value;
        return &item;
    };
    add(eitPage, "Okres", "Okres", {});
    add(eitValue, "Od dnia", "Okres", QDate(2026, 1, 1));
    TEditVarItem *const place = add(eitValue, "Magazyn", "Okres", 0);
    place->VarType = 3;
    place->VarItemList = "Stal\nZłącza\nLakiernia";
    place->VarItemValues = "5\n7\n9";
    add(eitPage, "Zakres", "Zakres", {});
    add(eitValue, "Tylko dodatnie", "Zakres", false);

    ::TEWizardPersist wizard("EQuestions", "Zestawienie");
    wizard.SetAnswers(questions);
    wizard.BuildValuePages();
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "1.12.2026");
        for (QAction *const order : dialog.findChild<TFRGetValue *>("FRGetValue0")->actions())
            if (order->text() == "Wartości sortuj alfabetycznie")
                order->trigger();
        TTestUser::Key(dialog, Qt::Key_Down); // the warehouse comes first now
        TTestUser::Press(dialog, "Następny >");
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Press(dialog, "Zakończ");
    });
    ASSERT_TRUE(wizard.Execute());
    EXPECT_EQ(wizard.Answers.FindValue("Od dnia", "Okres")->Value, QDate(2026, 12, 1));
    EXPECT_EQ(wizard.Answers.FindValue("Magazyn", "Okres")->Value, 7) << "0 had meant the first one";
    EXPECT_EQ(wizard.Answers.FindValue("Tylko dodatnie", "Zakres")->Value, true);
}

} // namespace
