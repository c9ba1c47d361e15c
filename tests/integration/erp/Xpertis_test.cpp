#include <QPlainTextEdit>

#include "../../production/construction/TTestConstruction.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/TSetting.h"
#include "integration/erp/D_Xpertis.h"
#include "integration/outside/C_OutsideDatabase.h"
#include "production/construction/C_TOB.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestMain.h"
#include "support/TTestMenu.h"
#include "support/TTestOutsideFile.h"
#include "support/TTestTable.h"

namespace {

void Set(const char *name, const QString &value)
{
    for (const TSettingBase *const setting : TSettingBase::All())
        if (setting->Path == "Xpertis" && setting->Key == name)
            return static_cast<const TSetting<QString> *>(setting)->Set(value);
    FAIL() << name;
}

/// The other company's server: it writes down what it accepts, refuses some of it, and breaks off in the middle.
class XpertisSending : public TTestConstruction
{
protected:
    XpertisSending() : TTestConstruction("mistrz")
    {
        const TTestServer &server = TTestServer::Instance();
        const auto procedure = [&](const QString &name, const char *arguments, const char *line) {
            server.Administer(TSqlText("CREATE OR REPLACE PROCEDURE xpertis." + TSqlText::Name(name).ToString() + '(' +
                                       arguments + ") CALL xpertis.answer('" + name + "', CONCAT_WS('|', " + line +
                                       "))"));
        };
        for (const char *const statement :
             {"DROP DATABASE IF EXISTS xpertis", "CREATE DATABASE xpertis COLLATE utf8mb4_bin",
              "CREATE TABLE xpertis.calls (id int AUTO_INCREMENT PRIMARY KEY, name text, line text)",
              "CREATE TABLE xpertis.faults (kind text, name text, pattern text)",
              "CREATE PROCEDURE xpertis.answer(what text, given text) BEGIN "
              "DECLARE fault text DEFAULT (SELECT kind FROM xpertis.faults WHERE name = what AND given LIKE pattern); "
              "IF IFNULL(fault, '') NOT IN ('refuses', 'dies before') THEN "
              "INSERT INTO xpertis.calls (name, line) VALUES (what, given); END IF; "
              "IF fault LIKE 'dies%' THEN KILL CONNECTION_ID(); END IF; "
              "SELECT IF(fault = 'refuses', 'ERR', 'OK') AS wynik, CONCAT('Nie znam: ', given) AS opis; END",
              "CREATE OR REPLACE USER xpertis IDENTIFIED BY 'tajne'", "GRANT ALL ON xpertis.* TO xpertis"})
            server.Administer(statement);
        procedure("mtech@verolan", "a text, b text, c text, d text, e text, f text, g decimal(18,3), h text",
                  "a, b, c, d, e, f, g, h");
        procedure("mhour@verolan", "a text, b text, c text, d text, e decimal(18,2)", "a, b, c, d, e");
        procedure("add_qgt@verolan", "a date, b text, c text, d text, e text, f decimal(18,2)", "d, e, a, b, c, f");
        Set("ODBC",
            DataSource("DRIVER=MariaDB Unicode;DATABASE=xpertis;SOCKET=" + server.Socket()) + ";UID=xpertis;PWD=tajne");
        Set("Procedura_materialow", "`mtech@verolan`");
        Set("Procedura_godzin_planu", "`mhour@verolan`");
        Set("Procedura_godzin_wykonanych", "`add_qgt@verolan`");
    }

    static void Faults(const QList<QStringList> &faults)
    {
        TTestServer::Instance().Administer("DELETE FROM xpertis.faults");
        for (const QStringList &fault : faults)
            TTestServer::Instance().Administer(
                {"INSERT INTO xpertis.faults VALUES (?, ?, ?)", fault[0], fault[1], fault[2]});
    }
    /// The report at the end of a sending has that line.
    void ExpectReport(const QString &line)
    {
        Person.Expect([line](QDialog &report) {
            const QString log = ProgressWizard().Log().join(u'\n');
            EXPECT_TRUE(log.contains(line)) << qPrintable(line + "\n" + log);
            TTestUser::Press(report, "OK");
        });
    }
    static int Calls(const char *condition = "TRUE")
    {
        return TTestServer::Instance()
            .Administer("SELECT COUNT(*) FROM xpertis.calls WHERE " + TSqlText(condition))
            .toInt();
    }
    /// The last column of what was accepted.
    static TDecimal Sum(const char *name)
    {
        return TTestServer::Instance()
            .Administer(
                {"SELECT SUM(CAST(SUBSTRING_INDEX(line, '|', -1) AS decimal(18,2))) FROM xpertis.calls WHERE name = ?",
                 name})
            .value<TDecimal>();
    }

