#pragma once

#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"
#include "masterdata/registers/C_Register.h"

/// The positions that the current one has to do with: its deliveries or issues, corrections, and those of its order.
class TShlPowiazane : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlPowiazane(TClientDataSetBrowseShell *turnover);

protected:
    TSqlText GetDefaultSQL() override;
};

/// The open parameter of the goods turnover.
enum TTurnoverView { tvAll, tvOfWarehouse, tvBelowMinimalPrice, tvLeftByFifo, tvLeftByIssues };

/// A row for each position of a document, as issue and as receipt. It begins with those of the last weeks.
class TShellZObrotyTowaru : public TRegisterShell, public IDBExtRecord
{
    Q_OBJECT
public:
    /// The user's filters are kept under that name.
    explicit TShellZObrotyTowaru(const QString &filtersId = "cdsZObrotyTowaru");

    static QStringList Views();
    /// The one that the rows shown are about; 0 for all.
    int Warehouse() const { return FWarehouse; }
    /// Whoever chooses that view once more wants to see another one.
    void ChangeWarehouse();

    // Each leaves some of the positions, and reads them.
    void FilterByContractor(const QString &contractor);
    /// Takes over the dates and kinds that another list is filtered by.
    void FilterByGoodsFromList(const QString &goods, const TFilterCollection *others = nullptr);
    /// Without a contractor for all of them, and so without a warehouse.
    void FilterByGoodsAndContractor(const QString &goods, const QString &contractor, int warehouse);
    void FilterByOrder(const QString &order);
    /// What a position of that kind of document may be taken from. The one it has now stays, also when it is used up.
    void FilterByGoods(int warehouse, const QString &position, const QString &goods, int kind);

    TShlPowiazane Related{this};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("nrdokfin")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID"; }
    QString GetTableName() const override { return "opng"; }
    QString GetBrowserCode() const override { return {}; }
    QString GetMainTableName() override { return "oppo"; }

Q_SIGNALS:
    /// The user chose no warehouse: the view is the one before.
    void ViewRefused();

protected:
    void ApplyRights() override;
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void PrepareFilterHook() override;
    void PrepareViewHook() override;

private:
    void DefineConditions(const QString &filtersId);
    TFilterCollection &Conditions() const;
    void BeginSubject(bool dropFilters);
    void LeaveOnly(const QString &field, const QString &key);
    bool AskWarehouse();
    TSqlText PositionsOfView() const;

    TSqlText FSubject;              // beside the filters: of an order, or to be chosen from
    bool FOffersDeliveries = false; // whoever issues goods may know where they came from
    int FWarehouse = 0;
    int FViewShown = tvAll;
    bool FProposesPeriod = true;
};
