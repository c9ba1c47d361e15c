#include "TestShells.h"

#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TJClientDataSetDetail.h"
#include "support/Waits.h"

#include <QTest>
#include <QWidget>

namespace {

struct TJClientDataSetDetail : TShellTest
{
    void SetUp() override
    {
        TShellTest::SetUp();
        Contractors.DefaultSQL = "SELECT GUID, Symbol FROM kontrah WHERE GUID LIKE '{2%' ORDER BY GUID LIMIT 5";
        Contacts.SetCommandText("SELECT adres, kontrGUID FROM kontakty WHERE kontrGUID = :GUID AND typ_medium = :typ");
        Contacts.Params().Set("typ", 3);
        Contacts.SetMasterDataSource(&Source);
    }
    /// Shows what belongs to the master's row.
    bool Follows()
    {
        return Contacts.RecordCount() == 1 && Contacts["kontrGUID"]->Value() == Contractors["GUID"]->Value();
    }

    TFlatCDSShell Contractors;
    TDataSource Source{nullptr, Contractors.GetDataSet()};
    ::TJClientDataSetDetail Contacts;
};

TEST_F(TJClientDataSetDetail, ShowsWhatBelongsToTheMastersRow)
{
    Contacts.Open();
    EXPECT_TRUE(Contacts.Active() && Contacts.IsEmpty());
    Contractors.Reopen();
    EXPECT_TRUE(Follows());
    Contractors.Next();
    EXPECT_TRUE(Follows());
    Contractors.RefreshKeepDetails();
    EXPECT_TRUE(Follows());
    Contractors.Close();
    EXPECT_TRUE(Contacts.Active() && Contacts.IsEmpty());
}

TEST_F(TJClientDataSetDetail, DoesNotReadWhatNobodySees)
{
    Contractors.Reopen();
    Contacts.Open();
    Contacts.UseTimer = true;
    const QString first = Contacts["kontrGUID"]->AsString();
    Contractors.Next();
    Contractors.Next();
    EXPECT_EQ(Contacts["kontrGUID"]->AsString(), first) << "he may be on his way to another row";
    EXPECT_TRUE(QTest::qWaitFor([this] { return Follows(); }));

    QWidget view;
    Contacts.RegisterGridFrame(&view);
    Contractors.Next();
    WaitForPause(Contacts);
    EXPECT_FALSE(Follows());
    view.show();
    EXPECT_TRUE(Follows());
}

TEST_F(TJClientDataSetDetail, ItsStatementMayBeBuiltForEachRow)
{
    Contacts.SetCommandText({});
    Contacts.OnDetailNeedSQL = [](const TDataSet &master, TSqlText &sql) {
        sql = {"SELECT adres, kontrGUID FROM kontakty WHERE kontrGUID = ? AND typ_medium = :typ",
               master["GUID"]->Value()};
    };
    Contacts.Open();
    Contractors.Reopen();
    EXPECT_TRUE(Follows());
    Contractors.Next();
    EXPECT_TRUE(Follows());
    EXPECT_TRUE(Contacts.CommandText().IsEmpty());
    Contractors.Close();
    EXPECT_TRUE(Contacts.IsEmpty());
}

TEST_F(TJClientDataSetDetail, AMisspeltLinkRaises)
{
    Contractors.Reopen();
    Contacts.SetCommandText("SELECT adres FROM kontakty WHERE kontrGUID = :GIUD");
    EXPECT_THROW(Contacts.Open(), EUnknownField);
}

} // namespace
