#include <QVariantList>

#include <platform/data/EError.h>
#include <platform/data/EachRow.h>
#include <platform/data/TClientDataSet.h>
#include <platform/data/TDataSetProvider.h>
#include <platform/data/TDataSource.h>
#include <platform/data/TDecimal.h>
#include <platform/data/TSQLConnection.h>
#include <platform/data/TSQLDataSet.h>

#include "support/TTestServer.h"
#include "support/Waits.h"

namespace {

QVariant Money(const char *text)
{
    return QVariant::fromValue(*TDecimal::Parse(QString::fromUtf8(text)));
}

/// The goods of a small company, made without any database.
class TGoods : public TClientDataSet
{
public:
    TGoods()
    {
        AddField(new TIntegerField, "idn");
        AddField(new TStringField, "symbol", 20);
        AddField(new TStringField, "nazwa", 60);
        AddField(new TFMTBCDField, "cena", 2);
        AddField(new TDateField, "data");
        CreateDataSet();
        SetLogChanges(false);
        Add(1, "SR-8", "Śruba M8", "1.20");
        Add(2, "LO-1", "Łożysko", "24.00");
        Add(3, "NA-8", "nakrętka M8", "0.35");
        Add(4, "ZA-2", "Żabka", "7.50");
        Add(5, "PO-1", "Podkładka", {});
        SetLogChanges(true);
        SetTempKeys(true, "idn");
        First();
    }

    void AddField(TField *field, const char *name, int size = 0)
    {
        field->SetFieldName(name);
        field->SetSize(size);
        field->SetDataSet(this);
    }
    void Add(int idn, const char *symbol, const char *name, const char *price)
    {
        Append();
        SetFieldValues("idn;symbol;nazwa;cena", QVariantList{idn, symbol, name, price ? Money(price) : QVariant()});
        Post();
    }
    void Set(const char *field, const QVariant &value)
    {
        Edit();
        FieldByName(field)->SetValue(value);
        Post();
    }
    /// Symbols in the order shown, the current one in brackets.
    QString Shown() const
    {
        QStringList symbols;
        for (int row = 0; row < RecordCount(); ++row) {
            const QString symbol = ValueAt(row, FieldByName("symbol")).toString();
            symbols += row == RecNo() - 1 ? u'[' + symbol + u']' : symbol;
        }
        return symbols.join(u' ');
    }
};

/// A price list on a server, and the list a clerk has opened of it.
struct TPriceList
{
    TPriceList()
    {
        TConnectionParams params = TTestServer::Instance().AdministratorParams();
        params.Database.clear();
        Connection.SetParams(params);
        Connection.Open();
        Connection.Execute("CREATE DATABASE IF NOT EXISTS test_client");
        Connection.Execute("USE test_client");
        Connection.Execute("CREATE OR REPLACE TABLE cennik (idn INT AUTO_INCREMENT PRIMARY KEY, "
                           "symbol VARCHAR(10) NOT NULL, cena DECIMAL(10,2) NOT NULL DEFAULT 0)");
        Connection.Execute("INSERT INTO cennik (symbol, cena) VALUES ('A', 1), ('B', 2), ('C', 3), ('D', 4), ('E', 5)");
        List.SetProvider(&Provider);
        List.SetCommandText("SELECT * FROM cennik ORDER BY idn");
        List.SetTempKeys(true, "idn");
    }

    /// Symbols and prices as shown.
    QString Shown() const
    {
        QStringList rows;
        for (int row = 0; row < List.RecordCount(); ++row)
            rows += List.DisplayTextAt(row, List["symbol"]) + List.DisplayTextAt(row, List["cena"]);
        return rows.join(u' ');
    }
    void SetPrice(const char *symbol, int price)
    {
        List.Locate("symbol", symbol);
        List.Edit();
        List["cena"]->SetValue(price);
        List.Post();
    }

    TSQLConnection Connection;
    TSQLDataSet Source{nullptr, &Connection};
    TDataSetProvider Provider{nullptr, &Source};
    TClientDataSet List;
};

} // namespace

TEST(TClientDataSet, AListIsWalkedEditedAndTakenBack)
{
    TGoods goods;
    EXPECT_EQ(goods.Shown(), "[SR-8] LO-1 NA-8 ZA-2 PO-1");
    EXPECT_EQ(goods.MoveBy(2), 2);
    EXPECT_EQ(goods.MoveBy(9), 2);
    EXPECT_TRUE(goods.Eof());

    ASSERT_TRUE(goods.Locate("symbol", "LO-1"));
    goods.Set("cena", "25,50");
    EXPECT_EQ(goods["cena"]->Value(), Money("25.50"));
    EXPECT_EQ(goods["cena"]->OldValue(), Money("24.00"));
    EXPECT_EQ(goods.UpdateStatus(), usModified);

    goods.Delete();
    EXPECT_EQ(goods.Shown(), "SR-8 [NA-8] ZA-2 PO-1");
    goods.Insert();
    EXPECT_EQ(goods["idn"]->AsInteger(), -1);
    goods["symbol"]->SetValue("NOWY");
    goods.Post();
    EXPECT_EQ(goods.Shown(), "SR-8 [NOWY] NA-8 ZA-2 PO-1");
    EXPECT_EQ(goods.ChangeCount(), 2);

    EXPECT_TRUE(goods.UndoLastChange(true));
    EXPECT_TRUE(goods.UndoLastChange(true));
    EXPECT_EQ(goods.Shown(), "SR-8 [LO-1] NA-8 ZA-2 PO-1");
    EXPECT_EQ(goods["cena"]->Value(), Money("25.50"));
    EXPECT_TRUE(goods.UndoLastChange(true));
    EXPECT_FALSE(goods.UndoLastChange(true));
    EXPECT_EQ(goods["cena"]->Value(), Money("24.00"));
    EXPECT_EQ(goods.ChangeCount(), 0);
}

