#include "documents/register/F_DBCOperacje.h"

#include "documents/guards/C_DocumentLock.h"
#include "documents/register/C_Operacje.h"
#include "documents/register/C_OperacjeCommands.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/wizard/TPickList.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TFProgressWizard.h"
#include "support/Decimals.h"
#include "support/TTestBooks.h"
#include "support/TTestRegister.h"

namespace {

/// The documents that a test adds have keys that begin with "t-", and are gone after it.
class TDocumentsRegister : public TTestRegister
{
protected:
    explicit TDocumentsRegister(const QString &login = "biuro") : TTestRegister(login) { Main.MergeChild(Window); }
    ~TDocumentsRegister() override
    {
        SqlWork->ExecSQL("DELETE FROM opng WHERE GUID LIKE 't-%'");
        SqlWork->ExecSQL("DELETE FROM oppo WHERE idnoper LIKE 't-%'");
    }

    static void AddDocument(const QString &key, int kind, const TSqlText &more = {})
    {
        SqlWork->ExecSQL(TSqlText("INSERT INTO opng SET GUID = ?, nrdokfin = ?, nrdokmag = nrdokfin, opis = 'test', "
                                  "rodzaj = ?, grupaoper = ?, "
                                  "datawplywu = CURRENT_DATE",
                                  key, key, kind, int(KindGroup(kind))) +
                         (more.IsEmpty() ? "" : ", ") + more);
    }
    static void AddPosition(const QString &document, const TSqlText &values)
    {
        SqlWork->ExecSQL(
            TSqlText("INSERT INTO oppo SET GUID = UUID(), idnoper = ?, idnoperfin = ?, ", document, document) + values);
    }
    /// Leaves the documents of the test in the list, and tells them.
    QString OwnInView(int view = ovAll)
    {
        TFilterItem &description = *List.GetFilters()->Filters.FindByField("opis");
        description.Active = true;
        description.ValueDown = "test";
        List.SetOpenParam(view, false);
        List.CloseReopenKeepPosition();
        QStringList keys;
        for (const QVariant &key : List.ShownKeys())
            keys += key.toString();
        return keys.join(' ');
    }
    void GoTo(const QString &number)
    {
        ASSERT_TRUE(List.ShowDocument(Ask({"SELECT GUID FROM opng WHERE nrdokfin LIKE ? OR rodzaj BETWEEN 9 AND 13 AND "
                                           "nrdokmag LIKE ?",
                                           number + '%', number + '%'})));
    }
    void Enter(const QString &text)
    {
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Type(dialog, text);
            TTestUser::Press(dialog, "OK");
        });
    }

    TShellOperacje &List = TPlaces::Shell<TShellOperacje>(siSprzedaz);
    TFDBCOperacje *const Window = new TFDBCOperacje(List);
};

class TDocumentsOfAdministrator : public TDocumentsRegister
{
protected:
    TDocumentsOfAdministrator() : TDocumentsRegister("admin") {}
};

class TDocumentsOfWorkshop : public TDocumentsRegister
{
protected:
    TDocumentsOfWorkshop() : TDocumentsRegister("mistrz") {}
};

TEST_F(TDocumentsRegister, BeginsWithTheLastMonthAndReachesBackForAnOlderDocument)
{
    EXPECT_EQ(List.GetDataSet()->RecNo(), List.GetDataSet()->RecordCount());
    List.First();
    EXPECT_LE(List["datawplywu"]->Value().toDate().daysTo(QDate::currentDate()), 31);

    const QVariant begin = List.GetFilters()->Filters.FindByField("datawplywu")->ValueDown;
    List.GetFilters()->Filters.FindByField("datawplywu")->ValueDown = QDate::currentDate();
    List.GetFilters()->RestoreInitialProps();
    EXPECT_TRUE(List.GetFilters()->Filters.FindByField("datawplywu")->Active);
    EXPECT_EQ(List.GetFilters()->Filters.FindByField("datawplywu")->ValueDown, begin);

    // Two products and a service.
    GoTo("FV/00001/");
    List.Positions.Reopen();
    EXPECT_EQ(List.Positions.GetDataSet()->RecordCount(), 3);
    TDecimal net, cost;
    for (List.Positions.First(); !List.Positions.Eof(); List.Positions.Next()) {
        net += List.Positions["wartnet"]->AsDecimal();
        cost += List.Positions["wartmag"]->AsDecimal();
    }
    EXPECT_GT(cost, 0);
    EXPECT_EQ(List["netto"]->AsDecimal(), net);
    EXPECT_EQ(List["Zysk"]->AsDecimal(), net - cost);
    TTestUser::TakePicture(Main);

    // Whoever takes over begins anew, too.
    TPlaces::Broadcast(USERCHANGED);
    List.First();
    EXPECT_LE(List["datawplywu"]->Value().toDate().daysTo(QDate::currentDate()), 31);
}

