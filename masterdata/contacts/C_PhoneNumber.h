#pragma once

#include <QString>

class QUrl;

/// `kontakty.typ_medium`.
enum TMedium { mdTelefon, mdFaks, mdKomorka, mdEmail, mdWWW, mdWewnetrzny };

bool IsTelephone(int medium);

/// A telephone number in its parts, however it was written: "(0-58) 123-45-67 w. 12", "0049 30 1234567".
struct TPimAddrFmt
{
    /// Without a country it is a Polish one, and without an area a local one.
    static TPimAddrFmt ParseFull(const QString &text);

    /// Not so a short number, two numbers, or one with remarks.
    bool IsReadable() const { return !Subscriber.isEmpty(); }
    /// "+48581234567"
    QString Number() const { return '+' + Country + Area + Subscriber; }

    QString Country, Area, Subscriber, Extension;
    bool LandlineStyle = false;
};

/// As `kontakty` keeps it: "+48581234567w12". What is no telephone number stays as it was typed.
QString StoredAddress(const QString &typed, int medium);
/// As people read it: "+48 58 123 45 67 wew.12", "+48 601 234 567". The server's PIM_PhoneNumber writes the same.
QString ShownAddress(const QString &stored, int medium);

/// Has the workstation's telephone program call; without a number it only comes up.
bool DialNumber(const QString &number);
/// Shows it in large figures, to be dialled by hand or noted; from there the user goes on to the contractor, if any.
void ShowPhoneNumber(const QString &contractor, const QString &number, const QString &whose);
/// Only http and https are opened, never a file or a program; an address without a scheme is taken for the former.
bool OpenWebAddress(const QString &address);
/// A new message in the workstation's mail program.
bool OpenMailTo(const QString &address);
/// Hands a link to the desktop, and tells the user when that has no program for it.
bool OpenLink(const QUrl &link);
