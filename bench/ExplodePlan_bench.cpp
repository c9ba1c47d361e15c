#include "TBench.h"
#include "TBenchCompany.h"
#include "documents/orders/C_PW_RW.h"

namespace {

/// A plan of so many products. Each has a half-product, that has one too, and so on: recipes five levels deep, with
/// four materials on each.
class TPlan
{
public:
    explicit TPlan(int products)
    {
        const char *const levels = "(SELECT p.seq AS product, l.seq AS level FROM seq_1_to_500 p JOIN seq_1_to_5 l) n";
        SqlWork->ExecSQL(
            "INSERT INTO TowrNg (GUID, symbol, Nazwa) SELECT CONCAT('b', product, '-', level), CONCAT('B', "
            "product, '-', level), 'Wyrób' FROM " +
            TSqlText(levels));
        SqlWork->ExecSQL("INSERT INTO rcng (GUID, nazwa) SELECT CONCAT('b', product, '-', level), 'Wyrób' FROM " +
                         TSqlText(levels));
        SqlWork->ExecSQL(
            "INSERT INTO rcpo (GUID, idnNG, przychod, priorytet, IdnTowr, Ilosc, Magazyn) SELECT CONCAT('b', "
            "product, '-', level), CONCAT('b', product, '-', level), 1, -1, CONCAT('b', product, '-', level), "
            "2, 1 FROM " +
            TSqlText(levels));
        SqlWork->ExecSQL(
            "INSERT INTO rcpo (GUID, idnNG, lp, IdnTowr, Ilosc, idnng_merge, Magazyn) SELECT CONCAT('c', "
            "product, '-', level), CONCAT('b', product, '-', level), 1, CONCAT('b', product, '-', level + 1), "
            "3, CONCAT('b', product, '-', level + 1), 1 FROM " +
            TSqlText(levels) + " WHERE level < 5");
        SqlWork->ExecSQL(
            "INSERT INTO rcpo (GUID, idnNG, lp, IdnTowr, Ilosc, Magazyn) SELECT CONCAT('d', n.product, '-', "
            "n.level, '-', m.nr), CONCAT('b', n.product, '-', n.level), m.nr + 1, m.GUID, 4, 1 FROM " +
            TSqlText(levels) +
            " JOIN (SELECT GUID, ROW_NUMBER() OVER (ORDER BY GUID) AS nr FROM TowrNg WHERE usluga = 0 "
            "AND symbol LIKE 'PRK%' LIMIT 4) m");
        FWanted = SqlWork->OpenClientDataSet({"SELECT GUID AS idnTowr, 10 AS ilosc, GUID AS RecepturaGUID FROM TowrNg "
                                              "WHERE symbol LIKE 'B%-1' AND GUID LIKE 'b%-1' "
                                              "ORDER BY idn LIMIT ?",
                                              products});
    }

    double Explode()
    {
        return Milliseconds([this] {
            TShellPW_RW needs;
            if (!needs.FromDataSet(*FWanted))
                throw EError("Nothing is needed.");
        });
    }
    double RoundTrips()
    {
        const auto sent = [] {
            return SqlWork->GetRowValues("SHOW SESSION STATUS LIKE 'Questions'").value(1).toString().toDouble();
        };
        const double before = sent();
        Explode();
        return sent() - before - 1;
    }

private:
    TBenchCompany FConnection{SmallBenchParams()};
    TSaveScope FUnsaved{FConnection};
    std::unique_ptr<TClientDataSet> FWanted;
};

const TBench RoundTrips(
    "exploding 500 products with recipes five levels deep against 5 products, round trips", 1,
    [] { return TPlan(500).RoundTrips(); }, [] { return TPlan(5).RoundTrips(); });

const TBench Exploding(
    "exploding 500 products with recipes five levels deep against ten times 50, ms", 1.5,
    [] { return TPlan(500).Explode(); }, [] { return 10 * TPlan(50).Explode(); });

} // namespace
