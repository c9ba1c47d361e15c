#include <QTemporaryDir>

#include "documents/buffer/D_OpngE.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/sources/C_FilePositions.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/TDRegOvra.h"
#include "framework/props/TrustedPrograms.h"
#include "masterdata/devices/C_Terminal.h"
#include "platform/data/EError.h"
#include "support/TTestMasterdata.h"

namespace {

TEST(FilePositions, AreReadWholeOrNotAtAll)
{
    const QList<TFilePosition> read = ParsePositions("PRK-0001\r\nABC;2;10;;123\r\n\r\nD;2;10;20;\r\n");
    ASSERT_EQ(read.size(), 3);
    EXPECT_EQ(read[0].Quantity, 1);
    EXPECT_EQ(read[1].Gross, 123);
    EXPECT_EQ(read[2].Net, 20);
    EXPECT_EQ(read[2].Line, 4);
    try {
        ParsePositions("A;1\nB;dwa\nC;3;x");
        FAIL();
    } catch (const EError &fault) {
        EXPECT_TRUE(fault.Message().contains("Wiersz 2") && fault.Message().contains("Wiersz 3"));
    }
}

TEST(FilePositions, ReadingsOfATerminal)
{
    EXPECT_EQ(ParseReadings("2000000000312;12.5", ";")[0].Quantity, TDecimal::FromUnits(125, 1));
    const TFilePosition glued = ParseReadings("0002000000000312   4.5", "")[0];
    EXPECT_EQ(glued.Code, "2000000000312");
    EXPECT_EQ(glued.Quantity, TDecimal::FromUnits(45, 1));
    EXPECT_THROW(ParseReadings("2000000000312", ""), EError);
}

TEST(Terminal, TakesLinesExactToTheColumn)
{
    EXPECT_EQ(TerminalLine("2000000000312345", "Przęsło ogrodzeniowe długość 2 m"),
              "2000000000312;Przęsło ogrodzeniowe;       0.00;       0.00;        0.00;");
}

class TFileImport : public TTestMasterdata
{
protected:
    TFileImport() : TTestMasterdata("biuro") {}
};

/// The maker's program may take its time, fail, or not be there.
TEST_F(TFileImport, WaitsForTheMakersProgram)
{
    const QTemporaryDir folder;
    const auto program = [&folder](const char *name, const char *lines) {
        QFile script(folder.filePath(name));
        EXPECT_TRUE(script.open(QIODevice::WriteOnly));
        script.write(QByteArray("#!/bin/sh\n") + lines);
        script.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        TrustProgram(script.fileName());
        return script.fileName();
    };
    TTerminalStation station = ReadTerminalStation();
    EXPECT_EQ(station.ReadingArguments, (QStringList{"port=1", "wait=30", "delay=3000"}));
    station.ReadingProgram = program("czytaj", "sleep 0.4\necho \"$1;$#\" > a\n");
    EXPECT_TRUE(RunTerminalProgram(station, false));
    EXPECT_EQ(ReadTextFile(folder.filePath("a")), "port=1;3\n");
    station.ReadingProgram = program("pada", "kill -9 $$\n");
    EXPECT_THROW(RunTerminalProgram(station, false), EError);
    station.ReadingProgram = program("brak terminala", "exit 3\n");
    EXPECT_THROW(RunTerminalProgram(station, false), EError);
    station.ReadingProgram = folder.filePath("nie ma");
    TrustProgram(station.ReadingProgram);
    EXPECT_THROW(RunTerminalProgram(station, false), EError);

    // One that a colleague may have put into the settings
    QFile::copy(folder.filePath("czytaj"), station.ReadingProgram = folder.filePath("podrzucony"));
    QFile::remove(folder.filePath("a"));
    for (const char *const answer : {"Nie", "Tak"})
        Person.Expect([=](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "podrzucony"));
            TTestUser::Press(question, answer);
        });
    EXPECT_THROW(RunTerminalProgram(station, false), EAbort);
    EXPECT_FALSE(QFile::exists(folder.filePath("a")));
    EXPECT_TRUE(RunTerminalProgram(station, false));
    EXPECT_TRUE(RunTerminalProgram(station, false)) << "asked once";
}

