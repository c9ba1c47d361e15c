#include "C_Terminal.h"

#include <QDir>

#include "C_DeviceFiles.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TOvraReg.h"
#include "framework/props/TSetting.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<QString> ProgramForReading("", "Systemowy Katalog Terminala", "");
static const TSetting<QString> ProgramForSending("", "Systemowy Katalog Terminala wprowadz", "");

TTerminalStation ReadTerminalStation()
{
    TOvraReg settings("DBCONNECT\\CONFIG_Terminala", "Kelt2003");
    const int numbers[] = {settings.ReadInteger("Port", 1), settings.ReadInteger("Wait", 30),
                           settings.ReadInteger("Delay", 3000)};
    const auto arguments = [&](const char *key) {
        QString text = settings.ReadString(key, "port=%d wait=%d delay=%d");
        for (const int number : numbers)
            if (const int gap = text.indexOf("%d"); gap >= 0)
                text.replace(gap, 2, QString::number(number));
        return text.split(u' ', Qt::SkipEmptyParts);
    };
    const QString readings = settings.ReadString("FileName", "a");
    return {.ReadingProgram = ProgramForReading(),
            .SendingProgram = ProgramForSending(),
            .ReadingArguments = arguments("TerminalParamReading"),
            .SendingArguments = arguments("TerminalParamWriting"),
            .Readings = readings.isEmpty() ? QString() : QFileInfo(ProgramForReading()).dir().filePath(readings),
            .Separator = settings.ReadString("Separator")};
}

bool HasTerminal()
{
    return !ProgramForReading().isEmpty();
}

/// The goods lie beside the program that reads.
bool CanSendToTerminal()
{
    return HasTerminal() && !ProgramForSending().isEmpty();
}

bool RunTerminalProgram(const TTerminalStation &station, bool sending)
{
    DBScreenApp->ProgressStart(akCopyFiles, sending ? "Trwa eksport danych" : "Trwa import danych");
    DBScreenApp->ProgressText(sending ? "Eksport danych do urządzenia" : "Odczyt danych z urządzenia");
    DBScreenApp->ProgressSetCancelVisible(true);
    const auto after = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    const QString program = sending ? station.SendingProgram : station.ReadingProgram;
    const auto exitCode = RunDeviceProgram(program, sending ? station.SendingArguments : station.ReadingArguments, [] {
        DBScreenApp->ProcessMessages();
        return DBScreenApp->ProgressCancelled();
    });
    if (exitCode.value_or(0) != 0)
        throw EError(QString("Program %1 zgłosił błąd %2. Sprawdź urządzenie i spróbuj ponownie.")
                         .arg(QFileInfo(program).fileName())
                         .arg(*exitCode));
    return exitCode.has_value();
}

QString TerminalLine(const QString &barcode, const QString &name)
{
    const QString amount = "0.00;";
    return barcode.left(13) + u';' + name.left(20) + u';' + amount.rightJustified(12) + amount.rightJustified(12) +
           amount.rightJustified(13);
}

void ExportGoodsToTerminal(const QVariantList &goods)
{
    QStringList lines;
    const auto rows = SqlWork->OpenQuery({"SELECT Kod_kreskowy, IF(kasafiskalnanazwa <> '', kasafiskalnanazwa, "
                                          "CONCAT(symbol, ' ', Nazwa)) AS name FROM TowrNg "
                                          "WHERE GUID IN (?) AND CHAR_LENGTH(Kod_kreskowy) > 1 ORDER BY symbol",
                                          goods});
    for (; !rows->Eof(); rows->Next())
        lines += TerminalLine(rows->FieldByName("Kod_kreskowy")->AsString(),
                              rows->FieldByName("name")->AsString().remove(u';'));
    if (lines.isEmpty())
        return DBScreenApp->ShowMessage("Nie znaleziono pozycji do eksportu !");
    const TTerminalStation station = ReadTerminalStation();
    WriteDeviceFile(QFileInfo(station.ReadingProgram).dir().filePath("kartotek.txt"), lines);
    RunTerminalProgram(station, true);
}
