#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormValue.h"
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

TEST_F(TFieldValue, MessagesCallItWhatTheFormCallsIt)
{
    for (const char *const name : {"cena", "symbol"})
        Goods[name]->SetDisplayLabel({});
    const TFormView view(Form{Row{Field("cena"), Text("="), Field("symbol", "Symbol:")}.Caption("Przelicznik :")},
                         nullptr, ValuesOf(&Source));
    EXPECT_EQ(Goods["cena"]->DisplayLabel(), "Przelicznik");
    EXPECT_EQ(Goods["symbol"]->DisplayLabel(), "Symbol");
}

TEST_F(TFieldValue, TheCardShowsTheRowThatIsCurrent)
{
    EXPECT_EQ(Line("cena")->text(), "1,50");
    Goods.Next();
    EXPECT_EQ(Line("symbol")->text(), "NAKRĘTKA");
    EXPECT_EQ(Line("cena")->text(), QString("1\u00a0200,00"));
    EXPECT_TRUE(static_cast<QCheckBox *>(View->ControlOf("kaucja"))->isChecked());
    View->ControlOf("kaucja")->setFocus();
    Goods.Close();
    EXPECT_EQ(Line("symbol")->text(), "");
    EXPECT_TRUE(Line("symbol")->isReadOnly());
    EXPECT_TRUE(View->ControlOf("kaucja")->hasFocus()) << "the next record may be on its way";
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
    EXPECT_EQ(Line("cena")->text(), "1,50");
}

TEST_F(TFieldValue, WhatAFieldShowsItTakesBack)
{
    static const struct
    {
        const char *Format, *Typed, *Value, *Shown;
    } cases[] = {
        {"#,##0.00", "1 250,00", "1250.00", "1\u00a0250,00"},
        {"0.00\"%\"", "5,00 %", "5.00", "5,00%"},
        {"0.# \"mm\"", "2,5 mm", "2.50", "2,5 mm"},
        {"0.# \"mm\"", "12", "12.00", "12 mm"},
        {"0.0 \"m2\"", "4 m2", "4.00", "4,0 m2"},
        {"#,##0.00 zł", "1.250,50 zł", "1250.50", "1\u00a0250,50 zł"},
        {"0", "7 %", "1.50", "7 %"},       // the price is no percentage
        {"0", "10.000", "1.50", "10.000"}, // ten, or ten thousand
        {"0.00", "0018", "1.50", "0018"},  // a worker's number
        {"TH#n", "0018", "1.50", "0018"},
    };
    for (const auto &[format, typed, value, shown] : cases) {
        Goods["cena"]->SetDisplayFormat(format);
        ::TFormView view(Form{Field("cena", "Cena:"), Field("symbol", "Symbol:")}, nullptr, ValuesOf(&Source));
        TTestUser::TurnTo(view);
        auto *const line = static_cast<QLineEdit *>(view.ControlOf("cena"));
        line->setFocus();
        line->selectAll();
        TTestUser::Type(view, typed);
        TTestUser::Key(view, Qt::Key_Tab);
        EXPECT_EQ(Goods["cena"]->AsString(), value) << typed;
        EXPECT_EQ(line->text(), shown);
        line->setFocus();
        EXPECT_EQ(line->text(), shown) << "the keyboard changes nothing";
        Goods.Cancel();
    }
}

TEST_F(TFieldValue, TheNextRowsValueIsReplacedAndNotContinued)
{
    Goods["cena"]->SetDisplayFormat("0");
    Line("cena")->setFocus();
    for (const char *const typed : {"5", "5"}) { // the next one has the same text when it comes in
        TTestUser::Type(*View, typed);
        Goods.Next();
        Goods.Edit();
        Goods["cena"]->SetValue(5);
        Goods.Post();
        Goods.First();
        Goods.Next();
    }
    TTestUser::Type(*View, "7");
    Goods.Post();
    EXPECT_EQ(Goods["cena"]->AsString(), "7.00");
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

TEST(Inputs, AnHourAloneIsOfTheDayThatStandsThereOrOfTheOneThatIsMeant)
{
    const QDate visit(2030, 12, 30);
    QDateTime reminder;
    const TFormElement field = Input(reminder).As(ekDateTime).Planned([=] { return QDateTime(visit, QTime(14, 0)); });
    VariableOf(field.P)->SetText("9:00");
    EXPECT_EQ(reminder, QDateTime(visit, QTime(9, 0)));
    reminder = QDateTime(visit.addDays(-1), QTime(8, 0));
    VariableOf(field.P)->SetText("9:00");
    EXPECT_EQ(reminder, QDateTime(visit.addDays(-1), QTime(9, 0)));
}

} // namespace
