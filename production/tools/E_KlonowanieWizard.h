#pragma once

#include "FR_SubOrders.h"
#include "framework/editors/TEWizardPersist.h"

/// What both cloning wizards have: the sub-order to clone from and the one to clone to. The server keeps what was
/// chosen on each page, and does the work.
class TEKlonowanieWizard : public TEWizardPersist
{
protected:
    TEKlonowanieWizard(const QString &name, const QString &caption, const QString &caseGUID);

    /// Next is called when one was chosen.
    void AddOrderPage(const QString &title, TFRSubOrders *orders, const std::function<void()> &next);
    /// What the target has already, and whether to go on; empty when nothing stands in the way.
    virtual QString Question() const = 0;
    /// The last steps, which make one save.
    virtual void Clone() = 0;

    bool BeforeExecute() override;
    bool ApplyResult() override;

    TFRSubOrders *const FSource, *const FTarget;

private:
    const QString FCaseGUID;
};
