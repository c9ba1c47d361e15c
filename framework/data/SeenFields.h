#pragma once

#include <QStringList>

class TField;

/// Whether people may be shown the field, also one that is hidden at the moment. Whatever goes through all fields of a
/// dataset for them asks here: viewers, the clipboard, exports, sums, lists of what to sort by or search in.
bool MayBeSeen(const TField &field);
/// Its values are not for this user: unlike a technical column it does not even travel with a copied row.
bool IsNeverVisible(const TField &field);
/// All that somebody needs to be shown its values.
QStringList RightsToSee(const TField &field);
