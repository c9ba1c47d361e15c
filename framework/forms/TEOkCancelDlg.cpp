#include "TEOkCancelDlg.h"

TEOkCancelDlg::TEOkCancelDlg(const QString &caption, const TFormElement &form) : TFormDialog(caption)
{
    SetForm(form);
    AddButton(QStringLiteral("OK"), mrOk, QStringLiteral("dialog-ok"));
    AddButton(QStringLiteral("Anuluj"), mrCancel, QStringLiteral("dialog-cancel"));
}

bool TEOkCancelDlg::Execute()
{
    bool accepted = BeforeExecute();
    if (accepted)
        accepted = exec() == mrOk;
    AfterShowModal();
    if (accepted)
        accepted = ApplyResult();
    if (!accepted)
        CancelResult();
    return accepted;
}
