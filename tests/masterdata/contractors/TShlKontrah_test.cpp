#include "masterdata/contractors/C_Kontrahent.h"

#include <QTemporaryDir>
#include <QtTest/QTest>

#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/ProfileDialogs.h"
#include "framework/forms/TextFiles.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/TDRegOvra.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/contractors/C_OrderProgram.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/contractors/FR_OLAP_simple.h"
#include "masterdata/contractors/F_DBCKontrahent.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TSqlResult.h"
#include "platform/reports/TReportPreview.h"
#include "printing/contractors/R_Kontrahent.h"
#include "support/TTestBooks.h"
#include "support/TTestDesktop.h"
#include "support/TTestRegister.h"

namespace {

/// A clerk in front of the register.
class TContractors : public TTestRegister
{
protected:
    TContractors() : TTestRegister("biuro") { Main.MergeChild(Window); }

    static QString Key(int number) { return QString("{20000000-0000-4000-8000-%1}").arg(number, 12, 10, QChar('0')); }

    void Tick(const QStringList &symbols)
    {
        for (const QString &symbol : symbols) {
            ASSERT_TRUE(List.Locate("Symbol", symbol));
            List.CheckCurrent();
        }
    }
    /// As one text; for the contractor with that key, or for the list.
    QString Print(const QString &scenario, const QVariant &key = {})
    {
        const QTemporaryDir folder;
        const QString params = "PrintMode=HTML;ExportFilename=wydruk;OutputPath=" + folder.path();
        if (key.isValid())
            RKontrahentPresentRep->PresentObject(scenario, key, params, "NoDialog");
        else
            RKontrahentPresentRep->PresentShell(scenario, &List, params, "NoDialog");
        QString text;
        for (const QFileInfo &file : QDir(folder.path()).entryInfoList({"*.html"}))
            text += ReadTextFile(file.filePath()).remove(QRegularExpression("<style[^\\0]*?</style>|<[^>]*>"));
        return text.simplified();
    }

