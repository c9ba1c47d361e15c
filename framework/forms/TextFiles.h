#pragma once

#include <QString>

#include <functional>

class TFormDialog;

/// The text of a file in UTF-8, or in the code page of older Polish files. Raises when it cannot be read.
QString ReadTextFile(const QString &fileName);
/// Replaces the file as a whole; raises when it cannot be written.
void WriteTextFile(const QString &fileName, const QString &text);

/// Buttons that put the contents of a file into a dialog, and save them in one.
void AddFileButtons(TFormDialog &dialog, const std::function<QString()> &contents,
                    const std::function<void(const QString &text)> &setContents);
