#include "PlainDictionaries.h"

#include "D_Slowniki.h"
#include "DictionaryColumns.h"
#include "E_EditRecord.h"
#include "masterdata/Identifiers.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

static QList<TDictionary> Addresses()
{
    const QString group = "Adresy";
    return {
        {.SysId = siKraje,
         .Caption = "Kraje",
         .Group = group,
         .Icon = "flag",
         .Select = "SELECT * FROM Kraje",
         .Key = "idn_kraju",
         .Order = "NAZWA",
         .Columns = {Needed("idn_kraju", "Symb.Kraju", 8), Needed("NAZWA", "Nazwa Kraju ...", 30),
                     Col("NAZWA_2", "Nazwa alternatywna", 30), Col("CodeISO", "Kod ISO", 6),
                     Col("PRE_TEL", "Prefix tel.", 8), Col("Kategoria", "Kategoria", 20)}},
        {.SysId = siMiasta,
         .Caption = "Miasta",
         .Group = group,
         .Icon = "map-globe",
         .Select = "SELECT M.*, K.NAZWA AS NazwaKraju FROM Miasta M LEFT JOIN Kraje K ON K.idn_kraju = M.IDNKraju",
         .Alias = "M",
         .Key = "NazwaMiasta",
         .Order = "NazwaMiasta",
         .Columns = {Needed("NazwaMiasta", "Nazwa Miasta", 30), Made(Col("NazwaKraju", "Nazwa Kraju", 20)),
                     WithDefault(Needed("IDNKraju", "Sym. Kraju"), "'PL'"), Col("PRE_TEL", "Prefix tel."),
                     Col("WOJEW", "Województwo", 20), Col("Kategoria", "Kategoria", 20)},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("NazwaMiasta", "Nazwa miasta:").Width(40).Required(),
                             Lookup("IDNKraju", "Kraj:", DSlowniki->Countries())
                                 .Required()
                                 .Choose(card.FromPlace(siKraje, "IDNKraju", "Wybierz kraj")),
                             Lookup("WOJEW", "Województwo:", DSlowniki->VoivodeshipNames()).AnyText(),
                             Field("PRE_TEL", "Prefix tel.:").Width(8), Field("Kategoria", "Kategoria:").Width(40)};
             }},
        {.SysId = siPowiaty,
         .Caption = "Powiaty",
         .Group = group,
         .Icon = "map-flat",
         .Select = "SELECT * FROM powiaty",
         .Order = "powiat",
         .Columns = {Needed("powiat", "Nazwa powiatu", 40)}},
        {.SysId = siGminy,
         .Caption = "Gminy",
         .Group = group,
         .Icon = "map-flat",
         .Select = "SELECT * FROM gminy",
         .Order = "Gmina",
         .Columns = {Needed("Gmina", "Nazwa gminy", 40), Col("KodGminyWgGUS", "Kod gminy wg GUS", 10)}},
        {.SysId = siWoj,
         .Caption = "Województwa",
         .Group = group,
         .Icon = "map-flat",
         .Select = "SELECT * FROM wojewodztwa WHERE idn > 0",
         .Order = "nazwa",
         .Columns = {Needed("idn", "Nr"), Needed("nazwa", "Województwo", 40)}},
    };
}

static QStringList PaymentKinds()
{
    return {"Gotówka", "Przelew", "Karta płatnicza", "Faktoring", "PayLink"};
}

static TChoices Numbered(const QStringList &texts)
{
    TChoices choices;
    for (const QString &text : texts)
        choices += {int(choices.size()), text};
    return choices;
}

static void CheckAccount(const QVariant &account)
{
    const QString number = account.toString();
    if (number.count(QRegularExpression("\\d")) == 26 && IBANRemainder(number) != 1)
        throw EError("W numerze rachunku jest błąd: nie zgadza się suma kontrolna.");
}

static void CheckZipCode(const QVariant &code)
{
    static const QRegularExpression form("^(\\d{2}-\\d{3})?$");
    if (!form.match(code.toString()).hasMatch())
        throw EError("Kod pocztowy ma postać 00-000.");
}

static TFieldDefsItem TaxOfficeSymbol()
{
    TFieldDefsItem column = Col("symbol", "Symbol", 20);
    column.CustomConstraint = "symbol <> ''";
    column.ConstraintErrorMessage = "Należy podać symbol urzędu skarbowego !";
    return column;
}

