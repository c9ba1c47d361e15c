#include "reports/print/TPresentAgent.h"

#include "TPresentTest.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReportPreview.h"

namespace {

using TPresentAgentTest = TPresentTest;

TEST_F(TPresentAgentTest, SeveralPrintoutsInOnePreview)
{
    EXPECT_FALSE(PresentAgent.OutputAll(pmPreview, true)) << "nothing waits";
    AddSection("proba1.fr3", "[Page]/[TotalPages] [frxDBUniversalOne.\"co\"]");
    struct TPresenter : TRPresentRepPersist
    {
        bool OpenPresentData() override
        {
            OpenReportData("frxDBUniversalOne", {"SELECT CONCAT('Dokument ', ?) co", GetObjectKeyText()});
            return true;
        }
    } presenter;
    for (const char *const key : {"A", "B"})
        EXPECT_TRUE(presenter.PresentObject("PROBA", key, "OnlyPrepare=1", "NoDialog"));

    TTestUser user;
    user.Expect([](QDialog &dialog) {
        const auto pages = dialog.findChild<TReportPreview *>()->Pages();
        ASSERT_EQ(pages->PageCount(), 2);
        EXPECT_EQ(pages->Page(0).Items.at(0).Text, "1/1 Dokument A");
        EXPECT_EQ(pages->Page(1).Items.at(0).Text, "1/1 Dokument B") << "its data were there until it was finished";
        dialog.reject();
    });
    EXPECT_TRUE(PresentAgent.OutputAll(pmPreview, true));
    EXPECT_FALSE(PresentAgent.OutputAll(pmPreview, true)) << "the queue is empty";
}

} // namespace
