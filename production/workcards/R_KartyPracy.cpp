#include "R_KartyPracy.h"

#include "C_KartyPracy.h"
#include "framework/data/SqlWork.h"
#include "framework/props/CompanySettings.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "reports/print/TRAutoPresentRep.h"

static const QString ShopFloorFamily = "KARTY_PRACY", CoatingCard = "PR_ZABANTYKOR";

TModule<TRKartyPracyPresentRep> RKartyPracyPresentRep{ssModules};

TRKartyPracyPresentRep::TRKartyPracyPresentRep()
{
    TRAutoPresentRep::SetPresenter(ShopFloorFamily, this);
}

/// Each also needs its part in fr_pr_KP and its template in fixed/printouts/workcards.sql.
const QList<TWorkCardPaper> &WorkCardPapers()
{
    static const QList<TWorkCardPaper> papers{
        {"PR_KP_W1", "Karta pracy W1", "W1"}, {"PR_KP_W2", "Karta pracy W2", "W2"},
        {"PR_KP_W3", "Karta pracy W3", "W3"}, {"PR_KP_W4_LAP", "Karta pracy W4", "W4_LAP"},
        {"PR_KP_W5", "Karta pracy W5", "W5"}, {"PR_KP_W6", "Karta pracy W6", "W6"}};
    return papers;
}

bool TRKartyPracyPresentRep::OpenPresentData()
{
    if (Scenario == CoatingCard) {
        OpenReportData("frxDBUniversalOne", "CALL pr_PokryciaAntykorozyjne(4, '', 0)");
        return true;
    }
    const QList<TWorkCardPaper> &papers = WorkCardPapers();
    const auto paper =
        std::ranges::find_if(papers, [this](const TWorkCardPaper &one) { return Scenario == one.Scenario; });
    if (paper == papers.end())
        throw EError("To nie jest wydruk karty pracy.");
    const auto set = [&](const char *number) {
        return TSqlText("CALL fr_pr_KP(?, ?, '', '')", GetObjectKeyText(), QString(paper->Part) + number);
    };
    if (OpenReportData("frxDBUniversalOne", set("_1")).IsEmpty())
        throw EError("Tej karty pracy już nie ma.");
    OpenReportData("frxDBUniversalTwo", set("_2"));
    ExternalShell.TableName = "crm_commisions";
    return true;
}

void TRKartyPracyPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    const auto is = [&name](const char *other) { return name.compare(QLatin1String(other), Qt::CaseInsensitive) == 0; };
    if (is("V_FIRMA"))
        value = CompanyShortName();
    else if (is("V_NR_KARTY_ANTYKOROZYJNEJ"))
        value = DialogOptionB.toString().isEmpty() ? "...................." : DialogOptionB; // written in by hand
    else if (is("V_DATA_KARTY_ANTYKOROZYJNEJ"))
        value = DialogOptionA;
}

bool TRKartyPracyPresentRep::PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params,
                                           const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    const int printed = GetPrintedCount();
    if (!TRPresentRepPersist::PresentObject(scenario, objectKey, params, optionA, optionB, mode))
        return false;
    if (scenario != CoatingCard && GetPrintedCount() > printed && User->GetLevel(WorkCardsRight) >= rlEdit &&
        DBScreenApp->AskYesNo("Karta została wydrukowana. Czy zmienić jej status?")) {
        // One that is further on stays there.
        SqlWork->ExecSQL({"UPDATE crm_commisions SET `Status` = 2 WHERE GUID = ? AND `Status` = 1", objectKey});
        WorkCardsChanged({objectKey});
    }
    return true;
}

static QString PaperOfDepartment(const QString &cardGUID)
{
    const QString symbol =
        SqlWork->GetStringValue({"SELECT g.Wydzial FROM crm_commisions C JOIN v_pr_centre g ON g.GUID = C.areaGUID "
                                 "WHERE C.GUID = ?",
                                 cardGUID});
    const QString scenario = "PR_KP_" + QString(symbol).remove(u'-');
    for (const TWorkCardPaper &paper : WorkCardPapers())
        if (scenario == QString(paper.Scenario).remove("_LAP"))
            return paper.Scenario;
    return WorkCardPapers()[1].Scenario;
}

void PrintWorkCard(const QString &cardGUID, TPrintKind kind, const QString &scenario)
{
    if (!cardGUID.isEmpty())
        RKartyPracyPresentRep->PresentObject(scenario.isEmpty() ? PaperOfDepartment(cardGUID) : scenario, cardGUID, {},
                                             {}, {}, TPresentMode(PrintKindToReportMode(kind)));
}
