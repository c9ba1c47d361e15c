#include "TTestBuffer.h"
#include "documents/buffer/C_BufferSave.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/values/C_PositionValues.h"
#include "documents/values/C_RowChanges.h"
#include "finance/settlements/C_Rozrachunki.h"
#include "finance/vat/C_RejestrVat.h"
#include "framework/data/TFieldValidator.h"
#include "framework/data/TJClientDataSet.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestServer.h"
#include "support/TTestTable.h"
#include "support/TVatCases.h"

namespace {

class Buffer : public TTestBuffer
{
protected:
    /// All that the document has, but for keys, numbers and times.
    static QStringList Stored(const QString &guid)
    {
        QStringList text;
        int number = 0;
        const auto add = [&](const TSqlText &select, const QString &leftOut) {
            const auto rows = SqlWork->OpenQuery(select);
            for (TDataSet &row = *rows; !rows->Eof(); rows->Next(), ++number)
                for (const TField *const field : row.Fields())
                    if (!leftOut.split(' ').contains(field->FieldName(), Qt::CaseInsensitive))
                        text += QString("%1 %2=%3").arg(number).arg(field->FieldName().toLower(), field->AsString());
        };
        add({"SELECT * FROM opng WHERE GUID = ?", guid}, "idn GUID nrdokfin nrdokmag Create_At localtime Calc_Ver");
        add({"SELECT * FROM oppo WHERE idnoper = ? ORDER BY LP", guid}, "idn GUID idnoper idnoperfin localtime");
        add({"SELECT * FROM opng_vat WHERE idnoper = ? AND brutto <> 0 ORDER BY idVat", guid}, "idnoper alocaltime");
        return text;
    }
};

TEST_F(Buffer, ValuesComeOutAsTheBookkeeperHasThem)
{
    OPNGInfo.NaliczanieOplatyProduktowej.Set(true);
    QFile file(QCoreApplication::applicationDirPath() + "/database/tests/cases/position_values.txt");
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString cases = QString::fromUtf8(file.readAll());
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    int run = 0;
    for (const QRegularExpressionMatch &found : QRegularExpression("(.+)\n  (.+)\n  -> (.+)").globalMatch(cases)) {
        SCOPED_TRACE(qPrintable(found.captured(1)));
        const QString position = NewGUIDString();
        SqlWork->ExecSQL({"INSERT INTO oppo_e (GUID, idnoper, IdnVat, kurs) VALUES (?, ?, 15, 1)", position,
                          document.Header.KeyValue()});
        for (const QString &pair : found.captured(2).split(' ', Qt::SkipEmptyParts))
            SqlWork->ExecSQL("UPDATE oppo_e SET " + TSqlText::Name(pair.section('=', 0, 0)) +
                             TSqlText(" = ? WHERE GUID = ?", D(pair.section('=', 1)), position));
        TShellOpngE::Let("PO.AfterPost", document.Header.KeyValueAsString());
        QStringList expected = found.captured(3).split(' ', Qt::SkipEmptyParts);
        expected.removeIf([](const QString &pair) { return pair.startsWith("CWartRabat"); }); // is only shown
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM oppo_e WHERE GUID = ?", position}), expected.join(' '));
        ++run;
    }
    EXPECT_EQ(run, cases.count("\n  ->"));
    document.Close();
    OPNGInfo.NaliczanieOplatyProduktowej.Set(false);
}

TEST_F(Buffer, TotalsComeOutAsTheBookkeeperHasThem)
{
    for (const TVatCase &one : ReadVatCases()) {
        SCOPED_TRACE(qPrintable(one.Name));
        TDOpngE document;
        ASSERT_TRUE(Begin(document));
        const QVariant key = document.Header.KeyValue();
        const auto columns = [](const QString &values) {
            QList<TSqlText> texts;
            for (const QString &pair : values.split(' ', Qt::SkipEmptyParts))
                texts += TSqlText::Name(pair.section('=', 0, 0)) + TSqlText(" = ?", D(pair.section('=', 1)));
            return TSqlText::Joined(texts, ", ");
        };
        SqlWork->ExecSQL("UPDATE opng_e SET kurs = 1, " + columns(one.Header) + TSqlText(" WHERE GUID = ?", key));
        for (const QString &position : one.Positions)
            SqlWork->ExecSQL("INSERT INTO oppo_e SET `localtime` = '2026-01-01', przeliczono = '2026-01-01', " +
                             columns(position) + TSqlText(", GUID = ?, idnoper = ?", NewGUIDString(), key));
        TShellOpngE::Let("PO.AfterPost", key.toString());
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM opng_e WHERE GUID = ?", key}), one.Totals);
        document.Close();
    }
}

TEST_F(Buffer, ACompanysOwnColumnsStandInNobodysWay)
{
    for (const char *const table : {"opng", "oppo"})
        TTestServer::Instance().Administer("ALTER TABLE " + TSqlText::Name(table) +
                                           " ADD nasza int NOT NULL DEFAULT 5");
    const QString goods = Bought("BUF-OWN", 9); // kept in memory
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 2, 9);
    const QString key = sale.Header.KeyValueAsString();
    EXPECT_TRUE(sale.ApplyChanges());
    sale.Close();
    SqlWork->ExecSQL({"UPDATE opng SET nasza = 7 WHERE GUID = ?", key});
    ASSERT_EQ(sale.OpenDocument(key), raFull);
    sale.Positions.Set("ilosc", 3);
    EXPECT_TRUE(sale.ApplyChanges());
    sale.Close();
    ExpectValues(
        *SqlWork->OpenQuery({"SELECT n.nasza AS naglowka, p.nasza, ilosc FROM opng n JOIN oppo p ON p.idnoper = n.GUID "
                             "WHERE n.GUID = ?",
                             key}),
        "naglowka=7 nasza=5 ilosc=3");
    for (const char *const table : {"opng", "oppo"})
        TTestServer::Instance().Administer("ALTER TABLE " + TSqlText::Name(table) + " DROP COLUMN nasza");
}

TEST_F(Buffer, PricesFollowAnotherCustomerAndNoOtherSupplier)
{
    const auto changeTo = [](TDOpngE &document, const char *contractor) {
        document.Header.Set("KontrGUID", Contractor(contractor));
        document.Header.PostIfEditing();
        TShellOpngE::Change({"CALL oppo_E_Let_Update('when.kontrguid.changed.from_opng_e', '', ?, '', '')",
                             document.Header.KeyValue()});
        document.Positions.ReopenKeepGuid();
    };
    TDOpngE receipt;
    ASSERT_TRUE(Begin(receipt, dkParagon));
    receipt.AddPosition(Goods("BRA-0001"), 1);
    changeTo(receipt, "OGRODZENIA"); // who has 8 % off the second price class
    ExpectValues(*receipt.Positions.GetDataSet(), "cenanet=7327.80 rabat=8");
    receipt.Close();

    TDOpngE purchase;
    ASSERT_TRUE(Begin(purchase, dkFakturaZakupu, 0, 1));
    purchase.AddPosition(Goods("SLU-0001"), 1, D("991.17"));
    changeTo(purchase, "STALCENT");
    ExpectValues(*purchase.Positions.GetDataSet(), "cenanet=991.17 wartnet=991.17");
    purchase.Close();
}

TEST_F(Buffer, AConditionOfAPriceIsPutToTheClerk)
{
    const QString goods = NewGoods("BUF-ASK"), customer = Contractor("WIELBUD");
    SqlWork->ExecSQL(
        {"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT CONCAT('B', idn), ?, idn, 100 FROM klasycen", goods});
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, warunek, dataoferty) "
                      "VALUES ('B', ?, ?, 80, 'cała paleta', CURRENT_DATE)",
                      goods, customer});
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    document.AddPosition(goods, 2);
    ExpectValues(*document.Positions.GetDataSet(), "cenanet=100 wartnet=200");
    ExpectTold(Person, "cała paleta", "Tak");
    document.Positions.AskForPrices();
    document.Positions.AskForPrices(); // once
    ExpectValues(*document.Positions.GetDataSet(), "cenanet=80 wartnet=160");

    document.AddPosition(goods, 2);
    document.Positions.Set("rabat", 5);
    document.Positions.Post();
    ExpectTold(Person, "cała paleta", "Nie");
    document.Positions.AskForPrices();
    ExpectValues(*document.Positions.GetDataSet(), "cenanet=100 rabat=5");
    document.Close();
}

static void GoToRate(TShellOpngE &header, const char *rate)
{
    header.Set("kurs", D(rate));
    header.PostIfEditing();
    TShellOpngE::Let("Update.kurs.z.zaglowka.i.przelicz", header.KeyValueAsString());
    header.RefreshAll();
}

