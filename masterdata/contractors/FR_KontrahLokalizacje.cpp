#include "E_Kontrahent.h"
#include "FR_KontrahDetail.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "masterdata/organisation/E_AreaGUIDLoc.h"

namespace {

class TFRKontrahLokalizacje : public TFRKontrahDetail
{
public:
    explicit TFRKontrahLokalizacje(TEKontrahent &card)
        : TFRKontrahDetail(
              card, "Lokalizacje",
              RowsOf(card,
                     "SELECT L.GUID, L.Symbol, (SELECT MIN(A.Adres) FROM geo_int_adr_link A "
                     "WHERE A.objGUID = L.GUID AND A.provisional = 0) AS Opis, L.GLN, L.info, L.param1, "
                     "L.param2, L.param3, L.param4, L.param5 FROM erp_area_nodes L "
                     "WHERE L.KontrGUID = ? AND L.`Type` = 'LOC' AND L.deleted = 0 ORDER BY L.Symbol",
                     "GUID",
                     {Col("Symbol", "Symbol", 14), Col("Opis", "Opis", 44), Col("GLN", "GLN", 14),
                      Col("info", "Info", 20), Col("param1", "Param 1", 8), Col("param2", "Param 2", 8),
                      Col("param3", "Param 3", 8), Col("param4", "Param 4", 8), Col("param5", "Param 5", 8)}))
    {
        AddCommand(vprNew, "Dodaj ...", [this] { Add(); });
        AddCommand(vptEdit, "Edytuj...", [this] {
            if (EditAreaLocation(ContractorKey(), Rows->KeyValueAsString()))
                Reload();
        });
        AddCommand(vptDelete, "Usuń...", [this] { Remove(); });
    }

private:
    void Add()
    {
        if (!Rows->HasRecords() && DBScreenApp->AskYesNo("Czy przepisać adres firmy do lokalizacji?")) {
            TSaveScope save(*SqlWork->GetConnection());
            SqlWork->ExecSQL({"CALL Uzupelnij_Addr_Dostawy(?, ?)", NewGUIDString(), ContractorKey()});
            save.Commit();
        } else {
            EditAreaLocation(ContractorKey());
        }
        Reload();
    }

    /// Documents that name it keep it.
    void Remove()
    {
        if (const QVariantList places = List->AskAboutChosen("Czy chcesz usunąć tę pozycję?"); !places.isEmpty())
            SqlWork->ExecSQL({"UPDATE erp_area_nodes SET deleted = 1 WHERE GUID IN (?)", places});
        Reload();
    }
};

} // namespace

TFRKontrahDetail *NewKontrahLocations(TEKontrahent &card)
{
    return new TFRKontrahLokalizacje(card);
}
