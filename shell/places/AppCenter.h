#pragma once

#include <functional>

#include "TPlaceRight.h"
#include "framework/forms/IAppTree.h"

class TFormMerge;

/// The menus in which entries of the program stand.
enum TAppMenu {
    amNone, // opened from elsewhere
    amCRM,
    amEwidencja,
    amProdukcja,
    amSlowniki,
    amNarzedzia
};

/// Menus follow the business: an entry names its turn there, and each ten begins a section. Those that name none come
/// last, by their numbers.
inline constexpr int LastTurn = 99;

/// An entry of the program: something people open by its number, from a menu, the navigation pane or the history.
struct TAppNode
{
    int SysId;
    QString Caption;
    QString Icon; // its name in the theme
    TPlaceRight Right;
    TAppMenu Menu = amNone;
    int Turn = LastTurn;
    bool InPane = false; // among the few that stand in the navigation pane
    /// Makes the window that lives inside the main window. It is kept until the program ends or the user may not see it
    /// any more.
    std::function<TFormMerge *()> NewWindow;
    /// For entries without such a window.
    std::function<void()> Execute;
    QString Group; // a menu within its menu, for areas with many entries
};

/// Everything the program can open. A place adds its own entry, others are added beside the places of their area; menus
/// and panes show what is there and what the user may see.
///
///     AppCenter->Add({.SysId = siLogSys,
///                     .Caption = "LOG systemowy",
///                     .Icon = "view-history",
///                     .Right = Administrators,
///                     .Menu = amNarzedzia,
///                     .NewWindow = NewWindow<TFLog>});
class TAppCenter : public IAppTree
{
public:
    /// In place of an earlier one with the same number.
    void Add(const TAppNode &node);
    void Remove(int sysId);
    /// Menu by menu and group by group; dictionaries by their captions, the others as the business goes.
    const QList<TAppNode> &Nodes() const { return FNodes; }
    const TAppNode *Find(int sysId) const;

    QString GetCaption(int sysId) const override;
    QIcon GetIcon(int sysId) const override;
    /// Opens it, or tells the user that he may not. Raises when there is no such entry.
    void ExecuteSysId(int sysId) override;
    /// How entries are opened: the main window knows.
    std::function<void(int sysId)> Open;

private:
    QList<TAppNode> FNodes;
};

/// Never null.
extern TAppCenter *const AppCenter;

/// The entry is there, and the logged-in user may open it.
bool IsNodeVisible(int sysId);

template <class TWindow>
TFormMerge *NewWindow()
{
    return new TWindow;
}
