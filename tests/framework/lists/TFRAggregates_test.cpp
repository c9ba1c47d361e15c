#include "framework/lists/TFRAggregates.h"

#include <QTableWidget>

#include "../data/TestShells.h"
#include "framework/data/JDB.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QtTest/QTest>

namespace {

struct TLimits : TContractors
{
    TLimits() { TimeFieldName.clear(); }
    TSqlText GetDefaultSQL() override
    {
        return "SELECT K.idn, K.GUID, K.Symbol, K.kredyt, K.idn AS numer FROM kontrah K ORDER BY K.idn";
    }
};

class TFRAggregatesTest : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Contractors.Reopen();
        Contractors["kredyt"]->SetDisplayLabel("Limit");
        Contractors["numer"]->SetDisplayLabel("Inne");
        for (const char *const name : {"kredyt", "numer"})
            Contractors.AggLinkFields.AddLink(*Contractors[name],
                                              *CreateAggregateField(&Contractors.DataSet, QString("SUM") + name,
                                                                    Contractors[name]->DisplayLabel(),
                                                                    QString("Sum(%1)").arg(name)));
    }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
    TLimits Contractors;
};

} // namespace

TEST_F(TFRAggregatesTest, RowsAreCheckedAndSumsSortedBesideTheList)
{
    const std::unique_ptr<QWidget> window(ShowSumsWindow(&Contractors, nullptr));
    auto &sums = static_cast<TFRAggregates &>(*window);
    TTestUser::TurnTo(sums);
    const QVariant first = Contractors.KeyValue();
    TTestUser::Key(sums, Qt::Key_Space);
    EXPECT_EQ((QList<int>{0}), Contractors.CheckedRows());
    EXPECT_NE(first, Contractors.KeyValue());

    EXPECT_SOON(sums.AllText().contains(" | zazn.: "));
    EXPECT_TRUE(sums.AllText().startsWith("Limit"));
    EXPECT_EQ(2, sums.AllText().count(" | zazn.: "));
    const int rows = SqlWork->GetValue("SELECT COUNT(*) FROM kontrah").toInt();
    EXPECT_TRUE(TTestUser::Sees(sums, QString("Pozycji: <b>%1</b>, zaznaczonych: <b>1</b>").arg(rows)));
    for (QAction *const action : sums.actions())
        if (action->text() == "Sortuj wg nazwy pól")
            action->trigger();
    EXPECT_TRUE(sums.AllText().startsWith("Inne"));
    TTestUser::TakePicture(sums);
}
