#include "TFormView.h"

#include <QStackedWidget>

#include <QCheckBox>
#include <QPlainTextEdit>
#include <QRadioButton>
#include <QToolButton>
#include <QToolTip>

#include "platform/data/Durations.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TRowView.h"

#include "DroppedDown.h"
#include "Mnemonics.h"
#include "Signs.h"
#include "TApplication.h"
#include "TDBGridMT.h"
#include "TFieldNote.h"
#include "TFormEntry.h"
#include "TLineControl.h"
#include "TTextBlock.h"
#include "TypedRow.h"
#include "TypedWork.h"

bool HasKeyboard(const QWidget *control)
{
    return control->isAncestorOf(control->window()->focusWidget());
}

bool IsTicked(const QWidget &control)
{
    return qobject_cast<const QAbstractButton *>(&control) || control.findChild<QRadioButton *>();
}

static const QString NotFilledIn = QStringLiteral("Tego pola teraz się nie wypełnia.");

/// Whether a condition of a part of the form holds. While the next record is being read there is none to look at, and
/// who types there stays.
static bool Holds(const std::function<bool()> &condition, const QWidget *part)
{
    try {
        return !condition || condition();
    } catch (const EUnknownField &) {
        TApplication::HandleException();
        return false;
    } catch (const EDatabaseError &) {
        return HasKeyboard(part);
    }
}

static TEditKind KindOf(const QVariant &value)
{
    if (value.typeId() == qMetaTypeId<TDecimal>())
        return ekNumber;
    switch (value.typeId()) {
    case QMetaType::Bool:
        return ekCheck;
    case QMetaType::Int:
        return ekInteger;
    case QMetaType::QDate:
        return ekDate;
    case QMetaType::QTime:
        return ekTime;
    case QMetaType::QDateTime:
        return ekDateTime;
    default:
        return ekText;
    }
}

/// A note of several lines is added to. The cursor stays in front, where Enter only passes by.
static void SelectOneLine(QPlainTextEdit &memo)
{
    if (memo.document()->isModified() && !memo.document()->isEmpty())
        return; // he comes back to go on
    const QString text = memo.toPlainText();
    QTextCursor whole = memo.textCursor();
    // A beginning to go on with, or he has added to that of the last record, too.
    if (!text.trimmed().isEmpty() && (text.endsWith(u' ') || memo.property(Signs::AddsOn).toBool())) {
        memo.moveCursor(QTextCursor::End);
    } else if (!text.contains(u'\n') && memo.fontMetrics().horizontalAdvance(text) <= memo.viewport()->width()) {
        whole.movePosition(QTextCursor::End);
        whole.movePosition(QTextCursor::Start, QTextCursor::KeepAnchor);
        memo.setTextCursor(whole);
    }
    memo.setProperty(Signs::AddsLine, true);
}

void SelectText(QWidget *control)
{
    if (auto *const memo = qobject_cast<QPlainTextEdit *>(control))
        SelectOneLine(*memo);
    if (auto *const combo = qobject_cast<QComboBox *>(control))
        control = combo->lineEdit();
    if (auto *const line = dynamic_cast<TEditLine *>(control))
        line->TakeAll();
    else if (auto *const other = qobject_cast<QLineEdit *>(control))
        other->selectAll();
    if (auto *const spin = qobject_cast<QAbstractSpinBox *>(control))
        spin->selectAll();
}

TFormView::TFormView(const TFormElement &form, QWidget *owner, const TFormSource &source)
    : QWidget(owner), FSource(source),
      FLayout(this, form.P.Kind == feColumn ? form.Children : std::vector{form},
              [this](const auto &field, QWidget *holder) { return MakeField(field, holder); })
{
    FLater.setSingleShot(true);
    connect(&FLater, &QTimer::timeout, this, &TFormView::Refresh);
    for (const TFormLayout::TPart &part : FLayout.Parts) {
        if (part.Element.Kind == feButton)
            Connect(static_cast<QAbstractButton *>(part.Widgets.first()), [action = part.Element.Action] {
                TakeWhatIsTyped();
                action();
            });
        if (part.Element.Kind == fePages) {
            auto *const tabs = static_cast<QTabWidget *>(part.Widgets.first());
            connect(tabs, &QTabWidget::currentChanged, this, [=, this] { TurnTo(part.Element, *tabs); });
        }
    }
    Refresh();
}

TFormView::~TFormView()
{
    // Controls lose the focus while they go, and would tell.
    for (const auto &entry : FEntries) {
        entry->Control->Done = entry->Control->Typed = [] {};
        Accept(*entry);
    }
}

/// Where the text of a field stands that is not its own line.
static QWidget *InnerOf(QObject *control)
{
    if (const auto *const combo = qobject_cast<QComboBox *>(control))
        return combo->lineEdit();
    const auto *const memo = qobject_cast<QPlainTextEdit *>(control);
    return memo ? memo->viewport() : nullptr;
}

QWidget *TFormView::MakeField(const TElementProps &field, QWidget *owner)
{
    FEntries.push_back(std::make_unique<TEntry>());
    TEntry &entry = *FEntries.back();
    entry.Field = field;
    if (field.Edit == ekAuto && IsDurationFormat(field.Format))
        entry.Field.Edit = ekDuration;
    else if (field.Get && field.Edit == ekAuto)
        entry.Field.Edit = KindOf(field.Get());
    const TFormSource source = field.Rows ? ValuesOf(field.Rows) : FSource;
    Q_ASSERT_X(field.Get || source, "TFormView", "a named field in a form without a source of values");
    const QString caption = entry.Field.Caption; // without one, messages name the row that it stands in
    for (const QWidget *row = owner; entry.Field.Caption.isEmpty() && row && row != this; row = row->parentWidget())
        entry.Field.Caption = row->property(Signs::Caption).toString();
    entry.Value = field.Get ? VariableOf(entry.Field) : source(entry.Field);
    entry.Field.Caption = caption;
    if (entry.Field.Get)
        entry.Before = entry.Value->Value();

    QWidget *const holder = field.SideButtons.empty() ? nullptr : new QWidget(owner);
    entry.Control = TFormControl::Make(entry.Field, holder ? holder : owner);
    QWidget *const control = entry.Control->Widget();
    control->setObjectName(field.Name);
    control->setToolTip(field.Hint);
    // A variable that holds a number has one from the start.
    const bool isFilled =
        field.Get && !PlainText(entry.Before).isEmpty() && entry.Before.typeId() != QMetaType::QString;
    control->setProperty(Signs::Required, entry.Field.Required && !field.ReadOnly && !isFilled);
    control->setProperty(Signs::CanWait,
                         entry.Field.CanWait || (qobject_cast<const QCheckBox *>(control) && !field.Required));
    // A table of them may stand beside it.
    control->setProperty(Signs::Rows, QVariant::fromValue<QObject *>(entry.Field.Rows));
    control->installEventFilter(this);
    if (QWidget *const inner = InnerOf(control))
        inner->installEventFilter(this);
    Bind(entry);
    if (!holder)
        return control;
    AddSideButtons(entry, holder);
    return holder;
}