/// The terminal has forgotten them by then.
TEST_F(TFileImport, ReadingsWaitUntilTheyAreInADocument)
{
    const QTemporaryDir folder;
    const auto write = [&folder](const char *name, const QByteArray &text) {
        QFile file(folder.filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(text) == text.size());
        file.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    };
    SettingsRegistry->WriteString("Systemowy Katalog Terminala", folder.filePath("czytaj"), "");
    write("czytaj", "#!/bin/sh\nmv pamiec a\n");
    TrustProgram(folder.filePath("czytaj"));
    write("pamiec", "2000000000312   4\n2000000000312   x\n");
    TDSprzedaz document;
    ASSERT_TRUE(document.NewDocument({.Kind = dkRW, .SourceWarehouse = 3}));
    EXPECT_THROW(ImportFromTerminal(document.Positions()), EError);
    write("a", "2000000000312   4\n"); // somebody has mended them
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "nie trafiły do dokumentu"));
        TTestUser::Press(question, "Tak");
    });
    ImportFromTerminal(document.Positions());
    EXPECT_EQ(document.Positions().GetDataSet()->RecordCount(), 1);
    EXPECT_FALSE(QFile::exists(folder.filePath("a")));

    // The terminal has them no more. So they are offered until a document that holds them is stored.
    write("pamiec", "2000000000312   5\n2000000000312   7\n");
    ImportFromTerminal(document.Positions());
    EXPECT_EQ(document.Positions().GetDataSet()->RecordCount(), 3);
    document.GetDocObject().CloseAll();
    TDSprzedaz again;
    ASSERT_TRUE(again.NewDocument({.Kind = dkPW, .TargetWarehouse = 3}));
    for (int batch = 0; batch < 2; ++batch) {
        Person.Expect([](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "nie zapisano. Czy wczytać je jeszcze raz?"));
            TTestUser::Press(question, "Tak");
        });
        ImportFromTerminal(again.Positions());
    }
    EXPECT_EQ(again.Positions().GetDataSet()->RecordCount(), 3);
    again.Positions().First();
    again.Positions().Next();
    again.Positions().Delete(); // the last of the newer ones, scanned by mistake
    ASSERT_TRUE(again.GetDocObject().ApplyChanges());
    write("pamiec", "2000000000312   6\n");
    ImportFromTerminal(again.Positions());
    EXPECT_EQ(again.Positions().GetDataSet()->RecordCount(), 3);
    EXPECT_EQ(QDir(folder.path()).entryList({"a.*"}).size(), 1) << "those of stored documents go";

    // Only what is missing is offered once more, and nothing of what a failing program has read.
    write("pamiec", "2000000000312   8\n9999999999999   2\n");
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    ImportFromTerminal(again.Positions());
    EXPECT_EQ(ReadTextFile(folder.filePath("a")), "9999999999999   2");
    QFile::remove(folder.filePath("a"));

    // It ends within a number; the collector shows 12.
    write("pamiec", "2000000000312   8\n2000000000312  1");
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "urywa się w wierszu 2"));
        TTestUser::Press(question, "Nie");
    });
    const int count = again.Positions().GetDataSet()->RecordCount();
    ImportFromTerminal(again.Positions());
    EXPECT_EQ(again.Positions().GetDataSet()->RecordCount(), count);
    write("a", "2000000000312   8\n2000000000312  12");
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    ImportFromTerminal(again.Positions());
    EXPECT_EQ(again.Positions()["ilosc"]->AsDecimal(), 12);

    write("czytaj", "#!/bin/sh\necho '2000000000312   9' > a\nexit 3\n");
    TrustProgram(folder.filePath("czytaj"));
    EXPECT_THROW(ImportFromTerminal(again.Positions()), EError);
    EXPECT_FALSE(QFile::exists(folder.filePath("a")));
}

