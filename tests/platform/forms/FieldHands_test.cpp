// Fields of a card, filled in as fast and as slowly as people do.
// Processes: 2

#include "platform/forms/TFormView.h"

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QClipboard>
#include <QShortcut>
#include <QToolTip>
#include <QVariantMap>
#include <QtTest/QTest>

namespace {

class TFieldHands : public testing::TestWithParam<int> // the pause
{
protected:
    TFieldHands()
        : Values{{"kwota", QVariant::fromValue(TDecimal())},
                 {"limit", QVariant::fromValue(TDecimal::FromUnits(123456, 2))}},
          Towns(NewTowns()),
          View(
              Form{
                  Field("nazwa", "Nazwa:"),
                  Field("kwota", "Kwota:").As(ekNumber).Format("#,##0.00"),
                  Field("limit", "&Limit:").As(ekNumber).Format("#,##0.00"),
                  Lookup("miasto", "Miasto:", {Towns.get(), "nazwa", "nazwa"}).AnyText(),
                  Field("opis", "Opis:").Lines(3),
                  Field("skrytka", "Skrytka pocztowa:"),
                  Lookup("dostawa", "Dostawa:", {Towns.get(), "nazwa", "nazwa", [this](const QString &) { Search(); }}),
                  Field("oddzial", "Oddział").As(ekCheck),
                  Button("Oddziały...", [] {}),
                  Field("dnia", "Dnia:").As(ekDate),
                  Field("wysylka", "Wysyłka").As(ekCheck),
                  Field("trwa", "Trwa:").Choices(QStringList{"15 min.", "30 min.", "1 godz."}).As(ekCombo),
                  Lookup("rejon", "Rejon:", {Towns.get(), "nazwa", "nazwa"}),
                  Field("stan", "Stan:").Choices({{1, "Nowe", {}}, {2, "W realizacji", {}}, {3, "Gotowe", {}}}),
                  Field("postep", "Postęp:").Choices(QStringList{"0", "50", "55"}).As(ekCombo).Format("0\"%\""),
              },
              nullptr, ValuesOf(Values))
    {
        TTestUser::TurnTo(View);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&View));
    }

    static std::unique_ptr<TClientDataSet> NewTowns()
    {
        auto towns = std::make_unique<TClientDataSet>();
        auto *const name = new TStringField;
        name->SetFieldName("nazwa");
        name->SetDataSet(towns.get());
        towns->CreateDataSet();
        for (const char *const town : {"Kraków", "Kraśnik", "Lublin"}) {
            towns->Append();
            (*towns)["nazwa"]->SetValue(town);
            towns->Post();
        }
        return towns;
    }

    const QWidget &At(const char *field) const { return *View.ControlOf(field); }
    QString Kept(const char *field) const { return PlainText(Values[field]); }

    std::function<void()> Search = [] {}; // all are there
    QVariantMap Values;
    std::unique_ptr<TClientDataSet> Towns;
    ::TFormView View;
    TTestHands Hands{GetParam()};
};

TEST_P(TFieldHands, WhatIsTypedOnATickIsForTheNextField)
{
    Hands.Click(At("skrytka")).Key("Tab").Key("Tab").Type("28.12.2026").Key("Tab").Go();
    EXPECT_EQ(Kept("oddzial").toStdString(), "");
    EXPECT_EQ(Values["dnia"].toDate(), QDate(2026, 12, 28));
    Hands.Key("shift+Tab").Key("shift+Tab").Type("30.12.2026").Key("Tab").Go();
    EXPECT_EQ(Values["dnia"].toDate(), QDate(2026, 12, 28)) << "on the button";
    Hands.Click(At("trwa")).Key("shift+Tab").Type("29.12.2026").Key("Tab").Go();
    EXPECT_EQ(Values["dnia"].toDate(), QDate(2026, 12, 29)) << "who goes back means the one before";
    Hands.Click(At("wysylka")).Type("na raz").Go();
    EXPECT_TRUE(Values["wysylka"].toBool()) << "the blank unticks nothing";
}

