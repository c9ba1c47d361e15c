#include "platform/forms/TApplication.h"

#include "platform/data/EError.h"

namespace {

class TApplication : public testing::Test
{
protected:
    TApplication() : Before(::TApplication::ShowError)
    {
        ::TApplication::ShowError = [this](const std::exception &error) { Shown += QString::fromUtf8(error.what()); };
    }
    ~TApplication() override { ::TApplication::ShowError = Before; }

    QStringList Shown;
    std::function<void(const std::exception &)> Before;
};

/// Fails whenever it is painted.
class TBrokenWidget : public QWidget
{
protected:
    void paintEvent(QPaintEvent *) override { throw EError("Nie ma czego malować."); }
};

TEST_F(TApplication, ShowsErrorsOfButtonsMenusAndTimers)
{
    QPushButton button;
    QObject::connect(&button, &QPushButton::clicked, [] { throw EError("Przycisk"); });
    QMenu menu;
    QAction *const action = menu.addAction("Zapisz", [] { throw EError("Menu"); });
    QTimer::singleShot(0, [] { throw EError("Zegar"); });
    QTimer::singleShot(0, [] { throw EAbort(); });

    QKeyEvent space(QEvent::KeyPress, Qt::Key_Space, {}), release(QEvent::KeyRelease, Qt::Key_Space, {});
    QCoreApplication::sendEvent(&button, &space);
    QCoreApplication::sendEvent(&button, &release);
    menu.popup({});
    menu.setActiveAction(action);
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, {});
    QCoreApplication::sendEvent(&menu, &enter);
    for (int i = 0; i < 5; ++i)
        QCoreApplication::processEvents();

    Shown.sort();
    EXPECT_EQ(Shown, (QStringList{"Menu", "Przycisk", "Zegar"}));
}

TEST_F(TApplication, AWindowThatCannotBePaintedTellsOnce)
{
    ::TApplication::ShowError = [this](const std::exception &error) {
        Shown += QString::fromUtf8(error.what());
        // The message covers the window, which is painted again and again.
        for (QWidget *window : QApplication::topLevelWidgets())
            window->repaint();
        QCoreApplication::processEvents();
    };
    TBrokenWidget widget;
    widget.show();
    for (int i = 0; i < 5; ++i)
        QCoreApplication::processEvents();
    EXPECT_EQ(Shown, QStringList{"Nie ma czego malować."});
}

} // namespace
