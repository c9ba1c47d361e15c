#include <QtTest/QTest>

#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSwitches.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TTitleHeader.h"
#include "platform/forms/TypedWork.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

/// The positions of a correction, as they were and as they are.
struct GridColumns : testing::Test
{
    GridColumns()
    {
        CreateDataSetField<TIntegerField>(&Units, "idn");
        CreateDataSetField<TStringField>(&Units, "nazwa");
        Units.CreateDataSet();
        for (const QVariantList &unit : {QVariantList{1, "sztuka"}, {2, "metr"}, {3, "kilogram"}})
            Add(Units, "idn;nazwa", unit);

        for (const char *const name : {"towar", "grupa"})
            CreateDataSetField<TStringField>(&Rows, name);
        for (const char *const name : {"stan", "blokada", "jm", "b_ilosc", "j_ilosc"})
            CreateDataSetField<TIntegerField>(&Rows, name);
        CreateDataSetField<TDateTimeField>(&Rows, "kiedy");
        CreateDataSetField<TFloatField>(&Rows, "cena");
        Rows.CreateDataSet();
        const auto at = [](int day, int hour) { return QDateTime({2026, 3, day}, {hour, 0}); };
        for (const QVariantList &row : {QVariantList{"Rura 20", "Stal", 0, 1, 2, 10, 8, at(1, 8), 12.3456},
                                        {"Blacha", "Stal", 1, 0, 3, 20, 20, at(2, 0), 12.35},
                                        {"Śruba 50%", "Złącza", 1, QVariant(), 1, 30, 35, at(2, 23), 12.4},
                                        {"Rura 40", "Stal", 0, 0, 2, 5, 0, at(3, 0), 7}})
            Add(Rows, "towar;grupa;stan;blokada;jm;b_ilosc;j_ilosc;kiedy;cena", row);
        Rows.First();

        Rows.FieldDefs = {Col("towar", "Towar", 16),
                          Col("grupa", "Grupa"),
                          Col("stan", "Stan").OneOf({"zmieniona", "zgodna"}).Pictures({"document-edit", "dialog-ok"}),
                          {.FieldName = "blokada", .DisplayLabel = "Zablokuj", .EditorOptions = {ekCheck}},
                          Col("jm", "Jednostka").From(&Units, "idn", "nazwa"),
                          Col("b_ilosc", "Ilość|Było").Sum().ReadOnly(),
                          Col("j_ilosc", "Ilość|Jest").Sum(),
                          Col("kiedy", "Kiedy"),
                          {.FieldName = "cena", .DisplayLabel = "Cena", .DisplayFormat = "0.00", .Visible = false}};
    }

    static void Add(TDataSet &rows, const QString &fields, const QVariantList &values)
    {
        rows.Append();
        rows.SetFieldValues(fields, values);
        rows.Post();
    }
    void Show(bool editable, int width = 800)
    {
        Rows.FieldDefs.ApplyToDataSet(Rows);
        Grid.SetOption(dgEditing, editable);
        Grid.SetDataSource(&Source);
        Grid.resize(width, 320);
        TTestUser::TurnTo(Grid);
    }
    QModelIndex Cell(int line, const QString &field) const
    {
        return Grid.model()->index(line, Grid.ColumnIndexOfField(field));
    }
    void Click(const QPoint &point) { QTest::mouseClick(Grid.viewport(), Qt::LeftButton, {}, point); }
    void Key(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) { TTestUser::Key(Grid, key, modifiers); }
    void Enter(const QString &text)
    {
        TTestUser::Type(Grid, text);
        Key(Qt::Key_Return);
        QTest::qWait(0);
    }
    QString Shown(const QString &field) const
    {
        QStringList texts;
        for (int line = 0; line < Grid.model()->rowCount(); ++line)
            texts += Cell(line, field).data().toString();
        return texts.join(u'|');
    }
    QString Exported(int row, const QString &field) const
    {
        const TExportedRows::TColumn column = Grid.RowsToExport().Columns[Grid.ColumnIndexOfField(field)];
        return column.Text ? column.Text(row) : Rows.DisplayTextAt(row, column.Field);
    }

