#include "framework/grids/TGridList.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/grids/RowsClipboard.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/grids/TERadioChoiceDB.h"
#include "framework/grids/TESortDB.h"
#include "framework/grids/TGridSearch.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TTitleHeader.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"

#include <QScrollBar>
#include <QVariantList>
#include <QtTest/QTest>

namespace {

/// The goods of the sample company as a list window shows them.
class TGridListTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Connection.SetParams(TTestServer::Instance().Params());
        Connection.Open();
        SqlWork->SetConnection(&Connection);
        Goods = SqlWork->OpenClientDataSet("SELECT t.GUID, t.symbol, t.Nazwa, j.Nazwa AS jm, t.cenaewid, t.cenazkpnet, "
                                           "t.cena_minimalna, t.vat, t.waga, DATE('2026-12-01') AS dzien "
                                           "FROM TowrNg t LEFT JOIN Jednostki j ON j.idn = t.jednostka");
        const std::tuple<const char *, const char *, const char *> labels[] = {
            {"symbol", "Towar|Symbol", ""},
            {"Nazwa", "Towar|Nazwa", ""},
            {"jm", "J.m.", ""},
            {"cenaewid", "Cena|Netto|Ewidencyjna", "#,##0.00"},
            {"cenazkpnet", "Cena|Netto|Zakupu", "#,##0.00"},
            {"cena_minimalna", "Cena|Minimalna", "#,##0.00"},
            {"vat", "VAT %", ""},
            {"waga", "Waga jednostkowa (kg)", "#,##0.000"},
        };
        for (const auto &[name, label, format] : labels) {
            Goods->FieldByName(name)->SetDisplayLabel(label);
            Goods->FieldByName(name)->SetDisplayFormat(format);
        }
        Goods->FieldByName("GUID")->SetVisible(false);
        Sum = CreateAggregateField(Goods.get(), "SUMcena", "Razem", "Sum(cenaewid)");
        Goods->SetAggregatesActive(true);
        Source.SetDataSet(Goods.get());
        Grid.SetDataSource(&Source);
    }
    void TearDown() override { SqlWork->SetConnection(nullptr); }

    void Picture(const char *name)
    {
        if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
            Grid.grab().save(folder + "/" + name + ".png");
    }

    TSQLConnection Connection;
    std::unique_ptr<TClientDataSet> Goods;
    TDataSource Source;
    TField *Sum = nullptr;
    TGridList Grid;
};

} // namespace

TEST_F(TGridListTest, LooksLikeAList)
{
    QSet<int> checked{2, 3, 5};
    Grid.Model()->IsChecked = [&](int row) { return checked.contains(row); };
    Grid.SetIndicators(inOrdinal | inRowMarker | inCheck);
    Grid.SetFooterRowCount(1);
    Grid.OnAggregateField = [&](TField *column) { return column->FieldName() == "cenaewid" ? Sum : nullptr; };
    Grid.SortWhenTitleClick = true;
    Grid.resize(1100, 500);
    Grid.show();
    TTestUser::TurnTo(Grid);
    Grid.SortAgent().SortByField("Nazwa");
    Picture("grid");
    TTestUser::Type(Grid, "rur");
    Picture("grid_search");
    QFont large = Grid.font();
    large.setPointSizeF(large.pointSizeF() * 2);
    Grid.setFont(large);
    Grid.resize(1900, 900);
    Picture("grid_large");
}

TEST_F(TGridListTest, LettersLookForNamesHoweverItIsSorted)
{
    Grid.resize(1100, 500);
    Grid.show();
    TTestUser::TurnTo(Grid);
    for (const auto &[sorted, sought] : {std::pair("cenaewid", "symbol"), {"dzien", "symbol"}, {"dzien", "Nazwa"}}) {
        Grid.SortAgent().SortByField(sorted);
        Goods->Last();
        const QString last = (*Goods)[sought]->AsString();
        Goods->First();
        TTestUser::Type(Grid, last);
        EXPECT_EQ((*Goods)[sought]->AsString(), last) << sorted;
        Grid.Search().End();
    }
}

