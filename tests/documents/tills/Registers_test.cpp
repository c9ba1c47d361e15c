#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QTemporaryDir>

#include "documents/tills/C_ImportFromKasa.h"
#include "documents/tills/C_KasaCombo.h"
#include "documents/tills/C_KasaLSH.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/TDRegOvra.h"
#include "framework/props/TrustedPrograms.h"
#include "masterdata/devices/C_DeviceFiles.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"

namespace {

QString Fault(const std::function<void()> &work)
{
    try {
        work();
    } catch (const EError &fault) {
        return fault.Message();
    }
    return "none";
}

/// The makers' programs are scripts here. What a register has counted lies in the file "liczniki".
class TCashRegister : public TTestDocuments
{
protected:
    TCashRegister()
    {
        SettingsRegistry->WriteString("Systemowy Katalog Kasy Fiskalnej", Folder.filePath("LSH457.EXE"), "Kasa");
        SettingsRegistry->WriteString("KatalogKasyFiskalnejPosNetCombo", Folder.path(), "Kasa");
        TrustProgram(Folder.filePath("LSH457.EXE"));
        TrustProgram(Folder.filePath("bin/sk_d.exe"));
        Write("LSH457.EXE", R"(#!/bin/sh
echo "$*" >> wywolania
case "$*" in
    */XU*) cp liczniki SPRZEDAZ.TXT ;;
    */XJ*) [ -f pada ] && kill -9 $$
           : > liczniki
           [ -f milczy ] && printf '1001\r\n' > LSH457.ERR ;;
esac
exit 0
)");
    }

    void Write(const char *name, const QByteArray &text) const
    {
        QFile file(Folder.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
        file.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    QString Read(const char *name) const
    {
        QFile file(Folder.filePath(name));
        return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
    }

    void Answer(const QString &text, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << qPrintable(text);
            TTestUser::Press(dialog, button);
        });
    }
    static void Choose(TShellImportFromKasa &kasa, int family = 0)
    {
        SqlWork->ExecSQL({"UPDATE kasyfiskalne SET typ_interfejsu = ?", family});
        const TTestClerk::Next<TFDBChild> list([](TFDBChild &window) { TTestUser::Press(window, "Wybierz"); });
        EXPECT_EQ(kasa.ChooseKasa(), family);
    }

    static QString States()
    {
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(stan, ':', kod, ':', ilosc + 0, ':', wartosc + 0 ORDER BY "
                                       "idn SEPARATOR ' ') FROM kasyfiskalne_sprzedaz");
    }

    const QTemporaryDir Folder;
};

TEST(RegisterFiles, AreExactToTheColumn)
{
    const TKasaGoods gloves{.Symbol = "12",
                            .Barcode = "501",
                            .Name = "Rękawice, żółte",
                            .Group = "123",
                            .VatLetter = "A",
                            .Unit = 14,
                            .GrossPrice = D("12.30")};
    EXPECT_EQ(GoodsLineLSH("501", gloves), "   501,01, 0,00,01,02,00,10,    12.30,RĘkawice. ŻÓŁte ,");
    EXPECT_EQ(GoodsLineCombo(gloves),
              "#00012\t0\tRęKAWICE, żółTE         \tA\t1230\t0\t3\t1\t0\t1\t123\t4\t0\t0\t1\t501");
    EXPECT_EQ(ComboCode("1234567"), "34567");
    EXPECT_EQ(FormatComboPrice(D("0.05")), "005");
    EXPECT_EQ(FormatComboPrice(0), "00");
    EXPECT_EQ(KasaErrorText(0xE001), "Niespodziewany koniec transmisji (nie wszystkie dane zostały odczytane)");
    EXPECT_EQ(KasaErrorText(5), "Nie znany kod błędu");
}

TEST(RegisterFiles, AreTakenWholeOrNotAtAll)
{
    const QTemporaryDir folder;
    const QString name = folder.filePath("a.txt");
    const auto sales = [&](const QByteArray &text, QList<TKasaSale> (*load)(const QString &fileName)) {
        QFile file(name);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
        file.close();
        return load(name);
    };
    const QList<TKasaSale> read = sales("   501, 57.30,  3.000\r\n   502,0,0\r\n501,100,1000\r\n", LoadSalesFileLSH);
    ASSERT_EQ(read.size(), 1);
    EXPECT_EQ(read[0].Quantity, 4);
    EXPECT_EQ(read[0].Value, D("58.30"));
    const QList<TKasaSale> combo = sales("@1\r\n\r\n#12\t\t\t2000\t1500\r\n", LoadSalesFileCombo);
    ASSERT_EQ(combo.size(), 1);
    EXPECT_EQ(combo[0].Code, "12");
    EXPECT_EQ(combo[0].Quantity, 2);
    EXPECT_EQ(combo[0].Value, 15);

    const QString faults =
        Fault([&] { sales("501,100,1000\r\n501,100\r\n501,1x0,1000\r\n501,100,0\r\n", LoadSalesFileLSH); });
    EXPECT_TRUE(!faults.contains("Wiersz 1") && faults.contains("Wiersz 2") && faults.contains("Wiersz 3") &&
                faults.contains("Wiersz 4"))
        << qPrintable(faults);
    EXPECT_TRUE(Fault([&] { sales("501,100,1000\r\n501,100,1", LoadSalesFileLSH); }).contains("urywa się w wierszu 2"));
    EXPECT_TRUE(Fault([&] { sales("@1\r\n#12\t\t\t2000\r\n", LoadSalesFileCombo); }).contains("Wiersz 2"));
}