TEST_P(TFieldHands, WhatIsTypedAfterAClickIsStored)
{
    Hands.Click(At("nazwa")).Type("Hala K-101").Key("Tab").Go();
    EXPECT_EQ(Kept("nazwa"), "Hala K-101");
    Hands.Click(At("kwota")).Type("5000").Key("Tab").Go();
    EXPECT_EQ(Kept("kwota"), "5000");
    Hands.Click(At("nazwa")).Key("Tab").Key("Shift_L").Key("ctrl+c").Click(At("kwota")).Type("15").Key("Tab").Go();
    EXPECT_EQ(Kept("kwota"), "15");
    Hands.DoubleClick(At("limit")).Type("7").Key("Tab").Go();
    EXPECT_EQ(Kept("limit"), "7");
    Hands.Click(At("dnia")).Type("26,12,2026").Key("Tab").Go();
    EXPECT_EQ(Kept("dnia"), "2026-12-26");
}

TEST_P(TFieldHands, BehindTheLastRecordNothingIsReplaced)
{
    const QShortcut next(QKeySequence("Ctrl+Down"), &View, [this] { View.TakeCurrent(), View.StayInRecord(); });
    Hands.Click(At("limit")).Type("8").Key("ctrl+Down").Type("9").Key("Tab").Go();
    EXPECT_EQ(Kept("limit"), "8");
    Hands.Click(At("limit")).Type("8").Key("ctrl+Down").Key("F2").Type("10").Key("Tab").Go();
    EXPECT_EQ(Kept("limit"), "10");
    Hands.Click(At("opis"))
        .Type("raz")
        .Key("ctrl+Down")
        .Type("x")
        .Click(At("opis"))
        .Key("End")
        .Type("dwa")
        .Key("Tab")
        .Go();
    EXPECT_EQ(Kept("opis"), "razdwa");
}

TEST_P(TFieldHands, TabKeepsWhatTheArrowsHaveChosen)
{
    Hands.Click(At("rejon")).Key("Down").Key("Down").Key("Tab").Key("Down").Key("Down").Key("Tab").Go();
    EXPECT_EQ(Kept("stan"), "2");
    EXPECT_EQ(Kept("rejon"), "Kraków");
    Hands.Click(At("rejon")).Key("Down").Key("Down").Click(At("nazwa")).Go();
    EXPECT_EQ(Kept("rejon"), "Kraśnik");
    Hands.Click(At("rejon")).Key("Down").Key("Down").Key("Down").Key("Down").Key("Down").Key("Tab").Go();
    EXPECT_EQ(Kept("rejon"), "Lublin");
    Values["trwa"] = "30 min.";
    View.Refresh();
    Hands.Click(At("trwa")).Key("Down").Key("Tab").Go();
    EXPECT_EQ(Kept("trwa"), "1 godz.");
    Values["postep"] = QVariant::fromValue(TDecimal(50));
    View.Refresh();
    EXPECT_EQ(At("postep").property("currentText"), "50%");
    Hands.Click(At("postep")).Key("Down").Key("Tab").Go();
    EXPECT_EQ(Kept("postep"), "55");
}

TEST_P(TFieldHands, WhoComesBackToHisNoteGoesOnWithIt)
{
    Hands.Click(At("opis")).Type("raz").Go();
    View.TakeCurrent();
    for (const char *const text : {"next record", "raz"}) {
        Values["opis"] = text;
        View.Refresh();
    }
    Hands.Type(" dwa").Key("Tab").Go();
    EXPECT_EQ(Kept("opis"), "raz dwa");
}

TEST_P(TFieldHands, ANoteInFrontOfOthersIsALineOfItsOwn)
{
    Values["opis"] = "Brama od podwórza\nDzwonić rano";
    View.Refresh();
    Hands.Click(At("miasto")).Key("Tab").Type("Bez faktury").Key("Tab").Go();
    EXPECT_EQ(Kept("opis"), "Bez faktury\nBrama od podwórza\nDzwonić rano");
}

