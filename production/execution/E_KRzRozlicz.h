#pragma once

#include "C_KRz.h"

/// Has the user settle pieces and hours on a card, or change its pool of hours. The key is the number of a card, or the
/// id of a card or of one position, as scanned. With ask he is asked for it, again after each, until he gives up; the
/// answer is false then. Else it is whether something was booked.
bool ShowKRzRozlicz(const QString &key, TKRzSign sign, TKRzLevel level, bool ask);

/// "Karta posiada status ...", or since when its department takes nothing more.
QString KRzStateText(bool closed, const QDate &lastDay, const QString &status);
