#include "R_STZTMGPresentRep.h"

#include "C_DocumentAccounts.h"
#include "E_OpngPrint.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/kinds/C_DocKinds.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/forms/TApplication.h"
#include "platform/reports/TReport.h"
#include "printing/fiscal/C_FiscalReceipt.h"
#include "shell/start/TOwnerApp.h"

static const char *const Prints = "Wydruki", *const PrintsInvoices = "Wydruki\\FV";

static const TSetting<int> CopiesOfInvoices(Prints, "Liczba kopii dok. FV", 1);
static const TSetting<int> CopiesOfCorrections(Prints, "Liczba kopii dok. FVKor", 1);
static const TSetting<int> CopiesOfDeliveryNotes(Prints, "Liczba kopii dok. WZ", 1);
static const TSetting<int> CopiesOfStockDocuments(Prints, "Liczba kopii dok. magazynowych", 1);
static const TSetting<int> CopiesOfReceipts(Prints, "WydrukZS ilosc kopii", 1);
static const TSetting<int> DeliveryNotesOfPurchases(PrintsInvoices, "OpTyp_ZT_ilosc_WZ", 1);
static const TSetting<bool> CopiesByContractor(Prints, "Uwzglednij_kopie_z_karty_kontrah_na_FV", true);
static const TSetting<bool> DeliveryNoteWithInvoice(Prints, "Drukować WZ za FV", true);
static const TSetting<bool> KeepsCopiesOfSections(Prints, "Nadpisuj kopie tylko dla -1", false);
static const TSetting<bool> ServicesOfStock("Wydruki\\Mg", "Drukuj_pozycje_uslugowe_na_dok_magazynowych", false);
static const TSetting<int> DeliveryNotesOfJoined(Prints, "Nie drukuj WZ/PZ do FV", 1);
static const TSetting<bool> CashVoucherWithInvoice(Prints, "Drukuj_KP_dla_FV_gotowkowych", false);
static const TSetting<bool> OriginalOnlyByMail(PrintsInvoices, "Oryginal eFaktur tylko mailem", false);
static const TSetting<bool> FolderOfWarehouse(Prints, "PDF_podkatalog_z_nr_magazynu", false);
static const TSetting<bool> MarksDuplicatesOfStock(Prints, "Drukuj_DUPLIKAT_na_dok_magazynowych", false);
static const TSetting<bool> MarksOriginal(Prints, "Drukuj_oryginal_na_dokumentach", true);
static const TSetting<int> PayerGetsElectronicInvoices("", "wysylacFVMailZPlatnika", 1);

static const TSetting<bool> SeriesHaveOwnCopies(PrintsInvoices, "Niestandardowa_kopie_dok_seryjnych", false);
static const TSetting<int> CopiesInSeries(PrintsInvoices, "dok_seryjne_ilosc_kopii", 0);
static const TSetting<int> DeliveryNotesInSeries(PrintsInvoices, "dok_seryjne_ilosc_WZ", 0);
static const TSetting<bool> OriginalsInSeries(PrintsInvoices, "dok_seryjne_drukuj_oryginal", true);
static const TSetting<bool> VouchersInSeries(PrintsInvoices, "Drukuj_KP_w_dok_seryjnych", false);
static const TSetting<bool> ReceiptReplacesDocument(Prints, "WydrukujParagonFiskalnyZamiastDokumentu", false);

static const TSetting<bool> PrintsArrears("Zaleglosci", "WydrukFV_Zaleglosci_Drukowac", true);
static const TSetting<bool> OnlyOverdue("Zaleglosci", "WydrukFK_Zaleglosci_TylkoPrzeterminowane", true);
static const TSetting<int> DaysOverdue("Zaleglosci", "Wydruk_Zaleglosci_Ilosc_Dni_Przeterminowania", 0);
static const TSetting<bool> ArrearsOnCopies(PrintsInvoices, "Drukuj zaleglosci na kopiach FV", true);

