#include "FR_TOB_AggValues.h"

#include "C_TOBRules.h"

TFormElement TOB_AggValues(const std::function<int()> &kind)
{
    const auto mass = [](const char *name, const char *caption) {
        return Shown(name, caption).Width(12).Format("#,##0.##\" kg\";\"?\";\"-\"");
    };
    const auto area = [](const char *name, const char *caption) {
        return Shown(name, caption).Width(12).Format("#,##0.##\" m2\";\"?\";\"-\"");
    };
    const auto isDetail = [kind] { return kind() == tobDetail; };
    const auto isElement = [kind] { return kind() == tobElement; };
    const auto isHolder = [kind] { return kind() != tobDetail; };
    const auto hasOwn = [kind] { return kind() == tobDetail || kind() == tobElement; };
    return Column{Row{
        mass("Ilosc_C", "Masa całk. w elem.").Visible(isDetail), mass("Ilosc_C", "Masa całk.").Visible(isElement),
        mass("ilosc_C_total", "Masa całk.w zlec.").Visible(isDetail),
        mass("Ilosc_C_Agg", "Masa wylicz.").Visible(isHolder),
        Shown("Ilosc_Seria", "Razem (seria)").Width(9).Visible([kind] { return kind() != tobDrawing; }),
        area("pow_pokr_J", "Pow.pokr.jedn.").Visible(isDetail), area("pow_pokr_C", "Pow.pokr.całk.").Visible(hasOwn),
        area("pow_pokr_C_Agg", "Pow.pokr.wylicz.").Visible(isHolder)}};
}
