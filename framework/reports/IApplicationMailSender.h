#pragma once

#include <QStringList>

enum TSendMode {
    smOneLetter,
    smBlindCopies, // one letter, whose recipients do not see each other
    smEachHisOwn   // with his own salutation in the place of "[Szanowny_Pan]"; with copies it is one blind letter
};

/// A message that the program wants sent: what it says, to whom, from whom, and what the user is asked first.
struct TMail
{
    QString Subject, Body;
    QStringList Attachments; // paths
    QStringList To, Cc, Bcc; // one address each
    TSendMode SendMode = smOneLetter;

    /// The records whose addresses are offered as recipients: "K" contractors, "F" for their invoices, "G" persons or
    /// groups, "A" events.
    QString AddressSourceKind;
    QStringList AddressSources;
    bool ChooseRecipients = false, EditMessage = false;

    /// Without a key it is one of the user's accounts, or of the company's alone.
    QString AccountKey;
    bool FromCompany = false;
    /// Letters of a series share the account that is chosen for the first.
    QString *AccountOfSeries = nullptr;

    /// Goes from the account for electronic invoices, without the footer, and leaves a copy where the company wants.
    bool EInvoice = false;
    /// The company's own blind copies go with it.
    bool BlindCopiesAllowed = true;
    bool NoReadReceipt = false, ServerReceipt = false;
    /// The header in the contact log under which each letter is noted.
    QString LogSource;
};

/// Sends what the program has made by mail. Commands that mail are hidden while there is none.
class IApplicationMailSender
{
public:
    virtual ~IApplicationMailSender() = default;
    /// Asks what the message wants asked, and what it lacks. A letter that fails stands on the screen with the reason,
    /// to be mended and sent again. False when the user gave up.
    virtual bool SendDirect(TMail mail) = 0;
    /// Without any window but that of its progress; what fails raises.
    virtual void SendDirectPlain(TMail mail) = 0;

    /// The user sees the message first.
    bool SendInteractive(TMail mail)
    {
        mail.EditMessage = true;
        return SendDirect(std::move(mail));
    }
};

extern IApplicationMailSender *ApplicationMailSender;
