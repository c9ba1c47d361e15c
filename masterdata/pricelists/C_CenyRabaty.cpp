#include "C_CenyRabaty.h"

#include "E_YesNoAll.h"
#include "framework/data/ChosenColumns.h"
#include "framework/data/Confidential.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IEventLog.h"
#include "framework/props/Values.h"
#include "masterdata/currencies/C_ExchangeRates.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceComponents.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> MakesMissingSalePrices("OPNGINFOPATH", "Tworz_automatycznie_cene_sprzedazy_gdy_brak",
                                                   false);

/// Only one that is worked out is rounded.
static TDecimal AsPrice(const TDecimal &price)
{
    return price.Rounded(OPNGInfo.CenyPrecision());
}

static TDecimal PriceAtHome(const TDecimal &price, const TDecimal &rate)
{
    return rate == 1 ? price : AsPrice(price * rate);
}

static TSqlText PutSalePrice(const QString &goods, int priceClass, int currency, const TDecimal &price,
                             const TDecimal &factor)
{
    return {"INSERT INTO cennik (guid, idntowr, klasa, waluta, cena, wsp, waznoscod, waznoscdo) "
            "VALUES (?, ?, ?, ?, ?, ?, CURRENT_DATE, CURRENT_DATE + INTERVAL 360 DAY) "
            "ON DUPLICATE KEY UPDATE cena = VALUES(cena), wsp = VALUES(wsp)",
            NewGUIDString(),
            goods,
            priceClass,
            currency,
            QVariant::fromValue(price),
            QVariant::fromValue(factor)};
}

/// Before the goods have it. Everybody reads their log, but the price only who may know what they cost.
static void LogPurchasePrice(const QString &goods, const QString &document, const TDecimal &price)
{
    if (!EventLog)
        return;
    const auto change = SqlWork->OpenClientDataSet(
        {"SELECT CAST('' AS CHAR(200)) AS dokument, cenazkpnet FROM TowrNg WHERE GUID = ?", goods});
    TDataSet &row = *change;
    row["dokument"]->SetDisplayLabel("Zmiana ceny zakupu");
    row["cenazkpnet"]->SetDisplayLabel("Cena zakupu");
    ProtectValue(*row["cenazkpnet"], CostRights);
    row.Edit();
    row.SetFieldValues("dokument;cenazkpnet", QVariantList{document, QVariant::fromValue(price)});
    row.Post();
    EventLog->WriteDelta(siTowary, 5, *change, "TowrNg", goods);
}

static TSqlText OfPurchasePrices(const char *step, const QString &document)
{
    return {"CALL C_Kelt_xxNgPo_CenyRabaty(?, 'OP', 'E', ?, '', FALSE, FALSE, FALSE, '', '')",
            QString("WriteCenaZakupu.") + step, document};
}

/// Whether the document has some that differ from those known: they stand in t_WriteCenaZakupu. Goods that were bought
/// and have no sale price at all get an empty one, which reminds of it.
static bool FindPurchasePrices(const QString &document)
{
    if (MakesMissingSalePrices())
        SqlWork->ExecSQL({"INSERT INTO cennik (guid, klasa, waluta, idntowr) SELECT _New_GUID(), 1, N.Waluta, T.GUID "
                          "FROM opng N "
                          "JOIN TowrNg T ON T.GUID IN (SELECT idntowr FROM oppo WHERE idnoper = ? OR idnoperfin = ?) "
                          "WHERE N.GUID = ? "
                          "AND NOT EXISTS (SELECT 1 FROM cennik C WHERE C.idntowr = T.GUID AND C.czyzakup = 0)",
                          document, document, document});
    return SqlWork->GetIntegerValue(OfPurchasePrices("CzyDokumentMaCenyDoZapisu", document)) > 0;
}

/// Into the price list and onto the goods' cards, or onto these alone.
static void TakePurchasePrices(TDataSet &prices, const QString &document, const QVariantList &listed,
                               const QVariantList &onCardsOnly = {})
{
    const QVariantList taken = listed + onCardsOnly;
    if (taken.isEmpty())
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"UPDATE t_WriteCenaZakupu SET checked = CASE WHEN idntowr IN (?) THEN 1 "
                      "WHEN idntowr IN (?) THEN 2 ELSE 0 END",
                      listed, onCardsOnly});
    ReadEachRow(prices, [&] {
        if (taken.contains(prices["idntowr"]->Value()))
            LogPurchasePrice(prices["idntowr"]->AsString(),
                             QStringList{prices["RodzajNazwa"]->AsString(), prices["NrDokFin"]->AsString(),
                                         prices["NrDokMag"]->AsString()}
                                 .join(u' ')
                                 .simplified(),
                             PriceAtHome(prices["CenaNet"]->AsDecimal(), prices["kurs"]->AsDecimal()));
    });
    SqlWork->ExecSQL(OfPurchasePrices("PrzepiszCeny", document));
    save.Commit();
    TPlaces::Broadcast(RECORDSCHANGED, int(siTowary), taken);
}

