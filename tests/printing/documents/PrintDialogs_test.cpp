// Printouts that ask: how many copies, which contractors, which labels, which driver.

#include <QApplication>
#include <QProcess>
#include <QSpinBox>
#include <QTimer>

#include <QTemporaryDir>

#include "documents/editors/E_Sprzedaz.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TFDBChild.h"
#include "printing/documents/C_InstanceLabels.h"
#include "printing/documents/C_PrintDocument.h"
#include "printing/documents/E_OpngPrint.h"
#include "printing/documents/R_RWPW.h"
#include "printing/documents/R_STZTMGPresentRep.h"
#include "reports/print/TFRCollector.h"
#include "reports/print/TRAutoPresentRep.h"
#include "support/TTestDocuments.h"
#include "support/TTestModules.h"

namespace {

class TPrintDialogs : public TTestDocuments
{
protected:
    TPrintDialogs() { QDir::setCurrent(Folder.path()); }
    ~TPrintDialogs() override { QDir::setCurrent(QCoreApplication::applicationDirPath()); }

    /// Dialogs that are only to be agreed with.
    void Agree(const QStringList &titles)
    {
        for (const QString &title : titles)
            Person.Expect([title](QDialog &dialog) {
                EXPECT_TRUE(TTestUser::Sees(dialog, title) || dialog.windowTitle() == title)
                    << qPrintable(title + " is " + dialog.windowTitle());
                TTestUser::Key(dialog, Qt::Key_Return);
            });
    }

    QString TextOfFiles(const QString &mask)
    {
        QString text;
        for (const QString &file : QDir(Folder.path()).entryList({mask}, QDir::Files, QDir::Name)) {
            QProcess reader;
            reader.start("pdftotext", {"-layout", Folder.filePath(file), "-"});
            reader.waitForFinished();
            text += QString::fromUtf8(reader.readAllStandardOutput()).simplified() + '\n';
            const QString pictures = qEnvironmentVariable("TEST_PICTURES");
            if (!pictures.isEmpty())
                QFile::copy(Folder.filePath(file), pictures + '/' + file);
        }
        return text;
    }

    QTemporaryDir Folder;
    TRAutoPresentRep Any;
};

TEST_F(TPrintDialogs, WhatIsNotTickedHasNoCopies)
{
    TPrintCopies copies{3, 2, true, true};
    Person.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Drukować dokument ?");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditPrintCopies(copies));
    EXPECT_TRUE(copies.Document == 0 && !copies.PrintsDocument && copies.Warehouse == 2 && copies.PrintsWarehouse);

    Person.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Drukować dokument magazynowy ?");
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(EditPrintCopies(copies));
    EXPECT_EQ(copies.Warehouse, 2);
}

TEST_F(TPrintDialogs, EachSectionHasItsCopies)
{
    struct : IReportOwner
    {
        void GetVariable(const QString &, QVariant &) override {}
        void GetReportValue(const QString &, QVariant &) override {}
        QVariant CallScriptFunction(const QString &, const QVariantList &) override { return {}; }
        void CollectorItemEvent(TFRCollectorItem &, TCollectorEvent) override {}
        void DoBeforePrepareReport(TFRCollectorItem &, TReport &) override {}
        QList<TReportDataSet *> ReportDataSets() override { return {}; }
        QStringList ReportFunctions() override { return {}; }
    } owner;
    TFRCollector collector(owner);
    for (const int copies : {1, 2, 0}) {
        TFRCollectorItem item;
        item.Descr = QString("Sekcja %1").arg(copies);
        item.Copies = copies;
        collector.Items.push_back(item);
    }
    Person.Expect([](QDialog &dialog) {
        const auto ticks = dialog.findChildren<QCheckBox *>();
        ASSERT_EQ(ticks.size(), 3);
        ticks[1]->click(); // off
        ticks[2]->click(); // on: one copy, unless another number is typed
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditCollectorCopies(collector));
    EXPECT_EQ(collector.Items[0].Copies, 1);
    EXPECT_EQ(collector.Items[1].Copies, 0);
    EXPECT_EQ(collector.Items[2].Copies, 1);
}

/// Nothing comes out of a printer that was not asked for.
TEST_F(TPrintDialogs, ACancelledChoiceOfCopiesPrintsNothing)
{
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Ustaw drukowanie sekcji ..."));
        TTestUser::Press(dialog, "Anuluj");
    });
    Agree({"Operacja wydruku została anulowana"});
    EXPECT_FALSE(
        Any.PresentObject("", SqlWork->GetValue("SELECT MAX(GUID) FROM opng WHERE rodzaj = 1"), {}, {}, {}, pmPrint));
}

