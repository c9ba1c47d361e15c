#pragma once

#include "framework/data/NextNumber.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TLookupSql.h"
#include "masterdata/registers/C_Register.h"

// Recipes: what one run of production takes and what comes out of it. An input may be made by a recipe of its own.

inline constexpr char RecipesRight[] = "receptury|poziom";
/// What goods cost to make is told only to those who have it.
inline const QStringList WorthRights{"GlobWidocznoscCenZakupu"};
/// Days of work: "2 dni 4 godz."
inline constexpr char TechnologicalTimeFormat[] = "TD#pd\"(brak)\"";

/// The company works out average purchase prices, so recipes have an average cost too.
bool HasAveragePrices();

/// What an input is. Labour and energy have cards of their own, whose type is this number too.
enum TResourceType { rtGoods = 0, rtOutsideWork = 1, rtMachines = 5, rtLabour = 6, rtEnergy = 7 };
const TChoices &ResourceTypes();

namespace Lookups {
extern const TLookupSql ProductionDepartments;
}

/// The recipes in use that make these goods, the preferred ones first; with a text those that are called so.
std::shared_ptr<TClientDataSetBrowseShell> RecipesOfGoods(const QVariant &goods, const QString &text = {});
/// The recipe of these goods which somebody means who types that; of several he chooses. Empty for nothing typed.
QString TypedRecipe(const QVariant &goods, const QString &text);
enum TRecipeChoice {
    rcAsk,            // also when there is one only
    rcAskOfMany,      // one is taken at once
    rcAskOfManyOrNone // so, and without any nobody is told
};
/// False when there is none, or the user gave up. The recipe given is the one proposed.
bool ChooseRecipeForGoods(const QVariant &goods, QString &recipe, TRecipeChoice choice, const QString &goodsName);

/// What goods are called in a position that is made by that recipe: "Chleb-Receptura A". Customers and the shop floor
/// know the variant by it.
QString ProductText(const QVariant &goods, const QVariant &recipe);

/// Reckons the cost of recipes anew, with all that they are made of and what is made of them, if that has changed
/// since, and tells the user what came out. Without the user's leave to see prices nothing is told.
void ReckonRecipes(const QVariantList &recipes);
/// Whether recipes whose components have changed are reckoned anew, as what they cost doesn't follow by itself. The
/// user is asked where they bear the cost from before, unless the company wants it at every save.
bool ReckonsChanged(bool hasCost);
/// What it would cost at today's prices; nothing is written.
void ReckonHypothetically(const QVariant &recipe);

/// The company measures what 100 g of its goods contain: a class of features describes recipes too.
bool HasContents();
/// Works out what 100 g of the product contain, from what is said on the cards of the materials.
void ReckonContents(const QVariant &recipe);
/// "emisja CO2 [g]: 248,12", a line for each.
QString ContentsText(const QVariant &recipe);

/// The register. The Context is a goods card: only recipes in which it occurs are shown then.
class TShellRecepturyNg : public TRegisterShell
{
    Q_OBJECT
public:
    TShellRecepturyNg();

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// What goes in and what comes out.
class TShellERecepturyPo : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellERecepturyPo(TDBAppShellModify &recipe);

    bool IsOutput() const { return HasRecords() && FieldByName("przychod")->AsInteger() != 0; }
    /// A row has the direction "+": whatever else is added is most likely an input.
    bool HasProduct() const;
    TResourceType ResourceType() const;
    /// The place where the recipe's goods stand: the register of goods, or that of labour and energy.
    int GoodsPlace() const;
    /// A recipe that makes the goods of this input; without goods the recipe is chosen first, and brings them.
    void ChooseComponentRecipe();
    /// A row at the end with these values as they are.
    void AppendCopy(const QHash<QString, QVariant> &item);
    /// Inputs with equal numbers stand in for each other, and keep equal ones.
    void Renumber();
    /// Whether what was changed here gives the recipe another cost.
    bool ChangesCost() const;

protected:
    void BeforeInsertHook() override;
    void NewRecordHook() override;
    void BeforePasteHook(QVariantMap &copied) override;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    void DefineColumns();
    /// By what was typed.
    void FindGoods(const QString &text);
    void CheckUnit(const QVariant &unit) const;
    void FollowGoods();
    void FollowDirection();
    void FollowQuantity(bool inAuxiliaryUnit);
    void ShowWorth();
    void FollowComponent();
    void WarnOfOldPrice() const;
    int NextNumber(bool output) const;
    /// Values that follow from others are being written.
    bool FFollowing = false;
    TAddedMeanwhile FAddedMeanwhile{*this, "lp", "towrsymb", 1, "przychod"};
};

/// The steps of production.
class TShellErcpofazy : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellErcpofazy(TDBAppShellModify &recipe);

protected:
    void NewRecordHook() override;
};

class TShellERecepturyNg : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellERecepturyNg();

    /// A new record like this one, with its phases and items, as they are seen; it is not saved yet. What was typed
    /// into this one may be for the copy alone: the caller asks, and false stays here.
    void Clone(const std::function<bool()> &leave = [] { return true; });

    TShellErcpofazy Phases{*this};
    TShellERecepturyPo Items{*this};

protected:
    void NewRecordHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    void NameAfterProduct();
    bool MayKeepZeroQuantities();
    bool MayMakeNothing() const;
    bool MayLosePhases();
    bool FReckons = false; // with this save
};