    QString Columns = SubOrder("P-101/1/1");
};

TEST_F(XpertisSending, HoursArriveOnceWhateverHappens)
{
    TTestMain main(AppCenter->Find(siKRz)->NewWindow());
    const auto send = [&](const char *which = "Dla wszystkich") {
        ChooseFromDataMenu(main, {"Wyślij godziny KRZ", which});
    };
    const int entries = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM v_pr_booked_work WHERE IsKRz AND Godziny <> 0");

    // The answer to the third one is lost, though Xpertis has it; then one is lost on its way.
    Faults({{"dies after", "add_qgt@verolan", "%|002|%"}});
    ExpectReport("Nie wiadomo, czy Xpertis przyjął tę pozycję");
    send();
    const int before = Calls("name LIKE 'add%'");
    EXPECT_GT(before, 0);
    Faults({{"dies before", "mhour@verolan", "%|007|%"}});
    ExpectTold(Person, "Sprawdź w Xpertis", "Tak");
    ExpectReport("Nie wiadomo, czy Xpertis przyjął tę pozycję");
    send();
    EXPECT_GT(Calls("name LIKE 'add%'"), before);

    // Refused hours wait, and their plan is not sent again.
    Faults({{"refuses", "add_qgt@verolan", "%|008|%"}});
    ExpectTold(Person, "Sprawdź w Xpertis", "Nie");
    ExpectReport("Nie znam: ");
    send();
    const int plans = Calls("name LIKE 'mhour%'");
    const int refused = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM out_krz_wyst WHERE stan = 9");
    EXPECT_GT(refused, 0);
    Faults({});
    ExpectReport(QString("Wysłano %1 zmian.").arg(refused));
    send();
    EXPECT_EQ(Calls("name LIKE 'mhour%'"), plans);
    EXPECT_EQ(Calls("name LIKE 'add%'"), entries);
    ExpectTold(Person, "Brak danych do wysłania");
    send("Dla wskazanego");

    EXPECT_EQ(Sum("add_qgt@verolan"), SqlWork->GetFloatValue("SELECT SUM(Godziny) FROM v_pr_booked_work WHERE IsKRz"));
    EXPECT_EQ(Sum("mhour@verolan"), SqlWork->GetFloatValue("SELECT SUM(TimeCaps) FROM pr_krpo WHERE TimeDone <> 0"));
}

TEST_F(XpertisSending, OneWorkstationSendsAtATime)
{
    TSQLConnection other;
    other.SetParams(TTestServer::Instance().Params());
    other.Open();
    other.Execute("SET @session.CurrOsobaGUID = 'ALL'");
    other.Execute("CALL xpertis_out_krz_wyst('sending.select.unanswered', '', '', '', '')");
    EXPECT_THROW(TDXpertis().SendHours(Columns), EError);
    EXPECT_EQ(Calls(), 0);
}

TEST_F(XpertisSending, MaterialsGoAsFarAsTheyHaveChanged)
{
    // A call that Xpertis does not even understand leaves no doubt.
    Set("Procedura_materialow", "mtech@verolan");
    ExpectReport("Wysłanie nie powiodło się");
    TDXpertis().SendMaterials(Columns);
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM out_materialy WHERE stan = 1"), 0);
    Set("Procedura_materialow", "`mtech@verolan`");
    Faults({{"refuses", "mtech@verolan", "%|Blacha 8|%"}});
    ExpectReport("Nie znam: P-101/1/1|Blacha 8|S235JR|H-BL8-1|");
    TDXpertis().SendMaterials(Columns);
    const int accepted = Calls();
    EXPECT_GT(accepted, 5);
    Faults({});
    ExpectReport("Wysłano 1 zmian.");
    TDXpertis().SendMaterials(Columns);
    ExpectTold(Person, "nie uległa zmianie");
    TDXpertis().SendMaterials(Columns);
    EXPECT_EQ(Calls(), accepted + 1);

    // One beam more: only its steel goes, as a difference.
    const QVariantList beam = SqlWork->GetRowValues(
        {"SELECT GUID, Masa_Komas * Ilosc_Seria / Ilosc FROM pr_tob WHERE Case_GUID = ? AND Def_Obj = 3 "
         "AND SymbolTowrNg = 'H-HEA300-1' ORDER BY idn LIMIT 1",
         Columns});
    SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = Ilosc + 1 WHERE GUID = ?", beam[0]});
    RecalcAfterEdit(Columns);
    ExpectReport("Wysłano 1 zmian.");
    TDXpertis().SendMaterials(Columns);
    EXPECT_EQ(SqlWork->GetFloatValue("SELECT Ilosc FROM out_materialy ORDER BY ID DESC LIMIT 1").Rounded(1),
              beam[1].value<TDecimal>().Rounded(1));
}

class XpertisRegistrations : public TTestConstruction
{
protected:
    XpertisRegistrations() : TTestConstruction("mistrz"), Xpertis(File.Source())
    {
        Set("ODBC_Import", File.Source());
        for (const char *const table :
             {"QREJH (REFERENCE INTEGER, DATA DATE, QWYDZIAL INTEGER, ZL INTEGER, KIOSK INTEGER, P INTEGER, KARTA "
              "TEXT, "
              "CZAS_OD DATETIME, CZAS_DO DATETIME, RODZAJ TEXT, ZAPISANO DATETIME, AUTOMAT INTEGER, UWAGI TEXT)",
              "QWYDZ (REFERENCE INTEGER)", "UD_SKL (REFERENCE INTEGER, SYMBOL TEXT)",
              "P (REFERENCE INTEGER, NR_EWID TEXT)", "OSOBA (REFERENCE INTEGER)", "ZL (REFERENCE INTEGER, NUMER TEXT)",
              "USERS (REFERENCE INTEGER, NAZWA TEXT)", "H (REFERENCE INTEGER, P INTEGER)",
              "a_rcp (REFERENCE INTEGER, DT DATE)"})
            Xpertis.Execute(QString("CREATE TABLE ") + table);
        Xpertis.Execute("INSERT INTO P VALUES (14, '0014'), (99, '9999')");
        Xpertis.Execute("INSERT INTO ZL VALUES (7, 'P-101/1/1')");
        Xpertis.Execute("INSERT INTO UD_SKL VALUES (3, 'W-1')");
        Register(501, 14, Card, "14:00:00");
        Register(502, 99, Card, "14:00:00");
        Register(503, 14, {}, {}); // has not ended yet
    }

