#include "documents/editors/E_PrzypiszOsobeWizard.h"
#include "documents/editors/FR_PositionsPreview.h"
#include "framework/lists/TFDBChild.h"
#include "support/TTestClerk.h"
#include "support/TTestCompanyService.h"
#include "support/TTestDocuments.h"
#include "support/TTestKeys.h"
#include "support/TTestScreen.h"

using namespace TTestClerk;

class DocumentHeader : public TTestDocuments
{
protected:
    void Edit(const TNgTransact &start, const std::function<void(TESprzedaz &window)> &work)
    {
        ASSERT_TRUE(Sale.NewDocument(start));
        const Next<TESprzedaz> window(work);
        EditDocument(Sale);
    }
    void GiveUp(TESprzedaz &window)
    {
        TTestUser::TurnTo(window);
        if (window.HasChanges())
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(window, Qt::Key_F4, Qt::AltModifier);
    }
    QString Value(const char *field) { return Sale.GetDocObject()[field]->AsString(); }

    TDSprzedaz Sale;
};

TEST_F(DocumentHeader, EveryKindFitsASmallScreen)
{
    const QList<TNgTransact> documents{{.Kind = dkParagon, .KontrGUID = Contractor("DETAL"), .SourceWarehouse = 1},
                                       {.Kind = dkFaktura, .Currency = 978, .SourceWarehouse = 1},
                                       {.Kind = dkFakturaZakupu, .Currency = 978, .TargetWarehouse = 1},
                                       {.Kind = dkWZ, .SourceWarehouse = 1},
                                       {.Kind = dkPZ, .TargetWarehouse = 1},
                                       {.Kind = dkZakupKancelarii}};
    for (const TNgTransact &start : documents)
        Edit(start, [&](TESprzedaz &window) {
            SCOPED_TRACE(start.Kind);
            EXPECT_EQ(DoubleKeys(window).join(u' '), "");
            EXPECT_EQ(TooLargeForSmallScreens(window).join(u' '), "");
            EXPECT_EQ(bool(qobject_cast<TEZakupSimple *>(&window)), start.Kind == dkZakupKancelarii);
            GiveUp(window);
        });
}

TEST_F(DocumentHeader, ThePreviewNamesWarehousesOtherThanTheDocuments)
{
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkRW, .SourceWarehouse = 1}));
    Sale.AddPosition(Goods("BLN-0002"), 1);
    TINgPoCOMSprzed &document = Sale.GetDocObject();
    for (const int warehouse : {1, 2}) {
        Sale.Positions().Set("zmagazynu", warehouse);
        const TFPositionsPreview preview(*document.GetNgDataSet(), *document.GetPoDataSet(), false, {});
        EXPECT_EQ(preview.Model()->ColumnOf("zmagazynu") >= 0, warehouse == 2);
        EXPECT_EQ(preview.Model()->ColumnOf("domagazynu"), -1);
    }
}

