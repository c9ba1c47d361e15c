#include "E_CommisionsWizard.h"

#include <QPlainTextEdit>

#include "framework/props/JClasses.h"

TECommisionsWizard::TECommisionsWizard(const QString &name, const QString &caption, const QString &finish,
                                       Qt::KeyboardModifiers leadsOn)
    : TEWizardPersist(name, caption + (AppSupport ? AppSupport->GetTitle() : QString())), FLeadsOn(leadsOn)
{
    SetFinishCaption(finish);
}

void TECommisionsWizard::showEvent(QShowEvent *event)
{
    for (QPlainTextEdit *const memo : findChildren<QPlainTextEdit *>())
        memo->installEventFilter(this);
    TEWizardPersist::showEvent(event);
}

bool TECommisionsWizard::eventFilter(QObject *watched, QEvent *event)
{
    auto *const memo = qobject_cast<QPlainTextEdit *>(watched);
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    if (memo && key && !memo->document()->isModified() && memo->toPlainText() == u".")
        memo->selectAll(); // stands for nothing, and goes with the first letter
    if (!memo || !key || (key->key() != Qt::Key_Return && key->key() != Qt::Key_Enter))
        return TEWizardPersist::eventFilter(watched, event);
    if (memo->isReadOnly() || (key->modifiers() & ~Qt::KeypadModifier) == FLeadsOn)
        GoOn();
    else
        memo->insertPlainText("\n");
    return true;
}

void TECommisionsWizard::GoOn()
{
    for (QPushButton *const button : findChildren<QPushButton *>())
        if (button->isDefault())
            return button->click();
}
