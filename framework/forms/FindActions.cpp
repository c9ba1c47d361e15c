#include "StandardActions.h"

#include "TEOkCancelDlg.h"
#include "TEditTarget.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"

namespace {

/// What to look for, the same for all windows until somebody changes it. A list has its own.
struct TFindText
{
    QString Text;
    bool MatchCase = false, WholeWords = false, Forward = true;

    void TakeFrom(const TDataSetFindRec &find)
    {
        if (!find.FindText.isEmpty())
            Text = find.FindText;
        MatchCase = !(find.Options & loCaseInsensitive);
        WholeWords = !(find.Options & loPartialKey);
        Forward = find.Forward;
    }
    void GiveTo(TDataSetFindRec &find) const
    {
        find.FindText = Text;
        find.Options = {};
        find.Options.setFlag(loCaseInsensitive, !MatchCase);
        find.Options.setFlag(loPartialKey, !WholeWords);
        find.Forward = Forward;
    }
};
TFindText LastFind;

bool Ask(TFindText &find)
{
    int direction = find.Forward ? 0 : 1;
    TEOkCancelDlg dialog(QStringLiteral("Znajdź"),
                         Form{Input(find.Text, "&Szukany tekst:").Width(40).Required(),
                              Input(find.MatchCase, "&Uwzględniaj wielkość liter"),
                              Input(find.WholeWords, "Tylko &całe wyrazy"),
                              Input(direction, "&Kierunek:").Choices({{0, "w dół"}, {1, "w górę"}})});
    if (!dialog.Execute())
        return false;
    find.Forward = direction == 0;
    return !find.Text.isEmpty();
}

std::vector<int> OrderSeen(IDBGUIViewer &viewer)
{
    const auto *const list = qobject_cast<TGridList *>(viewer.GetControl());
    return list ? list->Model()->Order() : std::vector<int>();
}

/// The next row that has the text in one of its fields. A new search looks at all rows, from the current one on; the
/// next hit is looked for up to the end, where it begins anew. Who finds nothing stays where he is.
bool FindIn(IDBGUIViewer &viewer, TDataSetFindRec &find, bool isNew)
{
    TDataSet *const dataSet = viewer.GetDataSet();
    const bool isHere = !find.Bookmark.isEmpty() && find.Bookmark == dataSet->Bookmark();
    find.Field = FindNextRecord(dataSet, find.FindText, find.Options, find.Forward, isHere, OrderSeen(viewer),
                                isNew || (isHere && !find.Field));
    find.Bookmark = dataSet->Bookmark();
    return find.Field;
}

void Find(QWidget *window, bool ask)
{
    // Whom it goes to is decided before the dialog takes the focus; nothing of it is kept afterwards.
    const TEditTarget edit = TEditTarget::Focused(window);
    IDBGUIViewer *const viewer = edit ? nullptr : FindViewer(window, gtEditSelectAll);
    if (!edit && (!viewer || !viewer->HasData()))
        return;
    TDataSetFindRec list;
    if (viewer) {
        list = viewer->GetFindRec();
        LastFind.TakeFrom(list);
    }
    if ((ask || LastFind.Text.isEmpty()) && !Ask(LastFind))
        return;

    bool found;
    if (viewer) {
        LastFind.GiveTo(list);
        found = FindIn(*viewer, list, ask);
        viewer->SetFindRec(list);
    } else {
        found = edit.Find(LastFind.Text, LastFind.MatchCase, LastFind.WholeWords, LastFind.Forward);
    }
    if (!found)
        DBScreenApp->ShowInfo(QStringLiteral("Nie znaleziono tekstu: \"%1\"").arg(LastFind.Text));
}

QAction *OneOf(QWidget *window, const char *name, const TCommand &command)
{
    if (auto *const found = window->findChild<QAction *>(QLatin1String(name), Qt::FindDirectChildrenOnly))
        return found;
    TCommand whole = command;
    whole.Enabled = [window] {
        const TEditTarget edit = TEditTarget::Focused(window);
        if (edit)
            return !edit.Text().isEmpty();
        const IDBGUIViewer *const viewer = FindViewer(window, gtEditSelectAll);
        return viewer && viewer->HasData();
    };
    auto *const action = new TActionCore(window, whole);
    action->setObjectName(QLatin1String(name));
    return action;
}

} // namespace

QAction *FindAction(QWidget *window)
{
    return OneOf(
        window, "XEditFind",
        {.Caption = "&Znajdź... ", .Key = "Ctrl+F", .Execute = [window] { Find(window, true); }, .Icon = "edit-find"});
}

QAction *FindNextAction(QWidget *window)
{
    return OneOf(window, "XEditFindNext",
                 {.Caption = "Znajdź następny ...",
                  .Key = "F3",
                  .Execute = [window] { Find(window, false); },
                  .Icon = "go-down-search"});
}
