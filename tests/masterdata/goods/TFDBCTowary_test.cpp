#include "masterdata/goods/F_DBCTowary.h"

#include <QTemporaryDir>
#include <QtTest/QTest>

#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TextFiles.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/goods/C_Zamienniki.h"
#include "support/TTestCard.h"
#include "support/TTestRegister.h"

namespace {

class TGoodsRegister : public TTestRegister
{
protected:
    explicit TGoodsRegister(const QString &login = "biuro") : TTestRegister(login) { Main.MergeChild(Window); }

    static QString Key(const QString &symbol) { return Ask({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}); }
    void Tick(const QStringList &symbols)
    {
        for (const QString &symbol : symbols)
            if (List.Locate("symbol", symbol))
                List.CheckCurrent();
    }
    void Type(const QString &text)
    {
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Type(dialog, text);
            TTestUser::Press(dialog, "OK");
        });
    }
    /// In the list window that has that column, once it has opened by itself.
    void ChooseIn(const QString &column, const std::function<void(TDataSet &rows)> &find)
    {
        auto *const timer = new QTimer(&Main);
        timer->callOnTimeout([=] {
            auto *const window = qobject_cast<TFDBChild *>(QApplication::activeModalWidget());
            if (!window || !window->FGL()->HasData() || !window->Shell()->FindField(column))
                return;
            timer->stop();
            find(*window->FGL()->GetDataSet());
            TTestUser::TakePicture(*window);
            TTestUser::Press(*window, "Wybierz");
        });
        timer->start(20);
    }
    template <class TShell>
    TShell &Below(TShell &detail, const QString &symbol)
    {
        EXPECT_TRUE(List.Locate("symbol", symbol));
        detail.Reopen();
        return detail;
    }

    TShellTowary &List = TPlaces::Shell<TShellTowary>(siTowary);
    TFDBCTowary *const Window = new TFDBCTowary(List);
};

class TGoodsOfAdministrator : public TGoodsRegister
{
protected:
    TGoodsOfAdministrator() : TGoodsRegister("admin") {}
};

class TGoodsOfWorkshop : public TGoodsRegister
{
protected:
    TGoodsOfWorkshop() : TGoodsRegister("mistrz") {}
};

TEST(GoodsAmounts, AreOrderedInWholePacksAndWeighedInHandyUnits)
{
    for (const auto &[available, minimum, pack, order] :
         {std::array{5, 20, 10, 20}, {10, 20, 10, 10}, {19, 20, 25, 25}, {20, 20, 10, 0}, {-3, 0, 2, 4}, {0, 20, 0, 0}})
        EXPECT_EQ(CalcOrderQuantity(available, minimum, pack), TDecimal(order)) << available << " " << minimum;
    EXPECT_EQ(FormatWeightText(0), "");
    EXPECT_EQ(FormatWeightText(*TDecimal::Parse(u"0.5")), "0,5 kg");
    EXPECT_EQ(FormatWeightText(*TDecimal::Parse(u"0.08")), "80 g");
}

TEST_F(TGoodsRegister, SubstitutesOfOtherGroupsAreNotOffered)
{
    SqlWork->ExecSQL("INSERT INTO TowrNg (GUID, symbol, ugrpGUID) VALUES ('z1', 'Z1', 'ALL'), ('z2', 'Z2', 'ALL'), "
                     "('z3', 'Z3', 'others')");
    SqlWork->ExecSQL("INSERT INTO zamienniki (idntowr, idntowr2, typ) VALUES ('z1', 'z2', 'ZAMIENNIK'), "
                     "('z1', 'z3', 'ZAMIENNIK')");
    TShlZamienniki offered("z1", 1);
    offered.Reopen();
    EXPECT_EQ(offered.GetDataSet()->RecordCount(), 1);
    SqlWork->ExecSQL("DELETE FROM zamienniki WHERE idntowr = 'z1'");
    SqlWork->ExecSQL("DELETE FROM TowrNg WHERE GUID IN ('z1', 'z2', 'z3')");
}

