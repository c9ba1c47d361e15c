#include <QListWidget>
#include <QTreeWidget>

#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TFloatingSearch.h"
#include "framework/grids/TGridList.h"
#include "masterdata/groups/C_GroupCandidates.h"
#include "masterdata/groups/C_GrupyHR.h"
#include "masterdata/groups/E_GrupyHRWizard.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"
#include "support/TTestScreen.h"

namespace {

class TGrupyHR : public testing::Test
{
protected:
    static QString Person(int number)
    {
        return QString("{10000000-0000-4000-8000-%1}").arg(number, 12, 10, QChar('0'));
    }
    static QString Contractor(int number) { return Person(number).replace("{1", "{2"); }
    static QStringList Column(const TSqlText &sql, const char *name)
    {
        QStringList values;
        for (const auto rows = SqlWork->OpenClientDataSet(sql); !rows->Eof(); rows->Next())
            values += rows->FieldByName(name)->AsString();
        return values;
    }
    static QStringList MembersOf(const QString &group)
    {
        return Column({"SELECT O.Nazwisko FROM osoby G JOIN grupy_osob M ON M.grupaGUID = G.GUID JOIN osoby O "
                       "ON O.GUID = M.osobaGUID WHERE G.idnuser = ? AND O.GUID <> G.GUID ORDER BY 1",
                       group},
                      "Nazwisko");
    }
    /// Types into the list of persons, and takes what the server finds first.
    static void Find(QDialog &dialog, const QString &text)
    {
        ASSERT_TRUE(QTest::qWaitFor([] { return qobject_cast<TGridList *>(QApplication::focusWidget()) != nullptr; }));
        TTestUser::Type(dialog, text.left(1));
        auto *const box = qobject_cast<TFloatingSearch *>(QApplication::activePopupWidget());
        ASSERT_TRUE(box);
        auto *const line = box->findChild<QLineEdit *>();
        QTest::keyClicks(line, "zzz"); // a slip, which the right name replaces
        QTest::keyClick(line, Qt::Key_Return);
        QTest::keyClicks(line, text);
        EXPECT_TRUE(QTest::qWaitFor([box] { return box->findChild<QTreeWidget *>()->topLevelItemCount() > 0; }));
        TTestUser::TakePicture(*box);
        QTest::keyClick(line, Qt::Key_Return);
        TTestUser::TurnTo(dialog);
    }

    TTestLogin Login{"biuro"};
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

TEST_F(TGrupyHR, ClerkMakesAGroupOfPersonsPickedByHand)
{
    User.Expect([](QDialog &question) {
        TTestUser::Type(question, "Targi");
        TTestUser::Press(question, "OK");
    });
    bool edited = false;
    QTimer untilCard;
    untilCard.callOnTimeout([&] {
        auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget());
        if (!card)
            return;
        untilCard.stop();
        TTestUser::TurnTo(*card);
        User.Expect([](QDialog &wizard) {
            TTestUser::Key(wizard, Qt::Key_End);
            TTestUser::Press(wizard, "Następny >");
            for (const char *const text : {"mazur krz", "kmazur", "wrzos"}) {
                Find(wizard, text);
                TTestUser::Key(wizard, Qt::Key_Insert);
            }
            TTestUser::TakePicture(wizard);
            TTestUser::Key(wizard, Qt::Key_Return); // not for the one behind the last
        });
        TTestUser::Key(*card, Qt::Key_N, Qt::ControlModifier);
        TTestUser::TurnTo(*card);
        EXPECT_EQ(TooLargeForSmallScreens(*card), QStringList());
        EXPECT_EQ(MembersOf("Targi"), QStringList());
        TTestUser::TakePicture(*card);
        TTestCard::Save(*card);
        edited = true;
    });
    untilCard.start(20);
    TPlaces::Place(siGrupyHR)->ModifyItem({}, omNew);

