#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TJDBTreeView.h"
#include "masterdata/categories/Kategorie.h"
#include "masterdata/codelists/C_KeyWords.h"
#include "masterdata/codelists/C_SlownPierw.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/codelists/E_CatColOfRecord.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"
#include "support/Waits.h"

namespace {

class TSlownPierw : public testing::Test
{
protected:
    /// A further row of the card's table.
    static void Add(TDBAppShellModify &values, const QList<std::pair<QString, QVariant>> &row)
    {
        values.Append();
        for (const auto &[field, value] : row)
            values[field]->SetValue(value);
        values.Post();
    }

    void ExpectText(const char *text)
    {
        User.Expect([text](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, QString::fromUtf8(text)));
            TTestUser::Press(dialog, "OK");
        });
    }

    static QString Text(const char *sql) { return SqlWork->GetStringValue(sql); }

    TTestLogin Login;
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

TEST_F(TSlownPierw, DictionaryOfOnesOwn)
{
    TTestMain main(AppCenter->Find(siSlownikiPierw)->NewWindow());
    TTestUser::TakePicture(main);
    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        TDBAppShellModify &values = static_cast<TShellESlownPierwDef *>(card.Shell())->Values();
        EXPECT_EQ(QStringList(), DoubleKeys(card));
        Add(values, {{"Value", "RAL 7016"}, {"DisplayValue", "antracyt"}});
        Add(values, {{"Value", "RAL 9005"}});
        EXPECT_THROW(Add(values, {{"Value", "ral 9005"}}), EError);
        values.CancelIfEditing();
        TTestCard::Enter(card, "Nazwa", "Kolory farb");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(Text("SELECT GROUP_CONCAT(Value, '=', DisplayValue ORDER BY Value) FROM slowniki_pierwotne "
                   "WHERE Slownik_GUID = 'Kolory farb'"),
              "RAL 7016=antracyt,RAL 9005=RAL 9005");

    // A later name changes nothing for those who refer to the dictionary. Its values were mixed up.
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TDBAppShellModify &values = static_cast<TShellESlownPierwDef *>(card.Shell())->Values();
        for (const auto &[from, to] : {std::pair("RAL 7016", "?"), {"RAL 9005", "RAL 7016"}, {"?", "RAL 9005"}}) {
            ASSERT_TRUE(values.Locate("Value", from));
            values.EditIfNeeded();
            values["Value"]->SetValue(to);
            values.PostIfEditing();
        }
        TTestCard::Enter(card, "Nazwa", "Kolory");
        TTestCard::Save(card);
    });
    EXPECT_EQ(Text("SELECT DisplayValue FROM slowniki_pierwotne "
                   "WHERE Slownik_GUID = 'Kolory farb' AND Value = 'RAL 9005'"),
              "antracyt");
    EXPECT_EQ(Text("SELECT Nazwa FROM slowniki_pierwotne_def WHERE GUID = 'Kolory farb'"), "Kolory");
    EXPECT_GT(main.findChild<TJDBTreeView *>()->model()->rowCount(), 0) << "the folders are still there";

    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        TTestCard::Enter(card, "Nazwa", "Kolory farb");
        ExpectText("Wartość <Kolory farb> już znajduje się w zestawie.");
        TTestCard::Save(card);
        TTestCard::Enter(card, "Nazwa", "Inne kolory");
        TTestCard::Save(card);
    });
}

TEST_F(TSlownPierw, RenamedInTheList)
{
    TTestMain main(AppCenter->Find(siSlownikiPierw)->NewWindow());
    ASSERT_TRUE(TPlaces::Shell(siSlownikiPierw).LocateKey("FormaPrawna"));
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Formy prawne");
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Key(main, Qt::Key_F7);
    EXPECT_EQ(TPlaces::Shell(siSlownikiPierw)["Nazwa"]->AsString(), "Formy prawne");
}