TEST_F(TGoodsRegister, ViewsGoByStatusAndStock)
{
    SqlWork->ExecSQL("INSERT INTO TowrNg (GUID, symbol, promocja_status, usluga, ugrpGUID) VALUES "
                     "('v1', 'V-held', 1, 0, 'ALL'), ('v2', 'V-ordered', 1, 0, 'ALL'), ('v3', 'V-new', 1, 0, 'ALL'), "
                     "('v4', 'V-gone', 2, 0, 'ALL'), ('v5', 'V-service', 1, 1, 'ALL'), ('v6', 'V-asset', 1, 5, 'ALL'), "
                     "('v7', 'V-foreign', 1, 0, 'KIEROWCY')");
    SqlWork->ExecSQL("INSERT INTO TowrPo (idntowr, magazyn, ilosc, zamowiono) VALUES ('v1', 1, 2, 0), ('v1', 2, 3, 0), "
                     "('v2', 3, 0, 4)");
    const auto shown = [&](int view) {
        List.SetOpenParam(view, true);
        return QVariant(List.ShownKeys()).toStringList().filter("v").join(u' ');
    };
    const char *const expected[] = {"v1 v3 v2 v5", "v1 v5",          "v1 v2",    "v1 v2 v5",
                                    "v4",          "v4 v1 v3 v2 v5", "v4 v3 v2", "v3 v5"};
    for (int view = gvNeverMoved; view >= gvActive; --view)
        EXPECT_EQ(shown(view), expected[view]) << view;

    TFilterItem &warehouse = *List.GetFilters()->Filters.FindByField("magazyn");
    warehouse.Active = true;
    warehouse.ValueDown = 3;
    EXPECT_EQ(shown(gvInStockOrOrdered), "v2 v5");
    EXPECT_EQ(shown(gvActive), expected[gvActive]);
    warehouse.Active = false;
    SqlWork->ExecSQL("DELETE P, T FROM TowrNg T LEFT JOIN TowrPo P ON P.idntowr = T.GUID WHERE T.symbol LIKE 'V-%'");
}

TEST_F(TGoodsRegister, TreeLeavesAClassWithAllBelowIt)
{
    const int all = List.GetDataSet()->RecordCount();
    TDataSet &classes = *Main.findChild<TJDBTreeView *>("GoodsTree")->DataSet();
    ASSERT_TRUE(classes.Locate("Symbol", "*|Materiały"));
    EXPECT_EQ(QString::number(List.GetDataSet()->RecordCount()),
              Ask("SELECT COUNT(*) FROM TowrNg WHERE TreeNode LIKE '*|Materiały|%'"));
    EXPECT_EQ(Window->FGL()->GL()->Conditions().last(), "Klasa: Materiały");
    EXPECT_TRUE(List.GetFilterCaption().contains("Klasa: Materiały"));
    List.SetTreeNodeFilter("*|Mater");
    EXPECT_FALSE(List.HasRecords());
    List.SetTreeNodeFilter({});
    EXPECT_EQ(classes.FieldByName("Symbol")->AsString(), "*");
    EXPECT_EQ(List.GetDataSet()->RecordCount(), all);
}

TEST_F(TGoodsRegister, F5ShowsNewClassesAndKeepsTheOneThatIsChosen)
{
    TDataSet &classes = *Main.findChild<TJDBTreeView *>("GoodsTree")->DataSet();
    ASSERT_TRUE(classes.Locate("Symbol", "*|Materiały"));
    const int listed = List.GetDataSet()->RecordCount();
    SqlWork->ExecSQL("INSERT INTO TreeDict (GUID, parentGUID, Id, Symbol, SubSymbol) "
                     "SELECT 'T-Nowa', GUID, Id, '*|Nowa', 'Nowa' FROM TreeDict WHERE Id = 300 AND Symbol = '*'");
    TTestUser::Key(*Window->FGL()->GL(), Qt::Key_F5);
    EXPECT_SOON(classes.Lookup("Symbol", "*|Nowa", "Nazwa") == "Nowa");
    EXPECT_EQ(classes.FieldByName("Symbol")->AsString(), "*|Materiały");
    EXPECT_EQ(List.GetDataSet()->RecordCount(), listed);
    SqlWork->ExecSQL("DELETE FROM TreeDict WHERE GUID = 'T-Nowa'");
}