    EXPECT_TRUE(edited);
    EXPECT_EQ(MembersOf("Targi"), (QStringList{"Mazur", "Wrzos"}));
    EXPECT_EQ(SqlWork->GetStringValue("SELECT CONCAT(rodzaj, group_type) FROM osoby WHERE idnuser = 'Targi'"), "02");
    ExpectBooksInOrder();
}

TEST_F(TGrupyHR, RemovedMemberStaysUntilTheGroupIsSaved)
{
    TShellEGrupyHR group;
    const QStringList before = MembersOf("NARADA");
    ASSERT_TRUE(group.OpenForKeyWithDetails(Person(151), omEdit));
    group.Members.MarkGroupMemberRemoved(Person(3));
    EXPECT_EQ(group.Members.GetDataSet()->RecordCount(), 4);
    group.CancelChanges();
    ASSERT_TRUE(group.ApplyChanges());
    EXPECT_EQ(MembersOf("NARADA"), before);

    for (const int removed : {3, 13})
        group.Members.MarkGroupMemberRemoved(Person(removed));
    group.Members.AddGroupMembers({Person(13), Person(14), Person(17), Person(17), Person(18), Person(151), "nobody"});
    group.Members.MarkGroupMemberRemoved(Person(18));
    ASSERT_TRUE(group.ApplyChanges());
    EXPECT_EQ(MembersOf("NARADA"), (QStringList{"Kowal", "Mazur", "Pająk", "Wrzos"}));
}

TEST_F(TGrupyHR, AllPersonsThatAreSelectedAreRemoved)
{
    TTestCard::With([] { TPlaces::Place(siGrupyHR)->ModifyItem(Person(151), omEdit); },
                    [](TEData &card) {
                        card.findChild<TGridList *>()->SelectAll();
                        TTestUser::Press(card, "Usuń osobę z listy");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(MembersOf("NARADA"), QStringList());
}

TEST_F(TGrupyHR, PersonsOfTickedContractorsJoinOrThoseOfTheCurrentOne)
{
    for (const bool isTicked : {true, false}) {
        SCOPED_TRACE(isTicked);
        TShellEGrupyHR group;
        ASSERT_TRUE(group.OpenForKeyWithDetails(Person(152), omEdit));
        User.Expect([isTicked](QDialog &wizard) {
            TTestUser::Press(wizard, "Następny >");
            TGridList *grid = nullptr;
            ASSERT_TRUE(
                QTest::qWaitFor([&] { return (grid = qobject_cast<TGridList *>(wizard.focusWidget())) != nullptr; }));
            ASSERT_TRUE(grid->DataSet()->Locate("GUID", Contractor(31)));
            if (isTicked)
                TTestUser::Key(wizard, Qt::Key_T, Qt::ControlModifier); // as in every list
            TTestUser::TakePicture(wizard);
            TTestUser::Press(wizard, "Następny >");
            TTestUser::TakePicture(wizard);
            TTestUser::Press(wizard, "Zakończ");
        });
        ASSERT_TRUE(ExecuteGroupMembersWizard(group.Members));
        EXPECT_TRUE(group.Members.Locate("osobaGUID", Person(25)));
        EXPECT_FALSE(group.Members.Locate("osobaGUID", Person(26)));
    }
}

TEST_F(TGrupyHR, WhoWasTakenOffTheListStaysOffItWhenOthersJoin)
{
    TShellGrupyHROsob persons;
    persons.OpenOfContractors({Contractor(1)});
    ASSERT_TRUE(persons.LocateKey(Person(22)));
    persons.UncheckCurrent();
    persons.OpenOfContractors({Contractor(1), Contractor(31)});
    const QVariantList ticked = CheckedKeysOf(persons);
    EXPECT_TRUE(ticked.contains(Person(21)) && ticked.contains(Person(25)));
    EXPECT_FALSE(ticked.contains(Person(22)));
}

TEST_F(TGrupyHR, FiltersTickWhomTheyShow)
{
    SqlWork->ExecSQL(
        {"UPDATE osoby SET priorytet = IF(GUID = ?, 0, 5) WHERE kontrGUID = ?", Person(22), Contractor(1)});
    TShellGrupyHROsob persons;
    persons.OpenOfContractors({Contractor(1), "nobody"});
    const QVariantList all = CheckedKeysOf(persons);
    EXPECT_TRUE(all.contains(Person(21)) && all.contains(Person(22)));
    persons.UncheckAll();
    persons.OnlyTopPriority = true;
    persons.ApplyFilter();
    EXPECT_EQ(CheckedKeysOf(persons), QVariantList{Person(22)});
    persons.OnlyTopPriority = false;
    persons.ApplyFilter();
    EXPECT_EQ(CheckedKeysOf(persons), all);
    persons.OpenListed({Person(4), "nobody"});
    EXPECT_EQ(CheckedKeysOf(persons), QVariantList{Person(4)});
}

TEST(TGrupyHRFile, ColumnOfKeys)
{
    const std::tuple<const char *, bool, QVariantList> cases[] = {
        {"kontrGUID\tOSOBAguid\r\nk1\to1\r\nk2\to2\r\n", true, {"o1", "o2"}},
        {"nazwa\tKontrGuid\nA\tk1\nB\n", false, {"k1"}},
        {"klucz\tnazwa\nk1\tA\n", false, {"k1"}},
        {"", false, {}}};
    for (const auto &[text, arePersons, keys] : cases) {
        EXPECT_EQ(ReadKeysOfFile(text).ArePersons, arePersons) << text;
        EXPECT_EQ(ReadKeysOfFile(text).Keys, keys) << text;
    }
}

TEST_F(TGrupyHR, DrawersOfAChoice)
{
    TChoiceOsoby choice;
    choice.AddStandardLevels();
    choice.GetItem(0).Caption = "Odpowiedzialni";
    choice.GetItem(0).Checked = true;
    choice.GetItem(0).Keys.AddValues({"[ZALOGOWANY]", Person(151)});
    choice.GetItem(1).Visible = false;
    choice.GetItem(1).Keys.AddValue(Person(3));
    User.Expect([](QDialog &dialog) {
        EXPECT_EQ(dialog.findChild<QWidget *>("FFROsobyChoice0")->findChild<QListWidget *>()->item(0)->text(),
                  "<Osoba ZALOGOWANA>");
        Find(dialog, "kmazur");
        for (const Qt::Key drawer : {Qt::Key_1, Qt::Key_1, Qt::Key_3})
            TTestUser::Key(dialog, drawer, Qt::ControlModifier);
        TTestUser::TakePicture(dialog);
        EXPECT_EQ(TooLargeForSmallScreens(dialog), QStringList());
        TTestUser::Press(dialog, "OK");
    });
    ASSERT_TRUE(ChoosePersons(choice));
    EXPECT_EQ(choice.GetItem(0).Keys.Values(), (QVariantList{"[ZALOGOWANY]", Person(151), Person(14)}));
    EXPECT_EQ(choice.GetItem(1).Keys.Values(), QVariantList{Person(3)});
    EXPECT_EQ(choice.GetItem(2).Keys.Values(), QVariantList{Person(14)});

    // Enter takes whom it has found, unless it is said at once where he belongs. Another one leaves.
    TChoiceOsoby two;
    two.AddStandardLevels();
    User.Expect([](QDialog &dialog) {
        Find(dialog, "wrzos");
        TTestUser::Key(dialog, Qt::Key_3, Qt::ControlModifier);
        Find(dialog, "kmazur");
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    ASSERT_TRUE(ChoosePersons(two));
    EXPECT_EQ(two.GetItem(0).Keys.Values(), QVariantList{Person(14)});
    EXPECT_EQ(two.GetItem(2).Keys.Values(), QVariantList{Person(20)});

    // Who presses the button of a drawer goes on with that one.
    TChoiceOsoby performers;
    performers.AddStandardLevels();
    User.Expect([](QDialog &dialog) {
        Find(dialog, "wrzos");
        TTestUser::Press(*dialog.findChild<QWidget *>("FFROsobyChoice1"), "Dodaj osobę");
        Find(dialog, "kmazur");
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    ASSERT_TRUE(ChoosePersons(performers));
    EXPECT_EQ(performers.GetItem(1).Keys.Values(), (QVariantList{Person(20), Person(14)}));

    QString key = Person(17);
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    ASSERT_TRUE(SearchPerson(key));
    EXPECT_EQ(key, Person(17));
}

TEST_F(TGrupyHR, PersonFoundOutsideTheFilterJoinsTheList)
{
    TShell_Search_HR list;
    list.SetFilterText(Contractor(1));
    const int his = list.GetDataSet()->RecordCount();
    ASSERT_TRUE(list.ShowPerson(Person(14)));
    EXPECT_EQ(list.GetDataSet()->RecordCount(), his + 1);
}

TEST_F(TGrupyHR, SearchesKeepToWhatTheUserMaySee)
{
    const QString symbol = SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", Contractor(2)});
    const auto tool = [](const char *action, const QString &text, const char *key) {
        return Column({"CALL PIM_Tools(?, ?, '', '', '', '', '', '')", action, text}, key);
    };
    const TSqlText changed = "CALL erp_hr_tools('SEARCH_HR_FILTER_KONTRAH_DATASET', '', 'CHECKTIME', '', '', '')";
    EXPECT_EQ(tool("SEARCH_KONTRAH_LIKE", symbol, "KontrGUID").value(0), Contractor(2));
    EXPECT_EQ(tool("SEARCH_OSOBY_LIKE", "stanisław wrona", "OsobaGUID"), QStringList{Person(15)});
    EXPECT_TRUE(tool("SEARCH_HR_FILTER_KONTRAH_DATASET", "", "KontrGUID").contains(Contractor(2)));
    EXPECT_EQ(SqlWork->GetIntegerValue(changed), 0);

    SqlWork->ExecSQL({"UPDATE kontrah SET ugrpGUID = 'KIEROWCY' WHERE GUID = ?", Contractor(2)});
    SqlWork->ExecSQL({"UPDATE osoby SET niewidoczna_w_HR = 1 WHERE GUID = ?", Person(15)});
    EXPECT_EQ(SqlWork->GetIntegerValue(changed), 1);
    EXPECT_FALSE(tool("SEARCH_KONTRAH_LIKE", symbol, "KontrGUID").contains(Contractor(2)));
    EXPECT_EQ(tool("SEARCH_OSOBY_LIKE", "stanisław wrona", "OsobaGUID"), QStringList());
    EXPECT_FALSE(tool("SEARCH_HR_FILTER_KONTRAH_DATASET", "", "KontrGUID").contains(Contractor(2)));
    TShellGrupyHROsob persons;
    persons.OpenOfContractors({Contractor(2)});
    EXPECT_FALSE(persons.HasRecords());
}

TEST_F(TGrupyHR, ColleaguesAreThoseOfHisGroups)
{
    const auto tool = [](const char *action) {
        return Column({"CALL webdoc_tools(?, '', ?, '', '', '', '', '', '')", action, Person(21)}, "GUID");
    };
    EXPECT_TRUE(tool("GET_GRUPY").contains(Person(152)));
    EXPECT_EQ(tool("GET_OSOBY_Z_GRUPY"), (QStringList{Person(24), Person(23), Person(21), Person(22)}));
    EXPECT_EQ(Column({"CALL hr_GetOsobaInfo_For_Lookup(?)", Person(21)}, "nazwisko"), QStringList{"Wiśnia"});
}

} // namespace
