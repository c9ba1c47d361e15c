#pragma once

#include <QTimer>

/// Notices that nobody has touched keyboard or mouse for a while.
class TIdleLock : public QObject
{
    Q_OBJECT
public:
    TIdleLock();

    /// Nobody has proved who he is: what comes up by itself waits.
    inline static bool Locked = false;

    /// 0: never.
    void SetMinutes(int minutes);

Q_SIGNALS:
    void Idle();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QTimer FLoginTimer;
};
