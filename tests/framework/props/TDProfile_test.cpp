#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TDRegOvra.h"
#include "framework/props/TStoredComponent.h"

#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

#include "support/TTestServer.h"

namespace {

/// The columns of a list, as its window keeps them.
class TTestList : public TProfileStored
{
public:
    explicit TTestList(const QString &columns = "program's own", const QString &id = "FDBCTowary")
        : TProfileStored(201, id), Columns(columns)
    {
    }
    QString GetPropsText() override { return Columns; }
    void SetPropsText(const QString &text) override { Columns = text; }

    QString Columns;
};

/// Jan works at the company and starts the program anew in each test.
class TDProfile : public testing::Test
{
protected:
    void SetUp() override
    {
        Connection.SetParams(TTestServer::Instance().Params());
        Connection.Open();
        Connection.Execute("DELETE FROM profile WHERE useridn IN ('jan', 'ewa')");
        Start();
    }
    void TearDown() override { Jan.reset(); }

    void Start()
    {
        Jan.reset();
        Jan = std::make_unique<::TDProfile>(Connection, "jan", "{JAN}");
    }
    QVariant One(const TSqlText &sql)
    {
        const auto result = Connection.Select(sql);
        return result->RowCount() ? result->Value(result->Rows()[0], 0) : QVariant();
    }

