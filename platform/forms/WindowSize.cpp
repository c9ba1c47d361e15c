#include "WindowSize.h"

#include "Signs.h"

QWidget *WindowInUse()
{
    static QList<QPointer<QWidget>> lately; // the latest first
    QWidget *active =
        QApplication::activeModalWidget() ? QApplication::activeModalWidget() : QApplication::activeWindow();
    if (active && active->property(Signs::Passing).toBool() && active->parentWidget())
        active = active->parentWidget()->window(); // that one may not have got its place yet
    if (active) {
        lately.removeIf([&](const QPointer<QWidget> &window) { return !window || window == active; });
        lately.prepend(active);
        return active;
    }
    // Right after a dialog has closed, the desktop has not yet said who comes next: whoever was there before it.
    for (const QPointer<QWidget> &window : std::as_const(lately))
        if (window && window->isVisible())
            return window;
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto found = std::find_if(windows.begin(), windows.end(), [](const QWidget *window) {
        return window->windowType() == Qt::Window && window->isVisible();
    });
    return found == windows.end() ? nullptr : *found;
}

QSize LargestSize(const QWidget *window, const QSize &room)
{
    const int line = window->fontMetrics().height();
    return room - QSize(line, line * 5 / 2);
}

QSize LargestSize(const QWidget *window)
{
    return LargestSize(window, window->screen()->availableSize());
}

int WidthForTitle(const QWidget *window)
{
    QFont bold = window->font();
    bold.setBold(true);
    const QFontMetrics type(bold);
    // The desktop adds the program's name, an icon and its buttons.
    const QString title = window->windowTitle() + " — " + QGuiApplication::applicationDisplayName();
    return qMin(type.horizontalAdvance(title) * 11 / 10 + type.height() * 7, LargestSize(window).width() * 2 / 3);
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
    window->resize(size.boundedTo(LargestSize(window)));
}

void StoreWindowSize(const QWidget *window)
{
    if (!window->objectName().isEmpty() && !window->isMaximized())
        QSettings().setValue(KeyOf(window), QSizeF(window->size()) / window->fontMetrics().height());
}
