#pragma once

#include "framework/props/TSetting.h"

class TClientDataSet;
class TDataSet;

/// Whether a document with an earlier date may take what came later: 0 yes, 1 asks, 2 no.
inline const TSetting<int> StockOnDateMode("OPNGINFOPATH", "KontrolaStanowNaDzien", 0);

/// The property of a document's positions that lists those there was too little for: Enter leads through them.
inline constexpr char PositionsToMend[] = "toMend";

/// How a position that takes too much can be mended.
enum TShortageReaction { srByHand, srRevert, srReduce };

/// The clerk is told where a document that he has typed in memory takes more than there is, as the server's checks have
/// found. False refuses the save: he knows why, and may have had the positions corrected.
bool AcceptShortages(TClientDataSet &positions);

/// "Braki lub niezgodności ilościowe towarów". True accepts the shortage where the company allows that, and otherwise
/// the reactions proposed.
bool ShowShortageDialog(TDataSet &operations, TClientDataSet &goods, bool mayAccept);
/// All goods of the document, for companies that keep to reservations.
bool ShowNotebookDialog(TClientDataSet &goods);

/// Before the check: positions of quantity 0 go. A stock-taking keeps them, a correction unless the user says
/// otherwise.
void RemoveEmptyPositions(const TDataSet &header, TClientDataSet &positions);

/// Whether the company wants the clerk to be asked about the purchase prices of such documents.
bool AsksForPurchasePricesOf(int kind);
/// After the save of a purchase: its prices may become those of the goods.
void AskPurchasePriceUpdate(const TDataSet &header);
