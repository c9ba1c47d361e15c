// "..." beside a field in which somebody has typed what isn't there.

#include <QToolButton>

#include "framework/data/SqlWork.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"
#include "support/TTestMasterdata.h"

namespace {

class TChooserHands : public TTestMasterdata, public testing::WithParamInterface<int>
{
protected:
    static QVariant KeyOf(const char *symbol)
    {
        return SqlWork->GetValue({"SELECT GUID FROM kontrah WHERE Symbol = ?", symbol});
    }
    /// With a text in the field, and its "..." pressed.
    static void In(const char *field, const char *text, const std::function<void(TEData &card, TTestHands &hands)> &go)
    {
        TTestCard::With([] { TPlaces::Place(siKontrahent)->ModifyItem(KeyOf("HALMET"), omEdit); },
                        [&](TEData &card) {
                            QWidget *const control = card.findChild<TFormView *>()->ControlOf(field);
                            TTestHands hands(GetParam());
                            hands.Click(*control).Type(text);
                            hands.Click(*control->parentWidget()->findChild<QToolButton *>());
                            go(card, hands);
                            card.hide();
                        });
    }
};

TEST_P(TChooserHands, EnterTakesNoOtherRowThanTheOneThatWasTyped)
{
    for (const auto &[field, text] : {std::pair("platnikGUID", "zzzz"), std::pair("NazwaMiasta", "Xyzowo")})
        In(field, text, [&, field = field](TEData &card, TTestHands &hands) {
            const QVariant before = card.GetBrowseShell()->FieldByName(field)->Value();
            hands.Key("Return").Key("Escape").Key("Escape").Go();
            EXPECT_EQ(card.GetBrowseShell()->FieldByName(field)->AsString(),
                      field == QString("NazwaMiasta") ? "Xyzowo" : before.toString());
        });
}

TEST_P(TChooserHands, WhatIsTypedNextIsLookedForInstead)
{
    In("platnikGUID", "zzzz", [](TEData &card, TTestHands &hands) {
        hands.Type("WODKAN").Key("Return").Go();
        EXPECT_EQ(card.GetBrowseShell()->FieldByName("platnikGUID")->Value(), KeyOf("WODKAN"));
    });
}

/// It comes on the page where the last one was left, and there the letter of a field on the first page means another.
TEST_P(TChooserHands, ACardDoesNotCloseWithWhatWentNowhere)
{
    const auto edit = [](const std::function<void(TEData & card)> &work) {
        TTestCard::With([] { TPlaces::Place(siKontrahent)->ModifyItem(KeyOf("HALMET"), omEdit); }, work);
    };
    edit([&](TEData &card) {
        card.findChild<TFormView *>()->GoTo("kredyt");
        TTestHands(GetParam()).Wait(300).Type("38000").Key("Return").Key("ctrl+F10").Go();
    });
    edit([&](TEData &card) {
        Person.Expect([](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
            TTestUser::Press(message, "OK");
        });
        TTestHands(GetParam()).Wait(300).Key("alt+u").Type("Nowa 9").Key("Return").Key("ctrl+F10").Go();
        EXPECT_TRUE(card.isVisible());
        card.hide();
    });
}

/// It has asked for what stands in the first fields, and its card comes without having been asked for.
TEST_P(TChooserHands, WhatIsTypedBehindAWizardReplacesNothing)
{
    TEData::JustMade = KeyOf("HALMET");
    TTestCard::With([] { TPlaces::Place(siKontrahent)->ModifyItem(KeyOf("HALMET"), omEdit); },
                    [&](TEData &card) {
                        TTestHands hands(GetParam());
                        hands.Wait(300);
                        for (const QString save : {"ctrl+F10", "ctrl+F10", "ctrl+F9", "Return"}) {
                            if (save == "ctrl+F10") // he may do at once what it says
                                Person.Expect([](QDialog &message) {
                                    EXPECT_TRUE(TTestUser::Sees(message, "Otwarta jest karta: "));
                                    TTestUser::Press(message, "OK");
                                });
                            hands.Type("Monter").Key("Return").Type("Anna").Key(save).Go();
                        }
                        EXPECT_TRUE(card.isVisible());
                        EXPECT_FALSE(card.HasChanges());
                        EXPECT_EQ(card.GetBrowseShell()->FieldByName("Symbol")->AsString(), "HALMET");
                        card.hide();
                    });
    EXPECT_TRUE(KeyOf("HALMET").isValid());
}

/// The card comes on the page where something else was typed last, and there the letter has another field.
TEST_P(TChooserHands, ALetterOfASeriesFillsInNoOtherField)
{
    const auto edit = [&](const char *symbol, const std::function<void(TTestHands & hands)> &type,
                          bool isLost = false) {
        TTestCard::With([&] { TPlaces::Place(siKontrahent)->ModifyItem(KeyOf(symbol), omEdit); },
                        [&](TEData &card) {
                            TTestHands hands(GetParam());
                            hands.Wait(300);
                            type(hands);
                            if (isLost)
                                Person.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); });
                            hands.Key("ctrl+F10").Go();
                            if (isLost)
                                card.hide();
                        });
    };
    const QString town = SqlWork->GetStringValue("SELECT NazwaMiasta FROM kontrah WHERE Symbol = 'KOMPOL'");
    edit("HALMET", [](TTestHands &hands) { hands.Key("alt+3").Key("alt+m").Type("31"); });
    edit("LOGPARK", [](TTestHands &hands) { hands.Key("alt+m").Type("32").Key("alt+1").Key("alt+u").Type("Wodna 9"); });
    edit(
        "KOMPOL", [](TTestHands &hands) { hands.Key("alt+m").Type("33"); }, true);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT NazwaMiasta FROM kontrah WHERE Symbol = 'KOMPOL'"), town);
}

INSTANTIATE_TEST_SUITE_P(Pauses, TChooserHands, testing::Values(0, 100, 1000));

} // namespace
