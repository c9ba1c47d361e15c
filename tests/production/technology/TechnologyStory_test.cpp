#include <QMenuBar>

#include "TTestTechnology.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "platform/forms/TFormView.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestMain.h"
#include "support/TTestScreen.h"
#include "support/TTestTable.h"

namespace {

class TTechnologyStory : public TTestTechnology
{
protected:
    void GoTo(int object)
    {
        auto &tree = static_cast<TShellTOB_ &>(*TPlaces::Place(siTOP)->GetShell());
        tree.ShowCase(CaseOfObject(Hall(object)));
        ASSERT_TRUE(tree.LocateKey(Hall(object)));
    }

    /// From the menu "Dane", by the arrow keys.
    static void Command(QWidget &window, const QStringList &way)
    {
        TTestUser::TurnTo(window);
        QTest::keyClick(window.findChild<QMenuBar *>(QString(), Qt::FindDirectChildrenOnly), Qt::Key_D,
                        Qt::AltModifier);
        for (const QString &caption : way) {
            EXPECT_SOON(QApplication::activePopupWidget());
            auto *const menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
            ASSERT_TRUE(menu);
            const auto isThere = [&] {
                return menu->activeAction() && menu->activeAction()->text().remove(u'&').trimmed() == caption;
            };
            for (int step = 0; step < menu->actions().size() && !isThere(); ++step)
                QTest::keyClick(menu, Qt::Key_Down);
            ASSERT_TRUE(isThere()) << qPrintable(caption);
            QTest::keyClick(menu, Qt::Key_Return);
        }
    }

    void EditTechnology(const std::function<void(TEData &)> &work)
    {
        TTestCard::With(
            [&] {
                Command(Main, {"Technologia", "Technologia obiektu"});
            },
            [&](TEData &editor) {
                EXPECT_SOON(qobject_cast<QTableView *>(editor.focusWidget()));
                work(editor);
            });
    }

    static void Keys(QWidget &window, std::initializer_list<Qt::Key> keys)
    {
        for (const Qt::Key key : keys)
            TTestUser::Key(window, key);
    }
    static void Next(QDialog &wizard)
    {
        TTestUser::Press(wizard, "Następny >");
        TTestUser::TakePicture(wizard);
    }
    static void Finish(QDialog &wizard) { TTestUser::Press(wizard, "Zakończ"); }

    static TDecimal HoursAt(const char *centre)
    {
        return SqlWork->GetFloatValue({"SELECT SUM(o.ilosc) FROM zmpo o JOIN erp_area_nodes G ON G.GUID = o.areaGUID "
                                       "JOIN pr_tob t ON t.GUID = o.TobGUID WHERE G.Symbol = ? AND t.Rysunek_GUID = ?",
                                       centre, Hall(3010000)});
    }

    TTestMain Main{AppCenter->Find(siTOP)->NewWindow()};
};

TEST_F(TTechnologyStory, OperationsAreTypedFromTheirDefinitions)
{
    GoTo(5010101); // 64 purlins
    EditTechnology([&](TEData &editor) {
        EXPECT_EQ(DoubleKeys(editor).join(' '), "");
        EXPECT_EQ(TooLargeForSmallScreens(editor).join('\n'), "");
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestClerk::Keys(editor, "CP\n0,1\n\nWI\n4\n0,5\n");
        TTestUser::TakePicture(editor);
        TTestUser::TurnTo(editor);
        TTestCard::Save(editor);
    });
    // 64 x 0.1 + 0.15 hours and 64 x 4 x 0.02 + 0.5 hours, at 95 zł
    EXPECT_EQ(OperationsOf(Hall(5010101)), "005 CP 6.55 622.25; 010 WI 5.62 533.90");
    EXPECT_EQ(Saved(Hall(5010101), "marszruta"), "W-1-PIŁ");

    EditTechnology([&](TEData &editor) {
        for (const char *const length : {"50", "12"}) { // which he corrects
            TTestCard::Enter(editor, "naddatek_minX", length);
            Keys(editor, {Qt::Key_Tab});
        }
        TTestUser::Key(editor, Qt::Key_D, Qt::ControlModifier); // deletes nothing here
        ExpectTold(Person, "Czy chcesz", "Tak");
        editor.close();
    });
    EXPECT_EQ(Saved(Hall(5010101), "naddatek_minX, naddatek_maxX"), "0.012 0.012");
}

TEST_F(TTechnologyStory, TheSetUpTimeFollowsTheAmountWhateverTheOperationIs)
{
    GoTo(5010101);
    EditTechnology([&](TEData &editor) {
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestClerk::Keys(editor, "MH/MR\n2\n0,5\n"); // which has a rate of its own
        TTestUser::TurnTo(editor);
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', towrsymb, ROUND(pr_ilosc_in, 2), ROUND(pr_ilosc_mul, 2), "
                                       "ROUND(pr_ilosc_add, 2)) FROM zmpo WHERE TobGUID = ? ORDER BY idn DESC LIMIT 1",
                                       Hall(5010101)}),
              "MH/MR 2.00 0.09 0.50");
}