static const char Chooses[] = "chooses", Chosen[] = "chosen"; // properties of a field while its "..." is at work

void TFormView::AddSideButtons(TEntry &entry, QWidget *holder)
{
    const TElementProps &field = entry.Field;
    QWidget *const control = entry.Control->Widget();
    auto *const row = new QHBoxLayout(holder);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(fontMetrics().height() / 4);
    row->addWidget(control, 1);
    for (const TElementProps::TSideButton &side : field.SideButtons) {
        auto *const button = new QToolButton(holder);
        button->setText(side.Caption);
        button->setToolTip(side.Hint);
        button->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Minimum);
        button->setFocusPolicy(Qt::ClickFocus); // who types goes by Tab from field to field
        if (side.Chooses)
            LetChoose(button, control);
        else if (field.SideButtons.size() == 1)
            connect(new QShortcut(Qt::SHIFT | Qt::Key_F4, control, nullptr, nullptr, Qt::WidgetShortcut),
                    &QShortcut::activated, button, &QAbstractButton::click);
        Connect(button, [this, &entry, control, action = side.Action, chooses = side.Chooses] {
            if (chooses)
                control->setFocus(); // what is typed next is for this field
            TakeWhatIsTyped();
            const QVariant before = entry.Value->Value();
            control->setProperty(Chosen, false);
            control->setProperty(Chooses, chooses ? QVariant(entry.Typed) : QVariant());
            const auto done = qScopeGuard([control] { control->setProperty(Chooses, {}); });
            action();
            if (entry.Value->Value() != before || control->property(Chosen).toBool()) {
                entry.Typed = false; // a choice takes the place of what was refused
                Accept(entry);
            }
            if (chooses)
                SelectText(control);
        });
        row->addWidget(button);
        entry.SideButtons += button;
    }
}

/// The button's keys work in the field, where the hands are; it takes no step of the Tab key.
void TFormView::LetChoose(QToolButton *button, QWidget *control)
{
    const bool drops = qobject_cast<QLineEdit *>(control) && !control->actions().isEmpty();
    button->setFocusPolicy(Qt::NoFocus);
    button->setProperty(Signs::Answers, true);
    const QString hint = button->toolTip().isEmpty() ? QStringLiteral("Wybierz...") : button->toolTip();
    button->setToolTip(QStringLiteral("%1 (%2)").arg(hint, drops ? u"Shift+F4" : u"F4"));
    QList<QKeySequence> keys{Qt::SHIFT | Qt::Key_F4};
    if (!drops)
        keys += Qt::Key_F4;
    for (const QKeySequence &key : keys)
        connect(new QShortcut(key, control, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, button,
                &QAbstractButton::click);
}

static QWidget *TableAround(QWidget *widget)
{
    while (widget && !qobject_cast<QAbstractItemView *>(widget))
        widget = widget->parentWidget();
    return widget;
}

/// Whoever clicks a button beside the table that he fills in goes on typing in the table.
static void LeaveKeyboardWithTable(QAbstractButton *button)
{
    const auto table = std::make_shared<QPointer<QWidget>>();
    QObject::connect(qApp, &QApplication::focusChanged, button, [=](QWidget *from, QWidget *to) {
        if (to == button)
            *table = QGuiApplication::mouseButtons() ? TableAround(from) : nullptr;
    });
    QObject::connect(button, &QAbstractButton::clicked, button, [=] {
        if (button->hasFocus() && *table && (*table)->isVisible())
            (*table)->setFocus();
    });
}

void TFormView::Connect(QAbstractButton *button, const std::function<void()> &action)
{
    connect(button, &QAbstractButton::clicked, this, [this, action] {
        TApplication::Safely(action);
        Refresh();
    });
    LeaveKeyboardWithTable(button);
}

static void PassSubject(QWidget *control)
{
    if (auto *const table = qobject_cast<TDBGridMT *>(control))
        table->PassSubject(table->DataSet() && table->DataSet()->UpdateStatus() != usUnmodified);
}

static bool IsOnlyRead(const QWidget *widget)
{
    return widget->property("readOnly").toBool();
}

void TFormView::TurnTo(const TElementProps &pages, QTabWidget &tabs)
{
    setProperty(Signs::PageIsKept, false);
    FSeries.IsLed = false;
    if (pages.Set) {
        pages.Set(tabs.currentIndex());
        tabs.setProperty("page", tabs.currentIndex());
    }
    if (pages.OnChange)
        TApplication::Safely(pages.OnChange);
    Refresh();
    for (TDBGridMT *const table : tabs.currentWidget()->findChildren<TDBGridMT *>())
        if (table->property("isOther").toBool() && table->editTriggers()) { // once: he may mark rows there meanwhile
            table->setProperty("isOther", false);
            table->BeginInFirstColumn();
        }
    const auto isTyped = [](const auto &entry) { return entry->Typed && HasKeyboard(entry->Control->Widget()); };
    // On a button beside the pages nothing that is typed would count.
    if (QWidget *const beside = window()->focusWidget();
        qobject_cast<QAbstractButton *>(beside) && !isAncestorOf(beside)) {
        FocusFirstOf(*tabs.currentWidget());
    } else if (QWidget *const focus = focusWidget(); focus && std::ranges::none_of(FEntries, isTyped)) {
        // Arrows lead on from tab to tab. Whoever comes otherwise types there, also where the page has tabs of its own.
        const bool isByArrow =
            focus == tabs.tabBar() && !QGuiApplication::keyboardModifiers() && !QGuiApplication::mouseButtons();
        // He returns to the field that he has left there, but not in another record.
        const auto isOther = [](const auto &entry) { return entry->IsOther && HasKeyboard(entry->Control->Widget()); };
        const bool isAbove = !PageIsChoice && !tabs.isAncestorOf(focus) &&
                             (QGuiApplication::keyboardModifiers() || QGuiApplication::mouseButtons());
        if ((qobject_cast<const QTabBar *>(focus) && !isByArrow) || isAbove || IsOnlyRead(focus) ||
            std::ranges::any_of(FEntries, isOther)) {
            FocusFirstOf(*tabs.currentWidget());
        } else {
            SelectText(focus); // as Tab would: what is typed replaces it
            PassSubject(focus);
        }
    }
}

void TFormView::BeginPagesAnew()
{
    for (const auto &entry : FEntries)
        entry->IsOther = true;
    for (TDBGridMT *const table : findChildren<TDBGridMT *>())
        table->setProperty("isOther", true);
}

void TFormView::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        FLayout.FollowFont();
}

