#include "C_PriceComponents.h"

#include "C_Rounding.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TSQLDataSet.h"

TDecimal ComputePriceFromComponents(const QList<TPriceComponent> &components, const TDecimal &base)
{
    TDecimal price = base;
    for (const auto &[type, value] : components)
        if (type == pcAmount)
            price = AsMoney(price + value);
        else if (type == pcPercentOfBase || type == pcPercentOfSum)
            price = AsMoney(price + Quotient((type == pcPercentOfBase ? base : price) * value, 100));
    return price;
}

TSqlText ComponentsOverPath(const QString &path)
{
    return {"c.guid = '' AND (c.treenode = '' OR LOCATE(CONCAT(TRIM(TRAILING '|' FROM c.treenode), '|'), ?) = 1)",
            (path.isEmpty() ? "*" : path) + "|"};
}

QList<TPriceComponent> LoadComponentsForGoods(const QString &goods, const QString &path, int priceClass)
{
    QList<TPriceComponent> components;
    for (const TSqlText &whose : {TSqlText("c.guid = ?", goods), ComponentsOverPath(path)}) {
        const auto rows =
            SqlWork->OpenQuery(TSqlText("SELECT c.skladnik, c.wartosc, d.typ FROM skladniki_cen c "
                                        "JOIN skladniki_dict d ON d.idn = c.skladnik WHERE c.klasa = ? AND ",
                                        priceClass) +
                               whose + " ORDER BY c.skladnik DESC, CHAR_LENGTH(c.treenode) DESC, c.idn");
        for (int last = -1; !rows->Eof(); rows->Next())
            if (const int component = (*rows)["skladnik"]->AsInteger(); std::exchange(last, component) != component)
                components.append({(*rows)["typ"]->AsInteger(), (*rows)["wartosc"]->AsDecimal()});
        if (!components.isEmpty())
            break;
    }
    return components;
}

TDecimal ComponentsPrice(const QString &goods, const QString &path, const TDecimal &base, int priceClass)
{
    return ComputePriceFromComponents(LoadComponentsForGoods(goods, path, priceClass), base);
}
