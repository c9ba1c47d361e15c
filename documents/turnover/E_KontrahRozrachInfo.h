#pragma once

#include <QString>

/// What he has bought, what was earned on it and how he pays.
bool ShowContractorSummary(const QString &guid);
/// What he owes against his limits, under that caption; false when the user does not go on.
bool ShowContractorSettlementWarning(const QString &guid, const QString &caption);
