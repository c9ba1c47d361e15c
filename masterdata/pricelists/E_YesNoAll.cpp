#include "E_YesNoAll.h"

#include "platform/forms/TFormDialog.h"

bool TEYesNoAll::Ask(const QString &info)
{
    if (FAnswer == Yes || FAnswer == No) {
        TFormDialog dialog(FCaption);
        dialog.SetForm(Form{Text(info)});
        dialog.AddButton("&Tak", Yes);
        dialog.AddButton("&Nie", No);
        dialog.AddButton("Tak na wszystkie", YesToAll);
        dialog.AddButton("Nie na wszystkie", NoToAll);
        dialog.AddButton("Anuluj", mrCancel);
        const int pressed = dialog.exec();
        FAnswer = pressed >= Yes ? pressed : Cancel;
    }
    return FAnswer == Yes || FAnswer == YesToAll;
}
