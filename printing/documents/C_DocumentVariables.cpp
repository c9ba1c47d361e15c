#include "C_DocumentVariables.h"

#include "C_DocumentAccounts.h"
#include "C_DocumentTotals.h"
#include "C_PrintedDocument.h"
#include "documents/header/C_HeaderTexts.h"
#include "framework/data/SqlWork.h"
#include "framework/props/AmountToWords.h"
#include "framework/props/Dates.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/persons/C_Kadry.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "reports/print/CompanyLogo.h"
#include "shell/start/TOwnerApp.h"

namespace {

const char *const Printing = "Wydruki", *const OfInvoices = "Wydruki\\FV";

const TSetting<int> HeaderHeight(OfInvoices, "Wysokosc pola naglowka na FR3", 300);
const TSetting<bool> ShowsContractorNumber(Printing, "Widoczny IDN kontrahenta", false);
const TSetting<bool> PrintsWeight(OfInvoices, "Drukuj wage na FV/WZ", false);
const TSetting<QString> WeightUnit(OfInvoices, "Jednostka_wagi_w_karcie_towarowej", "kg");
const TSetting<bool> TellsWarehouse(Printing, "Informacje o magazynie na Fakturze", true);
const TSetting<bool> TellsWarehouseAbroad("Wydruki\\FV_Exp", "WydrukujNazwaMagazynuNaFVExp", true);
const TSetting<bool> TellsDeliveryNote(Printing, "Drukuj_Numer_WZ_na_FV", false);
const TSetting<bool> TellsIssuer(OfInvoices, "Pokazuj nazwisko wyst FV", true);
const TSetting<bool> PrintsFax(Printing, "WydrukujNumerFaksuNabywcy", true);
const TSetting<QString> AddressAbroad("Wydruki\\FV_Exp", "Adres_firmy_na_FVExp", "");
const TSetting<QString> PfronNumber("DaneFirmy", "Numer_PFRON", "");
const TSetting<QString> FundIssuer("Pliki_Wydrukow\\Place", "ZFRON_NazwaFirmy", "");
const TSetting<QString> CompanyBDO("DaneFirmy", "BDO", "");
const TMemoSetting DriversFooter(Printing, "Wydruk dla kierowcow - Stopka", "");
const TMemoSetting RemarksAbroad1(Printing, "Uwagi na FV Eksportowej", ""),
    RemarksAbroad2(Printing, "Uwagi2 na FV Eksportowej", "");
const TMemoSetting MoreRemarks(OfInvoices, "Dodatkowe uwagi na fakturze", "");
const TMemoSetting FarmersStatement("Wydruki\\RR", "Tresc oswiadczenia na FV_RR",
                                    "Oświadczam, że jestem rolnikiem ryczałtowym zwolnionym od podatku od towarów i "
                                    "usług na podstawie art. 43 ust. 1 pkt 3 ustawy o podatku od towarów i usług.");

using TDoc = const TPrintedDocument &;
using TValue = std::function<QVariant(TDoc)>;

/// What the printout does not say stays as it was.
const QVariant Unsaid;

/// A template that asks for remarks nobody wrote gets an empty text.
TValue Header(const char *field)
{
    return [field](TDoc d) {
        const QVariant value = d.Value(field);
        return value.isValid() ? value : QVariant(QString());
    };
}
/// As texts have it: "2026-05-04", empty without a day.
TValue Day(const char *field, const char *format = "yyyy-MM-dd")
{
    return [=](TDoc d) -> QVariant {
        const QDate day = d.Value(field).toDate();
        return day.isValid() && day.year() > 1900 ? day.toString(format) : QString();
    };
}
/// Brought along by a special printout.
TValue Given(const char *name, const QVariant &otherwise = QString())
{
    return [=](TDoc d) { return d.Values.value(name, otherwise); };
}
template <class T>
TValue Company(T TOwnerApp::*field)
{
    return [field](TDoc) -> QVariant { return OwnerApp.*field; };
}
template <class T>
TValue Setting(const T &setting)
{
    return [&setting](TDoc) -> QVariant { return QVariant::fromValue(setting()); };
}
template <class T>
TValue OfCopy(T TPrintedDocument::TCopy::*field)
{
    return [field](TDoc d) -> QVariant { return QVariant::fromValue(d.Copy.*field); };
}
TValue OneOrZero(const TSetting<bool> &setting)
{
    return [&setting](TDoc) -> QVariant { return setting() ? "1" : "0"; };
}

/// How to reach the buyer and whoever issued the document: one question, when a template first asks.
TValue Contact(const char *which)
{
    return [which](TDoc d) -> QVariant {
        if (!d.Contacts) {
            QHash<QString, QString> &contacts = d.Contacts.emplace();
            const auto rows = SqlWork->OpenClientDataSet(
                {"SELECT CONCAT(IF(osobaGUID = '', 'K', 'U'), typ_medium) AS co, "
                 "IF(typ_medium < 3, PIM_PhoneNumber('FMT1', adres, typ_medium), adres) AS adres "
                 "FROM kontakty "
                 "WHERE nieaktywny = 0 AND (kontrGUID = ? AND osobaGUID = '' "
                 "OR osobaGUID = (SELECT MIN(GUID) FROM osoby WHERE idnuser = ? AND rodzaj = 1)) ORDER BY priorytet",
                 d.Text("KontrGUID"), d.Text("idnuser")});
            for (; !rows->Eof(); rows->Next()) // the most important one stays
                contacts[(*rows)["co"]->AsString()] = (*rows)["adres"]->AsString();
        }
        return d.Contacts->value(which);
    };
}

TValue Balance(const char *which)
{
    return [which](TDoc d) -> QVariant {
        if (!d.Balance)
            d.Balance = LoadContractorBalance(d);
        return d.Balance->value(which);
    };
}

/// Whoever adds the lines up finds some grosze more or less.
QVariant TaxOfSum(TDoc d)
{
    const TClientDataSet *const lines = d.IsCorrection() ? d.Corrections : d.Positions;
    const TField *const tax = lines ? lines->FindField(d.IsCorrection() ? "wartvat_zmiana" : "wartvat") : nullptr;
    if (!tax)
        return QString();
    TDecimal difference = d.Tax();
    for (int row = 0; row < lines->RecordCount(); ++row)
        difference -= ToDecimal(lines->ValueAt(row, tax)).value_or(0);
    return difference.IsZero() || difference.Abs() >= 1
               ? QString()
               : d.Said("Podatek obliczono od sumy, a nie od każdej pozycji z osobna.");
}

TValue WarehouseSignature(int number)
{
    return [number](TDoc d) -> QVariant {
        static const QString usual[]{"wystawił", "pobrał", "", "", ""};
        // What is given back is taken by whoever else takes goods on that side.
        static const QHash<int, int> taking{
            {dkMinusWZ, dkPZ}, {dkMinusPZ, dkWZ}, {dkMinusRW, dkPW}, {dkMinusPW, dkRW}, {dkZwrot, dkPZ}};
        int kind = d.Copy.OfWarehouse && KindGroup(d.Kind) != dgWarehouse ? DocKinds(d.Kind).LinkedKind : d.Kind;
        if (number == 2)
            kind = taking.value(kind, kind);
        return SettingsRegistry->ReadString(QString("Wydruk%1podpis%2tresc").arg(WarehouseSymbol(kind)).arg(number),
                                            usual[number - 1], Printing);
    };
}

QVariant TellsAboutWarehouse(TDoc d)
{
    const bool tells =
        d.Kind == dkFakturaEksportowa || d.Kind == dkDostawaUE ? TellsWarehouseAbroad() : TellsWarehouse();
    return tells ? "1" : "0";
}

TValue Warehouse(const char *field)
{
    return [field](TDoc d) -> QVariant { return TellsAboutWarehouse(d) == QVariant("1") ? d.Text(field) : QString(); };
}

/// What money was paid for: as the cashier has written it, else the documents that it settles.
QVariant PaidFor(TDoc d)
{
    if (const QString typed = d.Text("opis"); !typed.isEmpty() && d.IsOfMoney())
        return typed;
    const QString documents =
        d.IsOfMoney()
            ? SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT COALESCE(NULLIF(o.nrdokfin, ''), o.nrdokkas) "
                                       "ORDER BY o.datawystaw, o.idn SEPARATOR ', ') FROM rozrach r "
                                       "JOIN opng o ON o.GUID = r.idnoper WHERE r.idnoper2 = ?",
                                       d.Text("GUID")})
            : d.Copy.Number;
    return documents.isEmpty() ? QString() : "Zapłata za " + documents;
}

