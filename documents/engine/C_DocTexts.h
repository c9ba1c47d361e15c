#pragma once

#include <QStringList>

#include "masterdata/kinds/C_DocKinds.h"

class TField;

// How documents and orders are told to people. Those that take rows speak of the current one.

QString DocumentNumberOf(const TDataSet &documents);
/// Kind, group and number in one line.
QString DocumentInfoText(const TDataSet &documents);
/// Role, symbol and name; empty for a kind without a contractor.
QString ContractorInfoText(const TDataSet &documents);

struct TNamedWarehouse
{
    int Number = 0;
    QString Name;
};
/// "Z magazynu "Główny" (1 ->)"; empty when the kind moves nothing.
QString WarehouseFlowText(const TDocKindRec &kind, const TNamedWarehouse &source, const TNamedWarehouse &target);

/// The company's name for it, else what its bits say.
QString DocumentStatusText(int status);

/// By "gruparozrach".
extern const QStringList SettlementGroupNames;

// For TField::OnGetText
void GrupaRozracGetText(TField *group, QString &text, bool display);

void ShowDocumentInUse(const QString &holder);
