#pragma once

#include <QStringList>

#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"

class TClientDataSet;
class TDataSet;
class TShellOpngE;
struct TServerMessage;

/// Shows what stands against a save, or speaks for care. False when it may not be. Without a clerk only refusals count.
/// To what the save itself would refuse he may have agreed, which goes with it.
bool AcceptChecks(const QList<TServerMessage> &messages, const QString &document, bool asks, QString &agreed,
                  QString &refusedField);
/// Leads to that field; a number is that of a position, which becomes the current one.
EAbort RefusalAt(const QString &refusedField, TDataSet &positions, const char *quantity = "ilosc");
/// After them: whether this user may change the stock of the warehouses concerned, and whether there is enough on the
/// document's day, or the clerk accepts that there is not. That is logged when it is saved so.
bool AcceptMoves(const QString &document, bool saves);

/// What a document was stored with; nothing for a new one.
struct TOwed
{
    TDecimal Gross;
    QString Contractor;
};
/// Only a document that adds to what its contractor owes is held against his limits. The rest is as
/// CheckLimitsOfDocument has it.
bool AcceptContractor(const TDataSet &header, const TOwed &before, const QStringList &notes, bool issuesMore);

/// The way of a buffer into the database: the same for its window, for a program without one, and for what somebody has
/// left behind.
class TBufferSave
{
public:
    /// The document's rows on the screen come first: what the server lacks of them is sent, or nothing is saved.
    explicit TBufferSave(TShellOpngE &header);
    /// Nobody has it open.
    explicit TBufferSave(const QString &document) : FDocument(document) {}

    /// False when it may not be; the user has been told. A failure raises and leaves the buffer as it is.
    bool Run();
    /// All that comes before. Without a clerk only refusals count.
    bool Check();
    /// Without the checks that only warn or ask: the server refuses by the same list.
    void Apply();

    /// Silent: a shortage is only shown, and nobody is asked to have it mended.
    bool CheckStockShortages(bool silent);
    /// There is too little of something, and the clerk would rather mend these herself.
    QVariantList ShortPositions() const { return FShortPositions; }
    /// Where he has to go on typing, as far as that is known.
    QString RefusedField() const { return FRefusedField; }

private:
    bool CompletePositions();
    bool PassesChecks(const QString &about);
    bool FindShortages(bool silent, bool &repair);
    bool AcceptsStock(bool silent, bool saves);
    bool AcceptsContractor() const;
    void WriteLog(TClientDataSet *before) const;
    void Follow();

    const QString FDocument;
    TShellOpngE *const FHeader = nullptr;
    const bool FAsks = true;
    QString FAgreed, FRefusedField;
    QVariantList FShortPositions;
};
