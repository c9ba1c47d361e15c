#pragma once

#include <QString>

class TINgPoCOMDokumenty;

/// What documents need of the settlements and cash desks, which depend on them.
class TRozliczeniaGUI
{
public:
    virtual ~TRozliczeniaGUI() = default;

    /// The user chooses what a saved document is settled against; true when something has changed.
    virtual bool SelectAndSettle(TINgPoCOMDokumenty &document) = 0;
    /// What is open of a document that is paid at once gets its cash or bank document. Others stay as they are. One
    /// that was paid in another way before it was edited may have such a payment left.
    virtual void PayAtOnce(const QString &guid, int formerMethod) = 0;
};

/// Null while the program has no settlements: nothing is settled then.
extern TRozliczeniaGUI *RozliczeniaGUI;

/// First in the save of a document that gets another day: those that it is settled with follow.
void HoldSettled(const QString &guid);
/// Last in every save of a document: the server works out what it has settled, and refuses one that is worth less.
void RecomputeSettled(const QString &guid);

/// Opens the document in that object to look at it, and has the user settle it; true when something has changed.
bool OpenAndSettle(TINgPoCOMDokumenty &document, const QString &guid);

/// "rozrachunek" has been changed: a user cannot take a document out of the settlements once something has paid it.
void GuardSettlementSwitch(TINgPoCOMDokumenty &document);