    TTestUser User;
    TClientDataSet Units;
    TJClientDataSet Rows;
    TDataSource Source{nullptr, &Rows};
    TGridList Grid;
};

} // namespace

TEST_F(GridColumns, FlagsAreCheckBoxesAndValuesHavePictures)
{
    Grid.SetIndicatorPicture([this] { return Rows["blokada"]->AsInteger() ? QIcon::fromTheme("lock") : QIcon(); });
    Show(false);
    TTestUser::TakePicture(Grid);
    EXPECT_EQ(Shown("stan"), "zmieniona|zgodna|zgodna|zmieniona");
    EXPECT_EQ(Grid.Model()->CellParams(Cell(1, "stan")).Icon.name(), QIcon::fromTheme("dialog-ok").name());
    EXPECT_EQ(Exported(0, "blokada") + Exported(2, "blokada") + Exported(0, "jm"), "TakNiemetr");
    Click(Grid.visualRect(Cell(1, "blokada")).center());
    EXPECT_EQ(Rows.State(), dsBrowse) << "where rows are only chosen";

    Grid.SetOption(dgEditing, true);
    Click(Grid.visualRect(Cell(2, "blokada")).center());
    Key(Qt::Key_Down);
    Key(Qt::Key_Space);
    EXPECT_EQ(Shown("blokada"), "Tak|Nie|Tak|Tak");
    EXPECT_EQ(Rows.State(), dsEdit);
    Key(Qt::Key_Escape);
    EXPECT_EQ(Shown("blokada"), "Tak|Nie|Tak|Nie");
}

TEST_F(GridColumns, ListsAndButtonsInCellsOutliveTheUsersLayout)
{
    int pressed = 0;
    Rows.FieldDefs["towar"].OnEditButtonClick = [&](TField *field) { pressed += field->FieldName() == "towar"; };
    Rows.FieldDefs["towar"].ExtOptions.ShowEditButtons = true;
    Rows.FieldDefs["jm"].EditorOptions.ImmediatePost = true;
    Show(true);
    TFieldDefsCollection columns = TFieldDefsCollection::Of(Rows);
    columns.CopyLayoutFrom({{.FieldName = "jm", .DisplayLabel = "J.m.", .DisplayWidth = 14},
                            {.FieldName = "towar", .DisplayLabel = "Towar", .DisplayWidth = 20}});
    columns.ApplyToDataSet(Rows);
    ASSERT_EQ(Grid.ColumnIndexOfField("jm"), 0);

    Grid.FocusFieldColumn("jm");
    TTestUser::TakePicture(Grid);
    Key(Qt::Key_F2);
    TTestUser::Type(Grid, "kil");
    Key(Qt::Key_Tab);
    EXPECT_TRUE(QTest::qWaitFor([&] { return Rows.State() == dsBrowse; })) << "posted without leaving the row";
    EXPECT_EQ(Rows["jm"]->AsInteger(), 3);

    Grid.FocusFieldColumn("towar");
    Key(Qt::Key_F4);
    Key(Qt::Key_F2);
    Key(Qt::Key_Return, Qt::ControlModifier);
    const QRect cell = Grid.visualRect(Cell(2, "towar"));
    Click({cell.right() - 5, cell.center().y()});
    EXPECT_EQ(pressed, 3);
    EXPECT_EQ(Rows.RecNo(), 3);
}

TEST_F(GridColumns, WhatIsNeverVisibleIsNotShownByNamingIt)
{
    Rows.FieldDefs["b_ilosc"].ExtOptions.NeverVisible = true;
    Grid.Model()->SetColumns({Field("towar"), Field("b_ilosc")});
    Show(false);
    EXPECT_EQ(Grid.model()->columnCount(), 1);
}

