#pragma once

#include <QString>

#include "framework/data/Rights.h"

class TDataSet;

// Whether a document may be changed. All take the current row of headers.

/// What the user is to be told: why not, or what he should know who may change it still.
struct TEditAnswer
{
    QString Refusal, Warning;
};
/// What is asked of a saved document: bin, closed period, invoiced positions, status, fiscal receipt.
TEditAnswer MayBeEdited(const TDataSet &header);

/// A WZ or PZ some of whose positions are on an invoice.
bool IsWZPZAttached(const TDataSet &header);

/// The user may do that with documents of the kind. He is told when not.
bool CheckKindRight(int kind, TRightOperation operation);
/// Whether he may change a saved document ("opng") or order ("zmng") outright, with no card in which he could only
/// look.
bool MayChangeDocument(const QString &guid, const QString &table = "opng", bool tell = false);
/// What rights allow with a document that is opened.
TRecordAccess AccessByRights(int kind, TRightOperation operation, const std::function<bool()> &isOwn);
/// A saved document is opened. The user is told what stands against changing it. Of a booked one he is asked, and may
/// give up opening it. "warned": he may change it although its period is closed, and knows.
TRecordAccess AccessToDocument(const TDataSet &header, bool *warned = nullptr);

/// The document is about to be saved with these dates. Who may do so in a closed period is warned once.
bool CheckBoundaryDate(const TDataSet &header, bool &warned);

/// Goods cannot be moved to where they are.
QString TransferRefusal(int source, int target);
/// Raises when the user may not issue goods from the one or receive them into the other; 0 stands for none.
void CheckWarehouseRights(int source, int target);
/// Raises when the document may not issue from, or receive into, that other warehouse. Goods are moved only between
/// warehouses of one class.
void CheckNewWarehouse(const TDataSet &header, bool issuing, int warehouse);
/// The user has chosen kind and warehouses of a new document. False when they make no sense; of a receipt he is asked
/// whether it is provisional.
bool ConfirmNewDocument(int kind, int sourceWarehouse, int targetWarehouse, int &temporary);