static bool IsOfWarehouse(const TFRCollectorItem &item)
{
    return item.Params.IsOn("V_MG") || item.Sekcja == "MAG";
}

// How many of each

/// The contractor's card says it, else the company's settings. There 0 is "as usual", and -1 none.
TRSTZTMGPresentRep::TCopies TRSTZTMGPresentRep::ResolveCopies() const
{
    static const QSet<int> corrections{dkKorektaFaktury,        dkKorektaRachunku,    dkKorektaZakupu,
                                       dkKorektaRachunkuZakupu, dkKorektaPozostalego, dkKorektaRachunkuPozostalego};
    TCopies copies{corrections.contains(FDocument.Kind) ? CopiesOfCorrections() : CopiesOfInvoices(),
                   CopiesOfDeliveryNotes()};
    const auto take = [](int &count, int ofContractor) {
        if (ofContractor != 0)
            count = qMax(ofContractor, 0);
    };
    if (FDocument.Kind == dkParagon && Scenario != "STZTMGZM_FV_DEFAULT")
        copies.Invoice = CopiesOfReceipts();
    else if (CopiesByContractor())
        take(copies.Invoice, FDocument.Number("ilosc_kopii"));
    const int notesOfContractor = CopiesByContractor() ? FDocument.Number("ilosc_kopiiWZ") : 0;
    take(copies.Warehouse, notesOfContractor);
    if (KindGroup(FDocument.Kind) == dgPurchases)
        copies.Warehouse = FDocument.Number("ilepoz") == FDocument.Number("ilepozusl") ? 0 : DeliveryNotesOfPurchases();
    else if (!DeliveryNoteWithInvoice() && notesOfContractor == 0 && KindGroup(FDocument.Kind) == dgSales)
        copies.Warehouse = 0;
    if (Params.IsOn("Seryjna") && SeriesHaveOwnCopies())
        copies = {CopiesInSeries(), DeliveryNotesInSeries()};
    if (FDocument.IsOfSupplier()) // it is a copy itself
        copies.Invoice = 0;
    return copies;
}

bool TRSTZTMGPresentRep::IsElectronic() const
{
    return FDocument.Kind == dkFaktura && !FDocument.IsOrder &&
           FDocument.Number(PayerGetsElectronicInvoices() == 1 ? "platnik_wysylacFVviaMail" : "wysylacFVviaMail") == 1;
}

/// An invoice made from delivery notes: the customer has them. False when the company wants that to be refused.
bool TRSTZTMGPresentRep::DropsWarehouseSections()
{
    enum { Printed, LeftOut, Refused };
    if (FDocument.Number("FVRUdoWZ") == 0 || DeliveryNotesOfJoined() == Printed)
        return true;
    bool dropped = false;
    for (TFRCollectorItem &item : Collector.Items)
        if (IsOfWarehouse(item))
            dropped |= std::exchange(item.Copies, 0) != 0;
    if (!dropped || DeliveryNotesOfJoined() != Refused)
        return true;
    DBScreenApp->ShowInfo(
        "Wydruk dla dokumentu składającego się z dokumentów zewnętrznych (np. WZ/PZ) jest niemożliwy.\n"
        "Prosimy wydrukować każdy z dokumentów składowych osobno");
    return false;
}