TEST_F(GridColumns, AMisspeltUpperColumnRaises)
{
    Rows.FieldDefs["j_ilosc"] = Col("j_ilosc").Under("bilosc");
    EXPECT_ANY_THROW(Rows.FieldDefs.CompleteDataSet(Rows));
}

TEST_F(GridColumns, RecordsOfSeveralLines)
{
    Rows.FieldDefs["j_ilosc"] = Col("j_ilosc", "Ilość|Jest").Under("b_ilosc");
    Grid.SetFooterRowCount(1);
    Grid.OnFooterText = [](TField *column, int) {
        return column->FieldName() == "b_ilosc" ? "65" : column->FieldName() == "j_ilosc" ? "63" : "";
    };
    Show(true);
    EXPECT_EQ(Grid.Model()->LineCaptions(), QStringList({"Było", "Jest"}));
    const QRect was = Grid.visualRect(Cell(1, "b_ilosc")), is = Grid.visualRect(Cell(1, "j_ilosc"));
    EXPECT_EQ(is, was.translated(0, was.height()));

    Click(was.center());
    Key(Qt::Key_Down);
    Enter("17");
    EXPECT_EQ(Shown("j_ilosc"), "8|17|35|0");
    TTestUser::TakePicture(Grid);
    Grid.setCurrentIndex(Cell(1, "j_ilosc")); // Enter has led on
    Key(Qt::Key_Down);
    EXPECT_EQ(Grid.currentIndex(), Cell(2, "j_ilosc")) << "the next that can be typed into";
    Grid.FocusFieldColumn("kiedy");
    Key(Qt::Key_Tab);
    EXPECT_EQ(Grid.currentIndex(), Cell(2, "j_ilosc")) << "line by line";
    Key(Qt::Key_PageUp);
    EXPECT_EQ(Rows.RecNo(), 1);
    EXPECT_EQ(Grid.RowsToExport().Columns[6].Title, "Ilość Jest");

    Rows["b_ilosc"]->SetVisible(false);
    EXPECT_EQ(Grid.Model()->RecordLines(), 1);
    EXPECT_FALSE(Grid.visualRect(Cell(0, "j_ilosc")).isEmpty());
}

TEST_F(GridColumns, FrozenColumnsStayInSight)
{
    Rows.FieldDefs["towar"] = Col("towar", "Towar", 16).Frozen();
    Grid.SortWhenTitleClick = true;
    Show(true, 420);
    const QRect frozen = Grid.visualRect(Cell(1, "towar"));
    Grid.FocusFieldColumn("kiedy");
    ASSERT_GT(Grid.horizontalScrollBar()->value(), 0);
    TTestUser::TakePicture(Grid);
    EXPECT_EQ(Grid.visualRect(Cell(1, "towar")), frozen);
    Click(frozen.center());
    EXPECT_EQ(Grid.currentIndex(), Cell(1, "towar"));
    QTest::mouseClick(Grid.horizontalHeader()->viewport(), Qt::LeftButton, {}, {frozen.center().x(), 5});
    EXPECT_EQ(Grid.SortAgent().GetSortField(), "towar");
    Key(Qt::Key_Right);
    EXPECT_EQ(Grid.visualRect(Grid.currentIndex()).left(), frozen.right() + 1) << "not below the frozen one";
}

TEST_F(GridColumns, ALineInvitesToAddARow)
{
    Show(false);
    auto *const line = Grid.findChild<TNewItemEdge *>();
    EXPECT_FALSE(line->isVisible());
    Grid.SetOption(dgEditing, true);
    QTest::mouseClick(line, Qt::LeftButton);
    QTest::mouseClick(line, Qt::LeftButton);
    Enter("Pręt");
    EXPECT_EQ(Shown("towar"), "Rura 20|Blacha|Śruba 50%|Rura 40|Pręt");
    Rows.Cancel();
}

