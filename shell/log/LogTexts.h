#pragma once

#include <QVariant>

class TField;

/// A value of a field for whoever reads the log years later: the name that a key stood for then, numbers and days as
/// they are written here.
QString LogText(const TField &field, const QVariant &value);
