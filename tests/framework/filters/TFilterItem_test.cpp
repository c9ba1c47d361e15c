#include <QVariantList>

#include "framework/filters/TFilterItem.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TBxParams.h"
#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestServer.h"

namespace {

/// Goods with everything that has ever broken a condition.
class TFilterItem : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        Connection = new TSQLConnection;
        Connection->SetParams(TTestServer::Instance().Params());
        Connection->Open();
        ::SqlWork->SetConnection(Connection);
        Connection->Execute("CREATE TEMPORARY TABLE t (id INT, nazwa VARCHAR(60), ilosc DECIMAL(18,4), dzien DATE, "
                            "chwila DATETIME, slowa VARCHAR(60)) COLLATE utf8mb4_polish_ci");
        Connection->Execute("INSERT INTO t VALUES "
                            "(1, 'Blacha 5 mm', 1.5, '2026-03-01', '2026-03-01 00:00:00', '1;12'), "
                            "(2, 'blacha O''Neil', 2, '2026-03-31', '2026-03-31 23:59:59', '12;15'), "
                            "(3, 'Rabat 5%', 10, '2026-04-01', '2026-04-01 00:00:00', '121'), "
                            "(4, 'C:\\\\plik_1', 0, '2025-12-31', '2025-12-31 08:30:00', ''), "
                            "(5, 'Śruba 🔩 \"M8\"', -3, '2026-03-15', '2026-03-15 08:30:20', '15'), "
                            "(6, NULL, NULL, NULL, NULL, NULL)");
    }
    static void TearDownTestSuite()
    {
        ::SqlWork->SetConnection(nullptr);
        delete Connection;
    }

    using TRows = QList<int>;

    /// What the server finds, and what the workstation lets through.
    static std::pair<TRows, TRows> Find(const QList<::TFilterItem> &items)
    {
        TFilterCollection filters;
        for (const ::TFilterItem &item : items)
            *filters.Add() = ::TFilterItem(item).On();
        std::pair<TRows, TRows> found;
        const auto rows =
            ::SqlWork->OpenClientDataSet(AddSQLWhere("SELECT * FROM t ORDER BY id", filters.BuildWhere(oaAND)));
        for (; !rows->Eof(); rows->Next())
            found.first += rows->FieldByName("id")->AsInteger();
        const auto all = ::SqlWork->OpenClientDataSet("SELECT * FROM t ORDER BY id");
        for (const auto &item : filters)
            item->KindFilter = kfLocal;
        for (; !all->Eof(); all->Next()) {
            if (filters.AcceptRecord(*all))
                found.second += all->FieldByName("id")->AsInteger();
        }
        return found;
    }

    static inline TSQLConnection *Connection = nullptr;
};

::TFilterItem With(::TFilterItem item, TFilterFlag flag, const QVariant &low, const QVariant &high = {},
                   bool neg = false)
{
    item.Flag = flag;
    item.ValueDown = low;
    item.ValueUp = high;
    if (flag == ffIN)
        item.ValueArrayIN.AddValues(low.toList());
    item.Neg = neg;
    return item;
}

/// A list that has been open for a day shows the new one, too.
TEST(FilterDays, AreCountedFromTodayWhereverTheyGo)
{
    auto proposed = Filter("dzien", "Dzień").Type(ftDate), shown = proposed;
    proposed.ValueDown = -31;
    shown.TakeState(proposed);
    EXPECT_EQ(shown.Typed(shown.ValueDown), QDate::currentDate().addDays(-31));
    EXPECT_EQ(shown.Typed(shown.ValueUp), QDate::currentDate());
}

