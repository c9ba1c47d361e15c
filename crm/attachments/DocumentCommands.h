#pragma once

#include "framework/forms/TActionCore.h"

class TFGridList;
class TShlDokumenty;
struct TDropped;

// What the list of all documents and the frame of one record's have in common.

/// For the current document: opening, saving to the disk, its persons, its log.
QList<TCommand> DocumentCommands(TShlDokumenty &list, const std::function<bool()> &readOnly);
/// Files go through the card, a text is stored at once.
void AttachDropped(TShlDokumenty &list, const TDropped &dropped);
/// Pictures by type; those of other records are blue.
void ShowDocumentLooks(TFGridList &grid, TShlDokumenty &list);
QIcon IconOfDocument(const TShlDokumenty &list);
