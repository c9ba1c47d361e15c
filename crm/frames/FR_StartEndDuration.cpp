#include "FR_StartEndDuration.h"

#include "crm/events/C_CommisionKinds.h"
#include "crm/events/C_CommisionTimes.h"
#include "platform/data/Durations.h"
#include "platform/data/EError.h"

TTimeControls TTimeControls::OfKind(int kind)
{
    const bool hasRange = KindDefinition(kind).UsesTimeRange;
    const bool hasTerm = hasRange || kind == rzRequest || kind == rzConclusion;
    return {.StartTime = hasTerm,
            .Duration = hasTerm,
            .End = QList<int>{rzStage, rzMeeting, rzVisit, rzTerm, rzAgreement}.contains(kind),
            .DeadLine = hasTerm,
            .DeadLineTime = hasRange};
}

TFormElement HoursField(const QString &name, const QString &caption)
{
    const auto isLength = [](const QVariant &hours) {
        if (hours.value<TDecimal>() < 0)
            throw EError("Czas trwania nie może być ujemny.");
    };
    return Field(name, caption).Format("TH#w#pd#pw").Choices(DurationPickList()).As(ekCombo).Width(16).Check(isLength);
}

TFRStartEndDuration::TFRStartEndDuration(TRange range, const std::function<int()> &kind, const TTimeWords &words)
    : TFormElement(feGroup, {}, range == trPlanned ? "Zakres czasowy" : "Faktyczny zakres czasowy")
{
    const auto asked = [kind](bool TTimeControls::*control) {
        return [=] { return !kind || TTimeControls::OfKind(kind()).*control; };
    };
    const auto day = [](const QString &name, const QString &caption) {
        return Field(name, caption).As(ekDate).Width(10);
    };
    const auto hour = [](const QString &name) { return Field(name).As(ekTime).Width(6); };
    const auto isOffer = [kind] { return kind && kind() == rzAgreement; };
    const auto hasEnd = asked(&TTimeControls::End);
    const QString validTo = words.End == TTimeWords().End ? "Ważność do" : words.End;
    const QString prefix = range == trPlanned ? "" : "Work_";
    const QString start = prefix + "StartTime", end = prefix + "EndTime";
    // A day of work has eight hours; a leave, an offer, a contract or an order lasts from day to day.
    const auto isOrder = [kind] { return kind && (kind() == rzPlan || kind() == rzOrder); };
    const auto lasts = [=, isAsked = asked(&TTimeControls::Duration)](bool isByCalendar) {
        return [=] { return isAsked() && isByCalendar == (range == trPlanned && (hasEnd() || isOrder())); };
    };
    const TFormElement length = HoursField(prefix + "Duration", "Trwa przez:");

    Children = {Row{day(start, words.Start), hour(start).Visible(asked(&TTimeControls::StartTime)),
                    TFormElement(length).Visible(lasts(false)), TFormElement(length).Format("TH").Visible(lasts(true))},
                Row{day(end, words.End), hour(end)}.Visible([=] { return hasEnd() && !isOffer(); }),
                Row{day(end, validTo), hour(end)}.Visible(isOffer)};
    const auto hasHour = [asksHour = asked(&TTimeControls::DeadLineTime)] {
        return asksHour() && !DeadlineEndsItsDay();
    };
    if (range == trPlanned)
        Children.push_back(Row{day("DeadLine", words.DeadLine), hour("DeadLine").Visible(hasHour)}.Visible(
            asked(&TTimeControls::DeadLine)));
}
