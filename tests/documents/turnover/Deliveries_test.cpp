#include "documents/positions/E_AsortymentZDostaw.h"

#include <QtTest/QTest>

#include "framework/grids/TGridList.h"
#include "support/TTestDocuments.h"
#include "support/Waits.h"

namespace {

/// Goods that have come twice: four pieces, then eight.
class ChosenDeliveries : public TTestDocuments
{
protected:
    ChosenDeliveries() : Symbol(QString("PARTIA-%1").arg(++Made)), Goods(NewGoods(Symbol))
    {
        for (const int quantity : {4, 8}) {
            TDSprzedaz purchase;
            purchase.NewDocument(
                {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1, .Temporary = 0});
            purchase.AddPosition(Goods, quantity, TDecimal(10));
            purchase.GetDocObject().ApplyChanges();
            Deliveries += purchase.Positions()["GUID"]->AsString();
        }
        Note.NewDocument({.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
    }

    /// Goes on to the deliveries, and ticks so many of them.
    bool Choose(int steps, int ticks) { return Choose(Note, steps, ticks); }
    bool Choose(TDSprzedaz &document, int steps, int ticks)
    {
        Person.Expect([=, this](QDialog &wizard) {
            for (int step = 0; step < steps; ++step)
                TTestUser::Press(wizard, "Następny >");
            EXPECT_SOON(TTestUser::Sees(wizard, "Dostawy"));
            for (int tick = 0; tick < ticks; ++tick)
                TTestUser::Key(wizard, Qt::Key_T, Qt::ControlModifier);
            EXPECT_SOON(TTestUser::Sees(wizard, Seen)) << qPrintable(Seen);
            TTestUser::Press(wizard, "Zakończ");
        });
        return ShowDeliveriesWizard(*document.GetDocObject().GetNgDataSet(), *document.GetDocObject().GetPoDataSet(),
                                    Symbol);
    }
    /// "4<0 6<1": how much is taken from which delivery.
    QString Lines()
    {
        QStringList lines;
        Note.Positions().ReadEachPosition([&] {
            lines += QString("%1<%2")
                         .arg(Note.Positions()["ilosc"]->AsInteger())
                         .arg(Deliveries.indexOf(Note.Positions()["GUID_dostawy"]->AsString()));
        });
        return lines.join(' ');
    }

    static inline int Made = 0;
    const QString Symbol, Goods;
    QStringList Deliveries;
    QString Seen;
    TDSprzedaz Note;
};

} // namespace

TEST_F(ChosenDeliveries, EachGivesAPositionUntilThereIsEnough)
{
    Note.AddPosition(Goods, 10, TDecimal(15));
    Seen = "Wybrano: 12,00      Ilość potrzebna: 10,00      Brakuje jeszcze: -";
    ASSERT_TRUE(Choose(1, 2));
    EXPECT_EQ(Lines(), "4<0 6<1");
    ASSERT_TRUE(Note.GetDocObject().ApplyChanges());
    ExpectBooksInOrder();

    // That one is changed; a further delivery makes another position.
    Note.Positions().First();
    Person.Expect([](QDialog &wizard) {
        TTestUser::Type(wizard, "5");
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Key(wizard, Qt::Key_T, Qt::ControlModifier | Qt::ShiftModifier);
        TTestUser::Press(wizard, "Zakończ");
    });
    ASSERT_TRUE(ShowDeliveriesWizard(*Note.GetDocObject().GetNgDataSet(), *Note.GetDocObject().GetPoDataSet()));
    EXPECT_EQ(Note.Positions().GetDataSet()->RecordCount(), 3);
}

TEST_F(ChosenDeliveries, APositionThatIsStillBeingTypedLeavesTheOthersAlone)
{
    Note.AddPosition(Goods, 3, TDecimal(15));
    Note.Positions().Append();
    Note.Positions().Set("idntowr", Goods);
    Seen = "Wybrano: 4,00";
    ASSERT_TRUE(Choose(1, 1));
    EXPECT_EQ(Lines(), "3<-1 1<0");
}

TEST_F(ChosenDeliveries, WithoutAPositionTheGoodsAreChosenFirst)
{
    Seen = "Brakuje jeszcze: -";
    ASSERT_TRUE(Choose(2, 1));
    EXPECT_EQ(Lines(), "1<0");
}

TEST_F(ChosenDeliveries, ACollectiveCorrectionTakesBackWhatWasSoldAtItsPrice)
{
    Note.AddPosition(Goods, 3, TDecimal(15));
    ASSERT_TRUE(Note.GetDocObject().ApplyChanges());
    TDSprzedaz back;
    ASSERT_TRUE(
        back.NewDocument({.Kind = dkKorektaZbiorcza, .KontrGUID = Contractor("WIELBUD"), .TargetWarehouse = 1}));
    Seen = "Wybrano: 3,00";
    ASSERT_TRUE(Choose(back, 2, 1));
    ExpectValues(*back.GetDocObject().GetPoDataSet(), "ilosc=-1 cenanet=15 wartnet=-15");
    ASSERT_TRUE(back.GetDocObject().ApplyChanges());
    ExpectBooksInOrder();
}
