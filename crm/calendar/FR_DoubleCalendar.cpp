#include "FR_DoubleCalendar.h"

#include <QCalendarWidget>
#include <QTextCharFormat>

#include "masterdata/calendar/C_Kalendarz.h"
#include "platform/forms/Colours.h"
#include "platform/forms/TJDBDateEdit.h"
#include "platform/forms/ViewColours.h"

// TDoubleMonth

void TDoubleMonth::Step(int months)
{
    Date = Date.addMonths(months);
    if (months % 2)
        OnLeft = !OnLeft;
}

void TDoubleMonth::ChooseMonth(int month)
{
    const QDate left = LeftMonth();
    if (left.month() == month || left.addMonths(1).month() == month) {
        const bool toLeft = left.month() == month;
        Date = Date.addMonths(int(toLeft) * int(!OnLeft) * -1 + int(!toLeft) * int(OnLeft));
        OnLeft = toLeft;
    } else {
        Date = Date.addMonths(month - Date.month());
    }
}

void TDoubleMonth::ChooseYear(int year)
{
    Date = Date.addYears(year - Date.year());
}

// TFRDoubleCalendar

TFRDoubleCalendar::TFRDoubleCalendar() : FShown{QDate::currentDate()}
{
    auto *const head = new QHBoxLayout;
    head->setSpacing(0);
    head->addWidget(MakeButton("go-previous", "Poprzedni miesiąc",
                               [this] { Change([](TDoubleMonth &shown) { shown.Step(-1); }); }));
    for (int side = 0; side < 2; ++side) {
        head->addStretch();
        for (QToolButton *&button : {std::ref(FMonths[side]), std::ref(FYears[side])}) {
            button = new QToolButton;
            button->setAutoRaise(true);
            button->setPopupMode(QToolButton::InstantPopup);
            button->setFocusPolicy(Qt::NoFocus);
            head->addWidget(button);
        }
        AddMenus(FMonths[side], FYears[side]);
        head->addStretch();
    }
    head->addWidget(
        MakeButton("go-next", "Następny miesiąc", [this] { Change([](TDoubleMonth &shown) { shown.Step(1); }); }));

    auto *const months = new QHBoxLayout;
    months->setSpacing(fontMetrics().height() / 2);
    months->addWidget(FLeft = MakeMonth(true));
    months->addWidget(FRight = MakeMonth(false));

    auto *const today = new QPushButton("Dzisiaj");
    today->setFlat(true);
    today->setAutoDefault(false);
    connect(today, &QPushButton::clicked, this,
            [this] { Change([](TDoubleMonth &shown) { shown.Date = QDate::currentDate(); }); });

    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addLayout(head);
    column->addLayout(months);
    column->addWidget(today, 0, Qt::AlignHCenter);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    FollowFont();
    ShowMonths();
}

QToolButton *TFRDoubleCalendar::MakeButton(const QString &icon, const QString &hint,
                                           const std::function<void()> &action)
{
    auto *const button = new QToolButton;
    button->setIcon(QIcon::fromTheme(icon));
    button->setToolTip(hint);
    button->setAutoRaise(true);
    connect(button, &QToolButton::clicked, this, action);
    return button;
}

void TFRDoubleCalendar::AddMenus(QToolButton *month, QToolButton *year)
{
    auto *const months = new QMenu(month), *const years = new QMenu(year);
    for (int number = 1; number <= 12; ++number)
        months->addAction(QLocale().standaloneMonthName(number), this,
                          [this, number] { Change([number](TDoubleMonth &shown) { shown.ChooseMonth(number); }); });
    connect(years, &QMenu::aboutToShow, this, [this, years] {
        constexpr int around = 8;
        years->clear();
        for (int number = FShown.Date.year() - around; number <= FShown.Date.year() + around; ++number)
            years->addAction(QString::number(number), this,
                             [this, number] { Change([number](TDoubleMonth &shown) { shown.ChooseYear(number); }); });
    });
    month->setMenu(months);
    year->setMenu(years);
}

QCalendarWidget *TFRDoubleCalendar::MakeMonth(bool left)
{
    QCalendarWidget *const month = NewCalendar();
    month->setNavigationBarVisible(false);
    month->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    month->setHorizontalHeaderFormat(QCalendarWidget::ShortDayNames);
    month->setFirstDayOfWeek(Qt::Monday);
    month->setGridVisible(false);
    month->findChild<QTableView *>()->viewport()->installEventFilter(this);
    const auto choose = [this, month, left] {
        if (const QDate day = month->selectedDate(); !FShowing && day != FShown.Date)
            Change([&](TDoubleMonth &shown) {
                // A day of the month beside it belongs to the other side, or moves both.
                const bool inLeft = day.month() == shown.LeftMonth().month();
                const bool inRight = day.month() == shown.LeftMonth().addMonths(1).month();
                shown = {day, inLeft || (!inRight && left)};
            });
    };
    connect(month, &QCalendarWidget::selectionChanged, this, choose);
    // The month without the chosen day has the same one of its own selected, which then does not change.
    connect(month, &QCalendarWidget::clicked, this, choose);
    return month;
}