    TShlKontrah &List = TPlaces::Shell<TShlKontrah>(siKontrahent);
    TFDBCKontrahent *const Window = new TFDBCKontrahent(List);
};

TEST_F(TContractors, OneOfAnotherGroupIsSeenNowhere)
{
    const auto places = [&] {
        QStringList found;
        TShlKontrahDisct chooser;
        TShlKontrahMailing mailing(List);
        for (TClientDataSetBrowseShell *const shell :
             std::initializer_list<TClientDataSetBrowseShell *>{&List, &chooser, &mailing}) {
            shell->Reopen();
            if (shell->Locate("Symbol", "MOSTBUD"))
                found += shell->metaObject()->className();
        }
        const TLookupList lookup = Lookups::Contractors();
        lookup.Search("mostbud");
        if (!lookup.DataSet->IsEmpty())
            found += "lookup";
        if (!Ask("CALL kontr_search('', 'północ biuro@most 542-841', '', '')").isEmpty())
            found += "search";
        if (Print("ObiektyWgKierownikow").contains("MOSTBUD"))
            found += "printout";
        return found.join(u' ');
    };
    EXPECT_EQ(places(), "TShlKontrah TShlKontrahDisct TShlKontrahMailing lookup search printout");
    SqlWork->ExecSQL("UPDATE kontrah SET ugrpGUID = 'KIEROWCY' WHERE Symbol = 'MOSTBUD'");
    List.Close();
    EXPECT_EQ(places(), "");
    Answer("grupy dostępu", "OK");
    EXPECT_EQ(Print("KontrahPresent_KUWH", Key(10)), "");
    Answer("grupy dostępu", "OK");
    EXPECT_FALSE(DBPlacesKontrahent()->ModifyItem(Key(10), omEdit));
}

TEST_F(TContractors, ColumnsOfOtherTablesAreReadOnceTheyAreShown)
{
    EXPECT_FALSE(List.FindField("passwd"));
    ASSERT_TRUE(List.Locate("Symbol", "SPORTHAL"));
    for (TField *const field : List.GetDataSet()->Fields())
        field->SetVisible(true);
    EXPECT_TRUE(QTest::qWaitFor([&] { return List["PlatnikSymbol"]->AsString() == "WIELBUD"; }, 20000));
    EXPECT_EQ(List["konta_bankowe"]->AsString(), "33999000120108831766004320");
    EXPECT_TRUE(List["konta_bankowe"]->Visible());
    Window->grab();
}

TEST_F(TContractors, FiltersOnOtherTablesAlsoLeadTheMailing)
{
    SqlWork->ExecSQL(
        {"INSERT INTO kontrah_branze (kontrGUID, treenode) VALUES (?, '*|Hale'), (?, '*|Mosty')", Key(2), Key(2)});
    const int all = List.GetDataSet()->RecordCount();
    for (const auto &filter : List.GetFilters()->Filters)
        if (filter->DisplayLabel == "Branża...") {
            filter->Active = true;
            filter->ValueDown = "Hale";
            List.Reopen();
            EXPECT_EQ(List.ShownKeys(), QVariantList{Key(2)});
            TShlKontrahMailing mailing(List);
            mailing.Reopen();
            EXPECT_EQ(mailing["adres"]->AsString(), "biuro@halmet.example");
            filter->Neg = true;
            List.Reopen();
        }
    EXPECT_EQ(List.GetDataSet()->RecordCount(), all - 1);
}

TEST_F(TContractors, ChangesManyAtOnce)
{
    Answer("Brak zaznaczonych pozycji.", "OK");
    Command("Zmiana osoby odpowiedzialnej dla zaznaczonych");

    ASSERT_TRUE(List.Locate("Symbol", "GMINA"));
    Answer("", "OK");
    Answer("Pomyślnie ustawiono wartość dla 1 ", "OK");
    Command("Zmiana daty nast. kontaktu dla zaznaczonych");
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(Symbol) FROM kontrah WHERE nast_kontakt = CURRENT_DATE"), "GMINA");

    Tick({"BIURKO", "GAZTECH"});
    Answer("Pozycja 1 z 2", "OK");
    Answer("Pomyślnie ustawiono wartość dla 2 ", "OK");
    Command("Zmiana akwizytora dla zaznaczonych");
    EXPECT_EQ(List["AkwizytorSymb"]->AsString(), "WSCHÓD-H");
    EXPECT_EQ(List.MarkedKeys().size(), 2);
    EXPECT_EQ(Ask("SELECT COUNT(*) FROM log WHERE info LIKE 'Ustawienie hurtowe: akwizytor%'"), "2");

    Answer("", "Wybierz");
    Answer("tylko dla zaznaczonych", "Tak");
    Answer("Pomyślnie ustawiono wartość dla 2 kontrahentów", "OK");
    Command("Przypisz klasyfikację kontrahenta w widoku");
    EXPECT_EQ(Ask("SELECT TreeNode FROM kontrah WHERE Symbol = 'BIURKO'"), "Wszystkie|Spawalnictwo");

    SqlWork->ExecSQL("INSERT INTO katcols (typ, colnr, klucz, valuex) VALUES (0, 1, 77, 'Kluczowi')");
    SqlWork->ExecSQL("REPLACE INTO slowniki_pierwotne_def (GUID, Typ, ColNr, Nazwa, IsCatCol) "
                     "VALUES ('A_SEGMENT', 0, 0, 'Segment', 1)");
    DSlownPierw->NotifyChanged();
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Kluczowi");
        TTestUser::Press(dialog, "OK");
    });
    Answer("tylko dla zaznaczonych", "Nie");
    Answer("Pomyślnie ustawiono", "OK");
    Command("Przypisz katcol w widoku");
    EXPECT_EQ(Ask("SELECT COUNT(*) FROM kontrah WHERE katcol0 = 77").toInt(), List.GetDataSet()->RecordCount());
}

