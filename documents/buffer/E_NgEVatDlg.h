#pragma once

class TDataSet;

/// The document's table of VAT in a window of its own.
void EditNgEVatTable(TDataSet &header);
