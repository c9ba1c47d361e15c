#include "framework/forms/StandardActions.h"

#include <QtTest/QTest>

#include "framework/data/JDB.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestKeys.h"
#include "support/TTestUser.h"

namespace {

/// Steel in a list, with a field for remarks above it.
class TWindow : public TPersistForm
{
public:
    TWindow() : TPersistForm("Stal")
    {
        CreateDataSetField<TStringField>(&Rows, "nazwa")->SetSize(40);
        Rows.CreateDataSet();
        for (const char *const name : {"Kątownik", "Kowadło", "Pręt", "Okowy"})
            Rows.Append(), Rows["nazwa"]->SetValue(QString::fromUtf8(name)), Rows.Post();
        Rows.First();
        Source.SetDataSet(&Rows);
        Grid->SetDataSource(&Source);
        auto *const central = new QWidget;
        auto *const column = new QVBoxLayout(central);
        column->addWidget(Remarks);
        column->addWidget(Grid);
        setCentralWidget(central);
        for (const TDBGUIType type : {gtEditCopy, gtEditPaste, gtEditSelectAll, gtCheck, gtSortAZ})
            StandardAction(this, type);
        FindAction(this);
        FindNextAction(this);
    }

    bool IsEnabled(TDBGUIType type)
    {
        auto *const action = static_cast<TActionCore *>(StandardAction(this, type));
        action->Refresh();
        return action->isEnabled();
    }

    TClientDataSet Rows;
    TDataSource Source;
    QLineEdit *Remarks = new QLineEdit;
    TGridList *Grid = new TGridList;
};

class StandardActions : public testing::Test
{
protected:
    StandardActions() { TTestUser::TurnTo(Window); }

    QString Row() const { return Window.Rows["nazwa"]->AsString(); }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
    TWindow Window;
};

} // namespace

TEST_F(StandardActions, StayAsTheyAreWhileTheUserIsInAMenu)
{
    Window.Grid->setFocus();
    EXPECT_TRUE(Window.IsEnabled(gtEditCopy));
    QMenu menu(&Window);
    menu.addAction(StandardAction(&Window, gtEditCopy));
    menu.popup({});
    QTest::keyClick(&menu, Qt::Key_Down);
    ASSERT_TRUE(menu.hasFocus());
    EXPECT_TRUE(Window.IsEnabled(gtEditCopy));
    EXPECT_TRUE(Window.IsEnabled(gtSortAZ));
}

TEST_F(StandardActions, GoWhereTheFocusIs)
{
    Window.Remarks->setFocus();
    Window.Remarks->setText("pilne");
    EXPECT_FALSE(Window.IsEnabled(gtEditCopy)) << "nothing is selected";
    EXPECT_FALSE(Window.IsEnabled(gtSortAZ)) << "the list is not asked while somebody writes elsewhere";
    Window.Remarks->selectAll();
    EXPECT_TRUE(Window.IsEnabled(gtEditCopy));
    StandardAction(&Window, gtEditCopy)->trigger();
    EXPECT_EQ("pilne", QGuiApplication::clipboard()->text());
    Window.Remarks->clear();
    EXPECT_TRUE(Window.IsEnabled(gtEditPaste));
    StandardAction(&Window, gtEditPaste)->trigger();
    EXPECT_EQ("pilne", Window.Remarks->text());

    Window.Grid->setFocus();
    EXPECT_TRUE(Window.IsEnabled(gtSortAZ));
    EXPECT_FALSE(Window.IsEnabled(gtCheck)) << "this list has no check marks";
    TTestUser::Key(Window, Qt::Key_C, Qt::ControlModifier);
    EXPECT_TRUE(QGuiApplication::clipboard()->text().contains("Kątownik"));
    EXPECT_EQ(QStringList(), DoubleKeys(Window));
}

TEST_F(StandardActions, FindsOneRowAfterAnotherAndSaysWhenThereIsNone)
{
    Window.Grid->setFocus();
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "kow");
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Key(Window, Qt::Key_F, Qt::ControlModifier);
    TTestUser::TurnTo(Window);
    EXPECT_EQ("Kowadło", Row());
    TTestUser::Key(Window, Qt::Key_F3);
    EXPECT_EQ("Okowy", Row()) << "in the middle of a word";
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Nie znaleziono tekstu: \"kow\""));
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Key(Window, Qt::Key_F3);
    EXPECT_EQ("Okowy", Row()) << "who finds nothing more stays where he is";
    TTestUser::Key(Window, Qt::Key_F3);
    EXPECT_EQ("Kowadło", Row()) << "and begins anew";

    TTestUser::TurnTo(Window);
    // The same keys look through what is being written.
    Window.Remarks->setText("Kowalski bierze kowadło");
    Window.Remarks->setFocus();
    Window.Remarks->home(false);
    TTestUser::Key(Window, Qt::Key_F3);
    TTestUser::Key(Window, Qt::Key_F3);
    EXPECT_EQ(16, Window.Remarks->selectionStart());
}

TEST_F(StandardActions, AKeyMeansWhatItDoesInThePartThatIsInUse)
{
    QStringList done;
    new TActionCore(&Window, {.Key = "F8", .Execute = [&] { done += "window"; }});
    auto *const ofPart = new TActionCore(Window.Remarks, {.Key = "F8", .Execute = [&] { done += "part"; }});
    ofPart->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    for (QWidget *const part : {static_cast<QWidget *>(Window.Grid), static_cast<QWidget *>(Window.Remarks)})
        for (int press = 0; press < 2; ++press) {
            part->setFocus();
            QTest::keyClick(part, Qt::Key_F8);
        }
    EXPECT_EQ(done, QStringList({"window", "window", "part", "part"}));
}
