#include "E_ResourcesWizard.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "masterdata/organisation/C_LabourRates.h"
#include "masterdata/organisation/C_Resources.h"
#include "masterdata/prices/C_SeenCosts.h"

namespace {

TDictionary Resources()
{
    return {.SysId = siResources,
            .Caption = "Zasoby produkcyjne",
            .Group = "Produkcja",
            .Icon = "view-resource-calendar",
            .Right = RatesRight,
            .Select = "SELECT R.*, IFNULL(T.DisplayValue, R.Res_Type) AS Typ FROM erp_resources R "
                      "LEFT JOIN v_resource_type T ON T.`Value` = R.Res_Type WHERE R.Deleted = 0",
            .Alias = "R",
            .Key = "GUID",
            .Order = "Res_Type;ShortName",
            .Columns = {Col("ShortName", "Nazwa", 44).Required(), Col("Typ", "Typ zasobu", 20).ReadOnly(),
                        Price("UnitPrice", "Kwota stawki").Needs(CostRights).ZeroAs(""),
                        Money("AddCost", "Koszt stały").Needs(CostRights).ZeroAs(""),
                        Money("Duty", "Obciążenie").Needs(CostRights).ZeroAs(""), Quantity("TPZ", "TPZ").ZeroAs(""),
                        Col("UnitPrice_Rate", "Stawka", 12).OnChange([](TField *rate) {
                            TakeAmountsOfRate(*rate, {"UnitPrice", "AddCost"});
                        }),
                        Col("TableName", "Nazwa tabeli", 16).ReadOnly().Hidden(), Unseen("Res_Type")},
            .Fields = [](TEEditRecord &card) {
                card.CanAppend = false; // a new one begins with the wizard
                const auto paid = [&card] {
                    return QStringList{"HR", "W"}.contains(card.DataSet()->FieldByName("Res_Type")->AsString());
                };
                return Form{Field("ShortName", "Nazwa:").Wide(), Field("TPZ", "TPZ: ").Width(10),
                            Field("UnitPrice", "Kwota stawki:").Width(12), Field("AddCost", "Koszt stały:").Width(12),
                            Field("Duty", "Obciążenie:").Width(12),
                            // Last, so that Enter leads the same way through those that have none.
                            Lookup("UnitPrice_Rate", "Stawka:", Lookups::LabourRates)
                                .Width(24)
                                .Visible(paid)
                                .Choose(card.FromPlace(siStawki, "UnitPrice_Rate", "Wybierz stawkę"))};
            }};
}

/// What work costs, by its code: operations and resources take their amounts from here.
TDictionary Rates()
{
    return {.SysId = siStawki,
            .Caption = "Stawki czynności",
            .Group = "Produkcja",
            .Icon = "view-financial-list",
            .Right = RatesRight,
            .Select = "SELECT S.*, J.Nazwa AS JednostkaStr FROM hr_unitprice_rate S "
                      "LEFT JOIN Jednostki J ON J.idn = S.Jednostka",
            .Alias = "S",
            .Key = "kod",
            .Order = "nazwa",
            .Columns = {Col("kod", "Kod stawki", 14).Required(), Col("nazwa", "Nazwa stawki", 40).Required(),
                        Price("kwota", "Kwota stawki").Needs(CostRights),
                        Price("KwotaDodana", "Kwota dodana stawki").Needs(CostRights).ZeroAs(""),
                        Col("JednostkaStr", "Jednostka", 10).ReadOnly(), Unseen("Jednostka")},
            .Fields = [](TEEditRecord &card) {
                // Others know the rate by its code.
                const auto isNew = [&card] {
                    return card.DataSet()->State() == dsInsert || card.DataSet()->UpdateStatus() == usInserted;
                };
                return Form{Field("kod", "Kod stawki:").Width(14).Required().Enabled(isNew),
                            Field("nazwa", "Nazwa stawki:").Wide().Required(),
                            Field("kwota", "Kwota stawki:").Width(12),
                            Field("KwotaDodana", "Kwota dodana stawki:").Width(12),
                            Lookup("Jednostka", "Jednostka:", Lookups::Units)
                                .Width(12)
                                .Choose(card.FromPlace(siJednostki, "Jednostka", "Wybierz jednostkę"))};
            }};
}

class TDBPlacesResources : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// A new one is chosen, or made, where its kind has its records; then it gets its rates.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode != omNew)
            return TDBPlaces::ModifyItem(key, mode, extra);
        if (!CheckOperation(roNew, GetLevel(), RatesRight))
            return false;
        const QString record = ExecuteResourcesWizard();
        if (record.isEmpty())
            return false;
        TDBPlaces::ModifyItem(record, omEdit, extra);
        return true;
    }

    bool DeleteConfirmed(const QVariant &key) override
    {
        if (!CheckOperation(roDelete, GetLevel(), RatesRight))
            return false;
        const QVariant resource = KeyOrCurrent(key);
        const QString table = SqlWork->GetStringValue({"SELECT TableName FROM erp_resources WHERE GUID = ?", resource});
        if (std::ranges::none_of(ResourceSources, [&](const TResourceSource &source) { return table == source.Table; }))
            return TDBPlaces::DeleteConfirmed(key);
        SetReserved(table, {resource}, false);
        return true;
    }
};

TAreaPlaces ResourcePlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesResources>(DictionaryPlace(Resources()));
    places.Add(DictionaryPlace(Rates()));
});

} // namespace
