#pragma once

#include <QApplication>

#include <exception>
#include <functional>
#include <memory>

class TSwiftHands;

/// The running program: it speaks Polish, has its icons, and catches errors in one place.
/// Labels, tool tips and message boxes show every text as it stands, because any may hold data. A label that wants
/// markup asks for it by setTextFormat(Qt::RichText) and escapes the data in it.
class TApplication : public QApplication
{
public:
    TApplication(int &argc, char **argv);
    ~TApplication() override;

    bool event(QEvent *event) override;
    bool notify(QObject *receiver, QEvent *event) override;

    /// Shows the error being handled as soon as the program is idle, an equal one only once. For code that no error may
    /// leave: item models, delegates, painting.
    static void HandleException();
    /// Runs it and shows its error. Qt's own windows are no place for errors to pass through; what they call back runs
    /// in here.
    static void Safely(const std::function<void()> &action);
    /// How errors are shown. Without it they are only logged.
    static std::function<void(const std::exception &error)> ShowError;

    /// A window shows other contents, or the same ones elsewhere: a click that was meant for the former ones is none.
    static void ContentsChanged(bool areMoved = false);

private:
    const std::unique_ptr<TSwiftHands> FHands;
};
