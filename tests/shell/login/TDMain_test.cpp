#include "shell/login/TDMain.h"

#include "framework/data/ProgramSchema.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TApplicationSupport_.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/props/IUser.h"
#include "platform/data/TSqlResult.h"
#include "shell/login/TFVerolanHello.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"

namespace {

const char *const Password = "Przyklad-2026";

/// People who come to the workstation, type their login and password, and read what the program says.
class TDMain : public testing::Test, protected ILoginProvider
{
protected:
    TDMain() : Server(TTestServer::Instance())
    {
        qputenv("VEROLAN_CONFIG", Server.SettingsFolder().toUtf8());
        Administrator.SetParams(Server.AdministratorParams());
    }

    /// People type these logins one after another, and give up afterwards.
    void Log(const QStringList &logins, const char *password = Password)
    {
        for (const QString &login : logins)
            Typed.append({login, DigestStrHex(password)});
        Program.reset();
        Program = std::make_unique<::TDMain>();
        Program->Login(*this);
    }
    void Read(const QString &text, const QString &button = "OK")
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << dialog.windowTitle().toStdString();
            TTestUser::Press(dialog, button);
        });
    }
    QVariant One(const TSqlText &sql)
    {
        Administrator.Open();
        const auto result = Administrator.Select(sql);
        return result->RowCount() ? result->Value(result->Rows()[0], 0) : QVariant();
    }

    bool AskCredentials(const QString &database, TCredentials &credentials) override
    {
        EXPECT_EQ(database, "Firma przykładowa");
        if (!BeforeTyping.isEmpty())
            BeforeTyping.takeFirst()();
        if (Typed.isEmpty())
            return false;
        credentials = Typed.takeFirst();
        return true;
    }

    TTestServer &Server;
    TDefaultDBScreenApplication Screen;
    TApplicationSupport_ Support;
    TTestUser Person;
    QList<TCredentials> Typed;
    QList<std::function<void()>> BeforeTyping; // at each prompt
    TSQLConnection Administrator;
    std::unique_ptr<::TDMain> Program;
};

TEST_F(TDMain, TwoPeopleAtOneWorkstation)
{
    Log({"biuro"});
    EXPECT_EQ(User->GetFullName(), "Małgorzata Zielińska");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
    const QString first = User->GetSessionGUID();
    Log({"mistrz"});
    EXPECT_EQ(User->GetFullName(), "Piotr Wójcik");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
    EXPECT_EQ(One({"SELECT state FROM _db_logons WHERE GUID = ?", first}).toInt(), 9);
    Program.reset();
    EXPECT_EQ(User, nullptr);
}

TEST_F(TDMain, ADatabaseThatWasChangedMeanwhileIsLeftAlone)
{
    Log({"biuro"});
    const QVariant stored = One("SELECT `Value` FROM _db_globals WHERE `Key` = 'SCHEMA.Digest'");
    const QScopedValueRollback built(ProgramSchema, {100, "of this program"});
    const struct
    {
        const char *Digest, *Refusal;
    } states[] = {{"", "Administrator zmienia właśnie bazę"},
                  {"of a newer one", "nowsza niż ten program"},
                  {"of this program", "nie została wczytana do końca"}};
    Administrator.Execute("CREATE OR REPLACE VIEW zz_whole AS SELECT 1 AS digest"); // as half a copy has it
    for (const auto &state : states) {
        Administrator.Execute({"UPDATE _db_globals SET `Value` = ? WHERE `Key` = 'SCHEMA.Digest'", state.Digest});
        if (Program->Connection.Connected())
            Administrator.Execute({"KILL ?", Program->Connection.ConnectionId()});
        try {
            SqlWork->ExecSQL("UPDATE osoby SET nieaktywny = nieaktywny");
            ADD_FAILURE() << state.Refusal;
        } catch (const EDatabaseError &error) {
            EXPECT_TRUE(error.Message().contains(state.Refusal)) << error.what();
        }
    }
    Administrator.Execute("CREATE OR REPLACE VIEW zz_whole AS SELECT `Value` AS digest FROM _db_globals "
                          "WHERE `Key` = 'SCHEMA.Digest'");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());

    // Whoever comes in the middle of an update needs not start the program again.
    Administrator.Execute("UPDATE _db_globals SET `Value` = '' WHERE `Key` = 'SCHEMA.Digest'");
    Person.Expect([this](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Administrator zmienia właśnie bazę"));
        Administrator.Execute("UPDATE _db_globals SET `Value` = 'of this program' WHERE `Key` = 'SCHEMA.Digest'");
        TTestUser::Press(dialog, "Ponów próbę");
    });
    Log({"biuro"});
    EXPECT_EQ(User->GetLogin(), "biuro");
    Administrator.Execute({"UPDATE _db_globals SET `Value` = ? WHERE `Key` = 'SCHEMA.Digest'", stored});
}