    TSQLConnection Connection;
    std::unique_ptr<::TDProfile> Jan;
};

TEST_F(TDProfile, AListLooksAsItWasLeft)
{
    TTestList list;
    Jan->LoadStored(list);
    EXPECT_EQ(list.Columns, "program's own");
    list.Columns = "symbol;nazwa";
    Jan->SaveStored(list);
    EXPECT_EQ(list.Stored_Name, "<domyślny>");
    TTestList bare("", "FDBCKraje"); // has nothing to keep, and no row
    Jan->LoadStored(bare);
    Jan->SaveStored(bare);

    Start();
    TTestList next, other("own", "FDBCKontrah");
    Jan->LoadStored(next);
    Jan->LoadStored(other);
    EXPECT_EQ(next.Columns, "symbol;nazwa");
    EXPECT_EQ(other.Columns, "own");
    EXPECT_EQ(One("SELECT CONVERT(valuex USING utf8mb4) FROM profile WHERE useridn = 'jan'").toString(),
              ">/symbol;nazwa/<");
}

TEST_F(TDProfile, NamedProfilesAreChosenForTheDay)
{
    TTestList list("wide");
    Jan->LoadStored(list);
    list.Columns = "narrow";
    EXPECT_TRUE(Jan->SaveStoredAs(list, "Wąski"));
    EXPECT_EQ(list.Stored_Name, "Wąski");
    list.Columns = "narrow 2";
    Jan->SaveStored(list);
    EXPECT_TRUE(Jan->SaveCopyAs(list, "Kopia"));
    EXPECT_EQ(list.Stored_Name, "Wąski");

    TTestList again;
    Jan->LoadStored(again);
    EXPECT_EQ(again.Columns, "narrow 2") << "the one in use";

    Start();
    Jan->LoadStored(again);
    EXPECT_EQ(again.Columns, "wide") << "a new day begins with the default";
    EXPECT_TRUE(Jan->LoadById(list));
    EXPECT_EQ(list.Columns, "narrow 2");

    QStringList names;
    for (const TProfileInfo &profile : Jan->ListProfiles(201, "FDBCTowary"))
        names.append(profile.Name + (profile.LastUsed ? "*" : ""));
    EXPECT_EQ(names, QStringList({"<domyślny>", "Kopia", "Wąski*"}));
}

TEST_F(TDProfile, ARenamedProfileKeepsItsSettings)
{
    TTestList list("wide");
    Jan->SaveStoredAs(list, "Stara");
    Jan->SaveCopyAs(list, "Druga");
    Jan->RenameStored(list, "Nowa");
    EXPECT_EQ(list.Stored_Name, "Nowa");
    EXPECT_THROW(Jan->RenameStored(list, "Druga"), EError);
    EXPECT_THROW(Jan->RenameStored(list, QString(101, 'x')), EError);

    Start();
    list.Columns.clear();
    EXPECT_TRUE(Jan->LoadById(list));
    EXPECT_EQ(list.Columns, "wide");
    EXPECT_EQ(list.Stored_Name, "Nowa");
}

TEST_F(TDProfile, EveryTextReadsBackExactly)
{
    for (const char *const text : {"a/<b", ">/x/<", "/</<//<", "/\x1a<", "/\x1a\x1a</<", "it's 🙂 \\ %_", ">/"}) {
        TTestList list(text), next;
        Jan->SaveStored(list);
        Start();
        Jan->LoadStored(next);
        EXPECT_EQ(next.Columns, text);
    }
}

TEST_F(TDProfile, RowsOfOlderVersionsAreReadAndGetTheirOwner)
{
    const auto add = [this](const char *id, const char *text, const char *version) {
        Connection.Execute(TSqlText("INSERT INTO profile (idn, useridn, typ, IdStored, name, valuex, wersja) "
                                    "VALUES (UUID(), 'jan', 201, ?, '<domyślny>', ?, ?)",
                                    id, text, version));
    };
    add("bare", "abc", "6.0");
    add("double", ">/x/<>/y/<", "6.0");
    add("ancient", ">/x/<", "5.0");
    Start();
    TTestList bare("own", "bare"), twice("own", "double"), ancient("own", "ancient");
    for (TTestList *const list : {&bare, &twice, &ancient})
        Jan->LoadStored(*list);
    EXPECT_EQ(bare.Columns, "abc");
    EXPECT_EQ(twice.Columns, "x");
    EXPECT_EQ(ancient.Columns, "own");
    bare.Columns = "new";
    Jan->SaveStored(bare);
    Jan->ApplyProfiles();
    EXPECT_EQ(One("SELECT OwnerGUID FROM profile WHERE IdStored = 'bare'"), QVariant("{JAN}"));
}

TEST_F(TDProfile, ChangesAreSavedAMomentLater)
{
    TTestList list;
    Jan->LoadStored(list);
    Jan->ApplyProfiles();
    list.Columns = "changed";
    Jan->SaveStored(list);
    const TSqlText stored = "SELECT CONVERT(valuex USING utf8mb4) FROM profile WHERE useridn = 'jan'";
    EXPECT_EQ(One(stored), QVariant(">/program's own/<"));
    QEventLoop loop;
    QTimer::singleShot(2500, &loop, &QEventLoop::quit);
    loop.exec();
    EXPECT_EQ(One(stored), QVariant(">/changed/<"));
}

TEST_F(TDProfile, TwoWorkstationsShareTheDefaultProfile)
{
    ::TDProfile elsewhere(Connection, "jan", "{JAN}");
    TTestList here, there;
    Jan->LoadStored(here);
    elsewhere.LoadStored(there);
    Jan->ApplyProfiles();
    there.Columns = "changed there";
    elsewhere.SaveStored(there);
    elsewhere.ApplyProfiles();
    Start();
    Jan->LoadStored(here);
    EXPECT_EQ(here.Columns, "changed there");
    EXPECT_EQ(Jan->ListProfiles(201, "FDBCTowary").size(), 1);
}

TEST_F(TDProfile, WhatCouldNotBeSavedIsSavedLater)
{
    TTestList list;
    Jan->LoadStored(list);
    Connection.Execute("SET SESSION TRANSACTION READ ONLY");
    EXPECT_THROW(Jan->ApplyProfiles(), EDatabaseError);
    Connection.Execute("SET SESSION TRANSACTION READ WRITE");
    Start();
    EXPECT_EQ(One("SELECT COUNT(*) FROM profile WHERE useridn = 'jan'").toInt(), 1);
}

/// A user who answers dialogs one after another: what he types or picks, or "[Tak]" for the button he presses.
class TUser
{
public:
    TUser(std::initializer_list<const char *> answers) : FAnswers(answers.begin(), answers.end())
    {
        QObject::connect(&FTimer, &QTimer::timeout, [this] {
            if (QWidget *const dialog = QApplication::activeModalWidget())
                Answer(dialog, FAnswers.isEmpty() ? "[Anuluj]" : FAnswers.takeFirst());
        });
        FTimer.start(5);
    }
    ~TUser() { EXPECT_TRUE(FAnswers.isEmpty()) << "never asked: " << FAnswers.join(", ").toStdString(); }

private:
    static void Answer(QWidget *dialog, QString answer)
    {
        if (answer.startsWith('['))
            return Press(dialog, answer.mid(1, answer.size() - 2));
        if (auto *const edit = dialog->findChild<QLineEdit *>()) {
            edit->selectAll();
            edit->insert(answer);
        }
        if (auto *const list = dialog->findChild<QListWidget *>())
            list->setCurrentItem(list->findItems(answer, Qt::MatchExactly).value(0));
        Press(dialog, "OK");
    }
    static void Press(QWidget *dialog, const QString &caption)
    {
        for (QPushButton *const button : dialog->findChildren<QPushButton *>()) {
            if (button->text().remove('&') == caption)
                return button->click();
        }
        ADD_FAILURE() << "no button " << caption.toStdString();
        dialog->close();
    }

