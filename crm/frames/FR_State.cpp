#include "FR_State.h"

#include "FR_CrmTreeETab.h"
#include "crm/dictionaries/D_SlownikiWB.h"
#include "crm/events/C_ECommision.h"
#include "framework/data/TAskedOnce.h"
#include "framework/props/TSetting.h"
#include "platform/data/EError.h"

static const TSetting<bool> ShowsSubEvents("CRM", "Dynamiczne_info_o_zadaniach_podleglych", true);

TFRState::TFRState(TShlEComsTaskPersist &event) : TFormElement(feGroup, {}, "Stan   ")
{
    const auto isPercent = [](const QVariant &value) {
        if (const auto progress = value.value<TDecimal>(); progress < 0 || progress > 100)
            throw EError("Postęp musi mieścić się między 0 a 100%.");
    };
    QStringList steps;
    for (int percent = 0; percent <= 100; percent += 5)
        steps += QString::number(percent);
    const auto comesFromOutside = [&event] {
        return event.HasRecords() && (event.GetRodzaj() == rzRequest || event.GetRodzaj() == rzConclusion);
    };
    const TKindKey kind = event.HasRecords() ? event.GetKind() : event.DefaultKind;

    const auto count = [&event, answers = std::make_shared<TAskedOnce>()] {
        return event.HasRecords() ? (*answers)({"CALL crm_SubComms(0, ?)", event.GetKeyValue()}).toInt() : 0;
    };
    const auto countText = [count] {
        return count() > 0 ? QString("Zdarzeń podległych: %1").arg(count()) : QString("Brak zdarzeń podległych");
    };

    Children = {Row{Lookup("Status", "Stan:", Lookups::CommisionStatuses).Width(20).Required(),
                    Field("Progress", "Zaawans. %:").Choices(steps).As(ekCombo).Width(7).Required().Check(isPercent)},
                Row{Lookup("Priorytet", "Priorytet:", Lookups::CommisionPriorities).Width(20).Required(),
                    Lookup("typ", "Typ:", Lookups::CommisionTypes(kind)).Width(20)},
                Lookup("source", "Sposób zgłoszenia:", Lookups::CommisionSources).Width(20).Visible(comesFromOutside),
                Field("no_participate_in_calc_parent", "Nie ma wpływu na status nadrzędnego zdarzenia").As(ekCheck),
                Field("no_calc_children", "Nie uwzględniaj zadań podrzędnych w statusie").As(ekCheck),
                Row{Text(countText).Visible([] { return ShowsSubEvents(); }),
                    ::Button("Podległe zadania", [&event] {
                        ShowSubordinateEventsDialog(event.GetKeyValue());
                    }).Enabled([count] { return count() > 0; })}};
}