TEST_F(DocumentHeader, TheAccountGoesWithThePayer)
{
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STALCENT"), .TargetWarehouse = 2}, [&](TESprzedaz &window) {
        window.findChild<TFormView *>()->GoTo("kontrnip");
        const Next<TFDBChild> accounts([](TFDBChild &list) { TTestUser::Key(list, Qt::Key_Return); });
        TTestUser::Press(window, "Rachunki bankowe kontrahenta");
        TTestUser::TurnTo(window);
        EXPECT_EQ(Value("IdnRachunku"),
                  SqlWork->GetStringValue({"SELECT idn FROM rachbankowe WHERE KontrGUID = ?", Contractor("STALCENT")}));
        Pick(window, "platnikGUID", "HUTHURT");
        EXPECT_EQ(Value("platnikGUID"), Contractor("HUTHURT"));
        EXPECT_EQ(Value("IdnRachunku"), "0");
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, AnAddressMendedWhileItsContractorIsChosenAgainIsTheDocumentsToo)
{
    Edit({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}, [&](TESprzedaz &window) {
        window.findChild<TFormView *>()->GoTo("KontrGUID");
        const Next<TFDBChild> contractors([](TFDBChild &list) {
            SqlWork->ExecSQL("UPDATE kontrah SET Ulica = 'Nowa 4' WHERE Symbol = 'WIELBUD'");
            TTestUser::Key(list, Qt::Key_Return);
        });
        TTestUser::Key(window, Qt::Key_F4, Qt::ShiftModifier);
        TTestUser::TurnTo(window);
        EXPECT_TRUE(Value("kontradres").startsWith("Nowa 4, ")) << Value("kontradres").toStdString();
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, AnAbandonedDocumentLeavesNoAddress)
{
    const auto kept = [] {
        return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link WHERE objTable = 'opng'");
    };
    const auto second = [](QDialog &list) { TTestUser::Key(list, Qt::Key_Down), TTestUser::Key(list, Qt::Key_Return); };
    const auto choose = [&](TESprzedaz &window, const char *button, const TTestUser::TAnswer &answer) {
        Person.Expect(answer);
        TTestUser::Press(window, button);
        TTestUser::TurnTo(window);
    };
    Edit({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}, [&](TESprzedaz &window) {
        window.findChild<TFormView *>()->GoTo("kontrnip");
        choose(window, "Adres dostawy", second);
        choose(window, "Adres dostawy", second);
        EXPECT_EQ(kept(), 1);
        choose(window, "Adres odbioru", second);
        EXPECT_EQ(kept(), 2);
        choose(window, "Adres dostawy", [](QDialog &list) { TTestUser::Key(list, Qt::Key_Return); }); // his own
        EXPECT_EQ(kept(), 1);
        GiveUp(window);
    });
    EXPECT_EQ(kept(), 0);
    Edit({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}, [&](TESprzedaz &window) {
        Sale.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE usluga = 1 AND vat = 15 LIMIT 1"), 1,
                         100);
        window.findChild<TFormView *>()->GoTo("kontrnip");
        choose(window, "Adres dostawy", second);
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); }); // about prices
        Pick(window, "KontrGUID", "HALMET");                                         // his goods do not go there
        EXPECT_EQ(kept(), 1);                                                        // until it is saved
        TTestCard::Save(window);
    });
    EXPECT_EQ(kept(), 0);
    for (const char *const action : {"SELECT.adr_dostawy_for_kontrah.Inny", "SELECT.adr_odbioru_for_kontrah.Inny"})
        EXPECT_EQ((*SqlWork->OpenClientDataSet({"CALL geo_int_adr_link_NED_SELECT(?, ?, '', '', '', '', '', '')",
                                                action, Contractor("WIELBUD")}))["Inf"]
                      ->AsString(),
                  "Adres główny")
            << "that of the document's customer is none of his";
    SqlWork->ExecSQL({"DELETE FROM geo_int_adr_link WHERE objGUID = ?", Contractor("SADY")});
    const auto typed = SqlWork->OpenClientDataSet({"CALL geo_int_adr_link_NED_SELECT("
                                                   "'SELECT.adr_dostawy_for_kontrah.Inny', ?, '', '', '', '', '', '')",
                                                   Contractor("SADY")});
    ASSERT_EQ(typed->RecordCount(), 1) << "only his card names one";
    EXPECT_TRUE((*typed)["Adres"]->AsString().endsWith(
        SqlWork->GetStringValue({"SELECT NazwaMiasta FROM kontrah WHERE GUID = ?", Contractor("SADY")})));
}

TEST_F(DocumentHeader, ThePersonIsTheOneOnThePageShown)
{
    const QString firm = Contractor("SADY");
    SqlWork->ExecSQL({"INSERT INTO osoby (GUID, Nazwisko, rodzaj, kontrGUID) VALUES ('buyers', 'Dział zakupów', 0, ?), "
                      "('buyer', 'Zalewska', 1, ?)",
                      firm, firm});
    SqlWork->ExecSQL("INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES ('buyers', 'buyer')");
    const auto chosenBy = [&](const TTestUser::TAnswer &answer) {
        QString chosen;
        Person.Expect(answer);
        EXPECT_TRUE(TEWyborOsoby::Run(firm, chosen));
        return chosen;
    };
    EXPECT_EQ(chosenBy([](QDialog &wizard) { TTestUser::Press(wizard, "Zakończ i przypisz grupę"); }), "buyers");
    EXPECT_EQ(chosenBy([](QDialog &wizard) { Keys(wizard, "\n\n"); }), "buyer");
    EXPECT_EQ(chosenBy([](QDialog &wizard) { TTestUser::Key(wizard, Qt::Key_Down), Keys(wizard, "\n"); }), "buyer");
    SqlWork->ExecSQL("DELETE FROM grupy_osob WHERE grupaGUID = 'buyers'");
    SqlWork->ExecSQL("DELETE FROM osoby WHERE GUID IN ('buyers', 'buyer')");
}

