#include "shell/start/TDVerolan.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"
#include "framework/props/TSetting.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TFormView.h"
#include "shell/start/TApplicationSupport_Verolan.h"
#include "shell/start/TOwnerApp.h"
#include "shell/window/TIdleLock.h"
#include "support/TTestLogin.h"
#include "support/TTestPost.h"
#include "support/TTestUser.h"

namespace {

class TDVerolan : public testing::Test
{
protected:
    TDVerolan() : Login("biuro") {}

    void Unlock(const char *login, const char *password)
    {
        Person.Expect([=](QDialog &dialog) {
            if (login) {
                TTestUser::Key(dialog, Qt::Key_Backtab);
                TTestUser::Key(dialog, Qt::Key_A, Qt::ControlModifier);
                TTestUser::Type(dialog, login);
                TTestUser::Key(dialog, Qt::Key_Tab);
            }
            TTestUser::Type(dialog, password);
            TTestUser::Key(dialog, Qt::Key_Return);
        });
    }

    TTestLogin Login;
    TTestUser Person;
};

TEST_F(TDVerolan, AnOldDatabaseIsPointedOut)
{
    SqlWork->ExecSQL("UPDATE wersja SET nr = 67");
    DVerolan.Destroy();
    DMain.Destroy();
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Baza danych jest w wersji 67."));
        TTestUser::Press(dialog, "OK");
    });
    DMain.Create();
    DVerolan.Create();
    SqlWork->ExecSQL("UPDATE wersja SET nr = 68");
    EXPECT_EQ(User->GetLogin(), "biuro") << "he can work all the same";
}

TEST_F(TDVerolan, ThePersonAtTheKeyboardMayChange)
{
    Unlock(nullptr, "Przyklad-2026");
    EXPECT_TRUE(DVerolan->ReLogin(false));
    EXPECT_EQ(User->GetLogin(), "biuro");

    Unlock("mistrz", "zgaduję");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_FALSE(DVerolan->ReLogin(true));
    EXPECT_EQ(User->GetLogin(), "biuro");

    const int before = User->GetLevel("Tesmar_Kolie_NDE");
    Unlock("mistrz", "Przyklad-2026");
    EXPECT_TRUE(DVerolan->ReLogin(true));
    EXPECT_EQ(User->GetFullName(), "Piotr Wójcik");
    EXPECT_EQ(DMain->JConnection.Registration.UserGUID, User->GetUserGUID()) << "else he can't change his password";
    EXPECT_GT(User->GetLevel("Tesmar_Kolie_NDE"), before);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(useridn, czynnosc ORDER BY idn DESC) FROM "
                                      "(SELECT * FROM log ORDER BY idn DESC LIMIT 3) l"),
              "mistrz-1,biuro-2,biuro-1");
}

TEST_F(TDVerolan, AColleagueWithAOneTimePasswordChoosesHisOwn)
{
    const char *const once = "Przyklad-2026", *const own = "Nowe-haslo1";
    const auto change = [&](const QString &button) {
        Unlock("nowy", once);
        Person.Expect([](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Hasło trzeba zmienić"));
            TTestUser::Press(dialog, "OK");
        });
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Type(dialog, once);
            for (int i = 0; i < 2; ++i) {
                TTestUser::Key(dialog, Qt::Key_Tab);
                TTestUser::Type(dialog, own);
            }
            TTestUser::Press(dialog, button);
        });
    };
    change("Anuluj");
    EXPECT_THROW(DVerolan->ReLogin(true), EAbort);
    EXPECT_EQ(User->GetLogin(), "biuro");
    change("OK");
    EXPECT_TRUE(DVerolan->ReLogin(true));
    EXPECT_EQ(User->GetLogin(), "nowy");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
}

TEST_F(TDVerolan, ASessionThatTheServerHasEndedIsBegunAnew)
{
    const QString session = User->GetSessionGUID();
    DMain->JConnection.KeepSession();
    TTestServer::Instance().Administer({"UPDATE _db_logons SET state = 9 WHERE GUID = ?", session});
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Serwer zakończył sesję."));
        DMain->JConnection.KeepSession(); // as every half a minute while he reads
        TTestUser::Press(dialog, "OK");
    });
    Unlock(nullptr, "Przyklad-2026");
    DMain->JConnection.KeepSession();
    EXPECT_NE(User->GetSessionGUID(), session);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
}

/// His login was blocked while the network was down: a colleague can go on at this computer.
TEST_F(TDVerolan, ALockedProgramOfABlockedPersonIsTakenOverOnANewConnection)
{
    TTestServer &server = TTestServer::Instance();
    server.Administer({"UPDATE _db_logons SET state = 9 WHERE GUID = ?", User->GetSessionGUID()});
    server.Administer({"KILL ?", DMain->Connection.ConnectionId()});
    const QScopedValueRollback locked(TIdleLock::Locked, true);
    Unlock("mistrz", "Przyklad-2026");
    EXPECT_TRUE(DVerolan->ReLogin(true));
    EXPECT_EQ(User->GetLogin(), "mistrz");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
}

