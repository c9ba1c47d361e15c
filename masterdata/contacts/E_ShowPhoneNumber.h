#pragma once

#include <QString>

/// Where the user wants to go on to.
enum TPhoneDialogResult { pdClosed, pdTickets, pdContractor };

/// A number in large figures, to be dialled by hand or by the workstation. The contractor's key may be empty.
TPhoneDialogResult ShowPhoneNumberDialog(const QString &contractorGUID, const QString &number,
                                         const QString &description);