/// Papers tell discounts, and a delivery note what the goods cost, when the customer's card says so. Under the margin
/// scheme nobody may read the tax.
void TRSTZTMGPresentRep::ChooseFormOfCustomer(TFRCollectorItem &item) const
{
    enum TForm { AsCompany, Quantities, NetValues, GrossValues, Costs };
    constexpr int delivered = 1;
    static const TSetting<int> ofCompany(Prints, "WydrukWZpostac", delivered); // from 0, where the customer's is from 1
    static const QHash<QString, QString> withDiscounts{
        {"RFV_1L.fr3", "RFV.fr3"}, {"R_FVCorr_1L.fr3", "R_FVCorr.fr3"}, {"R_ZM1L.fr3", "R_ZM.fr3"}};
    static const QHash<QString, QString> withoutTax{
        {"RFV_1L.fr3", "R_Rachunek.fr3"},       {"RFV.fr3", "R_Rachunek.fr3"},
        {"R_RachUpr.fr3", "R_Rachunek.fr3"},    {"R_FVCorr_1L.fr3", "R_KorektaMarza.fr3"},
        {"R_FVCorr.fr3", "R_KorektaMarza.fr3"}, {"R_FVCorrWal.fr3", "R_KorektaMarza.fr3"}};
    if (!SeesPricesOf(DocKinds(FDocument.Kind)))
        return;
    QString name = QFileInfo(item.FileName).fileName();
    if (FDocument.Number("drukuj_rabat") != 0)
        name = withDiscounts.value(name, name);
    const bool hidesTax = FDocument.IsUnderMarginScheme();
    if (hidesTax) {
        name = withoutTax.value(name, name);
        item.Params.Set("V_NoVatTable", "1");
    }
    int form = FDocument.Number("WydrukWZpostac");
    if (Scenario == "STPRN_MAGAZYNOWY" && FDocument.Kind == dkWZ && form != AsCompany)
        name = "R_WZ.fr3"; // the card goes before the company's form
    if (name == "R_WZ.fr3") {
        if (form == AsCompany && ofCompany() != delivered)
            form = ofCompany() + 1;
        if (form == Costs)
            name = "R_WZKoszty.fr3";
        else if ((form == NetValues || form == GrossValues) && !hidesTax)
            name = "R_WZCeny.fr3";
        if (form == NetValues)
            item.Params.Set("V_NoVatTable", "1");
    }
    if (name != QFileInfo(item.FileName).fileName())
        item.FileName = FindReportFile(name, true, true);
}

void TRSTZTMGPresentRep::ChooseSections()
{
    static const QSet<int> withDeliveryNote{
        dkParagon, dkFaktura, dkRachunek, dkWZ, dkFakturaEksportowa, dkImport, 69, dkDostawaUE, dkFakturaWewnetrzna};
    const TCopies copies = ResolveCopies();
    const bool onlyServices =
        FDocument.Number("ilepoz") > 0 && FDocument.Number("ilepoz") == FDocument.Number("ilepozusl");
    const bool paidInCash = FDocument.Kind == dkFaktura && FDocument.Value("rodzaj_platnosci") == QVariant(0);
    const int voucherWith = FDocument.Number("druk_KP_z_WZ_FV"); // 1 an invoice, 2 a delivery note, 3 a receipt
    const bool hasVoucher =
        FDocument.Value("rodzaj_platnosci") == QVariant(0) &&
        ((paidInCash && CashVoucherWithInvoice()) || (voucherWith == 1 && FDocument.Kind == dkFaktura) ||
         (voucherWith == 2 && FDocument.Kind == dkWZ) || (voucherWith == 3 && FDocument.Kind == dkParagon));
    // Who pays later signs it then.
    FDocument.HasVoucher = hasVoucher && Collector.IndexOfSekcja("KP") >= 0 &&
                           FDocument.Value("dataplatnosci").toDate() <= FDocument.Value("datawystaw").toDate();
    const bool originalByMail = IsElectronic() && OriginalOnlyByMail();
    const bool onlyCopies = Params.IsOn("Seryjna") && SeriesHaveOwnCopies() && !OriginalsInSeries();

    for (TFRCollectorItem &item : Collector.Items) {
        const bool isCounted = item.Copies == -1 || !KeepsCopiesOfSections();
        if (item.Sekcja == "ORG") {
            if ((originalByMail || onlyCopies) && !IsForCustomer())
                item.Copies = 0;
        } else if (item.Sekcja.startsWith("COPY")) {
            if (copies.Invoice <= 0 || (item.Sekcja == "COPY" && isCounted))
                item.Copies = copies.Invoice;
        } else if (IsOfWarehouse(item)) {
            if (isCounted)
                item.Copies = withDeliveryNote.contains(FDocument.Kind) ? copies.Warehouse : CopiesOfStockDocuments();
            if (copies.Warehouse <= 0 || (onlyServices && !ServicesOfStock()) || FDocument.Text("nrdokmag").isEmpty())
                item.Copies = 0;
        } else if (item.Sekcja == "KP") {
            item.Copies = int(hasVoucher && (!onlyCopies || VouchersInSeries()));
        }
        if (item.Copies == -1)
            item.Copies = CopiesOfInvoices();
        if (onlyServices && Scenario == "STZTMGZM_FV_SPEC" && item.Params.IsOn("V_NoOriginal")) // nothing is packed
            item.Copies = 0;
        ChooseFormOfCustomer(item);
        // A file is for the customer. What goes into the binder or to the storeman is paper.
        if (IsForCustomer() && Collector.IndexOfSekcja("ORG") >= 0 && item.Sekcja != "ORG")
            item.Copies = 0;
    }
}

