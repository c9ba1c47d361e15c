#pragma once

#include <QMainWindow>

#include <functional>
#include <list>

class QDialog;
class QMimeData;

/// Where the program names what went nowhere.
struct TShownMain : QMainWindow
{
    TShownMain()
    {
        resize(800, 600);
        show();
    }
};

/// Somebody in front of the screen. A test tells beforehand what he does with each dialog that will open; one that
/// nobody expects fails the test and is closed, so that no test waits for ever.
///
///     TTestUser user;
///     user.Expect([](QDialog &dialog) { TTestUser::Type(dialog, "Nowa nazwa"); TTestUser::Press(dialog, "OK"); });
///
/// With the variable TEST_PICTURES set to a folder he leaves a picture of every dialog there.
class TTestUser : public QObject
{
public:
    TTestUser();
    /// Dialogs that were expected and did not come fail the test.
    ~TTestUser() override;

    using TAnswer = std::function<void(QDialog &dialog)>;
    void Expect(TAnswer answer);

    // What he does
    /// Brings a window that is no dialog to the front.
    static void TurnTo(QWidget &window);
    /// Into the field that has the focus; replaces what is selected there.
    static void Type(QWidget &window, const QString &text);
    static void Key(QWidget &window, Qt::Key key, Qt::KeyboardModifiers modifiers = {});
    /// The button with that caption, whatever its Alt key.
    static void Press(QWidget &window, const QString &caption);
    /// From another program, onto the middle of the widget.
    static void Drop(QWidget &widget, const QMimeData &what);
    // What he sees
    static bool Sees(const QWidget &window, const QString &text);
    /// Leaves a picture of it where those of the dialogs go.
    static void TakePicture(QWidget &window);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void Meet(QDialog &dialog);

    std::list<TAnswer> FAnswers;
};
