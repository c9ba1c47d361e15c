// A list whose rows are typed in the fields below it.

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "masterdata/pricelists/E_YesNoAll.h"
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

TEST_P(TPriceComponentsHands, ALetterAnswersForOnePrice)
{
    TEYesNoAll question("Zapis cen ...");
    for (const QString answer : {"n", "t"}) {
        Person.Expect([&](QDialog &) { TTestHands(GetParam()).Wait(800).Key(answer).Wait(500).Go(); });
        EXPECT_EQ(question.Ask("Czy cenę 12,00 PLN,\nzastąpić ceną 13,00 PLN"), answer == "t");
        EXPECT_FALSE(question.Ended());
    }
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPriceComponentsHands, testing::Values(100, 300));

} // namespace
