#include "C_InvoiceSource.h"

#include "documents/editors/E_Sprzedaz.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/register/C_Operacje.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/wizard/E_RodzOperDlg.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> InvoicesPayers("E_WZPZAttach", "FV_z_WZ_dla_Platnika", false);
static const TSetting<bool> TakesPaymentOfWZ(TOPNGInfo::Path, "Przepisz_sposob_platnosci_z_WZ_do_FV", false);

TInvoiceSource::TInvoiceSource(const QStringList &documents)
    : FDocuments(documents), FFirst(SqlWork->OpenQuery({"SELECT N.*, P.faktura_na_platnika AS placi "
                                                        "FROM opng N LEFT JOIN kontrah P ON P.GUID = N.platnikGUID "
                                                        "WHERE N.GUID = ? AND N.deleted = 0",
                                                        documents.value(0)}))
{
    if (FFirst->IsEmpty())
        throw EError("Tego dokumentu już nie ma: ktoś go usunął.");
}

TInvoiceSource::~TInvoiceSource() = default;

QList<int> TInvoiceSource::Kinds() const
{
    const QVariantList documents(FDocuments.begin(), FDocuments.end());
    if (!SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM opng JOIN operdoc K USING (rodzaj) WHERE GUID IN (?) "
                                   "AND (K.Side = K.StockDir OR K.Partner <> ?))",
                                   documents, int(dpCustomer)}))
        return {dkKorektaZbiorcza}; // nothing but returns
    return DocKinds((*FFirst)["rodzaj"]->AsInteger()).Partner == dpSupplier
               ? QList<int>{dkFakturaZakupu, dkRachunekZakupu, dkImport, dkNabycieUE}
               : QList<int>{dkFaktura, dkParagon, dkFakturaEksportowa, dkDostawaUE};
}

/// Who pays for others gets the invoices for their goods too.
static bool BillsPayer(int kind, bool ofCard)
{
    return DocKinds(kind).IsOneOf({dkFaktura, dkParagon}) && (InvoicesPayers() || ofCard);
}

bool TInvoiceSource::GoesToPayer(int kind) const
{
    return !(*FFirst)["platnikGUID"]->AsString().isEmpty() && BillsPayer(kind, (*FFirst)["placi"]->AsInteger() == 1);
}

/// The goods were sold when the last of them left, whatever came back later. That of a supplier counts for VAT only
/// once his invoice is here.
static void DateByNotes(TINgPoCOM &invoice, const QStringList &notes)
{
    const QVariant day = SqlWork->GetValue(
        {"SELECT MAX(datawplywu) FROM opng JOIN operdoc K USING (rodzaj) WHERE GUID IN (?) AND K.Side = K.StockDir",
         QVariantList(notes.begin(), notes.end())});
    if (day.isNull())
        return;
    invoice.Set("datasprzed", day);
    if (!IsPurchase(invoice.Kind()))
        invoice.Set("datawplywu", day);
}

/// Whoever pays for a delivery does not pay for what came back of it.
static QStringList WithCorrections(const QStringList &documents)
{
    const QVariantList keys(documents.begin(), documents.end());
    QStringList all;
    for (const auto rows = SqlWork->OpenQuery(
             {"SELECT GUID FROM opng WHERE (GUID IN (?) OR KorektaGUID IN (?)) AND deleted = 0", keys, keys});
         !rows->Eof(); rows->Next())
        all += (*rows)["GUID"]->AsString();
    return all;
}

