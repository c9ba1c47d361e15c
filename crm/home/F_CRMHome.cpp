#include "F_CRMHome.h"

#include "crm/calendar/FR_DoubleCalendar.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/FR_CRMSearch.h"
#include "crm/frames/FR_CrmGV.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/model/C_EventCommands.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/Dates.h"
#include "framework/props/IUser.h"
#include "platform/forms/Colours.h"
#include "platform/forms/TBlocksLayout.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

static QFont TextFont(qreal size, bool bold)
{
    QFont font = QApplication::font();
    font.setPointSizeF(font.pointSizeF() * size);
    font.setBold(bold);
    return font;
}

static QLabel *TextLabel(qreal size, bool bold = false)
{
    auto *const label = new QLabel;
    label->setFont(TextFont(size, bold));
    label->setTextFormat(Qt::PlainText);
    return label;
}

/// "pon. 28 gru 2026"
static QString DayText(QDate day)
{
    return QLocale().toString(day, "dddd d MMM yyyy");
}

TFCRMHome::TFCRMHome() : TFChild("FCRMHome"), FPages(new QStackedWidget)
{
    SetSysId(siCRMHome);
    auto *const home = new QWidget;
    const int line = fontMetrics().height();
    auto *const column = new QVBoxLayout(home);
    column->setContentsMargins(line / 2, 0, line / 2, 0);
    column->addWidget(BuildFigures());
    auto *const lists = new QSplitter;
    lists->setChildrenCollapsible(false);
    lists->addWidget(BuildTasks());
    lists->addWidget(BuildTerms());
    lists->setSizes({line * 40, line * 30});
    lists->setStretchFactor(0, 1);
    column->addWidget(lists, 1);
    FPages->addWidget(home);

    auto *const client = new QWidget;
    auto *const whole = new QVBoxLayout(client);
    whole->setContentsMargins(0, 0, 0, 0);
    whole->addWidget(BuildHead());
    whole->addWidget(FPages, 1);
    SetClient(client);
    AddCommands();
    SetNavigationPanel(BuildManager());
}

IDBGUIViewer *TFCRMHome::MainViewer()
{
    return CurrentList();
}

// What it consists of

QWidget *TFCRMHome::BuildHead()
{
    auto *const head = new QWidget;
    const int line = fontMetrics().height();
    auto *const row = new QHBoxLayout(head);
    row->setContentsMargins(line / 2, line / 2, line / 2, 0);
    row->addWidget(FDate = TextLabel(1.5, true), 1);
    FSearchBox = new QWidget;
    auto *const box = new QHBoxLayout(FSearchBox);
    box->setContentsMargins(0, 0, 0, 0);
    FPhrase = new QLineEdit;
    FPhrase->setMinimumWidth(line * 14);
    FPhrase->setPlaceholderText("Szukaj zdarzeń...");
    FPhrase->setClearButtonEnabled(true);
    connect(FPhrase, &QLineEdit::returnPressed, this, &TFCRMHome::ShowSearch);
    auto *const search = new QPushButton(QIcon::fromTheme("edit-find"), "Szukaj...");
    connect(search, &QPushButton::clicked, this, &TFCRMHome::ShowSearch);
    box->addWidget(FPhrase);
    box->addWidget(search);
    row->addWidget(FSearchBox);
    return head;
}

/// "Informacje": four numbers that are read from afar.
QWidget *TFCRMHome::BuildFigures()
{
    auto *const figures = new QFrame;
    figures->setAccessibleName("Informacje");
    const int line = fontMetrics().height();
    auto *const row = new TBlocksLayout(figures); // large letters need two lines
    figures->setContentsMargins(0, line / 4, 0, line / 4);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(line);
    for (int i = 0; i < FigureCount; ++i) {
        auto *const block = new QWidget;
        auto *const figure = new QHBoxLayout(block);
        figure->setContentsMargins(0, 0, line, 0);
        figure->setSpacing(line / 2);
        figure->addWidget(FFigures[i] = TextLabel(1.8, true));
        figure->addWidget(FFigureNames[i] = TextLabel(1), 1);
        FFigureNames[i]->setWordWrap(true);
        FFigureNames[i]->setMinimumWidth(line * 7);
        FFigures[i]->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Preferred);
        row->AddBlock(block, true);
    }
    FFigureNames[fgToDo]->setText("Zadań do realizacji");
    FFigureNames[fgOverdue]->setText("Zadań przeterminowanych");
    FFigureNames[fgToday]->setText("Terminów na dzisiaj");
    return figures;
}

