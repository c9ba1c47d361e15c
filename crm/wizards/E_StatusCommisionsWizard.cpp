#include "E_StatusCommisionsWizard.h"

#include "E_CommisionsWizard.h"
#include "E_NewCommisionsWizard.h"
#include "crm/dictionaries/D_SlownikiWB.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/FR_StartEndDuration.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/forms/TFormValue.h"

namespace {

/// An event that may follow the one whose status is changed.
struct TFollowUp
{
    enum TTie { Independent, Copy, Child };
    bool IsTask;
    TTie Tie;
    const char *Caption, *Explanation;
};

const TFollowUp FollowUps[] = {
    {true, TFollowUp::Copy, "nowe zainicjowane zadanie z aktualnego",
     "Tworzone jest nowe zainicjowane zadanie z aktualnego. \nKreowane zadanie jest inicjowane danymi z aktualnego "
     "zadania (sklonowane). \nKreowane zadanie nie ma wpływu na aktualne zdarzenie."},
    {false, TFollowUp::Copy, "nowe zainicjowane zdarzenie z aktualnego",
     "Tworzone jest nowe zainicjowane zdarzenie z aktualnego. \nKreowane zdarzenie jest inicjowane danymi z "
     "aktualnego zdarzenia (sklonowane). \n(Kreowane zdarzenie nie jest zadaniem)"},
    {true, TFollowUp::Independent, "nowe niezależne zadanie",
     "Tworzone jest nowe niezależne zadanie. \nKreowane zadanie nie ma wpływu na aktualne zdarzenie."},
    {true, TFollowUp::Child, "nowe zadanie powiązane z aktualnym zdarzeniem",
     "Tworzone jest nowe potomne zadanie (powiązane z aktualnym zdarzeniem) \nUwaga: zadanie podległe zmienia status "
     "zdarzenia nadrzędnego, który zależy od zdarzeń podległych."},
    {false, TFollowUp::Independent, "nowe niezależne zdarzenie",
     "Tworzone jest nowe niezależne zdarzenie. \n(Kreowane zdarzenie nie jest zadaniem)"},
    {false, TFollowUp::Child, "nowe potomne zdarzenie (powiązane z aktualnym zdarzeniem)",
     "Tworzone jest nowe potomne zdarzenie (powiązane z aktualnym zdarzeniem) \nUwaga: zdarzenie podległe może zmienić "
     "status zdarzenia nadrzędnego. \n(Kreowane zdarzenie nie jest zadaniem)"}};

TChoices OfferedStatuses()
{
    TDataSet &rows = *TLookupList(Lookups::CommisionStatuses).DataSet;
    rows.Open();
    TChoices statuses;
    ReadEachRow(rows, [&] {
        const int status = rows["statusID"]->AsInteger();
        statuses += {status, rows["statusName"]->AsString(), CommisionStatusIcon(CommisionStatusImageIndex(status, 0))};
    });
    return statuses;
}

class TEStatusCommisionsWizard : public TECommisionsWizard
{
public:
    TEStatusCommisionsWizard(TShlEComsPersist &event, int status, TStatusWizardMode mode);

    /// Nothing when the user wants none.
    std::optional<TInitCommsFlags> FollowUpEvent() const;

protected:
    bool ApplyResult() override;

private:
    void AddStatusPage();
    void AddChangePages();
    void AddFollowUpPages();

    TShlEComsPersist &FEvent;
    const TStatusWizardMode FMode;
    int FStatus;
    QString FComment;
    bool FCreates = false;
    int FFollowUp = 0;
};

TEStatusCommisionsWizard::TEStatusCommisionsWizard(TShlEComsPersist &event, int status, TStatusWizardMode mode)
    : TECommisionsWizard("EStatusCommisionsWizard", "Zmiana status ", "OK", Qt::NoModifier), FEvent(event), FMode(mode),
      FStatus(status)
{
    if (mode != swFollowOnly && status == AnyStatus)
        AddStatusPage();
    if (mode == swFull)
        AddChangePages();
    if (mode != swSimple)
        AddFollowUpPages();
    Modal = mode != swSimple || status == AnyStatus; // else nothing is left to ask
}

void TEStatusCommisionsWizard::AddStatusPage()
{
    const TChoices statuses = OfferedStatuses();
    FStatus = FEvent["Status"]->AsInteger();
    AddPage({.Title = "Status zdarzenia",
             .SubTitle = "Wybierz status zdarzenia",
             .Form = Form{Input(FStatus).Choices(statuses).As(ekList).Lines(int(statuses.size())).Wide()}});
}

void TEStatusCommisionsWizard::AddChangePages()
{
    const auto change = [this] { return FEvent.GetCaption() + "\nNowy status: " + CommisionStatusName(FStatus); };
    AddPage({.Title = "Komentarz do zmiany statusu",
             .SubTitle = "Podaj opis jako komentarz do zmiany statusu",
             .Form = Form{Text(change).Heading(), Group{"Opis", Input(FComment).Lines(6).Width(60).Wide()}}});
    if (FEvent.GetRodzaj() != rzTask)
        return;
    AddPage({.Title = "Zmiana statusu zadania",
             .SubTitle = "Wpisz dane dotyczące zadania (rozpoczęcie, faktyczny czas realizacji itp).",
             .Form = Form{Field("Temat", "Temat:").Wide(),
                          TFRStartEndDuration(TFRStartEndDuration::trActual, [] { return rzTask; }),
                          Field("Opis", "Opis:").Lines(4).Wide()},
             .Source = ValuesOf(FEvent.DS())});
}

void TEStatusCommisionsWizard::AddFollowUpPages()
{
    AddPage({.Title = "Zdarzenia ...",
             .SubTitle = "Czy chcesz kreować następne zdarzenia...?",
             .Form = Form{
                 Text("Czy chcesz zmieniając status zdarzenia, skreować nowe zdarzenia (np. zadanie) ?  "),
                 Input(FCreates)
                     .Choices({{false, "Nie chcę kreować zdarzeń"}, {true, "Tak chcę kreować zdarzenia (zadania) "}})
                     .As(ekList)}});
    // A task that is being closed gets only tasks below it.
    const int offered = int(std::size(FollowUps)) - (FMode != swFollowOnly && FEvent.GetRodzaj() == rzTask);
    TChoices choices;
    for (int i = 0; i < offered; ++i)
        choices += {i, FollowUps[i].Caption, {}};
    AddPage({.Title = "Kreowanie zdarzeń",
             .SubTitle = "Podaj kontekst kreowania nowych zdarzeń...",
             .Form = Form{Group{"Chcę kreować ...", Input(FFollowUp).Choices(choices).As(ekList)},
                          Text([this] { return QString(FollowUps[FFollowUp].Explanation); }).Lines(4)},
             .Enabled = [this] { return FCreates; }});
}

bool TEStatusCommisionsWizard::ApplyResult()
{
    if (FMode == swFollowOnly)
        return true;
    FEvent.SetPendingComment(FComment);
    return FEvent.ApplyChosenStatus(FStatus);
}

std::optional<TInitCommsFlags> TEStatusCommisionsWizard::FollowUpEvent() const
{
    if (!FCreates)
        return {};
    const TFollowUp &chosen = FollowUps[FFollowUp];
    TInitCommsFlags init{.Kind = chosen.IsTask || chosen.Tie == TFollowUp::Child ? rzTask : rzRequest,
                         .ParentGUID = chosen.Tie == TFollowUp::Independent ? QString() : FEvent.GetKeyValue(),
                         .NoParent = chosen.Tie == TFollowUp::Copy};
    if (chosen.IsTask)
        init.AllowedKinds = {rzTask};
    else if (chosen.Tie == TFollowUp::Child)
        init.AllowedKinds = KindDefinition(FEvent.GetRodzaj()).LinkKinds;
    return init;
}

} // namespace