TNgTransact TInvoiceSource::Start(std::optional<int> wanted) const
{
    const TDataSet &first = *FFirst;
    if (!DocKinds(first["rodzaj"]->AsInteger()).IsNote())
        throw EError("Ten dokument nie może być połączony z WZ\nżadnym innym dokumentem!");
    const QVariantList documents(FDocuments.begin(), FDocuments.end());
    if (const QString invoiced =
            SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT N.nrdokmag ORDER BY N.nrdokmag SEPARATOR ', ') "
                                     "FROM opng N JOIN oppo P ON P.idnoper = N.GUID "
                                     "WHERE N.GUID IN (?) AND P.idnWZ NOT IN ('', 'PROBY_REKLAMA')",
                                     documents});
        !invoiced.isEmpty())
        throw EError("Te dokumenty mają już fakturę albo jej nie dostaną: " + invoiced);
    // Among those that are ticked may be an invoice, whose positions are its own.
    if (SqlWork->GetIntegerValue(TSqlText("SELECT EXISTS (SELECT 1 FROM opng WHERE GUID IN (?) AND NOT ", documents) +
                                 IsKindThat(&TDocKindRec::IsNote) + ")"))
        throw EError("Do faktury można dołączyć tylko dokumenty WZ, PZ i zwroty.");
    if (const QString cancelled = SqlWork->GetStringValue({"SELECT GROUP_CONCAT(nrdokmag "
                                                           "ORDER BY nrdokmag SEPARATOR ', ') "
                                                           "FROM opng "
                                                           "WHERE GUID IN (?) AND status = 4",
                                                           documents});
        !cancelled.isEmpty())
        throw EError("Dokumentów anulowanych nie można fakturować: " + cancelled);
    if (SqlWork->GetIntegerValue(
            {"SELECT EXISTS (SELECT 1 FROM opng WHERE GUID IN (?) AND Tymczasowa = 1)", documents}))
        throw EError("Dokumentu tymczasowego nie można jeszcze zafakturować.");
    if (SqlWork->GetIntegerValue({"SELECT COUNT(DISTINCT KontrGUID, Waluta, K.Partner) "
                                  "FROM opng JOIN operdoc K USING (rodzaj) "
                                  "WHERE GUID IN (?)",
                                  documents}) > 1)
        throw EError("Na jednej fakturze mogą być dokumenty jednego kontrahenta, w jednej walucie.");
    const int kind = wanted.value_or(Kinds().first());
    return {.Kind = kind,
            .KontrGUID = first[GoesToPayer(kind) ? "platnikGUID" : "KontrGUID"]->AsString(),
            .Currency = first["Waluta"]->AsInteger(),
            .Rate = first["kurs"]->AsDecimal(),
            .SourceWarehouse = first["zmagazynu"]->AsInteger(),
            .TargetWarehouse = first["domagazynu"]->AsInteger(),
            .FromWZ = true,
            .Temporary = 0};
}

bool TInvoiceSource::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    const TDataSet &first = *FFirst;
    const auto take = [&](std::initializer_list<const char *> names) {
        for (const char *const name : names)
            document.Set(name, first[name]->Value());
    };
    if (GoesToPayer(document.Kind().Kind)) {
        document.Set("kontridn", -1);
        document.Set("faktura_na_platnika", 1);
    } else {
        take({"platnikGUID"});
    }
    take({"spedycja", "Waluta_rozliczen", "Przeliczenie_B_N"});
    TakeRateOf(first, *document.GetNgDataSet());
    if (TakesPaymentOfWZ())
        take({"sposobplatn"});
    KeepTypedBuyer(*document.GetNgDataSet(), first);
    DateByNotes(document, FDocuments);
    static_cast<TINgPoCOMSprzed &>(document).Positions.AttachDocuments(WithCorrections(FDocuments));
    return true;
}

// With a clerk

