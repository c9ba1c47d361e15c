#pragma once

#include <QString>

class QWidget;
class TDataSource;

/// Who he is, how he is reached and what he owes, in a window that stays in front and follows the current row of a
/// list; the owner closes it.
QWidget *ShowContractorInfoFollowing(const QString &keyField, TDataSource &list, QWidget *owner);
