// Receipts on a printer that records, refuses and dies (tests/libraries/fiskalna.cpp).

#include "printing/fiscal/C_FiscalReceipt.h"

#include <QTemporaryDir>

#include "documents/register/C_Operacje.h"
#include "framework/props/TSetting.h"
#include "platform/data/TSQLDataSet.h"
#include "printing/documents/R_STZTMGPresentRep.h"
#include "support/TTestDocuments.h"
#include "support/TTestPrintServer.h"

namespace {

class TFiscalReceipts : public TTestDocuments
{
protected:
    explicit TFiscalReceipts(const QString &login = "biuro") : TTestDocuments(login)
    {
        qputenv("FISCAL_LOG", Log().toUtf8());
        for (const char *const trouble : {"FISCAL_REFUSES", "FISCAL_DIES"})
            qunsetenv(trouble);
        SettingsRegistry->WriteString("DrukarkaFiskalnaNazwaDLL", "fiskalna.dll", "");
        QSettings().setValue("Kelt2000/Fiskalny/Drukowany", "1");
        QSettings().setValue("Kelt2000/Fiskalny/Port", "/dev/ttyS7");
    }

    /// Once: a program speaks to one print system only.
    static void SetUpPrinters() { static const TTestPrintServer printers; }
    QString Log() const { return Folder.filePath("drukarka.txt"); }
    /// What the printer was told since the last time.
    QString Told() const
    {
        QFile file(Log());
        const QString told = file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
        file.close();
        file.remove();
        return told;
    }

    /// A receipt with three services at their gross prices, each at another rate.
    QString Sell(const QList<TDecimal> &quantities = {3, 1, 2})
    {
        TDSprzedaz sale;
        EXPECT_TRUE(sale.NewDocument({.Kind = dkParagon, .KontrGUID = Contractor("DETAL"), .SourceWarehouse = 1}));
        for (qsizetype i = 0; i < quantities.size(); ++i) {
            const QString service = NewGoods(QString("US\"/%1").arg(i), QList{15, 16, 8}[i % 3]);
            SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
            sale.AddPosition(service, quantities[i], 10);
        }
        EXPECT_TRUE(sale.GetDocObject().ApplyChanges());
        return sale.GetDocObject().GetHeaderGUID();
    }
    static int State(const QString &document)
    {
        return SqlWork->GetIntegerValue({"SELECT paragon_printed FROM opng WHERE GUID = ?", document}, -1);
    }
    void ExpectMessage(const QString &text)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
            dialog.reject();
        });
    }

    QTemporaryDir Folder;
};

TEST_F(TFiscalReceipts, AreRegisteredOnce)
{
    const QString sale = Sell();
    SqlWork->ExecSQL({"UPDATE opng SET datasprzed = '2020-01-01' WHERE GUID = ?", sale});
    ASSERT_TRUE(RSTZTMGPresentRep->PresentObject("STPRN_PARAGON", sale, {}, {}, {}, pmPrint));
    const QString told = Told();
    EXPECT_TRUE(told.startsWith("port /dev/ttyS7\nconnect\nopen 3\nline 1 Towar US0 3 15 ")) << qPrintable(told);
    EXPECT_TRUE(told.contains("\nclose 0bi ") && told.endsWith("\ndisconnect\n")) << qPrintable(told);
    const TDecimal total = SqlWork->GetFloatValue({"SELECT brutto FROM opng WHERE GUID = ?", sale});
    EXPECT_TRUE(told.contains(" " + total.Trimmed().ToString() + "\ndisconnect")) << qPrintable(told);
    EXPECT_EQ(State(sale), 1);
    EXPECT_EQ(SqlWork->GetValue({"SELECT datasprzed FROM opng WHERE GUID = ?", sale}).toDate(), QDate::currentDate());

    ExpectMessage("został już zafiskalizowany");
    EXPECT_FALSE(PrintFiscalReceipt(sale));
    EXPECT_EQ(Told(), "");
}

