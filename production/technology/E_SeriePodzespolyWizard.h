#pragma once

#include <QString>

enum TSeriesWizardMode {
    swSeries = -2,         // joins equal details of the object's sub-order
    swNewSubAssembly = -3, // below the drawing
    swElements = -4        // of the sub-assembly
};

/// The key of the object to show afterwards; empty when the user gave up.
QString ExecuteSeriePodzespolyWizard(TSeriesWizardMode mode, const QString &startGUID);
