#include "crm/contracts/C_EKontraktyZlecenia.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "crm/events/C_CommisionRegisters.h"
#include "crm/events/C_Commisions.h"
#include "crm/frames/C_Budzet.h"
#include "crm/model/C_EventCommands.h"
#include "crm/offers/C_EventOrders.h"
#include "crm/offers/C_Umowy.h"
#include "crm/wizards/C_NewCommision.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/sources/C_InvoiceSource.h"
#include "platform/data/EError.h"
#include "support/TTestDocuments.h"

namespace {

/// The life of a contract, with its money worked out on paper at every step.
class ContractMoney : public TTestDocuments
{
protected:
    ~ContractMoney() override { ExpectBooksInOrder(); }

    /// In the register, in the card, and on the page of the budget.
    static void Expect(const QString &event, int cost, int sales, int profit)
    {
        const QString expected =
            QString("koszt_calkowity=%1 sprzedaz_calkowita=%2 kwota_zysk=%3").arg(cost).arg(sales).arg(profit);
        TShlPlany contracts;
        TShlUmowy offersAndOrders;
        TShlComsPersist &list =
            GetEventKind(event)->Kind == rzPlan ? static_cast<TShlComsPersist &>(contracts) : offersAndOrders;
        list.Reopen();
        ASSERT_TRUE(list.LocateKey(event));
        ExpectValues(*list.GetDataSet(), expected);
        if (TShellKontraktyZlecenia tree; GetEventKind(event) != OfferKind) {
            tree.Reopen();
            ASSERT_TRUE(tree.LocateKey(event));
            ExpectValues(*tree.GetDataSet(), expected);
        }
        TShlEUmowy card;
        ASSERT_TRUE(card.OpenEvent(event));
        ExpectValues(*card.GetDataSet(), expected);
        ReckonEventMoney(event);
        card.RefreshRecord();
        ExpectValues(*card.GetDataSet(), expected);
    }
    /// Saved for the order that it names, none when that is empty; its key.
    QString Write(const QString &order, int kind, const QString &goods, int quantity, int price = 0)
    {
        const bool buying = kind == dkFakturaZakupu || kind == dkPZ || kind == dkPW;
        EXPECT_TRUE(Module.NewDocument({.Kind = kind,
                                        .KontrGUID = Contractor(buying ? "STAHLWALD" : "WIELBUD"),
                                        .SourceWarehouse = buying ? 0 : 1,
                                        .TargetWarehouse = int(buying)}));
        Module.AddPosition(goods, quantity, price);
        Doc.Set("zlecenieGUID", order);
        EXPECT_TRUE(Doc.ApplyChanges());
        return Doc.GetHeaderGUID();
    }
    void Correct(const QString &document, const char *field, int value)
    {
        TCorrectionSource correction(document);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set(field, value);
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
    }
    /// The printed order with its sums.
    static auto Paper(const QString &order)
    {
        return SqlWork->OpenClientDataSet(
            {"CALL fr_kelt_zest_zlec('ZLEC.SET1', ?, '', '', '', '', '', '', '', '', '', '')", order});
    }
    /// What a brigade reports for an order, in minutes.
    static void Report(const QString &order, int plain, int overtime)
    {
        const QString report = NewGUIDString();
        SqlWork->ExecSQL({"INSERT INTO akord_drp_ng (GUID, podzlecGUID, data_wykonania) VALUES (?, ?, CURRENT_DATE)",
                          report, order});
        SqlWork->ExecSQL(
            {"INSERT INTO akord_drp_po (GUID, GUID_ng, GUID_pracownika, godz, godz150) SELECT ?, ?, GUID, ?, ? FROM "
             "osoby WHERE idnuser = 'hpajak'",
             NewGUIDString(), report, plain, overtime});
        SqlWork->ExecSQL({"CALL pr_drp_Check_Hours(?)", report});
    }

