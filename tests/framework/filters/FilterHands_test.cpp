// From a condition to its values, as fast as hands are.

#include "framework/filters/TEFilters.h"

#include <QTreeWidget>

#include "framework/filters/TFilterConteners.h"
#include "platform/data/TClientDataSet.h"
#include "platform/forms/TDBGridMT.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

class TFilterHands : public testing::TestWithParam<int> // the pause
{
protected:
    TFilterHands()
    {
        Filters.Filters.Define({Filter("firma", "Kontrahent").LookUp("nazwa", "nazwa", [this] { return Firms.get(); }),
                                Filter("towar", "Towar").LookUp("nazwa", "nazwa", [this] { return Goods.get(); })});
    }

    static std::unique_ptr<TClientDataSet> NewRows(const QStringList &names)
    {
        auto rows = std::make_unique<TClientDataSet>();
        auto *const name = new TStringField;
        name->SetFieldName("nazwa");
        name->SetDataSet(rows.get());
        rows->CreateDataSet();
        for (const QString &one : names) {
            rows->Append();
            name->SetValue(one);
            rows->Post();
        }
        return rows;
    }

    const std::unique_ptr<TClientDataSet> Firms = NewRows({"Alfa", "Brzezina", "Stalmet"}),
                                          Goods = NewRows({"Belka", "Kątownik", "Rura"});
    TFilterConteners Filters{"cdsDokumenty"};
};

TEST_P(TFilterHands, AClickSetsTheConditionThatWasChosenBeforeIt)
{
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        auto *const list = dialog.findChild<QTreeWidget *>();
        const QTableView *const values = dialog.findChild<TDBGridMT *>();
        ASSERT_TRUE(values);
        const QPoint third =
            values->viewport()->mapTo(&dialog, values->visualRect(values->model()->index(2, 0)).center());
        TTestHands hands(GetParam());
        hands.Click(*list->viewport(), list->visualItemRect(list->topLevelItem(1)).center()).Click(dialog, third).Go();
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(TCustomFiltersEditor().Edit(Filters));
    EXPECT_EQ(Filters.GetSQLWhere().ToString(), "((towar = 'Rura'))");
}

TEST_P(TFilterHands, ANameThatTheListLacksIsMendedBeforeTheNextCondition)
{
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        auto *const list = dialog.findChild<QTreeWidget *>();
        TTestHands hands(GetParam());
        hands.Type("Stelmet").Click(*list->viewport(), list->visualItemRect(list->topLevelItem(1)).center());
        hands.Wait(500).Type("Stalmet").Go();
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(TCustomFiltersEditor().Edit(Filters));
    EXPECT_EQ(Filters.GetSQLWhere().ToString(), "((firma = 'Stalmet'))");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TFilterHands, testing::Values(0, 50, 100, 300));

} // namespace
