#pragma once

#include "documents/engine/C_NgPo.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TSessionTables.h"

/// A product of an order, whose quantity was changed.
struct TChangedProduct
{
    QString Goods, Recipe;
    TDecimal Before, Now;
    bool IsForOthers = false; // a half-product that the same order takes
};

/// Goods, and whether production gives (mtReceipt) or takes them (mtIssue). Where recipes keep them apart, an order
/// does both with its half-products.
using TProductionLine = std::pair<QString, int>;
using TProductionNeeds = QHash<TProductionLine, TDecimal>;

/// What production takes and gives for goods that are wanted, by their recipes and those of their half-products. It is
/// shown as a list, and a production order or an internal issue is made from it:
///
///     TShellPW_RW needs;
///     if (needs.FromGoods(gate, 10))
///         BuildProductionOrder(needs);
class TShellPW_RW : public TClientDataSetBrowseShell, public IDocumentSource
{
    Q_OBJECT
public:
    TShellPW_RW();

    /// None makes a production order, with products and materials. Else only materials are listed, as far as this
    /// warehouse has them.
    int IssueWarehouse = 0;
    /// The warehouse of items whose recipe names none.
    int UsualWarehouse = 1;

    // Each is false when there is nothing to do, and the user was told; or he gave up.
    /// Rows with "idnTowr", "ilosc" and whatever else of a plan's positions they have.
    bool FromDataSet(const TDataSet &wanted);
    bool FromGoods(const QVariant &goods, const TDecimal &quantity, const QString &recipe = {});
    /// What is open of a customer's order.
    bool FromOrder(const QVariant &order);
    /// What products take that are made more of; only those lines.
    bool FromGrowth(const QList<TChangedProduct> &products, const QList<TProductionLine> &lines);

    /// The number of that order; an internal issue names it.
    QString Order;

    // What the order says besides
    QDate DueDate;
    bool Temporary = false;

    TNgTransact Start() const;
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

    /// Positions of the order that receive products, and half-products that nobody wanted for themselves, as they were
    /// when it was filled.
    struct TProduct
    {
        QString Goods, Recipe, Position;
        TDecimal Quantity;
        bool IsWanted;
    };
    QList<TProduct> Products;

private:
    bool Explode();
    bool NameRecipes() const;
    void TellOfCircles() const;
    bool AcceptsShortages();
    TProductionNeeds ThereFor(const QString &order) const;

    QList<TProductionLine> FOnly; // else all
    const TSessionTables FSessionTables{"t_pw_wanted"};
};

/// What production gives and takes for so many of them, by their recipes.
TProductionNeeds NeedsOf(const QList<TChangedProduct> &products, TDecimal TChangedProduct::*quantity);
/// How much more that is because of the change.
TProductionNeeds NeedsOfChange(const QList<TChangedProduct> &products);
/// Leaves products that need all that the order does, and nothing twice. One goods tells how often a recipe runs:
/// others come out beside it. And what the order takes of its products is made for others of them.
void CountRunsOnce(QList<TChangedProduct> &products, TProductionNeeds ordered);

/// The products of a production order, and those of its half-products that are there already.
struct TMadeByOrder
{
    /// Made and taken by the same order.
    struct THalfProduct
    {
        QString Recipe;
        TDecimal Made, Spare; // spare: left over since fewer products need them
    };
    TProductionNeeds Ordered;
    QList<TChangedProduct> Products;
    QHash<QString, THalfProduct> HalfProducts;

    /// One whose product was changed only tells what is ordered: the caller knows the change.
    void Add(const TDataSet &position, bool isChanged);
    /// Half-products that are there stay, and so does what they took, however few of them are still needed. Those that
    /// are left over do for new products.
    QList<TChangedProduct> FollowHalfProducts();
    /// What these add to the needs of the products. Where some are made anyway, nothing is set up a second time.
    TProductionNeeds NeedsOfHalfProducts(QList<TChangedProduct> left) const;
};

/// What an order has realised of each line beyond the needs of all its products before: because some of them were taken
/// back. New ones need so much less.
TProductionNeeds RealisedBeyondNeed(const QString &order, const QList<TChangedProduct> &products);

/// Shows the order made from the list, new or added to one that is there, until it is closed. What else is to be
/// written with it is written by its save. Empty when it was not saved.
QString BuildProductionOrder(TShellPW_RW &needs, const QString &existing = {},
                             const std::function<void()> &alongWith = {});