TEST_F(GridColumns, ATitleOffersWhatPeopleRead)
{
    Rows.FieldDefs["kiedy"].DisplayFormat = "yyyy-mm-dd";
    Show(false);
    const std::tuple<const char *, QStringList, QString> cases[] = {
        {"kiedy", {"2026-03-01", "2026-03-02", "2026-03-03"}, "Blacha|Śruba 50%"},
        {"blokada", {"Nie", "Tak"}, "Rura 20"},
        {"jm", {"sztuka", "metr", "kilogram"}, "Rura 20|Rura 40"},
    };
    for (const auto &[field, texts, rowsOfSecond] : cases) {
        const TChoices values = Grid.HeaderFilter().Values(*Grid.Model(), Grid.ColumnIndexOfField(field));
        QStringList offered;
        for (const TChoice &value : values)
            offered += value.Text;
        ASSERT_EQ(offered, texts);
        Grid.HeaderFilter().Apply(*Rows[field], values[1]);
        EXPECT_EQ(Shown("towar"), rowsOfSecond) << field;
        EXPECT_EQ(Grid.HeaderFilter().Captions(), QStringList{Rows[field]->DisplayLabel() + " = \"" + texts[1] + '"'});
        Grid.HeaderFilter().Apply(*Rows[field], values[0]);
        EXPECT_FALSE(Shown("towar").contains(rowsOfSecond)) << field;
        Grid.HeaderFilter().Clear();
    }
    Grid.HeaderFilter().Apply(*Rows["blokada"], {QVariantList{0, QVariant()}, "Nie"});
    EXPECT_EQ(Shown("towar"), "Blacha|Śruba 50%|Rura 40") << "no answer is a no";

    Rows.SetFilter("stan = 1");
    Rows.SetFiltered(true);
    EXPECT_EQ(Shown("towar"), "Blacha|Śruba 50%");
    Grid.HeaderFilter().Apply(*Rows["grupa"], {QVariantList{"Stal"}, "Stal"});
    EXPECT_EQ(Shown("towar"), "Blacha") << "the program's own filter holds, too";
    Grid.HeaderFilter().Clear();
    EXPECT_EQ(Shown("towar"), "Blacha|Śruba 50%");
}

TEST_F(GridColumns, TheFilterRowReadsConditionsAsItsColumnsDo)
{
    Rows.FieldDefs["j_ilosc"].DisplayFormat = "0;-0;\"brak\"";
    Rows.FieldDefs["cena"].Visible = true;
    Show(false);
    const QString all = Shown("towar");
    const std::tuple<const char *, const char *, QString> cases[] = {
        {"towar", "RURA", "Rura 20|Rura 40"},
        {"towar", "0%", "Śruba 50%"},
        {"towar", "2-0", "Rura 20"},
        {"towar", "' OR 1", ""},
        {"stan", "zgo", "Blacha|Śruba 50%"},
        {"blokada", "t", "Rura 20"},
        {"blokada", "nie", "Blacha|Śruba 50%|Rura 40"},
        {"jm", "kilo", "Blacha"},
        {"jm", "tona", ""},
        {"b_ilosc", "20", "Blacha"},
        {"b_ilosc", ">= 20", "Blacha|Śruba 50%"},
        {"b_ilosc", "5..10,5", "Rura 20|Rura 40"},
        {"b_ilosc", "dużo", all},
        {"kiedy", "2026-03-02", "Blacha|Śruba 50%"},
        {"kiedy", ">2026-03-02", "Rura 40"},
        {"kiedy", "02.03.", "Blacha|Śruba 50%"},
        {"j_ilosc", "br", "Rura 40"},
        {"cena", "12,35", "Rura 20|Blacha"},
        {"cena", "12.3456", "Rura 20"},
    };
    for (const auto &[field, typed, shown] : cases) {
        Key(Qt::Key_F, Qt::ControlModifier | Qt::ShiftModifier);
        for (int column = 0; column < Grid.ColumnIndexOfField(field); ++column)
            Key(Qt::Key_Tab);
        Enter(typed);
        EXPECT_EQ(Shown("towar"), shown) << field << typed;
        EXPECT_TRUE(Grid.hasFocus());
        Key(Qt::Key_F, Qt::ControlModifier | Qt::ShiftModifier);
        Key(Qt::Key_Escape);
        EXPECT_EQ(Shown("towar"), all);
    }

    Grid.HeaderFilter().Apply(*Rows["stan"], {QVariantList{1}, "zgodna"});
    Grid.EditFilterRow();
    Enter("ru");
    TTestUser::TakePicture(Grid);
    EXPECT_EQ(Shown("towar"), "Śruba 50%");
    EXPECT_EQ(Grid.FilterRowText(), "Towar: ru");
    Grid.EditFilterRow();
    TTestUser::Type(Grid, "śr");
    EXPECT_TRUE(EndSearches(Grid)) << "a command has used it";
    TTestUser::Type(Grid, "bl");
    EXPECT_EQ(Grid.FilterRowText(), "Towar: bl");
    Grid.SetOption(dgFilterRow, false);
    EXPECT_EQ(Shown("towar"), "Blacha|Śruba 50%");
}

