// The amounts of a supplier's paper, typed into the VAT table of a document without positions.

#include <QTableView>

#include "documents/vat/C_ShellVatTable.h"
#include "documents/vat/FR_Vat.h"
#include "support/TTestHands.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"

namespace {

class VatHands : public TTestMasterdata, public testing::WithParamInterface<int> // the pause
{
protected:
    void Type(const QString &amounts)
    {
        Header->EmptyDataSet();
        Header.Add("GUID=VAT-1 rodzaj=23 Waluta=0 kurs=1");
        Table.FollowsPositions = false;
        Table.AttachVatDataSets(&*Header, &*Positions);
        Table.LoadFromHeader();
        TFRVat frame(Table);
        TTestUser::TurnTo(frame);
        frame.BeginTyping();
        TTestHands hands(GetParam());
        for (const QString &amount : amounts.split(' '))
            hands.Type(amount).Key("Return");
        hands.Go();
    }

    TTestTable Header{"opng"}, Positions{"oppo"};
    TShellVatTable Table;
};

/// Enter leads down, and the paper has VAT and gross beside the net sum.
TEST_P(VatHands, GoDownWithAWholeLineOfThePaper)
{
    for (const auto &[typed, expected] :
         {std::pair("1000 230 1230 100 8 108", "netto=1100 vat=238 brutto=1338 tabwartnetto11=100"),
          {"1000 230,01 1230,01 50", "netto=1050 vat=234.01 brutto=1284.01 tabwartnetto11=50"},
          {"400 92", "netto=400 vat=92 brutto=492"},
          {"400 92 92", "netto=492 vat=99.36 brutto=591.36 tabwartnetto11=92"}, // he means it
          {"400 100 9", "netto=509 vat=100.45 brutto=609.45 tabwartnetto9=9"}}) {
        SCOPED_TRACE(typed);
        Type(typed);
        Header.Expect(expected);
    }
}

INSTANTIATE_TEST_SUITE_P(Pauses, VatHands, testing::Values(0, 100, 300));

} // namespace
