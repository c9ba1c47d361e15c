#include "StandardActions.h"

#include "TEditTarget.h"

namespace {

struct TViewerCommand
{
    TDBGUIType Type;
    const char *Caption, *Key, *Icon;
    bool Checkable = false;
};

constexpr TViewerCommand ViewerCommands[] = {
    {gtEditSelectAll, "&Zaznacz wszystko", "Ctrl+A", "edit-select-all"},
    {gtEditCopy, "&Kopiuj", "Ctrl+C", "edit-copy"},
    {gtEditCut, "Wy&tnij", "Ctrl+X", "edit-cut"},
    {gtEditPaste, "Wkl&ej", "Ctrl+V", "edit-paste"},
    {gtRefreshF5, "Odśwież", "F5", "view-refresh"},
    {gtRefreshAll, "Odśwież wszystko", "Shift+F5", ""},
    {gtExport, "&Eksportuj dane jako...", "", "document-export"},
    {gtFilter, "Filtruj", "", "view-filter", true},
    {gtSortAZ, "Ustaw rosnąco...", "", "view-sort-ascending", true},
    {gtSortZA, "Ustaw malejąco...", "", "view-sort-descending", true},
    {gtCheck, "Zaznacz", "Ctrl+T", "checkbox"},
    {gtUnCheck, "Odznacz", "Ctrl+U", ""},
    {gtCheckAll, "Zaznacz wszystkie", "Ctrl+Shift+T", ""},
    {gtUnCheckAll, "Odznacz wszystkie", "Ctrl+Shift+U", ""},
    {gtEditorProperties, "&Właściwości", "Ctrl+Shift+V", "document-properties", true},
    {gtEditorSort, "Sortowanie", "Ctrl+F5", "view-sort"},
    {gtEditorColumns, "Wygląd - kolumny widoczne...", "Ctrl+F6", "view-list-details"},
    {gtEditorDostosuj, "Dostosuj", "", "configure"},
    {gtShowPulpit, "Pokaż pulpit ...", "", "settings-configure", true},
    {gtShowSummaryArea, "Pokaż sumy", "", "black_sum"},
    {gtShowFilters, "Pokaż filtr", "Ctrl+Shift+L", "dialog-filters", true},
};

struct TWindowCommand
{
    TGUIPresentType Type;
    const char *Caption, *Key, *Icon;
};

constexpr TWindowCommand WindowCommands[] = {
    {vptPanelLeft, "Pokaż lewy panel", "", "view-sidetree"},
    {vptPanelBottom, "Pokaż dolny panel", "", "view-split-top-bottom"},
    {vprNew, "Nowa pozycja...", "Ctrl+N", "document-new"},
    {vptEdit, "Edytuj", "Ctrl+E", "document-edit"},
    {vptDelete, "Usuń", "Ctrl+D", "edit-delete"},
    {vptCopy, "Utwórz kopię", "", "edit-copy"},
    {vptLoad, "Otwórz", "", "document-open"},
    {vptSave, "Zachowaj", "Ctrl+F9", "document-save"},
    {vptSaveAs, "Zachowaj jako...", "", "document-save-as"},
    {vptPrint, "Drukuj...", "Ctrl+P", "document-print"},
    {vptPreview, "Podgląd wydruku", "", "document-print-preview"},
    {vptSendMail, "Wyślij pocztą e-mail", "", "mail-send"},
    {vptSummary, "Podsumowanie", "", "black_sum"},
    {vptOptions, "Opcje", "", "configure"},
    {vptTools, "Narzędzia i ustawienia", "", "settings-configure"},
    {vptUndo, "Cofnij", "", "edit-undo"},
};

template <class TCommandRow, std::size_t Count, class TType>
const TCommandRow &RowOf(const TCommandRow (&rows)[Count], TType type)
{
    const TCommandRow *const row =
        std::find_if(rows, rows + Count, [type](const TCommandRow &one) { return one.Type == type; });
    Q_ASSERT(row != rows + Count);
    return *row;
}

template <class TCommandRow>
TCommand CommandOf(const TCommandRow &row)
{
    return {.Caption = QString::fromUtf8(row.Caption),
            .Key = QString::fromLatin1(row.Key),
            .Icon = QString::fromLatin1(row.Icon)};
}

/// Goes to the focused view.
class TDBGUIViewerAction : public TActionCore
{
public:
    using TType = TDBGUIType;

    TDBGUIViewerAction(QWidget *window, TDBGUIType type)
        : TActionCore(window, CommandOf(RowOf(ViewerCommands, type))), Type(type), FWindow(window)
    {
        setCheckable(RowOf(ViewerCommands, type).Checkable);
        connect(this, &QAction::triggered, this, &TDBGUIViewerAction::Execute);
    }

    const TDBGUIType Type;

protected:
    void Update() override
    {
        // A view says only what it cares about: it does so to a fresh action, and what is seen changes once at most.
        QAction state;
        state.setCheckable(isCheckable());
        if (const TEditTarget edit = Edit())
            state.setEnabled(edit.Can(Type));
        else if (IDBGUIViewer *const viewer = FindViewer(FWindow, Type))
            viewer->UpdateGUIAction(&state, Type, false);
        else
            state.setEnabled(false);
        setVisible(state.isVisible());
        setEnabled(state.isEnabled());
        setChecked(state.isChecked());
    }

private:
    TEditTarget Edit() const { return Type <= gtEditPaste ? TEditTarget::Focused(FWindow) : TEditTarget(); }

    void Execute()
    {
        if (const TEditTarget edit = Edit())
            edit.Do(Type);
        else if (IDBGUIViewer *const viewer = FindViewer(FWindow, Type))
            viewer->UpdateGUIAction(this, Type, true);
        Refresh();
    }

    QWidget *const FWindow;
};

/// Goes to the window.
class TGUIPresentAction : public TActionCore
{
public:
    using TType = TGUIPresentType;

    TGUIPresentAction(TPersistForm *window, TGUIPresentType type)
        : TActionCore(window, CommandOf(RowOf(WindowCommands, type))), Type(type), FWindow(window)
    {
        connect(this, &QAction::triggered, window, [window, type] { window->ExecutePresent(type); });
    }

    const TGUIPresentType Type;

protected:
    void Update() override
    {
        setVisible(FWindow->GetPresentVisible(Type));
        setEnabled(FWindow->GetPresentEnabled(Type));
    }

private:
    TPersistForm *const FWindow;
};

template <class TAction, class TWindow>
QAction *OneOf(TWindow *window, typename TAction::TType type)
{
    for (QAction *const action : window->actions())
        if (auto *const found = dynamic_cast<TAction *>(action); found && found->Type == type)
            return found;
    return new TAction(window, type);
}

} // namespace

QAction *StandardAction(QWidget *window, TDBGUIType type)
{
    return OneOf<TDBGUIViewerAction>(window, type);
}

QAction *StandardAction(TPersistForm *window, TGUIPresentType type)
{
    return OneOf<TGUIPresentAction>(window, type);
}

IDBGUIViewer *FindViewer(QWidget *window, TDBGUIType type)
{
    const auto able = [type](IDBGUIViewer *viewer) { return viewer && viewer->IsGUIEnabled(type); };
    for (QWidget *widget = FocusBehindMenus(); widget && window->isAncestorOf(widget); widget = widget->parentWidget())
        if (auto *const viewer = dynamic_cast<IDBGUIViewer *>(widget); able(viewer))
            return viewer;
    auto *const main = dynamic_cast<IMainViewer *>(window);
    IDBGUIViewer *const viewer = main ? main->MainViewer() : nullptr;
    return able(viewer) ? viewer : nullptr;
}
