#include "E_KontraktyZlecenia.h"

#include "FR_ZlecKontrakt.h"
#include "crm/frames/FR_State.h"
#include "masterdata/prices/C_SeenPrices.h"

TEKontraktyZlecenia::TEKontraktyZlecenia(TShellEKontraktyZlecenia &event)
    : TECommisionCard("EKontraktyZlecenia", event), FEvent(event)
{
}

void TEKontraktyZlecenia::UpdateCaption()
{
    TECommisionCard::UpdateCaption();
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
                   TFRState(FEvent)},
               Field("Opis", "Opis zdarzenia:").Lines(4).Wide());
    DescribePersons(pages, "  &2 Osoby  ");
    DescribeLog(pages, "  &3 Komentarze i czas pracy  ");
    DescribeExtras(pages);
}

TEZlec::TEZlec(TShellEZlecPersist &record) : TEData("EZlec"), FRecord(record)
{
    SetDisplayField("nr_zlecenia");
}

void TEZlec::Describe(TEditorPages &pages)
{
    auto *const order = qobject_cast<TShellEZlec *>(&FRecord);
    if (!order) {
        pages.Page("Kontrakt", TFRKontrakty(static_cast<TShellEKontrakty &>(FRecord)));
        return;
    }
    pages.Page("&1 Zlecenie", TFRZlecenie(*order));
    pages.Page("&2 Kalkulacja", TFRKalkulacja(*order)).Visible(SeesCosts);
    pages.Page("&3 Księgowanie", TFRKsiegowanie(*order));
}
