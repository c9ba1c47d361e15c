#pragma once

#include <QDate>
#include <QStringList>

#include <optional>

struct TIdentPersn
{
    QString Nazwisko, Imie1, Imie2, IdnUser, Tytul, Firma, NazwaDzialu, Stanowisko;
    std::optional<int> Plec; // 0 a woman, 1 a man
    QDate DataUrodzenia;

    bool operator==(const TIdentPersn &) const = default;
};

struct TADRRec
{
    QString PoBox;
    QString Adres; // the street with its numbers
    QString Miejscowosc, WojewodztwoNazwa, KodPocztowy, KrajNazwa;

    bool IsEmpty() const { return *this == TADRRec(); }
    bool operator==(const TADRRec &) const = default;
};

/// A number or an address by which somebody is reached.
struct TVCardContact
{
    enum TMedium { Telephone, Fax, Mobile, Mail, Web }; // as contacts are stored

    TMedium Medium;
    QString Address;
    bool Private = false;

    bool operator==(const TVCardContact &) const = default;
};

/// A person's visiting card. What it does not tell is empty.
struct TVCardRec
{
    TIdentPersn Person;
    QString Note;
    TADRRec HomeAddress, WorkAddress;
    QList<TVCardContact> Contacts; // the preferred ones first

    bool operator==(const TVCardRec &) const = default;
};

/// In version 2.1, which every address book reads.
QByteArray WriteVCard(const TVCardRec &card);
/// The first card of a text in version 2.1, 3 or 4; none when the text is no vCard. Unreadable values raise.
std::optional<TVCardRec> ReadVCard(const QByteArray &text);

// Both raise when the file fails them.
void SaveVCardToFile(const TVCardRec &card, const QString &fileName);
std::optional<TVCardRec> LoadVCardFromFile(const QString &fileName);
