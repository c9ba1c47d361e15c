#include "FR_ZlecKontrakt.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TFieldRef.h"
#include "platform/forms/FormOver.h"
#include "shell/places/SysIds.h"

static TFormElement PlaceLookup(TShellEZlecPersist &record, const QString &field, const QString &caption,
                                const TLookupList &list, int place)
{
    TFormElement lookup = Lookup(field, caption, list).Width(30);
    if (TPlaces::CanOpen(place))
        lookup.Choose([&record, field, place] { TPlaces::Place(place)->ChoiceForField(record[field]); });
    return lookup;
}

static TFormElement CostOrderNumber(const QString &caption)
{
    return Field("nr_zlecenia", caption).Width(24).MaxLength(30).Hint("Pusty numer zostanie nadany przy zapisie.");
}

static TFormElement CostOrderContractor(TShellEZlecPersist &record)
{
    return PlaceLookup(record, "kontrguid", "Kontrahent:", Lookups::Contractors(), siKontrahent);
}

TFRKontrakty::TFRKontrakty(TShellEKontrakty &contract)
    : TFormElement(Over(contract.DS(), Column{CostOrderNumber("Nr kontraktu:"),
                                              Field("uwagi", "Opis:").As(ekText).Width(56).Wide().Required(),
                                              CostOrderContractor(contract)}))
{
}

TFRZlecenie::TFRZlecenie(TShellEZlec &order)
    : TFormElement(Over(
          order.DS(),
          Column{CostOrderNumber("Nr zlecenia:"), Field("opis", "Opis zlecenia:").MaxLength(255).Wide().Required(),
                 Row{CostOrderContractor(order),
                     PlaceLookup(order, "KontraktGUID", "Kontrakt:", Lookups::Contracts(), siKontrakty)
                         .Width(18)
                         .Enabled([&order] { return !order.IsSubOrder(); }),
                     Field("case_GUID", "Prace ogólne")
                         .As(ekCheck)
                         .Marks(GeneralWorkCase, "")
                         .Hint("Konto godzin, które nie należą do zlecenia klienta: konserwacji, sprzątania, postojów.")
                         .Enabled([&order] { return !order.IsSubOrder(); })},
                 Row{Field("data_zamkniecia", "Data zamknięcia:").As(ekDate),
                     Field("nieaktywne", "Nieaktywne").As(ekCheck)}}))
{
}
