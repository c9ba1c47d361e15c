#include "support/TTestBooks.h"

#include "support/TTestServer.h"

#include <QProcess>

void ExpectBooksInOrder()
{
    QProcess check;
    check.setProcessChannelMode(QProcess::MergedChannels);
    check.start(QCoreApplication::applicationDirPath() + "/database/tests/books.py",
                {TTestServer::Instance().Socket()});
    const bool kept = check.waitForFinished(-1) && check.exitStatus() == QProcess::NormalExit && check.exitCode() == 0;
    EXPECT_TRUE(kept) << check.readAll().toStdString();
}
