#include "C_SlownikiHR.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "masterdata/organisation/D_Area_Nodes.h"
#include "masterdata/persons/C_Osoby.h"
#include "shell/places/SysIds.h"

namespace Lookups {

const TLookupSql PersonFeatures("SELECT C.idn, C.opis, K.nazwa_klasy "
                                "FROM osoby_cechy C JOIN osoby_klasy_cech K ON K.idn = C.klasa_cech "
                                "WHERE K.idn <> 999 ORDER BY C.opis",
                                "idn", "opis;nazwa_klasy");
const TLookupSql PersonFeatureClasses("SELECT idn, nazwa_klasy FROM osoby_klasy_cech ORDER BY nazwa_klasy", "idn",
                                      "nazwa_klasy");
const TLookupSql JobPositions("SELECT GUID, stanowisko FROM stanowiska ORDER BY stanowisko", "GUID", "stanowisko");
const TLookupSql PositionClasses("SELECT GUID, nazwa_klasy FROM klasy_stanowisk ORDER BY nazwa_klasy", "GUID",
                                 "nazwa_klasy");
const TLookupSql PositionFeatures("SELECT C.GUID, C.opis, K.nazwa_klasy FROM cechy_stanowisk C JOIN klasy_stanowisk K "
                                  "ON K.GUID = C.idn_klasy_cech ORDER BY C.opis",
                                  "GUID", "opis;nazwa_klasy");
const TLookupSql WorkerCategories("SELECT idn, nazwa FROM kategorie_pracownikow ORDER BY nazwa", "idn", "nazwa");
const TLookupSql Professions("SELECT idn, stanowisko FROM zawody ORDER BY stanowisko", "idn", "stanowisko");

} // namespace Lookups

static const QStringList KindsOfWorkers{"Pracownik umysłowy", "Prac. fizyczny - dniówka", "Prac. fizyczny - akord"};

/// A worker belongs to the department of his brigade, if it has one, unless somebody has typed another.
static void TakeDepartment(TField *brigade)
{
    TField *const own = brigade->DataSet()->FieldByName("GUID_division");
    if (!own->AsString().isEmpty() && own->IsTyped())
        return;
    const QString department =
        SqlWork->GetStringValue({"SELECT GUID_division FROM erp_workgroups WHERE GUID = ?", brigade->Value()});
    if (!department.isEmpty())
        own->SetValue(department);
}

static TFormElement WorkerFields(TEEditRecord &card)
{
    const bool isNew = card.DataSet()->State() == dsInsert;
    const TLookupSql persons("SELECT GUID, CONCAT(Nazwisko, ' ', Imiona) AS Osoba FROM osoby O", "GUID", "Osoba");
    const TSqlText visible = "rodzaj = 1 AND deleted = 0 AND " + VisiblePersons("O");
    const TLookupList substitutes =
        persons.Searched(visible + " AND GUID IN (SELECT GUID FROM Pracownicy WHERE CzyObecniePracuje = 1)");
    // Foremen keep the brigades; what somebody is employed as is not theirs to say.
    const auto keepsPersons = [] { return User->GetLevel("HR_KD_NDE") >= rlEdit; };
    return Form{Lookup("GUID", "Osoba:", persons.Searched(visible))
                    .Width(40)
                    .Required()
                    .Enabled([isNew] { return isNew; })
                    .Choose(card.FromPlace(siHR, "GUID", "Wybierz osobę")),
                Field("NrEwidencyjny", "Nr ewidencyjny:").Required(),
                Field("rodzaj_pracownika", "Rodzaj pracownika:")
                    .Choices({{0, KindsOfWorkers[0]}, {1, KindsOfWorkers[1]}, {2, KindsOfWorkers[2]}}),
                Lookup("GUID_workgroup", "Brygada:", Lookups::Brigades)
                    .Width(40)
                    .Choose(card.FromPlace(siErp_Workgroups, "GUID_workgroup", "Wybierz brygadę")),
                Lookup("GUID_division", "Wydział:", Lookups::Divisions)
                    .Width(40)
                    .Choose(card.FromPlace(siErp_Division_Schema, "GUID_division", "Wybierz wydział")),
                Lookup("stanowisko", "Stanowisko:", Lookups::JobPositions)
                    .Width(40)
                    .Enabled(keepsPersons)
                    .Choose(card.FromPlace(siStanowiska, "stanowisko", "Wybierz stanowisko")),
                Lookup("ZawodWykonGUS", "Zawód:", Lookups::Professions)
                    .Width(40)
                    .Enabled(keepsPersons)
                    .Choose(card.FromPlace(siZawody, "ZawodWykonGUS", "Wybierz zawód")),
                Lookup("KategoriaPracownicza", "Kategoria:", Lookups::WorkerCategories)
                    .Width(40)
                    .Enabled(keepsPersons)
                    .Choose(card.FromPlace(siKategoriePracownikow, "KategoriaPracownicza", "Wybierz kategorię")),
                Lookup("Zast1GUID", "Zastępca:", substitutes).Width(40),
                Lookup("Zast2GUID", "Drugi zastępca:", substitutes).Width(40),
                Row{Field("CzyObecniePracuje", "Obecnie pracuje").As(ekCheck),
                    Field("firma_wspolprac", "Z firmy współpracującej").As(ekCheck)}};
}

