#include "TActionCore.h"

#include <QAbstractEventDispatcher>
#include <QElapsedTimer>
#include <QTimer>

#include "framework/props/IUser.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TPause.h"

namespace {

/// Keeps the actions of the windows in use up to date.
class TIdleUpdate : public QObject
{
public:
    static TIdleUpdate &Instance()
    {
        static QPointer<TIdleUpdate> instance;
        if (!instance)
            instance = new TIdleUpdate;
        return *instance;
    }

    void Add(QWidget *window, TActionCore *action) { FActions[window] += action; }
    void Remove(QWidget *window, TActionCore *action)
    {
        QList<TActionCore *> &actions = FActions[window];
        actions.removeOne(action);
        if (actions.isEmpty())
            FActions.remove(window);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::ShortcutOverride)
            return false;
        // A key decides by the state of now, not by that of a moment ago. What waits may bring the row that it is for.
        if (IsCommand(QKeySequence(static_cast<QKeyEvent *>(event)->keyCombination())))
            TPause::EndAll();
        Update();
        // Escape closes the list that is open, and not the window below it.
        const bool closesList =
            static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape && QApplication::activePopupWidget();
        if (closesList)
            event->accept();
        return closesList;
    }

private:
    TIdleUpdate() : QObject(qApp)
    {
        qApp->installEventFilter(this);
        connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this,
                &TIdleUpdate::Idle);
        FLater.setSingleShot(true);
    }

    bool IsCommand(const QKeySequence &key) const
    {
        return std::ranges::any_of(FActions, [&key](const QList<TActionCore *> &actions) {
            return std::ranges::any_of(actions, [&key](const TActionCore *one) { return one->shortcut() == key; });
        });
    }

    void Idle()
    {
        constexpr int pause = 50; // ms: moving the mouse makes the program idle a thousand times a second
        if (!FUpdated.isValid() || FUpdated.hasExpired(pause))
            Update();
        else if (!FLater.isActive())
            FLater.start(pause); // its end is another idle moment
    }

    void Update()
    {
        const QWidget *const inUse =
            QApplication::activeModalWidget() ? QApplication::activeModalWidget() : QApplication::activeWindow();
        for (QWidget *const window : FActions.keys())
            if (window->isVisible() && (!inUse || window->window() == inUse))
                for (TActionCore *const action : FActions.value(window))
                    action->Refresh();
        FUpdated.start();
        FLater.stop();
    }

    QHash<QWidget *, QList<TActionCore *>> FActions;
    QElapsedTimer FUpdated;
    QTimer FLater;
};

} // namespace

TActionCore::TActionCore(QWidget *window, const TCommand &command)
    : QAction(command.Caption, window), FWindow(window), FCommand(command)
{
    if (!command.Icon.isEmpty())
        setIcon(QIcon::fromTheme(command.Icon));
    SetKey(command.Key);
    setCheckable(bool(command.Checked));
    connect(this, &QAction::triggered, this, &TActionCore::Execute);
    window->addAction(this);
    TIdleUpdate::Instance().Add(window, this);
}

TActionCore::~TActionCore()
{
    TIdleUpdate::Instance().Remove(FWindow, this);
}

/// A part of a window may mean something else by a key than the rest of it, and a window than all others: whoever is
/// there means that.
bool TActionCore::event(QEvent *event)
{
    const auto *const pressed = event->type() == QEvent::Shortcut ? static_cast<QShortcutEvent *>(event) : nullptr;
    for (QWidget *part = pressed && pressed->isAmbiguous() ? QApplication::focusWidget() : nullptr; part;
         part = part->parentWidget())
        for (QAction *const action : part->actions())
            if (action->isEnabled() && action->shortcuts().contains(pressed->key())) {
                action->trigger();
                return true;
            }
    return QAction::event(event);
}

void TActionCore::SetKey(const QString &key)
{
    setShortcut(QKeySequence(key));
    QString hint = iconText();
    if (!key.isEmpty())
        hint += QStringLiteral(" (%1)").arg(shortcut().toString(QKeySequence::NativeText));
    setToolTip(hint);
}

void TActionCore::Refresh()
{
    const TTelling telling;
    try {
        Update();
    } catch (...) {
        setEnabled(false);
    }
}

void TActionCore::Update()
{
    const Right &right = FCommand.Needs;
    const bool allowed = right.Place.isEmpty() || !User || User->GetLevel(right.Place) >= right.Level;
    setVisible(allowed && (!FCommand.Visible || FCommand.Visible()));
    if (!isVisible())
        return;
    setEnabled(!FCommand.Enabled || FCommand.Enabled());
    if (FCommand.Checked)
        setChecked(FCommand.Checked());
}

void TActionCore::Execute()
{
    if (!property(Signs::Discards).toBool())
        TakeWhatIsTyped();
    // The row that it was given for may be gone by what had waited.
    if (TPause::EndAll())
        Refresh();
    if (FCommand.Execute && isEnabled())
        FCommand.Execute();
    Refresh();
}