/// He believes that it is saved, and looks for the next customer in the list.
TEST_P(TFieldHands, BehindARefusedSaveTheNextPaperGoesNowhereUntilHeLooks)
{
    if (GetParam() > 300)
        return; // he has looked
    const QShortcut save(QKeySequence("Ctrl+F10"), &View, [this] { View.TakeOver(); });
    Hands.Click(At("kwota")).Type("7.500").Key("Tab").Type("21").Key("ctrl+F10");
    Hands.Key("ctrl+Home").Type("KOMPOL").Key("Return").Key("alt+l").Type("22000").Key("Return").Key("ctrl+F10").Go();
    EXPECT_EQ(Values["limit"].value<TDecimal>(), TDecimal::FromUnits(123456, 2));
    EXPECT_EQ(Values["kwota"].value<TDecimal>(), TDecimal());
    Hands.Wait(2500).Type("7500").Key("Tab").Go();
    EXPECT_EQ(Values["kwota"].value<TDecimal>(), TDecimal(7500));
}

TEST_P(TFieldHands, KeysOfCommandsAreNotThoseOfOtherEditors)
{
    int edits = 0;
    const QShortcut edit(QKeySequence("Ctrl+E"), &View, [&edits] { ++edits; });
    Hands.Click(At("nazwa")).Type("Hala").Key("ctrl+e").Key("ctrl+u").Key("Tab").Go();
    EXPECT_EQ(edits, 1);
    EXPECT_EQ(Kept("nazwa"), "Hala");
}

TEST_P(TFieldHands, AnotherWindowIsNoEndOfAValue)
{
    QWidget other;
    other.setGeometry(900, 500, 300, 200);
    other.show();
    for (const char *const field : {"kwota", "nazwa", "opis"}) {
        Hands.Click(At(field)).Type("12").Click(other).Go();
        ASSERT_TRUE(other.isActiveWindow());
        Hands.Key("alt+Tab").Go();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&View));
        Hands.Type("50").Key("Tab").Go();
        EXPECT_EQ(Kept(field), "1250") << field;
    }
}

TEST_P(TFieldHands, AClickGoesWhereItPointsWhileSuggestionsAreOpen)
{
    Hands.Click(At("miasto")).Type("Krak").Click(At("skrytka")).Type("12").Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Krak") << "which may be a town as well";
    EXPECT_EQ(Kept("skrytka"), "12");
    Hands.Click(At("miasto")).Type("Lub").Key("Down").Click(At("oddzial"), {8, At("oddzial").height() / 2}).Go();
    EXPECT_EQ(Kept("miasto"), "Lublin");
    EXPECT_TRUE(Values["oddzial"].toBool());
    int packed = 0;
    const QShortcut pack(QKeySequence("F6"), &View, [&packed] { ++packed; });
    Hands.Click(At("miasto")).Type("Krak").Key("F6").Go();
    EXPECT_EQ(packed, 1) << "so does a command";
}

/// One record is typed like the other, and the mouse rests where it was.
TEST_P(TFieldHands, TheSameClickInTheNextWindowIsNoSecondOne)
{
    Hands.Click(At("skrytka")).Go();
    const QPoint place = At("skrytka").mapToGlobal(QPoint());
    ::TFormView next(
        Form{Field("skrytka", "Skrytka:"), Lookup("miasto", "Miasto:", {Towns.get(), "nazwa", "nazwa"}).AnyText()},
        nullptr, ValuesOf(Values));
    TTestUser::TurnTo(next);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&next));
    next.move(next.pos() + place - next.ControlOf("skrytka")->mapToGlobal(QPoint()));
    EXPECT_SOON((next.ControlOf("skrytka")->mapToGlobal(QPoint()) - place).manhattanLength() < 3);
    next.GoTo("miasto");
    Hands.Type("Krak").Click(*next.ControlOf("skrytka")).Type("12").Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Krak");
    EXPECT_EQ(Kept("skrytka"), "12");
}

TEST_P(TFieldHands, ASuggestionIsTakenByWhoGoesToIt)
{
    View.EnterMovesOn = true;
    for (const char *const leave : {"Tab", "Return"}) {
        Hands.Click(At("miasto")).Type("Kra").Key(leave).Go();
        EXPECT_EQ(Kept("miasto"), "Kra") << leave;
        Hands.Click(At("miasto")).Type("Kra").Key("Down").Key(leave).Go();
        EXPECT_EQ(Kept("miasto"), "Kraków") << leave;
    }
}

