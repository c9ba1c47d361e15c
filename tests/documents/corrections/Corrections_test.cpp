#include "documents/corrections/C_CorrectionSource.h"

#include "../stock/TTestStock.h"
#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/E_SprzedazPozycjeCorr.h"
#include "support/TTestCard.h"
#include "support/TTestTable.h"

namespace {

class Corrections : public TTestStock
{
protected:
    /// The document of a position.
    static QString DocumentOf(const QString &position)
    {
        return SqlWork->GetStringValue({"SELECT idnoper FROM oppo WHERE GUID = ?", position});
    }

    void Begin(const QString &document, bool isReturn = false)
    {
        TCorrectionSource source(document, isReturn);
        ASSERT_TRUE(Module.NewDocument(source.Start(), &source));
    }

    /// The correction's only position becomes this, and it is saved; gives its key.
    QString Save(std::initializer_list<std::pair<const char *, QVariant>> values)
    {
        for (const auto &[field, value] : values)
            Doc.Changes()->Set(field, value);
        Doc.Changes()->Post();
        EXPECT_TRUE(Doc.ApplyChanges());
        return Doc.GetHeaderGUID();
    }
    void EditPositions(const std::function<void(TEData &)> &work)
    {
        TTestCard::With(
            [&] {
                TESprzedazPozycjeCorr positions(Doc);
                positions.OpenRecord(*Doc.Changes());
            },
            work);
    }
    void ExpectRefusal(const QString &text)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text));
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_FALSE(Doc.ApplyChanges());
    }
};

TEST_F(Corrections, StartFromTheOneBeforeAndStoreDifferences)
{
    Buy(9, 5, 40);
    const QString sold = Sell(5, 5), invoice = DocumentOf(sold);
    SqlWork->ExecSQL({"UPDATE opng SET split_payment = 1, lang_id = 'en' WHERE GUID = ?", invoice});
    SqlWork->ExecSQL(
        {"UPDATE opng SET KontrGUID = ?, platnikGUID = KontrGUID, kontrnazwa = 'Jan Kowalski' WHERE GUID = ?",
         Contractor("DETAL"), invoice});
    SqlWork->ExecSQL({"UPDATE TowrNg SET deleted = 1 WHERE GUID = ?", Goods}); // sold out, and yet it may come back
    SqlWork->ExecSQL("UPDATE kontrah SET deleted = 1 WHERE Symbol = 'DETAL'"); // he had paid
    const auto restore = qScopeGuard([] { SqlWork->ExecSQL("UPDATE kontrah SET deleted = 0 WHERE Symbol = 'DETAL'"); });

    Begin(invoice);
    EXPECT_EQ(Doc.Kind().Kind, dkKorektaFaktury);
    EXPECT_TRUE(Doc["split_payment"]->AsBoolean());
    EXPECT_EQ(Doc["kontrnazwa"]->AsString(), "Jan Kowalski");
    EXPECT_EQ(Doc["lang_id"]->AsString(), "en") << "the customer reads it like the invoice";
    EXPECT_FALSE(Doc["korektanrdokfin"]->AsString().isEmpty());
    const QString first = Save({{"ilosc", 3}});
    ExpectValues(*Doc.GetNgDataSet(), "netto=-200 vat=-46 brutto=-246 domagazynu=1 zmagazynu=0");
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=-2 wartnet=-200 wartvat=-46 cenanet=100 domagazynu=1");
    ExpectStock(1, "ilosc=2 wartosc=80");

    Begin(invoice);
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=3 ilosc_Bylo=3 wartnet=300");
    const QString second = Save({{"cenanet", 90}});
    ExpectValues(*Doc.GetNgDataSet(), "netto=-30 vat=-6.90");
    ExpectStock(1, "ilosc=2 wartosc=80");

    // Another rate of VAT takes the tax from one sum and adds it to the other.
    Begin(invoice);
    const QString third = Save({{"idnvat", 16}});
    ExpectValues(*Doc.GetNgDataSet(), "netto=0 vat=-40.50 tabwartnetto10=-270 tabwartnetto11=270");

    // Those that follow do not count for an earlier one, nor it for itself.
    ASSERT_TRUE(Module.OpenDocument(first));
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc_Bylo=5 ilosc=3 cenanet_Bylo=100 wartnet=300");
    ASSERT_TRUE(Module.OpenDocument(second));
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc_Bylo=3 ilosc=3 cenanet=90 wartnet_Bylo=300 wartnet=270");
    // The VAT of the third follows from it.
    Doc.Changes()->Set("cenanet", 100);
    Doc.Changes()->Post();
    ExpectRefusal("Po tej korekcie wystawiono następną");
    // Back to what it was: no difference is left.
    ASSERT_TRUE(Module.OpenDocument(third));
    Save({{"idnvat", 15}});
    ExpectValues(*Doc.GetNgDataSet(), "netto=0 vat=0 brutto=0");
    ExpectBooksInOrder();
}

