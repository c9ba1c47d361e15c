#include "FR_Email.h"

#include "E_EmailAdressChoice.h"
#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/TSQLDataSet.h"

TEmailAddresses ReadEmailAddresses(const QString &contractorGUID)
{
    const auto rows = SqlWork->OpenQuery(
        "SELECT K.adres, K.opis, _Is_For_Invoices(K.opis) AS forInvoices, K.kontrGUID, K.osobaGUID, C.nazwa, "
        "O.stanowisko, "
        "TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS osoba, IF(K.osobaGUID = '', 0, IF(K.kontrGUID <> '', 1, 2)) AS typ "
        "FROM kontakty K LEFT JOIN osoby O ON O.GUID = K.osobaGUID LEFT JOIN kontrah C ON C.GUID = K.kontrGUID AND " +
        VisibleContractors("C") +
        TSqlText(" WHERE K.kontrGUID = NULLIF(?, '') AND K.typ_medium = ? AND K.nieaktywny = 0 AND K.adres <> '' AND ",
                 contractorGUID, int(mdEmail)) +
        ReachableHolders("O") + " ORDER BY forInvoices DESC, typ, K.priorytet DESC, osoba, K.idn");
    TEmailAddresses addresses;
    QSet<QString> known;
    const auto text = [&](const char *column) { return (*rows)[column]->AsString(); };
    for (; !rows->Eof(); rows->Next()) {
        const QString whose = text("osobaGUID") + text("adres").toLower();
        if (known.contains(whose))
            continue;
        known += whose;
        const auto type = TEmailAddress::TKind((*rows)["typ"]->AsInteger());
        const QString ofCompany = (*rows)["forInvoices"]->AsBoolean() ? "Wysylka eFAKTUR" : "Adres firmowy";
        addresses += {text("adres"),     type == TEmailAddress::Company ? ofCompany : text("osoba"),
                      text("opis"),      type,
                      text("kontrGUID"), text("osobaGUID"),
                      text("nazwa"),     text("stanowisko")};
    }
    return addresses;
}

QStringList CheckedEmails(const TEmailAddresses &addresses)
{
    QStringList emails;
    for (const TEmailAddress &address : addresses)
        if (address.Checked)
            emails += address.Email;
    emails.removeDuplicates();
    return emails;
}

bool CollectEmailAddresses(const TEmailAddresses &choice, QStringList &addresses)
{
    const QStringList ticked = CheckedEmails(choice);
    addresses += ticked;
    addresses.removeDuplicates();
    return !ticked.isEmpty();
}

bool ChooseEmailAddresses(TEmailAddresses &addresses, const QString &caption, const QString &contractorGUID)
{
    TEEmailAdressChoice dialog(addresses, caption, contractorGUID);
    if (!dialog.Execute())
        return false;
    addresses = dialog.Addresses();
    return true;
}
