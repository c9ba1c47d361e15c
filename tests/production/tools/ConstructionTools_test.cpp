#include "TTestTools.h"
#include "production/tools/E_Ilosc_do_cechowania.h"
#include "production/tools/E_TOB_Bez_Technologii.h"
#include "production/tools/E_TOB_ROZWizard.h"
#include "production/tools/E_Ustaw_Nawy_w_Rysunkach.h"

namespace {

using TConstructionTools = TTestTools;

TEST_F(TConstructionTools, DetailsGetTheGoodsCardsOfTheirMaterial)
{
    Open(siTOB, "P-101/1/2");
    const auto fill = [this](const std::function<void(TEData & card)> &work) {
        Person.Expect([](QDialog &orders) { TTestUser::Key(orders, Qt::Key_Return); });
        TTestCard::With([this] { Command("Opcje konstr.", "Uzupełnianie towarów wg asortymentu TOB"); }, work);
    };
    const auto cards = [] {
        return Saved(Hall(4010101), "SymbolTowrNg") + "|" + Saved(Hall(4010102), "SymbolTowrNg") + "|" +
               Saved(Hall(4010113), "SymbolTowrNg") + "|" + Saved(Hall(4010111), "SymbolTowrNg");
    };
    fill([this](TEData &card) {
        EXPECT_EQ(TooLargeForSmallScreens(card).join('\n'), "");
        TTestUser::Key(card, Qt::Key_1, Qt::AltModifier);
        GoTo(card, "Asortyment_Nazwa", "Profil 120x120x6");
        TTestUser::TakePicture(card);
        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
        GoTo(card, "Asortyment_Nazwa", "Blacha 10");
        Person.Expect([](QDialog &goods) {
            TTestUser::Key(goods, Qt::Key_Down);
            TTestUser::Key(goods, Qt::Key_Return);
        });
        TTestUser::Key(card, Qt::Key_F4);
        TTestUser::TurnTo(card);
        EXPECT_EQ(ListOf(card).Keys().size(), 1);
        TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
        GoTo(card, "SymbolTowrNg", "H-BL10-2");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(cards(), "H-HEA160-1||H-BL10-2|");

    fill([](TEData &card) {
        EXPECT_FALSE(card.HasChanges());
        card.resize(1300, 700);
        TTestUser::TurnTo(card);
        TTestUser::Press(card, "Nalicz od poczatku");
        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
        EXPECT_EQ(ListOf(card).Keys().size(), 2);
        TTestCard::Save(card);
    });
    EXPECT_EQ(cards(), "H-HEA160-1|||");
}

TEST_F(TConstructionTools, ARevisionArchivesWhatItStamps)
{
    Open(siTOB, "P-101/1/1");
    Person.Expect([](QDialog &wizard) {
        GoTo(wizard, "Value", "R");
        Next(wizard);
        EXPECT_TRUE(TTestUser::Sees(wizard, "Numer rewizji:"));
        TTestUser::Type(wizard, "B");
        Next(wizard);
        Tick(wizard, "Symbol", "S-2");
        Next(wizard), Next(wizard);
    });
    Command("Opcje konstr.", "Wprowadzenie zmian, rewizji, odstępstw");
    EXPECT_EQ(Saved(Hall(3010200), "ver, Typ_Zmiany, nr_zmiany"), "1.1 R B");
    EXPECT_EQ(
        Answer(
            "SELECT GROUP_CONCAT(ver, ' ', JSON_VALUE(tob, '$.Symbol'), ' ', JSON_LENGTH(top) > 1) FROM pr_tob_arch"),
        "1.0 S-2 1");
}

TEST_F(TConstructionTools, ARevisionOfTechnologyStampsTheChosenOperations)
{
    TClientDataSetBrowseShell operations;
    operations.SetupShell(kmList, "o", "GUID");
    operations.DefaultSQL = {"SELECT o.* FROM zmpo o WHERE TobGUID = ?", Hall(3010100)};
    operations.Reopen();
    Person.Expect([](QDialog &wizard) {
        GoTo(wizard, "Value", "O");
        Next(wizard);
        TTestUser::Type(wizard, "7/26");
        Next(wizard);
        Tick(wizard, "lp_vc", "010");
        Next(wizard), Next(wizard);
    });
    EXPECT_TRUE(ExecuteRevisionWizard(operations, rmTechnology));
    EXPECT_EQ(operations.GetDataSet()->Lookup("lp_vc", "010", "ver;typ_zmiany;nr_zmiany").toStringList().join(' '),
              "1.1 O 7/26");
    EXPECT_EQ(Answer("SELECT COUNT(*) FROM zmpo WHERE nr_zmiany = '7/26'"), "1");
    EXPECT_EQ(Answer({"SELECT COUNT(*) FROM pr_tob_arch WHERE GUID = ? AND top NOT LIKE '%7/26%'", Hall(3010100)}),
              "1");
}

TEST_F(TConstructionTools, TransportGoesToTheBaysAndStaysWhereItIsOnACard)
{
    const auto transport = [] {
        return Answer({"SELECT GROUP_CONCAT(t.Symbol, ':', o.info, ':', o.pr_ilosc_in = ROUND(t.Ilosc_J / 1000, 6) "
                       "ORDER BY t.Symbol) FROM zmpo o JOIN pr_tob t ON t.GUID = o.TobGUID "
                       "WHERE o.rcpoGUID = 'rcpo_TR' AND t.Def_Obj = 1 AND t.Case_GUID = ?",
                       SubOrder("P-101/1/3")});
    };
    Open(siTOP, "P-101/1/3");
    Person.Expect([](QDialog &bays) {
        GoTo(bays, "Symbol", "KP-02");
        bays.findChild<TFormView *>()->GoTo("AreaGUID");
        TTestUser::Type(bays, "Nawa 2");
        WaitForPause(bays);
        TTestUser::Key(bays, Qt::Key_Tab);
        TTestUser::TakePicture(bays);
        TTestUser::Press(bays, "OK");
    });
    Command("Technologia", "Transport/LEP/RS na nawy wg. rysunków");
    EXPECT_EQ(transport(), "KP-01::1,KP-02:Nawa 2:1");

    SqlWork->ExecSQL({"UPDATE zmpo SET pr_krpo_GUID = 'karta' WHERE TobGUID = ?", Hall(5020000)});
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    Command("Technologia", "Usuń transport z rysunków");
    EXPECT_EQ(transport(), "KP-02:Nawa 2:1");
    SqlWork->ExecSQL("UPDATE zmpo SET pr_krpo_GUID = '' WHERE pr_krpo_GUID = 'karta'");

    EXPECT_EQ(BayNumber("Hala 1, nawa 2"), 12);
    EXPECT_EQ(BayNumber("Nawa wysyłkowa"), 3);
}

TEST_F(TConstructionTools, WhatHasNoTechnologyIsExcludedAndChosenOnThePageShown)
{
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "R-9"); // there is none
        TTestUser::Press(dialog, "Wyłącz technologie");
        TTestUser::Key(dialog, Qt::Key_Escape); // the search
        GoTo(dialog, "Symbol", "P-1");
        TTestUser::Press(dialog, "Wyłącz technologie");
        EXPECT_EQ(ListOf(dialog).Key(), Hall(5010101));
        EXPECT_FALSE(ListOf(dialog).Keys().contains(Hall(5010100)));
        TTestUser::Key(dialog, Qt::Key_2, Qt::AltModifier);
        GoTo(dialog, "GUID", Hall(5010200));
        TTestUser::Press(dialog, "Wyłącz technologie");
        Next(dialog);
    });
    EXPECT_EQ(ChooseWithoutTechnology(SubOrder("P-101/1/3"), mpWithoutTechnology), Hall(5010201));
    EXPECT_EQ(Saved(Hall(5010101), "no_technology") + Saved(Hall(5010200), "no_technology"), "01");
}

