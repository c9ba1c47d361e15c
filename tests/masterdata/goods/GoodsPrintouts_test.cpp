#include "masterdata/goods/R_TowrPresentRep.h"

#include <QListWidget>
#include <QProcess>
#include <QTemporaryDir>

#include "framework/forms/TActionCore.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "framework/props/TOvraReg.h"
#include "masterdata/goods/C_Instancje.h"
#include "masterdata/goods/C_Towary.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReportPreview.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/user/TIUser60.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestRegister.h"

namespace {

/// An order, a plan, a document, a recipe, a fixed asset and a parcel, all about rolls in boxes of twelve.
const char *const RowsToPrint[] = {
    "TowrNg (GUID, symbol, Nazwa, jednostka, jednostka_pom, przelicznik_m, Kod_kreskowy, ugrpGUID) VALUES "
    "('roll', 'ROL-1', 'Rolka transportowa ocynkowana 50 x 400', 1, 2, 12, 'ROL/0001', 'ALL')",
    "TowrNg (GUID, symbol, Nazwa, usluga, st_ilosc, st_wartpocz, st_wartosc, st_wartumozenia, st_datanabycia, "
    "st_opis_miejsca, ugrpGUID) VALUES ('lathe', 'ST-007', 'Tokarka uniwersalna', 5, 1, 90000, 90000, 12600, "
    "'2025-03-04', 'Hala 2', 'ALL')",
    "cennik (guid, idntowr, klasa, waluta, cena) VALUES ('p1', 'roll', 1, 0, 48.5), ('p2', 'roll', 1, 1, 11)",
    "zmng (GUID, rodzaj, nrzamw, datawystaw, terminrealizacji, akwizytorGUID, idnuser) SELECT 'order', 27, 'ZL/7', "
    "CURDATE(), CURDATE(), MIN(GUID), 'biuro' FROM kontrah",
    "zmpo (GUID, idnNG, wersja, idntowr, towrsymb, towrnazwa, ilosc, jednostka, kat5, cenanet, wartnet, komentarz, "
    "terminrealizacji) SELECT 'line', GUID, wersja, 'roll', 'ROL-1', 'Rolka transportowa', 30, 1, 4, 48.5, 1455, "
    "'bez smaru', '2027-01-22' FROM zmng WHERE GUID = 'order'",
    "planprodng (GUID, terminrealizacji) VALUES ('plan', '2027-01-15')",
    "planprodpo (GUID, idnNG, idnTowr, towrsymb, towrnazwa, katcol, terminrealizacji, ilosc, ilosc_pre, jednostka, "
    "domagazynu) VALUES ('step', 'plan', 'roll', 'ROL-1', 'Rolka transportowa', 4, '2027-01-15', 30, 25, 1, 1), "
    "('next', 'plan', 'roll', 'ROL-1', 'Rolka transportowa', 4, '2027-01-20', 12, 12, 1, 1)",
    "opng (GUID, rodzaj, nrdokfin, datawystaw, zmagazynu) VALUES ('doc', 39, 'IN/3', '2026-11-30', 1)",
    "oppo (GUID, idnoper, idntowr, towrnazwa, LP, iloscbylo, Jednostka, st_IdnTowr, wartnet) VALUES "
    "('pos', 'doc', 'roll', 'Rolka', 1, 17, 1, 'lathe', 820)",
    "rcng (GUID, nazwa, ilosc_produktu_ng, ugrpGUID) VALUES ('recipe', 'Rolki', 10, 'ALL')",
    "rcpo (GUID, idnNG, IdnTowr, przychod, Ilosc, jednostka) SELECT 'in', 'recipe', MIN(GUID), 0, 4.5, 1 FROM TowrNg "
    "WHERE symbol = 'BLG-0001' UNION SELECT 'out', 'recipe', 'roll', 1, 10, 1",
    "PaczkiNg (GUID, Oplata, nrlistu) VALUES ('parcel', -120.5, 'LP-55')",
    "towrng_instancje (GUID, idntowr, opis, nr_seryjny, kod_kreskowy) VALUES ('piece', 'roll', 'Wzorzec', 'PL005', "
    "'E1')",
    "erp_instancje_uwagi (idn, guid_instancji, Msg, zamknieta) VALUES (901, 'piece', 'Łożysko do wymiany', 0), "
    "(902, 'piece', 'Załatwione', 1)",
    "erp_cechy_links (idn, objGUID, objTable, Cecha_IDN, `Value`, UGrpGUID) SELECT 901, 'roll', 'TowrNg', MIN(idn), "
    "'RAL 5010', 'ALL' FROM erp_cechy",
};

class TGoodsPrintouts : public TTestRegister
{
protected:
    TGoodsPrintouts() : TTestRegister("biuro") {}

