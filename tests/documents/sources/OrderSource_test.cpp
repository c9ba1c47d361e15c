#include "documents/sources/C_OrderSource.h"

#include "../stock/TTestStock.h"
#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/orders/C_OfferSource.h"
#include "documents/sources/C_InvoiceSource.h"
#include "documents/values/C_PositionValues.h"
#include "support/TTestTable.h"

namespace {

class OrderSource : public TTestStock
{
protected:
    /// The order as its list shows it, with what the positions say of their realisation.
    void Prepare(const QString &position, const QVariantMap &fields = {}, const QVariantMap &header = {})
    {
        const auto write = [](const char *table, const char *key, const QVariant &guid, const QVariantMap &values) {
            for (const auto &[field, value] : values.asKeyValueRange())
                SqlWork->ExecSQL("UPDATE " + TSqlText::Name(table) + " SET " + TSqlText::Name(field) +
                                 TSqlText(" = ? WHERE ", value) + TSqlText::Name(key) + TSqlText(" = ?", guid));
        };
        write("zmpo", "GUID", position, fields);
        const QVariant order = SqlWork->GetValue({"SELECT idnNG FROM zmpo WHERE GUID = ?", position});
        write("zmng", "GUID", order, header);
        Header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", order});
        Rows = SqlWork->OpenClientDataSet(
            {"SELECT P.*, P.ilosc - P.zrealizowano AS DoRealizacji, LEAST(P.ilosc - P.zrealizowano, GREATEST(S.ilosc, "
             "0)) AS MogeZrealizowac FROM zmpo P LEFT JOIN TowrPo S ON S.idntowr = P.idntowr AND S.magazyn = "
             "P.idnmagazyn WHERE P.idnNG = ?",
             order});
    }

    bool Realise(std::optional<int> kind = {}, TOrderPrices prices = opOrdered)
    {
        TOrderSource source(*Header, *Rows, prices);
        TNgTransact start = source.Start();
        start.Kind = kind.value_or(start.Kind);
        return Module.NewDocument(start, &source);
    }

