#include "documents/turnover/C_ZObrotyTowaru.h"

#include <QComboBox>

#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "documents/turnover/E_ObrotyTowKontr.h"
#include "documents/turnover/F_DBCZObrotyTowaru.h"
#include "framework/filters/TFilterConteners.h"
#include "platform/forms/TDBGridMT.h"
#include "support/TTestRegister.h"

namespace {

/// The documents that a test adds have keys that begin with "t-", and are gone after it.
class TGoodsTurnover : public TTestRegister
{
protected:
    explicit TGoodsTurnover(const QString &login = "biuro") : TTestRegister(login) {}
    ~TGoodsTurnover() override
    {
        SqlWork->ExecSQL("DELETE FROM opng WHERE GUID LIKE 't-%'");
        SqlWork->ExecSQL("DELETE FROM oppo WHERE GUID LIKE 't-%'");
    }

    /// A document with one position of the goods "t-goods"; both have that key.
    static void Add(const QString &key, int kind, const TSqlText &position, const TSqlText &header = "opis = ''")
    {
        SqlWork->ExecSQL(TSqlText("INSERT INTO opng SET GUID = ?, nrdokfin = ?, rodzaj = ?, datasprzed = '2020-03-10', "
                                  "grupaoper = (SELECT grupa FROM operdoc WHERE rodzaj = ?), ",
                                  key, key, kind, kind) +
                         header);
        SqlWork->ExecSQL(TSqlText("INSERT INTO oppo SET GUID = ?, idnoper = ?, idnoperfin = ?, rodzaj = ?, "
                                  "idntowr = 't-goods', datawplywu = '2020-03-10', ",
                                  key, key, key, kind) +
                         position);
    }
    /// Ten are bought for 600, two moved, four sold for 400, and one of those comes back.
    static void AddTrade()
    {
        Add("t-buy", 5, "domagazynu = 1, ilosc = 10, iloscpozost = 5, wartnet = 600, wartmag = 600");
        Add("t-move", 9, "zmagazynu = 1, domagazynu = 2, ilosc = 2, iloscpozost = 2, wartnet = 120, wartmag = 120");
        Add("t-sell", 1, "zmagazynu = 1, ilosc = 4, wartnet = 400, wartmag = 240, GUID_dostawy = 't-buy'",
            "KontrGUID = 't-customer'");
        Add("t-back", 3,
            "domagazynu = 1, ilosc = -1, iloscpozost = 1, wartnet = -100, wartmag = 60, guidkorpo = 't-sell'",
            "KontrGUID = 't-customer'");
        Add("t-draft", 1, "zmagazynu = 1, ilosc = 1, wartnet = 7, Tymczasowa = 1");
        Add("t-draft-back", 3, "domagazynu = 1, ilosc = -1, wartnet = -9, guidkorpo = 't-sell', Tymczasowa = 1");
        Add("t-deleted", 1, "zmagazynu = 1, ilosc = 1, wartnet = 11", "deleted = 1");
        Add("t-empty", 1, "zmagazynu = 1");
    }
    static QString KeysIn(const TShellZObrotyTowaru &list)
    {
        return QVariant(list.ShownKeys()).toStringList().join(' ');
    }
    static QString SumsOf(TClientDataSetBrowseShell &list, const QString &columns)
    {
        QStringList sums;
        for (const QString &column : columns.split(' '))
            sums += QString::number(list.GetDataSet()->Aggregate("Sum(" + column + ")").value<TDecimal>().ToDouble(),
                                    'g', 15);
        return sums.join(' ');
    }
    static QString SumOnServer(const TSqlText &sql) { return QString::number(Ask(sql).toDouble(), 'g', 15); }

