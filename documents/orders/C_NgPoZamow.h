#pragma once

#include "documents/engine/C_NgPo.h"
#include "documents/vat/C_VatTable.h"

struct TChangedProduct;
using TProductionNeeds = QHash<std::pair<QString, int>, TDecimal>;

/// Gives a new position what the header says of all of them, and nothing realised.
void InitOrderPositionFromHeader(TDataSet &position, const TDataSet &header);

/// The positions of an order. How much of them is realised only documents say.
class TShlZmPo : public TShlPo
{
    Q_OBJECT
public:
    explicit TShlZmPo(TINgPoCOM &header);

protected:
    TSqlText GetMasterCondition() override;
    void CreateExtraFields() override;
    void CalcFieldsHook() override;
    void NewRecord() override;
    bool CanPost() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;

private:
    TLookupList FUnits;
};

/// An order of a customer, to a supplier, of production or between warehouses. Its save:
///
/// 1. In memory: it is summed, and checked.
/// 2. In one transaction: header, positions, VAT by rate. The server follows with what it orders and reserves in stock,
///    and last with its number.
///
/// Its fields follow one another only when a TDZamowienia owns it.
class TINgPoCOMZamowienia : public TINgPoCOM
{
    Q_OBJECT
public:
    TINgPoCOMZamowienia();

    TShlZmPo Positions{*this};

    void RecalcHeaderTotals();
    TVatTable VatTable() const;
    /// The columns that its positions show.
    QString GetPoFieldList() const;
    /// Written in every save of the order, such as what it was made from.
    std::function<void()> AlsoWrite;
    /// What recipes have made of each position of a production order since it was saved: what differs is typed. Of a
    /// product, how many it takes materials for.
    QHash<QString, TDecimal> MadeFor;

    void CancelChanges() override;

protected:
    void NewRecord() override;
    bool AfterActivate() override;
    void CreateExtraFields() override;
    void CalcFieldsHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    bool CheckHeader();
    bool IsNumberTaken(const QString &number) const;
    bool CheckNumber();
    bool CheckDeletedPositions();
    bool AcceptsWorkInVain();
    bool AcceptsLateWork();
    bool AcceptsDueDate();
    struct TChangedPosition;
    struct TOrderRow;
    TProductionNeeds ChangeMaterials(const QList<TChangedProduct> &products, QList<TChangedPosition> changed);
    QList<TOrderRow> RowsByProduct(const QList<TChangedPosition> &changed);
    TProductionNeeds FollowingNeeds(const QList<TChangedPosition> &changed);
    void BringTo(TProductionNeeds needs, const QList<TChangedPosition> &changed);
    TProductionNeeds SpareOf(const TChangedProduct &changed, const QString &product, const QList<TOrderRow> &rows);
    void ShareOut(TProductionNeeds &needs, const TChangedPosition &changed, const QString &product,
                  QList<TOrderRow> rows);
    bool HasMaterialsOf(const TChangedProduct &product);
    void MakeByRecipe(const QString &position, const QString &recipe);
    bool CheckReducedPositions();
    void OfferMaterials();
    bool FollowProducts();
    void WriteVatRows() const;

    QHash<QString, TDecimal> FPlanned; // by position: as many as plans count on
    TLookupList FCurrencies, FWarehouses;
};

/// Kinds that are typed in as orders.
inline const QSet<int> OrderKinds{dkZamowienieOdbiorcy,   dkZamowienieDoDostawcy, dkZamowienieEksportowe,
                                  dkZlecenieProdukcyjne,  dkZamowienieImportowe,  dkOferta,
                                  dkZamowienieWewnetrzne, dkZapotrzebowanie};
/// The kinds of orders that documents realise.
inline const QSet<int> RealisedKinds{dkZamowienieOdbiorcy,  dkZamowienieDoDostawcy, dkZamowienieEksportowe,
                                     dkZlecenieProdukcyjne, dkZamowienieImportowe,  dkZamowienieWewnetrzne};
