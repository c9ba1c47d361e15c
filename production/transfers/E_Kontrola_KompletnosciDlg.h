#pragma once

#include <QString>

/// What the completeness control begins with.
enum TCompletenessStart {
    csUsual,
    csTransfer // the registered transfers alone, at the one given
};

/// How far a sub-order has been made and handed on between departments. Without a sub-order the user chooses one; he
/// may change it, and on OK the key is his. True when he left it with OK.
bool ExecuteKontrola_Kompletnosci(QString &caseGUID, TCompletenessStart start = csUsual,
                                  const QString &transferGUID = {});
