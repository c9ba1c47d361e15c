#pragma once

#include "C_Rabaty.h"
#include "framework/editors/TEData.h"

/// The discount matrix: its rows, and below them the one that is being edited.
class TERabaty : public TEData
{
    Q_OBJECT
public:
    explicit TERabaty(TShlMatRab &discounts);

protected:
    void Describe(TEditorPages &pages) override;
    void DoNew() override;
    void DoDelete() override;

private:
    TFormElement GoodsBox();
    TFormElement ContractorsBox();
    std::function<bool()> Is(const char *field, int value) const;
    void ChangeGoods(TDiscountScope scope);
    void ChangeContractor();
    void ChooseClassification();

    TShlMatRab &FDiscounts;
};

/// True when something was saved.
bool ShowDiscountMatrix(const TDiscountContext &context);
