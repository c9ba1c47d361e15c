#pragma once

#include "masterdata/registers/C_Register.h"

// The columns of the register of documents. Its SELECT knows the header as O.

/// Of a settlement: positive what others owe the company, negative what it owes.
inline constexpr char OpenAmountSQL[] = "IF(O.rozrachunek = 1, IF(O.CWN, O.CKwota, -O.CKwota) - O.CRozliczone, 0)";
TSqlText ProfitSQL();

/// All that are hidden at first.
std::vector<TRareColumn> RareDocumentColumns();
