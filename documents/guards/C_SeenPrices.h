#pragma once

#include "documents/kinds/C_DocKinds.h"

/// The user may know what goods cost the company.
bool SeesCosts();
/// Who may not is shown the amounts only of documents for customers, unless it is his job to type them.
bool SeesPricesOf(const TDocKindRec &kind);
/// Those of the groups whose totals he may see, where a list is about totals and nothing else.
TDocGroups GroupsWithSeenTotals(TDocGroups groups);
