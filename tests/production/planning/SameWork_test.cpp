// Two people begin the same, each at a workstation of his own, and save one after the other.

#include "documents/orders/D_Zamowienia.h"
#include "documents/orders/E_Realizacja.h"
#include "masterdata/persons/C_EHR.h"
#include "masterdata/recipes/C_Receptury.h"
#include "production/planning/C_MMZbiorcza.h"
#include "production/planning/C_PlannerProd.h"
#include "support/RunApart.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"

using namespace TTestClerk;

namespace {

class TSameWork : public TTestDocuments
{
protected:
    TSameWork() : TTestDocuments("admin") {}

    enum TWork { Materials, Transfer };

    /// Gives the command, agrees to what it proposes, and does something with the document.
    bool Make(int work, const std::function<void(TEData &document)> &with)
    {
        const auto agree = [](QDialog &proposal) { TTestUser::Press(proposal, "OK"); };
        Person.Expect(agree);
        if (work == Materials)
            Person.Expect(agree);
        const Next<TEPositions> positions(TTestCard::Save); // they open by themselves
        const Next<TEData> editor(with);
        return work == Materials ? IssueMaterialsByRecipes(Made("zmng", "uwagi"))
                                 : TransferPlannedProducts(Made("planprodng", "Nazwa"));
    }
    static QString Made(const char *table, const char *column)
    {
        return SqlWork->GetStringValue("SELECT GUID FROM " + TSqlText::Name(table) + " WHERE " +
                                       TSqlText::Name(column) + " = 'dwa razy'");
    }
};

/// The colleague.
TEST_F(TSameWork, DISABLED_IsFirst)
{
    EXPECT_TRUE(Make(qEnvironmentVariableIntValue("WORK"), TTestCard::Save));
}

TEST_F(TSameWork, IsDoneTwiceOnlyByWhoWantsTo)
{
    const QString gate = NewGoods("DWA-BRAMA"), steel = NewGoods("DWA-STAL"), recipe = NewGUIDString();
    SqlWork->ExecSQL({"INSERT INTO rcng (GUID, nazwa) VALUES (?, 'dwa razy')", recipe});
    for (const QString &goods : {gate, steel})
        SqlWork->ExecSQL({"INSERT INTO rcpo (GUID, idnNG, przychod, priorytet, lp, IdnTowr, Ilosc, Magazyn) "
                          "VALUES (?, ?, ?, ?, 1, ?, 1, 1)",
                          NewGUIDString(), recipe, int(goods == gate), goods == gate ? -1 : 1, goods});
    TDSprzedaz bought;
    ASSERT_TRUE(bought.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
    bought.AddPosition(gate, 50, 10);
    bought.AddPosition(steel, 50, 10);
    ASSERT_TRUE(bought.GetDocObject().ApplyChanges());

    TDZamowienia order;
    ASSERT_TRUE(
        order.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    order.GetDocObject().Set("uwagi", "dwa razy");
    order.AddPosition(gate, 6, 100);
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());

    const QString plan = NewGUIDString(), made = NewGUIDString();
    SqlWork->ExecSQL({"INSERT INTO planprodng (GUID, Nazwa) VALUES (?, 'dwa razy')", plan});
    SqlWork->ExecSQL({"INSERT INTO zmng (GUID, rodzaj) VALUES (?, 73)", made});
    SqlWork->ExecSQL({"INSERT INTO zmpo (GUID, idnNG, rodzaj, idntowr, idnmagazyn, ilosc, Ilosc_Pierwotna, "
                      "zrealizowano) VALUES (?, ?, 73, ?, 1, 6, 6, 6)",
                      made, made, gate});
    SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnNG, idnTowr, jednostka, ilosc, zlecono, domagazynu, "
                      "GuidZleceniaPo) VALUES (?, ?, ?, 1, 6, 6, 3, ?)",
                      made, plan, gate, made});

    for (const int work : {Materials, Transfer}) {
        const bool wants = work == Transfer;
        const bool saved = Make(work, [&](TEData &document) {
            const TRunApart colleague("TSameWork.DISABLED_IsFirst", {{"WORK", work}});
            EXPECT_EQ(colleague.ExitCode, 0) << colleague.Said;
            Person.Expect([=](QDialog &question) {
                EXPECT_TRUE(TTestUser::Sees(question, "To samo jest już na dokumencie"));
                TTestUser::Press(question, wants ? "Tak" : "Nie");
            });
            TTestCard::Save(document);
            WaitForErrors();
            if (wants)
                return;
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
            TTestUser::Key(document, Qt::Key_Escape);
        });
        EXPECT_EQ(saved, wants);
        EXPECT_EQ(SqlWork->GetFloatValue({"SELECT SUM(ilosc) FROM oppo WHERE idntowr = ? AND rodzaj = ?",
                                          work == Materials ? steel : gate, int(work == Materials ? dkRW : dkMM)}),
                  wants ? 12 : 6);
    }
    for (const char *const table : {"planprodpo", "planprodng", "zmpo", "zmng"})
        SqlWork->ExecSQL("DELETE FROM " + TSqlText::Name(table) + TSqlText(" WHERE GUID IN (?, ?)", made, plan));
    ExpectBooksInOrder();
}

