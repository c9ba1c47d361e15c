#include "E_KartyPracy.h"

#include "E_KartyPracyRozliczDlg.h"
#include "FR_KartaPracy.h"
#include "GUI_KartyPracy.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"
#include "production/technology/FR_WizardRows.h"

static constexpr char LogHours[] = "#,##0.##;-#,##0.##;\"\"";

TEKartyPracy::TEKartyPracy(TShellE_KartyPracy &card)
    : TEData("EKartyPracy"), FShellOfCard(card), FFacts(new TFRKartaPracy),
      FLog(new TFRWizardRows(
          "EKartyPracy_Log", "logGUID",
          {Col("log_modify_date", "Data", 11).Format("yyyy-mm-dd"), Col("Osoba", "Osoba", 22), Col("Opis", "Opis", 14),
           Quantity("time_duration", "Pula godzin", 12).Format(LogHours).Sum(),
           Quantity("time_sheet", "Rozliczono", 12).Format(LogHours).Sum(), Money("wartosc", "Wartość").Sum(),
           Col("Gniazdo", "Gniazdo", 30), Col("modify_date", "Wpisano", 16).Format("yyyy-mm-dd hh:nn").Hidden()})),
      FOperations(
          new TFRWizardRows("EKartyPracy_Operacje", "topGUID",
                            {Col("Technologia_OBUN", "Technologia", 14), Col("Elementy_Detale", "Elementy/detale", 14),
                             Col("Asortyment_Nazwa", "Asortyment", 16), Col("TowrSymb", "Operacja", 9),
                             Col("TowrNazwa", "Opis", 22), Quantity("pr_ilosc_in", "Ilość zadana", 10),
                             Quantity("pr_ilosc_mul", "x wsk.", 7), Quantity("pr_ilosc_seria", "Seria", 6),
                             Quantity("pr_ilosc_add", "TPZ", 6), Quantity("Ilosc", "Czas całk.", 10).Sum(),
                             Money("Wartnet", "Kwota").Sum(), Quantity("masa_jedn", "Masa", 9).Hidden()}))
{
    CanAppend = false;
    EnablePresent(vprNew, false);
    EnablePresent(vptDelete); // by its key
    FLog->GL()->SetEmptyText("Na karcie niczego jeszcze nie rozliczono.");
    const auto isLive = [this] { return FFacts->HasCard() && !(*FFacts)["Deleted"].AsBoolean() && CanModify(); };
    AddAction({.Caption = "F4 -  &Rozlicz tę kartę lub koryguj",
               .Key = "F4",
               .Execute = [this] { SettleCard(); },
               .Icon = "chronometer",
               .Enabled = isLive});
    AddAction(
        {.Caption = "Sz&ukaj kartę pracy", .Key = "Ctrl+F3", .Execute = [this] { SearchCard(); }, .Icon = "edit-find"});
    AddAction({.Caption = "Usuń kartę", .Execute = [this] { DeleteCard(); }, .Icon = "edit-delete", .Enabled = isLive});
}

void TEKartyPracy::Describe(TEditorPages &pages)
{
    const auto isDeleted = [this] { return FFacts->HasCard() && (*FFacts)["Deleted"].AsBoolean(); };
    pages.Head = {Text([isDeleted] {
                      return QString("Dane karty pracy") + (isDeleted() ? " - karta  U S U N I Ę T A" : "");
                  }).Heading(),
                  Control(FFacts)};
    pages.Page("&1 Realizacja godzin karty", Control(FLog));
    pages.Page("&2 Operacje tecjnologiczne karty", Control(FOperations));
}

void TEKartyPracy::BindShell()
{
    TEData::BindShell();
    LoadCard();
}

bool TEKartyPracy::LocateKey(const QVariant &key)
{
    if (!TEData::LocateKey(key))
        return false;
    LoadCard();
    return true;
}

void TEKartyPracy::LoadCard()
{
    const QString card = FShellOfCard.KeyValueAsString();
    FFacts->ShowCard(FShellOfCard.KartaPracyIDN(), false);
    FLog->Read({"SELECT log.time_sheet_when AS log_modify_date, log.modify_date, "
                "CONCAT_WS(' ', o.Nazwisko, o.Imiona) AS Osoba, IF(log.time_duration <> 0, "
                "'Pula godzin', IF(log.Time_Sheet >= 0, 'Rozliczenie', 'Korekta')) AS Opis, "
                "log.time_duration, log.Time_Sheet AS time_sheet, log.wartosc, "
                "CONCAT_WS(' - ', an.Symbol, an.Nazwa) AS Gniazdo, log.guid AS logGUID "
                "FROM crm_log log LEFT JOIN osoby o ON o.GUID = log.osobaguid "
                "LEFT JOIN erp_area_nodes an ON an.GUID = log.areaGUID AND an.deleted = 0 "
                "WHERE log.commissionguid = ? AND log.zmiana_dotyczy = 'TIME_SHEET' ORDER BY log.idn",
                card});
    FOperations->Read(
        {"SELECT IF(tob.Def_Obj = -4, CONCAT('Nr OBUN: ', tob.nr_zmiany), 'Technologia') AS Technologia_OBUN, "
         "eat.Nazwa AS Asortyment_Nazwa, top.towrsymb AS TowrSymb, top.towrnazwa AS TowrNazwa, top.pr_ilosc_in, "
         "top.pr_ilosc_mul, top.pr_ilosc_seria, top.pr_ilosc_add, top.ilosc AS Ilosc, top.wartnet AS Wartnet, "
         "top.GUID AS topGUID, tob.Ilosc_C AS masa_jedn, tob.Def_Obj, "
         "IF(tob.Def_Obj = 3, 'Z W-1', tob.Symbol) AS Elementy_Detale "
         "FROM v_pr_operations top LEFT JOIN pr_tob tob ON tob.GUID = top.TobGUID "
         "LEFT JOIN erp_asort_types eat ON tob.Asortyment = eat.GUID "
         "WHERE top.Commision_GUID = ? ORDER BY tob.Symbol, top.lp_int",
         card});
    if (View())
        View()->Refresh();
}

void TEKartyPracy::UpdateCaption()
{
    setWindowTitle("Edycja kart pracy");
}

void TEKartyPracy::SettleCard()
{
    ShowKartyPracyRozlicz(rmWorkCard, FShellOfCard.KartaPracyIDN());
    LoadCard();
}

void TEKartyPracy::SearchCard()
{
    if (const QString found = TShellE_KartyPracy::FindKartaPracy(FShellOfCard.KartaPracyIDN()); !found.isEmpty())
        LocateKey(found);
}

void TEKartyPracy::DeleteCard()
{
    const QString name = FShellOfCard["nrwewn"]->AsString() + " – " + FShellOfCard["Temat"]->AsString();
    if (!DBScreenApp->AskYesNo("Czy napewno usunąć karte pracy?\n\n" + name, false))
        return;
    TDBPlacesKartyPracy &place = *DBPlacesKartyPracy();
    place.PrepareWorkCardDelete(0);
    place.PrepareWorkCardDelete(FShellOfCard.KartaPracyIDN());
    if (!place.RunWorkCardDelete(TDBPlacesKartyPracy::fromEditor))
        return;
    place.EndWorkCardDelete(0);
    LoadCard();
}
