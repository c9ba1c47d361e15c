#include "TTestKeys.h"

QStringList DoubleKeys(const QWidget &window)
{
    QHash<QKeySequence, QStringList> owners;
    QSet<const QAction *> known;
    // Commands that stand in menus are the window's own, too.
    QList<const QWidget *> widgets{&window};
    for (const QWidget *widget : window.findChildren<QWidget *>())
        if (widget->isVisible() && widget->window() == &window)
            widgets += widget;
    for (const QWidget *widget : widgets)
        for (const QAction *action : widget->actions())
            if (action->shortcutContext() == Qt::WindowShortcut &&
                !std::exchange(known, known + QSet{action}).contains(action))
                for (const QKeySequence &key : action->shortcuts())
                    owners[key] += action->text();
    QStringList doubles;
    for (auto key = owners.cbegin(); key != owners.cend(); ++key)
        if (key->size() > 1)
            doubles += QStringLiteral("%1: %2").arg(key.key().toString(), key->join(QStringLiteral(", ")));
    return doubles;
}
