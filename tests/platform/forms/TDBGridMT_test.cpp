#include "platform/forms/TDBGridMT.h"

#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TTitleHeader.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QVariantList>
#include <QtTest/QTest>

namespace {

struct TPositions : TClientDataSet
{
    TPositions(int columns = 0)
    {
        const std::pair<TField *, const char *> fields[] = {
            {new TStringField, "towar"}, {new TFMTBCDField, "ilosc"}, {new TDateField, "termin"}};
        for (const auto &[field, name] : fields)
            Add(field, name);
        for (int i = 0; i < columns; ++i)
            Add(new TIntegerField, QString("k%1").arg(i));
        CreateDataSet();
        for (const char *name : {"Rura", "Blacha", "Kątownik", "Śruba"}) {
            Append();
            SetFieldValues("towar;ilosc", QVariantList{name, RecordCount()});
            Post();
        }
        First();
    }
    void Add(TField *field, const QString &name)
    {
        field->SetFieldName(name);
        field->SetDataSet(this);
    }
    QString Column(const QString &name) const
    {
        QStringList texts;
        for (int row = 0; row < RecordCount(); ++row)
            texts += DisplayTextAt(row, FieldByName(name));
        return texts.join(' ');
    }
};

struct TSheet
{
    explicit TSheet(int columns = 0) : Rows(columns)
    {
        Grid.SetOption(dgEditing, true);
        Grid.SetOption(dgConfirmDelete, false);
        Grid.SetDataSource(&Source);
        Grid.resize(600, 300);
        TTestUser::TurnTo(Grid);
    }
    void Edit(const QString &field, const QString &text)
    {
        Grid.FocusFieldColumn(field);
        TTestUser::Key(Grid, Qt::Key_F2);
        if (auto *const line = qobject_cast<QLineEdit *>(Grid.focusWidget()))
            line->selectAll();
        TTestUser::Type(Grid, text);
        TTestUser::Key(Grid, Qt::Key_Return);
        QTest::qWait(0);
    }

    TPositions Rows;
    TDataSource Source{nullptr, &Rows};
    TDBGridMT Grid;
};

} // namespace

TEST(TDBGridMT, CellsAreEditedLikeFieldsOfForms)
{
    TSheet sheet;
    sheet.Edit("ilosc", "12,5");
    EXPECT_EQ(sheet.Rows["ilosc"]->AsDecimal(), TDecimal::FromUnits(125, 1));
    EXPECT_EQ(sheet.Rows.State(), dsEdit);

    // A text that is no number stays where it is, and nothing is lost.
    sheet.Edit("ilosc", "dwa");
    EXPECT_EQ(sheet.Rows["ilosc"]->AsDecimal(), TDecimal::FromUnits(125, 1));
    ASSERT_TRUE(qobject_cast<QLineEdit *>(sheet.Grid.focusWidget()));
    TTestUser::Key(sheet.Grid, Qt::Key_Escape);

    // Messages call it as its title does.
    sheet.Grid.SetColumns({Field("towar"), Field("ilosc", "Kwoty w PLN|Netto")});
    try {
        sheet.Rows["ilosc"]->SetText("dwa");
        ADD_FAILURE();
    } catch (const EDatabaseError &error) {
        EXPECT_TRUE(error.Message().contains("\"Kwoty w PLN Netto\"")) << qPrintable(error.Message());
    }
    sheet.Grid.SetColumns({});

    // Leaving the row posts it.
    TTestUser::Key(sheet.Grid, Qt::Key_Down);
    EXPECT_EQ(sheet.Rows.State(), dsBrowse);
    EXPECT_EQ(sheet.Rows["towar"]->AsString(), "Blacha");

    // Behind the last row another one begins; one without contents goes again.
    sheet.Rows.Last();
    TTestUser::Key(sheet.Grid, Qt::Key_Down);
    EXPECT_EQ(sheet.Rows.RecordCount(), 5);
    TTestUser::Key(sheet.Grid, Qt::Key_Up);
    EXPECT_EQ(sheet.Rows.RecordCount(), 4);
    EXPECT_EQ(sheet.Rows["towar"]->AsString(), "Śruba");
}

