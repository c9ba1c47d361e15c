#include "TTestConstruction.h"
#include "framework/grids/TGridList.h"
#include "framework/props/TSetting.h"
#include "production/construction/E_TOBPersist.h"
#include "production/construction/FR_TOB.h"
#include "production/construction/GUI_TOB.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestMain.h"
#include "support/TTestMenu.h"
#include "support/TTestScreen.h"

namespace {

class TConstructionStory : public TTestConstruction
{
protected:
    using TTestConstruction::TTestConstruction;

    static void Command(QWidget &main, const QString &caption) { ChooseFromDataMenu(main, {caption}); }

    void Pick(const QString &text)
    {
        Person.Expect([text](QDialog &list) {
            TTestUser::Type(list, text);
            TTestUser::Key(list, Qt::Key_Return);
        });
    }

    void Choose(QWidget &main, const QString &number)
    {
        Pick(number);
        Key(main, Qt::Key_F9);
        TTestUser::TurnTo(main);
    }

    static void Key(QWidget &window, Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        TTestUser::TurnTo(window);
        TTestUser::Key(window, key, modifiers);
    }

    void Answer(const QString &question, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(dialog.windowTitle().contains(question) || TTestUser::Sees(dialog, question))
                << qPrintable(question);
            TTestUser::Press(dialog, button);
        });
    }

    static void ExpectUsable(TEData &editor)
    {
        EXPECT_SOON(qobject_cast<QLineEdit *>(editor.focusWidget()) ||
                    qobject_cast<QTableView *>(editor.focusWidget()));
        EXPECT_EQ(DoubleKeys(editor).join(' '), "");
        EXPECT_EQ(TooLargeForSmallScreens(editor).join('\n'), "");
    }

    /// With its symbol and name.
    void BeginDrawing(TEData &editor, const QString &typed)
    {
        ExpectUsable(editor);
        Answer("Nowy: R - Ile dodać pozycji?", "OK");
        Key(editor, Qt::Key_N, Qt::ControlModifier);
        TTestUser::TurnTo(editor);
        TTestClerk::Keys(editor, typed);
    }
};

TEST_F(TConstructionStory, ADesignerEntersADrawingWithAnElementAndItsDetails)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    EXPECT_EQ(DoubleKeys(main).join(' '), "");
    Choose(main, "P-101/2/1");
    TTestCard::With([&] { Key(main, Qt::Key_F8); },
                    [&](TEData &editor) {
                        BeginDrawing(editor, "KA-01\nRuszt antresoli\n");
                        Answer("Nowy: E - Ile dodać pozycji?", "OK");
                        TTestUser::Press(editor, "Dodaj Element");
                        TTestUser::TurnTo(editor);
                        TTestClerk::Keys(editor, "B-1\nBelka\n3\n");

                        Key(editor, Qt::Key_Insert);
                        TTestClerk::Keys(editor, "1\n4\n500\n200\n\nBlacha 10");
                        WaitForPause(editor);
                        TTestClerk::Keys(editor, "\nS355J2");
                        WaitForPause(editor);
                        TTestClerk::Keys(editor, "\n");
                        // The next one is of the same plate.
                        Key(editor, Qt::Key_Insert);
                        TTestClerk::Keys(editor, "2\n2\n1,2 m\n100\n");
                        EXPECT_SOON(TTestUser::Sees(editor, "56,52 kg"));
                        TTestUser::TakePicture(editor);
                        EXPECT_EQ(TooLargeForSmallScreens(editor).join('\n'), "");

                        Answer("Dokonano modyfikacji danych!", "Anuluj");
                        Key(editor, Qt::Key_F5);
                        TTestUser::TurnTo(editor);
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(CONCAT_WS(' ', Rysunek_Symbol, Symbol, NULLIF(Asortyment_Nazwa, "
                                 "''), NULLIF(ParamA, ''), "
                                 "Ilosc_Seria + 0e0, ilosc_C_total + 0e0) ORDER BY idn SEPARATOR '; ') FROM v_pr_tob "
                                 "WHERE Case_GUID = ? AND Def_Obj <> 8",
                                 SubOrder("P-101/2/1")}),
        "KA-01 KA-01 1 150.72; KA-01 B-1 3 150.72; KA-01 1 Blacha 10 S355J2 12 94.2; KA-01 2 Blacha 10 S355J2 6 56.52");
    const TDataSet &tree = *TPlaces::Shell(siTOB).GetDataSet();
    EXPECT_EQ(tree.Lookup("Symbol", "P-101/2/1", "Ilosc_J").value<TDecimal>(), D("150.72"));
}

TEST_F(TConstructionStory, BehindADrawingWithItsElementsComesAnotherDrawing)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-103/1");
    for (const char *const number : {"1\n", "2\n"}) {
        std::optional<TTestClerk::Next<TETOBEdit>> typing;
        Person.Expect([&](QDialog &howMany) {
            EXPECT_EQ(howMany.windowTitle().section(" - ", 0, 0), "Nowy: R");
            TTestUser::Press(howMany, "OK");
            typing.emplace([&](TETOBEdit &editor) {
                TTestClerk::Keys(editor, QString("PM-") + number);
                Answer("Nowy: E - Ile dodać pozycji?", "OK");
                TTestUser::Press(editor, "Dodaj Element");
                TTestUser::TurnTo(editor);
                TTestClerk::Keys(editor, QString("B-") + number);
                TTestCard::Save(editor);
            });
        });
        Key(main, Qt::Key_N, Qt::ControlModifier);
    }
}

