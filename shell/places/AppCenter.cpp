#include "AppCenter.h"

#include "framework/data/Rights.h"
#include "framework/props/IUser.h"

#include "SysIds.h"

static TAppCenter Center;
TAppCenter *const AppCenter = &Center;

void TAppCenter::Add(const TAppNode &node)
{
    for (TAppNode &known : FNodes)
        if (known.SysId == node.SysId) {
            known = node;
            return;
        }
    FNodes += node;
}

const TAppNode *TAppCenter::Find(int sysId) const
{
    const auto node = std::find_if(FNodes.begin(), FNodes.end(), [&](const TAppNode &n) { return n.SysId == sysId; });
    return node == FNodes.end() ? nullptr : &*node;
}

QString TAppCenter::GetCaption(int sysId) const
{
    const TAppNode *const node = Find(sysId);
    return node ? node->Caption : QString();
}

QIcon TAppCenter::GetIcon(int sysId) const
{
    const TAppNode *const node = Find(sysId);
    return node ? QIcon::fromTheme(node->Icon) : QIcon();
}

void TAppCenter::ExecuteSysId(int sysId)
{
    if (!IsNodeVisible(sysId))
        ShowPermissionMessage(rlView, GetCaption(sysId));
    else if (Open)
        Open(sysId);
}

// Rights

/// The right that opens a place. Who has none of that name may open it.
static const std::unordered_map<int, const char *> &PlaceRights()
{
    static const std::unordered_map<int, const char *> rights = {
        {siKontrahent, "kontrah|poziom"},
        {siHR, "HR_KD_NDE"},
        {siTowary, "towrng|poziom"},
        {siZamienniki, "towrng|poziom"},
        {siStany, "towrng|poziom"},
        {siSprzedaz, "Kartoteka_operacji"},
        {siRejestrySprzedazyVat, "Rejestry_sprzedazy_widoczne_w_systemie"},
        {siZestawienia, "Zestawienia_Kelt"},
        {siObrotyTowaru, "Obroty_Towaru"},
        {siObrotyZamowien, "Obroty_Zamowien"},
        {siKasa, "opng|rodzaj|KS|visible"},
        {siBank, "opng|rodzaj|BN|visible"},
        {siDekretacjaWyciagow, "ZapisyFK|DekretacjaWyciagowBankowych"},
        {siAutoDekretacja, "ZapisyFK|AutoDekretacja"},
        {siZamowienia, "ZM_BROWSER"},
        {siNotatnikZapotrzebowan, "Notatnik_zapotrzebowan"},
        {siRozrachunki, "opng|rodzaj|RO|visible"},
        {siWyjazdy, "WyjazdyRewiry_widoczne_w_systemie"},
        {siRewiry, "WyjazdyRewiry_widoczne_w_systemie"},
        {siDyspozytorzyKierowcy, "DyspozytorzyKierowcy_widoczne_w_systemie"},
        {siKraje, "SL_KRAJE"},
        {siWyksztalcenia, "PL_SL_WYKSZTALCENIA"},
        {siZawody, "PL_SL_ZAWODY"},
        {siCechyPrac, "PL_SL_CECHY_PRAC"},
        {siStanowiska, "PL_SL_STANOWISKA"},
        {siUS, "PL_SL_URZEDY_SKARB"},
        {siMiejscaWykonywania, "PL_SL_MIEJSCA_WYKONYWANIA"},
        {siOpisyZlec, "PL_SL_OPISY_ZLEC"},
        {siStatus, "PL_SL_KALEND_PRACY"},
        {siKlasyCechOsob, "PL_SL_KLASY_CECH"},
        {siRodzajeDzialalnosci, "PL_SL_RODZAJ_DZIALALNOSCI"},
        {siMiejscaZatrudnienia, "PL_SL_MIEJSCE_ZATRUDNIENIA"},
        {siPrzyczynyWyrejestr, "PL_SL_PRZYCZYNY_WYREJESTR"},
        {siTytulyUbezpieczen, "PL_SL_TYTULY_UBEZPIECZ"},
        {siSkladnikiPlac, "PL_SL_DEF_SKLAD_PLAC"},
        {siLogZlecen, "PL_SL_LISTY_PLAC"},
        {siKontraktyZlecenia, "slow_zlecenie|poziom"},
        {siWzorcePrzeksiegowan, "ZapisyFK|WzorcePrzeksiegowan"},
        {siMiasta, "SL_MIASTA"},
        {siPowiaty, "SL_POWIATY"},
        {siGminy, "SL_GMINY"},
        {siErp_Area_Nodes, "SL_ERP_AREA_WYDZIALY"},
        {siErp_Division_Schema, "SL_ERP_WYDZIALY"},
        {siErp_Workgroups, "PL_SL_BRYGADY_ROBOCZE"},
        {siBankiDef, "SL_BANKI"},
        {siDzialy, "PL_SL_DZIALY_FIRMOWE"},
        {siWyrozniki, "PL_SL_WYROZNIKI"},
        {siPlanProd, "PR_PlanerProdukcji"},
        {siStatusZlecProd, "PR_ZleceniaProdukcyjne"},
        {siProdRobociznaMedia, "PR_SKLADNIKI"},
        {siPlanKont, "PL_SL_PLAN_KONT"},
        {siBanki, "SL_BANKI_EDYCJA_RACH"},
        {siReceptury, "receptury|poziom"},
        {siWydzialyZmianyProd, "PR_WYDZIALY_I_ZM_PROD"},
        {siMacierzRabatow, "matrab|poziom"},
        {siUserQueries, "zs_uzytkownika"},
        {siAkordDRP, "PL_KD_AKORD_DRP_NDE"},
        {siKRz, "Tesmar_KartyRozliczen_NDE"},
        {siMistrzowka, "Tesmar_Mistrz"},
        {siNadzorProd, "Tesmar_NadzorProd"},
        {siKlasyfikacjaStanowisk, "PL_SL_KLAS_STANOW"},
        {siIPS, "IPS|Execute"},
        {siProcentyWypadkowe, "PL_SL_PROC_WYPADKOW"},
        {siKategoriePracownikow, "PL_SL_KATEG_PRACOW"},
        {siRodzajeWypowiedzen, "PL_SL_RODZAJE_WYPOWIEDZEN"},
        {siTOB, "Tesmar_TOB_NDE"},
        {siTOP, "Tesmar_TOP_NDE"},
        {siCase_Zlecenia, "Tesmar_Case_Zlecenia_NDE"},
        {siKatColsName, "Slow_katcol_widoczny_w_systemie"},
    };
    return rights;
}

QString PlaceRight(int sysId)
{
    const auto found = PlaceRights().find(sysId);
    return found == PlaceRights().end() ? QString() : QString::fromUtf8(found->second);
}

bool IsNodeVisible(int sysId)
{
    if (!User)
        return false;
    if (sysId == siLogSys) // it shows what everybody does
        return User->IsAdminModeActive();
    const QString right = PlaceRight(sysId);
    if (right.isEmpty())
        return true;
    if (sysId == siMistrzowka && !User->HasPlace(right)) // a desk for those who were given one
        return User->IsAdminModeActive();
    return User->HasRight(right);
}
