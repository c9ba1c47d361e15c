#include "framework/reports/TColumnList.h"

#include "../data/TestShells.h"
#include "framework/grids/TGridList.h"
#include "framework/props/TDRegOvra.h"

namespace {

struct TColumnList : TShellTest
{
};

TEST_F(TColumnList, TheCompanySaysWhetherListsTellTheTime)
{
    TDRegOvra settings(Connection);
    const QScopedValueRollback registry(SettingsRegistry, decltype(SettingsRegistry)(&settings));
    const TGridList grid;
    for (const bool told : {true, false}) {
        settings.WriteBool("Drukuj czas w stopce", told, "Wydruki");
        EXPECT_EQ(::TColumnList(grid).PrintDateStamp, told);
    }
}

} // namespace