/// The server went in the evening, and the lock came over what the program says about it.
TEST_F(TDVerolan, TheLockOpensWhenALostServerIsBack)
{
    TTestServer::Instance().Stop();
    Person.Expect([this](QDialog &warning) {
        Unlock(nullptr, "Przyklad-2026");
        EXPECT_THROW(DVerolan->ReLogin(false), EDatabaseError);
        TTestServer::Instance().Start();
        Unlock(nullptr, "Przyklad-2026");
        EXPECT_TRUE(DVerolan->ReLogin(false));
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(warning, "OK");
    });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT 7"), 7);
}

TEST_F(TDVerolan, TheLogSpeaksAsTheCardDoes)
{
    const auto firms = SqlWork->OpenClientDataSet("SELECT * FROM kontrah WHERE Symbol = 'HALMET'");
    const auto payers = SqlWork->OpenClientDataSet("SELECT GUID, Symbol FROM kontrah");
    TDataSource source(nullptr, firms.get());
    const TFormView card(Form{Lookup("platnikGUID", "&Płatnik:", {payers.get(), "GUID", "Symbol"}),
                              Field("kredyt", "Kredyt"), Field("Blokujsprzedaz", "Blokada").As(ekCheck)},
                         nullptr, ValuesOf(&source));
    firms->Edit();
    firms->SetFieldValues("platnikGUID;kredyt;Blokujsprzedaz;akwizytorGUID",
                          QVariantList{payers->Lookup("Symbol", "GMINA", "GUID"), "12500.5", 1, "{klucz}"});
    firms->Post();
    EventLog->WriteDelta(1000, 5, *firms, "kontrah", "{wpis}");
    const QString shown = SqlWork->GetStringValue("SELECT Info_View FROM log WHERE guidlink = '{wpis}'").simplified();
    for (const char *const part : {"Płatnik: HALMET → GMINA", "→ 12 500,50", "Blokada: Nie → Tak"})
        EXPECT_TRUE(shown.contains(part)) << shown.toStdString();
    EXPECT_FALSE(shown.contains('{')) << shown.toStdString();
}

TEST_F(TDVerolan, TheLogShowsWhatWasChanged)
{
    const auto firms = SqlWork->OpenClientDataSet("SELECT * FROM kontrah ORDER BY nazwa LIMIT 1");
    const QString name = firms->FieldByName("nazwa")->AsString(), guid = firms->FieldByName("GUID")->AsString();
    firms->FieldByName("nazwa")->SetDisplayLabel("Nazwa firmy");
    EventLog->WriteDelta(1000, 5, *firms, "kontrah", guid);
    firms->Edit();
    firms->FieldByName("nazwa")->SetValue("\"Stal\" & <Żelazo>\nsp. z o.o.");
    firms->Post();
    EventLog->WriteDelta(1000, 5, *firms, "kontrah", guid);
    const auto changes =
        SqlWork->OpenQuery({"SELECT p.* FROM logpo p JOIN log l ON l.idn = p.idnng WHERE guidlink = ?", guid});
    ASSERT_EQ(changes->RecordCount(), 1);
    EXPECT_EQ(changes->FieldByName("fld_DisplayLabel")->AsString(), "Nazwa firmy");
    EXPECT_EQ(changes->FieldByName("old")->AsString(), name);
    EXPECT_TRUE(SqlWork->GetStringValue({"SELECT Info_View FROM log WHERE guidlink = ?", guid})
                    .startsWith("Nazwa firmy: " + name + " → "));
    EXPECT_EQ(changes->FieldByName("new")->AsString(), "\"Stal\" & <Żelazo>\nsp. z o.o.");
}

/// Not whoever has changed it decides who may read it.
TEST_F(TDVerolan, TheLogKeepsTheRightsThatItsValuesNeed)
{
    TClientDataSetBrowseShell goods;
    goods.SetupShell(kmList, {}, "GUID");
    goods.DefaultSQL = "SELECT GUID, cenazkpnet FROM TowrNg LIMIT 1";
    goods.FieldDefs() = {Unseen("GUID"), Price("cenazkpnet", "Cena zakupu").Needs({"cennik|cenyzakupu", "nikt"})};
    goods.Reopen();
    goods.GetDataSet()->Edit();
    goods["cenazkpnet"]->SetValue("98.75");
    goods.GetDataSet()->Post();
    EventLog->WriteDelta(1100, 5, *goods.GetDataSet(), "TowrNg", "{cena}");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT CONCAT_WS(' ', p.new, p.prawa, l.Info_View) FROM logpo p "
                                      "JOIN log l ON l.idn = p.idnng WHERE guidlink = '{cena}'"),
              "98,75 cennik|cenyzakupu;nikt Zmiana danych");
}

