#include "TIdleLock.h"

TIdleLock::TIdleLock()
{
    FLoginTimer.callOnTimeout(this, &TIdleLock::Idle);
    qApp->installEventFilter(this);
}

void TIdleLock::SetMinutes(int minutes)
{
    const std::chrono::minutes wait(minutes);
    if (minutes <= 0)
        FLoginTimer.stop();
    else if (!FLoginTimer.isActive() || FLoginTimer.intervalAsDuration() != wait)
        FLoginTimer.start(wait);
}

bool TIdleLock::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseMove:
    case QEvent::MouseButtonRelease:
    case QEvent::Wheel:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        if (FLoginTimer.isActive())
            FLoginTimer.start();
        break;
    default:
        break;
    }
    return false;
}
