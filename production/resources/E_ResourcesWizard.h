#pragma once

#include <QString>

/// Has the user choose a record, or make one, that becomes a resource. Its key; empty when he gave up.
QString ExecuteResourcesWizard();
