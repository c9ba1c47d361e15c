#include <QVariantList>

#include "shell/window/TFTesmarSubMain.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "shell/log/D_QorvLog.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

/// The whole program, as somebody has it before him.
class TProgram
{
public:
    explicit TProgram(const char *login) : FLogin(login)
    {
        for (TModuleBase *const module : Modules())
            module->Create();
        TTestUser::TakePicture(*FTesmarSubMain);
    }
    ~TProgram()
    {
        const auto modules = Modules();
        std::for_each(modules.rbegin(), modules.rend(), [](TModuleBase *module) { module->Destroy(); });
    }

private:
    static QList<TModuleBase *> Modules() { return AreaModules() + QList<TModuleBase *>{&DQorvLog, &FTesmarSubMain}; }

    TTestLogin FLogin;
};

/// What the menus with entries of the program offer.
QStringList Entries()
{
    QStringList entries;
    for (const char *const area : {"Ew&idencja", "Na&rzędzia"})
        for (const QAction *const entry : FTesmarSubMain->Menu(QString::fromUtf8(area))->actions())
            entries += entry->text();
    return entries;
}

int InFront()
{
    return FTesmarSubMain->ActiveChild() ? FTesmarSubMain->ActiveChild()->GetSysId() : -1;
}

void SetLevel(const char *right, int level)
{
    TTestServer::Instance().Administer(
        {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)", User->GetUserGUID(), right, level});
    DVerolan->RefreshModel();
}

class TFTesmarSubMain : public testing::Test
{
protected:
    void LogInAs(const char *login)
    {
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Key(dialog, Qt::Key_Backtab);
            TTestUser::Key(dialog, Qt::Key_A, Qt::ControlModifier);
            TTestUser::Type(dialog, login);
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Type(dialog, "Przyklad-2026");
            TTestUser::Press(dialog, "OK");
        });
    }

    TTestUser Person;
};

TEST_F(TFTesmarSubMain, OffersWhatItsUserMayDo)
{
    {
        const TProgram program("gosc");
        EXPECT_EQ(Entries().join(", "), "");
        EXPECT_EQ(InFront(), -1);
        EXPECT_TRUE(TTestUser::Sees(*FTesmarSubMain, "Nie masz jeszcze uprawnień"));
        Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
        AppCenter->ExecuteSysId(siKontrahent);
        EXPECT_EQ(InFront(), -1);
    }
    const TProgram program("admin");
    for (const char *const entry :
         {"Teczka kontrahentów", "Kartoteka towarów i usług", "Ewidencja osób i grup (HR)", "LOG systemowy"})
        EXPECT_TRUE(Entries().contains(entry)) << entry;
    AppCenter->ExecuteSysId(siLogSys);
    EXPECT_EQ(DQorvLog->Shell()["uzytkownik"]->AsString(), "Anna Nowak");
    EXPECT_TRUE(DQorvLog->Shell().Locate("uzytkownik;nazwaczynnosci", QVariantList{"Dorota Kępa", "Wyrejestrowanie"}));
}

TEST_F(TFTesmarSubMain, ListsWaitAsTheyWereLeft)
{
    const TProgram program("biuro");
    EXPECT_EQ(InFront(), siCRMHome);
    AppCenter->ExecuteSysId(siKontrahent);
    ASSERT_TRUE(TPlaces::Shell(siKontrahent).Locate("Symbol", "HALMET"));
    AppCenter->ExecuteSysId(siTowary);
    TGridList &goods = *static_cast<TFDBChild *>(FTesmarSubMain->ActiveChild())->FGL()->GL();
    const auto lastRow = [&] {
        QCoreApplication::processEvents();
        return goods.visualRect(goods.model()->index(goods.model()->rowCount() - 1, 0)).bottom();
    };
    QCoreApplication::processEvents(); // its columns find their widths
    goods.scrollToBottom();
    const int last = lastRow();
    EXPECT_GT(goods.verticalScrollBar()->value(), 0);
    AppCenter->ExecuteSysId(siHR);
    EXPECT_EQ(InFront(), siHR);
    FTesmarSubMain->HistoryBack();
    FTesmarSubMain->HistoryBack();
    EXPECT_EQ(InFront(), siKontrahent);
    EXPECT_EQ(TPlaces::Shell(siKontrahent)["Symbol"]->AsString(), "HALMET");
    FTesmarSubMain->HistoryForward();
    EXPECT_EQ(InFront(), siTowary);
    EXPECT_EQ(lastRow(), last) << "whoever clicks at the same place means the same row";
}

