#include <QTemporaryFile>

#include "../contracts/TTestContracts.h"
#include "crm/events/C_OrderItems.h"
#include "crm/offers/C_Agreements.h"
#include "crm/offers/C_EventOrders.h"
#include "crm/offers/C_Umowy.h"
#include "crm/wizards/C_NewCommision.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/orders/D_Zamowienia.h"
#include "platform/data/EError.h"

namespace {

class TOffers : public TTestContracts
{
protected:
    /// As the wizard makes it for a client.
    static QString NewOffer(const QString &contractor = Wielbud)
    {
        TShlENewCommision offer({.Temat = "Brama", .Opis = "Dwuskrzydłowa, z napędem"});
        offer.SetKind(OfferKind);
        offer.Contractor = contractor;
        offer.ContractorPerson =
            contractor.isEmpty()
                ? QString()
                : SqlWork->GetStringValue({"SELECT MIN(GUID) FROM osoby WHERE kontrGUID = ?", contractor});
        offer.AddDefaultPersons();
        EXPECT_TRUE(offer.Save());
        return offer.GetKeyValue();
    }
    static void AddGoods(const QString &offer, int quantity, const TDecimal &price)
    {
        TDZamowienia order;
        ASSERT_TRUE(order.OpenDocument(offer));
        order.AddPosition(SqlWork->GetStringValue("SELECT MIN(GUID) FROM TowrNg WHERE usluga = 0"), quantity, price);
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    }
    static QString OfOrder(const QString &key, const char *column)
    {
        return SqlWork->GetStringValue("SELECT " + TSqlText(column) + TSqlText(" FROM zmng WHERE GUID = ?", key));
    }
};

TEST_F(TOffers, BeginWithAnOrderDocumentOfTheirOwn)
{
    const QString offer = NewOffer();
    EXPECT_EQ(OfOrder(offer, "CONCAT_WS('|', rodzaj, kontrsymbol, uwagi)"), "87|WIELBUD|Dwuskrzydłowa, z napędem");
    EXPECT_TRUE(OfOrder(offer, "nrzamw").startsWith("OF/"));
    EXPECT_EQ(Saved(offer, "nrwewn"), OfOrder(offer, "nrzamw"));
    EXPECT_EQ(PrepareEventOrder(offer), "") << "one is enough";

    const QString unknown = NewOffer({});
    EXPECT_FALSE(HasEventOrder(unknown)) << "an order needs a contractor";
    TShlEUmowy card;
    ASSERT_TRUE(card.OpenEvent(unknown));
    EXPECT_EQ(card["Opis"]->AsString(), "Dwuskrzydłowa, z napędem");
    EXPECT_EQ(card.GetChangeCount(), 0) << "number and deadline stay";
}

TEST_F(TOffers, ForACustomerAbroadAreWithoutVat)
{
    const QString abroad = NewOffer("{20000000-0000-4000-8000-000000000057}");
    AddGoods(abroad, 3, 100);
    EXPECT_EQ(OfOrder(abroad, "netto > 0 AND vat = 0"), "1");
    TDZamowienia order;
    ASSERT_TRUE(order.OpenDocument(abroad));
    order.GetDocObject().Set("KontrGUID", Wielbud);
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    EXPECT_EQ(OfOrder(abroad, "ROUND(100 * vat / netto)"), "23");
}

TEST_F(TOffers, FollowTheirOrderDocumentAndGiveItTheirDescription)
{
    const QString offer = NewOffer();
    SqlWork->ExecSQL(
        {"UPDATE zmng SET nrzamw = 'of/x7', terminrealizacji = '2027-05-04 12:00:00' WHERE GUID = ?", offer});
    TShlEUmowy card;
    ASSERT_TRUE(card.OpenEvent(offer));
    EXPECT_EQ(card["nrwewn"]->AsString(), "of/x7");
    EXPECT_EQ(card["DeadLine"]->AsDate(), QDate(2027, 5, 4));
    card.EditIfNeeded();
    card["Opis"]->SetValue("Jednoskrzydłowa");
    ASSERT_TRUE(card.ApplyChanges());
    EXPECT_EQ(OfOrder(offer, "uwagi"), "Jednoskrzydłowa");

    // What a colleague writes there meanwhile stays, whatever else is saved here.
    SqlWork->ExecSQL({"UPDATE zmng SET uwagi = 'Z furtką' WHERE GUID = ?", offer});
    card.EditIfNeeded();
    card["DeadLine"]->SetValue(QDate(2027, 6, 1).startOfDay());
    ASSERT_TRUE(card.ApplyChanges());
    EXPECT_EQ(OfOrder(offer, "DATE(terminrealizacji)"), "2027-06-01");
    card.EditIfNeeded();
    card["Opis"]->SetValue("Bez napędu");
    EXPECT_THROW(card.ApplyChanges(), EError);
    EXPECT_EQ(OfOrder(offer, "uwagi"), "Z furtką");

    SqlWork->ExecSQL({"UPDATE zmng SET uwagi = '' WHERE GUID = ?", offer});
    TShlEUmowy later;
    ASSERT_TRUE(later.OpenEvent(offer));
    later.EditIfNeeded();
    later["Priorytet"]->SetValue(3);
    ASSERT_TRUE(later.ApplyChanges());
    EXPECT_EQ(OfOrder(offer, "uwagi"), "") << "what was deleted there stays away";

    // It goes to another firm now.
    const QString other = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'");
    SqlWork->ExecSQL({"UPDATE zmng SET kontrGUID = ? WHERE GUID = ?", other, offer});
    EXPECT_EQ(GetCommisionContractor(offer), other);
    EXPECT_EQ(PersonsOf(offer), "0 biuro, 4 biuro, 4 kontakt23");
}

TEST_F(TOffers, BecomeAnOrderOnceWhenAccepted)
{
    const QString offer = NewOffer();
    EXPECT_THROW(MakeOrderFromOffer(offer), EError) << "there are no goods yet";
    AddGoods(offer, 3, D("123.45"));
    const QString order = MakeOrderFromOffer(offer);
    EXPECT_EQ(OfOrder(order, "CONCAT_WS('|', rodzaj, kontrsymbol, ilepoz, ROUND(netto, 2), IFNULL(uwagi, ''))"),
              "27|WIELBUD|1|370.35|")
        << "the customer does not read what we wrote of him";
    EXPECT_EQ(Saved(offer, "Status"), int(csDone));
    EXPECT_THROW(MakeOrderFromOffer(offer), EError);

    // Thrown away, it may be made anew; a rejected offer may not.
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL zmng_tools('DELETE', ?, '')", order});
    EXPECT_EQ(OfOrder(offer, "status"), "0");
    EXPECT_EQ(Saved(offer, "CONCAT_WS(' ', `Status`, ROUND(Progress))"), "1 0");
    EXPECT_NE(MakeOrderFromOffer(offer), order);
    for (const char *const action : {"RESTORE", "DELETE"}) {
        SqlWork->ExecSQL({"CALL zmng_tools(?, ?, '')", action, order});
        EXPECT_EQ(OfOrder(offer, "status"), "2") << "there is the other one";
    }
    save.Commit();
    const QString rejected = NewOffer();
    AddGoods(rejected, 1, 10);
    ASSERT_TRUE(SetCommisionStatus(rejected, csRejected));
    EXPECT_THROW(MakeOrderFromOffer(rejected), EError);
    const QString forNobody = NewOffer({});
    ASSERT_TRUE(SetCommisionStatus(forNobody, csRejected));
    PrepareEventOrder(forNobody, Wielbud);
    AddGoods(forNobody, 1, 10);
    EXPECT_THROW(MakeOrderFromOffer(forNobody), EError);
}

TEST_F(TOffers, StandAmongTheOrdersAsTheirEventsDo)
{
    const QString offer = NewOffer();
    AddGoods(offer, 1, 10);
    EXPECT_EQ(CreateStagesFromOrder(offer), 1); // it may have been an event of another kind
    ASSERT_TRUE(SetCommisionStatus(offer, csRejected));
    EXPECT_EQ(OfOrder(offer, "status").toInt(), CancelledDocumentStatus);
    ASSERT_TRUE(SetCommisionStatus(offer, csInProgress));
    EXPECT_EQ(OfOrder(offer, "status"), "0");

    ASSERT_TRUE(SetDocumentStatus(offer, CancelledDocumentStatus, "zmng"));
    EXPECT_EQ(Saved(offer, "Status"), int(csRejected));
    ASSERT_TRUE(SetDocumentStatus(offer, RealisedDocumentStatus, "zmng"));
    EXPECT_EQ(Saved(offer, "Status"), int(csDone));
}

/// Signed scans stand beside forms, and a printout takes the newest form.
TEST_F(TOffers, KeepFilesAndFormsAmongTheirDocuments)
{
    const QString agreement = Event({rzAgreement, 0});
    QTemporaryFile scan(QDir::tempPath() + "/umowa_XXXXXX.pdf");
    ASSERT_TRUE(scan.open());
    scan.write("%PDF-1.4");
    scan.close();
    TShlCrmDoc documents;
    documents.SetEventGUID(agreement);
    documents.AddPacket("Warunki", "<DATAPACKET Version=\"2.0\"/>");
    documents.AddFile(scan.fileName());
    EXPECT_FALSE(documents.IsForm());
    EXPECT_EQ(documents["Wersja"]->AsInteger(), 2);
    documents.AddCopy("Kopia");
    EXPECT_EQ(documents["Nazwa"]->AsString(), "Kopia.pdf");
    EXPECT_EQ(documents.Packet(), "%PDF-1.4");
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT b.Ext FROM dokumenty d JOIN typy_bloba b ON b.Idn = d.TypBloba WHERE d.GUID = ?",
                   documents.KeyValue()}),
              ".pdf");
    EXPECT_EQ(ReadAgreement(agreement)->Version, "1");
    EXPECT_FALSE(ReadAgreement(agreement, "2"));
}

class TOrdersOfOthers : public TTestMasterdata
{
protected:
    TOrdersOfOthers() : TTestMasterdata("mistrz") {}
};

TEST_F(TOrdersOfOthers, AreOnlyLookedAtByThoseWhoDoNotKeepThem)
{
    Person.Expect([](QDialog &told) {
        EXPECT_TRUE(TTestUser::Sees(told, "możesz wyłącznie przeglądać"));
        TTestUser::Press(told, "OK");
    });
    TShlEUmowy order;
    ASSERT_TRUE(order.OpenEvent(SqlWork->GetStringValue("SELECT GUID FROM zlec WHERE nr_zlecenia = 'Z-101/1'")));
    EXPECT_TRUE(order.ReadOnly());
}

} // namespace