void TFormView::Bind(TEntry &entry)
{
    entry.Control->Typed = [this, &entry] { Begin(entry); };
    entry.Control->Done = [this, &entry] {
        const QPointer view = this;
        TApplication::Safely([&] { Take(entry); });
        // A message has stood between this field and the next one, which Qt has not marked for it.
        if (QWidget *const next = view ? window()->focusWidget() : nullptr; next && !next->hasFocus())
            SelectText(next);
    };
    entry.Control->GivenUp = [this, &entry] {
        entry.Typed = false;
        entry.Taken.reset();
        Accept(entry);
        Show(entry);
        SelectText(entry.Control->Widget());
        Q_EMIT Changed();
    };
    // A dataset that moves tells every field; what depends on them is looked at once.
    entry.Value->Changed = [this, &entry] {
        // What follows from another field mends no text that was refused here.
        if (entry.Reason && std::ranges::any_of(FEntries, [](const auto &other) { return other->BeingTaken; }))
            entry.Begun = entry.Value->Value();
        // Given up with the whole row, or a command has found something better.
        const bool isReplaced = entry.Begun && !entry.BeingTaken && entry.Value->Value() != *entry.Begun;
        if (entry.Typed && (isReplaced || !entry.Value->IsEditing())) {
            entry.Typed = false;
            Accept(entry);
        }
        QWidget *const control = entry.Control->Widget();
        const bool isTypedIn = !entry.BeingTaken && HasKeyboard(control);
        Show(entry, isTypedIn);
        if (isTypedIn && !HasKeyboard(control)) // a choice
            RefuseMore(NotFilledIn);
        FLater.start(0);
    };
    // What is typed next is the new row's value, also where both have the same.
    entry.Value->Moved = [this, &entry] {
        entry.Taken.reset();
        entry.IsOther = true;
        entry.Value->Changed();
        if (!entry.Typed && HasKeyboard(entry.Control->Widget()))
            SelectText(entry.Control->Widget());
    };
    entry.Value->Collect = [this, &entry] {
        if (!Take(entry)) {
            GoTo(entry.Control->Widget());
            SelectText(entry.Control->Widget());
            if (entry.Reason && QApplication::mouseButtons()) // who clicks another row looks there, and types on for it
                throw EError(entry.Reason->text());
            throw EAbort(); // the reason stands beside the field
        }
    };
}

void TFormView::Begin(TEntry &entry)
{
    Accept(entry);
    entry.Taken.reset();
    if (std::exchange(entry.Typed, true))
        return;
    entry.IsOther = false;
    entry.Control->Widget()->setProperty(Signs::Typed, true); // whoever closes the window may ask

    const TDataSet *rows = nullptr;
    for (const TDBGridMT *const table : findChildren<TDBGridMT *>()) // it may show the same ones
        if (table->DataSet() && table->DataSet() == entry.Value->Rows())
            rows = table->DataSet();
    if (rows && !Record)
        Record = [rows = QPointer(rows)] { return rows ? rows->Bookmark() : QString(); };
    // Where no text is typed next, either, or what is typed once is for all rows, none begins.
    if (QWidget *const field = entry.Control->Widget(); !IsTicked(*field) && !field->property(Signs::ForAll).toBool())
        NoteTyping(field);
    entry.Begun.reset();
    try {
        entry.Value->BeginEdit();
        entry.Begun = entry.Value->Value();
        if (rows) // who goes from row to row there finds the next one where it was
            TRowView::KeepOrder(*rows, true);
    } catch (const EError &error) {
        entry.Typed = false;
        entry.Control->Show(*entry.Value);
        Refuse(entry, error.Message());
    }
}

bool TFormView::Take(TEntry &entry)
{
    if (!entry.Typed) {
        Show(entry);
        return true;
    }
    // The value may post its row, or show a message that takes the focus: both ask for it again.
    if (std::exchange(entry.BeingTaken, true))
        return true;
    const auto taken = qScopeGuard([&entry] { entry.BeingTaken = false; });
    const QVariant before = entry.Value->Value();
    try {
        entry.Control->Take(*entry.Value);
        const int most = entry.Field.MaxLength;
        if (const qsizetype length = PlainText(entry.Value->Value()).size(); most > 0 && length > most)
            throw EError(QStringLiteral("Mieści się tu %1 znaków, a jest ich %2.").arg(most).arg(length));
        if (entry.Field.Check)
            entry.Field.Check(entry.Value->Value());
    } catch (const EError &error) {
        if (entry.Value->Value() != before)
            entry.Value->SetValue(before);
        Refuse(entry, error.Message());
        return false;
    }
    entry.Typed = false;
    entry.Taken = entry.Value->Value();
    Accept(entry);
    if (entry.Field.OnChange)
        entry.Field.OnChange();
    Refresh();
    Q_EMIT Changed();
    return true;
}

bool TFormView::TakeOver(bool goesOn)
{
    auto refused = qScopeGuard([&] {
        if (!goesOn)
            HoldTyping(false);
    });
    for (TDBGridMT *const table : findChildren<TDBGridMT *>())
        if (table->isAncestorOf(window()->focusWidget()) && !table->FinishCell())
            return false;
    for (TFormView *const inner : findChildren<TFormView *>())
        if (IsOffered(inner) && inner->IsTyping() && !inner->TakeOver(goesOn))
            return false;
    for (const auto &entry : FEntries) {
        QWidget *const control = entry->Control->Widget();
        if (entry->Reason && !IsOffered(control)) // nobody can mend it there
            entry->Control->GivenUp();
        bool right = Take(*entry);
        if (right && entry->Field.Required && !FReadOnly && !entry->Value->IsWithoutRow() && IsOffered(control) &&
            PlainText(entry->Value->Value()).trimmed().isEmpty()) {
            Refuse(*entry, QStringLiteral("To pole trzeba wypełnić."));
            right = false;
        }
        if (!right) {
            entry->Control->SeenRefused();
            GoTo(control);
            SelectText(control);
            if (!goesOn && !HasOnlyOne()) {
                refused.dismiss();
                HoldTyping(false);
                FRefusal.Begin(*control);
                FRefusal.HoldAll(true); // nobody sees it at once
            }
            return false;
        }
    }
    refused.dismiss();
    return true;
}