TEST_F(Buffer, ATypedVatTableFollowsTheRateAndDoubtsOtherPositions)
{
    TDOpngE document;
    ASSERT_TRUE(document.NewDocument(
        {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .Currency = 978, .TargetWarehouse = 1}));
    TShellOpngE &header = document.Header;
    header.Interactive = true;
    header.Set("nrdokfin", "F 978");
    GoToRate(header, "4.30");
    document.AddPosition(NewGoods("BUF-VAT"), 1, D("100"));
    const auto typeVat = [&](const char *amount) {
        document.VatRows.Load();
        ASSERT_TRUE(document.VatRows.LocateKey(15));
        PutValue(*document.VatRows.GetDataSet(), "VatWal", QVariant::fromValue(D(amount)));
        EXPECT_TRUE(document.VatRows.ApplyTyped());
        header.RefreshAll();
    };
    typeVat("23.01");
    ExpectValues(*header.GetDataSet(), "netto=430 brutto=528.94 BruttoWal=123.01 blokada_przeliczenia_tab_vat=1");
    GoToRate(header, "4.40");
    ExpectValues(*header.GetDataSet(), "netto=440 brutto=541.24 BruttoWal=123.01");
    EXPECT_TRUE(TBufferSave(header).Check());

    document.Positions.Set("ilosc", 2);
    document.Positions.Post();
    ExpectTold(Person, "różni się od wartości w tabelce VAT", "Nie");
    EXPECT_TRUE(TBufferSave(header).Check());
    EXPECT_TRUE(TBufferSave(header).Check());
    document.Positions.Set("ilosc", 3);
    document.Positions.Post();
    ExpectTold(Person, "Czy przeliczyć wartości", "Tak");
    EXPECT_TRUE(TBufferSave(header).Check());
    ExpectValues(*header.GetDataSet(), "netto=1320 BruttoWal=369 blokada_przeliczenia_tab_vat=0");

    typeVat("69.01");
    TShellOpngE::Let("ChangeWaluta", header.KeyValueAsString(), "0", "1"); // the same positions at home
    EXPECT_TRUE(TBufferSave(header).Check());
    header.RefreshAll();
    ExpectValues(*header.GetDataSet(), "netto=1320 brutto=1623.64 blokada_przeliczenia_tab_vat=1");
    document.Close();
}

TEST_F(Buffer, ATypedVatTableKeepsTheDutyBesideTheSuppliersAmounts)
{
    TDOpngE document;
    ASSERT_TRUE(document.NewDocument(
        {.Kind = dkImport, .KontrGUID = Contractor("FJELLBYGG"), .Currency = 840, .TargetWarehouse = 1}));
    TShellOpngE &header = document.Header;
    GoToRate(header, "4");
    document.AddPosition(NewGoods("BUF-CLO"), 1, D("100"));
    header.Set("wartclo", 100);
    header.PostIfEditing();
    header.RefreshAll();
    const auto type = [&](const char *field, const char *amount) {
        document.VatRows.Load();
        PutValue(*document.VatRows.GetDataSet(), field, QVariant::fromValue(D(amount)));
        EXPECT_TRUE(document.VatRows.ApplyTyped());
        header.RefreshAll();
    };
    ExpectValues(*header.GetDataSet(), "netto=500 nettoWal=100");
    type("NettoWal", "110");
    ExpectValues(*header.GetDataSet(), "netto=540 nettoWal=110 blokada_przeliczenia_tab_vat=1");
    GoToRate(header, "5");
    ExpectValues(*header.GetDataSet(), "netto=650 nettoWal=110");
    for (const auto &[duty, net] : {std::pair(250, "netto=800"), {0, "netto=550"}, {100, "netto=650"}}) {
        header.Set("wartclo", duty); // learned later
        header.PostIfEditing();
        header.RefreshAll();
        ExpectValues(*header.GetDataSet(), net);
    }
    TShellOpngE::Let("ChangeWaluta", header.KeyValueAsString(), "978", "1");
    header.RefreshAll();
    ExpectValues(*header.GetDataSet(), "netto=650");
    EXPECT_NEAR(header.FieldByName("nettoWal")->AsFloat() * header.FieldByName("kurs")->AsFloat(), 550, 0.05);
    document.Close();
}

/// The customs' paper tells VAT at home, and the supplier's what he gets.
TEST_F(Buffer, VatTypedFromACustomsPaperIsNoDebtToTheSupplier)
{
    TDOpngE document;
    ASSERT_TRUE(document.NewDocument(
        {.Kind = dkImport, .KontrGUID = Contractor("FJELLBYGG"), .Currency = 840, .TargetWarehouse = 1}));
    document.AddPosition(NewGoods("BUF-SAD"), 1, D("100"));
    document.VatRows.OfferAllRates(true);
    for (const auto &[idnVat, net] : {std::pair(15, "400"), {int(ivZero), "0"}}) {
        document.VatRows.Load();
        ASSERT_TRUE(document.VatRows.LocateKey(idnVat)) << idnVat;
        PutValue(*document.VatRows.GetDataSet(), "Netto", QVariant::fromValue(D(net)));
        EXPECT_TRUE(document.VatRows.ApplyTyped());
    }
    document.Header.RefreshAll();
    ExpectValues(*document.Header.GetDataSet(), "nettoWal=100 netto=400 vat=92");
    document.Close();
}

/// Fields are posted one by one while a clerk types: rules for the save wait for it.
TEST_F(Buffer, RulesForASaveAreAskedWhenItIsSaved)
{
    SettingsRegistry->WriteBool("walidacja_pol_aktywna", true, "Verolan");
    for (const auto &[kind, field] : {std::pair{"O_n_", "opis"}, {"O_p_", "uwagi2"}}) {
        SqlWork->ExecSQL({"INSERT INTO sys_fld_validator_ng (GUID, coreid, rule_mode) VALUES (?, ?, 2)", kind, kind});
        SqlWork->ExecSQL({"INSERT INTO sys_fld_validator_po (GUID_NG, fieldname, validation_rule_type, "
                          "message_if_not_valid) VALUES (?, ?, 'NOT_EMPTY', ?)",
                          kind, field, QString("Brak: ") + field});
    }
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    TShellOpngE &header = document.Header;
    qobject_cast<TJClientDataSet *>(header.GetDataSet())->FieldValidator()->SetValidationOn(true);
    document.AddPosition(NewGoods("BUF-RULE"), 1, D("10"));
    header.Set("uwagi", "pilne");
    header.PostIfEditing();
    const auto refusal = [&] {
        try {
            return TBufferSave(header).Check() ? QString("ok") : "";
        } catch (const EDatabaseError &error) {
            return error.Message();
        }
    };
    EXPECT_EQ(refusal(), "Brak: opis");
    header.Set("opis", "wg umowy");
    EXPECT_EQ(refusal(), "Brak: uwagi2");
    document.Positions.Set("uwagi2", "ciąć na miejscu");
    EXPECT_EQ(refusal(), "ok");
    document.Close();
    SqlWork->ExecSQL("DELETE FROM sys_fld_validator_ng");
    SqlWork->ExecSQL("DELETE FROM sys_fld_validator_po");
    SettingsRegistry->WriteBool("walidacja_pol_aktywna", false, "Verolan");
}

/// An invoice made before its totals were reckoned as they are now is what the customer has.
TEST_F(Buffer, ASavedDocumentKeepsItsTotalsUntilItsPositionsChange)
{
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    document.AddPosition(Bought("BUF-OLD", 10), 1, D("100"));
    ASSERT_TRUE(document.ApplyChanges());
    const QString key = document.Header.KeyValueAsString();
    document.Close();
    SqlWork->ExecSQL(
        {"UPDATE opng_vat SET vat = vat - 0.01, brutto = brutto - 0.01 WHERE idnoper = ? AND vat > 0", key});
    SqlWork->ExecSQL({"UPDATE opng SET vat = vat - 0.01, brutto = brutto - 0.01 WHERE GUID = ?", key});
    ASSERT_EQ(document.OpenDocument(key), raFull);
    document.Header.Set("opis", "uwaga");
    document.Header.PostIfEditing();
    ExpectValues(*document.Header.GetDataSet(), "vat=22.99 brutto=122.99");
    document.Positions.Reopen();
    document.Positions.Set("ilosc", 2);
    document.Positions.Post();
    document.Header.RefreshAll();
    ExpectValues(*document.Header.GetDataSet(), "vat=46 brutto=246");
    ASSERT_TRUE(document.ApplyChanges());
    document.Close();
}