TEST(TClientDataSet, OpensOnTheFirstRowOfItsOrder)
{
    TGoods goods;
    goods.Close();
    goods.SetIndexFieldNames("nazwa");
    goods.Open();
    EXPECT_EQ(goods.Shown(), "[LO-1] NA-8 PO-1 SR-8 ZA-2");
}

TEST(TClientDataSet, RowsKeepTheirOrderWhileTheyChange)
{
    TGoods goods;
    goods.Locate("symbol", "NA-8");
    goods.SetIndexFieldNames("nazwa");
    EXPECT_EQ(goods.Shown(), "LO-1 [NA-8] PO-1 SR-8 ZA-2"); // Łożysko, nakrętka, Podkładka, Śruba, Żabka
    goods.Set("nazwa", "Ściągacz");
    EXPECT_EQ(goods.Shown(), "LO-1 PO-1 [NA-8] SR-8 ZA-2");

    goods.AddIndex({"drogie", "cena;symbol", "cena", {}});
    goods.SetIndexName("drogie");
    EXPECT_EQ(goods.Shown(), "LO-1 ZA-2 SR-8 [NA-8] PO-1");
    goods.Append();
    goods.SetFieldValues("symbol;cena", QVariantList{"AA", Money("7.50")});
    goods.Post();
    EXPECT_EQ(goods.Shown(), "LO-1 [AA] ZA-2 SR-8 NA-8 PO-1");

    EXPECT_TRUE(goods.FindKey({Money("1.2")}));
    EXPECT_EQ(goods["symbol"]->AsString(), "SR-8");
    EXPECT_FALSE(goods.FindKey({Money("1.2"), "X"}));

    EXPECT_THROW(goods.SetIndexName("nieznany"), EDatabaseError);
    EXPECT_EQ(goods.IndexName(), "drogie");
    goods.SetIndexName({});
    EXPECT_EQ(goods.Shown(), "[SR-8] LO-1 NA-8 ZA-2 PO-1 AA");
}

TEST(TClientDataSet, FiltersAsSqlWritesThem)
{
    const std::pair<const char *, const char *> cases[] = {
        {"cena > 1", "SR-8 LO-1 ZA-2"},
        {"symbol LIKE '%-8' AND NOT cena < 1", "SR-8"},
        {"cena IS NULL OR nazwa LIKE 'ł%'", "LO-1 PO-1"},
        {"symbol IN ('ZA-2', 'PO-1') AND (idn <> 5 OR idn = 4)", "ZA-2"},
        {"cena = 99", ""},
    };
    TGoods goods;
    goods.SetFiltered(true);
    for (const auto &[filter, symbols] : cases) {
        goods.SetFilter(filter);
        EXPECT_EQ(goods.Shown().remove(u'[').remove(u']'), symbols) << filter;
    }
    EXPECT_TRUE(goods.Bof() && goods.Eof());

    EXPECT_THROW(goods.SetFilter("cena >"), EError);
    EXPECT_THROW(goods.SetFilter("brak = 1"), EDatabaseError);
    EXPECT_EQ(goods.Filter(), "cena = 99");
    goods.SetFilter({});
    goods.SetOnFilterRecord([](TDataSet *row) { return row->FieldByName("idn")->AsInteger() % 2 == 1; });
    EXPECT_EQ(goods.Shown(), "[SR-8] NA-8 PO-1");
}

TEST(TClientDataSet, ARowThatNoLongerPassesTheFilterLeaves)
{
    TGoods goods;
    goods.SetFilter("cena < 10");
    goods.SetFiltered(true);
    EXPECT_EQ(goods.Shown(), "[SR-8] NA-8 ZA-2");
    goods.Next();
    goods.Edit();
    goods["cena"]->SetValue(50);
    EXPECT_EQ(goods.Shown(), "SR-8 [NA-8] ZA-2"); // not under the user's hands
    goods.Post();
    EXPECT_EQ(goods.Shown(), "SR-8 [ZA-2]");
    goods.UndoLastChange(true);
    EXPECT_EQ(goods.Shown(), "SR-8 [NA-8] ZA-2");
}

