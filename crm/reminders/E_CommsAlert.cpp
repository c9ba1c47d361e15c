#include "E_CommsAlert.h"

#include "crm/editors/E_CommisionCard.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/model/C_EventCommands.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TypedWork.h"

TECommsAlert::TECommsAlert(const QString &caption, TShellAlarmComs &reminders)
    : TFormDialog(caption), FReminders(reminders), FGrid(new TFGridList)
{
    const int line = fontMetrics().height();
    setObjectName("ECommsAlert");
    setModal(false);
    FGrid->setMinimumSize(line * 36, line * 12);
    FGrid->SetShell(&reminders);
    FGrid->SetCheckMarks(true);
    FGrid->SetToolsVisible(false);
    FGrid->GL()->SetEmptyText("(Brak zgłoszeń wymagających przypomnienia)");
    FGrid->OnGetCellParams = [this](TCellParams &cell) { SetCommisionFont(*FReminders.GetDataSet(), cell); };
    const TChoices blocks = {
        {0, "(nie blokuj)"}, {20, "przez 20 min"}, {30, "przez 30 min"}, {45, "przez 45 min"}, {60, "przez godzinę"}};
    const auto text = [this](const char *column) {
        return FReminders.HasRecords() ? FReminders[column]->AsString() : QString();
    };
    SetForm(Form{Text([this] { return Message(); }).Heading(),
                 Row{Control(PostponeButton("&Odłóż...", false)), Control(PostponeButton("Odłóż &zaznaczone...", true)),
                     Input(FBlockedFor, "&Blokuj pokazywanie tego okna :").Choices(blocks).OnChange([this] {
                         if (OnBlock)
                             OnBlock(FBlockedFor);
                     })},
                 Control(FGrid), Text([text] { return text("Temat"); }).Heading(),
                 Text([text] { return text("Opis").left(1000); })});
    AddButton("OK", mrOk);
    AddSideButton(
        "&Edytuj zdarzenie", [this] { OpenCurrent(); }, "document-edit");
    FGrid->setFocus(); // arrows and Enter change nothing there
    connect(FGrid->GL(), &QAbstractItemView::doubleClicked, this, &TECommsAlert::OpenCurrent);
    connect(FGrid->DS(), &TDataSource::DataChange, this, &TECommsAlert::ShowCurrent);
}

/// Behind an open card this window gets no clicks, so it says why.
QString TECommsAlert::Message() const
{
    if (qobject_cast<TECommisionCard *>(QApplication::activeModalWidget()))
        return "Okno edycji zgłoszeń jest już aktywne.\nAby edytować zgłoszenie z poziomu okna przypomnień musisz "
               "zamknąć okno dialogowe edycji zgłoszeń.";
    const int count = FReminders.HasRecords() ? FReminders.GetDataSet()->RecordCount() : 0;
    return count > 0 ? QString("Masz zgłoszenia wymagające przypomnienia!\nLiczba zgłoszeń: %1").arg(count)
                     : "(Brak zgłoszeń wymagających przypomnienia)";
}

void TECommsAlert::ShowCurrent()
{
    View()->Refresh();
    if (OnWork && isVisible())
        OnWork();
}

void TECommsAlert::OpenCurrent()
{
    if (!FReminders.HasRecords())
        return;
    const QString event = FReminders["GUID"]->AsString();
    if (OpenEvent(event))
        FReminders.ReopenKeepPosition();
}

bool TECommsAlert::event(QEvent *event)
{
    if (event->type() == QEvent::WindowActivate && OnWork)
        OnWork();
    if (event->type() == QEvent::WindowBlocked || event->type() == QEvent::WindowUnblocked)
        View()->Refresh();
    return TFormDialog::event(event);
}

void TECommsAlert::showEvent(QShowEvent *event)
{
    FBlockedFor = 0;
    View()->Refresh();
    TFormDialog::showEvent(event);
}

// Putting off

QPushButton *TECommsAlert::PostponeButton(const QString &caption, bool ticked)
{
    static const std::pair<const char *, int> delays[] = {
        {"na 15 min.", 15},      {"na 30 min.", 30},     {"na 45 min.", 45},         {"na godzinę", 60},
        {"na 1,5 godziny", 90},  {"na 2 godziny", 120},  {"na 3 godziny", 180},      {"na 4 godziny", 240},
        {"na 6 godzin", 6 * 60}, {"odłóż o dobę", 1440}, {"odłóż o 2 dni", 2 * 1440}};
    auto *const button = new QPushButton(QIcon::fromTheme("chronometer"), caption);
    button->setAutoDefault(false);
    auto *const menu = new QMenu(button);
    for (const auto &[name, minutes] : delays)
        menu->addAction(name, this, [this, ticked, minutes = minutes] { Postpone(ticked, minutes); });
    button->setMenu(menu);
    return button;
}

void TECommsAlert::Postpone(bool ticked, int minutes)
{
    if (!FReminders.HasRecords() || (!ticked && !EndSearches(*this)))
        return;
    const TDataSet &rows = *FReminders.GetDataSet();
    QList<int> places{rows.RecNo() - 1};
    if (ticked)
        places = FReminders.CheckedRows();
    for (const int row : places)
        PostponeReminder(rows.ValueAt(row, rows["idn"]).toInt(), minutes);
    FReminders.ReopenKeepPosition();
    if (OnWork)
        OnWork();
}
