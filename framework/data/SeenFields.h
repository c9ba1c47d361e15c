#pragma once

#include <QStringList>

class TField;

/// Whether people may be shown the field, also one that is hidden at the moment. Whatever goes through all fields of a
/// dataset for them asks here: viewers, the clipboard, exports, sums, lists of what to sort by or search in.
bool MayBeSeen(const TField &field);
/// The field's values are not for this user: unlike a technical column it does not even travel with a copied row.
bool IsNeverVisible(const TField &field);
/// For columns that have something to say only now and then. Hiding them meanwhile is no wish of the user's: his layout
/// keeps them as he wants them, and they come back.
void ShowWhileNeeded(TField &field, bool isNeeded);
/// The version of such columns: layouts kept before that day have them hidden, though nobody wanted it so.
inline constexpr char LayoutsKnowNeeds[] = "2026-12-28";
/// Whether he wants to see it, when it is needed.
bool IsWanted(const TField &field);
void SetWanted(TField &field, bool isWanted);
/// All that somebody needs to be shown its values.
QStringList RightsToSee(const TField &field);
