#include "framework/grids/TSrchEdit.h"

#include "framework/data/JDB.h"
#include "framework/grids/TESearchIncr.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestUser.h"
#include "support/Waits.h"
#include <QVariantList>
#include <QtTest/QTest>

namespace {

struct TSrchEdit : testing::Test
{
    TSrchEdit()
    {
        CreateDataSetField<TStringField>(&Persons, "nazwisko");
        CreateDataSetField<TIntegerField>(&Persons, "numer");
        Persons.CreateDataSet();
        for (const char *const name : {"Lis", "Żak", "Kowalczyk", "Kowalski", "Ądam"}) {
            Persons.Append();
            Persons.SetFieldValues("nazwisko;numer", QVariantList{name, 10 * Persons.RecordCount()});
            Persons.Post();
        }
        Persons.SetIndexFieldNames("nazwisko");
        TTestUser::TurnTo(Window);
        Edit->setFocus();
    }
    /// What stands there after a pause, the proposed part in brackets, and the person found.
    QString After(const char *typed)
    {
        QTest::keyClicks(Edit, typed);
        WaitForPause(*Search);
        return Shown();
    }
    QString Shown() const
    {
        const QString text = Edit->text();
        const int start = Edit->hasSelectedText() ? Edit->selectionStart() : int(text.size());
        return text.left(start) + u'[' + text.mid(start) + "] " + Persons["nazwisko"]->AsString();
    }

    TClientDataSet Persons;
    TDataSource Source{nullptr, &Persons};
    QWidget Window;
    QLineEdit *const Edit = new QLineEdit(&Window);
    ::TSrchEdit *const Search = new ::TSrchEdit(Edit, &Source);
};

TEST_F(TSrchEdit, ProposesTheRest)
{
    EXPECT_EQ(After("kow"), "Kow[alczyk] Kowalczyk");
    EXPECT_EQ(After("als"), "Kowals[ki] Kowalski");
    QTest::keyClick(Edit, Qt::Key_Backspace);
    QTest::keyClick(Edit, Qt::Key_Backspace);
    EXPECT_EQ(After(""), "Kowal[] Kowalski");
    EXPECT_EQ(After("x"), "Kowalx[] Kowalski");
    EXPECT_NE(Edit->palette().base(), Window.palette().base());
    Persons.Last();
    EXPECT_EQ(Shown(), "[Żak] Żak");
    EXPECT_EQ(Edit->palette().base(), Window.palette().base());
    EXPECT_EQ(After("l"), "L[is] Lis");

    Search->CaseSensitive = true;
    Edit->selectAll();
    EXPECT_EQ(After("k"), "k[] Lis");
}

TEST_F(TSrchEdit, FindsNumbersByTheirDigits)
{
    Search->SrchFieldName = "numer;nazwisko";
    EXPECT_EQ(After("3"), "3[0] Kowalczyk");
    Edit->selectAll();
    EXPECT_EQ(After("x"), "x[] Kowalczyk");
}

TEST_F(TSrchEdit, ServesTheSearchDialog)
{
    TTestUser user;
    user.Expect([this](QDialog &dialog) {
        EXPECT_SOON(Persons["nazwisko"]->AsString() == "Kowalczyk");
        TTestUser::TakePicture(dialog);
        QTest::keyClicks(dialog.focusWidget(), "owals");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ExecuteSearchIncr(&Persons, {}, "k"));
    EXPECT_EQ(Persons["nazwisko"]->AsString(), "Kowalski");
    Persons.First();
    user.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "owals"); // before the first letter was looked for
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ExecuteSearchIncr(&Persons, {}, "k"));
    EXPECT_EQ(Persons["nazwisko"]->AsString(), "Kowalski");
    user.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(ExecuteSearchIncr(&Persons, {}, "ż"));
    EXPECT_EQ(Persons["nazwisko"]->AsString(), "Kowalski");
}

} // namespace