QList<TDictionary> PlainPersonnelDictionaries()
{
    return {
        {.SysId = siKlasyCechOsob,
         .Caption = "Klasy cech osób",
         .Group = "Kadry",
         .Icon = "view-list-tree",
         .Right = "PL_SL_KLASY_CECH",
         .Select = "SELECT * FROM osoby_klasy_cech",
         .Order = "nazwa_klasy",
         .Columns =
             {Col("nazwa_klasy", "Nazwa klasy", 30).Default("''").Rule("nazwa_klasy <> ''", "Nie podano nazwy klasy!"),
              YesNo("ma_date1", "Ma pierwszą datę "), Col("tekst_data1", "Opis pierwszej daty", 20),
              YesNo("ma_date2", "Ma drugą datę "), Col("tekst_data2", "Opis drugiej daty", 20),
              YesNo("widoczna_web", "Widoczna na WWW")}},
        {.SysId = siKlasyStanowisk,
         .Caption = "Klasy stanowisk",
         .Group = "Kadry",
         .Icon = "view-list-tree",
         .Right = "PL_SL_KLAS_STANOW",
         .Select = "SELECT * FROM klasy_stanowisk",
         .Key = "GUID",
         .Order = "nazwa_klasy",
         .Columns = {Col("nazwa_klasy", "Klasa", 50).Required()}},
        {.SysId = siKategoriePracownikow,
         .Caption = "Kategorie pracowników",
         .Group = "Kadry",
         .Icon = "view-group",
         .Right = "PL_SL_KATEG_PRACOW",
         .Select = "SELECT * FROM kategorie_pracownikow",
         .Order = "symbol",
         .Active = "uzywana = 1",
         .Columns = {Col("symbol", "Symbol", 10).Required(), Col("nazwa", "Nazwa", 50).Required(),
                     Col("uzywana", "używana", 12).OneOf({"nieużywana", "używana"}).Default("1")}},
        {.SysId = siZawody,
         .Caption = "Zawody",
         .Group = "Kadry",
         .Icon = "applications-engineering",
         .Right = "PL_SL_ZAWODY",
         .Select = "SELECT * FROM zawody",
         .Order = "stanowisko",
         .Columns = {Col("stanowisko", "Zawód", 50).Required()}},
    };
}

// Workers of brigades