TEST_F(TConstructionStory, LettersTypedOnAnElementWithoutSymbolNameIt)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-101/2/1");
    TTestCard::With([&] { Key(main, Qt::Key_F8); },
                    [&](TEData &editor) {
                        BeginDrawing(editor, "KA-09\nRuszt\n");
                        Person.Expect([](QDialog &count) {
                            TTestUser::Type(count, "0"); // which is refused, but not forgotten
                            TTestUser::Press(count, "OK");
                            TTestUser::Type(count, "3");
                            TTestUser::Press(count, "OK");
                        });
                        TTestUser::Press(editor, "Dodaj Element");
                        TTestUser::TurnTo(editor);
                        TTestClerk::Keys(editor, "BR-1\nBelka\n3\n");
                        Key(editor, Qt::Key_Down, Qt::ControlModifier); // to the next new one, and to its symbol
                        TTestClerk::Keys(editor, "AR-1\nŻebro\n");
                        const TDataSet &objects = *editor.Shell()->GetDataSet();
                        EXPECT_SOON(objects.Lookup("Symbol", "AR-1", "Nazwa") == "Żebro");
                        const QVariantList unnamed{int(tobElement), QVariant()};
                        const QString second = objects.Lookup("Def_Obj;Symbol", unnamed, "GUID").toString();
                        EXPECT_NE(second, "");
                        auto &lists = *editor.findChild<TFRTOBEdit *>();
                        EXPECT_TRUE(lists.LocateObject(second));
                        lists.FocusActive();
                        TTestClerk::Keys(editor, "BR-2\n");
                        EXPECT_SOON(objects.Lookup("GUID", second, "Symbol") == "BR-2");
                        Answer("Dokonano modyfikacji danych!", "Nie");
                        editor.close();
                    });
}

