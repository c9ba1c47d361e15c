#include "framework/data/TBxMasterDataListener.h"

#include "framework/data/JDB.h"
#include "platform/data/TClientDataSet.h"
#include "support/Waits.h"
#include <QtTest/QTest>

namespace {

struct TFrame : QObject
{
    void SetMasterKey(const QString &key, bool masterEmpty) { Heard += masterEmpty ? QStringLiteral("-") : key; }
    QStringList Heard;
};

struct TMaster : TClientDataSet
{
    TMaster()
    {
        CreateDataSetField<TStringField>(this, "GUID");
        CreateDataSet();
        for (const char *const key : {"a", "b", "c", "d"}) {
            Append();
            (*this)["GUID"]->SetValue(key);
            Post();
        }
        First();
    }
};

} // namespace

TEST(TBxMasterDataListener, TellsFramesWhichRecordTheyBelongTo)
{
    TMaster master;
    TDataSource source(nullptr, &master);
    TFrame frame;
    {
        TBxMasterDataListener listener(nullptr, &source, "GUID", false);
        listener.AddListenerFrame(&frame);
        listener.AddListenerFrame(&frame);
        master.Next();
        master.Locate("GUID", "b");
        master.Close();
        master.Open();
    }
    master.Next();
    EXPECT_EQ(frame.Heard, QStringList({"a", "a", "b", "-", "a"}));
}

TEST(TBxMasterDataListener, LetsTheUserScrollInPeace)
{
    TMaster master;
    TDataSource source(nullptr, &master);
    TBxMasterDataListener listener(nullptr, &source, "GUID");
    TFrame frame;
    listener.AddListenerFrame(&frame);
    WaitForPause(listener);
    for (int i = 0; i < 3; ++i)
        master.Next();
    EXPECT_EQ(frame.Heard, QStringList("a"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return frame.Heard.size() > 1; }));
    EXPECT_EQ(frame.Heard, QStringList({"a", "d"}));
    master.Prior();
    master.Close(); // at once
    EXPECT_EQ(frame.Heard, QStringList({"a", "d", "-"}));
}
