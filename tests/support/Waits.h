#pragma once

#include <QtTest/QTest>

// A test waits for what it needs, never for a fixed time: the machine may be busy.

/// The program runs until the condition holds, or the test fails.
#define EXPECT_SOON(condition) EXPECT_TRUE(QTest::qWaitFor([&] { return bool(condition); }, 30'000)) << #condition

/// What it, or anything in it, has put off for a moment has been done: a search that waits for a pause in the typing.
inline void WaitForPause(const QObject &owner, Qt::FindChildOptions options = Qt::FindChildrenRecursively)
{
    const auto isPending = [](const QTimer *timer) {
        return timer->isSingleShot() && timer->isActive() && timer->interval() < 1000;
    };
    QCoreApplication::processEvents();
    EXPECT_SOON(std::ranges::none_of(owner.findChildren<QTimer *>(options), isPending));
}

/// Errors are shown a moment after they were raised: by now they have been, and were answered.
inline void WaitForErrors()
{
    WaitForPause(*qApp, Qt::FindDirectChildrenOnly);
}
