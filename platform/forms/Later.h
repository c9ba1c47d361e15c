#pragma once

#include <QTimer>

#include <functional>

/// Does it when the program is back in its loop, unless the owner is gone by then. For whatever may ask the server: a
/// posted call would also run while another statement is waited for, but timers rest then.
inline void Later(QObject *owner, std::function<void()> action)
{
    auto *const timer = new QTimer(owner);
    timer->setSingleShot(true);
    timer->callOnTimeout(timer, [timer, action = std::move(action)] {
        timer->setParent(nullptr); // the action may end its owner
        const auto done = qScopeGuard([timer] { timer->deleteLater(); });
        action();
    });
    timer->start(0);
}
