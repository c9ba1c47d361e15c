#include "TFilterConteners.h"

IFiltersEditor *FiltersEditor = nullptr;

static constexpr int FilterProfiles = 200;

TFilterConteners::TFilterConteners(QObject *owner) : TStoredComponent(owner)
{
    Stored_Type = FilterProfiles;
    // The editor goes on with filters that the program has made anew.
    connect(this, &TStoredComponent::AfterRestoreInitialProps, this, &TFilterConteners::BeforeEditor);
}

TFilterConteners::TFilterConteners(const QString &idStored, QObject *owner) : TFilterConteners(owner)
{
    setObjectName(idStored);
    Stored_IdStored = idStored;
    SaveProfileAfterDlg = true;
}

/// Values and switches come from the text, everything else from the program.
void TFilterConteners::TextToProps(const QString &text)
{
    TFilterConteners stored;
    stored.setObjectName(objectName());
    stored.TStoredComponent::TextToProps(text);
    Filters.TakeState(stored.Filters);
    for (const auto &value : stored.ExtraValues) {
        if (TEditVarItem *const own = ExtraValues.FindValue(value->VarId(), value->PageName()))
            own->Value = value->Value;
    }
    EditorPagePosition = stored.EditorPagePosition;
    Arrangement = stored.Arrangement;
}