/// Whichever editor the document has: what a supplier has confirmed is not replaced by our price list.
TEST_F(TFileImport, FiguresOfTheFileHold)
{
    QList<TFilePosition> found = ParsePositions("BLG-0002\nBLG-0003;2;10;;123\nBLG-0004;2;10;20;\nBLG-0005;3;7,5");
    FindGoodsOf(found, fsOwn);
    const TNgTransact start{.Kind = dkFakturaZakupu,
                            .KontrGUID = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'STALCENT'"),
                            .TargetWarehouse = 2};
    const auto expect = [](const TDataSet &rows) {
        EXPECT_GT(rows.ValueAt(0, rows["cenanet"]).value<TDecimal>(), 0);
        EXPECT_EQ(rows.ValueAt(1, rows["wartbrt"]).value<TDecimal>(), 123);
        EXPECT_EQ(rows.ValueAt(2, rows["wartnetWal"]).value<TDecimal>(), 20);
        EXPECT_EQ(rows.ValueAt(3, rows["cenanet"]).value<TDecimal>(), TDecimal::FromUnits(75, 1));
        EXPECT_EQ(rows.ValueAt(3, rows["wartnetWal"]).value<TDecimal>(), TDecimal::FromUnits(225, 1));
    };
    TDOpngE buffered;
    ASSERT_TRUE(buffered.NewDocument(start));
    EXPECT_EQ(AddFilePositions(found, buffered.Positions), (QList<int>{1, 2, 3, 4}));
    expect(*buffered.Positions.GetDataSet());
    // One whose price is refused does not come in at ours.
    QList<TFilePosition> refused = ParsePositions("BLG-0002;1;99999999999999999");
    FindGoodsOf(refused, fsOwn);
    Person.Expect([](QDialog &report) {
        EXPECT_TRUE(TTestUser::Sees(report, "Wiersz 1"));
        report.accept();
    });
    EXPECT_TRUE(AddFilePositions(refused, buffered.Positions).isEmpty());
    EXPECT_EQ(buffered.Positions.GetDataSet()->RecordCount(), 4);
    buffered.Close();
    TDSprzedaz classic;
    ASSERT_TRUE(classic.NewDocument(start));
    EXPECT_EQ(AddFilePositions(found, classic.Positions()).size(), 4);
    expect(*classic.Positions().GetDataSet());
}

/// A part of a barcode is enough as long as no other goods have it.
TEST_F(TFileImport, GoodsAreFoundByWhatOthersCallThem)
{
    QList<TFilePosition> found = ParsePositions("prk-0001\n2000000000312\nnic");
    FindGoodsOf(found, fsOwn);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT symbol FROM TowrNg WHERE GUID = ?", found[0].Goods}), "PRK-0001");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT symbol FROM TowrNg WHERE GUID = ?", found[1].Goods}), "PRZ-0001");
    EXPECT_EQ(found[2].Goods, "");
    QList<TFilePosition> parts = ParseReadings("0000000312;1\n2000000;1", ";");
    FindGoodsOf(parts, fsBarcode);
    EXPECT_EQ(parts[0].Goods, found[1].Goods);
    EXPECT_EQ(parts[1].Goods, "");
    EXPECT_TRUE(parts[1].IsAmbiguous);
    SqlWork->ExecSQL("UPDATE TowrNg SET symboludost = 'DWA' WHERE symbol IN ('PRK-0001', 'PRZ-0001')");
    QList<TFilePosition> twice = ParsePositions("dwa");
    FindGoodsOf(twice, fsSupplier);
    EXPECT_TRUE(twice[0].IsAmbiguous && twice[0].Goods.isEmpty());
    // The withdrawn card leaves the code to its successor, and is still found by one that only it has.
    SqlWork->ExecSQL("UPDATE TowrNg SET promocja_status = 2 WHERE symbol = 'PRK-0001'");
    QList<TFilePosition> withdrawn = ParsePositions("dwa\nprk-0001");
    FindGoodsOf(withdrawn, fsSupplier);
    EXPECT_EQ(withdrawn[0].Goods, found[1].Goods);
    FindGoodsOf(withdrawn, fsOwn);
    EXPECT_EQ(withdrawn[1].Goods, found[0].Goods);
}

} // namespace
