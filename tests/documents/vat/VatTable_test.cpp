#include "documents/vat/C_ShellVatTable.h"

#include <QLineEdit>
#include <QTableView>
#include <QVBoxLayout>

#include "documents/vat/FR_Vat.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TDBGridMT.h"
#include "support/Decimals.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"
#include "support/TVatCases.h"
#include "support/Waits.h"

namespace {

class VatTable : public TTestMasterdata
{
protected:
    void Open(const QString &header, const QStringList &positions)
    {
        Header->EmptyDataSet();
        Positions->EmptyDataSet();
        Header.Add("GUID=VAT-1 kurs=1 " + header);
        for (const QString &position : positions)
            Positions.Add(position);
        Table.AttachVatDataSets(&*Header, &*Positions);
        Table.LoadFromHeader();
        Table.RecalcFromPositions();
    }

    void Type(int idnVat, const QString &values)
    {
        Table.OfferAllRates(true);
        ASSERT_TRUE(Table.LocateKey(idnVat));
        TTestTable::Set(*Table.GetDataSet(), values);
    }

    TTestTable Header{"opng"}, Positions{"oppo"};
    TShellVatTable Table;
};

TEST_F(VatTable, ComesOutAsTheBookkeeperHasIt)
{
    for (const TVatCase &one : ReadVatCases()) {
        SCOPED_TRACE(qPrintable(one.Name));
        Open(one.Header, one.Positions);
        Header.Expect(one.Totals);
    }
}

TEST_F(VatTable, ForgetsARateThatIsGoneAndRefusesAnUnknownOne)
{
    Open("rodzaj=1", {"idnvat=15 wartnet=100"});
    Positions.Set("idnvat=16");
    Table.RecalcFromPositions();
    Header.Expect("tabwartnetto10=0 tabwartnetto11=100 brutto=108");
    EXPECT_EQ(Table.GetDataSet()->RecordCount(), 1);

    Positions.Set("idnvat=77");
    EXPECT_THROW(Table.RecalcFromPositions(), EError);
    Header.Expect("brutto=108");
}

TEST_F(VatTable, OfASupplierStaysAsTypedUntilTheUserGivesItUp)
{
    Open("rodzaj=5", {"idnvat=15 wartnet=100 wartnetWal=100"});
    Type(15, "Vat=23.01");
    Table.RecalcFromPositions(true);
    Header.Expect("brutto=123.01 BruttoWal=123.01 blokada_przeliczenia_tab_vat=1");

    Positions.Set("wartnet=200 wartnetWal=200");
    ExpectTold(Person, "różni się od wartości w tabelce VAT", "Nie");
    Table.RecalcFromPositions(true);
    Table.RecalcFromPositions(true);
    Header.Expect("brutto=123.01");

    Positions.Set("wartnet=300 wartnetWal=300");
    ExpectTold(Person, "Czy przeliczyć wartości", "Tak");
    Table.RecalcFromPositions(true);
    Header.Expect("brutto=369 blokada_przeliczenia_tab_vat=0");
}

TEST_F(VatTable, OfADocumentWithoutPositionsIsTypedSavedAndReadAgain)
{
    Table.FollowsPositions = false;
    Open("rodzaj=23 Waluta=2 kurs=4", {});
    Type(15, "BruttoWal=123");
    Type(16, "NettoWal=10 Netto=41");
    Header.Expect("netto=441 vat=95.28 nettoWal=110 BruttoWal=133.80");
    Header.Set("kurs=5");
    Table.RecalcFromPositions();
    Header.Expect("netto=541 tabwartnetto11=41");

    const TVatTable typed = Table.Table();
    Table.SendRows();
    Table.SendRows();
    SqlWork->ExecSQL("INSERT INTO opng_vat (idnoper, idVat, netto, vat, brutto, NettoWal, VatWal, BruttoWal, Fixed) "
                     "SELECT IdnOper, IdVat, Netto, Vat, Brutto, NettoWal, VatWal, BruttoWal, Fixed FROM opng_vat_e "
                     "WHERE IdnOper = 'VAT-1' AND Brutto <> 0");
    Table.LoadFromHeader();
    EXPECT_TRUE(Table.Table() == typed);
    SqlWork->ExecSQL("CALL erp_vat_tools('t_edit_ng_vat.Create', 'VAT-1', '', '', '', '')");
    EXPECT_TRUE(SqlWork->GetFloatValue("SELECT SUM(netto) FROM t_edit_ng_vat") == 541);
    SqlWork->ExecSQL(
        "DELETE o, e FROM opng_vat o JOIN opng_vat_e e ON e.IdnOper = o.idnoper WHERE o.idnoper = 'VAT-1'");
}

TEST_F(VatTable, ThatWasTypedIsWorthTheSameInAnotherCurrency)
{
    Table.FollowsPositions = false;
    Open("rodzaj=23 Waluta=0", {});
    Type(15, "Netto=400");
    Header.Set("Waluta=2 kurs=4");
    Table.RecalcFromPositions();
    Header.Expect("brutto=492 nettoWal=100 BruttoWal=123");
    Type(16, "Netto=40");
    Table.RecalcFromPositions();
    Header.Expect("brutto=535.20 BruttoWal=133.80");
    Header.Set("Waluta=0 kurs=1");
    Table.RecalcFromPositions();
    Header.Expect("brutto=535.20 BruttoWal=535.20");
}

/// The supplier's paper tells it; the net sum beside it was only worked out.
TEST_F(VatTable, TaxTypedAtHomeLeavesTheNetSumToTheRate)
{
    Table.FollowsPositions = false;
    Open("rodzaj=23 Waluta=2 kurs=4", {});
    Type(15, "NettoWal=100 Vat=115.04");
    Header.Set("kurs=5");
    Table.RecalcFromPositions();
    Header.Expect("netto=500 vat=115.04 brutto=615.04 BruttoWal=123");
}

TEST_F(VatTable, ASumThatIsGoneInOneCurrencyIsGoneInTheOther)
{
    Table.FollowsPositions = false;
    Open("rodzaj=23 Waluta=2 kurs=4", {});
    for (const char *const column : {"NettoWal", "Netto"}) {
        Type(16, "Netto=40");
        Table.RecalcFromPositions();
        Header.Expect("brutto=43.20 BruttoWal=10.80");
        Type(16, QString(column) + "=0");
        Table.RecalcFromPositions();
        Header.Expect("brutto=0 BruttoWal=0");
    }
}

/// Duty is often learned later, and no part of what the supplier gets.
TEST_F(VatTable, ThatWasTypedTakesTheDutyOfThePositions)
{
    Open("rodzaj=62 Waluta=2 kurs=4", {"idnvat=15 wartnet=400 wartnetWal=100"});
    Type(15, "NettoWal=110");
    Header.Set("wartclo=150");
    Positions.Set("wartnet=550");
    Table.RecalcFromPositions();
    Header.Expect("netto=590 nettoWal=110");
    Header.Set("kurs=5");
    Positions.Set("wartnet=650");
    Table.RecalcFromPositions();
    Header.Expect("netto=700 nettoWal=110");
}

TEST_F(VatTable, IsTypedIntoAndGivenUpInItsFrame)
{
    Open("rodzaj=5 Waluta=2 kurs=4", {"idnvat=15 wartnet=400 wartnetWal=100"});
    TFRVat frame(Table);
    frame.SetReadOnly(true);
    frame.ShowEditButton(true);
    frame.resize(760, 260);
    frame.show();
    TTestUser::TurnTo(frame);
    TTestUser::Press(frame, "Edytuj tabelke VAT");
    auto *const grid = frame.findChild<QTableView *>();
    grid->setFocus();
    grid->setCurrentIndex(grid->model()->index(0, 2));
    TTestUser::Type(frame, "92,05");
    TTestUser::Key(frame, Qt::Key_Return);
    EXPECT_SOON(Table.IsTyped());
    Header.Expect("brutto=492.05 blokada_przeliczenia_tab_vat=1");
    TTestUser::TakePicture(frame);

    frame.CanChange = [] { return false; }; // of a document that is only read
    frame.ShowEditButton(false);
    const auto buttons = frame.findChildren<QAbstractButton *>();
    EXPECT_TRUE(
        std::ranges::none_of(buttons, [](const auto *button) { return button->isVisible() && button->isEnabled(); }));
    frame.CanChange = [] { return true; };
    frame.ShowEditButton(true);
    TTestUser::Press(frame, "Przelicz tabelke ...");
    Header.Expect("brutto=492 blokada_przeliczenia_tab_vat=0");
}

TEST_F(VatTable, BeginsWithWhatThePositionsDoNotTell)
{
    for (const auto &[positions, column] :
         {std::pair(QStringList(), "Netto"), {QStringList{"idnvat=15 wartnet=100"}, "Vat"}}) {
        Open("rodzaj=5 Waluta=0", positions);
        TFRVat frame(Table);
        TTestUser::TurnTo(frame);
        frame.BeginTyping();
        EXPECT_EQ(frame.findChild<TDBGridMT *>()->GetCurrentFieldName(), column);
    }
}

/// He has typed the sum, and has gone back to another field: the next figure may be the right one, or another rate's.
TEST_F(VatTable, NoSumIsTypedAtAnEmptyRateBesideItByChance)
{
    Table.FollowsPositions = false;
    Open("rodzaj=23 Waluta=0", {});
    Type(15, "Netto=100");
    QWidget window;
    auto *const line = new QLineEdit;
    auto *const frame = new TFRVat(Table);
    auto *const column = new QVBoxLayout(&window);
    column->addWidget(line);
    column->addWidget(frame);
    TTestUser::TurnTo(window);
    auto *const grid = frame->findChild<QTableView *>();
    const auto typeAnew = [&](const char *sum) {
        line->setFocus();
        grid->setFocus();
        TTestUser::Type(window, sum);
        TTestUser::Key(window, Qt::Key_Return);
    };
    ASSERT_TRUE(Table.LocateKey(16));
    typeAnew("50");
    Header.Expect("brutto=123");

    Header.Set("Waluta=2 kurs=4");
    Table.RecalcFromPositions();
    typeAnew("50"); // as the paper has it
    Header.Expect("brutto=246 BruttoWal=61.50");
}

TEST_F(VatTable, WhoTypesTheSameAmountAgainChangesNothing)
{
    Table.FollowsPositions = false;
    Open("rodzaj=23 Waluta=2 kurs=4", {});
    Type(15, "NettoWal=1000 VatWal=230.01");
    Type(15, "NettoWal=1000");
    Type(15, "BruttoWal=1230.01");
    Header.Expect("nettoWal=1000 BruttoWal=1230.01 vat=920.04");
}

TEST_F(VatTable, RatesAndWhatIsNotDeductedComeFromTheServer)
{
    EXPECT_EQ(SqlWork->GetIntegerValue("CALL erp_vat_tools('Select.default.IdVat', '', '', '', '', '')"), iv23);
    EXPECT_EQ(SqlWork->OpenQuery("CALL erp_vat_tools('Select.erp_vat.all', '', '', '', '', '')")->RecordCount(), 11);

    SqlWork->ExecSQL("UPDATE IReg SET ValueN = 50 WHERE idkey = 'Rejestr_vat_struktura_wspolczynnik'");
    SqlWork->ExecSQL("INSERT INTO oppo (GUID, idnoper, wartvat, odliczenieVAT) "
                     "VALUES ('A', 'VAT-2', 23.01, 1), ('B', 'VAT-2', 10, 4), ('C', 'VAT-2', 7, 0)");
    const auto notDeducted = [](const QString &what, int value, const char *document) {
        return SqlWork->GetFloatValue({"CALL kelt_vat_struktura('NALICZ', ?, 40.01, ?, ?, '', '', '')",
                                       QString("vat_bez_odliczenia_" + what), value, document});
    };
    EXPECT_TRUE(notDeducted("paliwo", 0, "VAT-2") == D("19.51"));
    EXPECT_TRUE(notDeducted("pojazd", 0, "VAT-2") == D("19.51"));
    EXPECT_TRUE(notDeducted("pojazd", 0, "none") == D("40.01"));
    EXPECT_TRUE(notDeducted("pojazd", 15, "VAT-2") == D("7.5"));
    SqlWork->ExecSQL("DELETE FROM oppo WHERE idnoper = 'VAT-2'");
}

} // namespace
