#pragma once

#include <QMainWindow>

#include <bitset>

#include "TActionCore.h"

class QEventLoop;

/// What can be asked of any window. Each has its command, shown only in windows that know what to do: see
/// TGUIPresentAction.
enum TGUIPresentType {
    vptPanelLeft,
    vptPanelBottom,
    vptPulpit,
    vptStatusBar,
    vprNew,
    vptEdit,
    vptDelete,
    vptCopy,
    vptLoad,
    vptSave,
    vptSaveAs,
    vptPrint,
    vptPreview,
    vptSendMail,
    vptSummary,
    vptOptions,
    vptTools,
    vptUndo,
    vptNone
};

/// What somebody has dragged onto a window from another program: files, or else a text.
struct TDropped
{
    QStringList Files; // with their folders
    QString Text;
};

/// Base of every window of the program but small dialogs: lists, desks, editors, main windows.
///
/// A window stands for a place of the program. The place's number, its SysId, gives it its caption and icon, and with
/// the window's name the key under which its size is kept.
class TPersistForm : public QMainWindow
{
    Q_OBJECT
public:
    explicit TPersistForm(const QString &name);
    ~TPersistForm() override;

    int GetSysId() const { return FSysId; }
    /// A negative number is ignored.
    void SetSysId(int sysId);
    /// Stands behind the place's name: "Kontrahenci - 2024".
    void SetCaptionSuffix(const QString &text);

    /// The user's settings of this window are kept under it.
    const QString &GetStoredId() const { return FStoredId; }
    virtual void SetStoredId(const QString &id) { FStoredId = id; }

    // Operations. Enabled ones are shown too; one that is disabled later stays in sight, greyed.
    void EnablePresent(TGUIPresentType type, bool enabled = true);
    /// The window said that it does not do this, whoever else could.
    bool IsSwitchedOff(TGUIPresentType type) const { return FSwitchedOff[type]; }
    void ShowPresent(TGUIPresentType type, bool visible);
    virtual bool GetPresentEnabled(TGUIPresentType type) const { return FEnabled[type]; }
    virtual bool GetPresentVisible(TGUIPresentType type) const { return FVisible[type]; }
    /// Nothing happens unless it is visible and enabled.
    virtual void ExecutePresent(TGUIPresentType type);

    /// Something was typed here that is not in the database yet.
    virtual bool HasChanges() const { return false; }

    /// "REFRESH" has it show what has changed elsewhere.
    virtual void Notify(const QString &text);

    /// Shows it above all other windows until it is closed; returns how it was left. A second call while it is shown
    /// changes nothing.
    virtual int ShowModal();
    bool IsModal() const { return FLoop; }
    void CloseWith(int modalResult);

    /// A command of this window, in the menu or tool bar given.
    TActionCore *AddAction(const TCommand &command, QWidget *place = nullptr);
    /// The menu of that caption in the window's menu bar; a new one stands last.
    QMenu *Menu(const QString &caption);

protected:
    virtual void RefreshView() {}
    virtual void DoNew() {}
    virtual void DoEdit() {}
    virtual void DoDelete() {}
    // 1 prints, 2 shows the preview, 4 mails.
    virtual void DoPrint() { DoPresent(1); }
    virtual void DoPreview() { DoPresent(2); }
    virtual void DoSendMail() { DoPresent(4); }
    virtual void DoPresent(int kind) { Q_UNUSED(kind); }

    /// Files and texts may be dropped anywhere in the window from now on; in a list the row under the mouse becomes the
    /// current one. The other program does not wait for what is done with them, so questions may be asked.
    void AcceptDrops(const std::function<void(const TDropped &dropped)> &handle);
    /// Something is being dragged over that point of the screen.
    virtual void DragOver(const QPoint &) {}
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

    /// Caption and icon of the place.
    virtual void UpdateCaption();

    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    const QString FName;
    int FSysId = -1;
    QString FCaptionSuffix, FStoredId;
    std::bitset<vptNone + 1> FEnabled, FVisible, FSwitchedOff;
    QEventLoop *FLoop = nullptr;
    int FModalResult = 0;
    std::function<void(const TDropped &)> FHandleDrop;
};
