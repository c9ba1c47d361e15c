#pragma once

#include "framework/data/TLookupSql.h"

struct TKindKey;

// The small dictionaries by which events are classified. Their windows are among the PlainDictionaries.

namespace Lookups {

extern const TLookupSql CommisionStatuses, CommisionPriorities, CommisionSources;
/// The types of that kind and sub-kind; all types when it has none of its own.
TLookupSql CommisionTypes(TKindKey kind);

} // namespace Lookups

/// Empty for a number that is not there.
QString CommisionStatusName(int status);
QString CommisionPriorityName(int priority);
