#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/TSetting.h"
#include "masterdata/accounts/D_PlanKont.h"
#include "masterdata/bankaccounts/C_RachBankowe.h"
#include "masterdata/contractors/C_EKontrah.h"
#include "masterdata/contractors/C_KontrahBranze.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/contractors/E_Kontrahent.h"
#include "platform/forms/TDBGridMT.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestMasterdata.h"
#include "support/TTestScreen.h"
#include "support/TTestServer.h"

namespace {

/// A contractor's card, and what is reached from it.
class TKontrahFolder : public TTestMasterdata
{
protected:
    explicit TKontrahFolder(const QString &login = "biuro") : TTestMasterdata(login) {}
    void TearDown() override { ExpectBooksInOrder(); }

    static QString KeyOf(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM kontrah WHERE Symbol = ?", QString(symbol)});
    }
    /// A new contractor's card, without a key.
    static void InCard(const QVariant &key, const std::function<void(TEData &card)> &work)
    {
        TTestCard::With([&] { TPlaces::Place(siKontrahent)->ModifyItem(key, key.isValid() ? omEdit : omNew); }, work);
    }
    static void InAccounts(const QString &key, const std::function<void(TEData &card)> &work)
    {
        TTestCard::With([&] { TPlaces::Place(siRachBankowe)->ExecuteCommand(key, 0); }, work);
    }
    static void Write(TEData &card, const char *field, const QString &text)
    {
        TTestCard::Enter(card, field, text);
        TTestUser::Key(card, Qt::Key_Tab);
        TTestUser::TurnTo(card);
    }
    void Answer(const QString &text, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
            TTestUser::Press(dialog, button);
        });
    }
};

class TKontrahFolderOfAdmin : public TKontrahFolder
{
protected:
    TKontrahFolderOfAdmin() : TKontrahFolder("admin") {}
};

TEST_F(TKontrahFolder, TheCardOpensWithFewQuestionsAndEveryPageFits)
{
    const auto trips = [] { return SqlWork->GetRowValues("SHOW SESSION STATUS LIKE 'Questions'")[1].toInt(); };
    const QString key = KeyOf("WIELBUD");
    const int before = trips();
    InCard(key, [&](TEData &card) {
        EXPECT_LE(trips() - before - 1, 15);
        EXPECT_EQ(DoubleKeys(card), QStringList());
        EXPECT_EQ(TooLargeForSmallScreens(card), QStringList());
        card.findChild<TFormView *>()->GoTo("sposplat");
        EXPECT_NE(card.findChild<TFormView *>()->ControlOf("sposplat")->property("text").toString(), "");
        card.close();
    });
}

TEST_F(TKontrahFolder, ATwinIsNamedWhileHeIsTypedAndACancelledCardLeavesNothing)
{
    const TSqlText rows = "SELECT (SELECT COUNT(*) FROM kontrah) + (SELECT COUNT(*) FROM kontakty) + "
                          "(SELECT COUNT(*) FROM rachbankowe) + (SELECT COUNT(*) FROM geo_int_adr_link)";
    const int before = SqlWork->GetIntegerValue(rows);
    InCard({}, [&](TEData &card) {
        Write(card, "Symbol", "DRUGI");
        EXPECT_FALSE(TTestUser::Sees(card, "HALMET"));
        Write(card, "nip", "895-938-27-37");
        EXPECT_TRUE(TTestUser::Sees(card, "HALMET"));
        TShlEKontrah &contractor = static_cast<TEKontrahent &>(card).Contractor();
        contractor.Kontakty.Append();
        contractor.Kontakty["adres"]->SetValue("600100200");
        for (const char *const button : {"Rachunki bankowe", "Edycja adresu"}) {
            Answer("zapisać", "Nie");
            TTestUser::Press(card, button);
        }
        Answer("Dane uległy zmianie", "Nie");
        card.close();
    });
    EXPECT_EQ(SqlWork->GetIntegerValue(rows), before);
}

