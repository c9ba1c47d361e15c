#pragma once

#include <QString>

constexpr int ClosedDocumentStatus = 3, CancelledDocumentStatus = 4;

// The two statuses of a saved document ("opng") or order ("zmng"). True when one has been changed.

/// Not that of a document which the user may only look at, even when he prints or mails it.
bool SetDocumentStatus(const QString &guid, int status, const QString &table = "opng");
/// The user chooses it among those of the kind. Not everybody opens again what is closed.
bool ChooseDocumentStatus(const QString &guid, int kind, const QString &table = "opng");

/// Where it is on its way through the office; without a status the user chooses. It is logged under the place's number.
bool ChangeCirculationStatus(const QString &guid, int placeId, bool isOrder, int status = -1);
