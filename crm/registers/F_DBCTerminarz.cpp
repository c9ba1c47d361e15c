#include "F_DBCTerminarz.h"

#include <QActionGroup>

#include "crm/calendar/C_Terminy.h"
#include "crm/calendar/FR_PimNotes.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/SidePanels.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TPlannerView.h"
#include "shell/places/SysIds.h"

void TShlCalendarEvent::SetEventGUID(const QString &event)
{
    if (event == FEvent)
        return;
    FEvent = event;
    Close();
    if (!event.isEmpty())
        Reopen();
}

TSqlText TShlCalendarEvent::PrepareBaseSQL()
{
    return AddSQLWhere(TShlComsPersist::PrepareBaseSQL(), {"C.GUID = ?", FEvent});
}

TFDBCTerminarz::TFDBCTerminarz(TShlTerminarz &list)
    : TFDBCCommisions("FDBCTerminarz", siTerminarz, list, {.Views = "Oglądasz terminy ...", .Subordinate = false}),
      FCalendar(new TFRPimNotes)
{
    Tasks()->setToolTip("Zawiera terminy.");
    static_cast<QBoxLayout *>(FGL()->parentWidget()->layout())->addWidget(FCalendar, 1);
    connect(&list, &TPersistentDataSetBrowseShell::Reopened, this, [this] {
        TFilterConteners &filters = *List().GetFilters();
        FCalendar->SetFilter(filters.GetSQLWhere(), filters.Filters.GetSentences().join("; "));
    });
    FCalendar->OnCurrent = [this] {
        TApplication::Safely([this] { FCurrent.SetEventGUID(FCalendar->CurrentEvent()); });
    };
    FCalendar->OnEdit = [](const QString &event) { OpenEvent(event); };
    FCalendar->OnNew = [this, &list](const TPlannerSpan &when) {
        if (User->GetLevel(EventsRight, true) < rlCreate)
            return;
        NewEvent({.Kind = rzTerm,
                  .AllowedKinds = list.NewKinds(),
                  .Temat = FCalendar->Planner()->TakeTopic(),
                  .StartTime = when.Start,
                  .EndTime = when.End});
    };

    auto *const group = new QActionGroup(this);
    const std::pair<const char *, const char *> presentations[] = {{"Lista terminów", "view-list-details"},
                                                                   {"Kalendarz", "view-calendar-week"}};
    for (int i = 0; i < 2; ++i) {
        FPresentations[i] =
            group->addAction(QIcon::fromTheme(presentations[i].second), QString::fromUtf8(presentations[i].first));
        FPresentations[i]->setCheckable(true);
        connect(FPresentations[i], &QAction::triggered, this, [this, i] {
            ShowCalendar(i);
            FocusView();
        });
        auto *const button = new QToolButton;
        button->setDefaultAction(FPresentations[i]);
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        button->setAutoRaise(true);
        AddToStrip(button);
        if (i == 0)
            FListOnly = button->parentWidget()->findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly);
        FListOnly.removeOne(button);
    }
    Menu("&Widok")->addActions(group->actions());
    ShowCalendar(true);
}

bool TFDBCTerminarz::IsCalendar() const
{
    return FPresentations[1]->isChecked();
}

void TFDBCTerminarz::ShowCalendar(bool calendar)
{
    if (calendar && !IsCalendar())
        FShowsDetails = !DetailPanel()->isHidden();
    FPresentations[calendar]->setChecked(true);
    FGL()->setVisible(!calendar);
    FGL()->OnRefresh = calendar ? [this] { FCalendar->Reload(); } : std::function<void()>();
    FCalendar->setVisible(calendar);
    // The list's views, and what belongs to its row, say nothing of the calendar.
    for (QWidget *const widget : FListOnly)
        widget->setVisible(!calendar);
    DetailPanel()->setVisible(!calendar && FShowsDetails);
    if (calendar && isVisible())
        FCalendar->Reload();
}