TEST(TClientDataSet, WorkReachesEveryRowWhateverItDoesToThem)
{
    struct TCase
    {
        const char *Order, *Filter;
        std::function<void(TGoods &)> Work;
        const char *Visited, *After; // the cursor stands on LO-1
    };
    const auto price = [](TGoods &goods, int was) { goods.Set("cena", was + 10 * goods.RecNo()); };
    const TCase cases[]{
        {"", "", [&](TGoods &goods) { price(goods, 0); }, "SR-8 LO-1 NA-8 ZA-2 PO-1", "SR-8 [LO-1] NA-8 ZA-2 PO-1"},
        {"cena", "", [&](TGoods &goods) { price(goods, goods["symbol"]->AsString() == "PO-1" ? 90 : 0); },
         "PO-1 NA-8 SR-8 ZA-2 LO-1", "NA-8 SR-8 ZA-2 [LO-1] PO-1"},
        {"symbol", "cena < 25", [&](TGoods &goods) { price(goods, 0); }, "LO-1 NA-8 SR-8 ZA-2", "[LO-1] NA-8"},
        {"symbol", "cena < 25", [&](TGoods &goods) { price(goods, 20); }, "LO-1 NA-8 SR-8 ZA-2", ""},
        // The work itself goes elsewhere, changes order and filter, adds rows and leaves one being edited.
        {"cena", "",
         [](TGoods &goods) {
             const QString symbol = goods["symbol"]->AsString();
             goods.Add(goods.RecordCount() + 1, "X", "", "0.01");
             goods.Locate("symbol", symbol);
             goods.SetIndexFieldNames("nazwa");
             goods.SetFilter("symbol = 'X'");
             goods.SetFiltered(true);
             goods.SetFiltered(false);
             goods.Locate("symbol", symbol);
             goods.Edit();
             goods["nazwa"]->SetValue("-");
         },
         "PO-1 NA-8 SR-8 ZA-2 LO-1", "X X X X X SR-8 [LO-1] NA-8 ZA-2 PO-1"},
        {"symbol", "cena > 0", [](TGoods &goods) { goods.SetFilter("cena > 7"); }, "LO-1 NA-8 SR-8 ZA-2",
         "[LO-1] ZA-2"},
        {"symbol", "", [](TGoods &goods) { goods["symbol"]->AsString() < "P" ? goods.Delete() : void(); },
         "LO-1 NA-8 PO-1 SR-8 ZA-2", "[PO-1] SR-8 ZA-2"},
        {"symbol", "", [](TGoods &goods) { goods["symbol"]->AsString() > "L" ? goods.Delete() : void(); },
         "LO-1 NA-8 PO-1 SR-8 ZA-2", ""},
    };
    for (const TCase &work : cases) {
        SCOPED_TRACE(testing::Message() << work.Order << ", " << work.Filter << ": " << work.After);
        TGoods goods;
        goods.SetIndexFieldNames(work.Order);
        goods.SetFilter(work.Filter);
        goods.SetFiltered(*work.Filter);
        GotoRow(goods, "symbol", "LO-1");
        QStringList visited;
        ForEachRow(goods, [&] {
            visited += goods["symbol"]->AsString();
            work.Work(goods);
        });
        EXPECT_EQ(visited.join(' '), work.Visited);
        EXPECT_EQ(goods.Shown(), work.After);
        EXPECT_FALSE(goods.IsEditing());
    }
}

/// Whoever changes one after another comes to each, whatever the rows are sorted by.
TEST(TClientDataSet, AChangedRowGoesAwayAndTheNextOneComes)
{
    TGoods goods;
    goods.SetIndexFieldNames("cena");
    goods.First();
    QStringList changed;
    for (int time = 0; time < 3; ++time)
        ChangeAndGoOn(goods, [&] {
            changed += goods["symbol"]->AsString();
            goods.Edit();
            goods["cena"]->SetValue(1000 + time);
        });
    EXPECT_EQ(changed.join(' '), "PO-1 NA-8 SR-8");
}

TEST(TClientDataSet, AWalkThatFailsLeavesTheRestAsItWas)
{
    TGoods goods;
    goods.SetIndexFieldNames("cena");
    goods.Locate("symbol", "ZA-2");
    const auto raise = [&] {
        goods.Edit();
        goods["cena"]->SetValue(30);
        if (goods["symbol"]->AsString() == "SR-8")
            throw EDatabaseError("Nie ma ceny");
    };
    EXPECT_THROW(ForEachRow(goods, raise), EDatabaseError);
    EXPECT_EQ(goods.Shown(), "SR-8 [ZA-2] LO-1 NA-8 PO-1");
    EXPECT_FALSE(goods.IsEditing());
    EXPECT_THROW(GotoRow(goods, "symbol", "X"), EDatabaseError);
    EXPECT_TRUE(LocateRow(goods, [&] { return goods["cena"]->AsInteger() == 24; }));
    EXPECT_EQ(goods.Shown(), "SR-8 ZA-2 [LO-1] NA-8 PO-1");
    EXPECT_FALSE(LocateRow(goods, [&] { return goods["cena"]->AsInteger() > 30; }));
    QStringList read;
    ReadEachRow(goods, [&] { read += goods["symbol"]->AsString(); });
    EXPECT_EQ(read.join(' '), "SR-8 ZA-2 LO-1 NA-8 PO-1");
    EXPECT_EQ(goods.Shown(), "SR-8 ZA-2 [LO-1] NA-8 PO-1");
}

TEST(TClientDataSet, ANewRowStaysInSightWhateverIsFilteredOrSorted)
{
    TGoods goods;
    goods.SetFilter("cena < 10");
    goods.SetFiltered(true);
    goods.Append();
    goods["symbol"]->SetValue(QString());
    EXPECT_FALSE(goods.Modified()) << "who leaves it empty has typed nothing";
    goods["symbol"]->SetValue("NW-1");
    EXPECT_TRUE(goods.Modified());
    goods.Set("cena", 50);
    EXPECT_EQ(goods.Shown(), "SR-8 NA-8 ZA-2 [NW-1]");
    goods.SetIndexFieldNames("symbol");
    EXPECT_EQ(goods.Shown(), "NA-8 [NW-1] SR-8 ZA-2");
    goods.SetFilter("cena < 11");
    EXPECT_EQ(goods.RecordCount(), 3) << "whoever chooses another one means it";
    goods.SetFiltered(false);
    goods.Append();
    goods.SetIndexFieldNames("nazwa");
    EXPECT_EQ(goods.State(), dsInsert) << "what is typed next belongs to the new row";
    goods.Cancel();
}

