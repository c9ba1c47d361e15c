#include "SafeLinks.h"

#include <QMimeDatabase>

static bool IsProgramType(const QMimeType &type)
{
    for (const char *const program : {"application/x-executable", "application/x-sharedlib", "application/x-desktop",
                                      "application/x-ms-dos-executable", "application/x-java-archive"})
        if (type.inherits(program))
            return true;
    return false;
}

bool IsPageOrDocument(const QUrl &url)
{
    static const QStringList pages{"http", "https", "mailto", "tel"}, folders{"file", "smb", "ftp"};
    static const QStringList programs =
        QStringLiteral("exe com bat cmd msi scr pif lnk vbs js hta ps1 jar sh run desktop "
                       "appimage py pl deb flatpakref jnlp")
            .split(u' ');
    if (!folders.contains(url.scheme()))
        return pages.contains(url.scheme());
    const QFileInfo file(url.isLocalFile() ? url.toLocalFile() : url.path());
    if (programs.contains(file.suffix(), Qt::CaseInsensitive))
        return false;
    if (!url.isLocalFile() || !file.isFile())
        return true;
    const QMimeDatabase types;
    const QFileInfo target(file.canonicalFilePath());
    return !(target.isExecutable() && target.suffix().isEmpty()) && !IsProgramType(types.mimeTypeForFile(target)) &&
           !IsProgramType(types.mimeTypeForFile(target, QMimeDatabase::MatchContent));
}
