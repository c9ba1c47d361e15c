#include "documents/engine/C_DocTexts.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/header/C_HeaderTexts.h"
#include "documents/header/C_SubOperKontrahOP.h"
#include "documents/header/C_VatDate.h"
#include "documents/values/C_PositionRules.h"
#include "documents/vat/C_VatTable.h"
#include "framework/props/TSetting.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"

namespace {

class HeaderRules : public TTestMasterdata
{
protected:
    HeaderRules() : TTestMasterdata("biuro")
    {
        SqlWork->ExecSQL("REPLACE INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, numer_tab_kurs) "
                         "VALUES (2, 0, '2010-05-04', 4, '85/A'), (3, 0, '2010-05-04', 3, '85/A')");
        SqlWork->ExecSQL("DELETE FROM kontrah WHERE GUID = 'K'");
        SqlWork->ExecSQL(
            "INSERT INTO kontrah (GUID, Symbol, Nazwa, Ulica, ZipCode, NazwaMiasta, NIP, rabat, kontofk, "
            "kontofk2, powiazany, MK, kredyt, limitopoznienia, sposplat, DomyslnyOpisFakturZP) SELECT 'K', 'KOWAL', "
            "'Kowal', 'Polna', '00-001', 'Kutno', '123', 5, '201', '202', 1, 1, 1000, 10, MIN(idn), 'Kucie' FROM "
            "platnosc WHERE rodzaj = 1");
    }
};

TEST_F(HeaderRules, AnotherCurrencyLeavesEveryPositionWorthWhatItWas)
{
    // The document's own rate is not that of the table.
    TTestTable header("opng", {"rodzaj=1 Waluta=2 kurs=4.5 datawystaw=2010-05-05"});
    const QString common = "kurs=4.5 ilosc=2 idnvat=15 Rodzaj_Przeliczenia=";
    TTestTable positions("oppo", {common + "0 cenanet=10.01", common + "5 cenabrt=123", common + "1 wartnetWal=20",
                                  common + "4 wartbrt=123"});
    ChangeCurrency(*header, *positions, 3);
    header.Expect("Waluta=3 Waluta_rozliczen=3 kurs=3 kurs_rozliczen=3 tabela_kursow=85/A datawaluty=2010-05-04");
    positions->First();
    for (const char *const values : {"kurs=3 cenanet=15.015 wartnet=90.09", "cenabrt=184.5 wartbrt=1107",
                                     "wartnetWal=30 wartnet=90", "wartbrt=123 wartbrtWal=41"}) {
        positions.Expect(values);
        positions->Next();
    }

    positions->First();
    ChangeCurrency(*header, *positions, 0);
    header.Expect("kurs=1 tabela_kursow=");
    positions.Expect("cenanet=45.05");
    ChangeCurrency(*header, *positions, 2, 5);
    positions.Expect("cenanet=9.01 kurs=5");
    header.Set("kurs=6");
    CopyRateToPositions(*header, *positions);
    positions.Expect("cenanet=9.01 wartnet=108.12");
}

TEST_F(HeaderRules, WithoutARateNothingChanges)
{
    TTestTable header("opng", {"rodzaj=1 Waluta=0 kurs=1 datawystaw=1990-01-01"}),
        positions("oppo", {"kurs=1 cenanet=10"});
    EXPECT_THROW(ChangeCurrency(*header, *positions, 2), EError);
    EXPECT_THROW(ChangeSettlementCurrency(*header, 2), EError);
    header.Expect("Waluta=0 Waluta_rozliczen=0 kurs=1");
    positions.Expect("cenanet=10");
}

TEST_F(HeaderRules, AContractorBringsHisData)
{
    TSubOper_KontrahOP contractor;
    TTestTable sale("opng", {"rodzaj=1 KontrGUID=K jpkflags=SW"}), purchase("opng", {"rodzaj=5 KontrGUID=K"});
    EXPECT_TRUE(contractor.KontrGUIDChange(*sale));
    sale.Expect("kontrsymbol=KOWAL kontrnip=123 platnikGUID=K kontrrabat=5 kontofk=201 jpkflags=SW;TP jpkTyp=");
    EXPECT_EQ((*sale)["kontradres"]->AsString(), "Polna, 00-001 Kutno");
    EXPECT_TRUE(contractor.KontrGUIDChange(*purchase));
    purchase.Expect("kontofk=202 jpkflags=TP jpkTyp=1 opis=");
    for (const auto &[typed, stands] : {std::pair{"", "Kucie"}, {"Podkowy", "Podkowy"}}) {
        TTestTable cost("opng", {QString("rodzaj=23 KontrGUID=K opis=") + typed});
        EXPECT_TRUE(contractor.KontrGUIDChange(*cost));
        cost.Expect(QString("opis=") + stands);
    }
    EXPECT_EQ(WithRelatedMark("SW;TP", false), "SW");
    EXPECT_EQ(WithRelatedMark("TT_TP", true), "TT_TP;TP");
}

TEST_F(HeaderRules, OnlyWhatCameFromTheFormerContractorGoesWithHim)
{
    SqlWork->ExecSQL("DELETE FROM kontrah WHERE GUID = 'F'");
    SqlWork->ExecSQL("INSERT INTO kontrah (GUID, Symbol, Nazwa, kontofk, sposplat, KatCol0) "
                     "VALUES ('F', 'NOWAK', 'Nowak', '201-7', 1, 4)");
    SqlWork->ExecSQL("UPDATE kontrah SET kontofk = '', sposplat = 3 WHERE GUID = 'K'");
    const QString former = SqlWork->GetStringValue("SELECT idn FROM kontrah WHERE GUID = 'F'");
    TSubOper_KontrahOP contractor;
    const std::pair<QString, const char *> documents[]{
        {"kontofk=201-9 sposobplatn=0 kontridn=0", "kontofk=201-9 sposobplatn=3"},
        {"kontofk=201-7 sposobplatn=1 KatCol0=4 kontridn=" + former, "kontofk= sposobplatn=3 KatCol0=0"},
        {"kontofk=201-9 sposobplatn=2 KatCol0=5 kontridn=" + former, "kontofk=201-9 sposobplatn=2 KatCol0=5"}};
    for (const auto &[before, after] : documents) {
        TTestTable header("opng", {"rodzaj=1 KontrGUID=K " + before});
        EXPECT_TRUE(contractor.KontrGUIDChange(*header, false));
        header.Expect(after);
    }
}

TEST_F(HeaderRules, NothingIsSoldToWhoIsBlockedOrLate)
{
    TSubOper_KontrahOP contractor;
    const auto accepted = [&](const QString &values) {
        TTestTable header("opng", {"KontrGUID=K " + values});
        const bool answer = contractor.KontrGUIDChange(*header);
        header.Expect(answer ? "KontrGUID=K" : "KontrGUID=");
        return answer;
    };
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj, rozrachunek, platnikGUID, CWN, CKwota, dataplatnosci) "
                     "VALUES ('LATE', 1, 1, 'K', 1, 100, CURRENT_DATE - INTERVAL 11 DAY)");
    ExpectTold(Person, "nierozliczone faktury powyżej 10 dni", "Anuluj");
    EXPECT_FALSE(accepted("rodzaj=1"));
    TTestTable paidAtOnce("opng", {"KontrGUID=K rodzaj=1 sposobplatn=1"});
    ExpectTold(Person, "nierozliczone faktury powyżej 10 dni");
    EXPECT_TRUE(contractor.KontrGUIDChange(*paidAtOnce));
    paidAtOnce.Expect("KontrGUID=K sposobplatn=2");
    EXPECT_TRUE(accepted("rodzaj=1 GUID=LATE"));
    EXPECT_TRUE(accepted("rodzaj=1 paragon_printed=1"));
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = 'LATE'");

    SqlWork->ExecSQL("UPDATE kontrah SET Blokujsprzedaz = 1 WHERE GUID = 'K'");
    ExpectTold(Person, "Ma zablokowaną sprzedaż");
    EXPECT_FALSE(accepted("rodzaj=10"));
    EXPECT_TRUE(accepted("rodzaj=5"));
}

