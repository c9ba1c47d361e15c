#include "ChoiceControls.h"

#include <QButtonGroup>
#include <QKeyEvent>
#include <QRadioButton>
#include <QSpinBox>

#include "platform/data/EError.h"
#include "platform/data/Formats.h"

#include "DroppedDown.h"
#include "Signs.h"
#include "TFormControl.h"
#include "TFormDialog.h"
#include "TFormView.h"
#include "TLineControl.h"
#include "TTypedList.h"

namespace {

/// Qt's, with the line that other fields have.
class TSpin : public QSpinBox
{
public:
    explicit TSpin(QWidget *owner) : QSpinBox(owner) { setLineEdit(new TEditLine(this)); }
};

class TSpinControl : public TFormControl
{
public:
    TSpinControl(const TElementProps &field, QWidget *owner) : TFormControl(new TSpin(owner))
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

/// Yes or no, written at once. Old columns keep texts for them: the field may name several for each.
class TDBInstantCheckBox : public TFormControl
{
public:
    TDBInstantCheckBox(const TElementProps &field, QWidget *owner)
        : TFormControl(new QCheckBox(field.Caption, owner)), FChecked(Marks(field.Checked)),
          FUnchecked(Marks(field.Unchecked))
    {
        FCheck = static_cast<QCheckBox *>(Widget());
        FCheck->setTristate(field.ThreeStates);
        connect(FCheck, &QCheckBox::clicked, this, [this] { Chosen(); });
    }

    void Show(const TFormValue &value) override { FCheck->setCheckState(StateOf(value.Value())); }

    void Take(TFormValue &value) override
    {
        if (FCheck->checkState() == Qt::PartiallyChecked)
            value.SetValue({});
        else if (FChecked.isEmpty())
            value.SetValue(FCheck->isChecked());
        else
            value.SetValue((FCheck->isChecked() ? FChecked : FUnchecked).value(0));
    }

private:
    static QStringList Marks(const QString &texts) { return texts.split(QLatin1Char(';'), Qt::SkipEmptyParts); }

    Qt::CheckState StateOf(const QVariant &value) const
    {
        const Qt::CheckState unknown = FCheck->isTristate() ? Qt::PartiallyChecked : Qt::Unchecked;
        const QString text = PlainText(value);
        if (FChecked.isEmpty())
            return !value.isValid() ? unknown : value.toBool() ? Qt::Checked : Qt::Unchecked;
        if (FChecked.contains(text, Qt::CaseInsensitive))
            return Qt::Checked;
        return FUnchecked.contains(text, Qt::CaseInsensitive) ? Qt::Unchecked : unknown;
    }

    QStringList FChecked, FUnchecked;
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

static bool IsLetter(const QKeyEvent &key)
{
    return UseOf(key) == kuText && !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

/// Qt's looks for a text that begins with a tab, and so the pages around it would never hear Ctrl+Tab. A blank in what
/// somebody types would open it. What keys have gone to in the open list would be lost by all but Enter.
class TDropDownList : public QComboBox
{
public:
    using QComboBox::QComboBox;

    /// What was typed last, when it is on no line.
    const QString &Missed() const { return FMissed; }
    void Forget() { FMissed.clear(); }
    void Display(int line)
    {
        FMissed.clear();
        setCurrentIndex(line);
    }
    /// The text of a value may say more than its line: "50%".
    void Display(const QString &text, int line)
    {
        static_cast<TEditLine *>(lineEdit())->Display(text);
        FShown = {currentText(), line};
    }
    void showPopup() override
    {
        FTyping = {};
        FMissed.clear();
        FByKeys = false;
        if (const int line = isEditable() ? ShownLine() : -1; line >= 0) {
            const QSignalBlocker quiet(this);
            setCurrentIndex(line);
        }
        QComboBox::showPopup();
        for (QWidget *const part : {view()->window(), view()->viewport(), static_cast<QWidget *>(view())})
            part->installEventFilter(this);
    }

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (event->text() == QLatin1String("\t"))
            return event->ignore();
        if (event->key() == Qt::Key_Escape && std::exchange(FIsGivenUp, false))
            return TakenBack.start(); // it has closed the list, and no window
        const QList<int> steps{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
        if (!FMissed.isEmpty() && !event->modifiers() && steps.contains(event->key()))
            return; // what was typed is on no line, and none is beside it
        // From the line that is shown, not from the first one.
        if (const int shown = ShownLine(); isEditable() && shown >= 0 && steps.contains(event->key())) {
            const QSignalBlocker quiet(this);
            setCurrentIndex(shown);
        }
        if (isEditable() || !(IsLetter(*event) || TakesBack(*event)))
            return QComboBox::keyPressEvent(event);
        if (!property(Signs::HasText).toBool() && IsLetter(*event))
            FTyping = {}; // the word before was refused
        setProperty(Signs::HasText, true);
        const int line = LineOf(*event, currentIndex());
        if (FTyping.Typed().trimmed().isEmpty() && IsLetter(*event))
            return; // a blank names nothing
        line < 0 ? Choose(FTyping.BegunAt(), FTyping.Typed()) : Choose(line);
    }

    /// Events of the open list
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() == QEvent::ShortcutOverride) // by which Qt closes the list before the key itself comes
            FIsGivenUp = FByKeys && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape;
        if (event->type() == QEvent::MouseMove && FByKeys) // it only passes
            return watched == view()->viewport();
        if (event->type() == QEvent::KeyPress &&
            (IsLetter(*static_cast<QKeyEvent *>(event)) || TakesBack(*static_cast<QKeyEvent *>(event)))) {
            TypeInList(*static_cast<QKeyEvent *>(event));
            return true;
        }
        const bool isTaken = GoesBeyond(*event, *view()->window(), *this, [this] { TakeFromList(); });
        // Enter and Tab take what was typed, also when it is on no line.
        const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        const bool isMoved = key && UseOf(*key) == kuOther && !IsPlainEnter(*key) && !isTaken;
        FByKeys |= isMoved;
        if (isMoved || event->type() == QEvent::MouseButtonPress)
            FMissed.clear();
        return isTaken;
    }

private:
    int ShownLine() const
    {
        return FShown.second >= 0 && currentText() == FShown.first ? FShown.second
                                                                   : findText(currentText(), Qt::MatchFixedString);
    }

