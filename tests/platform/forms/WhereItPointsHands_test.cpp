// What somebody types right after a click, where the value that he leaves has changed the fields; and commands that he
// gives while a list is open.

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QMenuBar>
#include <QVariantMap>
#include <QtTest/QTest>

namespace {

/// A discount is a percentage or an amount, and only one of them is asked for.
class TWhereItPointsHands : public testing::TestWithParam<int> // the pause
{
protected:
    TWhereItPointsHands()
    {
        auto *const name = new TStringField;
        name->SetFieldName("nazwa");
        name->SetDataSet(&Towns);
        Towns.CreateDataSet();
        for (const char *const town : {"Kraków", "Kraśnik"}) {
            Towns.Append();
            Towns["nazwa"]->SetValue(town);
            Towns.Post();
        }
        const auto is = [this](const char *kind) { return [this, kind] { return Kept("typ") == kind; }; };
        const TChoices kinds{{"zwykły", "Zwykły"}, {"kwotowy", "Kwotowy"}, {"brak", "Brak"}};
        View.reset(new ::TFormView(
            Form{Row{Field("typ", "Typ rabatu:").Choices(kinds),
                     Field("procent", "Rabat").Width(9).Visible(is("zwykły")),
                     Field("kwota", "Kwota").Width(9).Visible(is("kwotowy")), Field("cennik", "Cennik").Width(9)},
                 Field("kod", "Kod:"), Field("pole", "Pole:").Enabled([this] { return Kept("kod") != "1"; }),
                 Group("Umowa", Field("umowa", "Umowa:")).Enabled([] { return false; }),
                 Field("waluta", "Waluta:").ReadOnly(), Field("uwagi", "Uwagi:"),
                 Lookup("miasto", "Miasto:", {&Towns, "nazwa", "nazwa"}).AnyText(), Field("dnia", "Dnia:").As(ekDate)},
            nullptr, ValuesOf(Values)));
        View->resize(800, 400);
        TTestUser::TurnTo(*View);
        EXPECT_TRUE(QTest::qWaitForWindowActive(View.get()));
    }

    const QWidget &At(const char *field) const { return *View->ControlOf(field); }
    QString Kept(const char *field) const { return PlainText(Values[field]); }

    QVariantMap Values{{"typ", "zwykły"}};
    TClientDataSet Towns;
    std::unique_ptr<::TFormView> View;
    TTestHands Hands{GetParam()};
};

TEST_P(TWhereItPointsHands, TheFieldInTheClickedOnesPlaceTakesTheValue)
{
    Hands.Click(At("typ")).Type("Kwot").Click(At("procent")).Type("12").Key("Tab").Go();
    EXPECT_EQ(Kept("typ"), "kwotowy");
    EXPECT_EQ(Kept("kwota"), "12");
    EXPECT_EQ(Kept("procent") + Kept("cennik"), "");
}

TEST_P(TWhereItPointsHands, WhereThereIsNoneTheValueGoesNowhere)
{
    Hands.Click(At("typ")).Type("Brak").Click(At("procent")).Type("12").Go();
    EXPECT_EQ(Kept("typ"), "brak");
    Hands.Click(At("kod")).Type("1").Click(At("pole")).Type("13").Key("Tab").Type("14").Key("Tab").Go();
    EXPECT_EQ(Kept("kod"), "1");
    EXPECT_EQ(Kept("procent") + Kept("kwota") + Kept("cennik") + Kept("pole") + Kept("uwagi"), "");
    EXPECT_EQ(Kept("miasto"), "") << "nor does what follows";
    Hands.Click(At("uwagi")).Type("15").Click(At("pole")).Type("16").Key("BackSpace").Key("Tab").Go();
    EXPECT_EQ(Kept("uwagi"), "15") << "which is not the grey one";
    Hands.Click(At("uwagi")).Click(At("umowa")).Type("17").Go();
    EXPECT_EQ(Kept("uwagi"), "15") << "in a group that is grey as a whole";
    Hands.Click(At("waluta")).Type("EUR").Key("Tab").Type("18").Go();
    EXPECT_EQ(Kept("uwagi") + Kept("miasto"), "15") << "beside one that is only read";
}

TEST_P(TWhereItPointsHands, ACommandIsNotForTheOpenList)
{
    int commands = 0;
    const QShortcut save(QKeySequence("Ctrl+S"), View.get(), [&commands] { ++commands; });
    Hands.Click(At("typ")).Type("Kwot").Key("ctrl+s").Go();
    EXPECT_EQ(Kept("typ"), "kwotowy");
    Hands.Click(At("miasto")).Type("Kra").Key("ctrl+s").Go();
    Hands.Click(At("dnia")).Key("F4").Key("ctrl+s").Go();
    EXPECT_EQ(commands, 3);
    Hands.Click(At("miasto")).Type("Kra").Key("ctrl+a").Type("Lub").Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Lub") << "the field has keys of its own";
}

TEST_P(TWhereItPointsHands, WhatFollowsACommandThatIsNotThereIsForNoField)
{
    Hands.Click(At("uwagi")).Type("15").Key("F9").Type("16").Key("Tab").Click(At("kod")).Go();
    EXPECT_EQ(Kept("uwagi"), "15");
}

/// He has answered by Alt+N a question that didn't come.
TEST_P(TWhereItPointsHands, ACommandIsNotForTheOpenMenu)
{
    QStringList story;
    QMenuBar menus(View.get());
    QMenu &dictionaries = *menus.addMenu("Słow&niki");
    dictionaries.addMenu("&Adresy")->addAction("&Kraje", [&story] { story += "Kraje"; });
    menus.show();
    const QShortcut creates(QKeySequence("Ctrl+N"), View.get(), [&] {
        QString text;
        TFormDialog card("nowa");
        card.SetForm(Form{Input(text, "Opis:")});
        card.AddButton("Zapisz", mrOk);
        card.exec();
        story += text;
    });
    Hands.Click(At("uwagi")).Key("alt+n").Key("ctrl+n").Type("Karton").Key("Return").Go();
    EXPECT_SOON(!story.isEmpty());
    Hands.Key("alt+n").Key("Return").Key("ctrl+n").Type("Kapa").Key("Return").Go();
    EXPECT_SOON(story.size() > 1);
    EXPECT_EQ(story.join(", "), "Karton, Kapa");
    EXPECT_EQ(Kept("uwagi"), "");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TWhereItPointsHands, testing::Values(0, 100, 300));

} // namespace