TEST_F(TConstructionTools, ResponsiblePersonsComeAndGoWhileOthersStay)
{
    const QString order = SubOrder("P-101/1/3");
    SqlWork->ExecSQL({"DO crm_Insert_crm_usr_links(?, (SELECT GUID FROM osoby WHERE idnuser = 'biuro'), 1, 0)", order});
    const TSqlText persons(
        "SELECT GROUP_CONCAT(osoba ORDER BY osoba) FROM crm_usr_links WHERE commisionGUID = ? AND poziom = 1", order);
    const QString before = Answer(persons), own = Answer("SELECT GUID FROM osoby WHERE idnuser = 'zcwik'");
    Open(siTOP, "P-101/1/3");
    Person.Expect([&](QDialog &dialog) {
        GoTo(dialog, "GUID", own);
        TTestUser::Key(dialog, Qt::Key_F5);
        TTestUser::Press(dialog, "Zastosuj");
        EXPECT_TRUE(Answer(persons).contains(own));
        EXPECT_TRUE(
            Answer("SELECT @_OsobaTOP_Str").contains(Answer({"SELECT Nazwisko FROM osoby WHERE GUID = ?", own})));
        TTestUser::TakePicture(dialog);
        dialog.findChild<QListWidget *>()->setFocus();
        TTestUser::Key(dialog, Qt::Key_D, Qt::ControlModifier);
        TTestUser::Press(dialog, "OK");
    });
    Command("Technologia", "Osoby dokumentacji");
    EXPECT_EQ(Answer(persons), before);
}

TEST_F(TConstructionTools, TheQuantityBeingTypedIsMarkedToo)
{
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "12");
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Type(dialog, "3");
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ExecuteMarkingQuantities(SubOrder("P-101/1/3")));
    EXPECT_EQ(Saved(Hall(5010100), "Ilosc_do_cechowania") + " " + Saved(Hall(5010200), "Ilosc_do_cechowania"), "12 3");
}

TEST_F(TConstructionTools, TheNotebookTellsOfPiecesThatStandOnCardsAlready)
{
    Open(siNotatnikZapotrzebowanTOB, "P-101/1/1");
    ASSERT_TRUE(TPlaces::Shell(siNotatnikZapotrzebowanTOB).LocateKey(Hall(3020400))); // 4 columns
    TTestCard::With(*Main, Qt::Key_E, [this](TEData &card) {
        TTestCard::Enter(card, "Ilosc", "2");
        Person.Expect([](QDialog &warning) {
            EXPECT_TRUE(TTestUser::Sees(warning, "na kartach 4 szt., w dokumentacji 2"));
            TTestUser::Press(warning, "OK");
        });
        TTestCard::Save(card);
    });
    EXPECT_EQ(Saved(Hall(3020400), "Ilosc_Seria"), "2");
}

TEST_F(TConstructionTools, ANewRowOfTheNotebookBelongsToItsSubOrder)
{
    Open(siNotatnikZapotrzebowanTOB, "P-101/1/3");
    TTestCard::With(*Main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Symbol", "Rezerwa");
        TTestCard::Enter(card, "Ilosc", "2");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(*Main);
    EXPECT_EQ(Saved(TPlaces::Shell(siNotatnikZapotrzebowanTOB).KeyValueAsString(), "Symbol, Ilosc_Seria, Case_GUID"),
              "Rezerwa 2 " + SubOrder("P-101/1/3"));
}

} // namespace
