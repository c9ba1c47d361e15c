#pragma once

#include <QString>

class QWidget;
class TDataSource;

// What is known of a contractor, to look at: from lists, cards and documents.

/// Who he is, how he is reached and what he owes, in a window that stays in front and follows the current row of a
/// list; the owner closes it.
QWidget *ShowContractorInfoFollowing(const QString &keyField, TDataSource &list, QWidget *owner);
/// What he has bought, what was earned on it and how he pays.
bool ShowContractorSummary(const QString &guid);
/// What he owes against his limits, under that caption; false when the user does not go on.
bool ShowContractorSettlementWarning(const QString &guid, const QString &caption);
