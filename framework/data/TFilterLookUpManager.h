#pragma once

#include "TLocalFilterPersist.h"
#include "platform/data/TClientDataSet.h"

/// Leaves of a shell's list the rows whose field has the value chosen in a lookup box. For windows that bring one of
/// their own; lists have titles to choose from.
class TFilterLookUpManager : public TLocalFilterPersist
{
public:
    explicit TFilterLookUpManager(QObject *owner = nullptr);

    QString FilterFieldName;
    /// The lookup box edits the field "Key" of its only row.
    TDataSet &KeyDataSet() { return FKeyRow; }

    /// "ALL" when all rows are shown.
    QString Key() const;
    void SetKey(const QString &key);
    void Reset() { SetKey(QStringLiteral("ALL")); }

private:
    void KeyFieldChanged();

    TClientDataSet FKeyRow;
};
