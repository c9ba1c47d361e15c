#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TLookupSql.h"

// The table zlec: the orders on which costs are booked and, with Rodzaj 1, the contracts. Each is also an event of the
// same key. The server makes that event when it is missing, and gives it the number and subject saved here.

namespace Lookups {

/// Contracts that are not deleted, found by parts of number and subject.
TLookupList Contracts();

} // namespace Lookups

/// A list of rows of zlec. Deleting one deletes its event.
class TShellZlecPersist : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

protected:
    explicit TShellZlecPersist(const QString &alias);
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// Orders and sub-orders. The open parameter is the view.
class TShellZlec : public TShellZlecPersist
{
    Q_OBJECT
public:
    enum TView { zvAll, zvActive };
    static inline const QStringList ViewNames{"Wszystkie ", "Aktywne"};

    TShellZlec();

protected:
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
};

class TShellKontrakty : public TShellZlecPersist
{
    Q_OBJECT
public:
    TShellKontrakty();
};

/// Refuses that of another contract or order.
void CheckOrderNumber(const QString &number, const QString &field = "nr_zlecenia", const QVariant &own = QString());

/// One row of zlec: by itself, or as a detail of its event's shell.
class TShellEZlecPersist : public TDBAppShellModify
{
    Q_OBJECT
public:
    /// The field that is the subject of its event.
    const QString SubjectField;

    /// Within a save: draws a number unless it has one, and refuses that of another order.
    void SettleNumber();
    /// By another contract or order.
    bool IsNumberTaken(const QString &number) const;

protected:
    TShellEZlecPersist(const QString &alias, const QString &subjectField);
    QVariant NewKeyValue() override;
    void CreateExtraFields() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;
};

/// Orders of this case are the accounts of work that belongs to no customer: upkeep, cleaning, idle hours.
inline constexpr char GeneralWorkCase[] = "{FF4736A9-94B5-492B-BF8E-6690A9D05FCE}";

class TShellEZlec : public TShellEZlecPersist
{
    Q_OBJECT
public:
    TShellEZlec();

    /// A sub-order has the contract of its order, and none of its own.
    bool IsSubOrder() const { return HasRecords() && FieldByName("PodRodzaj")->AsInteger() == 1; }

protected:
    void NewRecordHook() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    void CompleteAccounting();
    bool MovesItsEvent() const;
    void UpdatePurchaseCosts();
    void UpdateLabourCharges();
};

class TShellEKontrakty : public TShellEZlecPersist
{
    Q_OBJECT
public:
    TShellEKontrakty();

protected:
    void NewRecordHook() override;
};

/// "ABCD-E" of "ABCDEFGH"; a number of five characters or fewer gives none.
QString AnalyticAccountOf(const QString &number);
