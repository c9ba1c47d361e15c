#pragma once

#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TLocalFilterPersist.h"
#include "masterdata/registers/C_Register.h"

/// Who lacks this right learns nothing of what goods cost the company: no purchase prices, margins or values of stock.
inline const QStringList PurchasePriceRights{"cennik|cenyzakupu"};
bool HasPurchasePriceRight();
/// Whether the company keeps its fixed assets among goods.
bool ListsFixedAssets();
/// These columns are shown, printed and exported only with that right. Said before the rows are read.
void HidePurchasePrices(TClientDataSetBrowseShell &shell, const QStringList &columns);
/// The sale price of the goods under that alias, in the home currency. Of rows in several currencies that one goes
/// first, as in the key, so nothing is sorted.
TSqlText SalePrice(const QString &goods, int priceClass);
/// What the company pays for them; NULL where nobody knows.
TSqlText CostOfGoods(const QString &goods);
/// For lists of goods in that order: the keys of those which stand first (GetFirstKeysSQL).
TSqlText FirstGoods(const QString &order);

/// Stock of the current goods item, in the warehouses that the user may see.
class TTowaryPoBrowse : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TTowaryPoBrowse(TClientDataSetBrowseShell *goods);

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// Prices of the current goods item, also as net and gross in the home currency.
class TShlPriceOverview : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlPriceOverview(TClientDataSetBrowseShell *goods);

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// The open parameter of the goods list. People choose among those up to gvAll.
enum TGoodsView { gvActive, gvInStock, gvMoved, gvInStockOrOrdered, gvWithdrawn, gvAll, gvOutOfStock, gvNeverMoved };

/// The goods and services that the user may see.
class TShellTowary : public TRegisterShell, public IDBExtRecord
{
    Q_OBJECT
public:
    TShellTowary();

    static QStringList Views();
    /// Leaves those filed under that class or below it; all for an empty path. The server is not asked.
    void SetTreeNodeFilter(const QString &path);
    /// Tells the user of those among them that some warehouse still holds, or owes.
    static bool MayBeDeleted(const QVariantList &keys);

    TTowaryPoBrowse TowaryPo{this};
    TShlPriceOverview Cennik{this};

    // IDBExtRecord
    QString GetCaption() const override { return FieldByName("Nazwa")->AsString(); }
    QString GetKeyValue() const override { return KeyValueAsString(); }
    QString GetKeyField() const override { return "GUID"; }
    QString GetTableName() const override { return "TowrNg"; }
    QString GetBrowserCode() const override { return "T_BROWSER"; }

Q_SIGNALS:
    void TreeNodeFilterCleared();

protected:
    void ApplyRights() override;
    TSqlText GetDefaultSQL() override;
    TSqlText GetFirstKeysSQL(const QString &order) override { return FirstGoods(order); }
    void PrepareFilterHook() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
    void PrepareViewHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override { return !deleted || MayBeDeleted({key}); }

private:
    void DefineConditions();

    TLocalFilterPersist FClass;
};

/// Goods of which a warehouse will hold less than their minimum once all orders are carried out.
class TShlBraki : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShlBraki(int warehouse);

protected:
    void CalcFieldsHook() override;
};

/// What fills the stock up to its minimum, in whole packs; nothing when there is no pack.
TDecimal CalcOrderQuantity(const TDecimal &available, const TDecimal &minimum, const TDecimal &pack);
/// The text of a weight in kilograms: "1,25 kg", "80 g"; empty for none.
QString FormatWeightText(const TDecimal &weight);
