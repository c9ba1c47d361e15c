#pragma once

#include <QSet>

class TDataSet;

/// These fields (in small letters) have changed. The day on which the document counts for VAT follows one of its other
/// dates; for some kinds the user is asked, if there is one. False when he wants to type it.
bool FollowWithVatDate(TDataSet &header, const QSet<QString> &changed, bool interactive);
