#pragma once

#include <QString>

// Every workstation can change the company's settings. So a program that they name starts only where somebody has said
// once that it may.

/// Asks unless that was done; raises EAbort when the answer is no.
void RequireTrust(const QString &program);
/// Keeps the answer among the workstation's own settings.
void TrustProgram(const QString &program);
