#pragma once

class QString;

/// With a clerk: products of a plan that another warehouse has received are sent to the one that the plan makes them
/// for, all on one transfer. True when it was saved.
bool TransferPlannedProducts(const QString &plan);
