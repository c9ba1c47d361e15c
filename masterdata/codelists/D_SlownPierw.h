#pragma once

#include "platform/forms/Form.h"
#include "shell/start/TModule.h"

class TFilterConteners;

/// What category columns sort; the numbers stand in the database.
enum TCatColType { cctContractors = 0, cctGoods = 1, cctAccounts = 4, cctEntries = 6 };

/// Lists of values that people have named themselves: dictionaries, and the category columns of records. A record has
/// five of these; each holds the number of a value, and no company uses them all.
class TDSlownPierw : public QObject
{
    Q_OBJECT
public:
    // Category columns, counted from 0
    /// What the company calls one; empty when it does not use it.
    QString GetCatColName(int type, int column);
    /// To choose from: the values that hold in this accounting year.
    TLookupList CatColValues(int type, int column);
    /// The filters "katcol0" to "katcol4" are called as those columns, or hidden; a second type of records stands in
    /// those from "katcol5" on.
    void ApplyCatColCaptions(TFilterConteners &filters, int type, int firstFilter = 0);

    /// Somebody has changed names or values: everybody hears of it.
    void NotifyChanged();
};

extern TModule<TDSlownPierw> DSlownPierw;
