#include "framework/lists/TFLP_Filters.h"

#include <QtTest/QTest>

#include "framework/filters/TEFilters.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/contractors/F_DBCKontrahent.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestLogin.h"
#include "support/TTestMain.h"
#include "support/TTestModules.h"
#include "support/TTestUser.h"

namespace {

/// A clerk at one of the company's workstations, in front of the contractors.
class TWorkstation
{
public:
    TWorkstation()
    {
        FiltersEditor = &FEditor;
        FMain.MergeChild(List = new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent)));
    }
    ~TWorkstation()
    {
        delete List;
        FiltersEditor = nullptr;
    }

    QStringList Names() const
    {
        const TDataSet &rows = *List->FGL()->GetDataSet();
        QStringList names;
        for (int row = 0; row < rows.RecordCount(); ++row)
            names += rows.ValueAt(row, rows["nazwa"]).toString();
        return names;
    }
    QWidget &Window() { return FMain; }

private:
    TTestLogin FLogin{"biuro"};
    const TTestModules FModules{AreaModules()};
    TCustomFiltersEditor FEditor;
    TTestMain FMain;

public:
    TFDBCKontrahent *List;
};

TEST(TFLP_Filters, AFilterSavedUnderANameIsThereAtTheNextWorkstation)
{
    TTestUser user;
    int all = 0;
    {
        TWorkstation first;
        all = int(first.Names().size());
        user.Expect([](QDialog &dialog) {
            TTestUser::Type(dialog, "stal"); // "Nazwa kontrahenta zawiera"
            TTestUser::Press(dialog, "Zachowaj jako ...");
            TTestUser::Press(dialog, "OK");
        });
        user.Expect([](QDialog &dialog) {
            TTestUser::Type(dialog, "Firmy stalowe");
            TTestUser::Press(dialog, "OK");
        });
        TTestUser::Key(first.Window(), Qt::Key_L, Qt::ControlModifier | Qt::ShiftModifier);
        const QStringList found = first.Names();
        EXPECT_LT(found.size(), all);
        EXPECT_EQ(found.filter("stal", Qt::CaseInsensitive), found);
        EXPECT_FALSE(found.isEmpty());

        // Nothing is asked when the list is only read again.
        TTestUser::Key(first.Window(), Qt::Key_F5);
        EXPECT_EQ(first.Names(), found);
    }
    TWorkstation next;
    EXPECT_LT(next.Names().size(), all) << "as he left it";
    user.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Space); // switches the only condition off
        TTestUser::Press(dialog, "OK");
    });
    next.List->FGL()->ExecuteGUI(gtShowFilters);
    EXPECT_EQ(next.Names().size(), all);

    next.List->SetSidePanelVisible(true);
    for (QAbstractButton *const slide : next.List->findChildren<QAbstractButton *>())
        if (slide->text() == "Widoki filtrowane...")
            slide->click();
    auto *const views = next.List->findChild<TFLP_Filters *>()->findChild<QListWidget *>();
    const auto saved = views->findItems("Firmy stalowe", Qt::MatchExactly);
    ASSERT_EQ(saved.size(), 1);
    QCoreApplication::processEvents();
    TTestUser::TakePicture(next.Window());
    views->setCurrentItem(saved.first());
    views->setFocus();
    TTestUser::Key(next.Window(), Qt::Key_Return);
    EXPECT_LT(next.Names().size(), all);

    // What he changes in a view is no change of his own list.
    user.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "hale");
        TTestUser::Press(dialog, "OK");
    });
    next.List->FGL()->ExecuteGUI(gtShowFilters);
    EXPECT_LT(next.Names().size(), all);

    const auto own = views->findItems("<domyślny>", Qt::MatchExactly);
    ASSERT_EQ(own.size(), 1);
    views->setCurrentItem(own.first());
    TTestUser::Key(next.Window(), Qt::Key_Return);
    EXPECT_EQ(next.Names().size(), all) << "his own list is as he left it";
}

} // namespace
