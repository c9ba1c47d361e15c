#pragma once

#include "C_PimAdr.h"
#include "platform/forms/Form.h"

/// The contacts on a card: a table to type them into, with all that can be done with them.
///
///     pages.Page("&Kontakty", ContactsForm(FRecord.Kontakty));
TFormElement ContactsForm(TShellEPimExt &contacts);

/// The editor of contacts on its own; true when the user ended it with OK, which saves them.
bool EditContacts(TOwnerKind kind, const QString &ownerGUID, const QString &mediumGUID = {},
                  const QString &recordMode = {});