TEST_F(TGoodsRegister, ShowsEveryColumnAndTheStockAndPricesBelow)
{
    SqlWork->ExecSQL(
        {"UPDATE TowrPo SET ilosc = 12, bo = 12, zamowiono = 0, zamowiono_OO = 0 WHERE idntowr = ?", Key("BLZ-0001")});
    ASSERT_TRUE(List.Locate("symbol", "BLZ-0001"));
    for (TField *const field : List.GetDataSet()->Fields())
        field->SetVisible(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return List["vatStr"]->AsString() == "23 %"; }, 20000));
    EXPECT_EQ(List["ilosc"]->AsInteger(), 12);
    EXPECT_EQ(List["cena_sprzed"]->DisplayText(), "6,55");
    EXPECT_EQ(List["marza"]->DisplayText(), "25,95%");

    EXPECT_EQ(Below(List.TowaryPo, "BLZ-0001")["Braki"]->DisplayText(), "8");
    EXPECT_EQ(List.TowaryPo["Zamowic"]->AsInteger(), 25);
    EXPECT_EQ(Below(List.Cennik, "BLZ-0001")["KlasaStr"]->AsString(), "Cena zakupu");
    ASSERT_TRUE(List.Cennik.Locate("klasa", 1));
    EXPECT_EQ(List.Cennik["CenaBrtPLN"]->DisplayText(), "8,06");

    ChooseIn("IdnMagazynu", [](TDataSet &warehouses) { warehouses.Locate("IdnMagazynu", 2); });
    ChooseIn("SybolTowaru", [](TDataSet &shortages) {
        EXPECT_TRUE(shortages.Locate("SybolTowaru", "BLZ-0001"));
        EXPECT_EQ(shortages.FieldByName("Zamowic")->AsInteger(), 25);
    });
    List.First();
    Command("Pokaż braki magazynowe, czyli te pozycje które są poniżej stanu minimalnego");
    EXPECT_EQ(List["symbol"]->AsString(), "BLZ-0001");
}

TEST_F(TGoodsRegister, HiddenColumnsAreReadForWhoeverNeedsThem)
{
    TShellTowary goods;
    goods.Reopen();
    TFGridList list;
    list.SetShell(&goods);
    const char *const unread = "(włącz tę kolumnę)";
    ASSERT_TRUE(goods.Locate("symbol", "BLZ-0001"));
    EXPECT_EQ(goods["vatStr"]->DisplayText(), unread);
    list.GL()->CopyToClipboard();
    const QString copied = QGuiApplication::clipboard()->text();
    EXPECT_TRUE(copied.contains("BLZ-0001") && copied.contains("\t23 %\t")) << copied.toStdString();
    EXPECT_TRUE(copied.contains("\t2000000000077\t")) << "the card's own columns, too";
    EXPECT_FALSE(copied.contains(unread));
    EXPECT_EQ(goods["vatStr"]->DisplayText(), "23 %");
    goods.CloseReopenKeepPosition();
    EXPECT_EQ(goods["vatStr"]->DisplayText(), unread) << "nobody is told that there is no value";

    list.GL()->SortAgent().SortByField("marza", TDBSortAgent::Descending);
    goods.First();
    const TDecimal most = goods["marza"]->AsDecimal();
    goods.Last();
    EXPECT_GT(most, goods["marza"]->AsDecimal());
}

TEST_F(TGoodsOfWorkshop, PurchasePricesAreNotEvenRead)
{
    for (const char *const column :
         {"cenazkpnet", "cenaewid", "sr_cena_zakupu", "cenazkpnet_pom", "marza", "wartosc"}) {
        EXPECT_FALSE(MayBeSeen(*List[column])) << column;
        EXPECT_TRUE(List[column]->IsNull()) << column;
    }
    EXPECT_TRUE(Below(List.TowaryPo, "BLG-0001")["wartosc"]->IsNull());
    EXPECT_TRUE(Below(List.Cennik, "BLG-0001").HasRecords());
    EXPECT_FALSE(List.Cennik.Locate("czyzakup", 1));
}