/// Who looks for his next row while he is asked finds it there afterwards.
TEST_F(TPrintDialogs, TheRegisterStandsOnTheDocumentWhosePrintoutIsOffered)
{
    const TTestModules printing{{&RAutoPresentRep, &RSTZTMGPresentRep}};
    const TDocumentPrinter printer;
    auto &documents = TPlaces::Shell<TShellOperacje>(siSprzedaz);
    documents.Reopen();
    documents.First();
    const QString invoice = SqlWork->GetStringValue("SELECT GUID FROM opng WHERE rodzaj = 1 ORDER BY idn DESC LIMIT 1");
    Person.Expect([&](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "Czy chcesz teraz drukować dokument"));
        EXPECT_EQ(documents.KeyValueAsString(), invoice);
        TTestUser::Press(question, "Nie");
    });
    FinishDocument(invoice, dkFaktura, {});
}

/// The customer could not pay it.
TEST_F(TPrintDialogs, AnInvoiceWithoutABankAccountIsPrintedOnlyOnPurpose)
{
    const QVariant invoice =
        SqlWork->GetValue("SELECT MAX(o.GUID) FROM opng o JOIN platnosc p ON p.idn = o.sposobplatn "
                          "WHERE o.rodzaj = 1 AND p.rodzaj = 1 AND o.brutto > 0");
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = nieaktywna + 2");
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Rachunki własne"));
        TTestUser::Press(dialog, "Nie");
    });
    EXPECT_FALSE(Any.PresentObject("", invoice, "OutputPath=" + Folder.path(), {}, {}, pmPDF));
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = nieaktywna - 2");
}

TEST_F(TPrintDialogs, ANoteForEachContractorWhoseDocumentsAreWrong)
{
    TFlatCDSShell documents(
        "SELECT GUID, KontrGUID FROM opng WHERE rodzaj = 5 AND deleted = 0 ORDER BY KontrGUID, idn LIMIT 2");
    documents.KeyFieldName = "GUID";
    documents.Reopen();
    const auto print = [&] {
        return Any.PresentShell("STZTMGZM_NOTA_KOR_CHK", &documents, "PrintMode=PDF;OutputPath=" + Folder.path(), {},
                                {}, pmPDF);
    };
    Agree({"Nie zaznaczono pozycji"});
    EXPECT_FALSE(print());

    documents.CheckAll();
    Agree({"Wybierz kontrahentów, którym ma zostać przygotowany wydruk"});
    const auto type = [&](const char *title, const QString &text) {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_EQ(dialog.windowTitle(), title);
            TTestUser::Type(dialog, text);
            TTestUser::Press(dialog, "OK");
        });
    };
    type("Treść do korekty", "ul. Kolejowa 41");
    type("Treść prawidłowa", "ul. Kolejowa 14");
    type("Proszę podać numer noty korygującej", "7/2026");
    EXPECT_TRUE(print());
    const QString text = TextOfFiles("Nota_*.pdf"),
                  second = SqlWork->GetStringValue({"SELECT nrdokfin FROM opng WHERE GUID = ?", documents.KeyValue()});
    EXPECT_TRUE(text.contains("ul. Kolejowa 41") && text.contains("ul. Kolejowa 14") && text.contains("Nr 7/2026") &&
                text.contains(second))
        << qPrintable(text);
}

TEST_F(TPrintDialogs, OurOwnSalesAreNotMendedByANote)
{
    TFlatCDSShell sales("SELECT GUID, KontrGUID FROM opng WHERE rodzaj = 1 AND deleted = 0 LIMIT 2");
    sales.KeyFieldName = "GUID";
    sales.Reopen();
    sales.CheckAll();
    Agree({"Notę korygującą wystawia się do faktur otrzymanych"});
    EXPECT_FALSE(Any.PresentShell("STZTMGZM_NOTA_KOR_CHK", &sales, {}, {}, {}, pmPDF));
}

