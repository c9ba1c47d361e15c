#pragma once

#include "C_RowRights.h"

/// Warehouses. A user may issue goods from some and receive them into others.
class TShlMagazyny : public TShlRowRights
{
    Q_OBJECT
public:
    enum { Issue, Receipt }; // their rights

    explicit TShlMagazyny(QObject *owner = nullptr);

    QString GetWarehouseName(int warehouse);
    /// Deliveries are chosen when goods are issued there.
    bool IsDeliveryChoice(int warehouse);
    /// The first one that the group's members begin with and may issue from; group "ALL" stands for any. 0 when there
    /// is none.
    int GetFirstPrimaryWarehouse(const QString &groupGUID);

protected:
    int RightNumber(const TDataSet &row) const override;
    void BeforeDeleteHook() override;
};

/// Cash desks, with their receipts (KP) and payments (KW).
class TShlKasy : public TShlRowRights
{
    Q_OBJECT
public:
    enum { CashIn, CashOut };

    explicit TShlKasy(QObject *owner = nullptr);
};
