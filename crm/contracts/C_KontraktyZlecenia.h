#pragma once

#include "crm/events/C_CommisionList.h"

// Contracts, the orders under them and the sub-orders that the workshop makes: events that have a row in zlec.

/// Events with their cost orders, for a tree over GUID and ParentGUID. Dates and progress are those that have climbed
/// up from below. The open parameter is the view.
class TShellKontraktyZleceniaPersist : public TShlComsPersist
{
    Q_OBJECT
public:
    /// "Wszystkie", "Aktywne", "Nieaktywne", "Zrealizowane".
    static const QList<TStatusViewDefinition> &Views();

protected:
    TShellKontraktyZleceniaPersist();
    TSqlText GetDefaultSQL() override;
    TSqlText StatusCondition(int view) const override;
};

/// All contracts, orders and sub-orders that the user sees.
class TShellKontraktyZlecenia : public TShellKontraktyZleceniaPersist
{
    Q_OBJECT
public:
    TShellKontraktyZlecenia();

    /// The topmost row above the current one among those that are shown.
    QString RootOfCurrent() const;
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetFirstKeysSQL(const QString &order) override;
};

/// One case: an event and those of every kind below it.
class TShellKontraktyZleceniaInfo : public TShellKontraktyZleceniaPersist
{
    Q_OBJECT
public:
    TShellKontraktyZleceniaInfo();

    const QString &CaseGUID() const { return FCaseGUID; }
    /// Reads it.
    void SetCaseGUID(const QString &root);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetPreOpenSQL() override { return {"CALL crm_PrepareCaseRecords(?)", FCaseGUID}; }
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    QString FCaseGUID;
};

/// What other areas choose from: "K" contracts, "Z" orders, "P" sub-orders, "KZ" contracts and orders.
class TShellKontraktyZleceniaChoice : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellKontraktyZleceniaChoice(const QString &kind);

    /// The live ones that the user sees, with GUID, NrWewn and Temat: also for lookups and filters.
    static TSqlText SQLOf(const QString &kind);

protected:
    TSqlText GetFirstKeysSQL(const QString &order) override;
};

/// Has the user choose one of that kind, beginning at the key given or else at the one that he chose last.
///
///     if (ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"))
bool ChooseFromChoiceList(QVariant &key, const QString &kind, const QString &caption);

/// "3 dni", "2 tyg."; "-" while the deadline is ahead.
QString OverdueText(int days);
