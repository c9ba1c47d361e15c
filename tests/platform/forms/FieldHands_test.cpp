// Fields of a card, filled in as fast and as slowly as people do.

#include "platform/forms/TFormView.h"

#include "platform/data/Formats.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"

#include <QVariantMap>
#include <QtTest/QTest>

namespace {

class TFieldHands : public testing::TestWithParam<int> // the pause
{
protected:
    TFieldHands()
        : Values{{"kwota", QVariant::fromValue(TDecimal())},
                 {"limit", QVariant::fromValue(TDecimal::FromUnits(123456, 2))}},
          View(
              Form{
                  Field("nazwa", "Nazwa:"),
                  Field("kwota", "Kwota:").As(ekNumber).Format("#,##0.00"),
                  Field("limit", "Limit:").As(ekNumber).Format("#,##0.00"),
              },
              nullptr, ValuesOf(Values))
    {
        TTestUser::TurnTo(View);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&View));
    }

    QVariantMap Values;
    ::TFormView View;
    TTestHands Hands{GetParam()};
};

TEST_P(TFieldHands, WhatIsTypedAfterAClickIsStored)
{
    Hands.Click(*View.ControlOf("nazwa")).Type("Hala K-101").Key("Tab").Go();
    EXPECT_EQ(Values["nazwa"], "Hala K-101");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TFieldHands, testing::Values(0, 100, 300, 1000));

} // namespace
