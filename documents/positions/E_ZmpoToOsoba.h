#pragma once

#include <QList>

#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "platform/data/TDecimal.h"

class TINgPoCOM;
class TShlPo;

/// How much of some goods a person is to get.
struct TPersonQuantity
{
    QString Person;
    TDecimal Quantity;
};

/// Gives each person a position of those goods: his own, else one that is nobody's, else a new one. Who gets nothing
/// any more leaves his behind, empty and nobody's.
void AssignToPersons(TShlPo &positions, const QString &goods, const QList<TPersonQuantity> &persons);

/// The ordered quantity of some goods is divided among the people of the contractor.
class TEZmpoToOsoba : public TEDBChoice
{
public:
    TEZmpoToOsoba(TINgPoCOM &order, const QString &goods);

    QList<TPersonQuantity> Quantities() const;

private:
    TEZmpoToOsoba(TINgPoCOM &order, const QString &goods, std::unique_ptr<TFlatCDSShell> people);

    void ReadPeople();
    void GiveOne(bool given, bool toAll);
    void AddPerson();
    void EditPerson();

    TINgPoCOM &FOrder;
    std::unique_ptr<TFlatCDSShell> FPeople;
};

/// For the current position of the order. False when the user thought better of it.
bool ShowZmpoToOsoba(TINgPoCOM &order);
