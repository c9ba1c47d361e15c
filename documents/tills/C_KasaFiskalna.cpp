#include "C_KasaFiskalna.h"

#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

QList<TKasaGoods> GoodsForKasa(const QVariantList &keys, const TKasaFiskalna &kasa, int nameLength)
{
    const int length = kasa.NameLength > 0 ? std::min(kasa.NameLength, nameLength) : nameLength;
    QList<TKasaGoods> goods;
    const auto rows = SqlWork->OpenQuery(
        {"SELECT T.GUID, T.symbol, T.Kod_kreskowy, T.jednostka, "
         "IF(T.kasafiskalnagrupa > 0, T.kasafiskalnagrupa, '01') AS kategoria, "
         "IF(T.kasafiskalnanazwa <> '', T.kasafiskalnanazwa, CONCAT(T.symbol, ' ', T.Nazwa)) AS name, "
         "ROUND(IFNULL(c.gross, 0), 2) AS gross, IF(e.IDFiskalny <> '', e.IDFiskalny, '_') AS IDFiskalny "
         "FROM TowrNg T "
         "LEFT JOIN v_prices c ON c.idntowr = T.GUID AND c.klasa = ? AND c.czyzakup = 0 AND c.waluta = 0 "
         "LEFT JOIN erp_vat e ON e.country_code = 'PL' AND e.ID = T.vat "
         "WHERE T.GUID IN (?) ORDER BY T.symbol",
         kasa.PriceClass, keys});
    for (; !rows->Eof(); rows->Next())
        goods += {.GUID = rows->FieldByName("GUID")->AsString(),
                  .Symbol = rows->FieldByName("symbol")->AsString(),
                  .Barcode = rows->FieldByName("Kod_kreskowy")->AsString(),
                  .Name = rows->FieldByName("name")->AsString().left(length),
                  .Group = rows->FieldByName("kategoria")->AsString(),
                  .VatLetter = rows->FieldByName("IDFiskalny")->AsString(),
                  .Unit = rows->FieldByName("jednostka")->AsInteger(),
                  .GrossPrice = rows->FieldByName("gross")->AsDecimal()};
    return goods;
}

TDecimal KasaCounter(QString text, int places)
{
    text.remove(u' ').remove(u'.');
    bool isNumber = false;
    const qint64 units = text.toLongLong(&isNumber);
    if (!isNumber || units < 0)
        throw EError(QString("\"%1\" to nie stan licznika.").arg(text));
    return TDecimal::FromUnits(units, places);
}

void AddKasaSale(QList<TKasaSale> &sales, const TKasaSale &sale)
{
    if (sale.Quantity.IsZero() && sale.Value.IsZero())
        return;
    if (sale.Code.isEmpty())
        throw EError("brak kodu towaru.");
    if (sale.Quantity.IsZero())
        throw EError(QString("kod %1 ma wartość bez ilości.").arg(sale.Code));
    const auto same = std::ranges::find(sales, sale.Code, &TKasaSale::Code);
    if (same == sales.end()) {
        sales += sale;
    } else {
        same->Quantity += sale.Quantity;
        same->Value += sale.Value;
    }
}

bool IsDigitsOnly(const QString &text)
{
    return std::ranges::all_of(text, [](QChar letter) { return letter >= u'0' && letter <= u'9'; });
}
