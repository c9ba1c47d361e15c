#include <QVariantList>

#include "framework/data/JDB.h"

#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

namespace {

/// Persons on a list, with a mark for each.
struct TPersons : TClientDataSet
{
    explicit TPersons(std::initializer_list<const char *> names = {})
    {
        CreateDataSetField<TIntegerField>(this, "idn")->SetAutoIncrement(true);
        CreateDataSetField<TStringField>(this, "nazwa", fkData, pfInUpdate, "Nazwisko")->SetSize(10);
        CreateDataSetField<TStringField>(this, "miasto");
        CreateDataSetField<TIntegerField>(this, "zazn");
        CreateDataSet();
        for (const char *name : names) {
            Append();
            SetFieldValues("idn;nazwa", QVariantList{RecordCount(), name});
            Post();
        }
        First();
    }
    QString Column(const char *field) const
    {
        QStringList texts;
        for (int row = 0; row < RecordCount(); ++row)
            texts += DisplayTextAt(row, FieldByName(field));
        return texts.join(u' ');
    }
};

} // namespace

TEST(JDB, AMissingDatasetIsClosedAndEmpty)
{
    EXPECT_FALSE(DataSetHasRecords(nullptr));
    EXPECT_FALSE(DataSetIsEditing(nullptr));
    DataSetEditIfNeeded(nullptr);
    DataSetPostIfEditing(nullptr);
    SetFlagField(nullptr, "zazn", true);
    RefreshDataSet(nullptr);
    EXPECT_FALSE(RestoreDataSetPosition(nullptr, SaveDataSetPosition(nullptr)));
    EXPECT_EQ(FindNextRecord(nullptr, "a", {}), nullptr);
    EXPECT_EQ(GetDataSetStateTexts(nullptr).State, "");
}

TEST(JDB, TheStatusBarSaysWhatIsShown)
{
    TPersons none, three({"Nowak", "Kowal", "Lis"});
    EXPECT_EQ(GetDataSetStateTexts(&none).Count, " (Brak pozycji)");
    three.Next();
    EXPECT_EQ(GetDataSetStateTexts(&three).Count, " Pozycja 2 z 3");
    EXPECT_EQ(GetDataSetStateTexts(&three, true, 2).Count, " Pozycji 3, ... zaznacz.: 2");
    EXPECT_EQ(GetDataSetStateTexts(&three).Filter, "");
    three.SetFiltered(true);
    three.Edit();
    EXPECT_EQ(GetDataSetStateTexts(&three).Filter, " Kartoteka filtrowana");
    EXPECT_EQ(GetDataSetStateTexts(&three).State, " Modyfikacja aktualnej pozycji...");
    three.Close();
    EXPECT_EQ(GetDataSetStateTexts(&three).State, " Nie aktywna");
}

TEST(JDB, AllRowsAreChangedThoughTheyMoveMeanwhile)
{
    TPersons persons({"A", "B", "C", "D", "E"});
    persons.SetIndexFieldNames("zazn;nazwa");
    persons.SetFilter("zazn IS NULL");
    persons.SetFiltered(true);
    persons.Locate("nazwa", "C");
    SetFieldValueAllRows(&persons, "zazn", 1);
    EXPECT_EQ(persons.RecordCount(), 0);
    persons.SetFiltered(false);
    EXPECT_EQ(persons.Column("zazn"), "1 1 1 1 1");

    persons.SetIndexFieldNames("nazwa");
    persons.Locate("nazwa", "C");
    SetFieldValueAllRows(&persons, "miasto", "Łódź");
    EXPECT_EQ(persons.Column("miasto"), "Łódź Łódź Łódź Łódź Łódź");
    EXPECT_EQ(persons["nazwa"]->AsString(), "C");
    DeleteRepeatedRows(&persons, "miasto");
    EXPECT_EQ(persons.Column("nazwa"), "A");
}

TEST(JDB, MarksARow)
{
    TPersons persons({"A"});
    SetFlagField(&persons, "zazn", true);
    EXPECT_EQ(persons["zazn"]->AsInteger(), 1);
    ToggleFlagField(&persons, "zazn");
    EXPECT_EQ(persons["zazn"]->AsInteger(), 0);
    persons.Edit();
    persons["zazn"]->SetValue(5);
    SetFlagField(&persons, "zazn", true);
    EXPECT_EQ(persons["zazn"]->AsInteger(), 5);
    EXPECT_FALSE(persons.IsEditing());
}

TEST(JDB, CopiesRows)
{
    TPersons persons({"Nowak", "Kowal"}), others;
    persons.Edit();
    persons["miasto"]->SetValue("Łódź");
    persons.Post();
    others["miasto"]->SetReadOnly(true);
    CopyCurrentRecord(&persons, &others, "ZAZN;x", true);
    EXPECT_EQ(others.FieldValues("idn;nazwa;miasto"), QVariant(QVariantList{QVariant(), "Nowak", QVariant()}));
    others.Cancel();
    CopyCurrentRecord(&persons, &persons, {}, true); // the new row is a copy, not of itself
    EXPECT_EQ(persons["nazwa"]->AsString(), "Nowak");
    persons.Post();
    persons.First();

    CopyFieldValuesByLists(&persons, &others, "nazwa;miasto", "miasto");
    EXPECT_FALSE(others.IsEditing());
    CopyFieldValuesByLists(&persons, &others, "nazwa;idn", "miasto;zazn");
    EXPECT_EQ(others.FieldValues("miasto;zazn"), QVariant(QVariantList{"Nowak", 1}));
}

