#pragma once

#include <QFile>

#include "framework/reports/IApplicationMailSender.h"

/// Takes the program's mail while it lives.
struct TTestPost : IApplicationMailSender
{
    TTestPost() { ApplicationMailSender = this; }
    ~TTestPost() override { ApplicationMailSender = FFormer; }

    bool SendDirect(TMail mail) override { return SendDirectPlain(mail), true; }
    void SendDirectPlain(TMail mail) override
    {
        for (const QString &file : mail.Attachments)
            EXPECT_TRUE(QFile::exists(file)) << qPrintable(file);
        Sent += mail;
    }

    QList<TMail> Sent;

private:
    IApplicationMailSender *const FFormer = ApplicationMailSender;
};
