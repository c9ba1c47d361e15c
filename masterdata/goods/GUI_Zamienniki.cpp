#include "C_Zamienniki.h"
#include "framework/data/Columns.h"
#include "framework/editors/TEData.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/forms/TFormView.h"
#include "shell/places/TDBPlaces.h"

static QString NameOfGoods(const QVariant &key)
{
    return TPlaces::Place(siTowary)->GetDisplayText(key);
}

static TShellPtr ChosenSubstitute(const QString &goods, const QVariant &first, int warehouse, const QString &caption)
{
    const auto rows = std::make_shared<TShlZamienniki>(goods, warehouse);
    rows->Reopen();
    if (!first.isNull())
        rows->LocateKey(first);
    const QString title =
        caption.isEmpty() ? QString("Wybierz zamiennik towaru...\"%1\"").arg(NameOfGoods(goods)) : caption;
    return EDBChoiceExecute(title, *rows, {.Icon = AppCenter->GetIcon(siTowary)}) && rows->HasRecords() ? rows
                                                                                                        : nullptr;
}

bool ChooseSubstitute(const QString &goodsGUID, QVariant &key, int warehouse, const QString &caption)
{
    const TShellPtr chosen = ChosenSubstitute(goodsGUID, key, warehouse, caption);
    if (chosen)
        key = chosen->KeyValue();
    return bool(chosen);
}

namespace {

/// Edits all rows that belong to one card of goods.
class TEGoodsRows : public TEData
{
public:
    TEGoodsRows(const QString &name, int place, TClientDataSetBrowseShell &rows, const QVariant &goods)
        : TEData(name), FRows(rows), FGoodsName(NameOfGoods(goods))
    {
        SetSysId(place);
        EnablePresent(vptDelete);
    }

    void Execute()
    {
        FRows.SetReadOnly(TPlaces::Place(siTowary)->GetLevel() < rlEdit);
        FRows.Reopen();
        OpenRecord(FRows);
    }

protected:
    void DoDelete() override { FRows.ConfirmDelete(); }
    bool GetPresentEnabled(TGUIPresentType type) const override
    {
        return type == vprNew ? !FRows.ReadOnly() : TEData::GetPresentEnabled(type);
    }

    TClientDataSetBrowseShell &FRows;
    const QString FGoodsName;
};

class TEZamienniki : public TEGoodsRows
{
public:
    TEZamienniki(TShlEZamienniki &pairs, const QVariant &goods)
        : TEGoodsRows("EZamienniki", siZamienniki, pairs, goods), FPairs(pairs)
    {
        AddAction({.Caption = "Wybierz zamiennik",
                   .Key = "Alt+F",
                   .Execute = [this] { Choose(false); },
                   .Icon = "package",
                   .Enabled = [this] { return FRows.HasRecords() && CanModify(); }});
    }

private:
    void Describe(TEditorPages &pages) override
    {
        const auto hasRows = [this] { return FRows.HasRecords(); };
        pages.Page("Zamienniki", Text("Zamienniki towaru..." + FGoodsName).Heading(), Grid(DS()).ReadOnly(),
                   Field("opis", "&Komentarz dla klienta dotyczący zamiennika").Wide().Enabled(hasRows),
                   Field("priorytet", "Priorytet:").Enabled(hasRows));
    }

    void DoNew() override { Choose(true); }

    void Choose(bool newPair)
    {
        QVariant goods;
        if (!View()->TakeOver() || !TPlaces::Place(siTowary)->Choose(goods, "Wybierz zamiennik"))
            return;
        FPairs.SetSubstitute(goods.toString(), newPair);
        View()->Refresh();
        View()->GoTo("opis");
    }

    TShlEZamienniki &FPairs;
};

class TEPrzeliczniki : public TEGoodsRows
{
public:
    TEPrzeliczniki(TShlPrzeliczniki &rows, const QVariant &goods)
        : TEGoodsRows("EPrzeliczniki", siPrzeliczniki, rows, goods)
    {
    }

private:
    void Describe(TEditorPages &pages) override
    {
        pages.Page("Przeliczniki", Text(FGoodsName).Heading(),
                   Grid(DS(), {Lookup("jedn_wej", "Jedn wejść.:", Lookups::Units).Width(12),
                               Field("licz_L", "Ilość licznik:").Format("0.######").Width(14),
                               Field("licz_M", "Ilość mianownik:").Format("0.######").Width(16),
                               Lookup("jedn_wyj", "Jedn. wyjść.:", Lookups::Units).Width(12).ReadOnly(),
                               Field("opis", "Opis").Width(24), Field("uwagi", "Uwagi").As(ekText).Width(20),
                               Field("domyslna", "Domyślny").As(ekCheck)}));
    }

    void DoNew() override
    {
        if (View()->TakeOver())
            FRows.Append();
    }
};

/// The context is the key of the goods.
class TDBPlacesZamienniki : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    TShellPtr ChooseRecord(const TRecordChoice &choice) override
    {
        return ChosenSubstitute(choice.Context.toString(), choice.Current, 1, choice.Caption);
    }
    bool Browse(const QVariant &goods) override
    {
        return bool(ChooseRecord({.Caption = "Zamienniki towaru", .Context = goods}));
    }
    /// The place's one command: the editor.
    void ExecuteCommand(const QVariant &goods, int) override
    {
        TShlEZamienniki pairs(goods.toString());
        TEZamienniki(pairs, goods).Execute();
    }
};

class TDBPlacesPrzeliczniki : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The context is a list: the key of the goods, and the unit that is wanted.
    TShellPtr ChooseRecord(const TRecordChoice &choice) override
    {
        const QVariantList context = choice.Context.toList();
        const auto rows = std::make_shared<TShlPrzeliczniki>(context.value(0).toString(), context.value(1).toInt());
        rows->FieldDefs() = {Col("JednostkaWej", "Jedn wejść.", 12), Quantity("licz_L", "Ilość licznik"),
                             Quantity("licz_M", "Ilość mianownik"), Col("opis", "Opis", 30)};
        rows->Reopen();
        if (!rows->LocateKey(choice.Current))
            rows->Locate("domyslna", 1);
        const QString caption = choice.Caption.isEmpty() ? "Przeliczniki" : choice.Caption;
        return EDBChoiceExecute(caption, *rows) && rows->HasRecords() ? rows : nullptr;
    }
    /// The editor, with the converters of those goods into that unit.
    void ExecuteCommand(const QVariant &goods, int outputUnit) override
    {
        TShlPrzeliczniki rows(goods.toString(), outputUnit);
        TEPrzeliczniki(rows, goods).Execute();
    }
};

} // namespace

static TAreaPlaces SubstitutePlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesZamienniki>(
        {.SysId = siZamienniki, .Caption = "Zamienniki", .Icon = "package", .Right = "towrng|poziom"});
    places.Add<TDBPlacesPrzeliczniki>({.SysId = siPrzeliczniki,
                                       .Caption = "Przeliczniki",
                                       .Icon = "accessories-calculator",
                                       .Right = "towrng|poziom"});
});
