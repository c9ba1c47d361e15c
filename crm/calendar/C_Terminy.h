#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

struct TCellParams;

/// Holds for events "C" that stand in the user's calendar, by a link of his own or one of his groups. Where he has a
/// link on the same level himself, that decides.
TSqlText StandsInOwnCalendar();
/// In the calendar of how many other people and groups that event stands.
int CountOthersInCalendar(const QString &event);
/// From his alone; it stays in those of others.
void TakeOutOfOwnCalendar(const QString &event);

/// What stands in the user's calendar between two days, by his own links or those of his groups; also what began before
/// or ends after them. It follows what is saved anywhere in the program.
class TShellTerminy : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTerminy();

    // In force from the next opening
    QDate From = QDate::currentDate(), To = QDate::currentDate();
    TSqlText Condition; // on events "C"; empty for all

protected:
    TSqlText GetDefaultSQL() override;
    void CalcFieldsHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// The kind's picture, in a list of them.
void PaintTermCell(TCellParams &cell);

/// How many events stand there on each day that has any.
QHash<QDate, int> CountTerms(QDate from, QDate to);