    std::unique_ptr<TClientDataSet> Header, Rows;
};

TEST_F(OrderSource, DeliversWhatThereIsAndLaterTheRest)
{
    Buy(5, 5, 7);
    const QString ordered = Order(8);
    const QVariantMap header{{"kontrGUID", Contractor("WIELBUD")},
                             {"magazynwys", 0},
                             {"idnmagazyn", 1},
                             {"nrzamw", "ZO/7"},
                             {"sposobplatn", 2},
                             {"rodzaj2", int(dkWZ)}};
    Prepare(ordered, {{"cenanet", "12.34"}, {"idnvat", 15}, {"towrnazwa", "Abonament %RRRR"}}, header);

    ASSERT_TRUE(Realise());
    EXPECT_EQ(Doc.Kind().Kind, dkWZ);
    EXPECT_EQ(Doc["dotyczy"]->AsString(), "ZO/7 ...nr-u zamówienia");
    EXPECT_EQ(Doc.Positions["towrnazwa"]->AsString(), "Abonament " + QDate::currentDate().toString("yyyy"));
    ExpectValues(*Doc.GetNgDataSet(), "sposobplatn=2 zmagazynu=1");
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=5 cenanet=12.34 wartnet=61.70 zmagazynu=1 domagazynu=0");
    CopyOrderPositions(*Rows, Doc, opOrdered);
    EXPECT_EQ(Doc.GetPoDataSet()->RecordCount(), 1);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=0 zamowiono_OO=3 zarezerwowano=3");

    // More than was ordered: the order is done, and open again when that is taken back.
    Buy(0, 9, 7);
    Prepare(ordered);
    ASSERT_TRUE(Realise(dkFaktura));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=3");
    Doc.Positions.Set("ilosc", 9);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=0 zamowiono_OO=0 zarezerwowano=0");
    Doc.GetPoDataSet()->Delete();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=9 zamowiono_OO=3 zarezerwowano=3");
    ExpectBooksInOrder();
}

TEST_F(OrderSource, HasVatWhenTheGoodsStayInTheCountryAfterAll)
{
    Buy(5, 5, 7);
    Prepare(Order(2), {{"cenanet", 10}, {"idnvat", int(ivZero)}},
            {{"kontrGUID", Contractor("WIELBUD")}, {"magazynwys", 0}, {"idnmagazyn", 1}, {"rodzaj2", 80}});
    for (const auto &[kind, rate] : {std::pair{80, ivZero}, {int(dkFaktura), iv23}}) {
        ASSERT_TRUE(Realise(kind));
        EXPECT_EQ(Doc.Positions["idnvat"]->AsInteger(), rate) << kind;
        Doc.CancelChanges();
        TOrderSource source(*Header, *Rows);
        TNgTransact start = source.Start();
        start.Kind = kind;
        TDOpngE buffer;
        ASSERT_TRUE(buffer.NewDocument(start, &source));
        EXPECT_EQ(buffer.Positions["idnvat"]->AsInteger(), rate) << kind;
        buffer.Close();
    }
}

TEST_F(OrderSource, TakesTheCategoriesOfOrdersForWhichTheCompanyWantsIt)
{
    Buy(5, 5, 7);
    Prepare(Order(2), {{"cenanet", 10}, {"kat5", 3}}, {{"kontrGUID", Contractor("WIELBUD")}, {"idnmagazyn", 1}});
    for (const bool isWanted : {true, false}) {
        SettingsRegistry->WriteBool("PrzepiszKatColeZPozycjiZM27", isWanted, "OPNGINFOPATH");
        ASSERT_TRUE(Realise(dkWZ));
        EXPECT_EQ(Doc.Positions["kat5"]->AsInteger(), isWanted ? 3 : 0);
        Doc.CancelChanges();
    }
}

TEST_F(OrderSource, GoesOnInTheBuffer)
{
    Buy(5, 5, 7);
    Prepare(Order(8), {{"cenanet", "12.34"}, {"idnvat", 15}, {"towrnazwa", "Abonament %RRRR"}},
            {{"kontrGUID", Contractor("WIELBUD")},
             {"magazynwys", 0},
             {"idnmagazyn", 1},
             {"sposobplatn", 2},
             {"rodzaj2", int(dkFaktura)}});
    TOrderSource source(*Header, *Rows);
    TDOpngE buffer;
    ASSERT_TRUE(buffer.NewDocument(source.Start(), &source));
    EXPECT_EQ(buffer.Positions["towrnazwa"]->AsString(), "Abonament " + QDate::currentDate().toString("yyyy"));
    ExpectValues(*buffer.Positions.GetDataSet(), "ilosc=5 cenanet=12.34 wartnet=61.70 zmagazynu=1");
    ExpectValues(*buffer.Header.GetDataSet(), "sposobplatn=2 netto=61.70 brutto=75.89");
    EXPECT_TRUE(buffer.IsNew());
    EXPECT_TRUE(buffer.ApplyChanges());
    buffer.Close();
    ExpectStock(1, "ilosc=0 zamowiono_OO=3 zarezerwowano=3");
    ExpectBooksInOrder();
}

TEST_F(OrderSource, WhatAColleagueHasTakenOutOfTheOrderIsNotDelivered)
{
    Buy(5, 5, 7);
    Prepare(Order(5), {{"cenanet", 10}, {"idnvat", 15}},
            {{"kontrGUID", Contractor("WIELBUD")},
             {"magazynwys", 0},
             {"idnmagazyn", 1},
             {"sposobplatn", 2},
             {"rodzaj2", int(dkWZ)}});
    ASSERT_TRUE(Realise());
    const QString ordered = Doc.Positions["GUIDzm"]->AsString();
    Doc.Positions.Set("GUIDzm", "{gone}");
    EXPECT_THROW(Doc.ApplyChanges(), EError);
    Doc.Positions.Set("GUIDzm", ordered);
    EXPECT_TRUE(Doc.ApplyChanges());
}

TEST_F(OrderSource, AnotherCustomerGetsNothingOfTheOrderUnlessSomebodyWantsIt)
{
    Buy(5, 20, 7);
    const QString ordered = Order(4);
    Prepare(ordered, {{"cenanet", 10}, {"idnvat", 15}},
            {{"kontrGUID", Contractor("WIELBUD")},
             {"kontrsymbol", "WIELBUD"},
             {"nrzamw", "ZO/8"},
             {"magazynwys", 0},
             {"idnmagazyn", 1},
             {"rodzaj2", int(dkWZ)}});
    const auto expectQuestion = [&] { ExpectTold(Person, "ZO/8 (WIELBUD)", "Tak"); };
    ASSERT_TRUE(Realise());
    Doc.Interactive = true;
    ExpectTold(Person, "ZO/8 (WIELBUD)", "Nie"); // which says all: he was mistyped
    Doc.Set("KontrGUID", Contractor("HALMET"));
    ExpectTold(Person, "Czy przeliczyć dla niego ceny?", "Nie");
    Doc.Set("KontrGUID", Contractor("WIELBUD"));
    EXPECT_EQ(Doc.Positions["GUIDzm"]->AsString(), ordered);
    EXPECT_EQ(Doc.Positions["cenanet"]->AsDecimal(), 10);
    expectQuestion();
    Doc.Set("KontrGUID", Contractor("HALMET"));
    EXPECT_EQ(Doc.Positions["GUIDzm"]->AsString() + Doc["dotyczy"]->AsString(), "");
    ASSERT_TRUE(Doc.ApplyChanges());

    TOrderSource source(*Header, *Rows);
    TDOpngE buffer;
    ASSERT_TRUE(buffer.NewDocument(source.Start(), &source));
    buffer.Header.Set("KontrGUID", Contractor("HALMET"));
    buffer.Header.Post();
    expectQuestion();
    AgreesToNewPrices(*buffer.Header.GetDataSet(), *buffer.Positions.GetDataSet(), "");
    ASSERT_TRUE(buffer.ApplyChanges());
    buffer.Close();
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT zrealizowano FROM zmpo WHERE GUID = ?", ordered}), 0);
    ExpectBooksInOrder();
}

/// Several have begun a document for the same goods. Whoever saves later decides whether the customer gets them twice.
TEST_F(OrderSource, WhoeverRealisesItSecondIsTold)
{
    Buy(5, 20, 7);
    Prepare(Order(4), {{"cenanet", 10}, {"idnvat", 15}},
            {{"kontrGUID", Contractor("WIELBUD")}, {"magazynwys", 0}, {"idnmagazyn", 1}, {"rodzaj2", int(dkWZ)}});
    TOrderSource source(*Header, *Rows);
    TDSprzedaz classic;
    TDOpngE buffer;
    ASSERT_TRUE(classic.NewDocument(source.Start(), &source) && buffer.NewDocument(source.Start(), &source));
    ASSERT_TRUE(Realise() && Doc.ApplyChanges());

    const auto expectQuestion = [&](auto &header, const auto &save, int realised) {
        EXPECT_THROW(save(), EError) << "nobody is there to decide";
        header.Interactive = true;
        for (const char *const answer : {"Nie", "Tak"}) {
            Person.Expect([=](QDialog &dialog) {
                EXPECT_TRUE(TTestUser::Sees(dialog, QString("zamówiono 4, zrealizowano już %1 (WZ/").arg(realised)));
                TTestUser::Press(dialog, answer);
            });
            EXPECT_EQ(save(), answer[0] == 'T');
        }
    };
    expectQuestion(
        classic.GetDocObject(), [&] { return classic.GetDocObject().ApplyChanges(); }, 4);
    expectQuestion(
        buffer.Header, [&] { return buffer.ApplyChanges(); }, 8);
    buffer.Close();
    ExpectStock(1, "ilosc=8");
    ExpectBooksInOrder();
}

TEST_F(OrderSource, WhoeverDeliversItIsToldWhatAColleagueHasChanged)
{
    Buy(5, 20, 7);
    const QString ordered = Order(4);
    Prepare(ordered, {{"cenanet", 10}, {"CenaNetWalzRab", 10}, {"idnvat", 15}},
            {{"kontrGUID", Contractor("WIELBUD")}, {"magazynwys", 0}, {"idnmagazyn", 1}, {"rodzaj2", int(dkWZ)}});
    TOrderSource source(*Header, *Rows);
    TDSprzedaz classic;
    TDOpngE buffer;
    ASSERT_TRUE(classic.NewDocument(source.Start(), &source) && buffer.NewDocument(source.Start(), &source));
    const auto change = [&](int quantity, int price) {
        SqlWork->ExecSQL({"UPDATE zmpo SET ilosc = ?, cenanet = ?, CenaNetWalzRab = cenanet WHERE GUID = ?", quantity,
                          price, ordered});
    };
    change(3, 12);
    const auto expectRefusal = [&](auto &header, const auto &save) {
        header.Interactive = true;
        for (const auto &[told, answer] : {std::pair{"zamówiono 3 (było 4)", "Tak"}, {"było 10,00, jest 12,00", "Nie"}})
            ExpectTold(Person, told, answer);
        EXPECT_FALSE(save());
    };
    expectRefusal(classic.GetDocObject(), [&] { return classic.GetDocObject().ApplyChanges(); });
    expectRefusal(buffer.Header, [&] { return buffer.ApplyChanges(); });
    change(4, 10);
    const auto setStatus = [&](int status) {
        SqlWork->ExecSQL(
            {"UPDATE zmng SET status = ? WHERE GUID = (SELECT idnNG FROM zmpo WHERE GUID = ?)", status, ordered});
    };
    setStatus(4);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "jest już anulowane"));
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_FALSE(buffer.ApplyChanges());
    setStatus(0);
    EXPECT_TRUE(buffer.ApplyChanges());
    buffer.Close();
    ExpectBooksInOrder();
}

