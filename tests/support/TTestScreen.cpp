#include "TTestScreen.h"

#include <QtTest/QTest>

#include "TTestUser.h"
#include "platform/forms/WindowSize.h"

QStringList TooLargeForSmallScreens(QWidget &window)
{
    constexpr int taskBar = 40;
    const QSize room = LargestSize(&window, {1366, 768 - taskBar}), before = window.size();
    QStringList faults;
    const auto look = [&](const QString &page) {
        for (int round = 0; round < 10; ++round) // each level of layouts tells the next
            QCoreApplication::processEvents();
        TTestUser::TakePicture(window);
        QSize excess = window.size() - room;
        for (const QScrollArea *const area : window.findChildren<QScrollArea *>())
            if (area->isVisible())
                excess =
                    excess.expandedTo({area->horizontalScrollBar()->maximum(), area->verticalScrollBar()->maximum()});
        if (excess.width() > 0 || excess.height() > 0)
            faults += QString("%1, %2: %3 too wide, %4 too high")
                          .arg(window.objectName(), page)
                          .arg(excess.width())
                          .arg(excess.height());
    };
    window.resize(room);
    if (auto *const pages = window.findChild<QTabWidget *>()) {
        const int front = pages->currentIndex();
        for (int page = 0; page < pages->count(); ++page)
            if (pages->isTabVisible(page)) {
                pages->setCurrentIndex(page);
                look(pages->tabText(page));
            }
        pages->setCurrentIndex(front);
    } else {
        look(window.windowTitle());
    }
    window.resize(before);
    return faults;
}
