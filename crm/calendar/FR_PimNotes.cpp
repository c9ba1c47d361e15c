#include "FR_PimNotes.h"

#include <QTabBar>

#include "FR_DoubleCalendar.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_ECommision.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/forms/EDateRange.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/reports/TPrintViewer.h"
#include "masterdata/calendar/C_Kalendarz.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TPlannerView.h"

static TPlannerEvent EventOf(const TDataSet &rows, int row)
{
    const auto value = [&](const char *column) { return rows.ValueAt(row, rows[column]); };
    const TKindKey kind{value("Rodzaj").toInt(), value("PodRodzaj").toInt()};
    return {.Key = value("GUID"),
            .When = {value("StartTime").toDateTime(), value("EndTime").toDateTime()},
            .Title = value("Temat").toString(),
            .Note = value("Opis").toString(),
            .Colour = M_CRM->Kind(kind).Color,
            .Icon = CommisionKindIcon(CommisionKindImageIndex(kind.Kind, kind.SubKind)),
            .Done = StatusViews()[svFinished].Statuses.contains(value("Status").toInt())};
}

TFRPimNotes::TFRPimNotes()
    : FModes(new QTabBar), FTitle(new QLabel), FPlanner(new TPlannerView), FCalendar(new TFRDoubleCalendar),
      FDayList(new TGridList), FAbout(new QLabel)
{
    for (const char *const mode : {"Plan dnia", "Robocze dni tygodnia", "Plan tygodnia", "Plan miesięczny"})
        FModes->addTab(QString::fromUtf8(mode));
    FModes->setExpanding(false);
    FModes->setDrawBase(false);
    FModes->setCurrentIndex(pmWorkWeek);
    FPlanner->SetMode(pmWorkWeek);
    ShowToday();
    connect(FModes, &QTabBar::currentChanged, this, [this](int mode) {
        FPlanner->SetMode(TPlannerMode(mode));
        Read();
    });

    QFont bold = font();
    bold.setBold(true);
    FTitle->setFont(bold);
    FTitle->setWordWrap(true); // a filter may be long
    auto *const main = new QWidget;
    auto *const column = new QVBoxLayout(main);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(FTitle);
    column->addWidget(FModes);
    column->addWidget(FPlanner, 1);
    auto *const parts = new QSplitter;
    parts->addWidget(main);
    parts->addWidget(BuildSide());
    parts->setSizes({fontMetrics().height() * 50, fontMetrics().height() * 26});
    parts->setStretchFactor(0, 1);
    parts->setCollapsible(0, false);
    (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0);
    layout()->addWidget(parts);

    FPlanner->SetFreeDays([](QDate day) { return !SysKalendarz->IsWorkingDay(day) || SysKalendarz->IsSaturday(day); });
    FPlanner->OnOpen = [this](const QVariant &event) {
        if (OnEdit)
            OnEdit(event.toString());
    };
    FPlanner->OnNew = [this](const TPlannerSpan &when) {
        if (OnNew)
            OnNew(when);
    };
    FPlanner->OnChange = [this](const QVariant &event, const TPlannerSpan &when) { Change(event.toString(), when); };
    connect(FPlanner, &TPlannerView::CurrentChanged, this, &TFRPimNotes::ShowCurrent);
    connect(FPlanner, &TPlannerView::DateChanged, this, [this] {
        const QSignalBlocker quiet(FModes);
        FModes->setCurrentIndex(FPlanner->Mode());
        Read();
    });
    connect(FCalendar, &TFRDoubleCalendar::Changed, this, [this] { TurnTo(FCalendar->GetDate()); });
    connect(&FTerms, &TPersistentDataSetBrowseShell::Reopened, this, &TFRPimNotes::ShowEvents);
}

TFRPimNotes::~TFRPimNotes()
{
    delete FDayList; // before its rows
}

