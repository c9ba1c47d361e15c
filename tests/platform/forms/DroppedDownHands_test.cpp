// Lists and calendars that somebody has opened, and types on.

#include "platform/forms/DroppedDown.h"

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/ChoiceControls.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QVariantMap>
#include <QtTest/QTest>

namespace {

const TChoices Kinds{{1, "Akord"}, {2, "Dniówka"}, {3, "Praca zlecona"}};

class TDroppedDownHands : public testing::TestWithParam<int> // the pause
{
protected:
    TDroppedDownHands()
    {
        TTestUser::TurnTo(View);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&View));
    }

    const QWidget &At(const char *field) const { return *View.ControlOf(field); }
    QString Kept(const char *field) const { return PlainText(Values[field]); }
    TTestHands &ClickButtonOf(const char *field)
    {
        return Hands.Click(At(field), {At(field).width() - 12, At(field).height() / 2});
    }

    QVariantMap Values{{"rodzaj", 1}, {"dnia", QDate(2026, 12, 30)}, {"stan", "zamknięty"}};
    ::TFormView View{Form{Field("rodzaj", "Rodzaj:").Choices(Kinds), Field("dnia", "Data wykonania:").As(ekDate),
                          Field("stan", "Stan:").As(ekCombo).Choices({{"nowy", "nowy"}, {"zamknięty", "zamknięty"}}),
                          Field("uwagi", "Informacje dodatkowe:"), Field("opis", "Opis:").Lines(9)},
                     nullptr, ValuesOf(Values)};
    TTestHands Hands{GetParam()};
};

TEST_P(TDroppedDownHands, WhatKeysHaveFoundIsTakenByWhoGoesOn)
{
    Hands.Click(At("rodzaj")).Type("Dni").Click(At("uwagi")).Type("28").Key("Tab").Go();
    EXPECT_EQ(Kept("rodzaj"), "2");
    EXPECT_EQ(Kept("uwagi"), "28");
    Hands.Click(At("rodzaj")).Type("zlec").Key("Tab").Type("27.12.2026").Key("Tab").Go();
    EXPECT_EQ(Kept("rodzaj"), "3") << "by any word";
    EXPECT_EQ(Kept("dnia"), "2026-12-27");
    Hands.Click(At("rodzaj")).Key("Up").Click(At("uwagi")).Type("29").Key("Tab").Go();
    EXPECT_EQ(Kept("rodzaj"), "2");
    EXPECT_EQ(Kept("uwagi"), "29");
}

TEST_P(TDroppedDownHands, EscapeAndUnknownWordsLeaveTheChoice)
{
    Hands.Click(At("rodzaj")).Type("Dni").Key("Escape").Click(At("uwagi")).Type("28").Key("Tab").Go();
    EXPECT_EQ(Kept("rodzaj"), "1");
    EXPECT_EQ(Kept("uwagi"), "28");
    Hands.Click(At("rodzaj")).Type("xyz").Click(At("uwagi")).Type("29").Key("Tab").Go();
    EXPECT_EQ(Kept("rodzaj"), "1");
    EXPECT_EQ(Kept("uwagi"), "29");
    EXPECT_TRUE(TTestUser::Sees(View, "„xyz” nie ma na liście."));
    Hands.Click(At("rodzaj")).Type("Dx").Key("BackSpace").Type("ni").Key("Tab").Type("27.12.2026").Key("Tab").Go();
    EXPECT_EQ(Kept("rodzaj"), "2") << "a slip mended at once";
}

TEST(DroppedDownHands, ALineTypedInFullIsChosenAlsoBesideALongerOne)
{
    const std::unique_ptr<QComboBox> registers(NewDropDownList());
    registers->addItems({"Rejestr VAT zakupu", "Rejestr VAT importu", "Rejestr VAT importu 5%"});
    TTestUser::TurnTo(*registers);
    EXPECT_TRUE(QTest::qWaitForWindowActive(registers.get()));
    for (const int before : {1, 2}) {
        registers->setCurrentIndex(before);
        registers->showPopup();
        TTestHands(100).Type("Rejestr VAT importu").Key("Return").Go();
        EXPECT_EQ(registers->currentIndex(), 1);
    }
}

TEST_P(TDroppedDownHands, EscapeBehindAnEmptyListLeavesTheCardOpen)
{
    TClientDataSet none;
    auto *const name = new TStringField;
    name->SetFieldName("nazwa");
    name->SetDataSet(&none);
    none.CreateDataSet();
    TFormDialog card("Operacja");
    card.SetForm(Form{Lookup("uwagi", "Stawka:", {&none, "nazwa", "nazwa"})}, ValuesOf(Values));
    TTestUser::TurnTo(card);
    EXPECT_TRUE(QTest::qWaitForWindowActive(&card));
    Hands.Click(*card.View()->ControlOf("uwagi")).Key("F4").Key("Escape").Go();
    EXPECT_TRUE(card.isVisible());
    Hands.Key("Escape").Go();
    EXPECT_SOON(!card.isVisible());
}

TEST_P(TDroppedDownHands, ACommandFindsTheWordThatIsOnNoLine)
{
    bool isSaved = true;
    QAction save;
    save.setShortcut(Qt::CTRL | Qt::Key_F10);
    save.connect(&save, &QAction::triggered, &View, [&] { isSaved = View.TakeOver(); });
    View.addAction(&save);
    Hands.Click(At("rodzaj")).Type("799").Key("ctrl+F10").Go();
    EXPECT_FALSE(isSaved);
    Hands.Key("ctrl+F10").Go();
    EXPECT_TRUE(isSaved) << "he has seen why, and what stands there";
    EXPECT_FALSE(TTestUser::Sees(View, "nie ma na liście"));
}

