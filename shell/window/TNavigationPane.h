#pragma once

#include <QFrame>
#include <QTimer>

#include <memory>

class QListWidget;
class QToolButton;
class TUpodobania;
struct TAppNode;

/// The pane on the left of the main window: the places people go to all day. While nobody uses it, it can make itself
/// small: only the pictures are left.
class TNavigationPane : public QFrame
{
    Q_OBJECT
public:
    /// The numbers of the places it shows, and what they are called there.
    TNavigationPane(std::function<QList<int>()> places, std::function<QString(const TAppNode &node)> captionOf);
    ~TNavigationPane() override;

    /// The entries that the user may open.
    void Reload();
    void SetCurrent(int sysId);
    /// Below the entries there is room for the panel of a place that is among them; null for any other.
    QWidget *DockFor(int sysId) const;

    /// As the user likes it; for another user, once more.
    void LoadPreferences();
    bool GetUseTimerLP() const { return FUseTimer; }
    void SetUseTimerLP(bool hide);
    /// Whether the pane grows as soon as the mouse rests on it, not after a click.
    bool GetActivateOnMouseMoveLP() const { return FOnMouseMove; }
    void SetActivateOnMouseMoveLP(bool onMouseMove);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void SetSmall(bool small);
    bool IsInUse() const;
    void FollowFont();
    void StorePreference(const QString &name, bool value);

    const std::function<QList<int>()> FOffered;
    const std::function<QString(const TAppNode &node)> FCaptionOf;
    QListWidget *FPlaces;
    QWidget *FDock;
    QToolButton *FPin;
    QTimer FTimer, FRest;
    QPoint FMouse;
    int FPresses = 0; // of keys and the mouse, till then
    std::unique_ptr<TUpodobania> FPreferences;
    bool FSmall = false, FUseTimer = true, FOnMouseMove = true;
};
