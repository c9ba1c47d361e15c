#include "C_TypedGoods.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/filters/TFilterCollection.h"
#include "framework/filters/TFilterItem.h"
#include "framework/lists/TEDBChoice.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_SeenStock.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"

TSqlText OfferedGoods()
{
    return "T.deleted = 0 AND T.promocja_status <> 2 AND " + InUsersGroups("T");
}

QString GoodsOfCode(const QString &code)
{
    if (code.trimmed().isEmpty())
        return {};
    return SqlWork->GetStringValue(TSqlText("SELECT IF(COUNT(DISTINCT T.GUID) = 1, MIN(T.GUID), '') "
                                            "FROM (SELECT GUID AS idntowr, 0 AS place FROM TowrNg WHERE symbol = ? "
                                            "UNION ALL SELECT idntowr, place FROM v_goods_codes WHERE code = ?) C "
                                            "JOIN TowrNg T ON T.GUID = C.idntowr "
                                            "WHERE ",
                                            code.trimmed(), code.trimmed()) +
                                   OfferedGoods() + " GROUP BY C.place ORDER BY C.place LIMIT 1");
}

TTypedGoodsResult FindTypedGoods(const QString &text, int warehouse, QString &goods)
{
    goods = GoodsOfCode(text);
    if (!goods.isEmpty())
        return tgFound;
    // Names are full of figures: a quantity or a price typed here would be some goods of that size.
    const QString sought = text.trimmed(), beginning = StartsWith(sought);
    const TSqlText named = ParseNumber(sought)
                               ? TSqlText("T.symbol LIKE ? OR T.symboludost LIKE ?", beginning, beginning)
                               : BuildSearchCondition("T.symbol;T.Nazwa;T.symboludost", sought);
    TFlatCDSShell found(
        TSqlText("SELECT T.GUID, T.symbol, T.Nazwa, J.Nazwa AS jednostka, IF(T.usluga = 1, NULL, "
                 "(SELECT IFNULL(SUM(P.ilosc), 0) FROM TowrPo P WHERE P.idntowr = T.GUID AND ? IN (0, P.magazyn) AND ",
                 warehouse) +
        SeenStock() + ")) AS ilosc FROM TowrNg T LEFT JOIN Jednostki J ON J.idn = T.jednostka WHERE " + OfferedGoods() +
        " AND (" + named +
        TSqlText(" OR T.GUID IN (SELECT idntowr FROM v_goods_codes WHERE code = ?)) "
                 "ORDER BY T.Nazwa <> ?, T.symbol NOT LIKE ?, T.symbol",
                 sought, sought, beginning));
    found.FieldDefs() = {Col("symbol", "Symbol", 20), Col("Nazwa", "Nazwa", 45), Quantity("ilosc", "Stan"),
                         Col("jednostka", "J.m.", 6)};
    found.Reopen();
    if (!found.HasRecords())
        return tgNone;
    const TClientDataSet &rows = *found.GetDataSet();
    const auto isNamed = [&](int row) {
        return rows.ValueAt(row, rows["Nazwa"]).toString().compare(text.trimmed(), Qt::CaseInsensitive) == 0;
    };
    const bool isOne = rows.RecordCount() == 1 || (isNamed(0) && !isNamed(1));
    if (!isOne && !EDBChoiceExecute("Wybierz towar: " + text, found, {.FoundBy = sought}))
        return tgGivenUp;
    goods = found.KeyValueAsString();
    return tgFound;
}

QString TypedGoods(const QString &text)
{
    QString goods;
    const TTypedGoodsResult result = text.trimmed().isEmpty() ? tgGivenUp : FindTypedGoods(text, 0, goods);
    if (result == tgNone)
        throw EError(QString("Nie ma towaru o symbolu, kodzie ani nazwie \"%1\".").arg(text.trimmed()));
    if (result == tgGivenUp)
        throw EAbort();
    return goods;
}