void TFRDoubleCalendar::SetDate(QDate date)
{
    if (!date.isValid() || date == FShown.Date)
        return;
    const QDate left = FShown.LeftMonth();
    if (date >= left && date < left.addMonths(2))
        FShown.OnLeft = date < left.addMonths(1);
    FShown.Date = date;
    ShowMonths();
}

bool TFRDoubleCalendar::FollowToday()
{
    const QDate today = QDate::currentDate();
    if (std::exchange(FToday, today) == today)
        return false;
    SetDate(today);
    return true;
}

void TFRDoubleCalendar::SetMarkedDays(const QSet<QDate> &days)
{
    FMarked = days;
    SysKalendarz->ReadAgain();
    ShowMonths();
}

void TFRDoubleCalendar::Change(const std::function<void(TDoubleMonth &shown)> &change)
{
    change(FShown);
    ShowMonths();
    Q_EMIT Changed();
}

void TFRDoubleCalendar::ShowMonths()
{
    const QScopedValueRollback<bool> showing(FShowing, true);
    for (int side = 0; side < 2; ++side) {
        const QDate first = FShown.LeftMonth().addMonths(side);
        QCalendarWidget &month = side ? *FRight : *FLeft;
        const bool active = FShown.OnLeft == !side;
        month.setSelectionMode(QCalendarWidget::SingleSelection);
        month.setSelectedDate(active ? FShown.Date
                                     : first.addDays(std::min(FShown.Date.day(), first.daysInMonth()) - 1));
        month.setCurrentPage(first.year(), first.month());
        FMonths[side]->setText(QLocale().standaloneMonthName(first.month()));
        FYears[side]->setText(QString::number(first.year()));
        MarkDays(month, first);
        // The other month has no chosen day: the one that Qt wants there looks as it would without.
        QPalette colours = palette();
        if (const QTextCharFormat look = month.dateTextFormat(month.selectedDate()); !active) {
            const auto colourOf = [&](const QBrush &own, QPalette::ColorRole usual) {
                return own.style() == Qt::NoBrush ? colours.color(usual) : own.color();
            };
            colours.setColor(QPalette::Highlight, colourOf(look.background(), QPalette::Base));
            colours.setColor(QPalette::HighlightedText, colourOf(look.foreground(), QPalette::Text));
        }
        month.setPalette(colours);
    }
}

void TFRDoubleCalendar::MarkDays(QCalendarWidget &month, QDate first)
{
    const QColor base = palette().color(QPalette::Base);
    for (const Qt::DayOfWeek day : {Qt::Saturday, Qt::Sunday})
        month.setWeekdayTextFormat(day, {});
    month.setDateTextFormat({}, {});
    for (QDate day = first; day.month() == first.month(); day = day.addDays(1)) {
        QTextCharFormat look;
        if (SysKalendarz->IsHoliday(day) || SysKalendarz->IsSundayOrFeast(day))
            look.setForeground(LegibleOn(base, ErrorColour));
        else if (!SysKalendarz->IsWorkingDay(day) || SysKalendarz->IsSaturday(day))
            look.setForeground(HintColour(palette()));
        if (FMarked.contains(day)) {
            look.setFontWeight(QFont::Bold);
            look.setBackground(Mixed(palette(), QPalette::Base, QPalette::Highlight, 0.18));
        }
        if (day == QDate::currentDate()) {
            look.setFontWeight(QFont::Bold);
            look.setFontUnderline(true);
        }
        month.setDateTextFormat(day, look);
    }
}

// Looks

void TFRDoubleCalendar::FollowFont()
{
    const int line = fontMetrics().height();
    for (QCalendarWidget *const month : {FLeft, FRight})
        month->setFixedHeight(line * 11);
    setMaximumWidth(line * 38);
    for (QToolButton *const button : FMonths) {
        QFont bold = font();
        bold.setBold(true);
        button->setFont(bold);
    }
}

void TFRDoubleCalendar::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        FollowFont();
}

/// The wheel turns both months.
bool TFRDoubleCalendar::eventFilter(QObject *, QEvent *event)
{
    if (event->type() != QEvent::Wheel)
        return false;
    const int months = static_cast<QWheelEvent *>(event)->angleDelta().y() > 0 ? -1 : 1;
    Change([months](TDoubleMonth &shown) { shown.Step(months); });
    return true;
}
