#include "masterdata/trees/C_TreeDict.h"

#include <QAbstractItemView>
#include <QDialog>

#include "framework/data/SqlWork.h"
#include "support/TTestMasterdata.h"

namespace {

class TClassification : public TTestMasterdata
{
protected:
    TClassification()
    {
        Tree.Reopen();
        SqlWork->ExecSQL("UPDATE TowrNg SET TreeNode = '*|Złącza' ORDER BY idn LIMIT 1");
        SqlWork->ExecSQL("UPDATE TowrNg SET TreeNode = '*|Złączaki' WHERE TreeNode <> '*|Złącza' ORDER BY idn LIMIT 1");
    }

    void Add(const QString &below, const QString &symbol)
    {
        ASSERT_TRUE(Tree.Locate(Tree.PathField(), below));
        Tree.Tree().AddChild();
        Tree.EditIfNeeded();
        Tree["Symbol"]->SetValue(symbol);
        Tree.Post();
    }
    static int Goods(const char *path)
    {
        return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM TowrNg WHERE TreeNode = ?", path});
    }
    QString Paths(const char *like)
    {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Symbol ORDER BY Symbol SEPARATOR ', ') FROM TreeDict "
                                        "WHERE Id = 300 AND Symbol LIKE ?",
                                        like});
    }

    TShlTreeDict Tree{TShlTreeDict::Goods};
};

TEST_F(TClassification, ThePlaceAnswersThePath)
{
    QVariant path = "*|Złącza";
    Person.Expect([](QDialog &dialog) {
        TTestUser::Key(*dialog.findChild<QAbstractItemView *>(), Qt::Key_Down);
        TTestUser::Press(dialog, "Wybierz");
    });
    EXPECT_TRUE(TPlaces::Place(siKlasyTowarow)->Choose(path));
    EXPECT_TRUE(path.toString().startsWith("*|Złącza|")) << path.toString().toStdString();
}

TEST_F(TClassification, RecordsFollowTheirNode)
{
    Add("*", "Złączaki");
    ASSERT_TRUE(Tree.ApplyChanges());
    const int bolts = Goods("*|Złącza|Śruby"), others = Goods("*|Złączaki");
    ASSERT_GT(bolts, 0);
    ASSERT_TRUE(Tree.Locate(Tree.PathField(), "*|Złącza"));
    Tree.EditIfNeeded();
    Tree["Symbol"]->SetValue("Elementy złączne");
    ASSERT_TRUE(Tree.ApplyChanges());
    EXPECT_EQ(Paths("%łącz%"), "*|Elementy złączne, *|Elementy złączne|Kotwy, *|Elementy złączne|Nakrętki i podkładki, "
                               "*|Elementy złączne|Śruby, *|Złączaki");
    EXPECT_EQ(Goods("*|Elementy złączne"), 1);
    EXPECT_EQ(Goods("*|Elementy złączne|Śruby"), bolts);
    EXPECT_EQ(Goods("*|Złączaki"), others) << "begins alike, but is another node";
}

TEST_F(TClassification, WhatCannotBe)
{
    const auto refused = [&](const std::function<void()> &work) {
        QString reason;
        try {
            work();
        } catch (const std::exception &error) {
            reason = QString::fromUtf8(error.what());
        }
        Tree.CancelChanges();
        return reason;
    };
    EXPECT_EQ(refused([&] { Add("*", "A|B"); }), "Niedozwolone użycie znaku \"|\"!");
    EXPECT_TRUE(refused([&] { Add("*", "Farby"); }).startsWith("Powtórzona wartość w słowniku!"));
    EXPECT_TRUE(refused([&] {
                    Tree.Locate(Tree.PathField(), "*|Farby");
                    Tree.DeleteBranch();
                }).contains("nie można usunąć"));
    EXPECT_TRUE(refused([&] {
                    Tree.Locate(Tree.PathField(), "*");
                    Tree.GetDataSet()->Delete();
                }).size() > 0)
        << "the root stays";
    SqlWork->ExecSQL("UPDATE TowrNg SET TreeNode = '' ORDER BY idn LIMIT 1");
    EXPECT_EQ(refused([&] {
                  Add("*", "Nowe");
                  Tree.DeleteBranch();
              }),
              "")
        << "nothing stands under what was never saved";
}

} // namespace
