#include "C_Kontrahent.h"

#include "C_AccountRights.h"
#include "C_KontrahSettings.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/accounts/D_PlanKont.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "masterdata/registers/C_FirstKeys.h"
#include "shell/places/PhoneCall.h"
#include "shell/places/SysIds.h"

static const std::pair<const char *, const char *> ContractorViews[] = {
    {"Wszyscy", ""},
    {"Odbiorcy", "K.status = 0 AND K.odbiorca > 0"},
    {"Dostawcy", "K.status = 0 AND K.dostawca > 0"},
    {"Grupy kontrahentów", "K.status = 0 AND K.grupakontrahentow > 0"},
    {"Akwizytorzy", "K.status = 0 AND K.akwizytor > 0"},
    {"Nieaktywni", "K.status > 0"},
};

namespace {

TColumnDef LedgerAccount(const QString &name, const QString &label)
{
    return Col(name, label, 14).OnGetText([](TField *, QString &text, bool) { text = TDPlanKont::FormatSymbol(text); });
}

std::vector<TRareColumn> RareColumns()
{
    return {
        {Col("idn", "ID")},
        {Col("zipcode", "Kod pocztowy", 8)},
        {Col("Adres", "Pełny adres", 40), "CONCAT_WS(' ', K.ulica, K.zipcode, K.NazwaMiasta)"},
        {Col("AdresKor", "Adres korespondencyjny", 40),
         "TRIM(CONCAT_WS(' ', K.W_ulica, K.W_ZipCode, K.W_NazwaMiasta))"},
        {Col("wojewodztwo", "Województwo", 20), "(SELECT nazwa FROM wojewodztwa WHERE idn = K.wojewodztwo)"},
        {Col("idnkraju", "Kraj", 5), "K.IsoCountryCode"},
        {Col("IsoCountryCode", "Kod kraju", 5)},
        {Col("skrytka_pocztowa_nr", "Skrytka|Numer", 8)},
        {Col("skrytka_poczta", "Skrytka|Poczta", 16)},
        {Col("skrytka_kod_pocztowy", "Skrytka|Kod", 8)},
        {Quantity("km", "Odległość (km)")},
        {Col("rewir", "Rewir", 20), "(SELECT Nazwa FROM erp_area_nodes WHERE GUID = K.areaGUID)"},
        {Col("numer_na_trasie", "Numer na trasie")},

        {Col("regon", "REGON", 12)},
        {Col("pesel", "PESEL", 12)},
        {Col("KRS", "Dok. rejestrowy", 14)},
        {Col("forma_prawna", "Forma prawna", 24),
         "IFNULL((SELECT DisplayValue FROM slowniki_pierwotne "
         "WHERE Slownik_GUID = 'FormaPrawna' AND Value = CONCAT(K.forma_prawna)), '?\?\?')"},
        {Money("kapital_zakladowy", "Kapitał zakładowy")},
        {Col("zatrudnienie", "Zatrudnienie", 10)},
        {Col("reprezentant", "Reprezentuje", 24)},
        {Col("Odbierajacy", "Odbierający", 20)},
        {Col("opis_dzialalnosci", "Opis działalności", 40)},
        {IsSet("doc_nip", "Dokumenty|NIP")},
        {IsSet("doc_regon", "Dokumenty|REGON")},
        {IsSet("doc_krs", "Dokumenty|KRS")},
        {Col("doc_datawaznosci", "Dokumenty|Ważne do")},
        {Col("IleDoc", "Załączniki"), "(SELECT COUNT(*) FROM dokumenty WHERE Tabela = 'kontrah' AND Klucz = K.GUID)"},

        {IsSet("odbiorca", "Odbiorca")},
        {IsSet("dostawca", "Dostawca")},
        {IsSet("Spedytor", "Spedytor")},
        {IsSet("akwizytor", "Czy Akwizytor")},
        {IsSet("grupakontrahentow", "Grupa kontrahentów")},
        {IsSet("status", "Nieaktywny")},
        {IsSet("Blokujsprzedaz", "Blokada sprzedaży")},
        {IsSet("blokada_zwrotow", "Blokada zwrotów")},
        {Col("potencjalny", "Rodzaj", 12).OneOf({"Zwykły", "Potencjalny"})},
        {IsSet("powiazany", "Powiązany")},
        {Col("PlatnikSymbol", "Symbol płatnika", 16), "(SELECT P.Symbol FROM kontrah P WHERE P.GUID = K.platnikGUID)"},
        {Col("PlatnikNazwa", "Nazwa płatnika", 40), "(SELECT P.nazwa FROM kontrah P WHERE P.GUID = K.platnikGUID)"},
        {IsSet("faktura_na_platnika", "Faktura na płatnika")},
        {Col("magazyn_akwizytora", "Magazyn akwizytora")},
        {Col("GrupaDostep", "Grupa dostępu", 18), "(SELECT Nazwisko FROM osoby WHERE GUID = K.ugrpGUID)"},
        {Col("odp_za_zam", "Odpowiada za zamówienia", 20)},
        {Col("zrodlo_pozyskania", "Źródło pozyskania", 20).OnGetText([](TField *field, QString &text, bool) {
            text = field->AsString().simplified();
        })},
        {Col("kategoria", "Kategoria", 20)},
        {Col("TreeNode", "Kategoria hier.", 28)},
        {Col("kontrah_branze", "Branże", 30),
         "(SELECT LEFT(GROUP_CONCAT(treenode SEPARATOR ', '), 250) FROM kontrah_branze WHERE kontrGUID = K.GUID)"},
        CategoryColumn(cctContractors, "K", 0),
        CategoryColumn(cctContractors, "K", 1),
        CategoryColumn(cctContractors, "K", 2),
        CategoryColumn(cctContractors, "K", 3),
        CategoryColumn(cctContractors, "K", 4),
        {Col("extraA", "Pole dodatkowe", 20)},
        {Col("uwagi", "Uwagi", 40)},

        {Col("zalozona", "Kartę założono")},
        {Col("nast_kontakt", "Nast.kontakt")},
        {Col("dlmagazynu", "Kontakt co (dni)")},
        {Col("nas_kontakt", "Nast. kontakt"), "ADDDATE(K.ostkontakt, K.dlmagazynu)"},
        {Col("zam_next_date", "Data nast. zam."),
         "(SELECT zam_next_date FROM kelt_kontrah_info WHERE KontrGUID = K.GUID)"},
        {Col("liczba_wizyt_365", "Ile wizyt 365")},
        {Col("liczba_wizyt_90", "Ile wizyt 90")},
        {Money("obrot_ost_365", "Obrót w roku bieżącym").Sum()},
        {Percent("Marza_365", "Marża 365"), "ROUND(100 * K.zysk_365 / NULLIF(K.obrot_365, 0), 2)"},
        {Percent("Marza_90", "Marża 90"), "ROUND(100 * K.zysk_90 / NULLIF(K.obrot_90, 0), 2)"},
        {Money("msc_plan_sprzed", "Miesięczny plan sprzedaży")},
        {Quantity("min_ord_quant", "Minimalne zamówienie")},
        {Quantity("czasrealizacji", "Czas realizacji (dni)")},

        {Col("KlasaCenowa", "Klasa cenowa", 16), "(SELECT nazwa FROM klasycen WHERE idn = K.klasacenowa)"},
        {Col("klasarabatowa", "Id. klasy rab.")},
        {Col("klasarab_nazwa", "Klasa rabatowa", 16), "(SELECT nazwa FROM klasyrabatowe WHERE idn = K.klasarabatowa)"},
        {Percent("rabat", "Rabat")},
        {Col("Sposob_Platnosci", "Sposób płatności", 20),
         "(SELECT " + PaymentName("p") + " FROM platnosc p WHERE p.idn = K.sposplat)"},
        {Col("sposobyPlatonosci", "Sposoby płatoności", 30),
         "(SELECT LEFT(GROUP_CONCAT(s.TreeNode, ' ', " + PaymentName("p") +
             " SEPARATOR ', '), 250) FROM sposobyplatn_kontrah s JOIN platnosc p ON p.idn = s.sposplat "
             "WHERE s.KontrGUID = K.GUID)"},
        {Col("limitopoznienia", "Limit opóźnienia (dni)")},
        {Col("max_opozn", "Największe opóźnienie")},
        {Money("faktoring", "Faktoring")},
        {Money("limitUbezpieczyciela1", "Ubezpieczyciel 1")},
        {Money("limitUbezpieczyciela2", "Ubezpieczyciel 2")},
        {Percent("limit_zwrotu", "Limit zwrotu")},
        {Col("zabezpieczenia", "Zabezpieczenia", 30)},
        {Col("uzgodnienia_dodatkowe", "Uzgodnienia dodatkowe", 30)},
        {Col("konta_bankowe", "Konta bankowe", 32),
         "(SELECT LEFT(GROUP_CONCAT(NrRachunku SEPARATOR ', '), 250) FROM rachbankowe WHERE KontrGUID = K.GUID)"},
        {Col("SWIFTBankowy", "SWIFT z rach. bankowych", 14),
         "(SELECT LEFT(GROUP_CONCAT(DISTINCT NULLIF(SWIFT, '')), 250) FROM rachbankowe WHERE KontrGUID = K.GUID)"},
        {Col("domyslny_bank", "Domyślny bank", 24), "(SELECT NazwaBanku FROM banki WHERE Idn = K.DomyslnyBank)"},
        {LedgerAccount("kontofk", "Konto odbiorcy")},
        {LedgerAccount("kontofk2", "Konto dostawcy")},
        {Col("analityka", "Analityka", 10)},
        {Col("Analityka_powiazanych", "Analityka powiązanych", 10)},

        {IsSet("vat", "Płatnik VAT")},
        {Col("validvat_date", "Data weryfikacji statusu nip")},
        {IsSet("MK", "Metoda kasowa")},
        {IsSet("samofakturowanie", "Samofakturowanie")},
        {IsSet("FDA", "FDA")},
        {Col("stawkaPodatkuDzialGosp", "Stawka podatku z dział. gosp.").Format("0.##\"%\";-0.##\"%\";\" \"")},
        {Col("Dokument_fin", "Dokument finans", 10), "(SELECT nazwa FROM operdoc WHERE rodzaj = K.rodzaj2)"},
        {Col("tryb_fakturowania", "Tryb fakturowania", 20)},
        {Col("UwagiNaFV", "Uwagi na FV", 30)},
        {IsSet("Druk_zaleglosci_na_FV", "Zaległości na FV")},
        {IsSet("Druk_przekazu_na_FV", "Przekaz na FV")},
        {Col("WydrukWZpostac", "Postać wydruku WZ")},
        {IsSet("wysylacFVviaMail", "Wysyłka emailem")},
        {Col("mail_efaktura", "Mail efaktura", 30), "(SELECT LEFT(GROUP_CONCAT(adres SEPARATOR ', '), 250) "
                                                    "FROM kontakty "
                                                    "WHERE kontrGUID = K.GUID AND typ_medium = 3 AND nieaktywny = 0 "
                                                    "AND _Is_For_Invoices(opis) AND adres LIKE '%@%')"},
        {IsSet("wysylacSMS", "Wysyłka SMS")},

        {Col("nr_umowy", "Numer umowy", 14)},
        {Col("data_waznosci_umowy", "Data umowy od")},
        {Col("data_waznosci_umowy_do", "Data zakończ. umowy")},
        {Col("data_waznosci_upowaznienia", "Upoważnienie ważne do")},
        {Col("data_potw_salda", "Potwierdzenie salda|Wysłane")},
        {Col("data_potw_saldo_zgodne", "Potwierdzenie salda|Zgodne")},
        {Col("data_inwent", "Data inwentaryzacji")},
        {Col("opis_niezgodn", "Opis niezgodności", 30)},
        {Money("kwota_ryczaltu", "Kwota ryczałtu").Sum()},
        {Money("Kwota_Ryczaltu_Msc", "Kwota ryczałtu w (msc)").Sum(),
         "ROUND(K.kwota_ryczaltu / NULLIF(K.okr_rozlicz, 0), 2)"},
        {Col("data_zmian_rycz", "Data zmiany ryczałtu")},
        {Quantity("godz_nadzor_zdalny", "Godziny|Nadzór").Sum()},
        {Quantity("godz_serwis", "Godziny|Serwis").Sum()},
        {Quantity("godz_modyfikacje", "Godziny|Modyfikacje").Sum()},
        {Quantity("godz_suma", "Suma (nadzór+serwis+modyfikacje)").Sum(),
         "K.godz_nadzor_zdalny + K.godz_serwis + K.godz_modyfikacje"},
        {IsSet("wys_rap_godzin", "Wysyłać raport godzin")},
    };
}

TFilterItem DayFilter(const QString &field, const QString &label)
{
    constexpr int usualPeriod = 31;
    TFilterItem filter = Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    filter.ValueDown = -usualPeriod;
    return filter;
}

TFilterItem TextFilter(const QString &field, const QString &label)
{
    return Filter(field, label).Flags({ffEqu, ffLike});
}

TFilterItem RoleFilter(const QString &field, const QString &label)
{
    return Filter(field, label).Flags({ffLogic});
}

} // namespace