    TDSprzedaz Module;
    TINgPoCOMSprzed &Doc = Module.GetDocObject();
};

TEST_F(ContractMoney, AgreesWithThePaperAtEveryStep)
{
    const QString customer = Contractor("WIELBUD");
    const QString contract = CreateCostOrder({"K", {}, "K-700", "Wiata", customer}),
                  order = CreateCostOrder({"KZ", contract, "Z-700", "Konstrukcja wiaty", customer}),
                  part = CreateCostOrder({"PZ", order, "P-700", "Słupy", customer});
    SqlWork->ExecSQL({"UPDATE zlec SET stawka_godz = 40 WHERE GUID = ?", part});
    Expect(contract, 0, 0, 0);

    // Goods that are bought lie in stock: they cost the order what it is issued, less what comes back.
    const QString steel = NewGoods("STAL-700"),
                  service = SqlWork->GetStringValue(
                      "SELECT MIN(GUID) FROM TowrNg WHERE usluga = 1 AND symbol NOT LIKE 'Zal%'");
    Write(part, dkFakturaZakupu, steel, 20, 50);
    Expect(contract, 0, 0, 0);
    const QString issue = Write(part, dkRW, steel, 10);
    Expect(contract, 500, 0, -500);
    Correct(issue, "ilosc", 8);
    Expect(contract, 400, 0, -400);

    // Eight hours, and two of overtime, which are paid like three.
    Report(part, 480, 120);
    Expect(part, 840, 0, -840);
    Expect(contract, 840, 0, -840);

    // Without a rate of its own, an order is charged what its people are paid.
    const auto pay = [](int rate) {
        SqlWork->ExecSQL({"UPDATE osoby SET stawka_h = ? WHERE idnuser = 'hpajak'", rate});
    };
    pay(30);
    SqlWork->ExecSQL({"UPDATE zlec SET stawka_godz = 0 WHERE GUID = ?", part});
    Expect(contract, 730, 0, -730);
    pay(50);
    Expect(contract, 950, 0, -950);
    SqlWork->ExecSQL({"UPDATE zlec SET stawka_godz = 40 WHERE GUID = ?", part});

    // A service costs the order as soon as it is bought.
    const QString bought = Write(order, dkFakturaZakupu, service, 1, 50);
    SqlWork->ExecSQL({"UPDATE opng SET vat_bez_odliczenia_pojazd = 10 WHERE GUID = ?", bought}); // it is not deducted
    Expect(contract, 900, 0, -900);

    // An advance earns nothing yet, the service invoiced afterwards all of its price, and a correction takes some back.
    Write(order, dkFaktura, Goods("Zaliczka"), 1, 300);
    Expect(contract, 900, 0, -900);
    const QString invoice = Write(order, dkFaktura, service, 2, 1000);
    Expect(contract, 900, 2000, 1100);
    Correct(invoice, "cenanet", 900);
    Expect(contract, 900, 1800, 900);

    // Goods sold from stock cost what they were bought at.
    Write(contract, dkFaktura, steel, 2, 80);
    Expect(order, 900, 1800, 900);
    Expect(contract, 1000, 1960, 960);

    // So the order's paper says, and its end changes nothing.
    ExpectValues(*Paper(part), "dokumenty=400 robocizna=440");
    ASSERT_TRUE(SetCommisionStatus(part, csDone));
    Expect(contract, 1000, 1960, 960);

    // Another order's now.
    const QString other = CreateCostOrder({"Z", {}, "Z-701", "Inne", customer});
    SqlWork->ExecSQL({"UPDATE opng SET zlecenieGUID = ? WHERE GUID = ?", other, issue});
    Expect(contract, 600, 1960, 1360);
    Expect(other, 400, 0, -400);
}

TEST_F(ContractMoney, ASoldProductCostsWhatItsOwnDeliveryDid)
{
    const QString customer = Contractor("WIELBUD"), contract = CreateCostOrder({"K", {}, "K-720", "Bramy", customer}),
                  order = CreateCostOrder({"KZ", contract, "Z-721", "Skrzydła", customer}),
                  gate = NewGoods("BRAMA-720");
    const QString made = Write(order, dkPW, gate, 2, 100);
    Write({}, dkPW, gate, 10, 60);
    const QString invoice = Write(contract, dkFaktura, gate, 4, 150);
    Expect(contract, 120, 600, 480); // two of either kind

    // Half of them come back.
    Correct(invoice, "ilosc", 2);
    Expect(contract, 60, 300, 240);

    // What one of its orders has made and another uses up has cost it the material already.
    const QString frame = NewGoods("RAMA-720");
    Write(order, dkPW, frame, 1, 50);
    Write(contract, dkRW, frame, 1);
    Expect(contract, 60, 300, 240);

    // What was made for somebody else costs its seller alone.
    const auto moveTo = [&](const QString &parent) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL crm_LinkToParentGUID(?, ?)", order, parent});
        save.Commit();
    };
    const QString other = CreateCostOrder({"K", {}, "K-722", "Inne", customer});
    moveTo(other);
    Expect(other, -150, 0, 150);
    Expect(contract, 210, 300, 90);
    moveTo(contract);
    Expect(other, 0, 0, 0);
    Expect(contract, 60, 300, 240);

