#pragma once

#include "AppCenter.h"
#include "framework/data/TClientDataSetBrowseShell.h"

class TEData;
class TFDBChild;

using TShellPtr = std::shared_ptr<TClientDataSetBrowseShell>;

/// How a window and the shell that it shows are made. The window gets the shell in its constructor, if it wants it.
template <class TBase>
struct TWindowOverShell
{
    std::function<TShellPtr()> NewShell;
    std::function<TBase *(TClientDataSetBrowseShell &shell)> NewWindow;

    explicit operator bool() const { return bool(NewShell); }

    template <class TWindow, class TNewShell>
    static TWindowOverShell Of(TNewShell newShell)
    {
        using TShell = typename decltype(newShell())::element_type;
        return {newShell, []([[maybe_unused]] TClientDataSetBrowseShell &shell) -> TBase * {
                    if constexpr (std::is_constructible_v<TWindow, TShell &>)
                        return new TWindow(static_cast<TShell &>(shell));
                    else
                        return new TWindow;
                }};
    }
};

/// The main list and every chooser have a new shell, made with these arguments.
template <class TWindow, class TShell, class... A>
TWindowOverShell<TFDBChild> ListOf(const A &...arguments)
{
    return TWindowOverShell<TFDBChild>::Of<TWindow>([=] { return std::make_shared<TShell>(arguments...); });
}

/// So has every open card.
template <class TEditor, class TShell, class... A>
TWindowOverShell<TEData> CardOf(const A &...arguments)
{
    return TWindowOverShell<TEData>::Of<TEditor>([=] { return std::make_shared<TShell>(arguments...); });
}

/// For a shell that there is only one of: the function enters it through a TSingleEntry, so a second card is refused.
template <class TEditor, class TEnter>
TWindowOverShell<TEData> SingleCardOf(TEnter enter)
{
    return TWindowOverShell<TEData>::Of<TEditor>(enter);
}

/// What there is to say of a place. Its entry in menus and panes follows from that: it opens the list, or the card of a
/// place that has none.
struct TPlace
{
    int SysId;
    QString Caption;
    QString Icon; // its name in the theme
    /// Guards the entry, the lists and the cards. It is the right of their shells too, unless these name their own.
    TPlaceRight Right;
    TAppMenu Menu = amNone;
    int Turn = LastTurn;
    QString Group;       // a menu within that menu
    bool InPane = false; // among the few that stand in the navigation pane

    TWindowOverShell<TFDBChild> List;
    TWindowOverShell<TEData> Card;
    /// For good, through the card's shell. A list whose records are only marked as deleted needs no such leave.
    bool CanDelete = false;

    /// What people call the record whose key stands for "?": a SELECT for each kind of name.
    QStringList Names;
    /// Columns of the list in which typed text is looked for, with ";" between.
    QString SearchFields;
    /// The column of the list by which others know a record, if that is not its key.
    QString ChoiceColumn;
};
