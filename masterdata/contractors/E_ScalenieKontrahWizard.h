#pragma once

#include <QString>

/// Replaces a contractor, wherever he stands, by another with the same tax number, and puts him into the recycle bin.
/// Gives the key of that other one; empty when nothing was merged.
QString ScalKontrahExecute(const QString &guid, const QString &nip);
