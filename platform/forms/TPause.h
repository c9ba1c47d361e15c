#pragma once

#include <QPointer>
#include <QTimer>
#include <QTimerEvent>

/// What waits for a pause, as more may be typed or chosen. Whoever gives a command means the list that he has asked
/// for, not the one before it: whatever waits is done first.
class TPause : public QTimer
{
public:
    TPause()
    {
        setSingleShot(true);
        All += this;
    }
    ~TPause() override { All.removeOne(this); }

    /// False when nothing has waited.
    static bool EndAll()
    {
        bool hasWaited = false;
        for (const QPointer<TPause> &one : QList<QPointer<TPause>>(All.cbegin(), All.cend()))
            if (one && one->isActive()) {
                hasWaited = true;
                QTimerEvent now(one->timerId());
                one->timerEvent(&now);
            }
        return hasWaited;
    }

private:
    static inline QList<TPause *> All;
};
