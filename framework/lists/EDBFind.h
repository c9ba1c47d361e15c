#pragma once

#include <QString>

class TDataSet;

/// Has the user find a row of the source by the first letters of a field, and copies one of its values into a field of
/// the target, which is edited then. False when he chose none.
bool EDBFindAndCopyField(TDataSet *target, TDataSet *source, const QString &targetField, const QString &text,
                         const QString &searchField, const QString &sourceField);
