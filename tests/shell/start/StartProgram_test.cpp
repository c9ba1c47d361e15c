#include "shell/start/StartProgram.h"

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/data/EError.h"
#include "shell/start/TModule.h"
#include "support/TTestUser.h"

namespace {

QStringList Log;

/// Writes down what happens to it, and makes trouble when told to.
class TStep : public QObject
{
public:
    TStep(const char *name, const std::function<void()> &trouble) : FName(name)
    {
        Log += name;
        if (trouble)
            trouble();
    }
    ~TStep() override { Log += "-" + FName; }

private:
    QString FName;
};

std::function<void()> Trouble;

struct TLogin : TStep
{
    TLogin() : TStep("login", {}) {}
};
struct TTowary : TStep
{
    TTowary() : TStep("towary", Trouble) {}
    int Count() const { return 300; }
};
struct TWindow : TStep
{
    TWindow() : TStep("okno", [] { QTimer::singleShot(0, [] { QCoreApplication::quit(); }); }) {}
};

TModule<TLogin> DLogin;
TModule<TTowary> DTowary;
TModule<TWindow> FWindow;

const QList<TStartRow> Rows = {{ssLogin, DLogin}, {ssModules, DTowary}, {ssWindows, FWindow}};

class StartProgram : public testing::Test
{
protected:
    void SetUp() override
    {
        Log.clear();
        Trouble = {};
    }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
};

TEST_F(StartProgram, MakesModulesInOrderAndTakesThemDownAgain)
{
    EXPECT_EQ(::StartProgram(Rows), 0);
    EXPECT_EQ(Log.join(' '), "login towary okno -okno -towary -login");
}

TEST_F(StartProgram, AModuleThatFailsIsMissedOnlyByThoseWhoNeedIt)
{
    Trouble = [] { throw EError("Brakuje tabeli TowrNg."); };
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Brakuje tabeli TowrNg."));
        EXPECT_TRUE(TTestUser::Sees(dialog, "Błąd kreowania aplikacji."));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_EQ(::StartProgram(Rows), 0);
    EXPECT_EQ(Log.join(' '), "login towary okno -okno -login");
    EXPECT_FALSE(DTowary);
    try {
        DTowary->Count();
        ADD_FAILURE();
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains("jest niedostępny")) << error.what();
        EXPECT_TRUE(error.Message().contains("Brakuje tabeli TowrNg.")) << error.what();
    }
}

TEST_F(StartProgram, EndsWhenTheUserGivesUp)
{
    Trouble = [] { throw EAbort(); };
    EXPECT_EQ(::StartProgram(Rows), 10);
    EXPECT_EQ(Log.join(' '), "login towary -login");
}

TEST_F(StartProgram, AModuleThatAnotherNeedsIsMadeFirstAndOutlivesIt)
{
    Trouble = [] { *DLogin; };
    {
        TStartedModules started({&DTowary, &DLogin});
        started.MakeAll();
    }
    EXPECT_EQ(Log, (QStringList{"towary", "login", "-towary", "-login"}));
}

} // namespace
