// From the last figure of a table to the dialog's answer, and back.

#include <QScopedValueRollback>

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

class TAnswerHands : public testing::TestWithParam<int> // the pause
{
protected:
    TAnswerHands()
    {
        Amount.SetFieldName("kwota");
        Amount.SetDataSet(&Rows);
        Rows.CreateDataSet();
        for (const int value : {10, 20}) {
            Rows.Append();
            Amount.SetValue(value);
            Rows.Post();
        }
    }

    TClientDataSet Rows;
    TFMTBCDField &Amount = *new TFMTBCDField;
    TDataSource Source{nullptr, &Rows};
};

TEST_P(TAnswerHands, ArrowsLeadBackIntoTheTableAndToNoCommand)
{
    auto *const table = new TDBGridMT;
    table->SetOption(dgEditing, true);
    table->DisableDownKeyAppend = true;
    table->SetDataSource(&Source);

    int commands = 0;
    TFormDialog dialog("Rozliczenie");
    dialog.SetForm(Form{Control(table)});
    const QPushButton *const ok = dialog.AddButton("OK", mrOk);
    dialog.AddButton("Anuluj", mrCancel);
    dialog.AddSideButton("Cofnij wszystkie", [&commands] { ++commands; });
    TTestUser::TurnTo(dialog);

    TTestHands hands(GetParam());
    hands.Click(*table->viewport(), table->visualRect(table->currentIndex()).center());
    hands.Type("7").Key("Return").Key("Return").Go();
    EXPECT_EQ(dialog.focusWidget(), ok);
    hands.Key("Up").Type("8").Key("Return").Key("Return").Key("Left").Go();
    EXPECT_EQ(Amount.AsInteger(), 8);
    EXPECT_EQ(dialog.focusWidget(), table);
    EXPECT_EQ(commands, 0);
    dialog.hide();
}

TEST_P(TAnswerHands, ALetterThatNoFieldHasIsAnAccentOrLeadsNowhere)
{
    QString symbol, name;
    TFormDialog dialog("Brygada");
    dialog.SetForm(Form{Input(name, "&Opis:"), Input(symbol, "&Symbol:")});
    dialog.AddButton("OK", mrOk);
    TTestUser::TurnTo(dialog);
    TTestHands(GetParam()).Type("Wa").Key("alt+z").Type("ne").Key("alt+s").Type("B5").Key("alt+t").Type("Laser").Go();
    dialog.View()->TakeOver();
    EXPECT_EQ(symbol, "B5");
    EXPECT_EQ(name, "Wane");
    dialog.View()->HoldTyping(false);
    TTestHands(GetParam()).Key("alt+o").Type("Anna").Key("alt+c").Type("Kierowca").Go();
    dialog.View()->TakeOver();
    EXPECT_EQ(name, "Anna") << "no word goes on so";
    dialog.hide();
}

TEST_P(TAnswerHands, WhoInsistsOnAFieldByItsLetterTypesThere)
{
    const TShownMain main;
    QString symbol, name;
    TFormDialog dialog("Brygada");
    dialog.SetForm(Form{Input(name, "&Opis:"), Input(symbol, "&Symbol:")});
    dialog.AddButton("OK", mrOk);
    TTestUser::TurnTo(dialog);
    dialog.View()->HoldTyping(true);
    TTestHands(GetParam()).Type("Anna").Wait(1200).Key("alt+o").Type("Ewa").Key("Tab").Go();
    EXPECT_EQ(name, "Ewa");
    dialog.View()->HoldTyping(true);
    TTestHands(GetParam()).Type("Anna").Key("alt+o").Type("Ewa").Key("ctrl+F8").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: Anna; Ewa"));
    dialog.hide();
}

TEST_P(TAnswerHands, ATextBehindTheLetterOfATickWasMeantForAnotherField)
{
    bool isAgent = false;
    QString kind;
    TFormDialog dialog("Kontrahent");
    dialog.SetForm(Form{Input(isAgent, "&Akwizytor"), Input(kind, "&Kategorie:")});
    dialog.AddButton("OK", mrOk);
    TTestUser::TurnTo(dialog);
    TTestHands(GetParam()).Key("alt+a").Type("Prosi o atesty").Key("Return").Go();
    dialog.View()->TakeOver();
    EXPECT_FALSE(isAgent);
    EXPECT_EQ(kind, "");
    dialog.hide();
}

TEST_P(TAnswerHands, WhatWentNowhereIsNamedAlsoBehindAClickAndAnotherRefusal)
{
    const TShownMain main;
    QString discount, condition;
    TFormDialog dialog("Rabat");
    dialog.SetForm(Form{Input(discount, "Rabat:"), Input(condition, "Warunek:")});
    const QPushButton *const ok = dialog.AddButton("OK", mrOk);
    QString told;
    const QScopedValueRollback<decltype(::TApplication::ShowError)> show(
        ::TApplication::ShowError, [&](const std::exception &error) { told = error.what(); });
    TTestUser::TurnTo(dialog);
    TTestHands hands(GetParam());
    hands.Key("alt+k").Type("7").Key("Return").Go();
    dialog.View()->HoldTyping(true);
    hands.Type("8").Key("Return").Click(*ok).Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 7"));
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 8"));
    EXPECT_TRUE(told.contains("nie trafiło do żadnego pola")) << "nothing is saved";
    dialog.hide();
    hands.Click(main).Go();
}

