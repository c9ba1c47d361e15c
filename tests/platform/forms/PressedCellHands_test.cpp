// A click that ends what is typed in a field, whose answer moves the rows under the mouse.

#include "platform/forms/PressedCell.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"

#include <QtTest/QTest>

namespace {

class TPressedCellHands : public testing::TestWithParam<int> // the pause
{
protected:
    TPressedCellHands()
    {
        auto *const name = new TStringField;
        name->SetFieldName("symbol");
        name->SetDataSet(&Rows);
        Fill();
        View.resize(700, 400);
        TTestUser::TurnTo(View);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&View));
        Table->SetOption(dgMultiSelect, true);
        Table->SetIndicators(inCheck);
    }

    void Fill()
    {
        Rows.CreateDataSet();
        for (int number = 100; number < 200; ++number) {
            Rows.Append();
            Rows["symbol"]->SetValue(QString("S-%1").arg(number));
            Rows.Post();
        }
        Rows.First();
    }

    QPoint PlaceOf(int row) const { return Table->visualRect(Table->Model()->IndexOf(row)).center(); }

    TClientDataSet Rows;
    TDataSource Source{nullptr, &Rows};
    QString Sought;
    std::function<void()> Answer = [this] { Rows.Locate("symbol", Sought); };
    ::TFormView View{Form{Input(Sought, "Szukaj:").OnChange([this] { Answer(); }), Grid(&Source, {Field("symbol")})}};
    TDBGridMT *Table = View.findChild<TDBGridMT *>();
    const QWidget &Search = *View.findChild<QLineEdit *>();
    TTestHands Hands{GetParam()};
};

TEST_P(TPressedCellHands, IsThatOfTheRowWhichWasSeen)
{
    Hands.Click(Search).Type("S-160").Click(*Table->viewport(), PlaceOf(3)).Go();
    EXPECT_EQ(Rows["symbol"]->AsString(), "S-103");
    EXPECT_EQ(Table->SelectedPlaces(), QList{3});
    const QPoint seen = PlaceOf(4);
    Hands.Click(Search).Type("S-170").Drag(*Table->viewport(), seen, seen + QPoint(3, 1)).Go();
    EXPECT_EQ(Rows["symbol"]->AsString(), "S-104") << "a hand slips";
    EXPECT_EQ(Table->SelectedPlaces(), QList{4});
}

TEST_P(TPressedCellHands, IsThatOfTheRowWhichWasReadAnew)
{
    Answer = [this] {
        Rows.Close();
        Fill();
        Rows.Locate("symbol", Sought);
    };
    Hands.Click(Search).Type("S-160").Click(*Table->viewport(), PlaceOf(3)).Go();
    EXPECT_EQ(Rows["symbol"]->AsString(), "S-103");

    Answer = [this] {
        Rows.SetFilter("symbol > 'S-150'");
        Rows.SetFiltered(true);
    };
    const QPoint seen = PlaceOf(3);
    Hands.Click(Search).Type("S-161").Click(*Table->viewport(), seen).Go();
    EXPECT_EQ(Rows["symbol"]->AsString(), "S-151") << "it is gone, and no other one was meant";
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPressedCellHands, testing::Values(0, 100, 300));

} // namespace