TEST_F(TCashRegister, TakesOnlyGoodsWhoseSalesWillBeKnown)
{
    NewGoods("SKL-1");
    SqlWork->ExecSQL("UPDATE TowrNg SET Kod_kreskowy = '502' WHERE symbol = 'SKL-1'");
    const auto keys = [] {
        QVariantList goods;
        for (const auto rows =
                 SqlWork->OpenQuery("SELECT GUID FROM TowrNg WHERE symbol IN ('REK-0001', 'REK-0002', 'PRZ-0001')");
             !rows->Eof(); rows->Next())
            goods += rows->FieldByName("GUID")->Value();
        return goods;
    };
    TShellImportFromKasa kasa;
    Choose(kasa);
    Person.Expect([](QDialog &log) {
        const QString faults = ProgressWizard().Errors().join(u'\n');
        EXPECT_TRUE(faults.contains("2000000000312") && faults.contains("Kod 502")) << qPrintable(faults);
        log.accept();
    });
    kasa.ExportGoodsLSH(keys());
    EXPECT_EQ(Read("TOWARY.TXT").count(u'\n'), 1);
    EXPECT_TRUE(Read("TOWARY.TXT").startsWith("   501,01, 0,00,01,02,00,10,"));
    EXPECT_EQ(Read("wywolania"), "/P1 /E1 /XD /B9600 /T11 /AABDE /FTOWARY.TXT\n");
    SqlWork->ExecSQL("DELETE FROM TowrNg WHERE symbol = 'SKL-1'");
}

/// From the register to the document, with everything that can happen on the way.
TEST_F(TCashRegister, LosesNoSale)
{
    const QString printed = "Proszę poczekać na zakończenie wydruku";
    Write("liczniki", "501,5730,3000\r\n777,1000,1000\r\n");
    TShellImportFromKasa kasa;
    Choose(kasa);
    Person.Expect([](QDialog &unknown) {
        EXPECT_TRUE(TTestUser::Sees(unknown, "Kod 777"));
        unknown.accept();
    });
    EXPECT_FALSE(kasa.ImportSalesLSH());
    EXPECT_FALSE(Read("wywolania").contains("/XJ"));

    Write("liczniki", "501,5730,3000\r\n503,9991,2000\r\n");
    Write("pada", "");
    Answer(printed, "OK");
    EXPECT_TRUE(Fault([&] { kasa.ImportSalesLSH(); }).contains("przerwał pracę"));
    EXPECT_EQ(States(), "1:501:3.0000:57.3000 1:503:2.0000:99.9100");
    // It had not zeroed them, and has sold more.
    QFile::remove(Folder.filePath("pada"));
    Write("liczniki", "501,6000,3500\r\n503,9991,2000\r\n");
    Answer("Czy wydrukowała wtedy raport", "Anuluj");
    EXPECT_FALSE(kasa.ImportSalesLSH());
    EXPECT_EQ(States(), "1:501:3.0000:57.3000 1:503:2.0000:99.9100");
    Answer("Czy wydrukowała wtedy raport", "Nie");
    Person.Expect([this](QDialog &message) { // and goes on selling until this is answered
        Write("liczniki", "501,7640,4000\r\n503,9991,2000\r\n");
        TTestUser::Press(message, "OK");
    });
    EXPECT_TRUE(kasa.ImportSalesLSH());
    EXPECT_EQ(States(), "2:501:4.0000:76.4000 2:503:2.0000:99.9100");
    // The next day it has, but could not say so. It has sold a little since.
    Write("liczniki", "501,1910,1000\r\n");
    Write("milczy", "");
    Answer(printed, "OK");
    Person.Expect([](QDialog &log) {
        EXPECT_TRUE(ProgressWizard().Errors().join(u' ').contains("Brak łączności lub kasa wyłączona"));
        log.accept();
    });
    EXPECT_FALSE(kasa.ImportSalesLSH());
    Write("liczniki", "503,5000,1000\r\n");
    EXPECT_TRUE(kasa.ImportSalesLSH());
    EXPECT_EQ(States(), "2:501:4.0000:76.4000 2:503:2.0000:99.9100 2:501:1.0000:19.1000");
    EXPECT_EQ(Read("liczniki"), "503,5000,1000\r\n");

    // Two days wait for their documents. She gives up the first time.
    const auto issue = [&](const std::function<void(TEData & document)> &work) {
        Answer("Sprzedaż z kas bez dokumentu", "OK");
        const TTestClerk::Next<TFDBChild> warehouses([](TFDBChild &list) { TTestUser::Press(list, "Wybierz"); });
        const TTestClerk::Next<TEData> editor(work);
        return TRIOKasa::ImportFromKasa();
    };
    EXPECT_FALSE(issue([this](TEData &document) {
        Answer("Dane uległy zmianie!", "Nie");
        TTestUser::Key(document, Qt::Key_Escape);
    }));
    EXPECT_TRUE(issue([](TEData &document) { // who gets the goods changes nothing about what was paid
        TTestClerk::Pick(document, "KontrGUID", "WIELBUD");
        TTestCard::Save(document);
    }));
    const auto document =
        SqlWork->OpenQuery("SELECT * FROM opng WHERE GUID IN (SELECT odczyt FROM kasyfiskalne_sprzedaz)");
    EXPECT_EQ((*document)["rodzaj"]->AsInteger(), dkWZ);
    ExpectValues(*document, "brutto=176.31 ilepoz=2 zmagazynu=1");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(wartbrt + 0 ORDER BY lp) FROM oppo WHERE idnoper = ?",
                                       (*document)["GUID"]->Value()}),
              "76.4000,99.9100");
    Answer("Sprzedaż z kas bez dokumentu", "Anuluj"); // the second day
    EXPECT_FALSE(TRIOKasa::ImportFromKasa());
    ExpectBooksInOrder();
}

