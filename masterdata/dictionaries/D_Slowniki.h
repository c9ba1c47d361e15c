#pragma once

#include "C_Slowniki.h"
#include "shell/start/TModule.h"

/// The dictionaries, and the lists that editors choose from. Each is read when somebody first needs it; what somebody
/// saves in a dictionary is in the lists at once.
class TDSlowniki : public QObject
{
    Q_OBJECT
public:
    TDSlowniki();

    /// Those without rules of their own.
    const QList<TShlSlownik *> &Plain() const { return FPlain; }

    // To choose from
    TLookupList AccessGroups();
    TLookupList Banks();
    TLookupList Countries();
    TLookupList Departments();
    TLookupList Deposits();
    TLookupList DiscountClasses();
    TLookupList GoodsStatuses();
    TLookupList Languages();
    TLookupList PaymentMethods();
    TLookupList PriceClasses();
    TLookupList Towns();
    TLookupList Units();
    TLookupList Users();
    TLookupList VatRates();
    TLookupList Voivodeships();
    TLookupList Warehouses();
    /// One of the small dictionaries, by its name: "TYP_KART_TOW".
    TLookupList Dictionary(const QString &name);
    /// The values that a column holds so far, to be typed again.
    TLookupList ValuesUsed(const QString &table, const QString &column);
    /// Too many to be read at once: found by parts of symbol and name. "dostawca" leaves only suppliers.
    TLookupList Contractors(const QString &role = {});

    /// Any rows.
    TLookupList List(const TSqlText &sql, const QString &key, const QString &shown);

    void Refresh();

private:
    QList<TShlSlownik *> FPlain;
    QHash<QString, TDataSet *> FLists;
};

extern TModule<TDSlowniki> DSlowniki;
