#include "FR_ChoiceOsoby.h"

#include <QToolButton>

#include "FR_HR_Choice.h"
#include "FR_OsobyChoice.h"
#include "framework/data/TArrayIN.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedWork.h"

/// The next choice begins with the persons of the same contractor.
static QString LastChosenFrom = "ALL";

TFRChoiceOsoby::TFRChoiceOsoby(TChoiceOsoby &choice) : FSearch(new TFRHR_Choice(LastChosenFrom))
{
    constexpr int mostDrawers = 4;
    auto *const row = new QHBoxLayout(this);
    auto *const drawers = new QVBoxLayout;
    row->setContentsMargins({});
    row->addWidget(FSearch, 2);
    row->addLayout(drawers, 1);
    // Who only presses Enter takes it on himself, unless somebody has it already.
    FSearch->List().LocateKey(User->GetUserGUID());
    FSearch->Proposed = FSearch->List().KeyValueAsString();
    FSearch->OnEnter = [this] {
        if (FDrawers.isEmpty())
            return false;
        const QString key = FSearch->List().KeyValueAsString();
        TArrayIN chosen;
        FDrawers[FClicked].Frame->GetKeys(chosen);
        if ((key == FSearch->Proposed && !chosen.Values().isEmpty()) || !FDrawers[FClicked].Frame->AppendKey(key))
            return false;
        FByEnter = key;
        return true;
    };
    FSearch->Menu()->addSeparator();
    for (int index = 0; index < std::min(choice.Count(), mostDrawers); ++index) {
        TOsobaPoziomItem &level = choice.GetItem(index);
        if (!level.Visible)
            continue;
        const auto add = [this, drawer = int(FDrawers.size())] { AddTo(drawer); };
        const QString key = QString("Ctrl+%1").arg(index + 1);
        FSearch->Menu()->addAction(QString("Dodaj do %1-ej\t%2").arg(index + 1).arg(key), this, add);
        auto *const frame = new TFROsobyChoice(level, key, add);
        frame->setObjectName(QString("FFROsobyChoice%1").arg(index));
        drawers->addWidget(frame);
        frame->findChild<QListWidget *>()->installEventFilter(this);
        for (const QToolButton *const button : frame->findChildren<QToolButton *>())
            connect(button, &QToolButton::clicked, this, [this, drawer = int(FDrawers.size())] { FClicked = drawer; });
        FDrawers += {&level, frame};
    }
    // Into the drawer that has the focus, else into the first.
    new TActionCore(this, {.Caption = "Dodaj osobę",
                           .Key = "Ins",
                           .Execute =
                               [this] {
                                   const auto focused = std::ranges::find_if(FDrawers, [](const TDrawer &drawer) {
                                       return drawer.Frame->isAncestorOf(QApplication::focusWidget());
                                   });
                                   AddTo(focused == FDrawers.end() ? 0 : int(focused - FDrawers.begin()));
                               },
                           .Enabled = [this] { return !FDrawers.isEmpty(); }});
    FSearch->OnSearch = [this] {
        if (QString key = FSearch->List().KeyValueAsString(); SearchPerson(key))
            FSearch->ShowPerson(key);
    };
    setFocusProxy(FSearch);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

/// Who clicks a drawer and types means somebody for it.
bool TFRChoiceOsoby::eventFilter(QObject *watched, QEvent *event)
{
    const auto isIn = [watched](const TDrawer &drawer) { return watched->parent() == drawer.Frame; };
    if (event->type() == QEvent::FocusIn && static_cast<QFocusEvent *>(event)->reason() == Qt::MouseFocusReason)
        FClicked = int(std::ranges::find_if(FDrawers, isIn) - FDrawers.begin());
    if (event->type() != QEvent::KeyPress || UseOf(*static_cast<QKeyEvent *>(event)) != kuText)
        return QWidget::eventFilter(watched, event);
    FSearch->setFocus();
    QCoreApplication::sendEvent(window()->focusWidget(), event);
    return true;
}

void TFRChoiceOsoby::AddTo(int drawer)
{
    if (!EndSearches(*FSearch))
        return;
    TShell_Search_HR &list = FSearch->List();
    // Enter has only taken what was found: now it is said where he belongs.
    if (std::exchange(FByEnter, {}) == list.KeyValueAsString() && drawer != FClicked)
        FDrawers[FClicked].Frame->RemoveKey(list.KeyValueAsString());
    FDrawers[drawer].Frame->AppendKey(list.KeyValueAsString());
    if (FDrawers.size() == 1) {
        list.Next();
        FSearch->Proposed = list.KeyValueAsString();
    }
    SelectText(window()->focusWidget()); // the next phrase looks for somebody else
}

void TFRChoiceOsoby::StoreChoice()
{
    LastChosenFrom = FSearch->List().GetFilterText();
    for (const TDrawer &drawer : std::as_const(FDrawers))
        drawer.Frame->GetKeys(drawer.Level->Keys);
}