TFRGridView *TFCRMHome::MakeList(const QString &storedId, TClientDataSetBrowseShell &events, const QString &emptyText)
{
    auto *const list = new TFRGridView(storedId);
    list->SetShell(&events);
    list->SetToolsVisible(false);
    list->GL()->SetEmptyText(emptyText);
    list->GL()->SetIndicators({});
    connect(list->GL(), &QAbstractItemView::doubleClicked, this, &TFCRMHome::OpenCurrent);
    OpenByEnter(*list, [this] { OpenCurrent(); });
    return list;
}

QWidget *TFCRMHome::BuildTasks()
{
    auto *const part = new QWidget;
    auto *const column = new QVBoxLayout(part);
    column->setContentsMargins(0, 0, 0, 0);
    FTaskView = new QToolButton;
    FTaskView->setAutoRaise(true);
    FTaskView->setPopupMode(QToolButton::InstantPopup);
    FTaskView->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    FTaskView->setIcon(QIcon::fromTheme("view-task"));
    FTaskView->setFont(TextFont(1.1, true));
    auto *const views = new QMenu(FTaskView);
    auto *const group = new QActionGroup(views);
    for (int view = 0; view < TaskViews().size(); ++view) {
        QAction *const choice = group->addAction(TaskViews()[view].Caption);
        choice->setCheckable(true);
        choice->setChecked(view == 0);
        connect(choice, &QAction::triggered, this, [this, view] { SetTaskView(TTaskView(view)); });
    }
    views->addActions(group->actions());
    FTaskView->setMenu(views);
    column->addWidget(FTaskView);

    FTaskList = MakeList("FCRMHomeTasks", FTasks, "Brak zadań w tym widoku");
    FTaskList->OnRefresh = [this] { InitView(); };
    FTaskList->OnGetCellParams = [this](TCellParams &cell) {
        const TDataSet &task = *FTasks.GetDataSet();
        cell.Bold = task["Odczytany"]->AsInteger() == 0;
        if (cell.Field == task["Rodzaj"])
            cell.Icon = CommisionKindIcon(CommisionKindImageIndex(task["Rodzaj"]->AsInteger(), 0));
        if (task["OverTime"]->AsInteger() > 0 && cell.Field == task["TerminAlert"]) {
            cell.Icon = QIcon::fromTheme("appointment-missed", QIcon::fromTheme("dialog-warning"));
            cell.Color = ErrorColour;
        }
    };
    connect(&FTasks, &TPersistentDataSetBrowseShell::Reopened, this, &TFCRMHome::ShowFigures);
    column->addWidget(FTaskList, 1);
    return part;
}

QWidget *TFCRMHome::BuildTerms()
{
    auto *const part = new QWidget;
    auto *const column = new QVBoxLayout(part);
    column->setContentsMargins(0, 0, 0, 0);
    FCalendar = new TFRDoubleCalendar;
    connect(FCalendar, &TFRDoubleCalendar::Changed, this, &TFCRMHome::ReadTerms);
    column->addWidget(FCalendar);
    column->addWidget(FTermsTitle = TextLabel(1.1, true));
    FTermList = MakeList("FCRMHomeTerms", FTerms, "Brak terminów na ten dzień");
    FTermList->GL()->SetAutoFitColWidths(true);
    FTermList->OnRefresh = [this] { InitView(); };
    FTermList->OnGetCellParams = PaintTermCell;
    connect(&FTerms, &TPersistentDataSetBrowseShell::Reopened, this, &TFCRMHome::ShowTermCounts);
    column->addWidget(FTermList, 1);
    return part;
}