TEST_F(TGoodsOfAdministrator, NoTickedGoodsGoWhileAWarehouseHoldsOrOwesAnyOfThem)
{
    SqlWork->ExecSQL("INSERT INTO TowrNg (GUID, symbol) VALUES ('d1', 'D-1'), ('d2', 'D-2')");
    SqlWork->ExecSQL("INSERT INTO TowrPo (idntowr, magazyn, ilosc) VALUES ('d1', 1, 0.5), ('d1', 2, -0.5)");
    List.Reopen();
    Tick({"D-1", "D-2"});
    Answer("Towar jest na stanie!\n\nD-1", "OK");
    Window->ExecutePresent(vptDelete);
    SqlWork->ExecSQL("UPDATE TowrPo SET ilosc = 0 WHERE idntowr = 'd1'");
    SqlWork->ExecSQL("INSERT INTO zmng (GUID, nrzamw) VALUES ('z', 'Z1')");
    SqlWork->ExecSQL("INSERT INTO zmpo (GUID, idnNG, rodzaj, idntowr, ilosc) VALUES ('z', 'z', 27, 'd2', 3)");
    Answer("Towar jest w otwartych zamówieniach!\n\nD-2", "OK");
    Window->ExecutePresent(vptDelete);
    SqlWork->ExecSQL("UPDATE zmpo SET zrealizowano = 3 WHERE GUID = 'z'");
    SqlWork->ExecSQL("INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, `Status`) VALUES ('done', 12, 1, 3)");
    SqlWork->ExecSQL("INSERT INTO zmng (GUID, rodzaj, nrzamw) VALUES ('done', 73, 'P1')");
    SqlWork->ExecSQL("INSERT INTO zmpo (GUID, idnNG, rodzaj, idntowr, ilosc) VALUES ('done', 'done', 73, 'd2', 3)");
    SqlWork->ExecSQL("INSERT INTO rcng (GUID) VALUES ('r')");
    SqlWork->ExecSQL("INSERT INTO rcpo (GUID, idnNG, IdnTowr) VALUES ('r', 'r', 'd1')");
    Answer("Towar jest w recepturach!\n\nD-1", "OK");
    Window->ExecutePresent(vptDelete);
    SqlWork->ExecSQL("UPDATE rcng SET nieaktywna = 1 WHERE GUID = 'r'");
    Answer("Liczba pozycji do usunięcia: 2.", "Tak");
    Window->ExecutePresent(vptDelete);
    EXPECT_EQ(Ask("SELECT SUM(deleted) FROM TowrNg WHERE symbol LIKE 'D-_'"), "2");
}

TEST_F(TGoodsRegister, ChangesManyAtOnce)
{
    const TSqlText ticked = " FROM TowrNg T WHERE symbol IN ('KOT-0001', 'KOT-0002', 'KOT-0003')";
    const auto choose = [&](const char *field, const QVariant &row) {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate(field, row));
            TTestUser::Key(dialog, Qt::Key_Return);
        });
    };
    const auto change = [&](const QString &command, const std::function<void()> &giveValue) {
        Answer("Czy jesteś pewien", "Tak");
        giveValue();
        Answer("zaznaczone (3)", "Tak");
        Answer("Pomyślnie ustawiono wartość dla 3 towarów", "OK");
        Command(command);
    };
    Tick({"KOT-0001", "KOT-0002", "KOT-0003"});
    change("Przypisz klasyfikację towaru w widoku", [&] { choose("Sciezka", "*|Złącza|Śruby"); });
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(DISTINCT TreeNode, GrupaGUID)" + ticked), "*|Złącza|ŚrubyT-Złącza|Śruby");
    change("Ustaw stan min. dla towarów w widoku", [&] {
        ChooseIn("IdnMagazynu", [](TDataSet &warehouses) { warehouses.Locate("IdnMagazynu", 1); });
        Type("2,5");
    });
    EXPECT_EQ(Ask("SELECT COUNT(*) FROM TowrPo WHERE magazyn = 1 AND stan_minimalny = 2.5"), "3");

    Type("25.94.11.0");
    Answer("Czy na pewno nadać PKWiU", "Tak");
    Answer("Nadano numer 25.94.11.0", "OK");
    Command("Przypisz PKWiU zaznaczonym");
    EXPECT_EQ(Ask("SELECT SUM(pkwiu = '25.94.11.0')" + ticked), "3");

    change("Przypisz status w widoku", [&] { choose("nazwa", "Wycofany"); });
    EXPECT_FALSE(List.Locate("symbol", "KOT-0002"));
}

