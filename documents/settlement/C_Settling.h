#pragma once

#include <QString>

class TINgPoCOMDokumenty;

/// What documents need of the settlements, which depend on them.
class TRozliczeniaGUI
{
public:
    virtual ~TRozliczeniaGUI() = default;

    /// The user chooses what an open document is settled against; true when there is something to save.
    virtual bool SelectAndSettle(TINgPoCOMDokumenty &document) = 0;
};

/// Null while the program has no settlements: nothing is settled then.
extern TRozliczeniaGUI *RozliczeniaGUI;

// Both open the document in that object, and answer whether it was saved.
/// As it is, so that what follows from its settlements is worked out again.
bool ReapplyDocument(TINgPoCOMDokumenty &document, const QString &guid);
bool OpenAndSettle(TINgPoCOMDokumenty &document, const QString &guid);

/// "rozrachunek" has been changed: a user cannot take a document out of the settlements once something has paid it.
void GuardSettlementSwitch(TINgPoCOMDokumenty &document);
