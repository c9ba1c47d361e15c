#pragma once

class TPersistentDataSetBrowseShell;

/// What the rows of the caller's shell are: operations, or objects of a construction.
enum TRevisionMode { rmTechnology, rmConstruction };

/// Records a revision, a deviation or another change: what the user ticks is archived, and then gets the kind and the
/// number of the change and a higher version. True when it was recorded.
bool ExecuteRevisionWizard(TPersistentDataSetBrowseShell &shell, TRevisionMode mode);
