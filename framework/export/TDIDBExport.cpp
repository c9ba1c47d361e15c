#include "TDIDBExport.h"

#include <QBuffer>
#include <QSaveFile>
#include <QStandardPaths>
#include <QTemporaryDir>

#include "ExportFormats.h"
#include "framework/props/Files.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"

namespace {

struct TFormat
{
    TExportType Type;
    const char *Name, *Extension;
    bool (*Write)(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
};
const TFormat Formats[] = {
    {etExcel, "MS Excel", "xlsx", nullptr},
    {etHTML, "dokumentu HTML", "html", WriteHTML},
    {etXML, "dokumentu XML", "xml", WriteXML},
    {etText, "pliku tekstowego - TXT", "txt", WriteText},
    {etCSV, "pliku tekstowego - CSV", "csv", WriteCSV},
    {etTab, "pliku tekstowego - z TAB (tabulatory)", "txt", WriteTab},
    {etWord, "MS Word", "doc", WriteRTF},
    {etRTF, "dokumentu RTF (formatowany tekst)", "rtf", WriteRTF},
    {etDIF, "dokumentu DIF", "dif", WriteDIF},
    {etSYLK, "dokumentu SYLK", "slk", WriteSYLK},
    {etClipboard, "schowka", "", WriteTab},
};

const TFormat &FormatOf(TExportType type)
{
    return *std::find_if(std::begin(Formats), std::end(Formats), [type](auto &format) { return format.Type == type; });
}

/// "Podglad_biuro_26_12_26_08_45_10"
QString ProposedName()
{
    static const QRegularExpression signs(QStringLiteral("[ !,\\-./:;?\\\\_]"));
    const QString login = User ? User->GetLogin().remove(signs) : QString();
    return QStringLiteral("Podglad_") + login + QDateTime::currentDateTime().toString(u"_yy_MM_dd_hh_mm_ss");
}

} // namespace

bool TDIDBExport::Run(const TExportedRows &rows)
{
    QStringList names;
    for (const TFormat &format : Formats)
        names += QString::fromUtf8(format.Name);
    const int chosen = DBScreenApp->ChooseRadio(QStringLiteral("Zestaw ma być eksportowany do: "), names);
    if (chosen < 0)
        return false;
    if (Formats[chosen].Type == etClipboard) {
        QBuffer table;
        table.open(QIODevice::WriteOnly);
        WriteTab(rows, table, [](int) { return true; });
        QGuiApplication::clipboard()->setText(QString::fromUtf8(table.data()));
        return true;
    }
    return RunAs(rows, Formats[chosen].Type, true);
}

bool TDIDBExport::RunAs(const TExportedRows &rows, TExportType type, bool mayBeViewed)
{
    const QString extension = QString::fromLatin1(FormatOf(type).Extension);
    const QString name = ProposedName() + u'.' + extension;
    const bool view = mayBeViewed && DBScreenApp->AskYesNo(QStringLiteral("Czy wyświetlić na ekran?"));
    if (FFolder.isEmpty())
        FFolder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    QString file = view ? GetTempSubFolder(QStringLiteral("Export")) + u'/' + name : FFolder + u'/' + name;
    if (!view && !DBScreenApp->SaveFileDialog(file, extension, QStringLiteral("*.") + extension))
        return false;
    Execute(rows, type, file);
    if (!view)
        FFolder = QFileInfo(file).path();
    else if (QFile::exists(file) && !DBScreenApp->ShellOpen(file))
        DBScreenApp->ShowWarning(
            QStringLiteral("Wystąpił problem z uruchomieniem zewnętrznego programu.\n\nPlik: %1").arg(file));
    return true;
}

void TDIDBExport::Execute(const TExportedRows &rows, TExportType type, const QString &fileName)
{
    const TFormat &format = FormatOf(type);
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressStart(akCopyFile, QStringLiteral("Eksport danych..."));
    DBScreenApp->ProgressSetRange(0, int(rows.Lines.size()));
    DBScreenApp->ProgressSetCancelVisible(true);
    const TExportProgress progress = [](int line) {
        constexpr int step = 1000;
        if (line % step != 0)
            return true;
        DBScreenApp->ProgressSetPosition(line, {});
        return !DBScreenApp->ProgressCancelled();
    };
    const auto fail = [&](const QString &reason) {
        throw EError(QStringLiteral("Nie zapisano pliku \"%1\": %2").arg(fileName, reason));
    };
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        fail(file.errorString());
    if (format.Write) {
        if (!format.Write(rows, file, progress))
            return;
    } else {
        // Sheets are written by name: beside the file first, so that it is never half of one.
        QTemporaryDir folder;
        const QString sheet = folder.filePath(QStringLiteral("sheet.xlsx"));
        if (!WriteSheet(rows, sheet, progress))
            return;
        QFile written(sheet);
        if (!written.open(QIODevice::ReadOnly))
            fail(written.errorString());
        while (!written.atEnd())
            file.write(written.read(1 << 20));
    }
    if (!file.commit())
        fail(file.errorString());
}