static QList<TDictionary> Finances()
{
    const QString group = "Finanse";
    return {
        {.SysId = siPlatnosc,
         .Caption = "Sposoby płatności",
         .Group = group,
         .Icon = "secure-card",
         .Select = "SELECT P.*, " + PaymentName("P") + " AS NazwaLong FROM platnosc P",
         .Alias = "P",
         .Order = "nazwa;dni",
         .Columns = {Made(Col("NazwaLong", "Nazwa płatności", 40)), Needed("nazwa", "Nazwa w słowniku", 30),
                     WithDefault(Needed("dni", "Dni"), "1"),
                     WithDefault(OneOf(Col("rodzaj", "Rodzaj płatności", 20), PaymentKinds()), "1")}},
        {.SysId = siBankiDef,
         .Caption = "Banki - definicje",
         .Group = group,
         .Icon = "view-bank",
         .Select = "SELECT * FROM bankidef",
         .Key = "GUID",
         .Order = "nazwa;oddzial",
         .Columns = {Needed("nazwa", "Nazwa banku", 30), Col("oddzial", "Oddział", 30), Col("idnbanku", "NKB", 10),
                     Col("ulica", "Adres (ulica...)", 30), Col("kod", "Kod", 7), Col("miasto", "Miejscowość", 20)},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("nazwa", "Nazwa banku:").Width(40).Required(),
                             Field("oddzial", "Oddział:").Width(40),
                             Field("idnbanku", "NKB:").Width(10).Hint("Osiem cyfr: od trzeciej do dziesiątej rachunku"),
                             Field("ulica", "Adres (ulica...):").Width(40),
                             Row{Field("kod", "Kod:").Width(7),
                                 Lookup("miasto", "Miejscowość:", DSlowniki->Towns())
                                     .AnyText()
                                     .Choose(card.FromPlace(siMiasta, "miasto", "Wybierz miasto"))}};
             }},
        {.SysId = siBanki,
         .Caption = "Rachunki własne",
         .Group = group,
         .Icon = "view-bank",
         .Select = "SELECT b.*, w.Symbol AS WalutaLK FROM banki b LEFT JOIN waluty w ON w.IDN = b.Waluta",
         .Alias = "b",
         .Order = "NazwaKonta",
         .Active = "b.nieaktywna = 0",
         .Columns = {Needed("NazwaKonta", "Nazwa Rachunku", 30), Col("NazwaBanku", "Nazwa banku", 30),
                     Needed("Konto", "Konto", 34), Made(Col("WalutaLK", "Waluta")), Col("SWIFT", "SWIFT", 12),
                     Col("KontoFK", "Konto FK", 20), YesNo("nieaktywna", "Nieaktywna"), Unseen("Waluta", "0")},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("NazwaKonta", "Nazwa rachunku:").Width(40).Required(),
                             Field("NazwaBanku", "Nazwa banku:").Width(40),
                             Field("Konto", "Konto:").Width(40).Required().Check(CheckAccount),
                             Row{Lookup("Waluta", "Waluta:", DSlowniki->Currencies()).Required(),
                                 Field("SWIFT", "SWIFT:").Width(14).UpperCase()},
                             Row{Field("KontoFK", "Konto FK:")
                                     .Width(20)
                                     .Choose(card.FromPlace(siPlanKont, "KontoFK", "Wybierz konto", "symbol")),
                                 Lookup("RodzajDowodu", "Rodzaj dowodu:", DSlowniki->EvidenceKinds()).AnyText()},
                             Row{Field("drukowac", "Drukować na dokumentach").As(ekCheck),
                                 Field("nieaktywna", "Nieaktywny").As(ekCheck)},
                             Group("Przelewy elektroniczne",
                                   Field("EPrzelew_DLLName", "Biblioteka dla przelewów elektr.:").Wide(),
                                   Field("EPrzelew_FileName", "Plik dla płatności elektr.:").Wide(),
                                   Field("EPrzelew_DLLName_Place", "Biblioteka dla przelewów elektr. z Płac:").Wide(),
                                   Field("EPrzelew_FileName_Place", "Plik dla płatności elektr. z Płac:").Wide(),
                                   Field("EPrzelew_ImportDLL", "Nazwa biblioteki (import z banku):").Wide(),
                                   Field("byCall", "Eksport przez CALL").As(ekCheck))};
             }},
        {.SysId = siRachBankowe,
         .Caption = "Rachunki bankowe kontrahentów",
         .Group = group,
         .Icon = "view-financial-account-checking",
         .Select = "SELECT R.*, K.Symbol AS KontrahSymbol, CONCAT_WS(' ', B.nazwa, B.oddzial) AS BankNazwa, "
                   "B.miasto AS BankMiasto, W.Symbol AS walutaStr FROM rachbankowe R "
                   "LEFT JOIN kontrah K ON K.GUID = R.KontrGUID LEFT JOIN bankidef B ON R.BankGUID = B.GUID "
                   "LEFT JOIN waluty W ON R.waluta = W.IDN",
         .Alias = "R",
         .Right = "K_RACHUNKI_BN",
         .Order = "KontrahSymbol;NrRachunku",
         .Active = "R.nieaktywny = 0",
         .Columns = {Made(Col("KontrahSymbol", "Kontrahent", 20)), Col("NazwaKonta", "Nazwa Rachunku", 20),
                     Needed("NrRachunku", "Nr Rachunku", 34), Made(Col("BankNazwa", "Nazwa Banku", 30)),
                     Made(Col("BankMiasto", "Bank w...", 16)), Made(Col("walutaStr", "Symb waluty")),
                     WithDefault(OneOf(Col("rodzaj", "Rodzaj", 14), PaymentKinds()), "1"),
                     Made(Col("status_weryfikacji", "Status weryfikacji", 20)),
                     Made(Col("data_weryfikacji", "Data weryfikacji")), YesNo("nieaktywny", "Nieaktywny"),
                     Unseen("waluta", "0")},
         .Cells =
             [](TCellParams &cell, const TDataSet &row) {
                 if (row["data_weryfikacji"]->IsNull())
                     cell.Background = Qt::yellow;
                 else if (!row["status_weryfikacji"]->AsString().startsWith(u"OK"))
                     cell.Background = Qt::red;
                 cell.StrikeOut = row["nieaktywny"]->AsBoolean();
             },
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Lookup("KontrGUID", "Kontrahent:", DSlowniki->Contractors())
                                 .Wide()
                                 .Required()
                                 .Choose(card.FromPlace(siKontrahent, "KontrGUID", "Wybierz kontrahenta")),
                             Field("NazwaKonta", "Nazwa rachunku:").Width(40),
                             Field("NrRachunku", "Nr rachunku:").Width(40).Required().Check(CheckAccount),
                             Lookup("BankGUID", "Bank:", DSlowniki->BankDefinitions())
                                 .Wide()
                                 .Choose(card.FromPlace(siBankiDef, "BankGUID", "Wybierz bank")),
                             Row{Lookup("waluta", "Waluta:", DSlowniki->Currencies()).Required(),
                                 Field("SWIFT", "SWIFT:").Width(14).UpperCase()},
                             Field("rodzaj", "Rodzaj płatności:").Choices(Numbered(PaymentKinds())),
                             Field("nieaktywny", "Nieaktywny").As(ekCheck)};
             }},
        {.SysId = siUS,
         .Caption = "Urzędy skarbowe",
         .Group = group,
         .Icon = "taxes-finances",
         .Select = "SELECT U.*, B.nazwa AS BankLK FROM US U LEFT JOIN bankidef B ON U.Bank = B.GUID",
         .Alias = "U",
         .Key = "GUID",
         .Order = "symbol",
         .Columns = {TaxOfficeSymbol(), Col("nazwa", "Nazwa", 40), Col("kod_urzedu", "Kod", 6),
                     Col("KodPocztowy", "Kod poczt.", 7), Col("miasto", "Miasto", 20), Col("ulica", "Ulica", 20),
                     Col("NrDomu", "Nr domu"), Made(Col("BankLK", "Bank", 30)), Col("KontoPDOF", "Konto PDOF", 34)},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("symbol", "Symbol:").UpperCase().Width(20),
                             Field("nazwa", "Nazwa:").Width(50).Required(),
                             Lookup("kod_urzedu", "Kod urzędu:", DSlowniki->TaxOfficeCodes()).AnyText().Width(8),
                             Row{Field("ulica", "Ulica:").Width(30), Field("NrDomu", "Nr domu:").Width(6)},
                             Row{Field("KodPocztowy", "Kod poczt.:").Width(7).Check(CheckZipCode),
                                 Lookup("miasto", "Miasto:", DSlowniki->Towns())
                                     .AnyText()
                                     .Choose(card.FromPlace(siMiasta, "miasto", "Wybierz miasto"))},
                             Lookup("Bank", "Bank:", DSlowniki->BankDefinitions())
                                 .Choose(card.FromPlace(siBankiDef, "Bank", "Wybierz bank")),
                             Field("KontoPDOF", "Konto PDOF:").Width(40).Check(CheckAccount)};
             }},
        {.SysId = siRejestryVat,
         .Caption = "Rejestry VAT",
         .Group = group,
         .Icon = "view-categories-expenditures",
         .Select = "SELECT * FROM rejestry_vat",
         .Order = "idn",
         .Columns = {Made(Col("idn", "Nr")), Needed("nazwa", "Nazwa", 50), Col("symbol", "Symbol", 10), Col("lp", "Lp"),
                     Col("status", "Status"), Col("idn_jpk", "Idn JPK")}},
        {.SysId = siRodzajeDowodow,
         .Caption = "Rodzaje dowodów",
         .Group = group,
         .Icon = "view-categories-expenditures",
         .Select = "SELECT * FROM rodzaje_dowodow",
         .Order = "symbol",
         .Columns = {Needed("symbol", "Symbol", 12), Col("nazwa", "Nazwa", 50)}},
    };
}

