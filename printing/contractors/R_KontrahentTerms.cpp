// The card on which the company and a contractor agree their trade terms.

#include "R_Kontrahent.h"

#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/contractors/C_AccountRights.h"
#include "masterdata/contractors/C_KontrahSettings.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/goods/C_Towary.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/start/TOwnerApp.h"

namespace TradeTerms {

const char *const Path = "Karta uzgodnien";
const TSetting<bool> ShowsWholePaths(Path, "Pelne drzewo towarow", false);
const TMemoSetting BankNames(Path, "Nazwy bankow dostawcy na KUWH", "");
const TMemoSetting AccountNumbers(Path, "Nazwy rachunkow dostawcy na KUWH", "");

/// How the company appears there; what is not set is as everywhere else.
const struct
{
    const char *Variable;
    TSetting<QString> Own;
    QString (*Usual)() = [] { return QString(); };
} Supplier[] = {
    {"V_Dostawca", {Path, "Nazwa dostawcy na KUWH", ""}, [] { return OwnerApp.Name; }},
    {"V_DostawcaNIP", {Path, "NIP dostawcy na KUWH", ""}, [] { return OwnerApp.NIP; }},
    {"V_DostawcaREGON", {Path, "REGON dostawcy na KUWH", ""}, [] { return OwnerApp.REGON; }},
    {"V_DostawcaDokRejestr", {Path, "KRS dostawcy na KUWH", ""}},
    {"V_DostawcaKapitalZakladowy", {Path, "Kapital zakladowy na KUWH", ""}},
    {"V_DostawcaAdres", {Path, "Adres dostawcy na KUWH", ""}, [] { return OwnerApp.AddressInfo; }},
    {"V_DostawcaTel", {Path, "Telefon dostawcy na KUWH", ""}, [] { return OwnerApp.Phone; }},
    {"V_DostawcaFax", {Path, "Telefax dostawcy na KUWH", ""}, [] { return OwnerApp.Fax; }},
    {"V_DostawcaMail", {Path, "E-mail dostawcy na KUWH", ""}, [] { return OwnerApp.Mail; }},
    {"V_DostawcaWWW", {Path, "WWW dostawcy na KUWH", ""}},
};

/// What a written agreement says, and the column of the contractor's card that holds while there is none.
const struct
{
    const char *Variable, *InAgreement, *OnCard = nullptr;
} Agreed[] = {
    {"V_DOC_NR", "Nr_KUWH"},
    {"V_Z_Dnia", "DataWystaw"},
    {"V_WarunkiKredytKupieckiLimitKwotowy_", "Kredyt_Kupiecki", "kredyt"},
    {"V_WarunkiCenowe", "Warunki_Cenowe", "KlasaCenowaNazwa"},
    {"V_WarunkiTerminPlatnosci", "Platnosc", "SposobPlatnosci"},
    {"V_WarunkiOsobaDoSkladaniaZam", "OsobaZam", "odp_za_zam"},
    {"V_WarunkiTransport", "Warunki_transportu"},
    {"V_Uwagi", "Uwagi"},
    {"V_zabezpieczenia", "Zabezpieczenia", "zabezpieczenia"},
    {"V_UzgodnieniaDodatkowe", "Uzgodnienia_Dod", "uzgodnienia_dodatkowe"},
    {"V_Reprezentuje", "Reprezentuje"},
};

QStringList Lines(const QString &text)
{
    return text.trimmed().split(QRegularExpression("\r\n|\r|\n"));
}

/// The contractor's discounts, and the prices offered to him.
TSqlText Discounts(const QString &key)
{
    const bool paths = ShowsWholePaths();
    return TSqlText(
               "SELECT m.idn, j.Nazwa AS jednostka, IFNULL(t.wwwsortorder, '') AS sortuj, 0.0 AS cena, "
               "(SELECT Symbol FROM waluty WHERE IDN = 0) AS waluta, CASE m.rodzaj_rabatu_dla_t WHEN 0 THEN t.Nazwa "
               "WHEN 1 THEN IF(?, m.towar, SUBSTRING_INDEX(m.towar, '|', -1)) ELSE k.nazwa END AS dzial, "
               "IF(m.czy_rabat_kwotowy, 0, m.procent) AS procent, CONCAT_WS('; ', IF(m.czy_rabat_kwotowy, "
               "CONCAT('rabat ', _Amount_Text(m.rabat_kwotowy), ' zł'), NULL), NULLIF(m.warunek, '')) AS warunek "
               "FROM matrab m LEFT JOIN TowrNg t ON t.GUID = m.GuidT LEFT JOIN Jednostki j ON j.idn = t.jednostka "
               "LEFT JOIN klasyrabatowe k ON k.idn = m.klasarabattowar "
               "WHERE m.GuidK = ? AND IF(?, m.rodzaj_rabatu_dla_t > 0, m.procent <> 0 OR m.czy_rabat_kwotowy) "
               "AND _Discount_Counts(m.waznosc, CURRENT_DATE) "
               "UNION ALL SELECT 0, '', '', 0, '', 'Wszystkie towary', rabat, '' FROM kontrah "
               "WHERE GUID = ? AND rabat <> 0 "
               "UNION ALL SELECT t.idn, j.Nazwa, IFNULL(t.wwwsortorder, ''), "
               "ROUND(o.cena / IF(o.cenazaile = 0, 1, o.cenazaile), 4), "
               "CONCAT(w.Symbol, IF(o.czy_ceny_brt, ' brutto', '')), "
               "CONCAT_WS(' ', t.symbol, t.Nazwa), o.rabat, "
               "CONCAT_WS('; ', DATE_FORMAT(o.DataDo, 'do %d.%m.%Y'), NULLIF(o.warunek, '')) "
               "FROM oferty o LEFT JOIN TowrNg t ON t.GUID = o.idntowr "
               "LEFT JOIN Jednostki j ON j.idn = t.jednostka LEFT JOIN waluty w ON w.IDN = o.waluta "
               "WHERE o.kontrGUID = ? AND o.idn = _Offer_On(o.idntowr, o.kontrGUID, CURRENT_DATE) ORDER BY ",
               int(paths), key, int(paths), key, key) +
           (paths ? "procent, dzial" : "sortuj, dzial");
}

/// The account that he pays into, or those which the company names for this card.
TSqlText SuppliersAccounts(const QString &key)
{
    if (BankNames().trimmed().isEmpty() || AccountNumbers().trimmed().isEmpty())
        return {
            "SELECT B.NazwaBanku AS Nazwa, _Account_In_Fours(B.Konto) AS Numer FROM kontrah K "
            "LEFT JOIN banki U ON U.Idn = K.DomyslnyBank AND U.nieaktywna = 0 "
            "JOIN banki B ON B.nieaktywna = 0 AND IF(U.Idn IS NULL, B.drukowac = 1, B.Idn = U.Idn) WHERE K.GUID = ?",
            key};
    const QStringList names = Lines(BankNames()), numbers = Lines(AccountNumbers());
    QList<TSqlText> rows;
    for (int line = 0; line < qMax(names.size(), numbers.size()); ++line)
        rows += TSqlText("SELECT ? AS Nazwa, ? AS Numer", names.value(line, ""), numbers.value(line, ""));
    return TSqlText::Joined(rows, " UNION ALL ");
}

} // namespace TradeTerms