TEST_F(GridColumns, TheFilterRowShowsWhatComesLater)
{
    Rows.FieldDefs["cena"].Visible = true;
    Show(false);
    Grid.EditFilterRow();
    for (int column = 0; column < Grid.ColumnIndexOfField("cena"); ++column)
        Key(Qt::Key_Tab);
    Enter("12,35");
    ASSERT_EQ(Shown("towar"), "Rura 20|Blacha");
    TClientDataSet others;
    CreateDataSetField<TStringField>(&others, "towar");
    CreateDataSetField<TFloatField>(&others, "cena");
    others.CreateDataSet();
    Add(others, "towar;cena", {"Rura 60", 12.3461});
    Add(others, "towar;cena", {"Rura 80", 12.36});
    Rows.AppendRows(others);
    EXPECT_SOON(Shown("towar") == "Rura 20|Blacha|Rura 60");
}

TEST_F(GridColumns, GroupsEndWithTheirSums)
{
    Rows.FieldDefs["j_ilosc"].SummaryOptions.GroupFooterKind = jskMax;
    Rows.FieldDefs["j_ilosc"].SummaryOptions.GroupFooterFormat = "do 0";
    Show(false);
    Grid.SetGroups({"grupa"});
    Grid.Switches().SetText("GroupFooters=1;ExpandGroups=1;Navigator=1");
    TTestUser::TakePicture(Grid);
    EXPECT_EQ(Shown("towar"),
              "Grupa: Stal (3)|Rura 20|Blacha|Rura 40|Razem Stal|Grupa: Złącza (1)|Śruba 50%|Razem Złącza");
    EXPECT_EQ(Shown("b_ilosc"), "|10|20|5|35||30|30");
    EXPECT_EQ(Shown("j_ilosc"), "28|8|20|0|do 20|35|35|do 35");
    EXPECT_EQ(Grid.RowsToExport().Lines[4].Texts[5], "35");
    Grid.SelectAll();
    EXPECT_EQ(Grid.SelectedRows().size(), 4) << "a footer stands for no rows";

    Grid.Model()->SetOpen(Cell(0, "towar"), false);
    Grid.SortAgent().SortByField("towar");
    EXPECT_EQ(Shown("b_ilosc"), "35||30|30") << "what is closed stays so, and its heading has the sum";
    Grid.SetGroups({"grupa", "stan"});
    EXPECT_EQ(Shown("towar"), "Grupa: Stal (3)|Grupa: Złącza (1)|Stan: zgodna (1)|Śruba 50%|Razem zgodna|Razem Złącza");
    Grid.Switches().SetText({});
    EXPECT_EQ(Shown("b_ilosc"), "35|30") << "as the program has it";
}

