#pragma once

#include <QStringList>
#include <QVariant>

#include <functional>
#include <vector>

#include "TPrintOutput.h"

/// Finished printouts that wait for each other: whoever prints several objects lets each presenter only prepare its
/// pages (parameter "OnlyPrepare=1"), and has all of them put out together.
///
///     for (const QString &document : documents)
///         RSTZTMGPresentRep->PresentObject(scenario, document, "OnlyPrepare=1");
///     PresentAgent.OutputAll(pmPreview, true);
class TPresentAgent
{
public:
    void Add(const TPrintout &printout) { FQueue.push_back(printout); }
    void Clear() { *this = {}; }
    /// One preview of all pages, or each printout to its printer or file. True when something came out.
    bool OutputAll(TPresentMode mode, bool clear);
    /// A printer has taken what was put out last, maybe from its preview.
    bool HasPrinted() const { return FPrinted; }

    QString AccountOfSeries; // which the letters of a series go out from

private:
    std::vector<TPrintout> FQueue;
    bool FPrinted = false;
};

extern TPresentAgent PresentAgent;

/// Printing or mailing one after another: whatever does not come out is left, and told of when the others are done.
class TPresentSeries
{
public:
    explicit TPresentSeries(int count) : FCount(count) {}

    /// False when it has been left. After two in a row, as when the mail server is gone, the user may leave the rest.
    bool Present(const QString &name, const std::function<bool()> &present);
    /// True when nothing was left; else the user knows what, unless it was the only one.
    bool Finish(TPresentMode mode) const;

private:
    const int FCount;
    int FTried = 0, FLeftInRow = 0;
    bool FStopped = false;
    QStringList FLeft, FUnconfirmed; // the server may have taken these letters
};

/// A printout about each of several records: a letter for each, else all in one preview or on one printer. They are
/// prepared with the parameters given; letters have "Seryjna=1", and nobody is asked for each of them anew.
bool PresentEach(const QVariantList &keys, TPresentMode mode, const std::function<QString(const QVariant &key)> &nameOf,
                 const std::function<bool(const QVariant &key, const QString &params)> &present);