TEST_F(Buffer, BothEditorsMakeTheSameDocument)
{
    const QString first = Bought("BUF-A", 100), second = Bought("BUF-B", 100, "7.77"), service = NewGoods("BUF-C");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    const TNgTransact documents[]{
        {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
        {.Kind = dkParagon, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
        {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .SourceWarehouse = 1},
        {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1},
        {.Kind = dkNabycieUE, .KontrGUID = Contractor("STAHLWALD"), .Currency = 978, .TargetWarehouse = 1},
        {.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
        {.Kind = dkPZ, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1},
        {.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 2},
        {.Kind = dkRW, .SourceWarehouse = 1},
        {.Kind = dkPW, .TargetWarehouse = 1}};
    for (const TNgTransact &start : documents) {
        SCOPED_TRACE(start.Kind);
        const bool purchase = KindGroup(start.Kind) == dgPurchases || start.Kind == dkPZ;
        TDSprzedaz classic;
        TINgPoCOMSprzed &header = classic.GetDocObject();
        ASSERT_TRUE(classic.NewDocument(start));
        if (purchase)
            header.Set("koszt_nabycia", D("10"));
        classic.AddPosition(first, D("3.5"), D("1.11"));
        classic.AddPosition(second, 3, D("9.99"));
        if (purchase)
            classic.AddPosition(service, 1, D("4.44"));
        ASSERT_TRUE(header.ApplyChanges());

        TDOpngE buffered;
        ASSERT_TRUE(buffered.NewDocument(start));
        if (purchase) {
            buffered.Header.Set("koszt_nabycia", D("10"));
            buffered.Header.Post();
        }
        buffered.AddPosition(first, D("3.5"), D("1.11"));
        buffered.AddPosition(second, 3, D("9.99"));
        if (purchase)
            buffered.AddPosition(service, 1, D("4.44"));
        ASSERT_TRUE(buffered.ApplyChanges());
        const QStringList expected = Stored(header.GetHeaderGUID()), got = Stored(buffered.Header.KeyValueAsString());
        EXPECT_EQ(got.size(), expected.size());
        for (int i = 0; i < std::min(got.size(), expected.size()); ++i)
            EXPECT_EQ(got[i], expected[i]);
        buffered.Close();
    }
    ExpectBooksInOrder();
}

TEST_F(Buffer, WhatFollowsFromATypedFigureIsSeenBeforeTheServerIsAsked)
{
    const QString goods = Bought("BUF-T", 100);
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    document.AddPosition(goods, 1, D("10"));
    TShellOppoE &position = document.Positions;
    static const struct
    {
        const char *Typed, *Value, *Expected;
    } cases[]{{"ilosc", "4", "IleOpakowan=4 cenanet=10 wartnet=40 wartvat=9.2 wartbrt=49.2"},
              {"rabat", "50", "Rodzaj_Przeliczenia=0 cenanet=10 wartnet=20 wartvat=4.6 wartbrt=24.6"},
              {"wartbrt", "49.2", "Rodzaj_Przeliczenia=4 cenanet=20 wartnet=40 wartvat=9.2 wartbrt=49.2"}};
    for (const auto &row : cases) {
        SCOPED_TRACE(row.Typed);
        position.Set(row.Typed, D(row.Value));
        ExpectValues(*position.GetDataSet(), row.Expected);
        position.Post();
        ExpectValues(*position.GetDataSet(), row.Expected);
    }
    position.Set("Rodzaj_Przeliczenia", int(rmNetValueDiscount)); // in which the discount follows
    position["rabat"]->SetText("2");
    ExpectValues(*position.GetDataSet(), "rabat=2 Rodzaj_Przeliczenia=0");
    document.Close();
}

TEST_F(Buffer, KilledProgramsInvoiceIsFinishedLater)
{
    const QString goods = Bought("BUF-K", 100);
    auto killed = std::make_unique<TDOpngE>();
    ASSERT_TRUE(Begin(*killed));
    for (int position = 0; position < 40; ++position)
        killed->AddPosition(goods, 2, D("9.99"));
    const QString guid = killed->Header.KeyValueAsString();
    EXPECT_EQ(TDOpngE::AbandonedDocuments(), QStringList()); // somebody is at it

    SqlWork->ExecSQL("DO RELEASE_ALL_LOCKS()"); // as the server does when the connection is gone
    EXPECT_EQ(TDOpngE::AbandonedDocuments(), QStringList{guid});
    EXPECT_TRUE(TDOpngE::DescribeAbandoned(guid).contains("pozycji: 40"));
    TDOpngE document;
    ASSERT_TRUE(document.OpenDocument(guid));
    EXPECT_TRUE(document.IsNew());
    ASSERT_EQ(document.Positions.GetDataSet()->RecordCount(), 40);
    ASSERT_TRUE(document.ApplyChanges());
    EXPECT_FALSE(document.IsNew()); // it may be printed and settled before its window is closed
    document.Close();
    EXPECT_TRUE(Stock(goods) == 20);
    EXPECT_EQ(TDOpngE::AbandonedDocuments(), QStringList());
    ExpectBooksInOrder();
}

TEST_F(Buffer, RefusedSaveKeepsWhatWasTyped)
{
    const QString goods = Bought("BUF-R", 5);
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    document.AddPosition(goods, 6, D("9.99"));
    EXPECT_THROW(document.Header.ApplyBuffer(), EError);
    ASSERT_EQ(document.Positions.GetDataSet()->RecordCount(), 1);
    document.Positions.Set("ilosc", 5);
    document.Positions.Post();
    document.Header.ApplyBuffer();
    document.Close();
    EXPECT_TRUE(Stock(goods) == 0);
}

TEST_F(Buffer, NothingIsSavedButWhatStandsOnTheScreen)
{
    const TTestServer &server = TTestServer::Instance();
    const QString goods = Bought("BUF-NET", 100);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    for (const int quantity : {1, 2, 3})
        sale.AddPosition(goods, quantity, 10);
    const auto stored = [&] {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(CAST(ilosc AS int) ORDER BY LP SEPARATOR ' ') FROM oppo WHERE "
             "idnoper = ?",
             sale.Header.KeyValue()});
    };
    // The connection goes in the middle of a statement, and is back at once.
    server.Administer("CREATE TRIGGER cut_update BEFORE UPDATE ON oppo_e FOR EACH ROW KILL CONNECTION_ID()");
    server.Administer("CREATE TRIGGER cut_delete BEFORE DELETE ON oppo_e FOR EACH ROW KILL CONNECTION_ID()");
    sale.Positions.First();
    sale.Positions.Set("ilosc", 5);
    EXPECT_THROW(sale.Positions.Post(), EConnectionLost);
    sale.Positions.Last();
    EXPECT_THROW(sale.Positions.GetDataSet()->Delete(), EConnectionLost);
    EXPECT_THROW(sale.ApplyChanges(), EConnectionLost);
    server.Administer("DROP TRIGGER cut_update");
    server.Administer("DROP TRIGGER cut_delete");
    ASSERT_TRUE(sale.ApplyChanges());
    EXPECT_EQ(stored(), "5 2");
    ExpectValues(*sale.Header.GetDataSet(), "netto=70");

    sale.Positions.First();
    sale.Positions.Set("ilosc", D("10000000000000")); // more than the server can hold
    EXPECT_THROW(sale.Positions.Post(), EError);
    EXPECT_THROW(sale.ApplyChanges(), EError);
    EXPECT_EQ(stored(), "5 2");
    sale.Positions.Set("ilosc", 4);
    sale.Positions.Post();
    ASSERT_TRUE(sale.ApplyChanges());
    EXPECT_EQ(stored(), "4 2");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(p.old, ' - ', p.new) FROM log l JOIN logpo p ON p.idnng = "
                                       "l.idn WHERE l.guidlink = ? AND p.fld_name = 'brutto'",
                                       sale.Header.KeyValue()}),
              "86,10 - 73,80");
    sale.Close();
    ExpectBooksInOrder();
}

TEST_F(Buffer, PositionsStandAsTheCompanySortsThem)
{
    const QString second = Bought("SORT-B", 9), first = Bought("SORT-A", 9);
    const TSetting<int> order("OPNGINFOPATH", "Sortowanie - Sprzedaż towarów i usług", 0);
    for (const auto &[mode, expected] : {std::pair(0, "SORT-B SORT-A"), {2, "SORT-A SORT-B"}}) {
        order.Set(mode);
        TDOpngE sale;
        ASSERT_TRUE(Begin(sale));
        sale.AddPosition(second, 1, 10);
        sale.AddPosition(first, 1, 10);
        ASSERT_TRUE(sale.ApplyChanges());
        EXPECT_EQ(SqlWork->GetStringValue(
                      {"SELECT GROUP_CONCAT(towrsymb ORDER BY LP SEPARATOR ' ') FROM oppo WHERE idnoper = ?",
                       sale.Header.KeyValue()}),
                  expected);
        sale.Close();
    }
    order.Set(0);
}

TEST_F(Buffer, TickedPurchasePricesAreTakenOver)
{
    const QString dearer = Bought("CENA-A", 1), same = Bought("CENA-B", 1), refused = Bought("CENA-C", 1);
    TDOpngE document;
    ASSERT_TRUE(Begin(document, dkFakturaZakupu, 0, 1));
    const QString guid = document.Header.KeyValueAsString();
    document.AddPosition(dearer, 2, D("7.5"));
    document.AddPosition(same, 2, D("5"));
    document.AddPosition(refused, 2, D("9"));
    ASSERT_TRUE(document.ApplyChanges());
    document.Close();
    SqlWork->ExecSQL({"UPDATE TowrNg SET cenazkpnet = 5 WHERE GUID IN (?)", QVariantList{dearer, same, refused}});
    for (const QString &goods : {dearer, same, refused})
        SqlWork->ExecSQL(
            {"INSERT INTO cennik (guid, idntowr, czyzakup, cena) VALUES (UUID(), ?, 1, 5) ON DUPLICATE KEY "
             "UPDATE cena = 5",
             goods});
    const auto known = [&] {
        return SqlWork
            ->GetStringValue({"SELECT GROUP_CONCAT(CONCAT_WS('/', t.cenazkpnet * 1.0, c.cena * 1.0) ORDER BY "
                              "t.symbol SEPARATOR ' ') FROM TowrNg t JOIN cennik c ON c.idntowr = t.GUID AND "
                              "c.czyzakup = 1 WHERE t.GUID IN (?)",
                              QVariantList{dearer, same, refused}})
            .remove(QRegularExpression("\\.?0+(?=/| |$)"));
    };
    Person.Expect([](QDialog &list) {
        TTestUser::TakePicture(list);
        TTestUser::Key(list, Qt::Key_End, Qt::ControlModifier);
        TTestUser::Key(list, Qt::Key_U, Qt::ControlModifier);
        TTestUser::Press(list, "OK");
    });
    RewritePurchasePrices(guid);
    EXPECT_EQ(known(), "7.5/7.5 5/5 5/5");
    Person.Expect([](QDialog &list) { TTestUser::Press(list, "Anuluj"); });
    SettingsRegistry->WriteBool("Tworz_automatycznie_cene_sprzedazy_gdy_brak", true, "OPNGINFOPATH");
    RewritePurchasePrices(guid); // asks only about what still differs
    SettingsRegistry->WriteBool("Tworz_automatycznie_cene_sprzedazy_gdy_brak", false, "OPNGINFOPATH");
    EXPECT_EQ(known(), "7.5/7.5 5/5 5/5");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM cennik WHERE czyzakup = 0 AND idntowr IN (?)",
                                        QVariantList{dearer, same, refused}}),
              3);

    // What they cost on an earlier day, typed afterwards, is not ticked.
    SqlWork->ExecSQL({"UPDATE opng SET datawystaw = CURRENT_DATE - INTERVAL 1 DAY WHERE GUID = ?", guid});
    Person.Expect([](QDialog &list) { TTestUser::Press(list, "OK"); });
    RewritePurchasePrices(guid);
    EXPECT_EQ(known(), "7.5/7.5 5/5 5/5");
}