    TShellZObrotyTowaru List;
};

class TGoodsTurnoverOfWorkshop : public TGoodsTurnover
{
protected:
    TGoodsTurnoverOfWorkshop() : TGoodsTurnover("mistrz") {}
};

TEST_F(TGoodsTurnover, CorrectionsCountWithTheirSignAndDraftsAndDeletedDocumentsNever)
{
    AddTrade();
    List.FilterByGoodsFromList("t-goods");
    EXPECT_EQ(KeysIn(List), "t-buy t-move t-sell t-back t-draft-back");
    EXPECT_EQ(SumsOf(List, "ilosc_r ilosc_p ilosc_tp wartnet_r wartnet_p zysk_r"), "6 13 1 420 720 120");
    const auto below = [&](const char *share) {
        return List.GetDataSet()->Aggregate(List.FieldDefs()[share].FooterSum()).value<TDecimal>().ToDouble();
    };
    EXPECT_NEAR(below("marza_r"), 100 * 120 / 420., 0.01);
    EXPECT_NEAR(below("narzut_r"), 100 * 120 / 300., 0.01);

    List.FilterByGoodsAndContractor("t-goods", {}, 1);
    EXPECT_EQ(SumsOf(List, "iloscpozost"), "6") << "the two that were moved are left in the other warehouse";
    List.FilterByGoodsAndContractor("t-goods", {}, 2);
    EXPECT_EQ(KeysIn(List), "t-move");
    EXPECT_EQ(SumsOf(List, "ilosc_r ilosc_p wartnet_r wartnet_p"), "0 2 0 120");
    EXPECT_TRUE(List.GetDataSet()->Aggregate(List.FieldDefs()["marza_r"].FooterSum()).isNull());

    List.FilterByContractor("t-customer");
    ASSERT_TRUE(List.LocateKey("t-sell"));
    EXPECT_EQ(List["marza_r"]->AsDecimal(), 40);
    List.Related.Reopen();
    EXPECT_EQ(List.Related.GetDataSet()->RecordCount(), 3);
    EXPECT_EQ(List.Related["powiazanie"]->AsString(), "Dostawa");
}

TEST_F(TGoodsTurnover, TypedReturnsAreTakenOffTheSideThatTheyGiveBack)
{
    AddTrade();
    Add("t-note", 16, "domagazynu = 1, ilosc = -1, wartnet = -100, wartmag = 60");
    Add("t-return", 70, "domagazynu = 1, ilosc = -1, wartnet = -100, wartmag = 60");
    Add("t-sent-back", 17, "zmagazynu = 1, ilosc = -1, wartnet = -60, wartmag = 60");
    Add("t-not-made", 15, "zmagazynu = 1, ilosc = -1, wartnet = -60, wartmag = 60, guidkorpo = 't-buy'");
    List.FilterByGoodsFromList("t-goods");
    EXPECT_EQ(SumsOf(List, "wartnet_r wartnet_p zysk_r"), "220 600 40");
}

TEST_F(TGoodsTurnover, WhatWasSoldTooCheapIsListedAlsoWhenItLeftWithADeliveryNote)
{
    AddTrade();
    for (const char *const note : {"t-invoiced", "t-note"})
        Add(note, 10, "zmagazynu = 1, ilosc = 1, wartnet = 100");
    SqlWork->ExecSQL("UPDATE oppo SET idnoperfin = 't-sell' WHERE GUID = 't-invoiced'");
    SqlWork->ExecSQL("UPDATE oppo SET cena_minimalna = 150 WHERE idntowr = 't-goods'");
    List.FilterByGoodsFromList("t-goods");
    List.SetOpenParam(tvBelowMinimalPrice, true);
    EXPECT_EQ(KeysIn(List), "t-sell t-invoiced");
}

TEST_F(TGoodsTurnover, WhatWasGivenAwayAndComesBackCostsNothing)
{
    Add("t-gift", 1, "zmagazynu = 1, ilosc = 2, wartmag = 120");
    Add("t-gift-back", 3, "domagazynu = 1, ilosc = -1, wartmag = 60, guidkorpo = 't-gift'");
    List.FilterByGoodsFromList("t-goods");
    EXPECT_EQ(SumsOf(List, "zysk_r"), "-60");
}

TEST_F(TGoodsTurnover, WithEveryColumnItAddsUpToTheRegisterAndTheStock)
{
    List.FilterByOrder("none");
    EXPECT_FALSE(List.HasRecords());
    for (TField *const column : List.GetDataSet()->Fields())
        column->SetVisible(true);
    ASSERT_TRUE(List.ReadShownColumns());

    List.FilterByGoods(0, {}, {}, 5); // a purchase is taken from nothing: all of them
    // What comes back to the workshop's store is typed without a sign, what a count finds missing with one.
    EXPECT_EQ(SumsOf(List, "wartnet_r"),
              SumOnServer("SELECT SUM(IF(rodzaj = 39 OR rodzaj IN (14, 19) AND KorektaGUID = '', -netto, netto)) "
                          "FROM opng WHERE (grupaoper = 0 OR rodzaj IN (9, 10, 11, 14, 16, 18, 19, 39, 70, 103)) AND "
                          "FVRUdoWZ = 0 AND Tymczasowa = 0"));
    EXPECT_EQ(SumsOf(List, "wartmag_p-wartmag_r"), SumOnServer("SELECT SUM(wartosc) FROM TowrPo"));
    List.SetOpenParam(tvLeftByFifo, true);
    EXPECT_EQ(SumsOf(List, "iloscpozost"), SumOnServer("SELECT SUM(ilosc) FROM TowrPo"));
}

TEST_F(TGoodsTurnoverOfWorkshop, LearnsNothingOfPurchasesOrProfit)
{
    AddTrade();
    List.FilterByGoodsFromList("t-goods");
    EXPECT_EQ(KeysIn(List), "t-move t-sell t-back t-draft-back");
    EXPECT_EQ(SumsOf(List, "wartnet_r wartnet_p"), "300 0");
    ASSERT_TRUE(List.LocateKey("t-sell"));
    for (const char *const column : {"zysk_r", "marza_r", "narzut_r", "wartmag_r", "cenamag"})
        EXPECT_TRUE(List[column]->IsNull() && !List.FieldDefs()[column].CanBeSeen()) << column;
    List.Related.Reopen();
    EXPECT_FALSE(List.Related.LocateKey("t-buy"));

    Answer("Pole_Zysk_visible", "OK");
    EXPECT_FALSE(ShowObrotyTowaru("t-goods", spMonth));
}

TEST_F(TGoodsTurnover, TheMainListTakesGoodsAndContractorAndKeepsItsViewWhenNoWarehouseIsChosen)
{
    AddTrade();
    auto &list = TPlaces::Shell<TShellZObrotyTowaru>(siObrotyTowaru);
    Main.MergeChild(new TFDBCZObrotyTowaru(list));
    list.FilterByGoodsAndContractor("t-goods", "t-customer", 0);
    EXPECT_EQ(KeysIn(list), "t-sell t-back");

    auto *const views = Main.findChild<QComboBox *>("Views");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    views->setCurrentIndex(tvOfWarehouse);
    Q_EMIT views->activated(tvOfWarehouse);
    EXPECT_EQ(views->currentIndex(), tvAll);
    EXPECT_EQ(KeysIn(list), "t-sell t-back");

    for (const int warehouse : {1, 2}) { // that view, and once more
        Person.Expect([=](QDialog &dialog) {
            dialog.findChild<TDBGridMT *>()->DataSet()->Locate("IdnMagazynu", warehouse);
            TTestUser::Press(dialog, "OK");
        });
        views->setCurrentIndex(tvOfWarehouse);
        Q_EMIT views->activated(tvOfWarehouse);
        EXPECT_EQ(list.Warehouse(), warehouse);
    }
}

TEST_F(TGoodsTurnover, ADeliveryThatIsUsedUpIsOfferedOnlyToThePositionThatHasIt)
{
    AddTrade();
    Add("t-used", 12, "domagazynu = 1, ilosc = 3, wydano = 3");
    Add("t-rw", 11, "zmagazynu = 1, ilosc = 3");
    SqlWork->ExecSQL("UPDATE oppo SET iloscpozost = ABS(ilosc) - wydano WHERE idntowr = 't-goods' AND domagazynu <> 0");
    const std::tuple<int, int, QString, QString> cases[]{{11, 2, "", "t-move"},
                                                         {15, 2, "", "t-move"},
                                                         {18, 2, "", "t-move"},
                                                         {11, 1, "", "t-buy t-back t-draft-back"},
                                                         {11, 1, "t-used", "t-buy t-back t-draft-back t-used"},
                                                         {3, 1, "t-sell", "t-sell"},
                                                         {70, 1, "", "t-rw"}};
    for (const auto &[kind, warehouse, position, offered] : cases) {
        List.FilterByGoods(warehouse, position, "t-goods", kind);
        EXPECT_EQ(KeysIn(List), offered);
        List.GetFilters()->Filters.SetAllActive(false); // as by a click above the list
        List.Reopen();
        EXPECT_EQ(KeysIn(List), offered);
    }

    QTimer chooses;
    chooses.callOnTimeout([] {
        if (auto *const window = qobject_cast<TFDBCZObrotyTowaru *>(QApplication::activeModalWidget()))
            TTestUser::Press(*window, "Wybierz");
    });
    chooses.start(10);
    QString delivery, goods = "t-goods";
    TDecimal quantity;
    ASSERT_TRUE(TDBPlacesZObrotyTowaru::ChooseDeliveryForIssue(2, delivery, quantity, 11, goods));
    EXPECT_EQ(delivery, "t-move");
    EXPECT_EQ(quantity, 2);
}

TEST_F(TGoodsTurnover, PeriodsDoNotFallApartIntoDays)
{
    AddTrade();
    SqlWork->ExecSQL("UPDATE opng SET datasprzed = IF(rodzaj = 3, '2020-04-02', '2020-03-20') "
                     "WHERE GUID IN ('t-sell', 't-back')");
    const std::pair<TSQLPeriod, QString> cases[]{
        {spWeek, "2020 tydz. 11: 120, 2020 tydz. 12: 400, 2020 tydz. 14: -100"},
        {spMonth, "2020 m-c 03: 520, 2020 m-c 04: -100"},
        {spQuarter, "2020 kwar. 1: 520, 2020 kwar. 2: -100"},
        {spYear, "2020r.: 420"},
        {spDay, "2020-03-10: 120, 2020-03-20: 400, 2020-04-02: -100"}};
    for (const auto &[period, expected] : cases) {
        TShlObrotyOkresami rows("PO.idntowr = 't-goods'", period);
        QStringList found;
        for (rows.Reopen(); !rows.Eof(); rows.Next())
            found += QString("%1: %2").arg(rows["datasprzed"]->AsString()).arg(rows["wartnet_r"]->AsInteger());
        EXPECT_EQ(found.join(", "), expected);
    }
}

} // namespace