TEST_F(TContractors, AMergeLeavesNoReferenceBehindOrChangesNothing)
{
    const QString from = Key(54), to = Key(5);
    SqlWork->ExecSQL({"INSERT INTO kontrah_branze (kontrGUID, treenode, procent) VALUES (?, 'a', 60), (?, 'b', 40), "
                      "(?, 'a', 70)",
                      from, from, to});
    SqlWork->ExecSQL({"INSERT INTO kontrah_self_links (kontrGUID_A, kontrGUID_B) VALUES (?, ?)", from, to});
    SqlWork->ExecSQL({"INSERT INTO notatnik_zwrotow (KontrGUID, Ilosc) VALUES (?, 2), (?, 3)", from, to});
    SqlWork->ExecSQL({"INSERT INTO opng (GUID, rodzaj, KontrGUID, platnikGUID, kontridn) "
                      "SELECT 'FV', 1, GUID, GUID, idn FROM kontrah WHERE GUID = ?",
                      from});
    const auto uses = [&] {
        return SqlWork->GetConnection()
            ->Select({"CALL _Record_Uses('kontrah', ?, '')", "GUID = '" + from + "'"})
            ->RowCount();
    };
    const auto merge = [&](const QString &target, bool commit) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL kelt_kontrah_tools('SCAL.guid', ?, ?, '', '', '', '')", from, target});
        if (commit)
            save.Commit();
        return Ask("SELECT @result");
    };
    const auto before = uses();
    EXPECT_NE(merge(from, true), "");
    EXPECT_NE(merge("nikt", true), "");
    EXPECT_EQ(merge(to, false), "");
    EXPECT_EQ(uses(), before);

    EXPECT_EQ(merge(to, true), "");
    EXPECT_EQ(uses(), 1) << "in the recycle bin he pays for himself";
    EXPECT_EQ(Ask({"SELECT COUNT(*) FROM kontrah WHERE AkwizytorGUID = ?", from}), "0");
    EXPECT_EQ(Ask({"SELECT GROUP_CONCAT(treenode, ROUND(procent) ORDER BY treenode) FROM kontrah_branze "
                   "WHERE kontrGUID = ?",
                   to}),
              "a70,b0");
    EXPECT_EQ(
        Ask({"SELECT CONCAT(akwizytor, ' ', (SELECT ROUND(Ilosc) FROM notatnik_zwrotow WHERE KontrGUID = K.GUID), "
             "' ', (SELECT COUNT(*) FROM geo_int_adr_link WHERE objGUID = K.GUID AND AdrTyp LIKE '%F%'), ' ', "
             "(SELECT COUNT(*) FROM kontrah_self_links WHERE kontrGUID_A = kontrGUID_B)) FROM kontrah K WHERE GUID = ?",
             to}),
        "1 5 1 0");
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = 'FV'");
    ExpectBooksInOrder();
}

TEST_F(TContractors, FindsOneByWordsByPatternAndByHisDocument)
{
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "białystok  drew");
        TTestUser::Key(dialog, Qt::Key_Return);
        TTestUser::TakePicture(dialog);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    TTestUser::Key(Main, Qt::Key_F, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(List["Symbol"]->AsString(), "DOMDREW");

    const auto type = [&](const QString &text) {
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Type(dialog, text);
            TTestUser::Press(dialog, "OK");
        });
        Answer("Pozycja 1 z 1", "OK");
    };
    QVariant key;
    type("895-938-27-37");
    EXPECT_TRUE(DBPlacesKontrahent()->FindByPattern(key));
    EXPECT_EQ(key, Key(2));

    SqlWork->ExecSQL(
        {"INSERT INTO opng (GUID, rodzaj, KontrGUID, platnikGUID) VALUES ('WZ', 10, ?, ?)", Key(21), Key(1)});
    SqlWork->ExecSQL("INSERT INTO PaczkiNg (GUID, IdnOper, nrlistu) VALUES ('1', 'WZ', 'L-771'), ('2', 'WZ', 'L-772')");
    type("L-77");
    EXPECT_TRUE(DBPlacesKontrahent()->FindByDocumentNumber({}, key));
    EXPECT_EQ(key, Key(21));
    SqlWork->ExecSQL("DELETE FROM PaczkiNg");
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = 'WZ'");
}

TEST_F(TContractors, ThePlaceTellsDocumentsAboutOne)
{
    TDBPlacesKontrahent &place = *DBPlacesKontrahent();
    SqlWork->ExecSQL({"INSERT INTO crm_contact_log (GUID, KontrGUID, TimeContact) VALUES ('T', ?, NOW())", Key(21)});
    SqlWork->ExecSQL({"CALL kelt_kontrahInfos('UaktualnijOstatniKontakt', ?, '', '')", Key(21)});
    EXPECT_EQ(Ask({"SELECT ostkontakt = CURRENT_DATE FROM kontrah WHERE GUID = ?", Key(21)}), "1");
    place.ShowRemarks(Key(21));
    SqlWork->ExecSQL({"UPDATE kontrah SET uwagi = 'Płaci późno' WHERE GUID = ?", Key(1)});
    Answer("Uwagi płatnika: \nPłaci późno", "OK");
    place.ShowRemarks(Key(21));
}