/// What lies there may still leave.
TEST_F(Buffer, NothingComesIntoAClosedWarehouse)
{
    const QString goods = Bought("ZAMKNIETY", 5);
    SqlWork->ExecSQL("UPDATE Magazyny SET `Status` = 1 WHERE IdnMagazynu = 1");
    const auto saves = [&](auto &&document, int kind, int from, int to) {
        EXPECT_TRUE(document.NewDocument(
            {.Kind = kind, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = from, .TargetWarehouse = to}));
        document.AddPosition(goods, 1, 10);
        if constexpr (requires { document.GetDocObject(); })
            return document.GetDocObject().ApplyChanges();
        else
            return document.ApplyChanges();
    };
    EXPECT_THROW(saves(TDSprzedaz(), dkPZ, 0, 1), EError);
    EXPECT_THROW(saves(TDOpngE(), dkPZ, 0, 1), EError);
    EXPECT_TRUE(saves(TDSprzedaz(), dkWZ, 1, 0));
    EXPECT_TRUE(saves(TDOpngE(), dkWZ, 1, 0));
    EXPECT_EQ(Stock(goods), 3);
    SqlWork->ExecSQL("UPDATE Magazyny SET `Status` = 0 WHERE IdnMagazynu = 1");
}

TEST_F(Buffer, OpenListsFollowASave)
{
    const QString goods = Bought("NA-OCZACH", 5);
    TShellTowary cards;
    TShellRozrachunki debts;
    TShellRejestrVat taxes;
    for (TClientDataSetBrowseShell *const list :
         std::initializer_list<TClientDataSetBrowseShell *>{&cards, &debts, &taxes})
        list->OpenIfClosed();
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 2, 10);
    ASSERT_TRUE(sale.ApplyChanges());
    ASSERT_TRUE(cards.LocateKey(goods));
    EXPECT_EQ(cards["ilosc"]->AsDecimal(), 3);
    EXPECT_TRUE(debts.LocateKey(sale.Header.KeyValue()));
    EXPECT_TRUE(taxes.LocateKey(sale.Header.KeyValue()));
}

TEST_F(Buffer, AnAdvanceBringsNoProfit)
{
    const QString goods = Bought("PO-ZALICZCE", 9, "60");
    const auto profit = [&](int taken, int advances) {
        TDOpngE sale;
        EXPECT_TRUE(Begin(sale));
        if (taken > 0)
            sale.AddPosition(goods, taken, 100);
        sale.AddPosition("Zaliczka", advances, 150);
        EXPECT_TRUE(sale.ApplyChanges());
        return SqlWork->GetFloatValue(
            {"SELECT netto_bez_zaliczki - ewidenc FROM opng WHERE GUID = ?", sale.Header.KeyValue()});
    };
    EXPECT_EQ(profit(0, 1), 0);
    EXPECT_EQ(profit(2, -1), 80);

    // Two clerks at once take the same one off, and neither is there yet when both are asked.
    EXPECT_EQ(profit(0, 1), 0);
    TDOpngE finals[2];
    for (TDOpngE &sale : finals) {
        ASSERT_TRUE(Begin(sale));
        sale.AddPosition(goods, 1, 200);
        sale.AddPosition("Zaliczka", -1, 150);
        sale.Header.Interactive = true;
    }
    TBufferSave one(finals[0].Header), other(finals[1].Header);
    ASSERT_TRUE(one.Check() && other.Check());
    one.Apply();
    EXPECT_THROW(other.Apply(), EError);
    finals[1].Close();
    finals[0].Close();

    const auto refuse = [this](TDOpngE &document, const char *gives) {
        document.Header.Interactive = true;
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, gives));
            EXPECT_TRUE(TTestUser::Sees(dialog, "zostało ich 0,00"));
            TTestUser::Key(dialog, Qt::Key_Return);
        });
        EXPECT_FALSE(document.ApplyChanges());
        document.Close();
    };
    TDOpngE again, correction;
    ASSERT_TRUE(Begin(again));
    again.AddPosition(goods, 2, 100);
    again.AddPosition("Zaliczka", -1, 150);
    refuse(again, "odlicza 150,00 netto zaliczek");
    TCorrectionSource paid(SqlWork->GetStringValue(
        "SELECT idnoperfin FROM oppo WHERE usluga = 8 AND wartnetWal = 150 ORDER BY idn DESC LIMIT 1"));
    ASSERT_TRUE(correction.NewDocument(paid.Start(), &paid));
    correction.Corrections.Set("j_cenanet", D("50"));
    correction.Corrections.Post();
    refuse(correction, "oddaje 100,00 netto zaliczek");
}

TEST_F(Buffer, TwoWhoSellAtOnceStayWithinTheCustomersLimit)
{
    const QString goods = Bought("NA-KREDYT", 9);
    SqlWork->ExecSQL(
        "UPDATE kontrah k SET kredyt = 1300 + (SELECT IFNULL(SUM(IF(CWN, CKwota, -CKwota) - CRozliczone), 0) FROM opng "
        "WHERE platnikGUID = k.GUID AND rozrachunek = 1) WHERE Symbol = 'HALMET'");
    const auto begin = [&](TDOpngE &sale) {
        ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("HALMET"), .SourceWarehouse = 1}));
        sale.AddPosition(goods, 1, 1000);
        sale.Header.Interactive = true;
    };
    TDOpngE one, other;
    begin(one), begin(other);
    TBufferSave first(one.Header), second(other.Header);
    ASSERT_TRUE(first.Check() && second.Check());
    first.Apply();
    EXPECT_THROW(second.Apply(), EError);
    other.Close();
    one.Close();
}

TEST_F(Buffer, ACancelledDocumentGivesBackOnlyItsOwnNumber)
{
    const auto last = [] {
        return SqlWork->GetIntegerValue("SELECT Nr FROM numdok WHERE Rodzaj = 1 AND Rok = YEAR(CURRENT_DATE)");
    };
    const auto cancel = [](const QString &number) {
        TDOpngE document;
        EXPECT_TRUE(Begin(document));
        document.Header.Set("nrdokfin", number);
        document.Header.Post();
        document.Close();
    };
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(Bought("NUMER", 1), 1, 10);
    ASSERT_TRUE(sale.ApplyChanges());
    const int issued = last();
    cancel(SqlWork->GetStringValue({"SELECT nrdokfin FROM opng WHERE GUID = ?", sale.Header.KeyValue()}));
    EXPECT_EQ(last(), issued);

    SqlWork->ExecSQL("CALL AutoNum_GetNumberText_OperDoc('', @nr, @text, '', 'nrdokfin', 1, 0, 1, 0, '', '', 0, '')");
    EXPECT_EQ(last(), issued + 1);
    cancel(SqlWork->GetStringValue("SELECT @text"));
    EXPECT_EQ(last(), issued);
}

TEST_F(Buffer, ANumberThatSomebodyHasTypedIsNotDrawn)
{
    const auto draw = [](TDOpngE &document, const char *field) {
        TShellOpngE::Let("DrawNumber", document.Header.KeyValueAsString(), field);
        document.Header.RefreshAll();
        return document.Header[field]->AsString();
    };
    const QString goods = Bought("TYPED", 9);
    for (const char *const field : {"nrdokfin", "nrwewn"}) {
        TDOpngE first, second;
        ASSERT_TRUE(Begin(first));
        first.AddPosition(goods, 1, 10);
        QString next = draw(first, field);
        const QString drawn = next.section('/', -2, -2);
        next.replace(drawn, QString::number(drawn.toInt() + 1).rightJustified(drawn.size(), '0'));
        first.Header.Set(field, next);
        ASSERT_TRUE(first.ApplyChanges());
        ASSERT_TRUE(Begin(second));
        EXPECT_NE(draw(second, field), next);
        second.Close();
    }
}

TEST_F(Buffer, ANumberIsOfTheDocumentsYear)
{
    TDOpngE purchase;
    ASSERT_TRUE(Begin(purchase, dkFakturaZakupu, 0, 1));
    for (const char *const day : {"datawystaw", "datawplywu"})
        purchase.Header.Set(day, QDate(2025, 12, 30));
    purchase.Header.Post();
    for (const char *const field : {"NrFVWewn", "nrwewn"}) {
        TShellOpngE::Let("DrawNumber", purchase.Header.KeyValueAsString(), field);
        purchase.Header.RefreshAll();
        EXPECT_TRUE(purchase.Header[field]->AsString().contains("2025")) << field;
    }
    purchase.Close();
}

TEST_F(Buffer, AnOpenVatRegisterKeepsItsNumbers)
{
    const QString goods = Bought("REJESTR", 9);
    const QDate today = QDate::currentDate();
    TShellRejestrVat taxes;
    taxes.SetPeriod(today.addDays(-9), today);
    taxes.Reopen();
    const auto sell = [&](int daysAgo, bool provisional = false) {
        TDOpngE sale;
        EXPECT_TRUE(Begin(sale));
        sale.AddPosition(goods, 1, 10);
        sale.Header.Set("data_vat", today.addDays(-daysAgo));
        sale.Header.Set("Tymczasowa", int(provisional));
        EXPECT_TRUE(sale.ApplyChanges());
        return sale.Header.KeyValueAsString();
    };
    const QString second = sell(5), third = sell(5), first = sell(7), provisional = sell(6, true);
    TDSprzedaz withdrawn;
    ASSERT_TRUE(withdrawn.OpenDocument(second));
    withdrawn.GetDocObject().Set("data_vat", QVariant());
    ASSERT_TRUE(withdrawn.GetDocObject().ApplyChanges());
    QStringList keys;
    for (taxes.First(); !taxes.Eof(); taxes.Next()) {
        keys += taxes.KeyValueAsString();
        EXPECT_EQ(taxes["Lp"]->AsInteger(), keys.size());
    }
    EXPECT_FALSE(keys.contains(second) || keys.contains(provisional));
    EXPECT_EQ(SqlWork->GetIntegerValue(
                  {"SELECT COUNT(*) FROM v_print_kpir JOIN opng USING (idn) WHERE GUID IN (?, ?)", first, provisional}),
              1);
    EXPECT_LT(keys.indexOf(first), keys.indexOf(third));
}

