#include <QDirIterator>

static QDir ProgramRoot()
{
    return QFileInfo(QCoreApplication::applicationDirPath() + "/database").canonicalFilePath() + "/..";
}

/// What the expression captures first, in all such files of a folder.
static QSet<QString> FindAll(const QString &folder, const QStringList &names, const QString &expression)
{
    QSet<QString> all;
    const QRegularExpression wanted(expression);
    for (QDirIterator files(ProgramRoot().filePath(folder), names, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
        QFile file(files.next());
        if (file.open(QIODevice::ReadOnly))
            for (const QRegularExpressionMatch &found : wanted.globalMatch(QString::fromUtf8(file.readAll())))
                all += found.captured(1).toLower();
    }
    return all;
}

// Else only running the statement would tell.
TEST(Areas, CallOnlyRoutinesThatThereAre)
{
    const QSet<QString> defined = FindAll("database/routines", {"*.sql"}, "CREATE OR REPLACE PROCEDURE (\\w+)");
    QSet<QString> called = FindAll("database/routines", {"*.sql"}, "\\bCALL (\\w+)\\(");
    for (const QString &folder : QString(BUSINESS_AREAS " framework shell reports").split(u' '))
        called += FindAll(folder, {"*.h", "*.cpp"}, "\\bCALL (\\w+)\\(");
    EXPECT_GT(called.size(), 100);
    EXPECT_EQ(QStringList((called - defined).values()).join(' '), "");
}

// The compiler lets no area call one above it. What is left to it is to open the windows of those below through places.
TEST(Areas, IncludeNoneOfEachOthersWindowsAndPresenters)
{
    const QDir root = ProgramRoot();
    const QStringList areas = QString(BUSINESS_AREAS).split(u' ');
    const QRegularExpression include("#include \"(?:\\.\\./)*(" + areas.join(u'|') + ")/(?:.*/)?(.*)\"");
    const QRegularExpression closed("^(E|F|G|R)_");
    int read = 0;
    for (const QString &area : areas) {
        for (QDirIterator files(root.filePath(area), {"*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
             files.hasNext(); ++read) {
            QFile file(files.next());
            ASSERT_TRUE(file.open(QIODevice::ReadOnly));
            for (const QRegularExpressionMatch &found : include.globalMatch(QString::fromUtf8(file.readAll())))
                EXPECT_TRUE(found.captured(1) == area || !found.captured(2).contains(closed))
                    << qPrintable(file.fileName() + ": " + found.captured());
        }
    }
    EXPECT_GT(read, 0);
}

// A table that somebody sees may be sorted by what the program changes in it: then Next leads astray.
TEST(Areas, GoThroughTheRowsOfATableByForEachRow)
{
    for (const QString &folder : QString(BUSINESS_AREAS " framework shell reports").split(u' '))
        EXPECT_EQ(QStringList(FindAll(folder, {"*.h", "*.cpp"}, "(\\w*(?:\\.|->)?First\\(\\);[^\\n]*Eof)").values())
                      .join('\n'),
                  "");
}
