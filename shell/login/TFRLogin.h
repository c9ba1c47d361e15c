#pragma once

#include <QWidget>

#include "TCredentials.h"

class QEventLoop;
class QPushButton;
class TFormView;

/// Login and password in the window that opens the program.
class TFRLogin : public QWidget
{
    Q_OBJECT
public:
    explicit TFRLogin(QWidget *owner);

    /// Waits for the user; false when he gives up.
    bool WaitForAnswer(const QString &database, TCredentials &credentials);
    void Cancel();
    void ShowRemindButton(const std::function<QString(const QString &login)> &remind);

private:
    void Remind();

    QString FDatabase;
    QLineEdit *FUserName;
    TPasswordEdit *FPassword;
    TFormView *FHeading;
    QPushButton *FRemindBtn;
    std::function<QString(const QString &login)> FRemind;
    QEventLoop *FWaiting = nullptr;
};