/// The panel in the navigation pane: which day it is, and what can be done.
QWidget *TFCRMHome::BuildManager()
{
    auto *const panel = new QWidget;
    panel->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    const int line = fontMetrics().height();
    auto *const column = new QVBoxLayout(panel);
    column->setContentsMargins(line / 2, line / 2, line / 2, line / 2);
    FDay = new QLabel;
    FDay->setTextFormat(Qt::RichText);
    FDay->setWordWrap(true);
    FDay->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    column->addWidget(FDay);
    QLabel *const operations = TextLabel(1, true);
    operations->setText("Operacje");
    column->addSpacing(line);
    column->addWidget(operations);
    for (QAction *const action : Menu("&Dane")->actions()) {
        if (action->isSeparator())
            continue;
        auto *const button = new QToolButton;
        button->setDefaultAction(action);
        connect(action, &QAction::changed, button, [button, action] { button->setVisible(action->isVisible()); });
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus); // the list keeps it
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        column->addWidget(button);
    }
    column->addStretch();
    return panel;
}

// Commands

void TFCRMHome::AddCommands()
{
    QMenu *const menu = Menu("&Dane");
    // What was found has a list with commands of its own.
    const auto hasEvent = [this] { return FPages->currentWidget() != FSearch && !CurrentEvent().isEmpty(); };
    const auto isTask = [this] { return CurrentList() == FTaskList && !CurrentEvent().isEmpty(); };
    const auto isTerm = [this] { return CurrentList() == FTermList && !CurrentEvent().isEmpty(); };
    QAction *const editTask = AddAction({.Caption = "Edytuj to zadanie",
                                         .Execute = [this] { OpenCurrent(); },
                                         .Icon = "document-edit",
                                         .Visible = isTask},
                                        menu);
    QAction *const editTerm = AddAction({.Caption = "Edytuj ten termin",
                                         .Execute = [this] { OpenCurrent(); },
                                         .Icon = "document-edit",
                                         .Visible = isTerm},
                                        menu);
    QAction *const persons = AddAction({.Caption = "Osoby związane",
                                        .Key = "F8",
                                        .Needs = {EventsRight, rlCreate},
                                        .Execute = [this] { EditEventPersons(CurrentEvent()); },
                                        .Icon = "system-users",
                                        .Visible = hasEvent},
                                       menu);
    QAction *const status = AddAction({.Caption = "Zmień status",
                                       .Needs = {EventsRight, rlCreate},
                                       .Execute = [this] { ChangeStatus(CurrentList()->Shell()->ChosenKeys()); },
                                       .Icon = "task-complete",
                                       .Visible = isTask},
                                      menu);
    QAction *const toTask = AddAction({.Caption = "Przejdź do tego zadania",
                                       .Execute = [this] { GoToCurrent(); },
                                       .Icon = "go-jump",
                                       .Visible = isTask},
                                      menu);
    QAction *const toTerm = AddAction({.Caption = "Przejdź do tego terminu",
                                       .Execute = [this] { GoToCurrent(); },
                                       .Icon = "go-jump",
                                       .Visible = isTerm},
                                      menu);
    menu->addAction(Standard(gtRefreshF5));
    FTaskList->AddMenuActions({editTask, persons, status, toTask});
    FTermList->AddMenuActions({editTerm, persons, toTerm});
    EnablePresent(vptEdit);
}

TFRGridView *TFCRMHome::CurrentList() const
{
    if (FSearch && FPages->currentWidget() == FSearch)
        return FSearch->Found();
    return FTermList->isAncestorOf(focusWidget()) ? FTermList : FTaskList;
}

QString TFCRMHome::CurrentEvent() const
{
    const TPersistentDataSetShell *const events = CurrentList()->Shell();
    return events->HasRecords() ? events->FieldByName("GUID")->AsString() : QString();
}

void TFCRMHome::DoEdit()
{
    OpenCurrent();
}

void TFCRMHome::OpenCurrent()
{
    if (const QString event = CurrentEvent(); !event.isEmpty() && OpenEvent(event))
        ReadTerms();
}

void TFCRMHome::GoToCurrent()
{
    GoToCommision(CurrentEvent());
}

