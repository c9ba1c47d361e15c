#pragma once

#include "TIdleLock.h"
#include "framework/forms/TParentAppForm.h"
#include "shell/start/TModule.h"

class QToolButton;
class TNavigationPane;

/// The main window. It offers what AppCenter knows and the user may open, and keeps a window for each place once it has
/// been opened.
class TFTesmarSubMain : public TParentAppForm
{
    Q_OBJECT
public:
    TFTesmarSubMain();
    ~TFTesmarSubMain() override;

    void OpenSysId(int sysId);
    /// The start page: the first place that the user may open.
    void GoHome();
    /// Until somebody proves that he may work here.
    void Lock();
    bool MaySwitchSidePanel() const override;

    bool Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    TFormMerge *FindChildForSysId(int sysId) override;
    QWidget *DockFor(int sysId) override;
    void ChildSwitched() override;
    void RightsChanged() override;
    void UpdateCaption() override;
    void closeEvent(QCloseEvent *event) override;

private:
    void BuildMenus();
    void BuildAreaMenus();
    void BuildCorners();
    void BuildPage();
    void FillAreaMenus();
    void ShowUser();
    void ReLogin();
    void CloseForbidden();
    void CloseWindow(int sysId);

    TNavigationPane *FLMP;
    QLabel *FPage;
    QToolButton *FUser;
    QList<QMenu *> FAreaMenus;
    QHash<int, QPointer<TFormMerge>> FWindows;
    TIdleLock FIdle;
    QTimer FPing;
    bool FLocked = false;
    bool FPaneTakenAway = false;
};

extern TModule<TFTesmarSubMain> FTesmarSubMain;
