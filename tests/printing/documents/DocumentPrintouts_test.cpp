// Documents of the sample company, from the key to the pages that a customer gets.

#include <QProcess>

#include <QTemporaryDir>

#include "documents/corrections/C_CorrectionSource.h"
#include "documents/corrections/C_KorektaPo.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "printing/documents/C_DocumentVariables.h"
#include "printing/documents/C_PrintedDocument.h"
#include "reports/print/TRAutoPresentRep.h"
#include "support/TTestDocuments.h"

namespace {

class TDocumentPrintouts : public TTestDocuments
{
protected:
    /// The text of the PDF; with TEST_PICTURES set to a folder the file stays there.
    QString Pdf(const QString &document, const QString &name, const QString &scenario = {})
    {
        const QString pictures = qEnvironmentVariable("TEST_PICTURES");
        const QString folder = pictures.isEmpty() ? Folder.path() : pictures;
        EXPECT_TRUE(FAny.PresentObject(
            scenario, document, "PrintMode=PDF;PrintWithNoDialogs=1;ExportFilename=" + name + ";OutputPath=" + folder,
            document.isEmpty() ? "NoDialog" : QVariant()))
            << qPrintable(name);
        const QStringList files = QDir(folder).entryList({name + "*.pdf"});
        if (files.isEmpty())
            return {};
        QProcess reader;
        reader.start("pdftotext", {"-layout", folder + '/' + files.last(), "-"});
        reader.waitForFinished();
        const QString text = QString::fromUtf8(reader.readAllStandardOutput()).simplified();
        EXPECT_FALSE(text.contains("V_")) << "a name that nobody answers\n" << qPrintable(text);
        return text;
    }

    /// As it stands on paper: "12 345,60".
    static QString OnPaper(const TDecimal &amount) { return FormatNumber("#,##0.00", amount).simplified(); }

