#include "C_CenyRabaty.h"

#include "E_YesNoAll.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/settings/C_OPNGInfo.h"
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
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> PurchasePriceBeforeDiscount("OPNGINFOPATH", "Cena_przed_rabatem_do_cen_zakupu", false);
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

/// Goods that were bought and have no sale price at all get an empty one, which reminds of it.
static void MakeMissingSalePricesOf(const TSqlText &goods, int currency)
{
    if (MakesMissingSalePrices())
        SqlWork->ExecSQL(TSqlText("INSERT INTO cennik (guid, klasa, waluta, idntowr) SELECT _New_GUID(), 1, ?, T.GUID "
                                  "FROM TowrNg T WHERE NOT EXISTS (SELECT 1 FROM cennik C WHERE C.idntowr = T.GUID "
                                  "AND C.czyzakup = 0) AND T.GUID IN (",
                                  currency) +
                         goods + ")");
}

static TSqlText PutPrice(const QString &goods, bool purchase, int priceClass, int currency, const TDecimal &price,
                         const TDecimal &factor, int days)
{
    return {"INSERT INTO cennik (guid, idntowr, czyzakup, klasa, waluta, cena, wsp, waznoscod, waznoscdo) "
            "VALUES (?, ?, ?, ?, ?, ?, ?, CURRENT_DATE, CURRENT_DATE + INTERVAL ? DAY) "
            "ON DUPLICATE KEY UPDATE cena = VALUES(cena), wsp = VALUES(wsp)",
            NewGUIDString(),
            goods,
            int(purchase),
            priceClass,
            currency,
            QVariant::fromValue(price),
            QVariant::fromValue(factor),
            days};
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

void WriteCenaZakupuIfZakup(const TDataSet &header, TDataSet &positions)
{
    const int currency = header["waluta"]->AsInteger();
    const auto text = [&](const char *field) { return positions[field]->AsString(); };
    const auto number = [&](const char *field) { return positions[field]->AsDecimal(); };
    TEYesNoAll question("Zapis cen zakupu...");
    QList<TSqlText> changes;
    QList<std::pair<QString, TDecimal>> prices;
    QVariantList bought;
    // Of goods that stand there twice the last price counts. What goes back brings none.
    QHash<QString, int> last;
    const auto bringsPrice = [&] {
        return number("ilosc").Sign() >= 0 && number("cenanet").Abs() > TDecimal::FromUnits(1, 4) &&
               (text("idnoper") == text("idnoperfin") || !text("idnWZ").isEmpty());
    };
    for (positions.First(); !positions.Eof(); positions.Next())
        if (bringsPrice())
            last[text("idntowr")] = positions.RecNo();
    for (positions.First(); !positions.Eof(); positions.Next()) {
        const QString goods = text("idntowr");
        bought += goods;
        if (question.Ended() || last.value(goods) != positions.RecNo())
            continue;
        const bool asListed = number("ilosc").IsZero() || number("rabat").IsZero() || PurchasePriceBeforeDiscount();
        const TDecimal price =
            asListed ? number("cenanet") : number("wartnetwal").DividedBy(number("ilosc"), OPNGInfo.CenyPrecision());
        const TDecimal atHome = PriceAtHome(price, number("kurs"));
        const TDecimal stored = SqlWork->GetFloatValue(
            {"SELECT cena FROM cennik WHERE idntowr = ? AND waluta = ? AND czyzakup = 1", goods, currency}, -1);
        if (stored.Sign() < 0 ||
            ((stored - price).Abs() > TDecimal::FromUnits(999, 5) &&
             question.Ask(QString("Towar: %1\nSymbol: %2\n\nCena jest różna od ceny w systemie.\n"
                                  "Cena w bazie: %3, cena wprowadzana: %4\nCzy zachować w bazie kwotę wprowadzaną?")
                              .arg(text("TowrNazwa"), text("TowrSymb"), FormatNumber(PriceFormat, stored),
                                   FormatNumber(PriceFormat, price)))))
            changes += PutPrice(goods, true, 0, currency, price, 0, 365);
        if (question.Cancelled())
            continue;
        changes += TSqlText("UPDATE TowrNg SET cenazkpnet = ? WHERE GUID = ?", QVariant::fromValue(atHome), goods);
        prices.append({goods, atHome});
    }
    TSaveScope save(*SqlWork->GetConnection());
    const QString document = QStringList{header["nrdokfin"]->AsString(), header["nrdokmag"]->AsString()}.join(u' ');
    for (const auto &[goods, price] : std::as_const(prices))
        LogPurchasePrice(goods, document.trimmed(), price);
    for (const TSqlText &change : std::as_const(changes))
        SqlWork->ExecSQL(change);
    MakeMissingSalePricesOf({"?", bought}, currency);
    save.Commit();
    QVariantList changed;
    for (const auto &[goods, price] : std::as_const(prices))
        changed += goods;
    TPlaces::Broadcast(RECORDSCHANGED, int(siTowary), changed);
}

void RewritePurchasePrices(const QString &document)
{
    const auto call = [&](const char *step) {
        return TSqlText("CALL C_Kelt_xxNgPo_CenyRabaty(?, 'OP', 'E', ?, '', FALSE, FALSE, FALSE, '', '')",
                        QString("WriteCenaZakupu.") + step, document);
    };
    MakeMissingSalePricesOf({"SELECT idntowr FROM oppo WHERE idnoper = ?", document},
                            SqlWork->GetIntegerValue({"SELECT Waluta FROM opng WHERE GUID = ?", document}));
    if (SqlWork->GetIntegerValue(call("CzyDokumentMaCenyDoZapisu")) <= 0)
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
    if (!EDBChoiceExecuteChecked("Przepisywanie ceny zakupu do cennika i towaru", prices, {.Size = {800, 400}}))
        return;
    const QVariantList taken = CheckedKeysOf(prices);
    if (taken.isEmpty())
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"UPDATE t_WriteCenaZakupu SET checked = idntowr IN (?)", taken});
    for (prices.First(); !prices.Eof(); prices.Next())
        if (prices.IsChecked())
            LogPurchasePrice(prices.KeyValueAsString(),
                             QStringList{prices["RodzajNazwa"]->AsString(), prices["NrDokFin"]->AsString(),
                                         prices["NrDokMag"]->AsString()}
                                 .join(u' ')
                                 .simplified(),
                             PriceAtHome(prices["CenaNet"]->AsDecimal(), prices["kurs"]->AsDecimal()));
    SqlWork->ExecSQL(call("PrzepiszCeny"));
    save.Commit();
    TPlaces::Broadcast(RECORDSCHANGED, int(siTowary), taken);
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
        const TDecimal vat = SqlWork->GetFloatValue({"SELECT IF(_Class_Is_Gross(?), V.value, 0) FROM TowrNg T JOIN "
                                                     "v_erp_vat V ON V.ID = T.vat WHERE T.GUID = ?",
                                                     priceClass, goods});
        const TDecimal atHome = ComponentsPrice(goods, path, base, priceClass) * (vat + 1);
        const TDecimal factor = base.Sign() > 0 ? atHome.DividedBy(base, 4) : TDecimal(0);
        const auto rows = SqlWork->OpenQuery({"SELECT C.waluta, C.cena, W.Symbol FROM cennik C LEFT JOIN waluty W ON "
                                              "W.IDN = C.waluta WHERE C.idntowr = ? AND C.klasa = ? AND C.czyzakup = 0",
                                              goods, priceClass});
        if (rows->IsEmpty())
            changes += PutPrice(goods, false, priceClass, currency, AsPrice(FromHomeCurrency(currency, 0, atHome)),
                                factor, 360);
        for (; !rows->Eof() && !question.Ended(); rows->Next()) {
            const int own = (*rows)["waluta"]->AsInteger();
            const TDecimal before = (*rows)["cena"]->AsDecimal(), after = FromHomeCurrency(own, 0, atHome);
            if ((before - after).Abs() >= TDecimal::FromUnits(9, 3) &&
                question.Ask(QString("Weryfikacja zapisu w bazie ceny sprzedaży\ntowaru: \"%1\"\n\n"
                                     "Czy cenę %2 %4,\nzastąpić ceną %3 %4")
                                 .arg(goodsName, FormatNumber(MoneyFormat, before), FormatNumber(MoneyFormat, after),
                                      (*rows)["Symbol"]->AsString())))
                changes += PutPrice(goods, false, priceClass, own, AsPrice(after), factor, 360);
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
                          ->ChooseRecord({.Caption = "Wybierz klasę dla której naliczasz cenę", .MultiSelect = true});
    if (!list || !list->HasRecords())
        return {};
    if (list->CheckedRows().isEmpty())
        return {list->KeyValue().toInt()};
    QList<int> classes;
    for (list->First(); !list->Eof(); list->Next())
        if (list->IsChecked())
            classes += list->KeyValue().toInt();
    return classes;
}
