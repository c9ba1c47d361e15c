#pragma once

#include "TIdleLock.h"
#include "TMainWindow.h"
#include "shell/start/TModule.h"

/// The program's first main window. With it the program ends.
class TFTesmarSubMain : public TMainWindow
{
    Q_OBJECT
public:
    TFTesmarSubMain();
    ~TFTesmarSubMain() override;

    /// Until somebody proves that he may work here.
    void Lock();
    /// Every half a minute. Whose session has been ended works and reads on only after he has logged in again.
    void KeepSession();
    bool MaySwitchSidePanel() const override;
    bool IsOffered(int sysId) const override;

protected:
    bool MayStay(int sysId) const override;
    int HomePlace() const override;
    void RightsChanged() override;
    void UpdateCaption() override;
    void closeEvent(QCloseEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void BuildMenus();
    void ReLogin();
    void EndWithoutSession();

    QList<QAction *> FUserCommands;
    QList<QAction *> FEverywhere; // their keys work in dialogs, too
    TIdleLock FIdle;
    QTimer FPing;
    bool FPaneTakenAway = false, FOnlyForeman = false;
};

extern TModule<TFTesmarSubMain> FTesmarSubMain;
