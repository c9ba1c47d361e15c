#include "documents/stock/F_DBCStan.h"

#include <QtTest/QTest>

#include "documents/stock/C_StockRows.h"
#include "framework/filters/TEFilters.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/lists/TFLP_Filters.h"
#include "platform/data/Formats.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestLogin.h"
#include "support/TTestMain.h"
#include "support/TTestModules.h"
#include "support/TTestUser.h"

namespace {

/// A clerk at one of the company's workstations, in front of the stock.
class TStockWindow
{
public:
    TStockWindow()
    {
        FiltersEditor = &FEditor;
        FMain.MergeChild(FWindow = new TFDBCStockRows(TPlaces::Shell<TShlStockRows>(siStanyMinimalne)));
        FWindow->SetSidePanelVisible(true);
        for (QAbstractButton *const slide : FWindow->findChildren<QAbstractButton *>())
            if (slide->text() == "Widoki filtrowane...")
                slide->click();
    }
    ~TStockWindow()
    {
        delete FWindow;
        FiltersEditor = nullptr;
    }

    QWidget &Window() { return FMain; }
    TGridList &List() const { return *FWindow->FGL()->GL(); }
    QListWidget &Views() const { return *FWindow->findChild<TFLP_Filters *>()->findChild<QListWidget *>(); }

    void GroupBy(const QString &column)
    {
        List().Model()->columnCount();
        for (QToolButton *const button : FWindow->findChildren<QToolButton *>())
            if (button->text() == "Grupuj wg...") {
                Q_EMIT button->menu()->aboutToShow();
                for (QAction *const choice : button->menu()->actions())
                    if (choice->text() == column)
                        return choice->trigger();
            }
        ADD_FAILURE() << "nothing groups by " << column.toStdString();
    }
    /// What is in sight of the groups.
    QStringList Headings() const
    {
        QStringList headings;
        for (int line = 0; line < List().Model()->rowCount(); ++line)
            if (const QModelIndex index = List().Model()->index(line, 0); List().Model()->IsHeading(index))
                headings += index.data().toString();
        return headings;
    }
    int RowsNotBelowMinimum() const
    {
        const TDataSet &rows = *List().DataSet();
        int count = 0;
        for (int row = 0; row < rows.RecordCount(); ++row)
            count +=
                ToDecimal(rows.ValueAt(row, rows["ilosc"])) >= ToDecimal(rows.ValueAt(row, rows["stan_minimalny"]));
        return count;
    }

private:
    TTestLogin FLogin{"biuro"};
    const TTestModules FModules{AreaModules()};
    TCustomFiltersEditor FEditor;
    TTestMain FMain;
    TFDBCStockRows *FWindow;
};

/// Switches the only condition that is a matter of yes or no on or off.
void SwitchCondition(QDialog &dialog)
{
    TTestUser::Key(dialog, Qt::Key_Space);
    TTestUser::Press(dialog, "OK");
}

} // namespace

TEST(StockRows, AClerkFindsHisNamedViewAtTheNextWorkstation)
{
    TTestUser user;
    QStringList headings;
    {
        TStockWindow first;
        EXPECT_GT(first.RowsNotBelowMinimum(), 0);
        first.GroupBy("Dostawca");
        first.GroupBy("Magazyn");
        user.Expect(SwitchCondition);
        TTestUser::Key(first.Window(), Qt::Key_L, Qt::ControlModifier | Qt::ShiftModifier);
        EXPECT_EQ(first.RowsNotBelowMinimum(), 0);
        headings = first.Headings();
        EXPECT_GT(headings.size(), 3);

        // What the goods of a supplier are worth stands in his heading, warehouses below it.
        first.List().setFocus();
        first.List().setCurrentIndex(first.List().Model()->index(1, 0));
        TTestUser::Key(first.Window(), Qt::Key_Right);
        TTestUser::Key(first.Window(), Qt::Key_Down);
        TTestUser::Key(first.Window(), Qt::Key_Return);
        TTestUser::TakePicture(first.Window());
        user.Expect([](QDialog &dialog) {
            TTestUser::Type(dialog, "Braki u dostawców");
            TTestUser::Press(dialog, "OK");
        });
        TTestUser::Press(first.Window(), "Zapisz widok jako...");

        // From then on he looks at something else in his own list.
        TTestUser::TurnTo(first.Window());
        first.Views().setCurrentItem(first.Views().findItems("domyślny", Qt::MatchContains).value(0));
        first.Views().setFocus();
        TTestUser::Key(first.Window(), Qt::Key_Return);
        first.List().SetGroups({});
        user.Expect(SwitchCondition);
        TTestUser::Key(first.Window(), Qt::Key_L, Qt::ControlModifier | Qt::ShiftModifier);
    }
    TStockWindow next;
    EXPECT_GT(next.RowsNotBelowMinimum(), 0);
    EXPECT_TRUE(next.Headings().isEmpty());
    const auto saved = next.Views().findItems("Braki u dostawców", Qt::MatchExactly);
    ASSERT_EQ(saved.size(), 1);
    next.Views().setCurrentItem(saved.first());
    next.Views().setFocus();
    TTestUser::Key(next.Window(), Qt::Key_Return);
    EXPECT_EQ(next.RowsNotBelowMinimum(), 0);
    EXPECT_EQ(next.Headings(), headings);
    TTestUser::TakePicture(next.Window());
}
