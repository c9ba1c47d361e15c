#include "TFormControl.h"

#include "platform/data/Formats.h"

#include "TFormDialog.h"

QCalendarWidget *NewCalendar(QWidget *owner)
{
    auto *const calendar = new QCalendarWidget(owner);
    // Saturdays are no holidays.
    calendar->setWeekdayTextFormat(Qt::Saturday, calendar->weekdayTextFormat(Qt::Monday));
    return calendar;
}

bool TFormControl::eventFilter(QObject *watched, QEvent *event)
{
    // The wheel scrolls the page; it must not change values it happens to pass.
    if (event->type() == QEvent::Wheel && !FWidget->hasFocus()) {
        event->ignore();
        return true;
    }
    return QObject::eventFilter(watched, event);
}

namespace {

/// Qt's edit line, as wide as the number of characters it is to hold.
class TEditLine : public QLineEdit
{
public:
    using QLineEdit::QLineEdit;

    int Characters = 0;
    std::function<void()> Focused;

    QSize sizeHint() const override
    {
        constexpr int ofQt = 17;
        const QSize usual = QLineEdit::sizeHint();
        const int characters = Characters > 0 ? Characters : ofQt;
        return {usual.width() + (characters - ofQt) * fontMetrics().horizontalAdvance(QLatin1Char('x')),
                usual.height()};
    }
    QSize minimumSizeHint() const override { return {qMin(sizeHint().width(), height() * 3), usualHeight()}; }

protected:
    void focusInEvent(QFocusEvent *event) override
    {
        if (Focused)
            Focused();
        QLineEdit::focusInEvent(event);
    }

private:
    int usualHeight() const { return QLineEdit::minimumSizeHint().height(); }
};

/// Characters a field shows when its description does not say.
int UsualWidth(TEditKind kind)
{
    switch (kind) {
    case ekInteger:
        return 8;
    case ekNumber:
        return 12;
    case ekDate:
        return 12;
    case ekTime:
        return 6;
    case ekDateTime:
        return 18;
    default:
        return 24;
    }
}

/// Texts, numbers and dates: whatever is typed in one line.
class TLineControl : public TFormControl
{
public:
    TLineControl(const TElementProps &field, QWidget *owner) : TLineControl(new TEditLine(owner), field) {}

    void Show(const TFormValue &value) override
    {
        const QString text = value.Text(!FLine->hasFocus());
        if (text == FLine->text())
            return;
        const bool selected = FLine->hasSelectedText();
        FLine->setText(text);
        FLine->setCursorPosition(0);
        if (selected)
            FLine->selectAll();
    }

    void Take(TFormValue &value) override { value.SetText(FLine->text()); }

    void Allow(bool enabled, bool change) override
    {
        FLine->setEnabled(enabled);
        FLine->setReadOnly(!change);
    }

protected:
    TLineControl(TEditLine *line, const TElementProps &field) : TFormControl(line), FLine(line)
    {
        line->Characters = field.Width > 0 ? field.Width : UsualWidth(field.Edit);
        line->setSizePolicy(field.Wide ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
        if (field.MaxLength > 0)
            line->setMaxLength(field.MaxLength);
        if (field.Password)
            line->setEchoMode(QLineEdit::Password);
        if (field.Edit == ekInteger || field.Edit == ekNumber)
            line->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
        connect(line, &QLineEdit::textEdited, this, [this, upper = field.UpperCase](const QString &text) {
            if (upper && text != text.toUpper()) {
                const int cursor = FLine->cursorPosition();
                FLine->setText(text.toUpper());
                FLine->setCursorPosition(cursor);
            }
            Typed();
        });
        connect(line, &QLineEdit::editingFinished, this, [this] { Done(); });
        line->Focused = [this] { Entered(); };
    }

    TEditLine *const FLine;
};

/// A date, typed or chosen from a calendar; the arrows go day by day.
class TDateControl : public TLineControl
{
public:
    TDateControl(const TElementProps &field, QWidget *owner) : TLineControl(field, owner)
    {
        FCalendar =
            FLine->addAction(QIcon::fromTheme(QStringLiteral("view-calendar-day")), QLineEdit::TrailingPosition);
        FCalendar->setToolTip(QStringLiteral("Kalendarz (F4)"));
        connect(FCalendar, &QAction::triggered, this, [this] { OpenCalendar(); });
    }

    void Allow(bool enabled, bool change) override
    {
        TLineControl::Allow(enabled, change);
        FCalendar->setVisible(change);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() == QEvent::KeyPress && !FLine->isReadOnly() && Pressed(static_cast<QKeyEvent *>(event)))
            return true;
        return TLineControl::eventFilter(watched, event);
    }

private:
    bool Pressed(QKeyEvent *event)
    {
        const bool alt = event->modifiers() & Qt::AltModifier;
        if (event->key() == Qt::Key_F4 || (alt && event->key() == Qt::Key_Down)) {
            OpenCalendar();
            return true;
        }
        if (event->key() != Qt::Key_Up && event->key() != Qt::Key_Down)
            return false;
        const QDate date = ParseDate(FLine->text()).value_or(QDate::currentDate());
        SetDate(date.addDays(event->key() == Qt::Key_Up ? 1 : -1));
        return true;
    }

