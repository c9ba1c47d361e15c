#pragma once

#include <QString>

/// The offers for goods, those of a contractor, or his for these goods. True when the user closed with OK.
bool ShowOfertyDlg(const QString &goods, const QString &contractor);
