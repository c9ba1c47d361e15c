#pragma once

#include <QObject>
#include <QVariant>

#include "C_Counters.h"
#include "C_NumberMask.h"
#include "shell/start/TModule.h"

enum TPositionOrder { poAsEntered, poByTree, poBySymbol };

/// The number that somebody wants.
struct TNumberRequest
{
    int Kind = 0;
    TNumberTags Tags; // the warehouse also chooses the counter; year and month 0 are today's
    bool Take = true; // false: the last number issued, and no counter moves
    /// AssignNumber passes over those for which it holds: somebody has typed them by hand.
    std::function<bool(const QString &number)> IsTaken = {};
};

/// Gives documents their numbers, by the masks of their kinds. Numbers are drawn inside the caller's save, so one that
/// is refused leaves no gap. Operations on a field give the sequence number or NotNumbered, and never touch a field
/// that has a text.
class TNumDokSupport : public QObject
{
    Q_OBJECT
public:
    // Of a record that has been applied: the server's row is written, and the field shows it if asked.
    int AssignNumber(TField *number, const TNumberedTable &table, TNumberRequest request, bool setInDataSet = true);
    int AssignInternalNumber(TField *number, const TNumberedTable &table, const TNumberRequest &request,
                             bool setInDataSet = true);

    /// The text for a sequence number; without one, for the counter's.
    TDocNumber FormatNumberFull(TNumberRequest request, bool internal, int sequence = NotNumbered);
    /// Of this year, unless it is told another.
    int NextNumber(int kind, int warehouse, bool take, bool internal, int year = 0);

    /// Numbers the positions of one document anew, if the company sorts those of its group.
    void RenumberLpBySort(const QString &positionsTable, const QString &linkField, const QVariant &link, int kind);

private:
    TDocNumber FirstFreeNumber(const TNumberRequest &request);
};

extern TModule<TNumDokSupport> NumDokSupport;