/// The user may leave out what the company usually prints. Of an invoice without sections of its own he is asked in two
/// words: the document, and its delivery note.
void TRSTZTMGPresentRep::AskForCopies()
{
    if (PresentMode != pmPrint || FDocument.IsOfMoney() || IsNoDialog() || Collector.Items.empty() ||
        Params.IsOn("PrintWithNoDialogs") || Params.IsOn("SimplePath") || Params.IsOn("NoSectionChoice") ||
        Collector.Items.front().Params.IsOn("NoPrintChoice"))
        return;
    const int ofCopy = Collector.IndexOfSekcja("COPY"), ofWarehouse = Collector.IndexOfSekcja("MAG");
    bool chosen;
    if (FHasOwnSections || ofCopy < 0 || ofWarehouse < 0) {
        chosen = EditCollectorCopies(Collector);
    } else {
        int &copies = Collector.Items[ofCopy].Copies, &notes = Collector.Items[ofWarehouse].Copies;
        TPrintCopies wanted{copies, notes, true, notes > 0};
        chosen = EditPrintCopies(wanted);
        if (!wanted.PrintsDocument)
            Collector.Items.front().Copies = 0;
        copies = wanted.Document;
        notes = wanted.Warehouse;
    }
    if (chosen)
        return;
    DBScreenApp->ShowInfo("Operacja wydruku została anulowana");
    throw EAbort();
}

/// The tax office wants to know whose invoice it is.
QString TRSTZTMGPresentRep::MissingOfCompany() const
{
    QStringList missing;
    const TDocGroup group = KindGroup(FDocument.Kind);
    if (!FDocument.IsOrder && (group == dgSales || group == dgOtherSales)) {
        if (OwnerApp.GetNIPDigits().isEmpty())
            missing += "NIP";
        if (OwnerApp.AddressInfo.trimmed().isEmpty())
            missing += "adresu";
    }
    return missing.join(" ani ");
}

/// The customer is to pay by transfer, and would not learn where to.
bool TRSTZTMGPresentRep::LacksAccount() const
{
    constexpr int byTransfer = 1;
    const auto isForHim = [](const TFRCollectorItem &item) {
        return item.Copies != 0 && item.Sekcja != "KP" && !IsOfWarehouse(item);
    };
    return !FDocument.IsOrder && KindGroup(FDocument.Kind) == dgSales && Scenario != "STPRN_MAGAZYNOWY" &&
           FDocument.Number("rodzaj_platnosci") == byTransfer && FDocument.Due() > 0 &&
           std::ranges::any_of(Collector.Items, isForHim) && BankAccountsOf(FDocument).trimmed().isEmpty();
}

/// The law wants an advance to say what was ordered. It may be an order that only the customer's paper knows.
bool TRSTZTMGPresentRep::LacksOrder() const
{
    return FDocument.IsAdvance() && FDocument.Text("dotyczy").isEmpty() && FDocument.Text("uwagi").isEmpty() &&
           SqlWork->GetStringValue({"SELECT _Orders_Of_Document(?)", GetObjectKeyText()}).isEmpty();
}

