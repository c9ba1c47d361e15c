#include <future>
#include <latch>

#include "documents/kinds/D_98_Decl.h"
#include "framework/data/SqlWork.h"
#include "framework/props/TDRegOvra.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TFieldRef.h"
#include "support/TTestBooks.h"
#include "support/TTestMasterdata.h"

namespace {

/// A company that has drawn no number yet, and has a series for each group of warehouses.
class Numbering : public TTestMasterdata
{
protected:
    Numbering()
    {
        SqlWork->ExecSQL("DELETE FROM numdok");
        SqlWork->ExecSQL("UPDATE operdoc SET mask = DEFAULT, wspolna = 0, wspolna_wewn = 0");
    }
};

TEST(NumberMask, PutsEachTagInItsPlace)
{
    const TNumberTags tags{2, 2024, 3, "MG1", "FS", "RS", 4, "MF", "%N"};
    const std::pair<const char *, const char *> cases[]{{"%NNNNNN/%YYYY", "000015/2024"},
                                                        {"FV/%A/%NNNN/%WW/%YY", "FV/MG1/0015/03/24"},
                                                        {"%N-%Y-%DD", "15-4-00"},
                                                        {"%MM>%GG %F %O%V", "02>04 MF FSRS"},
                                                        {"5% %n %U", "5% %n %N"}};
    for (const auto &[mask, text] : cases)
        EXPECT_EQ(FormatNumberMask(mask, 15, tags), text);
}

TEST_F(Numbering, KeepsOneSeriesForAGroupOfWarehouses)
{
    SqlWork->ExecSQL("UPDATE operdoc SET wspolna = 1 WHERE rodzaj = 13");
    const struct
    {
        int Kind, Warehouse, Number;
    } draws[]{{11, 4, 1}, {11, 5, 2}, {11, 1, 1}, // 4 and 5 are one group
              {13, 4, 1}, {13, 1, 2},             // one series for the company
              {20, 4, 1}, {20, 5, 1},             // cash desks
              {85, 1, 1}, {90, 1, 2}};            // two kinds in one series
    for (const auto &draw : draws)
        EXPECT_EQ(NumDokSupport->NextNumber(draw.Kind, draw.Warehouse, true, false), draw.Number) << &draw - draws;
    EXPECT_EQ(NumDokSupport->NextNumber(11, 4, false, false), 2);
    EXPECT_EQ(NumDokSupport->NextNumber(11, 4, true, true), 1);
    ExpectBooksInOrder();
}

TEST_F(Numbering, BeginsAnewWithTheYearThatItShows)
{
    SqlWork->ExecSQL("UPDATE operdoc SET mask = 'PW/%N' WHERE rodzaj = 13");
    const auto next = [](int kind, int year) { return NumDokSupport->NextNumber(kind, 1, true, false, year); };
    EXPECT_EQ(next(11, 2026), 1);
    EXPECT_EQ(next(11, 2026), 2);
    EXPECT_EQ(next(11, 2027), 1);
    EXPECT_EQ(next(11, 2026), 3) << "of December, written in January";
    EXPECT_EQ(next(13, 2026), 1);
    EXPECT_EQ(next(13, 2027), 2);

    // On the server too, where a number that is not needed goes back while it is the last.
    const auto drawn = [](const char *back = "") {
        SqlWork->ExecSQL({"CALL AutoNum_GetNumberText_OperDoc('', @nr, @text, ?, 'nrdokfin', 11, 0, 1, 0, "
                          "'2026-12-30', '', 0, '')",
                          back});
        return SqlWork->GetStringValue("SELECT @text");
    };
    EXPECT_EQ(drawn(), "000004/2026");
    EXPECT_EQ(drawn(), "000005/2026");
    drawn("000004/2026");
    drawn("000005/2026");
    EXPECT_EQ(drawn(), "000005/2026");
    ExpectBooksInOrder();
}

// Every third save is refused, and so are the first ones, which make the counter.
TEST_F(Numbering, GivesTwentyWorkstationsNoNumberTwiceAndLeavesNoGap)
{
    const TConnectionParams params = TTestServer::Instance().Params();
    std::array<TSQLConnection, 20> connections;
    for (TSQLConnection &connection : connections) {
        connection.SetParams(params);
        connection.Open();
    }
    std::latch start(connections.size());
    std::vector<std::future<QList<int>>> workstations;
    for (TSQLConnection &connection : connections)
        workstations.push_back(std::async(std::launch::async, [&] {
            QList<int> kept;
            start.arrive_and_wait();
            for (int save = 0; save < 9; ++save) {
                connection.Execute("START TRANSACTION");
                const int number = NextCounterValue(connection, {dkWZ, 1}, true);
                connection.Execute(save % 3 ? "COMMIT" : "ROLLBACK");
                if (save % 3)
                    kept += number;
            }
            return kept;
        }));
    QList<int> numbers, expected(120);
    for (auto &workstation : workstations)
        numbers += workstation.get();
    std::ranges::sort(numbers);
    std::iota(expected.begin(), expected.end(), 1);
    EXPECT_EQ(numbers, expected);
}

TEST_F(Numbering, TakesTheNumberOfARefusedSaveBackFromTheScreen)
{
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE headers AS SELECT 'A' AS GUID, SPACE(40) AS nr");
    SqlWork->ExecSQL("UPDATE headers SET nr = ''");
    const auto header = SqlWork->OpenClientDataSet("SELECT * FROM headers"),
               stale = SqlWork->OpenClientDataSet("SELECT * FROM headers");
    const auto assign = [](TDataSet &rows, int kind) {
        return NumDokSupport->AssignNumber(rows["nr"], {"headers", "GUID"}, {kind, {.Warehouse = 1, .Year = 2024}});
    };
    EXPECT_EQ(assign(*header, dkFakturaZakupu), NotNumbered);
    {
        const TSaveScope refused(*SqlWork->GetConnection());
        EXPECT_EQ(assign(*header, dkFaktura), 1);
    }
    EXPECT_EQ(assign(*header, dkFaktura), 1);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT nr FROM headers"), "000001/2024");
    EXPECT_EQ(header->ChangeCount(), 0);

    EXPECT_EQ(assign(*stale, dkFaktura), NotNumbered) << "a colleague was first";
    EXPECT_EQ(stale->FieldByName("nr")->AsString(), "000001/2024");
    EXPECT_EQ(NumDokSupport->NextNumber(dkFaktura, 1, false, false), 1);
}

TEST_F(Numbering, NumbersAnAgreement)
{
    SqlWork->ExecSQL("UPDATE kontrah SET nr_umowy = '' WHERE Symbol = 'HALMET'");
    const TSqlText query = "SELECT nr_umowy, GUID FROM kontrah WHERE Symbol = 'HALMET'";
    EXPECT_EQ(D98_Decl->NumberField(SqlWork->OpenClientDataSet(query)->FieldByName("nr_umowy"), {"kontrah", "GUID"},
                                    dkUmowa, 1),
              1);
    EXPECT_EQ(SqlWork->GetStringValue(query), QDate::currentDate().toString("000001/yyyy"));
}

TEST_F(Numbering, LeavesTheEditsOfAFailedSaveReadyForTheNext)
{
    SqlWork->ExecSQL("UPDATE kontrah SET nr_umowy = '' WHERE Symbol = 'GMINA'");
    const TSqlText query = "SELECT nr_umowy, idn, GUID, nazwa FROM kontrah WHERE Symbol = 'GMINA'";
    const auto record = SqlWork->OpenClientDataSet(query);
    TFieldRef(record->FieldByName("nazwa")).Assign("Gmina");
    record->Post();
    for (const bool accepted : {false, true}) {
        EXPECT_EQ(record->ChangeCount(), 1);
        EXPECT_EQ(record->FieldByName("nr_umowy")->AsString(), "");
        TSaveScope save(*SqlWork->GetConnection());
        record->ApplyUpdates();
        NumDokSupport->AssignInternalNumber(record->FieldByName("nr_umowy"), {"kontrah", "GUID"},
                                            {dkUmowa, {.Warehouse = 77, .Year = 2024}});
        if (accepted)
            save.Commit();
    }
    EXPECT_EQ(record->ChangeCount(), 0);
    EXPECT_EQ(record->FieldByName("nr_umowy")->AsString(), "000001/2024");
    EXPECT_EQ(SqlWork->GetStringValue(query), "000001/2024");
}

TEST_F(Numbering, SortsThePositionsOfOneDocument)
{
    SqlWork->ExecSQL(
        "INSERT INTO zmpo (GUID, idnNG, idntowr, towrsymb, usluga, Lp) SELECT symbol, 'sorted', GUID, symbol, "
        "symbol = 'BAL-0001', 9 FROM TowrNg WHERE symbol IN ('BAL-0001', 'DRU-0001', 'SRU-0001', 'TEO-0001')");
    const auto sorted = [](int mode) {
        SettingsRegistry->WriteInteger("Sortowanie - Zamówienie", mode, "OPNGINFOPATH");
        NumDokSupport->RenumberLpBySort("zmpo", "idnNG", "sorted", dkOferta);
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(Lp ORDER BY towrsymb) FROM zmpo WHERE idnNG = 'sorted'");
    };
    EXPECT_EQ(sorted(poAsEntered), "9,9,9,9");
    EXPECT_EQ(sorted(poBySymbol), "4,1,2,3");
    EXPECT_EQ(sorted(poByTree), "4,2,3,1");
    SqlWork->ExecSQL("DELETE FROM zmpo WHERE idnNG = 'sorted'");
}

} // namespace
