#include "documents/header/C_DocumentCurrency.h"
#include "documents/positions/C_CollectorsEvid.h"
#include "documents/stock/TTestStock.h"
#include "framework/data/SeenFields.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"

namespace {

// Only the server reads them.
const TSetting<bool> TemporaryGoUnnumbered("", "NieNadawajNumerowDlaTymczas", false),
    ChecksFinancialNumber("OPNGINFOPATH", "Ostrzeganie o powtorzeniu numeru dokfin", false);

/// Documents from their first field to the books, without a window.
class Sprzedaz : public TTestDocuments
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    void Begin(const TNgTransact &start) { ASSERT_TRUE(Module.NewDocument(start)); }
    void BeginSale(int warehouse = 1)
    {
        Begin({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = warehouse});
    }
    QString Save()
    {
        EXPECT_TRUE(Doc.ApplyChanges());
        EXPECT_EQ(Doc.GetChangeCount(), 0);
        return Doc.GetHeaderGUID();
    }
    /// Into the first warehouse.
    QString Buy(const QString &goods, const TDecimal &quantity, const TDecimal &price)
    {
        Begin({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1});
        Module.AddPosition(goods, quantity, price);
        return Save();
    }

    static void ExpectRow(const TSqlText &select, const QString &values)
    {
        SCOPED_TRACE(select.ToString().toStdString());
        const auto row = SqlWork->OpenQuery(select);
        ASSERT_FALSE(row->IsEmpty());
        ExpectValues(*row, values);
    }
    static void ExpectStock(const QString &goods, int warehouse, const QString &values)
    {
        ExpectRow({"SELECT * FROM TowrPo WHERE idntowr = ? AND magazyn = ?", goods, warehouse}, values);
    }
    void ExpectHeader(const QString &values)
    {
        ExpectRow({"SELECT * FROM opng WHERE GUID = ?", Doc.GetHeaderGUID()}, values);
    }
    void ExpectVat(int rate, const QString &values)
    {
        ExpectRow({"SELECT * FROM opng_vat WHERE idnoper = ? AND idVat = ?", Doc.GetHeaderGUID(), rate}, values);
    }
    /// All that a save can write.
    static QVariantList Books()
    {
        return SqlWork->GetRowValues("SELECT (SELECT COUNT(*) FROM opng), (SELECT SUM(ilosc) FROM oppo), "
                                     "(SELECT SUM(brutto) FROM opng_vat), (SELECT SUM(ilosc + wartosc) FROM TowrPo), "
                                     "(SELECT SUM(nr) FROM numdok)");
    }
    void Hears(const QString &text, const QString &answer = "OK")
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
            TTestUser::Press(dialog, answer);
        });
    }
    void ExpectRefusal(const QString &text)
    {
        const QVariantList before = Books();
        Hears(text);
        EXPECT_FALSE(Doc.ApplyChanges());
        EXPECT_TRUE(Books() == before);
    }

    TDSprzedaz Module;
    TINgPoCOMSprzed &Doc = Module.GetDocObject();
    TShlEOpPo &Position = Module.Positions();
};

TEST_F(Sprzedaz, APurchaseIsSavedWithItsPositionsAndOpensAgain)
{
    const QString steel = NewGoods("STAL-1");
    Begin({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1});
    Module.AddPosition(steel, 3, D("10.50"));
    Module.AddPosition(steel, 1, 100);
    const QString guid = Save();
    EXPECT_TRUE(Doc["nrdokmag"]->AsString().startsWith("PZ/"));
    EXPECT_EQ(Doc["nrdokfin"]->AsString(), "") << "the supplier numbers his invoices";

    ASSERT_TRUE(Module.OpenDocument(guid));
    ExpectValues(*Doc.GetNgDataSet(), "netto=131.50 vat=30.25 brutto=161.75 ilepoz=2");
    EXPECT_EQ(RightsToSee(*Doc["netto"]), CostRights) << "the log is read by others too";
    ExpectValues(*Doc.GetPoDataSet(), "lp=1 ilosc=3 Cwartnet=31.50 rodzaj=5 zmagazynu=0 domagazynu=1");
    EXPECT_EQ(Position["idnoperfin"]->AsString(), guid);
    EXPECT_TRUE(Doc["LabelInfo4"]->AsString().startsWith("Sprzedający: (STAHLWALD)"));
    Position.Append();
    ExpectValues(*Doc.GetPoDataSet(), "lp=3 ilosc=1");
    Position.First();
    Position.Delete();
    Save();
    ExpectHeader("netto=100 ilepoz=1");
    ExpectStock(steel, 1, "ilosc=1 wartosc=100");
}

