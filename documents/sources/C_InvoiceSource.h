#pragma once

#include "documents/engine/C_NgPo.h"

class TINgPoCOMSprzed;

/// What an invoice takes over from warehouse documents of one contractor: their positions, whole. Attaching moves no
/// stock. The first of them gives it its warehouse, currency and terms.
///
///     TInvoiceSource source({deliveryNote});
///     if (sale.NewDocument(source.Start(), &source))
class TInvoiceSource : public IDocumentSource
{
public:
    explicit TInvoiceSource(const QStringList &documents);
    ~TInvoiceSource() override;

    /// The kinds that invoice such documents; the first is usual.
    QList<int> Kinds() const;
    /// Begins an invoice of the usual kind or another one. Raises when they cannot be invoiced, or not together.
    TNgTransact Start(std::optional<int> kind = {}) const;
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

private:
    bool GoesToPayer(int kind) const;

    const QStringList FDocuments;
    const std::unique_ptr<TDataSet> FFirst;
};

/// The user ticks the contractor's documents that an open invoice takes over. False when nothing has changed.
bool ChooseWarehouseDocuments(TINgPoCOMSprzed &invoice);
/// The user invoices these documents and may add others of the contractor. True when the invoice was saved.
bool InvoiceWarehouseDocuments(const QStringList &documents);
