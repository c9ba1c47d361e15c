#include "R_Kolie.h"

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "reports/print/TRCallPresentRep.h"

namespace {

class TShellKoliePrint : public TClientDataSetBrowseShell
{
public:
    explicit TShellKoliePrint(const QString &orderGUID)
    {
        SetupShell(kmList, {}, {});
        Context = orderGUID;
        const TSqlText parcels{
            "SELECT Nr_kolii, opis FROM pr_kolie_ng WHERE case_GUID = ? ORDER BY NATURAL_SORT_KEY(Nr_kolii)",
            orderGUID};
        DefineFilters("cdsKolie_Print", {Filter("k.Nr_kolii", "Nr kolii")
                                             .LookUp("Nr_kolii", "Nr_kolii;opis", parcels)
                                             .Flags({ffEqu, ffIN, ffLike, ffLikeBegin}),
                                         Filter("k.data_utworzenia", "Data utworzenia").Type(ftDate)});
    }

protected:
    TSqlText GetDefaultSQL() override
    {
        return {"CALL fr_pr_SPED('KOL', ?, 0, ?)", Context, QVariant::fromValue(GetFilters()->GetSQLWhere())};
    }
    TSqlText PrepareFilteredSQL(const TSqlText &) override { return GetDefaultSQL(); }
};

} // namespace

void PresentParcels(const QString &orderGUID, TPrintKind kind)
{
    TShellKoliePrint parcels(orderGUID);
    parcels.Reopen(true);
    if (!parcels.Cancelled)
        RCallPresentRep->PresentShell("PR_WKOL", &parcels, {}, {}, {}, TPresentMode(PrintKindToReportMode(kind)));
}
