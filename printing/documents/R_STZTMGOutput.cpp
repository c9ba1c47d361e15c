#include "R_STZTMGPresentRep.h"

#include "C_DocumentAccounts.h"
#include "E_OpngPrint.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/forms/TApplication.h"
#include "platform/reports/TReport.h"
#include "printing/fiscal/C_FiscalReceipt.h"
#include "shell/start/TDVerolan.h"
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

struct TCopies
{
    int Invoice, Warehouse;
};

static bool IsSale(const TPrintedDocument &document)
{
    const TDocGroup group = KindGroup(document.Kind);
    return group == dgSales || group == dgOtherSales;
}

/// The contractor's card says it, else the company's settings. There 0 is "as usual", and -1 none.
static TCopies CopiesOf(const TPrintedDocument &document)
{
    static const QSet<int> corrections{dkKorektaFaktury,        dkKorektaRachunku,    dkKorektaZakupu,
                                       dkKorektaRachunkuZakupu, dkKorektaPozostalego, dkKorektaRachunkuPozostalego};
    TCopies copies{corrections.contains(document.Kind) ? CopiesOfCorrections() : CopiesOfInvoices(),
                   CopiesOfDeliveryNotes()};
    const auto take = [](int &count, int ofContractor) {
        if (ofContractor != 0)
            count = qMax(ofContractor, 0);
    };
    if (document.Kind == dkParagon && document.Scenario != "STZTMGZM_FV_DEFAULT")
        copies.Invoice = CopiesOfReceipts();
    else if (CopiesByContractor())
        take(copies.Invoice, document.Number("ilosc_kopii"));
    const int notesOfContractor = CopiesByContractor() ? document.Number("ilosc_kopiiWZ") : 0;
    take(copies.Warehouse, notesOfContractor);
    if (KindGroup(document.Kind) == dgPurchases)
        copies.Warehouse = document.Number("ilepoz") == document.Number("ilepozusl") ? 0 : DeliveryNotesOfPurchases();
    else if (!DeliveryNoteWithInvoice() && notesOfContractor == 0 && KindGroup(document.Kind) == dgSales)
        copies.Warehouse = 0;
    if (document.Params.IsOn("Seryjna") && SeriesHaveOwnCopies())
        copies = {CopiesInSeries(), DeliveryNotesInSeries()};
    if (document.IsOfSupplier()) // it is a copy itself
        copies.Invoice = 0;
    return copies;
}