TEST_F(OrderSource, ReceivesWhatASupplierSendsIntoTheOrdersWarehouse)
{
    const QString ordered = Order(8);
    // Its value was agreed, and a part of the goods is worth its share.
    Prepare(ordered,
            {{"rodzaj", int(dkZamowienieDoDostawcy)},
             {"MagTyp", 0},
             {"reserve", 0},
             {"zrealizowano", 0},
             {"cenanet", 10},
             {"Rodzaj_Przeliczenia", int(rmNetValue)},
             {"wartnetWal", 84},
             {"idnvat", 15}},
            {{"rodzaj", int(dkZamowienieDoDostawcy)}, {"kontrGUID", Contractor("STAHLWALD")}, {"idnmagazyn", 1}});
    // Nobody is asked whether another price shall count.
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, warunek, dataoferty) "
                      "VALUES ('S', ?, ?, 8, 'cała paleta', CURRENT_DATE)",
                      Goods, Contractor("STAHLWALD")});
    Rows->Edit();
    (*Rows)["DoRealizacji"]->SetValue(2);
    Rows->Post();
    ASSERT_TRUE(Realise(dkPZ));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=2 wartnet=21 zmagazynu=0 domagazynu=1");
    Doc.GetPoDataSet()->Edit();
    (*Doc.GetPoDataSet())["ilosc"]->SetValue(4); // more have come
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=4 wartnet=42");
}

