#include "TELoginDialog.h"

#include "framework/forms/TEOkCancelDlg.h"

namespace {

class TLoginDialog : public TEOkCancelDlg
{
public:
    using TEOkCancelDlg::TEOkCancelDlg;
    TPasswordEdit *const Password = new TPasswordEdit;

protected:
    bool CanAccept() override { return Password->IsGiven(); }
};

} // namespace

static bool Ask(const QString &caption, const QString &heading, const QString &database, bool allowOther,
                TCredentials &credentials)
{
    TCredentials typed = credentials;
    TLoginDialog dialog(caption);
    dialog.SetForm(Form{
        Text(heading).Heading().Visible([&] { return !heading.isEmpty(); }),
        Text(QStringLiteral("Baza danych: ") + database).Visible([&] { return !database.isEmpty(); }),
        Input(typed.Login, "&Użytkownik:").Wide().Enabled([&] { return allowOther || credentials.Login.isEmpty(); }),
        Control(dialog.Password, "&Hasło:"),
    });
    if (!credentials.Login.isEmpty())
        dialog.Password->setFocus();
    if (!dialog.Execute())
        return false;
    credentials = {typed.Login.trimmed(), dialog.Password->Digest()};
    return true;
}

bool LoginDialog(const QString &description, const QString &database, bool allowOther, TCredentials &credentials)
{
    return Ask(QStringLiteral("Logowanie..."),
               QStringLiteral("Autoryzacja dostępu do zasobów systemu: \"%1\"").arg(description), database, allowOther,
               credentials);
}

bool LoginPrompt(TCredentials &credentials, const QString &caption)
{
    return Ask(caption.isEmpty() ? QStringLiteral("Autoryzacja dostępu") : caption, {}, {}, true, credentials);
}
