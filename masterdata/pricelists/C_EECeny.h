#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "platform/data/TDecimal.h"

/// Rows of the price list with what is earned on them: of the goods with this key or these keys, or of all.
class TShlEECeny : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlEECeny(const QVariant &goods = {});

    const QStringList Goods;
    /// The coefficient gives the price, and no longer the price the coefficient.
    bool ConverterActive = false;
    /// What kind of prices is added: "czyzakup;klasa;waluta". As in the row where one stands when it's empty.
    QVariantList NewKind;

protected:
    TSqlText GetDefaultSQL() override;
    void CalcFieldsHook() override;
    void BeforeInsertHook() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
    void AfterApplyErrors(const EDatabaseError &error) override;

private:
    TDecimal Number(const char *field) const { return FieldByName(field)->AsDecimal(); }
    void Put(const char *field, const TDecimal &value);
    bool IsSale() const { return !FieldByName("czyzakup")->AsBoolean(); }
    bool IsGross() const;
    TDecimal WithVat() const;
    /// 1.23 for a gross price, 1 for a net one.
    TDecimal VatInPrice() const { return IsGross() ? WithVat() : TDecimal(1); }
    /// What follows from a change of one field, which is no change by the user in its turn.
    std::function<void(TField *)> Follows(const std::function<void()> &consequence);
    void PriceFromProfit(const char *price, const char *percent, bool margin);
    void ReadRate();
    void RecalcProfit();
    void CheckPromotion() const;

    QVariant FNewGoods;
    QVariantList FNewKind;
    bool FCalculating = false;
};