TEST_F(OrderSource, TheRateOfAnOfferIsThatOfAllThatComesOfIt)
{
    constexpr int euro = 978;
    const QString customer = Contractor("WIELBUD");
    Buy(5, 5, 7);
    Prepare(Order(2), {{"rodzaj", int(dkOferta)}, {"cenanet", 10}, {"idnvat", 15}, {"kurs", "4.1"}},
            {{"rodzaj", int(dkOferta)},
             {"kontrGUID", customer},
             {"idnmagazyn", 1},
             {"magazynwys", 1},
             {"waluta", euro},
             {"kurs", "4.1"},
             {"tabela_kursow", "7/T"},
             {"datawaluty", QDate(2024, 3, 5)}});
    const auto expectRate = [](const TDataSet &header, const char *of) {
        ExpectValues(header, "kurs=4.1");
        EXPECT_EQ(header["tabela_kursow"]->AsString(), "7/T") << of;
        EXPECT_EQ(header["datawaluty"]->AsDate(), QDate(2024, 3, 5)) << of;
    };
    const QString order = OrderOffer((*Header)["GUID"]->AsString());
    const QString ordered = SqlWork->GetStringValue({"SELECT GUID FROM zmpo WHERE idnNG = ?", order});
    Prepare(ordered);
    expectRate(*Header, "order");

    TOrderSource source(*Header, *Rows);
    TDOpngE buffer;
    ASSERT_TRUE(buffer.NewDocument(source.Start(), &source));
    expectRate(*buffer.Header.GetDataSet(), "buffer");
    buffer.Close();
    ASSERT_TRUE(buffer.NewDocument({.Kind = dkFaktura, .KontrGUID = customer, .Currency = euro, .SourceWarehouse = 1}));
    TShellOpngE::Change({"CALL oppo_E_Let_Insert('From.zmng.NEW', '', ?, '', 0, 0, ?, '0', ?, '')",
                         buffer.Header.KeyValue(), order, ordered});
    buffer.Header.RefreshAll();
    expectRate(*buffer.Header.GetDataSet(), "picked");
    buffer.Close();

    ASSERT_TRUE(Realise(dkWZ));
    expectRate(*Doc.GetNgDataSet(), "note");
    ASSERT_TRUE(Doc.ApplyChanges());
    TInvoiceSource invoice({Doc.GetHeaderGUID()});
    ASSERT_TRUE(Module.NewDocument(invoice.Start(), &invoice));
    expectRate(*Doc.GetNgDataSet(), "invoice");
    ASSERT_TRUE(Doc.ApplyChanges());
    TCorrectionSource correction(Doc.GetHeaderGUID());
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    expectRate(*Doc.GetNgDataSet(), "correction");
}

TEST_F(OrderSource, TakesAllPositionsOrNone)
{
    const QString ordered = Order(2);
    Prepare(ordered, {}, {{"kontrGUID", Contractor("WIELBUD")}});
    Rows->Append();
    Rows->SetFieldValues("GUID;rodzaj;idntowr;ilosc;DoRealizacji;MogeZrealizowac",
                         QVariantList{"x", 27, "nothing", 1, 1, 1});
    Rows->Post();
    ASSERT_TRUE(Module.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    Module.AddPosition(Goods, 1, 5);
    EXPECT_THROW(CopyOrderPositions(*Rows, Doc, opOrdered), EError);
    EXPECT_EQ(Doc.GetPoDataSet()->RecordCount(), 1);
}

TEST(FillDateMacros, FillsTheFirstOfEach)
{
    const QDate day(2024, 3, 5);
    EXPECT_EQ(FillDateMacros("Abonament %w %RRRR", day), "Abonament marzec 2024");
    EXPECT_EQ(FillDateMacros("%WW/%RR %WW", day), "03/24 %WW");
}

} // namespace
