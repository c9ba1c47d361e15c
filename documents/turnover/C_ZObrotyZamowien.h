#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "masterdata/registers/C_Register.h"

/// The positions of documents that have realised the current position of an order.
class TShlRealizacjeZamowienia : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlRealizacjeZamowienia(TClientDataSetBrowseShell *orders);

protected:
    TSqlText GetDefaultSQL() override;
};

/// The open parameter of the order turnover. DD are orders to suppliers, OO those of customers.
enum TOrderTurnoverView { otAll, otOpen, otOpenFromSuppliers, otOpenForCustomers };

/// A row for each position of an order or offer: what was ordered, what of it has come or gone, and what is still to.
class TShellZObrotyZamowien : public TRegisterShell
{
    Q_OBJECT
public:
    /// The user's filters are kept under that name.
    explicit TShellZObrotyZamowien(const QString &filtersId = "cdsZObrotyZamowien");

    static QStringList Views();

    /// Leaves the orders of one contractor, of one goods item, or of both, and reads them.
    void ShowFor(const QString &contractor, const QString &goods, int view = otAll);

    TShlRealizacjeZamowienia Realised{this};

protected:
    void ApplyRights() override;
    TSqlText GetDefaultSQL() override;
    void PrepareFilterHook() override;

private:
    void DefineConditions(const QString &filtersId);

    bool FProposesPeriod = true;
};
