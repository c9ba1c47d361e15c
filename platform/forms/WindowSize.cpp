#include "WindowSize.h"

QWidget *WindowInUse()
{
    if (QWidget *const modal = QApplication::activeModalWidget())
        return modal;
    if (QWidget *const active = QApplication::activeWindow())
        return active;
    // Right after a dialog has closed, the desktop has not yet said who comes next.
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto found = std::find_if(windows.begin(), windows.end(), [](const QWidget *window) {
        return window->windowType() == Qt::Window && window->isVisible();
    });
    return found == windows.end() ? nullptr : *found;
}

static QString KeyOf(const QWidget *window)
{
    return QStringLiteral("Windows/%1").arg(window->objectName());
}

void RestoreWindowSize(QWidget *window)
{
    if (window->objectName().isEmpty())
        return;
    const QSizeF lines = QSettings().value(KeyOf(window)).toSizeF();
    if (lines.isEmpty())
        return;
    const QSize size = (lines * window->fontMetrics().height()).toSize();
    window->resize(size.boundedTo(window->screen()->availableSize()));
}

void StoreWindowSize(const QWidget *window)
{
    if (!window->objectName().isEmpty() && !window->isMaximized())
        QSettings().setValue(KeyOf(window), QSizeF(window->size()) / window->fontMetrics().height());
}