TEST(TClientDataSet, WhatWasMistypedAndIsTypedRightAgainLeavesTheRowAsItWas)
{
    TGoods goods;
    goods["symbol"]->OnChange = [&](TField *symbol) { // its usual price
        goods["cena"]->SetValue(symbol->AsString().size());
    };
    const auto type = [&](const char *field, const QVariant &value) {
        const QScopedValueRollback byHand(ByHand, goods[field]->OnChange ? hdChosen : hdTyped);
        ++HandPresses;
        goods.Edit();
        goods[field]->SetValue(value);
    };
    const struct
    {
        bool IsPosted;
        std::vector<std::pair<const char *, QVariant>> Typed;
        const char *Row;
    } cases[] = {{false, {{"symbol", "SR-16"}, {"symbol", "SR-8"}}, "SR-8 1.20 Śruba M8"},
                 {true, {{"symbol", "SR-16"}, {"symbol", "SR-8"}}, "SR-8 1.20 Śruba M8"},
                 {true, {{"symbol", "SR-16"}, {"cena", Money("1.20")}}, "SR-16 1.20 Śruba M8"},
                 {true, {{"symbol", "SR-16"}, {"nazwa", "Wkręt"}, {"symbol", "SR-8"}}, "SR-8 1.20 Wkręt"},
                 {false, {{"symbol", "SR-16"}, {"nazwa", "Wkręt"}, {"symbol", "SR-8"}}, "SR-8 1.20 Wkręt"},
                 {true, {{"symbol", "SR-16"}, {"cena", Money("7.00")}, {"symbol", "SR-8"}}, "SR-8 7.00 Śruba M8"},
                 {true, {{"symbol", "SR-16"}, {"symbol", "SR-160"}, {"symbol", "SR-8"}}, "SR-8 1.20 Śruba M8"}};
    for (const auto &[isPosted, typed, row] : cases) {
        for (const auto &[field, value] : typed) {
            type(field, value);
            if (isPosted)
                goods.Post();
        }
        EXPECT_EQ(goods["symbol"]->AsString() + ' ' + goods["cena"]->AsString() + ' ' + goods["nazwa"]->AsString(),
                  row);
        ++HandPresses;
        goods.Edit();
        goods.SetFieldValues("symbol;nazwa;cena", QVariantList{"SR-8", "Śruba M8", Money("1.20")});
        goods.Post();
    }
}

TEST(TClientDataSet, WhatHasFollowedFromAnotherRecordIsNotTakenBackByAValueTypedAgain)
{
    TGoods customers, goods;
    const auto type = [](TClientDataSet &rows, const char *field, const QVariant &value) {
        const QScopedValueRollback byHand(ByHand, hdTyped);
        ++HandPresses;
        rows.Edit();
        rows[field]->SetValue(value);
        rows.Post();
    };
    customers["symbol"]->OnChange = [&](TField *) {
        goods.Edit();
        goods.SetFieldValues("cena;nazwa", QVariantList{Money("2.00"), "Śruba dla niego"});
        goods.Post();
    };
    type(goods, "cena", Money("1.30"));
    type(customers, "symbol", "WODKAN");
    type(goods, "cena", Money("1.30"));
    EXPECT_EQ(goods["nazwa"]->AsString(), "Śruba dla niego");
}

TEST(TClientDataSet, SumsFollowEveryChange)
{
    TGoods goods;
    goods.SetAggregatesActive(true);
    const auto sum = [&](const char *expression) {
        auto *const field = new TAggregateField;
        field->SetFieldName(expression);
        field->SetExpression(expression);
        field->SetDisplayFormat("#,##0.00");
        field->SetDataSet(&goods);
        return field;
    };
    TField *const total = sum("SUM(cena)"), *const value = sum("Sum(cena * idn)"), *const mean = sum("avg(cena)"),
                  *const rows = sum("Count(*)"), *const best = sum("Max(cena) - MIN(cena)"),
                  *const last = sum("Max(nazwa)");
    EXPECT_EQ(total->DisplayText(), "33,05");
    EXPECT_EQ(value->Value(), Money("80.25"));
    EXPECT_EQ(mean->Value(), Money("8.2625"));
    EXPECT_EQ(rows->AsInteger(), 5);
    EXPECT_EQ(best->Value(), Money("23.65"));
    EXPECT_EQ(last->AsString(), "Żabka");

    goods.Locate("symbol", "LO-1");
    goods.Set("cena", Money("0.10"));
    EXPECT_EQ(total->Value(), Money("9.15"));
    EXPECT_EQ(best->Value(), Money("7.40"));
    goods.Delete();
    EXPECT_EQ(total->Value(), Money("9.05"));
    EXPECT_EQ(rows->AsInteger(), 4);
    goods.CancelUpdates();
    EXPECT_EQ(total->Value(), Money("33.05"));
    goods.SetFilter("idn < 3");
    goods.SetFiltered(true);
    EXPECT_EQ(total->Value(), Money("25.20"));
}

TEST(TClientDataSet, TwoWindowsShowTheSameRowsEachInItsOwnWay)
{
    TGoods goods;
    TClientDataSet other;
    other.CloneCursor(&goods);
    other.SetIndexFieldNames("nazwa");
    other.SetFilter("cena > 1");
    other.SetFiltered(true);
    other.Locate("symbol", "SR-8");

    goods.Locate("symbol", "NA-8");
    goods.Set("cena", 5);
    goods.Locate("symbol", "LO-1");
    goods.Delete();
    other.Edit();
    other["nazwa"]->SetValue("Ćwiek");
    other.Post();
    EXPECT_EQ(other.RecordCount(), 3);
    EXPECT_EQ(other.RecNo(), 1);
    EXPECT_EQ(other["symbol"]->AsString(), "SR-8");
    EXPECT_EQ(goods.Shown(), "SR-8 [NA-8] ZA-2 PO-1");
    EXPECT_EQ(goods.ValueAt(0, goods["nazwa"]), QVariant("Ćwiek"));

    const QString bookmark = other.Bookmark();
    EXPECT_TRUE(goods.BookmarkValid(bookmark));
    goods.CancelUpdates();
    EXPECT_EQ(other.RecordCount(), 3);
    goods.Close();
    goods.Open();
    EXPECT_EQ(goods.RecordCount(), 5);
}

