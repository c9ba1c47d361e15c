#include "reports/print/PrintObject.h"

#include "TPresentTest.h"
#include "framework/props/TDRegOvra.h"
#include "reports/print/TPresentAgent.h"

namespace {

/// Prints invoices, and tells what it has heard.
struct TInvoicePresenter : TRPresentRepPersist
{
    bool OpenPresentData() override
    {
        ExternalShell.TableName = "opng";
        return true;
    }
    void CollectorItemEvent(TFRCollectorItem &item, TCollectorEvent event) override
    {
        Heard += QString::number(event);
        if (Keeps)
            SetBindObject(item.AddToDoc = true);
        if (event == ceAfterOutput && CurrentPrintObject)
            Heard += '(' + CurrentPrintObject->GetKeyValue() + ')';
    }
    void GetVariable(const QString &name, QVariant &value) override
    {
        if (name == "V_Co")
            value = GetObjectKeyText() + '/' + SecondKey.toString() + '/' + TextArgument;
    }

    QString Heard;
    bool Keeps = false;
};

struct TStore : IPrintStore
{
    TStore() { PrintStore = this; }
    ~TStore() override { PrintStore = nullptr; }

    void AttachFiles(const IDBExtRecord &record, const QStringList &files) override
    {
        Note("attach", record, files[0]);
    }
    void StorePrintedPdf(const IDBExtRecord &record, const QByteArray &pdf, const QString &fileName,
                         const QString &) override
    {
        EXPECT_TRUE(pdf.startsWith("%PDF"));
        Note("store", record, fileName);
    }
    bool SendServerMail(const IDBExtRecord &record, const QStringList &files) override
    {
        Note("mail " + record.GetExtraText(), record, files[0]);
        return true;
    }
    void Note(const QString &what, const IDBExtRecord &record, const QString &file)
    {
        Got += QStringList{what, record.GetTableName(), record.GetKeyValue(), QFileInfo(file).fileName()}.join(' ');
    }

    QStringList Got;
};

struct PrintObject : TPresentTest
{
    QString Into(const char *mode) const
    {
        return QString("PrintMode=%1;ExportFilename=wydruk;OutputPath=%2").arg(mode, Folder.path());
    }
    TInvoicePresenter Invoices;
};

TEST_F(PrintObject, APrintoutKnowsOnlyItsOwnRequest)
{
    AddSection("proba1.fr3", "[V_Co]");
    const auto shows = [&](const char *text) {
        QFile file(Folder.filePath("wydruk_1.html"));
        return file.open(QFile::ReadOnly) && file.readAll().contains(text);
    };
    EXPECT_TRUE(Invoices.PresentText("PROBA", "tekst", Into("HTML")) && shows(">//tekst<"));
    EXPECT_TRUE(Invoices.PresentKey("PROBA", 7, Into("HTML")) && shows(">/7/<"));
    EXPECT_EQ(Print("PROBA", "FV1", &Invoices).section(' ', -1), "FV1//");
}

TEST_F(PrintObject, ThePresenterHearsOfEveryStep)
{
    AddSection("proba1.fr3", "a");
    EXPECT_TRUE(Invoices.PresentObject("PROBA", "FV1", Into("PDF")));
    EXPECT_EQ(std::exchange(Invoices.Heard, {}), "021345");
    EXPECT_EQ(Invoices.GetPresentState(), TRPresentRepPersist::psExported);

    TTestUser user;
    user.Expect([](QDialog &preview) { preview.reject(); });
    EXPECT_TRUE(Invoices.PresentObject("PROBA", "FV1"));
    EXPECT_EQ(std::exchange(Invoices.Heard, {}), "021345");
    EXPECT_EQ(Invoices.GetPresentState(), TRPresentRepPersist::psPrepared);

    EXPECT_THROW(Invoices.PresentObject("PROBA", "FV1", {}, {}, {}, pmToDB), EError) << "there is no store";
    EXPECT_EQ(Invoices.Heard, "02134");
    EXPECT_FALSE(CurrentPrintObject);
}

TEST_F(PrintObject, PrintoutsThatWaitedAreKeptWithTheirOwnRecords)
{
    AddSection("proba1.fr3", "a");
    TStore store;
    Invoices.Keeps = true;
    for (const char *const key : {"FV1", "FV2"})
        EXPECT_TRUE(Invoices.PresentObject("PROBA", key, "OnlyPrepare=1;" + Into("PDF")));
    EXPECT_TRUE(PresentAgent.OutputAll(pmPDF, true));
    EXPECT_EQ(Invoices.Heard, "0213021345(FV1)45(FV2)");
    EXPECT_EQ(store.Got, QStringList({"attach opng FV1 wydruk_p1.pdf", "attach opng FV2 wydruk_p1.pdf"}));
}

TEST_F(PrintObject, GoesToTheStoreOrByTheServersMail)
{
    AddSection("proba1.fr3", "a");
    TStore store;
    EXPECT_TRUE(Invoices.PresentObject("PROBA", "FV1", {}, {}, {}, pmToDB));
    SettingsRegistry->WriteBool("SerwerMailSender", true);
    Invoices.SetExternalShellText("jan@example.com");
    EXPECT_TRUE(Invoices.SendByMail("PROBA", "FV2"));
    SettingsRegistry->WriteBool("SerwerMailSender", false);
    EXPECT_EQ(store.Got, QStringList({"store opng FV1 Plik_p1.pdf", "mail jan@example.com opng FV2 Dokument_p1.pdf"}));
}

} // namespace
