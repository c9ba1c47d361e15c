#include "Files.h"

#include <QStandardPaths>

#include "JClasses.h"

#include "framework/data/SqlWork.h"

QString SanitizeFileName(const QString &path)
{
    static const QRegularExpression signs("[\\t\\n\\r !\"#$%&'*:;<>?\\\\|]");
    const qsizetype name = path.lastIndexOf('/') + 1;
    return path.left(name) + path.mid(name).replace(signs, "_");
}

// ---- Temporary files

/// Not in the folder that all users of the machine share: printouts and mails pass through it.
static QDir TempSubFolder(QString name)
{
    return QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/Temp/" + name.replace('\\', '/');
}

QString GetTempSubFolder(const QString &name)
{
    const QDir folder = TempSubFolder(name);
    if (!folder.mkpath("."))
        throw EError(QStringLiteral("Nie można utworzyć folderu \"%1\".").arg(folder.path()));
    return QDir::cleanPath(folder.path());
}

void ClearTempSubFolder(const QString &name)
{
    QDir folder = TempSubFolder(name);
    for (const QString &file : folder.entryList(QDir::Files | QDir::Hidden))
        folder.remove(file);
}

void ClearTempSubFolders()
{
    for (const QString &name : TempSubFolder({}).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        ClearTempSubFolder(name);
}

QStringList ListFolderFiles(const QString &folder)
{
    QStringList paths;
    for (const QFileInfo &entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot))
        paths.append(entry.filePath());
    return paths;
}

// ---- Report files

static const struct
{
    const char *Extension, *Type;
    bool CompanyFirst; // the company's own go before the one beside the program
} ReportTypes[] = {{"fr3", "PRN", true}, {"frf", "FRF", true}, {"xml", "XML", false}, {"rtf", "RTF", true},
                   {"jpg", "jpg", true}, {"bmp", "bmp", true}, {"", "???", false}};

static const auto &ReportTypeOf(const QString &fileName)
{
    const QByteArray extension = QFileInfo(fileName).suffix().toLower().toUtf8();
    return *std::find_if(std::begin(ReportTypes), std::end(ReportTypes) - 1,
                         [&](const auto &type) { return extension == type.Extension; });
}

static void RegisterUse(const QString &fileName)
{
    try {
        SqlWork->ExecSQL(TSqlText("INSERT INTO system_files (GUID, FileName, Type, Last_Use) VALUES (?, ?, ?, NOW()) "
                                  "ON DUPLICATE KEY UPDATE Last_Use = NOW()",
                                  fileName, fileName, ReportTypeOf(fileName).Type));
    } catch (const EDatabaseError &error) {
        qWarning().noquote() << "Nie zarejestrowano użycia pliku" << fileName << error.Message();
    }
}

/// Files come from systems that do not tell capitals from small letters.
static QString FindIn(const QString &folder, const QString &fileName)
{
    for (const QString &entry : QDir(folder).entryList(QDir::Files)) {
        if (entry.compare(fileName, Qt::CaseInsensitive) == 0)
            return folder + '/' + entry;
    }
    return {};
}

static QString FindDelivered(const QString &program, const QString &fileName)
{
    const QString delivered = FindIn(program + "/New", fileName);
    const QString copy = program + "/Reports/" + fileName;
    // Where the program's folder cannot be written, the delivered file itself serves.
    return !delivered.isEmpty() && QFile::copy(delivered, copy) ? copy : delivered;
}

QString FindReportFile(const QString &name, bool showError, bool registerUse)
{
    const QString program = QCoreApplication::applicationDirPath();
    const QString fileName = QFileInfo(QString(name).replace('\\', '/')).fileName();
    QStringList folders{program + "/Reports/PL", program + "/Reports/Kelt", program + "/Reports"};
    for (const QString &folder : folders)
        QDir().mkpath(folder);
    if (registerUse)
        RegisterUse(fileName);
    folders.insert(registerUse && ReportTypeOf(fileName).CompanyFirst ? folders.size() : 0, program);

    QString found;
    for (const QString &folder : folders) {
        if (found.isEmpty())
            found = FindIn(folder, fileName);
    }
    if (found.isEmpty())
        found = FindDelivered(program, fileName);
    if (found.isEmpty() && showError && DBScreenApp)
        DBScreenApp->ShowMessage("Nie odnaleziono pliku raportu: " + fileName);
    return found.isEmpty() ? program + '/' + fileName : found;
}

bool UpdateTemplateFromNew(const QString &name)
{
    const QString inUse = FindReportFile(name, false, false);
    const QFileInfo current(inUse);
    const QFileInfo delivered(FindIn(QCoreApplication::applicationDirPath() + "/New", current.fileName()));
    if (!current.isFile() || !delivered.isFile() || delivered.lastModified() <= current.lastModified() ||
        !DBScreenApp->AskYesNo(QString("Istnieje nowsza wersja szablonu dla niniejszego wydruku (%1).\n"
                                       "Czy mam na nią podmienić ?")
                                   .arg(current.fileName())))
        return false;
    QString old = current.path() + "/old_" + current.fileName();
    for (int number = 2; QFile::exists(old); ++number)
        old = QString("%1/old%2_%3").arg(current.path()).arg(number).arg(current.fileName());
    if (!QFile::rename(inUse, old))
        return false;
    if (QFile::copy(delivered.filePath(), inUse))
        return true;
    QFile::rename(old, inUse); // still better than none
    return false;
}