TEST_F(TDVerolan, TheCompanyIsKnown)
{
    EXPECT_EQ(OwnerApp.Name, "Brzezina Konstrukcje Stalowe sp. z o.o.");
    EXPECT_EQ(OwnerApp.City, "Gniezno");
    // Unless it words its address itself, its printouts put it together.
    TSetting<QString>("DaneFirmy", "Address Info", "").Set("");
    TSetting<QString>("", "Place", "").Set("");
    OwnerApp.Load();
    EXPECT_EQ(OwnerApp.AddressInfo, "ul. Kolejowa 14, 62-200 Gniezno");
    EXPECT_EQ(OwnerApp.Place, "Gniezno");
    OwnerApp.NIP = "123-456-78-90";
    EXPECT_EQ(OwnerApp.GetNIPDigits(), "1234567890");
    EXPECT_EQ(DVerolan->VatRates().Lookup("idn", DVerolan->DefaultVatId(), "Opis"), "23 %");
}

TEST_F(TDVerolan, AKindOfDocumentsFollowsItsGroupUnlessItHasALowerRightOfItsOwn)
{
    constexpr int cashReceipt = 20;
    const QString group = SqlWork->GetStringValue({"SELECT upr_optyp FROM operdoc WHERE rodzaj = ?", cashReceipt}),
                  own = SqlWork->GetStringValue({"SELECT upr_rodzaj FROM operdoc WHERE rodzaj = ?", cashReceipt});
    const auto level = [&](int ofGroup, int ofKind) {
        const TTestServer &server = TTestServer::Instance();
        server.Administer({"DELETE FROM uprawnienia WHERE miejsce IN (?, ?)", group, own});
        for (const auto &[place, given] : {std::pair(group, ofGroup), {own, ofKind}})
            if (given >= 0)
                server.Administer({"INSERT INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)",
                                   User->GetUserGUID(), place, given});
        DVerolan->RefreshModel();
        const auto right = DVerolan->DocumentKindLevel(cashReceipt);
        return std::pair(right.Level, right.Place == own);
    };
    EXPECT_EQ(level(4, -1), std::pair(4, false));
    EXPECT_EQ(level(4, 2), std::pair(2, true));
    EXPECT_EQ(level(1, 5), std::pair(1, false));
    EXPECT_EQ(level(-1, 5), std::pair(0, false)) << "what nobody has given";
    EXPECT_EQ(DVerolan->DocumentKindLevel(-7).Level, 0);
}

TEST_F(TDVerolan, ErrorsAreReportedWithWhatHelpsToFindThem)
{
    IApplicationSupport *const before = AppSupport;
    const auto restore = qScopeGuard([&] { AppSupport = before; });
    TApplicationSupport_Verolan support;
    EXPECT_FALSE(support.CanSendErrorReport());
    const TTestPost post;
    EXPECT_FALSE(support.CanSendErrorReport()) << "nobody is there to read it";
    SettingsRegistry->WriteString("System_raport_mail", "pomoc@firma.example", "Mail");
    ASSERT_TRUE(support.CanSendErrorReport());

    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Drukowałem fakturę");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(support.SendErrorReport("Brakuje tabeli TowrNg.", "Błąd drukowania"));
    ASSERT_EQ(post.Sent.size(), 1);
    EXPECT_EQ(post.Sent[0].To, QStringList{"pomoc@firma.example"});
    for (const char *const part : {"Brakuje tabeli TowrNg.", "Błąd drukowania", "Drukowałem fakturę",
                                   "Małgorzata Zielińska (login: biuro)", "Nazwa połączenia: Firma przykładowa"})
        EXPECT_TRUE(post.Sent[0].Body.contains(QString::fromUtf8(part))) << part;
    ASSERT_EQ(post.Sent[0].Attachments.size(), 1);
    EXPECT_FALSE(QImage(post.Sent[0].Attachments.first()).isNull());
}

TEST_F(TDVerolan, AnEarlierProgramOfTheSameUserIsAskedToClose)
{
    TInstances later;
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Czy usunąć z pamięci wcześniejszą instancję?"));
        TTestUser::Press(dialog, "Tak");
    });
    later.Join("biuro", DMain->Connection.Params());
    QTimer::singleShot(5000, [] { QCoreApplication::exit(1); });
    EXPECT_EQ(QCoreApplication::exec(), 0);
    later.Join("biuro", TConnectionParams{.HostName = "serwer", .Database = "inna"});
    later.Join("mistrz", DMain->Connection.Params());
}

} // namespace
