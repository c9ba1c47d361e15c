#pragma once

#include "C_NgKwota.h"

/// A document that stands in the settlements alone: something is owed or paid without an invoice or a cash desk.
class TINgPoCOMRozrachunki : public TINgPoCOMKwota
{
    Q_OBJECT
public:
    TINgPoCOMRozrachunki();

protected:
    bool CanApply() override;
};

/// What an entry of the bookkeeping makes in the settlements. "Repayments": the entries are payments.
int KindOfEntry(bool debit, const TDecimal &amount, bool repayments);

namespace TDRozrachunki {

/// An employee has paid this purchase from an advance: the company owes him now, and the supplier is paid. He is the
/// contractor given. The user is told why not; that is false.
bool SettleAdvance(const QString &invoice, const std::function<bool(QVariant &holder)> &choose);
/// Why the advance cannot be settled; empty when it can.
QString AdvanceRefusal(const TDataSet &invoice);

/// A document for every entry on a settlement account of that decree (its "GUID"), or of that operation ("idnoper").
/// Entries that have one already are left out; the progress window tells how it went.
void GenerateEntriesRO(const QString &key, bool byEntry, bool repayments);
/// The operation has entries on settlement accounts.
bool HasSettlementEntries(const QString &operation);

/// Brings it to nothing and marks it as deleted; false when there is no such document. One that is settled raises.
bool DeleteRO(const QString &document);
/// The purchase's advance has been settled. False when that was so before.
bool SetIsRO(const QString &document, bool value);

} // namespace TDRozrachunki
