#include "shell/user/TIUser60.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/props/JPlaces.h"
#include "shell/login/TCredentials.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

namespace {

/// Counts how often it is told of other rights.
class TListener : public IPlacesActor
{
public:
    int Told = 0;
    void Notify(const QString &message, const QVariant &, const QVariant &) override
    {
        Told += message == UPDATEUPRAWNIENIA;
    }
};

class TIUser60 : public testing::Test
{
protected:
    TIUser60() : Login("biuro"), User(DMain->LoggedInUser()) {}

    void Give(const QString &holder, int level, const QString &place = "Test|prawo")
    {
        EnsurePlace("Test|prawo", "Prawo do testów");
        TTestServer::Instance().Administer(
            {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)", holder, place, level});
        User.ReloadRights();
    }
    QString Group(const QString &name)
    {
        const QString group =
            SqlWork->GetStringValue({"SELECT g.GUID FROM osoby g WHERE g.rodzaj = 0 AND g.idnuser = ?", name});
        TTestServer::Instance().Administer(
            {"INSERT IGNORE INTO grupy_osob (osobaGUID, grupaGUID) VALUES (?, ?)", User.GetUserGUID(), group});
        return group;
    }
    void Colleague(const char *login, const char *password)
    {
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Type(dialog, login);
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Type(dialog, password);
            TTestUser::Key(dialog, Qt::Key_Return);
        });
    }

    static QString LastLogged()
    {
        return SqlWork->GetStringValue("SELECT CONCAT(useridn, ': ', info) FROM log ORDER BY idn DESC LIMIT 1");
    }

    TTestLogin Login;
    ::TIUser60 &User;
    TTestUser Person;
};

TEST_F(TIUser60, HisOwnLevelBeatsHisGroupsAndTheHighestGroupWins)
{
    User.ReloadRights();
    EXPECT_EQ(User.GetLevel("Test|prawo"), 0) << "a right that a later version brings";
    TTestServer::Instance().Administer("DELETE FROM uprawnienia WHERE miejsce = '*'");
    User.ReloadRights();
    EXPECT_EQ(User.GetLevel("Test|prawo"), 5) << "nothing is said about it";
    EXPECT_FALSE(User.HasPlace("Test|prawo"));
    Give(Group("BIURO"), 2);
    EXPECT_EQ(User.GetLevel("test|PRAWO"), 2);
    Give(Group("ALL"), 4);
    EXPECT_EQ(User.GetLevel("Test|prawo"), 4);
    Give(User.GetUserGUID(), 1);
    EXPECT_EQ(User.GetLevel("Test|prawo"), 1);
    EXPECT_TRUE(User.HasPlace("Test|prawo"));
    Give(User.GetUserGUID(), 0);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Nie masz uprawnień do wykonania tej operacji."));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_EQ(User.GetLevel("Test|prawo", true), 0);
}

TEST_F(TIUser60, AYesToACommandCountsForWhoMayEditWhatItChanges)
{
    for (const int level : {rlEdit, rlView}) {
        Give(User.GetUserGUID(), level, "matrab|poziom");
        EXPECT_EQ(User.HasRight("Edycja_Tabeli_Rabatow"), level == rlEdit);
    }
}

TEST_F(TIUser60, AnAdministratorStandsBehindHimForAWhile)
{
    Give(User.GetUserGUID(), 0);
    TListener window;
    const auto refused = [this] {
        Person.Expect([](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Nie masz uprawnień administratora."));
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_FALSE(User.EnterAdminMode());
        EXPECT_FALSE(User.IsAdminModeActive());
    };
    Colleague("admin", "zgaduję");
    refused();
    Colleague("mistrz", "Przyklad-2026");
    refused();
    EXPECT_EQ(window.Told, 0);

    Colleague("admin", "Przyklad-2026");
    EXPECT_TRUE(User.EnterAdminMode());
    EXPECT_EQ(LastLogged(), "biuro: Włączono tryb administratora, uprawnień użycza: admin");
    EXPECT_EQ(User.GetLevel("Test|prawo"), 5);
    EXPECT_EQ(User.GetAdminLogin(), "admin");
    EXPECT_FALSE(User.IsAdministrator());
    EXPECT_EQ(User.GetLogin(), "biuro");
    // Who has lent his rights has not lent his session.
    SqlWork->ExecSQL("CALL _sessions_APP('rec.Do_Info', '', '', '', '', '', '')");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrLogin"), "biuro");
    User.LeaveModes();
    EXPECT_EQ(User.GetLevel("Test|prawo"), 0);
    EXPECT_EQ(window.Told, 2);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User.GetUserGUID());
}

TEST_F(TIUser60, AColleaguesRightsCountInsteadOfHis)
{
    Give(User.GetUserGUID(), 1);
    const QString colleague = SqlWork->GetStringValue("SELECT osobaGUID FROM user_logins WHERE login = 'mistrz'");
    Give(colleague, 3);
    EXPECT_EQ(User.GetLevel("Test|prawo"), 1);
    Colleague("mistrz", "Przyklad-2026");
    EXPECT_TRUE(User.EnterAuthorizationMode());
    EXPECT_EQ(LastLogged(), "biuro: Włączono tryb autoryzacji, uprawnień użycza: mistrz");
    EXPECT_EQ(User.GetLevel("Test|prawo"), 3);
    User.LeaveModes();
    EXPECT_EQ(User.GetLevel("Test|prawo"), 1);
}

/// The program was locked over an open card.
TEST_F(TIUser60, ARecordOpenedWithLentRightsIsNotSavedWithoutThem)
{
    TClientDataSetBrowseShell units;
    units.SetupShell(kmRecord, {}, "idn");
    units.DefaultSQL = "SELECT * FROM Jednostki";
    units.RightName = "Test|prawo";
    Give(User.GetUserGUID(), 5);
    ASSERT_TRUE(units.OpenForKey(1, omEdit));
    units.EditIfNeeded();
    units["Nazwa"]->SetText("obce");
    Give(User.GetUserGUID(), 1);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Brak uprawnień do zmiany zapisów"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(units.ApplyChanges());
    Give(User.GetUserGUID(), 5);
    EXPECT_TRUE(units.ApplyChanges());
}

} // namespace
