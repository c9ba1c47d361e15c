#include "TPresentAgent.h"

#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"
#include "platform/mail/Smtp.h"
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

static bool Preview(std::vector<TPrintout> printouts, TPrintOutput &output)
{
    for (TPrintout &printout : printouts)
        printout.DoEvent(ceBeforeOutput);
    if (printouts.empty() || !output.Output(Joined(printouts), pmPreview))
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
    TPrintOutput output;
    const auto count = qScopeGuard([&] { FPrinted = output.PrintedCount > 0; });
    if (mode == pmPreview)
        return Preview(printouts, output);
    bool done = false;
    for (const TPrintout &printout : printouts)
        done = output.Output(printout, mode) || done;
    return done;
}

bool TPresentSeries::Present(const QString &name, const std::function<bool()> &present)
{
    ++FTried;
    QStringList *left = &FLeft;
    QString reason;
    try {
        if (!FStopped && present()) {
            FLeftInRow = 0;
            return true;
        }
    } catch (const EConnectionLost &) { // so would all others
        throw;
    } catch (const EUnconfirmedLetter &) {
        left = &FUnconfirmed;
    } catch (const EError &error) {
        reason = error.Message();
    }
    *left += reason.isEmpty() ? name : name + ": " + reason;
    if (!FStopped && ++FLeftInRow % 2 == 0 && FTried < FCount)
        FStopped = !DBScreenApp->AskYesNo("Dwa kolejne dokumenty nie wyszły.\nCzy próbować z następnymi?");
    return false;
}

bool TPresentSeries::Finish(TPresentMode mode) const
{
    constexpr int linesOnScreen = 20;
    QStringList told;
    for (const auto &[heading, left] : {std::pair(mode == pmMail ? "Nie wysłano:\n" : "Nie wydrukowano:\n", FLeft),
                                        {"Serwer poczty nie potwierdził; nie wiadomo, czy doszły:\n", FUnconfirmed}})
        if (!left.isEmpty())
            told += heading + left.join(left.size() > linesOnScreen ? ", " : "\n");
    if (FCount > 1)
        DBScreenApp->ShowWarning(told.join("\n\n"));
    return told.isEmpty();
}

bool PresentEach(const QVariantList &keys, TPresentMode mode, const std::function<QString(const QVariant &key)> &nameOf,
                 const std::function<bool(const QVariant &key, const QString &params)> &present)
{
    const auto forget = qScopeGuard([] { PresentAgent.Clear(); });
    if (mode == pmMail) { // each gets his own
        TPresentSeries letters(int(keys.size()));
        for (const QVariant &key : keys)
            letters.Present(nameOf(key), [&] { return present(key, keys.size() > 1 ? "Seryjna=1" : ""); });
        return letters.Finish(mode);
    }
    {
        DBScreenApp->ProgressStart(akCopyFiles, "Przygotowanie wydruków...");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        DBScreenApp->ProgressSetRange(0, int(keys.size()));
        DBScreenApp->ProgressSetCancelVisible(true);
        for (const QVariant &key : keys) {
            // One printer is chosen for all.
            present(key, &key == &keys.first() ? "OnlyPrepare=1" : "OnlyPrepare=1;PrintWithNoDialogs=1");
            DBScreenApp->ProgressStepBy(1, {});
            DBScreenApp->ProcessMessages();
            if (DBScreenApp->ProgressCancelled())
                return false;
        }
    }
    return PresentAgent.OutputAll(mode, true);
}
