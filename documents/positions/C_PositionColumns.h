#pragma once

#include <QStringList>

class TField;
class TJClientDataSet;
struct TDocKindRec;

/// Gives the fields of positions the captions and formats that people know them by, and shows just those listed (names
/// with ";" between), in that order. The user may switch on the others that have a caption.
void ShowPositionColumns(TJClientDataSet &positions, const QString &fieldList, bool foreignCurrency, bool withPrices);

/// Takes what was typed as its name. It stands between symbol and quantity, and neither of them is one.
void SetPositionName(TField *name, const QString &text);

/// The title above that of the column, which it shares with its neighbours.
QString BandOfPositionColumn(const QString &field);

/// The fields of positions of a trade or warehouse document.
QString PositionFieldsOf(const TDocKindRec &kind);
/// The columns of a stock-taking.
inline constexpr char StockTakingColumns[] =
    "towrsymb;iloscbylo;ilosc;iloscjest;cenanet;wartnetwal;towrnazwa;lokalizacja";

// What the state of a position keeps from being changed

/// Part of this delivery has been issued: it stays these goods, in this quantity, in this warehouse.
inline const QStringList FixedOnceIssued{"towrsymb",     "ilosc",     "iloscdo",   "IleOpakowan",
                                         "IloscJednPom", "zmagazynu", "domagazynu"};
/// An invoice takes the goods of a warehouse document as they are.
inline const QStringList FixedByWarehouse{"towrsymb", "zmagazynu", "domagazynu"};
/// What a position keeps once it stands on an invoice: its goods, quantity, price and discount.
inline const QStringList FixedOnceInvoiced =
    FixedOnceIssued + QStringList{"cenanet", "cenabrt", "rabat", "CenaNetWalzRab", "wartnetWal", "wartbrt", "IdnVat"};