TEST_F(TDMain, AWrongPasswordCanBeCorrected)
{
    Typed.append({"biuro", DigestStrHex("przyklad-2026")});
    Read("Sprawdź login i hasło");
    Log({"biuro"});
    EXPECT_EQ(User->GetLogin(), "biuro");
}

TEST_F(TDMain, ThreeWrongPasswordsEndTheProgram)
{
    for (int i = 0; i < 3; ++i)
        Read("Sprawdź login i hasło");
    Read("Konto użytkownika może być teraz zablokowane");
    EXPECT_THROW(Log({"zcwik", "zcwik", "zcwik", "zcwik"}, "zgaduję"), EAbort);
    Typed.clear();

    Read("Sprawdź login i hasło");
    Read("Nastąpiła rezygnacja z rejestracji");
    EXPECT_THROW(Log({"zcwik"}), EAbort) << "now the right one does not help either";
    EXPECT_EQ(User, nullptr);
}

TEST_F(TDMain, ALockedAccountStaysOutside)
{
    Read("wcześniej może je odblokować administrator");
    Read("Nastąpiła rezygnacja z rejestracji");
    EXPECT_THROW(Log({"zablokowana"}), EAbort);
}

TEST_F(TDMain, ANewUserGivesHimselfAPassword)
{
    const struct
    {
        const char *Old, *New, *Again, *Refusal;
    } cases[] = {
        {Password, "Nowe-haslo1", "Nowe-haslo2", "Błędnie powtórzone hasło"},
        {Password, "NoweHaslo1", "NoweHaslo1", "Ciąg jest za krótki\nCiąg nie zawiera znaku specjalnego"},
        {"Inne-haslo1", "Nowe-haslo1", "Nowe-haslo1", "Dotychczasowe hasło jest niewłaściwe"},
        {Password, "Nowe-haslo1", "Nowe-haslo1", nullptr},
    };
    for (const auto &one : cases) {
        BeforeTyping += [&] {
            Read("Hasło trzeba zmienić");
            Person.Expect([&](QDialog &dialog) {
                TTestUser::Type(dialog, one.Old);
                TTestUser::Key(dialog, Qt::Key_Tab);
                TTestUser::Type(dialog, one.New);
                TTestUser::Key(dialog, Qt::Key_Tab);
                TTestUser::Type(dialog, one.Again);
                if (one.Refusal)
                    Read(one.Refusal);
                TTestUser::Press(dialog, "OK");
                if (dialog.isVisible())
                    TTestUser::Press(dialog, "Anuluj");
                else if (one.Refusal) // the server's: he is asked again
                    Person.Expect([](QDialog &again) { TTestUser::Press(again, "Anuluj"); });
            });
        };
    }
    Log({"nowy", "nowy", "nowy", "nowy"});
    EXPECT_EQ(User->GetLogin(), "nowy");
    Log({"nowy"}, "Nowe-haslo1");
    EXPECT_EQ(User->GetLogin(), "nowy");
}

/// The real window, with somebody at it as soon as it asks.
struct TWindow : TFVerolanHello
{
    std::function<void()> Asked;

    bool AskCredentials(const QString &database, TCredentials &credentials) override
    {
        QTimer::singleShot(0, this, Asked);
        return TFVerolanHello::AskCredentials(database, credentials);
    }
};

TEST_F(TDMain, SomebodyWhoForgotHisPasswordIsMailedAnother)
{
    TWindow window;
    window.Asked = [&] {
        Read("Login użytkownika musi być uzupełniony");
        TTestUser::Press(window, "Zapomniałem hasła");
        TTestUser::Type(window, "gosc");
        Read("wysłano jednorazowe hasło");
        TTestUser::Press(window, "Zapomniałem hasła");
        EXPECT_EQ(One("SELECT q.opis FROM com_mailer_queue q JOIN _user_accounts a USING (osobaGUID) "
                      "WHERE a.login = 'gosc'"),
                  "Jednorazowe hasło");
        Read("Czy chcesz zrezygnować z rejestracji ?", "Tak");
        Read("Nastąpiła rezygnacja z rejestracji");
        TTestUser::Press(window, "Anuluj");
    };
    window.show();
    Program = std::make_unique<::TDMain>();
    EXPECT_THROW(Program->Login(window), EAbort);
}