/// What the paper would not say, and where it is typed.
QStringList TRSTZTMGPresentRep::Missing() const
{
    QStringList missing;
    if (const QString ofCompany = MissingOfCompany(); !ofCompany.isEmpty())
        missing += QString("Na dokumencie nie będzie %1 sprzedawcy, a faktura musi je mieć.\nDane firmy podaje "
                           "administrator w ustawieniach \"DaneFirmy\".")
                       .arg(ofCompany);
    if (LacksAccount())
        missing += "Dokument jest płatny przelewem, a nie ma na nim numeru rachunku.\nRachunek podaje się w "
                   "\"Słowniki | Finanse | Rachunki własne\".";
    if (LacksOrder())
        missing +=
            "Faktura zaliczkowa musi mówić, co zamówiono, a ta nie zna zamówienia.\nJego numer podaje się na niej "
            "w polu \"Dotyczy\".";
    return missing;
}

/// Names of files tell the document: "[kontrsymbol]/[nrdokfin]". What stands for such a name is one folder or file.
QString TRSTZTMGPresentRep::FileName(QString name) const
{
    static const QRegularExpression signs(R"([\\/:*?"<>|\x00-\x1f]|^\.+|\.+$)");
    const auto fill = [&](const char *macro, QString value) {
        name.replace(QLatin1String(macro), value.replace(signs, "_"), Qt::CaseInsensitive);
    };
    QString number = FDocument.NumberOf();
    for (const char *const other : {"nrdokmag", "idn"})
        if (number.isEmpty())
            number = FDocument.Text(other);
    fill("[kontridn]", FDocument.Text("kontridn"));
    fill("[kontrsymbol]", FDocument.Text("kontrsymbol"));
    fill("[nrdokfin]", QString(number).replace('.', '_'));
    fill("[nrzamw]", QString(number).replace('.', '_'));
    fill("[idn]", FDocument.Text("idn"));
    fill("[datawystaw]", FDocument.Value("datawystaw").toDate().toString("yyyyMMdd"));
    fill("[data]", QDateTime::currentDateTime().toString("yyyyMMdd_HHmmss"));
    fill("[godz]", QTime::currentTime().toString("HHmmss"));
    fill("[rodzaj]", QString::number(FDocument.Kind));
    if (name.endsWith("/Dokument")) // an attachment that nobody has named
        name = name.chopped(8) + QString(number).replace(signs, "_");
    const QFileInfo file(name);
    const QString folder = FolderOfWarehouse() && FDocument.Number("domagazynu")
                               ? file.path() + '/' + FDocument.Text("domagazynu")
                               : file.path();
    if (!QDir().mkpath(folder))
        throw EError(QString("Nie można utworzyć katalogu %1.").arg(folder));
    return folder + '/' + file.fileName();
}

void TRSTZTMGPresentRep::SetExportBaseNames()
{
    TRPresentRepPersist::SetExportBaseNames();
    if (!FDocument.Header)
        return;
    ChooseSections();
    if (!DropsWarehouseSections())
        throw EAbort();
    if (IsForCustomer() && IsElectronic() && OriginalOnlyByMail() && FDocument.Number("status") == 3 && !IsNoDialog() &&
        !DBScreenApp->AskYesNo("Czy na pewno wysłać duplikat e-faktury?"))
        throw EAbort();
    AskForCopies();
    if (!IsNoDialog() && !Params.IsOn("Seryjna"))
        for (const QString &missing : Missing())
            if (!DBScreenApp->AskYesNo(missing + "\n\nCzy mimo to kontynuować?", false))
                throw EAbort();
    OpenArrears();
    for (TFRCollectorItem &item : Collector.Items)
        if (!OutputBaseName.isEmpty())
            item.FrxExportBaseName = FileName(item.FrxExportBaseName);
    if (PresentMode == pmPrint)
        RegisterSale();
}