QVariant DeliveryNote(TDoc d)
{
    const bool has = TellsDeliveryNote() && d.Number("FVRUdoWZ") == 0 && !d.Text("nrdokmag").isEmpty() &&
                     QSet{int(dkFaktura), int(dkRachunek), int(dkKorektaRachunku), int(dkDostawaUE)}.contains(d.Kind);
    return has ? "Do WZ: " + d.Text("nrdokmag") : QString();
}

QVariant Corrected(TDoc d)
{
    if (d.Kind == dkKorektaZbiorcza) { // typed in, else those whose goods come back
        const QString
            day = d.Text("korektadata"),
            typed = d.Text("korektanrdokfin"),
            documents = !typed.isEmpty()
                            ? typed
                            : SqlWork->GetStringValue(
                                  {"SELECT GROUP_CONCAT(DISTINCT o.nrdokfin ORDER BY o.idn SEPARATOR ', ') FROM oppo p "
                                   "JOIN oppo s ON s.GUID = p.GUID_dostawy JOIN opng o ON o.GUID = s.idnoperfin "
                                   "WHERE p.idnoper = ? AND o.grupaoper = 0",
                                   d.Text("GUID")});
        return documents.isEmpty() ? QString()
                                   : d.Said("korekta dokumentów: %1").arg(documents) +
                                         (day.isEmpty() ? "" : ' ' + d.Said("z dnia") + ' ' + day);
    }
    const QString earlier = d.Text("DotychczasoweKorekty");
    const QString stateNumber = d.Text("NumerKSeFDocKor");
    const QDate day = d.Value("DataWystawDocKor").toDate();
    if (!day.isValid())
        return QString();
    return d.Said("korekta dokumentu: %1   Nr %2 wyst. %3;")
               .arg(d.Said(KindTitle(d.Number("RodzajDocKor"), 0, d.Number("ZaliczkowaDocKor") != 0)),
                    d.Text("NrdokfinDocKor"), day.toString(Qt::ISODate)) +
           (stateNumber.isEmpty() ? "" : ' ' + d.Said("Numer KSeF") + ": " + stateNumber) +
           (earlier.isEmpty() ? "" : '\n' + d.Said("dotychczasowe korekty: %1").arg(earlier));
}

