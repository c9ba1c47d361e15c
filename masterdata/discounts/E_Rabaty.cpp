#include "E_Rabaty.h"

#include "C_KlasyRabatowe.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static const QStringList GoodsScopes{"dla konkretnej karty towarowej", "dla pozycji klasyfikacji towarów",
                                     "dla konkretnej klasy rabatowej towaru"};

static std::optional<TDiscountedGoods> ChooseDiscountedGoods(TDiscountScope scope, const QVariant &current = {})
{
    struct TWay
    {
        int Place;
        const char *Caption, *Name;
        QVariant Context;
    };
    const TWay ways[] = {{siTowary, "Wybierz towar", "symbol", {}},
                         {siKlasyTowarow, "Klasy usług/towarów", "Sciezka", {}},
                         {siKlasyRabatowe, "Wybierz klasę rabatową towaru", "nazwa", "T"}};
    const TWay &way = ways[scope];
    const auto row =
        TPlaces::Place(way.Place)->ChooseRecord({.Caption = way.Caption, .Current = current, .Context = way.Context});
    if (!row || !row->HasRecords())
        return {};
    return TDiscountedGoods{scope, row->KeyValue(), (*row)[way.Name]->AsString()};
}

TERabaty::TERabaty(TShlMatRab &discounts) : TEData("ERabaty"), FDiscounts(discounts)
{
    SetSysId(siMacierzRabatow);
    SetDisplayField("StatusT");
    EnablePresent(vptDelete);
    AddAction({.Caption = "Klasyfikacja",
               .Execute = [this] { ChooseClassification(); },
               .Icon = "view-list-tree",
               .Visible = [this] { return FDiscounts.For.Kind != mlOfContractor && TPlaces::CanOpen(siKlasyTowarow); },
               .Enabled = [this] { return !HasChanges(); }});
}

std::function<bool()> TERabaty::Is(const char *field, int value) const
{
    return [=, this] { return FDiscounts[field]->AsInteger() == value; };
}

TFormElement TERabaty::GoodsBox()
{
    const auto is = [this](TDiscountScope scope) { return Is("rodzaj_rabatu_dla_t", scope); };
    TChoices scopes;
    for (const QString &text : GoodsScopes)
        scopes += {int(scopes.size()), text};
    // No field of the row: that changes only once the goods have been chosen.
    TFormElement scope = Field({}, "Rabat dostępny ...").Choices(scopes);
    scope.P.Get = [this] { return QVariant(FDiscounts["rodzaj_rabatu_dla_t"]->AsInteger()); };
    scope.P.Set = [this](const QVariant &value) {
        QTimer::singleShot(0, this, [=, this] { ChangeGoods(TDiscountScope(value.toInt())); });
    };
    return Group("Kontekst przydzielenia rabatu dla towarów i usług", scope.Enabled([this] { return CanModify(); }),
                 Shown("TowrSymbol", "Towar:")
                     .Width(30)
                     .Button("Wybierz towar/usługę", [this] { ChangeGoods(scOne); })
                     .Visible(is(scOne)),
                 Shown("towar", "Gałąź:")
                     .Width(30)
                     .Button("Klasyfikacja hierarchicz.", [this] { ChangeGoods(scBranch); })
                     .Visible(is(scBranch)),
                 Lookup("klasarabattowar", "Klasa rabatowa towaru", Lookups::GoodsDiscountClasses).Visible(is(scClass)))
        .Visible([this] { return FDiscounts.For.Kind != mlOfGoods; });
}

TFormElement TERabaty::ContractorsBox()
{
    const auto is = [this](TDiscountScope scope) { return Is("rodzaj_rabatu_dla_k", scope); };
    return Group("Kontekst przydzielenia rabatu dla kontrahentów",
                 Shown("KontrSymbol", "Kontrahent:")
                     .Width(30)
                     .Button("Wybierz kontrahenta", [this] { ChangeContractor(); })
                     .Visible(is(scOne)),
                 Shown("kontrahent", "Gałąź:").Visible(is(scBranch)),
                 Lookup("klasarabatkontrah", "Klasa rabatowa kontrah.", Lookups::ContractorDiscountClasses)
                     .Visible(is(scClass)))
        .Visible([this] { return FDiscounts.For.Kind != mlOfContractor; });
}

