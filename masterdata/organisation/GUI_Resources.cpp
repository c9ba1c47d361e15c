#include "C_LabourRates.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

/// Where a resource comes from. Its record stays there, and is marked.
struct TResourceSource
{
    const char *Kind, *Caption, *Table;
    int Place;
};

const TResourceSource ResourceSources[] = {{"HR", "osoby", "osoby", siHR},
                                           {"M", "towary i materiały", "TowrNg", siTowary},
                                           {"MD", "robocizna i media", "TowrNg", siProdRobociznaMedia},
                                           {"W", "stawki i gniazda", "erp_area_nodes", siErp_Area_Nodes}};

/// A rate brings its amounts.
void TakeResourceRate(TField *rate)
{
    const QVariantList amounts =
        SqlWork->GetRowValues({"SELECT kwota, KwotaDodana FROM hr_unitprice_rate WHERE kod = ?", rate->AsString()});
    if (!amounts.isEmpty())
        rate->DataSet()->SetFieldValues("UnitPrice;AddCost", amounts);
}

TDictionary Resources()
{
    QStringList kinds, captions;
    for (const TResourceSource &source : ResourceSources)
        kinds += source.Kind, captions += source.Caption;
    return {.SysId = siResources,
            .Caption = "Zasoby produkcyjne",
            .Group = "Produkcja",
            .Icon = "view-resource-calendar",
            .Right = RatesRight,
            .Select = "SELECT R.* FROM erp_resources R WHERE R.Deleted = 0",
            .Alias = "R",
            .Key = "GUID",
            .Order = "Res_Type;ShortName",
            .Columns = {Col("ShortName", "Nazwa", 44).Required(),
                        Col("Res_Type", "Typ zasobu", 20).OneOf(captions, kinds).ReadOnly(),
                        Price("UnitPrice", "Kwota stawki").ZeroAs(""), Money("AddCost", "Koszt stały").ZeroAs(""),
                        Money("Duty", "Obciążenie").ZeroAs(""), Quantity("TPZ", "TPZ").ZeroAs(""),
                        Col("UnitPrice_Rate", "Stawka", 12).OnChange(TakeResourceRate), Unseen("TableName")},
            .Fields = [](TEEditRecord &card) {
                const auto paid = [&card] {
                    return QStringList{"HR", "W"}.contains(card.DataSet()->FieldByName("Res_Type")->AsString());
                };
                return Form{Field("ShortName", "Nazwa:").Wide(),
                            Field("TPZ", "TPZ: ").Width(10),
                            Lookup("UnitPrice_Rate", "Stawka:", Lookups::LabourRates).Width(24).Visible(paid),
                            Field("UnitPrice", "Kwota stawki:").Width(12),
                            Field("AddCost", "Koszt stały:").Width(12),
                            Field("Duty", "Obciążenie:").Width(12)};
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
        QStringList captions;
        for (const TResourceSource &source : ResourceSources)
            captions += source.Caption;
        const int kind = DBScreenApp->ChooseRadio("Typ zasobów", captions);
        if (kind < 0)
            return false;
        const TResourceSource &source = ResourceSources[kind];
        QVariant record;
        if (!TPlaces::Place(source.Place)->Choose(record, "Zasoby: " + captions[kind]) || record.toString().isEmpty())
            return false;
        MarkAsResource(source.Table, record, true);
        TDBPlaces::ModifyItem(record, omEdit, extra);
        return true;
    }

    bool DeleteConfirmed(const QVariant &key) override
    {
        if (!CheckOperation(roDelete, GetLevel(), RatesRight))
            return false;
        const QVariant resource = KeyOrCurrent(key);
        const QString table = SqlWork->GetStringValue({"SELECT TableName FROM erp_resources WHERE GUID = ?", resource});
        for (const TResourceSource &source : ResourceSources)
            if (table == source.Table) {
                MarkAsResource(source.Table, resource, false);
                return true;
            }
        return TDBPlaces::DeleteConfirmed(key);
    }

private:
    void MarkAsResource(const char *table, const QVariant &key, bool value)
    {
        SqlWork->ExecSQL(
            {"UPDATE " + TSqlText::Name(table) + TSqlText(" SET isRes = ? WHERE GUID = ?", int(value), key)});
        RefreshAll();
    }
};

TAreaPlaces ResourcePlaces([](TAreaPlaces &places) { places.Add<TDBPlacesResources>(DictionaryPlace(Resources())); });

} // namespace