    // Nobody touches the contract, yet its products have turned out to be from stock.
    SqlWork->ExecSQL({"UPDATE opng SET zlecenieGUID = '' WHERE GUID = ?", made});
    ExpectValues(*Paper(contract), "dokumenty=160");
    Expect(contract, 160, 300, 140);
}

TEST_F(ContractMoney, AnInvoiceForDeliveryNotesBringsThemAlong)
{
    const QString contract = CreateCostOrder({"K", {}, "K-740", "Płot", Contractor("WIELBUD")}),
                  panel = NewGoods("PANEL-740");
    Write({}, dkFakturaZakupu, panel, 10, 50);
    TInvoiceSource source({Write({}, dkWZ, panel, 4, 80)});
    ASSERT_TRUE(Module.NewDocument(source.Start(), &source));
    Doc.Set("zlecenieGUID", contract);
    ASSERT_TRUE(Doc.ApplyChanges());
    Expect(contract, 200, 320, 120);

    // A correction is its business too, whatever that names.
    TCorrectionSource correction(Doc.GetHeaderGUID());
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    Doc.Set("zlecenieGUID", "");
    Doc.Changes()->Set("cenanet", 70);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    Expect(contract, 200, 280, 80);

    // A service that a supplier's delivery note tells of is bought with its invoice.
    const QString service = NewGoods("CYNK-740");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    const QString note = Write(contract, dkPZ, service, 1, 50);
    Expect(contract, 200, 280, 80);
    TInvoiceSource delivered({note});
    ASSERT_TRUE(Module.NewDocument(delivered.Start(), &delivered));
    ASSERT_TRUE(Doc.ApplyChanges());
    Expect(contract, 250, 280, 30);
    Correct(Doc.GetHeaderGUID(), "cenanet", 40);
    Expect(contract, 240, 280, 40);
}

TEST_F(ContractMoney, AnOfferIsWorthItsGoodsAndKeepsWhatWasSent)
{
    const QString contract = CreateCostOrder({"K", {}, "K-730", "Ogrodzenie", Contractor("WIELBUD")});
    TShlENewCommision event({.ParentGUID = contract, .Temat = "Brama", .Opis = "Dwuskrzydłowa"});
    event.SetKind(OfferKind);
    event.Contractor = Contractor("WIELBUD");
    event.ContractorPerson =
        SqlWork->GetStringValue({"SELECT MIN(GUID) FROM osoby WHERE kontrGUID = ?", event.Contractor});
    event.AddDefaultPersons();
    ASSERT_TRUE(event.Save());
    const QString offer = event.GetKeyValue(), goods = NewGoods("BRAMA-1");
    const auto change = [&](int quantity, int price) {
        TDZamowienia document;
        ASSERT_TRUE(document.OpenDocument(offer));
        if (!document.Positions().HasRecords())
            document.AddPosition(goods, quantity, price);
        document.Positions().Set("ilosc", quantity);
        document.Positions().Set("cenanet", price);
        document.GetDocObject().Set("kontrrabat", 3);
        ASSERT_TRUE(document.GetDocObject().ApplyChanges());
    };
    const auto send = [&] {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL zmng_Offer_Sent(?, NULL)", offer});
        save.Commit();
    };
    change(2, 100);
    Expect(offer, 0, 0, 200);
    change(3, 100);
    send();
    send();
    change(3, 100);
    TShlEUmowy card;
    ASSERT_TRUE(card.OpenEvent(offer));
    EXPECT_EQ(card.OfferVersion(), 0) << "nothing else is offered";

    change(3, 90);
    change(4, 90);
    Expect(offer, 0, 0, 360);
    ASSERT_TRUE(card.OpenEvent(offer));
    EXPECT_EQ(card.OfferVersion(), 1);
    ExpectValues(*card.Pozycje.GetDataSet(), "ilosc=4 wartnet=360");
    card.Pozycje.ShowVersion(0);
    ASSERT_EQ(card.Pozycje.GetDataSet()->RecordCount(), 1);
    ExpectValues(*card.Pozycje.GetDataSet(), "ilosc=3 wartnet=300");

    // Whoever goes on after the save that made a version writes into that one.
    send();
    TDZamowienia document;
    ASSERT_TRUE(document.OpenDocument(offer));
    document.Positions().Set("cenanet", 80);
    ASSERT_TRUE(document.GetDocObject().ApplyChanges());
    document.AddPosition(NewGoods("BRAMA-2"), 1, 10);
    ASSERT_TRUE(document.GetDocObject().ApplyChanges());
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(wersja, ' ', ROUND(cenanet) ORDER BY wersja, Lp SEPARATOR ', ') "
                                 "FROM zmpo WHERE idnNG = ?",
                                 offer}),
        "0 100, 1 90, 2 80, 2 10");
    document.Positions().DeletePositions([&] { return document.Positions()["cenanet"]->AsDecimal() == 10; });
    ASSERT_TRUE(document.GetDocObject().ApplyChanges());

    // Accepted, it is the order that was made from it.
    EXPECT_EQ(TShlZamowieniaZdarzenia(offer).GetDataSet()->RecordCount(), 1);
    const QString order = MakeOrderFromOffer(offer);
    const TShlZamowieniaZdarzenia orders(offer);
    ASSERT_EQ(orders.GetDataSet()->RecordCount(), 1);
    EXPECT_EQ(orders["GUID"]->AsString(), SqlWork->GetStringValue({"SELECT GUID FROM zmpo WHERE idnNG = ?", order}));
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT rabat FROM zmng WHERE GUID = ?", order}), 3);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT ZlecenieGUID FROM zmng WHERE GUID = ?", order}), contract);

    // An order need not hang on a contract to be its own: naming it is enough.
    const QString other = CreateCostOrder({"K", {}, "K-731", "Płot", Contractor("WIELBUD")});
    SqlWork->ExecSQL({"UPDATE zmng SET ZlecenieGUID = ? WHERE GUID = ?", other, order});
    EXPECT_EQ(TShlZamowieniaZdarzenia(other).GetDataSet()->RecordCount(), 1);
    EXPECT_ANY_THROW(SetCommisionDeleted(other, true)) << "its invoice would earn for nobody";
}

