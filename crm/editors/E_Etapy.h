#pragma once

#include "E_Zadania.h"
#include "crm/events/C_ETasks.h"

/// The stages and items of an event, or one of them.
class TEEtapy : public TEZadania
{
    Q_OBJECT
public:
    explicit TEEtapy(TShlEItems &items);

protected:
    QString ListCaption() const override { return "Lista pozycji zdarzenia"; }
    void UpdateCaption() override;

private:
    void Synchronize(const QString &item);
    void EditOrder();

    TShlEItems &FItems;
    QString FParentCaption;
};

/// The children of that event, of one kind. True when something was saved.
bool EditItemsOf(const QString &event, TKindKey kind = {rzTask});
