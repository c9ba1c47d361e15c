#include "framework/forms/TFProgressWizard.h"

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/data/EError.h"
#include "support/TTestUser.h"

TEST(TFProgressWizard, TellsWhatWasDoneAndWhatWentWrong)
{
    const TDefaultDBScreenApplication screen;
    TTestUser user;
    TFProgressWizard work;
    work.Start("Wysyłanie faktur", "Otwieram połączenie", 3, true);
    EXPECT_TRUE(work.isVisible());
    TTestUser::TakePicture(work);
    work.AddLine("FV/1/2026\nwysłana");
    work.StepBy(1);
    try {
        throw EError("Brak adresu e-mail");
    } catch (...) {
        work.AddExceptionError("FV/2/2026");
    }
    work.StepBy(1);
    TTestUser::Press(work, "Przerwij");
    EXPECT_TRUE(work.Cancelled());
    EXPECT_TRUE(work.isVisible()) << "the work ends it, not the button";

    user.Expect([&](QDialog &dialog) {
        EXPECT_EQ("Proces przerwano!", dialog.windowTitle());
        EXPECT_EQ(5, work.Log().size());
        TTestUser::Press(dialog, "OK");
    });
    work.FinishWarning("Wysłano 1 z 3 faktur.");
    EXPECT_EQ(QStringList("FV/2/2026 Błąd: \"Brak adresu e-mail\""), work.Errors());

    work.Start("Wysyłanie faktur");
    EXPECT_FALSE(work.Cancelled());
    user.Expect([](QDialog &dialog) {
        EXPECT_EQ("Zakończono pomyślnie!", dialog.windowTitle());
        TTestUser::Press(dialog, "OK");
    });
    work.Finish();
}