TEST_F(Corrections, MoreGoodsComeFromTheDeliveryThatIsNamed)
{
    Buy(9, 5, 40);
    const QString named = Buy(8, 5, 60);
    Begin(DocumentOf(Sell(5, 3)));
    TShellKorektaPo &changes = *Doc.Changes();
    EXPECT_FALSE(changes.IssuesMore());
    changes.Set("ilosc", 4);
    changes.Post();
    ASSERT_TRUE(changes.IssuesMore());
    EXPECT_EQ(changes.Delivery(), "");
    changes.SetDelivery(named);
    Save({{"cenanet", 90}});
    ExpectStock(1, "ilosc=6 wartosc=320");
}

TEST_F(Corrections, WhoIsRefusedAQuantityTypesAnotherOneAtOnce)
{
    Buy(9, 5, 40);
    Begin(DocumentOf(Sell(5, 5)));
    Doc.Interactive = true;
    EditPositions([&](TEData &editor) {
        ExpectTold(Person, "została przekroczona", "OK");
        for (const char *const quantity : {"-3", "2"}) {
            TTestUser::Type(editor, quantity);
            TTestUser::Key(editor, Qt::Key_Return);
        }
        TTestCard::Save(editor);
    });
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=2 Rodzaj_Przeliczenia=0");
}

TEST_F(Corrections, TakeNoMoreBackThanThereWas)
{
    Buy(9, 5, 40);
    const QString sold = Sell(5, 5), invoice = DocumentOf(sold);
    Begin(invoice, true);
    EXPECT_EQ(Doc["korektanrdokfin"]->AsString(), "ZWROT");
    Save({{"ilosc", 1}});
    Begin(invoice);
    Doc.Changes()->Set("ilosc", -1);
    EXPECT_THROW(Doc.Changes()->Post(), EError);
    // More than was sold leaves the warehouse like any sale.
    Save({{"ilosc", 4}});
    ExpectStock(1, "ilosc=1");
    Open(sold);
    Doc.GetPoDataSet()->Delete();
    ExpectRefusal("Pozycje tego dokumentu są skorygowane");
    ExpectBooksInOrder();
}