/// A sale is registered once, when its document is really printed, also from its preview: nobody wants a receipt for a
/// look. The document is printed also when the till refuses.
void TRSTZTMGPresentRep::RegisterSale()
{
    const TPrintParams first = Collector.Items.empty() ? TPrintParams() : Collector.Items.front().Params;
    const bool isReceipt = Scenario == "STPRN_PARAGON",
               isWanted = isReceipt || Scenario == "STPRN_PARAGON_I_DOKUMENT" || first.IsOn("V_DrukFiskalny");
    if (!isWanted || first.IsOn("NoFiskalny") || Params.IsOn("Seryjna") || FDocument.IsOrder ||
        !HasFiscalReceipt(FDocument.Kind))
        return;
    TApplication::Safely([this] { FRegistered = PrintFiscalReceipt(GetObjectKeyText()); });
    if (isReceipt || (ReceiptReplacesDocument() && Scenario.contains("PARAGON")))
        Collector.Items.clear();
}

// What each copy says of itself

/// The customer is reminded of what he has not paid, and whoever pays this document of his own debts.
void TRSTZTMGPresentRep::OpenArrears()
{
    const bool wanted = PrintsArrears() && !FDocument.IsOrder &&
                        (FDocument.Kind < dkFakturaZakupu || FDocument.Kind == dkDostawaUE) &&
                        FDocument.Number("Druk_zaleglosci_na_FV") != 0;
    FDocument.Copy.Arrears = 0;
    if (!wanted)
        return;
    TSqlText condition;
    if (OnlyOverdue())
        condition = {"AND DATEDIFF(CURRENT_DATE, O.dataplatnosci) > ? ", DaysOverdue()};
    TClientDataSet &rows = OpenReportData(
        "frxDBZalegleFV",
        "SELECT " + TSqlText(DocumentNumberSQL) +
            TSqlText(" AS nrdokfin, O.datawystaw, O.dataplatnosci, DATEDIFF(CURRENT_DATE, O.dataplatnosci) AS Dni, "
                     "O.CKwota, O.CRozliczone, O.CKwota - O.CRozliczone AS CPozostalo, O.CKwotaWal - O.CRozliczoneWal "
                     "AS CPozostaloWal, W.Symbol AS WalutaStr FROM opng O LEFT JOIN waluty W ON W.IDN = "
                     "O.Waluta_rozliczen WHERE O.platnikGUID IN (?, ?) AND O.GUID <> ? AND O.CWN = 1 AND O.CKwota > 0 "
                     "AND O.deleted = 0 AND O.rozrachunek = 1 AND ABS(O.CKwota - O.CRozliczone) > 0.009 ",
                     FDocument.Text("KontrGUID"), FDocument.Text("platnikGUID"), GetObjectKeyText()) +
            condition + "ORDER BY O.dataplatnosci, O.idn");
    ReadEachRow(rows, [&] { FDocument.Copy.Arrears += rows["CPozostalo"]->AsDecimal(); });
}

