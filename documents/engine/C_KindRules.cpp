#include "C_KindRules.h"

#include "framework/props/TSetting.h"

static const TSetting<bool> OtherPurchaseHasPositions("OPNGINFOPATH", "Zakup pozostaly ma pozycje", false);
static const TSetting<bool> WarehouseDocsNeedContractor("OPNGINFOPATH", "Kontrahent_na_DokMag", false);

static bool IsOfGroups(const TDocKindRec &kind, std::initializer_list<TDocGroup> groups)
{
    return std::ranges::count(groups, kind.Group) > 0;
}

bool HasPositions(const TDocKindRec &kind)
{
    return kind.Positions == 1 || (kind.Positions == 2 && OtherPurchaseHasPositions());
}

bool HasContractor(const TDocKindRec &kind)
{
    return kind.Partner != dpNone || IsOfGroups(kind, {dgCash, dgOrders, dgBank});
}

bool NeedsContractor(const TDocKindRec &kind)
{
    if (kind.Group == dgWarehouse && WarehouseDocsNeedContractor())
        return kind.Kind != dkMM;
    return kind.Group == dgInternal ||
           (HasContractor(kind) && !kind.IsOneOf({dkZlecenieProdukcyjne, dkZamowienieWewnetrzne, dkZapotrzebowanie}));
}

bool HasCurrency(const TDocKindRec &kind)
{
    return IsTradeOrWarehouse(kind) || kind.Group == dgOrders;
}

bool IsTradeOrWarehouse(const TDocKindRec &kind)
{
    return IsOfGroups(kind, {dgSales, dgPurchases, dgWarehouse});
}

bool IsPurchase(const TDocKindRec &kind)
{
    return IsOfGroups(kind, {dgPurchases, dgOtherPurchases});
}

bool IsExportKind(int kind)
{
    return DocKinds(kind).Abroad && DocKinds(kind).Partner == dpCustomer;
}

bool BecomesFinancial(const TDocKindRec &kind)
{
    return kind.IsOneOf({dkWZ, dkZamowienieOdbiorcy, dkOferta});
}

TMagTyp StockDirectionOfKind(const TDocKindRec &kind)
{
    if (kind.StockDir != sdOrder)
        return kind.StockDir == sdNone ? mtNone : TMagTyp(kind.StockDir);
    return kind.Side == sdNone ? mtNone : kind.Side == sdReceipt ? mtReceipt : mtIssue;
}

namespace {

struct TTemporaryDefault
{
    TTemporaryDefault(const char *key, const QList<int> &kinds) : Setting("OPNGINFOPATH", key, 0), Kinds(kinds) {}
    TSetting<int> Setting;
    QList<int> Kinds;
};

const TTemporaryDefault TemporaryDefaults[]{
    {"Domyslnie_ST_Tymczasowa", {dkParagon, dkFaktura, dkRachunek, dkFakturaEksportowa, dkDostawaUE}},
    {"Domyslnie_MM_Tymczasowa", {dkMM}},
    {"Domyslnie_WZ_Tymczasowa", {dkWZ}},
    {"Domyslnie_RW_Tymczasowa", {dkRW, dkMinusRW}},
    {"Domyslnie_PW_Tymczasowa", {dkPW, dkMinusPW}},
    {"Domyslnie_ZM_OO_Tymczasowa", {dkZamowienieOdbiorcy}},
    {"Domyslnie_ZM_DD_Tymczasowa", {dkZamowienieDoDostawcy, dkZamowienieImportowe}},
    {"Domyslnie_ZM_EX_Tymczasowa", {dkZamowienieEksportowe}},
    {"Domyslnie_ZM_OF_Tymczasowa", {dkOferta}},
    {"Domyslnie_ZM_WE_Tymczasowa", {dkZamowienieWewnetrzne}}};

} // namespace

int DefaultTemporaryOfKind(int kind)
{
    for (const TTemporaryDefault &row : TemporaryDefaults)
        if (row.Kinds.contains(kind))
            return row.Setting();
    return 0;
}

QString RightKeyOfGroup(int group)
{
    static const QMap<int, const char *> keys{{dgSales, "opng|rodzaj|ST"},
                                              {dgPurchases, "opng|rodzaj|ZT"},
                                              {dgWarehouse, "opng|rodzaj|MG"},
                                              {dgOtherSales, "opng|rodzaj|SI"},
                                              {dgOtherPurchases, "opng|rodzaj|ZP"},
                                              {dgInternal, "opng|rodzaj|WE"},
                                              {dgCash, "opng|rodzaj|KS"},
                                              {dgOrders, "zmng|poziom"},
                                              {dgProduction, "opng|rodzaj|PR"},
                                              {dgBank, "opng|rodzaj|BN"},
                                              {dgEstimates, "opng|rodzaj|KT"},
                                              {dgSettlements, "opng|rodzaj|RO"},
                                              {dgService, "opng|rodzaj|SE"},
                                              {dgCalculation, "opng|rodzaj|KA"},
                                              {dgNone, "opng|rodzaj|NN"}};
    return keys.value(group % 128, "???");
}

QString NumberFieldNameOfKind(int kind)
{
    const TDocGroup group = KindGroup(kind);
    return group == dgWarehouse ? "nrdokmag" : group == dgCash ? "nrdokkas" : "nrdokfin";
}

QString ContractorRole(const TDocKindRec &kind)
{
    if (kind.IsOneOf({dkZamowienieOdbiorcy, dkZamowienieEksportowe, dkZlecenieProdukcyjne}))
        return "Zamawiający";
    if (kind.IsOneOf({dkZamowienieDoDostawcy, dkZamowienieImportowe, dkPZ}))
        return "Dostawca";
    if (kind.IsOneOf({dkWZ, dkKW, dkWyplataZBanku}))
        return "Odbiorca";
    if (kind.IsOneOf({dkKP, dkWplataDoBanku}))
        return "Wpłacający";
    if (IsOfGroups(kind, {dgSales, dgOtherSales}))
        return "Nabywca";
    return IsPurchase(kind) ? "Sprzedający" : "";
}