TEST_F(Corrections, AddUpWithTheInvoiceToTheGrosz)
{
    Buy(9, 100, 1);
    // 23 % of 0.52 are 0.12, of 0.50 too, and of 0.48 only 0.11: never what the difference of 0.02 would bear.
    const QString invoice = DocumentOf(TTestStock::Save({dkFaktura, 5, 1, 0, 26, D("0.02")}));
    const auto correct = [&](int quantity, const char *sums) {
        Begin(invoice);
        Save({{"ilosc", quantity}});
        ExpectValues(*Doc.GetNgDataSet(), sums);
    };
    correct(25, "netto=-0.02 vat=0 brutto=-0.02");
    correct(24, "netto=-0.02 vat=-0.01 brutto=-0.03");
    QString third;
    {
        TCorrectionSource source(invoice);
        TDOpngE buffer;
        ASSERT_TRUE(buffer.NewDocument(source.Start(), &source));
        buffer.Corrections.Set("j_ilosc", 20);
        buffer.Corrections.Post();
        ASSERT_TRUE(buffer.ApplyChanges());
        ExpectValues(*buffer.Header.GetDataSet(), "netto=-0.08 vat=-0.02 brutto=-0.10");
        third = buffer.Header.KeyValueAsString();
        buffer.Close();
    }
    correct(0, "netto=-0.40 vat=-0.09 brutto=-0.49");
    {
        TDOpngE buffer;
        ASSERT_TRUE(buffer.OpenDocument(third));
        buffer.Corrections.Set("j_ilosc", 21);
        buffer.Corrections.Post();
        Person.Expect([](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Po tej korekcie wystawiono następną"));
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_FALSE(buffer.ApplyChanges());
        buffer.Close();
    }
    ExpectBooksInOrder();
}

/// 12 pieces came from the delivery that the sale names, 4 more from any.
TEST_F(Corrections, GiveNoMoreBackToADeliveryThanItGave)
{
    for (const bool inBuffer : {false, true}) {
        const QString delivery = Buy(9, 16, 40);
        const QString invoice =
            DocumentOf(TTestStock::Save({dkFaktura, 5, 1, 0, 12, 100, {{"GUID_dostawy", delivery}}}));
        Begin(invoice);
        Save({{"ilosc", 16}});
        if (inBuffer) {
            TCorrectionSource source(invoice);
            TDOpngE buffer;
            ASSERT_TRUE(buffer.NewDocument(source.Start(), &source));
            buffer.Corrections.Set("j_ilosc", 0);
            buffer.Corrections.Post();
            EXPECT_TRUE(buffer.ApplyChanges());
            buffer.Close();
        } else {
            Begin(invoice);
            Save({{"ilosc", 0}});
        }
        ExpectStock(1, inBuffer ? "ilosc=32 wartosc=1280" : "ilosc=16 wartosc=640");
        ExpectBooksInOrder();
    }
}

/// 5 were sold, and 7 more by mistake: 5 of these at 40, 2 at 60.
TEST_F(Corrections, WhatOneAddedComesBackAtItsCost)
{
    Buy(9, 10, 40);
    Buy(8, 10, 60);
    const QString invoice = DocumentOf(Sell(5, 5));
    for (const auto &[quantity, stock] : {std::pair{12, "ilosc=8 wartosc=480"},
                                          {6, "ilosc=14 wartosc=754.29"},
                                          {5, "ilosc=15 wartosc=800"},
                                          {12, "ilosc=8 wartosc=380"},
                                          {0, "ilosc=20 wartosc=1000"}}) {
        Begin(invoice);
        Save({{"ilosc", quantity}});
        ExpectStock(1, stock);
    }
    ExpectBooksInOrder();
}

TEST_F(Corrections, ASecondOneGivesMoreBackToTheDeliveryThatIsNamed)
{
    const QString delivery = Buy(9, 16, 40);
    const QString invoice = DocumentOf(TTestStock::Save({dkFaktura, 5, 1, 0, 16, 100, {{"GUID_dostawy", delivery}}}));
    for (const int left : {12, 5, 0}) {
        Begin(invoice);
        Save({{"ilosc", left}});
        ExpectPosition(delivery, qPrintable(QString("wydano=%1").arg(left)));
    }
    ExpectBooksInOrder();
}

/// What a delivery had too much of, or too little, in one list, with a number of the company's own.
TEST_F(Corrections, DifferencesInADeliveryMoveStockByTheirSign)
{
    Buy(9, 5, 40);
    const QString other = NewGoods("NADWYŻKA");
    TTestStock::Begin({dkRoznicaDostawy, 2, 0, 1, -2, 40});
    Module.AddPosition(other, 3, 10);
    ASSERT_TRUE(Doc.ApplyChanges());
    const int year = Doc["datawystaw"]->AsDate().year(); // the company has one in another, early in January
    EXPECT_EQ(Doc["nrdokfin"]->AsString(),
              QString("PRD/%1/%2")
                  .arg(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM opng WHERE rodzaj = ? AND YEAR(datawystaw) = ?",
                                                 int(dkRoznicaDostawy), year}),
                       5, 10, QChar(u'0'))
                  .arg(year));
    ExpectStock(1, "ilosc=3");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT ilosc FROM TowrPo WHERE idntowr = ? AND magazyn = 1", other}), 3);
    ExpectBooksInOrder();
}

TEST_F(Corrections, WhatOneAddsToAPurchaseIsWorthTheRest)
{
    ASSERT_TRUE(Module.NewDocument({.Kind = dkFakturaZakupu,
                                    .KontrGUID = Contractor("STAHLWALD"),
                                    .Currency = 978,
                                    .Rate = D("4.3333"),
                                    .TargetWarehouse = 1}));
    Module.AddPosition(Goods, 1, 10);
    ASSERT_TRUE(Doc.ApplyChanges());
    Begin(Doc.GetHeaderGUID());
    Save({{"ilosc", 1000}});
    ExpectStock(1, "ilosc=1000 wartosc=43333");
    ExpectBooksInOrder();
}

TEST_F(Corrections, OfPurchasesAndWarehouseDocumentsGoTheOtherWay)
{
    const QString bought = Buy(9, 6, 40);
    Begin(DocumentOf(bought));
    EXPECT_EQ(Doc.Kind().Kind, dkKorektaZakupu);
    Save({{"ilosc", 5}, {"cenanet", 38}});
    ExpectValues(*Doc.GetNgDataSet(), "netto=-50");
    ExpectStock(1, "ilosc=5 wartosc=190");

    const QString issued = TTestStock::Save({dkRW, 3, 1, 0, 4});
    Begin(DocumentOf(issued));
    EXPECT_EQ(Doc.Kind().Kind, dkMinusRW);
    Doc.Changes()->Set("ilosc", 5);
    EXPECT_THROW(Doc.Changes()->Post(), EError);
    EditPositions([](TEData &editor) {
        TTestUser::Type(editor, "2");
        TTestUser::Key(editor, Qt::Key_Tab);
        TTestUser::Type(editor, "3,5"); // a price, which such a correction can't change
        TTestUser::Key(editor, Qt::Key_Return);
        TTestCard::Save(editor);
    });
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=2");
    Save({{"ilosc", 1}});
    ExpectStock(1, "ilosc=4 wartosc=152");
    EXPECT_THROW(TCorrectionSource(Doc.GetHeaderGUID()).Start(), EError);
    ExpectBooksInOrder();
}