TSqlText ContractorsInRole(const QString &role)
{
    return role.isEmpty() ? TSqlText() : TSqlText::Name("K." + role) + " <> 0";
}

// The register

TShlKontrah::TShlKontrah() : TRegisterShell(siKontrahent, "Kontrahent")
{
    SetupShell(kmList, "K", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
    DefineColumns();
    GetDataSet()->SetIndexFieldNames("Symbol");
    DefineConditions();
}

void TShlKontrah::DefineColumns()
{
    FieldDefs() = {
        Col("Symbol", "Symbol kontr.", 16).Frozen(),
        Col("nazwa", "Nazwa kontr.", 40),
        Col("nip", "NIP", 14),
        Col("NazwaMiasta", "Adres|Miasto", 18),
        Col("ulica", "Adres|Ulica", 24),
        Money("kredyt", "Kredyt").Sum(),
        Money("obrot_365", "Obrót 365").Sum(),
        Money("obrot_90", "Obrót 90").Sum(),
        Money("zysk_365", "Zysk 365").Sum(),
        Money("zysk_90", "Zysk 90").Sum(),
        Col("AkwizytorSymb", "Symbol akwizytora", 16),
        Col("odpowiada", "Odpowiada", 12),
        Col("ostkontakt", "Ost.kontakt"),
    };
    AddRareColumns(RareColumns());
    FieldDefs().Protect({"kredyt", "limitUbezpieczyciela1", "limitUbezpieczyciela2", "faktoring", "obrot_90",
                         "obrot_365", "obrot_ost_365"},
                        TurnoverRights);
    FieldDefs().Protect({"konta_bankowe", "SWIFTBankowy"}, AccountRights);
}

void TShlKontrah::DefineConditions()
{
    DefineFilters(
        "cdsKontrah",
        {
            Filter("K.nazwa", "Nazwa kontrahenta").Flags({ffEqu, ffBetween, ffLike}, ffLike),
            Filter("K.Symbol", "Symbol kontrahenta").Flags({ffEqu, ffBetween, ffLike}, ffLikeBegin),
            RoleFilter("K.odbiorca", "Odbiorca"),
            RoleFilter("K.dostawca", "Dostawca"),
            RoleFilter("K.dostawca_inny", "Dostawca inny").Hidden(),
            RoleFilter("K.akwizytor", "Akwizytor"),
            RoleFilter("K.Spedytor", "Spedytor"),
            RoleFilter("K.grupakontrahentow", "Grupa kontrahentow"),
            Filter("K.IsoCountryCode", "Kraj")
                .Flags({ffEqu, ffIN})
                .LookUp("idn_kraju", "NAZWA", "SELECT idn_kraju, NAZWA FROM Kraje ORDER BY NAZWA"),
            NumberFilter("K.wojewodztwo", "Województwo", "SELECT idn, nazwa FROM wojewodztwa ORDER BY nazwa"),
            Filter("K.NazwaMiasta", "Nazwa miasta")
                .Flags({ffEqu, ffBetween, ffLike})
                .LookUp("NazwaMiasta", "NazwaMiasta",
                        "SELECT NazwaMiasta FROM Miasta UNION SELECT NazwaMiasta FROM kontrah WHERE NazwaMiasta <> ''"),
            TextFilter("K.zipcode", "Kod pocztowy"),
            Filter("K.areaGUID", "Rewir")
                .Flags({ffEqu, ffIN})
                .LookUp("GUID", "Nazwa", "SELECT GUID, Nazwa FROM erp_area_nodes ORDER BY Nazwa")
                .Hidden(),
            Filter("K.kategoria", "Kategoria").Flags({ffLike}),
            InTree(
                Filter("K.TreeNode", "Kategoria hier.").Named("TreNode").Flags({ffEqu, ffBetween, ffLike}, ffLikeBegin),
                siKlasyKontrahentow),
            InTree(Among(Filter("B.treenode", "Branża...").Flags({ffEqu, ffLike}, ffLike),
                         "kontrah_branze B WHERE B.kontrGUID = K.GUID"),
                   siDrzewoBranz),
            CategoryFilter(cctContractors, "K", 0),
            CategoryFilter(cctContractors, "K", 1),
            CategoryFilter(cctContractors, "K", 2),
            CategoryFilter(cctContractors, "K", 3),
            CategoryFilter(cctContractors, "K", 4),
            NumberFilter("K.klasacenowa", "Klasa cenowa", "SELECT idn, nazwa FROM klasycen ORDER BY idn"),
            NumberFilter("K.klasarabatowa", "Klasa rabatowa",
                         "SELECT idn, nazwa FROM klasyrabatowe WHERE typ <> 'T' ORDER BY nazwa"),
            Filter("K.odpowiada", "Odpowiada")
                .Flags({ffEqu, ffIN})
                .LookUp("loginname", "loginname;user_name",
                        "SELECT loginname, user_name FROM userlist WHERE loginname <> '' ORDER BY loginname"),
            DayFilter("K.nast_kontakt", "Data nast. kontaktu"),
            DayFilter("addDate(K.ostkontakt,K.dlmagazynu)", "Nast. kontakt").Named("nas_kontakt").Hidden(),
            DayFilter("K.data_inwent", "Data inwentaryzacji"),
            DayFilter("K.data_waznosci_umowy", "Data umowy od"),
            DayFilter("K.data_waznosci_umowy_do", "Data zakończenia umowy"),
            TextFilter("K.pesel", "Nr PESEL"),
            TextFilter("K.reprezentant", "Reprezentuje"),
            TextFilter("K.Odbierajacy", "Odbierający"),
            Filter("K.zatrudnienie", "Zatrudnienie").Flags({ffEqu}),
            Filter("K.stawkaPodatkuDzialGosp", "Stawka podatku z dział. gosp.")
                .Type(ftCurrency)
                .Flags({ffEqu, ffLess, ffGreater, ffBetween}),
            RoleFilter("K.vat", "Kontrahent jest płatnikem podatku VAT"),
            RoleFilter("K.wysylacFVviaMail", "Wysyłka emailem"),
        });
}

QStringList TShlKontrah::Views()
{
    QStringList names;
    for (const auto &[name, condition] : ContractorViews)
        names += QString::fromUtf8(name);
    return names;
}

/// Whoever still owes something, is owed, or waits for goods or an invoice, stays in sight.
bool TShlKontrah::CanMarkDeleted(const QVariant &key, bool deleted)
{
    if (!deleted)
        return TRegisterShell::CanMarkDeleted(key, deleted);
    const QVariant who = key.isValid() ? key : KeyValue();
    const std::pair<QString, TSqlText> uses[]{
        {"nierozliczone dokumenty (%1). Rozlicz je",
         {"SELECT Numer AS nr, datawystaw "
          "FROM v_rozrachunki "
          "WHERE ? IN (KontrGUID, platnikGUID) AND deleted = 0 AND grupaoper NOT IN (6, 9) AND nierozliczony <> 0",
          who}},
        {"wydania bez faktury (%1). Zafakturuj je",
         {"SELECT O.nrdokmag AS nr, O.datawystaw FROM opng O JOIN v_wydane_bez_faktury W ON W.GUID = O.GUID "
          "WHERE ? IN (O.KontrGUID, O.platnikGUID) GROUP BY O.GUID HAVING SUM(W.wartbrt) <> 0",
          who}},
        {"otwarte zamówienia (%1). Zrealizuj je albo anuluj",
         "SELECT N.nrzamw AS nr, N.datawystaw FROM " + OpenOrderPositions() +
             TSqlText(" AND ? IN (N.kontrGUID, N.platnikGUID) GROUP BY N.GUID", who)}};
    for (const auto &[what, documents] : uses) {
        const QVariantList open = SqlWork->GetRowValues(
            "SELECT COUNT(*), GROUP_CONCAT(nr ORDER BY datawystaw SEPARATOR '\\n' LIMIT 8) FROM (" + documents + ") D");
        if (open[0].toInt() == 0)
            continue;
        DBScreenApp->ShowError(QString("Kontrahent ma " + what + " najpierw albo oznacz kartę jako nieaktywną.\n\n%2")
                                   .arg(open[0].toInt())
                                   .arg(open[1].toString()));
        return false;
    }
    return TRegisterShell::CanMarkDeleted(key, deleted);
}

void TShlKontrah::ApplyRights()
{
    TRegisterShell::ApplyRights();
    if (IsActive())
        ReopenKeepPosition();
}

/// The contractor's password is no part of it.
TSqlText TShlKontrah::GetFirstKeysSQL(const QString &order)
{
    // They have an index.
    return KeysInOrder("SELECT * FROM kontrah K", "K", order, {"Symbol", "nazwa", "nip", "NazwaMiasta"});
}

TSqlText TShlKontrah::GetDefaultSQL()
{
    FieldDefs().Protect({"zysk_365", "zysk_90", "Marza_365", "Marza_90"}, TurnoverProfitRights);
    const TSqlText columns =
        "K.GUID, 0 AS Checked, K.Symbol, K.nazwa, K.nip, K.NazwaMiasta, K.ulica, "
        "K.kredyt + K.kredyt_tymczasowy AS kredyt, K.obrot_365, K.obrot_90, " +
        ColumnSQL("zysk_365", "K.zysk_365") + ", " + ColumnSQL("zysk_90", "K.zysk_90") +
        ", (SELECT A.Symbol FROM kontrah A WHERE A.GUID = K.AkwizytorGUID) AS AkwizytorSymb, K.odpowiada, "
        "K.ostkontakt, K.platnikGUID, K.AkwizytorGUID, K.`localtime`";
    return "SELECT " + columns + RareColumnsSQL() + " FROM kontrah K";
}

TSqlText TShlKontrah::PrepareFilteredSQL(const TSqlText &sql)
{
    TSqlText filtered = AddSQLWhere(TClientDataSetBrowseShell::PrepareFilteredSQL(sql), VisibleContractors());
    filtered = AddSQLWhere(filtered, ContractorsInRole(Context.toString()));
    return AddSQLWhere(filtered, ContractorViews[GetOpenParam()].second);
}

void TShlKontrah::PrepareFilterHook()
{
    DSlownPierw->ApplyCatColCaptions(*GetFilters(), cctContractors);
    GetFilters()->Filters.FindByField("data_waznosci_umowy_do")->Visible = ShowsContractNumber();
}

void TShlKontrah::PrepareViewHook()
{
    if (!IsActive())
        return;
    NameCategoryColumns(cctContractors);
    FieldByName("limitUbezpieczyciela1")->SetDisplayLabel(InsurerName1());
    FieldByName("limitUbezpieczyciela2")->SetDisplayLabel(InsurerName2());
}

// Short lists

TShlKontrahDisct::TShlKontrahDisct(const TSqlText &condition)
{
    SetupShell(kmList, "K", "GUID");
    CheckFieldName = "Checked";
    DefaultSQL =
        AddSQLWhere("SELECT 0 AS Checked, K.GUID, K.Symbol, K.nazwa AS Nazwa, K.nip, K.analityka AS Analityka, "
                    "CONCAT_WS(' ', K.ulica, K.zipcode, K.NazwaMiasta) AS Adres, K.NazwaMiasta, K.kontofk, "
                    "K.kontofk2, K.podzialnip FROM kontrah K WHERE K.deleted = 0 AND " +
                        VisibleContractors() + " ORDER BY K.Symbol",
                    condition);
    FieldDefs() = {Col("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 34), Col("nip", "NIP", 14),
                   Col("Adres", "Adres", 32), Col("Analityka", "Analityka", 12).Hidden()};
}

TShlKontrahMailing::TShlKontrahMailing(const TShlKontrah &list)
{
    SetupShell(kmList, "n", "idn");
    CheckFieldName = "Checked";
    // Those of the list's view; inactive ones get letters only when it shows nobody else.
    const char *const view = list.GetOpenParam() == 0 ? "K.status = 0" : ContractorViews[list.GetOpenParam()].second;
    // Of a contractor's people only those who take part in correspondence.
    DefaultSQL = AddSQLWhere(
        TSqlText("SELECT IFNULL(K.GUID IN (?), 0) AS Checked, ", list.MarkedKeys()) +
            "n.idn, o.Imiona AS imiona, o.Nazwisko AS nazwisko, o.stanowisko, Dz.opis AS dzial, "
            "K.nazwa, K.Symbol, n.adres, K.GUID FROM kontrah K "
            "JOIN kontakty n ON n.kontrGUID = K.GUID AND n.typ_medium = 3 AND n.nieaktywny = 0 AND n.adres <> '' "
            "LEFT JOIN osoby o ON o.GUID = n.osobaGUID LEFT JOIN dzialy Dz ON Dz.idn = o.dzial "
            "WHERE K.deleted = 0 AND (n.osobaGUID = '' OR o.korespondencja <> 0) AND " +
            ReachableHolders("o") + " AND " + VisibleContractors() +
            " ORDER BY Checked DESC, K.Symbol, n.priorytet DESC",
        list.GetFilters()->GetSQLWhere());
    DefaultSQL = AddSQLWhere(DefaultSQL, view);
    FieldDefs() = {Col("Symbol", "Symbol", 14),     Col("nazwa", "Kontrahent", 36), Col("adres", "Adres", 30),
                   Col("nazwisko", "Nazwisko", 16), Col("imiona", "Imiona", 14),    Col("stanowisko", "Stanowisko", 18),
                   Col("dzial", "Dział", 16)};
}

bool ChooseAndDialContact(const QString &contractorGUID)
{
    TFlatCDSShell numbers(
        TSqlText("SELECT k.GUID, "
                 "IF(k.osobaGUID <> '', CONCAT(o.Nazwisko, ' ', o.Imiona), ' Kontakt firmowy') AS NazwiskoImiona, "
                 "o.stanowisko, IF(k.typ_medium = 0, k.numer, '') AS tel, "
                 "IF(k.typ_medium = 1, k.numer, '') AS fax, IF(k.typ_medium = 2, k.numer, '') AS gsm, d.opis "
                 "FROM (SELECT *, PIM_PhoneNumber('FMT1', adres, typ_medium) AS numer "
                 "FROM kontakty WHERE kontrGUID = ? AND typ_medium <= 2 AND nieaktywny = 0) k "
                 "LEFT JOIN osoby o ON o.GUID = k.osobaGUID LEFT JOIN dzialy d ON d.idn = o.dzial "
                 "WHERE ",
                 contractorGUID) +
        ReachableHolders("o") + " ORDER BY NazwiskoImiona, k.priorytet DESC");
    numbers.FieldDefs() = {Col("NazwiskoImiona", "Nazwisko Imiona", 24),
                           Col("stanowisko", "Stanowisko", 16),
                           Col("tel", "Tel", 16),
                           Col("gsm", "Gsm", 16),
                           Col("fax", "Fax", 16),
                           Col("opis", "Dział", 16)};
    numbers.Reopen();
    if (!numbers.HasRecords()) {
        DBScreenApp->ShowMessage("Ten kontrahent nie ma zapisanego żadnego numeru telefonu.");
        return false;
    }
    return EDBChoiceExecute("Kontakty", numbers, {.Size = QSize(700, 300)}) &&
           DialContact(numbers["tel"]->AsString(), numbers["gsm"]->AsString());
}