    static void AddRowsToPrint()
    {
        for (const char *const rows : RowsToPrint)
            SqlWork->ExecSQL("INSERT IGNORE INTO " + TSqlText(rows));
    }

    /// The next window is a preview: its texts go to Printed, its first page to Page.
    void ExpectPreview()
    {
        Printed.clear();
        Person.Expect([this](QDialog &viewer) {
            const auto *const preview = viewer.findChild<TReportPreview *>();
            ASSERT_TRUE(preview) << qPrintable(viewer.windowTitle());
            const auto pages = preview->Pages();
            EXPECT_EQ(pages->Problems.join('\n'), "");
            for (int page = 0; page < pages->PageCount(); ++page)
                for (const TPageItem &item : pages->Page(page).Items)
                    Printed += item.Text + '|';
            Page = pages->ToImage(0, 300);
            if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
                Page.save(folder + "/printout " + QString::number(++FPrintouts) + ".png");
            viewer.close();
        });
    }
    void ExpectOk(const QString &button = "OK")
    {
        Person.Expect([=](QDialog &dialog) { TTestUser::Press(dialog, button); });
    }
    /// In the list's menu of reports.
    void Preview(const QStringList &captions)
    {
        Person.Expect([=](QDialog &choice) {
            auto *const list = choice.findChild<QListWidget *>();
            for (const QString &caption : captions) {
                list->setCurrentItem(list->findItems(caption, Qt::MatchStartsWith).value(0));
                TTestUser::Key(choice, Qt::Key_Return);
            }
        });
        if (captions.contains("Arkusz spisowy"))
            ExpectOk(); // the first warehouse
        ExpectPreview();
        Command("Podgląd wydruku");
    }
    QString Scanned() const
    {
        const QTemporaryDir folder;
        Page.save(folder.filePath("page.pgm"));
        QProcess scanner;
        scanner.start("zbarimg", {"--quiet", "--nodbus", "--raw", folder.filePath("page.pgm")});
        EXPECT_TRUE(scanner.waitForFinished(-1));
        return QString::fromUtf8(scanner.readAllStandardOutput()).trimmed();
    }
    TShellTowary &OpenRegister()
    {
        Main.MergeChild(AppCenter->Find(siTowary)->NewWindow());
        return TPlaces::Shell<TShellTowary>(siTowary);
    }