/// Whoever has typed the elements of a drawing clicks one after another, to add what it consists of.
TEST_F(TConstructionStory, ElementsStayWhereTheyWereTyped)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-101/2/1");
    TTestCard::With(
        [&] { Key(main, Qt::Key_F8); },
        [&](TEData &editor) {
            BeginDrawing(editor, "KA-07\nRuszt\n");
            Person.Expect([](QDialog &count) {
                TTestUser::Type(count, "3");
                TTestUser::Press(count, "OK");
            });
            TTestUser::Press(editor, "Dodaj Element");
            TTestUser::TurnTo(editor);
            for (const char *const symbol : {"Z-1", "M-1", "A-1"}) {
                TTestClerk::Keys(editor, symbol);
                Key(editor, Qt::Key_Down, Qt::ControlModifier);
            }
            auto &lists = *editor.findChild<TFRTOBEdit *>();
            const QList<TGridList *> views = lists.findChildren<TGridList *>();
            const TDataSet &rows = *(*std::ranges::find_if(views, [](const TGridList *view) {
                                        return view->Model()->HasBranches();
                                    }))->DataSet();
            const auto elements = [&] {
                QStringList symbols;
                for (int row = 0; row < rows.RecordCount(); ++row)
                    symbols += rows.ValueAt(row, rows["Symbol"]).toString();
                return symbols.filter(QRegularExpression("^[ZMA]-1$")).join(' ');
            };
            EXPECT_EQ(elements(), "Z-1 M-1 A-1");
            EXPECT_TRUE(lists.LocateObject(editor.Shell()->GetDataSet()->Lookup("Symbol", "Z-1", "GUID").toString()));
            lists.FocusActive();
            Key(editor, Qt::Key_Insert);
            WaitForErrors();
            EXPECT_EQ(elements(), "Z-1 M-1 A-1");
            Answer("Dokonano modyfikacji danych!", "Nie");
            editor.close();
        });
}

TEST_F(TConstructionStory, ADetailIsFoundAndDeleted)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-101/1/3");
    const QString lintel = Hall(5020501);
    SqlWork->ExecSQL({"UPDATE pr_tob SET Symbol = 'NADPR' WHERE GUID = ?", lintel});
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID = ?", lintel});
    SqlWork->ExecSQL({"UPDATE pr_tob SET Status_Tob = 0, Status_Top = 0, GUID_serii = '' WHERE GUID = ?", lintel});
    TTestCard::With([&] { Key(main, Qt::Key_F8); },
                    [&](TEData &editor) {
                        ExpectUsable(editor);
                        Key(editor, Qt::Key_F3);
                        TTestClerk::Keys(editor, "NADPR");
                        WaitForPause(editor);
                        TTestClerk::Keys(editor, "\n");
                        EXPECT_SOON(editor.focusWidget()->objectName() == "Nr_Poz");
                        Answer("Czy usunąć ten element?", "Tak");
                        Key(editor, Qt::Key_D, Qt::ControlModifier);
                        TTestUser::TurnTo(editor);
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(Saved(lintel, "GUID"), "");
}

TEST_F(TConstructionStory, BehindADetailWithAnotherNumberComesTheOneThatFollowedIt)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-101/1/1");
    TTestCard::With([&] { Key(main, Qt::Key_F8); },
                    [&](TEData &editor) {
                        WaitForErrors(); // it goes to its first object
                        const TDataSet &objects = *editor.Shell()->GetDataSet();
                        const QVariant element = objects.Lookup("Symbol", "S-2", "GUID");
                        const auto pieces = [&](const char *number) {
                            return objects.Lookup("ParentGUID;Nr_Poz", QVariantList{element, number}, "Ilosc").toInt();
                        };
                        auto &lists = *editor.findChild<TFRTOBEdit *>();
                        ASSERT_TRUE(lists.LocateObject(
                            objects.Lookup("ParentGUID;Nr_Poz", QVariantList{element, "11"}, "GUID").toString()));
                        WaitForErrors();
                        editor.findChild<TFormView *>()->GoTo("Nr_Poz");
                        TTestClerk::Keys(editor, "21\n");
                        EXPECT_SOON(pieces("21") > 0); // and it is the last one
                        TTestClerk::Keys(editor, "2");
                        Key(editor, Qt::Key_Down, Qt::ControlModifier);
                        TTestClerk::Keys(editor, "\n7\n"); // past its number, with which she had begun
                        EXPECT_SOON(pieces("21") == 2 && pieces("12") == 7);
                        Answer("Dokonano modyfikacji danych!", "Nie");
                        editor.close();
                    });
}