void WriteCenaZakupuIfZakup(const QString &document)
{
    if (!FindPurchasePrices(document))
        return;
    const auto prices = SqlWork->OpenClientDataSet("SELECT * FROM t_WriteCenaZakupu ORDER BY TowrSymb");
    const TDataSet &row = *prices;
    TEYesNoAll question("Zapis cen zakupu...");
    QVariantList listed, onCardsOnly;
    for (; !prices->Eof() && !question.Ended(); prices->Next()) {
        if (!row["checked"]->AsBoolean()) // bought again since
            continue;
        const TDecimal price = row["CenaNet"]->AsDecimal(), stored = row["Cena_zakupu"]->AsDecimal();
        const bool agreed =
            row["Cena_zakupu"]->IsNull() ||
            ((stored - price).Abs() > TDecimal::FromUnits(999, 5) &&
             question.Ask(QString("Towar: %1\nSymbol: %2\n\nCena jest różna od ceny w systemie.\n"
                                  "Cena w bazie: %3, cena wprowadzana: %4\nCzy zachować w bazie kwotę wprowadzaną?")
                              .arg(row["TowrNazwa"]->AsString(), row["TowrSymb"]->AsString(),
                                   FormatNumber(PriceFormat, stored), FormatNumber(PriceFormat, price))));
        if (!question.Cancelled())
            (agreed ? listed : onCardsOnly) += row["idntowr"]->Value();
    }
    TakePurchasePrices(*prices, document, listed, onCardsOnly);
}

void RewritePurchasePrices(const QString &document)
{
    if (!FindPurchasePrices(document))
        return;
    TFlatCDSShell prices("SELECT * FROM t_WriteCenaZakupu ORDER BY TowrSymb");
    prices.KeyFieldName = "idntowr";
    prices.CheckFieldName = "checked";
    prices.FieldDefs() = {Col("TowrSymb", "Symbol", 16),
                          Col("TowrNazwa", "Nazwa", 36),
                          Price("CenaNet", "Cena net", 10),
                          Price("Cena_zakupu", "Cena zakupu", 10),
                          ChosenFrom(Col("Waluta", "Waluta", 6), Lookups::Currencies),
                          Col("kurs", "Kurs", 8),
                          Col("RodzajNazwa", "Rodzaj", 14),
                          Col("NrDokFin", "Nr dok fin", 14),
                          Col("NrDokMag", "Nr dok mag", 14)};
    prices.Reopen();
    if (EDBChoiceExecuteChecked("Przepisywanie ceny zakupu do cennika i towaru", prices, {.Size = {800, 400}}))
        TakePurchasePrices(*prices.GetDataSet(), document, CheckedKeysOf(prices));
}

bool WriteSalePrices(const QString &goodsName, const QString &goods, int currency, const QList<int> &priceClasses)
{
    const QString path = SqlWork->GetStringValue({"SELECT TreeNode FROM TowrNg WHERE GUID = ?", goods}, "*|");
    const TDecimal base = ToHomeCurrency(
        currency, 0,
        SqlWork->GetFloatValue(
            {"SELECT cena FROM cennik WHERE idntowr = ? AND waluta = ? AND czyzakup = 1", goods, currency}));
    TEYesNoAll question("Zapis cen ...");
    QList<TSqlText> changes;
    for (const int priceClass : priceClasses) {
        if (question.Ended())
            break;
        const TDecimal vat = SqlWork->GetFloatValue({"SELECT IF(_Class_Is_Gross(?), V.value, 0) "
                                                     "FROM TowrNg T JOIN v_erp_vat V ON V.ID = T.vat "
                                                     "WHERE T.GUID = ?",
                                                     priceClass, goods});
        const TDecimal net = ComponentsPrice(goods, path, base, priceClass), atHome = net * (vat + 1);
        const TDecimal factor = base.Sign() > 0 ? atHome.DividedBy(base, 4) : TDecimal(0);
        const auto rows = SqlWork->OpenQuery({"SELECT C.waluta, C.cena, W.Symbol "
                                              "FROM cennik C LEFT JOIN waluty W ON W.IDN = C.waluta "
                                              "WHERE C.idntowr = ? AND C.klasa = ? AND C.czyzakup = 0",
                                              goods, priceClass});
        if (rows->IsEmpty() &&
            (net != base || question.Ask(QString("Klasa \"%1\" nie ma składowych cen dla towaru: \"%2\"\n\n"
                                                 "Czy mimo to zapisać cenę zakupu %3 jako cenę sprzedaży?")
                                             .arg(LookupText(Lookups::PriceClasses, priceClass), goodsName,
                                                  FormatNumber(MoneyFormat, base)))))
            changes +=
                PutSalePrice(goods, priceClass, currency, AsPrice(FromHomeCurrency(currency, 0, atHome)), factor);
        for (; !rows->Eof() && !question.Ended(); rows->Next()) {
            const int own = (*rows)["waluta"]->AsInteger();
            const TDecimal before = (*rows)["cena"]->AsDecimal(), after = FromHomeCurrency(own, 0, atHome);
            if ((before - after).Abs() >= TDecimal::FromUnits(9, 3) &&
                question.Ask(QString("Weryfikacja zapisu w bazie ceny sprzedaży\ntowaru: \"%1\"\n\n"
                                     "Czy cenę %2 %4,\nzastąpić ceną %3 %4")
                                 .arg(goodsName, FormatNumber(MoneyFormat, before), FormatNumber(MoneyFormat, after),
                                      (*rows)["Symbol"]->AsString())))
                changes += PutSalePrice(goods, priceClass, own, AsPrice(after), factor);
        }
    }
    TSaveScope save(*SqlWork->GetConnection());
    for (const TSqlText &change : std::as_const(changes))
        SqlWork->ExecSQL(change);
    save.Commit();
    TPlaces::Broadcast(RECORDSCHANGED, int(siCeny), QVariantList());
    return !question.Cancelled();
}

QList<int> ChooseSalePriceClasses()
{
    const auto list = TPlaces::Place(siKlasyCen)
                          ->ChooseRecord({.Caption = "Wybierz klasę dla której naliczasz cenę", .Several = true});
    if (!list || !list->HasRecords())
        return {};
    QList<int> classes;
    for (const QVariant &checked : CheckedKeysOf(*list))
        classes += checked.toInt();
    return classes.isEmpty() ? QList{list->KeyValue().toInt()} : classes;
}