TEST_F(TGoodsRegister, CopiesGetPricesAndFreeSymbolsButNoCodes)
{
    const QString source = Key("SRU-0001");
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID) SELECT 'o1', ?, MIN(GUID) FROM kontrah", source});
    Answer("Czy chcesz wprowadzić nową pozycję ?", "Tak");
    Answer("", "OK");
    const QVariant last = DBPlacesTowary()->CloneGoods(source, 3);
    ASSERT_TRUE(List.LocateKey(last));
    EXPECT_EQ(List["symbol"]->AsString(), "SRU-0001_4");
    EXPECT_EQ(List["kod_kreskowy"]->AsString(), "");
    EXPECT_EQ(List["idnuser"]->AsString(), "biuro");
    EXPECT_TRUE(List["ilosc"]->IsNull());
    for (const char *const table : {"cennik", "oferty"}) {
        const TSqlText count = "SELECT COUNT(*) FROM " + TSqlText::Name(table) + " WHERE idntowr = ";
        EXPECT_EQ(Ask(count + TSqlText::Value(last)), Ask(count + TSqlText::Value(source))) << table;
    }
    TSaveScope undone(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"INSERT INTO dokumenty (GUID, Tabela, Klucz) VALUES ('d1', 'TowrNg', ?)", source});
    SqlWork->ExecSQL({"INSERT INTO crm_usr_links (commisionGUID, osoba, typ) VALUES ('d1', ?, 1001)", source});
    const QString copy = Ask({"CALL kelt_towr_clone('CLONE.TOWR', ?, 'TRANSL,CECHY,DOKUMENTY')", source});
    EXPECT_EQ(Ask({"SELECT COUNT(*) FROM dokumenty d JOIN crm_usr_links l ON l.commisionGUID = d.GUID WHERE d.Klucz = "
                   "? AND l.osoba = ?",
                   copy, source}),
              "1")
        << "what was confidential still is";
    EXPECT_EQ(Ask("CALL kelt_towr_clone('CLONE.TOWR', 'nobody''s', '')"), "");
}

TEST_F(TGoodsRegister, ACopyWhoseCardIsGivenUpNeedNotStay)
{
    for (const char *const stays : {"Tak", "Nie"}) {
        ASSERT_TRUE(List.Locate("symbol", "SRU-0002"));
        Answer("Czy chcesz wprowadzić nową pozycję ?", "Tak");
        Answer("", "OK");
        QVariant copy;
        TTestCard::With([this] { Command("Klonuj towar i go otwórz"); },
                        [&](TEData &card) {
                            copy = card.Key();
                            Answer("Czy ma on zostać w kartotece?", stays);
                            card.close();
                        });
        EXPECT_EQ(Ask({"SELECT deleted FROM TowrNg WHERE GUID = ?", copy}), *stays == 'T' ? "0" : "1");
        EXPECT_EQ(List["symbol"]->AsString(), *stays == 'T' ? "SRU-0002_2" : "SRU-0002");
        EXPECT_EQ(List.LocateKey(copy), *stays == 'T');
    }
}