TEST_P(TFieldHands, ASuggestionIsTakenOverItsWholeWidth)
{
    Hands.Click(At("miasto")).Type("Kra").Go(); // Kraków, Kraśnik
    const auto *const list = qobject_cast<QAbstractItemView *>(QApplication::activePopupWidget());
    ASSERT_TRUE(list);
    const QRect second = list->visualRect(list->model()->index(1, 0));
    Hands.Click(*list->viewport(), {list->viewport()->width() - 5, second.center().y()}).Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Kraśnik");
}

TEST_P(TFieldHands, TheNumberOfAPageLeadsIntoItsFirstField)
{
    Values["opis"] = "Hala nr 2";
    ::TFormView card(Form{Pages{Page("&1 Dane", Field("nazwa", "Nazwa:")),
                                Page("&2 Adres", Field("skrytka", "Skrytka:"), Field("opis", "Opis:").Lines(3))}},
                     nullptr, ValuesOf(Values));
    TTestUser::TurnTo(card);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    Hands.Click(*card.ControlOf("nazwa")).Type("Hala").Key("Tab").Key("alt+2").Type("12").Key("Tab").Go();
    EXPECT_EQ(Kept("nazwa"), "Hala");
    EXPECT_EQ(Kept("skrytka"), "12");
    Hands.Type("Brama").Key("Tab").Go();
    EXPECT_EQ(Kept("opis"), "Brama") << "a short text is replaced like any other";
    ::TFormView inner(Form{Pages{Page("&1 Dane", Field("nazwa", "Nazwa:")),
                                 Page("&2 Adres", Pages{Page("Kraj", Field("skrytka", "Skrytka:")),
                                                        Page("Zagranica", Field("opis", "Opis:"))})}},
                      nullptr, ValuesOf(Values));
    TTestUser::TurnTo(inner);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&inner));
    const QTabBar &tabs = *inner.findChild<QTabWidget *>()->tabBar();
    Hands.Click(*inner.ControlOf("nazwa")).Type("Wiata").Key("Tab").Click(tabs, tabs.tabRect(1).center());
    Hands.Type("700").Key("Tab").Go();
    EXPECT_EQ(Kept("skrytka"), "700");

    ::TFormView below(Form{Field("nazwa", "Nazwa:"), Pages{Page("&1 Dane", Field("skrytka", "Skrytka:")),
                                                           Page("&2 Opis", Field("opis", "Opis:"))}},
                      nullptr, ValuesOf(Values));
    TTestUser::TurnTo(below);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&below));
    Hands.Click(*below.ControlOf("nazwa")).Key("alt+2").Type("Szara").Key("Tab").Go();
    const QTabBar &titles = *below.findChild<QTabWidget *>()->tabBar();
    Hands.Click(*below.ControlOf("nazwa")).Click(titles, titles.tabRect(0).center()).Type("701").Key("Tab").Go();
    EXPECT_EQ(Kept("opis") + Kept("skrytka") + Kept("nazwa"), "Szara701Wiata");
}

TEST_P(TFieldHands, AListThatClosesMakesNoQuestionOfACard)
{
    ::TFormView card(Form{Lookup("miasto", "Miasto:", {Towns.get(), "nazwa", "nazwa"}),
                          Field("oddzial", "Oddział").As(ekCheck), Field("dnia", "Dnia:").As(ekDate)},
                     nullptr, ValuesOf(Values));
    card.setWindowModality(Qt::ApplicationModal);
    TTestUser::TurnTo(card);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    Hands.Click(*card.ControlOf("miasto")).Type("Lub").Key("Tab").Key("space").Key("Tab").Type("26,12,2026");
    Hands.Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Lublin");
    EXPECT_TRUE(Values["oddzial"].toBool());
    EXPECT_EQ(Kept("dnia"), "2026-12-26");
}

