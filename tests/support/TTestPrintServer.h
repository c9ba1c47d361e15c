#pragma once

#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

#include "platform/reports/ReportPrinting.h"

/// A print system of the test's own, with one printer that writes nowhere.
class TTestPrintServer
{
public:
    TTestPrintServer()
    {
        const QString folder = Folder.path();
        for (const char *name : {"root", "root/ppd", "spool", "cache", "state"})
            QDir(folder).mkdir(name);
        Write("cupsd.conf", "Listen " + folder +
                                "/socket\nBrowsing Off\nDefaultAuthType None\n"
                                "<Location />\nAllow all\n</Location>\n"
                                "<Policy default>\n<Limit All>\nAllow all\n</Limit>\n</Policy>\n");
        Write("cups-files.conf", "FileDevice Yes\nUser nobody\nGroup nogroup\nServerRoot " + folder +
                                     "/root\nRequestRoot " + folder + "/spool\nCacheDir " + folder +
                                     "/cache\nStateDir " + folder + "/state\nTempDir " + folder +
                                     "/spool\nAccessLog stderr\nErrorLog stderr\nPageLog stderr\n");
        Write("root/printers.conf", "<DefaultPrinter Magazyn>\nInfo Drukarka w magazynie\n"
                                    "DeviceURI file:///dev/null\nState Idle\nAccepting Yes\n</DefaultPrinter>\n");
        Write("root/ppd/Magazyn.ppd", QString::fromUtf8(Driver));
        Server.setStandardErrorFile(folder + "/log");
        Server.start("/usr/sbin/cupsd", {"-f", "-c", folder + "/cupsd.conf", "-s", folder + "/cups-files.conf"});
        qputenv("CUPS_SERVER", (folder + "/socket").toUtf8());
        for (int i = 0; i < 100 && ListPrinters().isEmpty(); ++i)
            QThread::msleep(50);
    }
    ~TTestPrintServer()
    {
        Server.terminate();
        Server.waitForFinished();
    }

    /// What the print system was given as its n-th job, and with which options.
    QByteArray Job(int number) const { return Spooled(QStringLiteral("d%1-001"), number); }
    QByteArray OptionsOf(int number) const { return Spooled(QStringLiteral("c%1"), number); }
    QTemporaryDir Folder;
    QProcess Server;

private:
    /// What it knows of the printer: two papers, two bins, both sides.
    static constexpr char Driver[] = R"ppd(*PPD-Adobe: "4.3"
*FormatVersion: "4.3"
*FileVersion: "1.0"
*LanguageVersion: English
*LanguageEncoding: ISOLatin1
*PCFileName: "TEST.PPD"
*Manufacturer: "Test"
*Product: "(Test)"
*ModelName: "Test"
*ShortNickName: "Test"
*NickName: "Test"
*PSVersion: "(3010.000) 0"
*cupsFilter2: "application/pdf application/pdf 0 -"
*OpenUI *PageSize/Paper: PickOne
*DefaultPageSize: A4
*PageSize A4/A4: ""
*PageSize A5/A5: ""
*CloseUI: *PageSize
*DefaultImageableArea: A4
*ImageableArea A4/A4: "12 12 583 830"
*ImageableArea A5/A5: "12 12 408 583"
*DefaultPaperDimension: A4
*PaperDimension A4/A4: "595 842"
*PaperDimension A5/A5: "420 595"
*OpenUI *InputSlot/Source: PickOne
*DefaultInputSlot: Upper
*InputSlot Upper/Upper: ""
*InputSlot Lower/Lower: ""
*CloseUI: *InputSlot
*OpenUI *Duplex/Sides: PickOne
*DefaultDuplex: None
*Duplex None/Off: ""
*Duplex DuplexNoTumble/Long Edge: ""
*CloseUI: *Duplex
)ppd";

    QByteArray Spooled(const QString &name, int number) const
    {
        QFile file(Folder.filePath("spool/" + name.arg(number, 5, 10, QChar(u'0'))));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void Write(const char *name, const QString &text) const
    {
        QFile file(Folder.filePath(name));
        if (file.open(QIODevice::WriteOnly))
            file.write(text.toUtf8());
    }
};