TEST_F(TTechnologyStory, TheNextOperationFollowsInTheFieldsBelowTheTable)
{
    GoTo(5010101);
    EditTechnology([&](TEData &editor) {
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestClerk::Keys(editor, "CP\n0,1\n\nWI\n4\n0,5\n");
        WaitForPause(editor);
        for (int row = 0; row < 2; ++row) // from the new one
            TTestUser::Key(editor, Qt::Key_Up);
        editor.findChild<TFormView *>()->GoTo(QString("towrnazwa"));
        TTestClerk::Keys(editor, "Pierwsza");
        WaitForPause(editor);
        for (QAction *const action : editor.actions())
            if (action->text() == "Następna pozycja") {
                QShortcutEvent key(action->shortcut(), 0); // a click leads to the next object
                QCoreApplication::sendEvent(action, &key);
            }
        TTestClerk::Keys(editor, "Druga");
        TTestUser::TurnTo(editor);
        TTestCard::Save(editor);
    });
    const QString names = SqlWork->GetStringValue(
        {"SELECT GROUP_CONCAT(towrnazwa ORDER BY lp_int) FROM zmpo WHERE TobGUID = ?", Hall(5010101)});
    EXPECT_TRUE(names.endsWith("Pierwsza,Druga")) << qPrintable(names);
}

TEST_F(TTechnologyStory, WhoForgotTheOperationTypesItAfterTheRefusal)
{
    GoTo(5010101);
    const QString before = OperationsOf(Hall(5010101));
    EditTechnology([&](TEData &editor) {
        for (const bool saves : {true, false}) { // or goes on to the next one by Enter
            TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
            TTestClerk::Keys(editor, saves ? "\t4" : "\t4\n\n");
            if (saves)
                TTestUser::Key(editor, Qt::Key_F9, Qt::ControlModifier);
            TTestClerk::Keys(editor, "CP\n0,1\n\n");
        }
        TTestUser::TurnTo(editor);
        TTestCard::Save(editor);
    });
    const QString added = OperationsOf(Hall(5010101)).mid(before.size());
    EXPECT_EQ(added.count("CP 6.55 622.25"), 2) << qPrintable(added);
}

TEST_F(TTechnologyStory, AClickIntoItsValueEndsTheChoiceOfAnOperation)
{
    GoTo(5010101);
    EditTechnology([&](TEData &editor) {
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestClerk::Keys(editor, "CP\n0,1\n\n");
        WaitForPause(editor);
        const QList<TFormView *> forms = editor.findChildren<TFormView *>();
        const auto form =
            std::ranges::find_if(forms, [](const TFormView *view) { return view->ControlOf("pr_ilosc_in"); });
        ASSERT_NE(form, forms.end());
        (*form)->GoTo(QString("rcpoGUID"));
        TTestClerk::Keys(editor, "WI"); // which asks for pieces and not for hours
        QTest::mouseClick((*form)->ControlOf("pr_ilosc_in"), Qt::LeftButton);
        WaitForPause(editor);
        TTestClerk::Keys(editor, "4\t");
        TTestUser::TurnTo(editor);
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetFloatValue(
                  {"SELECT pr_ilosc_in FROM zmpo WHERE TobGUID = ? ORDER BY idn DESC LIMIT 1", Hall(5010101)}),
              4);
}

TEST_F(TTechnologyStory, AMistypedOperationLeavesWhatWasTypedBehindIt)
{
    GoTo(5010101); // 64 purlins
    const QString hours = "0,1\n", setUp = "0,7\n";
    for (const auto &[second, last, stored] :
         {std::tuple("SK\n", "CP\n", "CP 7.10 0.70 Na wymiar"), {"CP\n", "SK\n", "SK 7.10 0.70 Na wymiar"}}) {
        EditTechnology([&](TEData &editor) {
            TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
            TTestClerk::Keys(editor, "CP\n");
            for (const auto &[field, typed] : {std::pair("pr_ilosc_in", hours),
                                               {"pr_ilosc_add", setUp},
                                               {"rcpoGUID", second},
                                               {"towrnazwa", "Na wymiar\n"},
                                               {"rcpoGUID", last}}) {
                WaitForPause(editor);
                for (TFormView *const form : editor.findChildren<TFormView *>())
                    if (form->ControlOf("pr_ilosc_in"))
                        form->GoTo(QString(field));
                TTestClerk::Keys(editor, typed);
            }
            TTestUser::TurnTo(editor);
            TTestCard::Save(editor);
        });
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', towrsymb, ROUND(ilosc, 2), ROUND(pr_ilosc_add, 2), "
                                           "towrnazwa) FROM zmpo WHERE TobGUID = ? ORDER BY idn DESC LIMIT 1",
                                           Hall(5010101)}),
                  stored);
    }
}