TEST(TDBGridMT, AnEmptyTableTakesWhatIsTypedAtOnce)
{
    for (const bool takesMore : {false, true}) {
        TSheet sheet;
        sheet.Rows.EmptyDataSet();
        sheet.Grid.DisableDownKeyAppend = !takesMore;
        TTestUser::Type(sheet.Grid, "Kołek");
        TTestUser::Key(sheet.Grid, Qt::Key_Return);
        EXPECT_EQ(sheet.Rows.Column("towar"), takesMore ? "Kołek" : "");
    }
}

TEST(TDBGridMT, WhoseRowIsDeletedWhileHeTypesGoesOnInTheNext)
{
    TSheet sheet;
    sheet.Grid.FocusFieldColumn("ilosc");
    TTestUser::Type(sheet.Grid, "7");
    sheet.Rows.Delete(); // by a command, or by somebody else
    sheet.Grid.setFocus();
    QTest::qWait(0);
    sheet.Grid.FocusFieldColumn("ilosc");
    TTestUser::Type(sheet.Grid, "3");
    TTestUser::Key(sheet.Grid, Qt::Key_Return);
    EXPECT_EQ(sheet.Rows.Column("ilosc"), "3 3 4");
}

TEST(TDBGridMT, ARowCutByTheEdgeIsTheOneThatIsClicked)
{
    for (const Qt::MouseButton button : {Qt::LeftButton, Qt::RightButton}) {
        TSheet sheet;
        for (int i = 0; i < 30; ++i) {
            sheet.Rows.Append();
            sheet.Rows["towar"]->SetValue(QString::number(i));
            sheet.Rows.Post();
        }
        sheet.Rows.First();
        const int bottom = sheet.Grid.viewport()->height() - 1;
        const QModelIndex row = sheet.Grid.indexAt({10, bottom});
        ASSERT_GT(sheet.Grid.visualRect(row).bottom(), bottom) << "it is cut";
        QTest::mouseClick(sheet.Grid.viewport(), button, {}, {10, bottom});
        EXPECT_EQ(sheet.Rows["towar"]->AsString(), row.data());
        EXPECT_EQ(sheet.Grid.selectionModel()->selectedRows(), QModelIndexList{row.siblingAtColumn(0)});
    }
}

TEST(TDBGridMT, ARowThatMovesWhenItIsLeftTakesNobodyElsesPlace)
{
    TSheet sheet;
    sheet.Rows.SetIndexFieldNames("towar"); // Blacha Kątownik Rura Śruba
    sheet.Rows.First();
    sheet.Rows.Edit();
    sheet.Rows["towar"]->SetValue("Zawór");
    sheet.Grid.setCurrentIndex(sheet.Grid.model()->index(2, 0));
    EXPECT_EQ(sheet.Rows["towar"]->AsString(), "Rura");
    EXPECT_EQ(sheet.Grid.currentIndex().data(), "Rura");
    EXPECT_EQ(sheet.Rows.Column("towar"), "Kątownik Rura Śruba Zawór");
}

TEST(TDBGridMT, SelectedRowsStaySelectedWhereverTheyGo)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    sheet.Grid.AllowDelete = true;
    TTestUser::Key(sheet.Grid, Qt::Key_Down, Qt::ShiftModifier);
    const QStringList two = sheet.Grid.SelectedRows();
    EXPECT_EQ(two.size(), 2);
    sheet.Rows.SetIndexFieldNames("towar");
    EXPECT_EQ(QSet(two.begin(), two.end()), [&] {
        const QStringList now = sheet.Grid.SelectedRows();
        return QSet(now.begin(), now.end());
    }());
    TTestUser::Key(sheet.Grid, Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(sheet.Rows.Column("towar"), "Kątownik Śruba");
}

/// Who clicks below the rows to get the keyboard back goes on with the row that he sees marked.
TEST(TDBGridMT, AClickBelowTheRowsLeavesTheCurrentOneMarked)
{
    TSheet sheet;
    sheet.Rows.SetRecNo(2);
    for (const Qt::MouseButton button : {Qt::LeftButton, Qt::RightButton})
        QTest::mouseClick(sheet.Grid.viewport(), button, {}, {10, sheet.Grid.viewport()->height() - 5});
    EXPECT_EQ(sheet.Grid.SelectedPlaces(), QList<int>{1});
}

TEST(TDBGridMT, ARowIsMarkedAlsoForAHandThatStillHoldsCtrl)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    QTest::keyPress(sheet.Grid.windowHandle(), Qt::Key_Control, Qt::ControlModifier);
    sheet.Grid.BeginRow();
    EXPECT_EQ(sheet.Grid.SelectedPlaces(), QList<int>{0});
    QTest::keyRelease(sheet.Grid.windowHandle(), Qt::Key_Control);
}

