#include <QScopedValueRollback>

#include "documents/buffer/D_OpngE.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/settlement/C_Settling.h"
#include "framework/data/SeenFields.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"
#include "support/TTestTable.h"

namespace {

/// The rules as an open document obeys them. It sells services, which need no stock.
class OpenDocument : public TTestDocuments
{
protected:
    static QString Service(int vat = 15)
    {
        const QString guid = NewGoods("U-" + NewGUIDString().mid(1, 8), vat);
        SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", guid});
        return guid;
    }

    void BeginInvoice(const TDecimal &net)
    {
        ASSERT_TRUE(Sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("HALMET"), .SourceWarehouse = 1}));
        Sale.AddPosition(Service(), 1, net);
    }

    QString SavedInvoice()
    {
        BeginInvoice(100);
        EXPECT_TRUE(Document.ApplyChanges());
        const QString guid = Document.GetHeaderGUID();
        Document.CloseAll();
        return guid;
    }

    TDSprzedaz Sale;
    TINgPoCOMSprzed &Document = Sale.GetDocObject();
};

TEST_F(OpenDocument, InEuroAtTwoRatesOwesWhatItsPaperSays)
{
    BeginInvoice(D("430.43"));
    Sale.AddPosition(Service(16), 3, 43);
    ChangeCurrency(*Document.GetDataSet(), *Document.GetPoDataSet(), 978, D("4.3"));
    ASSERT_TRUE(Document.ApplyChanges());
    // 100.10 and 30.00 euro; their VAT 23.02 and 2.40. In złoty 99.00 and 10.32.
    ExpectValues(*Document.GetDataSet(), "nettoWal=130.10 BruttoWal=155.52 CKwotaWal=155.52 netto=559.43 vat=109.32 "
                                         "CKwota=668.75 CWN=1 nierozliczony=2 tabwartvat10=99 tabwartvat11=10.32");
    ExpectBooksInOrder();

    Document.Set("kurs", 5);
    ExpectValues(*Document.GetDataSet(), "kurs_rozliczen=5 netto=650.50 BruttoWal=155.52");
    Sale.Positions().Last();
    Sale.Positions().Set("idnvat", 15);
    ASSERT_TRUE(Document.ApplyChanges());
    ExpectValues(*Document.GetDataSet(), "vat=149.62 tabwartnetto11=0 CKwotaWal=160.02 CKwota=800.12");
    ExpectBooksInOrder();
}

TEST_F(OpenDocument, WithoutPositionsIsItsVatTable)
{
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HALMET")}));
    Document.VatTable.OfferAllRates(true);
    TTestTable::Set(*Document.VatTable.GetDataSet(), "Brutto=246");
    ASSERT_TRUE(Document.ApplyChanges());
    ExpectValues(*Document.GetDataSet(), "netto=200 vat=46 CKwota=246 CWN=0");

    TTestTable::Set(*Document.VatTable.GetDataSet(), "Netto=1");
    Document.CancelChanges();
    EXPECT_TRUE(VatTotals(Document.VatTable.Table()).Home.Gross == 246);
    ExpectBooksInOrder();
}

// The sample company is written in SQL, without the program: two reckonings of the same figures.
TEST_F(OpenDocument, OfTheSampleCompanyHasTheFiguresThatTheRulesGive)
{
    const QString figures = "netto;vat;brutto;nettoWal;BruttoWal;gruparozrach;CWN;CKwota;CKwotaWal;nierozliczony";
    const auto documents = SqlWork->OpenQuery(
        "SELECT MAX(GUID) AS GUID FROM opng WHERE grupaoper <= 4 AND zaksiegowana = 0 AND paragon_printed = 0 "
        "AND NOT EXISTS (SELECT 1 FROM oppo WHERE idnoper = opng.GUID AND idnWZ <> '') "
        "GROUP BY rodzaj, Waluta, FVRUdoWZ, nierozliczony");
    ASSERT_GT(documents->RecordCount(), 8);
    for (; !documents->Eof(); documents->Next()) {
        ASSERT_TRUE(Sale.OpenDocument(documents->FieldByName("GUID")->AsString()));
        Document.EditIfNeeded();
        Document.RecalcHeaderTotals();
        Document.PostIfEditing();
        for (const TField *const figure : Document.GetDataSet()->FieldList(figures))
            EXPECT_EQ(PlainText(figure->Value()), PlainText(figure->OldValue()))
                << qPrintable(figure->FieldName() + " of " + Document["LabelInfo1"]->AsString());
    }
}

