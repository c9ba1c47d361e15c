#include "WindowSize.h"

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