TEST(TDBGridMT, ARowThatIsLeftMovesNoOtherUnderAClick)
{
    TSheet sheet;
    sheet.Rows.SetIndexFieldNames("towar"); // Blacha Kątownik Rura Śruba
    sheet.Rows.Last();
    sheet.Rows.Edit();
    sheet.Rows["towar"]->SetValue("Anoda");
    QTest::mouseClick(sheet.Grid.viewport(), Qt::LeftButton, {},
                      sheet.Grid.visualRect(sheet.Grid.Model()->index(1, 0)).center());
    EXPECT_EQ(sheet.Rows.Column("towar"), "Anoda Blacha Kątownik Rura");
    EXPECT_EQ(sheet.Rows["towar"]->AsString(), "Kątownik");
    EXPECT_EQ(sheet.Grid.SelectedPlaces(), QList<int>{2});
}

TEST(TDBGridMT, TickedRowsAreDeletedWhereverTheCursorStands)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    sheet.Grid.AllowDelete = true;
    sheet.Grid.Model()->IsChecked = [&](int row) { return sheet.Rows.ValueAt(row, sheet.Rows["towar"]) != "Śruba"; };
    sheet.Rows.Last();
    TTestUser::Key(sheet.Grid, Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(sheet.Rows.Column("towar"), "Śruba");
}

/// However the current row was reached: a selection begins there, and nothing else is left selected.
TEST(TDBGridMT, ASelectionBeginsAtTheCurrentRow)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    const auto selected = [&] { return sheet.Grid.SelectedPlaces(); };
    QTest::mouseClick(sheet.Grid.viewport(), Qt::LeftButton, {}, {10, sheet.Grid.rowHeight(0) / 2});
    sheet.Rows.SetRecNo(3); // as a search does
    TTestUser::Key(sheet.Grid, Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(selected(), (QList<int>{2, 3}));
    sheet.Rows.SetRecNo(2);
    EXPECT_EQ(selected(), QList<int>{1});

    TTestUser::Key(sheet.Grid, Qt::Key_End, Qt::ShiftModifier);
    EXPECT_EQ(selected(), (QList<int>{1, 2, 3}));
    for (const auto &[key, modifiers, row] : {std::tuple(Qt::Key_Home, Qt::KeyboardModifiers(), 0),
                                              {Qt::Key_End, Qt::ControlModifier, 3},
                                              {Qt::Key_Home, Qt::ControlModifier, 0}}) {
        TTestUser::Key(sheet.Grid, key, modifiers);
        EXPECT_EQ(selected(), QList<int>{row});
        TTestUser::Key(sheet.Grid, row ? Qt::Key_Up : Qt::Key_Down, Qt::ShiftModifier);
        EXPECT_EQ(selected().size(), 2);
    }
}

/// What is blue, what is current and what opens is one row.
TEST(TDBGridMT, WhoTakesARowBackStandsOnOneThatIsSelected)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    const auto click = [&](int row, Qt::KeyboardModifiers modifiers) {
        QTest::mouseClick(sheet.Grid.viewport(), Qt::LeftButton, modifiers,
                          sheet.Grid.visualRect(sheet.Grid.Model()->index(row, 0)).center());
    };
    click(0, {});
    click(2, Qt::ControlModifier);
    click(2, Qt::ControlModifier);
    EXPECT_EQ(sheet.Grid.SelectedPlaces(), QList<int>{0});
    EXPECT_EQ(sheet.Rows.RecNo(), 1);
    click(0, Qt::ControlModifier);
    EXPECT_EQ(sheet.Grid.SelectedPlaces(), QList<int>{0}) << "the last one stays";
}

TEST(TDBGridMT, WhoTicksAllRowsMayPressSpaceOnceTooOften)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    sheet.Grid.SetIndicators(inCheck);
    QSet<int> ticked;
    sheet.Grid.Model()->IsChecked = [&](int row) { return ticked.contains(row); };
    sheet.Grid.Model()->SetChecked = [&](int row, bool on) { on ? void(ticked += row) : void(ticked -= row); };
    for (int i = 0; i <= sheet.Rows.RecordCount(); ++i)
        TTestUser::Key(sheet.Grid, Qt::Key_Space);
    EXPECT_EQ(ticked.size(), sheet.Rows.RecordCount());
    QTest::qWait(1100);
    TTestUser::Key(sheet.Grid, Qt::Key_Space);
    EXPECT_EQ(ticked.size(), sheet.Rows.RecordCount() - 1) << "now he means it";
}