TEST(TClientDataSet, CalculatedAndLookedUpFieldsSortFilterAndSum)
{
    TGoods goods, prices;
    TField gross(ftFMTBcd), supplier(ftString);
    gross.SetFieldName("brutto");
    gross.SetFieldKind(fkCalculated);
    gross.SetDataSet(&goods);
    supplier.SetFieldName("zamiennik");
    supplier.SetFieldKind(fkLookup);
    supplier.SetLookup({&prices, "idn", "idn", "symbol"});
    supplier.SetDataSet(&goods);
    int calculated = 0;
    QObject::connect(&goods, &TDataSet::CalcFields, [&](TDataSet *row) {
        ++calculated;
        if (!row->FieldByName("cena")->IsNull())
            gross.SetValue(QVariant::fromValue(row->FieldByName("cena")->AsDecimal() * *TDecimal::Parse(u"1.23")));
    });
    EXPECT_EQ(gross.Value(), Money("1.476"));
    EXPECT_EQ(supplier.Value(), QVariant("SR-8"));
    EXPECT_EQ(goods.ValueAt(1, &gross), Money("29.52"));
    EXPECT_EQ(goods.DisplayTextAt(1, &supplier), "LO-1");
    EXPECT_EQ(goods.DisplayTextAt(1, &gross).size(), 5);
    EXPECT_EQ(calculated, 2);

    goods.Edit();
    goods["cena"]->SetValue(100);
    EXPECT_EQ(gross.Value(), Money("123"));
    goods.Cancel();
    EXPECT_EQ(gross.Value(), Money("1.476"));
    EXPECT_THROW(gross.SetValue(1), EDatabaseError);

    goods.SetIndexFieldNames("brutto");
    EXPECT_EQ(goods.Shown(), "PO-1 NA-8 [SR-8] ZA-2 LO-1");
    goods.SetFilter("brutto > 1 AND zamiennik <> 'ZA-2'");
    goods.SetFiltered(true);
    EXPECT_EQ(goods.Shown(), "[SR-8] LO-1");
}

TEST(TClientDataSet, AnErrorInAHookLeavesEverythingAsItWas)
{
    TGoods goods;
    const auto refuse = [](auto &&...) { throw EError("Nie wolno"); };
    const auto refused = [&](auto signal, const std::function<void()> &attempt) {
        const QMetaObject::Connection connection = QObject::connect(&goods, signal, refuse);
        EXPECT_THROW(attempt(), EError);
        QObject::disconnect(connection);
        return goods.Shown() + QString::number(goods.State() == dsBrowse);
    };
    const QString before = goods.Shown() + "1";
    EXPECT_EQ(refused(&TDataSet::BeforeScroll, [&] { goods.Last(); }), before);
    EXPECT_EQ(refused(&TDataSet::BeforeEdit, [&] { goods.Edit(); }), before);
    EXPECT_EQ(refused(&TDataSet::AfterEdit, [&] { goods.Edit(); }), before);
    EXPECT_EQ(refused(&TDataSet::NewRecord, [&] { goods.Append(); }), before);
    EXPECT_EQ(refused(&TDataSet::AfterInsert, [&] { goods.Insert(); }), before);
    EXPECT_EQ(refused(&TDataSet::BeforeDelete, [&] { goods.Delete(); }), before);
    EXPECT_EQ(refused(&TDataSet::BeforeClose, [&] { goods.Close(); }), before);
    EXPECT_EQ(goods.ChangeCount(), 0);

    goods.Edit();
    goods["nazwa"]->SetValue("Śruba");
    goods["nazwa"]->OnValidate = refuse;
    EXPECT_THROW(goods["nazwa"]->SetValue("Wkręt"), EError);
    EXPECT_EQ(goods["nazwa"]->AsString(), "Śruba");
    refused(&TDataSet::BeforePost, [&] { goods.Next(); });
    EXPECT_EQ(goods.State(), dsEdit);
    EXPECT_EQ(goods.RecNo(), 1);
    EXPECT_EQ(goods["nazwa"]->AsString(), "Śruba");
    goods.Cancel();

    // A row that can no longer be judged stays in sight.
    goods.SetOnFilterRecord(
        [](TDataSet *row) { return row->FieldByName("cena")->AsInteger() < 1000 ? true : throw EError("Za drogo"); });
    goods.SetFiltered(true);
    goods.Edit();
    goods["cena"]->SetValue(2000);
    EXPECT_THROW(goods.Post(), EError);
    EXPECT_EQ(goods.Shown() + QString::number(goods.State() == dsBrowse), before);
    goods.SetOnFilterRecord({});
    goods.SetFiltered(false);

    goods.Close();
    refused(&TDataSet::AfterOpen, [&] { goods.Open(); });
    EXPECT_FALSE(goods.Active());
    goods.Open();
    EXPECT_EQ(goods.RecordCount(), 5);
}

TEST(TClientDataSet, RefusesRowsThatBreakItsRules)
{
    TGoods goods;
    goods["symbol"]->SetRequired(true);
    goods.Constraints() = {{"cena >= 0", "Cena nie może być ujemna."}};
    goods.AddIndex({"klucz", "symbol", {}, ixUnique | ixCaseInsensitive});
    const std::tuple<const char *, QVariant, QString> cases[] = {
        {"symbol", QVariant(), "Pole \"symbol\" musi być wypełnione."},
        {"symbol", "lo-1", "Wartość nie może się powtarzać: symbol = lo-1."},
        {"cena", -1, "Cena nie może być ujemna."},
        {"cena", "tanio", "Pole \"cena\": \"tanio\" to nie liczba."},
        {"data", "30.02.2026", "Pole \"data\": \"30.02.2026\" to nie data."},
        {"symbol", "ABCDEFGHIJKLMNOPQRSTUVWXYZ", "Pole \"symbol\" mieści najwyżej 20 znaków."},
        {"cena", QVariant(), {}},
        {"data", "24.12.2026", {}},
    };
    for (const auto &[field, value, message] : cases) {
        QString refusal;
        goods.Edit();
        try {
            goods[field]->SetValue(value);
            goods.Post();
        } catch (const EDatabaseError &error) {
            refusal = error.Message();
        }
        EXPECT_EQ(refusal, message);
        goods.Cancel();
    }
    goods.Append();
    goods["symbol"]->SetValue("XX");
    EXPECT_NO_THROW(goods.Post());
    goods.Set("symbol", "SR-9");
    EXPECT_THROW(goods.AddIndex({"bez powtórek", "data", {}, ixUnique}), EDatabaseError);
}

