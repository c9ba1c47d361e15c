#include "documents/vat/C_ShellVatTable.h"

#include <QTableView>

#include "documents/vat/FR_Vat.h"
#include "platform/data/TSQLDataSet.h"
#include "support/Decimals.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"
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

TEST_F(VatTable, IsWorkedOutFromTheSumOfEachRate)
{
    const QString dime = "idnvat=0 wartnet=0.10 wartbrt=0.12 wartnetWal=0.10 wartbrtWal=0.12";
    const struct
    {
        QString Header;
        QStringList Positions;
        QString Totals;
    } cases[]{
        {"rodzaj=1", {dime, dime, dime}, "netto=0.30 vat=0.07 brutto=0.37 tabwartvat1=0.07 BruttoWal=0.37"},
        {"rodzaj=0", {dime, dime, dime}, "brutto=0.37"},
        {"rodzaj=0 paragon_printed=1", {dime, dime, dime}, "netto=0.30 vat=0.06 brutto=0.36"},
        {"rodzaj=10 rodzaj2=0 paragon_printed=1", {dime, dime, dime}, "brutto=0.36"},
        {"rodzaj=1 Przeliczenie_B_N=1", {dime, dime, dime}, "brutto=0.36"},
        {"rodzaj=1 bezodliczen=5",
         {"idnvat=15 wartnet=100", "idnvat=16 wartnet=50", "idnvat=6 wartnet=10", "idnvat=3 wartnet=1"},
         "netto=161 vat=28.20 brutto=194.20 tabwartbrutto10=123 tabwartbrutto11=54 tabwartvat7=1.20 tabwartbrutto6=1"},
        {"rodzaj=12", {"rodzaj=12 idnvat=15 wartnet=110 koszt_nabycia=10"}, "netto=100 vat=23"},
        {"rodzaj=3", {"idnvat=15 wartnet=-0.50"}, "vat=-0.12 brutto=-0.62"},
        {"rodzaj=5 Waluta=2 kurs=4.3", {"idnvat=15 wartnet=430 wartnetWal=100"}, "brutto=528.90 BruttoWal=123"},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(qPrintable(one.Header));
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

    Positions.Set("wartnet=200");
    ExpectTold(Person, "różni się od wartości w tabelce VAT", "Nie");
    Table.RecalcFromPositions(true);
    Table.RecalcFromPositions(true);
    Header.Expect("brutto=123.01");

    Positions.Set("wartnet=300");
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
    Table.WriteRows();
    Table.WriteRows();
    Table.LoadFromHeader();
    EXPECT_TRUE(Table.Table() == typed);
    SqlWork->ExecSQL("CALL erp_vat_tools('t_edit_ng_vat.Create', 'VAT-1', '', '', '', '')");
    EXPECT_TRUE(SqlWork->GetFloatValue("SELECT SUM(netto) FROM t_edit_ng_vat") == 541);
    SqlWork->ExecSQL("DELETE FROM opng_vat WHERE idnoper = 'VAT-1'");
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

    TTestUser::Press(frame, "Przelicz tabelke ...");
    Header.Expect("brutto=492 blokada_przeliczenia_tab_vat=0");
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
    EXPECT_TRUE(notDeducted("paliwo", 0, "VAT-2") == D("13.51"));
    EXPECT_TRUE(notDeducted("pojazd", 0, "VAT-2") == D("11.51"));
    EXPECT_TRUE(notDeducted("pojazd", 0, "none") == D("40.01"));
    EXPECT_TRUE(notDeducted("pojazd", 15, "VAT-2") == D("7.5"));
    SqlWork->ExecSQL("DELETE FROM oppo WHERE idnoper = 'VAT-2'");
}

} // namespace