TEST(TDBGridMT, SpaceTicksAllSelectedRowsAndTheMenusButtonNone)
{
    TSheet sheet;
    sheet.Grid.SetOption(dgEditing, false);
    sheet.Grid.SetIndicators(inCheck);
    QSet<int> ticked;
    sheet.Grid.Model()->IsChecked = [&](int row) { return ticked.contains(row); };
    sheet.Grid.Model()->SetChecked = [&](int, bool on) { // the current row, as shells do
        on ? void(ticked += sheet.Rows.RecNo() - 1) : void(ticked -= sheet.Rows.RecNo() - 1);
    };
    for (int i = 0; i < 2; ++i)
        TTestUser::Key(sheet.Grid, Qt::Key_Down, Qt::ShiftModifier);
    TTestUser::Key(sheet.Grid, Qt::Key_Space);
    EXPECT_EQ(ticked, (QSet<int>{0, 1, 2}));
    auto *const marks = sheet.Grid.findChild<TIndicatorEdge *>();
    const int titles = sheet.Grid.viewport()->y() - marks->y();
    QTest::mouseClick(marks, Qt::RightButton, {}, {marks->width() / 2, titles + 5});
    EXPECT_EQ(ticked, (QSet<int>{0, 1, 2}));
    EXPECT_EQ(sheet.Grid.SelectedPlaces(), (QList<int>{0, 1, 2}));

    // Who can't leave a row has not meant it when he clicks at another one.
    ticked = {};
    const auto refusal = QObject::connect(&sheet.Rows, &TDataSet::BeforePost, [] { throw EAbort(); });
    sheet.Rows.Edit();
    sheet.Rows["towar"]->SetValue("?");
    const auto tickSecond = [&] {
        QTest::mouseClick(marks, Qt::LeftButton, {}, {marks->width() / 2, titles + 3 * sheet.Grid.rowHeight(0) / 2});
    };
    tickSecond();
    EXPECT_EQ(ticked, QSet<int>());
    QObject::disconnect(refusal);
    QTest::qWait(0);
    tickSecond();
    EXPECT_EQ(ticked, QSet{1});
}

TEST(TDBGridMT, ATableOfAFormThatOnlyShowsItsRowsDeletesNone)
{
    for (const bool readOnly : {true, false}) {
        TPositions rows;
        TDataSource source{nullptr, &rows};
        TFormElement table = Grid(&source, {Field("towar")});
        table.P.ReadOnly = readOnly;
        TFormView view{Form{table}};
        auto &grid = *view.findChild<TDBGridMT *>();
        grid.SetOption(dgConfirmDelete, false);
        TTestUser::TurnTo(view);
        TTestUser::Key(grid, Qt::Key_Delete, Qt::ControlModifier);
        EXPECT_EQ(rows.RecordCount(), readOnly ? 4 : 3);
    }
}

TEST(TDBGridMT, ARowFoundFarAwayStandsAmongItsNeighbours)
{
    TSheet sheet;
    for (int i = 0; i < 200; ++i) {
        sheet.Rows.Append();
        sheet.Rows["towar"]->SetValue(QString("Profil %1").arg(i));
        sheet.Rows.Post();
    }
    sheet.Rows.First();
    sheet.Rows.SetRecNo(100);
    for (const int near : {97, 102})
        EXPECT_TRUE(sheet.Grid.viewport()->rect().contains(sheet.Grid.visualRect(sheet.Grid.Model()->index(near, 0))));
}

TEST(TDBGridMT, AClickOnARowLeavesTheColumnsWhereTheyAre)
{
    TSheet sheet(20);
    sheet.Grid.SetOption(dgEditing, false);
    QWidget &cells = *sheet.Grid.viewport();
    QTest::mouseClick(&cells, Qt::LeftButton, {}, {cells.width() - 3, 3 * sheet.Grid.rowHeight(0) / 2});
    EXPECT_EQ(sheet.Rows.RecNo(), 2);
    EXPECT_EQ(sheet.Grid.horizontalScrollBar()->value(), 0);
}