TEST_F(TKontrahFolder, ATwinOfAnotherGroupIsKnownOnlyByHisGroup)
{
    TTestServer::Instance().Administer("UPDATE kontrah SET ugrpGUID = 'obca' WHERE Symbol = 'GAZTECH'");
    TShlEKontrah contractor;
    contractor.OpenForKeyWithDetails({}, omNew);
    contractor["nip"]->SetValue("5211259393");
    EXPECT_EQ(contractor.FindSimilar(), QStringList());
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "5211259393"));
        EXPECT_FALSE(TTestUser::Sees(question, "GAZTECH"));
        TTestUser::Press(question, "Nie");
    });
    EXPECT_FALSE(contractor.ApplyChanges());
    TTestServer::Instance().Administer("UPDATE kontrah SET ugrpGUID = 'ALL' WHERE Symbol = 'GAZTECH'");
}

TEST_F(TKontrahFolder, OneInTheBinComesBackInsteadOfANewOne)
{
    SqlWork->ExecSQL("UPDATE kontrah SET deleted = 1 WHERE Symbol = 'BIURKO'");
    InCard({}, [&](TEData &card) {
        Write(card, "Symbol", "PAPIER");
        Write(card, "nazwa", "Papier");
        TTestCard::Enter(card, "nip", "PL 754-434-66-42");
        Answer("w koszu", "Tak");
        Answer("przywrócony", "OK");
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(Symbol, deleted) FROM kontrah WHERE nip = '7544346642'"),
              "BIURKO0");
    EXPECT_EQ(KeyOf("PAPIER"), "");
}

TEST_F(TKontrahFolder, ACopyGetsItsDiscountsWhenItIsSaved)
{
    const QString key = KeyOf("ŻWIROWNIA");
    SqlWork->ExecSQL({"INSERT INTO matrab (GUID, GuidK, procent) VALUES ('{R}', ?, 7.5)", key});
    for (const bool saved : {false, true}) {
        InCard(key, [&](TEData &card) {
            Write(card, "KRS", saved ? "2" : "1");
            Answer("nową pozycję", "Tak");
            Answer("matrycę rabatów", "Tak");
            TTestUser::Key(card, Qt::Key_F8, Qt::ControlModifier);
            TTestUser::TurnTo(card);
            EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT KRS FROM kontrah WHERE GUID = ?", key}), saved ? 2 : 1);
            Write(card, "Symbol", "O'KOPIA");
            Answer(saved ? "Czy mimo to zapisać" : "Dane uległy zmianie", saved ? "Tak" : "Nie");
            saved ? TTestCard::Save(card) : void(card.close());
        });
        EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM matrab WHERE procent = 7.5"), saved ? 2 : 1);
    }
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS('|', nip, platnikGUID = GUID, KRS, (SELECT COUNT(*) FROM "
                                       "kontakty WHERE kontrGUID = K.GUID)) FROM kontrah K WHERE GUID = ?",
                                       KeyOf("O'KOPIA")}),
              "|1|2|0");
}

