#pragma once

#include <QString>

#include "framework/props/TSetting.h"

class TDataSet;
class TField;

/// Internal numbers, also those that events take from their documents.
inline const TSetting<bool> InternalNumberInCapitals("OPNGINFOPATH", "Nr_wewn_tylko_duze_litery", false);

/// "Rozliczenie dok.ST FV Nr:'FV/00034/2026' (Wielbud sp. z o.o.)"
QString SettleDialogCaption(const TDataSet &header);

// For OnGetText
/// The text of "kontrupowaznienie".
void AuthorisationText(TField *field, QString &text, bool display);
