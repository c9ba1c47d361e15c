#pragma once

#include <QTimer>

#include <functional>

/// Does it when the program is back in its loop, unless the owner is gone by then. For whatever may ask the server: a
/// posted call would also run while another statement is waited for, but timers rest then.
inline void Later(QObject *owner, std::function<void()> action)
{
    auto *const timer = new QTimer; // no child: a window that is being shown goes through its children
    QObject::connect(owner, &QObject::destroyed, timer, [timer] { timer->stop(), timer->deleteLater(); });
    timer->setSingleShot(true);
    timer->callOnTimeout(timer, [timer, action = std::move(action)] {
        const auto done = qScopeGuard([timer] { timer->deleteLater(); });
        action();
    });
    timer->start(0);
}
