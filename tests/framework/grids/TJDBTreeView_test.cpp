#include "framework/grids/TJDBTreeView.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestUser.h"

#include <QVariantList>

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

/// What is in sight, each line behind the dots of its level: "Stal .Profile ..Rury .Blachy Usługi"
QString Lines(const TJDBTreeView &tree)
{
    QStringList lines;
    for (int line = 0; line < tree.model()->rowCount(); ++line) {
        const QModelIndex index = tree.model()->index(line, 0);
        lines += QString(tree.Model()->LevelOf(index), '.') + index.data().toString();
    }
    return lines.join(' ');
}

} // namespace

TEST(TJDBTreeView, KeepsItsNodeWhenTheRowsAreReadAgain)
{
    TGroups groups;
    TDataSource source(nullptr, &groups);
    TJDBTreeView tree;
    tree.SetFields("id", "nad", {Field("nazwa", "Grupa")});
    tree.SetDataSource(&source);
    groups.Locate("nazwa", "Rury");
    const QString lines = Lines(tree);
    const QByteArray rows = groups.Data();

    groups.DisableControls();
    groups.Close();
    groups.SetData(rows);
    groups.Locate("nazwa", "Rury");
    groups.EnableControls();
    EXPECT_EQ(Lines(tree), lines);
    EXPECT_EQ(tree.currentIndex().data(), "Rury");
}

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
    EXPECT_EQ(Lines(tree), "Stal Usługi wir");

    // Both move about together; a node that was hidden is shown.
    groups.Locate("nazwa", "Rury");
    EXPECT_EQ(tree.currentIndex().data(), "Rury");
    EXPECT_EQ(Lines(tree), "Stal .Profile ..Rury .Blachy Usługi wir");
    TTestUser::Key(tree, Qt::Key_Up);
    EXPECT_EQ(groups["nazwa"]->AsString(), "Profile");

    // A text that is no number is no tick; ticking saves it.
    EXPECT_EQ(tree.currentIndex().data(TDataSetModel::CheckRole), false);
    TTestUser::Key(tree, Qt::Key_Space);
    EXPECT_EQ(groups["wybrana"]->AsString(), "1");
    if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
        tree.grab().save(folder + "/tree.png");

    // The open branches stay open while rows come, move and go.
    groups.Append();
    groups.SetFieldValues("id;nad;nazwa", QVariantList{"8", "2", "Ceowniki"});
    groups.Post();
    EXPECT_EQ(Lines(tree), "Stal .Profile ..Rury ..Ceowniki .Blachy Usługi wir");
    groups.Edit();
    groups["nad"]->SetValue("5");
    groups.Post();
    EXPECT_EQ(Lines(tree), "Stal .Profile ..Rury .Blachy Usługi .Ceowniki wir") << "a new row stays in sight";
    for (const char *const gone : {"Rury", "Profile"}) {
        groups.Locate("nazwa", gone);
        groups.Delete();
    }
    EXPECT_EQ(Lines(tree), "Stal .Blachy Usługi .Ceowniki wir");

    // Ctrl with the arrows opens and closes what is below a row.
    groups.Locate("nazwa", "Usługi");
    TTestUser::Key(tree, Qt::Key_Right, Qt::ControlModifier);
    EXPECT_EQ(Lines(tree), "Stal .Blachy Usługi .Ceowniki wir");
    TTestUser::Key(tree, Qt::Key_Down);
    TTestUser::Key(tree, Qt::Key_Left, Qt::ControlModifier);
    EXPECT_EQ(Lines(tree), "Stal .Blachy Usługi wir");
    EXPECT_EQ(groups["nazwa"]->AsString(), "Usługi");
}
