#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TLookupSql.h"

// Definitions of technological operations: what an operation takes its name, work centre, norm and rate from.

// Definitions that the program knows by their keys
inline constexpr char FreeCentreDefinition[] = "PWD", CoatingDefinition[] = "rcpo_MH_MR",
                      MarkingDefinition[] = "rcpo_RC3";

/// All of them, also the inactive ones.
class TShellDefTOPOper : public TDBAppShellModify
{
    Q_OBJECT

public:
    TShellDefTOPOper();
};

/// One of them.
class TShellEDefTOPOperPo : public TDBAppShellModify
{
    Q_OBJECT

public:
    TShellEDefTOPOperPo();

protected:
    void NewRecordHook() override;
    void BeforeDeleteHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    /// By the field that it is about.
    QMap<QString, QString> Oddities() const;
    /// Raises when there are operations of it.
    void CheckUnused() const;
};

namespace Lookups {
/// The definitions of labour. Inactive ones come last: older operations are still of them.
extern const TLookupSql OperationDefinitions;
extern const TLookupSql WorkCentres;
} // namespace Lookups
