#include "documents/prices/C_CenyObj.h"

#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/prices/C_Prices.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"
#include "support/TTestTable.h"

namespace {

class CenyObj : public TTestDocuments
{
protected:
    /// The server's first candidate is the workstation's answer.
    static void ExpectSamePrice(const TDataSet &pair, int kind, int currency)
    {
        const QDate today = QDate::currentDate();
        const TPriceQuestion question{.SalePrices = kind == dkFaktura,
                                      .Kind = kind,
                                      .Date = today,
                                      .Goods = pair["goods"]->AsString(),
                                      .KontrGUID = pair["GUID"]->AsString(),
                                      .AkwizytorGUID = pair["AkwizytorGUID"]->AsString(),
                                      .PriceClass = pair["klasacenowa"]->AsInteger(),
                                      .Discount = pair["rabat"]->AsDecimal(),
                                      .Currency = currency,
                                      .PositionRate = GetExchangeRateBefore(currency, 0, today)};
        const TPriceAnswer own = GetPositionPrice(question);
        TTestTable header("opng", {QString("rodzaj=%1 Waluta=%2 KontrGUID=%3 kontrklasacenowa=%4 kontrrabat=%5")
                                       .arg(kind)
                                       .arg(currency)
                                       .arg(question.KontrGUID)
                                       .arg(question.PriceClass)
                                       .arg(question.Discount.ToString())});
        TTestTable position("oppo", {"cenanet=0 rabat=0 idncennik=0 idntowr=" + question.Goods});
        TCenyObj().CalculateGuarded(*position, *header);
        SCOPED_TRACE(
            qPrintable(QString("%1 %2 %3 %4").arg(question.KontrGUID, question.Goods).arg(kind).arg(currency)));
        position.Expect(
            QString("%1=%2 rabat=%3 idncennik=%4")
                .arg(own.Gross ? "cenabrt" : "cenanet", own.Price.value_or(0).ToString(), own.Discount.ToString())
                .arg(own.FromOffer ? 0 : own.PriceClass));
    }
};

TEST_F(CenyObj, GivesThePricesThatTheWorkstationGives)
{
    SqlWork->ExecSQL("UPDATE oferty SET warunek = ''");
    // Contractors of every sort of terms, with goods of every sort; and whoever has an offer or a row of the matrix.
    const auto pairs = SqlWork->OpenQuery(
        "SELECT k.*, p.goods FROM kontrah k JOIN ("
        "SELECT c.GUID, t.GUID AS goods FROM "
        "(SELECT MIN(GUID) AS GUID FROM kontrah GROUP BY klasacenowa, klasarabatowa, rabat "
        " UNION SELECT GuidK FROM matrab) c, "
        "(SELECT MIN(GUID) AS GUID FROM TowrNg GROUP BY klasarabatowa, SUBSTRING_INDEX(TreeNode, '|', 2) "
        " UNION SELECT MIN(idntowr) FROM cennik WHERE Cena_promocyjna > 0) t "
        "UNION SELECT kontrGUID, idntowr FROM oferty UNION SELECT GuidK, GuidT FROM matrab WHERE GuidT <> '') p USING "
        "(GUID)");
    ASSERT_GT(pairs->RecordCount(), 30);
    for (; !pairs->Eof() && !HasFailure(); pairs->Next()) {
        FallsBackToFirstClass.Set(pairs->RecNo() % 2);
        ExpectSamePrice(*pairs, dkFaktura, pairs->RecNo() % 3 == 0 ? 978 : 0);
        ExpectSamePrice(*pairs, dkFakturaZakupu, 0);
        ExpectSamePrice(*pairs, dkPW, 0);
    }
}

TEST_F(CenyObj, PassesOverAnOfferWhoseConditionIsNotMet)
{
    const QString goods = NewGoods("CENA-1"), customer = Contractor("WIELBUD");
    SqlWork->ExecSQL(
        {"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT CONCAT('C', idn), ?, idn, 100 FROM klasycen", goods});
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, warunek, dataoferty) "
                      "VALUES ('O', ?, ?, 80, 'cała paleta', CURRENT_DATE)",
                      goods, customer});
    TDSprzedaz sale;
    sale.NewPriceRetrieval = true;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = customer, .SourceWarehouse = 1}));
    ExpectTold(Person, "cała paleta", "Nie");
    sale.AddPosition(goods, 1);
    ExpectValues(*sale.Positions().GetDataSet(), "cenanet=100");

    ExpectTold(Person, "Czy przeliczyć dla niego ceny?", "Tak");
    ExpectTold(Person, "Cena: 80,00", "Tak");
    TINgPoCOMSprzed &document = sale.GetDocObject();
    EXPECT_TRUE(TCenyObj().RecalcForContractor(*document.GetPoDataSet(), *document.GetDataSet()));
    ExpectValues(*document.GetPoDataSet(), "cenanet=80 wartnet=80");
}

} // namespace
