#pragma once

#include <functional>

#include "AppCenter.h"

class QMenu;

/// What an area offers in a menu of the main windows beside its places; with amNone below the button "Nowe
/// zdarzenie..." that stands above all lists. It registers itself, and is asked anew whenever the user's rights have
/// changed.
///
///     static const TAreaCommands NewEvents(amCRM, FillNewEventMenu);
struct TAreaCommands
{
    TAreaCommands(TAppMenu menu, std::function<void(QMenu &menu)> fill);
    TAreaCommands(const TAreaCommands &) = delete;
    TAreaCommands &operator=(const TAreaCommands &) = delete;

    static const QList<const TAreaCommands *> &All();

    const TAppMenu Menu;
    const std::function<void(QMenu &menu)> Fill;
};
