#pragma once

#include "framework/data/TDBAppShellModify.h"

/// Rows of the price list with what is earned on them: of the goods that have this key, or of all.
class TShlEECeny : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlEECeny(const QString &goodsKey = {});

    const QString GoodsKey;
    /// The coefficient gives the price, and no longer the price the coefficient.
    bool ConverterActive = false;

protected:
    TSqlText GetDefaultSQL() override;
    void CalcFieldsHook() override;
    void BeforeInsertHook() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void AfterApplyErrors(const EDatabaseError &error) override;

private:
    TDecimal Number(const char *field) const { return FieldByName(field)->AsDecimal(); }
    void Put(const char *field, const TDecimal &value);
    bool IsSale() const { return !FieldByName("czyzakup")->AsBoolean(); }
    /// What follows from a change of one field, which is no change by the user in its turn.
    std::function<void(TField *)> Follows(const std::function<void()> &consequence);
    void PriceFromProfit(const char *price, const char *percent, bool margin);
    void ReadRate();
    void RecalcProfit();

    QVariant FNewGoods, FNewClass, FNewCurrency;
    bool FCalculating = false;
};
