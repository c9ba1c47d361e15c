#include "framework/data/TPersistLayout.h"

#include "TestShells.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TDBSortAgent.h"

namespace {

struct TPersistLayout : TShellTest
{
    TPersistLayout()
    {
        Goods.SetCommandText("SELECT symbol, Nazwa, cenaewid FROM TowrNg ORDER BY symbol LIMIT 5");
        Goods.FieldDefs = {{.FieldName = "Nazwa", .DisplayLabel = "Towar"},
                           {.FieldName = "cenaewid", .DisplayLabel = "Cena", .SummaryOptions = {.FooterKind = jskSum}},
                           {.FieldName = "symbol", .DisplayLabel = "Symbol"}};
    }
    QString Look() const
    {
        QStringList columns;
        for (const TField *field : Goods.Fields())
            columns += (field->Visible() ? "" : "-") + field->DisplayLabel();
        return columns.join(u' ') + u'/' + TDBSortAgent(const_cast<TBroxSQLClientDataSet *>(&Goods)).GetSortText();
    }
    /// What a user does to the list.
    void Rearrange()
    {
        Goods["symbol"]->SetIndex(0);
        Goods["Nazwa"]->SetDisplayLabel("Co to jest");
        Goods["cenaewid"]->SetVisible(false);
        Goods["SUMcenaewid"]->SetDisplayFormat("0 zł");
        SortDataSetByField(&Goods, "Nazwa", false);
    }

