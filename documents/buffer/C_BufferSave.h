#pragma once

#include <QString>

class TClientDataSet;
class TShellOpngE;
struct TServerMessage;

/// Shows what stands against a save, or speaks for care. False when it may not be. Without a clerk only refusals count.
bool AcceptChecks(const QList<TServerMessage> &messages, const QString &document, bool asks);

/// The way of a buffer into the database: the same for its window, for a program without one, and for what somebody has
/// left behind.
class TBufferSave
{
public:
    /// Its rows on the screen come first: what the server lacks of them is sent, or nothing is saved.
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

private:
    bool CompletePositions();
    bool PassesChecks() const;
    bool FindShortages(bool silent, bool &repair) const;
    bool IsBlockedOnItsDay() const;
    bool AcceptsContractor() const;
    void WriteLog(TClientDataSet *before) const;
    void Follow();

    const QString FDocument;
    TShellOpngE *const FHeader = nullptr;
    const bool FAsks = true;
};