/// The sample's documents are written by SQL of their own, which must not drift from the program's rules.
TEST_F(TDocumentsRegister, TheSampleDocumentsAreWhatTheProgramWouldMakeOfThem)
{
    const auto figures = [](const QString &key) {
        return Ask(
            {"SELECT CONCAT_WS(' ', nrdokfin, nrdokmag, netto, vat, brutto, nettoWal, ewidenc, ilepoz, gruparozrach, "
             "CWN, CKwota, CKwotaWal, CRozliczone, nierozliczony, (SELECT GROUP_CONCAT(CONCAT_WS(' ', cenabrt, "
             "CenaNetWalzRab, wartnet, wartvat, wartbrtWal) ORDER BY idn) FROM oppo WHERE idnoper = O.GUID)) "
             "FROM opng O WHERE GUID = ?",
             key});
    };
    for (const QString &key : Ask("SELECT GROUP_CONCAT(GUID) FROM (SELECT MAX(GUID) AS GUID FROM opng WHERE GUID LIKE "
                                  "'{D0%' AND rodzaj <> 51 GROUP BY rodzaj, nierozliczony) last")
                                  .split(u',')) {
        const QString before = figures(key);
        TDSprzedaz sample;
        ASSERT_TRUE(sample.OpenDocument(key));
        TShlEOpPo &position = sample.Positions();
        for (const int more : {1, -1})
            position.ForEachPosition([&] { position.Set("ilosc", position["ilosc"]->AsDecimal() + more); });
        sample.GetDocObject().Set("info1", "przeliczony");
        EXPECT_TRUE(sample.GetDocObject().ApplyChanges());
        EXPECT_EQ(figures(key), before);
    }
    ExpectBooksInOrder();
}

TEST_F(TDocumentsRegister, ViewsGoByStatusAndInvoicing)
{
    AddDocument("t-new", dkFaktura);
    AddDocument("t-cancelled", dkFaktura, "`status` = 4");
    AddDocument("t-packed", dkWZ, "`status` = 16, netto = 10, netto_bez_zaliczki = 10, ewidenc = 4");
    AddPosition("t-packed", "idnWZ = '', rodzaj = 10, zmagazynu = 1, ilosc = 1, wartnet = 10, wartmag = 4");
    AddDocument("t-invoiced", dkPZ, "`status` = 3");
    AddPosition("t-invoiced", "idnWZ = 'some'");
    AddDocument("t-returned", dkWZ, "`status` = 16");
    SqlWork->ExecSQL("INSERT INTO oppo SET GUID = 't-gone', idnoper = 't-returned', idnoperfin = idnoper, ilosc = 2");
    SqlWork->ExecSQL("INSERT INTO oppo SET GUID = 't-back', idnoper = 't-minus', idnoperfin = idnoper, "
                     "guidkorpo = 't-gone', ilosc = -2");
    AddDocument("t-typed", dkMinusWZ, "`status` = 16");
    AddPosition("t-typed", "idnWZ = '', ilosc = -1");
    AddDocument("t-corrects", dkMinusWZ, "`status` = 16, KorektaGUID = 't-returned'");
    AddPosition("t-corrects", "idnWZ = '', ilosc = -1");
    // Seen in none of them
    AddDocument("t-cash", dkKP);
    AddDocument("t-draft", dkFaktura, "Tymczasowa = 2");
    AddDocument("t-secret", dkFaktura, "ugrpGUID = 'TECHNOLOGIA'");
    EXPECT_EQ(OwnInView(ovAll), "t-new t-cancelled t-packed t-invoiced t-returned t-typed t-corrects");
    EXPECT_EQ(OwnInView(ovActive), "t-new");
    EXPECT_EQ(OwnInView(ovFinished), "t-cancelled t-invoiced");
    EXPECT_EQ(OwnInView(ovNotInvoiced), "t-packed t-typed");
    Answer("należy do innej grupy dostępu", "OK");
    DBPlacesSprzedaz()->ViewItem("t-secret");

    // Samples are given away.
    ASSERT_TRUE(List.LocateKey("t-packed"));
    EXPECT_EQ(List["Zysk"]->AsDecimal(), 6);
    Answer("zniknie z dokumentów do zafakturowania", "Tak");
    SwitchInvoicing(List);
    EXPECT_EQ(OwnInView(ovNotInvoiced), "t-typed");
    OwnInView(ovAll);
    ASSERT_TRUE(List.LocateKey("t-packed"));
    EXPECT_EQ(List["Zysk"]->AsDecimal(), -4);
    Answer("ma znów czekać na fakturę", "Tak");
    SwitchInvoicing(List);
    EXPECT_EQ(OwnInView(ovNotInvoiced), "t-packed t-typed");
}

