#pragma once

#include <QString>

/// What the tax file wants to know beyond the header: why a supply is exempt, and of a new means of transport how much
/// it has been used. True when the user has changed it; it is written at once.
bool EditOpngJPK(const QString &document);
/// The document was never saved, and will not be.
void DropOpngJPK(const QString &document);
