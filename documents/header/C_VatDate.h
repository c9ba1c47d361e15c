#pragma once

class TDataSet;

/// The day on which a document counts for VAT follows its other dates, which have changed; for some kinds the user is
/// asked, if there is one. False when he wants to type it.
bool FollowWithVatDate(TDataSet &header, bool interactive);
