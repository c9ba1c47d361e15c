#pragma once

class TDataSet;

/// The user types the VAT table of a document in the server's buffer, as on the supplier's paper. True when it is
/// another one now: the header has to be read again.
bool EditNgEVatTable(TDataSet &header);
