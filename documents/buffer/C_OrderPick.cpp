#include "C_OrderPick.h"

#include "documents/sources/C_OrderSource.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "masterdata/prices/C_SeenPrices.h"

static QList<int> OrdersRealisedBy(int kind)
{
    const TDocKindRec &document = DocKinds(kind);
    if (kind == dkMM)
        return {dkZamowienieWewnetrzne};
    if (document.Partner == dpNone || document.StockDir != document.Side || document.SubType != dtOrdinary)
        return {};
    return KindsThat([&](const TDocKindRec &order) { return order.IsOrderOf(document.Partner); });
}

bool RealisesOrders(int kind)
{
    return !OrdersRealisedBy(kind).isEmpty();
}

/// The categories that the company has named: five of contractors, then five of goods.
static void AddOrderCategories(TSqlText &columns, TFieldDefsCollection &defs)
{
    for (int column = 0; column < 10; ++column) {
        const bool ofGoods = column >= 5;
        const QString name = DSlownPierw->GetCatColName(ofGoods ? cctGoods : cctContractors, column % 5);
        if (name.isEmpty())
            continue;
        const QString field = QString("kat%1LK").arg(column);
        columns = columns + ", (SELECT MAX(valuex) FROM " +
                  TSqlText::Name(QString(ofGoods ? "v_ktw%1" : "v_kkn%1").arg(column % 5)) +
                  " WHERE klucz = " + TSqlText::Name(QString("O.kat%1").arg(column)) + ") AS " + TSqlText::Name(field);
        *defs.Add() = Col(field, name, 12);
    }
}

bool PickOrderPositions(const TDataSet &header)
{
    const QList<int> kinds = OrdersRealisedBy(header["rodzaj"]->AsInteger());
    const bool transfers = kinds == QList<int>{dkZamowienieWewnetrzne};
    TFieldDefsCollection defs{Col("NrZamw", "Zamówienie", 16),
                              Col("NrZamwKontr", "Nr zam. kontrahenta", 16),
                              Col("terminrealizacji", "Term.realizacji"),
                              Col("Magazyn", "Mag.", 5),
                              Col("towrsymb", "Symbol", 14),
                              Col("towrnazwa", "Nazwa towaru", 25),
                              Quantity("ilosc", "Ilość"),
                              Quantity("DoRealizacji", "Do realizacji")};
    if (SeesPricesOf(DocKinds(kinds.first())))
        *defs.Add() = Price("cenanet", "Cena netto");
    *defs.Add() = Col("Waluta", "Waluta", 6);
    *defs.Add() = Col("idnuser", "Login", 10);
    TSqlText columns = "O.GUID, O.idnNG, N.NrZamw, N.NrZamwKontr, DATE(O.terminrealizacji) AS terminrealizacji, "
                       "O.towrsymb, O.towrnazwa, O.ilosc, O.ilosc - O.zrealizowano AS DoRealizacji, "
                       "O.cenanet, N.waluta AS IdnWaluty, (SELECT Symbol FROM waluty WHERE IDN = N.waluta) AS Waluta, "
                       "N.idnuser, (SELECT symbol FROM Magazyny "
                       "WHERE IdnMagazynu = IF(O.magazynwys <> 0, O.magazynwys, O.idnmagazyn)) AS Magazyn";
    AddOrderCategories(columns, defs);
    TFlatCDSShell open(
        "SELECT " + columns +
        TSqlText(" FROM zmng N JOIN zmpo O ON O.idnNG = N.GUID AND O.wersja = N.wersja "
                 "WHERE N.rodzaj IN (?) AND N.deleted = 0 AND N.`status` <> 4 "
                 "AND N.lockGUID = '' AND N.zamwpermn <> 1 AND ABS(O.zrealizowano) < ABS(O.ilosc) "
                 "AND (O.opakowanie_zwrotne = 0 OR _Company_Number('OPNGINFOPATH', 'PrzeniesOpakZwZmpoDoOppo', 1)) "
                 "AND NOT EXISTS (SELECT 1 FROM oppo_e P WHERE P.idnoper = ? AND P.GUIDzm = O.GUID) AND ",
                 QVariantList(kinds.begin(), kinds.end()), header["GUID"]->Value()) +
        VisibleOrders("N") + " AND " +
        (transfers ? TSqlText("O.idnmagazyn = ? AND O.magazynwys = ?", header["zmagazynu"]->Value(),
                              header["domagazynu"]->Value())
                   : TSqlText("N.KontrGUID = ?", header["KontrGUID"]->Value())) +
        " ORDER BY O.terminrealizacji, N.NrZamw, O.lp");
    open.FieldDefs() = defs;
    open.Reopen();
    if (!open.HasRecords()) {
        DBScreenApp->ShowMessage("Brak pozycji zamówień możliwych\ndo zrealizowania tym dokumentem.");
        return false;
    }
    if (!EDBChoiceExecuteChecked("Zamówienia do realizacji", open, {.Size = QSize(1150, 420), .NeedsTick = true}))
        return false;
    const QList<int> chosen = open.CheckedRows();
    const auto isForeign = [&](int row) { return open.GetDataSet()->ValueAt(row, open["IdnWaluty"]).toInt() != 0; };
    const auto prices =
        AskOrderPrices(kinds.first(), header["Waluta"]->AsInteger() != 0 || std::ranges::any_of(chosen, isForeign));
    if (!prices)
        return false;
    const QString document = header["GUID"]->AsString();
    TSaveScope save(*SqlWork->GetConnection());
    for (const int row : chosen)
        SqlWork->ExecSQL({"CALL oppo_E_Let_Insert('From.zmng.NEW', '', ?, '', 0, 0, ?, ?, ?, '')", document,
                          open.GetDataSet()->ValueAt(row, open["idnNG"]), QString::number(*prices),
                          open.GetDataSet()->ValueAt(row, open["GUID"])});
    save.Commit();
    return true;
}
