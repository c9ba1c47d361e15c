#include "framework/lists/TFDBChild.h"

#include "../data/TestShells.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/props/TDRegOvra.h"
#include "support/TTestUser.h"

namespace {

struct TScreen : TDefaultDBScreenApplication
{
    bool ShellOpen(const QString &target) override
    {
        Opened += target;
        return true;
    }
    QStringList Opened;
};

class TFDBChildTest : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Settings = std::make_unique<TDRegOvra>(Connection);
        SettingsRegistry = Settings.get();
    }
    void TearDown() override
    {
        SettingsRegistry = nullptr;
        Settings.reset();
        TShellTest::TearDown();
    }

    TScreen Screen;
    TTestUser User;
    std::unique_ptr<TDRegOvra> Settings;
};

} // namespace

TEST_F(TFDBChildTest, MoreAboutARecordStandsAtTheCompanysAddress)
{
    struct TBySymbol : TContractors
    {
        TBySymbol() { KeyFieldName = "klucz"; }
        TSqlText GetDefaultSQL() override { return "SELECT 'A&B=%s #1' AS klucz, K.* FROM kontrah K LIMIT 1"; }
    } contractors;
    contractors.Reopen();
    const auto open = [&](const char *address) {
        Settings->WriteString("ExternalInfoURL", address);
        TFDBChild list("FDBCInfo", 1000, &contractors);
        for (QAction *const action : list.findChildren<QAction *>())
            if (action->text() == "Dodatkowe informacje")
                static_cast<TActionCore *>(action)->Refresh(), action->trigger();
    };
    open("https://info.example/%s?miejsce=%s&klucz=%s");
    EXPECT_EQ(QStringList("https://info.example/?miejsce=1000&klucz=A%26B%3D%25s%20%231"), Screen.Opened);

    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Opcja niedostępna w tej wersji."));
        TTestUser::Press(dialog, "OK");
    });
    open("file:///usr/bin/%s%s%s");
    EXPECT_EQ(1, Screen.Opened.size());
}
