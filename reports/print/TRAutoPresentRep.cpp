#include "TRAutoPresentRep.h"

#include <QVariantList>

#include "TRCallPresentRep.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"

TModule<TRAutoPresentRep> RAutoPresentRep;

static QHash<QString, QPointer<TRPresentRepPersist>> Presenters;

void TRAutoPresentRep::SetPresenter(const QString &family, TRPresentRepPersist *presenter)
{
    Presenters[family] = presenter;
}

/// Scenarios that nobody else knows bring their statements themselves. A company's own that is offered for a kind of
/// document is one of documents, whether it says so or not.
TRPresentRepPersist &TRAutoPresentRep::PresenterOf(const QString &scenario)
{
    const QString family = SqlWork->GetStringValue({"SELECT IF(s.Prezenter = '' "
                                                    "AND EXISTS (SELECT 1 FROM rep_obj_links l "
                                                    "WHERE l.scenarioGUID = s.GUID AND l.typ = ?), ?, s.Prezenter) "
                                                    "FROM rep_scenariusze s "
                                                    "WHERE s.GUID = ?",
                                                    DocumentFamily, DocumentFamily, scenario});
    TRPresentRepPersist *const known = Presenters.value(family);
    return known ? *known : *RCallPresentRep;
}

bool TRAutoPresentRep::PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params,
                                     const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    Scenario = scenario;
    DialogOptionA = optionA;
    DialogOptionB = optionB;
    if (!Scenario.isEmpty()) {
        TRPresentRepPersist &presenter = PresenterOf(Scenario);
        const bool done = presenter.PresentObject(Scenario, objectKey, params, optionA, optionB, mode);
        FPresentState = presenter.GetPresentState();
        return done;
    }

    const QVariantList object = SqlWork->GetRowValues(
        {"SELECT ? AS family, rodzaj, rodzaj_typ FROM opng WHERE GUID = ? UNION ALL "
         "SELECT ?, rodzaj, rodzaj_typ FROM zmng WHERE GUID = ? UNION ALL SELECT 'TOWR', 0, 0 FROM TowrNg "
         "WHERE GUID = ? UNION ALL SELECT 'CRM', 0, 0 FROM crm_commisions WHERE GUID = ? LIMIT 1",
         DocumentFamily, objectKey, DocumentFamily, objectKey, objectKey, objectKey});
    if (object.isEmpty())
        return false;
    const QString family = object[0].toString();
    if (family == DocumentFamily) {
        // A document's kind says what can be printed; an order has one, too.
        Params = TPrintParams(params, u';');
        bool isNumber = false;
        const int other = Params["WymusRodzaj"].toInt(&isNumber);
        if (!ChooseScenarioByKind(isNumber ? other : object[1].toInt(), object[2].toInt()))
            return false;
    }
    // When nothing was chosen, whoever prints such objects knows what is usual.
    TRPresentRepPersist *const presenter =
        Scenario.isEmpty() ? Presenters.value(family).data() : &PresenterOf(Scenario);
    return presenter && presenter->PresentObject(Scenario, objectKey, params, optionA, optionB, mode);
}

bool TRAutoPresentRep::PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell,
                                    const QString &params, const QVariant &optionA, const QVariant &optionB,
                                    TPresentMode mode)
{
    return PresenterOf(scenario).PresentShell(scenario, shell, params, optionA, optionB, mode);
}

bool TRAutoPresentRep::PresentKey(const QString &scenario, const QVariant &secondKey, const QString &params,
                                  const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    return PresenterOf(scenario).PresentKey(scenario, secondKey, params, optionA, optionB, mode);
}

bool TRAutoPresentRep::PresentText(const QString &scenario, const QString &text, const QString &params,
                                   const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    return PresenterOf(scenario).PresentText(scenario, text, params, optionA, optionB, mode);
}

void TRAutoPresentRep::PresentList(const QString &scenario, TPersistentDataSetBrowseShell *shell, TPrintKind kind)
{
    PresentShell(scenario, shell, {}, {}, {}, TPresentMode(PrintKindToReportMode(kind)));
}