/// Nobody wants a receipt for a look, but for the paper that comes of it.
TEST_F(TFiscalReceipts, AreRegisteredWhenThePreviewIsPrinted)
{
    SetUpPrinters();
    const QString sale = Sell();
    for (const bool prints : {false, true}) {
        Person.Expect([=](QDialog &preview) {
            if (prints) {
                TTestUser::Key(preview, Qt::Key_P, Qt::ControlModifier);
                EXPECT_EQ(State(sale), 0);
            }
            preview.reject();
        });
        if (prints)
            Person.Expect([](QDialog &options) { TTestUser::Press(options, "Drukuj"); });
        EXPECT_TRUE(RSTZTMGPresentRep->PresentObject("STPRN_PARAGON_I_DOKUMENT", sale, {}, "NoDialog", {}, pmPreview));
        EXPECT_EQ(State(sale), int(prints));
    }
    EXPECT_TRUE(Told().contains("open 3"));
}

struct TForemansReceipts : TFiscalReceipts
{
    TForemansReceipts() : TFiscalReceipts("mistrz") {}
};

TEST_F(TForemansReceipts, AreOnlyLookedAt)
{
    const QString receipt = SqlWork->GetStringValue("SELECT MAX(GUID) FROM opng WHERE rodzaj = 0");
    SqlWork->ExecSQL({"UPDATE opng SET paragon_printed = 0 WHERE GUID = ?", receipt});
    ExpectMessage("Nie masz uprawnień");
    EXPECT_FALSE(PrintFiscalReceipt(receipt));
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(State(receipt), 0);
}

/// Only a receipt that nobody can tell about stays taken, and is not printed again by itself.
TEST_F(TFiscalReceipts, TroubleWithThePrinter)
{
    const QString sale = Sell();
    const struct
    {
        const char *Trouble, *At, *Says;
        int State;
    } cases[] = {{"FISCAL_REFUSES", "connect", "Port nie otwarty", 0},
                 {"FISCAL_REFUSES", "open", "odrzuciła otwarcie paragonu", 0},
                 {"FISCAL_REFUSES", "line", "odrzuciła pozycję 1: Towar US0", 0},
                 {"FISCAL_DIES", "line", "no answer", 0},
                 {"FISCAL_REFUSES", "close", "odrzuciła zamknięcie", 0}};
    for (const auto &trouble : cases) {
        qputenv(trouble.Trouble, trouble.At);
        try {
            PrintFiscalReceipt(sale);
            ADD_FAILURE() << trouble.At;
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains(trouble.Says)) << qPrintable(error.Message());
        }
        qunsetenv(trouble.Trouble);
        EXPECT_EQ(State(sale), trouble.State) << trouble.Trouble << trouble.At;
        const QString told = Told();
        EXPECT_TRUE(told.endsWith("disconnect\n")) << qPrintable(told);
        EXPECT_TRUE(told.contains("cancel")) << qPrintable(told);
    }

    // Whoever stands at the printer sees it.
    const auto dies = [&](const char *answer) {
        qputenv("FISCAL_DIES", "close");
        Person.Expect([=](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "Nie wiadomo, czy paragon został wydrukowany"));
            TTestUser::Press(question, answer);
        });
        if (!qstrcmp(answer, "Anuluj"))
            ExpectMessage("Dokument czeka");
        const bool printed = PrintFiscalReceipt(sale);
        qunsetenv("FISCAL_DIES");
        EXPECT_FALSE(Told().contains("cancel"));
        return printed;
    };
    EXPECT_FALSE(dies("Nie"));
    EXPECT_EQ(State(sale), 0);
    EXPECT_FALSE(dies("Anuluj"));
    EXPECT_EQ(State(sale), 2);
    ExpectMessage("Dokument ten jest używany!");
    EXPECT_FALSE(PrintFiscalReceipt(sale));
    EXPECT_EQ(Told(), "");
    SqlWork->ExecSQL({"UPDATE opng SET paragon_printed = 0 WHERE GUID = ?", sale});
    EXPECT_TRUE(dies("Tak"));
    EXPECT_EQ(State(sale), 1);
}

