#pragma once

#include <functional>

#include "C_KasaFiskalna.h"
#include "documents/engine/C_NgPo.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// An exchange with a shop's cash register: its list of goods goes out, its sales come back as a document. The shell
/// holds the sales of one reading.
///
/// Zeroing a register cannot be undone. So what was read lies in the table "kasyfiskalne_sprzedaz" before that, under
/// the key of the document that it is to become, and is offered until that document is there.
class TShellImportFromKasa : public TClientDataSetBrowseShell, public IDocumentSource
{
    Q_OBJECT
public:
    TShellImportFromKasa();

    /// The family of the register chosen, 0 for LSH457; -1 when the user chose none.
    int ChooseKasa();

    // Goods that the register cannot take are named.
    void ExportGoodsLSH(const QVariantList &goods);
    void ExportGoodsCombo(const QVariantList &goods);

    // True when the sales are kept and the counters are at zero.
    bool ImportSalesLSH();
    bool ImportSalesCombo();

    /// Has the user choose among readings that have not become a document; 0 when the user wants a new one, -1 when he
    /// gave up.
    int ChooseUnfinished();
    /// True when the document was saved.
    bool ChooseWarehouseAndCreateDocument();
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

protected:
    TSqlText GetDefaultSQL() override;

private:
    using TSales = QList<TKasaSale>;
    /// What becomes of a reading, in this order. The document needs no state: it is there or not.
    enum TState { ksRead, ksZeroing, ksZeroed };
    enum TFormer { foNone, foZeroed, foGaveUp };

    bool ImportSales(const std::function<bool(TSales &sales)> &read, void (*find)(TSales &sales),
                     const std::function<bool(TSales &sales)> &zero);
    TFormer FinishFormer(const TSales &now);
    void Store(const TSales &sales, TState state);
    void SetState(TState state);
    TSales Stored();

    TKasaFiskalna FKasa;
    QString FReading; // the key of its document
    int FWarehouse = 1;
};

/// The cash import module: from the register, or from a reading left over, to the document.
class TRIOKasa
{
public:
    /// True when a document was saved.
    static bool ImportFromKasa();
};

/// The user chooses the register.
void ExportGoodsToKasa(const QVariantList &goods);