TEST_F(TTechnologyStory, AnotherObjectIsChosenAfterTheChangesWereSettled)
{
    GoTo(5020100); // 54 rails
    EditTechnology([&](TEData &editor) {
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestClerk::Keys(editor, "SK\n0,25\n\n");
        Keys(editor, {Qt::Key_F3});
        ExpectTold(Person, "Czy chcesz", "Tak");
        TTestClerk::Keys(editor, "12\n");
        EXPECT_SOON(editor.Shell()->KeyValue() == Hall(5020103));
        WaitForPause(editor);
        editor.close();
    });
    EXPECT_EQ(OperationsOf(Hall(5020100)), "005 SK 14.00 1680.00");
}

TEST_F(TTechnologyStory, IndicatorOperationsComeFromTheMassesAndReplaceTheirForerunners)
{
    GoTo(4010100);
    const QString root = Hall(4000000);
    const auto plan = [&](const QString &tonnes) {
        Person.Expect([&](QDialog &wizard) {
            Next(wizard); // the first template, KPL
            if (!tonnes.isEmpty())
                TTestUser::Type(wizard, tonnes);
            Finish(wizard);
        });
        TTestCard::With(
            [&] {
                Command(Main, {"Technologia", "Operacje wskaźnikowe"});
            },
            [](TEData &editor) { WaitForPause(editor), TTestUser::TakePicture(editor), editor.close(); });
    };
    plan({});
    EXPECT_EQ(SqlWork->GetValue({"SELECT ROUND(pr_ilosc_in, 3) FROM zmpo WHERE TobGUID = ?", root}).value<TDecimal>(),
              SqlWork->GetFloatValue({"SELECT ROUND(Ilosc_J / 1000, 3) FROM pr_tob WHERE GUID = ?", root}));
    plan("20");
    EXPECT_EQ(OperationsOf(root), "005 KPL 12.00 840.00");

    for (int time = 0; time < 2; ++time)
        TTestCard::With(
            [&] {
                Command(Main, {"Technologia", "Pokrycia / malowanie"});
            },
            [](TEData &editor) { WaitForPause(editor), editor.close(); });
    EXPECT_EQ(OperationsOf(root).count("MH/MR"), 1);
}

TEST_F(TTechnologyStory, TheStatusIsSetForObjectsWithTheChosenOperations)
{
    GoTo(4000000);
    Person.Expect([&](QDialog &wizard) {
        Next(wizard);
        Keys(wizard, {Qt::Key_Down}); // Opracowane
        Next(wizard);
        Keys(wizard, {Qt::Key_Down}); // chosen operations
        Next(wizard);
        ExpectTold(Person, "Nie wybrano żadnej operacji");
        Finish(wizard);
        EXPECT_EQ(Saved(Hall(4010100), "Status_Top"), "0");
        TTestUser::TurnTo(wizard);
        wizard.findChild<TGridList *>()->setFocus();
        Keys(wizard, {Qt::Key_Space}); // CP
        Finish(wizard);
    });
    Command(Main, {"Zmień status"});
    // A sawn detail, one of a sawn series, a plate, an element, a detail without technology
    for (const auto &[object, status] :
         {std::pair{4010101, "0 1"}, {4010102, "0 1"}, {4010108, "0 0"}, {4010100, "0 0"}, {4020101, "0 0"}})
        EXPECT_EQ(Saved(Hall(object), "Status_Tob, Status_Top"), status) << object;
}

