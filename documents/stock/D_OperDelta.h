#pragma once

#include "C_Shortages.h"
#include "framework/props/TSetting.h"

class TClientDataSet;
class TDataSet;

/// Whether a document with an earlier date may take what came later: 0 yes, 1 asks, 2 no.
inline const TSetting<int> StockOnDateMode("OPNGINFOPATH", "KontrolaStanowNaDzien", 0);

/// The stock side of one save of a document. It takes the unsaved changes of the positions, which must have
/// their kinds, warehouses and dates by now; checks them while the user can still be asked; and writes them in the
/// save:
///
///     TDOperDelta delta(header, positions);
///     if (!delta.CheckDocumentGoods(interactive))
///         return;
///     TSaveScope save(connection);
///     delta.Write();
///     ... header, positions, and the server's routine that values them ...
///     save.Commit();
class TDOperDelta
{
public:
    TDOperDelta(const TDataSet &header, TClientDataSet &positions);

    /// False refuses the save: the user has been told why, and may have had the positions corrected. Without a user,
    /// the reason is raised, and shortages pass where the company accepts them.
    bool CheckDocumentGoods(bool interactive);
    /// First in the save: it locks the document's goods. Raises when somebody else has taken them since the check.
    void Write() const;
    /// The document check has met positions that are new, changed or deleted.
    bool HasChanges() const { return !FChanges.isEmpty(); }

private:
    /// What people know a changed position by.
    struct TChangedRow
    {
        QString Guid;
        int Lp = 0;
        TPositionLabel Old, New;
    };
    struct TDelivery
    {
        TDecimal Quantity, Issued;
        QString Goods; // as people read it
    };

    void ReadChanges();
    void LoadOrderPositions(const QStringList &guids);
    void LoadDeliveries();
    TStock LoadStock() const;

    bool CheckShortages();
    QList<TShortageRow> ShortageReport(const TStock &stock) const;
    QList<TNotebookRow> Notebook(const TStock &stock) const;
    void ApplyShortageReactions(const QList<TShortageRow> &report);
    bool CheckDeliveries() const;
    QStringList ShortfallsOnDate() const;
    bool CheckStockOnDate() const;
    bool CheckOrderPositions() const;
    void CheckOrderRealisation() const;

    const TDataSet &FHeader;
    TClientDataSet &FPositions;
    const TDocKindRec FKind;
    bool FInteractive = false;

    QStringList FGoods; // all that the document has or had
    QList<TPositionChange> FChanges;
    QList<TChangedRow> FRows; // beside FChanges
    TOrderPositions FOrders;
    QMap<QString, TDelivery> FDeliveries;
    TStockMoves FMoves;
};

/// Before the check: positions of quantity 0 go. A stock-taking keeps them, a correction unless the user says
/// otherwise.
void RemoveEmptyPositions(const TDataSet &header, TClientDataSet &positions);

/// Whether the company wants the clerk to be asked about the purchase prices of such documents.
bool AsksForPurchasePricesOf(int kind);
/// After the save of a purchase: its prices may become those of the goods.
void AskPurchasePriceUpdate(const TDataSet &header);
