#pragma once

#include "documents/editors/FR_EditNgKontrah.h"
#include "framework/editors/TEData.h"

class TDZamowienia;
class TINgPoCOMZamowienia;

/// The editor of an order: its header, with its positions in sight.
class TEZamowienie : public TEData
{
    Q_OBJECT
public:
    /// The order is open.
    explicit TEZamowienie(TDZamowienia &module);
    ~TEZamowienie() override;

    bool ApplyUpdates() override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &, TEditMode) override {}
    void UpdateCaption() override;
    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoPresent(int kind) override;

private:
    void AddOrderCommands();
    QString HeadText() const;
    QString SumsText() const;
    TFormElement Order();
    TFormElement Dates();
    TFormElement Warehouses();
    TFormElement Currency();
    TFormElement Information();
    bool HasContractor() const;

    bool PostHeader();
    void ShowPozycje();
    void ChangeCurrency();
    void GetRate();

    TINgPoCOMZamowienia &FOrder;
    TFEditNgKontrah FParty;
    bool FIsStored;
};
