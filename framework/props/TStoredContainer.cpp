#include "TStoredContainer.h"

#include "ObjectText.h"

void TStoredContainer::StoreComponent(const TPublished &component)
{
    FText = WithoutObject(FText, component) + ComponentToText(component);
}

void TStoredContainer::RestoreComponent(const TPublished &component, const QString &name)
{
    try {
        LoadComponentFromObjectText(component, FText, name);
    } catch (const EPropsError &error) {
        ReportDamagedProps(Stored_IdStored + ' ' + component.Name(), error.Message());
    }
}
