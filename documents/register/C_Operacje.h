#pragma once

#include "documents/kinds/C_DocKinds.h"
#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"
#include "masterdata/registers/C_Register.h"

/// Those that the register shows and the sales place makes: trade, warehouse and office documents.
inline const TDocGroups TradeDocGroups{dgSales, dgPurchases, dgWarehouse, dgOtherSales, dgOtherPurchases, dgInternal};

/// The kinds of these groups for which the user has at least that level.
QSet<int> KindsWithRight(const TDocGroups &groups, int level);
/// Holds for the rows of "opng" under that alias which the user may see, by their kind and their access group.
TSqlText VisibleDocuments(const QString &alias, const TDocGroups &groups = TradeDocGroups);
/// The user may know what was earned, and so what the goods cost.
bool SeesProfit();
/// Chooses among the kinds of these groups.
TFilterItem DocumentKindFilter(const QString &field, const TDocGroups &groups = TradeDocGroups);

/// Positions of the current document; of an invoice also those that it took over from warehouse documents.
class TShlOperacjePozycje : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlOperacjePozycje(TClientDataSetBrowseShell *documents);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetMasterCondition() override;
};

/// The open parameter of the register.
enum TOperacjeView { ovAll, ovActive, ovFinished, ovNotInvoiced };

/// The documents that the user may see. Each day's work begins with those of the last weeks.
class TShellOperacje : public TRegisterShell, public IDBExtRecord
{
    Q_OBJECT
public:
    TShellOperacje();

    static QStringList Views();
    /// Goes to a document, and reaches further into the past for it if need be. False when a view or another filter
    /// leaves it out.
    bool ShowDocument(const QVariant &key);

    /// Only an empty document can be deleted: one that holds no money and moves no goods.
    static bool CanDeleteDocument(int kind, const QVariant &key);
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

    TShlOperacjePozycje Positions{this};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("Numer")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID"; }
    QString GetTableName() const override { return "opng"; }
    QString GetBrowserCode() const override { return "OP_BROWSER"; }
    QString GetMainTableName() override { return GetTableName(); }

protected:
    void ApplyRights() override;
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void PrepareFilterHook() override;
    void PrepareViewHook() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;

private:
    void DefineColumns();
    void DefineConditions();
    TFilterItem &Period() const;

    QStringList FRareAmounts;
    bool FPeriodProposed = false;
};
