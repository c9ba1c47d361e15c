#include "framework/grids/TJDBTreeView.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestUser.h"

#include <QtTest/QTest>

namespace {

struct TGroups : TClientDataSet
{
    TGroups()
    {
        for (const char *name : {"id", "nad", "nazwa", "wybrana"}) {
            auto *const field = new TStringField;
            field->SetFieldName(name);
            field->SetDataSet(this);
        }
        CreateDataSet();
        // "krąg" and "wir" stand below each other.
        for (const QVariantList &row : {QVariantList{"1", "", "Stal", "0"},
                                        {"3", "2", "Rury", "1"},
                                        {"2", "1", "Profile", "abc"},
                                        {"4", "1", "Blachy", {}},
                                        {"5", "99", "Usługi", {}},
                                        {"6", "7", "krąg", {}},
                                        {"7", "6", "wir", {}}}) {
            Append();
            SetFieldValues("id;nad;nazwa;wybrana", row);
            Post();
        }
    }
};

/// "Stal(Profile(Rury) Blachy) Usługi"
QString Shape(const QAbstractItemModel &model, const QModelIndex &parent = {})
{
    QStringList texts;
    for (int row = 0; row < model.rowCount(parent); ++row) {
        const QModelIndex node = model.index(row, 0, parent);
        const QString below = Shape(model, node);
        texts += node.data().toString() + (below.isEmpty() ? QString() : '(' + below + ')');
    }
    return texts.join(' ');
}

} // namespace

TEST(TJDBTreeView, ShowsRowsBelowEachOther)
{
    TGroups groups;
    TDataSource source(nullptr, &groups);
    TJDBTreeView tree;
    tree.SetFields("id", "nad", {Field("nazwa", "Grupa"), Field("id", "Numer")});
    tree.SetDataSource(&source);
    tree.SetCheckField("wybrana");
    tree.resize(500, 300);
    tree.show();
    TTestUser::TurnTo(tree);
    EXPECT_EQ(Shape(*tree.model()), "Stal(Profile(Rury) Blachy) Usługi wir(krąg)");

    // Both move about together; a node that was hidden is shown.
    groups.Locate("nazwa", "Rury");
    EXPECT_EQ(tree.currentIndex().data(), "Rury");
    EXPECT_TRUE(tree.isExpanded(tree.currentIndex().parent()));
    TTestUser::Key(tree, Qt::Key_Up);
    EXPECT_EQ(groups["nazwa"]->AsString(), "Profile");

    // A text that is no number is no tick; ticking saves it.
    EXPECT_EQ(tree.currentIndex().siblingAtColumn(0).data(Qt::CheckStateRole), Qt::Unchecked);
    TTestUser::Key(tree, Qt::Key_Space);
    EXPECT_EQ(groups["wybrana"]->AsString(), "1");
    if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
        tree.grab().save(folder + "/tree.png");

    // The open branches stay open while rows come, move and go.
    tree.AddNode(true);
    TTestUser::Type(tree, "Ceowniki");
    TTestUser::Key(tree, Qt::Key_Return);
    QTest::qWait(0);
    groups.Post();
    EXPECT_EQ(Shape(*tree.model()), "Stal(Profile(Rury Ceowniki) Blachy) Usługi wir(krąg)");
    groups.Edit();
    groups["nad"]->SetValue("5");
    groups.Post();
    EXPECT_EQ(Shape(*tree.model()), "Stal(Profile(Rury) Blachy) Usługi(Ceowniki) wir(krąg)");
    groups.Locate("nazwa", "Profile");
    EXPECT_TRUE(tree.isExpanded(tree.currentIndex().siblingAtColumn(0)));
    tree.DeleteNode();
    EXPECT_EQ(Shape(*tree.model()), "Stal(Blachy) Usługi(Ceowniki) wir(krąg)");
}
