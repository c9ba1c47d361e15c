#include "TPresentAgent.h"

#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"
#include "platform/reports/TPreparedPages.h"

TPresentAgent PresentAgent;

/// The pages of all of them, as one printout.
static TPrintout Joined(const std::vector<TPrintout> &printouts)
{
    TPrintout all{printouts.front().Item, printouts.front().Pages};
    if (printouts.size() == 1)
        return all;
    all.Pages = std::make_shared<TPreparedPages>();
    all.Pages->Title = QString("%1 (razem %2)").arg(printouts.front().Pages->Title).arg(printouts.size());
    for (const TPrintout &one : printouts)
        all.Pages->Add(*one.Pages);
    all.Pages->Complete();
    return all;
}

static bool Preview(std::vector<TPrintout> printouts)
{
    for (TPrintout &printout : printouts)
        printout.DoEvent(ceBeforeOutput);
    if (printouts.empty() || !TPrintOutput().Output(Joined(printouts), pmPreview))
        return false;
    for (TPrintout &printout : printouts)
        printout.DoEvent(ceAfterOutput);
    return true;
}

bool TPresentAgent::OutputAll(TPresentMode mode, bool clear)
{
    const std::vector<TPrintout> printouts = FQueue;
    if (clear)
        Clear();
    if (mode == pmPreview)
        return Preview(printouts);
    TPrintOutput output;
    bool done = false;
    for (const TPrintout &printout : printouts)
        done = output.Output(printout, mode) || done;
    return done;
}

bool TPresentSeries::Present(const QString &name, const std::function<bool()> &present)
{
    ++FTried;
    QString reason;
    try {
        if (!FStopped && present()) {
            FLeftInRow = 0;
            return true;
        }
    } catch (const EConnectionLost &) { // so would all others
        throw;
    } catch (const EError &error) {
        reason = error.Message();
    }
    FLeft += reason.isEmpty() ? name : name + ": " + reason;
    if (!FStopped && ++FLeftInRow % 2 == 0 && FTried < FCount)
        FStopped = !DBScreenApp->AskYesNo("Dwa kolejne dokumenty nie wyszły.\nCzy próbować z następnymi?");
    return false;
}

bool TPresentSeries::Finish(TPresentMode mode) const
{
    constexpr int linesOnScreen = 20;
    if (FCount > 1 && !FLeft.isEmpty())
        DBScreenApp->ShowWarning((mode == pmMail ? "Nie wysłano:\n" : "Nie wydrukowano:\n") +
                                 FLeft.join(FLeft.size() > linesOnScreen ? ", " : "\n"));
    return FLeft.isEmpty();
}
