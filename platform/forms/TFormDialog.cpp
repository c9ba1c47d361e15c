#include "TFormDialog.h"

#include <QPlainTextEdit>
#include <QToolTip>

#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLConnection.h"

#include "Mnemonics.h"
#include "Signs.h"
#include "TApplication.h"
#include "TDBGridMT.h"
#include "TPageArea.h"
#include "TPause.h"
#include "TypedWork.h"
#include "WindowSize.h"

TFormDialog::TFormDialog(const QString &caption) : QDialog(WindowInUse())
{
    auto *const column = new QVBoxLayout(this);
    FButtons = new QHBoxLayout;
    FButtons->addStretch();
    column->addLayout(FButtons);
    setWindowTitle(caption.trimmed()); // behind a space the program's name follows without a dash
    FollowFont();
}

void TFormDialog::SetForm(const TFormElement &form, const TFormSource &source)
{
    delete FView;
    FView = new TFormView(form, this, source);
    FView->EnterMovesOn = FView->findChildren<QLineEdit *>().size() > 1;
    connect(FView, &TFormView::Finished, this, &TFormDialog::AfterLastField);
    static_cast<QVBoxLayout *>(layout())->insertWidget(0, FView, 1);
    // Later, as the layout would show it, the dialog would grow as if it were something more.
    if (isVisible())
        FView->show();
}

QPushButton *TFormDialog::MakeButton(const QString &caption, const QString &icon)
{
    auto *const button = new QPushButton(QIcon::fromTheme(icon), caption, this);
    LetEnterPress(button);
    return button;
}

QPushButton *TFormDialog::AddButton(const QString &caption, int result)
{
    QPushButton *const button = MakeButton(caption, {});
    connect(button, &QPushButton::clicked, this, [this, result] { result == FLastResult ? reject() : Leave(result); });
    button->setProperty(Signs::Answers, true);
    FButtons->addWidget(button);
    FResults[result] = button;
    FLastResult = result;
    if (FResults.size() == 1)
        SetDefaultResult(result);
    return button;
}

QPushButton *TFormDialog::MakeSideButton(const QString &caption, const QString &icon)
{
    QPushButton *const button = MakeButton(caption, icon);
    int place = 0;
    while (FButtons->itemAt(place)->widget())
        ++place;
    FButtons->insertWidget(place, button);
    return button;
}

QPushButton *TFormDialog::AddSideButton(const QString &caption, const std::function<void()> &action,
                                        const QString &icon)
{
    QPushButton *const button = MakeSideButton(caption, icon);
    connect(button, &QPushButton::clicked, this, [action] { TApplication::Safely(action); });
    return button;
}

void TFormDialog::AddSideMenu(const QString &caption, QMenu *menu, const QString &icon)
{
    MakeSideButton(caption, icon)->setMenu(menu);
}

void TFormDialog::SetDefaultResult(int result)
{
    FUsual = FResults[result];
    FUsual->setDefault(true);
}

QPushButton *TFormDialog::DefaultButton() const
{
    for (QPushButton *button : FResults)
        if (button->isDefault())
            return button;
    return nullptr;
}

void TFormDialog::Accept()
{
    // Wherever the keyboard is: on "Anuluj" Enter would give up.
    if (QPushButton *const button = DefaultButton())
        (button->hasFocus() ? FUsual : button)->click();
}

bool HoldsWork(const QWidget &window, bool alsoLines)
{
    return std::ranges::any_of(window.findChildren<QWidget *>(), [alsoLines](const QWidget *field) {
        const auto *const memo = qobject_cast<const QPlainTextEdit *>(field);
        if (!field->property(Signs::Typed).toBool()) // a memo of the window's own tells it itself
            return memo && !field->property(Signs::Typed).isValid() && !memo->isReadOnly() &&
                   memo->document()->isModified();
        if (const auto *const table = qobject_cast<const TDBGridMT *>(field)) {
            const auto *const rows = qobject_cast<const TClientDataSet *>(table->DataSet());
            return rows && rows->Active() && (rows->Differs() || rows->ChangeCount() > 0);
        }
        return field->property("plainText").isValid() || (alsoLines && qobject_cast<const QLineEdit *>(field));
    });
}

bool EndSearches(const QWidget &window)
{
    TPause::EndAll();
    const QList<QWidget *> lines = window.findChildren<QWidget *>();
    const auto lost = std::ranges::find_if(
        lines, [](const QWidget *line) { return line->property(Signs::Lost).toBool() && line->isVisible(); });
    if (lost == lines.end()) {
        auto *const used = qobject_cast<QLineEdit *>(window.focusWidget());
        if (used && used->property(Signs::Lost).isValid())
            SelectText(used); // what is typed after the command is a new search
        return true;
    }
    (*lost)->setFocus();
    (*lost)->setProperty(Signs::TypesAnew, true);
    SelectText(*lost);
    const QVariant why = (*lost)->property(Signs::Lost);
    const bool onlyTicks = (*lost)->parentWidget()->property(Signs::OnlyTicks).toBool();
    if (onlyTicks) // no other row is taken there, and now he knows it
        (*lost)->setProperty(Signs::Lost, false);
    QToolTip::showText((*lost)->mapToGlobal(QPoint(0, (*lost)->height())),
                       why.typeId() == QMetaType::QString ? why.toString()
                       : onlyTicks ? QStringLiteral("Nic takiego nie ma. Enter albo OK przyjmie to, co zaznaczono.")
                                   : QStringLiteral("Nic takiego nie ma. Popraw tekst albo wskaż wiersz."),
                       *lost);
    return false;
}