void TERabaty::Describe(TEditorPages &pages)
{
    TChoices priorities;
    for (int priority = 0; priority <= 9; ++priority)
        priorities += {priority, QString("%1 - Priorytet").arg(priority)};
    const Group terms(
        "Rabat",
        Row{Field("czy_rabat_kwotowy", "Typ rabatu:").Choices(TChoices{{0, "Zwykły"}, {1, "Kwotowy"}}),
            Field("procent", "Rabat").Width(9).Visible(Is("czy_rabat_kwotowy", 0)),
            Field("rabat_kwotowy", "Kwota").Width(9).Visible(Is("czy_rabat_kwotowy", 1)),
            Lookup("cennik", "Cennik", Lookups::PriceClasses)
                .Width(22)
                .Choose(FromPlace(siKlasyCen, "cennik", "Wybierz klasę"), "Wybierz klasę"),
            Field("priorytet", "Priorytet cen").Choices(priorities)},
        Row{Field("warunek", "Warunek udzielenia rabatu")
                .Wide()
                .Hint("Masz możliwość dopisania warunków udzielenia rabatu. \nUmieszczony tekst o ile jest niepusty "
                      "pojawi się w okienku zapytania przed\nprzepisaniem wartości znalezionego rabatu."),
            Field("waznosc", "Ważny do dnia...:").Visible([] { return DiscountsExpire(); })});
    pages.Page("Dostępne pozycje rabatowe dla aktualnych klasyfikacji...", Grid(DS()).ReadOnly(),
               Column{GoodsBox(), ContractorsBox(), terms}.Enabled([this] { return FDiscounts.HasRecords(); }));
}

void TERabaty::DoNew()
{
    if (!GiveWayToNew())
        return;
    FDiscounts.PostIfEditing();
    std::optional<TDiscountedGoods> goods;
    if (FDiscounts.For.Kind != mlOfGoods) {
        const int scope = DBScreenApp->ChooseRadio("Wybierz rodzaj dostępu do rabatu", GoodsScopes);
        if (scope >= 0)
            goods = ChooseDiscountedGoods(TDiscountScope(scope), scope == scBranch ? FDiscounts.For.GoodsPath : "");
        if (!goods)
            return;
    }
    FDiscounts.Append();
    if (goods)
        FDiscounts.SetGoods(*goods);
    View()->Refresh();
    View()->GoTo("procent");
}

void TERabaty::DoDelete()
{
    FDiscounts.ConfirmDelete();
}

void TERabaty::ChangeGoods(TDiscountScope scope)
{
    static const char *const fields[] = {"GuidT", "towar", "klasarabattowar"};
    if (CanModify())
        if (const auto goods = ChooseDiscountedGoods(scope, FDiscounts[fields[scope]]->Value()))
            FDiscounts.SetGoods(*goods);
    View()->Refresh();
}

void TERabaty::ChangeContractor()
{
    QVariant contractor = FDiscounts["GuidK"]->Value();
    if (CanModify() && TPlaces::Place(siKontrahent)->Choose(contractor, "Wybierz kontrahenta"))
        FDiscounts.SetContractor(contractor.toString());
}

void TERabaty::ChooseClassification()
{
    if (const auto branch = ChooseDiscountedGoods(scBranch, FDiscounts.For.GoodsPath)) {
        FDiscounts.For.GoodsPath = branch->Name;
        FDiscounts.Reopen();
    }
}

bool ShowDiscountMatrix(const TDiscountContext &context)
{
    TShlMatRab discounts(context);
    discounts.Reopen();
    return TERabaty(discounts).OpenRecord(discounts);
}