TEST(TDBGridMT, ColumnsKeepWhatTheUserMadeOfThem)
{
    TSheet sheet;
    QHeaderView &titles = *sheet.Grid.horizontalHeader();
    const int before = sheet.Rows["towar"]->DisplayWidth();
    titles.resizeSection(0, 300);
    EXPECT_SOON(sheet.Rows["towar"]->DisplayWidth() != before);
    const int characters = sheet.Rows["towar"]->DisplayWidth();
    EXPECT_NEAR(characters * sheet.Grid.fontMetrics().horizontalAdvance('0'), 300, 20);
    titles.moveSection(0, 2);
    QTest::qWait(0);
    EXPECT_EQ(sheet.Rows["towar"]->Index(), 2);
    EXPECT_EQ(sheet.Grid.model()->headerData(2, Qt::Horizontal), "towar");
    EXPECT_EQ(titles.visualIndex(2), 2) << "and takes no other along";
    sheet.Rows["ilosc"]->SetVisible(false);
    EXPECT_EQ(titles.count(), 2);
}

TEST(TDBGridMT, TitlesStandBelowTheirGroups)
{
    const struct
    {
        QStringList Captions;
        QList<int> Levels;
    } cases[] = {
        {{"A|B|x", "A|B|y", "A|C|z"}, {2, 2, 2}},
        {{"A|x", "B|y", "sam"}, {1, 1, 0}},
        {{"A|K|1", "K|2", "K|K|3"}, {2, 1, 2}}, // the same word on several levels
        {{"|x", "a||b", ""}, {0, 1, 0}},
    };
    for (const auto &one : cases) {
        TSheet sheet;
        for (int i = 0; i < one.Captions.size(); ++i)
            sheet.Rows.Fields()[i]->SetDisplayLabel(one.Captions[i]);
        const auto &titles = static_cast<const TTitleHeader &>(*sheet.Grid.horizontalHeader());
        const int line = titles.fontMetrics().height() + titles.fontMetrics().height() / 3;
        for (int i = 0; i < one.Levels.size(); ++i)
            EXPECT_EQ(titles.TitleRect(i).top(), one.Levels[i] * line) << one.Captions[i].toStdString();
    }
}

TEST(TDBGridMT, IsPaintedWhileItsRowsAreReadAnew)
{
    TSheet sheet;
    sheet.Rows["towar"]->SetDisplayLabel("Towar");
    sheet.Rows.DisableControls();
    sheet.Rows.Close();
    sheet.Rows.ClearFields();
    EXPECT_FALSE(sheet.Grid.grab().isNull());
    EXPECT_EQ(sheet.Grid.model()->headerData(0, Qt::Horizontal), "Towar");
    sheet.Rows.EnableControls();
    EXPECT_EQ(sheet.Grid.model()->columnCount(), 0);
}

TEST(TDBGridMT, ThreeHundredColumnsAreNoBurden)
{
    const std::clock_t start = std::clock(); // processor time: other programs may be busy
    TSheet sheet(300);
    for (int i = 0; i < 50; ++i)
        TTestUser::Key(sheet.Grid, Qt::Key_Right);
    sheet.Grid.grab();
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 2);
}

TEST(TDBGridMT, WhoeverStandsInAColumnStaysThereWhenRowsAreReadAnew)
{
    TSheet sheet;
    sheet.Grid.FocusFieldColumn("ilosc");
    sheet.Rows.SetFilter("towar = 'Nit'");
    sheet.Rows.SetFiltered(true);
    EXPECT_TRUE(sheet.Rows.IsEmpty());
    sheet.Rows.SetFiltered(false);
    EXPECT_EQ(sheet.Grid.GetCurrentFieldName(), "ilosc");
}

TEST(TDBGridMT, AnOpenCellThatIsReadAnewLeavesTheKeyboardWithItsTable)
{
    TSheet sheet;
    sheet.Grid.FocusFieldColumn("ilosc");
    TTestUser::Key(sheet.Grid, Qt::Key_F2);
    ASSERT_TRUE(qobject_cast<QLineEdit *>(sheet.Grid.focusWidget()));
    sheet.Rows.SetFilter("towar = 'Nit'");
    sheet.Rows.SetFiltered(true);
    sheet.Rows.SetFiltered(false);
    EXPECT_TRUE(sheet.Grid.hasFocus());
    EXPECT_EQ(sheet.Grid.GetCurrentFieldName(), "ilosc");
}

