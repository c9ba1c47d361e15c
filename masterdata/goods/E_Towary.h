#pragma once

#include "framework/editors/TEData.h"

/// The card of goods and services.
class TETowary : public TEData
{
    Q_OBJECT
public:
    TETowary();

protected:
    void Describe(TEditorPages &pages) override;

private:
    void DescribeGeneral(TEditorPages &pages);
    void DescribeFinance(TEditorPages &pages);
    void DescribeStatus(TEditorPages &pages);
    void ChooseClass();
    void ChooseCategories(const std::function<bool(QString &categories)> &choose);
    void ComposeName();
    void NumberBarcode();
};