TEST(TClientDataSet, PacketsHoldRowsAndTheirChanges)
{
    TGoods goods;
    goods.Set("nazwa", "Śruba \"M8\" <żółta>\n& 🐢");
    goods.Next();
    goods.Delete();
    goods.Append();
    goods.SetFieldValues("symbol;data", QVariantList{"", QDate(2026, 12, 26)});
    goods.Post();
    const auto check = [&](TClientDataSet &read) {
        EXPECT_EQ(read.RecordCount(), 5);
        EXPECT_EQ(read.ChangeCount(), 3);
        for (int row = 0; row < 5; ++row)
            for (const TField *field : goods.Fields())
                EXPECT_EQ(read.ValueAt(row, read[field->FieldName()]), goods.ValueAt(row, field));
        read.First();
        EXPECT_EQ(read["nazwa"]->OldValue(), QVariant("Śruba M8"));
        read.CancelUpdates();
        EXPECT_EQ(read.RecordCount(), 5);
        EXPECT_EQ(read.ValueAt(1, read["symbol"]), QVariant("LO-1"));
    };
    TClientDataSet binary, xml;
    binary.SetData(goods.Data());
    check(binary);
    xml.SetXMLData(goods.XMLData());
    check(xml);

    const QByteArray packet = goods.Data();
    for (const QByteArray &broken : {QByteArray("x"), packet.left(packet.size() / 2), QByteArray("<DATAPACKET/>"),
                                     goods.XMLData().left(900).toUtf8()}) {
        EXPECT_THROW(xml.SetData(broken), EDatabaseError);
        EXPECT_EQ(xml.RecordCount(), 5);
    }
}

TEST(TClientDataSet, ReadsThePacketOfStoredPreferences)
{
    const QString text = QStringLiteral(
        "<?xml version=\"1.0\" standalone=\"yes\"?>  <DATAPACKET Version=\"2.0\"><METADATA><FIELDS>"
        "<FIELD attrname=\"Name\" fieldtype=\"string\" WIDTH=\"50\"/><FIELD attrname=\"Type\" fieldtype=\"i4\"/>"
        "<FIELD attrname=\"ValueMemo\" fieldtype=\"bin.hex\" SUBTYPE=\"Text\"/>"
        "<FIELD attrname=\"ValueBlob\" fieldtype=\"bin.hex\" SUBTYPE=\"Binary\"/>"
        "</FIELDS><PARAMS/></METADATA><ROWDATA></ROWDATA></DATAPACKET>");
    TClientDataSet preferences;
    preferences.SetXMLData(text);
    EXPECT_EQ(preferences["Name"]->Size(), 50);
    preferences.Append();
    preferences.SetFieldValues("Name;Type;ValueMemo;ValueBlob",
                               QVariantList{"Kolor", 7, "a\nb", QByteArray("\0\xff", 2)});
    preferences.Post();
    preferences.MergeChangeLog();
    const QString saved = preferences.XMLData();
    EXPECT_EQ(QString(saved).replace(QRegularExpression("<ROW .*/>|<ROW .*</ROW>"), ""), text);
    preferences.SetXMLData(saved);
    EXPECT_EQ(preferences.FieldValues("Type;ValueMemo;ValueBlob"),
              QVariant(QVariantList{7, "a\nb", QByteArray("\0\xff", 2)}));
    EXPECT_EQ(preferences.ChangeCount(), 0);
}

TEST(TClientDataSet, AListOfTheServerIsShownInPacketsAndReadAgainRowByRow)
{
    TPriceList prices;
    TClientDataSet &list = prices.List;
    list.SetPacketRecords(2);
    list.Open();
    EXPECT_EQ(prices.Shown(), "A1 B2");
    EXPECT_EQ(list.GetNextPacket(), 2);
    EXPECT_FALSE(list.ProviderEOF());
    int walked = 0;
    for (list.First(); !list.Eof(); list.Next())
        ++walked;
    EXPECT_EQ(walked, 5);
    EXPECT_TRUE(list.ProviderEOF());

    // A colleague raises prices while the clerk changes a symbol.
    prices.Connection.Execute("UPDATE cennik SET cena = cena + 10");
    list.Locate("symbol", "B");
    list.Edit();
    list["symbol"]->SetValue("b");
    list.Post();
    list.RefreshRecord();
    EXPECT_EQ(prices.Shown(), "A1 b12 C3 D4 E5");
    EXPECT_EQ(list["symbol"]->OldValue(), QVariant("B"));

    prices.Connection.Execute("INSERT INTO cennik (symbol, cena) VALUES ('F', 6)");
    EXPECT_EQ(list.AppendRows("SELECT idn, cena, symbol FROM cennik WHERE symbol > 'D'", "idn"), 2);
    EXPECT_EQ(prices.Shown(), "A1 b12 C3 D4 E15 F6");
    EXPECT_EQ(list.ChangeCount(), 1);

    EXPECT_THROW(list.Refresh(), EDatabaseError);
    list.CancelUpdates();
    list.Locate("symbol", "D");
    list.Refresh();
    EXPECT_EQ(list["symbol"]->AsString(), "D");
    EXPECT_EQ(list["cena"]->AsInteger(), 14);
    prices.Connection.Execute("DELETE FROM cennik WHERE symbol = 'D'");
    EXPECT_THROW(list.RefreshRecord(), EDatabaseError);
    EXPECT_EQ(list["cena"]->AsInteger(), 14);
}