// What it shows

void TFCRMHome::InitView()
{
    TFChild::InitView();
    ShowDay();
    ReadTasks();
    ReadTerms();
}

void TFCRMHome::FocusView()
{
    (FPages->currentWidget() == FSearch ? FSearch->Found() : FTaskList)->GL()->setFocus();
}

void TFCRMHome::ShowDay()
{
    const QDate today = QDate::currentDate();
    FCalendar->FollowToday();
    FDate->setText(FormatDatePolish(today, true));
    const TDayInfo day = GetDayInfo(today);
    QString text = QString("<p>Dzień</p><p style=\"font-size:xx-large\"><b>%1</b></p><p>%2</p>")
                       .arg(today.day())
                       .arg(FormatDatePolish(today).section(u' ', 1));
    if (!day.Swieto.isEmpty())
        text += QString("<p>Święto <b>„%1”</b></p>").arg(day.Swieto.toHtmlEscaped());
    text += QString("<p>Imieniny obchodzą:<br>%1</p>").arg(day.Imiona.toHtmlEscaped());
    if (!day.Info.isEmpty())
        text += "<p>" + day.Info.toHtmlEscaped() + "</p>";
    FDay->setText(text);
}

void TFCRMHome::ReadTasks()
{
    FTasks.ReopenKeepPosition();
}

void TFCRMHome::SetTaskView(TTaskView view)
{
    FTasks.SetView(view);
    ShowFigures();
}

void TFCRMHome::ReadTerms()
{
    FTerms.From = FTerms.To = FCalendar->GetDate();
    FTerms.Reopen();
}

/// The list is also read when an event is saved elsewhere, and its numbers go with it.
void TFCRMHome::ShowTermCounts()
{
    const QDate today = QDate::currentDate();
    FTermCounts = CountTerms(std::min(FCalendar->FirstDay(), today), std::max(FCalendar->LastDay(), today));
    FCalendar->SetMarkedDays(QSet<QDate>(FTermCounts.keyBegin(), FTermCounts.keyEnd()));
    ShowFigures();
}

void TFCRMHome::ShowFigures()
{
    const auto show = [this](TFigure figure, int count, bool alarming = false) {
        FFigures[figure]->setText(count > 0 ? QString::number(count) : "(brak)");
        QPalette colours = palette();
        if (count == 0)
            colours.setColor(QPalette::WindowText, HintColour(palette()));
        else if (alarming)
            colours.setColor(QPalette::WindowText, LegibleOn(palette().color(QPalette::Window), ErrorColour));
        FFigures[figure]->setPalette(colours);
    };
    const QDate day = FCalendar->GetDate();
    show(fgToDo, FTasks.ToDo());
    show(fgOverdue, FTasks.Overdue(), true);
    show(fgToday, FTermCounts.value(QDate::currentDate()));
    show(fgChosenDay, FTermCounts.value(day));
    FFigureNames[fgChosenDay]->setText("Terminów na dzień " + DayText(day));
    const int terms = FTermCounts.value(day);
    FTermsTitle->setText((terms > 0 ? QString("Twoje terminy (%1)").arg(terms) : "Brak terminów") + " - " +
                         DayText(day));
    if (FTasks.IsActive())
        FTaskView->setText(TaskViews()[FTasks.View()].Label.arg(FTasks.GetDataSet()->RecordCount()));
}

// Searching

void TFCRMHome::ShowSearch()
{
    if (!FSearch) {
        FSearch = new TFRCRMSearch("< Powrót do CRM na dziś...");
        FPages->addWidget(FSearch);
        connect(FSearch, &TFRCRMSearch::Back, this, &TFCRMHome::ShowHome);
    }
    FPages->setCurrentWidget(FSearch);
    FSearchBox->hide();
    FSearch->setFocus();
    if (const QString phrase = FPhrase->text().trimmed(); !phrase.isEmpty())
        FSearch->Search(phrase);
}

void TFCRMHome::ShowHome()
{
    FPages->setCurrentIndex(0);
    FPhrase->setText(FSearch->GetPhrase());
    FSearchBox->show();
    FocusView();
}