    void Register(int reference, int person, const QString &card, const QString &until)
    {
        const QString day = QDate::currentDate().toString(Qt::ISODate);
        Xpertis.Execute("INSERT INTO QREJH VALUES (?, ?, 3, 7, 1, ?, ?, ?, ?, 'CP', ?, 0, 'żółć')",
                        {reference, day, person, card, day + " 06:00:00",
                         until.isEmpty() ? QVariant() : day + ' ' + until, day + " 14:01:00"});
    }
    /// Presses the button and returns the log.
    QString Import(const QString &failure = {})
    {
        QString log;
        Person.Expect([&](QDialog &window) {
            if (!failure.isEmpty())
                ExpectTold(Person, failure);
            TTestUser::Press(window, "Uruchom import godzin pracy z Xpertis");
            WaitForErrors();
            TTestUser::TurnTo(window);
            TTestUser::TakePicture(window);
            log = window.findChild<QPlainTextEdit *>()->toPlainText();
            TTestUser::Press(window, "Wyjdź");
        });
        ShowXpertisImport();
        return log;
    }
    /// All that an import writes.
    static QString State()
    {
        return SqlWork->GetStringValue(
            "SELECT CONCAT((SELECT GROUP_CONCAT(GUID, alocaltime ORDER BY GUID) FROM pr_krwork), "
            "(SELECT GROUP_CONCAT(REFERENCE, dt1, IFNULL(dt2, ''), przeniesiony ORDER BY REFERENCE) FROM "
            "in_rejestracje), "
            "(SELECT GROUP_CONCAT(REFERENCE ORDER BY REFERENCE) FROM QREJH))");
    }
    static QString Hours(int reference)
    {
        return SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', KRZ, NrEwidencyjny, ROUND(wTimeCP, 2)) FROM pr_krwork "
                                        "WHERE RCP = ?",
                                        reference});
    }

    const TTestOutsideFile File;
    TOutsideDatabase Xpertis;
    const QString Card = SqlWork->GetStringValue("SELECT NrWewn FROM pr_krng ORDER BY NrWewn LIMIT 1");
};

