#pragma once

#include <QList>
#include <QStringList>

/// One e-mail as it is handed to a server.
struct TLetter
{
    struct TFile
    {
        QString Name;
        QByteArray Content;
    };

    QString FromName, From;
    QStringList To, Cc, Bcc; // one address each
    QString Subject, Body;   // which may be a page of HTML
    QList<TFile> Files;
    bool AsksReadReceipt = false, AsksDeliveryReceipt = false;
};

/// A whole page, not a text that speaks of one.
bool IsHtmlPage(const QString &text);
/// The addresses in a typed text, where commas, semicolons or line ends stand between them.
QStringList SplitMailAddresses(const QString &text);
/// The bare address of "jan@firma.pl" or "Jan Kos <jan@firma.pl>". Raises for what is not exactly one address.
QByteArray BareMailAddress(const QString &address);
/// Everybody who gets the letter, each once.
QByteArrayList EnvelopeOf(const TLetter &letter);
/// Head and MIME parts, in seven bits. No text of the letter can add to its head.
QByteArray ComposeLetter(const TLetter &letter);
