#include "TPersistForm.h"

#include <QMenuBar>
#include <QWindow>

#include "IAppTree.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/Later.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TModalResult.h"
#include "platform/forms/TPause.h"
#include "platform/forms/TypedWork.h"
#include "platform/forms/WindowSize.h"

IAppTree *AppTree = nullptr;

TPersistForm::TPersistForm(const QString &name) : FName(name)
{
    setObjectName(name);
    setContextMenuPolicy(Qt::NoContextMenu); // else Qt offers to hide tool bars
    setAnimated(false); // a list that loads slowly while it is shown would outlive the animation that shows it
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
    FSwitchedOff[type] = !enabled;
    if (enabled)
        FVisible[type] = true;
}

void TPersistForm::ShowPresent(TGUIPresentType type, bool visible)
{
    FVisible[type] = visible;
}

void TPersistForm::ExecutePresent(TGUIPresentType type)
{
    if (!GetPresentVisible(type) || !GetPresentEnabled(type) || (type != vprNew && !EndSearches(*this)))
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

/// In the middle of the other one, as far as the screen goes: title and last line stay within reach.
static void PlaceAbove(QWidget &window, const QWidget &other)
{
    RestoreWindowSize(&window);
    const QRect screen = other.screen()->availableGeometry();
    const QSize largest = LargestSize(&window, screen.size());
    // The desktop has not framed it yet, so the place is that of its inside; most of the frame is the title.
    const QSize frame = screen.size() - largest, free = largest - window.size();
    const QPoint first = screen.topLeft() + QPoint(frame.width() / 2, frame.height() * 4 / 5);
    const QPoint shift = other.geometry().center() - window.rect().center() - first;
    const QPoint place(qMax(0, qMin(shift.x(), free.width())), qMax(0, qMin(shift.y(), free.height())));
    window.setGeometry({first + place, window.size()});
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
    if (FModalResult != mrCancel)
        ShowAllRowsIn(*this);
    return FModalResult;
}

void TPersistForm::CloseWith(int modalResult)
{
    if (modalResult != mrCancel)
        TPause::EndAll();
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

// Files and texts from other programs

static std::optional<TDropped> DroppedBy(const QDropEvent &event)
{
    if (event.source() || !event.possibleActions().testFlag(Qt::CopyAction))
        return std::nullopt;
    TDropped dropped;
    for (const QUrl &url : event.mimeData()->urls())
        if (url.isLocalFile())
            dropped.Files += url.toLocalFile();
    if (dropped.Files.isEmpty())
        dropped.Text = event.mimeData()->text();
    return dropped.Files.isEmpty() && dropped.Text.isEmpty() ? std::nullopt : std::optional(dropped);
}

/// Never as a move: the other program would delete the file.
static void AcceptCopy(QDropEvent &event)
{
    event.setDropAction(Qt::CopyAction);
    event.accept();
}

void TPersistForm::AcceptDrops(const std::function<void(const TDropped &)> &handle)
{
    FHandleDrop = handle;
    setAcceptDrops(bool(handle));
}

void TPersistForm::dragEnterEvent(QDragEnterEvent *event)
{
    if (FHandleDrop && DroppedBy(*event))
        AcceptCopy(*event);
}

void TPersistForm::dragMoveEvent(QDragMoveEvent *event)
{
    DragOver(mapToGlobal(event->position().toPoint()));
    AcceptCopy(*event);
}

void TPersistForm::dropEvent(QDropEvent *event)
{
    const std::optional<TDropped> dropped = DroppedBy(*event);
    if (!FHandleDrop || !dropped)
        return;
    AcceptCopy(*event);
    Later(this, [this, dropped] {
        window()->raise();
        activateWindow();
        FHandleDrop(*dropped);
    });
}

// Commands

TActionCore *TPersistForm::AddAction(const TCommand &command, QWidget *place)
{
    auto *const action = new TActionCore(this, command);
    if (place)
        place->addAction(action);
    return action;
}

/// The menu's letter may have become another by now.
QMenu *TPersistForm::Menu(const QString &caption)
{
    const auto bare = [](QString text) { return text.remove(u'&'); };
    for (QAction *const action : menuBar()->actions())
        if (action->menu() && bare(action->text()) == bare(caption))
            return action->menu();
    return menuBar()->addMenu(caption);
}