TEST_F(OpenDocument, IsKeptFromOtherWorkstationsUntilItIsClosed)
{
    const QString guid = SavedInvoice();
    TSQLConnection other, *const own = SqlWork->GetConnection();
    other.SetParams(TTestServer::Instance().Params());
    other.Open();
    const TSqlText lock("MD5(UPPER(CONCAT(DATABASE(), '.opng.', ?)))", guid);
    const auto isFree = [&] { return SqlWork->GetIntegerValue("SELECT IS_FREE_LOCK(" + lock + ")") == 1; };
    EXPECT_TRUE(isFree());
    ASSERT_TRUE(Sale.OpenDocument(guid));
    EXPECT_EQ(Document.GetChangeCount(), 0);
    EXPECT_FALSE(isFree());

    // The connection was lost for a while, and a colleague has opened it.
    own->Execute("DO RELEASE_LOCK(" + lock + ")");
    other.Execute("DO GET_LOCK(" + lock + ", 0)");
    Document.Set("uwagi", "pilne");
    ExpectTold(Person, "używany przez innego użytkownika");
    EXPECT_FALSE(Document.ApplyChanges());
    ExpectTold(Person, "używany przez innego użytkownika");
    EXPECT_FALSE(Sale.OpenDocument(guid));
    ASSERT_TRUE(Document.ActivateByState(omOther, guid));
    EXPECT_TRUE(Document.ReadOnly());
}

TEST_F(OpenDocument, OfAClosedPeriodIsOnlyRead)
{
    const QString guid = SavedInvoice();
    const QDate before = OPNGInfo.DataZabrOperSprzedaz();
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOperSprzedaz.Set(before); });
    OPNGInfo.DataZabrOperSprzedaz.Set(QDate::currentDate().addDays(-1));
    ASSERT_TRUE(Sale.OpenDocument(guid));
    Document.Set("datasprzed", QDate::currentDate().addDays(-1));
    ExpectTold(Person, "Nie można edytować dokumentów sprzedażowych");
    EXPECT_FALSE(Document.ApplyChanges());

    Document.Set("datasprzed", QDate::currentDate());
    for (const auto &[date, name] : {std::pair("datawplywu", "o dacie wydania"), {"data_vat", "rozliczenia VAT"}}) {
        Document.Set("datawplywu", QDate::currentDate());
        Document.Set("data_vat", QDate::currentDate());
        Document.Set(date, QDate::currentDate().addDays(-1));
        ExpectTold(Person, name);
        EXPECT_FALSE(Document.ApplyChanges());
    }

    // The administrator closes the period while it is open.
    SqlWork->ExecSQL("UPDATE IReg SET ValueD = CURRENT_DATE WHERE idkey = 'DataZabrOperSprzedaz'");
    for (const char *const date : {"datawystaw", "datasprzed"})
        Document.Set(date, QDate::currentDate().addDays(1));
    ExpectTold(Person, "Nie można edytować dokumentów sprzedażowych");
    EXPECT_FALSE(Document.ApplyChanges());

    ExpectTold(Person, "Możesz wyłącznie przeglądać");
    ASSERT_TRUE(Sale.OpenDocument(guid));
    EXPECT_TRUE(Document.ReadOnly() && Sale.Positions().ReadOnly());
}

TEST_F(OpenDocument, IsHeldAgainstTheCreditLimitWhenItGrows)
{
    SqlWork->ExecSQL(
        "UPDATE kontrah k SET kredyt = 1230 + (SELECT IFNULL(SUM(IF(CWN, CKwota, -CKwota) - CRozliczone), 0) FROM opng "
        "WHERE platnikGUID = k.GUID AND rozrachunek = 1) WHERE Symbol = 'HALMET'");
    Document.Interactive = true;
    BeginInvoice(D("1000.01"));
    ExpectTold(Person, "przekracza limit ustawiony na jego karcie");
    EXPECT_FALSE(Document.ApplyChanges());
    Sale.Positions().Set("cenanet", 1000);
    EXPECT_TRUE(Document.ApplyChanges());

    SqlWork->ExecSQL("UPDATE kontrah SET kredyt = 0 WHERE Symbol = 'HALMET'");
    Document.Set("uwagi", "pilne");
    EXPECT_TRUE(Document.ApplyChanges());
}

