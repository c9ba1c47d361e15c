#include "documents/turnover/C_SprzedZysk.h"

#include "framework/filters/TFilterConteners.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"

namespace {

class SprzedZysk : public TTestDocuments
{
protected:
    SprzedZysk() { Profit.GetFilters()->Filters.SetAllActive(false); }

    TDecimal Footer(const QString &column) const
    {
        return TFieldDefsCollection::FindAggregateField(*Profit.GetDataSet(), column)->AsDecimal();
    }
    static void Issue(const TNgTransact &start, const QString &goods, int quantity, int price)
    {
        TDSprzedaz document;
        ASSERT_TRUE(document.NewDocument(start));
        document.AddPosition(goods, quantity, TDecimal(price));
        ASSERT_TRUE(document.GetDocObject().ApplyChanges());
    }

    TSprzedZyskShell Profit;
};

} // namespace

TEST_F(SprzedZysk, EveryGroupingAddsUpToTheDocuments)
{
    const TDecimal net = SqlWork->GetFloatValue("SELECT SUM(netto) FROM v_sprzedaz_kontrah");
    const TDecimal earned = SqlWork->GetFloatValue("SELECT SUM(zysk) FROM v_sprzedaz_kontrah");
    for (int grouping = pgContractor; grouping <= pgVoivodeship; ++grouping) {
        SCOPED_TRACE(grouping);
        Profit.Context = {};
        Profit.SetOpenParam(grouping, false);
        Profit.Reopen();
        EXPECT_EQ(Footer("Wartnetto"), net);
        EXPECT_EQ(Footer("Zysk"), earned);

        const TDecimal ofFirst = Profit["Zysk"]->AsDecimal();
        Profit.Context = QVariantList{grouping, Profit.KeyValue()};
        Profit.SetOpenParam(Profit.FirstGrouping(), true);
        EXPECT_EQ(Footer("Zysk"), ofFirst);
        EXPECT_FALSE(Profit.ProfitFilterCaption().isEmpty());
    }
}

TEST_F(SprzedZysk, WhatIsGivenAwayIsALoss)
{
    const QString goods = NewGoods("GRATIS");
    Profit.Context = QVariantList{int(pgGoods), goods};
    Profit.Reopen();
    EXPECT_EQ(Footer("Marza"), 0);

    Issue({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}, goods, 10, 30);
    Issue({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}, goods, 2, 50);
    {
        const TSaveScope undone(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"UPDATE oppo SET wartnet = 0 WHERE idntowr = ? AND zmagazynu = 1", goods});
        Profit.Reopen();
    }
    ExpectValues(*Profit.GetDataSet(), "ilosc=2 Wartosc=60 Zysk=-60 Narzut=-100");
    EXPECT_EQ(Profit["Marza"]->DisplayText(), "-");
    ExpectBooksInOrder();
}

TEST_F(SprzedZysk, TheNightlyFiguresFollowSalesVisitsAndPayments)
{
    EXPECT_GT(SqlWork->GetFloatValue("SELECT SUM(zysk_90) FROM kontrah"), 0);

    const TSaveScope undone(*SqlWork->GetConnection());
    SqlWork->ExecSQL("INSERT INTO kontrah (GUID, Symbol) VALUES ('k', 'NOCNY')");
    const auto ago = [](int days) { return QDate::currentDate().addDays(-days); };
    const auto sell = [&](const char *key, int days, int net, int cost, int deleted = 0) {
        SqlWork->ExecSQL({"INSERT INTO opng (GUID, rodzaj, KontrGUID, datawystaw, dataplatnosci, netto, brutto, "
                          "netto_bez_zaliczki, ewidenc, deleted) VALUES (?, 1, 'k', ?, ?, ?, ?, ?, ?, ?)",
                          key, ago(days), ago(days), net, net, net, cost, deleted});
    };
    sell("recent", 89, 100, 60);
    sell("older", 200, 300, 100);
    sell("forgotten", 365, 1000, 1);
    sell("deleted", 1, 1000, 1, 1);
    SqlWork->ExecSQL(
        {"INSERT INTO rozrach (idnoper, kwota, data) VALUES ('recent', 100, ?), ('older', 300, ?)", ago(79), ago(198)});
    SqlWork->ExecSQL({"INSERT INTO crm_commisions (GUID, Rodzaj, StartTime) VALUES ('v1', 5, ?), ('v2', 5, ?), "
                      "('v3', 5, ?)",
                      ago(3), ago(100), ago(-3)});
    // Whoever is only told of the visit to another has not been visited.
    SqlWork->ExecSQL("INSERT INTO crm_commisions (GUID, Rodzaj, StartTime) SELECT 'v4', 5, StartTime FROM "
                     "crm_commisions WHERE GUID = 'v1'");
    SqlWork->ExecSQL("INSERT INTO crm_usr_links (commisionGUID, KontrGUID, poziom) VALUES ('v1', 'k', 4), "
                     "('v2', 'k', 4), ('v3', 'k', 4), ('v4', 'k', 3)");
    SqlWork->ExecSQL("CALL _Contractor_Statistics()");
    ExpectValues(*SqlWork->OpenQuery("SELECT * FROM kontrah WHERE GUID = 'k'"),
                 "obrot_90=100 obrot_365=400 zysk_90=40 zysk_365=240 opozn_sr90=10 opozn_sr365=4 liczba_wizyt_90=1 "
                 "liczba_wizyt_365=2");
}
