#include "../tools/TTestTools.h"
#include "framework/lists/TFDBChild.h"
#include "production/review/C_Case_Zlecenia.h"
#include "production/shipping/C_Kolie.h"
#include "support/TTestTable.h"

namespace {

class TOrderReview : public TTestTools
{
protected:
    TOrderReview() : TTestTools("admin") {}

    TShellCase_zlecenia &Review(const QString &order)
    {
        Person.Expect([order](QDialog &list) {
            TTestUser::Type(list, order);
            TTestUser::Key(list, Qt::Key_Return);
        });
        Main.emplace(AppCenter->Find(siCase_Zlecenia)->NewWindow());
        auto &list = *static_cast<TShellCase_zlecenia *>(Main->findChild<TFDBChild *>()->Shell());
        EXPECT_SOON(list.IsActive());
        return list;
    }
    void Delete()
    {
        TTestUser::TurnTo(*Main);
        TTestUser::Key(*Main, Qt::Key_D, Qt::ControlModifier);
    }
};

TEST_F(TOrderReview, ADeletedCardLeavesItsOperationsFree)
{
    TShellCase_zlecenia &list = Review("P-101/1/2");
    ASSERT_TRUE(list.IsWorkCard());
    const QVariant card = list.KeyValue();
    const auto operations = [&] { return Answer({"SELECT COUNT(*) FROM zmpo WHERE Commision_GUID = ?", card}); };
    const int before = list.GetDataSet()->RecordCount();
    ASSERT_GT(before, 1);
    EXPECT_NE(operations(), "0");
    Delete();
    Delete(); // a double click
    EXPECT_EQ(list.GetDataSet()->RecordCount(), before - 1);
    EXPECT_EQ(operations(), "0");
    EXPECT_FALSE(list.LocateKey(card));
}

TEST_F(TOrderReview, AShipmentWithParcelsStays)
{
    TShellCase_zlecenia &list = Review("P-102/1/1");
    Main->findChild<QComboBox *>("Views")->setFocus();
    TTestUser::Key(*Main, Qt::Key_End);
    ASSERT_TRUE(list.Locate("Rodzaj", 13));
    const QVariant shipment = list.KeyValue();
    ExpectTold(Person, "Spedycja zawiera 3 kolii");
    Delete();
    EXPECT_TRUE(list.LocateKey(shipment));

    TShellkolie parcels;
    parcels.Context = list.OrderGUID();
    parcels.Reopen();
    EXPECT_EQ(parcels["Spedycja"]->AsString(), list["nrwewn"]->AsString()) << "and not that of its lorry";
}

} // namespace
