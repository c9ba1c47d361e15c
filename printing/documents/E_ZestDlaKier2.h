#pragma once

#include <QHash>
#include <QVariant>

/// What stands on the drivers' loading statement beside its goods, under the names that its template asks for. The
/// fields may stay empty for a pen, and however the window is closed, what was typed counts.
void EditDriversStatement(QHash<QString, QVariant> &values, const QString &vehicle);
