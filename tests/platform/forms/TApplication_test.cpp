#include "platform/forms/TApplication.h"

#include <QMessageBox>
#include <QToolTip>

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

TEST_F(TApplication, DataIsNeverReadAsMarkup)
{
    const QString name = "<b>Stal</b><img src=x width=900 height=900>";
    QWidget card;
    auto *const column = new QVBoxLayout(&card);
    auto *const early = new QLabel(name), *const late = new QLabel, *const meant = new QLabel(name);
    meant->setTextFormat(Qt::RichText);
    column->addWidget(early);
    column->addWidget(late);
    card.show();
    late->setText(name);
    EXPECT_LT(card.sizeHint().height(), 900);
    column->addWidget(meant);
    EXPECT_GE(meant->sizeHint().height(), 900);

    QMessageBox message(QMessageBox::Warning, {}, name);
    message.setInformativeText(name);
    message.show();
    EXPECT_LT(message.sizeHint().height(), 900);

    QToolTip::showText({}, name, &card);
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto tip = std::ranges::find(windows, Qt::ToolTip, &QWidget::windowType);
    ASSERT_NE(tip, windows.end());
    EXPECT_LT((*tip)->height(), 900);
    QToolTip::hideText();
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
