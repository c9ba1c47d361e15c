#pragma once

#include "framework/reports/IApplicationMailSender.h"
#include "platform/mail/Smtp.h"

/// A mailbox that letters go out from. The server's administrator sets them up.
struct TMailAccount
{
    QString Key, Address;
    QString Sender; // as recipients read it
    bool OfCompany = false, ForInvoices = false;
    TSmtpServer Server; // without its password
};
using TMailAccounts = QList<TMailAccount>;

inline constexpr char NoSenderFound[] = "Nie odnaleziony nadawca poczty\nProsimy sprawdzić konfigurację programu";

/// The accounts that the user may send this message from, the fittest first: his own, his groups', the company's.
TMailAccounts MailAccountsFor(const TMail &mail);
/// With its password.
TSmtpServer ServerOf(const TMailAccount &account);
