#include "C_Prices.h"

#include "C_PriceSettings.h"
#include "documents/settings/C_OPNGInfo.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"

namespace {

void ForEachPriceRow(const TSqlText &sql, const std::function<void(const TDataSet &row)> &read)
{
    for (const auto rows = SqlWork->OpenQuery(sql); !rows->Eof(); rows->Next())
        read(*rows);
}

TCurrencyRate CurrencyOfRow(const TDataSet &row)
{
    return {row["waluta"]->AsInteger(), row["kurs"]->AsDecimal(), row["symbol_waluty"]->AsString()};
}

/// The path itself and the branches above it, however they end.
QVariantList BranchesOver(const QString &path)
{
    QVariantList branches;
    for (QString branch = path; !branch.isEmpty(); branch = branch.section('|', 0, -2)) {
        branches << branch << QString(branch + '|');
        if (!branch.contains('|'))
            break;
    }
    return branches;
}

/// The goods, their prices, and what hangs on single keys.
TPriceFacts ReadListFacts(const TPriceQuestion &question)
{
    const auto rateOf = [&](const TSqlText &currency) {
        return TCurrencyRate::Columns(currency, question.RateTable, question.Date);
    };
    TPriceFacts facts;
    const bool allGross = OPNGInfo.CenyBruttoWCenniku();
    ForEachPriceRow(
        "SELECT T.TreeNode, T.klasarabatowa, T.cenaewid, T.cenazkpnet, A.rabat AS rabat_akwizytora, "
        "B.KlasaRabatowa AS klasa_kontrahenta, R.cennik, R.procent, "
        "D.kurs AS kurs_dokumentu, D.symbol_waluty AS waluta_dokumentu, C.klasa, C.waluta, C.cena, C.Cena_promocyjna, "
        "C.waznoscod, C.waznoscdo, C.rabat, K.czy_ceny_brt, " +
            rateOf("C.waluta") + " FROM TowrNg T JOIN (SELECT " + rateOf(TSqlText::Value(question.Currency)) +
            TSqlText(") D LEFT JOIN kontrah A ON A.GUID = ? "
                     "LEFT JOIN kontrah B ON B.GUID = ? LEFT JOIN tabrabat R "
                     "ON R.klasarabattowar = T.klasarabatowa AND R.klasarabatkontrah = B.KlasaRabatowa "
                     "LEFT JOIN cennik C ON C.idntowr = T.GUID AND C.czyzakup = ? "
                     "LEFT JOIN klasycen K ON K.idn = C.klasa WHERE T.GUID = ? ORDER BY C.klasa",
                     question.AkwizytorGUID, question.KontrGUID, int(!question.SalePrices), question.Goods),
        [&](const TDataSet &row) {
            facts.TreeNode = row["TreeNode"]->AsString();
            facts.GoodsDiscountClass = row["klasarabatowa"]->AsInteger();
            facts.EvidencePrice = row["cenaewid"]->AsDecimal();
            facts.LastPurchasePrice = row["cenazkpnet"]->AsDecimal();
            facts.AcquirerDiscount = row["rabat_akwizytora"]->AsDecimal();
            facts.DocumentCurrency = {question.Currency, row["kurs_dokumentu"]->AsDecimal(),
                                      row["waluta_dokumentu"]->AsString()};
            facts.KontrDiscountClass = row["klasa_kontrahenta"]->AsInteger();
            if (!row["cennik"]->IsNull())
                facts.ClassDiscount = {row["cennik"]->AsInteger(), row["procent"]->AsDecimal()};
            if (!row["klasa"]->IsNull())
                facts.Prices += {.PriceClass = row["klasa"]->AsInteger(),
                                 .Price = row["cena"]->AsDecimal(),
                                 .Currency = CurrencyOfRow(row),
                                 .Gross = allGross || row["czy_ceny_brt"]->AsInteger() != 0,
                                 .Promotional = row["Cena_promocyjna"]->AsDecimal(),
                                 .PromotionFrom = row["waznoscod"]->AsDate(),
                                 .PromotionTo = row["waznoscdo"]->AsDate(),
                                 .Discount = row["rabat"]->AsDecimal()};
        });
    return facts;
}

QList<TOffer> ReadOffers(const TPriceQuestion &question)
{
    QList<TOffer> offers;
    ForEachPriceRow(
        "SELECT O.cena, O.cenazaile, O.rabat, O.waluta, O.czy_ceny_brt, O.warunek, " +
            TCurrencyRate::Columns("O.waluta", question.RateTable, question.Date) +
            TSqlText(" FROM oferty O WHERE O.idntowr = ? AND O.kontrGUID = ? AND O.dataoferty <= CURRENT_DATE "
                     "AND O.status = 0 AND O.cena <> 0 ORDER BY O.dataoferty DESC, O.idn DESC",
                     question.Goods, question.KontrGUID),
        [&](const TDataSet &row) {
            offers += {row["cena"]->AsDecimal(), row["cenazaile"]->AsDecimal(),         row["rabat"]->AsDecimal(),
                       CurrencyOfRow(row),       row["czy_ceny_brt"]->AsInteger() != 0, row["warunek"]->AsString()};
        });
    return offers;
}

/// Those that may apply; the rule decides.
QList<TMatrixRow> ReadMatrix(const TPriceQuestion &question)
{
    QList<TMatrixRow> matrix;
    ForEachPriceRow({"SELECT * FROM matrab WHERE (GuidK <> '' AND GuidK IN (?, ?) OR kontrahent IN (?)) "
                     "AND (GuidT = ? OR towar <> '' OR klasarabattowar <> 0) ORDER BY idn",
                     question.KontrGUID, question.AkwizytorGUID, BranchesOver(question.KontrPattern), question.Goods},
                    [&](const TDataSet &row) {
                        matrix += {.Goods = row["GuidT"]->AsString(),
                                   .GoodsPath = row["towar"]->AsString(),
                                   .GoodsDiscountClass = row["klasarabattowar"]->AsInteger(),
                                   .Contractor = row["GuidK"]->AsString(),
                                   .ContractorPath = row["kontrahent"]->AsString(),
                                   .PriceClass = row["cennik"]->AsInteger(),
                                   .Percent = row["procent"]->AsDecimal(),
                                   .Priority = row["priorytet"]->AsInteger(),
                                   .ValidUntil = row["waznosc"]->AsDate(),
                                   .Condition = row["warunek"]->AsString()};
                    });
    return matrix;
}

TPriceFacts ReadPriceFacts(const TPriceQuestion &question)
{
    TPriceFacts facts = ReadListFacts(question);
    facts.Offers = ReadOffers(question);
    if (question.SalePrices)
        facts.Matrix = ReadMatrix(question);
    return facts;
}

TPricePolicy CompanyPricePolicy(bool inPositionsEditor)
{
    return {.HierarchicalDiscounts = HierarchicalDiscounts() == 1,
            .DiscountsExpire = DiscountsExpire(),
            .AsksDiscountCondition = inPositionsEditor && AsksDiscountCondition(),
            .Promotions = PromotionsActive(),
            .FallsBackToFirstClass = FallsBackToFirstClass(),
            .EvidencePriceOnPW = EvidencePriceOnPW(),
            .EvidencePriceOnRW = EvidencePriceOnRW(),
            .EvidencePriceOnStockTaking = EvidencePriceOnStockTaking(),
            .HomePlaces = CenyPrecisionPLN(),
            .ForeignPlaces = OPNGInfo.CenyPrecisionWalutowe(),
            .Ask = [](const QString &text) { return DBScreenApp->AskYesNo(text); }};
}

} // namespace