    bool TakesBack(const QKeyEvent &key) const
    {
        return key.key() == Qt::Key_Backspace && !key.modifiers() && !FTyping.Typed().isEmpty();
    }

    int LineOf(const QKeyEvent &key, int from)
    {
        const auto find = [this](const QString &typed, int first) {
            return LineWith(typed, qMax(0, first), count(), 1, [this](int line, int) { return itemText(line); });
        };
        return TakesBack(key) ? FTyping.TakeBack(find) : FTyping.Find(key.text(), from, find);
    }

    void Choose(int line, const QString &missed = {})
    {
        if (line < 0 || (line == currentIndex() && missed.isEmpty() && FMissed.isEmpty() && !isEditable()))
            return;
        FMissed.clear();
        setCurrentIndex(line);
        Q_EMIT activated(line);
        if (missed.isEmpty())
            return;
        FMissed = missed; // which is refused
        Q_EMIT activated(line);
    }

    /// Where any text can be typed, it is for the field.
    void TypeInList(QKeyEvent &letter)
    {
        if (isEditable()) {
            hidePopup();
            SelectText(this);
            QCoreApplication::sendEvent(lineEdit(), &letter);
            return;
        }
        const int line = LineOf(letter, view()->currentIndex().row());
        if (FTyping.Typed().trimmed().isEmpty() && IsLetter(letter))
            return;
        FByKeys = true;
        FMissed = line < 0 ? FTyping.Typed() : QString();
        view()->setCurrentIndex(
            model()->index(line < 0 ? qMax(0, FTyping.BegunAt()) : line, modelColumn(), rootModelIndex()));
    }

    void TakeFromList()
    {
        if (std::exchange(FByKeys, false)) { // a command's key comes here more than once
            const QString missed = std::exchange(FMissed, {});
            Choose(missed.isEmpty() ? view()->currentIndex().row() : currentIndex(), missed);
        }
        FTyping = {}; // what follows is another word
    }

