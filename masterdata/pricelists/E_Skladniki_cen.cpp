#include "E_Skladniki_cen.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/editors/TEData.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceComponents.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

namespace {

const char ComponentsSelect[] = "SELECT idn, nazwa, typ FROM skladniki_dict ORDER BY nazwa";
const TLookupSql ComponentNames(ComponentsSelect, "idn", "nazwa"), ComponentTypes(ComponentsSelect, "idn", "typ");

bool ChooseGoodsBranch(QString &path)
{
    QVariant chosen = path;
    if (!TPlaces::Place(siKlasyTowarow)->Choose(chosen, "Klasy usług/towarów"))
        return false;
    path = chosen.toString();
    return true;
}

class TShlSkladniki_cen : public TDBAppShellModify
{
public:
    TShlSkladniki_cen(const QString &goods, const QString &path) : Goods(goods), Path(path)
    {
        const auto withUnit = [this](TField *field, QString &text, bool display) {
            const bool amount = LookupText(ComponentTypes, FieldByName("skladnik")->Value()).toInt() == pcAmount;
            text = !display ? FormatNumber("0.00##", field->AsDecimal())
                            : FormatNumber(MoneyFormat, field->AsDecimal()) + (amount ? "" : " %");
        };
        SetupShell(kmList, "c", "idn");
        FieldDefs() = {Col("skladnik", "Składnik").Required(), Col("klasa", "Klasa cenowa").Default("1"),
                       Money("wartosc", "Wartość").Default("0").OnGetText(withUnit), Col("treenode", "Klasyf.towaru"),
                       Unseen("lp").Default("1")};
        Permissions |= spDelete;
        SetReadOnly(User->GetLevel("matrab|poziom") < rlEdit);
    }

    const QString Goods;
    QString Path;

protected:
    TSqlText GetDefaultSQL() override
    {
        return "SELECT c.idn, c.lp, c.skladnik, c.wartosc, c.treenode, c.guid, c.klasa FROM skladniki_cen c WHERE " +
               (Goods.isEmpty() ? ComponentsOverPath(Path) : TSqlText("c.guid = ?", Goods));
    }
    void AfterOpenHook() override
    {
        TDBAppShellModify::AfterOpenHook();
        GetDataSet()->SetTempKeys(true, KeyFieldName);
    }
    void NewRecordHook() override
    {
        TDBAppShellModify::NewRecordHook();
        GetDataSet()->SetFieldValues("treenode;guid",
                                     QVariantList{Path.isEmpty() ? "" : Path, Goods.isEmpty() ? "" : Goods});
    }
};

class TESkladniki_cen : public TEData
{
public:
    explicit TESkladniki_cen(TShlSkladniki_cen &components) : TEData("ESkladniki_cen"), FComponents(components)
    {
        SetSysId(siSkladnikiCen);
        EnablePresent(vptDelete);
        AddAction({.Caption = "Wybierz klasyfikację",
                   .Execute = [this] { ChooseBranch(); },
                   .Icon = "view-list-tree",
                   .Visible = [this] { return FComponents.Goods.isEmpty(); }});
        Sort();
    }

protected:
    void Describe(TEditorPages &pages) override
    {
        Group head("Klasyfikacja towarów i usług");
        if (const QString &goods = FComponents.Goods; !goods.isEmpty())
            head.Children = {Text("Symbol towaru: " + TPlaces::Place(siTowary)->GetDisplayText(goods, 1)),
                             Text("Nazwa towaru: " + TPlaces::Place(siTowary)->GetDisplayText(goods))};
        head.Children.push_back(Text(
            [this] { return "Klasyf. towaru: " + QString(FComponents.Path).replace(u'|', u'-').replace("*", "..."); }));
        const TChoices orders{{"treenode;klasa;lp", "Klasyfikacji-klasy cenowej-kolejności"},
                              {"guid;klasa;lp", "Towarów-klasy cenowej-kolejności"},
                              {"klasa;treenode;lp", "klasy cenowej-Klasyfikacji-kolejności"}};
        TFormElement component = Lookup("skladnik", "Składnik", ComponentNames).Width(24);
        TFormElement priceClass = Lookup("klasa", "Klasa cenowa", Lookups::PriceClasses).Width(22);
        const TFormElement list =
            Grid(DS(), {component, priceClass, Field("wartosc").Width(10), Field("treenode").Width(28)}).ReadOnly();
        pages.Page("Składniki cenowe", head,
                   Input(FOrder, "&Sortuj według...").Choices(orders).OnChange([this] { Sort(); }), list,
                   Group("Szczegóły", component.Choose(FromPlace(siSkladniki_dict, "skladnik"), "Edytuj skład."),
                         priceClass.Choose(FromPlace(siKlasyCen, "klasa", "Wybierz klasę"), "Wybierz klasę"),
                         Field("wartosc", "Wartość:").Width(12))
                       .Enabled([this] { return FComponents.HasRecords(); }));
    }

    void DoNew() override
    {
        if (FComponents.HasRecords() && !View()->TakeOver())
            return;
        FComponents.Append();
        View()->Refresh();
        View()->GoTo("skladnik");
    }

    void DoDelete() override { FComponents.ConfirmDelete(); }

private:
    void Sort() { FComponents.GetDataSet()->SetIndexFieldNames(FOrder); }

    void ChooseBranch()
    {
        if (HasChanges())
            DBScreenApp->ShowMessage("Zanim odświeżysz zestaw (pobieżesz nowe dane)\n"
                                     "musi najpierw potwierdzić lub anulować dokonane zmiany na serwerze!");
        else if (ChooseGoodsBranch(FComponents.Path))
            FComponents.Reopen();
    }

    TShlSkladniki_cen &FComponents;
    QString FOrder = "treenode;klasa;lp";
};

} // namespace

bool ShowPriceComponents(const QString &goods, const QString &path)
{
    TShlSkladniki_cen components(goods, path);
    if (goods.isEmpty() && path.isEmpty() && !ChooseGoodsBranch(components.Path))
        return false;
    components.Reopen();
    return TESkladniki_cen(components).OpenRecord(components);
}
