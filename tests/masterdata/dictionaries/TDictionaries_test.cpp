#include "framework/data/SqlWork.h"
#include "masterdata/GUI_Verolan.h"
#include "masterdata/contractors/D_Kontrahent.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/goods/D_Towary.h"
#include "masterdata/persons/D_HR.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestLogin.h"

namespace {

class TDictionaries : public testing::Test
{
protected:
    TDictionaries()
    {
        for (TModuleBase *const module : Modules)
            module->Create();
    }
    ~TDictionaries() override
    {
        std::for_each(std::rbegin(Modules), std::rend(Modules), [](TModuleBase *module) { module->Destroy(); });
    }

    static TShlSlownik &Shell(int sysId) { return static_cast<TShlSlownik &>(*TPlaces::Place(sysId)->GetShell()); }

    TTestLogin Login;
    TTestUser User;
    const QList<TModuleBase *> Modules = MasterdataModules();
};

TEST_F(TDictionaries, RowsAreKeptInTheirWindow)
{
    TTestMain main(AppCenter->Find(siJednostki)->NewWindow());
    TShlSlownik &units = Shell(siJednostki);
    TLookupList choice = DSlowniki->Units();
    choice.DataSet->Open();
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Nazwa", "paleta");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(units["Nazwa"]->AsString(), "paleta");
    EXPECT_EQ(units["precyzja"]->AsInteger(), 3);
    EXPECT_GT(units["idn"]->AsInteger(), 0);
    EXPECT_FALSE(choice.DataSet->Active()) << "others read the list again";

    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TTestCard::Enter(card, "Opis", "paleta drewniana");
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(main);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT Opis FROM Jednostki WHERE Nazwa = 'paleta'"), "paleta drewniana");

    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
    TTestUser::TurnTo(main);
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM Jednostki WHERE Nazwa = 'paleta'"), 0);
}

/// Every dictionary opens, and so does its editor for a row that is not there yet.
TEST_F(TDictionaries, AllOfThemOpen)
{
    for (const TAppNode &node : AppCenter->Nodes()) {
        if (node.Menu != amSlowniki)
            continue;
        SCOPED_TRACE(node.Caption.toStdString());
        TTestMain main(node.NewWindow());
        TShlSlownik &rows = Shell(node.SysId);
        EXPECT_TRUE(rows.IsActive());
        TTestUser::TakePicture(main);
        TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
            TTestUser::TakePicture(card);
            EXPECT_FALSE(card.HasChanges());
            card.close();
        });
        EXPECT_EQ(rows.GetChangeCount(), 0);
    }
}

TEST_F(TDictionaries, RowsInUseStay)
{
    TTestMain main(AppCenter->Find(siJednostki)->NewWindow());
    ASSERT_TRUE(Shell(siJednostki).Locate("Nazwa", "szt"));
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "towary i usługi"));
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    QTest::qWait(100);
    EXPECT_TRUE(Shell(siJednostki).Locate("Nazwa", "szt"));
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM Jednostki WHERE Nazwa = 'szt'"), 1);
}

} // namespace