TEST_F(TDocumentsRegister, WhatIsTickedIsInvoicedOrNotWhereverHeStands)
{
    AddDocument("t-note", dkWZ);
    AddPosition("t-note", "idnWZ = ''");
    AddDocument("t-invoice", dkFaktura);
    OwnInView();
    ASSERT_TRUE(List.LocateKey("t-note"));
    List.CheckCurrent();
    ASSERT_TRUE(List.LocateKey("t-invoice"));
    Answer("zniknie z dokumentów do zafakturowania", "Tak");
    Command("Nie do fakturowania...");
    EXPECT_EQ(Ask("SELECT idnWZ FROM oppo WHERE idnoper = 't-note'"), "niefakturowana");
    EXPECT_THROW(Command("Faktura do WZ/PZ..."), EError) << "it gets none any more";
}

TEST_F(TDocumentsRegister, BehindAnInvoiceForANoteAnotherInvoiceIsProposed)
{
    AddDocument("t-note", dkWZ);
    AddDocument("t-other", dkWZ);
    AddDocument("t-invoice", dkFaktura);
    OwnInView();
    const auto expect = [this](const char *row, int group) {
        ASSERT_TRUE(List.LocateKey(row));
        Person.Expect([group](QDialog &wizard) {
            EXPECT_EQ(dynamic_cast<TPickList &>(*wizard.focusWidget()).Chosen(), group);
            wizard.reject();
        });
        EXPECT_FALSE(DBPlacesSprzedaz()->ModifyItem({}, omNew));
    };
    expect("t-note", dgWarehouse);
    DBPlacesSprzedaz()->ShowChanges("t-invoice");
    DBPlacesSprzedaz()->ComesBackTo("t-note");
    expect("t-note", dgSales);
    expect("t-other", dgWarehouse);
}

TEST_F(TDocumentsRegister, ACorrectionNamesTheWarehouseThatItsGoodsCameBackTo)
{
    AddDocument("t-correction", dkKorektaFaktury, "KorektaGUID = 't-sold', domagazynu = 1");
    AddPosition("t-correction", "domagazynu = 2, ilosc = -1");
    EXPECT_EQ(OwnInView(), "t-correction");
    EXPECT_EQ(List["Magazyny"]->AsString(), Ask("SELECT symbol FROM Magazyny WHERE IdnMagazynu = 2"));
}

TEST_F(TDocumentsRegister, PositionsNameAWarehouseOtherThanTheirDocuments)
{
    AddDocument("t-issue", dkRW, "zmagazynu = 1");
    AddPosition("t-issue", "LP = 1, zmagazynu = 1, ilosc = 1");
    for (const bool isOther : {false, true}) {
        if (isOther)
            AddPosition("t-issue", "LP = 2, zmagazynu = 2, ilosc = 1");
        EXPECT_EQ(OwnInView(), "t-issue");
        List.Positions.Reopen();
        EXPECT_EQ(List.Positions["Magazyn"]->Visible(), isOther);
        QStringList names;
        for (List.Positions.First(); !List.Positions.Eof(); List.Positions.Next())
            names += List.Positions["Magazyn"]->AsString();
        EXPECT_EQ(names.join(u','), isOther ? ",Magazyn materiałów" : "");
    }
}