/// Foremen book hours by these numbers.
static bool AgreesToTwinNumber(const TDataSet &worker)
{
    const TField *const number = worker["NrEwidencyjny"];
    if (worker.UpdateStatus() != usInserted && number->Value() == number->OldValue())
        return true;
    const QString other =
        SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', O.Nazwisko, O.Imiona) FROM Pracownicy P "
                                 "JOIN osoby O ON O.GUID = P.GUID WHERE P.NrEwidencyjny = ? AND P.GUID <> ? "
                                 "AND P.CzyObecniePracuje = 1 AND O.deleted = 0 LIMIT 1",
                                 number->Value(), worker["GUID"]->Value()});
    if (other.isEmpty() ||
        DBScreenApp->AskYesNo(
            QString("Nr ewidencyjny %1 ma już %2.\nCzy mimo to zapisać?").arg(number->AsString(), other), false))
        return true;
    throw EAbort(*number);
}

TShellPracownicy::TShellPracownicy()
    : TShlSlownik({.SysId = siPracownicy,
                   .Caption = "Pracownicy brygad",
                   .Group = "Organizacja",
                   .Icon = "user-group-properties",
                   .Right = "PL_SL_BRYGADY_ROBOCZE",
                   .Select =
                       "SELECT P.*, O.Nazwisko, O.Imiona, W.Symbol AS brygada, D.Symbol AS wydzial FROM Pracownicy P "
                       "JOIN osoby O ON O.GUID = P.GUID LEFT JOIN erp_workgroups W ON W.GUID = P.GUID_workgroup "
                       "LEFT JOIN erp_division_schema D ON D.GUID = P.GUID_division",
                   .Alias = "P",
                   .Key = "GUID",
                   .Order = "Nazwisko;Imiona",
                   .Active = "P.CzyObecniePracuje = 1",
                   .Columns = {Col("NrEwidencyjny", "Nr ewid.", 8).Required(),
                               Col("Nazwisko", "Nazwisko", 18).ReadOnly(), Col("Imiona", "Imiona", 14).ReadOnly(),
                               Col("brygada", "Brygada", 12).ReadOnly(), Col("wydzial", "Wydział", 10).ReadOnly(),
                               Col("rodzaj_pracownika", "Rodzaj pracownika", 24).OneOf(KindsOfWorkers).Default("1"),
                               YesNo("CzyObecniePracuje", "Pracuje").Default("1"), Unseen("aktywny").Default("1"),
                               Unseen("ToPracownik").Default("1"), Unseen("GUID_workgroup").OnChange(TakeDepartment)},
                   .Fields = WorkerFields,
                   .CanApply = AgreesToTwinNumber})
{
}

TSqlText TShellPracownicy::PrepareBaseSQL()
{
    return AddSQLWhere(TShlSlownik::PrepareBaseSQL(), VisiblePersons("O"));
}

// Features of persons

static TFormElement PersonFeatureFields(TEEditRecord &card)
{
    const bool isNew = card.DataSet()->State() == dsInsert;
    return Form{Field("opis", isNew ? "Wprowadź opis cechy : " : "Nowy opis cechy : ").Width(50).Required(),
                Lookup("klasa_cech", "Klasa:", Lookups::PersonFeatureClasses).Required(),
                Row{Field("wymagane", "Wymagana").As(ekCheck).Hint("Wymagane wymiary stoją w karcie każdej osoby"),
                    Field("priorytet", "Kolejność:").Width(6)}};
}

TShellCechyHR::TShellCechyHR()
    : TShlSlownik({.SysId = siCechyPrac,
                   .Caption = "Cechy HR",
                   .Group = "Kadry",
                   .Icon = "tag",
                   .Right = "PL_SL_CECHY_PRAC",
                   .Select = "SELECT OC.*, OKC.nazwa_klasy, OKC.ma_date1 AS czy_data1, OKC.ma_date2 AS czy_data2, "
                             "OKC.tekst_data1, OKC.tekst_data2 FROM osoby_cechy OC "
                             "JOIN osoby_klasy_cech OKC ON OC.klasa_cech = OKC.idn",
                   .Alias = "OC",
                   .Order = "opis",
                   .Columns = {Col("opis", "Opis", 40).Required(), Col("nazwa_klasy", "Klasa", 24).ReadOnly(),
                               YesNo("czy_data1", "Ma 1. datę ? ").ReadOnly(),
                               Col("tekst_data1", "Opis pierwszej daty", 20).ReadOnly(),
                               YesNo("czy_data2", "Ma 2. datę ? ").ReadOnly(),
                               Col("tekst_data2", "Opis drugiej daty", 20).ReadOnly()},
                   .Fields = PersonFeatureFields})
{
    DefineFilters("cdsCechyHR",
                  {Filter("OC.klasa_cech", "Wybrana klasa cech")
                       .LookUp("idn", "nazwa_klasy", "SELECT idn, nazwa_klasy FROM osoby_klasy_cech ORDER BY 2")
                       .Flags({ffEqu, ffIN})});
}

