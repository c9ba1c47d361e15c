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
    bool MaySwitchSidePanel() const override;
    bool IsOffered(int sysId) const override;

protected:
    int HomePlace() const override;
    void RightsChanged() override;
    void UpdateCaption() override;
    void closeEvent(QCloseEvent *event) override;

private:
    void BuildMenus();
    void ReLogin();

    QList<QAction *> FUserCommands;
    TIdleLock FIdle;
    QTimer FPing;
    bool FLocked = false;
    bool FPaneTakenAway = false;
};

extern TModule<TFTesmarSubMain> FTesmarSubMain;