TEST_F(TDocumentsRegister, AReturnThatIsTypedTakesOffAllThatItHas)
{
    AddDocument("t-back", dkMinusRW, "netto = 50, netto_bez_zaliczki = 50, ewidenc = 40, waga = 3, nettoWal = 50");
    AddPosition("t-back", "ilosc = 3, wartnet = 50, wartnetWal = 50, wartmag = 40");
    EXPECT_EQ(OwnInView(), "t-back");
    const std::pair<const char *, int> figures[]{
        {"netto", -50}, {"netto_bez_zaliczki", -50}, {"ewidenc", -40}, {"waga", -3}, {"NettoWal", -50}};
    for (const auto &[field, value] : figures)
        List[field]->SetVisible(true);
    List.ReadShownColumns();
    for (const auto &[field, value] : figures)
        EXPECT_EQ(List[field]->AsDecimal(), value) << field;
    List.Positions.Reopen();
    EXPECT_EQ(List.Positions["ilosc"]->AsDecimal(), -3);
    EXPECT_EQ(List.Positions["wartnet"]->AsDecimal(), -50);
}

TEST_F(TDocumentsOfWorkshop, ShowsNeitherInvoicesNorWhatGoodsCost)
{
    AddDocument("t-invoice", dkFaktura);
    AddDocument("t-receipt", dkPZ, "netto = 70, ewidenc = 70");
    AddPosition("t-receipt", "cenanet = 7, wartmag = 70");
    EXPECT_EQ(OwnInView(), "t-receipt");
    List["ewidenc"]->SetVisible(true);
    List.ReadShownColumns();
    List.Positions.Reopen();
    for (const TField *const amount :
         {List["netto"], List["ewidenc"], List.Positions["cenanet"], List.Positions["wartmag"]})
        EXPECT_TRUE(amount->IsNull()) << qPrintable(amount->FieldName());
    EXPECT_TRUE(Window->GetPresentVisible(vprNew)) << "he issues warehouse documents";
    EXPECT_FALSE(Window->GetPresentVisible(vptDelete));
}

TEST_F(TDocumentsOfAdministrator, EveryColumnCanBeShown)
{
    for (const auto &column : List.FieldDefs())
        List[column->FieldName]->SetVisible(true);
    EXPECT_TRUE(List.ReadShownColumns());
    GoTo("WDT/00001/");
    EXPECT_EQ(List["SymbWalRozlicz"]->AsString(), "EUR");
    EXPECT_EQ(List["Dni"]->AsInteger(), 0) << "paid on the day";
}

TEST_F(TDocumentsOfAdministrator, OnlyWhatHoldsNothingIsDeleted)
{
    const struct
    {
        int Kind;
        TSqlText Header;
        QList<TSqlText> Positions;
        bool Goes;
    } cases[]{
        {dkWZ, {}, {}, true},
        {dkWZ, {}, {"ilosc = 0"}, false},
        {dkFaktura, "brutto = -0.01", {}, false},
        {dkFaktura, "zaplacono = 5", {}, false},
        {dkFaktura, "zaksiegowana = 1", {}, false},
        {dkKorektaFaktury, {}, {"ilosc = 0"}, true},
        {dkKorektaFaktury, {}, {"wartbrt = 5", "wartbrt = -5"}, false},
        {dkKorektaFaktury, {}, {"ilosc = -1"}, false}, // goods without a price
        {dkInwentaryzacja, {}, {"ilosc = 0, iloscbylo = 4"}, true},
        {dkInwentaryzacja, {}, {"ilosc = 2", "ilosc = -2"}, false},
    };
    for (const auto &one : cases) {
        const QString key = QString("t-%1").arg(&one - cases);
        AddDocument(key, one.Kind, one.Header);
        for (const TSqlText &position : one.Positions)
            AddPosition(key, position);
        if (!one.Goes)
            Answer("Nie mogę usunąć tej operacji", "OK");
        EXPECT_EQ(List.SetDeletedFlag(key, true), one.Goes) << qPrintable(key);
    }
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(GUID ORDER BY idn) FROM opng WHERE deleted"), "t-0,t-5,t-8");
}