/// What the law wants to be written on an invoice.
QVariant Annotations(TDoc d)
{
    QStringList texts;
    if (d.Number("split_payment") != 0)
        texts += "Mechanizm podzielonej płatności";
    if (d.Text("jpkTyp") == u"1" || d.Text("jpkTyp") == u"MK")
        texts += "Metoda kasowa";
    if ((d.Kind == dkDostawaUE || d.Kind == dkKorektaDostawyUE) && d.Number("stawka_zerowa") != 0)
        texts += "Wewnątrzwspólnotowa dostawa towarów, stawka VAT 0%";
    if (d.Number("odwrotne_obciazenie") != 0)
        texts += "Odwrotne obciążenie";
    const QStringList marks = d.Text("jpkflags").split(u';');
    if (marks.contains("MR_T"))
        texts += "Procedura marży dla biur podróży";
    if (marks.contains("MR_UZ"))
        texts += "Procedura marży - towary używane";
    for (QString &text : texts)
        text = d.Said(text);
    return texts.join('\n');
}

/// A factoring company or payment service has an account of its own for the payer.
QVariant ToWhomToPay(TDoc d)
{
    enum { Factoring = 3, PayLink = 4 };
    static const TMemoSetting factoring("", "FactoringText",
                                        "Sprzedający niniejszym informuje, że wierzytelności wynikające z niniejszej "
                                        "faktury lub z nią związane będą przedmiotem przelewu na rzecz:"),
        payLink("", "PayLinkText",
                "Sprzedający niniejszym informuje, że wierzytelności wynikające z niniejszej "
                "faktury lub z nią związane będą przedmiotem przelewu na rzecz:");
    const int kind = d.Number("RodzajPlatnosci");
    if (d.Copy.OfWarehouse || (kind != Factoring && kind != PayLink))
        return QString();
    const QString account = SqlWork->GetStringValue(
        {"SELECT CONCAT_WS('\n', NULLIF(b.nazwa, ''), r.NrRachunku) FROM rachbankowe r LEFT JOIN bankidef b "
         "ON b.GUID = r.BankGUID WHERE r.KontrGUID = ? AND r.rodzaj = ? AND r.nieaktywny = 0 ORDER BY r.idn LIMIT 1",
         d.Text("platnikGUID"), kind});
    return account.isEmpty() ? QString() : (kind == Factoring ? factoring() : payLink()) + '\n' + account;
}

/// Clothes and shoes are handed out by what the person's card says.
QVariant Sizes(TDoc d)
{
    const TField *const person = d.Positions && !d.Positions->IsEmpty() ? d.Positions->FindField("osobaGUID") : nullptr;
    return person && !person->AsString().isEmpty() ? AnthropometricSummary(person->AsString()) : QString();
}

/// Remarks are for the customer, not for the storeman or a supplier.
bool HasRemarks(TDoc d)
{
    return !d.Copy.OfWarehouse && !d.IsPurchase() && !d.IsInternalInvoice();
}
template <class T>
TValue Remarks(const T &athome, const TMemoSetting &abroad)
{
    return [&](TDoc d) -> QVariant {
        return !HasRemarks(d) ? QString() : d.IsExport() || d.IsForeign() ? abroad() : athome();
    };
}