TEST_F(TConstructionStory, OneKeyLeadsFromElementToElementInTheSameField)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-101/2/1");
    TTestCard::With([&] { Key(main, Qt::Key_F8); },
                    [&](TEData &editor) {
                        BeginDrawing(editor, "KA-08\nRuszt\n");
                        Person.Expect([](QDialog &count) {
                            TTestUser::Type(count, "3");
                            TTestUser::Press(count, "OK");
                        });
                        TTestUser::Press(editor, "Dodaj Element");
                        TTestUser::TurnTo(editor);
                        TTestClerk::Keys(editor, "\n\n");
                        for (const char *const pieces : {"8", "9", "5", "6"}) { // one more than there are
                            TTestClerk::Keys(editor, pieces);
                            Key(editor, Qt::Key_Down, Qt::ControlModifier);
                        }
                        const TDataSet &objects = *editor.Shell()->GetDataSet();
                        QStringList typed;
                        for (int row = 0; row < objects.RecordCount(); ++row)
                            if (objects.ValueAt(row, objects["Def_Obj"]) == int(tobElement))
                                typed += objects.DisplayTextAt(row, objects["Ilosc"]);
                        EXPECT_EQ(typed.mid(typed.size() - 3).join(' '), "8 9 5");
                        Answer("Dokonano modyfikacji danych!", "Nie");
                        editor.close();
                    });
}

/// Other cards ask there whether to save.
TEST_F(TConstructionStory, EnterBehindNextLeadsToNoOtherField)
{
    TTestCard::With(
        [] { DBPlacesTOB()->ModifyItem(SqlWork->GetValue("SELECT GUID FROM pr_tob WHERE Symbol = 'S-1'"), omEdit); },
        [&](TEData &editor) {
            editor.findChild<TFormView *>()->GoTo("Ilosc");
            for (const QKeyCombination key : std::initializer_list<QKeyCombination>{
                     Qt::Key_8, Qt::CTRL | Qt::Key_Down, Qt::Key_Return, Qt::Key_9, Qt::Key_Tab})
                QTest::keyClick(editor.windowHandle(), key.key(), key.keyboardModifiers());
            const TDataSet &objects = *editor.Shell()->GetDataSet();
            EXPECT_EQ(objects.Lookup("Symbol", "S-1", "Ilosc").value<TDecimal>(), 8);
            EXPECT_EQ(objects.Lookup("Symbol", "S-2", "Ilosc").value<TDecimal>(), 9);
            Answer("Dokonano modyfikacji danych!", "Nie");
            editor.close();
        });
}

TEST_F(TConstructionStory, OneChangedFieldCanBeUndoneAndIsAskedAbout)
{
    static const TSetting<bool> allowances("Tesmar", "Only_TEST_AR", false);
    allowances.Set(true);
    TTestMain main;
    TTestCard::With([&] { TPlaces::Place(siTOB)->ModifyItem(Hall(5010102), omEdit); },
                    [&](TEData &editor) {
                        ExpectUsable(editor);
                        Key(editor, Qt::Key_F2);
                        TTestClerk::Keys(editor, "\n\n999\n");
                        EXPECT_TRUE(editor.HasChanges());
                        WaitForPause(editor);
                        TTestUser::Press(editor, "Cofnij zmiany");
                        EXPECT_FALSE(editor.HasChanges());
                        // A value that is refused keeps him at its object.
                        TTestCard::Enter(editor, "naddatek_minX", "Blacha");
                        auto &tree = *editor.findChild<TGridList *>();
                        const int object = tree.DataSet()->RecNo();
                        Answer("to nie ilość", "OK");
                        QTest::mouseClick(tree.viewport(), Qt::LeftButton, {},
                                          tree.visualRect(tree.Model()->index(0, 0)).center());
                        EXPECT_EQ(tree.DataSet()->RecNo(), object);
                        WaitForPause(editor);
                        TTestUser::Press(editor, "Cofnij zmiany");
                        // Also what stands in a field that he hasn't left.
                        Key(editor, Qt::Key_F2);
                        TTestClerk::Keys(editor, "\n\n888");
                        WaitForPause(editor);
                        TTestUser::Press(editor, "Cofnij zmiany");
                        EXPECT_FALSE(editor.HasChanges());

                        TTestCard::Enter(editor, "naddatek_minX", "5");
                        TTestClerk::Keys(editor, "\n");
                        TTestUser::TakePicture(editor);
                        Answer("Czy chcesz", "Tak");
                        Key(editor, Qt::Key_Escape);
                    });
    allowances.Set(false);
    EXPECT_EQ(Saved(Hall(5010102), "Wymiar_X, naddatek_maxX"), "0.3 0.005");
}

