#include "framework/export/TDIDBExport.h"

#include "framework/export/ExportFormats.h"

#include <QFileDialog>
#include <QProcess>
#include <QTemporaryDir>
#include <QVariantList>

#include "framework/data/JDB.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestUser.h"

namespace {

/// Stock of two suppliers, in groups.
struct TDIDBExport : testing::Test
{
    TDIDBExport()
    {
        DBScreenApp = &Screen;
        DBExport = &Export;
        CreateDataSetField<TStringField>(&Stock, "nazwa", fkData, {}, "Towar|Nazwa");
        CreateDataSetField<TStringField>(&Stock, "dostawca", fkData, {}, "Dostawca");
        CreateDataSetField<TFMTBCDField>(&Stock, "wartosc", fkData, {}, "Wartość")->SetDisplayFormat("#,##0.00 zł");
        CreateDataSetField<TDateField>(&Stock, "termin", fkData, {}, "Termin");
        CreateDataSetField<TStringField>(&Stock, "GUID")->SetVisible(false);
        Stock.CreateDataSet();
        const QDate day(2026, 12, 24);
        for (const QVariantList &row : {QVariantList{"Rura 1/2\"; ocynk", "STAL", "1234.5", day, "{1}"},
                                        QVariantList{"Farba <biała>", {}, "-7.25", {}, "{2}"},
                                        QVariantList{"Kątownik", "STAL", "10", day, "{3}"}}) {
            Stock.Append();
            Stock.SetFieldValues("nazwa;dostawca;wartosc;termin;GUID", row);
            Stock.Post();
        }
        List.SetDataSource(&Source);
    }
    ~TDIDBExport() override
    {
        DBExport = nullptr;
        DBScreenApp = nullptr;
    }

    QString Written(TExportType type)
    {
        const QString name = Folder.filePath("plik");
        Export.Execute(List.RowsToExport(), type, name);
        QFile file(name);
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        return QString::fromUtf8(file.readAll()).replace(QChar::Nbsp, ' ');
    }

    ::TDefaultDBScreenApplication Screen;
    ::TDIDBExport Export;
    QTemporaryDir Folder;
    TClientDataSet Stock;
    TDataSource Source{nullptr, &Stock};
    TGridList List;
    TTestUser User;
};

TEST_F(TDIDBExport, WritesWhatPeopleSee)
{
    EXPECT_EQ(Written(etCSV), "Towar Nazwa;Dostawca;Wartość;Termin\r\n"
                              "\"Rura 1/2\"\"; ocynk\";STAL;1234,50 zł;24.12.2026\r\n"
                              "Farba <biała>;;-7,25 zł;\r\n"
                              "Kątownik;STAL;10,00 zł;24.12.2026\r\n");
    EXPECT_TRUE(Written(etHTML).contains("<td>Farba &lt;biała&gt;</td><td></td><td class=\"r\">-7,25 zł</td>"));
    List.SetGroups({"dostawca"});
    EXPECT_EQ(Written(etTab).section('\n', 1), "Dostawca: (brak) (1)\t\t\t\r\n"
                                               "Farba <biała>\t\t-7,25 zł\t\r\n"
                                               "Dostawca: STAL (2)\t\t\t\r\n"
                                               "Rura 1/2\"; ocynk\tSTAL\t1234,50 zł\t24.12.2026\r\n"
                                               "Kątownik\tSTAL\t10,00 zł\t24.12.2026\r\n");
    List.Model()->IsChecked = [](int row) { return row == 2; };
    EXPECT_EQ(Written(etText), "Towar Nazwa  Dostawca   Wartość  Termin\r\n"
                               "Kątownik     STAL      10,00 zł  24.12.2026\r\n");

    // Hidden columns stay hidden; what is written can be read again.
    TClientDataSet again;
    again.SetXMLData(Written(etXML));
    EXPECT_EQ(again.RecordCount(), 1);
    EXPECT_FALSE(again.FindField("GUID"));
    EXPECT_EQ(again["wartosc"]->AsDecimal(), 10);
}

TEST_F(TDIDBExport, OlderFormatsKeepDecimalsAndTheirOwnSigns)
{
    Stock.Edit();
    Stock["nazwa"]->SetValue("{ą\\}; \"a\"\nb");
    Stock.Post();
    const QString sylk = Written(etSYLK), dif = Written(etDIF);
    EXPECT_TRUE(sylk.contains("\\};; \"a\" b\"\r\n") && sylk.contains(";X3;K1234.5")) << qPrintable(sylk);
    EXPECT_TRUE(dif.contains("\\}; \"\"a\"\" b\"\r\n") && dif.contains("\r\n0,-7,25")) << qPrintable(dif);
    EXPECT_TRUE(Written(etWord).contains(R"(\{\u261?\\\}; "a"\line b}\cell)"));
    if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty()) // to be opened by hand
        for (const auto &[type, ending] :
             {std::pair(etWord, "doc"), {etRTF, "rtf"}, {etDIF, "dif"}, {etSYLK, "slk"}, {etExcel, "xlsx"}})
            Export.Execute(List.RowsToExport(), type, folder + "/eksport." + ending);
}

