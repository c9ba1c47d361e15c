#pragma once

#include "platform/data/TSqlText.h"

/// The keys of the user and of the groups that he is in, to stand in the brackets of an IN condition. Told by name, the
/// server sees how few of all links are his, and reads those first; it cannot know that of a join. They are as his
/// rights are: read anew with them.
TSqlText OwnGroups();