static QString ProgramName()
{
    return QFileInfo(QCoreApplication::applicationFilePath()).fileName();
}

/// The payroll edition of the program has distinguishers of its own.
static bool IsPayroll()
{
    return ProgramName().startsWith("Pl", Qt::CaseInsensitive);
}

static QList<TDictionary> Goods()
{
    const QString group = "Towary";
    return {
        {.SysId = siJednostki,
         .Caption = "Jednostki",
         .Group = group,
         .Icon = "measure",
         .Select = "SELECT * FROM Jednostki",
         .Order = "Nazwa",
         .Columns = {Needed("Nazwa", "Nazwa", 12), Col("Opis", "Opis", 40),
                     WithDefault(Needed("precyzja", "Precyzja"), "3"), Col("Nazwa1", "Nazwa obcojęzyczna", 20),
                     Col("EDI_index", "Index EDI", 10)}},
        {.SysId = siKlasyCen,
         .Caption = "Klasy cen",
         .Group = group,
         .Icon = "view-financial-list",
         .Select = "SELECT C.*, G.Nazwisko AS Grupa FROM klasycen C LEFT JOIN osoby G ON G.GUID = C.ugrpGUID "
                   "WHERE C.ugrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = @`session.CurrOsobaGUID`)",
         .Alias = "C",
         .Order = "idn",
         .Columns = {Made(Col("idn", "Nr")), Needed("nazwa", "Nazwa", 40), YesNo("czy_ceny_brt", "Ceny brutto"),
                     Made(Col("Grupa", "Grupa upr.", 20)), Unseen("ugrpGUID", "'ALL'")},
         .Fields =
             [](TEEditRecord &) {
                 return Form{Field("nazwa", "Nazwa:").Width(40).Required(),
                             Field("czy_ceny_brt", "Ceny brutto").As(ekCheck),
                             Lookup("ugrpGUID", "Grupa upr.:", DSlowniki->AccessGroups()).Required()};
             }},
        {.SysId = siMarki,
         .Caption = "Marki",
         .Group = group,
         .Icon = "tag-assigned",
         .Select = "SELECT * FROM marki WHERE nazwa <> ''",
         .Key = "Idn",
         .Order = "nazwa",
         .Columns = {Needed("nazwa", "Nazwa marki", 40), WithDefault(Col("rodzaj", "Rodzaj"), "0")}},
        {.SysId = siWyrozniki,
         .Caption = "Wyróżniki",
         .Group = group,
         .Icon = "tag",
         .Select = "SELECT * FROM wyrozniki WHERE app " + TSqlText(IsPayroll() ? "= 'Pl'" : "<> 'Pl'"),
         .Key = "symbol",
         .Order = "symbol",
         .Columns = {Needed("symbol", "Symbol", 16), Col("nazwa", "Nazwa", 40), Col("kontofk", "Konto FK", 20),
                     YesNo("bez_wyceny", "Bez wyceny"), YesNo("narzedziownia", "Narzędziownia"),
                     Unseen("app", qPrintable(u'\'' + ProgramName().left(2) + u'\''))}},
        {.SysId = siGwarancje,
         .Caption = "Gwarancje",
         .Group = group,
         .Icon = "documentinfo",
         .Select = "SELECT * FROM gwarancje",
         .Order = "nazwa",
         .Columns = {Needed("nazwa", "Nazwa", 40), Col("czas", "Czas", 30)}},
        {.SysId = siSymbProdukcji,
         .Caption = "Symbole produkcji",
         .Group = group,
         .Icon = "tag",
         .Select = "SELECT * FROM symbole_produktow",
         .Order = "symbol",
         .Columns = {Needed("symbol", "Symbol", 12), Col("nazwa", "Nazwa", 40)}},
        {.SysId = siKlasyfADR,
         .Caption = "Klasyfikacja ADR",
         .Group = group,
         .Icon = "dialog-warning",
         .Select = "SELECT * FROM klasyfikacja_adr",
         .Order = "opis",
         .Columns = {Needed("opis", "Opis", 40), Col("ilosc_max", "Ilość max."), Col("podstawa", "Podstawa", 20),
                     Col("opis_UN", "Opis UN", 30), Col("uwagi", "Uwagi", 30)}},
    };
}

