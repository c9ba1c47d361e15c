#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "masterdata/contractors/E_SposobyPlatnKontrahWizard.h"
#include "masterdata/discounts/C_CsvImport.h"
#include "masterdata/discounts/C_KlasyRabatowe.h"
#include "masterdata/discounts/C_Oferty.h"
#include "masterdata/discounts/C_Rabaty.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestMasterdata.h"
#include "support/TTestScreen.h"

namespace {

class TTermsOfSale : public TTestMasterdata
{
protected:
    TTermsOfSale() : TTestMasterdata("biuro") {}
    void TearDown() override { ExpectBooksInOrder(); }

    static QString Firm(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM kontrah WHERE Symbol = ?", QString(symbol)});
    }
    static QString Article(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", QString(symbol)});
    }
    static int Count(const TSqlText &rows) { return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM " + rows); }
};

TEST_F(TTermsOfSale, ADiscountIsGivenForGoods)
{
    const QString gate = Article("BRA-0001");
    TTestCard::With([&] { TPlaces::Place(siMacierzRabatow)->ExecuteCommand(gate, 0); },
                    [&](TEData &card) {
                        EXPECT_EQ(card.Shell()->GetDataSet()->RecordCount(), 3); // two for its branch, one for a class
                        EXPECT_EQ(TooLargeForSmallScreens(card), QStringList());
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        TTestUser::Type(card, "4,5"); // over the zero that stands there
                        EXPECT_THROW(card.ApplyUpdates(), EError) << "it is for nobody yet";
                        static_cast<TShlMatRab *>(card.Shell())->SetContractor(Firm("GABARYT"));
                        TTestUser::TakePicture(card);
                        EXPECT_TRUE(card.ApplyUpdates());
                        card.close();
                    });
    EXPECT_EQ(Count({"matrab WHERE GuidT = ? AND towar = '' AND procent = 4.5 AND cennik = 1 AND "
                     "waznosc = MAKEDATE(YEAR(NOW()) + 3, 1) - INTERVAL 1 DAY",
                     gate}),
              1);
}

TEST_F(TTermsOfSale, TheServerKeepsADiscountForOneCardFromItsNeighbours)
{
    SqlWork->ExecSQL({"INSERT INTO matrab (GUID, GuidK, GuidT, towar, cennik, procent) "
                      "SELECT 'one', ?, GUID, TreeNode, 1, 30 FROM TowrNg WHERE symbol = 'BRA-0002'",
                      Firm("BIURKO")});
    const auto discount = [](const char *symbol) {
        SqlWork->ExecSQL(
            {"CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_NG', ?, 0, 1, 1, CURRENT_DATE, '', '')", Firm("BIURKO")});
        SqlWork->ExecSQL({"CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_PO', ?, 1, 0, 0, 0, '', '')", Article(symbol)});
        const auto prices =
            SqlWork->OpenClientDataSet("CALL kelt_ceny_tool('CALC_CENA_RABAT_CALC_ALL', 0, '', 1, '', '', '', '')");
        return (*prices)["Rabat"]->AsDecimal();
    };
    EXPECT_EQ(discount("BRA-0002"), TDecimal(30));
    EXPECT_EQ(discount("BRA-0001"), TDecimal(0));
    SqlWork->ExecSQL("DELETE FROM matrab WHERE GUID = 'one'");
}

TEST_F(TTermsOfSale, AnAmountLeavesNoUnseenPercentage)
{
    TShlMatRab discounts({});
    discounts.Reopen();
    discounts.EditIfNeeded();
    discounts["czy_rabat_kwotowy"]->SetValue(1);
    discounts.Post();
    EXPECT_EQ(discounts["procent"]->AsDecimal(), TDecimal(0));
}

TEST_F(TTermsOfSale, GivingUpTheChoiceOfOtherGoodsLeavesTheDiscountAsItWas)
{
    TTestCard::With([&] { TPlaces::Place(siMacierzRabatow)->Browse(Firm("HALMET")); },
                    [&](TEData &card) {
                        card.Shell()->Locate("GuidK", Firm("HALMET"));
                        EXPECT_TRUE(QTest::qWaitFor(
                            [&] { return card.findChild<TFormView *>()->ControlOf("towar")->isVisible(); }));
                        bool asked = false;
                        Person.Expect([&](QDialog &dialog) { asked = true, TTestUser::Press(dialog, "Anuluj"); });
                        TTestUser::Press(card, "Klasyfikacja hierarchicz.");
                        EXPECT_TRUE(asked);
                        EXPECT_FALSE(card.HasChanges());
                        EXPECT_EQ((*card.Shell())["StatusT"]->AsString(), "dla klasyf. tow.: ...-Wyroby-Konstrukcje");
                        TTestUser::TakePicture(card);
                        card.close();
                    });
}

TEST_F(TTermsOfSale, AContractorGetsADiscountOnABranch)
{
    const QString firm = Firm("GMINA");
    TTestCard::With(
        [&] { TPlaces::Place(siMacierzRabatow)->Browse(firm); },
        [&](TEData &card) {
            Person.Expect([](QDialog &scope) { TTestUser::Key(scope, Qt::Key_Down), TTestUser::Press(scope, "OK"); });
            Person.Expect([](QDialog &tree) { TTestUser::Key(tree, Qt::Key_Down), TTestUser::Press(tree, "Wybierz"); });
            TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
            TTestUser::TurnTo(card);
            TTestCard::Enter(card, "procent", "3");
            EXPECT_TRUE(card.ApplyUpdates());
            card.close();
        });
    EXPECT_EQ(Count({"matrab m JOIN TreeDict t ON t.GUID = m.grupaGUID AND t.Symbol = m.towar "
                     "WHERE GuidK = ? AND procent = 3 AND rodzaj_rabatu_dla_t = 1",
                     firm}),
              1);
}

TEST_F(TTermsOfSale, ACopiedClassHasTheDiscountsOfItsModel)
{
    Person.Expect([&](QDialog &dialog) {
        auto *const grid = dialog.findChild<TDBGridMT *>();
        grid->DataSet()->SetRecNo(3); // own products for general contractors
        grid->FocusFieldColumn("k1");
        TField &discount = *(*grid->DataSet())["k1"];
        EXPECT_EQ(discount.DisplayText(), "6,00%");
        EXPECT_THROW(discount.SetText("abc"), EError);
        TTestClerk::Keys(dialog, "7,5\n8"); // behind the last row
        EXPECT_EQ(discount.DisplayText(), "7,50%");
        Person.Expect([](QDialog &name) { TTestUser::Type(name, "Deweloper"), TTestUser::Press(name, "OK"); });
        TTestUser::Press(dialog, "Kopiuj kolumnę");
        TTestClerk::Keys(dialog, "1,5\n2,5\n"); // down the new column
        Person.Expect([](QDialog &name) { TTestUser::Type(name, "Stal nierdzewna"), TTestUser::Press(name, "OK"); });
        TTestUser::Press(dialog, "Kopiuj wiersz");
        TTestClerk::Keys(dialog, "3,5\n4,5\n"); // along the new row
        Person.Expect([](QDialog &list) { TTestUser::Press(list, "Zamknij"); });
        TTestUser::Press(dialog, "Lista kontrahentów");
        TTestUser::Press(dialog, "OK");
    });
    TPlaces::Place(siKlasyRabatowe)->ExecuteCommand({}, 0);
    EXPECT_EQ(Count("tabrabat WHERE klasarabattowar = 21 AND procent = 7.5 AND cennik = 2"), 2);
    EXPECT_EQ(Count("tabrabat"), 4 * 4);
    const auto discounts = [](const char *goods) {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(ROUND(procent, 1) ORDER BY k.nazwa SEPARATOR ' ') FROM tabrabat r "
             "JOIN klasyrabatowe k ON k.idn = klasarabatkontrah JOIN klasyrabatowe t ON t.idn = klasarabattowar "
             "WHERE t.nazwa = ?",
             QString(goods)});
    };
    EXPECT_EQ(discounts("Bez rabatu"), "0.0 1.5 0.0 0.0");
    EXPECT_EQ(discounts("Stal z magazynu"), "0.0 2.5 2.0 1.0");
    EXPECT_EQ(discounts("Stal nierdzewna"), "3.5 4.5 7.5 3.0");
}