TEST_F(TSlownPierw, TwoPeopleAddTheSameValue)
{
    TShellESlownPierwDef mine(TShellESlownPierwDef::CategoryColumn), theirs(TShellESlownPierwDef::CategoryColumn);
    for (TShellESlownPierwDef *const column : {&mine, &theirs}) {
        column->OpenForKeyWithDetails("KatCol1_4", omEdit);
        Add(column->Values(), {{"valuex", "nowa"}});
    }
    EXPECT_TRUE(theirs.ApplyChanges());
    try {
        mine.ApplyChanges();
        ADD_FAILURE() << "saved twice";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().startsWith("Wartości wprowadzone istnieją już na serwerze"));
    }
    mine.CancelChanges();
}

/// A new dictionary stands in the folder in which it was made, and can stand in several.
TEST_F(TSlownPierw, FoldersOfADictionary)
{
    const auto folders = [] {
        return Text("SELECT Kategorie FROM slowniki_pierwotne_def WHERE GUID = 'Gatunki drewna'");
    };
    TTestMain main(AppCenter->Find(siSlownikiPierwParams)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        TTestCard::Enter(card, "Nazwa", "Gatunki drewna");
        TTestCard::Save(card);
    });
    EXPECT_EQ(folders(), "ASORTYMENT");
    EXPECT_EQ(TPlaces::Shell(siSlownikiPierwParams)["Nazwa"]->AsString(), "Gatunki drewna") << "still in the list";

    SqlWork->ExecSQL("INSERT INTO kategorie_def (GUID, ParentGUID, Symbol, Path, Rodzaj_Kat) "
                     "VALUES ('{D}', 'SLOWPRW 1', 'Drewno', 'Słowniki|Drewno', 'SLOWPRW')");
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        User.Expect([](QDialog &dialog) {
            TTestUser::Key(*dialog.findChild<QAbstractItemView *>(), Qt::Key_End);
            TTestUser::Key(*dialog.findChild<QAbstractItemView *>(), Qt::Key_Space);
            TTestUser::Press(dialog, "Wybierz");
        });
        TTestUser::Press(card, "…");
        TTestUser::TakePicture(card);
        TTestUser::TurnTo(card);
        TTestCard::Save(card);
    });
    EXPECT_TRUE(folders().startsWith("ASORTYMENT;")) << folders().toStdString();
    EXPECT_EQ(GetCategoryPath("ASORTYMENT;{D}"), "Słowniki|Asortyment; Słowniki|Drewno");
    SqlWork->ExecSQL("DELETE FROM kategorie_def WHERE GUID = '{D}'");
}

/// Folders are edited from where they are chosen, and what was ticked stays so.
TEST_F(TSlownPierw, FoldersAreEditedWhileChoosing)
{
    TTestMain main(AppCenter->Find(siSlownikiPierw)->NewWindow());
    const QAbstractItemModel &folders = *main.findChild<TJDBTreeView *>()->model();
    const int before = folders.rowCount();
    EXPECT_EQ(Text("SELECT COUNT(*) FROM kategorie_def WHERE Nazwa = ''"), "0");
    QString chosen = "ASORTYMENT;";
    User.Expect([](QDialog &dialog) {
        TTestCard::With([&dialog] { TTestUser::Press(dialog, "Edytuj kategorie"); },
                        [](TEData &card) {
                            TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier | Qt::ShiftModifier);
                            TTestCard::Enter(card, "Symbol", "Drewno");
                            TTestUser::TakePicture(card);
                            TTestCard::Save(card);
                        });
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "Wybierz");
    });
    EXPECT_TRUE(ChooseCheckedCategories("SLOWPRW", chosen));
    EXPECT_EQ(chosen, "ASORTYMENT;");
    EXPECT_EQ(Text("SELECT CONCAT(Path, '/', Nazwa) FROM kategorie_def WHERE Symbol = 'Drewno'"),
              "Słowniki|Asortyment|Drewno/Drewno");
    EXPECT_EQ(folders.rowCount(), before + 1) << "the window shows it at once";
    TTestUser::TakePicture(main);
    SqlWork->ExecSQL("DELETE FROM kategorie_def WHERE Symbol = 'Drewno'");
}

