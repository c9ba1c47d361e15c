#pragma once

#include <QStringList>

struct TMail
{
    QString From, To, Subject, Body;
    QStringList Attachments;
};

/// Sends mail without asking the user.
class IMailSend
{
public:
    virtual ~IMailSend() = default;
    /// Raises when it cannot.
    virtual void Send(const TMail &mail) = 0;
};

/// Null while the program cannot send any: commands that need it are hidden.
extern IMailSend *MailSend;