TEST_F(OpenDocument, StaysAmongTheSettlementsOnceItIsPaid)
{
    struct TPayment : TRozliczeniaGUI
    {
        bool SelectAndSettle(TINgPoCOMDokumenty &document) override
        {
            return SqlWork->ExecSQL({"UPDATE opng SET CRozliczone = 23 WHERE GUID = ?", document.GetHeaderGUID()}) > 0;
        }
        void PayAtOnce(const QString &, int) override {}
    } payment;
    const QString guid = SavedInvoice();
    const QScopedValueRollback<TRozliczeniaGUI *> installed(RozliczeniaGUI, nullptr);
    EXPECT_FALSE(OpenAndSettle(Document, guid));
    RozliczeniaGUI = &payment;
    ASSERT_TRUE(OpenAndSettle(Document, guid));

    ASSERT_TRUE(Sale.OpenDocument(guid));
    Document.Interactive = true;
    ExpectTold(Person, "musisz go najpierw odrozliczyć");
    Document.Set("rozrachunek", 0);
    ExpectValues(*Document.GetDataSet(), "rozrachunek=1");
    Document.Set("uwagi", "pilne");
    ASSERT_TRUE(Document.ApplyChanges());
    ExpectValues(*Document.GetDataSet(), "CRozliczone=0 nierozliczony=2"); // nothing has paid it
}

class OpenDocumentOfProduction : public TTestDocuments
{
protected:
    OpenDocumentOfProduction() : TTestDocuments("mistrz") {}
};

TEST_F(OpenDocumentOfProduction, NeedsTheRightToItsKind)
{
    TDSprzedaz sale;
    ExpectTold(Person, "Nie masz uprawnień");
    EXPECT_FALSE(sale.OpenDocument(SqlWork->GetStringValue("SELECT GUID FROM opng WHERE rodzaj = 1")));
    ExpectTold(Person, "Nie masz uprawnień");
    EXPECT_FALSE(sale.NewDocument({.Kind = dkFaktura, .SourceWarehouse = 1}));
    // He orders what his plans make, and nothing else.
    TDZamowienia order, ofCustomer;
    EXPECT_TRUE(order.NewDocument({.Kind = dkZlecenieProdukcyjne, .SourceWarehouse = 1, .TargetWarehouse = 1}));
    ExpectTold(Person, "Nie masz uprawnień");
    EXPECT_FALSE(ofCustomer.NewDocument({.Kind = dkZamowienieOdbiorcy, .SourceWarehouse = 1, .TargetWarehouse = 1}));
}

TEST_F(OpenDocumentOfProduction, TellsNoPurchasePriceOfAnyPosition)
{
    const auto expectPrices = [](const TDataSet &positions, const char *prices) {
        EXPECT_TRUE(MayBeSeen(*positions["ilosc"]));
        for (const TField *const price : positions.FieldList(prices))
            EXPECT_FALSE(MayBeSeen(*price)) << qPrintable(price->FieldName());
    };
    const QString receipt =
        SqlWork->GetStringValue({"SELECT GUID FROM opng WHERE rodzaj = ? ORDER BY idn DESC LIMIT 1", int(dkPZ)});
    {
        TDSprzedaz typed;
        ASSERT_TRUE(typed.OpenDocument(receipt));
        expectPrices(*typed.GetDocObject().GetPoDataSet(), "cenanet;wartnet;Cwartnet;CCenaZWspolPlatnosc;wartmag");
    }
    TDOpngE buffered;
    ASSERT_TRUE(buffered.NewDocument({.Kind = dkPZ, .TargetWarehouse = 1}));
    expectPrices(*buffered.Positions.GetDataSet(), "cenanet;wartnet;wartbrtWal;wartmag;t_cenazkpnet");
}

} // namespace
