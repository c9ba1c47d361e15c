#include "E_Sprzedaz.h"

#include "FR_PositionsPreview.h"
#include "documents/corrections/E_SprzedazPozycjeCorr.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/engine/C_KindRules.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/positions/E_OppoZmpo.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/settlement/C_Settling.h"
#include "documents/sources/C_InvoiceSource.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "masterdata/numbering/D_NumDok.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

bool EditDocument(TDSprzedaz &module)
{
    TINgPoCOMSprzed &document = module.GetDocObject();
    const QString guid = document.GetHeaderGUID();
    const int kind = document.Kind().Kind;
    const QVariantList formerPayment = document.IsNew() ? QVariantList() : StoredPayment(guid);
    const bool saved = kind == dkZakupKancelarii ? TEZakupSimple(module).OpenRecord(document)
                                                 : TESprzedaz(module).OpenRecord(document);
    if (saved)
        FinishDocument(guid, kind, formerPayment);
    return saved;
}

/// Nobody may notice that a paper is missing.
static void PrintIssued(const QString &guid, int kind)
{
    try {
        if (CanPrintDocuments())
            DocumentPrinter->PrintAfterIssue(guid, kind);
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &) {
        constexpr int closed = 130;
        if (EventLog)
            EventLog->WriteText(siSprzedaz, closed,
                                "Błąd zamykania okna! (close) Data: " +
                                    QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm:ss"),
                                "opng", guid);
        throw;
    }
}

QVariantList StoredPayment(const QString &guid)
{
    return SqlWork->GetRowValues({"SELECT sposobplatn, CKwotaWal FROM opng WHERE GUID = ?", guid});
}

void FinishDocument(const QString &guid, int kind, const QVariantList &former)
{
    const bool isNew = former.isEmpty();
    // Who mends only its remarks pays nothing. It is saved, whatever becomes of its payment.
    if (RozliczeniaGUI && (isNew || former != StoredPayment(guid)))
        TApplication::Safely([&] { RozliczeniaGUI->PayAtOnce(guid, former.value(0).toInt()); });
    // People look for the next row while they are asked about the printout: the list moves before that.
    TApplication::Safely([&] { DBPlacesSprzedaz()->ShowChanges(isNew ? guid : QString()); });
    if (isNew)
        TApplication::Safely([&] { PrintIssued(guid, kind); });
}

TESprzedaz::TESprzedaz(TDSprzedaz &module, const QString &name)
    : TETradeHeader(name, *module.GetDocObject().GetNgDataSet(), module.HeaderRules(), module.GetDocObject().IsNew()),
      FDocument(module.GetDocObject())
{
    AddDocumentCommands({.Caption = "Dokumenty magazynowe na fakturze",
                         .Key = "F8",
                         .Execute = [this] { ChooseDeliveryNotes(); },
                         .Visible = [this] { return FDocument.IsInvoiceFromWZ(); },
                         .Enabled = [this] { return IsFree(); }});
    AddEdiCommand();
}

TDataSet &TESprzedaz::PositionRows() const
{
    return *FDocument.GetPoDataSet();
}

// What is seen

void TESprzedaz::Describe(TEditorPages &pages)
{
    if (FEditing.HasPositions)
        FEditing.Tables.push_back(
            Control(new TFPositionsPreview(*FDocument.GetNgDataSet(), *FDocument.GetPoDataSet(),
                                           SeesPricesOf(FEditing.Kind), [this] { ShowPozycje(); })));
    if (HasVatTable(FDocument.ReadOnly()))
        PlaceVatTable(FDocument.VatTable);
    pages.Head = {Text([this] { return HeadText(); }).Heading()};
    DescribeHeader(pages);
}

void TESprzedaz::AfterFormShow()
{
    TETradeHeader::AfterFormShow();
    BeginWork(false, FDocument.Changes());
}

bool TESprzedaz::SaveDocument()
{
    FDocument.VatTable.PostIfEditing();
    return TETradeHeader::SaveDocument();
}

// Commands

bool TESprzedaz::TypePositions()
{
    if (FDocument.IsInvoiceFromWZ() && PositionRows().IsEmpty()) {
        ChooseDeliveryNotes();
        return false;
    }
    const qint64 before = FDocument.GetPoDataSet()->SavePoint();
    if (FDocument.Changes()) {
        const TDataSetFilterKeeper all(FDocument.Changes()->GetDataSet());
        TESprzedazPozycjeCorr(FDocument).OpenRecord(*FDocument.Changes());
    } else
        ShowOppoZmpo(FDocument, FDocument.GetPoFieldList());
    if (IsReadOnly() && FDocument.IsInvoiceFromWZ())
        DBScreenApp->ShowWarning("Dokument otwarty jest w trybie, który uniemożliwia edycję podłączonych dokumentów!");
    if (FDocument.GetPoDataSet()->SavePoint() == before)
        return false;
    RecalcTotals();
    return true;
}

void TESprzedaz::ChooseDeliveryNotes()
{
    if (PostHeader() && !FDocument["KontrGUID"]->AsString().isEmpty() && ChooseWarehouseDocuments(FDocument))
        RecalcTotals();
}

void TESprzedaz::RecalcTotals()
{
    if (PostHeader())
        FDocument.RecalcHeaderTotals();
}

void TESprzedaz::SetSettlementCurrency(int currency)
{
    ChangeSettlementCurrency(*DataSet(), currency);
}

void TESprzedaz::ChangeWarehouse(bool issuing)
{
    if (PostHeader())
        FDocument.ChangeWarehouse(issuing);
}

void TESprzedaz::GiveNumber(const QString &field)
{
    NumDokSupport->EnterNextNumber(*DataSet(), field);
}