/// What a record names may have got into the bin, or have been merged with another, since it was chosen.
TEST_F(TSameWork, NobodyNamesWhatIsGone)
{
    const QString gone = NewGUIDString();
    SqlWork->ExecSQL(
        {"INSERT INTO kontrah (GUID, Symbol, nazwa, platnikGUID) VALUES (?, 'ZNIKA', 'Znika', ?)", gone, gone});
    const auto bin = [&](bool deleted) {
        SqlWork->ExecSQL({"UPDATE kontrah SET deleted = ? WHERE GUID = ?", deleted, gone});
    };
    const auto refused = [&](TINgPoCOM &document) {
        bin(true);
        try {
            document.ApplyChanges();
            ADD_FAILURE() << "saved";
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains("„ZNIKA”")) << error.what();
        }
        bin(false);
        EXPECT_TRUE(document.IsNew());
        EXPECT_TRUE(document.ApplyChanges());
        bin(true); // what was named before may stay
        document.Set("uwagi", "zmiana");
        EXPECT_TRUE(document.ApplyChanges());
        bin(false);
    };
    TDZamowienia order;
    ASSERT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = gone, .SourceWarehouse = 1}));
    order.AddPosition(Goods("BRA-0001"), 1, 100);
    refused(order.GetDocObject());
    for (const auto &[field, dictionary] :
         {std::pair{"spedycja", "„sposoby dostawy”"}, {"klasacenowa", "„klasy cen”"}, {"magazynwys", "„magazyny”"}}) {
        const QVariant chosen = order.GetDocObject()[field]->Value();
        order.GetDocObject().Set(field, 777);
        try {
            order.GetDocObject().ApplyChanges();
            ADD_FAILURE() << "saved " << field;
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains(dictionary)) << error.what();
        }
        order.GetDocObject().Set(field, chosen);
    }
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkWZ, .KontrGUID = gone, .SourceWarehouse = 3}));
    refused(sale.GetDocObject());
}

/// A merge locks a contractor first, and then all that names him. So does a save: it has written nothing yet.
TEST_F(TSameWork, WhoWaitsForAMergeHoldsNothingThatItNeeds)
{
    TShellEHR card;
    ASSERT_TRUE(card.OpenForKeyWithDetails(
        SqlWork->GetValue({"SELECT GUID FROM osoby WHERE rodzaj = 1 AND kontrGUID = ? LIMIT 1", Contractor("WIELBUD")}),
        omEdit));
    card.EditIfNeeded();
    card["kontrGUID"]->SetValue(Contractor("HUTHURT"));
    TSQLConnection merge;
    merge.SetParams(SqlWork->GetConnection()->Params());
    merge.Open();
    merge.Execute("START TRANSACTION");
    merge.Execute({"SELECT idn FROM kontrah WHERE GUID = ? FOR UPDATE", Contractor("HUTHURT")});
    SqlWork->ExecSQL("SET innodb_lock_wait_timeout = 1");
    try {
        card.ApplyChanges();
        ADD_FAILURE() << "saved";
    } catch (const ESqlError &waited) {
        EXPECT_TRUE(waited.Statement.startsWith("CALL _Check_Named")) << qPrintable(waited.Statement);
    }
    SqlWork->ExecSQL("SET innodb_lock_wait_timeout = DEFAULT");
    merge.Execute("ROLLBACK");
    EXPECT_TRUE(card.ApplyChanges());
}

/// Nor waits for goods after having written anything: a colleague who saves a document holds his.
TEST_F(TSameWork, NobodyPlansGoodsThatAreGone)
{
    const QString goods = NewGoods("ZNIKA-2");
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    plan.Positions.Append();
    plan.Positions["idnTowr"]->SetValue(goods);
    plan.Positions["ilosc"]->SetValue(5);
    plan.Positions.Post();
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails("{91000000-0000-4000-8000-000000000001}", omEdit));
    recipe.Items.Append();
    recipe.Items["IdnTowr"]->SetValue(goods);
    recipe.Items["Ilosc"]->SetValue(1);
    recipe.Items.Post();
    for (TDBAppShellModify *const record :
         {static_cast<TDBAppShellModify *>(&plan), static_cast<TDBAppShellModify *>(&recipe)}) {
        SqlWork->ExecSQL({"UPDATE TowrNg SET deleted = 1 WHERE GUID = ?", goods});
        try {
            record->ApplyChanges();
            ADD_FAILURE() << "saved";
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains("„ZNIKA-2”")) << error.what();
        }
        SqlWork->ExecSQL({"UPDATE TowrNg SET deleted = 0 WHERE GUID = ?", goods});
        TSQLConnection colleague;
        colleague.SetParams(SqlWork->GetConnection()->Params());
        colleague.Open();
        colleague.Execute("START TRANSACTION");
        colleague.Execute({"SELECT idn FROM TowrNg WHERE GUID = ? FOR UPDATE", goods});
        EXPECT_TRUE(record->ApplyChanges());
        colleague.Execute("ROLLBACK");
    }
}

} // namespace