TEST_F(TFilterItem, TheServerAndTheWorkstationFindTheSameRows)
{
    const auto name = Filter("t.nazwa", "Nazwa"), words = Filter("slowa", "Słowa");
    const auto quantity = Filter("t.ilosc", "Ilość").Type(ftFMTBcd);
    const auto day = Filter("t.dzien", "Dzień").Type(ftDate), moment = Filter("t.chwila", "Chwila").Type(ftDateTime);
    const QDate first(2026, 3, 1), last(2026, 3, 31), today = QDate::currentDate();
    const TRows everything{1, 2, 3, 4, 5, 6};
    auto exactCase = With(name, ffLikeBegin, "blacha"), exactRange = With(name, ffBetween, "b", "ż");
    exactCase.CaseSensitive = exactRange.CaseSensitive = true;

    const struct
    {
        ::TFilterItem Item;
        TRows Found;
    } cases[] = {
        {With(name, ffEqu, "blacha o'neil"), {2}},
        {With(name, ffEqu, "rabat 5%"), {3}},
        {With(name, ffLike, "O'N"), {2}},
        {With(name, ffLike, "\"M8\""), {5}},
        {With(name, ffLike, "🔩"), {5}},
        {With(name, ffLike, "C:\\plik"), {4}},
        {With(name, ffLike, "rabat 5%"), {3}},
        {With(name, ffLike, "%\\plik__"), {4}}, // a pattern
        {With(name, ffLike, "5%"), {}},
        {With(name, ffLike, ""), everything},
        {With(name, ffLikeBegin, "blacha"), {1, 2}},
        {With(name, ffLikeBegin, "%5"), {}},
        {exactCase, {2}},
        {exactRange, {1, 2, 3, 4, 5}},
        {With(name, ffLikeBegin, "blacha", {}, true), {3, 4, 5}}, // no relation holds without a value
        {With(name, ffBetween, "blacha", "c"), {1, 2}},
        {With(name, ffIN, QVariantList{"rabat 5%", "Blacha O'Neil"}), {2, 3}},
        {With(name, ffIN, QVariantList{}, {}, true), everything},

        {With(quantity, ffEqu, "1,5"), {1}},
        {With(quantity, ffLess, 0), {4, 5}},
        {With(quantity, ffGreater, 2), {2, 3}},
        {With(quantity, ffBetween, "0", "2,00"), {1, 2, 4}},
        {With(quantity, ffBetween, "", "2"), {1, 2, 4, 5}}, // open at one end
        {With(quantity, ffEqu, ""), everything},

        {With(day, ffEqu, last), {2}},
        {With(day, ffBetween, first, last), {1, 2, 5}},
        {With(day, ffBetween, int(today.daysTo(first)), int(today.daysTo(last))), {1, 2, 5}}, // from today
        {With(day, ffLess, first), {1, 4}},
        {With(day, ffGreater, last), {2, 3}},
        {With(moment, ffEqu, last), {2}}, // a day is all of it
        {With(moment, ffBetween, first, last), {1, 2, 5}},
        {With(moment, ffLess, last), {1, 2, 4, 5}},
        {With(moment, ffEqu, QDateTime(QDate(2026, 3, 15), QTime(8, 30))), {5}}, // to the minute
        {With(moment, ffBetween, first, last, true), {3, 4}},

        {With(words, ffAND, "12"), {1, 2}},
        {With(words, ffAND, "15;12"), {2}},
        {With(words, ffAND, ";"), everything},
    };
    for (const auto &[item, found] : cases) {
        SCOPED_TRACE(item.GetDescription().toStdString() + " -- " + item.GetSQLCondition().ToString().toStdString());
        const auto [byServer, here] = Find({item});
        EXPECT_EQ(byServer, found);
        EXPECT_EQ(here, found);
    }
    EXPECT_EQ(Find({With(name, ffLike, "a"), With(quantity, ffGreater, 2)}).first, (TRows{2, 3}));
}

TEST_F(TFilterItem, WhatCannotBeReadIsRefusedByName)
{
    for (const auto &item : {With(Filter("ilosc", "Ilość").Type(ftInteger), ffEqu, "12; DROP TABLE t"),
                             With(Filter("dzien", "Dzień").Type(ftDate), ffEqu, "wczoraj")}) {
        try {
            item.GetSQLCondition();
            FAIL();
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains(item.DisplayLabel)) << error.what();
        }
    }
    const auto today = Filter("dzien", "Dzień").Type(ftDate);
    EXPECT_EQ(today.Typed({}), QDate::currentDate()) << "a day nobody chose";
    EXPECT_TRUE(today.GetDescription().contains(QLocale().toString(QDate::currentDate(), QLocale::ShortFormat)))
        << today.GetDescription().toStdString();
}

