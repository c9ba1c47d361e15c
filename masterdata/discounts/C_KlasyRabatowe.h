#pragma once

#include "framework/data/TLookupSql.h"
#include "masterdata/dictionaries/C_Slowniki.h"

namespace Lookups {
extern const TLookupSql GoodsDiscountClasses, ContractorDiscountClasses;
}

/// Discount classes: of the type that is the Context ("T" goods, "K" contractors), else all.
class TShlKlasyRabatowe : public TShlSlownik
{
    Q_OBJECT
public:
    TShlKlasyRabatowe();

protected:
    TSqlText PrepareBaseSQL() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
};

/// The discount table: price class and discount for each class of goods with each class of contractors.
class TShlTabRabat : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlTabRabat();

    bool LocatePair(int goodsClass, int contractorClass);
    /// Saved at once, with its rows in the table; what was changed here stays unsaved. Gives its number.
    int AddDiscountClass(const QString &type, const QString &name);
    /// In memory, to be saved with the rest.
    void CopyDiscountClassValues(const QString &type, int source, int target);
};

/// Gives every pair of classes its row in the discount table, and removes all other rows.
void SynchroniseDiscountTable();