TEST_F(DocumentHeader, OnlyAWholeAnswerChangesThePayersStatus)
{
    TTestCompanyService service;
    const auto isPayer = [] { return SqlWork->GetIntegerValue("SELECT vat FROM kontrah WHERE Symbol = 'HUTHURT'"); };
    SqlWork->ExecSQL("UPDATE kontrah SET vat = 1 WHERE Symbol = 'HUTHURT'");
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 2}, [&](TESprzedaz &window) {
        window.findChild<TFormView *>()->GoTo("kontrnip");
        const auto verify = [&](const QByteArray &answer, const QString &told) {
            service.Answer = answer;
            Person.Expect([=](QDialog &message) {
                EXPECT_TRUE(TTestUser::Sees(message, told));
                TTestUser::Key(message, Qt::Key_Return);
            });
            TTestUser::Press(window, "Weryfikacja płatnika vat");
            WaitForErrors();
            TTestUser::TurnTo(window);
        };
        verify(R"({"nip":"1"})", "niepełna");
        EXPECT_EQ(isPayer(), 1);
        EXPECT_EQ(Value("validvat_date"), "");
        verify(R"({"nip":"1","status":1,"result":"Podmiot wykreślony"})", "Podmiot wykreślony");
        EXPECT_EQ(isPayer(), 0);
        EXPECT_NE(Value("validvat_date"), "");
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, ARefusedCustomerLeavesTheClerkInHisField)
{
    Edit({.Kind = dkFaktura, .SourceWarehouse = 2}, [&](TESprzedaz &window) {
        Person.Expect([](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, "Ma zablokowaną sprzedaż"));
            TTestUser::Key(message, Qt::Key_Return);
        });
        Pick(window, "KontrGUID", "DOMDREW");
        EXPECT_EQ(Value("KontrGUID"), "");
        EXPECT_SOON(window.findChild<TFormView *>()->ControlOf("KontrGUID")->hasFocus());
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, APurchaseWithoutPositionsIsTypedIntoItsVatTable)
{
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("BIURKO")}, [&](TESprzedaz &window) {
        TTestCard::Enter(window, "nrdokfin", "F/1/BIURKO");
        TTestCard::Enter(window, "opis", "Papier i książki");
        Keys(window, "\n100\n50"); // still being typed
        TTestCard::Save(window);
    });
    ExpectValues(*SqlWork->OpenClientDataSet("SELECT * FROM opng WHERE nrdokfin = 'F/1/BIURKO'"),
                 "netto=150 vat=27 brutto=177");
    ExpectBooksInOrder();
}

TEST_F(DocumentHeader, AnEmptyInvoiceGetsNoNumberUnasked)
{
    Edit({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}, [&](TESprzedaz &window) {
        Person.Expect([](QDialog &question) { TTestUser::Key(question, Qt::Key_Return); });
        TTestCard::Save(window);
        EXPECT_EQ(Value("nrdokfin"), "");
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, ThePublishedRateFollowsTheDayOfIssueAndATypedOneStays)
{
    const QDate day = QDate::currentDate().addDays(-14);
    SqlWork->ExecSQL({"UPDATE kursy SET kurs = 4 WHERE idnwaluty = 978 AND data < ?", day});
    const QString steel = NewGoods("STAL-KURS");
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .Currency = 978, .TargetWarehouse = 2},
         [&](TESprzedaz &window) {
             const auto enter = [&](const char *field, const QString &text) {
                 TTestCard::Enter(window, field, text);
                 Keys(window, "\n");
             };
             Sale.AddPosition(steel, 10, 10);
             enter("datawystaw", day.toString("dd.MM.yyyy"));
             ExpectValues(*Sale.GetDocObject().GetDataSet(), "kurs=4 kurs_rozliczen=4 netto=400");
             enter("kurs", "4,5");
             EXPECT_EQ(Value("tabela_kursow"), "");
             enter("datawystaw", day.addDays(-1).toString("dd.MM.yyyy"));
             ExpectValues(*Sale.GetDocObject().GetDataSet(), "kurs=4.5 kurs_rozliczen=4.5 netto=450");
             enter("kurs", "4"); // as it was published
             EXPECT_NE(Value("tabela_kursow"), "");
             EXPECT_LT(Sale.GetDocObject()["datawaluty"]->AsDate(), day.addDays(-1));
             GiveUp(window);
         });
}

TEST_F(DocumentHeader, TheRateOfAnotherDayIsChosenAmongThosePublished)
{
    const QDate day(2001, 3, 2);
    SqlWork->ExecSQL({"INSERT INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, numer_tab_kurs) "
                      "VALUES (978, 0, ?, 3.7, '44/A')",
                      day});
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .Currency = 978, .TargetWarehouse = 2},
         [&](TESprzedaz &window) {
             const Next<TFDBChild> rates([&](TFDBChild &list) {
                 EXPECT_EQ((*list.Shell())["data"]->AsString(), Value("datawaluty"));
                 list.Shell()->Locate("data", day);
                 Keys(list, "\n");
             });
             TTestUser::Press(window, "Pobierz kurs");
             ExpectValues(*Sale.GetDocObject().GetDataSet(), "kurs=3.7 kurs_rozliczen=3.7");
             EXPECT_EQ(Sale.GetDocObject()["datawaluty"]->AsDate(), day);
             EXPECT_EQ(Value("tabela_kursow"), "44/A");
             GiveUp(window);
         });
}

