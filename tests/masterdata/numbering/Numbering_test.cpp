#include <future>
#include <latch>

#include "documents/orders/D_Zamowienia.h"
#include "documents/sales/D_Sprzedaz.h"
#include "framework/data/SqlWork.h"
#include "masterdata/kinds/D_98_Decl.h"
#include "masterdata/numbering/D_NumDok.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestBooks.h"
#include "support/TTestDocuments.h"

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

    static int Draw(TSQLConnection &connection, int kind, int warehouse, int year = 2026, bool internal = false)
    {
        connection.Execute({"CALL AutoNum_GetNumberText_OperDoc('', @nr, @text, '', ?, ?, 0, ?, ?, ?, '', 0, '')",
                            internal ? "nrwewn" : "nrdokfin", kind, warehouse, warehouse, QDate(year, 6, 1)});
        return connection.Select("SELECT @nr AS nr")->Value(0, "nr").toInt();
    }
    static int Draw(int kind, int warehouse, int year = 2026, bool internal = false)
    {
        return Draw(*SqlWork->GetConnection(), kind, warehouse, year, internal);
    }
};

TEST_F(Numbering, PutsEachTagInItsPlace)
{
    const std::pair<const char *, const char *> cases[]{{"%NNNNNN/%YYYY", "000015/2024"},
                                                        {"[faktury]FV/%A/%NNNN/%WW/%YY", "FV/MG1/0015/03/24"},
                                                        {"%N-%Y-%DD", "15-4-00"},
                                                        {"%MM>%GG %F %O%V", "02>04 MF FSRS"},
                                                        {"5% %n %U", "5% %n %N"}};
    for (const auto &[mask, text] : cases)
        EXPECT_EQ(
            SqlWork->GetStringValue({"SELECT _Number_Text(?, 15, 2, 2024, 3, 'MG1', 'FS', 'RS', 4, 'MF', '%N')", mask}),
            text);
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
              {27, 4, 1}, {27, 1, 1},             // orders
              {85, 1, 1}, {90, 1, 2}};            // two kinds in one series
    for (const auto &draw : draws)
        EXPECT_EQ(Draw(draw.Kind, draw.Warehouse), draw.Number) << &draw - draws;
    EXPECT_EQ(Draw(11, 4, 2026, true), 1);
    ExpectBooksInOrder();
}

TEST_F(Numbering, BeginsAnewWithTheYearThatItShows)
{
    SqlWork->ExecSQL("UPDATE operdoc SET mask = 'PW/%N' WHERE rodzaj IN (13, 90)");
    EXPECT_EQ(Draw(11, 1, 2026), 1);
    EXPECT_EQ(Draw(11, 1, 2026), 2);
    EXPECT_EQ(Draw(11, 1, 2027), 1);
    EXPECT_EQ(Draw(11, 1, 2026), 3) << "of December, written in January";
    EXPECT_EQ(Draw(13, 1, 2026), 1);
    EXPECT_EQ(Draw(13, 1, 2027), 2);
    EXPECT_EQ(Draw(90, 1, 2026), 1);
    EXPECT_EQ(Draw(85, 1, 2027), 2) << "its mask shows the year, that of 90 in the same series doesn't";
    SqlWork->ExecSQL("UPDATE operdoc SET mask = 'RW/%N' WHERE rodzaj = 11");
    EXPECT_EQ(Draw(11, 1, 2027), 4) << "none of the numbers so far comes again";

    // A number that is not needed goes back while it is the last.
    SqlWork->ExecSQL("UPDATE operdoc SET mask = DEFAULT WHERE rodzaj = 11");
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
                const int number = Draw(connection, dkWZ, 1);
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
    SqlWork->ExecSQL("UPDATE operdoc SET mask = 'Z/%N', wspolna = 1 WHERE rodzaj IN (27, 52)");
    SqlWork->ExecSQL("UPDATE operdoc SET rodzaj_op_numeracji = 27 WHERE rodzaj = 52");
    TDZamowienia first, second;
    const auto begin = [](TDZamowienia &order, int kind) {
        const QString customer = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD'");
        ASSERT_TRUE(order.NewDocument({.Kind = kind, .KontrGUID = customer, .SourceWarehouse = 1}));
        order.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BAL-0001'"), 1, 10);
    };
    begin(first, dkZamowienieOdbiorcy);
    TINgPoCOMZamowienia &document = first.GetDocObject();
    {
        const TSaveScope refused(*SqlWork->GetConnection());
        EXPECT_TRUE(document.ApplyChanges());
        EXPECT_EQ(document["nrzamw"]->AsString(), "Z/1");
    }
    EXPECT_EQ(document["nrzamw"]->AsString(), "");

    // A clerk types the number that comes next, on an order of another kind in the same series.
    begin(second, dkZamowienieEksportowe);
    second.GetDocObject().Set("nrzamw", "Z/1");
    EXPECT_TRUE(second.GetDocObject().ApplyChanges());
    EXPECT_TRUE(document.ApplyChanges());
    EXPECT_EQ(document["nrzamw"]->AsString(), "Z/2");
    EXPECT_EQ(document.GetDataSet()->ChangeCount(), 0);
    ExpectBooksInOrder();
}

