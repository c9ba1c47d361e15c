#include "C_PeriodRegister.h"

#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/settings/C_OPNGInfo.h"

void TPeriodRegisterShell::ApplyRights()
{
    TRegisterShell::ApplyRights();
    if (IsActive())
        ReopenKeepPosition();
}

TFilterItem &TPeriodRegisterShell::Period() const
{
    return *GetFilters()->Filters.FindByField(FDayField);
}

void TPeriodRegisterShell::PrepareFilterHook()
{
    DSlownPierw->ApplyCatColCaptions(*GetFilters(), cctContractors);
}

/// A period remembered from another day would hide today's documents, or grow without end. Who takes back all filters
/// means to begin with this one, too.
void TPeriodRegisterShell::ProposeFilterHook()
{
    connect(GetFilters(), &TFilterConteners::AfterRestoreInitialProps, this, &TPeriodRegisterShell::ProposePeriod,
            Qt::UniqueConnection);
    ProposePeriod();
}

void TPeriodRegisterShell::ProposePeriod()
{
    TFilterItem &period = Period();
    period.Active = true;
    period.Neg = false;
    period.Flag = ffGreater;
    period.ValueDown = -FTimes * OPNGInfo.ViewLastDni();
}

void TPeriodRegisterShell::PrepareViewHook()
{
    if (IsActive())
        NameCategoryColumns(cctContractors);
}

bool TPeriodRegisterShell::ShowDocument(const QVariant &key)
{
    OpenIfClosed();
    if (LocateKey(key))
        return true;
    const QDate day = SqlWork
                          ->GetValue("SELECT " + TSqlText::Name(FDayField) + " FROM " + TSqlText::Name(GetTableName()) +
                                     TSqlText(" WHERE GUID = ?", key))
                          .toDate();
    if (TFilterItem &period = Period();
        day.isValid() && period.Flag == ffGreater && day < period.Typed(period.ValueDown).toDate())
        period.ValueDown = day;
    ReopenKeepPosition();
    return LocateKey(key);
}
