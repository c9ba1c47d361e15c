#pragma once

#include <QStringList>

/// Has the user find events and tick some, or with multiple off find one. True for OK: their keys have been added then.
bool ExecuteCRMSearchDialog(QStringList &events, bool multiple = true);
