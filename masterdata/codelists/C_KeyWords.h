#pragma once

#include <QString>

// Words that people attach to records, kept there as one text with ";" between them. The words known so far are the
// values of a dictionary.

/// True when the user has chosen some; then they stand in the text.
bool ChooseKeyWords(const QString &dictionary, const QString &caption, QString &keyWords);
/// The dictionary itself; it is made when it is missing.
bool EditKeyWords(const QString &dictionary, const QString &caption);
