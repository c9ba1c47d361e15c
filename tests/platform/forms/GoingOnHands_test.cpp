// Where hands go on that look at the paper: down a column, behind a refused value, behind the last field.

#include <QMainWindow>
#include <QMenuBar>
#include <QShortcut>
#include <QToolTip>

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/Later.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QVariantList>
#include <QtTest/QTest>

namespace {

/// What a parcel holds, and how heavy it is.
class TGoingOnHands : public testing::TestWithParam<int> // the pause
{
protected:
    TGoingOnHands()
    {
        for (TClientDataSet *const rows : {&Elements, &Packed})
            for (const auto &[field, name] : {std::pair<TField *, const char *>{new TStringField, "symbol"},
                                              {new TIntegerField, "gotowe"},
                                              {new TFMTBCDField, "ilosc"}}) {
                field->SetFieldName(name);
                field->SetDataSet(rows);
            }
        Elements.CreateDataSet();
        Packed.CreateDataSet();
        for (const auto &[symbol, pieces] : {std::pair("S-1", 1), {"S-2", 5}, {"S-3", 9}})
            Add(Elements, symbol, pieces), Add(Packed, symbol, pieces);
        View.reset(new ::TFormView(Form{
            Grid(&Source, {Lookup("symbol", "Symbol", {&Elements, "symbol", "symbol"}), Field("ilosc", "Ilość")})}));
        QObject::connect(View.get(), &::TFormView::Finished, View.get(), &::TFormView::StayInRecord);
        View->EnterMovesOn = true;
        Table = View->findChild<TDBGridMT *>();
        View->resize(600, 400);
        TTestUser::TurnTo(*View);
    }

    /// The fields of a row, below the list through which one goes from there.
    struct TCard : ::TFormView
    {
        TCard(TDataSource &rows, const TFormElement &first, const TFormElement &second)
            : ::TFormView(Form{Grid(&rows, {Field("ilosc")}).ReadOnly(), first, second}, nullptr, ValuesOf(&rows))
        {
            resize(600, 400);
            TTestUser::TurnTo(*this);
        }
    };

    static void Add(TClientDataSet &rows, const char *symbol, int pieces)
    {
        rows.Append();
        rows.SetFieldValues("symbol;ilosc", QVariantList{symbol, pieces});
        rows.Post();
    }

    /// What stands there when he has typed the first record anew and then pressed these keys; "=2" types a text.
    std::string BehindTheFirst(::TFormView &form, const QStringList &keys)
    {
        form.BeginSeries();
        Packed.First();
        Hands.Click(*form.ControlOf("symbol")).Type("A").Key("Tab").Type("1").Key("ctrl+Down");
        for (const QString &key : keys)
            key.startsWith(u'=') ? Hands.Type(key.mid(1)) : Hands.Key(qPrintable(key));
        Hands.Key("Tab").Go();
        return Content();
    }

    TTestHands &Click(const char *field, int row)
    {
        return Hands.Click(*Table->viewport(),
                           Table->visualRect(Table->Model()->index(row - 1, Table->Model()->ColumnOf(field))).center());
    }

    std::string Content() const
    {
        QStringList texts;
        for (int row = 0; row < Packed.RecordCount(); ++row)
            texts += Packed.DisplayTextAt(row, Packed["symbol"]) + ' ' + Packed.DisplayTextAt(row, Packed["ilosc"]);
        texts.sort();
        return texts.join(", ").toStdString();
    }

