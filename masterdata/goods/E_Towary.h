#pragma once

#include "E_TowaryWizard.h"
#include "framework/editors/TEData.h"

class TShellETowary;

/// The card of goods and services.
class TETowary : public TEData
{
    Q_OBJECT
public:
    explicit TETowary(TShellETowary &record);

    bool ApplyUpdates() override;

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void ApplyAndInsert() override;

private:
    void DescribeGeneral(TEditorPages &pages);
    void DescribeFinance(TEditorPages &pages);
    void DescribeStatus(TEditorPages &pages);
    void ChooseCategories(const std::function<bool(QString &categories)> &choose);
    void ComposeName();
    void NumberBarcode();
    void AddGoodsCommands();
    /// What hangs on the goods needs them saved.
    bool SaveFirst();
    void ShowPriceList();
    void EditSegment(const QString &field);
    bool KeepsMeaning(const char *field, const QString &what);
    void CardTypeChosen();
    QString UnitName(const char *field) const;
    QString ConverterText() const;
    QString WeightText() const;
    TFormElement Ingredients();
    void ToggleIngredients();
    TFormElement Asortyment();
    void ChooseAsortyment();

    TShellETowary &FRecord;
    TShlAsortymentParam FParamA, FParamB;
    bool FEditsIngredients = false;
    QString FIngredients; // as they were shown last
};
