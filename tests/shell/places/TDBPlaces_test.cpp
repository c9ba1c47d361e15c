#include "shell/places/TDBPlaces.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "shell/places/SysIds.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

namespace {

/// Positions of people, as an area of the program makes them known to the others.
struct TShellStanowiska : TClientDataSetBrowseShell
{
    explicit TShellStanowiska(TKeyMode mode) { SetupShell(&DataSet, mode, "S", "GUID"); }
    TSqlText GetDefaultSQL() override { return "SELECT S.* FROM stanowiska S ORDER BY S.stanowisko"; }
    TBroxSQLClientDataSet DataSet;
};

class TDBPlacesStanowiska : public ::TDBPlaces
{
public:
    TDBPlacesStanowiska() : ::TDBPlaces(siStanowiska, &List, &Editor) {}

    bool Deletable = true;
    std::function<bool()> Edited;

protected:
    bool CanDelete() const override { return Deletable; }
    bool EditItem() override { return Edited && Edited(); }

private:
    TShellStanowiska List{kmList}, Editor{kmRecord};
};

class TDBPlaces : public testing::Test
{
protected:
    TDBPlaces()
    {
        SqlWork->ExecSQL("DELETE FROM stanowiska");
        SqlWork->ExecSQL("INSERT INTO stanowiska (GUID, stanowisko) VALUES ('{1}', 'Kierowca'), ('{2}', 'Malarz'), "
                         "('{3}', 'Spawacz')");
        Place.GetShell()->Reopen();
    }
    QString Rows()
    {
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(stanowisko ORDER BY stanowisko) FROM stanowiska");
    }
    void Answer(const char *text, const char *button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text));
            TTestUser::Press(dialog, button);
        });
    }

    TTestLogin Login;
    TTestUser Person;
    TDBPlacesStanowiska Place;
};

TEST_F(TDBPlaces, IsFoundByItsNumber)
{
    EXPECT_EQ(TPlaces::Place(siStanowiska), &Place);
    EXPECT_EQ(TPlaces::Place(siZawody), nullptr);
}

TEST_F(TDBPlaces, TheListShowsWhatWasEditedElsewhere)
{
    Place.Edited = [this] {
        TClientDataSetBrowseShell &editor = *Place.GetEditShell();
        editor.EditIfNeeded();
        editor["stanowisko"]->SetValue("Lakiernik");
        return editor.ApplyChanges();
    };
    EXPECT_TRUE(Place.ModifyItem("{2}", omEdit));
    EXPECT_EQ(SqlWork->GetStringValue("SELECT CONCAT(p.old, ' - ', p.new) FROM log l JOIN logpo p ON p.idnng = l.idn "
                                      "WHERE l.miejsce = 5015 AND l.guidlink = '{2}'"),
              "Malarz - Lakiernik");
    EXPECT_EQ((*Place.GetShell())["stanowisko"]->AsString(), "Lakiernik");
    EXPECT_TRUE(Place.ModifyItem({}, omNew));
    EXPECT_EQ(Rows(), "Kierowca,Lakiernik,Lakiernik,Spawacz");
    EXPECT_EQ(Place.GetShell()->GetDataSet()->RecordCount(), 4);

    Place.Edited = {};
    EXPECT_FALSE(Place.ModifyItem("{2}", omEdit)) << "nothing was saved";
}

TEST_F(TDBPlaces, DeletesOnlyWhatMayGoAndWhenTheUserMeansIt)
{
    Place.Deletable = false;
    EXPECT_FALSE(Place.ModifyItem("{2}", omDelete));
    Place.Deletable = true;
    Answer("Czy chcesz usunąć tę pozycję?", "Nie");
    EXPECT_FALSE(Place.ModifyItem("{2}", omDelete));
    EXPECT_EQ(Rows(), "Kierowca,Malarz,Spawacz");
    Answer("Czy chcesz usunąć tę pozycję?", "Tak");
    EXPECT_TRUE(Place.ModifyItem("{2}", omDelete));
    EXPECT_EQ(Rows(), "Kierowca,Spawacz");
    EXPECT_EQ(Place.GetShell()->GetDataSet()->RecordCount(), 2);
}

TEST_F(TDBPlaces, ARecordIsChosenIntoAField)
{
    const auto person = SqlWork->OpenClientDataSet("SELECT '{3}' AS klucz, CAST('Malarz' AS CHAR(40)) AS nazwa");
    Person.Expect([](QDialog &dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Wybierz stanowisko");
        TTestUser::Key(dialog, Qt::Key_Up);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(Place.ChoiceForField(person->FieldByName("klucz"), "Wybierz stanowisko"));
    EXPECT_EQ(person->FieldByName("klucz")->AsString(), "{2}") << "it began with the welder";
    Person.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Up);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(Place.ChoiceForField(person->FieldByName("nazwa"), {}, "stanowisko"));
    EXPECT_EQ(person->FieldByName("nazwa")->AsString(), "Kierowca");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    EXPECT_FALSE(Place.ChoiceForField(person->FieldByName("nazwa")));
    EXPECT_EQ(person->FieldByName("nazwa")->AsString(), "Kierowca");
}

TEST_F(TDBPlaces, SaysWhyARecordCannotBeShown)
{
    Answer("Brak takiej pozycji w tym widoku", "OK");
    Place.GoToItem("{9}");
    Place.GetShell()->Close();
    Answer("Brak danych", "OK");
    Place.GoToItem("{2}");
}

} // namespace
