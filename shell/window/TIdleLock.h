#pragma once

#include <QTimer>

/// Notices that nobody has touched keyboard or mouse for a while.
class TIdleLock : public QObject
{
    Q_OBJECT
public:
    TIdleLock();

    /// 0: never.
    void SetMinutes(int minutes);

Q_SIGNALS:
    void Idle();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QTimer FLoginTimer;
};
