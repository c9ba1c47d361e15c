#include "E_YesNoAll.h"

#include "framework/forms/TMessageDialog.h"

bool TEYesNoAll::Ask(const QString &info)
{
    if (FAnswer == Yes || FAnswer == No) {
        TMessageDialog question(info, {}, mkYesNo);
        question.setWindowTitle(FCaption);
        question.AddAnswer("Tak na wszystkie", YesToAll);
        question.AddAnswer("Nie na wszystkie", NoToAll);
        question.AddAnswer("Anuluj", mrCancel);
        const int answer = question.exec();
        FAnswer = answer == mrYes ? Yes : answer == mrNo ? No : answer >= YesToAll ? answer : Cancel;
    }
    return FAnswer == Yes || FAnswer == YesToAll;
}