TEST_F(TKontrahFolder, HisPasswordIsSavedButNotLogged)
{
    InCard(KeyOf("LASERCUT"), [&](TEData &card) {
        Write(card, "passwd", "tajne123");
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT Symbol FROM kontrah WHERE passwd = 'tajne123'"), "LASERCUT");
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM log WHERE info LIKE '%tajne123%'"), 0);
}

TEST_F(TKontrahFolder, HisVoucherAndPeriodOfCorrectionsAreKept)
{
    const QString key = KeyOf("WIELBUD");
    InCard(key, [](TEData &card) {
        Write(card, "druk_KP_z_WZ_FV", "z WZ");
        Write(card, "kor_interval", "3");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(
        SqlWork->GetStringValue(
            {"SELECT CONCAT(druk_KP_z_WZ_FV, '|', kor_interval) FROM kelt_kontrah_info WHERE KontrGUID = ?", key}),
        "2|3");
}

TEST_F(TKontrahFolder, TheCompanyMayInsistOnContacts)
{
    const TSetting<int> &check = *static_cast<const TSetting<int> *>(
        *std::ranges::find(TSettingBase::All(), QString("sprawdzaj_kontakty_kontrah"), &TSettingBase::Key));
    for (const int level : {1, 2}) {
        check.Set(level);
        TShlEKontrah contractor;
        contractor.OpenForKeyWithDetails({}, omNew);
        Answer("Brak uzupełnionych kontaktów", "OK");
        EXPECT_EQ(contractor.ApplyChanges(), level == 2);
    }
    check.Set(0);
}

TEST_F(TKontrahFolder, TheFirstLocationTakesTheCompanysAddress)
{
    const QString key = KeyOf("HALMET");
    InCard(key, [&](TEData &card) {
        TTestUser::Key(card, Qt::Key_5, Qt::AltModifier);
        Answer("Czy przepisać adres firmy", "Tak");
        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
        card.close();
    });
    EXPECT_TRUE(
        SqlWork
            ->GetStringValue({"SELECT A.Adres FROM erp_area_nodes L JOIN geo_int_adr_link A ON A.objGUID = L.GUID "
                              "WHERE L.KontrGUID = ? ORDER BY L.idn DESC",
                              key})
            .contains("Szkolna 126"));
}

TEST_F(TKontrahFolderOfAdmin, TermsOfTradeAreKeptInVersions)
{
    const QString key = KeyOf("CYNKOWNIA");
    InCard(key, [&](TEData &card) {
        TTestUser::Key(card, Qt::Key_7, Qt::AltModifier);
        Answer("Nazwa:", "OK");
        Answer("Kredyt kupiecki", "Akceptuj");
        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
        TTestUser::TurnTo(card);
        Answer("Kredyt kupiecki", "Akceptuj");
        Answer("nowa wersja", "Tak");
        TTestUser::Key(card, Qt::Key_Return, Qt::ControlModifier);
        card.close();
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Wersja ORDER BY idn) FROM dokumenty "
                                       "WHERE Klucz = ? AND dokument LIKE '%PLN 3000%'",
                                       key}),
              "1,2");
}

TEST_F(TKontrahFolderOfAdmin, APersonWithBusinessContactsLeavesOnlyThroughTheReducedCard)
{
    const QString key = KeyOf("SERWERY");
    SqlWork->ExecSQL({"INSERT INTO osoby (GUID, idnuser, Nazwisko, kontrGUID) VALUES ('{O}', '{O}', 'Aal', ?)", key});
    SqlWork->ExecSQL("INSERT INTO grupy_osob (osobaGUID, grupaGUID) VALUES ('{O}', 'ALL'), ('{O}', '{O}')");
    SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, osobaGUID, kontrGUID, adres) VALUES ('{T}', '{O}', ?, '1')", key});
    const auto detach = [&](TEData &card, Qt::Key page, const char *second, const char *button) {
        TTestUser::Key(card, page, Qt::AltModifier);
        Answer("odłączyć", "Tak");
        Answer(second, button);
        TTestUser::Key(card, Qt::Key_D, Qt::ControlModifier);
        card.close();
    };
    InCard(key, [&](TEData &card) { detach(card, Qt::Key_8, "kontakty służbowe", "OK"); });
    TTestCard::With([&] { DBPlacesKontrahent()->ModifyPersonsOf(key); },
                    [&](TEData &card) {
                        EXPECT_FALSE(card.findChild<TFormView *>()->ControlOf("nazwa")->isEnabled());
                        detach(card, Qt::Key_3, "przenieść do kosza", "Tak");
                    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT CONCAT(kontrGUID, deleted) FROM osoby WHERE GUID = '{O}'"), "1");
}

TEST_F(TKontrahFolder, RelationsAreMadeOnceAndNotWithOneself)
{
    const auto call = [](const char *action, const char *a, const char *b) {
        return SqlWork->GetStringValue(
            {"CALL erp_kontrah_self_links_tools(?, ?, 3, ?, '', '')", QString(action), KeyOf(a), KeyOf(b)});
    };
    EXPECT_NE(call("insert.relacje", "GABARYT", "GABARYT"), "");
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(call("insert.relacje", "GABARYT", "NORDTOR"), "");
    EXPECT_EQ(call("select.relacje", "NORDTOR", ""), "GABARYT – polecił nam – NORDTOR");
    SqlWork->ExecSQL(
        {"CALL erp_kontrah_self_links_tools('delete.relacje', ?, 3, ?, '', '')", KeyOf("GABARYT"), KeyOf("NORDTOR")});
    EXPECT_EQ(call("select.relacje", "NORDTOR", ""), "");
}

TEST_F(TKontrahFolder, IndustriesMakeAtMostTheWhole)
{
    TShlKontrahBranze industries;
    industries.Context = KeyOf("KURIEREK");
    industries.Reopen();
    const auto add = [&](const char *industry, int share) {
        industries.Append();
        industries.GetDataSet()->SetFieldValues("treenode;procent", QVariantList{industry, share});
        return industries.ApplyChanges();
    };
    EXPECT_TRUE(add("Wszystkie|Mosty i drogi", 60));
    EXPECT_TRUE(add("Wszystkie|Obiekty przemysłowe", 40));
    const QVariant last = industries.KeyValue();
    EXPECT_THROW(add("Wszystkie", 1), EError);
    industries.CancelChanges();
    EXPECT_TRUE(TPlaces::Place(siBranze)->DeleteConfirmed(last));
    EXPECT_TRUE(add("Wszystkie", 1));
    EXPECT_EQ(SqlWork
                  ->GetStringValue("SELECT GROUP_CONCAT(parentGUID ORDER BY GUID) FROM TreeDict "
                                   "WHERE GUID IN ('B1', 'B-hale') AND (GUID = 'B1') = (parentGUID = '')")
                  .remove(u','),
              "B1");
}

// Bank accounts

TEST_F(TKontrahFolder, AnAccountFindsItsBank)
{
    const QString key = KeyOf("STAHLWALD");
    InAccounts(key, [&](TEData &editor) {
        Write(editor, "NazwaKonta", "96 9990 0012 0000 0000 0000 0001");
        EXPECT_TRUE(TTestUser::Sees(editor, "To numer rachunku, a nie jego nazwa."));
        Write(editor, "NazwaKonta", "Złotowy");
        Write(editor, "NrRachunku", "Złotowy");
        EXPECT_TRUE(TTestUser::Sees(editor, "To nazwa rachunku, a nie jego numer."));
        Answer("błędna suma kontrolna", "OK");
        Write(editor, "NrRachunku", "00 9990 0012 0000 0000 0000 0001");
        TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
        Write(editor, "NazwaKonta", "Drugi");
        Write(editor, "NrRachunku", "42 9990 0012 0000 0000 0000 0003");
        Answer("Czy mimo to zapisać ten rachunek?", "Nie");
        TTestCard::Save(editor);
        TTestUser::TurnTo(editor);
        const auto &table = *editor.findChild<TDBGridMT *>();
        EXPECT_EQ(table.currentIndex().siblingAtColumn(table.ColumnIndexOfField("NazwaKonta")).data(), "Złotowy");
        Write(editor, "NrRachunku", "96 9990 0012 0000 0000 0000 0001");
        TTestUser::TakePicture(editor);
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(B.nazwa, ', ', R.NazwaKonta, ' ', R.NrRachunku ORDER BY "
                                       "R.NazwaKonta DESC SEPARATOR '; ') FROM rachbankowe R "
                                       "JOIN bankidef B ON B.GUID = R.BankGUID WHERE R.KontrGUID = ?",
                                       key}),
              "Bank Lechicki SA, Złotowy 96 9990 0012 0000 0000 0000 0001; "
              "Bank Lechicki SA, Drugi 42 9990 0012 0000 0000 0000 0003");
    TTestMain main(AppCenter->Find(siRachBankowe)->NewWindow());
    main.findChild<TGridList *>()->SortAgent().SortByField("NrRachunku");
    TTestUser::TurnTo(main);
    TTestUser::Type(main, "4299900012000000000000");
    EXPECT_EQ(TPlaces::Shell(siRachBankowe)["NazwaKonta"]->AsString(), "Drugi") << "found by its digits";
}

TEST_F(TKontrahFolder, ANewAccountBeginsWithItsNameAlsoWhenItIsAskedForTwice)
{
    for (const char *const owner : {"WIELBUD", "ŁUKSPAW"}) // he has none yet, or one
        InAccounts(KeyOf(owner), [](TEData &editor) {
            for (int time = 0; time < 2; ++time)
                TTestUser::Key(editor, Qt::Key_N, Qt::ControlModifier);
            EXPECT_EQ(editor.focusWidget(), editor.findChild<TFormView *>()->ControlOf("NazwaKonta"));
            editor.close();
        });
}

TEST_F(TKontrahFolder, AnotherNumberHasNotBeenCheckedYet)
{
    const QString key = SqlWork->GetStringValue("SELECT MIN(KontrGUID) FROM rachbankowe WHERE status_weryfikacji LIKE "
                                                "'OK%' AND idn NOT IN (SELECT IdnRachunku FROM opng)");
    const TSqlText account("SELECT CONCAT_WS(' ', NrRachunku, BankGUID, status_weryfikacji, data_weryfikacji) "
                           "FROM rachbankowe WHERE KontrGUID = ?",
                           key);
    const QString before = SqlWork->GetStringValue(account);
    InAccounts(key, [&](TEData &editor) {
        Write(editor, "NrRachunku", "69999000120000000000000002");
        Write(editor, "NrRachunku", before.section(' ', 0, 0)); // it was the right one
        Write(editor, "NazwaKonta", "Podstawowy");
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue(account), before);
    InAccounts(key, [](TEData &editor) {
        TTestUser::Type(editor, "Euro");
        EXPECT_FALSE(editor.HasChanges()) << "nobody has chosen this account yet";
        Write(editor, "NrRachunku", "69999000120000000000000002");
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT(NrRachunku, status_weryfikacji, IFNULL(data_weryfikacji, '')) "
                                       "FROM rachbankowe WHERE KontrGUID = ?",
                                       key}),
              "69999000120000000000000002");
}

TEST_F(TKontrahFolder, AnothersAccountIsKnownWhateverItsBlanksAndMovesOnlyWithTheSave)
{
    const QString key = KeyOf("OCELDUB");
    const TSqlText owners = "SELECT GROUP_CONCAT(KontrGUID) FROM rachbankowe "
                            "WHERE REPLACE(NrRachunku, ' ', '') = '44999002560104844247693502'";
    InAccounts(key, [&](TEData &editor) {
        Write(editor, "NrRachunku", "44 9990 0256 0104 8442 4769 3502");
        Answer("ŁUKSPAW", "Nie");
        Answer("Przed zapisem popraw konto", "OK");
        TTestCard::Save(editor);
        EXPECT_EQ(SqlWork->GetStringValue(owners), KeyOf("ŁUKSPAW"));
        TTestUser::TurnTo(editor);
        Answer("przepiąć", "Tak");
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue(owners), key);
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM log WHERE info LIKE 'Zmiana kontrahenta w rachunku%'"), 2);
}

TEST_F(TKontrahFolder, AccountNumbers)
{
    for (const auto &[number, valid] : {std::pair("PL44 9990 0256 0104 8442 4769 3502", true),
                                        {"44999002560104844247693503", false},
                                        {"4499900256010484424769350", false},
                                        {"4499900256010484424769350x", false},
                                        {"DE89370400440532013000", true},
                                        {" ", false}})
        EXPECT_EQ(IsAccountNumberValid(number), valid) << number;
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT isValidIBAN('GB82WEST12345698765432')"), 1);
}

TEST_F(TKontrahFolderOfAdmin, OnlyAnAccountWithoutSubAccountsIsChosen)
{
    QVariant account = "*|201";
    Person.Expect([](QDialog &picker) {
        for (const QPushButton *const button : picker.findChildren<QPushButton *>())
            EXPECT_EQ(button->isEnabled(), button->text().remove(u'&') != u"OK");
        TTestUser::Key(picker, Qt::Key_Down);
        EXPECT_TRUE(TTestUser::Sees(picker, "201-(01) • 201-01 - Odbiorcy krajowi"));
        TTestUser::Press(picker, "OK");
    });
    EXPECT_TRUE(TPlaces::Place(siPlanKont)->Choose(account));
    EXPECT_EQ(TDPlanKont::FormatSymbol(account.toString()), "201-01");
}

TEST(MarginOf, IsInPercent)
{
    EXPECT_EQ(MarginOf(TDecimal(250), TDecimal(1000))->ToString(), "25.00");
    EXPECT_FALSE(MarginOf(TDecimal(1), TDecimal(0)));
}

} // namespace
