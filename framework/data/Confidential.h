#pragma once

#include "platform/data/TField.h"

// The log of a record is read by all who see the record. Of a confidential field it tells that it was changed, but
// neither from what nor to what.

inline void MarkConfidential(TField &field)
{
    field.setProperty("Confidential", true);
}

inline bool IsConfidential(const TField &field)
{
    return field.property("Confidential").toBool();
}

/// For values that do not need the same rights in every record: these are told only to who has all of them, here and in
/// the log.
inline void ProtectValue(TField &field, const QStringList &rights)
{
    field.setProperty("RightsOfValue", rights);
}

inline QStringList RightsOfValue(const TField &field)
{
    return field.property("RightsOfValue").toStringList();
}
