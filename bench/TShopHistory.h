#pragma once

#include "framework/data/SqlWork.h"

/// The company of SqlWork has settled at least so many work-execution cards before, ten times each.
inline void NeedShopHistory(int cards)
{
    if (SqlWork->GetIntegerValue("SELECT COUNT(*) FROM pr_krng WHERE NrWewn LIKE 'H%'") >= cards)
        return;
    const TSqlText numbers = "(SELECT seq AS nr, CONCAT('{', MD5(seq), '}') AS card, CONCAT('{', MD5(-seq), '}') AS "
                             "position FROM seq_1_to_1000000 WHERE seq <= " +
                             TSqlText("?", cards) + ") n";
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL("INSERT INTO pr_krng (GUID, NrWewn, PodZlecGUID, AreaGUID, DataWyst, `Status`, TypKarty, divGUID) "
                     "SELECT card, CONCAT('H', nr), CONCAT('{', MD5(nr DIV 20), '}'), "
                     "'{40000000-0000-4000-8000-000000000011}', NOW() - INTERVAL nr MINUTE, 2, 'D', 'W-1' FROM " +
                     numbers);
    SqlWork->ExecSQL("INSERT INTO pr_krpo (GUID, krngGUID, PodzlecGUID, TobGUID, AreaGUID, `Status`, Seria, SeriaDone, "
                     "TimeCaps, TimeDone, Progress) SELECT position, card, CONCAT('{', MD5(nr DIV 20), '}'), position, "
                     "'{40000000-0000-4000-8000-000000000011}', 2, 10, 10, 5, 5, 1 FROM " +
                     numbers);
    SqlWork->ExecSQL("INSERT INTO pr_krpo_r (krngGUID, krpoGUID, logtype, DateDone, Seria, SeriaDone, TimeDone) "
                     "SELECT card, position, 'ROZLICZENIE', NOW() - INTERVAL nr MINUTE, 10, 1, 0.5 FROM " +
                     numbers + " JOIN seq_1_to_10");
    save.Commit();
    SqlWork->ExecSQL("ANALYZE TABLE pr_krng, pr_krpo, pr_krpo_r");
}
