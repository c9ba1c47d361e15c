#pragma once

#include <QTimer>

#include "framework/reports/IApplicationMailSender.h"
#include "shell/start/TModule.h"

class QThread;

/// The program's post office. It also sends, in the background, what the server has queued: a routine cannot send mail.
/// Each queued letter is taken by one workstation.
class TApplicationMailSender : public QObject, public IApplicationMailSender
{
    Q_OBJECT
public:
    TApplicationMailSender();
    ~TApplicationMailSender() override;

    bool SendDirect(TMail mail) override;
    void SendDirectPlain(TMail mail) override;

    /// Without waiting for the next look at the queue.
    void SendQueuedSoon();

private:
    void LookAtQueue();
    void SendQueued(qint64 number);
    void NoteSent();

    QTimer FNextLook;
    std::unique_ptr<QThread> FSending;
    qint64 FNumber = 0;
    QString FLost; // the user has not been told yet
    // Written by the thread
    QString FFailure;
    bool FUnconfirmed = false;
};

extern TModule<TApplicationMailSender> DMail;