TEST_F(TPrintDialogs, LabelsOfPiecesAreCountedWhenTheyAreOut)
{
    const QString goods = NewGoods("WIERTARKA");
    const auto piece = [&](const char *guid, const char *code, int printed) {
        SqlWork->ExecSQL({"INSERT INTO towrng_instancje (GUID, idntowr, opis, kod_kreskowy, printed, zmiana_kodu) "
                          "VALUES (?, ?, 'Wiertarka', ?, ?, 1)",
                          guid, goods, code, printed});
    };
    const auto printed = [] {
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(printed, zmiana_kodu ORDER BY GUID) FROM towrng_instancje "
                                       "WHERE GUID LIKE 'etykieta%'");
    };
    constexpr auto toPictures = TPrintKind(3);
    piece("etykieta-1", "0000000010", 0);
    piece("etykieta-2", "0000000020", 1); // has its label: is offered without a tick
    Agree({"Wybierz pozycje do wydruku"});
    EXPECT_TRUE(PrintInstanceLabels(goods, toPictures, true));
    EXPECT_EQ(printed(), "11,11");

    SqlWork->ExecSQL("UPDATE towrng_instancje SET printed = 0 WHERE GUID = 'etykieta-1'");
    Agree({"Wybierz pozycje do wydruku", "Czy wydruk wszystkich etykiet odbył się poprawnie?"});
    EXPECT_TRUE(PrintInstanceLabels({}, toPictures, false, ilAllChanged));
    EXPECT_EQ(printed(), "12,11");

    piece("etykieta-3", "?", 0);
    Agree({"Wybierz pozycje do wydruku", "nie posiada nadanego kodu kreskowego", "operacja wydruku została anulowana"});
    EXPECT_FALSE(PrintInstanceLabels({}, toPictures, false, ilAllChanged));
    EXPECT_EQ(printed(), "12,11,01");
}

TEST_F(TPrintDialogs, ADriverTakesHisDocumentsOfADay)
{
    const QVariant day = SqlWork->GetValue("SELECT datawystaw FROM opng WHERE rodzaj = 1 ORDER BY idn DESC LIMIT 1");
    SqlWork->ExecSQL({"UPDATE oppo p JOIN opng n ON n.GUID = p.idnoper SET p.kat2 = 1 WHERE n.datawystaw = ?", day});
    // Whoever buys over the counter has no town, and gets no transfer for that.
    SqlWork->ExecSQL({"UPDATE opng SET KontrGUID = ? WHERE rodzaj = 1 AND datawystaw = ?", Contractor("DETAL"), day});
    Person.Expect([&](QDialog &dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Podaj datę");
        TTestUser::Type(dialog, day.toDate().toString("dd.MM.yyyy"));
        TTestUser::Press(dialog, "OK");
    });
    Person.Expect([](QDialog &dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Wybierz kierowcę...");
        TTestUser::Key(dialog, Qt::Key_End, Qt::ControlModifier);
        TTestUser::Press(dialog, "OK");
    });
    Person.Expect([](QDialog &dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Uzupełnianie danych");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(Any.PresentObject("OP_ZEST_DLA_KIEROWCOW", {},
                                  "PrintMode=PDF;ExportFilename=kierowcy;OutputPath=" + Folder.path(), {}, {}, pmPDF));
    const QString text = TextOfFiles("kierowcy*.pdf");
    EXPECT_TRUE(text.contains("Źrebiec") && text.contains("FV/") && !text.contains("Nie mieszczą się") &&
                !text.contains(" MM"))
        << qPrintable(text);
}

TEST_F(TPrintDialogs, AnAgentTakesWhatHisCustomersOrdered)
{
    const QString agent = Contractor("WIELBUD");
    SqlWork->ExecSQL({"UPDATE zmng SET akwizytorGUID = ?, terminrealizacji = CURRENT_DATE, deleted = nrzamw = "
                      "'ZO/00010/2026' WHERE nrzamw IN ('ZO/00009/2026', 'ZO/00010/2026')",
                      agent});
    Agree({"Podaj datę realizacji zamówień"});
    QTimer chooser;
    chooser.callOnTimeout([&] {
        if (auto *const list = qobject_cast<TFDBChild *>(QApplication::activeModalWidget())) {
            chooser.stop();
            TTestUser::TurnTo(*list);
            EXPECT_TRUE(list->Shell()->LocateKey(agent));
            TTestUser::Press(*list, "Wybierz");
        }
    });
    chooser.start(20);
    EXPECT_TRUE(Any.PresentObject("ROZPISKA_AKWIZYTORA", {},
                                  "PrintMode=PDF;ExportFilename=akwizytor;OutputPath=" + Folder.path(), {}, {}, pmPDF));
    const QString text = TextOfFiles("akwizytor*.pdf");
    EXPECT_TRUE(text.contains("BRA-0007") && !text.contains("SLU-0002")) << qPrintable(text);
}

TEST_F(TPrintDialogs, TheStoremansPaperIsShownFirst)
{
    Person.Expect([](QDialog &dialog) { dialog.close(); });
    EXPECT_FALSE(PrintRWPW(SqlWork->GetStringValue("SELECT MAX(GUID) FROM opng WHERE rodzaj = 11"), 2));
}

} // namespace