void TShellCechyHR::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    FieldByName("klasa_cech")->SetValue(Context);
}

// Job positions

/// A feature brings its class with it.
static void TakeClassOfFeature(TField *feature)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT K.GUID, K.nazwa_klasy FROM cechy_stanowisk C JOIN klasy_stanowisk K "
                               "ON K.GUID = C.idn_klasy_cech WHERE C.GUID = ?",
                               feature->Value()});
    feature->DataSet()->SetFieldValues("klasa_cech;nazwa_klasy", QVariantList{row.value(0), row.value(1)});
}

static TFilterItem PositionClassFilter(const char *field)
{
    return Filter(field, "Wybrana klasa cech")
        .LookUp("GUID", "nazwa_klasy", "SELECT GUID, nazwa_klasy FROM klasy_stanowisk ORDER BY 2")
        .Flags({ffEqu, ffIN});
}

TShellStanowiska::TShellStanowiska()
    : TShlSlownik(
          {.SysId = siStanowiska,
           .Caption = "Stanowiska",
           .Group = "Kadry",
           .Icon = "user-identity",
           .Right = "PL_SL_STANOWISKA",
           .Select = "SELECT * FROM stanowiska S",
           .Alias = "S",
           .Key = "GUID",
           .Order = "stanowisko",
           .Columns = {Col("stanowisko", "Stanowisko", 50).Required(), Col("KodZUS", "Kod ZUS", 10)},
           .Fields = [this](TEEditRecord &) {
               return Form{
                   Field("stanowisko", "Stanowisko:").Width(50).Required(), Field("KodZUS", "Kod ZUS:").Width(10),
                   Pages{Page("Klasyfikacja",
                              Grid(FFeatures.DS(), {Lookup("cecha", "Cecha", Lookups::PositionFeatures).Width(34),
                                                    Field("nazwa_klasy", "Klasa").Width(24).ReadOnly()})
                                  .Lines(6)),
                         Page("Opis", Field("okresl_stan").Lines(6))}};
           }})
{
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    TFilterItem ofClass = PositionClassFilter("klasa_cech");
    ofClass.DisplayLabel = "Wybrana klasa ";
    ofClass.OnCustomSQLStatement = [](const TFilterItem &, TSqlText &condition) {
        if (!condition.IsEmpty())
            condition = "S.GUID IN (SELECT GUID_stanowiska FROM klasyfikacja_stanowisk WHERE " + condition + ")";
    };
    DefineFilters("cdsStanowiska", {ofClass});
}

void TShellStanowiska::BeforeDeleteHook()
{
    TShlSlownik::BeforeDeleteHook();
    while (FFeatures.HasRecords())
        FFeatures.GetDataSet()->Delete();
}

TShellStanowiska::TShellEStanowiskaPo::TShellEStanowiskaPo(TShellStanowiska *position)
{
    SetupShell(kmList, "ks", "idn");
    DefaultSQL = "SELECT ks.*, k.nazwa_klasy FROM klasyfikacja_stanowisk ks "
                 "LEFT JOIN klasy_stanowisk k ON ks.klasa_cech = k.GUID";
    FieldDefs() = {Col("cecha", "Cecha").Required().OnChange(TakeClassOfFeature), Col("nazwa_klasy", "Klasa")};
    MasterLinkField = "GUID_stanowiska";
    LinkToMasterInSQL = true;
    Permissions |= spDelete;
    SetMasterShell(position);
}

