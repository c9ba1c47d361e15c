#pragma once

#include <QPoint>
#include <QProcess>
#include <QStringList>

class QWidget;

/// A screen that nobody sees, with a window manager as people have one. Test files called "...Hands_test.cpp" run on
/// it: what goes wrong between a click and a key is not seen without.
class TRealScreen
{
public:
    /// Before the application begins.
    TRealScreen();
    ~TRealScreen();

private:
    QProcess FScreen, FWindows;
};

/// Real keys and a real mouse, with the pauses of a person:
///
///     TTestHands(100).Click(*card.ControlOf("kwota")).Type("5000").Key("Tab").Go();
///
/// All of it is done by another program, so it goes on while a question is open. Go() comes back when it has been done
/// and taken in.
class TTestHands
{
public:
    /// Milliseconds after each click, word and key
    explicit TTestHands(int pause);

    /// Into the middle of the widget, or at a place in it
    TTestHands &Click(const QWidget &widget, QPoint place = {-1, -1});
    TTestHands &DoubleClick(const QWidget &widget, QPoint place = {-1, -1});
    TTestHands &RightClick(const QWidget &widget, QPoint place = {-1, -1});
    /// Pressed at one place and released at the other
    TTestHands &Drag(const QWidget &widget, QPoint from, QPoint to);
    TTestHands &Type(const QString &text);
    /// As xdotool names them: "Return", "ctrl+Down", "KP_Separator"
    TTestHands &Key(const QString &key);
    /// Pressed that long, as somebody does who isn't typing
    TTestHands &Hold(const QString &key, int milliseconds);
    TTestHands &Wait(int milliseconds);
    void Go();

private:
    TTestHands &Move(const QWidget &widget, QPoint place);
    TTestHands &Do(const QStringList &what);

    const int FPause;
    QStringList FOrders;
};
