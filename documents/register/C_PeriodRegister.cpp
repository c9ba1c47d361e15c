#include "C_PeriodRegister.h"

#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JPlaces.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/settings/C_OPNGInfo.h"

/// Whoever takes over begins with his own last weeks, not with all years.
void TPeriodRegisterShell::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == USERCHANGED)
        FPeriodProposed = false;
    TRegisterShell::Notify(message, p1, p2);
}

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

/// A period remembered from another day would hide today's documents, or grow without end. Who takes back all filters
/// means to begin with this one, too.
void TPeriodRegisterShell::PrepareFilterHook()
{
    DSlownPierw->ApplyCatColCaptions(*GetFilters(), cctContractors);
    if (std::exchange(FPeriodProposed, true))
        return;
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