TEST_F(TSlownPierw, SystemValuesStay)
{
    TShellESlownPierwDef statuses(TShellESlownPierwDef::Dictionary);
    statuses.OpenForKeyWithDetails("OperStatus", omEdit);
    TDBAppShellModify &values = statuses.Values();
    ASSERT_TRUE(values.HasRecords());
    EXPECT_THROW(values.Delete(), EError);
    values.EditIfNeeded();
    values["DisplayValue"]->SetValue("x");
    EXPECT_THROW(values.Post(), EError);
    values.CancelChanges();
}

TEST_F(TSlownPierw, CategoryColumns)
{
    TTestMain main(AppCenter->Find(siKatColsName)->NewWindow());
    EXPECT_EQ(DSlownPierw->GetCatColName(cctGoods, 2), "");
    TLookupList groups = DSlownPierw->CatColValues(cctGoods, 2);
    TFilterConteners filters;
    filters.Filters.Define({Filter("T.katcol1", "x"), Filter("T.katcol2", "x")});

    ASSERT_TRUE(TPlaces::Shell(siKatColsName).Locate("Typ;ColNr", QVariantList{cctGoods, 2}));
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TDBAppShellModify &values = static_cast<TShellESlownPierwDef *>(card.Shell())->Values();
        TTestCard::Enter(card, "Nazwa", "Grupa cenowa");
        card.Shell()->EditIfNeeded();
        card.Shell()->FieldByName("uniqueValue")->SetValue(1);
        Add(values, {{"valuex", "podstawowa"}});
        Add(values, {{"valuex", "hurtowa"}});
        Add(values, {{"valuex", "dawna"}, {"nieaktywna", 1}});
        EXPECT_THROW(Add(values, {{"valuex", "Hurtowa"}}), EError);
        values.CancelIfEditing();
        EXPECT_THROW(Add(values, {{"valuex", "inna"}, {"klucz", 1}}), EError);
        values.CancelIfEditing();
        // A value that has not changed does not collide with itself.
        ASSERT_TRUE(values.Locate("valuex", "hurtowa"));
        values.EditIfNeeded();
        values["descr"]->SetValue("od 10 ton");
        values.Post();
        TTestUser::TakePicture(card);
        TTestUser::TurnTo(card);
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(main);
    EXPECT_EQ(
        Text(
            "SELECT GROUP_CONCAT(klucz, valuex ORDER BY klucz) FROM katcols WHERE typ = 1 AND colnr = 3 AND klucz > 0"),
        "1podstawowa,2hurtowa,3dawna");
    EXPECT_EQ(DSlownPierw->GetCatColName(cctGoods, 2), "Grupa cenowa");
    groups.DataSet->Open();
    EXPECT_TRUE(groups.DataSet->Locate("valuex", "hurtowa")) << "there at once";
    EXPECT_FALSE(groups.DataSet->Locate("valuex", "dawna"));
    EXPECT_EQ(groups.DataSet->Lookup("klucz", 2, "descr").toString(), "od 10 ton");
    EXPECT_EQ(LookupText(groups, 3), "dawna") << "in the records that have it";
    EXPECT_EQ(LookupText(DSlownPierw->CatColValues(cctContractors, 2), 2), "Dąbek, PGN 7H08")
        << "other records, other values";

    DSlownPierw->ApplyCatColCaptions(filters, cctGoods);
    EXPECT_FALSE(filters.Filters[0].Visible);
    EXPECT_TRUE(filters.Filters[1].Visible);
}

