#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TLookupSql.h"
#include "platform/data/TDecimal.h"

class TShlComsPersist_;

/// What an event is planned to cost, by category. A detail of the event's shell, and saved with it.
class TShlBudzet : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShlBudzet(TShlComsPersist_ &event, QObject *owner = nullptr);

    /// The categories of costs that the company has.
    static const TLookupSql Categories;

protected:
    TSqlText GetDefaultSQL() override;
};

/// What the event and all below it are planned to cost.
TDecimal GetPlannedCost(const QString &event);

/// Rows about an event with all below it: the SELECT finds the event and all below it in t_events_below, and with
/// "GOODS" their positions in t_positions_below.
class TShlBelowEvent : public TFlatCDSShell
{
protected:
    TShlBelowEvent(const TSqlText &sql, const QString &event, const QString &found = "BELOW")
        : TFlatCDSShell(sql), FEvent(event), FFound(found)
    {
    }

    TSqlText GetPreOpenSQL() override;

private:
    const QString FEvent, FFound;
};

/// What documents have brought and taken for an event and all below it, by goods, beside the stock of today.
class TShlStanMagZdarzenia : public TShlBelowEvent
{
public:
    explicit TShlStanMagZdarzenia(const QString &event);
};

/// The positions of their orders.
class TShlZamowieniaZdarzenia : public TShlBelowEvent
{
public:
    explicit TShlZamowieniaZdarzenia(const QString &event);
};
