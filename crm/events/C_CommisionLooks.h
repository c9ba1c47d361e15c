#pragma once

#include <QString>

class QIcon;
class TDataSet;
class TDecimal;
struct TCellParams;

// How the kind, status and progress of an event look, the same in every list.

/// The number of a picture, as status.Img_Idx holds it.
int CommisionStatusImageIndex(int status, const TDecimal &progress);
QIcon CommisionStatusIcon(int imageIndex);
/// The number of a picture, as crm_rodzaje.Img_Idx holds it.
int CommisionKindImageIndex(int kind, int subKind);
QIcon CommisionKindIcon(int imageIndex);
constexpr int AllKindsImageIndex = 21;

/// The colour tells the status, finished events are struck out and unread ones bold.
void SetCommisionFontByValues(int kind, int status, bool read, TCellParams &cell);
/// By Rodzaj, Status and Odczytany of the current row; without the last it counts as read.
void SetCommisionFont(const TDataSet &row, TCellParams &cell);
/// The font, and the pictures that stand in every list of events: of the kind in the column named, of status, priority
/// and documents in theirs.
void PaintCommisionCell(TCellParams &cell, const QString &kindColumn = "idn");

/// "brak postępów", "40%", "zakończono".
QString CommisionProgressText(const TDecimal &progress);
