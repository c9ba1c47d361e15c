#include "C_MMZbiorcza.h"

#include "documents/engine/C_NgPo.h"
#include "documents/kinds/C_DocKinds.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"

namespace {

class TMMZbiorczaZPlanProd : public IDocumentSource
{
public:
    explicit TMMZbiorczaZPlanProd(const TSqlText &products) : FProducts(products) {}

    bool FillDocument(TOpenMode, TINgPoCOM &document) override
    {
        TShlPo &position = *document.GetPoShell();
        for (const auto product = SqlWork->OpenQuery(FProducts); !product->Eof(); product->Next()) {
            position.Append();
            for (const char *const taken : {"idntowr", "jednostka", "ilosc"})
                position.Set(taken, (*product)[taken]->Value());
            position.Post();
        }
        return true;
    }

private:
    const TSqlText FProducts;
};

} // namespace

bool TransferPlannedProducts(const QString &plan)
{
    const TSqlText received("FROM planprodpo P JOIN zmpo O ON O.GUID = P.GuidZleceniaPo WHERE P.idnNG = ? AND "
                            "O.zrealizowano > 0 AND P.domagazynu > 0 AND P.domagazynu <> O.idnmagazyn",
                            plan);
    TFlatCDSShell ways("SELECT S.*, Z.Opis AS Skad, D.Opis AS Dokad FROM (SELECT P.domagazynu, O.idnmagazyn, "
                       "COUNT(DISTINCT P.idnTowr) AS IlePozycji " +
                       received +
                       " GROUP BY O.idnmagazyn, P.domagazynu) S JOIN Magazyny Z ON Z.IdnMagazynu = S.idnmagazyn JOIN "
                       "Magazyny D ON D.IdnMagazynu = S.domagazynu ORDER BY D.Opis, Z.Opis");
    ways.KeyFieldName = "domagazynu";
    ways.FieldDefs() = {Col("Skad", "Z magazynu", 30), Col("Dokad", "Do magazynu", 30), Col("IlePozycji", "Pozycji", 8)};
    ways.Reopen();
    if (!ways.HasRecords()) {
        DBScreenApp->ShowInfo("Żaden przyjęty wyrób z tego planu nie czeka na przesunięcie do innego magazynu.");
        return false;
    }
    if (!EDBChoiceExecute("Wystaw MM-ke z zamowień na dzień (magazyn)", ways, {.Size = QSize(640, 320)}))
        return false;
    const QVariant from = ways["idnmagazyn"]->Value(), to = ways["domagazynu"]->Value();
    TMMZbiorczaZPlanProd products(
        TSqlText("SELECT P.idnTowr AS idntowr, P.jednostka, SUM(LEAST(P.ilosc, O.zrealizowano)) AS ilosc ") + received +
        TSqlText(" AND O.idnmagazyn = ? AND P.domagazynu = ? GROUP BY P.idnTowr ORDER BY P.towrsymb", from, to));
    return IssueDocument({.Kind = dkMM, .SourceWarehouse = from.toInt(), .TargetWarehouse = to.toInt()}, products);
}