/// A number is complete, a text may go on.
static void SelectNumber(QWidget *control)
{
    if (auto *const line = dynamic_cast<TEditLine *>(control); line && !line->IsSentence)
        line->TakeForCommand();
}

void TFormView::TakeCurrent()
{
    for (const auto &entry : FEntries)
        if (QWidget *const control = entry->Control->Widget(); entry->Typed && HasKeyboard(control))
            TApplication::Safely([&] {
                if (Take(*entry))
                    SelectNumber(control);
            });
}

void TakeWhatIsTyped()
{
    for (QWidget *place = QApplication::focusWidget(); place && !place->isWindow(); place = place->parentWidget()) {
        if (auto *const table = qobject_cast<QAbstractItemView *>(place)) {
            if (const QPointer<QWidget> editor = table->indexWidget(table->currentIndex())) {
                table->itemDelegate()->setModelData(editor, table->model(), table->currentIndex());
                SelectNumber(editor);
            }
            return;
        }
        if (auto *const form = qobject_cast<TFormView *>(place))
            return form->TakeCurrent();
    }
}

TSoughtText SoughtText()
{
    QWidget *const focus = QApplication::focusWidget();
    if (const QString typed = focus ? focus->property(SoughtInCell).toString() : QString(); !typed.isEmpty())
        return {typed, true, focus};
    auto *const line = qobject_cast<QLineEdit *>(focus);
    const QVariant isRefused = line ? line->property(Chooses) : QVariant();
    return isRefused.isValid() ? TSoughtText{line->text().trimmed(), isRefused.toBool(), line} : TSoughtText();
}

void TSoughtText::Chosen() const
{
    if (Field)
        Field->setProperty(::Chosen, true);
}

/// Here, or in a form that stands inside this one.
bool TFormView::IsTyping() const
{
    const auto isTyping = [](const TFormView *form) {
        return std::ranges::any_of(form->FEntries, [](const auto &entry) { return entry->Typed; });
    };
    return isTyping(this) || std::ranges::any_of(findChildren<TFormView *>(), isTyping);
}

bool TFormView::GiveUpTyping()
{
    if (!IsTyping())
        return false;
    const QList<TFormView *> forms = findChildren<TFormView *>() << this;
    for (TFormView *const form : forms)
        for (const auto &entry : form->FEntries)
            if (entry->Typed)
                entry->Control->GivenUp();
    return true;
}

/// Also on pages that are not in front; not what conditions hide.
bool TFormView::IsOffered(const QWidget *control) const
{
    for (const QWidget *widget = control; widget != this; widget = widget->parentWidget()) {
        const auto *const stack = qobject_cast<QStackedWidget *>(widget->parentWidget());
        const auto *const pages = stack ? qobject_cast<QTabWidget *>(stack->parentWidget()) : nullptr;
        if (pages ? !pages->isTabVisible(pages->indexOf(const_cast<QWidget *>(widget))) : widget->isHidden())
            return false;
    }
    return control->isEnabledTo(this);
}

void TFormView::GoTo(QWidget *control)
{
    const bool isLed = FSeries.IsLed; // also from page to page
    for (QWidget *widget = control; widget != this; widget = widget->parentWidget())
        if (auto *const pages = qobject_cast<QTabWidget *>(widget->parentWidget()->parentWidget()))
            pages->setCurrentWidget(widget);
    FSeries.IsLed = isLed;
    control->setFocus();
}

void TFormView::GoTo(const QString &name)
{
    if (QWidget *const control = ControlOf(name)) {
        FRefusal.End();
        for (const auto &entry : FEntries)
            if (entry->Control->Widget() == control) {
                entry->Taken.reset(); // the record may have made another value of it
                Show(*entry);
            }
        GoTo(control);
        SelectText(control);
    }
}

bool TFormView::HasOnlyOne() const
{
    const auto isOffered = [this](const auto &entry) { return IsOffered(entry->Control->Widget()); };
    return !findChild<TDBGridMT *>() && std::ranges::count_if(FEntries, isOffered) == 1;
}

void HoldTypingIn(const QWidget &window, bool meansOther)
{
    const bool isWithinValue = IsWithinValue(window);
    for (TFormView *const view : window.findChildren<TFormView *>()) {
        meansOther ? view->HoldOther() : view->HoldTyping(true);
        if (meansOther && isWithinValue && !IsWithinValue(window)) // the only field waits for a new one
            view->RefuseMore(NoFieldIsClear());
    }
}

void TFormView::HoldOther()
{
    HoldTyping(true);
    FRefusal.HoldAll(true);
}

bool IsWithinValue(const QWidget &window)
{
    const auto *const line = qobject_cast<const QLineEdit *>(window.focusWidget());
    return line && line->isModified() && !line->hasSelectedText();
}

static QPointer<const QObject> AccentMissedIn; // or so it seems: the next letter tells

/// Alt instead of AltGr, within a word.
static bool MissesAccent(const QWidget &window, int letter)
{
    static const QString accented = QStringLiteral("ACELNOSXZ");
    const auto *const line = qobject_cast<const QLineEdit *>(window.focusWidget());
    return IsWithinValue(window) && accented.contains(QChar(letter)) && !line->text().isEmpty() &&
           line->text().back().isLetter();
}

static bool IsAnswered = false; // by Alt and a letter, though nothing was asked

/// He believes that Escape has closed the window, and answers whether to save it.
static bool IsAnswer(const QEvent &event)
{
    const auto &key = static_cast<const QKeyEvent &>(event);
    if (event.type() != QEvent::ShortcutOverride || UseOf(key) == kuModifier)
        return false;
    const bool isNext = TakenBack.isValid() && !TakenBack.hasExpired(1000);
    TakenBack.invalidate();
    return isNext && key.modifiers() == Qt::AltModifier && key.key() >= Qt::Key_A && key.key() <= Qt::Key_Z;
}