/// Nobody is asked about the papers of a series, and each sale is registered when they are there.
TEST_F(TFiscalReceipts, AreRegisteredWhenSeveralArePrinted)
{
    SetUpPrinters();
    TShellOperacje list;
    list.Reopen();
    const QStringList sales{Sell(), Sell(), Sell()};
    SqlWork->ExecSQL({"UPDATE opng SET paragon_printed = 2 WHERE GUID = ?", sales[0]}); // nobody knows
    list.Reopen();
    for (const QString &sale : sales) {
        ASSERT_TRUE(list.LocateKey(sale));
        list.CheckCurrent();
    }
    ExpectMessage("Dokument ten jest używany!");
    ExpectMessage("Drukarka fiskalna nie zarejestrowała");
    EXPECT_TRUE(RSTZTMGPresentRep->PresentShellAlt(list, pmPrint));
    EXPECT_EQ(Told().count("open 3"), 2);
    for (const QString &sale : sales)
        EXPECT_EQ(State(sale), sale == sales[0] ? 2 : 1);
}

/// Who gives up the printout wants no receipt.
TEST_F(TFiscalReceipts, AreNotRegisteredWhenThePrintoutIsGivenUp)
{
    SetUpPrinters();
    SettingsRegistry->WriteBool("Zawsze_wymuszaj_pytanie_o_drukarke", true, "Wydruki\\FR");
    const auto restore =
        qScopeGuard([] { SettingsRegistry->WriteBool("Zawsze_wymuszaj_pytanie_o_drukarke", false, "Wydruki\\FR"); });
    const QString sale = Sell();
    Person.Expect([](QDialog &options) { TTestUser::Press(options, "Anuluj"); });
    RSTZTMGPresentRep->PresentObject("STPRN_PARAGON_I_DOKUMENT", sale, {}, "NoDialog", {}, pmPrint);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(State(sale), 0);
}

/// A till knows no returns: such a document is registered by its rates, those of today too.
TEST_F(TFiscalReceipts, ReturnsAreRegisteredByTheirRates)
{
    const QString sale = Sell({5, 1, 2});
    SqlWork->ExecSQL({"UPDATE oppo SET ilosc = -1 WHERE idnoper = ? ORDER BY LP LIMIT 1", sale});
    ASSERT_TRUE(PrintFiscalReceipt(sale));
    const QString told = Told();
    EXPECT_EQ(told.count("Do FV ko?cowej nr "), 3) << qPrintable(told);
    const auto rates = SqlWork->OpenQuery({"SELECT idVat, netto + vat AS total FROM opng_vat WHERE idnoper = ?", sale});
    for (; !rates->Eof(); rates->Next()) {
        const QString total = (*rates)["total"]->AsDecimal().Trimmed().ToString();
        EXPECT_TRUE(told.contains(QString(" 1 %1 %2 %2\n").arg((*rates)["idVat"]->AsString(), total)))
            << qPrintable(told);
    }
}

TEST_F(TFiscalReceipts, TakeEightyLines)
{
    const QString sale = Sell(QList<TDecimal>(81, 1));
    EXPECT_THROW(PrintFiscalReceipt(sale), EError);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(State(sale), 0);
    SqlWork->ExecSQL({"UPDATE oppo SET ilosc = 0 WHERE idnoper = ? ORDER BY LP LIMIT 1", sale});
    EXPECT_TRUE(PrintFiscalReceipt(sale));
    EXPECT_TRUE(Told().contains("open 80\n"));
}

TEST_F(TFiscalReceipts, NeedAPrinterAtThisWorkstation)
{
    const QString sale = Sell();
    SettingsRegistry->WriteString("DrukarkaFiskalnaNazwaDLL", "/tmp/../nieznana.dll", "");
    QSettings().setValue("Kelt2000/Fiskalny/Drukowany", "0");
    ExpectMessage("wyłączono wydruk fiskalny");
    EXPECT_FALSE(PrintFiscalReceipt(sale));
    QSettings().remove("Kelt2000/Fiskalny");
    ExpectMessage("Brak wpisu w rejestrze");
    EXPECT_FALSE(PrintFiscalReceipt(sale));
    EXPECT_EQ(State(sale), 0);
}

} // namespace
