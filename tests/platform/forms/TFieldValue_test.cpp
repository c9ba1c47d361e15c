#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormView.h"
#include "support/TTestUser.h"

namespace {

/// Goods in a dataset, and the card that edits the current one.
class TFieldValue : public testing::Test
{
protected:
    TFieldValue() : Source(nullptr, &Goods)
    {
        auto *const symbol = new TStringField(&Goods);
        symbol->SetFieldName("symbol");
        symbol->SetSize(10);
        symbol->SetDataSet(&Goods);
        auto *const price = new TFMTBCDField(&Goods);
        price->SetFieldName("cena");
        price->SetSize(2);
        price->SetDisplayFormat("#,##0.00");
        price->SetDataSet(&Goods);
        auto *const deposit = new TStringField(&Goods);
        deposit->SetFieldName("kaucja");
        deposit->SetDataSet(&Goods);
        Goods.CreateDataSet();
        Add("ŚRUBA", "1.50", "0");
        Add("NAKRĘTKA", "1200.00", "1");
        Goods.First();

        View = std::make_unique<TFormView>(
            Form{Field("symbol", "Symbol:"), Field("cena", "Cena:"), Field("kaucja", "Kaucja").As(ekCheck)}, nullptr,
            ValuesOf(&Source));
        TTestUser::TurnTo(*View);
    }

    void Add(const char *symbol, const char *price, const char *deposit)
    {
        Goods.Append();
        Goods["symbol"]->SetValue(symbol);
        Goods["cena"]->SetValue(QVariant::fromValue(*TDecimal::Parse(QString(price))));
        Goods["kaucja"]->SetValue(deposit);
        Goods.Post();
    }

    QLineEdit *Line(const char *name) { return static_cast<QLineEdit *>(View->ControlOf(name)); }

    TClientDataSet Goods;
    TDataSource Source;
    std::unique_ptr<TFormView> View;
    TTestUser User;
};

TEST_F(TFieldValue, ASentenceStandsAroundItsValueOnce)
{
    TFormView view(Form{Shown("cena").Format("Cena: %s")}, nullptr, ValuesOf(&Source));
    TTestUser::TurnTo(view);
    EXPECT_EQ(static_cast<QLabel *>(view.ControlOf("cena"))->text(), "Cena: 1,50");
}

TEST_F(TFieldValue, TheCardShowsTheRowThatIsCurrent)
{
    EXPECT_EQ(Line("cena")->text(), "1,50");
    Goods.Next();
    EXPECT_EQ(Line("symbol")->text(), "NAKRĘTKA");
    EXPECT_EQ(Line("cena")->text(), QString("1\u00a0200,00"));
    EXPECT_TRUE(static_cast<QCheckBox *>(View->ControlOf("kaucja"))->isChecked());
    Goods.Close();
    EXPECT_EQ(Line("symbol")->text(), "");
    EXPECT_TRUE(Line("symbol")->isReadOnly());
}

TEST_F(TFieldValue, TypingEditsTheRowAndPostingCollectsIt)
{
    Line("cena")->setFocus();
    Line("cena")->selectAll();
    TTestUser::Type(*View, "2,75");
    EXPECT_EQ(Goods.State(), dsEdit);
    Goods.Post(); // by a shortcut, the field still has the focus
    EXPECT_EQ(Goods["cena"]->AsDecimal(), TDecimal::FromUnits(275, 2));

    View->ControlOf("kaucja")->setFocus();
    TTestUser::Key(*View, Qt::Key_Space);
    EXPECT_EQ(Goods["kaucja"]->AsString(), "1");
}

TEST_F(TFieldValue, AnUnreadablePriceKeepsTheRowInEditing)
{
    Line("cena")->setFocus();
    Line("cena")->selectAll();
    TTestUser::Type(*View, "dwa");
    EXPECT_THROW(Goods.Post(), EAbort);
    EXPECT_EQ(Goods.State(), dsEdit);
    EXPECT_EQ(Line("cena")->text(), "dwa");
    EXPECT_EQ(Goods["cena"]->AsDecimal(), TDecimal::FromUnits(150, 2));
    Goods.Cancel();
    EXPECT_EQ(Line("cena")->text(), "1,5");
}

TEST_F(TFieldValue, AFieldThatIsNotThereRaisesUnlessItIsOptional)
{
    EXPECT_THROW(TFormView(Form{Field("symbol"), Field("cnea")}, nullptr, ValuesOf(&Source)), EUnknownField);

    TFormView view(Form{Field("cena").Optional(), Field("rabat").Optional()}, nullptr, ValuesOf(&Source));
    EXPECT_TRUE(view.ControlOf("cena")->isVisibleTo(&view));
    EXPECT_FALSE(view.ControlOf("rabat")->isVisibleTo(&view));

    Goods.Close();
    const TFormView early(Form{Field("cnea")}, nullptr, ValuesOf(&Source));
    EXPECT_THROW(Goods.Open(), EUnknownField);
}

} // namespace
