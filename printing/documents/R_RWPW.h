#pragma once

#include <QString>

/// An internal issue or receipt as the storeman signs it, outside of the scenarios: for companies that want it right
/// after each one. Mode 1 prints it at once, any other shows it first. Always false: nothing is counted as a printout.
bool PrintRWPW(const QString &document, int mode);
/// The company wants that, and the document is one.
bool WantsRWPW(int kind);
