// A warning comes up between two fields.

#include <QVariantMap>
#include <QtTest/QTest>

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/forms/TFormDialog.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"

namespace {

class TBetweenFieldsHands : public testing::TestWithParam<int> // the pause
{
};

TEST_P(TBetweenFieldsHands, TheFieldThatOneWasGoingToIsReplacedLikeAnyOther)
{
    TClientDataSet currencies;
    auto *const name = new TStringField;
    name->SetFieldName("nazwa");
    name->SetDataSet(&currencies);
    currencies.CreateDataSet();
    for (const char *const currency : {"PLN", "EUR"}) {
        currencies.Append();
        name->SetValue(currency);
        currencies.Post();
    }
    QVariantMap values{{"waluta", "PLN"}, {"uwagi", "PLN"}};
    const auto warn = [] {
        ::TFormDialog warning("Uwaga");
        warning.SetForm(Form{Text("Krajowy numer rachunku powinien mieć 26 cyfr.")});
        warning.AddButton("OK", mrOk);
        QTimer::singleShot(5000, &warning, &QDialog::reject); // nobody has answered
        warning.exec();
    };
    ::TFormView card(Form{Field("rachunek", "&Rachunek:").OnChange(warn),
                          Lookup("waluta", "&Waluta:", {&currencies, "nazwa", "nazwa"}), Field("uwagi", "&Uwagi:")},
                     nullptr, ValuesOf(values));
    TTestUser::TurnTo(card);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&card));
    QString number = "1";
    for (const auto &[field, key] : {std::pair("waluta", "alt+w"), {"uwagi", "alt+u"}, {"waluta", "Tab"}}) {
        values[field] = "PLN";
        card.Refresh();
        number += "2";
        TTestHands hands(GetParam());
        hands.Key("alt+r").Type(number).Key(key).Wait(500).Key("Return").Wait(100).Type("EUR").Key("Tab").Go();
        EXPECT_EQ(PlainText(values[field]), "EUR") << key;
    }
}

INSTANTIATE_TEST_SUITE_P(Pauses, TBetweenFieldsHands, testing::Values(0, 100, 300));

} // namespace