TEST_F(GridColumns, TypingFindsWhatPeopleRead)
{
    Show(false);
    const std::tuple<QString, QString, QString> cases[] = {{"blokada", "t", "Rura 20"},   {"stan", "zg", "Blacha"},
                                                           {"jm", "met", "Rura 20"},      {"j_ilosc", "9", "Blacha"},
                                                           {"kiedy", "2.3.26", "Blacha"}, {"towar", "ś", "Śruba 50%"}};
    for (const auto &[column, typed, goods] : cases) {
        Grid.SortAgent().SortByField(column);
        Rows.Last();
        TTestUser::Type(Grid, typed);
        EXPECT_EQ(Rows["towar"]->AsString(), goods) << qPrintable(column);
        Key(Qt::Key_Escape);
    }
}

/// Another user may have saved the arrangement, or an older version of the program.
TEST_F(GridColumns, NobodyGroupsByWhatIsGoneOrNotForHim)
{
    Rows.FieldDefs["b_ilosc"].ExtOptions.NeverVisible = true;
    Show(false);
    Grid.SetGroups({"dawna", "b_ilosc", "grupa"});
    EXPECT_EQ(Shown("towar"), "Grupa: Stal (3)|Rura 20|Blacha|Rura 40|Grupa: Złącza (1)") << "his row stays in sight";
    Grid.SetGroups({"b_ilosc"});
    EXPECT_EQ(Shown("towar"), "Rura 20|Blacha|Śruba 50%|Rura 40");
}

TEST_F(GridColumns, AHeadingStaysCurrentWhileGroupsAboveItOpenAndClose)
{
    Show(false);
    Grid.SetGroups({"grupa"});
    Grid.Model()->SetOpenLevels(0);
    Grid.setCurrentIndex(Cell(1, "towar"));
    for (const int levels : {1, 0}) {
        Grid.Model()->SetOpenLevels(levels);
        EXPECT_EQ(Grid.currentIndex().data().toString(), "Grupa: Złącza (1)");
    }
    Rows.First();
    EXPECT_EQ(Grid.currentIndex().data().toString(), "Rura 20") << "its group opens";
}

/// The same command once more is for the row, and not for all that are there.
TEST_F(GridColumns, WhatMovesARowIntoAClosedGroupDoesNotChooseTheGroup)
{
    Show(false);
    Grid.SetGroups({"grupa"});
    Grid.Model()->SetOpenLevels(0);
    Rows.Last();
    ASSERT_EQ(Shown("towar"), "Grupa: Stal (3)|Rura 20|Blacha|Rura 40|Grupa: Złącza (1)");
    Rows.Edit();
    Rows["grupa"]->SetValue("Złącza");
    Rows.Post();
    EXPECT_EQ(Grid.currentIndex().data().toString(), "Rura 40");
    EXPECT_EQ(Grid.SelectedCount(), 1);
}

TEST_F(GridColumns, ColumnsRefuseWhatTheirOptionsForbid)
{
    TFieldDefsOptions &options = Rows.FieldDefs["towar"].ExtOptions;
    options.Sorting = options.IncSearch = options.Moving = options.Focusing = false;
    Grid.SortWhenTitleClick = true;
    Show(false);
    QWidget &titles = *Grid.horizontalHeader()->viewport();
    QTest::mouseClick(&titles, Qt::LeftButton, {}, {30, 5});
    EXPECT_EQ(Grid.SortAgent().GetSortField(), "");
    QTest::mousePress(&titles, Qt::LeftButton, {}, {30, 5});
    for (const int x : {100, 300})
        QTest::mouseMove(&titles, {x, 5});
    QTest::mouseRelease(&titles, Qt::LeftButton, {}, {300, 5});
    QTest::qWait(0);
    EXPECT_EQ(Rows["towar"]->Index(), 0);
    Grid.SearchText("z");
    EXPECT_EQ(Rows["grupa"]->AsString(), "Złącza") << "the next column of texts is searched";

    Grid.SetOption(dgEditing, true);
    Grid.FocusFieldColumn("grupa");
    Key(Qt::Key_Left);
    EXPECT_EQ(Grid.GetCurrentFieldName(), "grupa");
}
