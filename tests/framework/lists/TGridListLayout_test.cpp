#include "framework/lists/TGridListLayout.h"

#include "framework/grids/TGridList.h"
#include "support/TTestKeys.h"
#include "support/TTestUser.h"

TEST(TGridListLayout, ColoursAreShownAndKept)
{
    TTestUser user;
    TGridListLayout layout;
    layout.FontColor = "#800000";
    layout.Color = "#ffffee";
    user.Expect([](QDialog &dialog) {
        const QPalette sample = dialog.findChild<TGridList *>()->palette();
        EXPECT_EQ(QColor("#800000"), sample.color(QPalette::Text));
        EXPECT_EQ(QColor("#ffffee"), sample.color(QPalette::Base));
        EXPECT_EQ(QStringList(), DoubleKeys(dialog));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EGridListLayoutExecute(layout));
    EXPECT_EQ("#800000", layout.FontColor);
}
