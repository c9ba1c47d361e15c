#pragma once

#include "framework/forms/TPopupPresenterItems.h"

/// The pieces of which labels are offered, beside those of a document's positions.
enum TInstanceLabels {
    ilPlain = 0,
    ilGoodsOfInstance = 2,    // all of the goods that this piece is one of; it alone is ticked
    ilChangedOfDocument = -2, // whose barcode has changed
    ilChangedAtOnce = -3,     // the same without a question
    ilChangedAgain = -4,      // also those printed before, which stay as they are
    ilAllChanged = -5         // of the whole company, never printed yet; without a key
};

/// Labels with the barcodes of numbered pieces of goods: the user ticks which, and each is counted as printed. The key
/// is that of goods (byGoods), of one piece (single), or of a document. True when the labels went out.
bool PrintInstanceLabels(const QString &key, TPrintKind kind, bool byGoods = false, int mode = ilPlain,
                         bool single = false);
