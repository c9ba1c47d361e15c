#include "C_EKontrah.h"
#include "E_Kontrahent.h"
#include "FR_KontrahDetail.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_HR.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

namespace {

class TFRKontrahOsoby : public TFRKontrahDetail
{
public:
    TFRKontrahOsoby(TEKontrahent &card, bool withCare)
        : TFRKontrahDetail(card, "GLKontrahHR", std::make_unique<TShellKontrahHR>(nullptr)), FWithCare(withCare)
    {
        // They follow the contractor, but are neither opened nor saved with him.
        Rows->TClientDataSetBrowseShell::SetMasterShell(&card.Contractor());
        List->GL()->SetColumns({Field("NazwiskoImie", "Nazwisko i imiona").Width(28),
                                Field("stanowisko", "Stanowisko").Width(22), Field("mail1", "e-mail").Width(26),
                                Field("Nazwa_dzialu", "Nazwa działu").Width(16), Field("info1", "Nr Ewid.").Width(8),
                                Field("info2", "Nr szafy").Width(8), Field("dzial", "Lokalizacja").Width(12),
                                Field("wzrost", "Atrybut 1").Width(8), Field("obw_kl_piers", "Atrybut 2").Width(8),
                                Field("obw_pasa", "Atrybut 3").Width(8), Field("obw_bioder", "Atrybut 4").Width(8)});
        List->OnGetCellParams = [this](TCellParams &cell) { cell.StrikeOut = (*Rows)["nieaktywny"]->AsBoolean(); };
        AddCommand(
            vprNew, "Dodaj ...", [this] { Add(); }, Needs(rlCreate));
        AddCommand(vptEdit, "Edytuj...", [this] { Edit(); });
        AddCommand(
            vptDelete, "Usuń",
            [this] {
                for (const QVariant &person : List->AskAboutChosen("Czy chcesz odłączyć tę osobę od kontrahenta?"))
                    Detach(person);
            },
            Needs(rlEdit));
        AddCommand({.Caption = "Pokaż jako listę",
                    .Execute = [this] { EDBChoiceExecute("Osoby", *Rows); },
                    .Icon = "view-list-details",
                    .Enabled = [this] { return Rows->HasRecords(); }});
    }

private:
    static IDBPlacesPersistant &Persons() { return *TPlaces::Place(siHR); }
    static std::function<bool()> Needs(int level)
    {
        return [level] { return Persons().GetLevel() >= level; };
    }

    void Add()
    {
        if (Persons().ModifyItem({}, omNew, ContractorKey()))
            Reload();
    }

    void Edit()
    {
        if (Persons().ModifyItem(Rows->KeyValue(), omEdit))
            Reload();
    }

    void Detach(const QVariant &person)
    {
        if (FWithCare &&
            SqlWork->GetIntegerValue(
                {"SELECT COUNT(*) FROM kontakty WHERE osobaGUID = ? AND kontrGUID = ?", person, ContractorKey()}))
            return DBScreenApp->ShowHelpMessage(
                "Wskazana osoba posiada kontakty służbowe.\nUsuń kontakty służbowe zanim spróbujesz ponownie.",
                "HELP_DeleteOsoba");
        static_cast<TShellKontrahHR &>(*Rows).UnlinkFromContractor(person);
        Reload();
        if (Needs(rlDelete)() &&
            !SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM Pracownicy WHERE GUID = ?", person}) &&
            DBScreenApp->AskYesNo("Osoba została odłączona od kontrahenta. \n"
                                  "Czy chcesz usunąć tę osobę z zasobów (przenieść do kosza) ?\n\n" +
                                      Persons().GetDisplayText(person),
                                  false))
            TPlaces::Shell(siHR).SetDeletedFlag(person, true);
    }

    const bool FWithCare;
};

} // namespace

TFRKontrahDetail *NewKontrahPersons(TEKontrahent &card, bool withCare)
{
    return new TFRKontrahOsoby(card, withCare);
}
