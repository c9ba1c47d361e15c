#pragma once

#include <QVariantList>

constexpr int RealisedDocumentStatus = 2, ClosedDocumentStatus = 3, CancelledDocumentStatus = 4;

// The two statuses of saved documents ("opng") or orders ("zmng"). True when one has been changed.

/// The user may change each of them; he is told of the first that he may not.
bool MayChangeAll(const QVariantList &documents, const QString &table);
/// Not that of a document which the user may only look at, even when he prints or mails it.
bool SetDocumentStatus(const QString &guid, int status, const QString &table = "opng");
/// The user chooses it among those of the kind. Not everybody opens again what is closed. The keys of those changed.
QVariantList ChooseDocumentStatus(const QVariantList &documents, int kind, const QString &table = "opng");

/// Production may be making something for these customers' orders, which are about to be given up: the user decides.
bool ConfirmWorkInVain(const QVariantList &orders);

/// Where they are on their way through the office; without a status the user chooses. It is logged under the place's
/// number.
bool ChangeCirculationStatus(const QVariantList &documents, int placeId, bool isOrder, int status = -1);
