#pragma once

#include "TEditVariants.h"
#include "TFilterItem.h"

#include "framework/props/TStoredComponent.h"

/// The filters of a list, kept in each user's profile.
class TFilterConteners : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(TCollection *Filters READ GetFilters)
    Q_PROPERTY(TCollection *ExtraValues READ GetExtraValues)
    Q_PROPERTY(int EditorPagePosition MEMBER EditorPagePosition)
    Q_PROPERTY(QString Arrangement MEMBER Arrangement)
public:
    Q_INVOKABLE explicit TFilterConteners(QObject *owner = nullptr);
    /// Kept under that name, with what the user sets in the filter editor.
    explicit TFilterConteners(const QString &idStored, QObject *owner = nullptr);

    TFilterCollection Filters;
    /// Values that a wizard asks for besides.
    TEditVariants ExtraValues;

    /// How the list was arranged when they were kept: a view with a name is both. The list's own text.
    QString Arrangement;

    /// The condition of the active filters; empty without any.
    TSqlText GetSQLWhere() const { return Filters.BuildWhere(oaAND); }

    /// What the user sets in the editor is there again next time.
    bool SaveProfileAfterDlg = false;

    // For the editor
    /// The number of the place that the list belongs to, or a title when it belongs to none.
    int CoreID = -1;
    QString Title;
    int EditorPagePosition = 0;
    /// The condition it shows first.
    QString LastFieldName;
    bool HideProfileActions = false;
    /// The editor shows the parameters of a saved query, and nothing else.
    bool ParamsOnly = false;

    /// Profiles are saved by name; what was set last is saved by the list.
    bool GetSupportLastUsed() const override { return false; }

Q_SIGNALS:
    /// The user is about to set the filters.
    void BeforeEditor();

protected:
    void TextToProps(const QString &text) override;

private:
    TCollection *GetFilters() { return &Filters; }
    TCollection *GetExtraValues() { return &ExtraValues; }
};

/// The window in which the user sets the filters of a list.
class IFiltersEditor
{
public:
    virtual ~IFiltersEditor() = default;
    /// False when he changed his mind.
    virtual bool Edit(TFilterConteners &filters) = 0;
};

/// Null while the program has none.
extern IFiltersEditor *FiltersEditor;