bool TRKontrahentPresentRep::OpenTradeTerms()
{
    const QString key = GetObjectKeyText();
    TClientDataSet &contractor =
        OpenReportData("FRDSKontrah", {"CALL kelt_pr_kuwh('GET_KONTRAH', ?, '', '', '', '')", key});
    // Both sides sign it, so it leaves out nothing.
    if (!HasRights(QStringList{"matrab|poziom"} + AccountRights + TurnoverRights) ||
        (contractor["dostawca"]->AsBoolean() && !HasRights(PurchasePriceRights))) {
        DBScreenApp->ShowMessage("Nie masz uprawnień do wszystkich uzgodnień z tym kontrahentem.");
        return false;
    }
    if (!ReadRecipient(contractor))
        return false;
    OpenReportData("FRDSKUWHOsoby", {"CALL kelt_pr_kuwh('GET_OSOBY', ?, '', '', '', '')", key});
    OpenReportData("FRDSRabaty", TradeTerms::Discounts(key));
    ReadSupplier();
    ReadAgreement();
    return true;
}

void TRKontrahentPresentRep::ReadSupplier()
{
    for (const auto &[variable, own, usual] : TradeTerms::Supplier)
        FValues[variable] = own().isEmpty() ? usual() : own();
    OpenReportData("FRDSDostawcaKonta", TradeTerms::SuppliersAccounts(GetObjectKeyText()));
    FValues["V_WarunkiTransport"] = TradeTerms::Lines(UsualTransportTerms()).join(u'\n');
    FValues["V_Uwagi"] = TradeTerms::Lines(UsualTermsRemarks()).join(u'\n');
}