TEST_F(TTechnologyStory, SetUpTimesAndHoursAreChangedForMany)
{
    TakeCardsBack();
    GoTo(3010000);
    const TDecimal burning = HoursAt("CNC"), welding = HoursAt("SP2");
    Person.Expect([&](QDialog &wizard) {
        Keys(wizard, {Qt::Key_Space}); // CNC
        Next(wizard);
        TTestUser::Type(wizard, "-25");
        Keys(wizard, {Qt::Key_Return});
        TTestUser::Type(wizard, "Z-7");
        Finish(wizard);
    });
    Command(Main, {"Technologia", "Przeszacuj godziny technologiczne"});
    EXPECT_EQ(HoursAt("CNC") * 4, burning * 3);
    EXPECT_EQ(HoursAt("SP2"), welding);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT Nazwa FROM pr_tob WHERE Def_Obj = -4 AND nr_zmiany = 'Z-7'"),
              "Przeszacowanie godzin technologicznych o -25,00%");

    Person.Expect([&](QDialog &wizard) {
        Next(wizard), Next(wizard), Next(wizard); // all drawings, CP
        TTestUser::Type(wizard, "0,5");
        Finish(wizard);
    });
    Command(Main, {"Technologia", "Ustawienie TPZ dla opercji"});
    EXPECT_EQ(OperationsOf(Hall(3010101)), "005 CP 2.25 213.75"); // 7 x 0.25 + 0.5
    EXPECT_EQ(OperationsOf(Hall(4010101)), "005 CP 0.92 87.40");  // of another sub-order

    GoTo(5000000);
    ExpectTold(Person, "Brak danych - nie zakończono");
    Command(Main, {"Technologia", "Przeszacuj godziny technologiczne"});
}

TEST_F(TTechnologyStory, EqualDetailsBecomeASeriesAndElementsASubAssembly)
{
    GoTo(5010000);
    TTestCard::With(
        [&] { TTestUser::TurnTo(Main), Keys(Main, {Qt::Key_F8}); },
        [&](TEData &editor) {
            EXPECT_EQ(DoubleKeys(editor).join(' '), "");
            Person.Expect([](QDialog &wizard) { Keys(wizard, {Qt::Key_Space}), Finish(wizard); });
            Keys(editor, {Qt::Key_F12});
            TTestUser::TurnTo(editor);
            Person.Expect([](QDialog &wizard) {
                TTestUser::Key(wizard, Qt::Key_A, Qt::ControlModifier);
                TTestUser::Type(wizard, "PZ-7");
                Next(wizard);
                Keys(wizard, {Qt::Key_Space});
                Finish(wizard);
            });
            Keys(editor, {Qt::Key_F11});
            TTestUser::TurnTo(editor);
            Person.Expect([](QDialog &wizard) { Keys(wizard, {Qt::Key_Down, Qt::Key_Space}), Finish(wizard); });
            Command(editor, {"Elementy podzespołu"});
            TTestUser::TakePicture(editor);
            editor.close();
        });
    EXPECT_EQ(Saved(Saved(Hall(5010102), "GUID_serii"), "Nr_Poz, Ilosc_Seria"), "11 240"); // 2 in each of 120 purlins
    for (const auto &[element, above] : {std::pair{5010100, "PZ-7"}, {5010200, "PZ-7"}, {5010300, "KP-01"}})
        EXPECT_EQ(Saved(Saved(Hall(element), "ParentGUID_tech"), "Symbol"), above);
}

TEST_F(TTechnologyStory, ANewDefinitionTakesItsPriceFromTheRate)
{
    TTestMain list{AppCenter->Find(siDefTOPOper)->NewWindow()};
    TTestCard::With(list, Qt::Key_N, [this](TEData &card) {
        EXPECT_EQ(TooLargeForSmallScreens(card).join('\n'), "");
        TTestClerk::Keys(card, "GI\nGięcie\n");
        TTestClerk::Pick(card, "UnitPrice_Rate", "Obr");
        TTestUser::TakePicture(card);
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); }); // it has no place yet
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(list);
    TTestTable::Expect(*TPlaces::Place(siDefTOPOper)->GetShell()->GetDataSet(),
                       "towrsymb=GI cena_kalulacyjna=95 Res_Type=W Top_oper_def_type=O Ilosc=1 TPZ=0 IsTop=1");
}

} // namespace
