#include "TJDBDateEdit.h"

#include <QCalendarWidget>
#include <QWidgetAction>

#include "platform/data/Formats.h"

#include "DroppedDown.h"

QCalendarWidget *NewCalendar(QWidget *owner)
{
    auto *const calendar = new QCalendarWidget(owner);
    // Saturdays are no holidays.
    calendar->setWeekdayTextFormat(Qt::Saturday, calendar->weekdayTextFormat(Qt::Monday));
    calendar->setDateEditEnabled(false); // digits belong into the field
    const std::tuple<QKeySequence, int, int> steps[] = {{Qt::Key_Plus, 1, 0},
                                                        {Qt::Key_Minus, -1, 0},
                                                        {Qt::CTRL | Qt::Key_PageDown, 0, 1},
                                                        {Qt::CTRL | Qt::Key_PageUp, 0, -1}};
    for (const auto &[key, days, years] : steps) {
        auto *const step = new QAction(calendar);
        step->setShortcut(key);
        step->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        calendar->addAction(step);
        QObject::connect(step, &QAction::triggered, calendar, [=, days = days, years = years] {
            calendar->setSelectedDate(calendar->selectedDate().addDays(days).addYears(years));
        });
    }
    return calendar;
}

namespace {

/// The calendar that drops down from a field. Digits are for the field.
class TCalendarMenu : public QMenu
{
public:
    TCalendarMenu(TEditLine &field, QDate day, const std::function<void(QDate)> &choose)
        : QMenu(&field), FField(field), FCalendar(NewCalendar(this)), FDay(day), FChoose(choose)
    {
        connect(this, &QMenu::aboutToHide, this, &QObject::deleteLater);
        FCalendar->setSelectedDate(day);
        auto *const holder = new QWidgetAction(this);
        holder->setDefaultWidget(FCalendar);
        addAction(holder);
        const auto take = [this](QDate date) {
            hide();
            FChoose(date);
        };
        connect(FCalendar, &QCalendarWidget::clicked, this, take);
        connect(FCalendar, &QCalendarWidget::activated, this, take);
        QAction *const today = addAction(QStringLiteral("Dzisiaj"));
        today->setShortcut(Qt::Key_T);
        today->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        FCalendar->addAction(today); // which has the keyboard
        connect(today, &QAction::triggered, this, [take] { take(QDate::currentDate()); });
        popup(field.mapToGlobal(QPoint(0, field.height())));
        FCalendar->setFocus();
        installEventFilter(this);
        focusWidget()->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        if (key && !key->text().isEmpty() && key->text().front().isDigit()) {
            hide();
            FField.TakeAll();
            QCoreApplication::sendEvent(&FField, event);
            return true;
        }
        return GoesBeyond(*event, *this, FField,
                          [this] {
                              if (FCalendar->selectedDate() != FDay)
                                  FChoose(FCalendar->selectedDate());
                          }) ||
               QMenu::eventFilter(watched, event);
    }

private:
    TEditLine &FField;
    QCalendarWidget *const FCalendar;
    const QDate FDay;
    const std::function<void(QDate)> FChoose;
};

} // namespace

TJDBDateEdit::TJDBDateEdit(const TElementProps &field, QWidget *owner)
    : TLineControl(field, owner), FWithTime(field.Edit == ekDateTime)
{
    FLine->setPlaceholderText(QStringLiteral("(brak)"));
    FCalendar = AddButton("view-calendar-day", QStringLiteral("Kalendarz (F4)"), [this] { OpenCalendar(); });
}

void TJDBDateEdit::Show(const TFormValue &value)
{
    const QVariant moment = value.Value();
    if (!FWithTime && moment.typeId() == QMetaType::QDateTime)
        FLine->Display(moment.toDateTime().isValid() ? FormatDateTime(QString(), moment.toDate()) : QString());
    else
        TLineControl::Show(value);
}

/// Whoever types only the day, or only the hour, leaves the other as it is.
void TJDBDateEdit::Take(TFormValue &value)
{
    const QVariant moment = value.Value();
    const QDateTime before = moment.typeId() == QMetaType::QDateTime ? moment.toDateTime() : QDateTime();
    const QString typed = FLine->Value().trimmed();
    const QVariant day = FWithTime && !ParseDate(typed) ? QVariant() : ReadTyped(typed, ekDate);
    if (before.isValid() && day.isValid() && !value.ReadsTexts())
        value.SetValue(QDateTime(day.toDate(), before.time()));
    else if (before.isValid() && FWithTime && IsTimeAlone(typed) && !value.ReadsTexts())
        value.SetValue(QDateTime(before.date(), *ParseTime(typed)));
    else
        TLineControl::Take(value);
}

void TJDBDateEdit::Allow(bool enabled, bool change)
{
    TLineControl::Allow(enabled, change);
    FCalendar->setVisible(enabled && change);
}

bool TJDBDateEdit::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress && !FLine->isReadOnly() && Pressed(static_cast<QKeyEvent *>(event)))
        return true;
    return TLineControl::eventFilter(watched, event);
}

bool TJDBDateEdit::Pressed(QKeyEvent *event)
{
    const bool alone = event->modifiers() == Qt::NoModifier || event->modifiers() == Qt::KeypadModifier;
    const bool drops = event->modifiers() == Qt::AltModifier && event->key() == Qt::Key_Down;
    if (drops || (alone && event->key() == Qt::Key_F4)) {
        OpenCalendar();
        return true;
    }
    if (FWithTime || !alone || IsInCell() || (event->key() != Qt::Key_Up && event->key() != Qt::Key_Down))
        return false;
    if (FLine->isModified()) // nobody has typed a date to get the one beside it
        return true;
    const QDate date = ParseDate(FLine->text()).value_or(QDate::currentDate());
    Enter(FormatDateTime(QString(), date.addDays(event->key() == Qt::Key_Up ? 1 : -1)));
    return true;
}

void TJDBDateEdit::OpenCalendar()
{
    const QDateTime before = ParseDateTime(FLine->text()).value_or(QDateTime::currentDateTime());
    new TCalendarMenu(*FLine, before.date(), [this, before](QDate date) {
        Enter(FWithTime ? FormatDateTime(QString(), QDateTime(date, before.time())) : FormatDateTime(QString(), date));
        FLine->TakeAll();
        Done();
    });
}
