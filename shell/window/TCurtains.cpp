#include "TCurtains.h"

#include <QToolTip>

namespace {

/// Covers one window, whatever size it is given and whatever is put into it.
class TCurtain : public QLabel
{
public:
    TCurtain(const QString &text, QWidget &window) : QLabel(text, &window), FWindow(&window)
    {
        setAlignment(Qt::AlignCenter);
        setWordWrap(true);
        setAutoFillBackground(true);
        window.installEventFilter(this);
        HideTitle();
        Cover();
        show();
    }
    ~TCurtain() override
    {
        if (!FWindow)
            return;
        FWindow->removeEventFilter(this);
        FWindow->setWindowTitle(FTitle);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::WindowTitleChange && FWindow->windowTitle() != text())
            HideTitle();
        else if (event->type() == QEvent::Resize || event->type() == QEvent::ChildPolished)
            Cover();
        return false;
    }

private:
    void HideTitle()
    {
        FTitle = FWindow->windowTitle();
        FWindow->setWindowTitle(text());
    }
    void Cover()
    {
        setGeometry(FWindow->rect());
        raise();
    }

    QPointer<QWidget> FWindow;
    QString FTitle;
};

} // namespace

TCurtains::TCurtains(const QString &text)
{
    QToolTip::hideText();
    for (QWidget *const window : QApplication::topLevelWidgets()) {
        if (window->isVisible() && window->windowType() == Qt::Popup)
            window->hide();
        else if (window->isVisible() && window->windowType() != Qt::ToolTip)
            FCurtains.emplace_back(new TCurtain(text, *window));
    }
}

TCurtains::~TCurtains()
{
    for (const QPointer<QWidget> &curtain : FCurtains)
        delete curtain;
}
