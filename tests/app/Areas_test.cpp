#include <QDirIterator>

// The compiler keeps layers apart, but not the business areas: they see each other's folders.
TEST(Areas, IncludeOnlyEachOthersModulesShellsAndFrames)
{
    const QDir root(QFileInfo(QCoreApplication::applicationDirPath() + "/database").canonicalFilePath() + "/..");
    const QStringList areas = QString(BUSINESS_AREAS).split(u' ');
    const QRegularExpression include("#include \"(?:\\.\\./)*(" + areas.join(u'|') + ")/(?:.*/)?(.*)\"");
    const QRegularExpression open("^(D|C|FR)_");
    int read = 0;
    for (const QString &area : areas) {
        for (QDirIterator files(root.filePath(area), {"*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
             files.hasNext(); ++read) {
            QFile file(files.next());
            ASSERT_TRUE(file.open(QIODevice::ReadOnly));
            for (const QRegularExpressionMatch &found : include.globalMatch(QString::fromUtf8(file.readAll())))
                EXPECT_TRUE(found.captured(1) == area || found.captured(2).contains(open))
                    << qPrintable(file.fileName() + ": " + found.captured());
        }
    }
    EXPECT_GT(read, 0);
}