TEST_F(TGoodsRegister, FindsByWordsAndCodes)
{
    Type("kotwa M10");
    ChooseIn("Waluta", [](TDataSet &) {});
    Command("Szukaj wg wzorca");
    EXPECT_TRUE(List["Nazwa"]->AsString().startsWith("Kotwa stalowa rozprężna M10"));
    Type("o'clock");
    Answer("Brak pozycji", "OK");
    Person.Expect([](QDialog &again) { TTestUser::Press(again, "Anuluj"); });
    Command("Szukaj wg wzorca");
    EXPECT_EQ(Ask("CALL erp_search_similar_('SEARCH_TOWAR_LIKE.MULTI', 'S235JR gorąco 3 mm', '', '', '', '')"),
              Key("BLG-0001"));

    Type("2000000000022");
    QTest::keyClick(Window->FGL()->GL(), '#');
    EXPECT_EQ(List["symbol"]->AsString(), "FPR-0001");
    Type("123");
    Answer("Brak podanego kodu w bazie.", "OK");
    QTest::keyClick(Window->FGL()->GL(), '#');

    QVariant goods;
    EXPECT_FALSE(TDBPlacesTowary::FindByBarcode("20000000", goods)) << "a part of many codes";
    EXPECT_TRUE(TDBPlacesTowary::FindByBarcode("000000000022", goods));
    EXPECT_EQ(goods, Key("FPR-0001"));
}

TEST_F(TGoodsRegister, InstancesWithOneCodeGetTheirOwn)
{
    SqlWork->ExecSQL({"INSERT INTO towrng_instancje (idn, GUID, idntowr, kod_kreskowy, weryfikuj) VALUES "
                      "(901, 'i1', ?, '77700011', 0), (902, 'i2', ?, '77700011', 0), (903, 'i3', ?, '88800011', 1)",
                      Key("BLG-0001"), Key("BLG-0001"), Key("BLG-0001")});
    QVariant goods, instance;
    EXPECT_TRUE(TDBPlacesTowary::FindInstanceByBarcode("88800011", goods, instance, false));
    EXPECT_FALSE(TDBPlacesTowary::FindInstanceByBarcode("88800011", goods, instance, true));
    EXPECT_FALSE(TDBPlacesTowary::FindInstanceByBarcode("77700011", goods, instance, false));
    for (int scan = 0; scan < 2; ++scan) {
        Person.Expect([](QDialog &dialog) {
            dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", "i2");
            TTestUser::Key(dialog, Qt::Key_Return);
        });
        EXPECT_TRUE(TDBPlacesTowary::FindInstanceByBarcode("77700011", goods, instance, true));
    }
    EXPECT_EQ(Ask("SELECT CONCAT_WS(' ', kod_kreskowy, kod_kreskowy_old, err_count_old_kod) FROM towrng_instancje "
                  "WHERE GUID = 'i2'"),
              "0000009020 77700011 1");
}

TEST_F(TGoodsRegister, AmountsAreTypedInTheAuxiliaryUnit)
{
    const QString sheet = Key("BLN-0001"); // one sheet weighs 16 kg
    SqlWork->ExecSQL(
        {"UPDATE TowrNg SET jednostka_pom = 1, przelicznik_l = 1, przelicznik_m = 16 WHERE GUID = ?", sheet});
    const auto position = SqlWork->OpenClientDataSet("SELECT ilosc, wartosc AS cena FROM TowrPo LIMIT 1");
    Type("3");
    EXPECT_TRUE(TDBPlacesTowary::EnterQuantityInAuxUnit(nullptr, sheet, position->FieldByName("ilosc")));
    EXPECT_EQ(position->FieldByName("ilosc")->AsDecimal(), TDecimal(48));
    Type("320");
    EXPECT_TRUE(TDBPlacesTowary::EnterPriceInAuxUnit(nullptr, sheet, position->FieldByName("cena")));
    EXPECT_EQ(position->FieldByName("cena")->AsDecimal(), TDecimal(20));
    Type("45,20");
    EXPECT_TRUE(TDBPlacesTowary::EnterPriceInAuxUnit(nullptr, sheet, position->FieldByName("cena")));
    EXPECT_EQ(position->FieldByName("cena")->AsDecimal() * 16, TDecimal::FromUnits(452, 1)) << "and not 45,28";
    Answer("Nieprawidłowo zdefiniowany przelicznik", "OK");
    EXPECT_FALSE(TDBPlacesTowary::EnterPriceInAuxUnit(nullptr, "unknown", position->FieldByName("cena")));
}

