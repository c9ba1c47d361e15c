#include "framework/lists/TFRGridView.h"

#include <QVariantList>
#include <QtTest/QTest>

#include "framework/data/JDB.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "support/TTestUser.h"

namespace {

/// A technology: operations below the parts that they make.
struct TFRGridView : testing::Test
{
    TFRGridView()
    {
        DBScreenApp = &Screen;
        for (const char *const name : {"GUID", "ParentGUID", "nazwa"})
            CreateDataSetField<TStringField>(&Rows, name);
        Rows.CreateDataSet();
        for (const QVariantList &row :
             {QVariantList{"1", "", "Brama"}, QVariantList{"2", "1", "Skrzydło"}, QVariantList{"3", "2", "Spawanie"},
              QVariantList{"4", "", "Furtka"}, QVariantList{"5", "4", "Malowanie"}}) {
            Rows.Append();
            Rows.SetFieldValues("GUID;ParentGUID;nazwa", row);
            Rows.Post();
        }
        Shell.SetupShell(&Rows, kmList, {}, "GUID");
        List = new ::TFRGridView("FRTechnologia");
        Window.setCentralWidget(List);
        Window.resize(500, 300);
        List->SetTree("GUID", "ParentGUID");
        List->SetShell(&Shell);
        TTestUser::TurnTo(Window);
    }
    ~TFRGridView() override
    {
        delete List;
        DBScreenApp = nullptr;
    }

    QPoint PlaceOf(const QString &name) const
    {
        for (int line = 0; line < List->GL()->model()->rowCount(); ++line)
            for (int column = 0; column < List->GL()->model()->columnCount(); ++column)
                if (const QModelIndex index = List->GL()->model()->index(line, column); index.data() == name)
                    return List->GL()->visualRect(index).center();
        return {};
    }

    ::TDefaultDBScreenApplication Screen;
    TTestUser User;
    TClientDataSet Rows;
    TClientDataSetBrowseShell Shell;
    QMainWindow Window;
    ::TFRGridView *List;
};

TEST_F(TFRGridView, ShowsATreeOrATable)
{
    const QAbstractItemModel &lines = *List->GL()->model();
    EXPECT_EQ(lines.rowCount(), 2);
    EXPECT_TRUE(List->LocateKey("2", true));
    EXPECT_EQ(lines.rowCount(), 4) << "the way to it, and what is below it";
    TTestUser::TakePicture(Window);
    EXPECT_FALSE(List->LocateKey("99"));
    List->SetViewKind(::TFRGridView::vkTable);
    EXPECT_EQ(lines.rowCount(), 5);

    // What others stand below is not deleted, and nothing where nobody allows it.
    List->SetViewKind(::TFRGridView::vkTree);
    EXPECT_FALSE(List->CanDelete());
    List->DeleteEnabled = List->DeleteWithoutFlagField = true;
    Rows.Locate("GUID", "2");
    EXPECT_FALSE(List->CanDelete());
    Rows.Locate("GUID", "3");
    EXPECT_TRUE(List->CanDelete());
}

TEST_F(TFRGridView, RowsAreDraggedBelowOthers)
{
    QStringList moves;
    List->SetDragActive([&](const QVariantList &keys, const QVariant &newParent) {
        moves += QVariant(keys).toStringList().join(u' ') + " below " + newParent.toString();
    });
    List->LocateKey("3");
    QWidget &rows = *List->GL()->viewport();
    const auto drag = [&](const QString &from, const QString &to) {
        QTest::mousePress(&rows, Qt::LeftButton, {}, PlaceOf(from));
        const QPoint end = PlaceOf(to);
        QMouseEvent move(QEvent::MouseMove, end, rows.mapToGlobal(end), Qt::NoButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&rows, &move);
        TTestUser::TakePicture(Window);
        QTest::mouseRelease(&rows, Qt::LeftButton, {}, end);
    };
    drag("Spawanie", "Furtka");
    drag("Brama", "Skrzydło"); // which stands below it
    const QPoint from = PlaceOf("Malowanie");
    QTest::mousePress(&rows, Qt::LeftButton, {}, from);
    QMouseEvent slip(QEvent::MouseMove, from - QPoint(0, 11), rows.mapToGlobal(from - QPoint(0, 11)), Qt::NoButton,
                     Qt::LeftButton, {});
    QCoreApplication::sendEvent(&rows, &slip);
    QTest::mouseRelease(&rows, Qt::LeftButton, {}, from - QPoint(0, 11));
    EXPECT_EQ(moves.join(", "), "3 below 4");
}

} // namespace