TEST(TDBGridMT, WhoBeginsARowByMistakeComesBackToHisColumn)
{
    TSheet sheet;
    sheet.Rows.Last();
    sheet.Grid.FocusFieldColumn("ilosc");
    const QString last = sheet.Rows.Bookmark();
    TTestUser::Key(sheet.Grid, Qt::Key_Down);
    ASSERT_EQ(sheet.Rows.State(), dsInsert);
    TTestUser::Key(sheet.Grid, Qt::Key_Up);
    EXPECT_EQ(sheet.Rows.Bookmark(), last);
    EXPECT_EQ(sheet.Grid.GetCurrentFieldName(), "ilosc");
}

TEST(TDBGridMT, WhoMendsAValueBeforeTheRowIsFilledInGoesOnInIt)
{
    TSheet sheet;
    const auto type = [&](const char *text, Qt::Key way) {
        TTestUser::Type(sheet.Grid, text);
        TTestUser::Key(sheet.Grid, way);
    };
    sheet.Rows.Append();
    sheet.Grid.BeginRow();
    type("Nitt", Qt::Key_Tab);
    TTestUser::Key(sheet.Grid, Qt::Key_Backtab);
    type("Nit", Qt::Key_Return);
    type("12", Qt::Key_Return); // by Tab he goes along the row, and Enter ends it
    type("Zawór", Qt::Key_Tab);
    type("13", Qt::Key_Backtab);
    type("Zawias", Qt::Key_Return); // there is nothing left to fill in
    TTestUser::Key(sheet.Grid, Qt::Key_Up);
    TTestUser::Key(sheet.Grid, Qt::Key_Right);
    type("14", Qt::Key_Return);
    type("Drut", Qt::Key_Tab);
    EXPECT_EQ(sheet.Rows.Column("towar"), "Rura Blacha Kątownik Śruba Nit Zawias Drut");
    EXPECT_EQ(sheet.Rows.Column("ilosc"), "1 2 3 4 12 14 ");
}

TEST(TDBGridMT, FiguresBehindAMendedOneMendThoseBelowAndANameBeginsTheNextRow)
{
    TSheet sheet(1);
    sheet.Grid.SetColumns({Field("towar").Choose([] { return true; }, "Wybierz"), Field("ilosc"), Field("k0")});
    const auto type = [&](const char *text, Qt::Key way = Qt::Key_Return) {
        TTestUser::Type(sheet.Grid, text);
        TTestUser::Key(sheet.Grid, way);
    };
    const auto click = [&](int row) {
        QTest::mouseClick(sheet.Grid.viewport(), Qt::LeftButton, {},
                          sheet.Grid.visualRect(sheet.Grid.Model()->index(row, 1)).center());
    };
    sheet.Rows.Append();
    sheet.Grid.BeginRow();
    for (const char *const name : {"Nit", "Drut", "Lina"})
        type(name), type("12", Qt::Key_Down);
    click(4);
    type("15"), type("16");
    type("Hak"), type("9"); // and the next column, which no row has
    click(5);
    type("17"), type("18");
    EXPECT_EQ(sheet.Rows.Column("towar").trimmed(), "Rura Blacha Kątownik Śruba Nit Drut Lina Hak");
    EXPECT_EQ(sheet.Rows.Column("ilosc").trimmed(), "1 2 3 4 15 17 18 9");
    EXPECT_EQ(sheet.Rows.Column("k0").trimmed(), "");
}

