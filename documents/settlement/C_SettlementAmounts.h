#pragma once

#include <QDate>

#include <optional>

#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

// What a document makes somebody owe stands in its own header: group, side, amount in both currencies, and how much of
// it is settled. The server works that out for documents with positions (_Buffer_Settlement), the program for those
// that are only an amount. All take the current row of headers.

/// Fills them in. The row is edited where something changes, and not posted.
void CalcSettlementFields(TDataSet &header);
/// Works out the amounts of the opening balances and the columns of cash and bank lists.
void CalcCashBankAmounts(TDataSet &header);

/// A correction that raises the amount is an ordinary debt, and a negative invoice a correction.
TSettlementKind SettlementGroup(const TDataSet &header);
/// True for Wn, false for Ma.
bool SettlementWnSide(const TDataSet &header);

/// In the currency in which it is settled.
TDecimal SettlementAmountCur(const TDataSet &header);
/// What is still open: above 0 on the side Wn.
TDecimal SettlementRemainder(const TDataSet &header);

// For the days after "from", up to and with "to".
TDecimal StatutoryInterest(const TDecimal &amount, QDate to, QDate from);