QString SqlOf(const ::TFilterItem &item)
{
    return item.GetSQLCondition().ToString();
}

TEST_F(TFilterItem, ConditionsAreJoinedWithWhatTheProgramAddsToThem)
{
    auto item = With(Filter("t.x", "X").Type(ftInteger), ffEqu, 5, {}, true);
    EXPECT_EQ(SqlOf(item), "not (t.x = 5)");
    item.ExtraAndStatement = "t.typ = 1";
    EXPECT_EQ(SqlOf(item), "(t.typ = 1 AND not (t.x = 5))");
    item.OnCustomSQLStatement = [](const ::TFilterItem &, TSqlText &condition) { condition = "EXISTS " + condition; };
    EXPECT_EQ(SqlOf(item), "EXISTS (t.typ = 1 AND not (t.x = 5))");

    EXPECT_EQ(SqlOf(With(Filter("date(C.czas)", ""), ffLogic, {})), "(date(C.czas))");
    auto own = With(Filter("wolne", ""), ffLogicSQL, {}, {}, true);
    own.LookUpSQL = "EXISTS (SELECT 1 FROM t)";
    EXPECT_EQ(SqlOf(own), "not EXISTS (SELECT 1 FROM t)");

    TFilterCollection filters;
    filters.Define({With(Filter("t.a", "").Type(ftInteger), ffEqu, 1).On(),
                    With(Filter("t.b", "").Type(ftInteger), ffEqu, 2).On(),
                    With(Filter("t.c", "").Type(ftInteger), ffEqu, 3).On(), With(Filter("t.d", ""), ffEqu, 4).On(),
                    Filter("t.e", "")});
    filters[2].KindFilter = kfLocal;
    filters[3].KindFilter = kfParam;
    EXPECT_EQ(filters.BuildWhere(oaAND).ToString(), "((t.a = 1) AND (t.b = 2))");
    EXPECT_EQ(filters.CountNonParam(), 4);
    EXPECT_THROW(filters.Define({Filter("x.A", "")}), EError) << "two of one name could not be told apart in profiles";
}

TEST_F(TFilterItem, AGroupAsksForWhatItsConditionsFindTogether)
{
    const auto part = [](const char *name, TFieldType type = ftString) {
        ::TFilterItem item = Filter("value", name).Named(name).Type(type).Flags({ffEqu, ffLike}, ffLike);
        item.ExtraAndStatement = TSqlText("Pak_FieldName = ?", QString(name));
        return item;
    };
    ::TFilterItem group = Filter("Zlecenia", "Zlecenia")
                              .Nested({part("Inwestor"), part("Miasto"), part("Uwagi")}, oaOR,
                                      "(SELECT COUNT(DISTINCT Pak_FieldName) FROM v WHERE Parent = C.GUID) = %d ");
    group.Active = true;
    EXPECT_FALSE(group.IsActive()) << "none of its conditions is";
    EXPECT_EQ(SqlOf(group), "");
    for (const char *const name : {"inwestor", "miasto"}) {
        group.NestedFilters.FindByName(name)->Active = true;
        group.NestedFilters.FindByName(name)->ValueDown = "Łódź";
    }
    group.NestedFilters.FindByName("uwagi")->Active = true; // without a value it asks for nothing
    EXPECT_TRUE(group.IsActive());
    EXPECT_EQ(group.GetSentence(), "Zlecenia: Inwestor zawiera \"Łódź\" i Miasto zawiera \"Łódź\"");
    EXPECT_EQ(SqlOf(group).simplified(), "(SELECT COUNT(DISTINCT Pak_FieldName) FROM v WHERE (Parent = C.GUID) AND ("
                                         "((Pak_FieldName = 'Inwestor' AND (value LIKE '%Łódź%')) OR "
                                         "(Pak_FieldName = 'Miasto' AND (value LIKE '%Łódź%')))) ) = 2");

    ::TFilterItem chosen = With(Filter("cecha", ""), ffIN, QVariantList{7, 8});
    chosen.SubSelectSQL = "#objGUID# IN (SELECT GUID FROM cechy WHERE #FilterItem#)";
    ::TFilterItem features = Filter("T.GUID", "Cechy").Nested({chosen.On()}, oaAND);
    EXPECT_EQ(SqlOf(features), "(T.GUID IN (SELECT GUID FROM cechy WHERE (cecha in ('7','8'))))");
}

