#include "TPresentAgent.h"

#include "platform/reports/TPreparedPages.h"

TPresentAgent PresentAgent;

/// The pages of all of them, as one printout.
static TPrintout Joined(const std::vector<TPrintout> &printouts)
{
    if (printouts.size() == 1)
        return printouts.front();
    TPrintout all{printouts.front().Item, std::make_shared<TPreparedPages>()};
    all.Pages->Title = printouts.front().Pages->Title;
    for (const TPrintout &one : printouts)
        all.Pages->Add(*one.Pages);
    all.Pages->Complete();
    return all;
}

bool TPresentAgent::OutputAll(TPresentMode mode, bool clear)
{
    const std::vector<TPrintout> printouts = FQueue;
    if (clear)
        Clear();
    TPrintOutput output;
    if (mode == pmPreview)
        return !printouts.empty() && output.Output(Joined(printouts), mode);
    bool done = false;
    for (const TPrintout &printout : printouts)
        done = output.Output(printout, mode) || done;
    return done;
}
