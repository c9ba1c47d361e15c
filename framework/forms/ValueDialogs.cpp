#include <QCalendarWidget>
#include <QTableWidget>

// The dialogs of the UI service that ask for one value.

#include "TDefaultDBScreenApplication.h"

#include "framework/props/Dates.h"
#include "platform/forms/TJDBDateEdit.h"

#include "TEOkCancelDlg.h"
#include "TextFiles.h"

static QString Or(const QString &caption, const char *usual)
{
    return caption.isEmpty() ? QString::fromUtf8(usual) : caption;
}

/// "Styczeń" to "Grudzień" by their numbers.
static TChoices Months()
{
    TChoices months;
    for (int month = 1; month <= 12; ++month) {
        QString name = QLocale().standaloneMonthName(month);
        name[0] = name[0].toUpper();
        months += {month, name, {}};
    }
    return months;
}

bool TDefaultDBScreenApplication::InputQuery(const QString &caption, const QString &prompt, QString &text)
{
    return TEOkCancelDlg(caption, Form{Text(prompt), Input(text).Wide().Width(40)}).Execute();
}

bool TDefaultDBScreenApplication::EditString(QString &text, const QString &caption, bool hidden)
{
    TFormElement value = Input(text).Wide().Width(40);
    if (hidden)
        value.Password();
    return TEOkCancelDlg(Or(caption, "Wpisz tekst"), Form{value}).Execute();
}

bool TDefaultDBScreenApplication::EditInteger(int &value, const QString &caption, const QString &hint)
{
    return TEOkCancelDlg(Or(caption, "Wybierz liczbę"),
                         Form{Text(hint).Visible([&] { return !hint.isEmpty(); }), Input(value).As(ekSpin).Wide()})
        .Execute();
}

bool TDefaultDBScreenApplication::EditFloat(TDecimal &value, const QString &caption)
{
    return TEOkCancelDlg(Or(caption, "Edycja..."), Form{Input(value, "Podaj wartość:").Format("0.00######").Width(20)})
        .Execute();
}

static bool EditDay(const QString &caption, QDate &date, bool calendar, bool isPlanned)
{
    QDate chosen = date.isValid() ? date : QDate::currentDate();
    QCalendarWidget *const month = NewCalendar();
    month->setSelectedDate(chosen);
    TEOkCancelDlg dialog(Or(caption, "Edycja daty"));
    TFormElement day = Input(chosen, "&Data:");
    day.P.Planned = isPlanned;
    dialog.SetForm(Form{
        Text([&] { return FormatDatePolish(chosen, true); }).Heading(),
        day.Required()
            .OnChange([&] { month->setSelectedDate(chosen); })
            .Button("D&zisiaj",
                    [&] {
                        dialog.View()->Restore(); // whatever is typed there
                        chosen = QDate::currentDate();
                        month->setSelectedDate(chosen);
                    }),
        Control(month).Visible([calendar] { return calendar; }),
    });
    dialog.View()->EnterMovesOn = false; // the calendar shows the same day
    QObject::connect(month, &QCalendarWidget::selectionChanged, &dialog, [&] {
        chosen = month->selectedDate();
        dialog.View()->Refresh();
    });
    QObject::connect(month, &QCalendarWidget::activated, &dialog, [&] { dialog.Accept(); });
    if (!dialog.Execute())
        return false;
    date = chosen;
    return true;
}

bool TDefaultDBScreenApplication::EditDate(const QString &caption, QDate &date, bool calendar)
{
    return EditDay(caption, date, calendar, false);
}

bool TDefaultDBScreenApplication::EditPlannedDate(const QString &caption, QDate &date)
{
    return EditDay(caption, date, true, true);
}

bool TDefaultDBScreenApplication::EditMonth(int &month, const QString &caption)
{
    return TEOkCancelDlg(Or(caption, "Wybór miesiąca"), Form{Input(month, "&Miesiąc:").Choices(Months())}).Execute();
}

bool TDefaultDBScreenApplication::ChooseYearMonth(QDate &date, const QString &caption, QDate initial)
{
    int month = initial.month(), year = initial.year();
    TEOkCancelDlg dialog(
        Or(caption, "Wybierz miesiąc i rok"),
        Form{Row{Input(month, "&Miesiąc:").Choices(Months()), Input(year, "&Rok:").As(ekSpin).Range(1, 9999)}});
    dialog.View()->EnterMovesOn = true; // a month is chosen by its letter
    if (!dialog.Execute())
        return false;
    date = QDate(year, month, 1);
    return true;
}

bool TDefaultDBScreenApplication::ChooseYear(QDate &date, const QString &caption, QDate initial)
{
    int year = initial.year();
    TEOkCancelDlg dialog(Or(caption, "Wybierz rok"), Form{Input(year, "&Rok:").As(ekSpin).Range(1, 9999)});
    if (!dialog.Execute())
        return false;
    date = QDate(year, initial.month(), 1);
    return true;
}