/// The buyer and the seller change places on a purchase.
TValue Party(bool buyer, TValue company, TValue contractor)
{
    return [=](TDoc d) { return (d.IsPurchase() || d.IsInternalInvoice()) == buyer ? company(d) : contractor(d); };
}
QVariant CompanyAddress(TDoc d)
{
    const QString abroad = d.IsExport() ? AddressAbroad() : QString();
    return abroad.size() < 3 ? OwnerApp.AddressInfo : abroad;
}
/// Letters abroad need it.
QString Country(TDoc d, const QString &code)
{
    return SqlWork->GetStringValue({"SELECT _Name_Of_Country(?, ?)", code, d.Language()});
}
QVariant CompanyAddressLines(TDoc d)
{
    const QString address = CompanyAddress(d).toString().replace(QRegularExpression(", ([^,]*)$"), "\n\\1");
    return d.IsForeign() && AddressAbroad().size() < 3 ? address + '\n' + Country(d, "PL") : address;
}
QVariant ContractorAddressLines(TDoc d)
{
    const QString address = d.Text("kontradres_linie"), country = d.Text("kontrKraj");
    return address.isEmpty() || country.isEmpty() || country == u"PL" ? address : address + '\n' + Country(d, country);
}

/// What the statement of the fund for disabled workers says.
TValue OfFund(const char *field)
{
    return [field](TDoc d) -> QVariant {
        const TField *const found = d.Universal && d.Universal->Active() ? d.Universal->FindField(field) : nullptr;
        return found ? found->Value() : Unsaid;
    };
}

/// The relief of one document, or all that its rows come to.
TDecimal FundRelief(TDoc d)
{
    const TDecimal own = ToDecimal(OfFund("U")(d)).value_or(0);
    return own.IsZero() ? ToDecimal(d.Values.value("V_Ulga")).value_or(0) : own;
}

/// Who informs of the relief, as the company writes it.
QVariant IssuerOfFund(TDoc)
{
    static const QRegularExpression lineBreak("<br>", QRegularExpression::CaseInsensitiveOption);
    const QString own = FundIssuer();
    return own.isEmpty() ? OwnerApp.Name + '\n' + OwnerApp.AddressInfo + "\nNIP " + OwnerApp.NIP
                         : QString(own).replace(lineBreak, "\n");
}

struct TVariable
{
    const char *Name;
    TValue Value;
    const char *Scenario = nullptr; // those that begin so have it; others have another value, or none
};