TEST_F(Buffer, LeftOverNeverOverwritesWhatHasChangedSince)
{
    const QString goods = Bought("BUF-L", 20);
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    document.AddPosition(goods, 6, D("9.99"));
    ASSERT_TRUE(document.ApplyChanges());
    const QString guid = document.Header.KeyValueAsString();
    document.Positions.Set("ilosc", 7);
    document.Positions.Post();
    SqlWork->ExecSQL("DO RELEASE_ALL_LOCKS()");
    TDSprzedaz other;
    ASSERT_TRUE(other.OpenDocument(guid));
    other.Positions().Set("ilosc", 8);
    ASSERT_TRUE(other.GetDocObject().ApplyChanges());
    other.GetDocObject().CloseAll();
    EXPECT_THROW(document.Header.ApplyBuffer(), EError);
    EXPECT_TRUE(Stock(goods) == 12);
    document.Close();
    ExpectBooksInOrder();
}

TEST_F(Buffer, CorrectionBooksTheDifference)
{
    const QString goods = Bought("BUF-C", 20);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 6, D("10"));
    ASSERT_TRUE(sale.ApplyChanges());
    const QString invoice = sale.Header.KeyValueAsString();
    sale.Close();

    for (const auto &[quantity, left, amounts] : {std::tuple("4", "16", "netto=-20 vat=-4.60 brutto=-24.60"),
                                                  {"3", "17", "netto=-10 vat=-2.30 brutto=-12.30"}}) {
        TCorrectionSource source(invoice);
        TDOpngE correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        ASSERT_EQ(correction.Corrections.GetDataSet()->RecordCount(), 1);
        correction.Corrections.Set("j_ilosc", D(quantity));
        correction.Corrections.Post();
        ExpectValues(*correction.Header.GetDataSet(), amounts);
        ASSERT_TRUE(correction.ApplyChanges());
        EXPECT_TRUE(Stock(goods) == D(left));
        correction.Close();
        ExpectBooksInOrder();
    }
}

static void TypeNet(TDOpngE &document, int net)
{
    constexpr int eightPercent = 16;
    document.VatRows.Load();
    document.VatRows.OfferAllRates(true);
    ASSERT_TRUE(document.VatRows.LocateKey(eightPercent));
    PutValue(*document.VatRows.GetDataSet(), "Netto", net);
    ASSERT_TRUE(document.VatRows.ApplyTyped());
    document.Header.RefreshAll();
}

TEST_F(Buffer, AShareOfTheVatThatIsNotDeductedFollowsIt)
{
    TDOpngE fuel;
    ASSERT_TRUE(Begin(fuel, dkZakupPozostaly));
    TypeNet(fuel, 1000);
    for (const auto &[left, net, follows] : {std::tuple{40, 2000, "80"}, {100, 3000, "100"}}) {
        fuel.Header.Set("vat_bez_odliczenia_paliwo", left);
        fuel.Header.PostIfEditing();
        TypeNet(fuel, net);
        ExpectValues(*fuel.Header.GetDataSet(), QString("vat_bez_odliczenia_paliwo=") + follows);
    }
}

TEST_F(Buffer, ACorrectionGivesBackNoMoreThanTheInvoiceWas)
{
    constexpr int otherSale = 29;
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale, otherSale));
    TypeNet(sale, 1000);
    ASSERT_TRUE(sale.ApplyChanges());
    const QString invoice = sale.Header.KeyValueAsString();
    sale.Close();
    for (const char *const refusal : {"", "zostało 900,00, a korekta odejmuje 901,00"}) {
        TCorrectionSource source(invoice);
        TDOpngE correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        correction.Header.Interactive = true;
        TypeNet(correction, *refusal ? -901 : -100);
        if (*refusal)
            ExpectTold(Person, refusal, "Nie");
        EXPECT_EQ(TBufferSave(correction.Header).Check(), !*refusal);
        EXPECT_TRUE(*refusal || correction.ApplyChanges());
        correction.Close();
    }
}

TEST_F(Buffer, ADiscountOfASupplierTypedWithoutItsMinusIsAskedAbout)
{
    TDOpngE purchase;
    ASSERT_TRUE(Begin(purchase, dkZakupPozostaly));
    TypeNet(purchase, 1000);
    ASSERT_TRUE(purchase.ApplyChanges());
    TCorrectionSource source(purchase.Header.KeyValueAsString());
    purchase.Close();
    for (const int net : {90, -90}) {
        TDOpngE correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        correction.Header.Interactive = true;
        correction.Header.Set("nrdokfin", "KF 90");
        TypeNet(correction, net);
        if (net > 0)
            ExpectTold(Person, "zwiększa zobowiązanie", "Nie");
        EXPECT_EQ(TBufferSave(correction.Header).Check(), net < 0);
        correction.Close();
    }
}

TEST_F(Buffer, ASupplierGivesBackHisPriceAndNoDuty)
{
    const QString goods = NewGoods("BUF-IMPORT");
    TDOpngE import, correction;
    ASSERT_TRUE(import.NewDocument(
        {.Kind = dkImport, .KontrGUID = Contractor("STAHLWALD"), .Currency = 978, .Rate = 4, .TargetWarehouse = 1}));
    import.AddPosition(goods, 10, 100);
    import.Header.Set("wartclo", 400);
    ASSERT_TRUE(import.ApplyChanges());
    TCorrectionSource source(import.Header.KeyValueAsString());
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    correction.Corrections.Set("j_ilosc", 5);
    correction.Corrections.Post();
    ASSERT_TRUE(correction.ApplyChanges());
    ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", correction.Header.KeyValue()}),
                 "nettoWal=-500 netto=-2000 CKwota=-2000");
    ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM TowrPo WHERE idntowr = ?", goods}), "ilosc=5 wartosc=2200");
    ExpectBooksInOrder();
}

/// Each position shows at once what it bears, also those typed before.
TEST_F(Buffer, CarriageIsSharedOutWhilePositionsAreTyped)
{
    for (const int kind : {dkPZ, dkFakturaZakupu}) {
        SCOPED_TRACE(kind);
        TDOpngE purchase;
        ASSERT_TRUE(purchase.NewDocument({.Kind = kind, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
        purchase.Header.Set("koszt_nabycia", 20);
        purchase.Header.Post();
        purchase.AddPosition(NewGoods(QString("BUF-PIERWSZY-%1").arg(kind)), 10, 5);
        ExpectValues(*purchase.Positions.GetDataSet(), "wartnet=70");
        purchase.AddPosition(NewGoods(QString("BUF-DRUGI-%1").arg(kind)), 10, 15);
        ExpectValues(*purchase.Positions.GetDataSet(), "wartnet=165");
        purchase.Positions.First();
        ExpectValues(*purchase.Positions.GetDataSet(), "wartnet=55");
        purchase.Header.Set("koszt_nabycia", 40);
        purchase.Header.Post();
        purchase.Positions.First();
        ExpectValues(*purchase.Positions.GetDataSet(), "wartnet=60");
    }
}

TEST_F(Buffer, AReturnIsTakenOffWhateverOfItIsGiven)
{
    const QString goods = Bought("BUF-ZWROT", 9);
    for (const auto &[mode, given] : {std::pair(1, "wartnetWal"), {4, "wartbrt"}}) {
        TDOpngE back;
        ASSERT_TRUE(back.NewDocument({.Kind = dkZwrot, .KontrGUID = Contractor("WIELBUD"), .TargetWarehouse = 1}));
        back.AddPosition(goods, 2, 10);
        back.Positions.Set("Rodzaj_Przeliczenia", mode);
        back.Positions.Set(given, mode == 1 ? 100 : 123);
        back.Positions.Post();
        ASSERT_TRUE(back.ApplyChanges());
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM oppo WHERE idnoper = ?", back.Header.KeyValue()}),
                     "ilosc=-2 wartnet=-100 wartbrt=-123 CenaNetWalzRab=50 cenabrt=61.50");
    }
}

TEST_F(Buffer, AnInvoiceLeavesClosedStockAlone)
{
    const QString goods = Bought("BUF-CLOSED", 9);
    const QDate open = OPNGInfo.DataZabrOper(), day = QDate::currentDate().addDays(-9);
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOper.Set(open); });
    OPNGInfo.DataZabrOper.Set(day);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 1, 100);
    sale.Header.Set("datawplywu", day);
    ExpectTold(Person, "Magazyn jest zamknięty do " + day.toString(Qt::ISODate));
    EXPECT_FALSE(sale.ApplyChanges());
    // What is provisional moves nothing, until it is no longer.
    sale.Header.Set("Tymczasowa", 1);
    ASSERT_TRUE(sale.ApplyChanges());
    sale.Header.Set("Tymczasowa", 0);
    ExpectTold(Person, "Magazyn jest zamknięty do " + day.toString(Qt::ISODate));
    EXPECT_FALSE(sale.ApplyChanges());
    sale.Header.Set("datawplywu", day.addDays(1));
    EXPECT_TRUE(sale.ApplyChanges());
    OPNGInfo.DataZabrOper.Set(day.addDays(1));
    TShellOpngE::Let("Change.Magazyny.ZMagazynu", sale.Header.KeyValueAsString(), "2");
    sale.Header.RefreshAll();
    ExpectTold(Person, "Magazyn jest zamknięty do " + day.addDays(1).toString(Qt::ISODate));
    EXPECT_FALSE(sale.ApplyChanges());
}