/// Where Enter leads through many fields, what stands in them is work, too.
static bool HasManyLines(const TFormView *form)
{
    const auto isTyped = [](const QLineEdit *line) { return line->property(Signs::Typed).toBool(); };
    return form && form->EnterMovesOn && std::ranges::count_if(form->findChildren<QLineEdit *>(), isTyped) > 2;
}

TModalResult TFormDialog::AskToKeep()
{
    return AskToKeepWork();
}

void TFormDialog::Leave(int result)
{
    const auto stay = qScopeGuard([this] {
        if (isVisible() && focusWidget())
            SelectText(focusWidget()); // what is refused is typed anew
    });
    TApplication::Safely([&] {
        if (result != FLastResult || FResults.size() == 1) {
            if ((FView && !FView->TakeOver()) || !EndSearches(*this))
                return;
            if (TRefusal::HasLost()) {
                HoldTypingIn(*this);
                throw EError(QStringLiteral("To, co wpisano na końcu, nie trafiło do żadnego pola.\nWskaż pole, wpisz "
                                            "to i zatwierdź."));
            }
            ShowAllRowsIn(*this);
            if (!CanAccept())
                return;
        } else if (property(Signs::Typed) == QVariant(true) || // a text there came before anybody saw the question
                   HoldsWork(*this, HasManyLines(FView))) {
            const TModalResult answer = AskToKeep();
            if (answer == mrYes)
                Accept();
            if (answer != mrNo)
                return;
        }
        done(result);
    });
}

QSize TFormDialog::WantedSize() const
{
    const QSize most = screen()->availableSize() * 9 / 10;
    QSize size = layout()->totalSizeHint().expandedTo(minimumSize()).boundedTo(most);
    // What had to become narrower may have become higher.
    if (layout()->hasHeightForWidth())
        size.setHeight(qMin(layout()->totalHeightForWidth(size.width()), most.height()));
    return size;
}

/// As cards are saved: Enter may be busy in the fields and cells.
static bool Confirms(const QEvent &event)
{
    if (event.type() != QEvent::KeyPress || event.isAccepted())
        return false;
    const auto &key = static_cast<const QKeyEvent &>(event);
    return (key.modifiers() & ~Qt::KeypadModifier) == Qt::ControlModifier &&
           (key.key() == Qt::Key_F10 || key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter);
}

bool TFormDialog::event(QEvent *event)
{
    const bool result = QDialog::event(event);
    if (Confirms(*event)) {
        event->accept();
        Accept();
    }
    if (event->type() == QEvent::LayoutRequest && FWanted.isValid()) {
        const QSize before = std::exchange(FWanted, WantedSize());
        FFirstSize += FWanted - before;
        if (FWanted != before)
            resize(size() + FWanted - before);
    }
    return result;
}

int TFormDialog::exec()
{
    TSaveScope::CheckMayAsk(windowTitle());
    return QDialog::exec();
}

void TFormDialog::done(int result)
{
    if (size() != FFirstSize)
        StoreWindowSize(this);
    QDialog::done(result);
    if (result == FLastResult && FResults.size() > 1 && FView)
        FView->Restore();
}

void TFormDialog::showEvent(QShowEvent *event)
{
    if (!FFirstSize.isValid()) {
        AssignMnemonics(this);
        FWanted = WantedSize();
        // The buttons stay in sight on any screen.
        const int height = layout()->hasHeightForWidth() ? layout()->totalHeightForWidth(FWanted.width())
                                                         : layout()->totalMinimumSize().height();
        if (FView && height > FWanted.height()) {
            auto *const area = new TPageArea(FView);
            static_cast<QVBoxLayout *>(layout())->insertWidget(0, area, 1);
            area->show();
            layout()->activate(); // else it insists on its former height
        }
        resize(FWanted);
        RestoreWindowSize(this);
        FFirstSize = size();
        FocusFirst();
    }
    QDialog::showEvent(event);
}

/// Unless the dialog has chosen for itself.
void TFormDialog::FocusFirst()
{
    if (focusWidget())
        return;
    if (QPushButton *const button = DefaultButton(); !(FView && FView->FocusFirst()) && button)
        button->setFocus();
}

void TFormDialog::changeEvent(QEvent *event)
{
    QDialog::changeEvent(event);
    if (event->type() == QEvent::FontChange || event->type() == QEvent::WindowTitleChange)
        FollowFont();
}

void TFormDialog::FollowFont()
{
    const int line = fontMetrics().height();
    layout()->setContentsMargins(line, line, line, line);
    layout()->setSpacing(line);
    setMinimumWidth(qMax(line * 18, WidthForTitle(this)));
    FButtons->setSpacing(line / 2);
}
