#include "TNavigationPane.h"

#include <QListWidget>

#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/places/AppCenter.h"

using namespace std::chrono_literals;

TNavigationPane::TNavigationPane(std::function<QList<int>()> places,
                                 std::function<QString(const TAppNode &node)> captionOf)
    : FOffered(std::move(places)), FCaptionOf(std::move(captionOf)), FPlaces(new QListWidget), FDock(new QWidget),
      FPin(new QToolButton)
{
    FPlaces->setFrameShape(NoFrame);
    FPlaces->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    FPlaces->setTextElideMode(Qt::ElideNone);
    FPlaces->setAccessibleName(QStringLiteral("Panel wyboru"));
    const auto open = [this] {
        if (const QListWidgetItem *const place = FPlaces->currentItem())
            TApplication::Safely([&] { AppCenter->ExecuteSysId(place->data(Qt::UserRole).toInt()); });
    };
    connect(FPlaces, &QListWidget::itemClicked, this, open);
    connect(new QShortcut(Qt::Key_Return, FPlaces, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, this,
            open);

    FPin->setAutoRaise(true);
    FPin->setCheckable(true);
    FPin->setFocusPolicy(Qt::NoFocus);
    FPin->setToolTip(QStringLiteral("Panel wyboru zawsze rozwinięty"));
    FPin->setIcon(QIcon::fromTheme(QStringLiteral("window-pin")));
    connect(FPin, &QToolButton::clicked, this, [this](bool pinned) { SetUseTimerLP(!pinned); });

    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(FPlaces, 1);
    column->addWidget(FDock, 2);
    (new QVBoxLayout(FDock))->setContentsMargins(0, 0, 0, 0);
    FDock->installEventFilter(this);
    column->addWidget(FPin, 0, Qt::AlignRight);

    FTimer.setSingleShot(true);
    FTimer.callOnTimeout(this, [this] {
        // The whole window moves with it: not under a mouse that is on its way, nor while he works there.
        const QPoint mouse = QCursor::pos();
        const bool isStill = std::exchange(FMouse, mouse) == mouse;
        if (std::exchange(FPresses, HandPresses) != HandPresses || !isStill)
            return FTimer.start(2s);
        const bool folds = FUseTimer && !IsInUse();
        if (folds && !FSmall)
            TApplication::ContentsChanged(true); // whoever is pressing now aims at what stood there
        SetSmall(folds);
    });
    // Nor do the places under one that is about to press.
    FRest.setSingleShot(true);
    FRest.callOnTimeout(this, [this] {
        if (FSmall && underMouse())
            SetSmall(false);
    });
    FPlaces->viewport()->setMouseTracking(true);
    FPlaces->viewport()->installEventFilter(this);
    FPlaces->installEventFilter(this);
    FollowFont();
    LoadPreferences();
}

TNavigationPane::~TNavigationPane()
{
    FDock->removeEventFilter(this);
}

void TNavigationPane::FollowFont()
{
    const int line = fontMetrics().height();
    FPlaces->setIconSize(QSize(line, line) * 5 / 4);
    QPalette colours = palette();
    colours.setColor(QPalette::Base, colours.color(QPalette::Window));
    FPlaces->setPalette(colours);
    SetSmall(FSmall);
}

/// Who calls it back wants to read it.
void TNavigationPane::showEvent(QShowEvent *event)
{
    QFrame::showEvent(event);
    if (!event->spontaneous())
        SetSmall(false);
}

void TNavigationPane::changeEvent(QEvent *event)
{
    QFrame::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        FollowFont();
}

void TNavigationPane::Reload()
{
    const QListWidgetItem *const current = FPlaces->currentItem();
    const int sysId = current ? current->data(Qt::UserRole).toInt() : -1;
    FPlaces->clear();
    const int line = fontMetrics().height();
    for (const int offered : FOffered()) {
        const TAppNode &node = *AppCenter->Find(offered);
        const QString caption = FCaptionOf(node);
        auto *const place = new QListWidgetItem(QIcon::fromTheme(node.Icon), caption, FPlaces);
        place->setData(Qt::UserRole, offered);
        place->setToolTip(caption);
        place->setSizeHint(QSize(line * 3 + fontMetrics().horizontalAdvance(caption), line * 2));
    }
    SetCurrent(sysId);
    SetSmall(FSmall);
}

void TNavigationPane::SetCurrent(int sysId)
{
    FPlaces->setCurrentItem(nullptr);
    for (int row = 0; row < FPlaces->count(); ++row)
        if (FPlaces->item(row)->data(Qt::UserRole) == sysId)
            FPlaces->setCurrentRow(row);
}

QWidget *TNavigationPane::DockFor(int sysId) const
{
    return FOffered().contains(sysId) ? FDock : nullptr;
}

// Small while nobody uses it

/// Nothing moves in the middle of a click or a drag either, or below an open menu or another window, behind which
/// people click where they have left it, nor a button away from the mouse that rests on it. A desk of buttons needs no
/// more room.
bool TNavigationPane::IsInUse() const
{
    return !isActiveWindow() || underMouse() || isAncestorOf(QApplication::focusWidget()) ||
           QApplication::mouseButtons() != Qt::NoButton || QApplication::activePopupWidget() ||
           qobject_cast<const QAbstractButton *>(QApplication::widgetAt(QCursor::pos())) ||
           qobject_cast<const QAbstractButton *>(QApplication::focusWidget());
}

void TNavigationPane::SetSmall(bool small)
{
    FSmall = small;
    const int line = fontMetrics().height();
    const auto *const panel = FDock->findChild<QWidget *>(QString(), Qt::FindDirectChildrenOnly);
    const bool docked = panel;
    // A small panel leaves its room to the places.
    const bool fixed = docked && panel->sizePolicy().verticalPolicy() == QSizePolicy::Maximum;
    static_cast<QVBoxLayout *>(layout())->setStretchFactor(FDock, fixed ? 0 : 2);
    const int whole = qBound(line * (docked ? 18 : 12), FPlaces->sizeHintForColumn(0), line * 24);
    FDock->setVisible(docked && !small);
    FPlaces->setMaximumHeight(docked && !small ? FPlaces->count() * line * 2 + line / 2 : QWIDGETSIZE_MAX);
    // Beside a scroll bar there is no room for the icons; who wants the rest unfolds the pane.
    FPlaces->setVerticalScrollBarPolicy(small ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
    setFixedWidth(small ? FPlaces->iconSize().width() + line / 2 : whole);
    for (int row = 0; row < FPlaces->count(); ++row)
        FPlaces->item(row)->setText(small ? QString() : FPlaces->item(row)->toolTip());
    FPin->setVisible(!small);
    if (!small)
        FTimer.start(10s);
}

bool TNavigationPane::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == FDock) {
        // The list of children is right only after the event.
        if (event->type() == QEvent::ChildAdded || event->type() == QEvent::ChildRemoved)
            QTimer::singleShot(0, this, [this] { SetSmall(FSmall); });
        return false;
    }
    if (watched == FPlaces) {
        if (event->type() == QEvent::WindowActivate && !FSmall)
            FTimer.start(10s);
        // Between two views the keyboard only passes through.
        if (event->type() == QEvent::FocusIn)
            QTimer::singleShot(0, this, [this] { FPlaces->hasFocus() ? SetSmall(false) : void(); });
        return false;
    }
    const bool touched = event->type() == QEvent::MouseMove || event->type() == QEvent::Enter;
    if (touched)
        !FSmall ? SetSmall(false) : FOnMouseMove ? FRest.start(500ms) : void();
    if (!FSmall || event->type() != QEvent::MouseButtonPress)
        return false;
    FRest.stop();
    if (!FOnMouseMove)
        SetSmall(false);
    return !FOnMouseMove;
}

// Preferences

void TNavigationPane::LoadPreferences()
{
    constexpr int ofPlaces = 2201;
    FPreferences = std::make_unique<TUpodobania>(ofPlaces, QStringLiteral("DBPlacesCRM2Upodobania"));
    if (ProfileStore)
        ProfileStore->LoadStored(*FPreferences);
    FUseTimer = FPreferences->ReadBool("UseTimerLP", true);
    FOnMouseMove = FPreferences->ReadBool("AktywacjaNaRuchMyszaLP", true);
    FPin->setChecked(!FUseTimer);
    SetSmall(false);
}

void TNavigationPane::StorePreference(const QString &name, bool value)
{
    FPreferences->WriteBool(name, value);
    if (ProfileStore)
        ProfileStore->SaveStored(*FPreferences);
}

void TNavigationPane::SetUseTimerLP(bool hide)
{
    FUseTimer = hide;
    FPin->setChecked(!hide);
    SetSmall(false);
    StorePreference("UseTimerLP", hide);
}

void TNavigationPane::SetActivateOnMouseMoveLP(bool onMouseMove)
{
    FOnMouseMove = onMouseMove;
    StorePreference("AktywacjaNaRuchMyszaLP", onMouseMove);
}
