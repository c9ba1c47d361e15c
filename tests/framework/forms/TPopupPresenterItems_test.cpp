#include "framework/forms/TPopupPresenterItems.h"

TEST(TPopupPresenterItems, AReportHasOneLineForEachWayOut)
{
    TPopupPresenterItems reports;
    reports.AddReport({.Caption = "Cennik", .Number = 5, .Kinds = pkPrint});
    reports.AddReport({.Caption = "Cennik", .Number = 5, .Kinds = pkPrint | pkSendMail});
    reports.AddReport({.Caption = "Inny", .Number = 5, .Kinds = pkPrint});
    EXPECT_EQ(1, reports.CountVisible(pkPrint));
    EXPECT_EQ(0, reports.CountVisible(pkPreview));
    EXPECT_EQ(1, reports.CountVisible(pkSendMail));
    QMenu menu;
    reports.FillMenu(pkPrint, &menu);
    EXPECT_EQ(menu.actions().first()->text().remove(u'&'), "Cennik");
}