TEST_F(Sprzedaz, SteelIsBoughtInEuroMovedSoldAtTwoRatesAndThenAllIsChanged)
{
    const QString steel = NewGoods("STAL-2"), assembly = NewGoods("MONTAŻ-2", 16);
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", assembly});

    Begin({.Kind = dkNabycieUE,
           .KontrGUID = Contractor("STAHLWALD"),
           .Currency = 978,
           .Rate = D("4.2512"),
           .TargetWarehouse = 1});
    Module.AddPosition(steel, 1000, D("0.85")); // 850.00 * 4.2512 = 3613.52
    Module.AddPosition(steel, 500, D("0.92"));  // 460.00 * 4.2512 = 1955.55
    const QString purchase = Save();
    ExpectHeader(
        "kurs=4.2512 kurs_rozliczen=4.2512 nettoWal=1310 netto=5569.07 vat=0 CKwotaWal=1310 CKwota=5569.07 CWN=0");
    ExpectStock(steel, 1, "ilosc=1500 wartosc=5569.07");

    Begin({.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 2});
    Module.AddPosition(steel, 800); // 3613.52 * 0.8 = 2890.82
    Save();
    EXPECT_TRUE(Doc["nrdokmag"]->AsString().startsWith("MM/"));
    ExpectStock(steel, 1, "ilosc=700 wartosc=2678.25");
    ExpectStock(steel, 2, "ilosc=800 wartosc=2890.82");

    BeginSale(2);
    Module.AddPosition(steel, 400, D("5.19"));
    Module.AddPosition(assembly, 3, D("133.33"));
    const QString sale = Save(), number = Doc["nrdokfin"]->AsString();
    EXPECT_TRUE(number.startsWith("FV/") && Doc["nrdokmag"]->AsString().startsWith("WZ/"));
    ExpectVat(15, "netto=2076 vat=477.48 brutto=2553.48");
    ExpectVat(16, "netto=399.99 vat=32 brutto=431.99");
    ExpectHeader("netto=2475.99 vat=509.48 brutto=2985.47 tabwartvat10=477.48 tabwartvat11=32 CKwota=2985.47 CWN=1 "
                 "nierozliczony=2 ilepoz=2");
    ExpectStock(steel, 2, "ilosc=400 wartosc=1445.41");

    // The supplier's invoice said 0.80: 3400.96, of which 2720.77 has gone to the second warehouse.
    ASSERT_TRUE(Module.OpenDocument(purchase));
    Position.Set("cenanet", D("0.80"));
    Save();
    ExpectHeader("nettoWal=1260 netto=5356.51 CKwotaWal=1260");
    ExpectRow(
        {"SELECT SUM(ilosc) AS ilosc, SUM(wartosc) AS wartosc FROM TowrPo WHERE idntowr = ? AND magazyn = 1", steel},
        "ilosc=700 wartosc=2635.74");

    // The customer takes it all and fits it himself.
    ASSERT_TRUE(Module.OpenDocument(sale));
    ASSERT_TRUE(Position.Locate("idntowr", steel));
    Position.Set("ilosc", 800);
    ASSERT_TRUE(Position.Locate("idntowr", assembly));
    Doc.Pozycje().RepostCurrentPosition();
    Save();
    EXPECT_EQ(Doc["nrdokfin"]->AsString(), number);
    ExpectHeader("netto=4152 vat=954.96 brutto=5106.96 tabwartnetto11=0 CKwota=5106.96 ilepoz=1");
    ExpectValues(*Doc.GetPoDataSet(), "wartmag=2720.77");
    ExpectStock(steel, 2, "ilosc=0 wartosc=0");
}

TEST_F(Sprzedaz, ANewDocumentInACurrencyIsOwedAtTheRateOfTheTable)
{
    Begin({.Kind = dkDostawaUE, .Currency = 978, .Rate = 1, .SourceWarehouse = 1});
    EXPECT_GT(Doc["kurs"]->AsDecimal(), 4);
    EXPECT_EQ(Doc["kurs_rozliczen"]->AsDecimal(), Doc["kurs"]->AsDecimal());
    EXPECT_LT(Doc["datawaluty"]->AsDate(), QDate::currentDate());
}