TEST_F(TDMain, TheServerIsGoneBeforeDuringAndAfterTheLogin)
{
    Server.Kill();
    Person.Expect([this](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Serwer bazy danych nie odpowiada"));
        Server.Start();
        TTestUser::Press(dialog, "Ponów próbę");
    });
    BeforeTyping += [this] {
        Server.Kill();
        Person.Expect([this](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Połączenie do bazy nie powiodło się!"));
            Server.Start();
            TTestUser::Press(dialog, "Ponów próbę");
        });
    };
    Log({"biuro", "biuro"});
    EXPECT_EQ(User->GetLogin(), "biuro");

    Server.Stop();
    Server.Start();
    // Somebody else is quicker and gets the number of this workstation's connection.
    TSQLConnection other;
    other.SetParams(Server.Params());
    for (int i = 0; i < 20; ++i) {
        other.Open();
        other.Execute("CALL _sessions_APP('NEW', '', '', '', '', '', '')");
        other.Close();
    }
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM user_logins WHERE login = 'biuro'"), 1);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
}

TEST_F(TDMain, ASessionEndedByTheServerIsBegunAnewByTheSameUser)
{
    Log({"biuro"});
    const QString session = User->GetSessionGUID();
    One("SELECT 1");
    Administrator.Execute({"UPDATE _db_logons SET state = 9 WHERE GUID = ?", session});
    Administrator.Execute({"KILL ?", Program->Connection.ConnectionId()});
    Read("Serwer zakończył sesję");
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Baza danych: Firma przykładowa"));
        TTestUser::Type(dialog, Password);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM user_logins WHERE login = 'biuro'"), 1);
    EXPECT_NE(User->GetSessionGUID(), session);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
}

TEST_F(TDMain, NoStatementHoldsAPassword)
{
    Administrator.Open();
    Administrator.Execute("SET GLOBAL log_output = 'TABLE', GLOBAL general_log = ON");
    Log({"biuro"});
    const QString login = One("SELECT GROUP_CONCAT(argument) FROM mysql.general_log").toString();
    Administrator.Execute("SET GLOBAL general_log = OFF");
    EXPECT_TRUE(login.contains("_authorization"));
    EXPECT_FALSE(login.contains(Password));
    EXPECT_FALSE(login.contains(DigestStrHex(Password)));
}

TEST_F(TDMain, AnOlderServerIsSpokenToInItsOwnWay)
{
    TTestServer older;
    qputenv("VEROLAN_CONFIG", older.SettingsFolder().toUtf8());
    Administrator.SetParams(older.AdministratorParams());
    Administrator.Open();
    Administrator.Execute("CREATE OR REPLACE PROCEDURE _system_select(a TEXT, b TEXT, c TEXT) "
                          "SELECT '' Sys_INPUT_SALT_Hash, 'Firma' Sys_Owner, '2.09' Sys_Logon_Ver");
    Administrator.Execute("UPDATE _db_globals SET `Value` = 'sól' WHERE `Key` = '_SLT_#'");
    Administrator.Execute(
        "CREATE OR REPLACE PROCEDURE _sys_db_logons_Tools(a TEXT, s TEXT, c INT, d TEXT, e TEXT, l TEXT, p TEXT, m "
        "TEXT, "
        "i TEXT, j TEXT) "
        "CASE a WHEN 'INSERT' THEN SELECT '{S}' GUID; "
        "WHEN 'LOG ON' THEN SELECT IF(l = MD5(CONCAT('sól', s, MD5('jan'))) AND p = MD5(CONCAT('sól', s, "
        "MD5('Tajne'))), "
        "'OK', 'Złe hasło') LAST_MSG, '{J}' log_USER_GUID, 'jan' log_USER; "
        "WHEN 'INFO' THEN SELECT s GUID, 1 Con_ID, '{J}' log_user_GUID, '' UgrpGUID, 'Jan Kos' User_Name, 'Kos' "
        "Nazwisko, "
        "'Jan' Imie1, '' Imie2, 'Jan' Imiona, '' Stanowisko, 1 user_type, 0 Administrator, '' Nazwa_Dzialu, '' Dzial; "
        "ELSE BEGIN END; END CASE");
    Typed.append({"jan", DigestStrHex("tajne")});
    Read("Pozostało prób: 2");
    Log({"jan"}, "Tajne");
    EXPECT_EQ(User->GetFullName(), "Jan Kos");
    Program.reset();
}

} // namespace
