// From the last figure of a table to the dialog's answer, and back.

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"

namespace {

class TAnswerHands : public testing::TestWithParam<int> // the pause
{
};

TEST_P(TAnswerHands, ArrowsLeadBackIntoTheTableAndToNoCommand)
{
    TClientDataSet rows;
    auto *const amount = new TFMTBCDField;
    amount->SetFieldName("kwota");
    amount->SetDataSet(&rows);
    rows.CreateDataSet();
    for (const int value : {10, 20}) {
        rows.Append();
        amount->SetValue(value);
        rows.Post();
    }
    TDataSource source(nullptr, &rows);
    auto *const table = new TDBGridMT;
    table->SetOption(dgEditing, true);
    table->DisableDownKeyAppend = true;
    table->SetDataSource(&source);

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
    EXPECT_EQ(amount->AsInteger(), 8);
    EXPECT_EQ(dialog.focusWidget(), table);
    EXPECT_EQ(commands, 0);
    dialog.hide();
}

TEST_P(TAnswerHands, WhoWasRefusedWithoutAFieldTypesWhereHeGoesHimself)
{
    QVariantMap values{{"opis", "Zwrot"}, {"uwagi", ""}};
    ::TFormView view(Form{Field("opis", "Opis:"), Field("uwagi", "Uwagi:")}, nullptr, ValuesOf(values));
    TTestUser::TurnTo(view);
    TTestHands hands(GetParam());
    hands.Click(*view.ControlOf("opis")).Key("End").Go();

    view.HoldTyping(true);
    TFormDialog refusal("Dokument jest rozliczony.");
    refusal.AddButton("OK", mrOk);
    refusal.open();
    hands.Wait(1000).Key("Return").Wait(200).Type("200").Key("Tab").Type("5").Key("Tab").Go();
    EXPECT_EQ(values["opis"], "Zwrot");
    EXPECT_EQ(values["uwagi"], "") << "which he hasn't seen";
    hands.Key("Tab").Type("5").Key("Tab").Go();
    EXPECT_EQ(values["uwagi"], "5");
}

TEST_P(TAnswerHands, WhoGivesUpARefusedCellTypesIntoItAnew)
{
    TClientDataSet rows;
    auto *const pieces = new TIntegerField;
    pieces->SetFieldName("ilosc");
    pieces->SetDataSet(&rows);
    rows.CreateDataSet();
    rows.Append();
    pieces->SetValue(3);
    rows.Post();
    TDataSource source(nullptr, &rows);
    ::TFormView view(Form{Grid(&source, {Field("ilosc")})});
    TTestUser::TurnTo(view);
    TTestHands hands(GetParam());
    auto *const table = view.findChild<TDBGridMT *>();
    hands.Click(*table->viewport(), table->visualRect(table->model()->index(0, 0)).center()).Type("3o").Go();

    view.HoldTyping(true); // as a save does
    EXPECT_FALSE(table->FinishCell());
    hands.Key("Escape").Type("5").Key("Return").Go();
    EXPECT_EQ(rows.ValueAt(0, pieces), 5);

    table->setCurrentIndex(table->model()->index(0, 0));
    hands.Type("9").Go();
    table->setFocus(); // the window leads him back to the cell that is still open
    table->FocusFieldColumn("ilosc");
    hands.Type("6").Key("Return").Go();
    EXPECT_EQ(rows.ValueAt(0, pieces), 6);
}

INSTANTIATE_TEST_SUITE_P(Pauses, TAnswerHands, testing::Values(0, 100, 300));

} // namespace