TEST_F(TFTesmarSubMain, NoButtonMovesWithTheLeftPane)
{
    const TProgram program("biuro");
    const auto placeOfButtons = [] {
        QCoreApplication::sendPostedEvents();
        const auto *const bar = FTesmarSubMain->findChild<QToolBar *>("ToolBarMain");
        return bar->isVisible() ? bar->mapTo(bar->window(), QPoint()) : QPoint(-1, -1);
    };
    const QPoint before = placeOfButtons();
    EXPECT_EQ(before.x(), 0);
    FTesmarSubMain->SetSidePanelVisible(false);
    EXPECT_EQ(placeOfButtons(), before);
}

TEST_F(TFTesmarSubMain, EnterDoesNotEndItWhileSomethingIsUnsaved)
{
    const TProgram program("biuro");
    AppCenter->ExecuteSysId(siKontrahent);
    TClientDataSet &rows = *TPlaces::Shell(siKontrahent).GetDataSet();
    rows.Edit();
    rows["nazwa"]->SetValue("Inna nazwa");
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Niezapisane zmiany zostaną utracone:\nTeczka kontrahentów"));
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    TTestUser::TurnTo(*FTesmarSubMain);
    TTestUser::Key(*FTesmarSubMain, Qt::Key_F4, Qt::AltModifier);
    EXPECT_TRUE(FTesmarSubMain->isVisible());
    rows.Cancel();
}

TEST_F(TFTesmarSubMain, TickedEntriesOfADictionaryGoAfterOneQuestion)
{
    const TProgram program("admin");
    SqlWork->ExecSQL("INSERT INTO powiaty (powiat) VALUES ('aaa pierwszy'), ('aab drugi'), ('aac trzeci')");
    AppCenter->ExecuteSysId(siPowiaty);
    TTestUser::TurnTo(*FTesmarSubMain);
    for (int row = 0; row < 2; ++row)
        TTestUser::Key(*FTesmarSubMain, Qt::Key_T, Qt::ControlModifier);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "aaa pierwszy\naab drugi"));
        TTestUser::Press(dialog, "Tak");
    });
    TTestUser::Key(*FTesmarSubMain, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(powiat) FROM powiaty WHERE powiat LIKE 'aa%'"),
              "aac trzeci");
}

TEST_F(TFTesmarSubMain, AWindowClosesWithItsRight)
{
    const TProgram program("biuro");
    AppCenter->ExecuteSysId(siTowary);
    SetLevel("towrng|poziom", 0);
    EXPECT_EQ(InFront(), siCRMHome);
    EXPECT_FALSE(Entries().contains("Kartoteka towarów i usług"));
    EXPECT_EQ(FTesmarSubMain->History().Places(), QList<int>{siCRMHome});
    SetLevel("towrng|poziom", 4);
    EXPECT_TRUE(Entries().contains("Kartoteka towarów i usług"));
}

