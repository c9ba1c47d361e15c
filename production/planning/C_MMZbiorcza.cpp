#include "C_MMZbiorcza.h"

#include "documents/engine/C_NgPo.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TSQLDataSet.h"

namespace {

class TMMZbiorczaZPlanProd : public IDocumentSource
{
public:
    TMMZbiorczaZPlanProd(const TSqlText &products, const TSqlText &transfers)
        : FProducts(products), FTransfers(transfers)
    {
    }

    bool FillDocument(TOpenMode, TINgPoCOM &document) override
    {
        MadeOfSame.Ask(FTransfers);
        TShlPo &position = *document.GetPoShell();
        for (const auto product = SqlWork->OpenQuery(FProducts); !product->Eof(); product->Next()) {
            position.Append();
            for (const char *const taken : {"idntowr", "jednostka", "ilosc", "GUID_ZmPo_MM"})
                position.Set(taken, (*product)[taken]->Value());
            position.Post();
        }
        return true;
    }

private:
    const TSqlText FProducts, FTransfers;
};

/// Received for the plan, but in another warehouse; without what earlier transfers have sent or, as long as they are
/// provisional, will send, there or elsewhere.
TSqlText WaitingProducts(const QString &plan)
{
    const TSqlText sent("SELECT SUM(M.ilosc) "
                        "FROM oppo M "
                        "WHERE M.rodzaj = ? AND M.idntowr = S.idntowr AND M.GUID_ZmPo_MM = S.GUID_ZmPo_MM",
                        dkMM);
    return "(SELECT S.*, LEAST(S.planned - IFNULL((" + sent + " AND M.domagazynu = S.domagazynu), 0), S.received - " +
           "IFNULL((" + sent +
           TSqlText("), 0)) AS ilosc FROM (SELECT O.GUID AS GUID_ZmPo_MM, O.idnmagazyn, O.zrealizowano AS received, "
                    "P.domagazynu, P.idnTowr AS idntowr, P.towrsymb, P.jednostka, SUM(P.ilosc) AS planned "
                    "FROM planprodpo P JOIN zmpo O ON O.GUID = P.GuidZleceniaPo WHERE P.idnNG = ? AND P.domagazynu > 0 "
                    "AND P.domagazynu <> O.idnmagazyn GROUP BY O.GUID, P.domagazynu) S HAVING ilosc > 0) W",
                    plan);
}

/// The transfers of what the plan wants there.
TSqlText TransfersOf(const QString &plan, const QVariant &to)
{
    return {"SELECT GROUP_CONCAT(DISTINCT N.nrdokmag ORDER BY N.nrdokmag SEPARATOR ', ') "
            "FROM planprodpo P "
            "STRAIGHT_JOIN oppo M ON M.idntowr = P.idnTowr AND M.GUID_ZmPo_MM = P.GuidZleceniaPo AND M.rodzaj = ? "
            "JOIN opng N ON N.GUID = M.idnoper AND N.deleted = 0 "
            "WHERE P.idnNG = ? AND P.domagazynu = ? AND P.GuidZleceniaPo <> ''",
            dkMM, plan, to};
}

} // namespace

bool TransferPlannedProducts(const QString &plan)
{
    if (!MayCreateDocument(dkMM))
        return false;
    TFlatCDSShell ways(
        "SELECT CONCAT(W.idnmagazyn, ' ', W.domagazynu) AS droga, W.domagazynu, W.idnmagazyn, "
        "Z.Opis AS Skad, D.Opis AS Dokad, COUNT(DISTINCT W.idntowr) AS IlePozycji "
        "FROM " +
        WaitingProducts(plan) +
        " JOIN Magazyny Z ON Z.IdnMagazynu = W.idnmagazyn JOIN Magazyny D ON D.IdnMagazynu = W.domagazynu "
        "GROUP BY W.idnmagazyn, W.domagazynu ORDER BY D.Opis, Z.Opis");
    ways.KeyFieldName = "droga";
    ways.FieldDefs() = {Col("Skad", "Z magazynu", 30), Col("Dokad", "Do magazynu", 30),
                        Col("IlePozycji", "Pozycji", 8)};
    ways.Reopen();
    if (!ways.HasRecords()) {
        DBScreenApp->ShowInfo("Żaden przyjęty wyrób z tego planu nie czeka na przesunięcie do innego magazynu.");
        return false;
    }
    if (!EDBChoiceExecute("Wystaw MM-ke z zamowień na dzień (magazyn)", ways, {.Size = QSize(640, 320)}))
        return false;
    const QVariant from = ways["idnmagazyn"]->Value(), to = ways["domagazynu"]->Value();
    TMMZbiorczaZPlanProd products(
        TSqlText("SELECT W.* FROM ") + WaitingProducts(plan) +
            TSqlText(" WHERE W.idnmagazyn = ? AND W.domagazynu = ? ORDER BY W.towrsymb", from, to),
        TransfersOf(plan, to));
    return IssueDocument({.Kind = dkMM, .SourceWarehouse = from.toInt(), .TargetWarehouse = to.toInt()}, products);
}
