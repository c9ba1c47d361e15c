#pragma once

#include "masterdata/registers/C_Register.h"

// The columns of the register of documents. Its SELECT knows the header as O.

/// The number by which people know the document. A purchase has none until that of the supplier is typed.
/// Of a settlement: positive what others owe the company, negative what it owes.
inline constexpr char OpenAmountSQL[] = "IF(O.rozrachunek = 1, IF(O.CWN, O.CKwota, -O.CKwota) - O.CRozliczone, 0)";
TSqlText ProfitSQL();

/// All that are hidden at first.
std::vector<TRareColumn> RareDocumentColumns();
