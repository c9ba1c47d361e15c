#pragma once

#include "masterdata/kinds/C_DocKinds.h"

struct TNgTransact;

// The questions before a new document: its kind and type, currency, warehouses, cash desk or bank account. They begin
// with what the record holds, and ask only what the kind needs and the user has a choice of. He is offered the kinds
// that he may issue. Both answer the kind chosen, or -1 and leave the record as it was.

/// Without kinds he chooses a group first, and then among its kinds. Some of those may be left out.
int ExecuteRodzajOperacjiDlg(TNgTransact &start, const TDocGroups &groups, const QSet<int> &kinds = {},
                             const QSet<int> &leftOut = {});
/// Asks for the kind alone, and for the currency of one that has always to be asked for it.
int ExecuteChooseKindDlg(TNgTransact &start, const QSet<int> &kinds);
