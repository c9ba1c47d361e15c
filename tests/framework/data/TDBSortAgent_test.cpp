#include <QVariantList>

#include "framework/data/TDBSortAgent.h"

namespace {

struct TColumns : TClientDataSet
{
    TColumns()
    {
        for (const char *name : {"a", "b", "c"}) {
            auto *const field = new TIntegerField;
            field->SetFieldName(name);
            field->SetDataSet(this);
        }
        CreateDataSet();
        for (const QVariantList &row : {QVariantList{2, 1, 1}, {1, 2, 2}, {2, 2, 3}, {1, 1, 4}}) {
            Append();
            SetFieldValues("a;b;c", row);
            Post();
        }
    }
    /// Column c from top to bottom.
    QString Order() const
    {
        QString order;
        for (int row = 0; row < RecordCount(); ++row)
            order += DisplayTextAt(row, FieldByName("c"));
        return order;
    }
};

} // namespace

TEST(TDBSortAgent, SortsAsTextsAndTitlesSay)
{
    TColumns list;
    TDBSortAgent agent(&list);
    const std::tuple<const char *, const char *, const char *> texts[] = {
        {"a=0;b=1", "2431", "a=0;b=1"}, {"b;a=1", "1432", "b=0;a=1"}, {"brak=1;c=1", "4321", "c=1"},
        {"brak=0", "1234", ""},         {" c = 1 ; ", "4321", "c=1"}, {"", "1234", ""},
    };
    for (const auto &[text, order, readBack] : texts) {
        agent.ApplySortText(text);
        EXPECT_EQ(list.Order(), order) << text;
        EXPECT_EQ(agent.GetSortText(), readBack) << text;
    }

    for (const auto state : {TDBSortAgent::Ascending, TDBSortAgent::Descending, TDBSortAgent::Ascending}) {
        agent.ToggleField("c");
        EXPECT_EQ(agent.GetFieldSortState("C"), state);
    }
    agent.ApplySortText("a=0;b=1");
    agent.SortByField("a");
    EXPECT_EQ(agent.GetSortText(), "a=0;b=1");
    agent.SortByField("b", TDBSortAgent::Descending);
    EXPECT_EQ(agent.GetSortText(), "b=1");
    agent.SortByField("c");
    agent.SetSortAscending(false);
    EXPECT_EQ(list.Order(), "4321");
    agent.SortByField("c", TDBSortAgent::NotSorted);
    EXPECT_EQ(list.Order(), "4321");
    SortDataSetByField(&list, "a;b", false);
    EXPECT_EQ(list.Order(), "3124");
    EXPECT_EQ(agent.GetSortField(), "a");
    list.SetIndexFieldNames("b;c");
    EXPECT_EQ(agent.GetSortText(), "b=0;c=0");

    agent.SetDataSet(nullptr);
    agent.ApplySortText("a");
    EXPECT_EQ(agent.GetSortText(), "");
}

TEST(TDBSortAgent, AnOrderOutlivesClosingButNotItsColumns)
{
    TColumns list;
    SortDataSetByText(&list, "a=1;c=1");
    list.Close();
    list.Open();
    EXPECT_EQ(list.Order(), "3142");
    const QByteArray rows = list.Data();
    list.Close();
    delete list.FindField("a");
    list.SetData(rows);
    EXPECT_EQ(list.Order(), "1234");
}