TEST_F(Buffer, APurchaseAtHomeFromASupplierAbroadIsAskedAbout)
{
    TDOpngE document;
    ASSERT_TRUE(
        document.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
    document.AddPosition(NewGoods("BUF-DE"), 1, D("10"));
    document.Header.Set("nrdokfin", "F 1");
    document.Header.Interactive = true;
    ExpectTold(Person, "ma w kartotece kraj DE", "Nie");
    EXPECT_FALSE(TBufferSave(document.Header).Check());
    document.Close();
}

/// The purchase's VAT would be deducted without a paper, or twice.
TEST_F(Buffer, APurchaseWithoutANumberOrWithAKnownOneIsAskedAbout)
{
    const QString goods = NewGoods("BUF-NR");
    for (const auto &[number, doubt] : {std::pair("F 77", ""), {"F77", "już istnieje"}, {"", "Brak numeru"}}) {
        TDOpngE document;
        ASSERT_TRUE(
            document.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
        document.AddPosition(goods, 1, D("10"));
        document.Header.Set("nrdokfin", number);
        document.Header.Interactive = *doubt;
        if (*doubt)
            ExpectTold(Person, doubt, "Nie");
        TBufferSave save(document.Header);
        EXPECT_EQ(save.Run(), !*doubt);
        EXPECT_EQ(save.RefusedField(), *doubt ? "nrdokfin" : "");
        document.Close();
    }
}

TEST_F(Buffer, AStockTakingMovesTheDifference)
{
    const QString lost = Bought("BUF-INW", 10), found = NewGoods("BUF-INW2");
    TDOpngE document;
    ASSERT_TRUE(document.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    for (const auto &[goods, inBooks, counted] : {std::tuple{lost, 10, 7}, {found, 0, 2}}) {
        document.AddPosition(goods, 0, D("5"));
        EXPECT_TRUE(document.Positions["iloscbylo"]->AsDecimal() == inBooks);
        document.Positions.Set("iloscjest", counted);
        document.Positions.Post();
    }
    ASSERT_TRUE(document.ApplyChanges());
    document.Close();
    EXPECT_EQ(Stock(lost), 7);
    EXPECT_EQ(Stock(found), 2);
    ExpectBooksInOrder();

    ASSERT_TRUE(document.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    document.CountStock(QDate::currentDate(), {"T.symbol LIKE ?", "BUF-INW%"});
    EXPECT_EQ(document.Positions.GetDataSet()->RecordCount(), 2);
    document.Positions.Set("iloscjest", -1);
    ExpectTold(Person, "stan po spisie nie może być ujemny");
    EXPECT_FALSE(document.ApplyChanges());

    // Goods leave while they are counted. The clerk says whether he has counted what was left.
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(lost, 4, D("10"));
    ASSERT_TRUE(sale.ApplyChanges());
    sale.Close();
    ASSERT_TRUE(document.Positions.Locate("idntowr", lost));
    document.Positions.Set("iloscjest", 3);
    document.Positions.Post();
    document.Header.Interactive = true;
    ExpectTold(Person, "BUF-INW (było 7, jest 3)", "Tak");
    ASSERT_TRUE(document.ApplyChanges());
    document.Close();
    EXPECT_EQ(Stock(lost), 3);
}

TEST_F(Buffer, WhatIsCutToWhatThereIsKeepsItsPrice)
{
    const QString goods = Bought("BUF-MALO", 18);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 20, D("10"));
    sale.Positions.Set("Rodzaj_Przeliczenia", int(rmGrossValue));
    sale.Positions.Set("wartbrt", 1230);
    sale.Positions.Post();
    sale.Header.Interactive = true;
    ExpectTold(Person, "Stwierdzono niedobory");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Popraw automatycznie"); });
    ExpectTold(Person, "Ilości poprawiono do stanu magazynu");
    EXPECT_FALSE(sale.ApplyChanges());
    ExpectValues(*sale.Positions.GetDataSet(), "ilosc=18 cenanet=50 wartnet=900 wartbrt=1107");
}

TEST_F(Buffer, AMistypedQuantityIsCutAndNotTheRightOnes)
{
    const QString goods = Bought("BUF-ZERA", 140);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    for (const int quantity : {18000, 7, 12})
        sale.AddPosition(goods, quantity, D("0.5"));
    sale.Header.Interactive = true;
    ExpectTold(Person, "Stwierdzono niedobory");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Popraw automatycznie"); });
    ExpectTold(Person, "Ilości poprawiono do stanu magazynu");
    EXPECT_FALSE(sale.ApplyChanges());
    QStringList left;
    ReadEachRow(*sale.Positions.GetDataSet(),
                [&] { left += sale.Positions["ilosc"]->AsDecimal().Trimmed().ToString(); });
    EXPECT_EQ(left.join(' '), "121 7 12");
}

TEST_F(Buffer, GoodsThatLeaveWhileAStockTakingIsADraftAreAskedAbout)
{
    const QString counted = Bought("BUF-SZKIC", 9), untouched = Bought("BUF-SZKIC2", 9);
    TDOpngE count;
    ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    count.CountStock(QDate::currentDate(), {"T.symbol LIKE ?", "BUF-SZKIC%"});
    count.Header.Set("Tymczasowa", 1);
    ASSERT_TRUE(count.ApplyChanges());
    const QString key = count.Header.KeyValueAsString();
    count.Close();

    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    for (const QString &goods : {counted, untouched})
        sale.AddPosition(goods, 4, D("10"));
    ASSERT_TRUE(sale.ApplyChanges());
    sale.Close();

    ASSERT_EQ(count.OpenDocument(key), raFull);
    ASSERT_TRUE(count.Positions.Locate("idntowr", counted));
    count.Positions.Set("iloscjest", 0);
    count.Positions.Post();
    count.Header.Set("Tymczasowa", 0);
    count.Header.Interactive = true;
    // Nine are not there to be taken off: only he can mend that, and the next save asks again.
    ExpectTold(Person, "towar: BUF-SZKIC (było 9, jest 5).", "Nie");
    ExpectTold(Person, "Stwierdzono niedobory");
    Person.Expect([](QDialog &dialog) {
        EXPECT_FALSE(TTestUser::Sees(dialog, "Popraw automatycznie"));
        TTestUser::Press(dialog, "Sam(a) poprawię błędne pozycje");
    });
    EXPECT_FALSE(count.ApplyChanges());
    ExpectTold(Person, "towar: BUF-SZKIC (było 9, jest 5).", "Tak");
    ASSERT_TRUE(count.ApplyChanges());
    count.Close();
    EXPECT_EQ(Stock(counted), 0);
    EXPECT_EQ(Stock(untouched), 5);
    ExpectBooksInOrder();
}

/// A day of another year or month, in whichever field it was typed.
TEST_F(Buffer, DaysThatAreHardlyMeantAreAskedAbout)
{
    const QString counted = Bought("BUF-SPIS", 9);
    {
        TDOpngE list;
        ASSERT_TRUE(list.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
        list.AddPosition(counted, 0, D("5"));
        list.Positions.Set("iloscjest", 8);
        ASSERT_TRUE(list.ApplyChanges());
        list.Close();
    }
    const struct
    {
        int Kind;
        const char *Days, *Asked;
        int CountedIn = 0; // days
    } cases[]{{dkFaktura, "datawystaw = datawystaw", ""},
              {dkWZ, "datawystaw = datawystaw", "Towar BUF-SPIS policzono w spisie", 1},
              {dkFaktura, "datawystaw = datawystaw - INTERVAL 1 YEAR", "Dokument ma datę wystawienia"},
              {dkFaktura, "data_vat = data_vat - INTERVAL 1 YEAR", "Dokument ma datę rozliczenia VAT"},
              {dkFaktura, "datasprzed = datasprzed - INTERVAL 1 MONTH", "podatek trafi do późniejszego miesiąca"},
              {dkFaktura, "datawplywu = datawplywu - INTERVAL 1 DAY", "Towar BUF-SPIS policzono w spisie"},
              {dkWZ, "datawplywu = datawplywu + INTERVAL 1 YEAR", "Dokument ma datę wpływu"},
              {dkFakturaZakupu, "datawplywu = datawplywu + INTERVAL 1 YEAR", "Dokument ma datę wpływu"},
              {dkFakturaZakupu, "data_vat = data_vat - INTERVAL 1 MONTH", "podatek byłby odliczony, zanim przyszła"},
              {dkNabycieUE, "datawystaw = datawystaw - INTERVAL 1 MONTH", "podatek trafi do późniejszego miesiąca"}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Days);
        const bool buys = one.Kind == dkFakturaZakupu || one.Kind == dkNabycieUE;
        TDOpngE document;
        ASSERT_TRUE(Begin(document, one.Kind, buys ? 0 : 1, buys ? 1 : 0));
        document.AddPosition(counted, 1, D("10"));
        const QVariant key = document.Header.KeyValue();
        TSaveScope look(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"UPDATE opng SET datawplywu = datawplywu + INTERVAL ? DAY WHERE rodzaj = 39", one.CountedIn});
        SqlWork->ExecSQL({"UPDATE opng_e SET data_vat = CURRENT_DATE WHERE GUID = ?", key});
        SqlWork->ExecSQL(TSqlText("UPDATE opng_e SET ") + one.Days + TSqlText(" WHERE GUID = ?", key));
        QStringList asked;
        for (const auto said = SqlWork->OpenQuery({"CALL opng_E_Let('CheckBeforeApply', ?, '', '1')", key});
             !said->Eof(); said->Next())
            if (const QString text = (*said)["msg"]->AsString(); text.contains("dat"))
                asked += text;
        EXPECT_EQ(asked.isEmpty(), !*one.Asked) << qPrintable(asked.join('\n'));
        EXPECT_TRUE(asked.join('\n').contains(one.Asked)) << qPrintable(asked.join('\n'));
        document.Close();
    }
}

TEST_F(Buffer, TypedVatIsThatOfItsRate)
{
    const struct
    {
        int Kind, Rate;
        const char *Net, *Vat;
        bool IsAsked;
    } cases[]{{dkZakupPozostaly, 15, "1000", "230.02", false},
              {dkZakupPozostaly, 15, "1000", "2300", true},
              {dkZakupPozostaly, 2, "0", "50", true},
              {dkImport, 15, "1000", "253", false},
              {dkImport, 2, "0", "419", true}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Vat);
        TDOpngE document;
        ASSERT_TRUE(Begin(document, one.Kind, 0, one.Kind == dkImport));
        const QVariant key = document.Header.KeyValue();
        TSaveScope look(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"UPDATE opng_e SET blokada_przeliczenia_tab_vat = 1 WHERE GUID = ?", key});
        SqlWork->ExecSQL(
            {"REPLACE INTO opng_vat_e (IdnOper, IdVat, Netto, Vat, Brutto, Fixed) VALUES (?, ?, ?, ?, ?, 2)", key,
             one.Rate, one.Net, one.Vat, (D(one.Net) + D(one.Vat)).ToString()});
        bool isAsked = false;
        for (const auto said = SqlWork->OpenQuery({"CALL opng_E_Let('CheckBeforeApply', ?, '', '1')", key});
             !said->Eof(); said->Next())
            isAsked |= (*said)["msg"]->AsString().contains("Wpisany VAT nie odpowiada stawce");
        EXPECT_EQ(isAsked, one.IsAsked);
        document.Close();
    }
}

