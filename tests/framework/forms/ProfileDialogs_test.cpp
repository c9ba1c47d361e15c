#include "framework/forms/ProfileDialogs.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "framework/props/TUpodobania.h"
#include "platform/data/TDataSet.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"

namespace {

class TTestList : public TProfileStored
{
public:
    explicit TTestList(const QString &columns) : TProfileStored(201, "FDBCTowary"), Columns(columns) {}
    QString GetPropsText() override { return Columns; }
    void SetPropsText(const QString &text) override { Columns = text; }
    void RestoreInitialProps() override { Columns = "program's own"; }

    QString Columns;
};

class ProfileDialogs : public testing::Test
{
protected:
    void SetUp() override
    {
        Connection.SetParams(TTestServer::Instance().Params());
        Connection.Open();
        Connection.Execute("DELETE FROM profile");
        SqlWork->SetConnection(&Connection);
    }
    void TearDown() override { SqlWork->SetConnection(nullptr); }

    TDefaultDBScreenApplication Screen;
    TProfileDialogs Dialogs;
    TSQLConnection Connection;
};

TEST_F(ProfileDialogs, AColleaguesLayoutBecomesOnesOwn)
{
    TTestList list("jan");
    TDProfile jan(Connection, "jan", "{JAN}");
    {
        TDProfile ewa(Connection, "ewa", "{EWA}");
        TTestList hers("ewa");
        ewa.SaveCopyAs(hers, "Wąski");
        jan.SaveCopyAs(list, "Wąski");
    }
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Pobierz ze wzorca");
        TTestUser::Press(dialog, "Zamknij");
    });
    user.Expect([](QDialog &dialog) {
        EXPECT_FALSE(TTestUser::Sees(dialog, "Brak wzorców"));
        TTestUser::Press(dialog, "Pokaż wszystkie");
        auto *const grid = dialog.findChild<TGridList *>();
        ASSERT_EQ(grid->DataSet()->RecordCount(), 2);
        EXPECT_TRUE(grid->DataSet()->Locate("useridn", "ewa"));
        const auto buttons = dialog.findChildren<QPushButton *>();
        EXPECT_TRUE(std::any_of(buttons.begin(), buttons.end(), [](const QPushButton *button) {
            return button->text().contains("wzorzec") && !button->isEnabled();
        })) << "hers is not his to delete";
        TTestUser::Press(dialog, "OK");
    });
    jan.ShowProfileDialog(list);
    EXPECT_EQ(list.Columns, "ewa");
    QStringList names;
    for (const TProfileInfo &profile : jan.ListProfiles(201, "FDBCTowary"))
        names += profile.Name;
    EXPECT_EQ(names, QStringList({"Wąski", "Wąski_old_2"}));
}

TEST_F(ProfileDialogs, OwnTemplatesAreRenamedAndDeleted)
{
    TTestList list("jan");
    TDProfile jan(Connection, "jan", "{JAN}");
    for (const char *name : {"Codzienny", "Wąski"})
        jan.SaveCopyAs(list, name);
    TTestUser user;
    const auto answer = [&](const char *text, const char *button) {
        user.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << text;
            TTestUser::Press(dialog, button);
        });
    };
    user.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Zmień nazwę");
        TTestUser::Press(dialog, "Zmień nazwę");
        TTestUser::Press(dialog, "Usuń wzorzec");
        TTestUser::Press(dialog, "Zamknij");
    });
    user.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Wąski");
        TTestUser::Press(dialog, "OK");
    });
    answer("już istnieje", "OK");
    answer("Podaj nazwę", "OK");
    answer("Usunąć wzorzec \"Wzorzec 1\"?", "Tak");
    jan.ManageProfiles(list);
    ASSERT_EQ(jan.ListProfiles(201, "FDBCTowary").size(), 1);
    EXPECT_EQ(jan.ListProfiles(201, "FDBCTowary")[0].Name, "Wąski");
}

TEST_F(ProfileDialogs, PreferencesAreChangedByTheirKind)
{
    TUpodobania sales(2201, "DBPlacesSprzedaz");
    sales.WriteBool("Używam domyślny magazyn", false);
    sales.DefineValue("Domyślny magazyn", upChoice, {"Główny", "Hala 2"});
    sales.WriteInteger("Domyślny magazyn", 1);
    sales.WriteInteger("Liczba kopii", 2);
    sales.WriteDate("Od dnia", QDate(2026, 12, 26));
    sales.WriteFloat("Marża", TDecimal::FromUnits(125, 1));
    sales.WriteMemo("Uwagi", "linia 1\nlinia 2");
    sales.DefineValue("Miasto", upString, {"Kraków", "Łódź"});
    sales.WriteColor("Kolor zaległych", QColor(200, 30, 10));
    sales.WriteFont("Czcionka listy", QFont("DejaVu Sans", 14));
    sales.WriteBlob("Pieczątka", QByteArray("\0\xff", 2));
    sales.DefineValue("Logo", upBitmap);
    TTestUser user;
    for (const char *button : {"Anuluj", "OK"}) {
        user.Expect([=](QDialog &dialog) {
            for (const char *const shown : {"#c81e0a", "DejaVu Sans, 14", "<Binarne>", "<Bitmapa>"})
                EXPECT_TRUE(TTestUser::Sees(dialog, shown)) << shown;
            TTestUser::Press(dialog, "Używam domyślny magazyn");
            TTestUser::Press(dialog, button);
        });
        EXPECT_EQ(sales.Edit(), button == QByteArray("OK"));
        EXPECT_EQ(sales.ReadBool("Używam domyślny magazyn"), button == QByteArray("OK"));
    }
    EXPECT_EQ(sales.ReadInteger("Domyślny magazyn"), 1);
    EXPECT_EQ(sales.ReadDate("Od dnia"), QDate(2026, 12, 26));
    EXPECT_EQ(sales.ReadColor("Kolor zaległych"), QColor(200, 30, 10));
    EXPECT_EQ(sales.ReadBlob("Pieczątka"), QByteArray("\0\xff", 2));
}

} // namespace