class TConstructionReader : public TTestConstruction
{
protected:
    TConstructionReader() : TTestConstruction("biuro") {}
};

TEST_F(TConstructionReader, TheOfficeLooksButChangesNothing)
{
    TTestMain main;
    const QString purlin = Hall(5010101), before = Saved(purlin, "Nr_Poz, alocaltime");
    Person.Expect([](QDialog &onlyReading) { TTestUser::Press(onlyReading, "OK"); });
    TTestCard::With([&] { TPlaces::Place(siTOB)->ModifyItem(purlin, omEdit); },
                    [&](TEData &editor) {
                        WaitForPause(editor);
                        TTestUser::Key(editor, Qt::Key_Insert);
                        TTestUser::Key(editor, Qt::Key_D, Qt::ControlModifier);
                        TTestCard::Enter(editor, "Nr_Poz", "7");
                        EXPECT_FALSE(editor.HasChanges());
                        TTestUser::TakePicture(editor);
                        TTestUser::Key(editor, Qt::Key_Escape);
                    });
    EXPECT_EQ(Saved(purlin, "Nr_Poz, alocaltime"), before);
}

TEST_F(TConstructionStory, ElementsDraggedTogetherAreAskedAboutOnce)
{
    TTestCard::With([&] { DBPlacesTOB()->EditTOBTree(SubOrder("P-101/1/1"), Hall(3010000)); },
                    [&](TEData &editor) {
                        auto &tree = *editor.findChild<TFRTOB *>();
                        QWidget &rows = *tree.GL()->viewport();
                        const auto placeOf = [&](int object) {
                            EXPECT_TRUE(tree.LocateKey(Hall(object), true));
                            return tree.GL()->visualRect(tree.GL()->currentIndex()).center();
                        };
                        const QPoint first = placeOf(3010100), second = placeOf(3010200), drawing = placeOf(3010000);
                        QTest::mouseClick(&rows, Qt::LeftButton, {}, first);
                        QTest::mouseClick(&rows, Qt::LeftButton, Qt::ControlModifier, second);
                        Answer("Przeciągnięte obiekty: 2", "OK");
                        QTest::mousePress(&rows, Qt::LeftButton, {}, second);
                        QMouseEvent move(QEvent::MouseMove, drawing, rows.mapToGlobal(drawing), Qt::NoButton,
                                         Qt::LeftButton, {});
                        QCoreApplication::sendEvent(&rows, &move);
                        QTest::mouseRelease(&rows, Qt::LeftButton, {}, drawing);
                        EXPECT_SOON(editor.isActiveWindow() && tree.GetDataSet()->RecordCount() > 100);
                        Answer("Uwaga powtórzone symbole obiektów!", "OK");
                        Answer("Powtórzone symbole obiektów", "Anuluj");
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Symbol ORDER BY idn) FROM pr_tob WHERE ParentGUID = ? AND "
                                       "Symbol IN ('S-1', 'S-2')",
                                       Hall(3010000)}),
              "S-1,S-2,S-1,S-2");
}