    void SetDate(QDate date)
    {
        Typed();
        FLine->setText(FormatDateTime(QString(), date));
    }

    void OpenCalendar()
    {
        auto *const popup = new QMenu(FLine);
        popup->setAttribute(Qt::WA_DeleteOnClose);
        QCalendarWidget *const calendar = NewCalendar(popup);
        calendar->setSelectedDate(ParseDate(FLine->text()).value_or(QDate::currentDate()));
        auto *const holder = new QWidgetAction(popup);
        holder->setDefaultWidget(calendar);
        popup->addAction(holder);
        const auto choose = [this, popup](QDate date) {
            SetDate(date);
            popup->close();
            Done();
        };
        connect(calendar, &QCalendarWidget::clicked, this, choose);
        connect(calendar, &QCalendarWidget::activated, this, choose);
        popup->popup(FLine->mapToGlobal(QPoint(0, FLine->height())));
        calendar->setFocus();
    }

    QAction *FCalendar;
};

/// Qt's editor, as large as the text it is to hold.
class TEditLines : public QPlainTextEdit
{
public:
    TEditLines(QWidget *owner, int characters, int lines)
        : QPlainTextEdit(owner), FCharacters(characters), FLines(lines)
    {
        setTabChangesFocus(true);
    }

    QSize sizeHint() const override { return Size(FCharacters, FLines); }
    QSize minimumSizeHint() const override { return Size(qMin(FCharacters, 10), qMin(FLines, 2)); }

private:
    QSize Size(int characters, int lines) const
    {
        const int frame = 2 * (frameWidth() + qCeil(document()->documentMargin()));
        return {fontMetrics().averageCharWidth() * characters + frame, fontMetrics().lineSpacing() * lines + frame};
    }

    int FCharacters, FLines;
};

class TMemoControl : public TFormControl
{
public:
    TMemoControl(const TElementProps &field, QWidget *owner)
        : TFormControl(new TEditLines(owner, field.Width > 0 ? field.Width : 40, qMax(field.Lines, 2)))
    {
        FMemo = static_cast<QPlainTextEdit *>(Widget());
        connect(FMemo, &QPlainTextEdit::textChanged, this, [this] {
            if (!FShowing)
                Typed();
        });
    }

    void Show(const TFormValue &value) override
    {
        const QString text = value.Text(false);
        if (text == FMemo->toPlainText())
            return;
        const QScopedValueRollback showing(FShowing, true);
        FMemo->setPlainText(text);
    }

    void Take(TFormValue &value) override { value.SetText(FMemo->toPlainText()); }

    void Allow(bool enabled, bool change) override
    {
        FMemo->setEnabled(enabled);
        FMemo->setReadOnly(!change);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() == QEvent::FocusOut)
            Done();
        return TFormControl::eventFilter(watched, event);
    }

private:
    QPlainTextEdit *FMemo;
    bool FShowing = false;
};

class TSpinControl : public TFormControl
{
public:
    TSpinControl(const TElementProps &field, QWidget *owner) : TFormControl(new QSpinBox(owner))
    {
        FSpin = static_cast<QSpinBox *>(Widget());
        FSpin->setRange(field.Lowest, field.Highest);
        FSpin->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
        FSpin->setSizePolicy(field.Wide ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
        FSpin->setFocusPolicy(Qt::StrongFocus);
        connect(FSpin, &QSpinBox::valueChanged, this, [this] { Chosen(); });
    }

    void Show(const TFormValue &value) override
    {
        const QSignalBlocker quiet(FSpin);
        FSpin->setValue(value.Value().toInt());
    }

    void Take(TFormValue &value) override { value.SetValue(FSpin->value()); }

private:
    QSpinBox *FSpin;
};

class TCheckControl : public TFormControl
{
public:
    TCheckControl(const TElementProps &field, QWidget *owner) : TFormControl(new QCheckBox(field.Caption, owner))
    {
        FCheck = static_cast<QCheckBox *>(Widget());
        connect(FCheck, &QCheckBox::clicked, this, [this] { Chosen(); });
    }