TEST_F(Sprzedaz, AnInvoiceBeginsWithWhatTheCompanySaysItConcerns)
{
    OPNGInfo.PoleDotyczyNaFV.Set("Umowa ramowa");
    Begin({.Kind = dkFaktura, .SourceWarehouse = 1});
    EXPECT_EQ(Doc["dotyczy"]->AsString(), "Umowa ramowa");
    Begin({.Kind = dkWZ, .SourceWarehouse = 1});
    EXPECT_EQ(Doc["dotyczy"]->AsString(), "");
    OPNGInfo.PoleDotyczyNaFV.Set("");
}

TEST_F(Sprzedaz, PositionsFollowTheirHeaderToAnotherDayWarehouseAndRate)
{
    const QString steel = NewGoods("STAL-3");
    Begin({.Kind = dkPZ, .KontrGUID = Contractor("STAHLWALD"), .Currency = 978, .Rate = 4, .TargetWarehouse = 1});
    Module.AddPosition(steel, 10, 10);
    Module.AddPosition(steel, 30, 10);
    Save();
    const QDate earlier = QDate::currentDate().addDays(-3);
    Doc.Set("datawplywu", earlier);
    Doc.Set("domagazynu", 2);
    Doc.Set("kurs", 5);
    Doc.Set("koszt_nabycia", 100);
    Save();
    EXPECT_EQ(Position["datawplywu"]->AsDate(), earlier);
    Position.First();
    ExpectValues(*Doc.GetPoDataSet(), "kurs=5 koszt_nabycia=25 wartnet=525");
    ExpectStock(steel, 1, "ilosc=0 wartosc=0");
    ExpectStock(steel, 2, "ilosc=40 wartosc=2100");
}

TEST_F(Sprzedaz, WhatConcernsAllPositionsReachesEachWhateverTheyAreSortedBy)
{
    const QString steel = NewGoods("STAL-9");
    const std::pair<std::function<void()>, const char *> cases[]{
        {[&] { ChangeCurrency(*Doc.GetDataSet(), *Doc.GetPoDataSet(), 0); }, "1200 800 400"},
        {[&] { Position.ForEachPosition([&] { Position.Set("cenanet", 1000 - Position["cenanet"]->AsDecimal()); }); },
         "700 800 900"},
        {[&] { Position.DeletePositions([&] { return Position["cenanet"]->AsDecimal() != 200; }); }, "200"}};
    for (const auto &[work, prices] : cases)
        for (const char *const order : {"", "cenanet", "wartnet;cenanet"}) {
            SCOPED_TRACE(testing::Message() << order << " -> " << prices);
            Begin({.Kind = dkFaktura,
                   .KontrGUID = Contractor("STAHLWALD"),
                   .Currency = 978,
                   .Rate = 4,
                   .SourceWarehouse = 1});
            for (const int price : {300, 200, 100})
                Module.AddPosition(steel, 1, price);
            Doc.GetPoDataSet()->SetIndexFieldNames(order);
            work();
            Doc.GetPoDataSet()->SetIndexFieldNames({});
            QStringList seen;
            Position.ReadEachPosition([&] { seen += Position["cenanet"]->AsDecimal().Trimmed().ToString(); });
            EXPECT_EQ(seen.join(' '), prices);
        }
}

TEST_F(Sprzedaz, TheCustomerBringsHisPricesAndHisDays)
{
    Begin({.Kind = dkFaktura, .KontrGUID = Contractor("OGRODZENIA"), .SourceWarehouse = 3});
    Module.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BRA-0001'"), 1);
    ExpectValues(*Doc.GetPoDataSet(), "cenanet=7327.80 rabat=8 idncennik=2 wartnet=6741.58 CWartRabat=586.22 usluga=0");
    const int days = SqlWork->GetIntegerValue(
        "SELECT dni FROM platnosc P JOIN kontrah K ON K.sposplat = P.idn WHERE K.Symbol = 'OGRODZENIA'");
    EXPECT_GT(days, 0);
    EXPECT_EQ(Doc["dataplatnosci"]->AsDate(), QDate::currentDate().addDays(days));

    Position.EditIfNeeded();
    Hears("Masz uprawnienie do podwyższenia rabatu");
    EXPECT_THROW(Position["rabat"]->SetText("60"), EAbort); // whoever typed it stays there
    EXPECT_THROW(Position["cenanet"]->SetText("dużo"), EError);
    ExpectValues(*Doc.GetPoDataSet(), "cenanet=7327.80 rabat=8");
    Position.Set("Rodzaj_Przeliczenia", int(rmNetValueDiscount)); // in which the discount follows
    Position["rabat"]->SetText("10");
    ExpectValues(*Doc.GetPoDataSet(), "cenanet=7327.80 rabat=10 wartnet=6595.02");
    Position.Set("idntowr", NewGoods("BEZ-CENY"));
    ExpectValues(*Doc.GetPoDataSet(), "cenanet=0 wartnet=0");
}