TEST_F(TGoodsRegister, AContractorsOwnSymbolGoesBeforeHisGroups)
{
    const QString goods = Key("NAK-0001"), customer = Ask("SELECT GUID FROM kontrah WHERE Symbol = 'GMINA'"),
                  group = Ask("SELECT GUID FROM kontrah WHERE Symbol = 'MOSTBUD'");
    SqlWork->ExecSQL({"UPDATE kontrah SET grupaGUID = ? WHERE GUID = ?", group, customer});
    for (const QString &party : {group, customer}) {
        SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, symbol) VALUES (_New_GUID(), ?, ?, ?)", goods,
                          party, party});
        QString name, symbol;
        TDBPlacesTowary::GetGoodsSymbolNameForKontrah(skOffer, goods, name, symbol, {}, customer);
        EXPECT_EQ(symbol, party);
    }
}

TEST_F(TGoodsRegister, OrderedGoodsGoToTheSilosOnce)
{
    const QTemporaryDir folder;
    qputenv("SILO_FILE", folder.filePath("packet").toUtf8());
    const QString goods = Key("PRO-0001");
    SqlWork->ExecSQL({"UPDATE TowrNg SET obcyGUID = 'S-7' WHERE GUID = ?", goods});
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj) VALUES ('order', 5)");
    SqlWork->ExecSQL({"INSERT INTO oppo (GUID, idnoper, idntowr, ilosc, datawystaw, nrseryjny) VALUES "
                      "('p1', 'order', ?, 4, CURRENT_DATE, 'SN-4711')",
                      goods});
    for (const bool isLate : {true, false}) {
        SqlWork->ExecSQL("UPDATE oppo SET exported = 0 WHERE GUID = 'p1'");
        Answer("", "OK");
        Answer("", "OK");
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Key(dialog, Qt::Key_Space);
            SqlWork->ExecSQL({"UPDATE oppo SET exported = ? WHERE GUID = 'p1'", isLate}); // by a colleague
            TTestUser::Press(dialog, "OK");
        });
        if (!isLate)
            Command("Eksportuj towary z zamówień");
        else
            EXPECT_THROW(Command("Eksportuj towary z zamówień"), EError);
        EXPECT_EQ(QFile::exists(folder.filePath("packet")), !isLate);
    }
    Person.Expect([](QDialog &dialog) {
        const TDataSet &packet = *dialog.findChild<TGridList *>()->DataSet();
        EXPECT_TRUE(packet.FieldByName("nazwa")->AsString().startsWith("Pręt okrągły"));
        EXPECT_EQ(packet.FieldByName("checked")->AsInteger(), 1);
        dialog.reject();
    });
    Command("Import towarów");
    Answer("", "OK");
    Answer("", "OK");
    Answer("Brak pozycji zamówień", "OK");
    Command("Eksportuj towary z zamówień");

    Type("4711");
    Command("Wyszukaj po numerze seryjnym");
    EXPECT_EQ(List.KeyValue(), goods);
}

TEST_F(TGoodsRegister, FeaturesAreExportedUnderTheirGoods)
{
    const QTemporaryDir folder;
    SqlWork->ExecSQL("INSERT INTO erp_cechy_def (idn, nazwa) VALUES (900, 'Stal')");
    SqlWork->ExecSQL("INSERT INTO erp_cechy (idn, IdnCechyDef, opis) VALUES (900, 900, 'Atest')");
    SqlWork->ExecSQL(
        {"INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, Value) VALUES (?, 'TowrNg', 900, '3.1;B')",
         Key("BLG-0001")});
    Tick({"BLG-0001", "BLG-0002"});
    Person.Expect([&](QDialog &dialog) {
        TTestUser::Type(dialog, folder.filePath("cechy.csv"));
        dialog.accept();
    });
    Command("Eksportuj cechy");
    EXPECT_EQ(ReadTextFile(folder.filePath("cechy.csv")).remove(u'\r'),
              "Stal\nBlacha gorącowalcowana 3 mm S235JR\n;Atest;\"3.1;B\";kg\n");
}

} // namespace