TEST(JDB, FindsWhatIsTyped)
{
    TPersons persons({"Nowak", "Kowal", "Nowakowska", "Żak"});
    const auto found = [&](const char *text, TLocateOptions options, bool forward = true, bool fromNext = false) {
        const TField *const field = FindNextRecord(&persons, text, options, forward, fromNext);
        return field ? persons["nazwa"]->AsString() : "-";
    };
    EXPECT_EQ(found("nowak", loCaseInsensitive), "Nowak");
    EXPECT_EQ(found("owak", loPartialKey, true, true), "Nowakowska");
    EXPECT_EQ(found("żak", {}), "-");
    EXPECT_EQ(persons.RecNo(), 3);
    EXPECT_EQ(found("kow", loCaseInsensitive | loPartialKey, false, true), "Kowal");
    persons.SetRecNo(4);
    EXPECT_TRUE(FindNextRecord(&persons, "owak", loPartialKey, true, false, {3, 2, 1, 0}));
    EXPECT_EQ(persons["nazwa"]->AsString(), "Nowakowska") << "it stands below in the groups";

    persons.First();
    EXPECT_EQ(found("Nowakowsk", {}), "-") << "no whole word";
    persons.SetRecNo(3);
    EXPECT_TRUE(FindNextRecord(&persons, "Kowal", {}, true, false, {}, true)) << "behind the last the first follows";
    EXPECT_EQ(persons.RecNo(), 2);

    // An amount has spaces that nobody can type.
    persons["zazn"]->SetDisplayFormat("#,##0.00");
    persons.Edit();
    persons["zazn"]->SetValue(9930);
    persons.Post();
    for (const char *const typed : {"9930,00", "9 930"}) {
        EXPECT_EQ(FindNextRecord(&persons, typed, loPartialKey), persons.FindField("zazn")) << typed;
        EXPECT_TRUE(FindInSortedDataSet(&persons, typed, "zazn")) << typed;
    }

    persons.SetIndexFieldNames("nazwa");
    EXPECT_EQ(FindInSortedDataSet(&persons, "nowako", "nazwa"), "Nowakowska");
    EXPECT_EQ(FindInSortedDataSet(&persons, "ż", "nazwa"), "Żak");
    EXPECT_EQ(FindInSortedDataSet(&persons, "Zz", "nazwa"), std::nullopt);
    EXPECT_EQ(persons["nazwa"]->AsString(), "Żak");
    EXPECT_EQ(FindInSortedDataSet(&persons, "", "nazwa"), "Kowal");
}

TEST(JDB, NewNamesAreUnlikeAllOthers)
{
    TPersons persons({"Nowy(1)", "Nowy(3)"});
    EXPECT_EQ(MakeUniqueFieldValue(&persons, persons["nazwa"], "Nowy"), "Nowy(2)");
    EXPECT_EQ(MakeUniqueFieldValue(&persons, persons["nazwa"], "Nowiutki"), std::nullopt);
    EXPECT_EQ(MakeUniqueFieldValue(&persons, persons["idn"], "1"), std::nullopt);
}

TEST(JDB, DetailsOpenAgainAsTheyWere)
{
    struct TFollower : TDataLink
    {
        TDataSet *DetailDataSet() const override { return Detail; }
        TDataSet *Detail = nullptr;
    };
    TPersons master({"A"}), open({"x"}), closed({"y"});
    TDataSource source(nullptr, &master);
    TFollower followers[2];
    followers[0].Detail = &closed;
    followers[1].Detail = &open;
    for (TFollower &follower : followers)
        follower.SetDataSource(&source);
    closed.Close();
    const auto wereActive = SetDetailDataSetsActive(&master, false);
    EXPECT_FALSE(open.Active());
    RestoreDetailDataSetsActive(wereActive);
    EXPECT_TRUE(open.Active());
    EXPECT_FALSE(closed.Active());
}

TEST(JDB, FieldsAreMadeLikeOthers)
{
    TPersons persons({"A"});
    persons["nazwa"]->SetDisplayWidth(30);
    TClientDataSet copy;
    CloneFieldStructure(&persons, &copy);
    copy.CreateDataSet();
    EXPECT_STREQ(copy["nazwa"]->metaObject()->className(), "TStringField");
    EXPECT_EQ(copy["nazwa"]->DisplayLabel(), "Nazwisko");
    EXPECT_EQ(copy["nazwa"]->Size(), 10);
    EXPECT_EQ(copy["nazwa"]->DisplayWidth(), 30);
    EXPECT_TRUE(copy["idn"]->AutoIncrement());
    EXPECT_FALSE(copy["miasto"]->HasDisplayLabel());
}
