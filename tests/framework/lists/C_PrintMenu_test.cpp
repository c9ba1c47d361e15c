#include "framework/lists/C_PrintMenu.h"

#include "../data/TestShells.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "support/TTestUser.h"

namespace {

class C_PrintMenuTest : public TShellTest
{
protected:
    TDefaultDBScreenApplication Screen;
    TTestUser User;
    QString Scenario;
};

} // namespace

TEST_F(C_PrintMenuTest, OffersWhatHasATemplate)
{
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Cennik"));
        EXPECT_FALSE(TTestUser::Sees(dialog, "Arkusz spisowy towarów"));
        TTestUser::Press(dialog, "Wybierz");
    });
    EXPECT_TRUE(ChoosePrintFromMenu("T_BROWSER", pmkPDF, Scenario));
    EXPECT_EQ(Scenario, "CENNIK");
}

TEST_F(C_PrintMenuTest, SaysWhenThereIsNothing)
{
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Problem z uzyskaniem listy do menu :("));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(ChoosePrintFromMenu("BRAK", pmkPrint, Scenario));
}