TEST_F(XpertisRegistrations, StandBesideTheirCardsOnce)
{
    const QString log = Import();
    EXPECT_TRUE(log.endsWith("END")) << qPrintable(log);
    EXPECT_TRUE(log.contains("rejestracja 502: nie ma pracownika o numerze ewidencyjnym 9999")) << qPrintable(log);
    EXPECT_FALSE(log.contains("rejestracja 503"));
    EXPECT_EQ(Hours(501), Card + " 0014 8.00");
    const QString state = State();
    Import();
    EXPECT_EQ(State(), state);

    Xpertis.Execute("UPDATE QREJH SET CZAS_DO = REPLACE(CZAS_DO, '14:00', '12:30') WHERE REFERENCE = 501");
    Import();
    EXPECT_EQ(Hours(501), Card + " 0014 6.50");

    Xpertis.Execute("DELETE FROM QREJH WHERE REFERENCE = 501");
    Import();
    EXPECT_EQ(Hours(501), "") << "Xpertis has it no more";
}

/// SQLite makes a date's year the number of its days, so these are 41 and 39 days old.
TEST_F(XpertisRegistrations, OldOnesAreLeftOut)
{
    Xpertis.Execute("INSERT INTO QREJH (REFERENCE, DATA) VALUES (506, CURRENT_DATE - 41), (507, CURRENT_DATE - 39)");
    const QString log = Import();
    EXPECT_TRUE(log.endsWith("END")) << qPrintable(log);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(REFERENCE) FROM QREJH WHERE REFERENCE > 503"), "507");
}

TEST_F(XpertisRegistrations, ADeletedCardFreesThem)
{
    const QString card = "{F0000000-0000-4000-8000-000000000001}";
    SqlWork->ExecSQL(
        {"INSERT INTO pr_krng (GUID, NrWewn, PodZlecGUID, AreaGUID, divGUID, TypKarty) SELECT ?, 'KR-NOWA', "
         "PodZlecGUID, AreaGUID, divGUID, TypKarty FROM pr_krng WHERE NrWewn = ?",
         card, Card});
    Register(505, 14, "KR-NOWA", "10:00:00");
    Import();
    EXPECT_EQ(Hours(505), "KR-NOWA 0014 4.00");
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_kr_Tool('DELETE_krng', ?, '', 0, '', '', '', '')", card});
    save.Commit();
    EXPECT_TRUE(Import().contains("rejestracja 505, Mazur Krzysztof Adam: nie ma karty o kodzie KR-NOWA"));
}

TEST_F(XpertisRegistrations, AFailureLeavesWhatWasThere)
{
    const QString state = State();
    const auto fails = [&](const char *reason) {
        EXPECT_TRUE(Import(reason).contains("Import przerwano")) << reason;
        EXPECT_EQ(State(), state);
    };
    Register(504, 14, QString(70, u'x'), "14:00:00");
    fails("Nie można przenieść wiersza 504 tabeli QREJH");
    Xpertis.Execute("DELETE FROM QREJH WHERE REFERENCE = 504");
    Xpertis.Execute("ALTER TABLE P RENAME COLUMN NR_EWID TO NUMER");
    fails("brakuje kolumn: NR_EWID");
    Xpertis.Execute("DROP TABLE H");
    fails("brakuje kolumn: NR_EWID");
    Set("ODBC_Import", "nigdzie");
    fails("Brak połączenia z bazami");
}

} // namespace
