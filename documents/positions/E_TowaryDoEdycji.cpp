#include "E_TowaryDoEdycji.h"

#include "documents/engine/C_ShlOperacje.h"
#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/goods/C_SeenStock.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "platform/data/EError.h"

void AddWantedGoods(const QList<TWantedGoods> &wanted, TShlOperacje &positions, const QString &caption,
                    QStringList errors)
{
    for (const auto &[key, name, quantity] : wanted) {
        const qint64 before = positions.GetDataSet()->SavePoint();
        try {
            positions.Append();
            positions.Set("idntowr", key);
            positions.Set("ilosc", quantity);
            positions.Post();
        } catch (const EError &refusal) { // the others need not be gathered again
            positions.CancelIfEditing();
            // A row that only the server refused would be sent again with each later one.
            positions.GetDataSet()->SetSavePoint(before);
            errors += QString("%1: %2").arg(name, refusal.Message().isEmpty() ? "nie wstawiono." : refusal.Message());
        }
    }
    if (!errors.isEmpty())
        DBScreenApp->ShowStrings(caption, errors);
}

void EnterQuantities(TShlOperacje &positions, int warehouse, bool onlyServices)
{
    TFlatCDSShell goods(
        TSqlText("SELECT T.GUID, T.symbol, T.Nazwa, IF(T.usluga = 1, NULL, "
                 "(SELECT IFNULL(SUM(P.ilosc), 0) FROM TowrPo P WHERE P.idntowr = T.GUID AND ? IN (0, P.magazyn) AND ",
                 warehouse) +
        SeenStock() +
        TSqlText(")) AS ilosc, J.Nazwa AS jednostka, CAST(NULL AS DECIMAL(18,6)) AS IloscEdycja "
                 "FROM TowrNg T LEFT JOIN Jednostki J ON J.idn = T.jednostka "
                 "WHERE ") +
        OfferedGoods() + (onlyServices ? " AND T.usluga > 0" : "") + " ORDER BY T.symbol");
    goods.FieldDefs() = {Col("symbol", "Symbol", 20).ReadOnly(), Col("Nazwa", "Nazwa", 45).ReadOnly(),
                         Quantity("ilosc", "Stan").ReadOnly(), Col("jednostka", "J.m.", 6).ReadOnly(),
                         Quantity("IloscEdycja", "Ilość")};
    goods.Reopen();
    TEDBChoice dialog("Edycja dokumentu ...", goods);
    dialog.SetEditable();
    dialog.FGL()->setMinimumSize(900, 460);
    if (!dialog.Execute())
        return;
    goods.GetDataSet()->Narrow({}); // the list may have been narrowed after typing
    QList<TWantedGoods> wanted;
    const TDataSet &rows = *goods.GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (const TDecimal quantity = rows.ValueAt(row, rows["IloscEdycja"]).value<TDecimal>(); quantity != 0)
            wanted +=
                {rows.ValueAt(row, rows["GUID"]).toString(), rows.ValueAt(row, rows["symbol"]).toString(), quantity};
    AddWantedGoods(wanted, positions, "Edycja dokumentu ...");
}
