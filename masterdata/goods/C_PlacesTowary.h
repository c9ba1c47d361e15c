#pragma once

#include "platform/data/TDecimal.h"
#include "shell/places/TDBPlaces.h"

class TShellTowary;

/// Numbers for ExecuteCommand; gcCentre only for the place of turnover.
enum TGoodsCommand {
    gcDiscounts = 103,
    gcTurnover = 104,
    gcProfit = 105,
    gcCentre = 106,
    gcShortages = 107,
    gcOrders = 110
};

/// What the positions of a document call their goods; the numbers stand in the documents.
enum TSymbolKind { skOwn, skProducer, skSupplier, skOffer, skOfferAlternative };

/// The place of goods and services, with what documents, orders and recipes ask of it. Whatever it lets the user choose
/// from holds only the goods of his groups. A typed text that begins with "#" is a barcode.
class TDBPlacesTowary : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    void ExecuteCommand(const QVariant &key, int command) override;
    /// The place that a command leads to is there, and the user may open it.
    static bool CanExecute(int command);
    bool FindItem(const QString &text) override;
    bool FindForField(const TFieldRef &field, const QString &text) override;

    /// What a warehouse lacks; the list goes to the goods chosen there.
    static void ShowShortages(TShellTowary &list);

    /// A class of goods, by its path.
    static bool ChooseGroup(QString &symbol);
    /// Asks first, and what goes with the copies. The key of the last one; none when the user thought better of it.
    QVariant CloneGoods(const QVariant &key, int count = 1);
    /// What is not found stays as it is. Without a payer the contractor pays.
    static void GetGoodsSymbolNameForKontrah(TSymbolKind kind, const QString &goodsGUID, QString &name, QString &symbol,
                                             const QString &payerGUID, const QString &contractorGUID);

    // Searching; true when there is an answer
    /// By words, with the stock in that warehouse or, for 0, in those of the user. Unless interactive, by the words of
    /// last time.
    bool SearchByPattern(QVariant &key, int warehouse = 0, bool interactive = true);
    /// Has the user search, beginning with the name of the current goods.
    bool SearchSimilar(QVariant &key, int warehouse = 0);
    /// Among the positions of documents.
    static bool FindBySerialNumber(const QString &serialNumber, QVariant &goodsKey);
    /// A part of a code is enough when no other goods have it.
    static bool FindByBarcode(const QString &barcode, QVariant &goodsKey);
    /// With the check the user chooses among several, and one that awaits verification is refused.
    static bool FindInstanceByBarcode(const QString &barcode, QVariant &goodsKey, QVariant &instanceKey,
                                      bool checkVerification);
    /// Asks for any code of any kind, and takes the list to its goods.
    static bool GoToBarcode(TPersistentDataSetShell &list, const QString &initial);
    /// Asks for a serial number and goes to its goods.
    static void GoToSerialNumber(TPersistentDataSetShell &list);

    // The user types it in the auxiliary unit, in the cell when the control is a grid; the field gets it in the main
    // one.
    static bool EnterQuantityInAuxUnit(QWidget *control, const QVariant &goodsKey, const TFieldRef &quantity);
    static bool EnterPriceInAuxUnit(QWidget *control, const QVariant &goodsKey, const TFieldRef &price);

    /// The statements of turnover serve contractors too: for goods their commands are these numbers higher.
    static constexpr int GoodsStatements = siTowary;

private:
    QString FLastPattern;
};

TDBPlacesTowary *DBPlacesTowary();
