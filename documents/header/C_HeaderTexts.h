#pragma once

#include <QString>

class TDataSet;
class TField;

QString SettleDialogCaption(const TDataSet &header);

// For OnGetText
/// Of "rodzaj".
void KindSymbolText(TField *field, QString &text, bool display);
/// Of "kontrupowaznienie".
void AuthorisationText(TField *field, QString &text, bool display);

// Empty for one that is not there.
QString WarehouseSymbol(int warehouse);
QString KasaSymbol(int cashDesk);