    const TTestModules Printing{{&RAutoPresentRep}};
    QString Printed;
    QImage Page;

private:
    static inline int FPrintouts = 0;
};

TEST(PackagingText, TellsWholePacksAndTheRest)
{
    const std::tuple<int, int, int, const char *> cases[] = {
        {25, 1, 12, "2 kart. + 1,00 szt."}, {24, 1, 12, "2 kart."}, {11, 1, 12, "11,00 szt."},
        {4, 2, 3, "2 kart. + 1,00 szt."},   {25, 1, 1, ""},         {25, 0, 12, ""}};
    for (const auto &[quantity, packs, units, text] : cases)
        EXPECT_EQ(PackagingText(quantity, packs, units, "kart.", "szt."), text);
}

TEST_F(TGoodsPrintouts, NewGoodsBeginTheWayTheLastOnesDid)
{
    OpenRegister();
    const auto give = [](const char *statement) {
        TTestServer::Instance().Administer({statement, User->GetUserGUID()});
        static_cast<TIUser60 *>(User)->ReloadRights();
    };
    for (const bool chooses : {true, false}) {
        Person.Expect([chooses](QDialog &wizard) {
            if (chooses)
                TTestUser::Key(wizard, Qt::Key_Down);
            TTestUser::Press(wizard, "Zakończ");
        });
        TTestCard::With(Main, Qt::Key_N, [](TEData &card) { card.close(); });
    }
    give("INSERT INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, 'pominiecie_kreatora_karty_towarowej', 1)");
    Person.Expect([](QDialog &wizard) {
        EXPECT_TRUE(TTestUser::Sees(wizard, "Wybór asortymentu")) << "there he has no choice";
        TTestUser::Press(wizard, "Anuluj");
    });
    TTestUser::TurnTo(Main);
    TTestUser::Key(Main, Qt::Key_N, Qt::ControlModifier);
    give("DELETE FROM uprawnienia WHERE osobaguid = ? AND miejsce = 'pominiecie_kreatora_karty_towarowej'");
    TOvraReg("ETowaryWizard").WriteInteger("Tryb", 0);
}

TEST_F(TGoodsPrintouts, NewGoodsGoFromTheWizardToALabelThatAScannerReads)
{
    TShellTowary &list = OpenRegister();
    Person.Expect([](QDialog &wizard) {
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Type(wizard, "farba");
        TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
        EXPECT_TRUE(TTestUser::Sees(wizard, "Wybór asortymentu")) << "not the first one instead of the paint";
        TTestUser::Type(wizard, "HEA");
        TTestUser::Key(wizard, Qt::Key_Return);
        for (int page = 0; page < 2; ++page)
            TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    TTestCard::With(Main, Qt::Key_N, [](TEData &card) {
        card.findChild<TFormView *>()->GoTo("kod_kreskowy");
        TTestUser::Key(card, Qt::Key_Tab);
        TTestUser::Key(card, Qt::Key_Space);
        TTestCard::Save(card);
    });
    const QString code = Ask({"SELECT Kod_kreskowy FROM TowrNg WHERE GUID = ?", list.KeyValue()});
    ASSERT_NE(code, "");

    Preview({"Wydruk nalepek towarowych", "* dla pozycji bieżącej"});
    EXPECT_TRUE(Printed.contains("Dwuteownik szerokostopowy HEA")) << qPrintable(Printed);
    EXPECT_EQ(Scanned(), code);
    EXPECT_EQ(Ask({"CALL kelt_barcode_search('', ?, '')", code}), list.KeyValueAsString());
    ExpectBooksInOrder();
}

TEST_F(TGoodsPrintouts, ListsAreOfTheTickedGoodsOrElseOfAllInView)
{
    TShellTowary &list = OpenRegister();
    for (const char *const report : {"Arkusz spisowy", "Raport szczegółowy"}) {
        Preview({report});
        EXPECT_TRUE(Printed.contains("BLN-0001") && Printed.contains("FEP-0001")) << report;
    }
    Preview({"Wydruk nalepek towarowych", "* dla pozycji w widoku"});
    EXPECT_EQ(Scanned().split('\n').size(), 24) << "a whole sheet";

    const int all = list.GetDataSet()->RecordCount();
    ASSERT_TRUE(list.Locate("symbol", "FEP-0001"));
    list.CheckCurrent();
    Preview({"Arkusz spisowy"});
    EXPECT_TRUE(!Printed.contains("BLN-0001") && Printed.contains("FEP-0001") && Printed.contains("Magazyn główny"));
    EXPECT_EQ(list.GetDataSet()->RecordCount(), all);
}

TEST_F(TGoodsPrintouts, WhatComesTomorrowIsNotCountedToday)
{
    TShellTowary &list = OpenRegister();
    ASSERT_TRUE(list.Locate("symbol", "FEP-0001"));
    list.CheckCurrent();
    const auto counted = [this] {
        Preview({"Arkusz spisowy"});
        return Printed.section("FEP-0001|", 1).section('|', 0, 2);
    };
    const QString before = counted();
    const QVariant goods = list.KeyValue();
    SqlWork->ExecSQL({"INSERT INTO oppo (GUID, idnoper, idntowr, rodzaj, domagazynu, ilosc, datawplywu) "
                      "VALUES ('tomorrow', 'tomorrow', ?, 4, 1, 777, CURRENT_DATE + INTERVAL 1 DAY)",
                      goods});
    const auto stock = [&](int more) {
        SqlWork->ExecSQL({"UPDATE TowrPo SET ilosc = ilosc + ? WHERE idntowr = ? AND magazyn = 1", more, goods});
    };
    stock(777);
    EXPECT_EQ(counted(), before);
    stock(-777);
    SqlWork->ExecSQL("DELETE FROM oppo WHERE GUID = 'tomorrow'");
}

TEST_F(TGoodsPrintouts, EachScenarioPrintsItsRows)
{
    AddRowsToPrint();
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE t_prn_zmng AS SELECT GUID, 1 AS Checked FROM zmng WHERE GUID = 'order'");
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE t_prn_zlec_katcols AS SELECT 4 AS klucz, 1 AS Checked");
    const struct
    {
        QString Scenario, Key, Text;
        QVariant A = {}, B = {};
    } cases[] = {
        {"TOWR_NALEPKI", "doc", "48,50 zł"},
        {"TOWR_NALEPKI", "doc", "48,50 zł", "GUIDOper"},
        {"TOWR_NALEPKI_ZMNG", "order", "48,50 zł"},
        {"Kelt_CECHY_TOWR", "roll", "RAL 5010"},
        {"STPRN_OP_ARKUSZ_SPISOWY", "doc", "2026-11-30"},
        {"STPRN_ST_ARKUSZ_SPISOWY", "lathe", "Tokarka uniwersalna"},
        {"STPRN_PACZKI", "parcel", "sto dwadzieścia"},
        {"HOD_KSREJBYD", "roll", "PL005"},
        {"STPRN_ST_KARTA_SR_TRW", "lathe", "400,00"},
        {"ST_KARTAST02", "lathe", "820,00"},
        {"ST_NALEPKI", "lathe", "Hala 2"},
        {"ST_NALEPKI_SERYJNIE", "", "Hala 2"},
        {"ST_PRN_LABEL", "lathe", "Hala 2"},
        {"ST_PRN_LABELS", "lathe", "Hala 2"},
        {"CALL_PASKI_PROD", "", "bez smaru"},
        {"CALL_PASKI_PROD", "", "Termin: 22 stycznia 2027"},
        {"PR_CALL_PLANPRODMAG", "plan", "15 stycznia 2027"},
        {"PR_PLANPRODMAG", "plan", " + 1,00 ", 1, "3, 4"},
        {"PR_PLANPRODMAG", "plan", "20.01.2027", 1, "4"},
        {"PR_PLANPRODAKWIZYTOR", Ask("SELECT MIN(GUID) FROM kontrah"), "455,00", QDate::currentDate(), "4"},
        {"CALL_RECEPTURY", "recipe", "BLG-0001"},
    };
    for (const auto &printout : cases) {
        SCOPED_TRACE(qPrintable(printout.Scenario));
        ExpectPreview();
        EXPECT_TRUE(RAutoPresentRep->PresentObject(printout.Scenario, printout.Key, {}, printout.A, printout.B));
        EXPECT_TRUE(Printed.contains(printout.Text)) << qPrintable(Printed);
        EXPECT_LE(Printed.count(" zł|"), 1) << "a label for each position, not for each currency";
    }
    Answer("Brak pozycji spełniających założenia", "OK");
    EXPECT_FALSE(RAutoPresentRep->PresentObject("PR_PLANPRODMAG", "plan", {}, 1, "3"));
}

TEST_F(TGoodsPrintouts, StripsCountAsPrintedOnlyOnceTheyAre)
{
    AddRowsToPrint();
    const auto status = [] { return Ask("SELECT status FROM zmpo WHERE GUID = 'line'"); };
    const auto print = [](const QString &scenario, const QString &params = {}) {
        return RAutoPresentRep->PresentObject(scenario, "order", params);
    };
    const auto takeProposals = [this] { ExpectOk(), ExpectOk(); }; // all categories, today
    takeProposals();
    ExpectPreview();
    EXPECT_TRUE(print("STPRN_PASKI_PROD"));
    EXPECT_EQ(status(), "0");

    const QTemporaryDir folder;
    takeProposals();
    EXPECT_TRUE(print("STPRN_PASKI_PROD", "PrintMode=PDF;ExportFilename=paski;OutputPath=" + folder.path()));
    EXPECT_EQ(status(), "32");

    takeProposals();
    Answer("Nie znaleziono danych", "OK");
    EXPECT_FALSE(print("STPRN_PASKI_PROD"));
    takeProposals();
    ExpectPreview();
    EXPECT_TRUE(print("STPRN_PASKI_PROD_GUID"));
}

TEST_F(TGoodsPrintouts, ACorrectedProductionListChangesOnlyThePaper)
{
    AddRowsToPrint();
    EXPECT_EQ(Ask("CALL fr_kelt_ZP('MODE01', 'order', '', '', '', '', '')"), "line");
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Rolka długa");
        TTestUser::Press(dialog, "Drukuj");
    });
    ExpectPreview();
    EXPECT_TRUE(RAutoPresentRep->PresentObject("PR_LISTAPRODUKCYJNA", "order"));
    EXPECT_TRUE(Printed.contains("|Rolka długa|")) << qPrintable(Printed);
    EXPECT_EQ(Ask("SELECT towrnazwa FROM zmpo WHERE GUID = 'line'"), "Rolka transportowa");
}

TEST_F(TGoodsPrintouts, OpenRemarksOnAPieceAreShownAndPrinted)
{
    AddRowsToPrint();
    EXPECT_TRUE(ShowInstanceAlerts(iaInstance, "no such piece"));
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE temp_terminal AS SELECT 'E1' AS kod_kreskowy");
    for (const TInstanceAlerts kind : {iaInstance, iaTerminal}) {
        Person.Expect([this](QDialog &dialog) {
            ExpectPreview();
            TTestUser::Press(dialog, "Podgląd");
            TTestUser::Press(dialog, "Anuluj");
        });
        EXPECT_FALSE(ShowInstanceAlerts(kind, "piece"));
        EXPECT_TRUE(Printed.contains("Łożysko do wymiany") && !Printed.contains("Załatwione"));
    }
}

} // namespace
