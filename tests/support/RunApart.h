#pragma once

#include <QCoreApplication>
#include <QFileInfo>
#include <QMap>
#include <QTemporaryDir>

#include <csignal>
#include <sys/prctl.h>

#include "TTestServer.h"

/// A disabled test of this file, as a program of its own: another workstation of the same server. It dies with this
/// program, and what it leaves behind goes.
struct TRunApart
{
    explicit TRunApart(const QString &test, const QMap<QString, int> &told = {})
    {
        const TTestServer &server = TTestServer::Instance();
        const QTemporaryDir temporary;
        QProcessEnvironment given = QProcessEnvironment::systemEnvironment();
        given.insert("TEST_SERVER_SOCKET", server.Socket());
        given.insert("TEST_SERVER_FOLDER", QFileInfo(server.SettingsFolder()).path());
        given.insert("TMPDIR", temporary.path());
        for (const auto &[name, value] : told.asKeyValueRange())
            given.insert(name, QString::number(value));
        QProcess program;
        program.setProcessEnvironment(given);
        program.setProcessChannelMode(QProcess::MergedChannels);
        program.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
        program.start(QCoreApplication::applicationFilePath(),
                      {"--gtest_also_run_disabled_tests", "--gtest_filter=" + test});
        program.waitForFinished(-1);
        ExitCode = program.exitCode();
        Said = program.readAll().toStdString();
    }

    int ExitCode;
    std::string Said;
};
