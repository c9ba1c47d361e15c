#pragma once

#include <QVariantList>

/// How this workstation reaches its data collector. The company's settings name the maker's program, the workstation's
/// own file its port and times.
struct TTerminalStation
{
    QString ReadingProgram, SendingProgram;
    QStringList ReadingArguments, SendingArguments;
    QString Readings;  // the file that the program leaves; empty: the user shows it
    QString Separator; // between barcode and quantity, if there is one
};
TTerminalStation ReadTerminalStation();

/// There are programs to speak to a terminal with: one that reads it, and one that takes the goods to it.
bool HasTerminal();
bool CanSendToTerminal();
/// Waits for the maker's program; false when the user gave up. One that cannot be started, or that fails, raises.
bool RunTerminalProgram(const TTerminalStation &station, bool sending);

/// As the terminal takes it: barcode, name and three amounts of which it makes nothing, exact to the column.
QString TerminalLine(const QString &barcode, const QString &name);
void ExportGoodsToTerminal(const QVariantList &goods);