TEST_F(TDocumentsOfAdministrator, ADocumentThatAColleagueHasOpenIsNotDeleted)
{
    AddDocument("t-open", dkWZ);
    OwnInView();
    {
        TSQLConnection colleague, *const own = SqlWork->GetConnection();
        colleague.SetParams(own->Params());
        colleague.Open();
        SqlWork->SetConnection(&colleague);
        TDocumentLock lock;
        EXPECT_TRUE(lock.Take("opng", "t-open"));
        SqlWork->SetConnection(own);
        Answer("ktoś właśnie nad nią pracuje", "OK");
        EXPECT_FALSE(List.SetDeletedFlag("t-open", true));
        SqlWork->SetConnection(&colleague);
        lock.Release();
        SqlWork->SetConnection(own);
    }
    Answer("t-open", "Tak");
    Window->ExecutePresent(vptDelete);
    EXPECT_FALSE(List.HasRecords());
    Window->ShowDeleted(true);
    Command("Przywróć ten rekord ");
    EXPECT_EQ(Ask("SELECT deleted FROM opng WHERE GUID = 't-open'"), "0");
}

TEST_F(TDocumentsRegister, TellsAStatusThatTheCompanyHasNotNamed)
{
    AddDocument("t-sent", dkWZ, "`status` = 9");
    OwnInView();
    EXPECT_EQ(List["StatusStr"]->DisplayText(), "Wysłana (wydano)");
}

TEST_F(TDocumentsRegister, ClosesThoseInViewThatAreStillOpen)
{
    for (const int status : {0, 3, 1, 3, 0})
        AddDocument("t-" + QUuid::createUuid().toString(QUuid::Id128), dkWZ, {"`status` = ?", status});
    OwnInView();
    Answer("Operacji do zamknięcia: 5", "Tak");
    Person.Expect([](QDialog &progress) {
        EXPECT_TRUE(ProgressWizard().Log().last().contains("Zamknięto 3 operacji."));
        progress.accept();
    });
    Command("Zamknij widoczne operacje...");
    EXPECT_EQ(List["StatusStr"]->AsString(), "Zamknięta");
    EXPECT_EQ(OwnInView(ovActive), "");
    EXPECT_EQ(Ask("SELECT COUNT(*) FROM log JOIN opng ON GUID = guidlink WHERE opis = 'test' AND czynnosc = 130"), "3");
}

TEST_F(TDocumentsRegister, AScannerClosesOnlyADocumentThatIsThere)
{
    AddDocument("t-scanned", dkWZ, "idn = 70001");
    AddDocument("t-secret", dkWZ, "idn = 70002, ugrpGUID = 'TECHNOLOGIA'");
    for (const char *const idn : {"70001", "70002", "70003"}) {
        Enter(idn);
        if (idn != QString("70001")) {
            Answer("Nie ma dokumentu", "OK");
            Person.Expect([](QDialog &again) { TTestUser::Press(again, "Anuluj"); });
        }
        Command("Zamknij operację skanerem...");
    }
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(`status` ORDER BY idn) FROM opng WHERE opis = 'test'"), "3,0");

    Enter(Ask("SELECT MIN(idn) FROM oppo WHERE rodzaj = 5"));
    Command("Znajdź partię po kodzie kreskowym...");
    EXPECT_TRUE(List["nrdokmag"]->AsString().startsWith("PZ/00001/"));
}