/// A list too long to be read before it is shown.
struct TLongPriceList : TPriceList
{
    TLongPriceList()
    {
        Connection.Execute(
            "CREATE OR REPLACE TABLE cennik (idn INT PRIMARY KEY, symbol VARCHAR(10) NOT NULL, "
            "cena DECIMAL(10,2) NOT NULL DEFAULT 1) SELECT seq AS idn, CONCAT('T', 9000 - seq) AS symbol "
            "FROM seq_1_to_2000");
        List.SetCommandText("SELECT * FROM cennik");
        List.SetIndexFieldNames("symbol");
        List.SetFirstRows("SELECT * FROM cennik WHERE idn > 1900", "idn");
        List.Open();
    }
};

TEST(TClientDataSet, ShowsTheFirstRowsOfALongListWhileItReadsTheOthers)
{
    TLongPriceList prices;
    TClientDataSet &list = prices.List;
    EXPECT_EQ(list.CountSoFar(), 100);
    EXPECT_EQ(list["symbol"]->AsString(), "T7000");
    EXPECT_TRUE(list.Locate("symbol", "T7003"));
    const QString place = list.Bookmark();
    list.MarkRow("cena", 2);
    EXPECT_FALSE(list.IsComplete());
    prices.Connection.Execute("DELETE FROM cennik WHERE idn = 1999");

    EXPECT_SOON(list.IsComplete());
    EXPECT_EQ(list.RecordCount(), 1999);
    EXPECT_EQ(list.Bookmark(), place);
    EXPECT_EQ(list.RecNo(), 3);
    EXPECT_EQ(list["symbol"]->AsString() + list["cena"]->AsString(), "T70032");
    EXPECT_EQ(list.Aggregate("SUM(cena)"), Money("2000"));
    list.Last();
    EXPECT_EQ(list["symbol"]->AsString(), "T8999");
}

TEST(TClientDataSet, WhatHasJustBeenSavedWaitsForNoOtherRows)
{
    TLongPriceList prices;
    TClientDataSet &list = prices.List;
    prices.Connection.Execute("INSERT INTO cennik (idn, symbol, cena) VALUES (3000, 'T7500', 5)");
    prices.Connection.Execute("UPDATE cennik SET cena = 6 WHERE idn = 1990");
    prices.Connection.Execute("DELETE FROM cennik WHERE idn IN (1991, 20)");
    list.RefreshRows("SELECT * FROM cennik WHERE idn IN (3000, 1990)", "idn", {3000, 1990, 1991, 20});
    EXPECT_FALSE(list.IsComplete());
    EXPECT_EQ(list.CountSoFar(), 100);
    EXPECT_EQ(list.Lookup("idn", 1990, "cena"), Money("6"));
    EXPECT_TRUE(list.Locate("idn", 3000));
    EXPECT_FALSE(list.IsComplete());

    EXPECT_SOON(list.IsComplete());
    EXPECT_EQ(list["symbol"]->AsString() + list["cena"]->AsString(), "T75005.00");
    EXPECT_EQ(list.RecordCount(), 1999);
    EXPECT_EQ(list.Aggregate("COUNT(*)"), 1999);
    EXPECT_EQ(list.Aggregate("SUM(cena)"), Money("2008"));
    EXPECT_FALSE(list.Locate("idn", 1991) || list.Locate("idn", 20));
}

TEST(TClientDataSet, WhoeverNeedsAllRowsOfALongListHasThem)
{
    using TNeed = std::function<void(TClientDataSet & list)>;
    const std::pair<const char *, TNeed> needs[] = {
        {"count", [](TClientDataSet &list) { EXPECT_EQ(list.RecordCount(), 2000); }},
        {"sum", [](TClientDataSet &list) { EXPECT_EQ(list.Aggregate("COUNT(*)"), 2000); }},
        {"search", [](TClientDataSet &list) { EXPECT_TRUE(list.Locate("idn", 7)); }},
        {"order",
         [](TClientDataSet &list) {
             list.SetIndexFieldNames("idn");
             EXPECT_EQ(list.ValueAt(0, list.FieldByName("idn")), 1);
         }},
        {"filter",
         [](TClientDataSet &list) {
             list.Narrow("idn < 8");
             EXPECT_EQ(list.CountSoFar(), 7);
         }},
        {"new row",
         [](TClientDataSet &list) {
             list.Append();
             list["symbol"]->SetValue("T0");
             list.Post();
             EXPECT_EQ(list.CountSoFar(), 2001);
         }},
        {"walk",
         [](TClientDataSet &list) {
             int count = 0;
             for (list.First(); !list.Eof(); list.Next())
                 ++count;
             EXPECT_EQ(count, 2000);
         }},
        {"clone",
         [](TClientDataSet &list) {
             TClientDataSet clone;
             clone.CloneCursor(&list);
             EXPECT_EQ(clone.RecordCount(), 2000);
         }},
    };
    for (const auto &[name, need] : needs) {
        SCOPED_TRACE(name);
        TLongPriceList prices;
        need(prices.List);
        EXPECT_TRUE(prices.List.IsComplete());
    }
}

