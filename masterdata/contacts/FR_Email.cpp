#include "FR_Email.h"

#include "E_EmailAdressChoice.h"
#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/TSQLDataSet.h"

/// A holder has each address once.
static TEmailAddresses ReadEmailAddresses(TOwnerKind kind, const QString &key)
{
    const auto rows = SqlWork->OpenQuery(
        "SELECT K.adres, K.opis, K.opis LIKE '%efaktur%' AS forInvoices, K.kontrGUID, K.osobaGUID, C.nazwa, "
        "O.stanowisko, "
        "TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS osoba, IF(K.osobaGUID = '', 0, IF(K.kontrGUID <> '', 1, 2)) AS typ "
        "FROM kontakty K LEFT JOIN osoby O ON O.GUID = K.osobaGUID LEFT JOIN kontrah C ON C.GUID = K.kontrGUID AND " +
        VisibleContractors("C") + " WHERE " + TSqlText::Name(kind == okOsoba ? "K.osobaGUID" : "K.kontrGUID") +
        TSqlText(" = NULLIF(?, '') AND K.typ_medium = ? AND K.nieaktywny = 0 AND K.adres <> '' AND ", key,
                 int(mdEmail)) +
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

static std::optional<TEmailAddresses> TickedByUser(TEmailAddresses addresses, const QString &contractorGUID)
{
    if (!ChooseEmailAddresses(addresses, "Wybierz konto e-mail", contractorGUID))
        return {};
    return addresses;
}

std::optional<TEmailAddresses> BuildEmailChoice(TOwnerKind kind, const QString &key, bool onlyFirst, bool interactive)
{
    TEmailAddresses addresses = ReadEmailAddresses(kind, key).mid(0, onlyFirst ? 1 : -1);
    if (interactive)
        return TickedByUser(addresses, kind == okKontrahent ? key : QString());
    if (!addresses.isEmpty())
        addresses.first().Checked = true;
    return addresses;
}

std::optional<TEmailAddresses> BuildEmailChoiceFor(const TDataSet &persons, const QString &keyField,
                                                   const QString &noteField, bool interactive)
{
    TEmailAddresses addresses;
    QSet<QString> known;
    for (int row = 0; row < persons.RecordCount(); ++row) {
        const QString key = persons.ValueAt(row, persons[keyField]).toString();
        const QString note = persons.ValueAt(row, persons[noteField]).toString();
        if (known.contains(key))
            continue;
        known += key;
        for (TEmailAddress address : ReadEmailAddresses(okOsoba, key)) {
            if (!note.isEmpty())
                address.Name += " (" + note + ')';
            addresses += address;
        }
    }
    return interactive ? TickedByUser(addresses, {}) : addresses;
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
