#pragma once

#include "C_MailAccounts.h"
#include "C_MailTexts.h"
#include "masterdata/contacts/FR_Email.h"

class TMailSenderServer;

/// The way of one message: its account, its recipients, the user's last word, and its letters.
class TMAIL_GUI_Manager
{
public:
    explicit TMAIL_GUI_Manager(TMail mail);

    // See IApplicationMailSender.
    bool SendDirect();
    void SendDirectPlain();

private:
    void LoadAddresses();
    bool ChooseSenderAccount();
    /// Adds those that the user ticks.
    bool ChooseRecipients(QStringList &recipients);
    bool EditMessage(const QString &failure);

    /// What went wrong; empty when all letters have gone. Those who have got theirs are recipients no longer.
    QString Send();
    void SendOneLetter(TMailSenderServer &post);
    QString SendEachHisOwn(TMailSenderServer &post);
    TLetter LetterFor(const TMailSenderServer &post, const QString &address) const;
    void LogSentMail(const QString &address, const QString &failure) const;
    void TellOfCopies();

    TMail FMail;
    TMailAccounts FAccounts; // the one in use first
    TEmailAddresses FOffered;
    QHash<QString, TAddressee> FAddressees; // by address
    QStringList FWarnings;
    bool FMissedOwnAddress = false, FMayHaveGone = false;
};
