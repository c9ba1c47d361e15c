#include "C_EventRow.h"

#include "FR_ComsLink.h"
#include "crm/events/C_CommisionList.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/model/C_EventCommands.h"
#include "crm/reminders/C_EventMails.h"
#include "framework/props/IUser.h"
#include "masterdata/C_Attachments.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TApplication.h"

TCommand ForEvent(const TEventRow &row, TCommand command)
{
    // Contracts and orders have a right of their own.
    const auto isAllowed = [row, needs = command.Needs] {
        return needs.Place != QLatin1String(EventsRight) || User->GetLevel(RightOfKind(row().GetKind())) >= needs.Level;
    };
    command.Enabled = [row, isAllowed, also = command.Enabled] {
        return row().HasRecords() && isAllowed() && (!also || also());
    };
    return command;
}

TCommand EventPersonsCommand(const TEventRow &row, const Right &needs)
{
    return ForEvent(row, {"Osoby zdarzenia...", "F8", needs,
                          [row] { EditEventPersons(row().GetKeyValue(), row().GetCaption()); }, "im-user"});
}

QList<TCommand> EventLinkCommands(const TEventRow &row, const Right &needs)
{
    const auto links = [row](TEcrm_commision_linkShell::TDirection direction) {
        return [row, direction] {
            if (const QString event = row().GetKeyValue(); CheckCommisionAccessWithMessage(event))
                ExecuteLinkDialog(direction, event);
        };
    };
    return {
        ForEvent(row, {"Zdarzenia podległe", {}, needs, links(TEcrm_commision_linkShell::FromParts), "view-list-tree"}),
        ForEvent(row, {"Podłączne do...", {}, needs, links(TEcrm_commision_linkShell::ToWholes), "insert-link"})};
}

QList<TCommand> EventContactCommands(const TEventRow &row)
{
    return {ForEvent(row, {.Caption = "Wyślij e-maila",
                           .Execute = [row] { SendCommisionMail(row().GetKeyValue()); },
                           .Icon = "mail-send",
                           .Visible = [] { return ApplicationMailSender != nullptr; }}),
            ForEvent(row, {.Caption = "Wybierz numer",
                           .Execute = [row] { CallEventContact(row().GetKeyValue()); },
                           .Icon = "call-start"})};
}

TCommand EventDocumentsCommand(const TEventRow &row, const QString &caption, const QString &key)
{
    const auto show = [row] {
        const QString event = row().GetKeyValue();
        if (!CheckCommisionPapersWithMessage(event))
            return;
        ShowAttachments("crm_commisions", event);
        CommisionsChanged({event});
    };
    return ForEvent(
        row,
        {.Caption = caption, .Key = key, .Execute = show, .Icon = "mail-attachment", .Visible = CanSeeAttachments});
}

TCommand EventStatusCommand(const TEventRow &row, const QString &caption, const QString &key, const Right &needs,
                            int status, const std::function<void(const QString &made)> &follow)
{
    const auto change = [=] {
        const QVariantList events = row().ChosenKeys();
        if (const QString last = ChangeStatus(events, status); !last.isEmpty() && last != events.value(0) && follow)
            follow(last);
    };
    return ForEvent(row, {.Caption = caption, .Key = key, .Needs = needs, .Execute = change, .ForMany = true});
}

TEventReader::TEventReader(QWidget *window, const TEventRow &row, const TDataSource &rows) : QObject(window), FRow(row)
{
    using namespace std::chrono_literals;
    FTimer.setSingleShot(true);
    FTimer.setInterval(3s);
    FTimer.callOnTimeout(this, [this, window] {
        if (window->isVisible() && FRow().HasRecords() && !FRow().IsEditing() &&
            !FKeptUnread.contains(FRow().GetKeyValue()))
            TApplication::Safely([this] { FRow().SetRead(true); });
    });
    connect(&rows, &TDataSource::DataChange, &FTimer, qOverload<>(&QTimer::start));
}

void TEventReader::Mark(bool read)
{
    for (const QVariant &event : FRow().SetChosenRead(read))
        read ? void(FKeptUnread.remove(event.toString())) : void(FKeptUnread.insert(event.toString()));
}

QList<TCommand> TEventReader::Commands()
{
    QList<TCommand> commands;
    for (const bool read : {true, false})
        commands += ForEvent(FRow, {.Caption = read ? "Oznacz jako przeczytane" : "Oznacz jako nie przeczytane",
                                    .Execute = [this, read] { Mark(read); },
                                    .Icon = read ? "mail-mark-read" : "mail-mark-unread",
                                    .Enabled = [this, read] { return FRow().CanSetRead(read); },
                                    .ForMany = true});
    return commands;
}