TEST_F(TGridListTest, WhoChoosesFindsNamesBehindTheSymbol)
{
    Goods->Last();
    const QString last = (*Goods)["Nazwa"]->AsString();
    Goods->First();
    QDialog choice;
    (new QHBoxLayout(&choice))->addWidget(&Grid);
    TTestUser user;
    user.Expect([&](QDialog &dialog) {
        TTestUser::Type(Grid, last); // begins no symbol
        TTestUser::Press(dialog, "OK");
    });
    auto *const button = new QPushButton("OK", &choice);
    QObject::connect(button, &QPushButton::clicked, &choice, &QDialog::accept);
    choice.exec();
    EXPECT_EQ((*Goods)["Nazwa"]->AsString(), last);
    Grid.setParent(nullptr);
}

TEST_F(TGridListTest, KeysMeanAllRowsAlsoWhileTheyAreRead)
{
    Goods->SetIndexFieldNames("symbol");
    Goods->Last();
    const QString last = (*Goods)["symbol"]->AsString();
    const int count = Goods->RecordCount();
    const auto readAgain = [&] {
        Goods->Close();
        Goods->SetFirstRows(Goods->CommandText() + " WHERE t.symbol < 'BM'", "GUID");
        Goods->Open();
        ASSERT_FALSE(Goods->IsComplete());
    };
    TTestUser::TurnTo(Grid);
    readAgain();
    TTestUser::Key(Grid, Qt::Key_End);
    EXPECT_EQ((*Goods)["symbol"]->AsString(), last);
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_PageDown}) {
        readAgain();
        for (int place = 0, shown = Goods->CountSoFar(); place < shown; ++place)
            TTestUser::Key(Grid, key);
        EXPECT_TRUE(Goods->IsComplete());
    }
    Grid.setSelectionMode(QAbstractItemView::ExtendedSelection);
    readAgain();
    TTestUser::Key(Grid, Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(Grid.selectionModel()->selectedRows().size(), count);
    readAgain();
    Grid.ExecuteGUI(gtEditSelectAll); // as the menu does
    EXPECT_EQ(Grid.selectionModel()->selectedRows().size(), count);
}