TEST_F(TContractors, PrintsThoseTickedAndTheTermsOfOne)
{
    Answer("Brak zaznaczonych kontrahentów", "OK");
    EXPECT_EQ(Print("KONTR_NALEPKI"), "");
    Tick({"HALMET", "WIELBUD"});
    for (const char *const scenario : {"KONTR_NALEPKI", "PRN_KLATKI", "PRN_KONTRAHKONTAKT"}) {
        const QString text = Print(scenario);
        EXPECT_TRUE(text.contains("Halmet") && text.contains("Wielbud") && !text.contains("Tartak")) << scenario;
    }
    EXPECT_NE(Print("KONTR_OSWIADCZENIE"), "") << "as menus of the company's own ask for it";
    Tick({"DETAL", "FJELLBYGG"});
    Answer("Nalepek nie dostaną, bo nie mają adresu:\nKlient detaliczny", "OK");
    const QString abroad = Print("KONTR_NALEPKI");
    EXPECT_TRUE(abroad.contains("NORWEGIA") && !abroad.contains("Klient")) << qPrintable(abroad);
    EXPECT_TRUE(Print("PRN_KONTRAHKONTAKT").contains(QRegularExpression("biuro@halmet.*Wielbud.*biuro@wielbud")));

    const QString usual = Print("KontrahPresent_KUWH", Key(1));
    for (const char *const text : {"Brzezina", "Kolejowa 14", "5543350037", "biuro@wielbud.example",
                                   "28 9990 0126 0576 2641 4305 6892", "Rabaty"})
        EXPECT_TRUE(usual.contains(text)) << text;
    EXPECT_FALSE(usual.contains("V_") || usual.contains("Osoby do kontaktu")) << qPrintable(usual);

    const auto agreement = SqlWork->OpenClientDataSet("SELECT 'KU/7' AS Nr_KUWH, 'weksel' AS Zabezpieczenia");
    SqlWork->ExecSQL({"INSERT INTO dokumenty (GUID, Tabela, Klucz, typ, dokument) VALUES ('KU', 'kontrah', ?, 2, ?)",
                      Key(1), agreement->Data()});
    SettingsRegistry->WriteMemo("Nazwy bankow dostawcy na KUWH", "Bank A", "Karta uzgodnien");
    SettingsRegistry->WriteMemo("Nazwy rachunkow dostawcy na KUWH", "11 222\r\n33 444", "Karta uzgodnien");
    const QString agreed = Print("KontrahPresent_KUWH", Key(1));
    for (const char *const text : {"KU/7", "weksel", "Bank A", "33 444"})
        EXPECT_TRUE(agreed.contains(text)) << text;

    SqlWork->ExecSQL({"UPDATE kontakty SET typ_medium = 2 WHERE kontrGUID = ?", Key(30)});
    Answer("nie ma telefonu", "OK");
    EXPECT_EQ(Print("KontrahPresent_KUWH", Key(30)), "");
}

TEST_F(TContractors, MailGoesToTheAddressForInvoicesFirst)
{
    SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, kontrGUID, typ_medium, adres, opis) "
                      "VALUES ('EF', ?, 3, 'faktury@sady.example', 'eFaktura')",
                      Key(7)});
    QStringList addresses{"szef@brzezina.example"};
    Person.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(TDBPlacesKontrahent::ChooseEmailRecipients(addresses, Key(7)));
    Answer("", "OK");
    Answer("Nie wybrano z listy", "OK");
    EXPECT_FALSE(TDBPlacesKontrahent::ChooseEmailRecipients(addresses, Key(7)));
    EXPECT_EQ(addresses.join(u' '), "szef@brzezina.example faktury@sady.example");
}

TEST_F(TContractors, ASerialMailGoesToTheAddressesTicked)
{
    TTestDesktop desktop;
    QString address, contractor;
    Person.Expect([&](QDialog &choice) {
        TPersistentDataSetShell &rows = *choice.findChild<TFGridList *>()->Shell();
        address = rows["adres"]->AsString();
        contractor = rows["GUID"]->AsString();
        rows.CheckCurrent();
        TTestUser::Key(choice, Qt::Key_Return);
    });
    Command("Seryjna poczta elektroniczna");
    EXPECT_EQ(desktop.Opened, QStringList{"mailto:?bcc=" + address + "&Subject=&Body="});
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(GUID) FROM kontrah WHERE uwagi LIKE '%Wysłano e-mail%'"), contractor);

    Tick({"DOMDREW", "TARTAK"});
    Person.Expect([&](QDialog &choice) {
        TPersistentDataSetShell &rows = *choice.findChild<TFGridList *>()->Shell();
        EXPECT_EQ(rows.CheckedRows().value(0, -1), 0) << "where he sees it";
        TTestUser::Key(choice, Qt::Key_Return);
    });
    Command("Seryjna poczta elektroniczna");
    EXPECT_TRUE(desktop.Opened.last().contains("domdrew") && desktop.Opened.last().contains("tartak"))
        << desktop.Opened.last().toStdString();
}

