#pragma once

#include "framework/editors/TEWizardPersist.h"

/// What the wizards of events have in common: they are gone through by the keyboard, also where texts are written.
class TECommisionsWizard : public TEWizardPersist
{
protected:
    /// In a text of several lines Enter with these modifiers leads on; any other Enter begins a new line.
    TECommisionsWizard(const QString &name, const QString &caption, const QString &finish,
                       Qt::KeyboardModifiers leadsOn);

    void showEvent(QShowEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    /// As the default button does.
    void GoOn();

private:
    const Qt::KeyboardModifiers FLeadsOn;
};
