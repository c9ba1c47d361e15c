#include <platform/data/EError.h>
#include <platform/data/TClientDataSet.h>
#include <platform/data/TDataSource.h>
#include <platform/data/TDecimal.h>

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
    goods.FindNearest({Money("10")});
    EXPECT_EQ(goods["symbol"]->AsString(), "AA");

    EXPECT_THROW(goods.SetIndexName("nieznany"), EDatabaseError);
    EXPECT_EQ(goods.IndexName(), "drogie");
    goods.SetIndexName({});
    EXPECT_EQ(goods.Shown(), "SR-8 LO-1 NA-8 ZA-2 PO-1 [AA]");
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