TEST_F(TFTesmarSubMain, BehindTheLockItIsWhoeverComesBack)
{
    const TProgram program("biuro");
    AppCenter->ExecuteSysId(siKontrahent);
    ASSERT_TRUE(TPlaces::Shell(siKontrahent).Locate("Symbol", "HALMET"));
    const QPointer<TFormMerge> contractors = FTesmarSubMain->ActiveChild();
    const auto locked = [&](const char *login) {
        LogInAs(login);
        Person.Expect([](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Aplikacja została odblokowana."));
            TTestUser::Press(dialog, "OK");
        });
        FTesmarSubMain->Lock();
    };
    locked("biuro");
    EXPECT_EQ(FTesmarSubMain->ActiveChild(), contractors);

    TTestServer::Instance().Administer("REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) "
                                       "SELECT GUID, 'kontrah|poziom', 0 FROM osoby WHERE idnuser = 'mistrz'");
    locked("mistrz");
    EXPECT_EQ(User->GetFullName(), "Piotr Wójcik");
    EXPECT_FALSE(contractors);
    EXPECT_EQ(InFront(), siCRMHome);
    EXPECT_TRUE(TTestUser::Sees(*FTesmarSubMain, "Piotr Wójcik"));
}

TEST_F(TFTesmarSubMain, NothingCanBeReadBehindTheLock)
{
    const TProgram program("biuro");
    QLabel viewer("Cena zakupu: 12,50", FTesmarSubMain.operator->(), Qt::Tool);
    viewer.setWindowTitle("HALMET");
    viewer.resize(400, 300);
    viewer.show();
    Person.Expect([&](QDialog &dialog) {
        const QImage main = FTesmarSubMain->grab().toImage(), small = viewer.grab().toImage();
        AppCenter->ExecuteSysId(siTowary);
        viewer.setText("Cena zakupu: 99,99");
        EXPECT_EQ(FTesmarSubMain->grab().toImage(), main) << "whatever is behind it, it looks the same";
        EXPECT_EQ(viewer.grab().toImage(), small);
        EXPECT_EQ(viewer.windowTitle(), "Aplikacja jest zablokowana");
        TTestUser::Type(dialog, "Przyklad-2026");
        TTestUser::Press(dialog, "OK");
    });
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    FTesmarSubMain->Lock();
    EXPECT_EQ(viewer.windowTitle(), "HALMET");
    EXPECT_TRUE(viewer.children().isEmpty());
}

TEST_F(TFTesmarSubMain, IsLockedFromTheMiddleOfADialogToo)
{
    const TProgram program("biuro");
    Person.Expect([this](QDialog &card) {
        bool unlocked = false;
        Person.Expect([&](QDialog &login) {
            EXPECT_EQ(card.windowTitle(), "Aplikacja jest zablokowana");
            TTestUser::Type(login, "Przyklad-2026");
            TTestUser::Press(login, "OK");
        });
        Person.Expect([&](QDialog &told) {
            unlocked = true;
            TTestUser::Press(told, "OK");
        });
        TTestUser::Key(card, Qt::Key_L, Qt::ControlModifier | Qt::AltModifier);
        EXPECT_SOON(unlocked);
        TTestUser::Press(card, "OK");
    });
    DBScreenApp->ShowInfo("Faktura");
}

/// His login may have been blocked. A colleague goes on in a session of his own.
TEST_F(TFTesmarSubMain, NobodyWorksOnWithoutASession)
{
    const TProgram program("biuro");
    for (const char *const next : {"biuro", "mistrz"}) {
        TTestServer::Instance().Administer({"UPDATE _db_logons SET state = 9 WHERE GUID = ?", User->GetSessionGUID()});
        Person.Expect([](QDialog &warning) {
            EXPECT_TRUE(TTestUser::Sees(warning, "Serwer zakończył sesję"));
            TTestUser::Press(warning, "OK");
        });
        Person.Expect([](QDialog &login) { TTestUser::Press(login, "Anuluj"); });
        LogInAs(next);
        Person.Expect([](QDialog &unlocked) {
            EXPECT_TRUE(TTestUser::Sees(unlocked, "Aplikacja została odblokowana."));
            TTestUser::Press(unlocked, "OK");
        });
        FTesmarSubMain->KeepSession();
        EXPECT_EQ(User->GetLogin(), next);
        EXPECT_EQ(SqlWork->GetStringValue("SELECT @session.CurrOsobaGUID"), User->GetUserGUID());
    }
}