TEST_F(HeaderRules, ADocumentIsCalledByTheNumberOfItsGroup)
{
    for (const auto &[kind, number] : {std::pair{"1", "F"}, {"10", "M"}, {"20", "K"}, {"36", "R"}})
        EXPECT_EQ(DocumentNumberOf(
                      *TTestTable("opng", {QString("nrdokfin=F nrdokmag=M nrdokkas=K nrraportu=R rodzaj=") + kind})),
                  number);
}

TEST_F(HeaderRules, SomeKindsForceARate)
{
    const struct
    {
        const char *Header;
        int Before, After;
    } cases[]{{"rodzaj=80", iv23, ivZero},         {"rodzaj=80", ivNotTaxable, ivNotTaxable},
              {"rodzaj=81", iv8, ivZero},          {"rodzaj=10 rodzaj2=50", iv23, ivZero},
              {"rodzaj=10 rodzaj2=1", iv23, iv23}, {"rodzaj=87 rodzaj2=80", iv23, ivZero},
              {"rodzaj=27 rodzaj2=1", iv23, iv23}, {"rodzaj=5 RV_Id=2028", iv23, iv5},
              {"rodzaj=5 RV_Id=2020", iv23, iv23}, {"rodzaj=6", iv23, ivNotTaxable}};
    for (const auto &one : cases) {
        TTestTable position("oppo", {"idnvat=" + QString::number(one.Before)});
        AdjustPositionVat(*TTestTable("opng", {one.Header}), *position);
        EXPECT_EQ((*position)["idnvat"]->AsInteger(), one.After) << one.Header;
    }
    TTestTable imported("oppo", {"wartnetWal=100 kurs=4.1234 stawkacla=5"});
    CalcDutyValue(*imported);
    imported.Expect("WartClo=20.62");
}