TEST_F(TDocumentsRegister, TheMailBookCountsWithinEachMonth)
{
    QVariantList keys;
    for (const char *const day : {"2024-03-01", "2024-02-20", "2024-02-03", "2025-02-01"}) {
        keys += "t-" + QString(day);
        AddDocument(keys.last().toString(), dkZakupKancelarii);
        SqlWork->ExecSQL({"UPDATE opng SET datawplywu = ? WHERE GUID = ?", day, keys.last()});
    }
    RenumberMailBook(keys);
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(lp_ks_podawcza_str ORDER BY idn) FROM opng WHERE opis = 'test'"),
              "00001/03,00002/02,00001/02,00001/02");
}

TEST_F(TDocumentsRegister, TheMarkOfAPrintedReceiptNeedsItsRight)
{
    AddDocument("t-receipt", dkParagon, "paragon_printed = 1");
    EXPECT_FALSE(SetFiscalReceiptPrinted(List, "t-receipt", false));
    EXPECT_EQ(Ask("SELECT paragon_printed FROM opng WHERE GUID = 't-receipt'"), "1");
}

TEST_F(TDocumentsOfAdministrator, AReceiptThatHangsInPrintIsReleased)
{
    AddDocument("t-receipt", dkParagon, "paragon_printed = 2");
    OwnInView();
    Command("Cofnij wydruk paragonu");
    EXPECT_EQ(List["paragon_printed"]->AsInteger(), 0);
    EXPECT_FALSE(SetFiscalReceiptPrinted(List, "t-receipt", false));
}

TEST_F(TDocumentsRegister, CorrectionsAreFoundByThePositionsThatTheyCorrect)
{
    GoTo("FV/00068/");
    Answer("Ten dokument nie był korygowany.", "OK");
    Command("Pokaż korekty dokumentu");

    AddDocument("t-correction", dkKorektaFaktury);
    AddPosition("t-correction",
                {"guidkorpo = ?", Ask({"SELECT MIN(GUID) FROM oppo WHERE idnoper = ?", List.KeyValue()})});
    Answer({}, "OK");
    QString chosen;
    EXPECT_TRUE(ChooseCorrection(List.KeyValueAsString(), chosen));
    EXPECT_EQ(chosen, "t-correction");
}

TEST_F(TDocumentsRegister, ATransferIsTakenIntoAnotherWarehouse)
{
    TDSprzedaz transfer;
    ASSERT_TRUE(transfer.NewDocument({.Kind = dkMM, .SourceWarehouse = 2, .TargetWarehouse = 1}));
    const QString goods = Ask("SELECT MIN(idntowr) FROM TowrPo WHERE magazyn = 2 AND ilosc > 10");
    transfer.AddPosition(goods, 4);
    ASSERT_TRUE(transfer.GetDocObject().ApplyChanges());
    const QString key = transfer.GetDocObject().GetHeaderGUID();
    transfer.GetDocObject().CloseAll();

    EXPECT_TRUE(TDBPlacesSprzedaz::SetTargetWarehouse(key, 5));
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT ilosc FROM TowrPo WHERE idntowr = ? AND magazyn = 5", goods}), 4);
    ASSERT_TRUE(List.LocateKey(key));
    EXPECT_EQ(List["Magazyny"]->AsString() + ' ' + List["status"]->AsString(), "MM → MC 3");
    ExpectBooksInOrder();
}

TEST_F(TDocumentsRegister, AMonthHasOneInvoiceForTheDiscountOfReceivables)
{
    SqlWork->ExecSQL("UPDATE kontrah SET Analityka = 'K01' WHERE Symbol = 'WIELBUD'");
    const QDate day(2024, 3, 15);
    EXPECT_TRUE(TDBPlacesSprzedaz::CreateReceivableDiscountDocument("K01", false, "DYSK", day, D("120.50")));
    Answer("Już isnieje taki dokument!", "OK");
    EXPECT_TRUE(TDBPlacesSprzedaz::CreateReceivableDiscountDocument("K01", false, "DYSK", day, 30));
    EXPECT_EQ(
        Ask("SELECT CONCAT_WS('|', kontrsymbol, opis, sposobplatn, wzordekr, datawystaw, ilepoz, brutto) FROM opng "
            "WHERE GUID = 'AG_F_2024_03_K01'"),
        "WIELBUD|03/2024 dyskonto wierzytelności|40|DYSK|2024-03-15|2|150.5000");
    ExpectBooksInOrder();
}

} // namespace
