#include "C_DocumentAccounts.h"

#include "C_PrintedDocument.h"
#include "documents/guards/C_EditGuards.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "shell/start/TOwnerApp.h"

namespace {

const TSetting<bool> InTwoLines("Wydruki\\FV", "Konta na dokumentach dwuliniowe", true);
const TMemoSetting AccountsOfExport("Owner", "Konta na FV exp", ""), AccountsInUnion("Owner", "Konta na FV UE", "");
const TSetting<bool> HasIndividualNumbers("Wydruki", "Dynamiczny numer konta", false);
const TSetting<QString> BaseOfIndividualNumbers("Wydruki", "Numer konta dla przelewow indywidualnych", "");
const TSetting<QString> BankOfIndividualNumbers("Wydruki", "Nazwa banku przy generowanym IBAN", "");
const TSetting<bool> AsksForBank("Wydruki", "Wybor banku na FV", false);
const TSetting<bool> AsksForBankOfOrders("Wydruki", "Wybor banku na potwierdzeniu zamowienia", false);
const TSetting<bool> StoresChosenBank("Wydruki", "Wybor banku uzupelnia rekord naglowka o bank", false);
const TSetting<bool> PrintsSWIFT("Wydruki", "Wydrukuj SWIFT przy kontach na FV", false);
const TMemoSetting BeforeAccounts("Wydruki", "Uzupelnienie opisu kont bankowych na dok", "");

/// The own accounts that the condition gives, one below the other.
QString OwnAccounts(const TSqlText &condition, bool abroad)
{
    const QString separator = InTwoLines() ? "\n" : " ";
    const auto rows = SqlWork->OpenClientDataSet("SELECT NazwaBanku, Konto, SWIFT FROM banki WHERE Konto <> '' AND " +
                                                 condition + " ORDER BY Idn");
    QStringList accounts;
    for (; !rows->Eof(); rows->Next()) {
        const TDataSet &bank = *rows;
        const QString swift = bank["SWIFT"]->AsString(), account = bank["Konto"]->AsString().trimmed();
        const bool namesCountry = account.contains(QRegularExpression("^[A-Za-z]"));
        const QString prefix = !abroad ? "" : namesCountry ? "IBAN " : "IBAN PL";
        accounts +=
            ConcatWithSeparator(bank["NazwaBanku"]->AsString(), prefix + AccountNumberText(account), separator) +
            (swift.isEmpty() || (!abroad && !PrintsSWIFT()) ? "" : "\nSWIFT " + swift);
    }
    return accounts.join('\n');
}

/// Whoever pays from abroad needs the country and the bank's code.
bool IsPaidFromAbroad(const TPrintedDocument &document)
{
    return document.IsExport() || document.IsForeign();
}

QString AccountsOfCompany(const TPrintedDocument &document)
{
    if (document.IsExport()) {
        const bool union_ = document.Kind == dkDostawaUE || document.Kind == dkKorektaDostawyUE;
        if (const QString own = union_ ? AccountsInUnion() : AccountsOfExport(); !own.trimmed().isEmpty())
            return own;
    }
    const auto ofCurrency = [&](int currency, bool chosen = true) {
        return OwnAccounts({"drukowac >= ? AND nieaktywna = 0 AND Waluta = ?", int(chosen), currency},
                           IsPaidFromAbroad(document));
    };
    // Money in a currency goes to an account of that currency, if there is one, chosen for papers or not.
    if (const int currency = document.Number("Waluta"); currency != 0)
        for (const bool chosen : {true, false})
            if (const QString own = ofCurrency(currency, chosen); !own.isEmpty())
                return own;
    return OwnerApp.Accounts.trimmed().isEmpty() ? ofCurrency(0) : OwnerApp.Accounts;
}

/// Without the number that they all begin with nobody could pay to it.
QString IndividualAccount(const TPrintedDocument &document)
{
    const QString base = DigitsOnly(BaseOfIndividualNumbers());
    if (base.isEmpty()) {
        DBScreenApp->ShowMessage(
            "Proszę uzupełnić klucz \"Numer konta dla przelewow indywidualnych\"\nw ustawieniach firmy");
        return {};
    }
    const QString number =
        SqlWork->GetStringValue({"SELECT GetNRBbyIDN(?, ?, FALSE) AS rachunek", base, document.Number("kontridn")});
    return number.isEmpty() ? QString()
                            : ConcatWithSeparator(BankOfIndividualNumbers(), AccountNumberText(number), "\n");
}

/// 0 when the user chose none.
int ChosenBank(const TPrintedDocument &document)
{
    TFlatCDSShell banks(
        "SELECT Idn, NazwaBanku, Konto FROM banki WHERE drukowac > 0 AND nieaktywna = 0 AND Konto <> '' "
        "ORDER BY NazwaBanku, Idn");
    banks.KeyFieldName = "Idn";
    banks.FieldDefs() = {Col("NazwaBanku", "Bank", 40), Col("Konto", "Konto", 36)};
    banks.Reopen();
    banks.Locate("Idn", document.Number("nrkasy"));
    if (!banks.HasRecords() || !EDBChoiceExecute("Wybierz bank, który ma pokazać się na wydruku", banks))
        return 0;
    const QVariant bank = banks["Idn"]->Value();
    if (StoresChosenBank() && !document.IsOrder && MayChangeDocument(document.Text("GUID"), "opng", false))
        SqlWork->ExecSQL({"UPDATE opng SET nrkasy = ? WHERE GUID = ?", bank, document.Text("GUID")});
    return bank.toInt();
}

QString FindAccounts(const TPrintedDocument &document)
{
    static const QSet<int> chosen{dkParagon,         dkFaktura,           dkRachunek,  dkKorektaFaktury,
                                  dkKorektaRachunku, dkFakturaEksportowa, dkDostawaUE, dkKorektaDostawyUE,
                                  dkKorektaEksportu, dkKorektaZbiorcza,   dkOferta};
    if (document.IsPurchase())
        return ConcatWithSeparator(document.Text("kontr_bank_nazwa"),
                                   AccountNumberText(document.Text("kontr_bank_numer")), "\n");
    const bool abroad = IsPaidFromAbroad(document);
    const auto ofBank = [abroad](int bank) { return OwnAccounts({"nieaktywna = 0 AND Idn = ?", bank}, abroad); };
    QString text;
    if (KindGroup(document.Kind) == dgSales && document.Number("status") > 0 && document.Number("nrkasy") > 0)
        text = ofBank(document.Number("nrkasy"));
    else if (document.IsOrder && AsksForBankOfOrders() && !document.Params.IsOn("Seryjna"))
        text = ofBank(ChosenBank(document));
    else if (HasIndividualNumbers())
        text = IndividualAccount(document);
    else if (const int usual = document.Number("DomyslnyBank"); usual > 0)
        text = OwnAccounts({"nieaktywna = 0 AND Idn = ? AND Waluta = ?", usual, document.Number("Waluta")}, abroad);
    else if (AsksForBank() && chosen.contains(document.Kind) && !document.Params.IsOn("Seryjna"))
        text = ofBank(ChosenBank(document));
    return text.isEmpty() ? AccountsOfCompany(document) : text;
}

} // namespace

QString BankAccountsOf(const TPrintedDocument &document)
{
    if (!document.Accounts) {
        const QString before = BeforeAccounts();
        document.Accounts = (before.size() < 3 ? "" : before + '\n') + FindAccounts(document);
    }
    return *document.Accounts;
}

QString FirstAccountNumber(const QString &accounts)
{
    static const QRegularExpression number(
        R"(\b(?:PL)?((?:[A-Z]{2}\d{2}(?: ?[A-Z]{4})?|\d{2})(?: ?\d{4}){3,7}(?: ?\d{1,3})?)\b)");
    return number.match(accounts).captured(1).remove(u' ');
}

QString AccountNumberText(const QString &account)
{
    constexpr int polishDigits = 26;
    const QString digits = DigitsOnly(account);
    if (digits.size() != polishDigits || account.contains(QRegularExpression("[A-Za-z]")))
        return account;
    QString text = digits.left(2);
    for (int i = 2; i < polishDigits; i += 4)
        text += ' ' + digits.mid(i, 4);
    return text;
}