TEST_F(TGridListTest, DialogsChangeTheList)
{
    TTestUser user;
    Grid.resize(1100, 500);
    Grid.show();
    TTestUser::TurnTo(Grid);

    user.Expect([](QDialog &dialog) {
        auto *const fields = dialog.findChildren<QListWidget *>().front();
        fields->findItems("J.m.", Qt::MatchExactly).front()->setCheckState(Qt::Checked);
        fields->findItems("Cena Minimalna", Qt::MatchExactly).front()->setCheckState(Qt::Checked);
        TTestUser::Key(*dialog.findChildren<QListWidget *>().back(), Qt::Key_Minus, Qt::ControlModifier);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ExecuteSortDialog(Goods.get()));
    EXPECT_EQ(Grid.SortAgent().GetSortText(), "jm=0;cena_minimalna=1");

    Grid.Search().SetSearchMode(gsmdFind);
    user.Expect([&](QDialog &dialog) {
        TTestUser::Type(dialog, "g");
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Type(Grid, "k");
    EXPECT_EQ(Goods->FieldByName("jm")->AsString(), "kg");

    user.Expect([](QDialog &dialog) {
        TTestUser::Key(*dialog.focusWidget(), Qt::Key_Down);
        TTestUser::Press(dialog, "OK");
    });
    Goods->First();
    EXPECT_TRUE(ExecuteRadioChoiceDB("Który towar?", Goods.get(), "symbol;Nazwa"));
    EXPECT_EQ(Goods->RecNo(), 2);
}

TEST_F(TGridListTest, ATitleStaysBelowTheMouseThatSortsByIt)
{
    Grid.SortWhenTitleClick = true;
    Grid.SetOptions(Grid.Options() | dgEditing);
    Grid.resize(400, 150);
    TTestUser::TurnTo(Grid);
    Goods->Last(); // which goes elsewhere
    Grid.horizontalScrollBar()->setValue(Grid.horizontalScrollBar()->maximum());
    const QPoint title(300, Grid.horizontalHeader()->height() - 5);
    const QString name = Grid.Model()->FieldAt(Grid.horizontalHeader()->logicalIndexAt(title))->FieldName();
    for (const QString order : {"=0", "=1"}) {
        QTest::mouseClick(Grid.horizontalHeader()->viewport(), Qt::LeftButton, {}, title);
        EXPECT_EQ(Grid.SortAgent().GetSortText(), name + order);
    }
}

TEST_F(TGridListTest, TitlesSortAndOfferMore)
{
    Grid.SortWhenTitleClick = true;
    Grid.resize(1100, 500);
    TTestUser::TurnTo(Grid);
    auto &titles = static_cast<TTitleHeader &>(*Grid.horizontalHeader());
    const QRect name = titles.TitleRect(Grid.Model()->ColumnOf("Nazwa"));
    const auto click = [&](Qt::MouseButton button, const QPoint &place) {
        QTest::mouseClick(titles.viewport(), button, {}, place);
    };
    click(Qt::LeftButton, name.center());
    EXPECT_EQ(Grid.SortAgent().GetSortText(), "Nazwa=0");
    click(Qt::LeftButton, name.center());
    EXPECT_EQ(Grid.SortAgent().GetSortText(), "Nazwa=1");
    click(Qt::LeftButton, {name.center().x(), name.top() / 2}); // the title above both columns
    EXPECT_EQ(Grid.SortAgent().GetSortText(), "Nazwa=1");

    // Else the list's own menu would open instead.
    QContextMenuEvent pressed(QContextMenuEvent::Mouse, name.center(), titles.mapToGlobal(name.center()));
    QApplication::sendEvent(titles.viewport(), &pressed);
    EXPECT_TRUE(pressed.isAccepted());
    click(Qt::RightButton, name.center());
    auto *const menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
        menu->grab().save(folder + "/menu.png");
    TTestUser::Key(*menu, Qt::Key_U);
    EXPECT_FALSE(Goods->FieldByName("Nazwa")->Visible());
    EXPECT_EQ(Grid.ColumnIndexOfField("Nazwa"), -1);

    // Pulled by its border a column gets another width, pulled by its title another place.
    const QRect symbol = titles.TitleRect(0);
    const auto pull = [&](const QPoint &from, const QPoint &to) {
        QTest::mouseMove(titles.viewport(), from);
        QTest::mousePress(titles.viewport(), Qt::LeftButton, {}, from);
        QTest::mouseMove(titles.viewport(), (from + to) / 2);
        QTest::mouseMove(titles.viewport(), to);
        QTest::mouseRelease(titles.viewport(), Qt::LeftButton, {}, to);
        QTest::qWait(0);
    };
    pull({symbol.right(), symbol.center().y()}, {symbol.right() + 60, symbol.center().y()});
    EXPECT_EQ(titles.sectionSize(0), symbol.width() + 60);
    EXPECT_EQ(Grid.SortAgent().GetSortText(), "Nazwa=1");
    const QRect unit = titles.TitleRect(Grid.ColumnIndexOfField("jm"));
    pull(unit.center(), {5, unit.center().y()});
    EXPECT_EQ(Grid.ColumnIndexOfField("jm"), 0);
}

TEST_F(TGridListTest, HeaderFilterShowsOneValue)
{
    Grid.resize(1100, 500);
    Grid.show();
    TTestUser::TurnTo(Grid);
    const int all = Goods->RecordCount();
    Grid.ShowHeaderFilter(Grid.Model()->ColumnOf("jm"));
    QWidget *const popup = QApplication::activePopupWidget();
    ASSERT_TRUE(popup);
    if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
        popup->grab().save(folder + "/filter.png");
    TTestUser::Type(*popup, "kg");
    TTestUser::Key(*popup->focusWidget(), Qt::Key_Return);
    EXPECT_GT(Goods->RecordCount(), 0);
    EXPECT_LT(Goods->RecordCount(), all);
    EXPECT_EQ(Goods->FieldByName("jm")->AsString(), "kg");
    Grid.HeaderFilter().Clear();
    EXPECT_EQ(Goods->RecordCount(), all);
}

TEST_F(TGridListTest, SaysWhyItIsEmpty)
{
    const auto look = [&] {
        Grid.resize(400, 200);
        return Grid.grab().toImage();
    };
    Grid.SetDataSource(nullptr);
    const QImage without = look();
    Grid.SetDataSource(&Source);
    EXPECT_NE(look(), without);
    Goods->SetFilter("symbol = ''");
    Goods->SetFiltered(true);
    const QImage empty = look();
    Grid.SetEmptyText("Brak towarów");
    EXPECT_NE(look(), empty);
}

TEST(RowsClipboard, PastedRowsAreRecordsOfTheirOwn)
{
    TClientDataSet people;
    CreateDataSetField<TStringField>(&people, "GUID", fkData, pfInUpdate | pfInKey);
    CreateDataSetField<TStringField>(&people, "nazwisko");
    CreateDataSetField<TFMTBCDField>(&people, "stawka");
    CreateDataSetField<TStringField>(&people, "uwagi")->SetReadOnly(true);
    people.CreateDataSet();
    people.Append();
    const QString note = "raz\tdwa\r\ntrzy \\t";
    people.SetFieldValues("GUID;nazwisko;stawka;uwagi", QVariantList{"{1}", note, "12.5", "stare"});
    people.Post();
    people.Append();
    people.SetFieldValues("GUID;nazwisko", QVariantList{"{2}", "Nowak"});
    people.Post();
    people.First();

    CopyRowsToClipboard(&people, {people.BookmarkAt(0), people.BookmarkAt(1)});
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "{1}\traz dwa  trzy \\t\t12,5\tstare\t\r\n{2}\tNowak\t\t\t\r\n");
    PasteRowsFromClipboard(&people);
    ASSERT_EQ(people.RecordCount(), 4);
    people.SetRecNo(3);
    EXPECT_EQ(people["nazwisko"]->AsString(), note);
    EXPECT_EQ(people["stawka"]->Value(), people.ValueAt(0, people["stawka"]));
    EXPECT_TRUE(people["uwagi"]->IsNull());
    EXPECT_EQ(people["GUID"]->AsString().size(), 38);

    // In other rows the values go by the names of their columns.
    TClientDataSet rates;
    CreateDataSetField<TFMTBCDField>(&rates, "Stawka");
    CreateDataSetField<TFMTBCDField>(&rates, "dodatek");
    rates.CreateDataSet();
    PasteRowsFromClipboard(&rates);
    EXPECT_EQ(rates.ValueAt(0, rates["Stawka"]), people.ValueAt(0, people["stawka"]));
    EXPECT_TRUE(rates.ValueAt(0, rates["dodatek"]).isNull());

    QGuiApplication::clipboard()->setText("a\tb\tc\td\r\n");
    PasteRowsFromClipboard(&people);
    EXPECT_EQ(people.RecordCount(), 4);
}

TEST_F(TGridListTest, GroupsRowsAndSumsThemUp)
{
    Grid.OnAggregateField = [&](TField *column) { return column->FieldName() == "cenaewid" ? Sum : nullptr; };
    Grid.resize(1100, 500);
    TTestUser::TurnTo(Grid);
    Grid.SetGroups({"jm", "vat"});
    EXPECT_FALSE(Grid.Model()->IsHeading(Grid.currentIndex())) << "a command would take the whole group";
    Grid.Model()->SetOpenLevels(0);
    const auto text = [&](int line, int column = 0) { return Grid.model()->index(line, column).data().toString(); };
    const int groups = Grid.model()->rowCount();
    const int all = Goods->RecordCount();
    EXPECT_LT(groups, 20);
    EXPECT_TRUE(text(0).startsWith("J.m.: ")) << text(0).toStdString();

    // Its heading stands for the rows of a group, open as well as closed.
    Grid.setCurrentIndex(Grid.model()->index(1, 0));
    const int hidden = Grid.SelectedCount();
    EXPECT_EQ(text(1).section('(', 1).chopped(1).toInt(), hidden);
    EXPECT_EQ(Grid.SelectedRows().size(), hidden);
    EXPECT_EQ(Grid.currentIndex().row(), 1);
    TTestUser::Key(Grid, Qt::Key_Right);
    EXPECT_EQ(Grid.SelectedCount(), hidden);
    TTestUser::Key(Grid, Qt::Key_Down);
    TTestUser::Key(Grid, Qt::Key_Right);
    TTestUser::Key(Grid, Qt::Key_Down);
    EXPECT_EQ(text(3), Goods->FieldByName("symbol")->AsString()) << "the dataset goes along";
    Picture("grid_groups");

    // Sums of the groups make up that of the list.
    TDecimal sum;
    for (int line = 0; line < Grid.model()->rowCount(); ++line)
        if (const QModelIndex index = Grid.model()->index(line, 0); Grid.Model()->LevelOf(index) == 0)
            sum += *ParseNumber(text(line, Grid.ColumnIndexOfField("cenaewid")));
    EXPECT_EQ(sum, Sum->AsDecimal());

    // A row that somebody looks for is shown wherever it is, the order is that of the list.
    const QString last = [&] {
        Goods->Last();
        return Goods->FieldByName("GUID")->AsString();
    }();
    EXPECT_EQ(Grid.Model()->PlaceOf(Grid.currentIndex()), all - 1);
    Grid.SortAgent().SortByField("Nazwa");
    EXPECT_EQ(Goods->FieldByName("GUID")->AsString(), last);
    EXPECT_EQ(Grid.Model()->PlaceOf(Grid.currentIndex()), Goods->RecNo() - 1);
    TTestUser::Key(Grid, Qt::Key_Left, Qt::ControlModifier);
    EXPECT_TRUE(Grid.Model()->IsHeading(Grid.currentIndex()));
    Grid.Model()->SetOpenLevels(0);
    EXPECT_EQ(Grid.model()->rowCount(), groups);
    Grid.SetGroups({});
    EXPECT_EQ(Grid.model()->rowCount(), all);
}

TEST(TGridListChoice, ACopiedTextBecomesTheCellsValue)
{
    TJClientDataSet rows;
    CreateDataSetField<TFMTBCDField>(&rows, "Ilosc");
    rows.CreateDataSet();
    rows.Append();
    rows["Ilosc"]->SetValue(7);
    rows.Post();
    TDataSource source;
    source.SetDataSet(&rows);
    TGridList grid;
    grid.SetDataSource(&source);
    grid.SetOption(dgEditing, true);
    TTestUser::TurnTo(grid);
    QGuiApplication::clipboard()->setText("15");
    TTestUser::Key(grid, Qt::Key_V, Qt::ControlModifier); // in a dialog, which has no command for it
    EXPECT_EQ(grid.focusWidget()->property("text"), "15");
    TTestUser::Key(grid, Qt::Key_Escape);
    QGuiApplication::clipboard()->setText("12\r\n");
    grid.PasteFromClipboard();
    auto *const editor = qobject_cast<QLineEdit *>(grid.focusWidget());
    ASSERT_TRUE(editor);
    EXPECT_EQ(editor->text().trimmed(), "12");
    TTestUser::Key(grid, Qt::Key_Return);
    EXPECT_EQ(rows.DisplayTextAt(0, rows["Ilosc"]), "12");
    rows.Cancel();
}

TEST(TGridListChoice, CtrlAltDownChoosesARecordForTheField)
{
    TJClientDataSet rows;
    CreateDataSetField<TStringField>(&rows, "Magazyn");
    rows.CreateDataSet();
    rows.Append();
    rows.Post();
    rows.ChoiceForField = [](TField *field) {
        field->DataSet()->Edit();
        field->SetValue("Wyroby gotowe");
    };
    TDataSource source;
    source.SetDataSet(&rows);
    TGridList grid;
    grid.SetDataSource(&source);
    grid.SetOption(dgEditing, true);
    grid.show();
    TTestUser::TurnTo(grid);
    TTestUser::Key(grid, Qt::Key_Down, Qt::ControlModifier | Qt::AltModifier);
    EXPECT_EQ("Wyroby gotowe", rows["Magazyn"]->AsString());
    rows.Cancel();
}
