#include "framework/lists/TFRecord.h"

#include "../data/TestShells.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"

namespace {

class TFRecordTest : public TShellTest
{
};

TEST_F(TFRecordTest, FollowsAListThatIsReadAgainWhileATitleNarrowsIt)
{
    TContractors contractors;
    contractors.Reopen();
    TFGridList list;
    list.SetShell(&contractors);
    TFRecord record(list.DS(), &list);
    list.GL()->HeaderFilter().Apply(*contractors["Symbol"], {QVariantList{contractors["Symbol"]->Value()}, {}});
    const QString symbol = contractors["Symbol"]->AsString();
    for (int i = 0; i < 2; ++i) {
        contractors.CloseReopenKeepPosition();
        EXPECT_EQ(contractors.GetDataSet()->RecordCount(), 1) << "the strip above the list still says so";
        EXPECT_TRUE(record.findChild<TDBGridV *>()->AllText().contains('=' + symbol));
    }
}

/// The first listener narrows the rows as soon as it hears that they were opened.
struct TNarrowing : TDataLink
{
    void ActiveChanged() override
    {
        if (Active()) {
            DataSet()->SetFilter("Symbol = 'nie ma'");
            DataSet()->SetFiltered(true);
        }
    }
    ~TNarrowing() override { SetDataSource(nullptr); }
};

struct TFollowing : TDataLink
{
    void ActiveChanged() override { Heard += Active() ? 'o' : 'c'; }
    void DataSetChanged() override { Heard += 'r'; }
    ~TFollowing() override { SetDataSource(nullptr); }
    QString Heard;
};

TEST_F(TFRecordTest, NobodyHearsOfRowsBeforeHeHearsThatTheyWereOpened)
{
    TContractors contractors;
    TDataSource source(nullptr, contractors.GetDataSet());
    TNarrowing first;
    TFollowing second;
    first.SetDataSource(&source);
    second.SetDataSource(&source);
    second.Heard.clear();
    contractors.Reopen();
    EXPECT_TRUE(second.Heard.startsWith('o')) << second.Heard.toStdString();
}

} // namespace