TEST_F(Corrections, GiveUpWhatWasTypedIntoTheirPositions)
{
    Buy(9, 6, 40);
    const QString sold = DocumentOf(Sell(5, 5));
    for (const bool isReturn : {false, true}) {
        SCOPED_TRACE(isReturn);
        Begin(sold, isReturn);
        EditPositions([this](TEData &card) {
            TTestUser::Type(card, "3");
            TTestUser::Key(card, Qt::Key_Return);
            ExpectTold(Person, "Anulowanie dokonanych zmian", "Tak");
            TTestUser::Key(card, Qt::Key_F4, Qt::AltModifier);
        });
        ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=5 ilosc_Bylo=5");
        ExpectValues(*Doc.GetPoDataSet(), "ilosc=0 wartnet=0");
    }
}

TEST_F(Corrections, AFigureOrASymbolIsNoName)
{
    Buy(9, 6, 40);
    Begin(DocumentOf(Sell(5, 5)));
    EditPositions([this](TEData &card) {
        TField &name = *(*Doc.Changes())["towrnazwa"];
        const QString before = name.AsString();
        Doc.Changes()->GetDataSet()->Edit();
        EXPECT_THROW(name.SetText("7"), EError);
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Nie"); });
        EXPECT_THROW(name.SetText("PLA-0001"), EAbort);
        EXPECT_EQ(name.AsString(), before);
        TTestCard::Save(card);
    });
}

TEST_F(Corrections, LoseTheMarkedPositionsAndNotTheCurrentOne)
{
    Buy(9, 9, 40);
    TTestStock::Begin({dkFaktura, 5, 1, 0, 1});
    for (const int quantity : {2, 3})
        Module.AddPosition(Goods, quantity, 100);
    ASSERT_TRUE(Doc.ApplyChanges());
    Begin(Doc.GetHeaderGUID());
    EditPositions([this](TEData &editor) {
        auto &rows = *Doc.Changes();
        rows.GetDataSet()->First();
        for (int row = 0; row < 2; ++row)
            rows.CheckCurrent(true);
        ExpectTold(Person, "Liczba pozycji do usunięcia: 2", "Tak");
        StandardAction(&editor, vptDelete)->trigger();
        TTestUser::TurnTo(editor);
        TTestCard::Save(editor);
    });
    EXPECT_EQ(Doc.Changes()->GetDataSet()->RecordCount(), 1);
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=3");
}

/// Escape gives up what is being typed, then the row's, and then leaves.
TEST_F(Corrections, KeepWhatWasEnteredWhenTheirPositionsAreLeft)
{
    Buy(9, 6, 40);
    Begin(DocumentOf(Sell(5, 5)), true);
    EditPositions([this](TEData &card) {
        TTestUser::Type(card, "3");
        for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_9, Qt::Key_Escape, Qt::Key_Escape, Qt::Key_Escape}) {
            TTestUser::Key(card, key);
            QCoreApplication::processEvents(); // as between two real ones
        }
    });
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=3 ilosc_Bylo=5 cenanet=100");
}

/// The correction comes first, then the return.
TEST_F(Corrections, NobodyGivesBackMoreThanHeGotUnasked)
{
    const QString bought = Buy(9, 5, 40);
    const QString symbol = SqlWork->GetStringValue({"SELECT symbol FROM TowrNg WHERE GUID = ?", Goods});
    const auto expectQuestion = [&](const TEntry &entry, const char *contractor, const QString &text) {
        TTestStock::Begin(entry);
        Doc.Set("KontrGUID", Contractor(contractor));
        Doc.Interactive = true;
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
            TTestUser::Key(dialog, Qt::Key_Return);
        });
        EXPECT_FALSE(Doc.ApplyChanges());
        Doc.Interactive = false;
    };
    Begin(DocumentOf(Sell(5, 3)));
    Save({{"ilosc", 1}});
    expectQuestion({dkZwrot, 1, 0, 1, 2}, "WIELBUD", "więcej, niż kupił: " + symbol + ", kupił 3, oddał już 2.");
    TTestStock::Begin({dkZwrot, 1, 0, 1, 1});
    Doc.Interactive = true;
    EXPECT_TRUE(Doc.ApplyChanges()) << "all that he bought";
    Doc.Interactive = false;

    Begin(DocumentOf(bought));
    Save({{"ilosc", 2}});
    TTestStock::Save({dkPW, 1, 0, 1, 9});
    expectQuestion({dkMinusPZ, 0, 1, 0, 3}, "STAHLWALD",
                   "niż dostarczył: " + symbol + ", dostarczył 5, oddano mu już 3.");
    ExpectBooksInOrder();
}

} // namespace