TEST_F(TDIDBExport, ACarriageReturnDoesNotEndTheLine)
{
    Stock.Edit();
    Stock["nazwa"]->SetValue("Kątownik\rzimnogięty");
    Stock.Post();
    EXPECT_TRUE(Written(etCSV).contains("\r\n\"Kątownik\rzimnogięty\";STAL"));
    EXPECT_TRUE(Written(etTab).contains("\r\nKątownik zimnogięty\t"));
    EXPECT_TRUE(Written(etText).contains("\r\nKątownik zimnogięty "));
}

TEST_F(TDIDBExport, SheetsKeepNumbersAndDates)
{
    List.SetGroups({"dostawca"});
    const QString name = Folder.filePath("stan.xlsx");
    Export.Execute(List.RowsToExport(), etExcel, name);
    QProcess unzip;
    unzip.start("python3", {"-c",
                            "import sys,zipfile;z=zipfile.ZipFile(sys.argv[1]);"
                            "sys.stdout.buffer.write(z.read('xl/worksheets/sheet1.xml')+z.read('xl/styles.xml'))",
                            name});
    ASSERT_TRUE(unzip.waitForFinished());
    const QString sheet = QString::fromUtf8(unzip.readAllStandardOutput());
    EXPECT_TRUE(sheet.contains("<v>1234.5</v>"));
    EXPECT_TRUE(sheet.contains("<v>46380</v>")) << "24 December 2026 as sheets count days";
    EXPECT_TRUE(sheet.contains("yyyy-mm-dd"));
    EXPECT_TRUE(sheet.contains("<t>pusta</t>"));
    EXPECT_EQ(sheet.count("outlineLevel=\"1\""), 3) << "rows below their headings";
    EXPECT_TRUE(sheet.contains("<t>Dostawca: STAL (2)</t>"));
    Stock["wartosc"]->SetDisplayFormat("*MY*");
    EXPECT_TRUE(HasOwnText(*Stock["wartosc"])) << "202612 is a month";
}

TEST_F(TDIDBExport, AsksForFormatAndFile)
{
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Press(dialog, "OK");
    });
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Nie"); });
    User.Expect([&](QDialog &dialog) {
        auto &files = dynamic_cast<QFileDialog &>(dialog);
        EXPECT_TRUE(files.selectedFiles().value(0).contains("Podglad_"));
        files.findChild<QLineEdit *>()->setText(Folder.filePath("lista.html"));
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    List.ExecuteGUI(gtExport);
    EXPECT_TRUE(QFile::exists(Folder.filePath("lista.html")));
    EXPECT_THROW(Export.Execute(List.RowsToExport(), etHTML, "/nie/ma/lista.html"), EError);
}

TEST_F(TDIDBExport, TheClipboardGetsTheSameTable)
{
    List.Model()->IsChecked = [](int row) { return row == 2; };
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_End);
        TTestUser::Press(dialog, "OK");
    });
    List.ExecuteGUI(gtExport);
    EXPECT_EQ(QGuiApplication::clipboard()->text().replace(QChar::Nbsp, ' '), Written(etTab));
}

} // namespace
