#include "framework/data/SqlWork.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestMasterdata.h"

namespace {

class TResources : public TTestMasterdata
{
protected:
    TResources() : TTestMasterdata("zcwik") {}
};

TEST_F(TResources, APersonBecomesAResourceAndGetsARate)
{
    Person.Expect([](QDialog &wizard) {
        EXPECT_EQ(DoubleKeys(wizard).join(' '), "");
        for (int page = 0; page < 2; ++page) {
            TTestUser::TakePicture(wizard);
            TTestUser::Press(wizard, "Następny >");
        }
        TTestUser::Press(wizard, "Zakończ");
    });
    TTestCard::With([] { TPlaces::Place(siResources)->ModifyItem({}, omNew); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "ShortName", "Technolog");
                        card.Shell()->EditIfNeeded();
                        card.Shell()->FieldByName("UnitPrice_Rate")->SetValue("SPAW");
                        TTestCard::Save(card);
                    });
    const char *const resource = "SELECT CONCAT_WS(' ', r.Res_Type, r.ShortName, ROUND(r.UnitPrice), o.isRes) FROM "
                                 "erp_resources r JOIN osoby o ON o.GUID = r.GUID WHERE o.idnuser = 'zcwik'";
    EXPECT_EQ(SqlWork->GetStringValue(resource), "HR Technolog 120 1");
}

/// Both kinds of figures are typed from one list.
TEST_F(TResources, FiguresOfPersonsAndWorkplacesFollowEachOtherAlike)
{
    for (const char *const kind : {"HR", "PL"}) {
        const QVariant resource = SqlWork->GetValue({"SELECT MIN(GUID) FROM erp_resources WHERE Res_Type = ?", kind});
        TTestCard::With([&] { TPlaces::Place(siResources)->ModifyItem(resource, omEdit); },
                        [](TEData &card) {
                            TTestCard::Enter(card, "TPZ", "0,5");
                            TTestClerk::Keys(card, "\n51\n5");
                            TTestCard::Save(card);
                        });
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', ROUND(TPZ, 1), ROUND(UnitPrice), ROUND(AddCost)) "
                                           "FROM erp_resources WHERE GUID = ?",
                                           resource}),
                  "0.5 51 5")
            << kind;
    }
}

TEST_F(TResources, ARateLeavesTheAmountsThatSomebodyHasTyped)
{
    const QVariant resource = SqlWork->GetValue("SELECT MIN(GUID) FROM erp_resources WHERE Res_Type = 'HR'");
    TTestCard::With([&] { TPlaces::Place(siResources)->ModifyItem(resource, omEdit); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "TPZ", "0,5");
                        TTestClerk::Keys(card, "\n51\n5\n");
                        TTestClerk::Pick(card, "UnitPrice_Rate", "Spaw");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', UnitPrice_Rate, ROUND(UnitPrice), ROUND(AddCost)) "
                                       "FROM erp_resources WHERE GUID = ?",
                                       resource}),
              "SPAW 51 5");
}

TEST_F(TResources, WhatCostsAsMuchAsItsRateFollowsIt)
{
    SqlWork->ExecSQL("UPDATE rcpo SET cena_kalulacyjna = 99 WHERE towrsymb = 'MP'"); // somebody's own
    SqlWork->ExecSQL("UPDATE erp_resources SET UnitPrice_Rate = 'SPAW', UnitPrice = 120 WHERE Res_Type = 'HR' LIMIT 1");
    TTestCard::With([] { TPlaces::Place(siStawki)->ModifyItem("SPAW", omEdit); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "kwota", "131,5");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(towrsymb, ' ', cena_kalulacyjna + 0e0 ORDER BY towrsymb "
                                      "SEPARATOR ', ') FROM rcpo WHERE UnitPrice_Rate = 'SPAW'"),
              "MP 99, SK 131.5, SP 131.5");
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM erp_resources WHERE UnitPrice = 120"), 0);
}

} // namespace