void TFDBCTerminarz::Notify(const QString &message, const QVariant &event, const QVariant &place)
{
    TFDBCCommisions::Notify(message, event, place);
    if (message == GOTOEVENT && IsCalendar() && List().IsActive() && List().HasRecords() && List().KeyValue() == event)
        FCalendar->GoToEvent(event.toString(), List()["StartTime"]->AsDateTime().date());
}

void TFDBCTerminarz::InitView()
{
    TFDBCCommisions::InitView();
    if (IsCalendar())
        FCalendar->Reload();
}

void TFDBCTerminarz::FocusView()
{
    if (IsCalendar())
        FCalendar->Planner()->setFocus();
    else
        TFDBCCommisions::FocusView();
}

// The commands of the list are about the calendar's event while that is shown.

TShlComsPersist &TFDBCTerminarz::Current() const
{
    return IsCalendar() ? FCurrent : TFDBCCommisions::Current();
}

/// A term can be taken out of the calendar; no event is ever deleted.
bool TFDBCTerminarz::GetPresentVisible(TGUIPresentType type) const
{
    return TFDBCCommisions::GetPresentVisible(type) ||
           (type == vptDelete && IsCalendar() && User->GetLevel(EventsRight) >= rlEditOwn);
}

bool TFDBCTerminarz::GetPresentEnabled(TGUIPresentType type) const
{
    if (IsCalendar() && (type == vptEdit || type == vptDelete))
        return !FCalendar->CurrentEvent().isEmpty() && User->GetLevel(EventsRight) >= rlEditOwn;
    return TFDBCCommisions::GetPresentEnabled(type);
}

void TFDBCTerminarz::DoNew()
{
    if (IsCalendar())
        FCalendar->OnNew(FCalendar->Planner()->ChosenTime());
    else
        TFDBCCommisions::DoNew();
}

void TFDBCTerminarz::DoEdit()
{
    if (IsCalendar())
        OpenEvent(FCalendar->CurrentEvent());
    else
        TFDBCCommisions::DoEdit();
}

void TFDBCTerminarz::DoDelete()
{
    if (!IsCalendar())
        return TFDBCCommisions::DoDelete();
    const QString event = FCalendar->CurrentEvent(), name = FCalendar->CurrentName();
    if (!CheckCommisionAccessWithMessage(event))
        return;
    if (CountOthersInCalendar(event) > 0) {
        const int chosen = DBScreenApp->ChooseRadio("Ten termin mają w terminarzu także inni\n\n" + name,
                                                    {"Usuń go tylko z mojego terminarza", "Odrzuć go dla wszystkich"});
        if (chosen == 0)
            TakeOutOfOwnCalendar(event);
        if (chosen != 1)
            return;
    } else if (!DBScreenApp->AskYesNo("Czy odrzucić ten termin?\n\n" + name, false)) {
        return;
    }
    SetCommisionStatus(event, csRejected);
}

void TFDBCTerminarz::DoPresent(int kind)
{
    if (IsCalendar())
        FCalendar->Print();
    else
        TFDBCCommisions::DoPresent(kind);
}

// Settings

void TFDBCTerminarz::LoadStoredProps()
{
    DetailPanel()->setVisible(FShowsDetails);
    TFDBCCommisions::LoadStoredProps();
    FShowsDetails = !DetailPanel()->isHidden();
    const auto *const item = PropsContainer.ItemByName("Kalendarz");
    ShowCalendar(!IsModal() && (item->IsNew || item->IndexA != 0));
}

void TFDBCTerminarz::SaveStoredProps()
{
    PropsContainer.ItemByName("Kalendarz")->IndexA = IsCalendar();
    DetailPanel()->setVisible(IsCalendar() ? FShowsDetails : !DetailPanel()->isHidden());
    TFDBCCommisions::SaveStoredProps();
    if (IsCalendar())
        DetailPanel()->hide();
}
