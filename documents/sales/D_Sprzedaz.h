#pragma once

#include "C_NgPoSprzed.h"
#include "documents/engine/D_Dokument.h"
#include "documents/header/C_HeaderRules.h"

/// One sale, purchase or warehouse document whose fields follow one another: a contractor brings his terms, goods their
/// price, a quantity its values. An editor owns one, and so does whoever issues a document without a window:
///
///     TDSprzedaz sale;
///     if (sale.NewDocument({.Kind = dkFaktura, .KontrGUID = customer, .SourceWarehouse = 1})) {
///         sale.AddPosition(gate, 2);
///         sale.GetDocObject().ApplyChanges();
///     }
class TDSprzedaz : public TDDokument
{
    Q_OBJECT
public:
    TDSprzedaz();

    TINgPoCOMSprzed &GetDocObject() { return FDocument; }
    TShlEOpPo &Positions() { return FDocument.Positions; }
    const THeaderRules &HeaderRules() const { return FHeaderRules; }

    // False when it may not be; the user has been told.
    bool NewDocument(const TNgTransact &start, IDocumentSource *source = nullptr);
    bool OpenDocument(const QString &guid) { return FDocument.ActivateByState(omEdit, guid); }

private:
    void WireHeader();
    void WirePositions();
    void WarnOfShortage();

    TINgPoCOMSprzed FDocument;
    THeaderRules FHeaderRules{FDocument};
};
