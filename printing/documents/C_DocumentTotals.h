#pragma once

#include <QHash>
#include <QString>

struct TPrintedDocument;

/// What a document says in its header and what its positions come to must agree; otherwise the user decides whether it
/// is printed.
bool VerifyDocumentTotals(const QString &document);

/// What the contractor owes from before the document, and with it, and his last payment: by the names of templates.
QHash<QString, QString> LoadContractorBalance(const TPrintedDocument &document);