TEST_F(DocumentHeader, BehindAnotherCurrencyComesItsRate)
{
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 2}, [&](TESprzedaz &window) {
        const Next<TFDBChild> currencies(
            [](TFDBChild &list) { Keys(list, "EUR"), WaitForPause(list), Keys(list, "\n"); });
        TTestUser::Press(window, "Zmień walutę");
        Keys(window, "4,2513\n");
        ExpectValues(*Sale.GetDocObject().GetDataSet(), "kurs=4.2513");
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, AnotherCurrencyConvertsDiscountedPositions)
{
    SqlWork->ExecSQL("UPDATE kursy SET kurs = 4 WHERE idnwaluty = 978");
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 2}, [&](TESprzedaz &window) {
        for (const char *const symbol : {"STAL-WAL-1", "STAL-WAL-2"}) {
            Sale.AddPosition(NewGoods(symbol), 10, D("9.99"));
            Sale.Positions().Set("rabat", 3);
        }
        const auto change = [&](const char *currency, const char *converts) {
            const Next<TFDBChild> currencies(
                [=](TFDBChild &list) { Keys(list, currency), WaitForPause(list), Keys(list, "\n"); });
            Person.Expect([=](QDialog &question) { TTestUser::Press(question, converts); });
            TTestUser::Key(window, Qt::Key_F7);
        };
        // 9.99 / 4 = 2.4975, less 3 % 2.4226
        change("EUR", "Tak");
        ExpectValues(*Sale.GetDocObject().GetDataSet(), "nettoWal=48.46 netto=193.84");
        change("PLN", "Nie");
        ExpectValues(*Sale.GetDocObject().GetDataSet(), "netto=48.6"); // 2.50 less 3 % is 2.43
        for (const QAction *const action : window.findChildren<QAction *>())
            EXPECT_NE(action->text(), "Cofnij zmiany") << "it would take back half of that";
        GiveUp(window);
    });
}

TEST_F(DocumentHeader, AReceiptBeginsWithTheGoods)
{
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkParagon, .SourceWarehouse = 1}));
    std::optional<Next<TESprzedaz>> header;
    const Next<TEOppoZmpo> typing([&](TEOppoZmpo &positions) {
        Keys(positions, "2000000000053\n");
        header.emplace([](TESprzedaz &window) { TTestCard::Save(window); });
        TTestCard::Save(positions);
    });
    EditDocument(Sale);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT kontrsymbol FROM opng ORDER BY idn DESC LIMIT 1"), "DETAL");
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT idncennik FROM oppo ORDER BY idn DESC LIMIT 1"), 3); // retail prices
}

TEST_F(DocumentHeader, AReceiptOfGoodsGoesOnWithThemBehindItsSupplier)
{
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkPZ, .TargetWarehouse = 1}));
    std::optional<Next<TEOppoZmpo>> typing;
    std::optional<Next<TESprzedaz>> header;
    const Next<TESprzedaz> window([&](TESprzedaz &receipt) {
        typing.emplace([&](TEOppoZmpo &positions) {
            header.emplace([this](TESprzedaz &again) { GiveUp(again); });
            TTestUser::Key(positions, Qt::Key_Escape);
        });
        Pick(receipt, "KontrGUID", "HUTHURT");
        EXPECT_SOON(!receipt.isVisible());
    });
    EditDocument(Sale);
}

class ForemansDocuments : public TTestDocuments
{
protected:
    ForemansDocuments() : TTestDocuments("mistrz") {}
};

TEST_F(ForemansDocuments, TellNoCosts)
{
    TDSprzedaz receipt;
    ASSERT_TRUE(receipt.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 2}));
    receipt.AddPosition(NewGoods("STAL-TAJNA"), 1, D("77.77"));
    ASSERT_TRUE(receipt.GetDocObject().ApplyChanges());
    const auto showsPrice = [](const TGridList &grid) { return grid.ColumnIndexOfField("wartnetWal") >= 0; };
    const Next<TESprzedaz> editor([&](TESprzedaz &header) {
        EXPECT_FALSE(showsPrice(*header.findChild<TGridList *>("GL")));
        InPositions(header, [&](TEOppoZmpo &positions) {
            EXPECT_FALSE(showsPrice(GridOf(positions)));
            EXPECT_FALSE(TTestUser::Sees(positions, "77,77"));
            TTestCard::Save(positions);
        });
        TTestCard::Save(header);
    });
    EditDocument(receipt);
}
