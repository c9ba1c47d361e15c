#include "documents/prices/C_CenyObj.h"

#include "documents/buffer/D_OpngE.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"
#include "support/TTestTable.h"

using CenyObj = TTestDocuments;

TEST_F(CenyObj, ComparesWhatWasBoughtAndOfferedWithoutVat)
{
    const QString goods = NewGoods("CENA-0");
    SqlWork->ExecSQL(
        {"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, czy_ceny_brt) VALUES ('brutto', ?, ?, 24.6, 1)", goods,
         Contractor("STALCENT")});
    ExpectValues(*SqlWork->OpenQuery({"CALL web_offer_tools('Get.Towr.History', '', '', ?, '', '', '')", goods}),
                 "cenanet=20");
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

    ExpectTold(Person, "Cena: 80,00", "Tak");
    TINgPoCOMSprzed &document = sale.GetDocObject();
    TCenyObj().RecalcForContractor(*document.GetPoDataSet(), *document.GetDataSet());
    ExpectValues(*document.GetPoDataSet(), "cenanet=80 wartnet=80");
}

/// What comes back has the price at which it went, in both editors.
TEST_F(CenyObj, ReturnsHaveThePriceOfTheirSide)
{
    const QString goods = NewGoods("CENA-2"), partner = Contractor("WIELBUD");
    SqlWork->ExecSQL(
        {"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT CONCAT('Z', idn), ?, idn, 100 FROM klasycen", goods});
    SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, czyzakup, klasa, cena) VALUES ('Z', ?, 1, 0, 60)", goods});
    const struct
    {
        TNgTransact Start;
        int Price;
    } cases[]{{{.Kind = dkMinusWZ, .KontrGUID = partner, .TargetWarehouse = 1}, 100},
              {{.Kind = dkZwrot, .KontrGUID = partner, .TargetWarehouse = 1}, 100},
              {{.Kind = dkMinusPZ, .KontrGUID = partner, .SourceWarehouse = 1}, 60},
              {{.Kind = dkPZ, .KontrGUID = partner, .TargetWarehouse = 1}, 60},
              {{.Kind = dkRoznicaDostawy, .KontrGUID = partner, .TargetWarehouse = 1}, 60}};
    for (const auto &[start, price] : cases) {
        TDSprzedaz sale;
        ASSERT_TRUE(sale.NewDocument(start));
        sale.AddPosition(goods, 1);
        EXPECT_EQ(sale.Positions()["cenanet"]->AsDecimal(), price) << start.Kind;
        if (!EditsInBuffer(start.Kind))
            continue;
        TDOpngE buffer;
        ASSERT_TRUE(buffer.NewDocument(start));
        buffer.AddPosition(goods, 1);
        EXPECT_EQ(buffer.Positions["cenanet"]->AsDecimal(), price) << start.Kind;
        buffer.Close();
    }
}