TEST_F(TFilterItem, PeopleReadNamesInsteadOfKeys)
{
    ::TFilterItem item =
        With(Filter("t.id", "Towar").Type(ftInteger).LookUp("id", "nazwa;id", "SELECT * FROM t"), ffEqu, "2", {}, true);
    EXPECT_EQ(item.GetDescription(), " • neg. Towar = \"2\"");
    TFilterCollection filters;
    filters.Define({item.On(), With(Filter("t.slowa", "Słowa"), ffLike, "x").On(), Filter("t.x", "X")});
    EXPECT_EQ(filters.GetInfoText(), " • neg. Towar = \"blacha O'Neil\"\n • Słowa zawiera się w \"x\"");
    filters[0].ValueDown = 3; // set by the program
    EXPECT_EQ(filters[0].GetSentence(), "Towar ≠ \"3\"") << "no other's name";
    EXPECT_EQ(filters[1].GetSentence(), "Słowa zawiera \"x\"");
    EXPECT_EQ(filters.GetDescriptionText(", ", "ID"), " • Słowa zawiera się w \"x\"");
}

TEST_F(TFilterItem, AParameterOfASavedQueryIsTakenFromItsFilter)
{
    TFilterCollection filters;
    filters.Define({Filter("okres", "Okres").Type(ftDate)});
    filters[0].KindFilter = kfParam;
    TBxParamPersist from, to;
    from.FilterName = to.FilterName = "Okres";
    to.FilterValueKind = TBxParamPersist::pfvkFilterUpValue;
    for (TBxParamPersist *const param : {&from, &to})
        param->SetDataType(ftDate);
    from.SetValue(QDate(2026, 1, 1));

    filters.LoadFromParams({&from, &to});
    EXPECT_EQ(filters[0].ValueDown, QDate(2026, 1, 1));
    filters[0].ValueUp = QDate(2026, 1, 31);
    filters.StoreToParams({&from, &to});
    EXPECT_FALSE(to.FilterValue.isValid()) << "the user has not switched it on";
    filters[0].Active = true;
    filters.StoreToParams({&from, &to});
    EXPECT_EQ(to.FilterValue, QDate(2026, 1, 31));
}

TEST_F(TFilterItem, AQuickSearchLooksForEveryWordInEveryField)
{
    const auto condition = [](const char *fields, const char *text) {
        return BuildSearchCondition(fields, QString::fromUtf8(text)).ToString();
    };
    EXPECT_EQ(condition("nazwa;symbol", "ab cd"), "((nazwa like '%ab%') OR (symbol like '%ab%')) AND "
                                                  "((nazwa like '%cd%') OR (symbol like '%cd%'))");
    EXPECT_EQ(condition("nazwa", "stal nierdz. | mosiądz"),
              "((nazwa like '%stal nierdz. %')) OR ((nazwa like '% mosiądz%'))");
    EXPECT_EQ(condition("nazwa", "O'Neil&"), "((nazwa like '%O\\'Neil%'))");
    EXPECT_EQ(condition("nazwa", "5%"), "((nazwa like '%5\\\\%%'))");
    EXPECT_EQ(condition("", "ab"), "");
    EXPECT_EQ(condition("nazwa", "  "), "");
}

} // namespace
