#pragma once

#include <QAction>
#include <QScopedValueRollback>

#include <functional>

/// While one lives, a window tells how things stand. Nobody has given a command then, so nobody is asked what he means.
class TTelling
{
public:
    static bool IsOn() { return On; }

private:
    static inline bool On = false;
    const QScopedValueRollback<bool> FOn{On, true};
};

/// What the user must be allowed to do for a command to be there, by the name of a place and a level.
struct Right
{
    QString Place;
    int Level = 1;
};

/// A command as a menu shows it: what it is called, its key, the right it needs, what it does. The rest has names:
///
///     AddAction({"Pokaż obroty towaru...", "F7", Right{"Obroty_Towaru"}, [this] { ShowTurnover(); }});
///     AddAction({.Caption = "Filtruj", .Icon = "view-filter", .Execute = ..., .Checked = ...});
struct TCommand
{
    QString Caption;
    QString Key;
    Right Needs;
    std::function<void()> Execute;
    QString Icon; // its name in the theme
    // Asked again whenever the program is idle; the others only while it is visible.
    std::function<bool()> Visible, Enabled, Checked;
    bool ForMany = false; // in a list: for all records that are chosen there, and so also for a group's heading
    bool ForOne = false;  // in a list: makes or changes something of one record, so who has ticked others is asked
};

/// An action of a window. When the program is idle, each action of a window in use is brought up to date, so that
/// nobody has to tell it about changes; the same happens right before a key is looked up.
class TActionCore : public QAction
{
    Q_OBJECT
public:
    /// The command's key works while the window is in use.
    TActionCore(QWidget *window, const TCommand &command);
    ~TActionCore() override;

    /// Brings it up to date at once.
    void Refresh();
    /// Another picture or key than its kind has.
    void SetKey(const QString &key);

protected:
    bool event(QEvent *event) override;
    /// Sets what is seen of it. An error leaves it disabled.
    virtual void Update();

private:
    void Execute();

    QWidget *const FWindow;
    const TCommand FCommand;
};
