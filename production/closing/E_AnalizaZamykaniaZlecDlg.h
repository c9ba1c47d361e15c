#pragma once

#include <QString>

/// Which sub-orders each department works on, and how far they are: to be closed there, or opened again. The sub-order
/// is the one whose Z01 is shown; the user may change it, and on OK the key is his. True when he left it with OK.
bool ExecuteAnalizaZamykaniaZlec(QString &caseGUID);

/// Closes or reopens many sub-orders at once, by the transfers that their departments have made. True when it was done.
enum TBulkClosing { bcClose, bcOpen };
bool ExecuteZamykanieNaPodsPW(TBulkClosing mode);