void TShellStanowiska::TShellEStanowiskaPo::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    GetDataSet()->SetTempKeys(true, KeyFieldName);
}

TShellCechyStanowisk::TShellCechyStanowisk()
    : TShlSlownik(
          {.SysId = siCechyStanowisk,
           .Caption = "Cechy stanowisk",
           .Group = "Kadry",
           .Icon = "tag",
           .Right = "PL_SL_KLAS_STANOW",
           .Select = "SELECT C.*, LEFT(REGEXP_REPLACE(C.content, '\\\\s+', ' '), 100) AS tresc, K.nazwa_klasy "
                     "FROM cechy_stanowisk C JOIN klasy_stanowisk K ON C.idn_klasy_cech = K.GUID",
           .Alias = "C",
           .Key = "GUID",
           .Order = "opis",
           .Columns = {Col("opis", "Cecha", 36).Required(), Col("nazwa_klasy", "Klasa", 24).ReadOnly(),
                       Col("tresc", "Treść", 40).ReadOnly(), Col("param1", "Par. 1", 10), Col("param2", "Par. 2", 10)},
           .Fields = [](TEEditRecord &card) {
               return Form{Field("opis", "Cecha:").Width(50).Required(),
                           Lookup("idn_klasy_cech", "Klasa:", Lookups::PositionClasses)
                               .Required()
                               .Choose(card.FromPlace(siKlasyStanowisk, "idn_klasy_cech")),
                           Field("content", "Treść:").Lines(4),
                           Row{Field("param1", "Par. 1:").Width(16), Field("param2", "Par. 2:").Width(16)}};
           }})
{
    DefineFilters("cdsCechyStanowisk", {PositionClassFilter("C.idn_klasy_cech")});
}

TShellKlasyfikacjaCech::TShellKlasyfikacjaCech()
    : TShlSlownik(
          {.SysId = siKlasyfikacjaStanowisk,
           .Caption = "Klasyfikacja stanowisk",
           .Group = "Kadry",
           .Icon = "view-list-details",
           .Right = "PL_SL_KLAS_STANOW",
           .Select = "SELECT ks.*, s.KodZUS, s.stanowisko, c.opis AS nazwa_cechy, kl.nazwa_klasy "
                     "FROM klasyfikacja_stanowisk ks JOIN stanowiska s ON ks.GUID_stanowiska = s.GUID "
                     "JOIN cechy_stanowisk c ON c.GUID = ks.cecha "
                     "JOIN klasy_stanowisk kl ON kl.GUID = c.idn_klasy_cech",
           .Alias = "ks",
           .Order = "stanowisko;nazwa_klasy",
           .Columns = {Col("stanowisko", "Stanowisko", 30).ReadOnly(), Col("KodZUS", "Kod ZUS", 10).ReadOnly(),
                       Col("nazwa_klasy", "Klasa cech", 24).ReadOnly(), Col("nazwa_cechy", "Cecha", 36).ReadOnly(),
                       Unseen("cecha").OnChange(TakeClassOfFeature)},
           .Fields = [](TEEditRecord &card) {
               return Form{Lookup("GUID_stanowiska", "Stanowisko:", Lookups::JobPositions)
                               .Width(40)
                               .Required()
                               .Choose(card.FromPlace(siStanowiska, "GUID_stanowiska")),
                           Lookup("cecha", "Cecha:", Lookups::PositionFeatures)
                               .Width(40)
                               .Required()
                               .Choose(card.FromPlace(siCechyStanowisk, "cecha"))};
           }})
{
    DefineFilters("cdsKlasyfStanowisk",
                  {PositionClassFilter("c.idn_klasy_cech"),
                   Filter("ks.cecha", "Wybrana cecha")
                       .LookUp("GUID", "opis", "SELECT GUID, opis FROM cechy_stanowisk ORDER BY opis")
                       .Flags({ffEqu, ffIN})});
}

// Places of employment