/// This program stays in memory, and ends with its folder. It answers in two goes, with a pause within a line.
TEST_F(TCashRegister, WaitsForTheWholeAnswer)
{
    SqlWork->ExecSQL("DELETE FROM kasyfiskalne_sprzedaz");
    ASSERT_TRUE(QDir(Folder.path()).mkpath("bin") && QDir(Folder.path()).mkpath("dane/wyjscie/1"));
    Write("bin/sk_d.exe", R"(#!/bin/sh
cd ..
while [ -d dane ]; do
    sleep 0.1
    for name in dplu Oplu; do
        mv dane/wejscie/1/${name}_in.txt $name.txt 2>/dev/null || continue
        cat $name.txt >> polecenia
        [ -f milczy ] && continue
        grep -q '@0,0,1' $name.txt && name=zero
        out=dane/wyjscie/1/$([ $name = zero ] && echo Oplu || echo $name)_out.txt
        head -c 12 $name.odp > $out
        sleep 1.5
        tail -c +13 $name.odp >> $out
    done
done
)");
    Write("dplu.odp", "@1\r\n@0\r\n@0,1\r\n");
    Write("Oplu.odp", "@1\r\n#00777\tx\tx\t2000\t1500\r\n");
    Write("zero.odp", "@1\r\n#00777\tx\tx\t3000\t2250\r\n#00778\tx\tx\t1000\t99\r\n");
    const QString goods = NewGoods("777"), letters = NewGoods("77A");
    const pid_t ended = fork(); // an earlier run that still has its entry in the list of processes
    if (ended == 0) {
        prctl(PR_SET_NAME, "sk_d.exe");
        _exit(0);
    }
    ASSERT_EQ(waitid(P_PID, ended, nullptr, WEXITED | WNOWAIT), 0);

    TShellImportFromKasa kasa;
    Choose(kasa, 1);
    Person.Expect([](QDialog &log) {
        EXPECT_EQ(ProgressWizard().Errors().size(), 1); // the symbol with a letter
        log.accept();
    });
    kasa.ExportGoodsCombo({goods, letters});
    EXPECT_EQ(Read("polecenia"),
              "@1\r\n@0\r\n@0,1\r\n@\r\n"
              "#00777\t0\t777 TOWAR 777           \tA\t00\t0\t3\t1\t0\t1\t01\t1\t0\t0\t1\t0000000000000\r\n");

    // Somebody has sold while the counters were read.
    EXPECT_TRUE(kasa.ImportSalesCombo());
    EXPECT_EQ(States(), "2:00777:3.0000:22.5000 2:00778:1.0000:0.9900");
    EXPECT_EQ(QDir(Folder.filePath("Tmp")).entryList({"S_*.txt"}).size(), 2);
    Person.Expect([](QDialog &unknown) {
        EXPECT_TRUE(TTestUser::Sees(unknown, "Kod 00778"));
        unknown.accept();
    });
    EXPECT_FALSE(kasa.ChooseWarehouseAndCreateDocument());

    Write("milczy", "");
    Answer("Czy przerwać proces?", "Tak");
    QTimer::singleShot(0, &ProgressWizard(), [] { ProgressWizard().SetCancelled(true); });
    EXPECT_FALSE(kasa.ImportSalesCombo());
    SqlWork->ExecSQL("DELETE FROM TowrNg WHERE symbol IN ('777', '77A')");
}

} // namespace
