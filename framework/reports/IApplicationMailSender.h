#pragma once

#include <QStringList>

/// Sends what the program has made by mail. Commands that mail are hidden while there is none.
class IApplicationMailSender
{
public:
    virtual ~IApplicationMailSender() = default;
    /// The user sees and may change the message when it is interactive. False when he gave up; what fails raises.
    virtual bool SendFiles(const QStringList &files, const QString &subject, bool interactive) = 0;
};

extern IApplicationMailSender *ApplicationMailSender;