QWidget *TFRPimNotes::BuildSide()
{
    auto *const side = new QWidget;
    const int line = fontMetrics().height();
    auto *const column = new QVBoxLayout(side);
    column->setContentsMargins(line / 2, 0, 0, 0);
    column->addWidget(FCalendar);
    FDayList->SetDataSource(FTermsOfDay.DS());
    FDayList->SetReadOnly(true);
    FDayList->SetIndicators({});
    FDayList->SetAutoFitColWidths(true);
    FDayList->SetEmptyText("Brak terminów na ten dzień");
    FDayList->Model()->OnGetCellParams = PaintTermCell;
    const auto choose = [this] { FPlanner->SetCurrentKey(FTermsOfDay.KeyValue()); };
    connect(FDayList, &QAbstractItemView::clicked, this, choose);
    connect(FDayList->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            [this, choose](const QModelIndex &row) {
                if (row.isValid() && FDayList->hasFocus() && !FReading)
                    choose();
            });
    connect(FDayList, &QAbstractItemView::doubleClicked, this, [this] {
        if (OnEdit)
            OnEdit(FTermsOfDay.KeyValueAsString());
    });
    column->addWidget(FDayList, 1);
    auto *const caption = new QLabel("Opis szczegółowy");
    caption->setFont(FTitle->font());
    column->addWidget(caption);
    FAbout->setTextFormat(Qt::RichText);
    FAbout->setWordWrap(true);
    FAbout->setAlignment(Qt::AlignTop);
    FAbout->setTextInteractionFlags(Qt::TextSelectableByMouse);
    auto *const area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(FAbout);
    column->addWidget(area, 1);
    return side;
}

// What it shows

/// At a weekend people look at the week that comes.
void TFRPimNotes::ShowToday()
{
    const QDate today = QDate::currentDate();
    FPlanner->SetDate(today.addDays(today.dayOfWeek() > Qt::Friday ? 8 - today.dayOfWeek() : 0));
}

void TFRPimNotes::Reload()
{
    if (FCalendar->FollowToday())
        ShowToday();
    Read();
}

void TFRPimNotes::SetFilter(const TSqlText &condition, const QString &words)
{
    FFilter = words;
    if (condition == FTerms.Condition)
        return;
    FTerms.Condition = FTermsOfDay.Condition = condition;
    if (isVisible())
        Read();
}

void TFRPimNotes::TurnTo(QDate day)
{
    FPlanner->SetDate(day);
    Read();
}

void TFRPimNotes::Read()
{
    const QScopedValueRollback reading(FReading, true);
    FCalendar->SetDate(FPlanner->Date());
    // The months beside it are marked by the same rows.
    FTerms.From = std::min(FPlanner->FirstDay(), FCalendar->FirstDay());
    FTerms.To = std::max(FPlanner->FirstDay().addDays(FPlanner->DayCount() - 1), FCalendar->LastDay());
    FTerms.Reopen();
    FTermsOfDay.From = FTermsOfDay.To = FPlanner->Date();
    FTermsOfDay.Reopen();
    ShowInDayList();
}

/// One event is the current one, wherever people look.
void TFRPimNotes::ShowInDayList()
{
    if (FTermsOfDay.HasRecords() && !FTermsOfDay.LocateKey(FPlanner->CurrentKey()))
        FDayList->selectionModel()->clear();
}

void TFRPimNotes::ShowEvents()
{
    std::vector<TPlannerEvent> events;
    QSet<QDate> days;
    const TDataSet &rows = *FTerms.GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row) {
        const TPlannerEvent &event = events.emplace_back(EventOf(rows, row));
        for (QDate day = std::max(event.FirstDay(), FTerms.From); day <= std::min(event.LastDay(), FTerms.To);
             day = day.addDays(1))
            days.insert(day);
    }
    FPlanner->SetEvents(std::move(events));
    FCalendar->SetMarkedDays(days);
    ShowTitle();
    ShowCurrent();
}

void TFRPimNotes::ShowTitle()
{
    const QLocale locale;
    const QDate first = FPlanner->FirstDay();
    const auto day = [&](QDate date) { return locale.toString(date, "ddd, dd MMM yyyy"); };
    QString period;
    switch (FPlanner->Mode()) {
    case pmDay:
        period = locale.toString(first, "dddd, dd MMM yyyy");
        break;
    case pmWorkWeek:
        period = QString("od %1 do %2").arg(day(first), day(first.addDays(4)));
        break;
    case pmWeek:
        period = QString("tydzień %1 %2 do %3").arg(first.weekNumber()).arg(day(first), day(first.addDays(6)));
        break;
    case pmMonth:
        period = "miesiąc " + locale.standaloneMonthName(FPlanner->Date().month()) +
                 QString(" %1").arg(FPlanner->Date().year());
    }
    FTitle->setText("Kalendarz - " + period + (FFilter.isEmpty() ? QString() : " (" + FFilter + ")"));
}

