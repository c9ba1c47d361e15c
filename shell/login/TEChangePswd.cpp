#include "TEChangePswd.h"

#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"

#include "TCredentials.h"

namespace {

constexpr int MinLength = 11; // and in database/loader/administrator.py

const QString Rules = "Hasło musi składać się z:\n"
                      "- co najmniej " +
                      QString::number(MinLength) +
                      " znaków\n"
                      "- co najmniej 1 litera mała\n"
                      "- co najmniej 1 litera duża\n"
                      "- co najmniej 1 cyfra\n"
                      "- co najmniej 1 znak specjalny: !@#$%^&*()_-.?[]<>\n"
                      "Bez polskich liter, odstępów i innych znaków.";

class TEChangePswd : public TEOkCancelDlg
{
public:
    explicit TEChangePswd(TPasswordChange &change) : TEOkCancelDlg(QStringLiteral("Zmiana hasła")), FChange(change)
    {
        SetForm(Form{
            Control(FOld, "&Stare hasło:"),
            Control(FNew, "&Nowe hasło:"),
            Control(FRepeated, "&Powtórzone nowe hasło:"),
            Input(FShown, "Pokaż &hasła").OnChange([this] { Show(); }),
            Text(Rules),
        });
    }

protected:
    bool CanAccept() override
    {
        const QString faults = FNew->text() != FRepeated->text() ? QStringLiteral("Błędnie powtórzone hasło")
                                                                 : CheckPasswordPolicy(FNew->text(), MinLength);
        DBScreenApp->ShowInfo(faults);
        return faults.isEmpty();
    }
    bool ApplyResult() override
    {
        FChange = {FOld->Digest(), FNew->Digest()};
        return true;
    }

private:
    void Show()
    {
        for (TPasswordEdit *edit : {FOld, FNew, FRepeated})
            edit->setEchoMode(FShown ? QLineEdit::Normal : QLineEdit::Password);
    }

    TPasswordChange &FChange;
    TPasswordEdit *const FOld = new TPasswordEdit, *const FNew = new TPasswordEdit,
                         *const FRepeated = new TPasswordEdit;
    bool FShown = false;
};

} // namespace

bool ChangePasswordDialog(TPasswordChange &change)
{
    return TEChangePswd(change).Execute();
}
