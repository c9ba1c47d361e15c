#include "PersonVCard.h"

#include "C_EHR.h"
#include "C_Osoby.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Texts.h"

static TADRRec HomeAddressOf(const TShellEHR &person)
{
    const auto part = [&](const char *name) { return person[QString("AZAM_") + name]->AsString(); };
    const auto name = [&](const char *select, const char *key) {
        return part(key).toInt() > 0 ? SqlWork->GetStringValue({select, part(key).toInt()}) : QString();
    };
    return {.Adres = ComposeAddress({part("Ulica"), part("NrDomu"), part("nrMieszkania")}),
            .Miejscowosc = part("Miejscowosc"),
            .WojewodztwoNazwa = name("SELECT nazwa FROM wojewodztwa WHERE idn = ?", "Wojewodztwo"),
            .KodPocztowy = part("KodPocztowy"),
            .KrajNazwa = name("SELECT NAZWA FROM Kraje WHERE Idn = ?", "Kraj")};
}

static TADRRec WorkAddressOf(const TShellEHR &person)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT K.ulica, K.NazwaMiasta, K.ZipCode, C.NAZWA FROM kontrah K LEFT JOIN Kraje C "
                               "ON C.idn_kraju = K.IsoCountryCode WHERE K.GUID = ?",
                               person["kontrGUID"]->Value()});
    return {.Adres = row.value(0).toString(),
            .Miejscowosc = row.value(1).toString(),
            .KodPocztowy = row.value(2).toString(),
            .KrajNazwa = row.value(3).toString()};
}

static QList<TVCardContact> ContactsOf(const TShellEHR &person)
{
    QList<TVCardContact> contacts;
    const TDataSet &rows = *person.Kontakty.GetDataSet();
    const bool hasContractor = !person["kontrGUID"]->AsString().isEmpty();
    for (int row = 0; row < rows.RecordCount(); ++row)
        rows.ReadRow(row, [&] {
            const int medium = rows["typ_medium"]->AsInteger();
            if (medium <= TVCardContact::Web && !rows["nieaktywny"]->AsBoolean())
                contacts += {TVCardContact::TMedium(medium), rows["adres"]->AsString(),
                             hasContractor && rows["kontrGUID"]->AsString().isEmpty()};
        });
    return contacts;
}

TVCardRec PersonToVCard(TShellEHR &person)
{
    const auto text = [&](const char *field) { return person[field]->AsString(); };
    const bool isNickname = QUuid(text("idnuser")).isNull(); // or an identifier that the program made up
    TVCardRec card{.Person = {text("Nazwisko"), text("Imie1"), text("Imie2"), isNickname ? text("idnuser") : QString(),
                              text("tytul"), text("firma"), text("nazwa_dzialu"), text("stanowisko"),
                              int(person["plec"]->AsInteger() != 0)},
                   .WorkAddress = WorkAddressOf(person),
                   .Contacts = ContactsOf(person)};
    if (person.FindField("DataUrodzenia")) {
        card.Person.DataUrodzenia = person["DataUrodzenia"]->AsDate();
        card.Note = text("uwagi_poufne");
        card.HomeAddress = HomeAddressOf(person);
    }
    return card;
}

/// An address is taken as a whole: nothing of the old one may stay mixed into it.
static void TakeHomeAddress(const TADRRec &address, TShellEHR &person)
{
    const auto plain = [](TADRRec one) { return one.PoBox.clear(), one; };
    if (plain(address).IsEmpty() || plain(address) == HomeAddressOf(person))
        return;
    static const QRegularExpression numbered("^(.*\\S)\\s+(\\d+[A-Za-z]?)(?:\\s*(?:/|m\\.)\\s*(\\w+))?$");
    const QRegularExpressionMatch street = numbered.match(address.Adres);
    const auto number = [](const char *select, const QString &name) {
        return name.isEmpty() ? 0 : SqlWork->GetIntegerValue({select, name});
    };
    person.GetDataSet()->SetFieldValues(
        "AZAM_Ulica;AZAM_NrDomu;AZAM_nrMieszkania;AZAM_KodPocztowy;AZAM_Miejscowosc;AZAM_Kraj;AZAM_Wojewodztwo;"
        "AZAM_Poczta;AZAM_Powiat;AZAM_GminaDzielnica",
        QVariantList{street.hasMatch() ? street.captured(1) : address.Adres, street.captured(2), street.captured(3),
                     address.KodPocztowy, address.Miejscowosc,
                     number("SELECT Idn FROM Kraje WHERE ? IN (NAZWA, NAZWA_2, idn_kraju)", address.KrajNazwa),
                     number("SELECT idn FROM wojewodztwa WHERE nazwa = ?", address.WojewodztwoNazwa), "", 0, 0});
}

static void TakeContacts(const QList<TVCardContact> &contacts, TShellEHR &person)
{
    constexpr int nationalNumber = 9; // digits
    const auto essence = [](const TVCardContact &contact) {
        return contact.Medium >= TVCardContact::Mail ? contact.Address.toLower()
                                                     : DigitsOnly(contact.Address).right(nationalNumber);
    };
    QStringList known;
    for (const TVCardContact &contact : ContactsOf(person))
        known += essence(contact);
    for (const TVCardContact &contact : contacts) {
        if (known.contains(essence(contact)))
            continue;
        known += essence(contact);
        person.Kontakty.Append();
        person.Kontakty.GetDataSet()->SetFieldValues(
            "typ_medium;adres;kontrGUID",
            QVariantList{int(contact.Medium), contact.Address, contact.Private ? "" : person["kontrGUID"]->AsString()});
        person.Kontakty.Post();
    }
}

void VCardToPerson(const TVCardRec &card, TShellEHR &person)
{
    const TIdentPersn &who = card.Person;
    const bool logsIn = person["user_type"]->AsInteger() != 0;
    const std::pair<const char *, QString> texts[]{
        {"Nazwisko", TShellEHR::SurnamesInCapitals() ? who.Nazwisko.toUpper() : who.Nazwisko},
        {"Imie1", who.Imie1},
        {"Imie2", who.Imie2},
        {"idnuser", logsIn ? QString() : who.IdnUser},
        {"tytul", who.Tytul},
        {"firma", who.Firma},
        {"nazwa_dzialu", who.NazwaDzialu},
        {"stanowisko", who.Stanowisko}};
    person.EditIfNeeded();
    const int sex = person["plec"]->AsInteger(), byName = SexByName(who.Imie1, person["Imie1"]->AsString(), sex);
    for (const auto &[field, text] : texts)
        if (!text.isEmpty())
            person[field]->SetValue(text);
    person["plec"]->SetValue(who.Plec.value_or(byName));
    if (person.FindField("DataUrodzenia")) {
        if (who.DataUrodzenia.isValid())
            person["DataUrodzenia"]->SetValue(who.DataUrodzenia);
        if (!card.Note.isEmpty())
            person["uwagi_poufne"]->SetValue(card.Note);
        TakeHomeAddress(card.HomeAddress, person);
    }
    TakeContacts(card.Contacts, person);
}
