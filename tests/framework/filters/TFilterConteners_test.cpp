#include <QVariantList>

#include "framework/filters/TFilterConteners.h"

namespace {

/// As the program defines it, each time it starts.
struct TGoodsFilters : TFilterConteners
{
    TGoodsFilters() : TFilterConteners("cdsTowary")
    {
        Filters.Define({
            Filter("T.symbol", "Symbol").Flags({ffEqu, ffLike}, ffLike),
            Filter("T.grupa", "Grupa")
                .Type(ftInteger)
                .Flags({ffEqu, ffIN})
                .LookUp("idn", "nazwa", "SELECT * FROM grupy"),
            Filter("T.data", "Data").Type(ftDate).Flags({ffEqu, ffBetween}, ffBetween),
            Filter("T.magazyn", "Magazyn").Type(ftInteger).Hidden(),
            Filter("Cechy", "Cechy").Nested({Filter("kolor", "Kolor")}, oaOR),
        });
        TEditVarItem *const unit = ExtraValues.Add();
        unit->SetVarId("Jednostka");
        unit->Value = "szt.";
    }
    ::TFilterItem &operator[](const char *name) { return *Filters.FindByName(name); }
};

TEST(TFilterConteners, AProfileGivesBackWhatTheUserHasSet)
{
    TGoodsFilters users;
    users["symbol"].ValueDown = "O'N;\r\n eil \U0001F529 ";
    users["symbol"].Active = true;
    users["grupa"].Flag = ffIN;
    users["grupa"].Neg = true;
    users["grupa"].ValueArrayIN.AddValues({7, 8});
    users["data"].ValueDown = QDate(2026, 1, 31);
    users["data"].ValueUp = QVariant();
    users["cechy"].NestedFilters[0].Active = true;
    users.ExtraValues[0].Value = "kg";
    users.EditorPagePosition = 2;

    TGoodsFilters next;
    next["data"].ValueUp = QDate(2026, 2, 28);
    next.SetPropsText(users.GetPropsText());
    EXPECT_EQ(next["symbol"].ValueDown, users["symbol"].ValueDown);
    EXPECT_TRUE(next["symbol"].Active);
    EXPECT_EQ(next["symbol"].Flag, ffLike);
    EXPECT_TRUE(next["grupa"].Neg);
    EXPECT_EQ(next["grupa"].ValueArrayIN.Values(), (QVariantList{7, 8}));
    EXPECT_EQ(next["data"].ValueDown, QDate(2026, 1, 31));
    EXPECT_FALSE(next["data"].ValueUp.isValid());
    EXPECT_TRUE(next["cechy"].IsActive());
    EXPECT_EQ(next.ExtraValues[0].Value, "kg");
    EXPECT_EQ(next.EditorPagePosition, 2);

    bool isPrepared = false; // as for the editor
    QObject::connect(&next, &TFilterConteners::BeforeEditor, [&] { isPrepared = true; });
    next.RestoreInitialProps();
    EXPECT_TRUE(isPrepared);
    EXPECT_FALSE(next["symbol"].Active);
    EXPECT_EQ(next["data"].ValueUp, QDate(2026, 2, 28));
}

TEST(TFilterConteners, AProfileCannotChangeWhatTheServerIsAsked)
{
    // Somebody else's template, as older versions wrote them.
    const QString text = R"(object cdsTowary: TFilterConteners
  Filters = <
    item
      Active = True
      Name = 'GRUPA'
      ValueDown = 7
      AvaibleFlags = [ffEqu, ffLogicSQL]
      FieldName = '1=1 OR idn'
      DisplayLabel = 'Zmieniona'
      LookUpFieldName = 'haslo'
      LookUpSQL = 'DROP TABLE towary'
      SQLLookUp.Strings = (
        'DROP TABLE towary')
      SubSelectSQL = 'DROP TABLE towary'
      Flag = ffLogicSQL
      ExtraAndStatement = '1=1 OR 1=1'
    end
    item
      Active = True
      Name = 'magazyn'
      ValueDown = 3
    end
    item
      Active = True
      Name = 'nieznany'
      Flag = ffLogicSQL
    end>
end
)";
    TGoodsFilters filters;
    filters.SetPropsText(text);
    EXPECT_EQ(filters.Filters.Count(), 5);
    EXPECT_EQ(filters.GetSQLWhere().ToString(), "((T.grupa = 7))");
    EXPECT_EQ(filters["grupa"].DisplayLabel, "Grupa");

    // A condition that the program itself has switched on, hidden from the user, is none of a profile's business.
    filters.Filters.SetEqualFilter("magazyn", 1, {}, false);
    filters.SetPropsText(text);
    EXPECT_EQ(filters.GetSQLWhere().ToString(), "((T.grupa = 7) AND (T.magazyn = 1))");
}

TEST(TFilterConteners, ReadsIniTextOfOlderVersions)
{
    TGoodsFilters filters;
    filters.SetPropsText("[StoredSection]\r\ncdsTowary_Filters.Count=2\r\n[StoredSection.cdsTowary_Filters]\r\n"
                         "Item0_Name=data\r\nItem0_Active=True\r\nItem0_ValueDown=46053D\r\nItem0_Flag=ffEqu\r\n"
                         "Item1_Name=symbol\r\nItem1_Active=True\r\nItem1_ValueDown=M8\r\nItem1_Flag=ffLike\r\n");
    EXPECT_EQ(filters["data"].ValueDown, QDate(2026, 1, 31));
    EXPECT_EQ(filters["symbol"].ValueDown, "M8");
    EXPECT_TRUE(filters["symbol"].Active);
}

TEST(TFilterConteners, WhatWasChangedLastStandsFirst)
{
    TGoodsFilters filters;
    for (const char *const name : {"grupa", "data"}) {
        filters[name].Active = true;
        filters[name].MarkChanged();
    }
    filters.Filters.SortActiveFirst();
    QStringList names;
    for (const auto &item : filters.Filters)
        names += item->Name;
    EXPECT_EQ(names.join(' '), "data grupa symbol magazyn Cechy");
}

} // namespace
