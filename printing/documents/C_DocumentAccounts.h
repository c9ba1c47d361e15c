#pragma once

#include <QString>

struct TPrintedDocument;

/// Where the customer is to pay: the account chosen on the document, the one kept for him, else those that the company
/// prints. Asked once for each printout, as the user may have to choose.
QString BankAccountsOf(const TPrintedDocument &document);
/// The first account number of such a text, without blanks, as files have it. Empty without one.
QString FirstAccountNumber(const QString &accounts);
/// In groups, as people read it.
QString AccountNumberText(const QString &account);