/// The short name follows the name until somebody types another one.
static void ProposeShortName(TField *name)
{
    static const char proposed[] = "proposed";
    TField *const shortName = name->DataSet()->FieldByName("nazwa_skrocona");
    if (const QString now = shortName->AsString(); !now.isEmpty() && now != shortName->property(proposed).toString())
        return;
    shortName->SetValue(name->AsString().left(shortName->Size()));
    shortName->setProperty(proposed, shortName->AsString());
}

static void TakeCommune(TField *commune)
{
    QVariantList row = SqlWork->GetRowValues({"SELECT Typ_GMI, Pow_ID, Woj_ID, GUS_KodTeryt, nazwa, Pow_Str, Woj_str "
                                              "FROM v_geo_int_adm_gmi WHERE ID = ?",
                                              commune->Value()});
    if (row.isEmpty())
        return;
    TDataSet &place = *commune->DataSet();
    if (const int kind = row.takeFirst().toInt(); kind == 1 || kind == 2) // a mixed commune does not tell
        place["miasto"]->SetValue(kind);
    place.SetFieldValues("powiatGUID;wojewodztwoGUID;SymbolTeryt;gmina;powiat;wojewodztwo", row);
}

static TFormElement PlaceOfEmploymentFields(TEEditRecord &)
{
    const TLookupSql communes("SELECT ID, nazwa, info FROM v_geo_int_adm_gmi", "ID", "nazwa;info");
    return Form{
        Row{Field("symbol", "Symbol:").Width(10).Required(), Field("symbolZ12", "Symbol GUS Z-12:").Width(10)},
        Field("nazwa", "Nazwa:").Wide().Required(), Field("nazwa_skrocona", "Nazwa skrócona:").Wide(),
        Row{Field("REGON", "REGON:").Width(16), Field("NIP", "NIP:").Width(14), Field("data_rozp", "Działa od:")},
        Group("Adres", Lookup("gminaGUID", "Gmina:", communes.Searched()).Wide(),
              Row{Field("SymbolTeryt", "Kod gminy:").Width(10),
                  Field("miasto", "Miasto/wieś:").Choices({{1, "Miasto"}, {2, "Wieś"}}),
                  Field("kod_kraju", "Kod kraju:").Width(4).UpperCase()},
              Lookup("miejscowosc", "Miejscowość:", Lookups::TownNumbers).Wide(),
              Row{Field("ulica", "Ulica:").Wide(), Field("nr_domu", "Nr domu:").Width(6),
                  Field("nr_lokalu", "Nr lokalu:").Width(6)},
              Row{Field("kod_pocztowy", "Kod pocztowy:").Width(8), Field("poczta", "Poczta:").Wide()})};
}

TShellEMiejZatrGUS::TShellEMiejZatrGUS()
    : TShlSlownik({.SysId = siMiejscaZatrudnienia,
                   .Caption = "Miejsca zatrudnienia",
                   .Group = "Kadry",
                   .Icon = "map-flat",
                   .Right = "PL_SL_MIEJSCE_ZATRUDNIENIA",
                   .Select = "SELECT m.*, c.NazwaMiasta, LEFT(v.GUS_KodTeryt, 7) AS kod_gminy FROM gus_miejsca_zatr m "
                             "LEFT JOIN v_geo_int_adm_gmi v ON v.ID = m.gminaGUID "
                             "LEFT JOIN Miasta c ON m.miejscowosc = c.idn",
                   .Alias = "m",
                   .Key = "GUID",
                   .Order = "symbol",
                   .Columns = {Col("symbol", "Symbol", 10).Required(),
                               Col("nazwa", "Nazwa", 40).Required().OnChange(ProposeShortName),
                               Col("NazwaMiasta", "Miejscowość", 20).ReadOnly(),
                               Col("miasto", "miasto/wieś", 10).OneOf({"Miasto", "Wieś"}, {"1", "2"}).Default("1"),
                               Col("symbolZ12", "symbol GUS Z-12", 14), Col("kod_gminy", "Kod gminy", 10).ReadOnly(),
                               Unseen("gminaGUID").OnChange(TakeCommune)},
                   .Fields = PlaceOfEmploymentFields})
{
}