TEST_F(Sprzedaz, ADueDateTypedBeforeTheCustomerIsNotReplacedByHisTerms)
{
    Begin({.Kind = dkFaktura, .SourceWarehouse = 3});
    const QDate due = QDate::currentDate().addDays(40);
    Doc.Set("dataplatnosci", due);
    Doc.Set("KontrGUID", Contractor("OGRODZENIA"));
    EXPECT_GT(Doc["sposobplatn"]->AsInteger(), 0);
    EXPECT_EQ(Doc["dataplatnosci"]->AsDate(), due);
}

TEST_F(Sprzedaz, WhatIsRefusedWritesNothing)
{
    const QString steel = NewGoods("STAL-4");
    Buy(steel, 5, 10);
    Begin({.Kind = dkFaktura, .SourceWarehouse = 1});
    Module.AddPosition(steel, 2, 20);
    ExpectRefusal("Kontrahent lub płatnik nie został wybrany");
    Doc.Set("KontrGUID", Contractor("WIELBUD"));
    Position.Set("cenanet", 0);
    ExpectRefusal("Niektóre pozycje zawierają ceny zerowe!");
    Position.Set("cenanet", 20);
    Position.Set("ilosc", -2);
    ExpectRefusal("ujemną ilość");
    Position.Set("ilosc", 0);
    ExpectRefusal("Nie można zapisywać dokumentu sprzedaży nie posiadającego pozycji!");

    Module.AddPosition(steel, 6, 20);
    const QVariantList before = Books();
    EXPECT_THROW(Doc.ApplyChanges(), EError) << "one more than there is";
    EXPECT_TRUE(Books() == before);
    Position.Set("ilosc", 5);
    Save();
    ExpectStock(steel, 1, "ilosc=0 wartosc=0");

    Hears("magazyn źródłowy musi być różny od docelowego");
    EXPECT_FALSE(Module.NewDocument({.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 1}));
    Hears("Magazyny nie zostały zdeklarowane!");
    EXPECT_FALSE(Module.NewDocument({.Kind = dkRW}));
}

TEST_F(Sprzedaz, WhatIsExemptNeedsItsLegalBasis)
{
    const QString course = NewGoods("KURS", 3);
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", course});
    BeginSale();
    Module.AddPosition(course, 1, 100);
    Doc.Interactive = true;
    Hears("podstawę prawną zwolnienia", "Nie");
    EXPECT_FALSE(Doc.ApplyChanges());
    SqlWork->ExecSQL(
        {"INSERT INTO opng_ext (guid, jpkP19, jpkP19a) VALUES (?, 1, 'art. 43 ust. 1 pkt 29')", Doc.GetHeaderGUID()});
    Save();
}

