#pragma once

#include "masterdata/kinds/C_DocKinds.h"

// What follows from the kind of a document.

bool HasPositions(const TDocKindRec &kind);
/// A document of the kind may name a contractor; the second says that the clerk is asked for him.
bool HasContractor(const TDocKindRec &kind);
bool NeedsContractor(const TDocKindRec &kind);
bool HasCurrency(const TDocKindRec &kind);
bool IsTradeOrWarehouse(const TDocKindRec &kind);
/// A purchase of goods or of anything else.
bool IsPurchase(const TDocKindRec &kind);
bool IsExportKind(int kind);
/// A delivery note, a customer's order or an offer: it counts as the document that "rodzaj2" says it will become.
bool BecomesFinancial(const TDocKindRec &kind);

/// Which way goods go, or will go when an order is realised. The numbers stand in "MagTyp".
enum TMagTyp { mtReceipt, mtTransfer, mtIssue, mtNone };
TMagTyp StockDirectionOfKind(const TDocKindRec &kind);

/// Whether new ones are provisional, as the company has it.
int DefaultTemporaryOfKind(int kind);
/// The right that says what a user may do with documents of the group.
QString RightKeyOfGroup(int group);
/// The column that gets the number drawn at the first save.
QString NumberFieldNameOfKind(int kind);
/// "Nabywca", "Dostawca"; empty when there is no contractor.
QString ContractorRole(const TDocKindRec &kind);