TEST_F(HeaderRules, TheDayOfVatFollowsTheDayThatTheCompanyChose)
{
    const TSetting<bool> ofSale("", "DataVAT_inicjuj_z_datasprzed", false);
    const struct
    {
        const char *Header, *Usually, *BySale;
    } cases[]{{"rodzaj=1", "2026-03-02", "2026-03-01"},
              {"rodzaj=1 KorektaGUID=X", "2026-03-03", "2026-03-03"},
              {"rodzaj=5", "2026-03-02", "2026-03-02"}};
    for (const bool bySale : {false, true}) {
        ofSale.Set(bySale);
        for (const auto &one : cases) {
            TTestTable header("opng", {one.Header + QString(" datasprzed=2026-03-01 datawplywu=2026-03-02 "
                                                            "korekta_data_potw=2026-03-03 data_vat=2026-02-01")});
            QString days; // only one of the dates is followed
            for (const char *const date : {"datawplywu", "datasprzed", "korekta_data_potw"})
                days += VatDayAfter(*header, date).Day.toString(Qt::ISODate);
            EXPECT_EQ(days, bySale ? one.BySale : one.Usually) << one.Header;
        }
    }
    ofSale.Set(false);
}

TEST_F(HeaderRules, OnlyWhatAPositionGrowsByMustBeInStock)
{
    SqlWork->ExecSQL("INSERT INTO TowrPo (idntowr, magazyn, ilosc) VALUES ('G', 1, 3)");
    TTestTable position("oppo", {"idntowr=G towrsymb=PRĘT ilosc=5"});
    EXPECT_TRUE(CheckStockAvailability(*position, 1).endsWith("Ilość oczekiwana to 5,00, a ilość dostępna to 3,00"));
    position->MergeChangeLog();
    position.Set("ilosc=8");
    EXPECT_EQ(CheckStockAvailability(*position, 1), "");
    position.Set("idntowr=H ilosc=1");
    EXPECT_TRUE(CheckStockAvailability(*position, 1).startsWith("Brak towaru \"PRĘT\" na magazynie 1."));
    SqlWork->ExecSQL("DELETE FROM TowrPo WHERE idntowr = 'G'");
}

} // namespace
