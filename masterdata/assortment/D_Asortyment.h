#pragma once

#include "C_Asortyment.h"
#include "shell/start/TModule.h"

/// The assortment: folders, and in them the kinds of goods that new cards are made from.
class TDAsortyment : public QObject
{
    Q_OBJECT
public:
    TDAsortyment();

    TShellAsortymentFolders Folders;
    TShellEAsortyment Items{&Folders};

    /// Folders and items, to be found by symbol, name or the goods' symbol.
    TLookupList Catalogue();
};

extern TModule<TDAsortyment> DAsortyment;