void TFRPimNotes::GoToEvent(const QString &event, QDate day)
{
    TurnTo(day);
    FPlanner->SetCurrentKey(event);
}

QString TFRPimNotes::CurrentEvent() const
{
    return FPlanner->CurrentKey().toString();
}

const TPlannerEvent *TFRPimNotes::EventWithKey(const QVariant &key) const
{
    const auto &events = FPlanner->Sheet().Events;
    const auto event = std::ranges::find(events, key, &TPlannerEvent::Key);
    return key.isValid() && event != events.end() ? &*event : nullptr;
}

QString TFRPimNotes::CurrentName() const
{
    const TPlannerEvent *const event = EventWithKey(FPlanner->CurrentKey());
    return event ? event->Title + "\n" + event->PeriodText("dddd d MMMM") : QString();
}

void TFRPimNotes::ShowCurrent()
{
    if (OnCurrent)
        OnCurrent();
    ShowInDayList();
    const TPlannerEvent *const event = EventWithKey(FPlanner->CurrentKey());
    if (!event)
        return FAbout->clear();
    FAbout->setText(QString("<p><b>%1</b></p><p>%2</p><p>%3</p>")
                        .arg(event->Title.toHtmlEscaped(), event->PeriodText("dddd d MMMM"),
                             event->Note.toHtmlEscaped().replace(u'\n', "<br>")));
}

// What is done there

/// With all that follows from it.
void TFRPimNotes::Change(const QString &event, const TPlannerSpan &when)
{
    TShlEComsPersist row;
    row.RightName = EventsRight;
    if (!CheckCommisionAccessWithMessage(event) || !row.OpenEvent(event) || row.ReadOnly())
        return;
    if (row["Status"]->AsInteger() == csRejected) {
        Read();
        return DBScreenApp->ShowMessage("Ktoś inny odwołał w tym czasie ten termin.");
    }
    if (FTerms.LocateKey(event) && (FTerms["StartTime"]->Value() != row["StartTime"]->Value() ||
                                    FTerms["EndTime"]->Value() != row["EndTime"]->Value())) {
        Read();
        return DBScreenApp->ShowMessage("Ktoś inny przesunął w tym czasie ten termin. Teraz widać go tam, gdzie jest.");
    }
    const bool isShared = CountOthersInCalendar(event) > 0;
    const TPlannerEvent wanted{.When = when};
    if (!DBScreenApp->AskYesNo((isShared ? "Ten termin mają w terminarzu także inni.\nCzy zmienić go dla wszystkich?"
                                         : "Czy zmienić ten termin?") +
                               QString("\n\n%1\n%2").arg(row["Temat"]->AsString(), wanted.PeriodText("dddd d MMMM"))))
        return Read();
    row.EditIfNeeded();
    row["StartTime"]->SetValue(when.Start);
    row["EndTime"]->SetValue(when.End);
    row.Interactive = true;
    bool saved = false;
    TApplication::Safely([&] { saved = row.ApplyChanges(); });
    if (!saved)
        Read(); // where it still is
}

void TFRPimNotes::Print()
{
    int kind = 0;
    QDate from = FPlanner->FirstDay(), to = from.addDays(FPlanner->DayCount() - 1);
    if (FPlanner->Mode() == pmMonth) {
        from = QDate(FPlanner->Date().year(), FPlanner->Date().month(), 1);
        to = from.addMonths(1).addDays(-1);
    }
    if (!EDateRangeExecute("Drukuj kalendarz", kind, from, to))
        return;
    TShellTerminy terms;
    terms.From = from.addDays(-7); // pages show whole weeks
    terms.To = to.addDays(7);
    terms.Condition = FTerms.Condition;
    terms.Reopen();
    TPlannerSheet sheet = FPlanner->Sheet();
    sheet.Events.clear();
    const TDataSet &rows = *terms.GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        sheet.Events.push_back(EventOf(rows, row));
    TPrintViewer().Show(PlannerPages(sheet, "Terminarz - " + User->GetFullName(), from, to));
}
