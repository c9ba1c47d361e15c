#pragma once

#include "platform/data/TSqlText.h"

/// Where the resources of a kind have their records. These stay there, and are marked.
struct TResourceSource
{
    QString Kind; // its value in the dictionary of kinds
    const char *Table;
    int Place;
};
extern const QList<TResourceSource> ResourceSources;

/// Has the user choose a record, or make one, that becomes a resource. Its key; empty when he gave up.
QString ExecuteResourcesWizard();
