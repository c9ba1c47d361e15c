#include "TFRLogin.h"

#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"

/// Above the field, where there is room for it.
static TFormElement Caption(const char *text, QWidget *field)
{
    auto *const caption = new QLabel(QString::fromUtf8(text));
    caption->setBuddy(field);
    caption->setContentsMargins(0, caption->fontMetrics().height() / 2, 0, 0);
    return Control(caption);
}

TFRLogin::TFRLogin(QWidget *owner) : QWidget(owner), FUserName(new QLineEdit), FPassword(new TPasswordEdit)
{
    FHeading = new TFormView(
        Form{
            Text("Rejestracja użytkownika...").Heading(),
            Text([this] { return FDatabase; }),
        },
        this);
    auto *const fields = new TFormView(
        Form{
            Caption("&Nazwa użytkownika (login)", FUserName),
            Control(FUserName),
            Caption("&Hasło...", FPassword),
            Control(FPassword),
        },
        this);
    auto *const ok = new QPushButton(QStringLiteral("OK"), this);
    auto *const cancel = new QPushButton(QStringLiteral("&Anuluj"), this);
    ok->setDefault(true);
    cancel->setAutoDefault(false);
    FRemindBtn = new QPushButton(QStringLiteral("Zapomniałem hasła"), this);
    FRemindBtn->setAutoDefault(false);
    FRemindBtn->setFlat(true);
    FRemindBtn->hide();
    connect(FRemindBtn, &QPushButton::clicked, this, &TFRLogin::Remind);
    connect(ok, &QPushButton::clicked, this, [this] {
        if (FWaiting && FPassword->IsGiven())
            FWaiting->exit(mrOk);
    });
    fields->EnterMovesOn = true;
    connect(fields, &TFormView::Finished, ok, &QPushButton::click);
    connect(cancel, &QPushButton::clicked, this, &TFRLogin::Cancel);

    auto *const buttons = new QHBoxLayout;
    buttons->addWidget(FRemindBtn);
    buttons->addStretch();
    buttons->addWidget(ok);
    buttons->addWidget(cancel);
    auto *const column = new QVBoxLayout(this);
    column->addWidget(FHeading);
    column->addStretch();
    column->addWidget(fields);
    column->addStretch();
    column->addLayout(buttons);
}

bool TFRLogin::WaitForAnswer(const QString &database, TCredentials &credentials)
{
    FDatabase = QStringLiteral("Baza danych: ") + database;
    FHeading->Refresh();
    FUserName->setText(credentials.Login);
    QLineEdit *const first = credentials.Login.isEmpty() ? FUserName : FPassword;
    first->setFocus();
    QEventLoop waiting;
    const QScopedValueRollback answer(FWaiting, &waiting);
    const bool given = waiting.exec() == mrOk;
    if (given)
        credentials = {FUserName->text().trimmed(), FPassword->Digest()};
    FPassword->Forget();
    return given;
}

void TFRLogin::Cancel()
{
    if (FWaiting && DBScreenApp->AskYesNo(QStringLiteral("Czy chcesz zrezygnować z rejestracji ?")))
        FWaiting->exit(mrCancel);
}

void TFRLogin::ShowRemindButton(const std::function<QString(const QString &login)> &remind)
{
    FRemind = remind;
    FRemindBtn->show();
}

void TFRLogin::Remind()
{
    const QString login = FUserName->text().trimmed();
    if (login.isEmpty()) {
        DBScreenApp->ShowWarning(QStringLiteral("Login użytkownika musi być uzupełniony"));
        FUserName->setFocus();
    } else {
        DBScreenApp->ShowInfo(FRemind(login));
        FPassword->setFocus();
    }
}