TEST_F(TSlownPierw, AColumnOfTextsIsFilledInFromValueToValue)
{
    TTestMain main(AppCenter->Find(siKatColsName)->NewWindow());
    ASSERT_TRUE(TPlaces::Shell(siKatColsName).Locate("Typ;ColNr", QVariantList{cctContractors, 2}));
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        const auto &values = *card.findChild<TGridList *>();
        const QModelIndex first = values.Model()->IndexOf(0, values.ColumnIndexOfField("descr"));
        QTest::mouseClick(values.viewport(), Qt::LeftButton, {}, values.visualRect(first).center());
        for (const char *const text : {"A", "B"}) {
            QTest::keyClicks(card.focusWidget(), text);
            TTestUser::Key(card, Qt::Key_Return);
        }
        TTestCard::Save(card);
    });
    EXPECT_EQ(Text("SELECT GROUP_CONCAT(descr, IFNULL(kontofk, '') ORDER BY valuex) FROM katcols "
                   "WHERE typ = 0 AND colnr = 3 AND descr IN ('A', 'B')"),
              "A,B");
}

TEST_F(TSlownPierw, CategoriesOfARecord)
{
    SqlWork->ExecSQL("UPDATE slowniki_pierwotne_def SET Nazwa = 'Region' WHERE GUID = 'KatCol4_1'");
    SqlWork->ExecSQL("INSERT INTO katcols (typ, colnr, klucz, valuex) VALUES (4, 2, 7, 'Pomorze')");
    const auto record =
        SqlWork->OpenClientDataSet("SELECT GUID, katcol0, katcol1 FROM kontrah WHERE katcol1 = 0 LIMIT 1");
    for (const bool agreed : {false, true}) {
        User.Expect([agreed](QDialog &dialog) {
            TTestUser::Type(dialog, "Pom");
            TTestUser::Press(dialog, agreed ? "OK" : "Anuluj");
        });
        EXPECT_EQ(EditRecordCatCols(cctAccounts, *record, "katcol0;katcol1"), agreed);
        EXPECT_EQ((*record)["katcol1"]->AsInteger(), agreed ? 7 : 0);
    }
    // On a card that is being filled in, whose other fields stay as they are.
    record->Append();
    (*record)["GUID"]->SetValue("nowy");
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Pom");
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(EditRecordCatCols(cctAccounts, *record, "katcol0;katcol1"));
    EXPECT_TRUE(record->IsEditing());
    EXPECT_EQ((*record)["GUID"]->AsString() + (*record)["katcol1"]->AsString(), "nowy");
}

TEST_F(TSlownPierw, KeyWords)
{
    SqlWork->ExecSQL("INSERT INTO slowniki_pierwotne (Slownik_GUID, Value, DisplayValue) VALUES "
                     "('KONTRAH_KW', 'A', ''), ('KONTRAH_KW', 'C', 'Cena')");
    QString words = "A;B;";
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_TRUE(ChooseKeyWords("KONTRAH_KW", "", words));
    EXPECT_EQ(words, "A;B");
    EXPECT_EQ(Text("SELECT CONCAT(Nazwa, '/', Kategorie) FROM slowniki_pierwotne_def WHERE GUID = 'KONTRAH_KW'"),
              "Słowa kluczowe kontrahenta/KONTRAHENT");

    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "D = Dostawa");
        TTestUser::Press(dialog, "Dodaj do listy");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ChooseKeyWords("KONTRAH_KW", "", words));
    EXPECT_EQ(words, "A;B;D");
    EXPECT_EQ(Text("SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = 'KONTRAH_KW' AND Value = 'D'"),
              "Dostawa")
        << "the next record is offered it";
    words = "C;B";
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_TRUE(ChooseKeyWords("KONTRAH_KW", "", words));
    EXPECT_EQ(words, "B;C") << "in the order of the list, known before or not";

    // What does not fit is refused, not cut.
    const QString tooLong = QString(200, 'x') + ';' + QString(100, 'y');
    words = tooLong;
    User.Expect([this](QDialog &dialog) {
        ExpectText("zajmują razem 301 znaków");
        TTestUser::Press(dialog, "OK");
        WaitForErrors();
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(ChooseKeyWords("KONTRAH_KW", "", words));
    EXPECT_EQ(words, tooLong);
}

} // namespace