TEST_F(TContractors, ANumberIsDialledWithoutItsExtension)
{
    TTestDesktop desktop;
    SqlWork->ExecSQL({"INSERT INTO kontakty (GUID, kontrGUID, typ_medium, adres, priorytet) "
                      "VALUES ('TW', ?, 0, '+48581234567w12', 99)",
                      Key(7)});
    Person.Expect([](QDialog &numbers) { TTestUser::Key(numbers, Qt::Key_Return); });
    EXPECT_TRUE(ChooseAndDialContact(Key(7)));
    EXPECT_EQ(desktop.Opened, QStringList{"tel:581234567"});
}

TEST_F(TContractors, LettersToThoseTickedStandInOnePreview)
{
    Tick({"DOMDREW", "TARTAK"});
    Person.Expect([](QDialog &preview) {
        TReportPreview &pages = *preview.findChild<TReportPreview *>();
        EXPECT_TRUE(pages.Find("7257492318"));
        EXPECT_TRUE(pages.Find("5835055322"));
        preview.close();
    });
    EXPECT_TRUE(RKontrahentPresentRep->PresentShell("KONTRAH_SERYJNY", &List));
}

TEST_F(TContractors, HerListBeginsUnfilteredIfSheSoPrefers)
{
    TProfileDialogs dialogs;
    TFilterItem &suppliers = *List.GetFilters()->Filters.FindByField("dostawca");
    suppliers.Active = true;
    List.SaveCurrentFilters();
    Person.Expect([](QDialog &preferences) {
        preferences.findChild<QCheckBox *>()->click();
        TTestUser::Press(preferences, "OK");
    });
    Command("Upodobania...");
    suppliers.Active = false;

    TDBPlacesKontrahent nextDay(
        {.SysId = 999001, .Right = "kontrah|poziom", .List = ListOf<TFDBCKontrahent, TShlKontrah>()});
    EXPECT_FALSE(nextDay.GetShell()->GetFilters()->Filters.FindByField("dostawca")->Active);
    List.SaveCurrentFilters();
}

TEST_F(TContractors, TheOrderProgramGetsItsFile)
{
    const QTemporaryDir folder;
    WriteOrderProgramSettings(Key(3), folder.filePath("a.ini"));
    EXPECT_TRUE(ReadTextFile(folder.filePath("a.ini")).contains("kontrNazwa=Przedsiębiorstwo Budowlane Dąb-Bud"));
    EXPECT_THROW(WriteOrderProgramSettings(Key(4), folder.filePath("brak/a.ini")), EError);
    EXPECT_EQ(Ask("SELECT GROUP_CONCAT(GUID) FROM kontrah WHERE passwd <> ''"), Key(3));
}

TEST_F(TContractors, AnalysesFollowTheContractor)
{
    SqlWork->ExecSQL(
        {"INSERT INTO opng (GUID, rodzaj, KontrGUID, datawystaw, netto, netto_bez_zaliczki) VALUES ('A', 1, ?, NOW(), "
         "-1234.5, -1234.5)",
         Key(54)});
    for (const char *const function : {"K_OBROTY", "K_NALEZNOSCI", "K_ZAMOWIENIE"})
        TFROLAP_simple(function).SetKeyValue(Key(54));
    TFROLAP_simple turnover("K_OBROTY");
    turnover.SetKeyValue(Key(54));
    const TDataSet &rows = *turnover.findChild<TGridList *>()->DataSet();
    EXPECT_EQ(rows["Netto"]->DisplayText().simplified(), "-1 234,50");
    EXPECT_EQ(rows["Brutto"]->DisplayText().trimmed(), "");
    TTestUser::TakePicture(turnover);
    turnover.SetKeyValue(Key(55));
    EXPECT_TRUE(rows.IsEmpty());
    TFROLAP_simple debts("K_NALEZNOSCI"); // of whom another pays for
    debts.SetKeyValue(Ask("SELECT GUID FROM kontrah WHERE Symbol = 'SPORTHAL'"));
    EXPECT_FALSE(debts.findChild<TGridList *>()->DataSet()->IsEmpty());
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID = 'A'");
}

} // namespace