void TRSTZTMGPresentRep::MarkCopy(const TFRCollectorItem &item)
{
    TPrintedDocument::TCopy &copy = FDocument.Copy;
    const TDocGroup group = KindGroup(FDocument.Kind);
    const bool isOriginal = item.Sekcja == "ORG", isCopy = item.Sekcja.startsWith("COPY"),
               isVoucher = item.Sekcja == "KP", onlyByMail = IsElectronic() && OriginalOnlyByMail();
    copy.OfWarehouse = IsOfWarehouse(item) || group == dgWarehouse;
    copy.NoVatTable = item.Params.IsOn("V_NoVatTable");
    const QString ownTitle = item.Params["NaglowekFaktury"];
    copy.Title = ownTitle.isEmpty() ? FDocument.Title() : ownTitle;
    copy.ShowsPostings = FDocument.HasPostings && isCopy;
    copy.Number = FDocument.NumberOf(copy.OfWarehouse);
    const bool isSale = group == dgSales || group == dgOtherSales, isOfSupplier = FDocument.IsOfSupplier(),
               isIssued = isSale || FDocument.Scenario.startsWith("STZTMGZM_RFV_");
    copy.Original = isOfSupplier                            ? "ODPIS DOKUMENTU DOSTAWCY"
                    : isOriginal && !onlyByMail && isIssued ? "ORYGINAŁ"
                    : isCopy                                ? QString(onlyByMail ? "Kopia eFaktury" : "KOPIA")
                                                            : QString();
    if (!MarksOriginal() || copy.OfWarehouse || item.Params.IsOn("V_NoOriginal"))
        copy.Original.clear();
    if (isOriginal || isCopy)
        ++FDocument.Page;

    const bool isRepeated = Scenario == "STZTMGZM_KOREKTA_DUPLIKAT" ||
                            (FDocument.Number("status") > 0 && !FDocument.IsOrder &&
                             (group == dgWarehouse ? MarksDuplicatesOfStock() : isSale && !copy.OfWarehouse) &&
                             !(ServerSendsMail() && IsForCustomer()) &&
                             !(onlyByMail && User->GetLevelNoAdmin("WylaczDuplikatDlaKopiiFakturWysylanych") > 0));
    const bool english = FDocument.IsForeign() && !QSet<QString>{"de", "ru"}.contains(FDocument.Language());
    QVariant repeated = english ? "DUPLICATE from" : "DUPLIKAT z dnia";
    FLanguage.Translate(repeated);
    copy.Duplicate = isRepeated ? repeated.toString() + ' ' + QDate::currentDate().toString(Qt::ISODate) : QString();

    const bool isInvoice = !copy.OfWarehouse && !FDocument.IsOrder && copy.Title.contains("faktur", Qt::CaseInsensitive);
    copy.LeftSignature = isOfSupplier ? "zapisał"
                         : isInvoice  ? "Podpis osoby upoważnionej do wystawienia faktury"
                                      : "wystawił";
    copy.RightSignature = isOfSupplier        ? "sprawdził"
                          : isInvoice         ? "Podpis osoby upoważnionej do otrzymania faktury"
                          : FDocument.IsOrder ? "potwierdził"
                                              : "pobrał";
    copy.ShowsArrears = !copy.OfWarehouse && !copy.Arrears.IsZero() && (isOriginal || ArrearsOnCopies());
    if (isVoucher)
        copy.Title = QString(FDocument.Kind == dkParagon ? "Dok. KS KP (Kasa) - do Paragonu Nr: %1"
                             : FDocument.Kind == dkWZ    ? "Dok. KS KP (Kasa) - do WZ Nr: %1"
                                                         : "Dok. KS KP (Kasa) - do FV Nr: %1")
                         .arg(copy.Number);
    else if (IsOfWarehouse(item) && group != dgWarehouse) // the delivery note of an invoice
        if (const int linked = DocKinds(FDocument.Kind).LinkedKind; linked >= 0)
            copy.Title = KindTitle(linked);
}

void TRSTZTMGPresentRep::CollectorItemEvent(TFRCollectorItem &item, TCollectorEvent event)
{
    TRPresentRepPersist::CollectorItemEvent(item, event);
    if (event != ceBeforeLoad || !FDocument.Header)
        return;
    if (SettingsRegistry->ReadBool("DodajDoDokumentowPDFPoWydruku", false)) {
        item.AddToDoc = KindGroup(FDocument.Kind) == dgSales;
        SetBindObject(item.AddToDoc);
    }
    MarkCopy(item);
    ShowGroups(!FDocument.Copy.OfWarehouse);
}

/// The preview, the printer's queue and a saved file tell which document it is.
void TRSTZTMGPresentRep::DoBeforePrepareReport(TFRCollectorItem &, TReport &report)
{
    if (FDocument.Header && !FDocument.Copy.Number.isEmpty())
        report.Title = FDocument.Copy.Title + ' ' + FDocument.Copy.Number;
}
