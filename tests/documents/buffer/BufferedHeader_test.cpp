#include "documents/buffer/D_OpngE.h"
#include "documents/buffer/E_OpngE.h"
#include "documents/buffer/E_OppoE.h"
#include "documents/buffer/E_Oppo_corrE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "framework/lists/TFDBChild.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestKeys.h"
#include "support/TTestScreen.h"

using namespace TTestClerk;

class BufferedHeader : public TTestDocuments
{
protected:
    void Edit(const TNgTransact &start, const std::function<void(TEOpngE &window)> &work)
    {
        ASSERT_TRUE(Module.NewDocument(start));
        const Next<TEOpngE> window(work);
        Saved = EditBufferedDocument(Module);
    }
    void GiveUp(TEOpngE &window)
    {
        TTestUser::TurnTo(window);
        if (window.HasChanges())
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(window, Qt::Key_F4, Qt::AltModifier);
    }
    QString Value(const char *field) { return Module.Header[field]->AsString(); }
    void Tell(const QString &text)
    {
        Person.Expect([=](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, text)) << qPrintable(text);
            TTestUser::Key(message, Qt::Key_Return);
        });
    }
    static QString LastDocument()
    {
        return SqlWork->GetStringValue("SELECT GUID FROM opng ORDER BY Create_At DESC, idn DESC LIMIT 1");
    }

    TDOpngE Module;
    bool Saved = false;
};

TEST_F(BufferedHeader, EveryKindFitsASmallScreen)
{
    const QList<TNgTransact> documents{{.Kind = dkFaktura, .Currency = 978, .SourceWarehouse = 1},
                                       {.Kind = dkFakturaZakupu, .Currency = 978, .TargetWarehouse = 1},
                                       {.Kind = dkWZ, .SourceWarehouse = 1},
                                       {.Kind = dkPZ, .TargetWarehouse = 1},
                                       {.Kind = dkZakupPozostaly}};
    for (const TNgTransact &start : documents)
        Edit(start, [&](TEOpngE &window) {
            SCOPED_TRACE(start.Kind);
            EXPECT_EQ(DoubleKeys(window).join(u' '), "");
            EXPECT_EQ(TooLargeForSmallScreens(window).join(u' '), "");
            EXPECT_FALSE(window.HasChanges()) << "nobody has typed anything";
            GiveUp(window);
        });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM _ng_e_rec"), 0);
}

