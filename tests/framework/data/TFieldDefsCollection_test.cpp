#include "framework/data/TFieldDefsConteners.h"
#include "framework/props/PublishedProps.h"

#include "TestShells.h"

namespace {

struct TFieldDefsCollection : TShellTest
{
    TFieldDefsCollection()
    {
        Goods.SetCommandText("SELECT symbol, LEFT(Nazwa, 5) AS Nazwa, cenaewid, waga, 1 AS typ FROM TowrNg "
                             "WHERE cenaewid > 0 ORDER BY symbol LIMIT 3");
    }
    /// The columns shown, as their titles say.
    QString Titles() const
    {
        QStringList titles;
        for (const TField *field : Goods.Fields())
            if (field->Visible())
                titles += field->DisplayLabel();
        return titles.join(u' ');
    }

    TBroxSQLClientDataSet Goods;
};

TEST_F(TFieldDefsCollection, AMisspeltColumnRaises)
{
    Goods.FieldDefs = {{.FieldName = "symbol"}, {.FieldName = "nzawa"}};
    EXPECT_THROW(Goods.Open(), EUnknownField);
}

TEST_F(TFieldDefsCollection, DescribeWhatAListShows)
{
    Goods.FieldDefs = {
        {.FieldName = "NAZWA", .DisplayLabel = "Towar", .Size = 60},
        {.FieldName = "cenaewid", .DisplayLabel = "Cena", .DataType = ftCurrency},
        {.FieldName = "typ", .DisplayLabel = "Rodzaj", .EditorOptions = {ekChoice, {"towar", "usługa"}, {"0", "1"}}},
        {.FieldName = "netto", .DisplayLabel = "Netto", .FieldKind = fkCalculated, .DataType = ftCurrency},
        {.FieldName = "brak", .Optional = true, .DisplayLabel = "Nie ma"},
        {.FieldName = "waga", .DisplayLabel = "Waga", .ExtOptions = {.NeverVisible = true}},
    };
    Goods.Open();
    EXPECT_EQ(Titles(), "Towar Cena Rodzaj Netto"); // and no symbol: it has no definition
    EXPECT_EQ(Goods["typ"]->DisplayText(), "usługa");
    Goods.Edit();
    Goods["typ"]->SetText("Towar");
    Goods["Nazwa"]->SetText("Blacha trapezowa T18");
    EXPECT_EQ(Goods["typ"]->AsInteger(), 0);
    EXPECT_EQ(Goods["Nazwa"]->AsString(), "Blacha trapezowa T18");
    Goods["cenaewid"]->SetValue(1234.5);
    EXPECT_EQ(Goods["cenaewid"]->DisplayText(), "1\u00A0234,50");
    Goods["cenaewid"]->SetValue(0);
    EXPECT_EQ(Goods["cenaewid"]->DisplayText(), "");
    Goods.Close();

    Goods.FieldDefs["*"];
    Goods.Open();
    EXPECT_EQ(Titles(), "Towar Cena Rodzaj Netto symbol");
}

TEST_F(TFieldDefsCollection, AMaskShapesWhatIsShownAndTyped)
{
    Goods.SetCommandText("SELECT '35001' AS kod");
    Goods.FieldDefs["kod"].EditMask = "00-000;0";
    Goods.Open();
    EXPECT_EQ(Goods["kod"]->DisplayText(), "35-001");
    Goods.Edit();
    EXPECT_THROW(Goods["kod"]->SetText("00-95"), EDatabaseError);
    Goods["kod"]->SetText("00-950");
    EXPECT_EQ(Goods["kod"]->AsString(), "00950");
}

TEST_F(TFieldDefsCollection, HasSumsBelowTheList)
{
    Goods.SetCommandText("SELECT 2 AS Ilosc, 5 AS cena, 0 AS SUMcena UNION ALL SELECT 4, 6, 0");
    Goods.FieldDefs = {
        {.FieldName = "*"},
        {.FieldName = "Ilosc", .DisplayFormat = "0.0", .SummaryOptions = {.FooterKind = jskCount}},
        {.FieldName = "cena", .SummaryOptions = {.FooterFormat = "0 zł", .AggExpression = "Sum(Ilosc * cena)"}},
    };
    Goods.Open();
    EXPECT_EQ(Goods["SUMIlosc"]->DisplayText(), "2,0");
    EXPECT_EQ(Goods["_cena"]->DisplayText(), "34 zł"); // a column is called SUMcena
}

/// A user has moved and renamed columns; the program's definitions have changed since.
TEST_F(TFieldDefsCollection, TakeOverWhatAUserMadeOfThem)
{
    const ::TFieldDefsCollection kept = {
        {.FieldName = "c", .DisplayLabel = "C!", .DisplayWidth = 9},
        {.FieldName = "a", .DisplayLabel = "A!", .DisplayWidth = 9, .Visible = false, .Version = "2"},
        {.FieldName = "b", .DisplayLabel = "B!", .DisplayWidth = 9, .Version = "1"},
    };
    const std::pair<TLayoutPart, const char *> cases[] = {
        {lpAll, "C!9 -A!9 b5 new5"},      {lpColumns, "c9 -a9 b5 new5"}, {lpLook, "A!5 b5 new5 C!5"},
        {lpVisibility, "-a5 b5 new5 c5"}, {lpPosition, "c5 a5 b5 new5"}, {lpWidth, "a9 b5 new5 c9"},
    };
    for (const auto &[part, expected] : cases) {
        ::TFieldDefsCollection columns = {
            {.FieldName = "a", .DisplayLabel = "a", .DisplayWidth = 5, .Version = "2"},
            {.FieldName = "b", .DisplayLabel = "b", .DisplayWidth = 5, .Version = "2"},
            {.FieldName = "new", .DisplayLabel = "new", .DisplayWidth = 5},
            {.FieldName = "c", .DisplayLabel = "c", .DisplayWidth = 5},
        };
        columns.CopyLayoutFrom(kept, part);
        QStringList shown;
        for (const auto &column : columns)
            shown += (column->Visible ? "" : "-") + column->DisplayLabel + QString::number(column->DisplayWidth);
        EXPECT_EQ(shown.join(u' '), expected) << part;
    }
}

TEST_F(TFieldDefsCollection, EveryKindOfEditorIsStored)
{
    for (int kind = ekAuto; kind <= ekShown; ++kind) {
        TFieldDefsEditorOptions options{.EditorProps = TEditKind(kind)}, restored;
        EXPECT_TRUE(WriteProps(&restored, ReadProps(&options)).isEmpty()) << kind;
        EXPECT_EQ(restored, options) << kind;
    }
}

TEST_F(TFieldDefsCollection, ReadWhatOlderVersionsStored)
{
    TFieldDefsConteners stored;
    stored.SetPropsText("object X: TFieldDefsConteners\n  FieldDefs = <\n    item\n      DataType = ftBCD\n"
                        "      FieldName = 'wart'\n      DisplayLabel = 'Wsp''ółczynnik'\n      FieldIndex = 3\n"
                        "      EditorOptions.EditorProps = epCurrencyEdit\n      TimeOptions.Active = True\n"
                        "      TimeOptions.TimeFormat = '#dTM'\n    end>\nend\n");
    ASSERT_EQ(stored.FieldDefs.Count(), 1);
    const TFieldDefsItem &column = stored.FieldDefs[0];
    EXPECT_EQ(column.DisplayLabel, "Współczynnik");
    EXPECT_EQ(column.DataType, ftCurrency);
    EXPECT_EQ(column.EditorOptions.EditorProps, ekNumber);
    EXPECT_EQ(column.DisplayFormat, "TM#d");
}

} // namespace