    TBroxSQLClientDataSet Goods;
};

TEST_F(TPersistLayout, IsFoundAgainNextTime)
{
    QString kept;
    {
        ::TPersistLayout layout(nullptr, &Goods);
        Goods.Open();
        EXPECT_EQ(Look(), "Towar Cena Symbol/");
        Rearrange();
        Goods.Close();
        Goods.Open();
        EXPECT_EQ(Look(), "Symbol Co to jest -Cena/Nazwa=1");
        EXPECT_EQ(Goods["SUMcenaewid"]->DisplayFormat(), "0 zł");
        kept = layout.GetPropsText();
        Goods.Close();
        Goods.SetIndexName({});
    }
    // The next day the program has another column, and another name for one.
    Goods.SetCommandText("SELECT symbol, Nazwa, cenaewid, waga FROM TowrNg");
    Goods.FieldDefs["cenaewid"].Version = "2";
    Goods.FieldDefs["cenaewid"].DisplayLabel = "Cena ewid.";
    Goods.FieldDefs["waga"].DisplayLabel = "Waga";
    Goods.FieldDefs["symbol"].DisplayLabel = "Indeks";
    ::TPersistLayout layout(nullptr, &Goods);
    layout.SetPropsText(kept);
    Goods.Open();
    EXPECT_EQ(Look(), "Indeks Waga Co to jest Cena ewid./Nazwa=1");
    layout.RestoreInitialProps();
    EXPECT_EQ(Look(), "Towar Cena ewid. Indeks Waga/");
}

TEST_F(TPersistLayout, WhereRowsAreTypedTheirOrderOnlyPasses)
{
    Goods.SetIndexFieldNames("symbol");
    ::TPersistLayout older;
    older.IndexInfo = "Nazwa=1";
    for (const bool wasSorted : {false, true}) {
        {
            ::TPersistLayout layout(nullptr, &Goods);
            layout.HasPassingOrder = true;
            if (wasSorted)
                layout.SetPropsText(older.GetPropsText());
            Goods.Open();
            SortDataSetByField(&Goods, "Nazwa", false);
            EXPECT_FALSE(layout.GetPropsText().contains("Nazwa=1"));
            EXPECT_EQ(TDBSortAgent(&Goods).GetSortText(), "Nazwa=1") << "while he looks at them";
            Goods.Close();
            Goods.Open();
            EXPECT_EQ(TDBSortAgent(&Goods).GetSortText(), "symbol=0") << "with the next record";
            SortDataSetByField(&Goods, "Nazwa", false);
            layout.EndPassingOrder();
        }
        EXPECT_EQ(TDBSortAgent(&Goods).GetSortText(), "symbol=0") << "with the next card";
    }
}

TEST_F(TPersistLayout, ListsBeginWithTheFirstRowOfTheUsersOrder)
{
    ::TPersistLayout kept;
    kept.IndexInfo = "symbol=1";
    for (const bool isOpen : {false, true}) { // a list may get its rows later than its look
        ::TPersistLayout layout;
        if (isOpen)
            layout.SetDataSet(&Goods);
        layout.SetPropsText(kept.GetPropsText());
        layout.SetDataSet(&Goods);
        Goods.Open();
        EXPECT_EQ(TDBSortAgent(&Goods).GetSortText(), "symbol=1");
        EXPECT_EQ(Goods.RecNo(), 1);
        Goods.SetIndexName({});
        Goods.First();
    }
}

TEST_F(TPersistLayout, TheProgramsOrderIsKnownHoweverOftenTheRowsAreRead)
{
    Goods.SetIndexFieldNames("symbol");
    ::TPersistLayout layout(nullptr, &Goods);
    layout.GetPropsText(); // nothing is stored yet
    Goods.Open();
    SortDataSetByField(&Goods, "Nazwa", false);
    for (int time = 0; time < 2; ++time) {
        Goods.Close();
        Goods.Open();
        EXPECT_EQ(Look(), "Towar Cena Symbol/Nazwa=1");
    }
    layout.IndexInfo.clear();
    layout.RestoreInitialProps();
    EXPECT_EQ(Look(), "Towar Cena Symbol/symbol=0");
}

TEST_F(TPersistLayout, WhatIsNotNeededNowIsNoWishOfTheUser)
{
    ::TPersistLayout layout(nullptr, &Goods);
    Goods.Open();
    ShowWhileNeeded(*Goods["cenaewid"], false);
    EXPECT_EQ(Look(), "Towar -Cena Symbol/");
    const QString kept = layout.GetPropsText();
    layout.SetPropsText(kept);
    EXPECT_EQ(Look(), "Towar -Cena Symbol/");
    ShowWhileNeeded(*Goods["cenaewid"], true);
    EXPECT_EQ(Look(), "Towar Cena Symbol/");
    ShowWhileNeeded(*Goods["cenaewid"], false);
    Goods.Close();
    Goods.Open();
    EXPECT_EQ(Look(), "Towar Cena Symbol/");
}

TEST_F(TPersistLayout, NeverShowsWhatNobodyMaySee)
{
    ::TPersistLayout layout(nullptr, &Goods);
    Goods.Open();
    const QString kept = layout.GetPropsText();
    Goods.Close();
    Goods.FieldDefs["cenaewid"].ExtOptions.NeverVisible = true;
    Goods.Open();
    layout.SetPropsText(kept);
    EXPECT_EQ(Look(), "Towar -Cena Symbol/");
    ShowWhileNeeded(*Goods["cenaewid"], true);
    EXPECT_EQ(Look(), "Towar -Cena Symbol/");
}

TEST_F(TPersistLayout, WhatARightHidesComesBackWithIt)
{
    const auto allow = [this](bool allowed) {
        for (const char *const column : {"cenaewid", "netto"})
            Goods.FieldDefs[column].ExtOptions.NeverVisible = !allowed;
    };
    Goods.FieldDefs["netto"] = {
        .FieldName = "netto", .DisplayLabel = "Netto", .FieldKind = fkCalculated, .DataType = ftCurrency};
    // What he sees now, and what he once kept: layouts used to take hidden columns for his wish.
    for (const bool isOld : {false, true}) {
        ::TPersistLayout layout(nullptr, &Goods);
        allow(false);
        Goods.Open();
        if (isOld)
            layout.SetPropsText("cenaewid=cenaewid|1|Cena|_|12|0|0|1|0\nnetto=netto|3|Netto|_|12|0|0|1|0\n");
        EXPECT_EQ(Look(), "Towar -Cena Symbol -Netto/");
        const QString kept = layout.GetPropsText();
        allow(true); // while the list is open
        Goods.Close();
        Goods.Open();
        EXPECT_EQ(Look(), "Towar Cena Symbol Netto/") << isOld;
        layout.SetPropsText(kept);
        EXPECT_EQ(Look(), "Towar Cena Symbol Netto/") << isOld;
        Goods.Close();
    }
}

TEST_F(TPersistLayout, ReadsOlderOnes)
{
    for (const char *const text :
         {"cenaewid=cenaewid|0|Cena!|#,##0.00;-#,##0.00;\"\"|12|0|1|1|0\r\nsymbol=symbol|2|_|_|9|0|0|0|0\r\n"
          "Nazwa=Nazwa|1|Towar!|_|30|0|1|2|0\r\n",
          "cenaewid=cenaewid;0;Cena!;#,##0.00;-#,##0.00;\"\";12;0;1;1;0\nsymbol=symbol;2;_;_;9;0;0;0;0\n"
          "Nazwa=Nazwa;1;Towar!;_;30;0;1;2;0"}) {
        ::TPersistLayout layout(nullptr, &Goods);
        Goods.Open();
        layout.SetPropsText(text);
        EXPECT_EQ(Look(), "Cena! Towar! -Symbol/") << text;
        EXPECT_EQ(Goods["cenaewid"]->DisplayFormat(), "#,##0.00;-#,##0.00;\"\"");
        EXPECT_EQ(Goods["cenaewid"]->DisplayWidth(), 12);
        EXPECT_TRUE(Goods["Nazwa"]->Alignment() & Qt::AlignHCenter);
        Goods.Close();
    }
}

TEST_F(TPersistLayout, TheOrderOfOlderLayoutsIsKept)
{
    for (const auto &[stored, order] : {std::pair("IndexFieldNames = 'Nazwa;symbol'", "Nazwa=0;symbol=0"),
                                        {"IndexName = 'symbol'", "symbol=0"},
                                        {"IndexName = 'symbol'\n  IndexInfo = 'Nazwa=1'", "Nazwa=1"}}) {
        ::TPersistLayout layout(nullptr, &Goods);
        layout.SetPropsText(QString("object TPersistLayout\n  %1\nend\n").arg(stored));
        Goods.Open();
        EXPECT_EQ(Look().section('/', 1), order);
        Goods.Close();
    }
}

} // namespace
