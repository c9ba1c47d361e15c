#pragma once

#include <QStringList>

// Documents attached to a record of any table. Their place is told the record as a map of "Tabela" and "Klucz", and
// the files to attach as "Pliki".

/// The program has that place, and the user may open it.
bool CanSeeAttachments();
void ShowAttachments(const QString &table, const QString &key);
/// Without files the user chooses one.
void AttachFiles(const QString &table, const QString &key, const QStringList &files = {});
