#include "TFormDialog.h"

#include "Mnemonics.h"
#include "TApplication.h"
#include "WindowSize.h"

static QWidget *WindowInUse()
{
    QWidget *const modal = QApplication::activeModalWidget();
    return modal ? modal : QApplication::activeWindow();
}

TFormDialog::TFormDialog(const QString &caption) : QDialog(WindowInUse())
{
    setWindowTitle(caption);
    auto *const column = new QVBoxLayout(this);
    FButtons = new QHBoxLayout;
    FButtons->addStretch();
    column->addLayout(FButtons);
    FollowFont();
}

void TFormDialog::SetForm(const TFormElement &form, const TFormSource &source)
{
    delete FView;
    FView = new TFormView(form, this, source);
    static_cast<QVBoxLayout *>(layout())->insertWidget(0, FView, 1);
}

QPushButton *TFormDialog::MakeButton(const QString &caption, const QString &icon)
{
    auto *const button = new QPushButton(QIcon::fromTheme(icon), caption, this);
    button->setAutoDefault(false);
    return button;
}

QPushButton *TFormDialog::AddButton(const QString &caption, int result, const QString &icon)
{
    QPushButton *const button = MakeButton(caption, icon);
    connect(button, &QPushButton::clicked, this, [this, result] { Leave(result); });
    button->setProperty("answers", true);
    FButtons->addWidget(button);
    FResults[result] = button;
    FLastResult = result;
    if (FResults.size() == 1)
        button->setDefault(true);
    return button;
}

QPushButton *TFormDialog::AddSideButton(const QString &caption, const std::function<void()> &action,
                                        const QString &icon)
{
    QPushButton *const button = MakeButton(caption, icon);
    connect(button, &QPushButton::clicked, this, [action] { TApplication::Safely(action); });
    int place = 0;
    while (FButtons->itemAt(place)->widget())
        ++place;
    FButtons->insertWidget(place, button);
    return button;
}

void TFormDialog::SetDefaultResult(int result)
{
    FResults[result]->setDefault(true);
}

void TFormDialog::Leave(int result)
{
    TApplication::Safely([&] {
        const bool takes = result != FLastResult || FResults.size() == 1;
        if (!takes || ((!FView || FView->TakeOver()) && CanAccept()))
            done(result);
    });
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
        adjustSize(); // Qt measured it before everything had its final type
        RestoreWindowSize(this);
        FFirstSize = size();
        // What is to be filled in comes first, with its text selected.
        QWidget *first = nextInFocusChain();
        while (first != this &&
               !(first->focusPolicy() & Qt::TabFocus && first->isEnabled() && first->isVisibleTo(this)))
            first = first->nextInFocusChain();
        QPushButton *const button = qobject_cast<QPushButton *>(first);
        if (button && FButtons->indexOf(button) >= 0)
            first = *std::find_if(FResults.begin(), FResults.end(), [](QPushButton *b) { return b->isDefault(); });
        first->setFocus(Qt::TabFocusReason);
    }
    QDialog::showEvent(event);
}

void TFormDialog::changeEvent(QEvent *event)
{
    QDialog::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        FollowFont();
}

void TFormDialog::FollowFont()
{
    const int line = fontMetrics().height();
    const int margin = line * 4 / 5;
    layout()->setContentsMargins(margin, margin, margin, margin);
    layout()->setSpacing(margin);
    FButtons->setSpacing(line / 2);
}
