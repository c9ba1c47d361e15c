#pragma once

#include "framework/data/TDBAppShellModify.h"

// Production plans: what is to be made until a day. A plan is filled from what customers have ordered, and its
// positions become production orders.

inline constexpr char PlannerRight[] = "PR_PlanerProdukcji";

/// The positions of a plan, in a card and below the list.
class TShellEPlanProdPo : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellEPlanProdPo(TPersistentDataSetBrowseShell &plan);

    /// What becomes of the positions that are there already.
    enum TAppendMode {
        amReplaceAll,
        amAddNew, // a product with the same recipe and warehouse stays as it is
        amReplaceValues
    };
    /// The user says it, if there are any. None when he gave up.
    std::optional<TAppendMode> ChooseAppendMode() const;
    /// False when the source has no rows.
    bool AppendFromSource(const TDataSet &source, TAppendMode mode);
    /// Adds positions of what customers have ordered and nobody has planned yet; he narrows it first. False when he
    /// gave up.
    bool AddFromOrders(bool byWarehouse);
    /// That was written by SaveToXMLFile.
    bool AddFromFile(const QString &fileName);

    /// The user chooses one that makes the product of the current position.
    void ChooseRecipe();
    /// Gives each position without one the preferred recipe of its product. How many have got another one; and which
    /// products have several that are preferred alike, so that the first of them was taken.
    int AssignMissingRecipes(QStringList *alike = nullptr);
    /// Goes to the first position whose recipe does not make its product, or is out of use. False when there is one.
    bool CheckRecipes();
    /// One more like that position, but for these values; it is made for the same customers. It stays the current one.
    void AppendLike(const QVariant &position, const QVariantMap &values);
    /// The positions that no order has yet, of a product; with a recipe and a warehouse if they are given.
    QVariantList OpenPositions(const QString &goods, const std::optional<QString> &recipe = {},
                               const std::optional<int> &warehouse = {}) const;
    /// What is left at 0 goes.
    void SetQuantity(const QVariant &position, const TDecimal &quantity);
    /// Rows that differ only by warehouse become one, which is made for the customers of all. Only in a saved plan.
    void JoinWarehouses();
    /// A part of the plan's save: those that were joined are made for the customers of all.
    void GiveOrdersToJoined();
    /// The chosen positions can be ordered again.
    void MarkAsNotOrdered();
    bool IsOrdered() const { return HasRecords() && !FieldByName("GuidZleceniaPo")->AsString().isEmpty(); }
    /// A new row that never got its goods is dropped.
    void PostIfEditing() override;

protected:
    bool CanPost() override;
    void BeforeDeleteHook() override;
    void NewRecordHook() override;
    void CalcFieldsHook() override;
    void ApplyEnded(bool ok) override;

private:
    void FollowGoods();
    void NameProduct();
    void FindOrdersAnew();

    bool FFilling = false;
    QList<std::pair<QString, QString>> FJoined; // which are gone since the last save, and which stand for them
};

/// The plan in its card.
class TShellEPlanProdNg : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEPlanProdNg();

    TShellEPlanProdPo Positions{*this};

protected:
    void NewRecordHook() override;
    void ApplyRecord() override;
};

/// The plans.
class TShlPlanProdNg : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlPlanProdNg();

    static QStringList Views();

    TShellEPlanProdPo Positions{*this};

protected:
    TSqlText PrepareBaseSQL() override;
    void ProposeFilterHook() override;
};