const std::vector<TVariable> &Variables()
{
    static const std::vector<TVariable> variables{
        // The document
        {"V_DocRodzaj", OfCopy(&TPrintedDocument::TCopy::Title)},
        {"V_DocRodzajNazwa", [](TDoc d) -> QVariant { return DocKinds(d.Kind).Symbol; }},
        {"V_Rodzaj", [](TDoc d) -> QVariant { return d.Kind; }},
        {"V_NrDok", OfCopy(&TPrintedDocument::TCopy::Number)},
        {"V_Oryginal", OfCopy(&TPrintedDocument::TCopy::Original)},
        {"V_Duplikat", OfCopy(&TPrintedDocument::TCopy::Duplicate)},
        {"V_NrKartki", [](TDoc d) -> QVariant { return d.Page; }},
        {"V_DataWystawienia", Day("datawystaw")},
        {"V_DataSprzedazy", // nothing was sold by an advance
         [](TDoc d) { return d.Number("ZaliczkowaDocKor") != 0 ? QVariant(QString()) : Day("datasprzed")(d); }},
        {"V_DataSprzedazyMiesiac", [](TDoc d) -> QVariant { return FormatDatePolish(d.Value("datasprzed").toDate()); }},
        {"V_DataZamowienia", Day("datawystaw")},
        {"V_TerminRealizacji", Day("terminrealizacji")},
        {"V_nrZamowienia", Header("nrzamw")},
        {"V_nrZamowieniaKontr", Header("nrzamwkontr")},
        {"V_KorektaDotyczy", Corrected},
        {"V_PrzyczynaKorekty", Header("korektatytulem")},
        {"V_ZaCo", PaidFor},
        {"V_Dotyczy",
         [](TDoc d) -> QVariant {
             static const QRegularExpression ofOrder(
                 "(\\S+) \\.\\.\\.nr-u zamówienia"); // as documents made from orders say it
             return d.IsOrder ? QString() : d.Text("dotyczy").replace(ofOrder, "Zamówienie \\1");
         }},
        {"V_NumerMagazynu", DeliveryNote},
        {"V_Adnotacje", Annotations},
        {"V_NumerKSeF", Header("numerKSeF")},
        {"V_CurrentLang",
         [](TDoc d) -> QVariant {
             const QString language = d.Language();
             return language == u"pl" ? 0 : language == u"de" || language == u"ru" ? -1 : 1;
         }},

        // The parties
        {"V_SprzedawcaNazwa", Party(false, Company(&TOwnerApp::Name), Header("kontrnazwa"))},
        {"V_SprzedawcaAdres", Party(false, CompanyAddressLines, ContractorAddressLines)},
        {"V_SprzedawcaNIP",
         Party(
             false, [](TDoc d) -> QVariant { return d.CompanyTaxNumber(); }, Header("kontrnip_podzial"))},
        {"V_SprzedawcaPESEL",
         [](TDoc d) -> QVariant {
             return d.Scenario.startsWith("STZTMGZM_RFV_") && d.Text("kontrnip_podzial").isEmpty()
                        ? d.Text("kontrPESEL")
                        : QString();
         }},
        {"V_NabywcaNazwa", Party(true, Company(&TOwnerApp::Name), Header("kontrnazwa"))},
        {"V_NabywcaAdres", Party(true, CompanyAddressLines, ContractorAddressLines)},
        {"V_NabywcaNIP",
         Party(
             true, [](TDoc d) -> QVariant { return d.CompanyTaxNumber(); }, Header("kontrnip_podzial"))},
        {"V_Nabywca",
         [](TDoc d) -> QVariant {
             const QString address = ContractorAddressLines(d).toString();
             return d.Text("kontrnazwa") + (address.isEmpty() ? "" : '\n' + address);
         }},
        {"V_Podatnik", Company(&TOwnerApp::Name)},
        {"V_NazwaFirmy", Company(&TOwnerApp::Name)},
        {"V_AdresFirmy", CompanyAddress},
        {"V_NIPFirmy", [](TDoc d) -> QVariant { return d.CompanyTaxNumber(); }},
        {"V_REGONFirmy", Company(&TOwnerApp::REGON)},
        {"V_BDO", Setting(CompanyBDO)},
        {"V_Miasto", Company(&TOwnerApp::Place)},
        {"V_OddzialNazwa", Company(&TOwnerApp::Branch)},
        {"V_OddzialAdres", Company(&TOwnerApp::BranchAddress)},
        {"V_KontrahFax", [](TDoc d) { return PrintsFax() ? Contact("K1")(d) : QVariant(QString()); }},
        {"V_TelNabywcy", [](TDoc d) { return PrintsFax() ? Contact("K1")(d) : QVariant(QString()); }},
        {"V_FaxNabywcy", Contact("K1")},
        {"V_KontrahEMail", Contact("K3")},
        {"V_TelefonNabywcy", Contact("K0")},
        {"V_ShowKontrahSymbol", [](TDoc) -> QVariant { return OPNGInfo.PrintSymbol(); }},
        {"V_ShowKontrahIdn", Setting(ShowsContractorNumber)},
        {"V_ShowPKWiU", [](TDoc) -> QVariant { return OPNGInfo.PrintSWW(); }},
        {"V_AdresWysylkowy",
         [](TDoc) -> QVariant {
             static const TSetting<bool> prints("Wydruk_Ralvex", "AdresWysylkowy", true);
             return prints() ? "1" : "0";
         }},

        // What is owed, and how it is paid
        {"V_Waluta", [](TDoc d) -> QVariant { return d.Currency(); }},
        {"V_KursWaluty", Header("kurs")},
        {"V_Walutowa", [](TDoc d) -> QVariant { return d.Number("Walutowa") != 0; }},
        {"V_Naleznosc", [](TDoc d) -> QVariant { return FormatNumber("###,###,##0.00", d.Due().Abs()); }},
        {"V_Slownie", [](TDoc d) -> QVariant { return d.InWords(d.Due()); }},
        {"L_NaleznoscOgolem",
         [](TDoc d) -> QVariant {
             // An advance was paid on the day that its invoice names, even if nobody has booked that yet.
             const bool isPaid =
                 !d.IsOrder && (d.Amount("CRozliczone").IsZero()
                                    ? d.Number("zaliczkowa") != 0 && d.Value("data_zaplaty").toDate().isValid()
                                    : d.Number("nierozliczony") == 0);
             return d.IsOwedByNobody()       ? "Razem"
                    : d.Due() < 0            ? isPaid && d.Number("RodzajPlatnosci") == 0 ? "Zwrócono" : "Do zwrotu"
                    : d.IsCorrection()       ? "Należność ogółem"
                    : isPaid || d.HasVoucher ? "Zapłacono"
                                             : "Do zapłaty";
         }},
        {"V_PodatekNaleznosc", [](TDoc d) -> QVariant { return FormatNumber("###,###,##0.00", d.Tax().Abs()); }},
        {"V_PodatekSlownie", [](TDoc d) -> QVariant { return d.InWords(d.Tax()); }},
        {"V_PodatekOdSumy", TaxOfSum},
        {"L_PodatekZmniejszono",
         [](TDoc d) -> QVariant { return d.Tax() < 0 ? "Podatek zmniejszono o kwotę" : "Podatek zwiększono o kwotę"; }},
        {"SlownieKPKW", [](TDoc d) -> QVariant { return d.InWords(d.Amount("CKwotaWal")); }},
        {"L_PlatneDo",
         [](TDoc d) -> QVariant {
             return d.IsOwedByNobody() || Day("dataplatnosci")(d).toString().isEmpty() ? "" : "Płatne do";
         }},
        {"V_Termin", Day("dataplatnosci", "dd-MM-yyyy")},
        {"V_Platnosc", Header("SposobPlatnosci")},
        {"V_KontaBankowe", [](TDoc d) -> QVariant { return d.IsOwedByNobody() ? QString() : BankAccountsOf(d); }},
        {"V_NazwaBanku", Company(&TOwnerApp::Bank)},
        {"V_NrKonta", Company(&TOwnerApp::Accounts)},
        {"V_KontrahKonto",
         [](TDoc d) -> QVariant {
             return d.Scenario.startsWith("STZTMGZM_RFV_") ? d.Text("kontr_bank_numer") : QString();
         }},
        {"V_UwagiExtra", ToWhomToPay},
        {"V_ViewZaleglosci", [](TDoc d) -> QVariant { return int(d.Copy.ShowsArrears); }},
        {"V_KwotaZaleglosci", OfCopy(&TPrintedDocument::TCopy::Arrears)},
        {"V_SaldoNaleznosci", Balance("V_SaldoNaleznosci")},
        {"V_SaldoOstatniaDataZaplaty", Balance("V_SaldoOstatniaDataZaplaty")},
        {"V_SaldoOstatniaWplata", Balance("V_SaldoOstatniaWplata")},
        {"V_SaldoDoZaplaty", Balance("V_SaldoDoZaplaty")},

        // Remarks and signatures
        {"V_Uwagi", Header("uwagi")},
        {"V_UwagiCFG1", Remarks(OPNGInfo.Uwagi1, RemarksAbroad1)},
        {"V_UwagiCFG2", Remarks(OPNGInfo.Uwagi2, RemarksAbroad2)},
        {"V_UwagiDodatkowe", [](TDoc d) -> QVariant { return HasRemarks(d) ? MoreRemarks() : QString(); }},
        {"V_UwagiDoKontrahenta", Header("UwagiNaFV")},
        {"V_UwagiInneKontrahenta", Header("uwagikontrah")},
        {"V_Zapraszamy", [](TDoc d) -> QVariant { return HasRemarks(d) ? OwnerApp.Invitation : QString(); }},
        {"V_OswiadczenieRR", Setting(FarmersStatement)},
        {"V_UpowaznienieStale",
         [](TDoc d) -> QVariant {
             QString text;
             if (d.Header && d.Header->Active())
                 AuthorisationText(d.Header->FieldByName("kontrupowaznienie"), text, true);
             return text;
         }},
        {"V_Podpis_L", OfCopy(&TPrintedDocument::TCopy::LeftSignature)},
        {"V_Podpis_P", OfCopy(&TPrintedDocument::TCopy::RightSignature)},
        {"V_PodpisOsoba_L", [](TDoc d) -> QVariant { return TellsIssuer() ? d.Text("UserName") : QString(); }},
        {"V_PodpisOsoba_P", Header("odbierajacy")},
        {"V_PodpisOsobyWystawiajacej", Header("UserName")},
        {"V_Stanowisko", Header("User_Stanowisko")},
        {"V_MailOsoba_L", Contact("U3")},
        {"V_EMail", Contact("U3")},
        {"V_TelOsoba_L", Contact("U0")},
        {"V_Tel", Contact("U0")},
        {"V_Kom", Contact("U2")},
        {"V_TelKom", Contact("U2")},
        {"V_Fax", Contact("U1")},
        {"User_Name", [](TDoc) -> QVariant { return User->GetFullName(); }},
        {"V_podpis1", WarehouseSignature(1)},
        {"V_podpis2", WarehouseSignature(2)},
        {"V_podpis3", WarehouseSignature(3)},
        {"V_podpis4", WarehouseSignature(4)},
        {"V_podpis5", WarehouseSignature(5)},

        // What is shown, and how
        {"V_NoVatTable", OfCopy(&TPrintedDocument::TCopy::NoVatTable)},
        {"V_DekretkaVisible", OfCopy(&TPrintedDocument::TCopy::ShowsPostings)},
        {"V_MagVisible", TellsAboutWarehouse},
        {"V_MagCommentA", Warehouse("ZMagazynuOpis")},
        {"V_MagCommentB", Warehouse("DoMagazynuOpis")},
        {"V_DrukujUslugiNaDokMag",
         [](TDoc d) -> QVariant {
             static const TSetting<bool> prints("Wydruki\\Mg", "Drukuj_pozycje_uslugowe_na_dok_magazynowych", false);
             return int(prints() || d.Number("ilepoz") == d.Number("ilepozusl")); // nothing else would stand there
         }},
        {"V_DrukujWageNaFV", OneOrZero(PrintsWeight)},
        {"V_WagaJednostka", Setting(WeightUnit)},
        {"V_PokazDialog", Header("usluga_ciagla")},
        {"V_JM",
         [](TDoc d) -> QVariant {
             return d.Positions && !d.Positions->IsEmpty() ? (*d.Positions)["Jednostka"]->Value() : Unsaid;
         }},
        {"V_OsobaGUIDPoRozmiar", Sizes},
        {"V_HeaderHeight", Setting(HeaderHeight)},
        {"V_PictureRight", Setting(LogoOnTheRight)},
        {"V_Logo", [](TDoc d) -> QVariant { return d.IsOfSupplier() ? QVariant("") : Unsaid; }},
        {"V_Picture", [](TDoc) -> QVariant { return PrintedLogo(); }},
        {"V_PicturePath", [](TDoc) -> QVariant { return QFileInfo(PrintedLogo()).path(); }},
        {"V_PictureWidth", [](TDoc) -> QVariant { return LogoWidth() / 100.0; }},
        {"V_PictureHeight", [](TDoc) -> QVariant { return LogoHeight() / 100.0; }},
        {"V_ParamB", Given("V_ParamB")},
        {"V_Filtr", [](TDoc d) -> QVariant { return d.Filter; }},

        // Cash documents
        {"V_KasaWN", [](TDoc d) -> QVariant { return d.Kind == dkKW ? "Kasa MA" : "Kasa WN"; }},
        {"V_KasaMA", [](TDoc d) -> QVariant { return d.Kind == dkKW ? "Kasa WN" : "Kasa MA"; }},

        // Correction notes and balances
        {"V_RozliczaneDokumenty", Given("V_RozliczaneDokumenty")},
        {"V_NumerNoty", Given("V_NumerNoty")},
        {"V_Tresc1", Given("V_Tresc1")},
        {"V_Tresc2", Given("V_Tresc2")},

        // Books of revenue and expenses
        {"V_MiesiacRok", Given("V_MiesiacRok")},
        {"V_ZaRok", Given("V_ZaRok"), "STZTMGZM_KPIR_ROCZNE"},
        {"V_Miesiac", Given("V_Miesiac"), "STZTMGZM_KPIR_ROCZNE"},
        {"RemanentNaBO", Given("RemanentNaBO"), "STZTMGZM_KPIR_ROCZNE"},
        {"Zakupy", Given("Zakupy"), "STZTMGZM_KPIR_ROCZNE"},
        {"KosztyUboczne", Given("KosztyUboczne"), "STZTMGZM_KPIR_ROCZNE"},
        {"RazemWydatki", Given("RazemWydatki"), "STZTMGZM_KPIR_ROCZNE"},
        {"RemanentNaBZ", Given("RemanentNaBZ"), "STZTMGZM_KPIR_ROCZNE"},
        {"Koszty", Given("Koszty"), "STZTMGZM_KPIR_ROCZNE"},
        {"Przychod", Given("Przychod"), "STZTMGZM_KPIR_ROCZNE"},
        {"Dochod", Given("Dochod"), "STZTMGZM_KPIR_ROCZNE"},
        {"OkresoweZwolnienia", Given("OkresoweZwolnienia"), "STZTMGZM_KPIR_ROCZNE"},
        {"DochodPodlegaOpodat", Given("DochodPodlegaOpodat"), "STZTMGZM_KPIR_ROCZNE"},
        {"ZUS", Given("ZUS"), "STZTMGZM_KPIR_ROCZNE"},
        {"OdliczoneOdDochodu", Given("OdliczoneOdDochodu"), "STZTMGZM_KPIR_ROCZNE"},
        {"PodstawaObliczPodat", Given("PodstawaObliczPodat"), "STZTMGZM_KPIR_ROCZNE"},
        {"PodatekDochodowy", Given("PodatekDochodowy"), "STZTMGZM_KPIR_ROCZNE"},
        {"UlgiIObnizki", Given("UlgiIObnizki"), "STZTMGZM_KPIR_ROCZNE"},
        {"PodatekDochodowyLast", Given("PodatekDochodowyLast"), "STZTMGZM_KPIR_ROCZNE"},
        {"SkalaPodatkowa", Given("SkalaPodatkowa"), "STZTMGZM_KPIR_ROCZNE"},

        // The cover of a fax
        {"V_od", [](TDoc) -> QVariant { return User->GetFullName(); }, "STZTMGZM_TELEFAX"},
        {"V_firma", Company(&TOwnerApp::Name), "STZTMGZM_TELEFAX"},
        {"V_firmaUlica", Company(&TOwnerApp::AddressInfo), "STZTMGZM_TELEFAX"},
        {"V_firmaNIP", Company(&TOwnerApp::NIP), "STZTMGZM_TELEFAX"},
        {"V_firmaTel", Company(&TOwnerApp::Phone), "STZTMGZM_TELEFAX"},
        {"V_firmaTelefax", Company(&TOwnerApp::Fax), "STZTMGZM_TELEFAX"},
        {"V_firmaMail", Company(&TOwnerApp::Mail), "STZTMGZM_TELEFAX"},
        {"V_Miejsce", Company(&TOwnerApp::Place), "STZTMGZM_TELEFAX"},
        {"V_do", Header("odbierajacy"), "STZTMGZM_TELEFAX"},
        {"V_dofirma", Header("kontrnazwa"), "STZTMGZM_TELEFAX"},
        {"V_doTel", Contact("K0"), "STZTMGZM_TELEFAX"},
        {"V_doTelefax", Contact("K1"), "STZTMGZM_TELEFAX"},
        {"V_Data", [](TDoc) -> QVariant { return QDate::currentDate().toString(Qt::ISODate); }, "STZTMGZM_TELEFAX"},

        // Cutters' lists, and the drivers' statement
        {"V_OdDoDaty",
         [](TDoc d) -> QVariant {
             return QString("Od " + d.Params["OdDaty"] + " Do " + d.Params["DoDaty"]).remove(u'\'');
         },
         "CALL_KROJCZY"},
        {"V_StopkaKierowcy", Setting(DriversFooter), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_Data", Given("V_Data"), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_Sporzadzil", Given("V_Sporzadzil"), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_Pojazd", Given("V_Pojazd"), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_Sprawdzil", Given("V_Sprawdzil"), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_Wydal", Given("V_Wydal"), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_Odpowiedzialny", Given("V_Odpowiedzialny"), "OP_ZEST_DLA_KIEROWCOW"},
        {"V_PozaZestawieniem", Given("V_PozaZestawieniem"), "OP_ZEST_DLA_KIEROWCOW"},

        // The fund for disabled workers
        {"V_PFRONNr", Setting(PfronNumber), "STZTMGZM_ZFRON"},
        {"V_PelnaNazwa", IssuerOfFund, "STZTMGZM_ZFRON"},
        {"V_PelnaNazwaZEnterami", IssuerOfFund, "STZTMGZM_ZFRON"},
        {"V_NazwaNabywcy", OfFund("NazwaNabywcy"), "STZTMGZM_ZFRON"},
        {"V_AdresNabywcy", OfFund("AdresNabywcy"), "STZTMGZM_ZFRON"},
        {"V_InformacjaNr", [](TDoc) -> QVariant { return ".........................."; }, "STZTMGZM_ZFRON"},
        {"V_Miesiac", OfFund("X"), "STZTMGZM_ZFRON"},
        {"V_MiesiacSlownie",
         [](TDoc d) -> QVariant {
             const int month = OfFund("X")(d).toInt();
             return month < 1 || month > 12 ? QString() : QLocale().standaloneMonthName(month);
         },
         "STZTMGZM_ZFRON"},
        {"V_Rok", OfFund("rok"), "STZTMGZM_ZFRON"},
        {"V_Ulga", [](TDoc d) -> QVariant { return FormatNumber("###,##0.00", FundRelief(d)); }, "STZTMGZM_ZFRON"},
        {"V_UlgaSlownie", [](TDoc d) -> QVariant { return AmountOnPaper("zł.", FundRelief(d)); }, "STZTMGZM_ZFRON"},
        {"V_Dnia", [](TDoc) -> QVariant { return QDate::currentDate().toString(Qt::ISODate); }, "STZTMGZM_ZFRON"},
    };
    return variables;
}

