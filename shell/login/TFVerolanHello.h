#pragma once

#include <QDialog>

#include "TCredentials.h"

class QLabel;
class QProgressBar;
class QStackedWidget;
class TBrandPanel;
class TFRLogin;

/// The first window of the program: tells how far the start has come, and asks for login and password in between.
class TFVerolanHello : public QDialog, public ILoginProvider
{
    Q_OBJECT
public:
    TFVerolanHello();
    ~TFVerolanHello() override;

    /// 0 to 3: access, login, data modules, windows.
    void SetStage(int stage);
    void Step(const QString &text);
    bool AskCredentials(const QString &database, TCredentials &credentials) override;
    void ShowRemindButton(const std::function<QString(const QString &login)> &remind) override;

    void reject() override;

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void Paint();
    void FollowFont();

    TBrandPanel *FBrand;
    QStackedWidget *FPages;
    TFRLogin *FLogin;
    QLabel *FStage, *FStep;
    QProgressBar *FBar;
};

/// Tells what is being read while the program starts; later it does nothing.
void SplashStep(const QString &text);

/// Who asks for the login at start; null when there is nobody.
extern ILoginProvider *LoginProvider;
