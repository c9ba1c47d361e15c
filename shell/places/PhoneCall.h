#pragma once

#include <QString>

/// Calls somebody by the workstation's telephone program; with two numbers the user chooses. False when there was no
/// call, and the user knows why.
bool DialContact(const QString &phone, const QString &mobile);

/// What is dialled for a number as people write it: "(058) 123-45-67". Empty when it is none. The workstation's
/// settings say what comes before it.
QString NumberToDial(const QString &number, bool mobile);
