#pragma once

#include "documents/editors/E_DocumentHeader.h"

class TDZamowienia;
class TINgPoCOMZamowienia;

/// The editor of an order: its header, with its positions in sight.
class TEZamowienie : public TEDocumentHeader
{
    Q_OBJECT
public:
    /// The order is open.
    explicit TEZamowienie(TDZamowienia &module);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;

private:
    TFormElement Order(const THeaderPages &shared) const;
    TFormElement Dates() const;
    TFormElement Warehouses() const;
    TFormElement Information(const THeaderPages &shared);
    QString SumsText() const;

    TDataSet &PositionRows() const override;
    bool TypePositions() override;
    void RecalcTotals() override;

    TINgPoCOMZamowienia &FOrder;
};