/// The customer has the original of such an invoice as a file; paper is a copy.
static bool IsOnlyMailed(const TPrintedDocument &document)
{
    const char *const gets = PayerGetsElectronicInvoices() == 1 ? "platnik_wysylacFVviaMail" : "wysylacFVviaMail";
    return OriginalOnlyByMail() && document.Kind == dkFaktura && !document.IsOrder && document.Number(gets) == 1;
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
static void ChooseFormOfCustomer(const TPrintedDocument &document, TFRCollectorItem &item)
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
    if (!SeesPricesOf(DocKinds(document.Kind)))
        return;
    QString name = QFileInfo(item.FileName).fileName();
    if (document.Number("drukuj_rabat") != 0)
        name = withDiscounts.value(name, name);
    const bool hidesTax = document.IsUnderMarginScheme();
    if (hidesTax) {
        name = withoutTax.value(name, name);
        item.Params.Set("V_NoVatTable", "1");
    }
    int form = document.Number("WydrukWZpostac");
    if (document.Scenario == "STPRN_MAGAZYNOWY" && document.Kind == dkWZ && form != AsCompany)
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

/// A customer who pays at once gets a voucher along with the paper that his card names.
static bool WantsVoucher(const TPrintedDocument &document)
{
    static const QHash<int, int> onCard{{dkFaktura, 1}, {dkWZ, 2}, {dkParagon, 3}};
    return document.Value("rodzaj_platnosci") == QVariant(0) &&
           ((document.Kind == dkFaktura && CashVoucherWithInvoice()) ||
            document.Number("druk_KP_z_WZ_FV") == onCard.value(document.Kind, -1));
}

/// What a printout may consist of, as scenarios name it. A company may describe further copies.
static QString SectionOf(const TFRCollectorItem &item)
{
    if (item.Sekcja.startsWith("COPY"))
        return item.Sekcja == "COPY" ? "COPY" : "COPY2";
    return item.Sekcja != "ORG" && IsOfWarehouse(item) ? "MAG" : item.Sekcja;
}

void TRSTZTMGPresentRep::ChooseSections()
{
    constexpr int asDescribed = -2;
    struct TSection
    {
        int Usual = asDescribed;
        bool IsLeftOut = false;
    };
    static const QSet<int> withDeliveryNote{
        dkParagon, dkFaktura, dkRachunek, dkWZ, dkFakturaEksportowa, dkImport, 69, dkDostawaUE, dkFakturaWewnetrzna};
    const int positions = FDocument.Number("ilepoz");
    const bool onlyServices = positions > 0 && positions == FDocument.Number("ilepozusl"),
               onlyCopies = Params.IsOn("Seryjna") && SeriesHaveOwnCopies() && !OriginalsInSeries(),
               hasVoucher = WantsVoucher(FDocument), hasOriginal = Collector.IndexOfSekcja("ORG") >= 0;
    // Who pays later signs it then.
    FDocument.HasVoucher = hasVoucher && Collector.IndexOfSekcja("KP") >= 0 &&
                           FDocument.Value("dataplatnosci").toDate() <= FDocument.Value("datawystaw").toDate();
    const TCopies copies = CopiesOf(FDocument);
    const QHash<QString, TSection> sections{
        {"ORG", {asDescribed, !IsForCustomer() && (onlyCopies || IsOnlyMailed(FDocument))}},
        {"COPY", {copies.Invoice, copies.Invoice <= 0}},
        {"COPY2", {asDescribed, copies.Invoice <= 0}},
        {"MAG",
         {withDeliveryNote.contains(FDocument.Kind) ? copies.Warehouse : CopiesOfStockDocuments(),
          copies.Warehouse <= 0 || (onlyServices && !ServicesOfStock()) || FDocument.Text("nrdokmag").isEmpty()}},
        {"KP", {1, !hasVoucher || (onlyCopies && !VouchersInSeries())}}};

    for (TFRCollectorItem &item : Collector.Items) {
        const QString name = SectionOf(item);
        const TSection section = sections.value(name);
        if (section.Usual != asDescribed && (item.Copies == -1 || !KeepsCopiesOfSections() || name == "KP"))
            item.Copies = section.Usual;
        if (item.Copies == -1)
            item.Copies = CopiesOfInvoices();
        // A file is for the customer: what goes into the binder or to the storeman is paper.
        const bool isForOthers = IsForCustomer() && hasOriginal && name != "ORG",
                   packsNothing = onlyServices && Scenario == "STZTMGZM_FV_SPEC" && item.Params.IsOn("V_NoOriginal");
        if (section.IsLeftOut || isForOthers || packsNothing)
            item.Copies = 0;
        ChooseFormOfCustomer(FDocument, item);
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

/// The customer is to pay by transfer, and would not learn where to.
static bool LacksAccount(const TPrintedDocument &document, const std::vector<TFRCollectorItem> &sections)
{
    constexpr int byTransfer = 1;
    const auto isForHim = [](const TFRCollectorItem &item) {
        return item.Copies != 0 && item.Sekcja != "KP" && !IsOfWarehouse(item);
    };
    return !document.IsOrder && KindGroup(document.Kind) == dgSales && document.Scenario != "STPRN_MAGAZYNOWY" &&
           document.Number("rodzaj_platnosci") == byTransfer && document.Due() > 0 &&
           std::ranges::any_of(sections, isForHim) && BankAccountsOf(document).trimmed().isEmpty();
}

/// The law wants an advance to say what was ordered. It may be an order that only the customer's paper knows.
static bool LacksOrder(const TPrintedDocument &document)
{
    return document.IsAdvance() && document.Text("dotyczy").isEmpty() && document.Text("uwagi").isEmpty() &&
           SqlWork->GetStringValue({"SELECT _Orders_Of_Document(?)", document.Text("GUID")}).isEmpty();
}

static QStringList LackingOfCompany()
{
    QStringList lacking;
    if (OwnerApp.GetNIPDigits().isEmpty())
        lacking += "NIP";
    if (OwnerApp.AddressInfo.trimmed().isEmpty())
        lacking += "adresu";
    return lacking;
}

/// What the paper would not say, and where it is typed.
QStringList TRSTZTMGPresentRep::Missing() const
{
    QStringList missing;
    if (!FDocument.IsOrder && IsSale(FDocument) && !LackingOfCompany().isEmpty()) {
        DVerolan->RefreshModel(); // the administrator may have typed it since
        if (const QStringList lacking = LackingOfCompany(); !lacking.isEmpty())
            missing += QString("Na dokumencie nie będzie %1 sprzedawcy, a faktura musi je mieć.\nDane firmy podaje "
                               "administrator serwera poleceniem \"verolan-admin firma\".")
                           .arg(lacking.join(" ani "));
    }
    if (LacksAccount(FDocument, Collector.Items))
        missing += "Dokument jest płatny przelewem, a nie ma na nim numeru rachunku.\nRachunek podaje się w "
                   "\"Słowniki | Finanse | Rachunki własne\", z zaznaczonym \"Drukować na dokumentach\".";
    if (LacksOrder(FDocument))
        missing +=
            "Faktura zaliczkowa musi mówić, co zamówiono, a ta nie zna zamówienia.\nJego numer podaje się na niej "
            "w polu \"Dotyczy\".";
    return missing;
}

/// Names of files tell the document: "[kontrsymbol]/[nrdokfin]". What stands for such a name is one folder or file.
static QString FileName(const TPrintedDocument &document, QString name)
{
    static const QRegularExpression signs(R"([\\/:*?"<>|\x00-\x1f]|^\.+|\.+$)");
    const auto fill = [&](const char *macro, QString value) {
        name.replace(QLatin1String(macro), value.replace(signs, "_"), Qt::CaseInsensitive);
    };
    QString number = document.NumberOf();
    for (const char *const other : {"nrdokmag", "idn"})
        if (number.isEmpty())
            number = document.Text(other);
    fill("[kontridn]", document.Text("kontridn"));
    fill("[kontrsymbol]", document.Text("kontrsymbol"));
    fill("[nrdokfin]", QString(number).replace('.', '_'));
    fill("[nrzamw]", QString(number).replace('.', '_'));
    fill("[idn]", document.Text("idn"));
    fill("[datawystaw]", document.Value("datawystaw").toDate().toString("yyyyMMdd"));
    fill("[data]", QDateTime::currentDateTime().toString("yyyyMMdd_HHmmss"));
    fill("[godz]", QTime::currentTime().toString("HHmmss"));
    fill("[rodzaj]", QString::number(document.Kind));
    if (name.endsWith("/Dokument")) // an attachment that nobody has named
        name = name.chopped(8) + QString(number).replace(signs, "_");
    const QFileInfo file(name);
    const QString folder = FolderOfWarehouse() && document.Number("domagazynu")
                               ? file.path() + '/' + document.Text("domagazynu")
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
    if (IsForCustomer() && IsOnlyMailed(FDocument) && FDocument.Number("status") == 3 && !IsNoDialog() &&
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
            item.FrxExportBaseName = FileName(FDocument, item.FrxExportBaseName);
    if (PresentMode == pmPrint && WantsReceipt() && ReceiptIsAll()) { // nothing else asks whether to print
        RegisterSale();
        Collector.Items.clear();
    }
}

bool TRSTZTMGPresentRep::WantsReceipt() const
{
    const TPrintParams first = Collector.Items.empty() ? TPrintParams() : Collector.Items.front().Params;
    const bool isWanted =
        Scenario == "STPRN_PARAGON" || Scenario == "STPRN_PARAGON_I_DOKUMENT" || first.IsOn("V_DrukFiskalny");
    return isWanted && !first.IsOn("NoFiskalny") && !FDocument.IsOrder && HasFiscalReceipt(FDocument.Kind);
}

bool TRSTZTMGPresentRep::ReceiptIsAll() const
{
    return Scenario == "STPRN_PARAGON" || (ReceiptReplacesDocument() && Scenario.contains("PARAGON"));
}

/// A sale is registered once, when its document is really printed, also from its preview: nobody wants a receipt for a
/// look, or for a printout that he has given up. The document is printed also when the till refuses.
void TRSTZTMGPresentRep::RegisterSale()
{
    if (Params.IsOn("Seryjna")) {
        FReceiptsOfSeries += GetObjectKeyText();
        FRegistered = true;
    } else
        TApplication::Safely([this] { FRegistered = PrintFiscalReceipt(GetObjectKeyText()); });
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
        "frxDBZalegleFV", TSqlText("SELECT O.Numer AS nrdokfin, O.datawystaw, O.dataplatnosci, "
                                   "DATEDIFF(CURRENT_DATE, O.dataplatnosci) AS Dni, O.CKwota, "
                                   "O.CRozliczone, O.CPozostalo, O.CPozostaloWal, W.Symbol AS WalutaStr "
                                   "FROM v_rozrachunki_otwarte O LEFT JOIN waluty W ON W.IDN = O.Waluta_rozliczen "
                                   "WHERE O.platnikGUID IN (?, ?) AND O.GUID <> ? AND O.CWN = 1 AND O.CKwota > 0 ",
                                   FDocument.Text("KontrGUID"), FDocument.Text("platnikGUID"), GetObjectKeyText()) +
                              condition + "ORDER BY O.dataplatnosci, O.idn");
    ReadEachRow(rows, [&] { FDocument.Copy.Arrears += rows["CPozostalo"]->AsDecimal(); });
}

static QString OriginalMark(const TPrintedDocument &document, const TFRCollectorItem &item)
{
    if (document.Number("Tymczasowa") != 0 && !document.IsOrder) // its goods are still in the books
        return "DOKUMENT TYMCZASOWY";
    if (!MarksOriginal() || document.Copy.OfWarehouse || item.Params.IsOn("V_NoOriginal"))
        return {};
    if (document.IsOfSupplier())
        return "ODPIS DOKUMENTU DOSTAWCY";
    if (item.Sekcja.startsWith("COPY"))
        return IsOnlyMailed(document) ? "Kopia eFaktury" : "KOPIA";
    const bool isIssued = IsSale(document) || document.Scenario.startsWith("STZTMGZM_RFV_");
    return item.Sekcja == "ORG" && isIssued && !IsOnlyMailed(document) ? "ORYGINAŁ" : "";
}

/// The mark of a document that has been printed before.
QString TRSTZTMGPresentRep::DuplicateMark() const
{
    const bool isOfStock = KindGroup(FDocument.Kind) == dgWarehouse,
               isMarked = isOfStock ? MarksDuplicatesOfStock() : IsSale(FDocument) && !FDocument.Copy.OfWarehouse,
               isFirstFile = ServerSendsMail() && IsForCustomer(),
               isMailedCopy =
                   IsOnlyMailed(FDocument) && User->GetLevelNoAdmin("WylaczDuplikatDlaKopiiFakturWysylanych") > 0;
    if (Scenario != "STZTMGZM_KOREKTA_DUPLIKAT" &&
        (FDocument.Number("status") <= 0 || FDocument.IsOrder || !isMarked || isFirstFile || isMailedCopy))
        return {};
    const bool english = FDocument.IsForeign() && !QSet<QString>{"de", "ru"}.contains(FDocument.Language());
    QVariant mark = english ? "DUPLICATE from" : "DUPLIKAT z dnia";
    FLanguage.Translate(mark);
    return mark.toString() + ' ' + QDate::currentDate().toString(Qt::ISODate);
}

static QString TitleOf(const TPrintedDocument &document, const TFRCollectorItem &item)
{
    static const QHash<int, QString> ofVouchers{{dkParagon, "Paragonu"}, {dkWZ, "WZ"}};
    if (item.Sekcja == "KP")
        return QString("Dok. KS KP (Kasa) - do %1 Nr: %2")
            .arg(ofVouchers.value(document.Kind, "FV"), document.Copy.Number);
    // The delivery note of an invoice
    const int linked = DocKinds(document.Kind).LinkedKind;
    if (IsOfWarehouse(item) && KindGroup(document.Kind) != dgWarehouse && linked >= 0)
        return KindTitle(linked);
    const QString own = item.Params["NaglowekFaktury"];
    return own.isEmpty() ? document.Title() : own;
}

void TRSTZTMGPresentRep::MarkCopy(const TFRCollectorItem &item)
{
    TPrintedDocument::TCopy &copy = FDocument.Copy;
    const bool isOriginal = item.Sekcja == "ORG", isCopy = item.Sekcja.startsWith("COPY");
    copy.OfWarehouse = IsOfWarehouse(item) || KindGroup(FDocument.Kind) == dgWarehouse;
    copy.NoVatTable = item.Params.IsOn("V_NoVatTable");
    copy.Number = FDocument.NumberOf(copy.OfWarehouse);
    copy.Title = TitleOf(FDocument, item);
    copy.Original = OriginalMark(FDocument, item);
    copy.Duplicate = DuplicateMark();
    copy.ShowsPostings = FDocument.HasPostings && isCopy;
    copy.ShowsArrears = !copy.OfWarehouse && !copy.Arrears.IsZero() && (isOriginal || ArrearsOnCopies());
    FDocument.Page += isOriginal || isCopy;

    const bool isInvoice =
        !copy.OfWarehouse && !FDocument.IsOrder && copy.Title.contains("faktur", Qt::CaseInsensitive);
    std::tie(copy.LeftSignature, copy.RightSignature) =
        FDocument.IsOfSupplier() ? std::pair("zapisał", "sprawdził")
        : isInvoice              ? std::pair("Podpis osoby upoważnionej do wystawienia faktury",
                                             "Podpis osoby upoważnionej do otrzymania faktury")
                                 : std::pair("wystawił", FDocument.IsOrder ? "potwierdził" : "pobrał");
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