TEST_F(Buffer, WeighedGoodsReachTheStoredDocumentAndTheOpenOne)
{
    const QString goods = Bought("BUF-W", 50);
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    document.AddPosition(goods, 10, D("100"));
    ASSERT_TRUE(document.ApplyChanges());
    const QVariant guid = document.Header.KeyValue();
    const auto weigh = [&](const char *weight) {
        const auto step = [&](const char *action) {
            TShellOpngE::Change({"CALL C_Kelt_OPZM(?, '', 'OP', 'TE', ?, '', '', '', '', '', '')", action, guid});
        };
        const auto end = qScopeGuard([&] { step("END"); });
        TSaveScope save(*SqlWork->GetConnection());
        for (const char *const action : {"recreate.`TE_xxxx`", "INIT.EDIT", "START"})
            step(action);
        SqlWork->ExecSQL({"UPDATE TE_oppo SET ilosc = ?, Iloscdo = ?", D(weight), D(weight)});
        for (const char *const action : {"TE.PO.POST", "TE.NG.POST", "APPLY"})
            step(action);
        save.Commit();
    };
    weigh("12.5");
    EXPECT_TRUE(Stock(goods) == D("37.5"));
    document.Header.RefreshAll();
    ExpectValues(*document.Positions.GetDataSet(), "ilosc=12.5 wartnet=1250");
    document.Positions.Set("ilosc", 13);
    document.Positions.Post();
    EXPECT_THROW(weigh("14"), EError); // it would be lost in what is being edited
    ASSERT_TRUE(document.ApplyChanges());
    EXPECT_TRUE(Stock(goods) == 37);
    document.Close();
    weigh("11"); // without a window
    EXPECT_TRUE(Stock(goods) == 39);
    ExpectBooksInOrder();
}

TEST_F(Buffer, NewPiecesAreBookedInTheToolStore)
{
    const QString goods = NewGoods("BUF-N"), document = NewGUIDString();
    MakePieces(goods, 3, document);
    EXPECT_TRUE(Stock(goods, 201) == 3);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(DISTINCT kod_kreskowy) FROM towrng_instancje WHERE idntowr = ? "
                                        "AND magazyn = 201 AND kod_kreskowy LIKE '%0'",
                                        goods}),
              3);
    TDOpngE receipt;
    ASSERT_TRUE(Begin(receipt, dkPW, 0, 201));
    MakePieces(goods, 2, receipt.Header.KeyValueAsString(), 0);
    receipt.Header.RefreshAll();
    receipt.Instances.ReopenKeepGuid();
    ExpectValues(*receipt.Positions.GetDataSet(), "ilosc=2");
    EXPECT_EQ(receipt.Instances.GetDataSet()->RecordCount(), 2);
    const auto known = [&] {
        return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM towrng_instancje WHERE idntowr = ?", goods});
    };
    receipt.Instances.RemoveCurrent();
    ExpectValues(*receipt.Positions.GetDataSet(), "ilosc=1");
    EXPECT_EQ(known(), 4);
    receipt.Close();
    EXPECT_EQ(known(), 3) << "their barcodes are free again";
    ExpectBooksInOrder();
}

TEST_F(Buffer, BoughtPiecesNeedNoPriceYet)
{
    const QString goods = NewGoods("BUF-NC");
    MakePieces(goods, 1, NewGUIDString(), dkPZ, Contractor("STAHLWALD"));
    EXPECT_EQ(Stock(goods, 201), 1);
    ExpectBooksInOrder();
}

TEST_F(Buffer, APieceIsSoldOnceAndComesBackWithItsPosition)
{
    const QString goods = NewGoods("BUF-SZT"), count = NewGUIDString();
    const QStringList pieces = MakePieces(goods, 2, count);
    const auto where = [&] {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT(`status`, ' ', magazyn) FROM towrng_instancje WHERE GUID = ?", pieces[0]});
    };
    const auto sell = [&](TDOpngE &sale) {
        ASSERT_TRUE(Begin(sale, dkFaktura, 201));
        sale.AddPosition(goods, 1, 50);
        AddPiece(sale, pieces[0]);
    };
    TDOpngE sale, another;
    sell(sale);
    sale.Header.ApplyBuffer();
    EXPECT_EQ(where(), "1 0");
    TDOpngE counted; // saved once more
    ASSERT_EQ(counted.OpenDocument(count), raFull);
    counted.Header.ApplyBuffer();
    counted.Close();
    EXPECT_EQ(where(), "1 0");
    sell(another);
    EXPECT_THROW(another.Header.ApplyBuffer(), EError);
    another.Close();
    sale.Instances.ReopenKeepGuid();
    sale.Instances.RemoveCurrent();
    sale.Header.ApplyBuffer();
    EXPECT_EQ(where(), "0 201");
    sale.Close();

    sell(sale);
    sale.Header.ApplyBuffer();
    TCorrectionSource source(sale.Header.KeyValueAsString());
    sale.Close();
    EXPECT_EQ(where(), "1 0");
    ASSERT_TRUE(another.NewDocument(source.Start(), &source));
    another.Corrections.Set("j_ilosc", 0);
    another.Corrections.Post();
    ASSERT_TRUE(another.ApplyChanges());
    another.Close();
    EXPECT_EQ(where(), "0 201");
    ExpectBooksInOrder();
}

TEST_F(Buffer, APieceThatLiesElsewhereDoesNotGoBackToItsSupplier)
{
    const QString goods = NewGoods("BUF-SZT2"), receipt = NewGUIDString();
    const QStringList pieces = MakePieces(goods, 2, receipt, dkPZ, Contractor("STAHLWALD"));
    MakePieces(goods, 1, NewGUIDString()); // so that there are enough
    TDOpngE transfer, correction;
    ASSERT_TRUE(Begin(transfer, dkMM, 201, 1));
    transfer.AddPosition(goods, 1);
    AddPiece(transfer, pieces[1]);
    transfer.Header.ApplyBuffer();
    transfer.Close();

    TCorrectionSource source(receipt);
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    const auto leave = [&](int quantity) {
        correction.Corrections.Set("j_ilosc", quantity);
        correction.Corrections.Post();
    };
    leave(0);
    try {
        correction.Header.ApplyBuffer();
        ADD_FAILURE() << "it lies in one warehouse and has gone back at once";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains("leży w magazynie")) << error.what();
    }
    leave(1);
    correction.Header.ApplyBuffer();
    correction.Close();
    const auto where = [](const QString &piece) {
        return SqlWork->GetIntegerValue({"SELECT magazyn FROM towrng_instancje WHERE GUID = ?", piece});
    };
    EXPECT_EQ(where(pieces[0]), 0);
    EXPECT_EQ(where(pieces[1]), 1);
    ExpectBooksInOrder();
}

TEST_F(Buffer, DepositsAreChargedWithTheGoods)
{
    const QString gas = Bought("BUF-GAZ", 10, "30"), bottle = NewGoods("BUF-BUTLA");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 2 WHERE GUID = ?", bottle});
    SqlWork->ExecSQL({"UPDATE TowrNg SET KaucjaGUID = ? WHERE GUID = ?", bottle, gas});
    SqlWork->ExecSQL(
        {"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT UUID(), ?, idn, 100 FROM klasycen", bottle});
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(gas, 2, 50);
    sale.AddPosition(gas, 1, 50);
    sale.Header.Interactive = true;
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "Czy automatycznie przypisać kaucje"));
        TTestUser::Press(question, "Tak");
    });
    ASSERT_TRUE(sale.ApplyChanges());
    ExpectValues(*sale.Header.GetDataSet(), "ilepoz=3 netto=450 vat=103.50");
    ASSERT_TRUE(sale.ApplyChanges()); // nobody asks a second time
    sale.Close();
    ExpectBooksInOrder();
}

TEST_F(Buffer, WhoeverHasLostTheDocumentWritesNothingMore)
{
    const QString goods = Bought("BUF-P", 10);
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    const QVariant guid = document.Header.KeyValue();
    SqlWork->ExecSQL({"UPDATE _ng_e_rec SET ID_Session = 'colleague' WHERE GUID = ?", guid});
    EXPECT_THROW(document.AddPosition(goods, 1), EError);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM oppo_e WHERE idnoper = ?", guid}), 0);
    document.Positions.CancelChanges();
    document.Close();
}