TEST_P(TAnswerHands, AWordThatAMessageHasCutOffIsTypedAnew)
{
    if (GetParam() > 0) // the word is typed at one go
        return;
    QVariantMap values{{"opis", ""}, {"uwagi", ""}};
    ::TFormView view(Form{Field("opis", "Opis:"), Field("uwagi", "Uwagi:")}, nullptr, ValuesOf(values));
    TFormDialog message("Cena jest niższa od ceny zakupu.");
    message.AddButton("OK", mrOk);
    QObject::connect(qobject_cast<QLineEdit *>(view.ControlOf("opis")), &QLineEdit::textEdited, &message,
                     [&, shown = false](const QString &text) mutable {
                         if (text == "FE" && !std::exchange(shown, true))
                             message.open();
                     });
    TTestUser::TurnTo(view);
    TTestHands(0).Click(*view.ControlOf("opis")).Type("FEP-0002").Wait(1000).Key("Return").Wait(300).Go();
    TTestHands(0).Type("FEP-0002").Key("Tab").Go();
    EXPECT_EQ(values["opis"], "FEP-0002");
}

TEST_P(TAnswerHands, WhoWasRefusedWithoutAFieldTypesWhereHeGoesHimself)
{
    for (const char *const way : {"Tab", "alt+u"}) {
        SCOPED_TRACE(way);
        QVariantMap values{{"opis", "Zwrot"}, {"uwagi", ""}};
        ::TFormView view(Form{Field("opis", "Opis:"), Field("uwagi", "&Uwagi:")}, nullptr, ValuesOf(values));
        TTestUser::TurnTo(view);
        TTestHands hands(GetParam());
        hands.Click(*view.ControlOf("opis")).Key("End").Go();

        view.HoldTyping(true);
        TFormDialog refusal("Dokument jest rozliczony.");
        refusal.AddButton("OK", mrOk);
        refusal.open();
        hands.Wait(1000).Key("Return").Wait(200).Type("200").Key(way).Type("5").Key("Tab").Go();
        EXPECT_EQ(values["opis"], "Zwrot");
        EXPECT_EQ(values["uwagi"], "") << "which he hasn't seen";
        hands.Wait(3000).Key(way).Type("5").Key("Tab").Go(); // he has looked
        EXPECT_EQ(values["uwagi"], "5");
    }
}

TEST_P(TAnswerHands, WhoGivesUpARefusedCellTypesIntoItAnew)
{
    Rows.First();
    ::TFormView view(Form{Grid(&Source, {Field("kwota")})});
    TTestUser::TurnTo(view);
    TTestHands hands(GetParam());
    auto *const table = view.findChild<TDBGridMT *>();
    hands.Click(*table->viewport(), table->visualRect(table->model()->index(0, 0)).center()).Type("3o").Go();

    view.HoldTyping(true); // as a save does
    EXPECT_FALSE(table->FinishCell());
    hands.Key("Escape").Type("5").Key("Return").Go();
    EXPECT_EQ(PlainText(Rows.ValueAt(0, &Amount)), "5");
}

TEST_P(TAnswerHands, ARefusedFigureOfADialogIsTypedAnewAtOnce)
{
    TDecimal amount;
    TFormDialog dialog("Kwota");
    dialog.SetForm(Form{Input(amount, "Kwota:")});
    const QPushButton *const ok = dialog.AddButton("OK", mrOk);
    new QShortcut(QKeySequence("Ctrl+F10"), &dialog, [ok] { const_cast<QPushButton *>(ok)->click(); });
    TTestUser::TurnTo(dialog);
    TTestHands(GetParam()).Type("3,,").Key("ctrl+F10").Type("5").Key("Tab").Go();
    EXPECT_EQ(amount, 5);
    dialog.hide();
}

TEST_P(TAnswerHands, NoWordPressesAButton)
{
    TFormDialog dialog("Parametry klonowania");
    dialog.SetForm(Form{Text("Sklonować cennik?")});
    dialog.AddButton("OK", mrOk)->setFocus();
    TTestUser::TurnTo(dialog);
    TTestHands hands(GetParam());
    hands.Type("Klon typowany szybko").Key("Return").Go();
    EXPECT_TRUE(dialog.isVisible());
    hands.Wait(800).Key("Return").Go();
    EXPECT_FALSE(dialog.isVisible());
}

INSTANTIATE_TEST_SUITE_P(Pauses, TAnswerHands, testing::Values(0, 100, 300));

} // namespace