void PointByLetter(const QWidget &window, const QKeySequence &letter)
{
    if (std::exchange(IsAnswered, false))
        return HoldTypingIn(window, true);
    for (const QLabel *const caption : window.findChildren<QLabel *>())
        if (caption->isVisible() && caption->buddy() && QKeySequence::mnemonic(caption->text()) == letter) {
            QWidget *around = caption->parentWidget();
            while (around && !qobject_cast<TFormView *>(around))
                around = around->parentWidget();
            if (around && !caption->buddy()->isEnabled()) // else the letter itself was held
                static_cast<TFormView *>(around)->StandAt(*caption->buddy());
            return;
        }
    if (letter[0].key() < Qt::Key_A) // a number is that of a page
        return;
    if (MissesAccent(window, letter[0].key()))
        AccentMissedIn = window.focusWidget();
    else
        HoldTypingIn(window);
}

void TFormView::HoldTyping(bool holds)
{
    // In a window behind a question the keyboard stays in a field that has gone meanwhile, and would leave it later.
    if (const QWidget *const now = window()->focusWidget(); holds && now && isAncestorOf(now) && !IsOffered(now))
        QWidget::focusNextPrevChild(true);
    const QString why = holds ? NoFieldIsClear() : QString();
    const QList<TDBGridMT *> tables = findChildren<TDBGridMT *>();
    for (TDBGridMT *const table : tables)
        if (!holds || (table->editTriggers() && (table->isAncestorOf(window()->focusWidget()) || HasKeyboard(table))))
            table->HoldTyping(why);
    if (!holds)
        return FRefusal.End();
    for (const auto &entry : FEntries)
        if (QWidget *const control = entry->Control->Widget(); !HasKeyboard(control))
            continue;
        else if (HasOnlyOne())
            SelectText(control); // nothing else can be meant
        else {
            FRefusal.Begin(*control, why);
            FRefusal.HoldAll();
        }
}

void TFormView::LeadTo(const EError &refusal)
{
    if (!refusal.Rows)
        return GoTo(refusal.Field);
    bool typesInTable = false;
    for (TDBGridMT *const table : findChildren<TDBGridMT *>())
        if (table->DataSet() == refusal.Rows) {
            typesInTable |= HasKeyboard(table) || table->isAncestorOf(window()->focusWidget());
            GoTo(table);
        }
    LeadToRefusedCell(refusal);
    if (const auto *const table = qobject_cast<const TDBGridMT *>(window()->focusWidget());
        typesInTable && table && table->editTriggers() && table->currentIndex().flags().testFlag(Qt::ItemIsEditable) &&
        table->GetCurrentFieldName().compare(refusal.Field, Qt::CaseInsensitive) == 0)
        return;
    for (const auto &entry : FEntries) // below a table that only shows the rows, or lacks the column
        if (entry->Value->Rows() == refusal.Rows && entry->Field.Name == refusal.Field) {
            FRefusal.End();
            GoTo(entry->Control->Widget());
            SelectText(entry->Control->Widget());
        }
}

/// Whoever types passes over ticks; he goes there by Tab or its letter.
static bool CanWait(const QWidget *widget)
{
    const QVariant said = widget->property(Signs::CanWait);
    return said.isValid() ? said.toBool() : qobject_cast<const QCheckBox *>(widget) != nullptr;
}

bool TFormView::FocusFirst()
{
    return FocusFirstOf(*this);
}

bool TFormView::FocusFirstOf(const QWidget &part)
{
    // Trees and tables beside the fields of a record only show its neighbours: who types there would leave it.
    const auto onlyShows = [this](const QWidget *widget) {
        const auto *const view = qobject_cast<const QAbstractItemView *>(widget);
        const auto *const rows =
            view && !view->editTriggers() ? qobject_cast<const TDataSetModel *>(view->model()) : nullptr;
        const auto isFieldOfThem = [&](const auto &entry) {
            return entry->Field.Rows && entry->Field.Rows->DataSet() == rows->DataSet();
        };
        return rows && rows->DataSet() &&
               (rows->DataSet()->IsEditing() ||
                (!FReadOnly && !rows->DataSet()->IsEmpty() && std::ranges::any_of(FEntries, isFieldOfThem)));
    };
    const auto holdsFields = [](const QWidget *widget) {
        return qobject_cast<const QTabBar *>(widget) || qobject_cast<const QTabWidget *>(widget) ||
               qobject_cast<const QScrollArea *>(widget);
    };
    const auto isCommand = [](const QWidget *widget) {
        return qobject_cast<const QPushButton *>(widget) || qobject_cast<const QToolButton *>(widget);
    };
    const auto canHave = [&](const QWidget *widget) {
        return widget->focusPolicy() & Qt::TabFocus && widget->isVisibleTo(this) && !holdsFields(widget) &&
               !isCommand(widget) && !onlyShows(widget) && (FReadOnly || !IsOnlyRead(widget));
    };
    QWidget *first = nullptr;
    for (QWidget *one = part.nextInFocusChain(); part.isAncestorOf(one) && (!first || CanWait(first));
         one = one->nextInFocusChain()) {
        if (!canHave(one))
            continue;
        if (first && !one->isEnabled()) // until the tick is there
            break;
        if (one->isEnabled() && (!first || !CanWait(one)))
            first = one;
    }
    if (!first)
        return false;
    const bool isChosen = first == window()->focusWidget(); // by the window, which knows the cell too
    first->setFocus();
    SelectText(first);
    if (!isChosen)
        PassSubject(first);
    return true;
}

// Enter

