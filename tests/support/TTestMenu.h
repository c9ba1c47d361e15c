#pragma once

#include <QMenuBar>
#include <QtTest/QTest>

#include "support/TTestUser.h"
#include "support/Waits.h"

/// From the menu of the list's commands, or the one that the letter opens, by the arrow keys.
inline void ChooseFromDataMenu(QWidget &main, const QStringList &way, Qt::Key letter = Qt::Key_D)
{
    TTestUser::TurnTo(main);
    QTest::keyClick(main.findChild<QMenuBar *>(QString(), Qt::FindDirectChildrenOnly), letter, Qt::AltModifier);
    for (const QString &caption : way) {
        EXPECT_SOON(QApplication::activePopupWidget());
        auto *const menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        const auto isThere = [&] {
            return menu->activeAction() && menu->activeAction()->text().remove(u'&') == caption;
        };
        for (int step = 0; step < menu->actions().size() && !isThere(); ++step)
            QTest::keyClick(menu, Qt::Key_Down);
        ASSERT_TRUE(isThere()) << qPrintable(caption);
        QTest::keyClick(menu, Qt::Key_Return);
    }
}