TEST_F(Numbering, InternalNumbersBeginAnewWithTheYearAndNoneIsGivenTwice)
{
    const QDate today = QDate::currentDate();
    SqlWork->ExecSQL("UPDATE opng SET nrwewn = '', nrwewn_int = 0");
    SqlWork->ExecSQL({"UPDATE opng SET nrwewn = ?, nrwewn_int = 7, datawplywu = ? WHERE rodzaj = 5 LIMIT 1",
                      today.toString("000007/yyyy"), today});
    const auto header = SqlWork->OpenClientDataSet("SELECT * FROM opng WHERE rodzaj = 5 LIMIT 1");
    const auto next = [&](const QDate &came) { // whenever the supplier issued it
        header->Edit();
        (*header)["datawplywu"]->SetValue(came);
        (*header)["nrwewn"]->SetValue("");
        NumDokSupport->EnterNextNumber(*header, "nrwewn");
        return (*header)["nrwewn"]->AsString();
    };
    EXPECT_EQ(next(today), today.toString("000008/yyyy"));
    EXPECT_EQ(next(today.addYears(1)), today.addYears(1).toString("000001/yyyy"));

    SqlWork->ExecSQL("UPDATE operdoc SET NumWewn_automat = 1 WHERE rodzaj = 5");
    SqlWork->ExecSQL("DELETE FROM numwewn");
    SqlWork->ExecSQL({"UPDATE opng SET nrwewn = ? WHERE nrwewn <> ''", today.toString("000001/yyyy")});
    TDSprzedaz purchase;
    ASSERT_TRUE(
        purchase.NewDocument({.Kind = dkFakturaZakupu,
                              .KontrGUID = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'"),
                              .TargetWarehouse = 1}));
    purchase.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BAL-0001'"), 1, 10);
    ASSERT_TRUE(purchase.GetDocObject().ApplyChanges());
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT nrwewn FROM opng WHERE GUID = ?", purchase.GetDocObject().GetHeaderGUID()}),
        today.toString("000002/yyyy"));
}

TEST_F(Numbering, NumbersAnAgreement)
{
    SqlWork->ExecSQL("UPDATE kontrah SET nr_umowy = '' WHERE Symbol = 'HALMET'");
    const TSqlText query = "SELECT nr_umowy, GUID FROM kontrah WHERE Symbol = 'HALMET'";
    const auto record = SqlWork->OpenClientDataSet(query);
    for (int again = 0; again < 2; ++again)
        D98_Decl->NumberField(*record->FieldByName("nr_umowy"), "kontrah", dkUmowa);
    EXPECT_EQ(SqlWork->GetStringValue(query), QDate::currentDate().toString("000001/yyyy"));
}

} // namespace