    void Show(const TFormValue &value) override { FCheck->setChecked(value.Value().toBool()); }
    void Take(TFormValue &value) override { value.SetValue(FCheck->isChecked()); }

private:
    QCheckBox *FCheck;
};

/// The place of a value among the choices, whatever type it comes in; -1 when it is none of them.
int PlaceOf(const TChoices &choices, const QVariant &value)
{
    const QString text = PlainText(value);
    for (int i = 0; i < choices.size(); ++i)
        if (PlainText(choices[i].Value) == text)
            return i;
    return -1;
}

class TComboControl : public TFormControl
{
public:
    TComboControl(const TElementProps &field, QWidget *owner)
        : TFormControl(new QComboBox(owner)), FChoices(field.Choices)
    {
        FCombo = static_cast<QComboBox *>(Widget());
        for (const TChoice &choice : FChoices)
            FCombo->addItem(choice.Icon, choice.Text);
        FCombo->setEditable(field.Edit == ekCombo);
        FCombo->setInsertPolicy(QComboBox::NoInsert);
        FCombo->setMaxVisibleItems(20);
        FCombo->setFocusPolicy(Qt::StrongFocus);
        FCombo->setSizeAdjustPolicy(QComboBox::AdjustToContents);
        FCombo->setMinimumContentsLength(qMax(field.Width, 4));
        FCombo->setSizePolicy(field.Wide ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
        connect(FCombo, &QComboBox::activated, this, [this] { Chosen(); });
        if (QLineEdit *const line = FCombo->lineEdit()) {
            connect(line, &QLineEdit::textEdited, this, [this] { Typed(); });
            connect(line, &QLineEdit::editingFinished, this, [this] { Done(); });
        }
    }

    void Show(const TFormValue &value) override
    {
        if (FCombo->isEditable())
            FCombo->setEditText(value.Text(false));
        else
            FCombo->setCurrentIndex(PlaceOf(FChoices, value.Value()));
    }

    void Take(TFormValue &value) override
    {
        if (FCombo->isEditable())
            value.SetText(FCombo->currentText());
        else
            value.SetValue(FCombo->currentIndex() < 0 ? QVariant() : FChoices[FCombo->currentIndex()].Value);
    }

private:
    TChoices FChoices;
    QComboBox *FCombo;
};

/// All choices in sight; one of them, or with check marks any number.
class TListControl : public TFormControl
{
public:
    TListControl(const TElementProps &field, QWidget *owner)
        : TFormControl(new QListWidget(owner)), FChoices(field.Choices), FChecks(field.Edit == ekCheckList)
    {
        FList = static_cast<QListWidget *>(Widget());
        for (const TChoice &choice : FChoices)
            AddItem(choice);
        FList->setSizeAdjustPolicy(QAbstractScrollArea::AdjustToContents);
        if (FChecks)
            connect(FList, &QListWidget::itemChanged, this, [this] { Chosen(); });
        else
            connect(FList, &QListWidget::currentRowChanged, this, [this] { Chosen(); });
        if (auto *const dialog = qobject_cast<TFormDialog *>(FList->window()); dialog && !FChecks)
            connect(FList, &QListWidget::itemDoubleClicked, dialog, &TFormDialog::Accept);
    }

    void Show(const TFormValue &value) override
    {
        const QSignalBlocker quiet(FList);
        const QStringList checked = value.Value().toStringList();
        for (int row = 0; FChecks && row < FList->count(); ++row)
            FList->item(row)->setCheckState(checked.contains(PlainText(FChoices[row].Value)) ? Qt::Checked
                                                                                             : Qt::Unchecked);
        if (!FChecks)
            FList->setCurrentRow(PlaceOf(FChoices, value.Value()));
        else if (FList->currentRow() < 0)
            FList->setCurrentRow(0);
    }

    void Take(TFormValue &value) override
    {
        if (!FChecks) {
            value.SetValue(FList->currentRow() < 0 ? QVariant() : FChoices[FList->currentRow()].Value);
            return;
        }
        QStringList checked;
        for (int row = 0; row < FList->count(); ++row)
            if (FList->item(row)->checkState() == Qt::Checked)
                checked += PlainText(FChoices[row].Value);
        value.SetValue(checked);
    }

private:
    /// Alt and the letter after "&" selects the item.
    void AddItem(const TChoice &choice)
    {
        QString text = choice.Text;
        const QKeySequence key = QKeySequence::mnemonic(text);
        auto *const item =
            new QListWidgetItem(choice.Icon, text.remove(QRegularExpression(QStringLiteral("&(?=[^&])"))));
        FList->addItem(item);
        if (key.isEmpty())
            return;
        auto *const shortcut = new QShortcut(key, FList->window());
        connect(shortcut, &QShortcut::activated, this, [this, item] {
            FList->setFocus();
            FList->setCurrentItem(item);
        });
    }

    TChoices FChoices;
    bool FChecks;
    QListWidget *FList;
};

} // namespace

TFormControl *TFormControl::Make(const TElementProps &field, QWidget *owner)
{
    switch (field.Edit) {
    case ekDate:
        return new TDateControl(field, owner);
    case ekMemo:
        return new TMemoControl(field, owner);
    case ekSpin:
        return new TSpinControl(field, owner);
    case ekCheck:
        return new TCheckControl(field, owner);
    case ekChoice:
    case ekCombo:
        return new TComboControl(field, owner);
    case ekList:
    case ekCheckList:
        return new TListControl(field, owner);
    default:
        return new TLineControl(field, owner);
    }
}