TEST_P(TFieldHands, EnterInAnOpenListTakesTheChoiceAndConfirmsNoWindow)
{
    for (const bool leadsOn : {true, false}) {
        ::TFormView card(
            Form{Field("rodzaj", "Rodzaj:").Choices({{1, "Zakup"}, {2, "Sprzedaż"}}), Field("nazwa", "Nazwa:")},
            nullptr, ValuesOf(Values));
        card.EnterMovesOn = leadsOn;
        TTestUser::TurnTo(card);
        ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
        Hands.Click(*card.ControlOf("rodzaj")).Type("Sprz").Key("Return").Go();
        EXPECT_EQ(Kept("rodzaj"), "2");
        EXPECT_TRUE(card.ControlOf(leadsOn ? "nazwa" : "rodzaj")->hasFocus());
    }
}

TEST_P(TFieldHands, WhoeverIsQuickerThanTheSearchGetsTheSame)
{
    Hands.Click(At("dostawa")).Type("kra").Key("Tab").Go();
    EXPECT_EQ(Kept("dostawa"), "Kraków");
    Hands.Click(At("dostawa")).Type("kra").Key("Down").Key("Down").Key("Return").Go();
    EXPECT_EQ(Kept("dostawa"), "Kraśnik");
    const QShortcut elsewhere(QKeySequence("Alt+S"), &View,
                              [this] { View.ControlOf("skrytka")->setFocus(Qt::ShortcutFocusReason); });
    Hands.Click(At("nazwa")).Click(At("dostawa")).Type("kra").Key("alt+s").Key("Down").Type("12").Key("Tab").Go();
    EXPECT_EQ(Kept("dostawa"), "Kraków");
    EXPECT_EQ(Kept("skrytka"), "12");
    Hands.Click(At("dostawa")).Type("lu").Wait(500).Key("ctrl+a").Type("kr").Key("Down").Key("Down").Key("Return").Go();
    EXPECT_EQ(Kept("dostawa"), "Kraśnik");
}

TEST_P(TFieldHands, AsManyLettersAreTakenBackAsWereTyped)
{
    for (const char *const field : {"rejon", "dostawa"}) {
        Hands.Click(At(field))
            .Type("kra")
            .Key("BackSpace")
            .Key("BackSpace")
            .Key("BackSpace")
            .Type("lub")
            .Key("Tab")
            .Go();
        EXPECT_EQ(Kept(field), "Lublin") << field;
        Hands.Click(At(field)).Type("kra").Wait(500).Key("BackSpace").Wait(500).Key("BackSpace").Wait(500);
        Hands.Key("BackSpace").Type("lub").Key("Tab").Go();
        EXPECT_EQ(Kept(field), "Lublin") << field;
    }
}

TEST_P(TFieldHands, AClickOutlastsASlowSearch)
{
    Search = [] {
        if (!QGuiApplication::mouseButtons()) // it searches by itself as well
            return;
        QDialog wait;
        wait.setModal(true);
        wait.show();
        QTest::qWait(300);
    };
    const QPoint box(8, At("oddzial").height() / 2);
    TTestHands(GetParam() / 10).Click(At("dostawa")).Type("kra").Click(At("oddzial"), box).Wait(1000).Go();
    EXPECT_EQ(Kept("dostawa"), "Kraków");
    EXPECT_TRUE(Values["oddzial"].toBool());
}

TEST_P(TFieldHands, AValueThatIsShownAgainIsReplacedLikeAnyOther)
{
    View.GoTo("limit");
    Hands.Click(At("limit")).Type("7").Key("Tab").Go();
    EXPECT_EQ(Kept("limit"), "7");
    Hands.Click(At("miasto")).Type("Krak").Key("Tab").Go();
    Hands.Click(At("miasto")).Type("Lub").Key("Escape").Click(At("miasto")).Type("Kras").Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Kras");
}