TEST_P(TDroppedDownHands, WhatIsTypedOverACalendarIsTheDate)
{
    ClickButtonOf("dnia").Type("28.12.2026").Key("Return").Go();
    EXPECT_EQ(Kept("dnia"), "2026-12-28");
    ClickButtonOf("dnia").Type("27.12.2026").Click(At("uwagi")).Type("77").Key("Tab").Go();
    EXPECT_EQ(Kept("dnia"), "2026-12-27");
    EXPECT_EQ(Kept("uwagi"), "77");
    ClickButtonOf("dnia").Key("Left").Key("Tab").Type("zam").Key("Tab").Go();
    EXPECT_EQ(Kept("dnia"), "2026-12-26");
    EXPECT_EQ(Kept("stan"), "zam");
    ClickButtonOf("dnia").Key("Left").Key("Escape").Click(At("uwagi")).Type("78").Key("Tab").Go();
    EXPECT_EQ(Kept("dnia"), "2026-12-26");
    EXPECT_SOON(Kept("uwagi") == "78");
}

TEST_P(TDroppedDownHands, WhatIsTypedOverAListOfFreeTextsIsTheText)
{
    ClickButtonOf("stan").Key("Escape").Key("Tab").Go();
    EXPECT_FALSE(At("stan").property(Signs::Typed).isValid()) << "he has only looked";
    ClickButtonOf("stan").Key("Up").Key("Return").Go();
    EXPECT_EQ(Kept("stan"), "nowy") << "the line above";
    ClickButtonOf("stan").Type("pilny").Click(At("uwagi")).Type("5").Key("Tab").Go();
    EXPECT_EQ(Kept("stan"), "pilny");
    EXPECT_EQ(Kept("uwagi"), "5");
}

TEST_P(TDroppedDownHands, AListFromTheDatabaseBeginsAtThePresentValue)
{
    TClientDataSet towns;
    auto *const name = new TStringField;
    name->SetFieldName("nazwa");
    name->SetDataSet(&towns);
    towns.CreateDataSet();
    for (const char *const town : {"Gdynia", "Kielce", "Olsztyn", "Radom"}) {
        towns.Append();
        name->SetText(town);
        towns.Post();
    }
    QVariantMap values{{"miasto", "Kielce"}};
    ::TFormView card(Form{Lookup("miasto", "Miasto:", {&towns, "nazwa", "nazwa"}), Field("uwagi", "Uwagi:")}, nullptr,
                     ValuesOf(values));
    TTestUser::TurnTo(card);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    const QWidget &town = *card.ControlOf("miasto");
    const auto drop = [&]() -> TTestHands & { return Hands.Click(town, {town.width() - 12, town.height() / 2}); };
    drop().Key("Down").Key("Return").Key("Tab").Type("5").Key("Tab").Go();
    EXPECT_EQ(PlainText(values["miasto"]), "Olsztyn");
    EXPECT_EQ(PlainText(values["uwagi"]), "5");
    drop().Type("Rad").Key("Tab").Go();
    EXPECT_EQ(PlainText(values["miasto"]), "Radom");
    drop().Key("Escape").Key("Tab").Go();
    EXPECT_EQ(PlainText(values["miasto"]), "Radom");
}

TEST_P(TDroppedDownHands, CellsTakeItAlike)
{
    TClientDataSet rows;
    const std::pair<TField *, const char *> fields[] = {
        {new TIntegerField, "rodzaj"}, {new TDateField, "dnia"}, {new TFMTBCDField, "ilosc"}};
    for (const auto &[field, name] : fields) {
        field->SetFieldName(name);
        field->SetDataSet(&rows);
    }
    rows.CreateDataSet();
    for (const int count : {1, 2, 3}) {
        rows.Append();
        rows.SetFieldValues("rodzaj;ilosc", QVariantList{1, count});
        rows.Post();
    }
    rows.First();
    TDataSource source(nullptr, &rows);
    ::TFormView card(Form{
        Grid(&source, {Field("rodzaj").Choices(Kinds).Width(20), Field("dnia").Width(20), Field("ilosc").Width(20)})});
    card.resize(800, 400);
    TTestUser::TurnTo(card);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    const auto *const table = card.findChild<TDBGridMT *>();
    const auto click = [&](int row, int column) -> TTestHands & {
        return Hands.Click(*table->viewport(), table->visualRect(table->Model()->IndexOf(row, column)).center());
    };
    const auto column = [&rows](const char *name) {
        QStringList texts;
        for (int row = 0; row < rows.RecordCount(); ++row)
            texts += PlainText(rows.ValueAt(row, rows[name]));
        return texts.join(' ');
    };
    click(0, 0).Key("F4").Type("Dni").Go();
    click(1, 2).Type("7").Key("Return").Go();
    EXPECT_EQ(column("rodzaj"), "2 1 1");
    EXPECT_EQ(column("ilosc"), "1 7 3");
    click(2, 0).Key("F4").Type("Pra").Key("Tab").Type("28.12.2026").Key("Tab").Go();
    EXPECT_EQ(column("rodzaj"), "2 1 3");
    EXPECT_EQ(column("dnia"), "  2026-12-28");
    click(0, 1).Key("F4").Type("27.12.2026").Go();
    click(0, 2).Type("5").Key("Return").Go();
    EXPECT_EQ(column("dnia"), "2026-12-27  2026-12-28");
    EXPECT_EQ(column("ilosc"), "5 7 3");
    click(0, 0).Type("pra").Key("Down").Type("dni").Key("Down").Type("ako").Key("Tab").Go();
    EXPECT_EQ(column("rodzaj"), "3 2 1") << "a column is typed down";
}

INSTANTIATE_TEST_SUITE_P(Pauses, TDroppedDownHands, testing::Values(0, 100, 300));

} // namespace
