#include "C_PriceFloor.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

namespace {

/// What the card of the goods says.
struct TCardPrices
{
    TDecimal Purchase, Minimum;
};

struct TPriceFloor
{
    bool OfPurchase, OfMinimum;
    const char *Heading, *Label;

    TDecimal Of(const TCardPrices &card) const
    {
        return std::max(OfPurchase ? card.Purchase : 0, OfMinimum ? card.Minimum : 0);
    }
};

constexpr TPriceFloor FloorOfBoth{
    true, true, "Uwaga wartość ceny sprzedaży po rabacie jest mniejsza od ceny zakupu lub od ceny minimalnej",
    "cena: %1"};
constexpr TPriceFloor FloorOfMinimum{
    false, true, "Uwaga wartość ceny sprzedaży po rabacie jest mniejsza od ceny minimalnej", "cena minimalna: %1"};
constexpr TPriceFloor FloorOfPurchase{
    true, false, "Uwaga wartość ceny sprzedaży po rabacie jest mniejsza od ceny zakupu", "cena zakupu: %1"};

bool HasPriceFloor(const TDocKindRec &kind)
{
    return kind.Delivers() || (kind.Group == dgOrders && kind.Partner == dpCustomer) ||
           (FloorOnWarehouseDocuments() && (kind.OwnUse || kind.StockDir == sdTransfer));
}

TDecimal HighestPurchasePrice(const QString &goods)
{
    return SqlWork->GetFloatValue({"SELECT MAX(c.cena * IF(c.waluta = 0, 1, k.kurs)) FROM cennik c "
                                   "LEFT JOIN kursybiez b ON b.idnwaluty = c.waluta "
                                   "LEFT JOIN kursy k ON k.idnwaluty = b.idnwaluty AND k.idn_tab_kurs = b.idn_tab_kurs "
                                   "AND k.data = b.ostdata WHERE c.idntowr = ? AND c.czyzakup = 1",
                                   goods});
}

TCardPrices ReadCardPrices(const QString &goods)
{
    const QVariantList row = SqlWork->GetRowValues(
        {"SELECT _Cost_Of_Goods(GUID, cenazkpnet), cena_minimalna FROM TowrNg WHERE GUID = ?", goods});
    return {row.value(0).value<TDecimal>(), row.value(1).value<TDecimal>()};
}

/// The card is read when it is needed.
QString BelowFloor(const QString &goods, const QString &symbol, int kind, const TDecimal &price,
                   const std::function<TCardPrices()> &readCard)
{
    if (!HasPriceFloor(DocKinds(kind)) || (SellsBelowMinimum() && SellsBelowPurchasePrice()))
        return {};
    const TPriceFloor &floor = SellsBelowMinimum()         ? FloorOfPurchase
                               : SellsBelowPurchasePrice() ? FloorOfMinimum
                                                           : FloorOfBoth;
    const TCardPrices card = readCard();
    const TDecimal own = floor.Of(card);
    const TDecimal least = own > 0 ? own : HighestPurchasePrice(goods);
    if (least <= 0 || least <= price)
        return {};

    const auto amount = [](const TDecimal &value) { return FormatNumber(MoneyFormat, value); };
    QString text =
        QString("%1\nPozycja dla towaru: '%2'\ncena po rabacie: %3").arg(floor.Heading, symbol, amount(price));
    // Any floor but the minimum price is a purchase price, which not everybody may see.
    if (least == card.Minimum || User->GetLevel("GlobWidocznoscCenZakupu") > 0)
        text += '\n' + QString(floor.Label).arg(amount(least));
    return text;
}

/// The buffer's positions bring the card with them, so that nobody asks the server again after each.
QString PositionBelowFloor(const TDataSet &position, int kind)
{
    const QString goods = position["idntowr"]->AsString();
    TDecimal price = position["CenaNetWalzRab"]->AsDecimal();
    if (const TDecimal rate = position["kurs"]->AsDecimal(); !rate.IsZero() && rate != 1)
        price = RoundTo2(price * rate);
    const TField *const minimum = position.FindField("t_cena_minimalna");
    const auto card = [&] {
        return minimum ? TCardPrices{position["t_cenazkpnet"]->AsDecimal(), minimum->AsDecimal()}
                       : ReadCardPrices(goods);
    };
    return goods.isEmpty() ? QString() : BelowFloor(goods, position["TowrSymb"]->AsString(), kind, price, card);
}

} // namespace

QString CheckSalePriceFloor(const QString &goods, const QString &symbol, int kind, const TDecimal &price)
{
    return BelowFloor(goods, symbol, kind, price, [&] { return ReadCardPrices(goods); });
}

QString CheckPositionsPriceFloor(TDataSet &positions, int kind, bool allRows)
{
    QString warning;
    const auto isBelow = [&] { return !(warning = PositionBelowFloor(positions, kind)).isEmpty(); };
    allRows ? LocateRow(positions, isBelow) : isBelow();
    return warning;
}