TEST_F(TConstructionStory, ATechnologistGivesADrawingHisRemarks)
{
    TTestMain main{AppCenter->Find(siTOP)->NewWindow()};
    EXPECT_EQ(DoubleKeys(main).join(' '), "");
    Choose(main, "P-101/1/2");
    Key(main, Qt::Key_Down);
    TTestCard::With([&] { Key(main, Qt::Key_F8); },
                    [&](TEData &editor) {
                        ExpectUsable(editor);
                        TTestCard::Enter(editor, "uwagi_techn", "Montaż próbny");
                        TTestUser::TakePicture(editor);
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(Saved(Hall(4010000), "uwagi_techn"), "Montaż próbny");
}

TEST_F(TConstructionStory, AnOrderChosenOnceMoreKeepsItsBranchesClosed)
{
    TTestMain main{AppCenter->Find(siTOP)->NewWindow()};
    const auto countLines = [&] {
        Choose(main, "P-101/1/3");
        for (const TGridList *const list : main.findChildren<TGridList *>())
            if (list->DataSet() == TPlaces::Shell(siTOP).GetDataSet())
                return list->Model()->rowCount();
        return 0;
    };
    const int lines = countLines();
    EXPECT_EQ(countLines(), lines);
}

TEST_F(TConstructionStory, TheTechnologyOpensAtTheOrderThatWasChosenLast)
{
    TFormMerge *const technology = AppCenter->Find(siTOP)->NewWindow();
    TTestMain main{technology};
    Choose(main, "P-101/1/2");
    main.MergeChild(AppCenter->Find(siTOB)->NewWindow());
    Choose(main, "P-101/1/3");
    main.MergeChild(technology);
    EXPECT_EQ(TPlaces::Shell(siTOP)["Case_GUID"]->AsString(), SubOrder("P-101/1/3"));
}

TEST_F(TConstructionStory, ADrawingGetsItsTechnologistAndIsPutOnHold)
{
    TTestMain main{AppCenter->Find(siTOP)->NewWindow()};
    Choose(main, "P-101/1/3");
    Key(main, Qt::Key_Down);
    Pick("zcwik");
    Command(main, "Technolog opracowujący rysunek");
    Pick("Wstrzymany");
    Command(main, "Zmień wyróżnik dokumentu");
    EXPECT_EQ(TPlaces::Shell(siTOP)["osobastr"]->AsString().trimmed(), "Ćwik Żaneta");
    EXPECT_EQ(Saved(Hall(5010401), "znacznik_tob"), "2");
}

class TConstructionAdmin : public TConstructionStory
{
protected:
    TConstructionAdmin() : TConstructionStory("admin") {}
};

TEST_F(TConstructionAdmin, ADrawingIsAddedAndDeletedFromTheMainWindow)
{
    TTestMain main{AppCenter->Find(siTOB)->NewWindow()};
    Choose(main, "P-099/1/1");
    std::optional<TTestClerk::Next<TETOBEdit>> typing;
    Person.Expect([&](QDialog &howMany) {
        TTestUser::Press(howMany, "OK");
        typing.emplace([](TETOBEdit &editor) {
            TTestClerk::Keys(editor, "W-01\n");
            TTestCard::Save(editor);
        });
    });
    Key(main, Qt::Key_N, Qt::ControlModifier);
    const TClientDataSetBrowseShell &tree = TPlaces::Shell(siTOB);
    ASSERT_EQ(tree["Symbol"]->AsString(), "W-01");
    const QString drawing = tree.KeyValueAsString();
    Answer("usunąć", "Tak");
    Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(Saved(drawing, "GUID"), "");
    EXPECT_EQ(tree.GetDataSet()->RecordCount(), 1);
}

} // namespace
