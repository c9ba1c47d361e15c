#pragma once

#include <QStringList>
#include <QVariant>

struct TPrintedDocument;

// What templates of documents may ask for. VARIABLES.md beside this file tells people who write them.

/// The value stays when documents do not know the name, or have nothing to say about it now.
void GetDocumentVariable(const TPrintedDocument &document, const QString &name, QVariant &value);
QStringList DocumentVariables();