TEST_F(Sprzedaz, ABuyerAtHomeIsAskedAboutWhereNoTaxIsDue)
{
    const QString steel = NewGoods("STAL-UE");
    Buy(steel, 5, 10);
    Begin({.Kind = dkDostawaUE, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
    Module.AddPosition(steel, 1, 20);
    Doc.Interactive = true;
    Hears("ma w kartotece kraj PL", "Nie");
    EXPECT_FALSE(Doc.ApplyChanges());
    Hears("Czy przeliczyć dla niego ceny?", "Nie");
    Doc.Set("KontrGUID", Contractor("STAHLWALD"));
    Save();
}

TEST_F(Sprzedaz, ASaveThatFailsAtItsVeryEndKeepsTheEditsAndTheNumber)
{
    const QString steel = NewGoods("STAL-5");
    Buy(steel, 10, 10);
    BeginSale();
    Module.AddPosition(steel, 4, 20);
    const QVariantList before = Books();
    const int last = SqlWork->GetIntegerValue("SELECT MAX(nr) FROM numdok WHERE rodzaj = 1");
    // The number of its delivery note is the last thing written.
    TTestServer::Instance().Administer("CREATE TRIGGER disk_is_full BEFORE UPDATE ON opng FOR EACH ROW "
                                       "IF NEW.nrdokmag <> OLD.nrdokmag THEN SIGNAL SQLSTATE '45000'; END IF");
    EXPECT_THROW(Doc.ApplyChanges(), EError);
    TTestServer::Instance().Administer("DROP TRIGGER disk_is_full");
    EXPECT_TRUE(Books() == before);
    EXPECT_TRUE(Doc.IsNew());
    EXPECT_EQ(Doc["nrdokfin"]->AsString(), "");
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=4 wartnet=80");

    Position.Set("ilosc", 3);
    Save();
    EXPECT_EQ(Doc["nrdokfin"]->AsString().section('/', 1, 1).toInt(), last + 1);
    ExpectVat(15, "netto=60 vat=13.80");
    ExpectStock(steel, 1, "ilosc=7 wartosc=70");
}

TEST_F(Sprzedaz, TwoDocumentsAreOpenAtOnceAndOnlyOneGetsTheLastPiece)
{
    const QString steel = NewGoods("STAL-6");
    Buy(steel, 1, 10);
    TDSprzedaz other;
    ASSERT_TRUE(other.NewDocument({.Kind = dkRW, .SourceWarehouse = 1}));
    other.AddPosition(steel, 1);
    BeginSale();
    Module.AddPosition(steel, 1, 20);
    EXPECT_TRUE(other.GetDocObject().ApplyChanges());
    EXPECT_THROW(Doc.ApplyChanges(), EError);
    ExpectStock(steel, 1, "ilosc=0 wartosc=0");
}

TEST_F(Sprzedaz, DepositsAreSavedAndTaxedWithTheOtherPositions)
{
    const QString gas = NewGoods("GAZ"), bottle = NewGoods("BUTLA");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 2 WHERE GUID = ?", bottle});
    SqlWork->ExecSQL({"UPDATE TowrNg SET KaucjaGUID = ?, jpkgtu = '02' WHERE GUID = ?", bottle, gas});
    SqlWork->ExecSQL(
        {"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT UUID(), ?, idn, 100 FROM klasycen", bottle});
    Buy(gas, 10, 30);
    BeginSale();
    Module.AddPosition(gas, 2, 50);
    Module.AddPosition(gas, 1, 50);
    Doc.Set("jpkgtu", "05"); // typed, and kept
    Doc.Interactive = true;
    Hears("Czy automatycznie przypisać kaucje", "Tak");
    Save();
    ExpectHeader("ilepoz=3 netto=450 vat=103.50");
    EXPECT_EQ(Doc["jpkgtu"]->AsString(), "05,02");
    ExpectStock(gas, 1, "ilosc=7");
    Doc.Set("uwagi", "Nikt nie pyta drugi raz");
    Save();
}

TEST_F(Sprzedaz, AProvisionalReceiptMovesStockOnlyOnceItIsFinal)
{
    const TStockSetting unnumbered("NieNadawajNumerowDlaTymczas", true);
    const QString steel = NewGoods("STAL-10");
    const TSqlText inStock("SELECT IFNULL(SUM(ilosc), 0) FROM TowrPo WHERE idntowr = ? AND magazyn = 1", steel);
    Begin({.Kind = dkPZ, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1, .Temporary = 1});
    Module.AddPosition(steel, 4, 10);
    Save();
    EXPECT_EQ(Doc["nrdokmag"]->AsString(), "");
    EXPECT_EQ(SqlWork->GetFloatValue(inStock), 0);

    Position.Set("ilosc", 400);
    Doc.RecalcHeaderTotals();
    Doc.CancelChanges();
    Doc.Set("Tymczasowa", 0);
    Save();
    EXPECT_NE(Doc["nrdokmag"]->AsString(), "");
    ExpectHeader("netto=40");
    ExpectStock(steel, 1, "ilosc=4 wartosc=40");
}

TEST_F(Sprzedaz, ATillReceiptCountsFromItsGrossPrices)
{
    const TStockSetting till("DrukarkaFiskalna", true);
    const QString screw = NewGoods("WKRĘT");
    Buy(screw, 1000, D("0.20"));
    Begin({.Kind = dkParagon, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
    Module.AddPosition(screw, 100, D("0.49")); // 0.60 with VAT
    Save();
    ExpectHeader("brutto=60 netto=48.78 vat=11.22 CKwota=60");
    ExpectStock(screw, 1, "ilosc=900 wartosc=180");
}

TEST_F(Sprzedaz, GoodsNeverLeaveByADocumentThatTheBooksDoNotCount)
{
    Begin({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1, .FromWZ = true});
    // What a collector has brought is gone through to its end.
    struct TDevice : ICollectorDevice
    {
        QStringList Codes{"DRUGI", "PIERWSZY"};
        bool Open() override { return true; }
        bool ReadRecord(QStringList &values) override
        {
            values = {Codes.isEmpty() ? QString() : Codes.takeLast()};
            return !values.first().isEmpty();
        }
    } device;
    for (const char *const code : {"DRUGI", "PIERWSZY"})
        NewGoods(code);
    TCollectorEvidCodeQuantity collector(device);
    ASSERT_TRUE(collector.ReadAll());
    Hears("DRUGI: Wybrany towar nie jest usługą");
    AddCollected(collector, Position);

    Begin({.Kind = dkRW, .SourceWarehouse = 1});
    const QString deleted = Save();
    SqlWork->ExecSQL({"UPDATE opng SET deleted = 1 WHERE GUID = ?", deleted});
    Hears("leży w koszu");
    ASSERT_TRUE(Module.OpenDocument(deleted));
    EXPECT_TRUE(Doc.ReadOnly());

    Hears("Tego dokumentu już nie ma");
    EXPECT_FALSE(Module.OpenDocument(NewGUIDString()));
}

TEST_F(Sprzedaz, ANumberThatIsTakenIsRefusedOrPassedOver)
{
    const TStockSetting checked("Ostrzeganie o powtorzeniu numeru dokfin", true);
    const QString steel = NewGoods("STAL-11");
    Buy(steel, 10, 10);
    const int last = SqlWork->GetIntegerValue("SELECT MAX(nr) FROM numdok WHERE rodzaj = 1");
    const auto number = [](int sequence) {
        return QString("FV/%1/%2").arg(sequence, 5, 10, QChar('0')).arg(QDate::currentDate().year());
    };
    BeginSale();
    Module.AddPosition(steel, 1, 20);
    Doc.Set("nrdokfin", number(last + 1));
    Save();

    BeginSale();
    Module.AddPosition(steel, 1, 20);
    Doc.Set("nrdokfin", " " + number(last + 1));
    ExpectRefusal("już istnieje");
    Doc.Set("nrdokfin", "");
    Save();
    EXPECT_EQ(Doc["nrdokfin"]->AsString(), number(last + 2));
    ExpectStock(steel, 1, "ilosc=8");
}

TEST_F(Sprzedaz, NoNumberOfTheCompanyStandsTwiceWhateverItChecks)
{
    const QString steel = NewGoods("STAL-20");
    Buy(steel, 10, 10);
    const auto sell = [&](int kind) {
        Begin({.Kind = kind, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
        Module.AddPosition(steel, 1, 20);
    };
    const auto after = [](const QString &number, int count) {
        return QString(number).replace(number.section('/', 1, 1),
                                       QString("%1").arg(number.section('/', 1, 1).toInt() + count, 5, 10, QChar('0')));
    };
    sell(dkFaktura);
    Save();
    const QString invoice = Doc["nrdokfin"]->AsString(), note = Doc["nrdokmag"]->AsString();

    sell(dkWZ);
    Doc.Set("nrdokmag", note);
    ExpectRefusal("już istnieje");
    sell(dkFaktura);
    Doc.Set("nrdokfin", invoice);
    ExpectRefusal("już istnieje");
    // Nor does another year give it away.
    SqlWork->ExecSQL({"UPDATE opng SET datawystaw = datawystaw - INTERVAL 1 YEAR WHERE nrdokfin = ?", invoice});
    ExpectRefusal("już istnieje");

    // Typed ahead of the counters, which pass over them.
    Doc.Set("nrdokfin", after(invoice, 1));
    Doc.Set("nrdokmag", after(note, 1));
    Save();
    sell(dkFaktura);
    Save();
    EXPECT_EQ(Doc["nrdokfin"]->AsString(), after(invoice, 2));
    EXPECT_EQ(Doc["nrdokmag"]->AsString(), after(note, 2));
}

TEST_F(Sprzedaz, ADocumentThatWasChangedSinceItWasReadIsNotSavedOverThat)
{
    const QString steel = NewGoods("STAL-21");
    TDSprzedaz second;
    ASSERT_TRUE(second.OpenDocument(Buy(steel, 5, 10)));
    second.Positions().Set("ilosc", 3);
    ASSERT_TRUE(second.GetDocObject().ApplyChanges());

    Doc.SetWarehouse(false, 2); // would move five
    ExpectRefusal("zmieniono w tym czasie");
    ASSERT_TRUE(Module.OpenDocument(second.GetDocObject().GetHeaderGUID()));
    Doc.SetWarehouse(false, 2);
    Save();
    ExpectStock(steel, 2, "ilosc=3 wartosc=30");
}

TEST_F(Sprzedaz, PalletsGivenBackLeaveThePurchasesOtherLinesAlone)
{
    const QString steel = NewGoods("STAL-22"), wire = NewGoods("DRUT-22"), pallet = NewGoods("PALETA-22");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 2 WHERE GUID = ?", pallet});
    Begin({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1});
    Module.AddPosition(steel, 10, 10);
    Module.AddPosition(wire, 5, -10);
    ExpectRefusal("Pozycja 2 ma ujemną wartość");
    Position.Set("cenanet", 10);
    Module.AddPosition(pallet, -2, 25);
    Save();
    ExpectHeader("netto=100");
    ExpectStock(wire, 1, "ilosc=5 wartosc=50");
}

TEST_F(Sprzedaz, TheDutyOfAnImportRaisesItsStockAndNotItsDebt)
{
    const QString steel = NewGoods("STAL-23");
    Begin({.Kind = dkImport, .KontrGUID = Contractor("STAHLWALD"), .Currency = 978, .Rate = 4, .TargetWarehouse = 1});
    Module.AddPosition(steel, 10, 100);
    Position.Set("stawkacla", 10);
    Doc.Set("wartclo", 400);
    Save();
    ExpectHeader("netto=4400 CKwotaWal=1000 CKwota=4000");
    ExpectStock(steel, 1, "wartosc=4400");

    ChangeSettlementCurrency(*Doc.GetDataSet(), 0);
    TakePublishedRate(*Doc.GetDataSet());
    ExpectValues(*Doc.GetDataSet(), "Waluta_rozliczen=0 kurs_rozliczen=1");
}

TEST_F(Sprzedaz, AnotherWarehouseIsOfTheSameClassAndHasItsOwnDeliveries)
{
    const QString steel = NewGoods("STAL-24");
    Buy(steel, 5, 10);
    const QString delivery = Position["GUID"]->AsString();
    Buy(steel, 5, 20);
    Doc.SetWarehouse(false, 2);
    Save();
    Begin({.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 3});
    Module.AddPosition(steel, 2);
    Position.Set("GUID_dostawy", delivery);
    Save();

    SqlWork->ExecSQL("UPDATE Magazyny SET pozabilans = pozabilans + 1 WHERE IdnMagazynu = 2");
    EXPECT_THROW(Doc.SetWarehouse(true, 2), EError);
    SqlWork->ExecSQL("UPDATE Magazyny SET pozabilans = pozabilans - 1 WHERE IdnMagazynu = 2");
    Doc.SetWarehouse(true, 2);
    Save();
    ExpectRow({"SELECT * FROM oppo WHERE GUID = ?", delivery}, "wydano=0 iloscpozost=5");
    ExpectStock(steel, 3, "ilosc=2 wartosc=40");
}

TEST_F(Sprzedaz, WhatIsInvoicedOfADeliveryNoteKeepsItsPrice)
{
    const TStockSetting editable("ZakazEdycjiWZPZPodczepionych", false);
    const QString steel = NewGoods("STAL-25");
    Buy(steel, 5, 10);
    Begin({.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
    Module.AddPosition(steel, 2, 20);
    const QString note = Save();
    SqlWork->ExecSQL({"UPDATE oppo SET idnWZ = 'FV' WHERE idnoper = ?", note});
    ASSERT_TRUE(Module.OpenDocument(note));
    Doc.Set("opis", "Odebrano");
    Save();
    ChangeCurrency(*Doc.GetDataSet(), *Doc.GetPoDataSet(), 978, 4);
    ExpectRefusal("zafakturowanej");
    SqlWork->ExecSQL({"UPDATE oppo SET idnWZ = '' WHERE idnoper = ?", note});
}

TEST_F(Sprzedaz, ALongInvoiceIsSavedBehindTheProgressWindow)
{
    const QString steel = NewGoods("STAL-12");
    Buy(steel, 250, 1);
    BeginSale();
    for (int count = 0; count < 250; ++count)
        Module.AddPosition(steel, 1, D("0.10"));
    Doc.Interactive = true;
    Save();
    ExpectHeader("ilepoz=250 netto=25 vat=5.75"); // of the sum: each position's own is 0.02
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
}

TEST_F(Sprzedaz, AnOldDocumentSavedAgainKeepsEveryFigure)
{
    const TSqlText figures(
        "SELECT brutto, vat, nettoWal, CKwota, CKwotaWal, nierozliczony, ewidenc, nrdokfin, nrdokmag "
        "FROM opng WHERE GUID = ");
    const auto documents = SqlWork->OpenQuery("SELECT MAX(GUID) AS GUID FROM opng WHERE grupaoper <= 2 AND deleted = 0 "
                                              "AND datawplywu < CURRENT_DATE - INTERVAL 3 DAY AND GUID NOT IN "
                                              "(SELECT idnoper FROM oppo WHERE idnWZ <> '') GROUP BY rodzaj, Waluta");
    EXPECT_GT(documents->RecordCount(), 5);
    const QVariantList books = Books();
    for (; !documents->Eof(); documents->Next()) {
        const QVariant guid = (*documents)["GUID"]->Value();
        const QVariantList before = SqlWork->GetRowValues(figures + TSqlText::Value(guid));
        ASSERT_TRUE(Module.OpenDocument(guid.toString()));
        SCOPED_TRACE(Doc["LabelInfo1"]->AsString().toStdString());
        Doc.Set("uwagi", "Sprawdzono");
        Save();
        EXPECT_EQ(TSqlText::List(SqlWork->GetRowValues(figures + TSqlText::Value(guid))).ToString(),
                  TSqlText::List(before).ToString());
    }
    EXPECT_TRUE(Books() == books);
}

TEST_F(Sprzedaz, AStockTakingMovesTheDifference)
{
    const QString lost = NewGoods("STAL-7"), found = NewGoods("STAL-8");
    Buy(lost, 10, 10);
    Begin({.Kind = dkInwentaryzacja, .SourceWarehouse = 1});
    for (const auto &[goods, inBooks, counted] : {std::tuple{lost, 10, 7}, {found, 0, 2}}) {
        Module.AddPosition(goods, 0, 10);
        Position.Set("iloscbylo", inBooks);
        Position.Set("iloscjest", counted);
    }
    Save();
    ASSERT_TRUE(Position.Locate("idntowr", lost));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=-3 rodzaj=68 iloscdo=10");
    ExpectStock(lost, 1, "ilosc=7 wartosc=70");
    ExpectStock(found, 1, "ilosc=2 wartosc=20");
}

TEST_F(Sprzedaz, ThePositionsOfAFixedAssetsSaleAreSavedAndMoveNothing)
{
    Begin({.Kind = dkSprzedazSrodka, .KontrGUID = Contractor("WIELBUD")});
    Module.AddPosition(NewGoods("TOKARKA"), 1, 5000);
    ExpectRow({"SELECT * FROM oppo WHERE idnoper = ?", Save()}, "wartnet=5000 St_Zakup=2 zmagazynu=0 domagazynu=0");
    EXPECT_NE(Doc["nrdokfin"]->AsString(), "");
}

TEST_F(Sprzedaz, TheMailBookCountsByYearAndByMonthWhenItsMaskHasOne)
{
    TTestServer::Instance().Administer("UPDATE auto_num_def SET mask = 'K/%NNN/%WW/%YY' WHERE rodzaj = 104");
    const std::pair<QDate, const char *> letters[]{
        {{2031, 3, 1}, "K/001/03/31"}, {{2031, 3, 9}, "K/002/03/31"}, {{2031, 11, 1}, "K/001/11/31"}};
    for (const auto &[day, number] : letters) {
        Begin({.Kind = dkZakupKancelarii, .KontrGUID = Contractor("HALMET"), .Date = day});
        Save();
        EXPECT_EQ(Doc["lp_ks_podawcza_str"]->AsString(), number);
    }
    const auto internal = [](const char *has) {
        return SqlWork->GetStringValue(
            {"CALL auto_num_tools('NRFVWEWN', ?, 0, '', '', '', '', 0, 0, '', '', '', '', '', "
             "'', '', @_Numer, @_NumerText)",
             has});
    };
    EXPECT_TRUE(internal("").startsWith("000001/"));
    EXPECT_EQ(internal("7/W"), "7/W");
}

TEST_F(Sprzedaz, TypingAPositionAsksTheServerSixTimesAtMost)
{
    const QString steel = NewGoods("STAL-9");
    Buy(steel, 100, 10);
    BeginSale();
    Doc.Interactive = true;
    Module.AddPosition(steel, 2, 20);
    const auto trips = [] { return SqlWork->GetRowValues("SHOW SESSION STATUS LIKE 'Questions'")[1].toInt(); };
    const int before = trips();
    Module.AddPosition(steel, 2, 20);
    EXPECT_LE(trips() - before - 1, 6);
}

} // namespace