TEST_F(BufferedHeader, ANewOneBeginsOnItsFirstPageWhereverTheLastOneWasLeft)
{
    const TNgTransact start{.Kind = dkFaktura, .SourceWarehouse = 1};
    Edit(start, [&](TEOpngE &window) {
        window.findChild<QTabWidget *>()->setCurrentIndex(2);
        GiveUp(window);
    });
    Edit(start, [&](TEOpngE &window) {
        EXPECT_SOON(window.findChild<QTabWidget *>()->currentIndex() == 0);
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, ARefusedCustomerLeavesTheOneBeforeHim)
{
    Edit({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}, [&](TEOpngE &window) {
        Tell("Ma zablokowaną sprzedaż");
        Pick(window, "KontrGUID", "DOMDREW");
        EXPECT_SOON(Value("kontrsymbol") == "WIELBUD");
        EXPECT_EQ(Value("KontrGUID"), Contractor("WIELBUD"));
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, GoodsWaitForTheAnswerAboutACustomersDebts)
{
    SqlWork->ExecSQL("UPDATE kontrah SET kredyt = 1, no_limit = 0 WHERE Symbol = 'WIELBUD'");
    Edit({.Kind = dkFaktura, .SourceWarehouse = 1}, [&](TEOpngE &window) {
        Person.Expect([](QDialog &question) {
            QTest::qWait(300);
            EXPECT_EQ(QApplication::activeModalWidget(), &question) << "nothing opens over it";
            EXPECT_TRUE(question.windowTitle().contains("Zaległości kontrahenta"));
            TTestUser::Type(question, "STO-0001"); // the first goods are typed already
            TTestUser::Key(question, Qt::Key_Return);
            EXPECT_TRUE(question.isVisible());
            TTestUser::Key(question, Qt::Key_Escape);
        });
        Pick(window, "KontrGUID", "WIELBUD");
        EXPECT_SOON(Value("kontrsymbol") == "");
        // He may pay at once.
        Person.Expect([](QDialog &question) { TTestUser::Key(question, Qt::Key_Return); });
        bool haveOpened = false;
        const Next<TEOppoE> positions([&](TEOppoE &rows) { haveOpened = rows.close(); });
        Pick(window, "KontrGUID", "WIELBUD");
        EXPECT_SOON(haveOpened);
        EXPECT_EQ(Value("sposobplatn"), "2");
        EXPECT_EQ(Value("kontrsymbol"), "WIELBUD");
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, ATypedRateMayBeTakenBackAndThatOfTheDayHolds)
{
    const QDate day = QDate::currentDate().addDays(-14);
    SqlWork->ExecSQL({"UPDATE kursy SET kurs = 4 WHERE idnwaluty = 978 AND data < ?", day});
    Edit({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .Currency = 978, .TargetWarehouse = 2},
         [&](TEOpngE &window) {
             Module.AddPosition(NewGoods("STAL-KURS-E"), 10, 10);
             Module.Header.RefreshAll();
             const QString rate = Value("kurs"), table = Value("tabela_kursow");
             const auto type = [&](const char *field, const QString &text) {
                 TTestCard::Enter(window, field, text);
                 Keys(window, "\n");
                 WaitForPause(window);
                 TTestUser::TurnTo(window);
             };
             Person.Expect([=](QDialog &question) {
                 EXPECT_TRUE(TTestUser::Sees(question, "Dokonano modyfikacji kursu!"));
                 TTestUser::Press(question, "Nie");
             });
             type("kurs", "3,5");
             EXPECT_EQ(Value("kurs") + Value("tabela_kursow"), rate + table);
             type("datasprzed", day.toString("dd.MM.yyyy"));
             ExpectValues(*Module.Header.GetDataSet(), "kurs=4 kurs_rozliczen=4 nettoWal=100 netto=400");
             Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
             type("kurs", "5");
             ExpectValues(*Module.Header.GetDataSet(), "kurs=5 nettoWal=100 netto=500");
             GiveUp(window);
         });
}

TEST_F(BufferedHeader, TypedVatFollowsTheRateThatComesWithAnotherDate)
{
    const QDate day = QDate::currentDate().addDays(-14);
    SqlWork->ExecSQL({"UPDATE kursy SET kurs = 4 WHERE idnwaluty = 978 AND data < ?", day});
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HUTHURT"), .Currency = 978}, [&](TEOpngE &window) {
        TTestCard::Enter(window, "opis", "Serwis");
        Keys(window, "\n100\n");
        TTestCard::Enter(window, "datasprzed", day.toString("dd.MM.yyyy"));
        Keys(window, "\n");
        WaitForPause(window);
        ExpectValues(*Module.Header.GetDataSet(), "kurs=4 nettoWal=100 netto=400");
        GiveUp(window);
    });
    // He sees only now that the paper is in another currency.
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HUTHURT")}, [&](TEOpngE &window) {
        TTestCard::Enter(window, "opis", "Serwis");
        Keys(window, "\n100\n");
        TTestCard::Enter(window, "datasprzed", day.toString("dd.MM.yyyy"));
        Keys(window, "\n");
        WaitForPause(window);
        TShellOpngE::Let("ChangeWaluta", Module.Header.KeyValueAsString(), "978", "1");
        Module.Header.RefreshAll();
        Module.Header.Set("kurs", 5);
        Module.Header.PostIfEditing();
        ExpectValues(*Module.Header.GetDataSet(), "nettoWal=25 netto=125");
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, BehindAKnownSupplierComesTheNumberOfHisPaper)
{
    const auto isAt = [](const char *field) {
        const auto *const window = qApp->activeWindow();
        return window && window->focusWidget() == window->findChild<TFormView *>()->ControlOf(field);
    };
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HUTHURT")}, [&](TEOpngE &window) {
        EXPECT_SOON(isAt("nrdokfin"));
        GiveUp(window);
    });
    Edit({.Kind = dkZakupPozostaly}, [&](TEOpngE &window) {
        EXPECT_SOON(isAt("KontrGUID"));
        const Next<TFDBChild> chosen([](TFDBChild &list) {
            EXPECT_TRUE(list.Shell()->LocateKey(Contractor("HUTHURT")));
            TTestUser::Press(list, "Wybierz");
        });
        TTestUser::Key(window, Qt::Key_F4, Qt::ShiftModifier);
        EXPECT_SOON(isAt("nrdokfin"));
        EXPECT_EQ(Value("kontrsymbol"), "HUTHURT");
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, BehindAnotherCurrencyComesTheRateOfThePaper)
{
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HUTHURT")}, [&](TEOpngE &window) {
        const Next<TFDBChild> chosen([](TFDBChild &list) {
            EXPECT_TRUE(list.Shell()->LocateKey(978));
            TTestUser::Press(list, "Wybierz");
        });
        TTestUser::Press(window, "Zmień walutę");
        EXPECT_EQ(Value("Waluta"), "978");
        Keys(window, "4,2513\n");
        ExpectValues(*Module.Header.GetDataSet(), "kurs=4.2513");
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, ARateWithoutItsCommaIsAskedAboutBeforeTheSave)
{
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HUTHURT"), .Currency = 978}, [&](TEOpngE &window) {
        TTestCard::Enter(window, "kurs", "42267");
        Person.Expect([](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "Kurs 42 267,0000 jest daleki od ostatniego znanego"));
            TTestUser::Press(question, "Nie");
        });
        Keys(window, "\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        EXPECT_TRUE(window.isVisible());
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, ASaveBeyondTheLimitKeepsWhatWasTyped)
{
    const QString steel = NewGoods("STAL-LIMIT");
    TDSprzedaz bought;
    ASSERT_TRUE(
        bought.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 1}));
    bought.AddPosition(steel, 10, 1);
    ASSERT_TRUE(bought.GetDocObject().ApplyChanges());
    const QString before = LastDocument();
    Edit({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}, [&](TEOpngE &window) {
        Module.AddPosition(steel, 5, 100);
        SqlWork->ExecSQL("UPDATE kontrah SET kredyt = 1, no_limit = 0 WHERE Symbol = 'WIELBUD'");
        for (const bool closing : {true, false}) { // by the command, and by an answer
            if (!closing)
                Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            Tell("przekracza limit");
            TTestUser::TurnTo(window);
            TTestUser::Key(window, closing ? Qt::Key_F10 : Qt::Key_X, closing ? Qt::ControlModifier : Qt::AltModifier);
            EXPECT_TRUE(window.isVisible());
            EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM oppo_e"), 1);
        }
        GiveUp(window);
    });
    EXPECT_FALSE(Saved);
    EXPECT_EQ(LastDocument(), before);
}

/// Also where the same goods stand further up.
TEST_F(BufferedHeader, WhoMendsAShortageStandsInThePositionThatItNames)
{
    const QString steel = NewGoods("STAL-BRAK");
    Edit({.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}, [&](TEOpngE &window) {
        for (const int quantity : {30, 40})
            Module.AddPosition(steel, quantity, 1);
        Tell("Stwierdzono niedobory");
        Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Sam(a) poprawię błędne pozycje"); });
        const Next<TEOppoE> positions([&](TEOppoE &rows) {
            EXPECT_EQ(Module.Positions["LP"]->AsInteger(), 2);
            TTestCard::Save(rows);
        });
        TTestUser::TurnTo(window);
        TTestCard::Save(window);
        WaitForPause(window);
        GiveUp(window);
    });
}

TEST_F(BufferedHeader, APurchaseWithoutPositionsIsTypedIntoItsVatTable)
{
    Edit({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("BIURKO")}, [&](TEOpngE &window) {
        TTestCard::Enter(window, "nrdokfin", "F/2/BIURKO");
        TTestCard::Enter(window, "opis", "Papier i książki");
        Keys(window, "\n100\n");
        EXPECT_SOON(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng_vat_e WHERE Netto = 100")); // if it dies now
        Keys(window, "50");                                                                         // still being typed
        TTestCard::Save(window);
    });
    ExpectValues(*SqlWork->OpenClientDataSet("SELECT * FROM opng WHERE nrdokfin = 'F/2/BIURKO'"),
                 "netto=150 vat=27 brutto=177");

    const Next<TEOpngE> stored([this](TEOpngE &window) {
        EXPECT_FALSE(TTestUser::Sees(window, "nie są jeszcze zapisane"));
        window.findChild<TFormView *>()->GoTo("opis");
        Keys(window, "\n200\n");
        EXPECT_TRUE(TTestUser::Sees(window, "nie są jeszcze zapisane"));
        GiveUp(window);
    });
    TPlaces::Place(siSprzedaz)->ModifyItem(LastDocument(), omEdit);
    ExpectBooksInOrder();
}

TEST_F(BufferedHeader, AnIssueForAnOrderBeginsWithItAndIsPostedAsItSays)
{
    InternalMovesNeedOrder.Set(true);
    SqlWork->ExecSQL("UPDATE zlec SET wzordekrRW = CONCAT('RW ', nr_zlecenia)");
    ASSERT_TRUE(Module.NewDocument({.Kind = dkRW, .SourceWarehouse = 1}));
    {
        std::optional<Next<TEOpngE>> header;
        const Next<TFDBChild> orders([](TFDBChild &list) { TTestUser::Press(list, "Wybierz"); });
        const Next<TEOppoE> positions([&](TEOppoE &window) {
            header.emplace([&](TEOpngE &card) {
                const QString number =
                    SqlWork->GetStringValue({"SELECT nr_zlecenia FROM zlec WHERE GUID = ?", Value("zlecenieGUID")});
                EXPECT_NE(number, "");
                EXPECT_EQ(Value("wzordekr"), "RW " + number);
                GiveUp(card);
            });
            Keys(window, "\n");
        });
        EditBufferedDocument(Module);
    }
    InternalMovesNeedOrder.Set(false);
}

TEST_F(BufferedHeader, ACorrectionShowsWhatWasAndWhatIs)
{
    const QString steel = NewGoods("STAL-KOREKTA");
    TDSprzedaz bought;
    ASSERT_TRUE(
        bought.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 1}));
    bought.AddPosition(steel, 10, 50);
    ASSERT_TRUE(bought.GetDocObject().ApplyChanges());
    ASSERT_TRUE(Module.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    Module.AddPosition(steel, 4, 100);
    ASSERT_TRUE(Module.ApplyChanges());
    const QString invoice = Module.Header.KeyValueAsString();
    Module.Close();

    std::optional<Next<TEOpngE>> header;
    const Next<TEOppo_corrE> typing([&](TEOppo_corrE &positions) {
        Keys(positions, "3\n");
        EXPECT_SOON(TTestUser::Sees(positions, "-100,00"));
        header.emplace([](TEOpngE &window) { TTestCard::Save(window); });
        TTestCard::Save(positions);
    });
    ASSERT_TRUE(CorrectDocument(invoice));
    const auto correction = SqlWork->OpenQuery({"SELECT * FROM opng WHERE KorektaGUID = ?", invoice});
    ExpectValues(*correction, "netto=-100 vat=-23 brutto=-123 Calc_Ver=3");
    EXPECT_TRUE(SqlWork->GetFloatValue({"SELECT ilosc FROM TowrPo WHERE idntowr = ? AND magazyn = 1", steel}) == 7);

    // Nothing comes back to a warehouse that was closed meanwhile.
    SqlWork->ExecSQL("UPDATE Magazyny SET `Status` = 1 WHERE IdnMagazynu = 1");
    std::optional<Next<TEOppo_corrE>> again;
    const Next<TFDBChild> warehouses([&](TFDBChild &list) {
        again.emplace([&](TEOppo_corrE &positions) {
            Keys(positions, "1\n");
            header.emplace([](TEOpngE &window) { TTestCard::Save(window); });
            TTestCard::Save(positions);
        });
        TTestUser::Key(list, Qt::Key_Down);
        TTestUser::Key(list, Qt::Key_Return);
    });
    EXPECT_TRUE(CorrectDocument(invoice));
    SqlWork->ExecSQL("UPDATE Magazyny SET `Status` = 0 WHERE IdnMagazynu = 1");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT SUM(ilosc) FROM TowrPo WHERE idntowr = ? AND magazyn <> 1", steel}), 2);
    ExpectBooksInOrder();
}
