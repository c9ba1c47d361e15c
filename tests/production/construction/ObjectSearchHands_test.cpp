// An object is sought by its symbol, and the next click is quicker than the answer.

#include "TTestConstruction.h"
#include "framework/grids/TGridList.h"
#include "production/construction/FR_TOB.h"
#include "production/construction/GUI_TOB.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"

namespace {

class TObjectSearchHands : public TTestConstruction, public testing::WithParamInterface<int>
{
protected:
    static QString Element(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM pr_tob WHERE Symbol = ?", symbol});
    }

    /// The one in sight of those that different kinds of objects have.
    static const QWidget &At(const QWidget &window, const QString &field)
    {
        const QList<QLineEdit *> lines = window.findChildren<QLineEdit *>(field);
        const auto seen = std::ranges::find_if(lines, &QWidget::isVisible);
        return seen == lines.end() ? window : **seen;
    }

    TTestHands Hands{GetParam()};
};

TEST_P(TObjectSearchHands, AnElementGetsWhatIsTypedBesideItsSymbol)
{
    const QString pieces = QString::number(6 + GetParam() / 100);
    TTestCard::With([] { DBPlacesTOB()->ModifyItem(Element("R-1"), omEdit); },
                    [&](TEData &editor) {
                        const QWidget &search = At(*editor.findChild<TFRTOBSearch *>(), "0");
                        Hands.Click(search).Type("R-5").Click(At(editor, "Ilosc")).Type(pieces).Key("Tab").Go();
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(Saved(Element("R-5"), "Symbol, Ilosc"), "R-5 " + pieces);
    EXPECT_EQ(Saved(Element("R-1"), "Symbol, Ilosc"), "R-1 54");
}

TEST_P(TObjectSearchHands, AnObjectThatIsClickedIsMeant)
{
    const QString pieces = QString::number(18 + GetParam() / 100);
    TTestCard::With([] { DBPlacesTOB()->ModifyItem(Element("R-1"), omEdit); },
                    [&](TEData &editor) {
                        const QWidget &search = At(*editor.findChild<TFRTOBSearch *>(), "0");
                        const TGridList &tree = *editor.findChild<TFRTOB *>()->GL();
                        const QPoint next =
                            tree.visualRect(tree.currentIndex()).center() + QPoint(0, tree.rowHeight(0));
                        Hands.Click(search).Type("R-4").Click(*tree.viewport(), next);
                        Hands.Click(At(editor, "Ilosc")).Type(pieces).Key("Tab").Go();
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(Saved(Element("R-2"), "Symbol, Ilosc"), "R-2 " + pieces);
    EXPECT_EQ(Saved(Element("R-4"), "Symbol, Ilosc"), "R-4 2");
}

/// They are typed in the fields below the list.
TEST_P(TObjectSearchHands, FiguresBehindAClickedQuantityChangeNoDetail)
{
    const auto details = [] {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(CONCAT_WS(' ', Nr_Poz, Symbol, Ilosc) ORDER BY idn) "
                                        "FROM pr_tob WHERE ParentGUID = ?",
                                        Element("S-1")});
    };
    const QString before = details();
    TTestCard::With([] { DBPlacesTOB()->ModifyItem(Element("S-1"), omEdit); },
                    [&](TEData &editor) {
                        const QList<TFRTOB *> lists = editor.findChildren<TFRTOB *>();
                        const auto seen = std::ranges::find_if(lists, [](const TFRTOB *list) {
                            return list->isVisible() && (*list->GL()->DataSet())["Def_Obj"]->AsInteger() == tobDetail;
                        });
                        ASSERT_NE(seen, lists.end());
                        const TGridList &list = *(*seen)->GL();
                        const int column = list.ColumnIndexOfField("Ilosc");
                        Hands.Click(*list.viewport(), list.visualRect(list.Model()->IndexOf(0, column)).center());
                        for (const char *const quantity : {"3", "4", "2"})
                            Hands.Type(quantity).Key("Return");
                        Hands.Go();
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(details(), before);
}

/// What is added there was for the next element.
TEST_P(TObjectSearchHands, ADetailBehindTheLastOneIsNoneOfThisElement)
{
    const QString element = Element("R-1"), last = QString::number(500 + GetParam() / 100);
    TTestCard::With([&] { DBPlacesTOB()->ModifyItem(element, omEdit); },
                    [&](TEData &editor) {
                        Hands.Key("Insert").Type(last).Key("Return").Type("1").Key("Return").Key("ctrl+Down");
                        Hands.Key("Insert").Type("600").Key("Return").Type("3").Key("Return").Key("ctrl+F9").Wait(300);
                        Hands.Go();
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Nr_Poz FROM pr_tob WHERE ParentGUID = ? ORDER BY idn DESC", element}),
              last);
}

TEST_P(TObjectSearchHands, AnOperationGetsWhatIsTypedAsItsDescription)
{
    const QString element = Element("S-1");
    const auto operations = [&] {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(towrsymb, ' ', ROUND(ilosc, 2) ORDER BY lp_int) FROM zmpo "
             "WHERE rodzaj = 73 AND TobGUID IN (SELECT GUID FROM pr_tob WHERE ParentGUID = ?)",
             element});
    };
    SqlWork->ExecSQL("UPDATE pr_tob SET Status_Top = 0"); // else each object says that it is ready
    const QString before = operations(), text = QString("Wiercenie %1").arg(GetParam());
    ASSERT_NE(before, "");
    TTestCard::With([&] { TPlaces::Place(siTOP)->ModifyItem(element, omEdit); },
                    [&](TEData &editor) {
                        Hands.Key("F3").Type("11").Click(At(editor, "towrnazwa")).Type(text).Key("Tab").Go();
                        TTestCard::Save(editor);
                    });
    EXPECT_EQ(operations(), before);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM zmpo WHERE towrnazwa = ?", text}), 1);
}

INSTANTIATE_TEST_SUITE_P(Pauses, TObjectSearchHands, testing::Values(0, 100, 300));

} // namespace
