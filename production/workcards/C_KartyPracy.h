#pragma once

#include <QDate>
#include <QDeadlineTimer>

#include "framework/data/TDBAppShellModify.h"
#include "masterdata/TChosenToday.h"
#include "platform/data/TDecimal.h"
#include "production/transfers/C_PrzekazyMW.h"

// Work cards: a work centre's share in a sub-order. They are made by the wizard of E_Kp_OBUN_Hurt_Wizard.h and settled
// in hours; what holds for them on the server stands in database/routines/production/work_cards.sql.

inline constexpr char WorkCardsRight[] = "TESMAR_KaPr_NDE";

/// The place where work goes that no work centre may book any more: "Bez przydziału".
inline constexpr char UnassignedCentre[] = "NoName";

// Worked hours, and the share that they are of those left to do
TDecimal WorkedPercent(const TDecimal &hours, const TDecimal &left);
TDecimal WorkedHours(const TDecimal &percent, const TDecimal &left);

/// The field of the day on which the work was done, as the server calls it when it refuses.
inline constexpr char WorkDayField[] = "DataRozlicz";

struct TWorkCardBooking
{
    QString CardGUID;
    TDecimal Hours, PoolChange;
    QString AreaGUID;
    QDate Day;
    bool IsDone = false;     // whatever is left
    bool Correction = false; // a finished card takes nothing else
};
/// More hours than a card has left may be right, or the next card scanned into the wrong field, or a colleague has just
/// booked them: the foreman is asked.
bool MayBookHours(const QString &cardGUID, const TDecimal &hours);
/// The day of the work that somebody has typed today is proposed for the next card, too, whichever window it is settled
/// in. After another day than today's he may have a pile of that day, or it was one late slip among today's: who leaves
/// it as it stands is asked once, and again when he comes back to his cards later.
class TWorkDay
{
public:
    /// For the next card.
    QDate Propose(const QDate &initial);
    void Choose(const QDate &day);
    /// On which the work is to be booked that stands there with this one. Raises EAbort for the field when he wants
    /// neither.
    QDate Meant(const QDate &day, const QString &field = WorkDayField);

    std::chrono::minutes Pause{10}; // behind a pile

private:
    QDate Ask(const QDate &day, const QString &field);

    TChosenToday<QDate> FDay;
    QDate FPile; // whose cards follow one another
    QDeadlineTimer FPileEnds;
    QDate FDoubted, FMeant; // what was proposed for this card, and his answer
};
inline TWorkDay WorkDay;
/// Keeps it. Cards are often issued some days after the work; but in January people type the year that has just ended.
void WorkDayTyped(const QDate &day, const QDate &issued);
/// As one save; open lists show it afterwards.
void BookOnWorkCard(const TWorkCardBooking &booking);
/// The receiving department has got everything. One that was deleted meanwhile is refused.
void ConfirmTransfers(const QVariantList &keys);

/// Lists of the shop floor's records read these again.
void WorkCardsChanged(const QVariantList &keys);

/// One card, live or deleted.
class TShellE_KartyPracy : public TDBAppShellModify
{
    Q_OBJECT

public:
    TShellE_KartyPracy();

    /// -1 without a card.
    int KartaPracyIDN() const;

    /// Empty when no live card has that number.
    static QString FindKartaPracyGUID(int idn);
    /// Asks for a card by the number that is printed on it, beginning with the one given. Empty when the user gave up,
    /// or was told that there is no such card.
    static QString FindKartaPracy(int idn);
};