/// By the name in small letters; those of a scenario first.
const QMultiHash<QString, const TVariable *> &Index()
{
    static const QMultiHash<QString, const TVariable *> index = [] {
        QMultiHash<QString, const TVariable *> result;
        for (const bool ofScenario : {false, true}) // the last one added is found first
            for (const TVariable &variable : Variables())
                if (bool(variable.Scenario) == ofScenario)
                    result.insert(QString(variable.Name).toLower(), &variable);
        return result;
    }();
    return index;
}

} // namespace

void GetDocumentVariable(const TPrintedDocument &document, const QString &name, QVariant &value)
{
    // Rows of the drivers' statement: V_FV1 to V_FV10 and their neighbours
    static const QRegularExpression driversRow("^V_(FV|Symbol|Miasto)([1-9]|10)$");
    if (document.Scenario == u"OP_ZEST_DLA_KIEROWCOW" && driversRow.match(name).hasMatch()) {
        value = document.Values.value(name, QString());
        return;
    }
    if (name.startsWith(u"VV_")) {
        value = document.Params[name.mid(3)];
        return;
    }
    for (const TVariable *const variable : Index().values(name.toLower())) {
        if (variable->Scenario && !document.Scenario.startsWith(QLatin1String(variable->Scenario)))
            continue;
        if (const QVariant answer = variable->Value(document); answer.isValid())
            value = answer;
        return;
    }
}

QStringList DocumentVariables()
{
    QStringList names;
    for (const TVariable &variable : Variables())
        names += variable.Name;
    names.removeDuplicates();
    return names;
}
