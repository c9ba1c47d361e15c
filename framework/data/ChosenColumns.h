#pragma once

#include "Columns.h"

/// The column holds keys of these rows. What they no longer offer keeps its name.
TColumnDef ChosenFrom(TColumnDef column, const TLookupList &list);
