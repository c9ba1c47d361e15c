#pragma once

#include "platform/forms/Form.h"

/// Has a field propose what was typed into it before, by anybody. Each field of the program has numbers of its own,
/// that of its place and one within the place:
///
///     Remembered(Field("opis", "Opis:"), siSprzedaz, kind).Wide()
TFormElement Remembered(TFormElement field, int sysId, int subId);