    TClientDataSet Elements, Packed;
    TDataSource Source{nullptr, &Packed};
    std::unique_ptr<::TFormView> View;
    TDBGridMT *Table = nullptr;
    TTestHands Hands{GetParam()};
};

TEST_P(TGoingOnHands, DownFromTheRowAddedLast)
{
    Packed.SetIndexFieldNames("ilosc");
    Add(Packed, "S-4", 6);
    Click("ilosc", 3).Type("3").Key("Return").Type("7").Key("Up").Go();
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 7, S-4 3");
}

TEST_P(TGoingOnHands, BehindAColumnTypedDownARowBeginsWithItsFirstCell)
{
    Click("ilosc", 1).Type("2").Key("Return").Type("3").Key("Return").Type("8").Key("Return").Key("Up").Type("4").Go();
    Hands.Key("Return").Type("S-1").Key("Tab").Type("7").Key("Return").Go();
    Click("ilosc", 3).Type("5").Key("Return").Type("6").Key("Return").Type("S-2").Key("Tab").Type("9");
    Hands.Key("Return").Key("Escape").Go();
    EXPECT_EQ(Content(), "S-1 2, S-1 6, S-2 3, S-2 9, S-3 5");
}

TEST_P(TGoingOnHands, EnterBehindDownTakesTheValueOnce)
{
    Click("symbol", 1).Type("S-2").Key("Down").Key("Return").Type("7").Key("Return").Go();
    EXPECT_EQ(Content(), "S-2 5, S-2 7, S-3 9");
    Click("symbol", 2).Type("S-1").Key("Down").Type("8").Key("Return").Go();
    EXPECT_EQ(Content(), "S-1 8, S-2 7, S-3 9");
}

TEST_P(TGoingOnHands, DownFromATextThatAlsoHasAList)
{
    ::TFormView list(
        Form{Grid(&Source, {Field("ilosc", "Ilość").As(ekCombo).Choices({{5, "5"}, {15, "15"}, {20, "20"}})})});
    Table = list.findChild<TDBGridMT *>();
    list.resize(600, 400);
    TTestUser::TurnTo(list);
    Click("ilosc", 1).Type("2").Key("Down").Type("7").Key("Return").Go();
    EXPECT_EQ(Content(), "S-1 2, S-2 7, S-3 9");
}

/// As behind any other value: only what the row begins with is what it is about.
TEST_P(TGoingOnHands, DownFromALookUpInTheMiddleOfARowBeginsTheNext)
{
    ::TFormView steps(Form{
        Grid(&Source, {Field("ilosc"), Lookup("symbol", "Symbol", {&Elements, "symbol", "symbol"}), Field("gotowe")})});
    steps.resize(600, 400);
    TTestUser::TurnTo(steps);
    Table = steps.findChild<TDBGridMT *>();
    Click("ilosc", 3).Key("Down").Type("4").Key("Return").Type("S-2").Key("Down").Type("6").Key("Return").Go();
    EXPECT_EQ(Content(), " 6, S-1 1, S-2 4, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, ARefusedNameSaysWhyAtOnce)
{
    Click("symbol", 1).Type("Beton").Key("Return").Go();
    EXPECT_TRUE(TTestUser::Sees(*View, "„Beton” nie ma na liście."));
    Hands.Key("Escape").Go();
    EXPECT_FALSE(TTestUser::Sees(*View, "nie ma na liście"));
}

TEST_P(TGoingOnHands, ANameThatMeansNoneIsLeftBehindByNoKey)
{
    for (const char *const name : {"-", "Beton"})
        for (const char *const key : {"Tab", "Up", "Return"}) {
            Click("symbol", 2).Type(name).Key(key).Type("S-3").Key("Return").Go();
            Hands.Key("Escape").Key("Escape").Go();
            EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 9") << name << key;
        }
}

TEST_P(TGoingOnHands, RightBehindATypedTextLeadsToTheNextCell)
{
    ::TFormView form(Form{Grid(&Source, {Field("symbol"), Field("ilosc")})});
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    const auto &table = *form.findChild<TDBGridMT *>();
    Hands.Click(*table.viewport(), table.visualRect(table.Model()->index(0, 0)).center());
    Hands.Type("A3").Key("Left").Type("5").Key("Right").Key("Right").Key("Down");
    Hands.Type("B").Key("Right").Type("8").Key("Return").Type("C").Key("Right").Type("7").Key("Return").Go();
    EXPECT_EQ(Content(), " , A53 1, B 8, C 7") << "another one follows";
    Hands.Click(*table.viewport(), table.visualRect(table.Model()->index(1, 0)).center()).Key("F2").Type("D");
    Hands.Key("Right").Type("4").Key("Return").Go();
    EXPECT_EQ(Content(), "A53 1, C 7, D 4") << "also where the whole text is typed anew";
}

TEST_P(TGoingOnHands, BehindTheLastRowNothingIsReplaced)
{
    Table->DisableDownKeyAppend = true;
    Click("ilosc", 3).Key("Left").Key("Right").Type("8").Key("Return").Type("4").Key("Return").Go();
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 8");
}

TEST_P(TGoingOnHands, WhatWentNowhereBeforeACommandStandsOnTheMainWindow)
{
    const TShownMain main;
    TTestUser::TurnTo(*View);
    Table->DisableDownKeyAppend = true;
    Click("ilosc", 3).Type("8").Key("Return").Type("4").Key("Return").Type("7,5").Key("ctrl+F10").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 4; 7,5"));
    QLineEdit password(View.get());
    password.setEchoMode(QLineEdit::Password);
    Click("ilosc", 3).Type("8").Key("Return").Type("5").Key("ctrl+F10").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 5")) << "it stands on another page";
    password.show();
    Click("ilosc", 3).Type("9").Key("Return").Type("tajne").Key("ctrl+F10").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: …"));
    EXPECT_FALSE(TTestUser::Sees(main, "tajne"));
    Hands.Click(main).Go();
    EXPECT_SOON(!TTestUser::Sees(main, "nie wpisano"));
}

TEST_P(TGoingOnHands, WhatIsTypedOnAButtonStandsThereToo)
{
    const TShownMain main;
    QDialog dialog;
    auto *const button = new QPushButton("Zakończ", &dialog);
    TTestUser::TurnTo(dialog);
    button->setFocus();
    Hands.Type("Prezes").Wait(1500).Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: Prezes"));
    Hands.Click(main).Go();
}

TEST_P(TGoingOnHands, WhatWentNowhereStandsThereAlsoBehindAKeyToTheNextRecordOrRow)
{
    const TShownMain main;
    ::TFormView form(Form{Grid(&Source, {Field("symbol").ReadOnly(), Field("ilosc")})});
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    Table = form.findChild<TDBGridMT *>();
    Click("ilosc", 1).Go();
    const QShortcut next(QKeySequence("Ctrl+Down"), &form, [&] { Table->HoldTyping("Wskaż wiersz."); });
    Hands.Key("ctrl+Down").Type("0,74").Key("ctrl+Down").Type("0,76").Key("ctrl+Down").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 0,74"));
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 0,76"));
    Click("symbol", 1).Type("U11").Key("Down").Type("V11").Key("ctrl+F10").Type("W11").Key("Escape").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: U11"));
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: V11"));
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: W11"));
    Click("ilosc", 1).Key("ctrl+Down").Type("X11").Key("Return").Type("12").Key("Return").Key("Left").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: X11; 12"));
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, WhatIsTypedBehindARefusedValueStandsThereToo)
{
    const TShownMain main;
    TTestUser::TurnTo(*View);
    Click("symbol", 1).Type("S-O").Key("Return").Type("2,4").Key("Down").Type("S-3").Key("Return").Type("7").Go();
    Hands.Key("ctrl+F9").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 2,4; S-3; 7"));
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, ANewRowTakesWhatIsTypedHoweverOneCameThere)
{
    Packed.Append();
    Table->setFocus();
    Table->BeginRow();
    Hands.Key("Down").Type("S-2").Key("Return").Type("4").Key("Return").Go();
    EXPECT_EQ(Content(), " , S-1 1, S-2 4, S-2 5, S-3 9") << "another one follows";
}

TEST_P(TGoingOnHands, FromAFieldToThatOfTheNextRow)
{
    ::TFormView form(Form{Grid(&Source, {Field("symbol"), Field("ilosc")}).ReadOnly(), Field("ilosc", "Ilość:")},
                     nullptr, ValuesOf(&Source));
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("3").Key("ctrl+Down").Type("4").Key("ctrl+Up").Type("2").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 2, S-2 4, S-3 9");
}

TEST_P(TGoingOnHands, WhoTurnsRoundWithAnotherFieldGoesOnWithIt)
{
    TCard form(Source, Field("ilosc", "&Ilość:"), Field("symbol", "Symbol:"));
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("3").Key("ctrl+Down").Type("4").Key("ctrl+Down").Type("7");
    Hands.Key("Tab").Type("C").Key("ctrl+Up").Type("B").Key("ctrl+Up").Type("A").Key("Tab").Go();
    EXPECT_EQ(Content(), "A 3, B 4, C 7");

    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("1").Key("ctrl+Down").Type("2").Key("ctrl+Down").Type("3");
    Hands.Key("Tab").Type("F").Key("ctrl+Up").Key("ctrl+Up").Type("D").Key("Tab").Go();
    EXPECT_EQ(Content(), "B 2, D 1, F 3") << "one is passed over";

    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("4").Key("Tab").Type("G").Key("ctrl+Down").Type("5");
    Hands.Key("ctrl+Up").Type("H").Key("Tab").Go();
    EXPECT_EQ(Content(), "B 5, F 3, H 4") << "he mends what he has typed last there";

    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("6").Key("Tab").Type("G").Key("ctrl+Down").Key("alt+i").Type("7");
    Hands.Key("ctrl+Up").Type("8").Key("Tab").Go();
    EXPECT_EQ(Content(), "B 7, F 3, G 8") << "he has said which";
}

TEST_P(TGoingOnHands, ARecordThatIsPassedOverOnBothWaysChangesNothing)
{
    Add(Packed, "S-4", 11);
    TCard form(Source, Field("ilosc", "&Ilość:"), Field("symbol", "Symbol:"));
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("6").Key("ctrl+Down").Key("ctrl+Down").Type("8").Key("ctrl+Down");
    Hands.Type("9").Key("Tab").Type("M").Key("ctrl+Up").Type("L").Key("ctrl+Up").Key("ctrl+Up").Type("K").Key("Tab");
    Hands.Go();
    EXPECT_EQ(Content(), "K 6, L 8, M 9, S-2 5");

    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("1").Key("ctrl+Down").Key("ctrl+Down").Type("3");
    Hands.Key("Tab").Type("C").Key("ctrl+Up").Type("B").Key("ctrl+Up").Type("A").Key("Tab").Go();
    EXPECT_EQ(Content(), "A 1, B 5, C 3, M 9") << "or only on the first one";

    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("symbol")).Type("D").Key("ctrl+Down").Key("ctrl+Down").Type("F");
    Hands.Key("ctrl+Up").Key("ctrl+Up").Key("alt+i").Type("2").Key("ctrl+Down").Type("4").Key("ctrl+Down").Type("6");
    Hands.Key("Tab").Go();
    EXPECT_EQ(Content(), "B 4, D 2, F 6, M 9") << "and down once more";

    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("1").Key("Tab").Type("A").Key("ctrl+Down").Key("Tab").Type("B");
    Hands.Key("ctrl+Down").Key("ctrl+Down").Type("4").Key("Tab").Type("D").Key("Tab").Go();
    EXPECT_EQ(Content(), "A 1, B 4, D 4, F 6") << "and one where he has left the first value as it was";

    for (const auto &[key, typed] :
         {std::pair("alt+i", "N 11, O 2, P 13, R 14"), {"shift+Tab", "N 11, O 2, P 13, R 14"}}) {
        form.BeginSeries();
        Packed.First();
        Hands.Click(*form.ControlOf("ilosc")).Type("1").Key("ctrl+Down").Type("2").Key("ctrl+Down").Type("3");
        Hands.Key("ctrl+Down").Type("4").Key("Tab").Type("R").Key("ctrl+Up").Type("P").Key("ctrl+Up").Type("O");
        Hands.Key("ctrl+Up").Type("N").Key(key).Type("11").Key("ctrl+Down").Key("ctrl+Down").Type("13");
        Hands.Key("ctrl+Down").Type("14").Key("Tab").Go();
        EXPECT_EQ(Content(), typed) << "the third time, by " << key;
    }
}

TEST_P(TGoingOnHands, OneRecordThatIsTypedOtherwiseChangesNoOther)
{
    Add(Packed, "S-4", 11);
    TCard form(Source, Field("symbol", "Symbol:"), Field("ilosc", "&Ilość:"));
    for (const auto &[keys, typed] : std::initializer_list<std::pair<QStringList, const char *>>{
             {{"=B", "Tab", "=2", "ctrl+Up", "alt+i", "=8", "ctrl+Down", "ctrl+Down", "=C", "Tab", "=3"},
              "A 8, B 2, C 3, S-4 11"},
             {{"=B", "Tab", "=2", "ctrl+Down", "ctrl+Up", "ctrl+Up", "=9", "ctrl+Down", "ctrl+Down", "=C", "Tab", "=3"},
              "A 9, B 2, C 3, S-4 11"},
             {{"=B", "Tab", "=2", "ctrl+Down", "alt+i", "=7", "ctrl+Down", "=D", "Tab", "=4"},
              "A 1, B 2, C 7, S-4 11"}})
        EXPECT_EQ(BehindTheFirst(form, keys), typed);
    form.BeginSeries();
    Packed.First();
    Hands.Wait(500)
        .Click(*form.ControlOf("symbol"))
        .Key("Tab")
        .Type("5")
        .Key("ctrl+Down")
        .Type("E")
        .Key("Tab")
        .Type("6");
    Hands.Key("Tab").Go();
    EXPECT_EQ(Content(), "A 5, B 2, C 7, S-4 11") << "where that is the first one, he points to the next field";

    form.BeginSeries();
    Packed.First();
    Hands.Wait(500).Click(*form.ControlOf("symbol")).Type("A").Key("ctrl+Down").Type("B").Key("ctrl+Down");
    Hands.Key("alt+i").Type("3").Key("ctrl+Down").Type("8").Key("Tab").Wait(2500).Go();
    EXPECT_EQ(Content(), "A 5, B 2, C 3, S-4 11") << "the list goes on, or is another one";
    Hands.Key("alt+i").Type("9").Key("ctrl+Up").Key("Tab").Go();
    EXPECT_EQ(Content(), "A 5, B 2, C 3, S-4 9");
}

TEST_P(TGoingOnHands, WhoMendsTheRecordBeforeComesBackToTheFieldWhereHeWas)
{
    TCard form(Source, Field("symbol", "Symbol:"), Field("ilosc", "&Ilość:"));
    EXPECT_EQ(BehindTheFirst(form, {"=B", "Tab", "ctrl+Up", "shift+Tab", "=D", "ctrl+Down", "=2", "ctrl+Down", "=C"}),
              "B 2, C 9, D 1");
}

/// A text is no figure, with which the others begin: he goes on in the field that is marked.
TEST_P(TGoingOnHands, BehindFiguresATextIsForTheFieldThatHeHasTypedInLast)
{
    Add(Packed, "S-4", 11);
    TCard form(Source, Field("symbol", "&Symbol:"), Field("ilosc", "&Ilość:"));
    Packed.First();
    Hands.Wait(500).Click(*form.ControlOf("ilosc")).Type("6").Key("ctrl+Down").Type("7").Key("ctrl+Down");
    Hands.Key("alt+s").Type("C").Key("ctrl+Down").Type("D").Key("Tab").Go();
    EXPECT_EQ(Content(), "C 9, D 11, S-1 6, S-2 7");
    form.BeginSeries();
    Packed.First();
    Hands.Click(*form.ControlOf("symbol")).Type("A").Key("ctrl+Down").Type("B").Key("ctrl+Down");
    Hands.Key("alt+i").Type("8").Key("ctrl+Down").Go();
    EXPECT_FALSE(qobject_cast<QLineEdit *>(form.ControlOf("ilosc"))->hasSelectedText()) << "which may be for either";
}

/// All get both, or all others only this one: only he knows.
TEST_P(TGoingOnHands, WhereTheSecondRecordBeginsOtherwiseTheThirdWaitsForAField)
{
    Add(Packed, "S-4", 11);
    TCard form(Source, Field("symbol", "Symbol:"), Field("ilosc", "&Ilość:"));
    Packed.First();
    Hands.Wait(500).Click(*form.ControlOf("symbol")).Type("A").Key("Tab").Type("1").Key("ctrl+Down");
    Hands.Key("alt+i").Type("8").Key("Tab").Key("shift+Tab").Type("7"); // a slip says nothing
    Hands.Key("ctrl+Down").Type("4").Key("Tab").Wait(2500).Go();
    EXPECT_EQ(Content(), "A 1, S-2 7, S-3 9, S-4 11");
    Hands.Key("alt+i").Type("4").Key("ctrl+Down").Type("5").Key("Tab").Go();
    EXPECT_EQ(Content(), "A 1, S-2 7, S-3 4, S-4 5");
}

TEST_P(TGoingOnHands, WhoTurnsToAFieldThereGoesOnFromIt)
{
    TCard form(Source, Field("symbol", "&Symbol:"), Field("ilosc", "&Ilość:"));
    form.EnterMovesOn = true;
    Packed.First();
    Hands.Wait(500).Click(*form.ControlOf("symbol")).Type("A").Key("Tab").Type("1").Key("ctrl+Down");
    Hands.Key("alt+i").Type("7").Key("ctrl+Down").Key("alt+s").Type("Z").Key("Return").Type("4").Key("Tab").Go();
    EXPECT_EQ(Content(), "A 1, S-2 7, Z 4");
}

TEST_P(TGoingOnHands, WhoComesBackToARecordThatHeHasPassedOverBeginsItLikeTheOthers)
{
    Add(Packed, "S-4", 11);
    TCard form(Source, Field("symbol", "Symbol:"), Field("ilosc", "&Ilość:"));
    for (const auto &[keys, typed] : std::initializer_list<std::pair<QStringList, const char *>>{
             {{"ctrl+Down", "ctrl+Up", "=B", "Tab", "=2"}, "A 1, B 2, S-3 9, S-4 11"},
             {{"ctrl+Down", "ctrl+Down", "ctrl+Up", "ctrl+Up", "=E", "Tab", "=5"}, "A 1, E 5, S-3 9, S-4 11"},
             {{"ctrl+Down", "=C", "Tab", "=3", "ctrl+Up", "=F", "Tab", "=6"}, "A 1, C 3, F 6, S-4 11"}})
        EXPECT_EQ(BehindTheFirst(form, keys), typed);
}

TEST_P(TGoingOnHands, DownAColumnAlsoWhereTheLastRecordHadOneRow)
{
    ::TFormView form(Form{Grid(&Source, {Field("ilosc"), Field("symbol")})});
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    auto &table = *form.findChild<TDBGridMT *>();
    Packed.EmptyDataSet();
    Add(Packed, "S-1", 1);
    Hands.Click(*table.viewport(), table.visualRect(table.Model()->index(0, 0)).center()).Type("6").Go();
    Packed.CheckBrowseMode();
    form.NoteTyping(&table, "ilosc");
    Add(Packed, "S-2", 5);
    Packed.First();
    form.BeginAlike();
    Hands.Type("3").Key("Return").Type("4").Key("Return").Go();
    EXPECT_EQ(Content(), " , S-1 3, S-2 4") << "another one follows";
}

/// He has answered a question on the way there.
TEST_P(TGoingOnHands, WhereTheNextRecordLacksTheFieldNothingIsTyped)
{
    ::TFormView form(Form{Field("ilosc", "Ilość:").Visible([this] { return Packed.RecNo() == 1; }),
                          Field("symbol", "Symbol:"), Field("gotowe", "Gotowe:")},
                     nullptr, ValuesOf(&Source));
    TTestUser::TurnTo(form);
    Packed.First();
    form.Refresh();
    Hands.Click(*form.ControlOf("ilosc")).Type("3").Go();
    QDialog question(&form);
    Later(&question, [&] {
        TTestUser::TurnTo(question);
        form.TakeOver();
        Packed.Next();
        form.Refresh();
        form.BeginAlike();
        question.accept();
    });
    question.exec();
    TTestUser::TurnTo(form);
    Hands.Type("4").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 3, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, EnterPassesOverTicks)
{
    ::TFormView form(Form{Grid(&Source, {Field("symbol"), Field("gotowe").As(ekCheck), Field("ilosc")})});
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    auto &table = *form.findChild<TDBGridMT *>();
    Packed.Append();
    table.setFocus();
    table.BeginRow();
    Hands.Type("S-4").Key("Return").Type("7").Key("Return").Go();
    EXPECT_EQ(Content(), " , S-1 1, S-2 5, S-3 9, S-4 7") << "another one follows";
}

TEST_P(TGoingOnHands, WhatIsTypedOnATickIsForTheNextCell)
{
    ::TFormView form(Form{Grid(&Source, {Field("symbol"), Field("gotowe").As(ekCheck), Field("ilosc")})});
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    auto &table = *form.findChild<TDBGridMT *>();
    Packed.Append();
    table.setFocus();
    table.BeginRow();
    Hands.Type("S-4").Key("Tab").Type("7").Key("Return").Go();
    EXPECT_EQ(Content(), " , S-1 1, S-2 5, S-3 9, S-4 7");
}

TEST_P(TGoingOnHands, WhoComesToAFieldByItsLetterTypesItAnew)
{
    ::TFormView form(Form{Field("ilosc", "&Ilość:"), Field("symbol", "Symbol:")}, nullptr, ValuesOf(&Source));
    TTestUser::TurnTo(form);
    Packed.First();
    Hands.Key("alt+i").Type("50").Key("alt+i").Type("6").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 6, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, TabTakesTheValueOfTheOnlyField)
{
    ::TFormView form(Form{Field("ilosc", "Ilość:")}, nullptr, ValuesOf(&Source));
    TTestUser::TurnTo(form);
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("3").Key("Tab").Type("4").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 4, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, TheLetterOfAGreyFieldIsForNoOther)
{
    TCard form(Source, Field("symbol", "&Symbol:").Enabled([] { return false; }), Field("ilosc", "Ilość:"));
    Packed.First();
    Hands.Wait(500).Click(*form.ControlOf("ilosc")).Key("alt+s").Type("30").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 9");
}

TEST_P(TGoingOnHands, ANameThatSeveralBearMeansNoneOfThem)
{
    for (const char *const name : {"Wilk Barbara", "Wilk Marek"})
        Add(Elements, name, 1);
    TCard form(Source, Lookup("symbol", "Symbol", {&Elements, "symbol", "symbol"}), Field("ilosc", "Ilość:"));
    Packed.First();
    Hands.Wait(500).Click(*form.ControlOf("symbol")).Type("Wilk").Key("Tab").Wait(2000).Go();
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 9");
    Hands.Type("Wilk m").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-2 5, S-3 9, Wilk Marek 1");
}

/// The empty row at the end goes with the first click.
TEST_P(TGoingOnHands, ASecondClickIsForTheRowOfTheFirstOne)
{
    for (int row = 10; row < 60; ++row)
        Add(Packed, qPrintable(QString::number(row)), row);
    Packed.Append();
    Table->setFocus();
    Table->BeginRow();
    Table->scrollToBottom();
    const QModelIndex cell = Table->Model()->index(Packed.RecordCount() - 5, Table->Model()->ColumnOf("ilosc"));
    const QPoint point = Table->visualRect(cell).center();
    Hands.Click(*Table->viewport(), point).Wait(700).Click(*Table->viewport(), point).Type("777").Key("Return").Go();
    EXPECT_EQ(Packed.DisplayTextAt(cell.row(), Packed["ilosc"]), "777");
}

/// Alt with a letter has opened it instead of leading to a field.
TEST_P(TGoingOnHands, FiguresTypedIntoAMenuGiveNoCommand)
{
    QMainWindow window;
    auto *const form =
        new ::TFormView(Form{Field("ilosc", "Ilość:"), Field("symbol", "Symbol:")}, nullptr, ValuesOf(&Source));
    window.setCentralWidget(form);
    int given = 0;
    window.menuBar()->addMenu("&Dane")->addAction("&Zapisz", [&given] { ++given; });
    TTestUser::TurnTo(window);
    Packed.First();
    Hands.Click(*form->ControlOf("ilosc")).Key("alt+d").Type("30").Key("Return").Wait(2500).Go();
    EXPECT_EQ(given, 0);
    EXPECT_EQ(Content(), "S-1 1, S-2 5, S-3 9");
}

/// Who was there stands on his paper first, and the hours behind it.
TEST_P(TGoingOnHands, AColumnLeftOutInAllRowsIsTypedDownAfterwards)
{
    Packed.EmptyDataSet();
    Packed.Append();
    Table->setFocus();
    Table->BeginRow();
    Hands.Type("S-1").Key("Return").Key("Down").Type("S-2").Key("Return").Key("Down").Type("S-3").Key("Return");
    Hands.Key("Up").Key("Up").Type("8").Key("Return").Type("7").Key("Return").Type("6").Key("Return").Go();
    EXPECT_EQ(Content(), " , S-1 8, S-2 7, S-3 6");
}

TEST_P(TGoingOnHands, WhoMendsTheSameFieldFromBelowFindsItAlsoBehindARightOne)
{
    TCard form(Source, Field("ilosc", "&Ilość:"), Field("symbol", "Symbol:"));
    for (Packed.First(); !Packed.Eof(); Packed.Next()) { // typed one after the other, by no key to the next one
        Hands.Click(*form.ControlOf("ilosc")).Type("2").Key("Tab").Type(Packed["symbol"]->AsString()).Key("Tab").Go();
        Packed.CheckBrowseMode();
    }
    Packed.Last();
    Hands.Click(*form.ControlOf("ilosc")).Type("7").Key("ctrl+Up").Key("ctrl+Up").Type("9").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 9, S-2 2, S-3 7");
}

/// He believes to be in the list behind the window.
TEST_P(TGoingOnHands, WhatIsTypedBehindADoubleClickOnNothingGoesNowhere)
{
    ::TFormView form(Form{Field("ilosc", "Ilość:")}, nullptr, ValuesOf(&Source));
    form.resize(600, 400);
    TTestUser::TurnTo(form);
    Packed.First();
    Hands.Click(*form.ControlOf("ilosc")).Type("3").DoubleClick(form, {500, 380}).Type("93000").Key("Tab").Wait(2500);
    Hands.Type("4").Key("Tab").Go();
    EXPECT_EQ(Content(), "S-1 4, S-2 5, S-3 9");
}

/// He may pass over it in the others, too, or believe that he types there.
TEST_P(TGoingOnHands, BehindAFieldThatOneTurnedToAndPassedOverTheNextRecordWaits)
{
    TCard form(Source, Field("symbol", "&Symbol:"), Field("ilosc", "Ilość:"));
    form.EnterMovesOn = true;
    Packed.First();
    Hands.Wait(500).Key("alt+s").Key("Return").Type("4").Key("ctrl+Down").Type("40").Key("Return").Type("50");
    Hands.Key("Tab").Wait(2500).Go();
    EXPECT_EQ(Content(), "S-1 4, S-2 5, S-3 9");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TGoingOnHands, testing::Values(0, 100, 300));

} // namespace
