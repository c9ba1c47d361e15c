#pragma once

#include "platform/forms/TFormDialog.h"

/// Base of the system's dialogs that ask for something and end with OK or "Anuluj": described by a form, run by
/// Execute, which calls the hooks in their order.
class TEOkCancelDlg : public TFormDialog
{
public:
    explicit TEOkCancelDlg(const QString &caption, const TFormElement &form = Form{});

    /// True when it ended with OK and the result was applied.
    bool Execute();

protected:
    /// Prepares the dialog; false: it is not shown.
    virtual bool BeforeExecute() { return true; }
    /// After the dialog was closed, or was not shown.
    virtual void AfterShowModal() {}
    /// Takes the values after OK; false makes it a refusal.
    virtual bool ApplyResult() { return true; }
    /// After any refusal.
    virtual void CancelResult() {}
};
