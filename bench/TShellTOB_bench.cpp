#include "TBenchTree.h"
#include "production/construction/C_TOB.h"

namespace {

// The worst case: it is the root's quantity that has changed, and with it every object and every operation.
const TBench Recalculating(
    "recalculating a tree of 5,000 objects with 20,000 operations, ms", 2,
    [] {
        const TBenchTree tree;
        SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = 7 WHERE Case_GUID = ? AND Def_Obj = 8", tree.Case});
        return Milliseconds([&] { RecalcAfterEdit(tree.Case); });
    },
    [] {
        const TBenchTree tree;
        return Milliseconds([&] {
            SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc_Seria = Ilosc_Seria * 7 WHERE Case_GUID = ?", tree.Case});
            SqlWork->ExecSQL({"UPDATE zmpo SET pr_ilosc_seria = pr_ilosc_seria * 7 WHERE idnNG = ?", tree.Case});
        });
    });

const TBench Opening(
    "opening a tree of 5,000 objects, ms", 3,
    [] {
        const TBenchTree tree;
        TShellTOB_ objects(tvTechnology);
        return Milliseconds([&] { objects.ShowCase(tree.Case); });
    },
    [] {
        TBenchTree tree;
        return Milliseconds([&] { tree.Connection.Select({"SELECT * FROM pr_tob WHERE Case_GUID = ?", tree.Case}); });
    });

} // namespace