    QStringList FAnswers;
    QTimer FTimer;
};

TEST_F(TDProfile, TheUserNamesAndChoosesProfiles)
{
    TDefaultDBScreenApplication screen;
    TTestList list("wide");
    Jan->LoadStored(list);
    {
        TUser user{"<domyślny>", "[OK]", "Wąski", "[Anuluj]"};
        EXPECT_FALSE(Jan->SaveTemplate(list));
        list.Columns = "narrow";
        EXPECT_TRUE(Jan->SaveTemplate(list));
        EXPECT_FALSE(Jan->SaveTemplate(list));
    }
    EXPECT_EQ(list.Stored_Name, "<domyślny>");
    {
        list.Columns = "wider";
        TUser user{"Wąski", "[Nie]", "Wąski", "[Tak]"};
        EXPECT_FALSE(Jan->SaveProfileAs(list));
        EXPECT_TRUE(Jan->SaveProfileAs(list));
    }
    {
        TUser user{"<domyślny>", "Codzienny"};
        EXPECT_TRUE(Jan->ChooseProfile(list));
        EXPECT_EQ(list.Columns, "wide");
        EXPECT_TRUE(Jan->RenameProfile(list));
    }
    Start();
    QStringList names;
    for (const TProfileInfo &profile : Jan->ListProfiles(201, "FDBCTowary"))
        names.append(profile.Name);
    EXPECT_EQ(names, QStringList({"Codzienny", "Wąski"}));
}

TEST_F(TDProfile, ATemplateTakenOverLeavesTheProfileItsOwn)
{
    struct TDialogs : IProfileDialogs
    {
        TSQLConnection &Connection;
        explicit TDialogs(TSQLConnection &connection) : Connection(connection) { ProfileDialogs = this; }
        ~TDialogs() override { ProfileDialogs = nullptr; }
        void ShowProfile(::TDProfile &, TProfileStored &) override {}
        bool EditPreferences(TUpodobania &) override { return false; }
        QString ChooseTemplate(::TDProfile &profiles, const TProfileStored &object, bool) override
        {
            Connection.Execute(TSqlText("INSERT INTO profile (idn, useridn, OwnerGUID, typ, IdStored, name, valuex) "
                                        "VALUES ('{COPY}', ?, ?, ?, ?, 'Od Ewy', '>/ewa/<')",
                                        profiles.UserIdn(), profiles.OwnerGUID(), object.Stored_Type,
                                        object.Stored_IdStored));
            return "{COPY}";
        }
    };
    TTestList list("wide");
    Jan->LoadStored(list);
    EXPECT_FALSE(Jan->EditProfiles(list)) << "no window for it";
    TDialogs dialogs(Connection);
    EXPECT_TRUE(Jan->EditProfiles(list));
    EXPECT_EQ(list.Columns, "ewa");
    EXPECT_EQ(list.Stored_Name, "<domyślny>");
    list.Columns = "ewa+jan";
    Jan->SaveStored(list);
    Jan->ApplyProfiles();
    EXPECT_EQ(One("SELECT CONVERT(valuex USING utf8mb4) FROM profile WHERE idn = '{COPY}'"), QVariant(">/ewa/<"));
}

TEST_F(TDProfile, StartingReadsEverythingInThreeRoundTrips)
{
    const auto questions = [this] {
        return Connection.Select("SHOW SESSION STATUS LIKE 'Questions'")->Value(0, "Value").toInt();
    };
    TTestList list;
    Jan->SaveStored(list);
    Jan.reset();
    const int before = questions();
    TDRegOvra settings(Connection);
    settings.KeyExists("NIP", "DaneFirmy");
    Jan = std::make_unique<::TDProfile>(Connection, "jan", "{JAN}");
    Jan->LoadStored(list);
    EXPECT_LE(questions() - before - 1, 3);
}

} // namespace
