#include "framework/lists/TFGridList.h"

#include "framework/grids/TGridList.h"

TEST(TGridListLayoutTest, LinesAndColourComeAndGoWithTheArrangement)
{
    TFGridList list;
    const TGridList &grid = *list.findChild<TGridList *>();
    list.SetArrangement("object TPersistLayout\n  Visual_LineHorizontal = False\n  Visual_LineVertical = True\n"
                        "  Visual_Color = 13434879\nend\n");
    EXPECT_FALSE(grid.Options().testFlag(dgRowLines));
    EXPECT_TRUE(grid.Options().testFlag(dgColLines));
    EXPECT_EQ(grid.palette().color(QPalette::Base).name(), "#ffffcc");

    TFGridList other;
    other.SetArrangement(list.GetArrangement());
    EXPECT_EQ(other.findChild<TGridList *>()->palette().color(QPalette::Base).name(), "#ffffcc");
}
