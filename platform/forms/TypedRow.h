#pragma once

class TDataSetModel;

/// Whether the current row has been typed anew since somebody came to it. It stands wherever its values have put it,
/// and the program may have posted it by now; for whoever types it is the last one all the same.
bool IsJustTyped(const TDataSetModel &rows);
