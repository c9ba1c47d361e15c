#pragma once

#include <QString>

class TClientDataSet;
class TDataSet;

/// "Kreator ...": the goods, how much of them is needed, and the deliveries that are to cover it. Each delivery gives a
/// position; the first one is the current position when that has goods. False when the user gave up.
bool ShowDeliveriesWizard(const TDataSet &header, TClientDataSet &positions, const QString &searchText = {});