    QTemporaryDir Folder;

private:
    TRAutoPresentRep FAny;
};

/// Nothing is worked out a second time: what was stored stands on the page.
TEST_F(TDocumentPrintouts, EveryKindHasItsStoredTotals)
{
    const auto documents = SqlWork->OpenQuery(
        "SELECT rodzaj, GUID, IF(brutto = 0, ABS(CKwotaWal), IF(kurs <> 1, BruttoWal, brutto)) AS total, vat FROM opng "
        "WHERE idn IN (SELECT MAX(idn) FROM opng WHERE rodzaj NOT IN (9, 10, 11, 12, 13, 22, 38, 39, 51) GROUP BY "
        "rodzaj) UNION ALL "
        "SELECT rodzaj, GUID, brutto, vat FROM zmng WHERE idn IN (SELECT MAX(idn) FROM zmng WHERE rodzaj <> 73 GROUP "
        "BY rodzaj)");
    EXPECT_GT(documents->RecordCount(), 0);
    for (; !documents->Eof(); documents->Next()) {
        const TDataSet &document = *documents;
        const QString kind = document["rodzaj"]->AsString(), text = Pdf(document["GUID"]->AsString(), "dok" + kind);
        for (const char *const amount : {"total", "vat"})
            EXPECT_TRUE(document[amount]->AsDecimal().IsZero() || text.contains(OnPaper(document[amount]->AsDecimal())))
                << qPrintable(kind + ' ' + amount + '\n' + text);
    }
}

TEST_F(TDocumentPrintouts, WarehouseDocumentsListTheirGoods)
{
    const auto documents =
        SqlWork->OpenQuery("SELECT n.rodzaj, n.GUID, MIN(p.towrsymb) AS symbol FROM opng n JOIN oppo p "
                           "ON p.idnoper = n.GUID WHERE n.idn IN (SELECT MAX(idn) FROM opng "
                           "WHERE rodzaj IN (9, 10, 11, 12, 13, 39, 51) GROUP BY rodzaj) GROUP BY n.GUID");
    EXPECT_GT(documents->RecordCount(), 0);
    for (; !documents->Eof(); documents->Next()) {
        const TDataSet &document = *documents;
        EXPECT_TRUE(Pdf(document["GUID"]->AsString(), "mag" + document["rodzaj"]->AsString())
                        .contains(document["symbol"]->AsString()));
    }
}

TEST_F(TDocumentPrintouts, ACorrectionTellsWhatWasAndWhatIs)
{
    const QString invoice = SqlWork->GetStringValue("SELECT n.GUID FROM opng n WHERE n.rodzaj = 1 AND (SELECT COUNT(*) "
                                                    "FROM oppo p WHERE p.idnoper = n.GUID AND p.ilosc > 1) > 1 "
                                                    "ORDER BY n.idn DESC LIMIT 1");
    for (const char *const field : {"ilosc", "cenanet"}) { // the second one begins where the first has ended
        TCorrectionSource source(invoice);
        TDSprzedaz correction;
        ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
        TINgPoCOMSprzed &document = correction.GetDocObject();
        document.Set("korektatytulem", "pomyłka w zamówieniu");
        TClientDataSet &changes = *document.Changes()->GetDataSet();
        changes.First();
        const TDecimal before = changes[field]->AsDecimal(), now = before - 1;
        const QString untouched = changes.ValueAt(1, changes["towrnazwa"]).toString();
        document.Changes()->Set(field, QVariant::fromValue(now));
        document.Changes()->Post();
        ASSERT_TRUE(document.ApplyChanges());
        const QString text = Pdf(document.GetHeaderGUID(), QString("korekta_") + field);
        EXPECT_TRUE(text.contains("było") && text.contains("pomyłka w zamówieniu") && text.contains("Do zwrotu") &&
                    text.contains("Podatek zmniejszono o kwotę") &&
                    text.contains(OnPaper(document["brutto"]->AsDecimal().Abs())))
            << qPrintable(text);
        EXPECT_FALSE(text.contains(untouched)) << "only what has changed";
        EXPECT_EQ(text.contains("dotychczasowe korekty"), field == QLatin1String("cenanet"));
    }
}

/// Whoever writes a template finds every name, and each one can be asked for.
TEST_F(TDocumentPrintouts, TheReferenceListsTheVariables)
{
    QFile reference(QFileInfo(QCoreApplication::applicationDirPath() + "/database").canonicalFilePath() +
                    "/../printing/documents/VARIABLES.md");
    ASSERT_TRUE(reference.open(QFile::ReadOnly));
    const QString text = QString::fromUtf8(reference.readAll());
    for (const QString &name : DocumentVariables()) {
        EXPECT_TRUE(text.contains('`' + name + '`')) << qPrintable(name);
        QVariant value;
        GetDocumentVariable({}, name, value);
    }
}

TEST_F(TDocumentPrintouts, TheYearlyBookEndsWithTheIncomeTax)
{
    const QString text = Pdf({}, "ksiega", "STZTMGZM_KPIR_ROCZNE");
    EXPECT_TRUE(text.contains("Podatek do zapłaty") && text.contains("Podstawa opodatkowania")) << qPrintable(text);
}

TEST_F(TDocumentPrintouts, AnInvoiceOf120PositionsRunsOverPages)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("AGROŁĘG"), .SourceWarehouse = 1}));
    const QString service = NewGoods("PRZEGLAD");
    SqlWork->ExecSQL(
        {"UPDATE TowrNg SET usluga = 1, Nazwa = 'Przegląd i regulacja bramy przesuwnej' WHERE GUID = ?", service});
    for (int i = 1; i <= 120; ++i)
        sale.AddPosition(service, i, TDecimal(100 + i));
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    const QString text = Pdf(sale.GetDocObject()["GUID"]->AsString(), "dluga");
    EXPECT_TRUE(text.contains("Strona 1 z 4") && text.contains("Strona 4 z 4")) << qPrintable(text.right(3000));
    EXPECT_EQ(text.count("Do zapłaty"), 1);
}

} // namespace