    TTypedLine FTyping;
    QString FMissed;
    std::pair<QString, int> FShown{{}, -1}; // in a field that takes any text
    bool FByKeys = false;                   // somebody has gone to a line of the open list
    bool FIsGivenUp = false;                // and has pressed Escape there
};

/// Prepares Qt's drop-down list as forms have it.
QComboBox *NewCombo(const TElementProps &field, QWidget *owner)
{
    QComboBox *const combo = new TDropDownList(owner);
    for (const TChoice &choice : field.Choices)
        combo->addItem(choice.Icon, choice.Text);
    if (field.Edit == ekCombo) {
        combo->setLineEdit(new TEditLine(combo));
        // Whoever leaves the field, also for its list, has not chosen the line with the same text.
        QObject::disconnect(combo->lineEdit(), &QLineEdit::editingFinished, combo, nullptr);
        combo->setCompleter(nullptr); // a short text is a value already, and must not become a longer one of the list
    }
    combo->setInsertPolicy(QComboBox::NoInsert);
    combo->setMaxVisibleItems(20);
    combo->setFocusPolicy(Qt::StrongFocus);
    combo->setSizeAdjustPolicy(field.Edit == ekCombo ? QComboBox::AdjustToMinimumContentsLengthWithIcon
                                                     : QComboBox::AdjustToContents);
    combo->setMinimumContentsLength(qMax(field.Width, 4));
    combo->setSizePolicy(field.Wide ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
    return combo;
}

class TComboControl : public TFormControl
{
public:
    TComboControl(const TElementProps &field, QWidget *owner)
        : TFormControl(NewCombo(field, owner)), FCombo(static_cast<QComboBox *>(Widget())), FChoices(field.Choices)
    {
        connect(FCombo, &QComboBox::activated, this, [this] { Chosen(); });
        if (auto *const line = static_cast<TEditLine *>(FCombo->lineEdit())) {
            connect(line, &QLineEdit::textEdited, this, [this] { Typed(); });
            line->Done = [this] { Done(); };
        }
    }

    void Show(const TFormValue &value) override
    {
        auto *const list = static_cast<TDropDownList *>(FCombo);
        const int line = PlaceOf(FChoices, value.Value());
        FCombo->isEditable() ? list->Display(value.Text(false), line) : list->Display(line);
    }

    void Take(TFormValue &value) override
    {
        if (const QString &missed = static_cast<TDropDownList *>(FCombo)->Missed(); !missed.isEmpty())
            throw EError(QStringLiteral("„%1” nie ma na liście.").arg(missed));
        if (FCombo->isEditable())
            value.SetText(static_cast<TEditLine *>(FCombo->lineEdit())->Value());
        else
            value.SetValue(FCombo->currentIndex() < 0 ? QVariant() : FChoices[FCombo->currentIndex()].Value);
    }

    void SeenRefused() override { static_cast<TDropDownList *>(FCombo)->Forget(); }

protected:
    QComboBox *const FCombo;

private:
    TChoices FChoices;
};

/// Free text that remembers what was typed here before. Ctrl+D forgets the text that stands in it.
class TDBHistComboBox : public TComboControl
{
public:
    TDBHistComboBox(const TElementProps &field, QWidget *owner)
        : TComboControl(field, owner), FRemembered(field.Remembered), FRemember(field.Remember)
    {
        Load();
    }

    void Take(TFormValue &value) override
    {
        TComboControl::Take(value);
        const QString text = static_cast<TEditLine *>(FCombo->lineEdit())->Value();
        if (!text.isEmpty() && FCombo->findText(text) < 0)
            Keep(text, true);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        if (key && key->key() == Qt::Key_D && key->modifiers() == Qt::ControlModifier) {
            if (const QString text = FCombo->currentText(); FCombo->findText(text) >= 0)
                Keep(text, false);
            return true;
        }
        return TComboControl::eventFilter(watched, event);
    }

private:
    void Keep(const QString &text, bool keep)
    {
        FRemember(text, keep);
        Load();
    }

    void Load()
    {
        const QString text = FCombo->currentText();
        const QSignalBlocker quiet(FCombo);
        FCombo->clear();
        FCombo->addItems(FRemembered());
        FCombo->setEditText(text);
    }

    std::function<QStringList()> FRemembered;
    std::function<void(const QString &, bool)> FRemember;
};

/// A few choices beside each other.
class TRadioControl : public TFormControl
{
public:
    TRadioControl(const TElementProps &field, QWidget *owner)
        : TFormControl(new QWidget(owner)), FChoices(field.Choices)
    {
        auto *const row = new QHBoxLayout(Widget());
        row->setContentsMargins(0, 0, 0, 0);
        FButtons = new QButtonGroup(Widget());
        for (int i = 0; i < FChoices.size(); ++i) {
            auto *const button = new QRadioButton(FChoices[i].Text, Widget());
            button->setProperty(Signs::Answers, true); // the arrows choose; letters are scarce
            row->addWidget(button);
            FButtons->addButton(button, i);
        }
        row->addStretch();
        connect(FButtons, &QButtonGroup::idClicked, this, [this] { Chosen(); });
    }

    void Show(const TFormValue &value) override
    {
        const int place = PlaceOf(FChoices, value.Value());
        FButtons->setExclusive(place >= 0);
        for (QAbstractButton *const button : FButtons->buttons()) {
            button->setChecked(FButtons->id(button) == place);
            button->setFocusPolicy(button->isChecked() || place < 0 ? Qt::StrongFocus : Qt::ClickFocus); // for Tab
        }
        FButtons->setExclusive(true);
    }

    void Take(TFormValue &value) override
    {
        value.SetValue(FButtons->checkedId() < 0 ? QVariant() : FChoices[FButtons->checkedId()].Value);
    }

private:
    TChoices FChoices;
    QButtonGroup *FButtons;
};

/// All choices in sight; one of them, or with check marks any number.
class TListControl : public TFormControl
{
public:
    TListControl(const TElementProps &field, QWidget *owner)
        : TFormControl(new TTypedList<QListWidget>(owner)), FChoices(field.Choices), FChecks(field.Edit == ekCheckList)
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
            FList->setCurrentIndex(FList->model()->index(PlaceOf(FChoices, value.Value()), 0)); // none stays none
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

QComboBox *NewDropDownList()
{
    return new TDropDownList;
}

TFormControl *NewChoiceControl(const TElementProps &field, QWidget *owner)
{
    switch (field.Edit) {
    case ekSpin:
        return new TSpinControl(field, owner);
    case ekCheck:
        return new TDBInstantCheckBox(field, owner);
    case ekRadio:
        return new TRadioControl(field, owner);
    case ekList:
    case ekCheckList:
        return new TListControl(field, owner);
    default:
        return field.Remember ? new TDBHistComboBox(field, owner) : new TComboControl(field, owner);
    }
}
