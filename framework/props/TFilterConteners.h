#pragma once

#include "TStoredComponent.h"

#include "platform/data/TSqlText.h"

/// The filters of a list, as its shell asks for them.
class TFilterConteners : public TStoredComponent
{
    Q_OBJECT
public:
    using TStoredComponent::TStoredComponent;

    /// The condition of the active filters; empty without any.
    virtual TSqlText GetSQLWhere() = 0;
    /// What the active filters say, a line each.
    virtual QString GetInfoText() = 0;
    virtual bool AnyActiveOrEmpty() const = 0;
    /// How many the user can set: all but the parameters of saved queries.
    virtual int CountNonParam() const = 0;

    /// What the user sets in the filter editor is there again next time.
    bool SaveProfileAfterDlg = false;
};

/// The window in which the user sets the filters of a list.
class IFiltersEditor
{
public:
    virtual ~IFiltersEditor() = default;
    /// False when he changed his mind.
    virtual bool Edit(TFilterConteners &filters) = 0;
};

extern IFiltersEditor *FiltersEditor;
