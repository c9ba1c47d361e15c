#pragma once

#include <QAbstractNativeEventFilter>
#include <QElapsedTimer>
#include <QPersistentModelIndex>
#include <QPoint>
#include <QPointer>
#include <QTimer>

class QKeyEvent;
class QMouseEvent;
class QWindow;

/// A key with Ctrl, or F1 and the like: no text is typed with it.
bool IsCommand(int key, Qt::KeyboardModifiers modifiers);
/// A command, or a menu's letter with Alt, which answers no question.
bool IsForBelow(const QWidget &question, int key, Qt::KeyboardModifiers modifiers);
/// Whether the key gives up what this question offers.
bool IsDeclined(const QWidget &question, int key, Qt::KeyboardModifiers modifiers);

/// Hands are quicker than windows. Keys typed while one opens or closes reach the one that comes, in their order; a
/// question gets none that were typed before anybody saw it, but letters behind the command that it belongs to, or
/// where somebody has answered it before (`Signs::Called`): there they may be its answer. One that each such command
/// asks (`Foreseen`, or `Keeps` on the way to another record) is known before it comes, and gets all of them. One that
/// offers something more (`Offers`) is declined by the next command. A list of what a typed text may mean (`Found`)
/// gives nothing to an Enter that was typed before anybody read it. What comes up under a pressed mouse takes no click
/// within the time of a double click.
class TSwiftHands : public QObject, public QAbstractNativeEventFilter
{
public:
    TSwiftHands();

    /// The last key had to wait.
    static bool Gives() { return FGives; }
    /// Before anybody gets the event: true when nobody does now.
    bool Keeps(QObject *receiver, QEvent *event);
    /// A press of the mouse has done all that it does.
    void Pressed(const QMouseEvent &press);
    /// The widget has its contents, and is about to appear.
    void Shows(QWidget &widget);
    /// The window shows others than those that the mouse was pressed on.
    void ContentsChanged(bool areMoved);

    bool nativeEventFilter(const QByteArray &type, void *message, qintptr *) override;

private:
    struct TKey
    {
        QEvent::Type Type;
        int Key;
        Qt::KeyboardModifiers Modifiers;
        QString Text;
        bool IsRepeated;
    };

    bool KeepsKey(const QWindow &window, QKeyEvent &key);
    bool IsForBeside(const QWidget &modal, const QKeyEvent &key);
    QString GiveUpKeys(QString typed = {});
    const TKey *LastTyped() const; // of those that wait
    bool IsReadBy(const QKeyEvent &key);
    bool HasLedOn(const QKeyEvent &key);
    bool KeepsMouse(const QWindow &window, const QMouseEvent &mouse);
    void WindowChanged();
    void PassEnter();
    void Deliver();
    void DeliverText();
    void WaitForWindow();

    QList<TKey> FKeys;
    QElapsedTimer FFirstKey;
    QPointer<const QWidget> FQuestion; // the last one
    QElapsedTimer FAsked;
    QElapsedTimer FBeside;      // since a click on a window that had to wait, or what was typed behind it
    bool FGoesOnBeside = false; // he has typed something since
    bool FIsCut = false;        // a word, by that question
    bool FIsCommand = false;    // the last key, with Ctrl or Alt, or Escape; or the last click, on a button or a menu
    bool FIsEscape = false;     // the last key
    bool FIsNext = false;       // it leads to the next record or the one before
    bool FIsNew = false;        // or to a new one
    bool FIsBehindNext = false, FHasTyped = false;
    bool FSavesByEnter = true;     // as most do, until somebody goes on without
    QPointer<const QWidget> FList; // it was open when a key was pressed
    QPersistentModelIndex FLeft;   // the cell in which Down was pressed
    bool FIsBehindRemark = false;  // and no key has been given since
    QTimer FDelivery;
    static inline bool FGives = false;
    int FGiven = 0; // keys that Qt has taken from the window system, and nobody has got yet
    bool FOpens = false;
    bool FComes = false; // a window that will have the keyboard

    // The last press of the mouse, and what it was meant for
    QPoint FPlace;
    ulong FPressed = 0;
    QPointer<const QWidget> FWindow, FTarget;
    QElapsedTimer FChanged; // since windows or their contents came or went
    bool FIsNoClick = false;
    bool FTyped = false; // since then
    bool FAreMoved = false;
};
