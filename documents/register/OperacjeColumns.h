#pragma once

#include "masterdata/registers/C_Register.h"

// The columns of the register of documents. Its SELECT knows the header as O.

/// The open amount of a settlement: positive what others owe the company, negative what it owes.
inline constexpr char OpenAmountSQL[] =
    "IF(O.rozrachunek = 1 AND O.Tymczasowa = 0, IF(O.CWN, O.CKwota, -O.CKwota) - O.CRozliczone, 0)";
TSqlText ProfitSQL();
/// A return that is typed is stored with the opposite sign of one that corrects: shown, both take something off.
TSqlText AsCorrected(const TSqlText &amount);

/// All that are hidden at first.
std::vector<TRareColumn> RareDocumentColumns();
