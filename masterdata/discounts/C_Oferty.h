#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// Prices agreed with contractors: for these goods, with this contractor, or both. Those of suppliers are purchase
/// prices, and there only for who may see such.
class TShlOferty : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlOferty(const QString &goods, const QString &contractor);

    const QString Goods, Contractor;

    // What the current offer is for
    void SetGoods(const QString &key);
    void SetContractor(const QString &key);

    /// Becomes the supplier of the goods when the offers are saved.
    QString NewSupplier;
    /// The offers and the supplier in one save.
    bool Save();

    /// Turns the rows of the temporary table into offers of the contractor; says what became of them.
    QString TakeImported();
    static constexpr char ImportTable[] = "t_import_oferty";

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
    void ApplyRecord() override;

private:
    QStringList FDeleted;
};