TEST_F(TTermsOfSale, OffersAreChangedAndDeleted)
{
    const QString firm = Firm("HALMET"), post = Article("SLU-0001");
    SqlWork->ExecSQL(
        {"INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN) SELECT GUID, 'oferty', 13 FROM oferty "
         "WHERE kontrGUID = ?",
         firm});
    Person.Expect([&](QDialog &dialog) {
        EXPECT_EQ(TooLargeForSmallScreens(dialog), QStringList());
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Press(dialog, "Usuń towar");
        dialog.findChild<TFormView *>()->GoTo("info");
        TTestUser::Type(dialog, "do negocjacji");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(TPlaces::Place(siOferty)->Browse(firm));
    EXPECT_EQ(Count({"oferty WHERE kontrGUID = ?", firm}), 1);
    EXPECT_EQ(Count("erp_cechy_links WHERE objTable = 'oferty'"), 1) << "features go with their offer";
    EXPECT_EQ(Count("oferty WHERE info = 'do negocjacji'"), 1);

    Person.Expect([&](QDialog &dialog) {
        Person.Expect([](QDialog &features) {
            EXPECT_TRUE(features.windowTitle().startsWith("Cechy ofert kontrahenta "))
                << qPrintable(features.windowTitle());
            TTestUser::TakePicture(features);
            TTestUser::Press(features, "Zamknij");
        });
        for (QAction *const action : dialog.findChildren<QAction *>())
            if (action->text().startsWith("Zestawienie ofert"))
                action->trigger();
        TTestUser::Press(dialog, "Ustaw dostawcę"), TTestUser::Press(dialog, "OK");
    });
    TPlaces::Place(siOferty)->ExecuteCommand(post, 0);
    EXPECT_EQ(
        Count({"TowrNg t JOIN oferty o ON o.idntowr = t.GUID AND o.kontrGUID = t.DostawcaGUID WHERE t.GUID = ?", post}),
        1);

    Person.Expect([&](QDialog &dialog) {
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Press(dialog, "Usuń dostawcę");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(dialog, "Anuluj");
    });
    TPlaces::Place(siOferty)->ExecuteCommand(post, 0);

    TShlOferty offers(post, {});
    offers.Reopen();
    offers.Append();
    offers.SetContractor(Firm("GMINA"));
    EXPECT_TRUE(offers.Save());
    EXPECT_EQ(Count({"oferty WHERE kontrGUID = ? AND symbol = 'SLU-0001'", Firm("GMINA")}), 1);
}

TEST_F(TTermsOfSale, OffersThatAColleagueHasChangedCanBeSavedOnceOneKnows)
{
    const QString firm = Firm("HALMET");
    TShlOferty offers({}, firm);
    offers.Reopen();
    offers.Append();
    offers.SetGoods(Article("SLU-0001"));
    ASSERT_TRUE(offers.Save());
    ForEachRow(*offers.GetDataSet(), [&] {
        offers.EditIfNeeded();
        offers["cena"]->SetValue(50);
    });
    SqlWork->ExecSQL({"DELETE FROM oferty WHERE GUID = ?", offers.KeyValue()});
    SqlWork->ExecSQL({"UPDATE oferty SET cena = 70 WHERE kontrGUID = ?", firm});
    EXPECT_THROW(offers.Save(), EDatabaseError);
    EXPECT_EQ(Count({"oferty WHERE cena = 70 AND kontrGUID = ?", firm}), 1);
    EXPECT_TRUE(offers.Save());
    EXPECT_EQ(Count({"oferty WHERE cena = 50 AND kontrGUID = ?", firm}), 1);
}

TEST_F(TTermsOfSale, APriceListIsImportedWholeOrNotAtAll)
{
    TShlOferty offers({}, Firm("STALCENT"));
    offers.Reopen();
    const auto import = [&](const QString &lines) {
        LoadCsvIntoTempTable("Symbol\tNazwa\tCena\tuwagi\r\n" + lines, u'\t', TShlOferty::ImportTable);
        return offers.TakeImported();
    };
    EXPECT_THROW(import("235-030\tBlacha\t1\nSRU-0001\tŚruba\tdo uzgodnienia"), EError);
    EXPECT_EQ(Count("oferty WHERE symbol = '235-030' AND cena = 3950"), 1);
    SqlWork->ExecSQL("UPDATE oferty SET cenazaile = 100, DataDo = '2026-01-31' WHERE symbol = '235-030'");
    EXPECT_EQ(import("235-030\tBlacha\t41,005\r\nSRU-0001\t\"Śruba \"\"M6\"\"\"\t0,4\tl'ocynk\r\nXX\tObcy\t1\r\n"),
              "Zmieniono: 1, dodano: 1, nierozpoznane: 1");
    EXPECT_EQ(Count("oferty WHERE symbol = '235-030' AND cena = 4100.5 AND DataDo IS NULL OR nazwa = 'Śruba \"M6\"' "
                    "AND cena = 0.4"),
              2);

    // A promotion that ran out stays so beside a valid offer. Where it is the newest, it comes back without its
    // discount.
    SqlWork->ExecSQL("INSERT INTO oferty (GUID, kontrGUID, idntowr, symbol, cena, rabat, dataoferty, DataDo) SELECT "
                     "'PROMOCJA', kontrGUID, idntowr, symbol, 30, 50, '2026-02-01', '2026-02-28' FROM oferty "
                     "WHERE symbol = '235-030'");
    import("235-030\tBlacha\t42");
    EXPECT_EQ(Count("oferty WHERE symbol = '235-030' AND (cena = 4200 AND DataDo IS NULL OR cena = 30 AND rabat = 50 "
                    "AND DataDo = '2026-02-28')"),
              2);
    SqlWork->ExecSQL("UPDATE oferty SET dataoferty = '2026-01-01', DataDo = '2026-01-31' WHERE cena = 4200");
    import("235-030\tBlacha\t43");
    EXPECT_EQ(Count("oferty WHERE symbol = '235-030' AND (cena = 4200 AND DataDo = '2026-01-31' OR cena = 43 AND "
                    "rabat = 0 AND DataDo IS NULL)"),
              2);

    // The older offer in another currency neither takes the price of the one that holds, nor its place.
    SqlWork->ExecSQL("INSERT INTO oferty (GUID, kontrGUID, idntowr, symbol, cena, waluta, dataoferty) SELECT 'EURO', "
                     "kontrGUID, idntowr, symbol, 9, 978, '2026-01-01' FROM oferty WHERE cena = 43");
    import("235-030\tBlacha\t44");
    EXPECT_EQ(Count("oferty WHERE symbol = '235-030' AND (cena = 44 AND waluta = 0 OR cena = 9 AND waluta = 978 AND "
                    "dataoferty = '2026-01-01')"),
              2);
}

TEST_F(TTermsOfSale, AContractorPaysForABranchInAWayOfItsOwn)
{
    const QString firm = Firm("HALMET");
    Person.Expect([&](QDialog &wizard) {
        TTestUser::Press(wizard, "Dodaj <Insert>");
        for (const char *const cell : {"*|Złącza", "Przelew 14"}) {
            TTestUser::Type(wizard, cell);
            TTestUser::Key(wizard, Qt::Key_Tab);
        }
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(EditContractorPaymentMethods(firm, "Halmet"));
    EXPECT_EQ(Count({"sposobyplatn_kontrah WHERE KontrGUID = ? AND TreeNode = '*|Złącza'", firm}), 1);

    // The next day it is changed, and then given up.
    Person.Expect([&](QDialog &wizard) {
        TDataSet &rows = *wizard.findChild<TDBGridMT *>()->DataSet();
        rows.Edit();
        rows["priorytet"]->SetValue(7);
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(EditContractorPaymentMethods(firm, "Halmet"));
    EXPECT_EQ(Count({"sposobyplatn_kontrah WHERE KontrGUID = ? AND priorytet = 7", firm}), 1);
    Person.Expect([&](QDialog &wizard) {
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Press(wizard, "Usuń");
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(EditContractorPaymentMethods(firm, "Halmet"));
    EXPECT_EQ(Count({"sposobyplatn_kontrah WHERE KontrGUID = ?", firm}), 0);
}

} // namespace
