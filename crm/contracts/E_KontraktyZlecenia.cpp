#include "E_KontraktyZlecenia.h"

#include "FR_ZlecKontrakt.h"
#include "crm/dictionaries/D_SlownikiWB.h"
#include "crm/frames/FR_CrmLog.h"
#include "crm/frames/FR_LogEditor.h"
#include "crm/frames/FR_StartEndDuration.h"
#include "crm/links/FR_OsobyLink.h"
#include "platform/data/EError.h"

TEKontraktyZlecenia::TEKontraktyZlecenia(TShellEKontraktyZlecenia &event) : TEData("EKontraktyZlecenia"), FEvent(event)
{
    SetDisplayField("Temat");
    CanAppend = false; // new ones come from the wizard
    event.Interactive = true;
}

void TEKontraktyZlecenia::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle("Edycja kartoteki zleceń");
}

void TEKontraktyZlecenia::Describe(TEditorPages &pages)
{
    const auto has = [this](const TShellEZlecPersist *row) { return [=, this] { return FEvent.CostOrder() == row; }; };
    pages.Page("  &1 Dane ogólne  ", TFRKontrakty(FEvent.Kontrakt).Visible(has(&FEvent.Kontrakt)),
               TFRZlecenie(FEvent.Zlecenie).Visible(has(&FEvent.Zlecenie)),
               Field("Temat", "Tytuł:").Wide().Visible(has(nullptr)),
               Row{TFRStartEndDuration(TFRStartEndDuration::trPlanned,
                                       [this] { return FEvent.HasRecords() ? FEvent.GetRodzaj() : rzOrder; }),
                   StateForm()},
               Field("Opis", "Opis zdarzenia:").Lines(4).Wide());
    const auto persons = [this](int level) {
        auto *const frame = new TFROsobyLink(FEvent.Persons, level);
        frame->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        return Control(frame);
    };
    pages.Page("  &2 Osoby  ", Row{Column{persons(plResponsible), persons(plInformed)},
                                   Column{persons(plPerformer), persons(plClient)}});
    pages.Page("  &3 Komentarze i czas pracy  ", LogForm());
}

TFormElement TEKontraktyZlecenia::StateForm()
{
    const auto isPercent = [](const QVariant &value) {
        if (const auto progress = value.value<TDecimal>(); progress < 0 || progress > 100)
            throw EError("Postęp musi mieścić się między 0 a 100%.");
    };
    return Group{"Stan", Lookup("Status", "Status:", Lookups::CommisionStatuses).Width(22).Required(),
                 Lookup("Priorytet", "Priorytet:", Lookups::CommisionPriorities).Width(22).Required(),
                 Row{Field("Progress", "Postęp:").Width(6).Required().Check(isPercent),
                     Shown("AGG_Progress", "Postęp całk.:").Width(6), Shown("Work_Duration", "Fakt. czas:").Width(12)}};
}

TFormElement TEKontraktyZlecenia::LogForm()
{
    auto *const log = new TFRLogTasks("EKontraktyZlecenia_Log", DS());
    log->MayChange = [this] { return !IsReadOnly(); };
    log->TimeSheetTarget = [this] { FEvent.SetTimeSheet(); };
    return Column{TFRLogEditor(FEvent), Group{"Wykonano czynności", Control(log)}};
}

TEZlec::TEZlec(TShellEZlecPersist &record) : TEData("EZlec"), FRecord(record)
{
    SetDisplayField("nr_zlecenia");
}

void TEZlec::Describe(TEditorPages &pages)
{
    if (auto *const order = qobject_cast<TShellEZlec *>(&FRecord))
        pages.Page("Zlecenie", TFRZlecenie(*order));
    else
        pages.Page("Kontrakt", TFRKontrakty(static_cast<TShellEKontrakty &>(FRecord)));
}
