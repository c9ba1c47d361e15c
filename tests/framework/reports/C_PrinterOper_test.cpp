#include "framework/reports/C_PrinterOper.h"

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/props/TOvraReg.h"
#include "support/TTestUser.h"

TEST(C_PrinterOper, PrintersAreKeptByTheirNames)
{
    // As an older program wrote it: places in a list of printers that has changed since
    TOvraReg("PRINTERS\\OPERACJE").WriteString("SL", "Paragon;4;Kasa\r\nNalepki;0;Stara\r\nNalepki;1;Zebra");
    EXPECT_EQ(GetOperationPrinter("Paragon"), "Kasa");
    EXPECT_EQ(GetOperationPrinter("Nalepki"), "Zebra") << "the last one counts";
    EXPECT_EQ(GetOperationPrinter("paragon"), "") << "another operation";
    EXPECT_TRUE(TOvraReg("PRINTERS\\OPERACJE").ReadString("SL").endsWith("\nparagon;-1;Domyślna"));

    TDefaultDBScreenApplication screen;
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Nowy");
        TTestUser::Type(dialog, "Faktura");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditPrintersOper());
    EXPECT_EQ(ReadPrintersInReg().size(), 5);
    EXPECT_EQ(GetOperationPrinter("Nalepki"), "Zebra");
}
