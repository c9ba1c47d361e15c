// Fields of a card, filled in as fast and as slowly as people do.

#include "platform/forms/TFormView.h"

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"

#include <QClipboard>
#include <QVariantMap>
#include <QtTest/QTest>

namespace {

class TFieldHands : public testing::TestWithParam<int> // the pause
{
protected:
    TFieldHands()
        : Values{{"kwota", QVariant::fromValue(TDecimal())},
                 {"limit", QVariant::fromValue(TDecimal::FromUnits(123456, 2))}},
          Towns(NewTowns()), View(
                                 Form{
                                     Field("nazwa", "Nazwa:"),
                                     Field("kwota", "Kwota:").As(ekNumber).Format("#,##0.00"),
                                     Field("limit", "Limit:").As(ekNumber).Format("#,##0.00"),
                                     Lookup("miasto", "Miasto:", {Towns.get(), "nazwa", "nazwa"}).AnyText(),
                                     Field("dnia", "Dnia:").As(ekDate),
                                     Field("opis", "Opis:").Lines(3),
                                     Field("skrytka", "Skrytka pocztowa:"),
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

    QVariantMap Values;
    std::unique_ptr<TClientDataSet> Towns;
    ::TFormView View;
    TTestHands Hands{GetParam()};
};

TEST_P(TFieldHands, WhatIsTypedAfterAClickIsStored)
{
    Hands.Click(At("nazwa")).Type("Hala K-101").Key("Tab").Go();
    EXPECT_EQ(Kept("nazwa"), "Hala K-101");
    Hands.Click(At("kwota")).Type("5000").Key("Tab").Go();
    EXPECT_EQ(Kept("kwota"), "5000");
    Hands.DoubleClick(At("limit")).Type("7").Key("Tab").Go();
    EXPECT_EQ(Kept("limit"), "7");
    Hands.Click(At("dnia")).Type("26,12,2026").Key("Tab").Go();
    EXPECT_EQ(Kept("dnia"), "2026-12-26");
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
    EXPECT_EQ(Kept("miasto"), "Kraków");
    EXPECT_EQ(Kept("skrytka"), "12");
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
}

INSTANTIATE_TEST_SUITE_P(Pauses, TFieldHands, testing::Values(0, 100, 300, 1000));

} // namespace