static QList<TDictionary> Sales()
{
    const QString group = "Sprzedaż";
    return {
        {.SysId = siPowodyKor,
         .Caption = "Powody korekt",
         .Group = group,
         .Icon = "edit-redo",
         .Select = "SELECT * FROM powody_korekty",
         .Order = "nazwa",
         .Columns = {Needed("nazwa", "Powód korekty...", 60)}},
        {.SysId = siSpedycje,
         .Caption = "Sposoby dostawy",
         .Group = group,
         .Icon = "mail-send",
         // Shipments stand in the same table.
         .Select =
             "SELECT S.*, K.nazwa, CONCAT_WS(', ', R.DisplayValue, IF(S.RodzajSpedycji <> 0, T.DisplayValue, NULL)) "
             "AS Info1, IF(S.RodzajSpedycji <> 0, P.DisplayValue, '') AS Info2 FROM spedycje S "
             "LEFT JOIN kontrah K ON S.Spedytor = K.GUID "
             "LEFT JOIN slowniki_pierwotne R ON R.Slownik_GUID = 'RODZ_SPED' AND R.`Value` = S.RodzajSpedycji "
             "LEFT JOIN slowniki_pierwotne T ON T.Slownik_GUID = 'TYP_TRANSPORT' AND T.`Value` = S.TypTransportu "
             "LEFT JOIN slowniki_pierwotne P ON P.Slownik_GUID = 'PLATNOSC_SPED' AND P.`Value` = S.PlatnoscSpedycji "
             "WHERE S.RodzajSpedycji IS NOT NULL",
         .Alias = "S",
         .Order = "Opis",
         .Columns = {Needed("Opis", "Opis", 30), Made(Col("nazwa", "Spedytor", 30)), Made(Col("Info1", "Dostawa", 24)),
                     Made(Col("Info2", "Opłata", 14)), Col("Przyjmujacy", "Przyjmujący", 20),
                     Col("PrzyjmujacyNr", "Nr przyjmującego", 16), Unseen("RodzajSpedycji", "0"),
                     Unseen("TypTransportu", "0"), Unseen("PlatnoscSpedycji", "0")},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{
                     Lookup("RodzajSpedycji", "Rodzaj spedycji:", DSlowniki->Dictionary("RODZ_SPED")).Required(),
                     Lookup("TypTransportu", "Typ transportu:", DSlowniki->Dictionary("TYP_TRANSPORT")).Required(),
                     Lookup("PlatnoscSpedycji", "Płatność spedycji:", DSlowniki->Dictionary("PLATNOSC_SPED"))
                         .Required(),
                     Field("Opis", "Opis:").Width(50).Required(),
                     Lookup("Spedytor", "Spedytor:", DSlowniki->Contractors("Spedytor"))
                         .Wide()
                         .Choose(card.FromPlace(siKontrahent, "Spedytor", "Wybierz spedytora")),
                     Field("Przyjmujacy", "Przyjmujący:").Width(50),
                     Field("PrzyjmujacyNr", "Nr Przyjmującego:").Width(50)};
             }},
        {.SysId = siPojazdy,
         .Caption = "Pojazdy",
         .Group = group,
         .Icon = "car",
         .Select = "SELECT * FROM erp_vehicles",
         .Key = "GUID",
         .Order = "Nr_rej",
         .Columns = {Needed("Nr_rej", "Nr rej", 12),
                     OneOf(Col("veh_type", "Typ pojazdu", 16), {"Osobowy", "Dostawczy", "Ciężarowy", "Naczepa",
                                                                "Ciągnik siodłowy", "Ciągnik rolniczy", "Motocykl"}),
                     OneOf(Col("eng_type", "Rodzaj paliwa", 12), {"Diesel", "Gas", "Benz", "Hybryda", "Elektr"}),
                     Col("Opis", "Opis", 40), Col("veh_YM", "Data"), Col("eng_caps", "Pojemność silnika"),
                     Col("veh_caps", "Ładowność"), Col("veh_status", "Status"), Col("uwagi", "Uwagi", 30)}},
    };
}