TPriceAnswer GetPositionPrice(const TPriceQuestion &question, bool inPositionsEditor)
{
    return PriceByRules(question, ReadPriceFacts(question), CompanyPricePolicy(inPositionsEditor));
}

TDiscountSpan GetCatalogueDiscount(const TPriceQuestion &question)
{
    return CatalogueByRules(question, question.SalePrices ? ReadPriceFacts(question) : TPriceFacts(),
                            CompanyPricePolicy(true));
}

TDecimal GetPriceInDocumentCurrency(const QString &goods, int priceClass, int currency, int rateTable, bool purchase)
{
    const QDate today = QDate::currentDate(), tomorrow = today.addDays(1);
    const TPriceFacts facts = ReadListFacts(
        {.SalePrices = !purchase, .Date = tomorrow, .Goods = goods, .Currency = currency, .RateTable = rateTable});
    const TListPrice *const row = ListPriceOfClass(facts.Prices, priceClass, currency);
    if (!row)
        return 0;
    const TDecimal price = row->PriceOn(today, PromotionsActive());
    const int places = OPNGInfo.CenyPrecisionWalutowe();
    if (row->Currency.Currency == currency)
        return price.Rounded(places);
    return (price * row->Currency.Rate(tomorrow)).DividedBy(facts.DocumentCurrency.Rate(tomorrow), places);
}

TSqlText BuildDiscountMatrixListSQL(TMatrixListMode mode, const QString &guid, const QString &path)
{
    const TSqlText all = "SELECT T.Symbol as TowrSymbol, K.Symbol AS KontrSymbol, M.* FROM matrab M "
                         "LEFT JOIN TowrNg T ON T.GUID = M.GuidT LEFT JOIN kontrah K ON K.GUID = M.GuidK ";
    // Rows for a discount class have neither key nor path, and are listed for everybody.
    const QVariantList branches = BranchesOver(path) << QString("");
    if (mode == mlOfGoods)
        return all + TSqlText("WHERE (M.towar IN (?) AND M.GuidT = '' OR M.GuidT = ?)", branches, guid);
    if (mode == mlOfContractor)
        return all + TSqlText("WHERE (M.kontrahent IN (?) AND M.GuidK = '' OR M.GuidK = ?)", branches, guid);
    return all;
}
