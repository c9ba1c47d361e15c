#include "C_CorrectionSource.h"

#include "documents/buffer/D_OpngE.h"
#include "documents/buffer/E_OpngE.h"
#include "documents/editors/E_Sprzedaz.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/vat/C_ShellVatTable.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> KeepsDateOfSale(TOPNGInfo::Path, "KorektaInicjujDataSprzedZOrig", true);
static const TSetting<bool> IsConfirmedToday("", "DataOtrzymaniaPotwierdzVisible", false);

bool CanBeCorrected(const TDataSet &documents)
{
    const TDocKindRec &kind = DocKinds(documents["rodzaj"]->AsInteger());
    return kind.CorrectionKind > 0 && kind.Kind != dkZwrot && !IsCorrectionDocument(documents);
}

TCorrectionSource::TCorrectionSource(const QString &document, bool isReturn)
    : FCorrected(SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ? AND deleted = 0", document})),
      FIsReturn(isReturn)
{
    if (FCorrected->IsEmpty())
        throw EError("Tego dokumentu już nie ma: ktoś go usunął.");
}

TCorrectionSource::~TCorrectionSource() = default;

TNgTransact TCorrectionSource::Start() const
{
    const TDataSet &corrected = *FCorrected;
    if (!CanBeCorrected(corrected))
        throw EError("Ten dokument nie może być korygowany\nżadnym innym dokumentem!");
    if (IsWZPZAttached(corrected))
        throw EError("Pozycje tego dokumentu są już na fakturze: skoryguj fakturę.");
    return {.Kind = DocKinds(corrected["rodzaj"]->AsInteger()).CorrectionKind,
            .KontrGUID = corrected["KontrGUID"]->AsString(),
            .Currency = corrected["Waluta"]->AsInteger(),
            .Rate = corrected["kurs"]->AsDecimal(),
            // The goods go back the way they came.
            .SourceWarehouse = corrected["domagazynu"]->AsInteger(),
            .TargetWarehouse = corrected["zmagazynu"]->AsInteger(),
            .Temporary = corrected["Tymczasowa"]->AsInteger()};
}

QString TCorrectionSource::Concerned() const
{
    const TDataSet &corrected = *FCorrected;
    return QString(IsDeliveryDifferenceKind(corrected) ? "dostawy: %1 z dnia: %2, Nr %3"
                                                       : "korekta dokumentu: %1 z dnia: %2, Nr %3")
        .arg(DocKinds(corrected["rodzaj"]->AsInteger()).Symbol, corrected["datawystaw"]->DisplayText(),
             DocumentNumberOf(corrected));
}

bool TCorrectionSource::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    const TDataSet &corrected = *FCorrected;
    const auto take = [&](std::initializer_list<const char *> names) {
        for (const char *const name : names)
            document.Set(name, corrected[name]->Value());
    };
    take({"kontridn", "platnikGUID", "sposobplatn", "RokKorekty", "zlecenieGUID", "KatCol0", "KatCol1", "KatCol2",
          "KatCol3", "KatCol4", "Przeliczenie_B_N", "kolumnaKPR", "split_payment", "jpkflags", "lang_id",
          "RV_Id"}); // it changes what was declared there, or nothing
    KeepTypedBuyer(*document.GetNgDataSet(), corrected);
    TakeRateOf(corrected, *document.GetNgDataSet());
    if (KeepsDateOfSale())
        take({"datasprzed"});
    document.Set("KorektaGUID", corrected["GUID"]->Value());
    document.Set("akorektaIdn", corrected["idn"]->Value());
    document.Set("korektanrdokfin", FIsReturn ? QString("ZWROT") : DocumentNumberOf(corrected));
    document.Set("korektadata", corrected["datawystaw"]->Value());
    if (VatFromGross(corrected))
        document.Set("Przeliczenie_B_N", 1);
    document.Set("dotyczy", Concerned());
    if (IsConfirmedToday() && document.Kind().Group == dgSales)
        document.Set("korekta_data_potw", QDate::currentDate());
    static_cast<TINgPoCOMSprzed &>(document).BeginCorrection();
    return true;
}

// With a clerk

/// Goods may come back to another warehouse than the one that they left, and have to when that takes none any more. 0
/// when each goes back to its own.
static int OfferOtherWarehouse(const QString &document, bool issuing, int &warehouse)
{
    if (warehouse == 0)
        return 0;
    // What stands on an invoice for delivery notes lies where these say.
    const QVariantList left = SqlWork->GetRowValues(
        "SELECT IF(MIN(magazyn) = MAX(magazyn), MAX(magazyn), 0), MAX(M.`Status`) <> 0 FROM (SELECT " +
        TSqlText::Name(issuing ? "domagazynu" : "zmagazynu") +
        TSqlText(" AS magazyn FROM oppo WHERE idnoperfin = ? AND usluga <= 0) P "
                 "JOIN Magazyny M ON M.IdnMagazynu = P.magazyn",
                 document));
    const bool isClosed = !issuing && left.value(1).toBool();
    if (!isClosed && User->GetLevel("Korekta_z_innego_magazynu") <= 0)
        return 0;
    const QVariant own = left.value(0);
    QVariant chosen = own;
    const char *const caption = issuing ? "Wybierz magazyn pobrania" : "Wybierz magazyn docelowy-";
    if (!TPlaces::Place(siMagazyny)->Choose(chosen, caption))
        throw EAbort();
    return chosen != own ? warehouse = chosen.toInt() : 0;
}

bool CorrectDocument(const QString &document, bool isReturn)
{
    TCorrectionSource source(document, isReturn);
    TNgTransact start = source.Start();
    const int from = OfferOtherWarehouse(document, true, start.SourceWarehouse);
    const int to = OfferOtherWarehouse(document, false, start.TargetWarehouse);
    CheckWarehouseRights(from, to);
    const auto edit = [&](auto &module, auto &header, bool (*show)(std::remove_reference_t<decltype(module)> &)) {
        if (!module.NewDocument(start, &source))
            return false;
        for (const auto &[chosen, issuing] : {std::pair(from, true), {to, false}})
            if (chosen != 0)
                header.SetWarehouse(issuing, chosen);
        TDBPlacesKontrahent::ShowRemarks(start.KontrGUID);
        return show(module);
    };
    if (!isReturn && IsEditedInBuffer(document)) {
        TDOpngE buffer;
        return edit(buffer, buffer.Header, EditBufferedDocument);
    }
    TDSprzedaz sale;
    return edit(sale, sale.GetDocObject(), EditDocument);
}