/// Values of one of the company's small code lists. Those that the program relies on stay as they are.
static TDictionary CodeList(int sysId, const char *caption, const char *group, const char *icon, const char *guid,
                            const TFieldDefsCollection &columns)
{
    TDictionary list{.SysId = sysId,
                     .Caption = QString::fromUtf8(caption),
                     .Group = QString::fromUtf8(group),
                     .Icon = QString::fromLatin1(icon),
                     .Select = TSqlText("SELECT *, `Value` AS idn, DisplayValue AS nazwa FROM slowniki_pierwotne "
                                        "WHERE Slownik_GUID = ?",
                                        guid),
                     .Key = "Slownik_GUID;Value",
                     .Order = "lp;Value",
                     .Columns = columns};
    TFieldDefsItem system = Unseen("System", "0");
    system.CustomConstraint = "System = 0";
    system.ConstraintErrorMessage = "Jest to wartość systemowa i nie podlega edycji!";
    *list.Columns.Add() = system;
    *list.Columns.Add() = Unseen("Slownik_GUID", qPrintable(QString("'%1'").arg(QLatin1String(guid))));
    return list;
}

static QList<TDictionary> CodeLists()
{
    const TFieldDefsCollection statuses{Needed("Value", "Nr", 8), Needed("DisplayValue", "Nazwa", 40),
                                        Col("lp", "Lp", 6), Col("ParamExtra", "Parametr", 20)};
    const TFieldDefsCollection values{Needed("Value", "Wartość", 60)};
    return {
        CodeList(siStatusOper, "Statusy dokumentów", "Statusy", "flag", "OperStatus", statuses),
        CodeList(siStatusZM, "Statusy zamówień", "Statusy", "flag", "zamwstatus", statuses),
        CodeList(siStatusZlecProd, "Statusy zleceń produkcyjnych", "Statusy", "flag", "ZmZPStatus", statuses),
        CodeList(siAlergeny, "Alergeny", "Towary", "dialog-warning", "TOWR_ALERGENY", values),
        CodeList(siProdNieAkcept, "Produkty nieakceptowane", "Towary", "dialog-cancel", "TOWR_PROD_NIE_AKCEPTOWALNY",
                 values),
        CodeList(siZrodlaPozyskania, "Źródła pozyskania", "Sprzedaż", "view-pim-contacts", "K_ZrodloPozyskania",
                 {Needed("Value", "Nr", 8), Needed("DisplayValue", "Nazwa", 40)}),
    };
}

static QList<TDictionary> Organisation()
{
    return {
        {.SysId = siDzialy,
         .Caption = "Działy",
         .Group = "Organizacja",
         .Icon = "view-group",
         .Select = "SELECT D.*, M.NazwaMiasta FROM dzialy D LEFT JOIN Miasta M ON M.idn = D.idnmiasta",
         .Alias = "D",
         .Order = "opis",
         .Columns = {Needed("opis", "Pełna nazwa", 50), Made(Col("NazwaMiasta", "Miasto", 20))},
         .Fields =
             [](TEEditRecord &) {
                 return Form{Field("opis", "Pełna nazwa:").Width(50).Required(),
                             Lookup("idnmiasta", "Miasto:", DSlowniki->TownNumbers())};
             }},
    };
}

QList<TDictionary> PlainDictionaries()
{
    return Addresses() + Finances() + Goods() + Sales() + CodeLists() + Organisation();
}
