#pragma once

#include "C_MailAccounts.h"
#include "framework/reports/IApplicationMailSender.h"

/// Makes letters of a message as the company wants them, with its footer and copies, and sends them from one account.
class TMailSenderServer
{
public:
    /// The files are read now; one that is missing raises.
    TMailSenderServer(const TMailAccount &account, const TMail &mail);

    /// With the progress window, which can abort it. What fails raises.
    void SendMail(const TLetter &letter);
    /// From the account, with the files, and yet to nobody.
    const TLetter &Blank() const { return FBlank; }
    /// What went wrong with the copies of letters that have been sent.
    const QStringList &Warnings() const { return FWarnings; }
    /// The user wanted a copy for himself and has no address.
    bool MissedOwnAddress() const { return FMissedOwnAddress; }

private:
    void Deliver(const TLetter &letter) const;
    void KeepInvoices();
    void CopyToSender(const TLetter &letter, const QString &address);

    const TSmtpServer FServer;
    const bool FEInvoice, FBlindCopiesAllowed;
    TLetter FBlank;
    QStringList FWarnings;
    bool FMissedOwnAddress = false;
};

/// With what the company adds to every letter: its footer, and its blind copy unless the letter has others.
TLetter WithCompanyAdditions(TLetter letter, bool eInvoice, bool blindCopiesAllowed);