/// Contracts and orders have a right of their own.
static bool MayChangeStatus(const QString &event)
{
    const QVariantList kind =
        SqlWork->GetRowValues({"SELECT Rodzaj, PodRodzaj FROM crm_commisions WHERE GUID = ?", event});
    return User->GetLevel(RightOfKind({kind.value(0).toInt(), kind.value(1).toInt()})) >= rlCreate;
}

QString ExecuteStatusCommisionsWizard(const QString &key, int status, TStatusWizardMode mode)
{
    TShlEComsPersist event;
    if (key.isEmpty() || !CheckCommisionAccessWithMessage(key))
        return {};
    RefuseShopFloorKinds(key);
    if (!event.OpenEvent(key))
        return {};
    if (!MayChangeStatus(key)) {
        ShowPermissionMessage(rlEdit, RightOfKind(event.GetKind()));
        return {};
    }
    TEStatusCommisionsWizard wizard(event, status, mode);
    if (!wizard.Execute())
        return {};
    const std::optional<TInitCommsFlags> next = wizard.FollowUpEvent();
    const QString made = next ? ExecuteNewCommisionsWizard(*next) : QString();
    return made.isEmpty() ? key : made;
}

/// Nothing when the user thinks better of it.
static std::optional<int> AskStatusOf(const QStringList &events, int status)
{
    if (status != AnyStatus) {
        const QString question = QString("Liczba zdarzeń: %1.\nCzy nadać im status \"%2\"?\n\n")
                                     .arg(QString::number(events.size()), CommisionStatusName(status));
        const QString names = NamesInLines(events.size(), [&](qsizetype i) { return events[i]; });
        return DBScreenApp->AskYesNo(question + names) ? std::optional(status) : std::nullopt;
    }
    const TChoices statuses = OfferedStatuses();
    QStringList names;
    for (const TChoice &offered : statuses)
        names += offered.Text;
    const int chosen = DBScreenApp->ChooseRadio("Jaki status nadać wybranym pozycjom?", names);
    return chosen < 0 ? std::nullopt : std::optional(statuses[chosen].Value.toInt());
}

void ChangeStatusOfEvents(const QVariantList &keys, int status)
{
    QStringList names;
    for (const QVariant &event : keys)
        names += SqlWork->GetStringValue(
            {"SELECT TRIM(CONCAT(nrwewn, ' ', Temat)) FROM crm_commisions WHERE GUID = ?", event});
    const std::optional<int> chosen = AskStatusOf(names, status);
    if (!chosen)
        return;
    QMap<QString, QStringList> refused; // by reason
    {
        DBScreenApp->ProgressWait("Wykonuje operacje zmiany statusu dla zaznaczonych");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        for (int done = 0; const QVariant &event : keys) {
            DBScreenApp->ProgressText(QString("dla zdarzenia %1 z %2").arg(done + 1).arg(keys.size()));
            const QString &name = names[done++];
            try {
                if (CheckCommisionAccess(event.toString()) && MayChangeStatus(event.toString()))
                    SetCommisionStatus(event.toString(), *chosen);
                else
                    refused["Nie masz uprawnień do tych zdarzeń."] += name;
            } catch (const EAbort &) {
                throw;
            } catch (const EError &error) {
                refused[error.Message()] += name;
            }
        }
    }
    for (const auto &[reason, events] : refused.asKeyValueRange())
        DBScreenApp->ShowWarning("Nie zmieniono statusu:\n" + events.join('\n') + "\n\n" + reason);
}
