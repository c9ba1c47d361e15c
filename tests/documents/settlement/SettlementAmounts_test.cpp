#include "documents/settlement/C_SettlementAmounts.h"

#include "platform/data/TSQLDataSet.h"
#include "support/Decimals.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"

namespace {

using SettlementAmounts = TTestMasterdata;

/// "rodzaj=1 brutto=10" as an assignment.
QString Assigned(const QString &values)
{
    return values.simplified().replace(' ', ", ");
}

TEST_F(SettlementAmounts, OfInvoicesFollowFromKindAndTotals)
{
    const QString euro = " kurs=4.3 kurs_rozliczen=4.3 netto=1000 nettoWal=232.56 ";
    const std::pair<QString, QString> cases[]{
        {"rodzaj=1 netto=1000 vat=230 brutto=1230", "gruparozrach=1 CWN=1 CKwota=1230 CKwotaWal=1230 nierozliczony=2"},
        {"rodzaj=1 brutto=1230 CRozliczone=1000", "nierozliczony=1"},
        {"rodzaj=5 brutto=1230 CRozliczone=-1229.9996", "gruparozrach=3 CWN=0 nierozliczony=0"},
        {"rodzaj=5" + euro + "vat=230 brutto=1230", "CKwotaWal=286.05 CKwota=1230"},
        {"rodzaj=5" + euro + "vat=225 brutto=1225", "CKwotaWal=284.88 CKwota=1225"},
        {"rodzaj=1" + euro + "vat=225 brutto=1225 BruttoWal=284.89", "CKwotaWal=284.89 CKwota=1225"},
        {"rodzaj=23" + euro + "vat=230 brutto=1230", "CKwotaWal=286.05 CKwota=1230"},
        {"rodzaj=81" + euro + "vat=230 brutto=1230", "CKwotaWal=232.56 CKwota=1000"},
        {"rodzaj=29" + euro + "vat=230 brutto=1230", "CKwotaWal=286.05"},
        {"rodzaj=75" + euro + "vat=230 brutto=1230", "CKwotaWal=286.05"},
        {"rodzaj=82" + euro + "vat=230 brutto=1230", "CKwotaWal=232.56"},
        {"rodzaj=81 netto=1000 vat=230 brutto=1230", "CKwotaWal=1000 CKwota=1000"},
        {"rodzaj=1 kurs_rozliczen=4 netto=1000 vat=230 brutto=1230", "CKwotaWal=307.50 CKwota=1230"},
        {"rodzaj=50" + euro + "brutto=1000 kurs_rozliczen=1", "CKwotaWal=1000.01 CKwota=1000"},
        {"rodzaj=3 brutto=10", "gruparozrach=1 CWN=1"},
        {"rodzaj=3 brutto=-10", "gruparozrach=2 CWN=1 CKwota=-10"},
        {"rodzaj=5 brutto=-10", "gruparozrach=4"},
    };
    TTestServer &server = TTestServer::Instance();
    for (const auto &[given, expected] : cases) {
        SCOPED_TRACE(qPrintable(given));
        server.Administer(
            TSqlText("INSERT INTO opng_e SET GUID = 'owed', rozrachunek = 1, kurs = 1, kurs_rozliczen = 1"));
        server.Administer(TSqlText("UPDATE opng_e SET " + Assigned(given) + " WHERE GUID = 'owed'"));
        server.Administer("CALL _Buffer_Settlement('owed')");
        const auto found = SqlWork->OpenQuery("SELECT * FROM opng_e WHERE GUID = 'owed'");
        for (const QString &value : expected.split(' '))
            EXPECT_EQ((*found)[value.section('=', 0, 0)]->AsDecimal(), D(qPrintable(value.section('=', 1))))
                << qPrintable(value);
        server.Administer("DELETE FROM opng_e WHERE GUID = 'owed'");
    }
}

TEST_F(SettlementAmounts, OfEntriesFollowFromTheirAmount)
{
    const std::pair<QString, QString> cases[]{
        {"rodzaj=43 brutto=-10", "rodzaj=48"},
        {"rodzaj=49 brutto=10", "rodzaj=44"},
        {"rodzaj=44 brutto=10 CRozliczone=-4", "gruparozrach=3 CWN=0 CKwota=10 nierozliczony=1"},
        {"rodzaj=33 brutto=10 gruparozrach_wymus=1", "gruparozrach=1 CWN=1"},
        {"rodzaj=20 zaplacono=-25.555", "gruparozrach=5 CWN=0 CKwota=25.56"},
        {"rodzaj=43 kurs_rozliczen=0 CKwota=3", "CRozliczone=3 nierozliczony=0"},
    };
    for (const auto &[given, expected] : cases) {
        SCOPED_TRACE(qPrintable(given));
        TTestTable header("opng", {"rozrachunek=1 kurs=1 kurs_rozliczen=1 " + given});
        CalcSettlementFields(*header);
        header.Expect(expected);
    }
}

TEST_F(SettlementAmounts, OfOpeningBalancesStandOnTheirSide)
{
    TTestTable balance("opng", {"rodzaj=22 zaplacono=100 kurs=4.3"});
    CalcCashBankAmounts(*balance);
    balance.Expect("CKwotaWal=100 CKwota=430 CWN=0 TempWn=100 TempMa=0");
}

TEST_F(SettlementAmounts, BearInterestFromTheDayAfterTheyAreDue)
{
    SqlWork->ExecSQL("DELETE FROM tabodsetki WHERE tabelaGUID = '{ODSETKI}'");
    SqlWork->ExecSQL("INSERT INTO tabodsetki (tabelaGUID, data, procent) "
                     "VALUES ('{ODSETKI}', '2020-01-01', 10), ('{ODSETKI}', '2021-03-15', 20)");
    const QDate due(2020, 12, 31);
    EXPECT_TRUE(StatutoryInterest(1000, due.addDays(73), due) == 20);
    EXPECT_TRUE(StatutoryInterest(1000, due.addDays(146), due) == 60);
    EXPECT_TRUE(StatutoryInterest(1000, due, due.addDays(1)) == 0);
}

} // namespace
