#include "reports/querysets/TESQBParamsExecute.h"

#include "framework/data/TSQBPersist.h"
#include "support/TTestUser.h"

TEST(TESQBParamsExecute, AsksForEveryKindOfValueOnce)
{
    TSQBParams params, placeholders;
    const std::pair<const char *, TFieldType> kinds[] = {
        {"Data od:", ftDate}, {"Kwota", ftCurrency},  {"Sztuk", ftInteger}, {"Zamknięte", ftBoolean},
        {"Nazwa", ftString},  {"Chwila", ftDateTime}, {"Uwagi", ftMemo},
    };
    for (const auto &[label, type] : kinds) {
        TSQBParamPersist *const param = params.Add();
        param->Name = QString("p%1").arg(type);
        param->DisplayLabel = label;
        param->SetDataType(type);
    }
    placeholders.Add()->Name = params[0].Name.toUpper();
    placeholders[0].SetDataType(ftDate);
    placeholders.Add()->Name = "Rok";
    placeholders[1].FilterName = "Rok"; // comes from a filter

    TTestUser user;
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Data od:"));
        EXPECT_TRUE(TTestUser::Sees(dialog, "Kwota:"));
        EXPECT_TRUE(TTestUser::Sees(dialog, "Tak/Nie"));
        EXPECT_FALSE(TTestUser::Sees(dialog, "Rok"));
        TTestUser::Type(dialog, "24.12.2026");
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, "12,50");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ExecuteSQBParams(params, placeholders));
    EXPECT_EQ(params[0].Value(), QDate(2026, 12, 24));
    EXPECT_EQ(placeholders[0].Value(), QDate(2026, 12, 24));
    EXPECT_EQ(params[1].InputValue(), "12.5000");

    EXPECT_EQ(params[3].Value(), false);

    TSQBParams none, bound;
    bound.Add()->FilterName = "Rok";
    EXPECT_TRUE(ExecuteSQBParams(none, bound)); // nothing to ask
}
