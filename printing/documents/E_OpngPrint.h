#pragma once

class TFRCollector;

// What the user decides before a printout goes to the printer. Both are false when he gave up; nothing has changed
// then.

/// A document, and the warehouse document that goes with it.
struct TPrintCopies
{
    int Document, Warehouse;
    bool PrintsDocument, PrintsWarehouse;
};
/// What is not to be printed has 0 copies afterwards.
bool EditPrintCopies(TPrintCopies &copies);

/// Which sections of a printout, and how many of each.
bool EditCollectorCopies(TFRCollector &collector);
