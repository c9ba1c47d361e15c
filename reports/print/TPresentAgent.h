#pragma once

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
    void Clear() { FQueue.clear(); }
    /// One preview of all pages, or each printout to its printer or file. True when something came out.
    bool OutputAll(TPresentMode mode, bool clear);

private:
    std::vector<TPrintout> FQueue;
};

extern TPresentAgent PresentAgent;
