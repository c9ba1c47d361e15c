#include "TPersistForm.h"

#include <QMenuBar>
#include <QWindow>

#include "IAppTree.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/TModalResult.h"
#include "platform/forms/WindowSize.h"

IAppTree *AppTree = nullptr;

TPersistForm::TPersistForm(const QString &name) : FName(name)
{
    setObjectName(name);
    setContextMenuPolicy(Qt::NoContextMenu); // else Qt offers to hide tool bars
    resize(QSize(64, 36) * fontMetrics().height());
}

TPersistForm::~TPersistForm()
{
    if (FLoop)
        FLoop->quit();
}

void TPersistForm::SetSysId(int sysId)
{
    if (sysId < 0 || sysId == FSysId)
        return;
    FSysId = sysId;
    setObjectName(FName + QString::number(sysId));
    UpdateCaption();
}

void TPersistForm::SetCaptionSuffix(const QString &text)
{
    if (text == FCaptionSuffix)
        return;
    FCaptionSuffix = text;
    UpdateCaption();
}

void TPersistForm::UpdateCaption()
{
    if (!AppTree || FSysId < 0)
        return;
    const QString place = AppTree->GetCaption(FSysId);
    const bool both = !place.isEmpty() && !FCaptionSuffix.isEmpty();
    if (!place.isEmpty() || !FCaptionSuffix.isEmpty())
        setWindowTitle(place + (both ? QStringLiteral(" - ") : QString()) + FCaptionSuffix);
    if (const QIcon icon = AppTree->GetIcon(FSysId); !icon.isNull())
        setWindowIcon(icon);
}

// Operations

void TPersistForm::EnablePresent(TGUIPresentType type, bool enabled)
{
    FEnabled[type] = enabled;
    if (enabled)
        FVisible[type] = true;
}

void TPersistForm::ShowPresent(TGUIPresentType type, bool visible)
{
    FVisible[type] = visible;
}

void TPersistForm::ExecutePresent(TGUIPresentType type)
{
    if (!GetPresentVisible(type) || !GetPresentEnabled(type))
        return;
    switch (type) {
    case vprNew:
        return DoNew();
    case vptEdit:
        return DoEdit();
    case vptDelete:
        return DoDelete();
    case vptPrint:
        return DoPrint();
    case vptPreview:
        return DoPreview();
    case vptSendMail:
        return DoSendMail();
    default:
        return;
    }
}

void TPersistForm::Notify(const QString &text)
{
    if (text.compare(QLatin1String("REFRESH"), Qt::CaseInsensitive) == 0)
        RefreshView();
}

// Showing

/// In the middle of the other one, as far as the screen goes. The title, which stands above the place given, has to
/// stay within reach.
static void PlaceAbove(QWidget &window, const QWidget &other)
{
    RestoreWindowSize(&window);
    const QRect screen = other.screen()->availableGeometry();
    const int title = window.style()->pixelMetric(QStyle::PM_TitleBarHeight);
    const QPoint place = other.geometry().center() - window.rect().center();
    window.move(qMax(screen.left(), place.x()), qMax(screen.top() + title, place.y()));
}

int TPersistForm::ShowModal()
{
    if (FLoop)
        return mrNone;
    TSaveScope::CheckMayAsk(windowTitle());
    QWidget *const below = WindowInUse();
    FModalResult = mrCancel;
    setWindowModality(Qt::ApplicationModal);
    create();
    if (below && below != this && below->windowHandle()) {
        windowHandle()->setTransientParent(below->windowHandle());
        PlaceAbove(*this, *below);
    }

    const QPointer<TPersistForm> self = this;
    QEventLoop loop;
    FLoop = &loop;
    show();
    activateWindow();
    loop.exec(QEventLoop::DialogExec);
    if (!self)
        return mrCancel;
    FLoop = nullptr;
    setWindowModality(Qt::NonModal);
    return FModalResult;
}

void TPersistForm::CloseWith(int modalResult)
{
    const int before = std::exchange(FModalResult, modalResult);
    if (!close())
        FModalResult = before;
}

void TPersistForm::showEvent(QShowEvent *event)
{
    if (isWindow() && !event->spontaneous())
        RestoreWindowSize(this);
    QMainWindow::showEvent(event);
    for (QAction *const action : actions())
        if (auto *const command = qobject_cast<TActionCore *>(action))
            command->Refresh(); // before anybody sees what is not for him
}

void TPersistForm::hideEvent(QHideEvent *event)
{
    QMainWindow::hideEvent(event);
    if (event->spontaneous())
        return; // minimised
    if (isWindow())
        StoreWindowSize(this);
    if (FLoop)
        FLoop->quit();
}

// Commands

TActionCore *TPersistForm::AddAction(const TCommand &command, QWidget *place)
{
    auto *const action = new TActionCore(this, command);
    if (place)
        place->addAction(action);
    return action;
}

QMenu *TPersistForm::Menu(const QString &caption)
{
    for (QAction *const action : menuBar()->actions())
        if (action->menu() && action->text() == caption)
            return action->menu();
    return menuBar()->addMenu(caption);
}
