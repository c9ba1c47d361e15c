#include "TFRFilters.h"

#include <QTreeWidget>

#include "TFRFiltersFilterItem.h"
#include "TFilterConteners.h"
#include "TFilterList.h"
#include "framework/forms/IAppTree.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

static constexpr int Pause = 150; // ms

static void AddKey(QWidget *frame, const QString &caption, const QKeySequence &keys,
                   const std::function<void()> &action)
{
    auto *const key = new QAction(caption, frame);
    key->setShortcut(keys);
    key->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    frame->addAction(key);
    QObject::connect(key, &QAction::triggered, frame, [action] { TApplication::Safely(action); });
}

TFRFilters::TFRFilters(QWidget *owner) : QWidget(owner), FList(new TFilterList), FItem(new TFRFiltersFilterItem)
{
    const auto title = [this] {
        const QString place = FContainer && AppTree ? AppTree->GetCaption(FContainer->CoreID) : QString();
        return !place.isEmpty() || !FContainer ? place : FContainer->Title;
    };
    auto *const view = new TFormView(
        Form{
            Text(title).Heading().Visible([title] { return !title().isEmpty(); }),
            Control(FList),
            Control(FItem),
            ProfileButtons(),
        },
        this);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(view);
    connect(this, &TFRFilters::AfterLoad, view, &TFormView::Refresh);

    FLater.setSingleShot(true);
    FLater.setInterval(Pause);
    connect(&FLater, &QTimer::timeout, this, [this] { TApplication::Safely([this] { ShowCurrent(); }); });
    connect(FList, &QTreeWidget::currentItemChanged, this, [this] {
        FLater.start();
        qApp->installEventFilter(this);
    });
    connect(FList, &TFilterList::Changed, this, &TFRFilters::CurrentChanged);
    connect(FList, &TFilterList::Typed, this, [this](const QString &text) {
        TApplication::Safely([&] {
            ShowCurrent();
            FItem->TypeIntoEditor(text);
        });
    });
    connect(FItem, &TFRFiltersFilterItem::Changed, FList, &TFilterList::Refresh);

    AddKey(this, QStringLiteral("Następna pozycja"), Qt::CTRL | Qt::Key_Down, [this] { MoveBy(1); });
    AddKey(this, QStringLiteral("Poprzednia pozycja"), Qt::CTRL | Qt::Key_Up, [this] { MoveBy(-1); });
    AddKey(this, QStringLiteral("Zmień zakres"), Qt::CTRL | Qt::Key_F6, [this] {
        ShowCurrent();
        FItem->FocusFlag();
    });
    AddKey(this, QStringLiteral("Edytuj wartość"), Qt::CTRL | Qt::Key_F7, [this] {
        ShowCurrent();
        FItem->FocusValue();
    });
    setContextMenuPolicy(Qt::ActionsContextMenu);
}

TFRFilters::~TFRFilters()
{
    FItem->SetItem(nullptr); // it shows one of FFilters
}

bool TFRFilters::SetContainer(TFilterConteners *filters)
{
    if (!filters)
        return false;
    FContainer = filters;
    Load();
    return true;
}

void TFRFilters::Load()
{
    FItem->SetItem(nullptr);
    FFilters = FContainer->Filters;
    FFilters.SortActiveFirst();
    for (const auto &item : FFilters) {
        if (item->IsActive())
            item->RefreshLookupTexts();
    }
    FList->Fill(FFilters, FContainer->ParamsOnly);
    FList->GoTo(FContainer->LastFieldName);
    Q_EMIT AfterLoad();
    ShowCurrent();
}

QString TFRFilters::GetCaption() const
{
    return QStringLiteral("Filtracja...\"%1\"").arg(FContainer ? FContainer->Stored_Name : QString());
}

/// Whoever clicks below the list means the condition that he has just chosen there.
bool TFRFilters::eventFilter(QObject *watched, QEvent *event)
{
    if (watched->isWindowType() && event->type() == QEvent::MouseButtonPress) {
        const QPoint place = static_cast<QMouseEvent *>(event)->globalPosition().toPoint();
        if (!FList->rect().contains(FList->mapFromGlobal(place)))
            TApplication::Safely([this] { ShowCurrent(); });
    }
    return QWidget::eventFilter(watched, event);
}

void TFRFilters::ShowCurrent()
{
    FLater.stop();
    qApp->removeEventFilter(this);
    TFilterItem *const item = FList->Current();
    if (item == FItem->Item())
        return;
    if (!FItem->TakeOver())
        return FList->GoTo(FItem->Item()); // something is wrong there
    FItem->SetItem(item);
    if (item)
        FContainer->LastFieldName = item->FieldName;
}

void TFRFilters::CurrentChanged()
{
    TApplication::Safely([this] {
        ShowCurrent();
        FItem->Refresh();
    });
}

void TFRFilters::MoveBy(int distance)
{
    QTreeWidgetItem *const current = FList->currentItem();
    QTreeWidgetItem *const next = distance > 0 ? FList->itemBelow(current) : FList->itemAbove(current);
    if (next)
        FList->setCurrentItem(next);
    FList->setFocus();
}

void TFRFilters::FocusList()
{
    FList->setFocus();
    ShowCurrent();
}

bool TFRFilters::TakeOver()
{
    if (!FItem->TakeOver())
        return false;
    FFilters.BuildWhere(oaAND);
    return true;
}

void TFRFilters::ApplyToContainer()
{
    if (FContainer)
        FContainer->Filters.TakeState(FFilters);
}

// ---- Profiles

TFormElement TFRFilters::ProfileButtons()
{
    Row buttons{};
    if (ProfileStore) {
        buttons.Children = {Button("Zachowaj", [this] { Save(); }), Button("Zachowaj jako ...", [this] { SaveAs(); })};
    }
    if (ProfileStore && ProfileDialogs)
        buttons.Children.push_back(Button("Pobierz", [this] { Fetch(); }));
    buttons.Children.push_back(Button("Przywróć ustawienia początkowe", [this] { Restore(); }));
    return Column{buttons}.Visible([this] { return FContainer && !FContainer->HideProfileActions; });
}

void TFRFilters::Save()
{
    if (!TakeOver())
        return;
    ApplyToContainer();
    ProfileStore->SaveStored(*FContainer);
    Q_EMIT Saved();
    Q_EMIT AfterLoad(); // the conditions stay where he sees them
}

void TFRFilters::SaveAs()
{
    if (!TakeOver())
        return;
    ApplyToContainer();
    if (!ProfileStore->SaveTemplate(*FContainer))
        return;
    Q_EMIT Saved();
    Q_EMIT AfterLoad();
}

void TFRFilters::Fetch()
{
    if (!ProfileStore->EditProfiles(*FContainer))
        return;
    Load();
    FocusList();
}

void TFRFilters::Restore()
{
    FContainer->RestoreInitialProps();
    Load();
    FocusList();
}
