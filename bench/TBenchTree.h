#pragma once

#include "TBench.h"
#include "TBenchCompany.h"

/// A sub-order of 5,000 objects with 20,000 operations: 50 drawings of 11 elements of 8 details. It is on the program's
/// connection for as long as this lives, and is never saved.
struct TBenchTree
{
    static constexpr char Case[] = "{60000000-0000-4000-8000-000000000007}";

    TBenchTree()
    {
        SqlWork->ExecSQL(
            {"INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Symbol, Nr_Poz, Ilosc, "
             "Asortyment, "
             "ParamA, Atest_ID, wsp_mas, Wymiar_X) "
             "SELECT CONCAT('{', MD5(nr), '}'), parent, parent, ?, kind, nr, IF(kind = 3, nr % 9, ''), 1 + nr % 3, "
             "IF(kind = 3, CONCAT('{42000000-0000-4000-8000-00000000010', 1 + nr % 6, '}'), ''), IF(kind = 3, "
             "'S355J2', ''), "
             "IF(kind = 3, '3.1', ''), 78.5, IF(kind = 3, nr / 1000, 0) "
             "FROM (SELECT nr, kind, IF(kind = 8, '', CONCAT('{', MD5(above), '}')) AS parent FROM ("
             "SELECT 5000 AS nr, 8 AS kind, 0 AS above UNION ALL "
             "SELECT seq - 1, CASE WHEN (seq - 1) % 100 = 0 THEN 1 WHEN (seq - 1) % 100 % 9 = 1 THEN 2 ELSE 3 END, "
             "CASE WHEN (seq - 1) % 100 = 0 THEN 5000 WHEN (seq - 1) % 100 % 9 = 1 THEN (seq - 1) DIV 100 * 100 "
             "ELSE seq - 1 - ((seq - 1) % 100 - 1) % 9 END FROM seq_1_to_5000) numbered) objects",
             Case});
        SqlWork->ExecSQL({"CALL pr_Recalc_TOB_After_Edit(?, '')", Case});
        SqlWork->ExecSQL(
            {"INSERT INTO zmpo (GUID, rodzaj, idnNG, TobGUID, pr_ilosc_mul, pr_ilosc_seria, ilosc, cenanet, wartnet) "
             "SELECT CONCAT('{', MD5(CONCAT(GUID, seq)), '}'), 73, Case_GUID, GUID, 1, Ilosc_Seria, Ilosc_Seria, 100, "
             "Ilosc_Seria * 100 FROM pr_tob JOIN seq_1_to_4 WHERE Case_GUID = ? AND Def_Obj <> 8",
             Case});
    }

    TBenchCompany Connection{SmallBenchParams()};
    TSaveScope Unsaved{Connection};
};
