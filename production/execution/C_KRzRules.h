#pragma once

#include <QString>

#include <optional>

#include "platform/data/TDecimal.h"

// What a foreman settles on a position of a work-execution card, as functions of values. The server books the same,
// with the thousandths behind the two places that people read (execution_settlement.sql).

/// As it stands before.
struct TSettledPosition
{
    TDecimal Series, SeriesDone; // pieces
    TDecimal Pool, HoursDone;
    TDecimal HoursToDo; // of the pieces that are left
};

struct TSettlement
{
    TDecimal Pieces, Hours;
};

/// As many pieces as there are to do, or to take back, and their share of the pool. The last piece takes the rest of
/// the hours; when nothing is left done, they all go back.
TSettlement SettlePieces(const TSettledPosition &position, const TDecimal &pieces);

/// Hours typed beside those pieces, as far as the pool goes, or as there are to take back.
TDecimal SettleHours(const TSettledPosition &position, const TDecimal &pieces, const TDecimal &hours);

/// What is typed in one go: "50%" of the pieces to do, or the pieces that "3h" or "-3" hours stand for. Nothing without
/// pieces or hours; a text that is no number raises.
std::optional<TDecimal> PiecesTyped(const TSettledPosition &position, const QString &text);