TEST(TClientDataSet, RowsThatColleaguesChangedAreReadAgain)
{
    TPriceList prices;
    TClientDataSet &list = prices.List;
    list.SetPacketRecords(2);
    list.Open();
    prices.SetPrice("B", 20);
    list.Locate("symbol", "C");
    list.Delete();
    prices.Connection.Execute("UPDATE cennik SET cena = cena + 100 WHERE symbol IN ('A', 'B', 'C')");
    prices.Connection.Execute("DELETE FROM cennik WHERE symbol IN ('B', 'D')");
    prices.Connection.Execute("INSERT INTO cennik (symbol, cena) VALUES ('F', 6)");
    list.RefreshRows("SELECT * FROM cennik WHERE idn IN (1, 2, 3, 4, 6)", "idn", {1, 2, 3, 4, 6});
    EXPECT_EQ(prices.Shown(), "A101 B20 E5 F6") << "B is still being worked on here, C stays deleted";
    EXPECT_EQ(list.ChangeCount(), 2);
    list.UndoLastChange(true);
    EXPECT_EQ(prices.Shown(), "A101 B20 C103 E5 F6");

    // Several key fields; rows that the filter hides are no new ones.
    list.SetFilter("cena < 10");
    list.SetFiltered(true);
    list.RefreshRows("SELECT * FROM cennik WHERE idn = 1", "idn;symbol", {QVariantList{1, "A"}, QVariantList{5, "E"}});
    EXPECT_EQ(prices.Shown(), "F6");
    list.SetFiltered(false);
    EXPECT_EQ(prices.Shown(), "A101 B20 C103 F6");

    list.CancelUpdates();
    list.RefreshAllRows("SELECT * FROM cennik WHERE idn = 0", "idn");
    EXPECT_TRUE(list.IsEmpty() && list.Eof());
    list.RefreshAllRows("SELECT * FROM cennik", "idn");
    list.Next();
    EXPECT_EQ(list.RecNo(), 2);
}

TEST(TClientDataSet, CheckMarksAreNoChanges)
{
    TPriceList prices;
    TClientDataSet &list = prices.List;
    list.SetCommandText("SELECT idn, cena, symbol, '0' AS checked FROM cennik, seq_1_to_100 ORDER BY symbol");
    list.Open();
    prices.SetPrice("A", 20);
    list.MarkRow("checked", 1);
    list.SetFilter("symbol = 'B'");
    list.SetFiltered(true);
    list.SetIndexFieldNames("checked");
    list.MarkAllRows("checked", 1);
    list.SetFiltered(false);
    list.SetFilter("checked = 1");
    list.SetFiltered(true);
    EXPECT_EQ(list.RecordCount(), 101) << "the rows shown and no others";
    EXPECT_EQ(list.ChangeCount(), 1);
    list.CancelUpdates();
    EXPECT_EQ(list.RecordCount(), 101);
    list.MarkAllRows("checked", 0);
    EXPECT_TRUE(list.IsEmpty());
}

TEST(TClientDataSet, ChangesComeBackWhenTheSaveTheyBelongToFails)
{
    TPriceList prices;
    TClientDataSet &list = prices.List;
    list.Open();
    prices.SetPrice("A", 10);
    prices.SetPrice("A", 11);
    list.Locate("symbol", "C");
    list.Delete();
    list.Append();
    list.SetFieldValues("symbol;cena", QVariantList{"N", 7});
    list.Post();
    EXPECT_EQ(prices.Shown(), "A11 B2 D4 E5 N7");
    {
        const TSaveScope document(prices.Connection);
        EXPECT_EQ(list.ApplyUpdates(), 0);
        EXPECT_EQ(list["idn"]->AsInteger(), 6);
        prices.SetPrice("N", 8); // the next part of the same save goes on with the saved row
        EXPECT_EQ(list.ApplyUpdates(), 0);
        prices.SetPrice("N", 9);
    }
    EXPECT_EQ(list.ChangeCount(), 3);
    EXPECT_EQ(prices.Shown(), "A11 B2 D4 E5 N9");
    EXPECT_EQ(list["idn"]->AsInteger(), -1);
    EXPECT_EQ(list.UpdateStatus(), usInserted);

    EXPECT_EQ(list.ApplyUpdates(), 0);
    EXPECT_EQ(list.ChangeCount(), 0);
    list.Refresh();
    EXPECT_EQ(prices.Shown(), "A11 B2 D4 E5 N9");
}

/// Another price of the same goods is typed, and only then the old one deleted.
TEST(TClientDataSet, ANewRowTakesThePlaceOfADeletedOne)
{
    TPriceList prices;
    prices.Connection.Execute("ALTER TABLE cennik ADD UNIQUE KEY (symbol)");
    TClientDataSet &list = prices.List;
    list.Open();
    list.Append();
    list.SetFieldValues("symbol;cena", QVariantList{"B", 7});
    list.Post();
    list.First();
    list.Locate("cena", 2);
    list.Delete();
    EXPECT_EQ(list.ApplyUpdates(), 0);
    EXPECT_EQ(list.RecordCount(), 5);
}

TEST(TClientDataSet, TakesBackChangesStepByStepAfterAFailedSave)
{
    TPriceList prices;
    TClientDataSet &list = prices.List;
    list.Open();
    prices.SetPrice("A", 10);
    prices.SetPrice("A", 11);
    {
        const TSaveScope document(prices.Connection);
        list.ApplyUpdates();
        prices.SetPrice("A", 12);
    }
    for (const char *shown : {"A11 B2 C3 D4 E5", "A10 B2 C3 D4 E5", "A1 B2 C3 D4 E5"}) {
        EXPECT_TRUE(list.UndoLastChange(true));
        EXPECT_EQ(prices.Shown(), shown);
    }
    EXPECT_EQ(list.ChangeCount(), 0);

    // Of three changes one is refused: all or nothing, unless the caller allows it.
    list.Edit();
    prices.SetPrice("A", 20);
    prices.SetPrice("B", 21);
    prices.SetPrice("C", 22);
    prices.Connection.Execute("UPDATE cennik SET cena = 0 WHERE symbol = 'B'");
    EXPECT_THROW(list.ApplyUpdates(), EDatabaseError);
    EXPECT_EQ(list.ChangeCount(), 3);
    EXPECT_EQ(list.ApplyUpdates(1), 1);
    EXPECT_EQ(list.ChangeCount(), 1);
    list.Locate("symbol", "B");
    list.RevertRecord();
    list.Refresh();
    EXPECT_EQ(prices.Shown(), "A20 B0 C22 D4 E5");
}
