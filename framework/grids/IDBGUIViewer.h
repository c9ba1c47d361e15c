#pragma once

#include <QPointer>
#include <QString>

#include "platform/data/TDataSet.h"

class QAction;
class QWidget;

/// What a user can ask of whatever shows him rows. Stored by name: the order stays as it is.
enum TDBGUIType {
    gtEditSelectAll,
    gtEditCopy,
    gtEditCut,
    gtEditPaste,
    gtRefreshF5,
    gtRefreshAll,
    gtExport,
    gtFilter,
    gtSortAZ,
    gtSortZA,
    gtCheck,
    gtUnCheck,
    gtCheckAll,
    gtUnCheckAll,
    gtPushPin,
    gtRepushPin,
    gtEditorProperties,
    gtEditorSort,
    gtEditorColumns,
    gtEditorDostosuj,
    gtShowPulpit,
    gtShowSummaryArea,
    gtShowFilters
};

/// What is being looked for in a list, kept with the list between two searches.
struct TDataSetFindRec
{
    QString FindText;
    QString Bookmark; // of the last hit
    TLocateOptions Options = loCaseInsensitive | loPartialKey;
    bool Forward = true;
    QPointer<TField> Field; // that held it; null when the last search found nothing
};

/// A list, tree or editor as the standard actions see it: they look for one under the focus (dynamic_cast of the
/// widget and its parents), ask it what it can do and have it done.
class IDBGUIViewer
{
public:
    virtual ~IDBGUIViewer() = default;

    virtual void SelectAll() = 0;
    virtual void CopyToClipboard() = 0;
    virtual void PasteFromClipboard() = 0;
    virtual int GetSelectedCount() const = 0;

    /// Whether it can do such a thing at all.
    virtual bool IsGUIEnabled(TDBGUIType type) const = 0;
    /// Sets whether the action can be used now, is checked and visible; or does it.
    virtual void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) = 0;
    virtual void ExecuteGUI(TDBGUIType type) = 0;

    /// There is at least one row.
    virtual bool HasData() const = 0;
    virtual bool IsFocused() const = 0;
    virtual QWidget *GetControl() = 0;
    virtual TDataSet *GetDataSet() const = 0;
    virtual TDataSetFindRec GetFindRec() const = 0;
    virtual void SetFindRec(const TDataSetFindRec &find) = 0;
};
