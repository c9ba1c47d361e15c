#include "TEOkCancelDlg.h"

TEOkCancelDlg::TEOkCancelDlg(const QString &caption, const TFormElement &form) : TFormDialog(caption)
{
    SetForm(form);
    AddButton(QStringLiteral("OK"), mrOk)->setToolTip(QStringLiteral("Ctrl+F10"));
    AddButton(QStringLiteral("Anuluj"), mrCancel);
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