TEST_F(ContractMoney, AContractIsCalledTheSameEverywhere)
{
    const auto names = [](const QString &key) {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS('|', C.nrwewn, C.Temat, z.nr_zlecenia, IF(z.Rodzaj = 1, z.uwagi, z.opis), z.nazwa) "
             "FROM crm_commisions C JOIN zlec z ON z.GUID = C.GUID WHERE C.GUID = ?",
             key});
    };
    const QString contract = CreateCostOrder({"K", {}, "K-710", "Wiata", Contractor("WIELBUD")}),
                  order = CreateCostOrder({"KZ", contract, "Z-710", "Słupy", Contractor("WIELBUD")});
    for (const QString &key : {contract, order}) {
        // In the card each page shows what was typed on the other.
        TShlEUmowy card;
        ASSERT_TRUE(card.OpenEvent(key));
        TShellEZlecPersist &row = *card.CostOrder();
        card.EditIfNeeded();
        card["nrwewn"]->SetValue("N-" + key.mid(1, 8));
        EXPECT_EQ(row["nr_zlecenia"]->AsString(), "N-" + key.mid(1, 8));
        row.EditIfNeeded();
        row[row.SubjectField.toUtf8().constData()]->SetValue("Hala");
        EXPECT_EQ(card["Temat"]->AsString(), "Hala");
        ASSERT_TRUE(card.ApplyChanges());
        EXPECT_EQ(names(key), QString("N-%1|Hala|N-%1|Hala|Hala").arg(key.mid(1, 8)));

        card.EditIfNeeded();
        card["nrwewn"]->SetValue("K-101");
        EXPECT_THROW(card.ApplyChanges(), EError);

        // Whoever saves the event alone renames both, too.
        TShlEComsPersist event;
        ASSERT_TRUE(event.OpenEvent(key));
        event.EditIfNeeded();
        event["nrwewn"]->SetValue("K-101");
        EXPECT_ANY_THROW(event.ApplyChanges());
        event.EditIfNeeded();
        event["nrwewn"]->SetValue("M-" + key.mid(1, 8));
        event["Temat"]->SetValue("Magazyn");
        ASSERT_TRUE(event.ApplyChanges());
        EXPECT_EQ(names(key), QString("M-%1|Magazyn|M-%1|Magazyn|Magazyn").arg(key.mid(1, 8)));
    }
}

} // namespace