TEST_F(Buffer, DutyThatDeviatesIsPointedOut)
{
    TDOpngE import;
    ASSERT_TRUE(Begin(import, dkImport, 0, 1));
    import.AddPosition(NewGoods("BUF-CLO"), 1, 100);
    import.Positions.Set("stawkacla", 10);
    import.Positions.Post();
    for (const auto &[declared, isFar] : {std::pair(10, false), {50, true}}) {
        import.Header.Set("wartclo", declared);
        import.Header.Post();
        EXPECT_EQ(import.Header["c_valid_msg"]->AsString().contains("Odchylenie wartości cła"), isFar) << declared;
    }
    import.Close();
}

TEST_F(Buffer, ATypedPositionTakesSixRoundTrips)
{
    const QString goods = NewGoods("BUF-TRIPS");
    const auto trips = [] { return SqlWork->GetRowValues("SHOW SESSION STATUS LIKE 'Questions'")[1].toInt(); };
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 2); // reads what is kept, as the rates of VAT
    const int before = trips();
    sale.AddPosition(goods, 2);
    EXPECT_LE(trips() - before - 1, 6);
    sale.Close();
}

TEST_F(Buffer, PartsOfAPositionAreWorthWhatItWas)
{
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    const QString goods = NewGoods("BUF-SPLIT");
    for (const auto &[figure, value] : {std::pair{"wartnetWal", 100}, {"wartbrt", 123}, {"cenanet", 10}}) {
        SCOPED_TRACE(figure);
        sale.AddPosition(goods, 10, 1);
        sale.Positions.Set(figure, value);
        sale.Positions.Post();
        TShellOpngE::Change(
            {"CALL oppo_E_Let_Insert('Multiplikuj', ?, '', '', 3, 0, '', '', '', '')", sale.Positions.KeyValue()});
        sale.Header.RefreshAll();
        ExpectValues(*sale.Header.GetDataSet(), "ilepoz=3 netto=100 brutto=123");
        TShellOpngE::Change(
            {"CALL _po_e_dla_zaznaczonych('delete.for.untag', 'OP', ?, '', '', '', '')", sale.Header.KeyValue()});
        sale.Positions.ReopenKeepGuid();
    }
    sale.Close();
}

TEST_F(Buffer, WhatFollowsFromTheHeaderIsTheSameInBothEditors)
{
    const QDate issued = QDate::currentDate().addDays(-20), sold = issued.addDays(-10);
    SqlWork->ExecSQL(
        {"REPLACE INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, numer_tab_kurs) VALUES (978, 0, ?, 4.1, "
         "'I'), (978, 0, ?, 4.2, 'S'), (978, 0, ?, 9, 'L')",
         issued.addDays(-1), sold.addDays(-1), issued});
    const TSetting<int> delay("Kontrah", "DniPowiekszeniaDatyPlatnosciOczekiwanej", 0);
    delay.Set(3);
    const int fortnight = SqlWork->GetIntegerValue("SELECT idn FROM platnosc WHERE dni = 14 LIMIT 1");
    const TNgTransact start{
        .Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .SourceWarehouse = 1};
    const QString goods = Bought("BUF-KURS", 100);
    const auto type = [&](TShlOperacje &header, const std::function<void()> &save) {
        header.Set("sposobplatn", fortnight);
        header.Set("datawystaw", issued);
        ExpectValues(*header.GetDataSet(), "kurs=4.1 kurs_rozliczen=4.1");
        EXPECT_EQ(header["dataplatnosci"]->AsDate(), issued.addDays(14));
        EXPECT_EQ(header["dataplatnosci_oczekiwana"]->AsDate(), issued.addDays(17));
        header.Set("datasprzed", sold); // the earlier one counts
        ExpectValues(*header.GetDataSet(), "kurs=4.2 kurs_rozliczen=4.2");
        EXPECT_EQ(header["tabela_kursow"]->AsString(), "S");
        header.Set("kurs", 5);
        header.Set("datawystaw", issued.addDays(-1)); // what was typed stays
        header.Set("dataplatnosci", issued.addDays(30));
        header.Post();
        save();
        ExpectValues(*header.GetDataSet(), "kurs=5 kurs_rozliczen=5 netto=500 nettoWal=100 CKwotaWal=123 CKwota=615");
    };
    const auto correctIssue = [&](TShlOperacje &header) {
        header.Set("datawystaw", issued.addDays(-2));
        EXPECT_EQ(header["dataplatnosci"]->AsDate(), issued.addDays(30)) << "was typed on another day";
    };
    TDSprzedaz classic;
    ASSERT_TRUE(classic.NewDocument(start));
    classic.AddPosition(goods, 1, 100);
    type(classic.GetDocObject(), [&] { EXPECT_TRUE(classic.GetDocObject().ApplyChanges()); });
    TDSprzedaz classicAgain;
    ASSERT_TRUE(classicAgain.OpenDocument(classic.GetDocObject().KeyValue().toString()));
    correctIssue(classicAgain.GetDocObject());
    TDOpngE buffered;
    ASSERT_TRUE(buffered.NewDocument(start));
    buffered.AddPosition(goods, 1, 100);
    type(buffered.Header, [&] { EXPECT_TRUE(buffered.ApplyChanges()); });
    const QString saved = buffered.Header.KeyValue().toString();
    buffered.Close();
    ASSERT_EQ(buffered.OpenDocument(saved), raFull);
    correctIssue(buffered.Header);
    buffered.Close();
    delay.Set(0);
    ExpectBooksInOrder();
}

TEST_F(Buffer, ADeliveryNoteForExportBearsNoVatUntilItStaysAtHome)
{
    const QString goods = Bought("BUF-WZ", 100);
    const TNgTransact start{.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1};
    TDSprzedaz classic;
    ASSERT_TRUE(classic.NewDocument(start));
    classic.AddPosition(goods, 1, 100);
    TDOpngE buffered;
    ASSERT_TRUE(buffered.NewDocument(start));
    buffered.AddPosition(goods, 1, 100);
    for (const auto &[kind, sums] :
         {std::pair{dkFakturaEksportowa, "netto=100 brutto=100"}, {dkFaktura, "netto=100 brutto=123"}}) {
        classic.GetDocObject().Set("rodzaj2", int(kind));
        classic.GetDocObject().RecalcHeaderTotals();
        ExpectValues(*classic.GetDocObject().GetDataSet(), sums);
        buffered.Header.Set("rodzaj2", int(kind));
        buffered.Header.Post();
        ExpectValues(*buffered.Header.GetDataSet(), sums);
    }
    buffered.Close();
}

TEST_F(Buffer, TaggedPositionsChangeTogether)
{
    const QString goods = Bought("BUF-T", 50);
    TDOpngE document;
    ASSERT_TRUE(Begin(document));
    for (int position = 0; position < 3; ++position)
        document.AddPosition(goods, 4, D("100"));
    const QVariant guid = document.Header.KeyValue();
    SqlWork->ExecSQL({"UPDATE oppo_e SET tag = 1 WHERE idnoper = ? AND LP > 1", guid});
    const auto run = [&](const char *action, const QString &value, const QString &expected, const QString &all = {}) {
        SCOPED_TRACE(action);
        TShellOpngE::Change({"CALL _po_e_dla_zaznaczonych(?, 'OP', ?, ?, ?, '', '')", action, guid, value, all});
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(TRIM(TRAILING '.' FROM TRIM(TRAILING '0' FROM "
                                           "wartnet)) ORDER BY LP SEPARATOR ' ') FROM oppo_e "
                                           "WHERE idnoper = ?",
                                           guid}),
                  expected);
    };
    run("SetRabatForTag", "20", "400 320 320");
    run("ZwiekszRabatRazy", "10", "400 312 312");
    run("ZmienaRabatOdCenyZRabat", "10", "400 280.8 280.8");
    run("ZwiekszRabatO", "-9.8", "400 320 320");
    EXPECT_THROW(run("SetRabatForTag", "1 OR 1", ""), EError);
    run("SetRabatForTag", "0", "400 400 400", "1");
    TShellOpngE::Change({"CALL oppo_E_Let_Insert('Multiplikuj', (SELECT GUID FROM oppo_e WHERE idnoper = ? AND LP = 1 "
                         "LIMIT 1), '', '', 3, 0, '', '', '', '')",
                         guid});
    // 8 into 5, though rounded up they would leave nothing.
    document.AddPosition(goods, 8, 1);
    TShellOpngE::Change(
        {"CALL oppo_E_Let_Insert('Multiplikuj', ?, '', '', 5, 0, '', '', '', '')", document.Positions.KeyValue()});
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(ilosc) ORDER BY ilosc SEPARATOR ' ') FROM oppo_e "
                                       "WHERE idnoper = ? AND cenanet = 1",
                                       guid}),
              "1 1 1 1 4");
    SqlWork->ExecSQL({"DELETE FROM oppo_e WHERE idnoper = ? AND cenanet = 1", guid});
    EXPECT_EQ(SqlWork
                  ->GetStringValue({"SELECT GROUP_CONCAT(CAST(ilosc AS int) ORDER BY LP, ilosc SEPARATOR ' ') FROM "
                                    "oppo_e WHERE idnoper = ?",
                                    guid})
                  .count(' '),
              4);
    // An invoice has taken the second one.
    SqlWork->ExecSQL({"UPDATE oppo_e SET idnWZ = 'invoice' WHERE idnoper = ? AND LP = 2", guid});
    run("delete.for.untag", "", "400 400");
    run("SetRabatForTag", "50", "400 200");
    document.Close();
}

} // namespace