bool TDefaultDBScreenApplication::EditComboBox(const QString &caption, QString &text, const QStringList &items)
{
    return TEOkCancelDlg(Or(caption, "Edycja"), Form{Input(text).As(ekCombo).Choices(items).Wide().Width(40)})
        .Execute();
}

bool TDefaultDBScreenApplication::EditMemo(QString &text, const QString &caption)
{
    TEOkCancelDlg dialog(Or(caption, "Edytuj"), Form{Input(text).Lines(18).Width(80)});
    dialog.setObjectName(QStringLiteral("EEditMemo"));
    const auto contents = [&] {
        dialog.View()->TakeOver();
        return text;
    };
    AddFileButtons(dialog, contents, [&](const QString &read) { text = read; });
    auto *const ready = new QShortcut(QKeySequence(QStringLiteral("Ctrl+F2")), &dialog);
    QObject::connect(ready, &QShortcut::activated, &dialog, [&] { dialog.Accept(); });
    return dialog.Execute();
}

// Lines of names and values

static void FillLines(QTableWidget &table, const QString &text, bool editNames)
{
    const QStringList lines = text.split(QLatin1Char('\n'), Qt::SkipEmptyParts);
    table.setRowCount(int(lines.size()) + editNames);
    for (int row = 0; row < table.rowCount(); ++row) {
        const QString line = lines.value(row).remove(QLatin1Char('\r'));
        auto *const name = new QTableWidgetItem(line.section(QLatin1Char('='), 0, 0));
        if (!editNames)
            name->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable);
        table.setItem(row, 0, name);
        table.setItem(row, 1, new QTableWidgetItem(line.section(QLatin1Char('='), 1)));
    }
}

static QString LinesOf(const QTableWidget &table)
{
    QStringList lines;
    for (int row = 0; row < table.rowCount(); ++row) {
        const auto cell = [&](int column) {
            const QTableWidgetItem *const item = table.item(row, column);
            return item ? item->text() : QString();
        };
        if (!cell(0).isEmpty())
            lines += cell(0) + QLatin1Char('=') + cell(1);
    }
    return lines.join(QLatin1Char('\n'));
}

bool TDefaultDBScreenApplication::EditValueList(QString &text, const QString &caption, bool editNames,
                                                const QStringList &titles)
{
    auto *const table = new QTableWidget(0, 2);
    table->setHorizontalHeaderLabels(titles.size() == 2 ? titles : QStringList{"Nazwa", "Wartość"});
    table->horizontalHeader()->setStretchLastSection(true);
    table->verticalHeader()->hide();
    const int letter = table->fontMetrics().averageCharWidth();
    table->setMinimumSize(letter * 70, table->fontMetrics().height() * 16);
    table->setColumnWidth(0, letter * 30);
    FillLines(*table, text, editNames);
    // There is always one more line to fill in.
    QObject::connect(table, &QTableWidget::cellChanged, table, [table, editNames](int row) {
        if (editNames && row == table->rowCount() - 1)
            table->setRowCount(row + 2);
    });
    TEOkCancelDlg dialog(Or(caption, "Edytor...."), Form{Control(table)});
    dialog.setObjectName(QStringLiteral("EEditValueList"));
    AddFileButtons(
        dialog, [=] { return LinesOf(*table); }, [=](const QString &read) { FillLines(*table, read, editNames); });
    if (!dialog.Execute())
        return false;
    text = LinesOf(*table);
    return true;
}

// Choices

int TDefaultDBScreenApplication::ChooseRadio(const QString &caption, const QStringList &items, int index)
{
    TChoices choices;
    for (const QString &item : items)
        choices += {int(choices.size()), item, {}};
    int chosen = index < items.size() ? index : 0;
    TFormElement answers = Input(chosen).As(ekList).Choices(choices).Width(40);
    answers.P.Get = [&chosen] { return chosen < 0 ? QVariant() : chosen; }; // which has to be filled in
    answers.P.Set = [&chosen](const QVariant &value) { chosen = value.isValid() ? value.toInt() : -1; };
    TEOkCancelDlg dialog("Wybierz jedną z opcji...", Form{Text(caption), answers});
    return dialog.Execute() ? chosen : -1;
}

int TDefaultDBScreenApplication::ChooseRadioValues(const QString &caption, const QString &lines, QString &name)
{
    QStringList names, values;
    for (const QString &line : lines.split(QRegularExpression("[\r\n]+"), Qt::SkipEmptyParts)) {
        const QString value = line.section(QLatin1Char('='), 1);
        if (value.isEmpty())
            continue;
        names += line.section(QLatin1Char('='), 0, 0);
        values += value;
    }
    const int chosen = ChooseRadio(caption, values, 0);
    name = names.value(chosen, QStringLiteral("-1"));
    return chosen;
}

bool TDefaultDBScreenApplication::ChooseCheckList(QStringList &value, const QStringList &items, const QString &caption)
{
    return TEOkCancelDlg(Or(caption, "Kategorie"), Form{Input(value).As(ekCheckList).Choices(items).Width(40)})
        .Execute();
}
