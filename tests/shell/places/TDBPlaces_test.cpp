#include "shell/places/TDBPlaces.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/editors/TEData.h"
#include "framework/lists/TFDBChild.h"
#include "shell/places/SysIds.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

namespace {

/// Positions of people, as an area of the program makes them known to the others.
struct TShellStanowiska : TClientDataSetBrowseShell
{
    explicit TShellStanowiska(TKeyMode mode) { SetupShell(mode, "S", "GUID"); }
    TSqlText GetDefaultSQL() override { return "SELECT S.* FROM stanowiska S ORDER BY S.stanowisko"; }
};

struct TFDBCStanowiska : TFDBChild
{
    explicit TFDBCStanowiska(TShellStanowiska &list) : TFDBChild("FDBCStanowiska", siStanowiska, &list) {}
};

struct TEStanowisko : TEData
{
    TEStanowisko() : TEData("EStanowisko") {}
    void Describe(TEditorPages &pages) override { pages.Page("Dane", Field("stanowisko")); }
};

class TDBPlacesStanowiska : public ::TDBPlaces
{
public:
    TDBPlacesStanowiska()
        : ::TDBPlaces({.SysId = siStanowiska,
                       .Caption = "Stanowiska",
                       .Right = "PL_SL_STANOWISKA",
                       .List = ListOf<TFDBCStanowiska, TShellStanowiska>(kmList),
                       .Card = CardOf<TEStanowisko, TShellStanowiska>(kmRecord),
                       .SearchFields = "stanowisko"})
    {
    }

    bool Deletable = true;
    std::function<bool(TClientDataSetBrowseShell &record)> Edited;

    bool CanDelete() const override { return Deletable; }

protected:
    bool EditItem(TClientDataSetBrowseShell &record) override { return Edited && Edited(record); }
};

/// In the list that opens next, he goes so many rows up and presses the button.
void ChooseAbove(int rows, const char *button)
{
    QTimer::singleShot(0, [=] {
        QWidget &list = *QApplication::activeModalWidget();
        TTestUser::TurnTo(list);
        for (int row = 0; row < rows; ++row)
            TTestUser::Key(list, Qt::Key_Up);
        TTestUser::Press(list, button);
    });
}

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
    EXPECT_EQ(TPlaces::Find(siKraje), nullptr);
    EXPECT_THROW(TPlaces::Place(siKraje), EError);
    EXPECT_THROW(TDBPlacesStanowiska(), EError) << "its number is taken";
}

TEST_F(TDBPlaces, TheListShowsWhatWasEditedElsewhere)
{
    Place.Edited = [](TClientDataSetBrowseShell &editor) {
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
    ChooseAbove(1, "Wybierz");
    EXPECT_TRUE(Place.ChoiceForField(person->FieldByName("klucz"), "Wybierz stanowisko"));
    EXPECT_EQ(person->FieldByName("klucz")->AsString(), "{2}") << "it began with the welder";
    ChooseAbove(1, "Wybierz");
    EXPECT_TRUE(Place.ChoiceForField(person->FieldByName("nazwa"), {}, "stanowisko"));
    EXPECT_EQ(person->FieldByName("nazwa")->AsString(), "Kierowca");
    ChooseAbove(0, "Anuluj");
    EXPECT_FALSE(Place.ChoiceForField(person->FieldByName("nazwa")));
    EXPECT_EQ(person->FieldByName("nazwa")->AsString(), "Kierowca");
}

TEST_F(TDBPlaces, TypedTextFindsARecordForAFieldThatIsMadeAnewMeanwhile)
{
    TBroxSQLClientDataSet person;
    person.SetCommandText("SELECT '{1}' AS klucz");
    person.Open();
    QTimer::singleShot(0, [&] { person.Close(), person.Open(); });
    ChooseAbove(0, "Wybierz");
    EXPECT_TRUE(Place.FindForField(person["klucz"], "mal"));
    EXPECT_EQ(person["klucz"]->AsString(), "{2}");
}

TEST_F(TDBPlaces, AViewedRecordCannotBeChanged)
{
    QString seen;
    Place.Edited = [&](TClientDataSetBrowseShell &record) {
        seen = record["stanowisko"]->AsString();
        EXPECT_TRUE(record.ReadOnly());
        return false;
    };
    Place.GetShell()->LocateKey("{3}");
    Place.ViewItem({});
    EXPECT_EQ(seen, "Spawacz");
}

TEST_F(TDBPlaces, ARecordThatIsGoneLeavesTheList)
{
    SqlWork->ExecSQL("DELETE FROM stanowiska WHERE GUID = '{2}'");
    Answer("Tej pozycji już nie ma", "OK");
    EXPECT_FALSE(Place.ModifyItem("{2}", omEdit));
    EXPECT_FALSE(Place.GetShell()->LocateKey("{2}"));
}

TEST_F(TDBPlaces, SaysWhyARecordCannotBeShown)
{
    Answer("Brak takiej pozycji w tym widoku", "OK");
    Place.GoToItem("{9}");
    SqlWork->ExecSQL("DELETE FROM stanowiska");
    Place.RefreshAll();
    Answer("Brak danych", "OK");
    Place.GoToItem("{2}");
}

} // namespace
