#include "TBenchTree.h"

namespace {

constexpr char Target[] = "{60000000-0000-4000-8000-000000000016}";

const TBench Cloning(
    "cloning a tree of 5,000 objects with 20,000 operations, ms", 3,
    [] {
        const TBenchTree tree;
        return Milliseconds([&] {
            for (const int step : {0, 10, 30, 80})
                SqlWork->ExecSQL(
                    {"CALL pr_Clone_TOB_Wizard(?, 2, ?, '', 0, -1, 1)", step, QString(step < 30 ? tree.Case : Target)});
        });
    },
    [] {
        const TBenchTree tree;
        return Milliseconds([&] {
            SqlWork->ExecSQL(
                {"INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Symbol, Nr_Poz, "
                 "Ilosc, Asortyment, ParamA, Atest_ID, wsp_mas, Wymiar_X) "
                 "SELECT UUID(), ParentGUID, ParentGUID_tech, ?, Def_Obj, Symbol, Nr_Poz, Ilosc, Asortyment, "
                 "ParamA, Atest_ID, wsp_mas, Wymiar_X FROM pr_tob WHERE Case_GUID = ?",
                 Target, tree.Case});
            SqlWork->ExecSQL(
                {"INSERT INTO zmpo (GUID, rodzaj, idnNG, TobGUID, pr_ilosc_mul, pr_ilosc_seria, ilosc, cenanet, "
                 "wartnet) SELECT UUID(), rodzaj, ?, TobGUID, pr_ilosc_mul, pr_ilosc_seria, ilosc, cenanet, "
                 "wartnet FROM zmpo WHERE idnNG = ?",
                 Target, tree.Case});
        });
    });

} // namespace