/// He believes that he has closed the card, and types the next one's values.
TEST_P(TFieldHands, AnAnswerBehindAWordTakenBackLeadsToNoField)
{
    if (GetParam() > 300)
        return; // he has seen what Escape has done
    TFormDialog card("Kontrahent");
    card.SetForm(Form{Field("nazwa", "&Nazwa:"), Lookup("miasto", "Miasto:", {Towns.get(), "nazwa", "nazwa"}).AnyText(),
                      Lookup("rejon", "Rejon:", {Towns.get(), "nazwa", "nazwa"}),
                      Field("stan", "Stan:").Choices({{1, "Nowe", {}}, {2, "W realizacji", {}}, {3, "Gotowe", {}}})},
                 ValuesOf(Values));
    TTestUser::TurnTo(card);
    EXPECT_TRUE(QTest::qWaitForWindowActive(&card));
    const auto at = [&](const char *field) -> const QWidget & { return *card.View()->ControlOf(field); };
    for (const auto &[field, word] : {std::pair("miasto", "Kras"), {"rejon", "Lub"}, {"stan", "Got"}}) {
        Hands.Click(at(field)).Type(word).Key("Escape").Key("alt+n").Type("Sady").Key("Tab").Go();
        EXPECT_EQ(Kept("nazwa") + Kept(field), "") << field;
    }
    Hands.Click(at("miasto")).Type("Lub").Key("Escape").Type("Kras").Key("alt+n").Type("Sady").Key("Tab").Go();
    EXPECT_EQ(Kept("miasto"), "Kras") << "who types on goes on there";
    EXPECT_EQ(Kept("nazwa"), "Sady");
}

TEST_P(TFieldHands, APastedTextIsOneValue)
{
    const auto paste = [&](const char *field, const char *text) {
        QApplication::clipboard()->setText(text);
        Hands.Click(At(field)).Key("ctrl+v").Key("Tab").Go();
        return Kept(field);
    };
    EXPECT_EQ(paste("nazwa", " BAL-0001\r\n"), "BAL-0001");
    EXPECT_EQ(paste("kwota", "5\t120\n"), "0");
    EXPECT_TRUE(TTestUser::Sees(View, "kilka wartości"));
    QApplication::clipboard()->clear();
    Hands.Click(At("nazwa")).Key("ctrl+v").Key("Tab").Click(At("opis")).Key("ctrl+v").Key("Tab").Go();
    EXPECT_EQ(Kept("nazwa"), "BAL-0001") << "there is nothing to paste";
    QApplication::clipboard()->setText("7");
    Hands.Click(At("kwota")).Type("4,,5").Key("Return").Key("ctrl+v").Key("Return").Key("Escape").Go();
    EXPECT_TRUE(QTest::qWaitFor([] { return !QToolTip::isVisible(); }, 2000)) << "it names Esc, and he has pressed it";
    if (GetParam() < 1000) {
        EXPECT_EQ(Kept("kwota"), "0") << "meant for the next field";
    }
}

TEST_P(TFieldHands, LinesThatAreThereStay)
{
    Values["skrytka"] = "12\nHala 3";
    View.Refresh();
    Hands.Click(At("skrytka")).Key("End").Type("a").Key("Tab").Go();
    EXPECT_EQ(Kept("skrytka"), "12\nHala 3a");
}

TEST_P(TFieldHands, ACellTakesBackWhatItShowsAndWaitsForWhoLooksElsewhere)
{
    TClientDataSet rows;
    auto *const discount = new TFMTBCDField;
    discount->SetFieldName("rabat");
    discount->SetSize(2);
    discount->SetDisplayFormat("0.00\"%\"");
    discount->SetDataSet(&rows);
    rows.CreateDataSet();
    rows.Append();
    rows["rabat"]->SetValue(5);
    rows.Post();
    TDataSource source(nullptr, &rows);
    ::TFormView card(Form{Grid(&source, {Field("rabat").Width(20)})});
    TTestUser::TurnTo(card);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    auto *const table = card.findChild<TDBGridMT *>();
    table->setFocus();

    Hands.Key("F2").Key("Home").Type("1").Key("Return").Go();
    rows.CheckBrowseMode();
    EXPECT_EQ(rows["rabat"]->AsString(), "15.00");

    QWidget other;
    other.setGeometry(900, 500, 300, 200);
    other.show();
    card.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    table->setFocus();
    rows.First();
    Hands.Key("F2").Type("2").Click(other).Go();
    ASSERT_TRUE(other.isActiveWindow());
    Hands.Key("alt+Tab").Go();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    Hands.Type("5").Key("Return").Go();
    rows.CheckBrowseMode();
    EXPECT_EQ(rows["rabat"]->AsString(), "25.00");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TFieldHands, testing::Values(0, 100, 300, 1000));

} // namespace
