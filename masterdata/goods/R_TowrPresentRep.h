#pragma once

#include "framework/data/CheckedRows.h"
#include "platform/data/TDecimal.h"
#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints the scenarios of the family "TOWR": labels, stock-taking sheets, cards of fixed assets and recipes, and the
/// strips, lists and plans of production. Other areas ask for them through RAutoPresentRep.
class TRTowrPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    TRTowrPresentRep();

protected:
    bool Execute() override;
    bool OpenPresentData() override;
    void GetVariable(const QString &name, QVariant &value) override;

private:
    /// The rows that the printout is about, under all the names that templates have for them.
    TClientDataSet &OpenRows(const TSqlText &sql, const QString &ownName = {});
    /// Fills a session table with the keys of the list's ticked rows, or with the one key asked for.
    void ListGoods(const QString &table, TIfNoneChecked ifNone);

    // Each is false when there is nothing to print.
    bool OpenGoodsLabels();
    bool OpenDocumentLabels();
    bool OpenOrderLabels();
    bool OpenLabelsOf(const QString &statement);
    bool OpenFeatures();
    bool OpenStockReport();
    bool OpenGoodsSheet();
    bool OpenAssetsSheet();
    bool OpenDocumentSheet();
    bool OpenAlerts();
    bool OpenParcel();
    bool OpenHerd();
    bool OpenAssetCard();
    bool OpenAssetHistory();
    bool OpenAssetStickers();
    bool OpenAssetLabel();
    bool OpenAssetLabels();

    // Production
    bool AskForStrips();
    bool OpenChosenStrips();
    bool OpenStrips(const TSqlText &sql);
    bool OpenLoadingCards();
    bool OpenWarehousePlan();
    bool OpenAgentPlan();
    bool OpenProductionList();
    bool OpenRecipe();

    QHash<QString, QVariant> FValues;
    QPointer<TClientDataSet> FStrips;
    QVariantList FPositionsToMark; // as printed, once they are
};

extern TModule<TRTowrPresentRep> RTowrPresentRep;

/// Tells the user when there are none, in one of the two ways.
bool HasPositionsToPrint(const TClientDataSet &rows);
bool HasDataToPrint(const TClientDataSet &rows);

/// A quantity in whole packs and the rest: "2 kart. + 1,00 szt.". So many packs hold so many units; empty when that
/// says nothing.
QString PackagingText(const TDecimal &quantity, const TDecimal &packs, const TDecimal &units, const QString &packName,
                      const QString &unitName);