/// False for one who cannot be reached.
bool TRKontrahentPresentRep::ReadRecipient(const TDataSet &contractor)
{
    const QString key = GetObjectKeyText();
    const auto media = SqlWork->OpenClientDataSet(
        {"SELECT osobaGUID, typ_medium, PIM_PhoneNumber('FMT1', adres, typ_medium) AS adres "
         "FROM kontakty "
         "WHERE typ_medium IN (0, 1, 3, 4) AND kontrGUID = ? AND nieaktywny = 0 ORDER BY priorytet DESC",
         key});
    if (contractor.IsEmpty() || media->IsEmpty()) {
        DBScreenApp->ShowMessage(QString("Karty uzgodnień nie można wydrukować: kontrahent %1 nie ma telefonu "
                                         "stacjonarnego, faksu, adresu e-mail ani strony WWW.")
                                     .arg(contractor["Symbol"]->AsString()));
        return false;
    }
    for (const auto &[variable, medium] :
         {std::pair("V_OdbiorcaTel", 0), {"V_OdbiorcaFax", 1}, {"V_OdbiorcaMail", 3}, {"V_OdbiorcaWWW", 4}})
        FValues[variable] = media->Lookup("osobaGUID;typ_medium", QVariantList{"", medium}, "adres").toString();
    FValues["V_OdbiorcaNIP"] = contractor["nip"]->AsString();
    FValues["V_Dotyczy"] = contractor["nazwa"]->AsString();
    for (const auto &term : TradeTerms::Agreed)
        FValues[term.Variable] =
            term.OnCard && !contractor[term.OnCard]->IsNull() ? contractor[term.OnCard]->Value() : "";

    FValues["V_Z_Dnia"] = QDate::currentDate();

    constexpr int mostAccounts = 6;
    const TClientDataSet &accounts =
        OpenReportData("FRDSOdbiorcaKonta", {"SELECT NazwaKonta AS Nazwa, _Account_In_Fours(NrRachunku) AS Numer "
                                             "FROM rachbankowe "
                                             "WHERE KontrGUID = ? AND nieaktywny = 0",
                                             key});
    QStringList lines;
    for (int row = 0; row < qMin(mostAccounts, accounts.RecordCount()); ++row)
        lines += QString("·  %1   %2")
                     .arg(accounts.ValueAt(row, accounts["Nazwa"]).toString(),
                          accounts.ValueAt(row, accounts["Numer"]).toString());
    FValues["V_OdbiorcaRachunkiBankowe"] = lines.join(u'\n');
    return true;
}

/// The newest of those written down on his card.
void TRKontrahentPresentRep::ReadAgreement()
{
    const QByteArray packet =
        SqlWork
            ->GetValue({"SELECT dokument "
                        "FROM dokumenty "
                        "WHERE Tabela = 'kontrah' AND Klucz = ? AND typ = 2 ORDER BY idn DESC LIMIT 1",
                        GetObjectKeyText()})
            .toByteArray();
    if (packet.isEmpty())
        return;
    TClientDataSet agreement;
    agreement.SetData(packet);
    for (const auto &term : TradeTerms::Agreed)
        if (const TField *const field = agreement.FindField(term.InAgreement); field && !field->IsNull())
            FValues[term.Variable] = field->Value();
}
