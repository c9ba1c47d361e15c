#pragma once

#include "documents/engine/C_NgPo.h"

/// Another document can correct the current one of these. Goods taken back are settled by an invoice.
bool CanBeCorrected(const TDataSet &documents);

/// What a correction takes over from the document that it corrects. All positions of that one can then be corrected, by
/// the document's Changes().
///
///     TCorrectionSource source(invoice);
///     TDSprzedaz sale;
///     if (sale.NewDocument(source.Start(), &source))
class TCorrectionSource : public IDocumentSource
{
public:
    /// A return is a correction that says so in place of the corrected number.
    explicit TCorrectionSource(const QString &document, bool isReturn = false);
    ~TCorrectionSource() override;

    /// Raises when no document corrects this one.
    TNgTransact Start() const;
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

private:
    QString Concerned() const;

    const std::unique_ptr<TDataSet> FCorrected;
    const bool FIsReturn;
};

/// The user corrects the document, or takes its goods back. True when the correction was saved.
bool CorrectDocument(const QString &document, bool isReturn = false);
