#include "C_StanInwentaryzacji.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/registers/C_Register.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "shell/places/SysIds.h"

bool AskStockTakingDay(QDate &day)
{
    return DBScreenApp->EditDate("Podaj datę inwentaryzacji", day);
}

TSqlText AskCountedGoods()
{
    const auto text = [](const QString &field, const QString &label) {
        return Filter(field, label).Flags({ffEqu, ffBetween, ffLike, ffLikeBegin}, ffLikeBegin);
    };
    TFilterConteners goods("Inwentaryzacja");
    goods.Title = "Towary do inwentaryzacji";
    goods.Filters.Define(
        {text("T.symbol", "Symbol"), text("T.Nazwa", "Nazwa"),
         InTree(Filter("T.treenode", "Klasyf. towarów").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
                siKlasyTowarow),
         text("T.lokalizacja1", "Lokalizacja 1"), text("T.lokalizacja2", "Lokalizacja 2"),
         text("T.lokalizacja3", "Lokalizacja 3"), text("T.lokalizacja4", "Lokalizacja 4"),
         CategoryFilter(cctGoods, "T", 0), CategoryFilter(cctGoods, "T", 1), CategoryFilter(cctGoods, "T", 2),
         CategoryFilter(cctGoods, "T", 3), CategoryFilter(cctGoods, "T", 4)});
    if (FiltersEditor && !FiltersEditor->Edit(goods))
        return "FALSE";
    const TSqlText condition = goods.GetSQLWhere();
    return condition.IsEmpty() ? "TRUE" : condition;
}

TDecimal MovedWhileCounted(const TDataSet &header, const TDataSet &positions)
{
    const QVariant document = header["GUID"]->Value(), goods = positions["idntowr"]->Value();
    const QVariant books =
        SqlWork->GetValue({"SELECT _Books_On(?, ?, ?, ?) "
                           "FROM DUAL "
                           "WHERE NOT EXISTS (SELECT 1 FROM opng WHERE GUID = ? AND Tymczasowa = 0)",
                           goods, DocumentWarehouse(header), header["datawplywu"]->Value(), document, document});
    if (books.isNull())
        return 0;
    TDecimal listed;
    for (int row = 0; row < positions.RecordCount(); ++row)
        if (positions.ValueAt(row, positions["idntowr"]) == goods)
            listed += ToDecimal(positions.ValueAt(row, positions["iloscbylo"])).value_or(0);
    return books.value<TDecimal>() - listed;
}

TShellStanInwentaryzacji::TShellStanInwentaryzacji(int warehouse, QDate day, const TSqlText &goods)
    : FWarehouse(warehouse), FDay(day), FGoods(goods)
{
    SetupShell(kmList, "T", "GUID");
}

/// All that has ever moved there, so that the list also holds what should be gone.
TSqlText TShellStanInwentaryzacji::GetDefaultSQL()
{
    return TSqlText("SELECT T.GUID, S.ilosc, T.symbol, T.Nazwa, T.jednostka, T.vat, "
                    "T.ilewopakowaniu, K.kg, T.katcol0, T.katcol1, T.katcol2, T.katcol3, T.katcol4, "
                    "_Cost_Of_Goods(T.GUID, T.cenazkpnet) AS cena_zakupu, T.cenaewid, TRIM(CONCAT(T.lokalizacja1, "
                    "' ', T.lokalizacja2, ' ', T.lokalizacja3, ' ', T.lokalizacja4)) AS lokalizacja "
                    "FROM (SELECT idntowr, SUM(ilosc) AS ilosc FROM oppo_mag WHERE magazyn = ? AND datawplywu <= ? "
                    "GROUP BY idntowr) S JOIN TowrNg T ON T.GUID = S.idntowr JOIN v_towr_kg K ON K.GUID = T.GUID "
                    "WHERE ",
                    FWarehouse, FDay) +
           FGoods + " ORDER BY T.symbol";
}

bool TShellStanInwentaryzacji::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    for (const char *const date : {"datawystaw", "datasprzed", "datawplywu"})
        document.Set(date, FDay);
    DBScreenApp->ProgressWait("Uzupełnianie pozycji dokumentów");
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressText(QString("Otwieranie zestawienia stanów na dzień %1").arg(FDay.toString(Qt::ISODate)));
    Reopen();
    const int count = GetDataSet()->RecordCount(), step = std::max(count / 100, 10);
    {
        const TDataSetPosition quietly(document.GetPoDataSet());
        int number = 0;
        ReadEachRow(*GetDataSet(), [&] {
            AddPosition(*document.GetPoShell());
            if (++number % step == 0)
                DBScreenApp->ProgressText(
                    QString("Pozycja %1 z %2 (%3)").arg(number).arg(count).arg(FieldByName("symbol")->AsString()));
        });
    }
    document.GetPoShell()->First();
    return true;
}

/// Hundreds of them, and none has anything to be worked out before it is counted.
void TShellStanInwentaryzacji::AddPosition(TShlPo &position) const
{
    position.Append();
    position.WriteUnheard([&] {
        CopyFieldValuesByLists(
            GetDataSet(), position.GetDataSet(),
            "GUID;symbol;Nazwa;jednostka;vat;ilewopakowaniu;kg;katcol0;katcol1;katcol2;katcol3;"
            "katcol4;lokalizacja",
            "idntowr;towrsymb;towrnazwa;Jednostka;IdnVat;ilewopakowaniu;waga_jedn;kat5;kat6;kat7;kat8;"
            "kat9;lokalizacja");
        for (const char *const name : {"iloscbylo", "iloscjest"}) // "iloscdo" follows once it is counted
            position.Set(name, (*this)["ilosc"]->Value());
        position.Set("ilosc", 0);
        const QVariant price = (*this)[EvidencePriceOnStockTaking() ? "cenaewid" : "cena_zakupu"]->Value();
        position.Set("cenanet", price);
        position.Set("CenaNetWalzRab", price);
    });
    position.Post();
}
