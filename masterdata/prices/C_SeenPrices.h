#pragma once

#include "C_SeenCosts.h"
#include "masterdata/kinds/C_DocKinds.h"

/// Who may not is shown the amounts only of documents for customers, unless it is his job to type them.
bool SeesPricesOf(const TDocKindRec &kind);
/// Whatever shows the values of such a document, its log and viewers too, keeps the amounts from him.
void ProtectAmounts(const TDataSet &document, const TDocKindRec &kind);
/// Protects the prices of a document's positions, whose quantities everybody sees.
void ProtectPrices(const TDataSet &positions, const TDocKindRec &kind);
/// An amount as the user may see it, in SQL, by the alias of what has the document's kind.
TSqlText SeenAmount(const TSqlText &amount, const QString &document, const char *otherwise = "NULL");
/// The groups whose totals he may see, where a list is about totals and nothing else.
TDocGroups GroupsWithSeenTotals(TDocGroups groups);
