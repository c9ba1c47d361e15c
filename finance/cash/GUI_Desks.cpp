#include "D_KasaBank.h"
#include "framework/data/Columns.h"
#include "framework/data/RecordUses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/C_Magazyny.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "masterdata/dictionaries/PlainDictionaries.h"

static TDictionary OwnAccounts()
{
    return {.SysId = siBanki,
            .Caption = "Rachunki własne",
            .Group = "Finanse",
            .Icon = "view-bank",
            .Right = "SL_BANKI_EDYCJA_RACH",
            .Select = "SELECT b.*, w.Symbol AS WalutaLK FROM banki b LEFT JOIN waluty w ON w.IDN = b.Waluta",
            .Alias = "b",
            .Order = "NazwaKonta",
            .Active = "b.nieaktywna = 0",
            .Columns = {Col("NazwaKonta", "Nazwa Rachunku", 30).Required(), Col("NazwaBanku", "Nazwa banku", 30),
                        Col("Konto", "Konto", 34).Required(), Col("WalutaLK", "Waluta").ReadOnly(),
                        Col("SWIFT", "SWIFT", 12), Col("KontoFK", "Konto FK", 20), YesNo("nieaktywna", "Nieaktywna"),
                        Unseen("Waluta").Default("0").OnValidate(
                            KeptOnceUsed("SELECT EXISTS (SELECT 1 FROM opng WHERE nrkasy = ? AND grupaoper = 9)",
                                         "Ten rachunek ma już operacje, więc jego waluta nie może się zmienić."))},
            .Fields =
                [](TEEditRecord &card) {
                    return Form{
                        Field("NazwaKonta", "Nazwa rachunku:").Width(40).Required(),
                        Field("NazwaBanku", "Nazwa banku:").Width(40),
                        Field("Konto", "Konto:").Width(40).Required().Check(CheckAccount),
                        Row{Lookup("Waluta", "Waluta:", Lookups::Currencies).Required(),
                            Field("SWIFT", "SWIFT:").Width(14).UpperCase()},
                        Row{Field("KontoFK", "Konto FK:")
                                .Width(20)
                                .Choose(card.FromPlace(siPlanKont, "KontoFK", "Wybierz konto", "symbol")),
                            Lookup("RodzajDowodu", "Rodzaj dowodu:", Lookups::EvidenceKinds).AnyText()},
                        Row{Field("drukowac", "Drukować na dokumentach").As(ekCheck),
                            Field("nieaktywna", "Nieaktywny").As(ekCheck)},
                        Group("Przelewy elektroniczne",
                              Field("EPrzelew_DLLName", "Biblioteka dla przelewów elektr.:").Wide(),
                              Field("EPrzelew_FileName", "Plik dla płatności elektr.:").Wide(),
                              Field("EPrzelew_DLLName_Place", "Biblioteka dla przelewów elektr. z Płac:").Wide(),
                              Field("EPrzelew_FileName_Place", "Plik dla płatności elektr. z Płac:").Wide(),
                              Field("EPrzelew_ImportDLL", "Nazwa biblioteki (import z banku):").Wide(),
                              Field("byCall", "Eksport przez CALL").As(ekCheck))};
                },
            .CanApply = [](const TDataSet &account) { return MayCloseDesk(account, dgBank); }};
}

namespace {

class TShlCashDesks : public TShlKasy
{
protected:
    bool CanApply() override { return TShlKasy::CanApply() && (!HasRecords() || MayCloseDesk(*GetDataSet(), dgCash)); }
};

} // namespace

static TAreaPlaces DeskPlaces([](TAreaPlaces &places) {
    places.Add(DictionaryPlace<TShlCashDesks>());
    places.Add(DictionaryPlace(OwnAccounts()));
});