TEST(TDBGridMT, TabGoesFromCellToCellAndBeginsANewRow)
{
    TSheet sheet;
    sheet.Rows["ilosc"]->SetReadOnly(true);
    const auto cell = [&] { return QString("%1 %2").arg(sheet.Rows.RecNo()).arg(sheet.Grid.GetCurrentFieldName()); };
    sheet.Rows.SetRecNo(3);
    sheet.Grid.FocusFieldColumn("towar");
    QStringList way;
    for (int i = 0; i < 4; ++i) {
        TTestUser::Key(sheet.Grid, Qt::Key_Tab);
        way += cell();
    }
    EXPECT_EQ(way.join(", "), "3 termin, 4 towar, 4 termin, 5 towar");
    sheet.Edit("towar", "Zawór");
    TTestUser::Key(sheet.Grid, Qt::Key_Backtab);
    TTestUser::Key(sheet.Grid, Qt::Key_Backtab);
    EXPECT_EQ(cell(), "5 towar") << "a figure typed next is for no other row";
    sheet.Rows.SetRecNo(4);
    TTestUser::Key(sheet.Grid, Qt::Key_Backtab);
    EXPECT_EQ(cell(), "3 termin");
    EXPECT_EQ(sheet.Rows.Column("towar"), "Rura Blacha Kątownik Śruba Zawór");

    // Whoever types goes on typing.
    sheet.Rows.Last();
    sheet.Grid.FocusFieldColumn("termin");
    for (const char *const text : {"2026-12-26", "Nit", "2026-12-27"}) {
        if (!qobject_cast<QLineEdit *>(sheet.Grid.focusWidget()))
            TTestUser::Key(sheet.Grid, Qt::Key_F2);
        TTestUser::Type(sheet.Grid, text);
        TTestUser::Key(sheet.Grid, Qt::Key_Tab);
    }
    EXPECT_EQ(cell(), "7 towar");
    EXPECT_EQ(sheet.Rows.Column("termin"), "    26.12.2026 27.12.2026 ");

    // Behind a row that is still empty the window's next field follows.
    QWidget window;
    auto *const column = new QVBoxLayout(&window);
    auto *const next = new QLineEdit;
    column->addWidget(&sheet.Grid);
    column->addWidget(next);
    TTestUser::TurnTo(window);
    sheet.Grid.setFocus();
    TTestUser::Key(sheet.Grid, Qt::Key_Tab);
    EXPECT_EQ(cell(), "7 termin");
    TTestUser::Key(sheet.Grid, Qt::Key_Tab);
    EXPECT_TRUE(next->hasFocus());
    sheet.Rows.EmptyDataSet();
    sheet.Grid.setFocus();
    TTestUser::Key(sheet.Grid, Qt::Key_Tab);
    EXPECT_TRUE(next->hasFocus()) << "nor does a table without rows keep anybody";
    sheet.Grid.setParent(nullptr);
}

TEST(TDBGridMT, EnterConfirmsACellAndNeverTheWindow)
{
    TPositions rows; // only their quantities are typed
    rows["towar"]->SetReadOnly(true);
    rows["termin"]->SetReadOnly(true);
    TDataSource source(nullptr, &rows);
    QDialog window;
    auto *const column = new QVBoxLayout(&window);
    auto *const grid = new TDBGridMT;
    auto *const ok = new QPushButton("OK");
    column->addWidget(grid);
    column->addWidget(ok);
    ok->setDefault(true);
    grid->SetOption(dgEditing, true);
    grid->DisableDownKeyAppend = true;
    grid->SetDataSource(&source);
    TTestUser::TurnTo(window);
    grid->setFocus();
    for (const char *const pieces : {"150", "20", "", "7"}) {
        TTestUser::Type(window, pieces);
        TTestUser::Key(window, Qt::Key_Return);
    }
    EXPECT_EQ(rows.Column("ilosc"), "150 20 3 7");
    EXPECT_TRUE(window.isVisible());
    EXPECT_FALSE(ok->hasFocus()) << "he may go back up";
    TTestUser::Key(window, Qt::Key_Return);
    EXPECT_TRUE(ok->hasFocus());
}

TEST(TDBGridMT, AnotherRowFollowsTheOneJustTyped)
{
    for (const char *const groups : {"", "termin"}) {
        TSheet sheet;
        sheet.Rows.SetIndexFieldNames("towar"); // Blacha Kątownik Rura Śruba
        sheet.Grid.Model()->SetGroups(QString(groups).split(u' ', Qt::SkipEmptyParts));
        sheet.Rows.Append();
        sheet.Grid.FocusFieldColumn("towar");
        for (const char *const name : {"Bednarka", "Drut"}) {
            TTestUser::Type(sheet.Grid, name);
            TTestUser::Key(sheet.Grid, Qt::Key_Return);
            sheet.Rows.Post(); // as a program may that works something out
            TTestUser::Key(sheet.Grid, Qt::Key_Down);
            sheet.Grid.FocusFieldColumn("towar");
        }
        EXPECT_EQ(sheet.Rows.Column("towar").simplified(), "Blacha Kątownik Rura Śruba Bednarka Drut") << groups;
        EXPECT_EQ(sheet.Rows.State(), dsInsert) << groups;
    }
}