bool IsPlainEnter(const QKeyEvent &key)
{
    return (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && !(key.modifiers() & ~Qt::KeypadModifier);
}

bool IsModifier(int key)
{
    return (key >= Qt::Key_Shift && key <= Qt::Key_ScrollLock) || key == Qt::Key_AltGr;
}

TKeyUse UseOf(const QKeyEvent &key)
{
    if (!key.text().isEmpty() && key.text().front().isPrint())
        return kuText;
    return IsModifier(key.key()) ? kuModifier : kuOther;
}

bool ChangesText(const QKeyEvent &key)
{
    return UseOf(key) == kuText || key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete ||
           key.matches(QKeySequence::Paste) || key.matches(QKeySequence::Cut);
}

/// The one that it stands in; null when there is none.
static TFormView *FormAround(const QWidget *widget)
{
    while (!widget->isWindow()) {
        widget = widget->parentWidget();
        if (auto *const form = qobject_cast<const TFormView *>(widget))
            return const_cast<TFormView *>(form);
    }
    return nullptr;
}

bool EnterLeadsOn(const QWidget *widget)
{
    const auto *const form = qobject_cast<const TFormView *>(widget);
    return (form && form->EnterMovesOn) || (!widget->isWindow() && EnterLeadsOn(widget->parentWidget()));
}

void TFormView::keyPressEvent(QKeyEvent *event)
{
    QWidget *const now = window()->focusWidget();
    auto *const button = qobject_cast<QAbstractButton *>(now);
    const auto *const table = qobject_cast<const QAbstractItemView *>(now);
    if (table && table->model()->rowCount() == 0 && UseOf(*event) == kuText) {
        now->installEventFilter(this);
        FRefusal.Begin(*now, QStringLiteral("Tu się nic nie wpisuje. Wskaż pole."));
        FRefusal.HoldAll();
        FRefusal.Note(event->text(), true);
        FRefusal.Tell();
    } else if (qobject_cast<QCheckBox *>(now) && now->property("byLetter").toBool() && UseOf(*event) == kuText &&
               event->key() != Qt::Key_Space) {
        button->click(); // he means a field of another page
        HoldTyping(true);
        FRefusal.Stops(*now, *event);
    } else if ((button || qobject_cast<QTabBar *>(now)) && UseOf(*event) == kuText && event->key() != Qt::Key_Space) {
        if (QWidget *const field = TextBehind(*now)) {
            GoTo(field);
            SelectText(field);
            QCoreApplication::sendEvent(field, event);
        } else { // the next blank would press it, unless the window knows better
            now->installEventFilter(this);
            FRefusal.Begin(*now, NotFilledIn);
            QWidget::keyPressEvent(event);
        }
    } else if (qobject_cast<QToolButton *>(button) && isAncestorOf(button) && IsPlainEnter(*event))
        button->click(); // beside a field
    else if (IsPlainEnter(*event) && EnterLeadsOn(this))
        MoveOn();
    else
        QWidget::keyPressEvent(event);
}

/// Where there is nothing to open he believes to be in a list: a save was refused, and its window stands before that.
void TFormView::mouseDoubleClickEvent(QMouseEvent *event)
{
    HoldOther();
    QWidget::mouseDoubleClickEvent(event);
}

/// Whether its letter is that of another field on the first page, where people believe to be in a card that has come on
/// the page that was left last.
static bool IsOnFirstPageToo(const QWidget &field)
{
    const QWidget *page = &field;
    while (page && !qobject_cast<const QStackedWidget *>(page->parentWidget()))
        page = page->parentWidget();
    const auto *const pages = page ? static_cast<const QStackedWidget *>(page->parentWidget()) : nullptr;
    const QKeySequence letter = LetterOf(field);
    return pages && !letter.isEmpty() && pages->widget(0) != page && HasFieldOf(*pages->widget(0), letter);
}

static QPointer<const QObject> PointedAt; // the field that was clicked last, until a key follows

/// Escape gives up a text that was refused, and only then the window. No text begins with an empty line: who only
/// passes through a field of several lines is not held there.
bool TFormView::eventFilter(QObject *watched, QEvent *event)
{
    if (InnerOf(watched->parent()) == watched) {
        if (event->type() != QEvent::MouseButtonPress)
            return false;
        watched = watched->parent(); // which sees no press into its text
    }
    if (event->type() == QEvent::MouseButtonPress) {
        PointedAt = watched;
        TurnTo(*static_cast<QWidget *>(watched));
    }
    if (const auto *const typed = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
        typed && UseOf(*typed) != kuModifier && property("takesTexts").toBool()) {
        setProperty("takesTexts", false);
        if (UseOf(*typed) == kuText && typed->text().front().isLetter())
            FRefusal.End();
    }
    if (event->type() == QEvent::ShortcutOverride && NamesItsPage(*watched, *static_cast<QKeyEvent *>(event)))
        setProperty(Signs::PageIsKept, false);
    if (FRefusal.Stops(*watched, *event))
        return true;
    if (IsAnswer(*event)) {
        event->accept(); // it leads to no field, and comes as a key
        return IsAnswered = true;
    }
    if (event->type() == QEvent::MouseButtonPress && !static_cast<const QWidget *>(watched)->isEnabled())
        return StandAt(*watched);
    if (event->type() == QEvent::Shortcut || event->type() == QEvent::FocusOut)
        watched->setProperty("byLetter", event->type() == QEvent::Shortcut);
    if (event->type() == QEvent::FocusOut) {
        if (watched->property("kept").toBool())
            FLater.start(0);
    }
    if (event->type() == QEvent::FocusIn) {
        const Qt::FocusReason reason = static_cast<QFocusEvent *>(event)->reason();
        if (reason == Qt::ShortcutFocusReason) { // Alt with its letter
            FRefusal.EndHold();
            auto &field = *static_cast<QWidget *>(watched);
            const bool isUnclear = (IsPageUnclear(field) && IsOnFirstPageToo(field)) || IsLetterOfLast(field);
            TurnTo(field);
            if (isUnclear)
                HoldTyping(true);
        }
        for (const auto &entry : FEntries)
            entry->IsOther &= entry->Control->Widget() != watched || reason > Qt::BacktabFocusReason; // he goes there
    }
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    if (!key)
        return false;
    PointedAt = nullptr;
    const bool isWord = key->text().isEmpty() || key->text().front().isLower();
    const bool beginsAnew = UseOf(*key) != kuModifier && std::exchange(AccentMissedIn, nullptr) == watched && !isWord;
    if (ChangesText(*key) && (beginsAnew || IsPageUnclear(*watched))) {
        HoldTyping(true);
        return FRefusal.Stops(*watched, *event);
    }
    if (ChangesText(*key))
        setProperty(Signs::PageIsKept, false);                         // he knows where he is
    if (ChangesText(*key) && watched->property("readOnly").toBool()) { // it has the keyboard to be copied from
        FRefusal.Begin(*static_cast<QWidget *>(watched), NotFilledIn);
        return FRefusal.Stops(*watched, *event);
    }
    // No shortcut has taken it: what he types next is not for this field, which has a use only for the first ones.
    const bool isFieldsOwn = key->key() < Qt::Key_F5 || qobject_cast<QAbstractItemView *>(watched);
    if (key->key() >= Qt::Key_F1 && key->key() <= Qt::Key_F12 &&
        (key->modifiers() == Qt::ControlModifier || (!key->modifiers() && !isFieldsOwn)))
        RefuseMore("Tego polecenia tu nie ma.");
    // It leads away from the first or the last record.
    if ((key->key() == Qt::Key_Up || key->key() == Qt::Key_Down) && key->modifiers().testFlag(Qt::ControlModifier)) {
        if (!HasNeighbours && GoBeside(*watched, key->key() == Qt::Key_Down ? 1 : -1))
            return true;
        StayBehindNext();
    }
    if (key->key() == Qt::Key_Escape)
        for (const auto &entry : FEntries)
            if (entry->Control->Widget() == watched && entry->Reason && entry->Typed) {
                entry->Control->GivenUp();
                return true;
            }
    const auto *const memo = qobject_cast<QPlainTextEdit *>(watched);
    if (!memo || !IsPlainEnter(*key) || !EnterLeadsOn(this) ||
        (memo->textCursor().position() > 0 && !memo->isReadOnly()))
        return false;
    MoveOn();
    return true;
}

bool TFormView::StandAt(const QObject &field)
{
    const auto entry =
        std::ranges::find_if(FEntries, [&](const auto &one) { return one->Control->Widget() == &field; });
    if (entry == FEntries.end())
        return false;
    QWidget *const control = (*entry)->Control->Widget();
    (*entry)->Control->Allow(true, false);
    if (!control->isEnabled()) { // everything around it is grey, too: the keyboard stays where it was
        RefuseMore(NotFilledIn);
        return false;
    }
    control->setProperty("kept", true);
    control->setFocus();
    SelectText(control);
    return true;
}

/// From a field of the row that a table beside it shows, to the same one of its neighbour.
bool TFormView::GoBeside(const QObject &field, int step)
{
    const auto entry =
        std::ranges::find_if(FEntries, [&](const auto &one) { return one->Control->Widget() == &field; });
    if (entry == FEntries.end() || (*entry)->Field.Get)
        return false;
    for (TDBGridMT *const table : findChildren<TDBGridMT *>()) {
        if (!table->isVisible() || !table->DataSet() || !table->DataSet()->FindField((*entry)->Field.Name))
            continue;
        const QPersistentModelIndex next = table->RowBeside(table->currentIndex(), step);
        if (step < 0)
            NoteLeft();
        const bool isTaken = Take(**entry);
        if (isTaken)
            next.isValid() ? table->setCurrentIndex(next) : StayInRecord();
        SelectText((*entry)->Control->Widget());
        if (isTaken && next.isValid())
            BeginAlike();
        return true;
    }
    return false;
}

/// On a tick nobody types: what stands next on paper is for the next field. Behind a button or the titles of the pages
/// that may be any.
QWidget *TFormView::TextBehind(QWidget &now) const
{
    if (const auto *const button = qobject_cast<QAbstractButton *>(&now); !button || !button->isCheckable())
        return nullptr;
    const auto behind = [this](const QWidget &one) {
        return FGoesBack ? one.previousInFocusChain() : one.nextInFocusChain();
    };
    for (QWidget *next = behind(now); isAncestorOf(next); next = behind(*next))
        if (next->isVisible() && next->isEnabled() && next->focusPolicy() & Qt::TabFocus && !next->focusProxy() &&
            !IsOnlyRead(next) && !qobject_cast<QAbstractButton *>(next))
            return next->inherits("QLineEdit") || next->inherits("QPlainTextEdit") || next->inherits("QComboBox") ||
                           next->inherits("TDBGridMT") // where one looks for it
                       ? next
                       : nullptr;
    return nullptr;
}

/// Tab takes the value first, as Enter does: fields that follow from it may be none to go to any more.
bool TFormView::focusNextPrevChild(bool next)
{
    FGoesBack = !next;
    QWidget *const now = window()->focusWidget();
    for (const auto &entry : FEntries)
        if (QWidget *const control = entry->Control->Widget();
            now && control->isAncestorOf(now) && entry->Typed && !Take(*entry)) {
            SelectText(control);
            return true;
        }
    if (window()->focusWidget() != now) // what followed from it has led on
        return true;
    bool goes = QWidget::focusNextPrevChild(next);
    // What is only read takes nothing that is typed. The first such field ends the round where there is nothing else.
    const QWidget *const first = window()->focusWidget(), *to = first;
    const auto isPassed = [&] { return goes && !FReadOnly && to && to != now && isAncestorOf(to) && IsOnlyRead(to); };
    while (isPassed()) {
        goes = QWidget::focusNextPrevChild(next);
        to = window()->focusWidget();
        if (to == first)
            break;
    }
    QWidget *const reached = window()->focusWidget();
    if (reached && (reached == now || !reached->hasFocus())) // a message has stood between them
        SelectText(reached);
    if (next && goes && reached == now && !qobject_cast<const QAbstractItemView *>(now) && !HasOnlyOne())
        StayInRecord(); // the only page has no title to go to: what he types next isn't meant for the last field
    return goes || reached == now;
}

/// Fields, tables and other widgets of all pages, in the order of the description.
QList<QWidget *> TFormView::Stops() const
{
    QList<QWidget *> stops;
    for (const TFormLayout::TPart &part : FLayout.Parts)
        if (const TElementKind kind = part.Element.Kind; kind == feField || kind == feGrid || kind == feWidget)
            stops += part.Widgets.first();
    return stops;
}

/// Where the keyboard goes in it; null when there is nothing to fill in.
static QWidget *EntranceOf(QWidget *stop)
{
    if (stop->focusProxy())
        return stop->focusProxy();
    QList<QWidget *> inner{stop};
    inner += stop->findChildren<QWidget *>();
    for (QWidget *const widget : std::as_const(inner))
        if (const auto *const radio = qobject_cast<QRadioButton *>(widget); radio && radio->isChecked())
            return widget;
    for (QWidget *const widget : std::as_const(inner))
        if (widget->focusPolicy() & Qt::TabFocus)
            return widget->property("readOnly").toBool() ? nullptr : widget;
    return nullptr;
}

void TFormView::MoveOn()
{
    const QWidget *const now = window()->focusWidget();
    for (const auto &entry : FEntries)
        if (QWidget *const control = entry->Control->Widget(); control->isAncestorOf(now) && !Take(*entry))
            return SelectText(control);
    if (window()->focusWidget() != now) // what followed from it has led on
        return;
    const QList<QWidget *> stops = Stops();
    auto stop = std::find_if(stops.begin(), stops.end(), [now](const QWidget *one) { return one->isAncestorOf(now); });
    if (stop == stops.end()) { // a button, or the titles of the pages
        focusNextChild();
        return;
    }
    while (++stop != stops.end())
        if (QWidget *const next = EntranceOf(*stop);
            next && IsOffered(next) && !CanWait(*stop) && (next->isVisible() || !PageIsChoice)) {
            GoTo(next);
            return SelectText(next);
        }
    if (TFormView *const around = EnterMovesOn ? nullptr : FormAround(this))
        return around->MoveOn();
    Q_EMIT Finished();
}

void TFormView::SetReadOnly(bool readOnly)
{
    if (std::exchange(FReadOnly, readOnly) != readOnly)
        Refresh();
}

void TFormView::Refuse(TEntry &entry, const QString &reason)
{
    delete entry.Reason;
    entry.Reason = new TFieldNote(entry.Control->Widget(), reason);
    QWidget *const control = entry.Control->Widget();
    // Rows are looked for there: till he goes to them himself, no command means the one that is current.
    control->setProperty(Signs::Lost, entry.Field.Get && entry.Field.Edit == ekLookup &&
                                          !qobject_cast<const QAbstractItemView *>(window()->focusWidget()));
    FRefusal.Begin(*control);
    if (control->hasFocus())
        SelectText(control);
    else if (control->property(Signs::Decides).toBool())
        QMetaObject::invokeMethod(
            control, [control] { control->setFocus(), SelectText(control); }, Qt::QueuedConnection);
}

void TFormView::Accept(TEntry &entry)
{
    if (entry.Reason) {
        FRefusal.End();
        entry.Control->Widget()->setProperty(Signs::Lost, {});
    }
    delete entry.Reason;
}

void TFormView::Restore()
{
    for (const auto &entry : FEntries) {
        entry->Control->Widget()->setProperty(Signs::Typed, false);
        entry->Typed = false;
        Accept(*entry);
        if (entry->Field.Get && entry->Value->Value() != entry->Before)
            entry->Value->SetValue(entry->Before);
    }
}

void TFormView::Refresh()
{
    ShowParts();
    for (const auto &entry : FEntries)
        Show(*entry);
}

static bool IsOnPageBehind(const QWidget *widget)
{
    for (; widget; widget = widget->parentWidget())
        if (const auto *const pages = qobject_cast<const QStackedWidget *>(widget->parentWidget());
            pages && pages->currentWidget() != widget)
            return true;
    return false;
}

void TFormView::Show(TEntry &entry, bool comes)
{
    const TElementProps &field = entry.Field;
    QWidget *const control = entry.Control->Widget();
    const bool enabled = Holds(field.Enabled, control), isTypedIn = HasKeyboard(control);
    const bool waits = isTypedIn && !entry.Value->IsOpen(), wasKept = control->property("kept").toBool(),
               isKept = isTypedIn && !enabled && (comes || wasKept);
    entry.Control->Allow(enabled || isKept,
                         enabled && !FReadOnly && !field.ReadOnly && (waits || entry.Value->CanModify()));
    if (wasKept && !isKept)
        FRefusal.End();
    // Who goes from record to record stays in his field. Qt would hand on what he types.
    control->setProperty("kept", isKept);
    if (entry.Taken && (!HasKeyboard(entry.Control->Widget()) || entry.Value->Value() != *entry.Taken))
        entry.Taken.reset();
    // The text of a key comes from the database, which need not be asked before its page is turned to.
    if (!entry.Typed && !entry.Taken && !(field.Edit == ekLookup && IsOnPageBehind(entry.Control->Widget())))
        entry.Control->Show(*entry.Value);
    for (QToolButton *const button : entry.SideButtons)
        button->setEnabled(enabled && !FReadOnly);
}

/// Conditions, texts and the page in front follow the values.
void TFormView::ShowParts()
{
    const auto typed =
        std::ranges::find_if(FEntries, [](const auto &entry) { return HasKeyboard(entry->Control->Widget()); });
    QWidget *const left = typed == FEntries.end() ? nullptr : (*typed)->Control->Widget();
    const QPoint place = left ? left->mapTo(this, left->rect().center()) : QPoint();
    QSet<const TEntry *> hidden;
    for (const auto &entry : FEntries)
        if (!entry->Control->Widget()->isVisible())
            hidden += entry.get();
    for (const TFormLayout::TPart &part : FLayout.Parts) {
        const TElementProps &element = part.Element;
        if (part.Pages && element.Visible)
            part.Pages->setTabVisible(part.Page, Holds(element.Visible, part.Pages->widget(part.Page)));
        if (element.Kind == feText)
            static_cast<TTextBlock *>(part.Widgets.first())->SetText(element.Text());
        if (element.Kind == feGrid)
            static_cast<TDBGridMT *>(part.Widgets.first())->SetReadOnly(FReadOnly || element.ReadOnly);
        if (element.Kind == fePages && element.Get) {
            auto *const tabs = static_cast<QTabWidget *>(part.Widgets.first());
            // Somebody may just be turning the page: only what is new leads to another one.
            if (const QVariant page = element.Get(); tabs->property("page") != page) {
                tabs->setProperty("page", page);
                tabs->setCurrentIndex(page.toInt());
            }
        }
        const bool absent = element.Optional && std::ranges::any_of(FEntries, [&](const auto &entry) {
                                return entry->Field.Name == element.Name && entry->Value->IsAbsent();
                            });
        for (QWidget *widget : part.Widgets) {
            if (element.Visible || element.Optional)
                widget->setVisible(!absent && Holds(element.Visible, widget));
            if (element.Enabled && !widget->property("kept").toBool())
                widget->setEnabled(Holds(element.Enabled, widget));
        }
    }
    if (!left || IsOffered(left))
        return;
    // Another field has come for the same value, or else to the same place: what he types is for that one.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    for (const bool sameValue : {true, false})
        for (const auto &entry : FEntries)
            if (QWidget *const control = entry->Control->Widget();
                !left->isVisible() && hidden.contains(entry.get()) && IsOffered(control) &&
                (sameValue ? !entry->Field.Name.isEmpty() && entry->Field.Name == (*typed)->Field.Name
                           : control->isVisible() && control->rect().contains(control->mapFrom(this, place)))) {
                control->setFocus();
                return SelectText(control);
            }
    if (GoneTo() || PointedAt == left)
        RefuseMore(NotFilledIn);
}

QWidget *TFormView::ControlOf(const QString &name) const
{
    // The day and the hour of a moment may be typed apart: "StartTime:hh" is the latter.
    const auto isMeant = [&name](const TElementProps &field) {
        return !field.Name.isEmpty() &&
               (field.Name.compare(name, Qt::CaseInsensitive) == 0 ||
                (field.Edit == ekTime && (field.Name + ":hh").compare(name, Qt::CaseInsensitive) == 0));
    };
    QWidget *found = nullptr; // of several, one that can be seen
    for (const auto &entry : FEntries)
        if (QWidget *const control = entry->Control->Widget();
            isMeant(entry->Field) && (!found || (!IsOffered(found) && IsOffered(control))))
            found = control;
    return found;
}
