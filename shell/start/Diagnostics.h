#pragma once

#include <QStringList>

// What the program says about itself to whoever helps.

/// "2026-12-26 07:15"
QString GetProgramDate();
/// "1.0 wersja z dnia: 2026-12-26 07:15"
QString GetProgramVersionText();
/// The one the company's database was made for.
QString GetCustomerName();

/// "MAIN", "SYSTEM", "SQL", "SCREEN" or "PRINTERS"; without a name all of them, each with its heading.
QString GetDiagnosticSection(const QString &name = {});

/// The whole desktop as a JPEG file in the folder of temporary files; its name.
QString TakeScreenshot();
