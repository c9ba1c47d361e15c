#include "documents/guards/C_EditGuards.h"

#include "documents/guards/C_DocumentLock.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/stock/TTestStock.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

class EditGuards : public TTestMasterdata
{
protected:
    EditGuards() : TTestMasterdata("biuro") {}
};

TEST_F(EditGuards, LeaveAClosedDocumentToBeRead)
{
    SqlWork->ExecSQL(
        "INSERT INTO oppo (GUID, idnoper, idnWZ) VALUES ('P1', 'WZ1', 'FV'), ('P2', 'WZ2', 'PROBY_REKLAMA')");
    SqlWork->ExecSQL(
        "UPDATE slowniki_pierwotne SET ParamExtra = 'NoEdit' WHERE Slownik_GUID = 'OperStatus' AND `Value` = '4'");
    const std::pair<const char *, const char *> cases[]{
        {"rodzaj=1 datawystaw=2000-01-02 datasprzed=2000-01-02 datawplywu=2000-01-02 data_vat=2000-01-02", nullptr},
        {"rodzaj=1 datawystaw=2000-01-02 datasprzed=2000-01-02 datawplywu=1999-01-01", "o dacie wydania"},
        {"rodzaj=1 datawystaw=2000-01-02 datasprzed=2000-01-02 data_vat=2000-01-01", "o dacie rozliczenia VAT"},
        {"rodzaj=1 datawystaw=2000-01-02 datasprzed=2000-01-01", "sprzedaży mniejszej lub równej : 2000-01-01"},
        {"rodzaj=5 datawplywu=2000-01-01", "dokumentów zakupowych"},
        {"rodzaj=9 datawplywu=2000-01-01", "dokumentów o dacie wpływu"},
        {"rodzaj=27 datawplywu=2000-01-01", nullptr},
        {"rodzaj=104 datawplywu=2000-01-01 kancelaria_kierunek=4", nullptr},
        {"rodzaj=10 GUID=WZ1", "podczepione do dokumentu finansowego"},
        {"rodzaj=10 GUID=WZ2", nullptr},
        {"rodzaj=1 status=4", "status uniemożliwiający edycję"},
        {"rodzaj=0 paragon_printed=1", "zafiskalizowany"},
        {"rodzaj=10 deleted=1", "leży w koszu"},
    };
    for (const auto &[header, told] : cases) {
        const QString refusal = MayBeEdited(*TTestTable("opng", {header})).Refusal;
        EXPECT_TRUE(told ? refusal.contains(told) : refusal.isEmpty()) << header << ": " << qPrintable(refusal);
    }
    for (const bool goesOn : {true, false}) {
        ExpectTold(Person, "zadekretowany", goesOn ? "Tak" : "Nie");
        EXPECT_EQ(AccessToDocument(*TTestTable("opng", {"rodzaj=1 zaksiegowana=1"})), goesOn ? raReadOnly : raRefused);
    }
    SqlWork->ExecSQL("DELETE FROM oppo WHERE GUID IN ('P1', 'P2')");
}

TEST_F(EditGuards, AskAboutANewDocument)
{
    const TStockSetting asks("Nie_pytaj_o_tymczasowosc", false);
    int temporary = 0;
    ExpectTold(Person, "musi być różny od docelowego");
    EXPECT_FALSE(ConfirmNewDocument(dkMM, 1, 1, temporary));
    EXPECT_TRUE(ConfirmNewDocument(dkFaktura, 1, 0, temporary));
    ExpectTold(Person, "ma być tymczasowy", "Tak");
    EXPECT_TRUE(ConfirmNewDocument(dkPZ, 0, 1, temporary));
    EXPECT_EQ(temporary, 1);
}

TEST_F(EditGuards, LockADocumentForOtherWorkstationsWhileTheyLive)
{
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj) VALUES ('{held}', 1)");
    auto other = std::make_unique<TSQLConnection>();
    other->SetParams(TTestServer::Instance().Params());
    other->Open();
    const auto otherTakes = [&] {
        const auto answer = other->Select("SELECT GET_LOCK(MD5(UPPER(CONCAT(DATABASE(), '.opng.{held}'))), 0)");
        return answer->Value(answer->Rows().front(), 0).toInt() == 1;
    };
    TDocumentLock lock, again;
    EXPECT_TRUE(lock.Take("opng", "{held}"));
    EXPECT_TRUE(again.Take("opng", "{held}"));
    again.Release();
    EXPECT_TRUE(lock.Renew());
    EXPECT_FALSE(otherTakes());
    lock.Release();

    EXPECT_TRUE(otherTakes());
    EXPECT_FALSE(lock.Take("opng", "{held}"));
    EXPECT_THROW(SetDocumentStatus("{held}", 1), EError);
    other.reset();
    EXPECT_SOON(lock.Take("opng", "{held}"));
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = '{held}'");
}

TEST_F(EditGuards, ChangeAStatusOnlyToAnother)
{
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj, status) VALUES ('{status}', 1, 1)");
    Person.Expect([](QDialog &list) { TTestUser::Key(list, Qt::Key_Return); });
    EXPECT_TRUE(ChooseDocumentStatus({"{status}"}, dkFaktura).isEmpty());
    const auto next = [](QDialog &list) { TTestUser::Key(list, Qt::Key_Down), TTestUser::Key(list, Qt::Key_Return); };
    Person.Expect(next);
    EXPECT_EQ(ChooseDocumentStatus({"{status}"}, dkFaktura).size(), 1);
    EXPECT_FALSE(SetDocumentStatus("{status}", 2));
    EXPECT_FALSE(SetDocumentStatus("{none}", 2, "zmng"));

    Person.Expect(next);
    EXPECT_TRUE(ChangeCirculationStatus({"{status}"}, 2000, false));
    EXPECT_EQ(SqlWork->GetStringValue("SELECT CONCAT(status, status_obieg) FROM opng WHERE GUID = '{status}'"), "21");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT info FROM log WHERE guidlink = '{status}' AND czynnosc = 130"),
              "Zmiana statusu obiegu na: \"Zatwierdzony\"");
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = '{status}'");
}

} // namespace
