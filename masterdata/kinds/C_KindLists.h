#pragma once

#include "C_DocKinds.h"

class QTreeWidget;

// The lists in which the kind of a new document is chosen. An item holds its group or kind as Qt::UserRole of column 0.

void FillGroupList(QTreeWidget &list, const TDocGroups &groups);
/// Names and symbols of the kinds in use. The selection stays in its line if there is one, else it goes to the first.
void FillKindListOfSet(QTreeWidget &list, const QSet<int> &kinds);
/// The first item when the kind is not there.
void SelectKindItem(QTreeWidget &list, int kind);
