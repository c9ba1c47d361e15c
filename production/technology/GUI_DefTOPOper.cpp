#include "C_DefTOPOper.h"
#include "framework/editors/TEData.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/organisation/C_LabourRates.h"
#include "platform/forms/TDataSetModel.h"
#include "production/construction/D_TOB.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCDefTOPOper : public TFDBChild
{
public:
    explicit TFDBCDefTOPOper(TShellDefTOPOper &list) : TFDBChild("FDBCDefTOPOper", siDefTOPOper, &list)
    {
        FGL()->OnGetCellParams = [&list](TCellParams &cell) {
            if (list["deleted"]->AsInteger() > 0)
                cell.Color = Qt::red;
        };
    }
};

class TEDefTOPOper : public TEData
{
public:
    TEDefTOPOper() : TEData("EDefTOPOper") { SetDisplayField("towrsymb"); }

protected:
    void Describe(TEditorPages &pages) override
    {
        const auto check = [](const char *field, const char *caption) { return Field(field, caption).As(ekCheck); };
        pages.Page("Definicje operacji technologicznej Ng", Field("towrsymb", "Symbol: ").Width(16),
                   Field("opis", "Opis: ").Wide(),
                   Lookup("Top_oper_def_type", "Typ def. oper.:", Lookups::Dictionary("TOP_OPER_DEF_TYPE")).Width(24),
                   Lookup("areaGUID", "Miejsce:", Lookups::WorkCentres).Width(24),
                   Lookup("Res_Type", "Typ zasobu:", Lookups::Dictionary("RESOURCE_TYPE")).Width(24),
                   Group{"Norma",
                         Row{Field("Ilosc", "Ilość:").Width(12).Hint("Ile jednostek na jedną jednostkę produkcyjną"),
                             Lookup("jednostka", "Jednostka:", Lookups::Units).Width(10),
                             Lookup("pr_jednostka_in", "Jednostka prod.:", Lookups::Units).Width(10)},
                         Field("TPZ", "TPZ:").Width(12).Hint("Czas przygotowawczo-zakończeniowy"),
                         Row{Lookup("UnitPrice_Rate", "Stawka:", Lookups::LabourRates).Width(24),
                             Field("cena_kalulacyjna", "Cena:").Width(12)}},
                   Row{check("IsTop", "TOP"), check("pr_podtyp_oper", "Zbiorcza"), check("deleted", "Nieaktywna")});
    }
};

} // namespace

static TAreaPlaces OperationDefinitionPlaces([](TAreaPlaces &places) {
    places.Add({.SysId = siDefTOPOper,
                .Caption = "Definicje operacji technologicznej",
                .Icon = "view-list-details",
                .Right = TechnologyRight,
                .Menu = amProdukcja,
                .Turn = 22,
                .List = ListOf<TFDBCDefTOPOper, TShellDefTOPOper>(),
                .Card = CardOf<TEDefTOPOper, TShellEDefTOPOperPo>(),
                .CanDelete = true,
                .Names = {"SELECT CONCAT_WS(' ', towrsymb, opis) FROM rcpo WHERE GUID = ?"},
                .SearchFields = "towrsymb;Opis"});
});
