#pragma once

#include "TPersistForm.h"
#include "framework/grids/IDBGUIViewer.h"

// The commands that windows share. No window wires its own "copy" or "find": it puts these into its menus and bars,
// and each finds by itself whom to ask. What concerns rows and texts goes to the edit field, list or tree that has the
// focus, else to the window's main list; what concerns the window, to the window.

/// A window with one list that stands for the whole of it.
class IMainViewer
{
public:
    virtual ~IMainViewer() = default;
    virtual IDBGUIViewer *MainViewer() = 0;
};

/// The window's command for that; the same one each time, so that one key has one action.
QAction *StandardAction(QWidget *window, TDBGUIType type);
QAction *StandardAction(TPersistForm *window, TGUIPresentType type);
/// "&Znajdź... " and "Znajdź następny ...": a text in any field of the rows, or in what is being written.
QAction *FindAction(QWidget *window);
QAction *FindNextAction(QWidget *window);

/// The list, tree or editor that such a command would go to now; null when nobody can do it.
IDBGUIViewer *FindViewer(QWidget *window, TDBGUIType type);