/// Live documents of the contractor, or that are billed to him, which no invoice has yet, and those that this one has.
/// What corrects one of them comes along by itself.
static TSqlText DocumentsFor(const TINgPoCOMSprzed &invoice)
{
    const QStringList attached = invoice.Positions.AttachedDocuments();
    const QVariant contractor = invoice["KontrGUID"]->Value();
    const bool billed = BillsPayer(
        invoice.Kind().Kind,
        SqlWork->GetIntegerValue({"SELECT faktura_na_platnika FROM kontrah WHERE GUID = ?", contractor}) == 1);
    const QVariantList own(attached.begin(), attached.end());
    return TSqlText("SELECT O.GUID, O.GUID IN (?) AS Checked, D.nazwa AS Dokument, O.nrdokmag, "
                    "O.kontrsymbol, O.datawplywu, O.netto, O.brutto, O.dotyczy, O.opis "
                    "FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj "
                    "WHERE D.grupa = 2 AND D.Partner = ? AND O.deleted = 0 AND O.Tymczasowa = 0 "
                    "AND (O.KorektaGUID = '' OR O.GUID IN (?) AND O.KorektaGUID NOT IN (?)) "
                    "AND O.Waluta = ? AND (O.GUID IN (?) OR (O.KontrGUID = ? OR ? AND O.platnikGUID = ?) AND ",
                    own, int(IsPurchase(invoice.Kind()) ? dpSupplier : dpCustomer), own, own,
                    invoice["Waluta"]->AsInteger(), own, contractor, billed, contractor) +
           WaitsForInvoice + ") AND " + VisibleDocuments("O") + " ORDER BY O.datawplywu, O.idn";
}

bool ChooseWarehouseDocuments(TINgPoCOMSprzed &invoice)
{
    TFlatCDSShell documents(DocumentsFor(invoice));
    documents.CheckFieldName = "Checked";
    documents.FieldDefs() = {
        Col("Dokument", "Dokument", 9), Col("nrdokmag", "Numer", 16), Col("kontrsymbol", "Kontrahent", 12),
        Col("datawplywu", "Data"),      Money("netto", "Netto"),      Money("brutto", "Brutto"),
        Col("dotyczy", "Dotyczy", 24),  Col("opis", "Opis", 24)};
    documents.Reopen();
    if (!documents.HasRecords()) {
        DBScreenApp->ShowMessage("Ten kontrahent nie ma dokumentów magazynowych bez faktury.");
        return false;
    }
    if (!EDBChoiceExecuteChecked("Zaznacz dokumenty magazynowe do tej faktury", documents, {.Size = QSize(900, 460)}))
        return false;
    QStringList chosen;
    for (const int row : documents.CheckedRows())
        chosen += documents.GetDataSet()->ValueAt(row, documents["GUID"]).toString();
    chosen = WithCorrections(chosen);
    const QStringList before = invoice.Positions.AttachedDocuments();
    QStringList added = chosen, removed = before;
    added.removeIf([&](const QString &document) { return before.contains(document); });
    removed.removeIf([&](const QString &document) { return chosen.contains(document); });
    invoice.Positions.DetachDocuments(removed);
    invoice.Positions.AttachDocuments(added);
    if (invoice.IsNew() && !chosen.isEmpty() && (!added.isEmpty() || !removed.isEmpty()))
        DateByNotes(invoice, chosen);
    invoice.RecalcHeaderTotals();
    return !added.isEmpty() || !removed.isEmpty();
}

bool InvoiceWarehouseDocuments(const QStringList &documents)
{
    TInvoiceSource source(documents);
    TNgTransact start = source.Start();
    const QList<int> kinds = source.Kinds();
    if (ExecuteChooseKindDlg(start, {kinds.begin(), kinds.end()}) < 0)
        return false;
    const std::optional<int> temporary = start.Temporary; // as it was ticked beside the kind
    start = source.Start(start.Kind);
    start.Temporary = temporary;
    // Its number is drawn for this warehouse.
    if (QVariant warehouse = start.SourceWarehouse; start.Kind == dkFaktura && warehouse.toInt() != 0) {
        if (!TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn "))
            return false;
        start.SourceWarehouse = warehouse.toInt();
    }
    TDSprzedaz sale;
    if (!sale.NewDocument(start, &source))
        return false;
    TDBPlacesKontrahent::ShowRemarks(start.KontrGUID);
    ChooseWarehouseDocuments(sale.GetDocObject()); // also when there are no others: hands know the way
    return EditDocument(sale);
}