TEST_F(TFTesmarSubMain, ASecondMainWindowSharesItsListsLockAndEnd)
{
    const TProgram program("biuro");
    AppCenter->ExecuteSysId(siTowary);
    AppCenter->ExecuteSysId(siOknoCRM);
    auto *const crm = static_cast<TMainWindow *>(TParentAppForm::All().last());
    ASSERT_NE(crm, FTesmarSubMain.operator->());
    TTestUser::TakePicture(*crm);
    EXPECT_EQ(crm->ActiveChild()->GetSysId(), siCRMHome);
    crm->OpenSysId(siKontrahent);
    EXPECT_EQ(TParentAppForm::Of(crm->ActiveChild()), crm);
    EXPECT_EQ(InFront(), siTowary);
    crm->OpenSysId(siTowary); // no place of the CRM
    EXPECT_EQ(crm->ActiveChild()->GetSysId(), siKontrahent);
    FTesmarSubMain->OpenSysId(siKontrahent);
    EXPECT_EQ(InFront(), siKontrahent);
    EXPECT_FALSE(crm->ActiveChild());
    EXPECT_TRUE(TTestUser::Sees(*crm, "drugim oknie głównym"));

    crm->GoHome();
    LogInAs("mistrz");
    Person.Expect([&](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    TTestUser::Key(*crm, Qt::Key_L, Qt::ControlModifier | Qt::AltModifier);
    EXPECT_SOON(!crm->isVisible()) << "it was the other one's";
    EXPECT_EQ(InFront(), siCRMHome);

    AppCenter->ExecuteSysId(siOknoCRM);
    EXPECT_TRUE(crm->isVisible());
    FTesmarSubMain->close();
    EXPECT_FALSE(crm->isVisible());
}

TEST_F(TFTesmarSubMain, AForemanHasNothingButHisDesk)
{
    const TProgram program("mistrz");
    const auto mayShowPane = [] {
        const auto actions = FTesmarSubMain->Menu("&Opcje")->actions();
        QAction *const show = *std::ranges::find(actions, QString("Pokaż panel wyboru"), &QAction::text);
        static_cast<TActionCore *>(show)->Refresh();
        return show->isEnabled();
    };
    SetLevel("Tesmar_Mistrzowka", 1);
    for (const char *const area : {"Ew&idencja", "Słowni&ki"})
        EXPECT_FALSE(FTesmarSubMain->Menu(area)->menuAction()->isVisible()) << area;
    EXPECT_NE(InFront(), siKontrahent);
    EXPECT_FALSE(FTesmarSubMain->History().CanBack());
    EXPECT_FALSE(FTesmarSubMain->IsSidePanelVisible());
    EXPECT_FALSE(mayShowPane());

    SetLevel("Tesmar_Mistrzowka", 0);
    EXPECT_TRUE(Entries().contains("Kartoteka towarów i usług"));
    EXPECT_TRUE(FTesmarSubMain->IsSidePanelVisible());
    EXPECT_TRUE(mayShowPane());
}

TEST_F(TFTesmarSubMain, EndsWithTheDesktopEvenWhenLocked)
{
    const TProgram program("biuro");
    Person.Expect([](QDialog &) { AppSupport->Terminate(); });
    QTimer::singleShot(0, FTesmarSubMain.operator->(), [] { FTesmarSubMain->Lock(); });
    QTimer::singleShot(10000, [] { QCoreApplication::exit(1); });
    EXPECT_EQ(QCoreApplication::exec(), 0);
}

/// Stands last, as no dialog waits for an answer once the program has ended.
TEST_F(TFTesmarSubMain, AProgramWhoseUserWasBlockedCanBeClosed)
{
    const TProgram program("biuro");
    TTestServer::Instance().Administer({"UPDATE _db_logons SET state = 9 WHERE GUID = ?", User->GetSessionGUID()});
    Person.Expect([](QDialog &login) { TTestUser::Press(login, "Anuluj"); });
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "Czy zakończyć program?"));
        TTestUser::Press(question, "Tak");
    });
    FTesmarSubMain->Lock();
    EXPECT_FALSE(FTesmarSubMain->isVisible());
}

} // namespace
