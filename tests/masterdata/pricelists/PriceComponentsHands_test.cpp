// A list whose rows are typed in the fields below it.

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"
#include "support/TTestMasterdata.h"

namespace {

class TPriceComponentsHands : public TTestMasterdata, public testing::WithParamInterface<int> // the pause
{
protected:
    TPriceComponentsHands() : TTestMasterdata("biuro") {}
};

TEST_P(TPriceComponentsHands, TheFirstEnterAddsARowAndANewOneIsLeftForItsNeighbour)
{
    const QString goods = SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE Symbol = 'SRU-0001'");
    TTestCard::With([&] { TPlaces::Place(siSkladnikiCen)->Browse(goods); },
                    [&](TEData &card) {
                        TTestHands hands(GetParam());
                        hands.Key("Return").Type("kosz").Key("Tab").Type("hurt").Key("Tab").Type("2,5").Go();
                        hands.Key("ctrl+n").Type("cię").Key("Tab").Type("pods").Key("Tab").Type("0,4").Go();
                        hands.Key("ctrl+Up").Type("0,5").Key("Tab").Go();
                        TDataSet &rows = *card.Shell()->GetDataSet();
                        EXPECT_SOON((rows.UpdateRecord(), rows["wartosc"]->AsDecimal() == TDecimal::FromUnits(5, 1)));
                        rows.CheckBrowseMode();
                        ASSERT_EQ(rows.RecordCount(), 2);
                        EXPECT_EQ(PlainText(rows.ValueAt(0, rows["wartosc"])), "0.5000");
                        EXPECT_EQ(PlainText(rows.ValueAt(1, rows["wartosc"])), "0.4000")
                            << "cutting comes first, but not while he types";
                        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
                        card.close();
                    });
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPriceComponentsHands, testing::Values(100, 300));

} // namespace
