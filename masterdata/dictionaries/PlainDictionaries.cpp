#include "PlainDictionaries.h"

#include "D_Slowniki.h"
#include "E_EditRecord.h"
#include "framework/data/Columns.h"
#include "framework/data/RecordUses.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/Identifiers.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/codelists/E_CatColOfRecord.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/ParameterFields.h"
#include "masterdata/goods/C_Towary.h"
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
         .Right = "SL_KRAJE",
         .Select = "SELECT * FROM Kraje",
         .Key = "idn_kraju",
         .Order = "NAZWA",
         .Counted = "Idn", // by which addresses of persons know it
         .Columns = {Col("idn_kraju", "Symb.Kraju", 8).Required(), Col("NAZWA", "Nazwa Kraju ...", 30).Required(),
                     Col("NAZWA_2", "Nazwa alternatywna", 30), Col("CodeISO", "Kod ISO", 6),
                     Col("PRE_TEL", "Prefix tel.", 8), Col("Kategoria", "Kategoria", 20)}},
        {.SysId = siMiasta,
         .Caption = "Miasta",
         .Group = group,
         .Icon = "map-globe",
         .Right = "SL_MIASTA",
         .Select = "SELECT M.*, K.NAZWA AS NazwaKraju FROM Miasta M LEFT JOIN Kraje K ON K.idn_kraju = M.IDNKraju",
         .Alias = "M",
         .Key = "NazwaMiasta",
         .Order = "NazwaMiasta",
         .Columns = {Col("NazwaMiasta", "Nazwa Miasta", 30).Required(), Col("NazwaKraju", "Nazwa Kraju", 20).ReadOnly(),
                     Col("IDNKraju", "Sym. Kraju").Required().Default("'PL'"), Col("PRE_TEL", "Prefix tel."),
                     Col("WOJEW", "Województwo", 20), Col("Kategoria", "Kategoria", 20)},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("NazwaMiasta", "Nazwa miasta:").Width(40).Required(),
                             Lookup("IDNKraju", "Kraj:", Lookups::Countries)
                                 .Required()
                                 .Choose(card.FromPlace(siKraje, "IDNKraju", "Wybierz kraj")),
                             Lookup("WOJEW", "Województwo:", Lookups::VoivodeshipNames).AnyText(),
                             Field("PRE_TEL", "Prefix tel.:").Width(8), Field("Kategoria", "Kategoria:").Width(40)};
             }},
        {.SysId = siPowiaty,
         .Caption = "Powiaty",
         .Group = group,
         .Icon = "map-flat",
         .Right = "SL_POWIATY",
         .Select = "SELECT * FROM powiaty",
         .Order = "powiat",
         .Columns = {Col("powiat", "Nazwa powiatu", 40).Required()}},
        {.SysId = siGminy,
         .Caption = "Gminy",
         .Group = group,
         .Icon = "map-flat",
         .Right = "SL_GMINY",
         .Select = "SELECT * FROM gminy",
         .Order = "Gmina",
         .Columns = {Col("Gmina", "Nazwa gminy", 40).Required(), Col("KodGminyWgGUS", "Kod gminy wg GUS", 10)}},
        {.SysId = siWoj,
         .Caption = "Województwa",
         .Group = group,
         .Icon = "map-flat",
         .Right = "SL_OGOLNE",
         .Select = "SELECT * FROM wojewodztwa WHERE idn > 0",
         .Order = "nazwa",
         .Columns = {Col("idn", "Nr").Required(), Col("nazwa", "Województwo", 40).Required()}},
    };
}

QStringList PaymentKinds()
{
    return {"Gotówka", "Przelew", "Karta płatnicza", "Faktoring", "PayLink"};
}

void CheckAccount(const QVariant &account)
{
    if (const QString fault = AccountNumberFault(account.toString()); !fault.isEmpty())
        throw EError("W numerze rachunku jest błąd: " + fault + ".");
}

/// The days are a number of their own, which names have in the place of "%d".
static void SetPaymentName(TField *name, const QString &text)
{
    static const QRegularExpression days("\\b(\\d+)(?= dni\\b)");
    const QRegularExpressionMatch found = days.match(text);
    name->SetValue(found.hasMatch() ? QString(text).replace(found.capturedStart(), found.capturedLength(), "%d")
                                    : text);
    if (found.hasMatch())
        name->DataSet()->FieldByName("dni")->SetValue(found.captured().toInt());
}

/// By which accounts find their bank.
static bool MayShareSortCode(const TDataSet &bank)
{
    const TField &code = *bank["idnbanku"];
    const QString other = code.Value() == code.OldValue() || code.AsString().isEmpty()
                              ? QString()
                              : SqlWork->GetStringValue({"SELECT TRIM(CONCAT(nazwa, ' ', oddzial)) FROM bankidef "
                                                         "WHERE idnbanku = ? AND GUID <> ? LIMIT 1",
                                                         code.AsString(), bank["GUID"]->AsString()});
    return other.isEmpty() ||
           DBScreenApp->AskYesNo(
               QString("NKB %1 ma już bank %2.\nCzy mimo to zapisać ten bank?").arg(code.AsString(), other), false);
}

static TColumnDef TaxOfficeSymbol()
{
    return Col("symbol", "Symbol", 20).Rule("symbol <> ''", "Należy podać symbol urzędu skarbowego !");
}

static QList<TDictionary> Finances()
{
    const QString group = "Finanse";
    return {
        {.SysId = siPlatnosc,
         .Caption = "Sposoby płatności",
         .Group = group,
         .Icon = "secure-card",
         .Right = "SL_FINANSE",
         .Select = "SELECT P.*, " + PaymentName("P") + " AS NazwaLong FROM platnosc P",
         .Alias = "P",
         .Order = "nazwa;dni",
         .Columns = {Col("NazwaLong", "Nazwa płatności", 40).ReadOnly(),
                     Col("nazwa", "Nazwa w słowniku", 30).Required().OnSetText(SetPaymentName),
                     Col("dni", "Dni").Required().Default("1"),
                     Col("rodzaj", "Rodzaj płatności", 20).OneOf(PaymentKinds()).Default("1"),
                     Col("param1", "Parametr 1", 12), Col("param2", "Parametr 2", 12)}},
        {.SysId = siBankiDef,
         .Caption = "Banki - definicje",
         .Group = group,
         .Icon = "view-bank",
         .Right = "SL_BANKI",
         .Select = "SELECT * FROM bankidef",
         .Key = "GUID",
         .Order = "nazwa;oddzial",
         .Columns = {Col("nazwa", "Nazwa banku", 30).Required(), Col("oddzial", "Oddział", 30),
                     Col("idnbanku", "NKB", 10), Col("ulica", "Adres (ulica...)", 30), Col("kod", "Kod", 7),
                     Col("miasto", "Miejscowość", 20)},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("nazwa", "Nazwa banku:").Width(40).Required(),
                             Field("oddzial", "Oddział:").Width(40),
                             Field("idnbanku", "NKB:").Width(10).Hint("Osiem cyfr: od trzeciej do dziesiątej rachunku"),
                             Field("ulica", "Adres (ulica...):").Width(40),
                             Row{Field("kod", "Kod:").Width(7),
                                 Lookup("miasto", "Miejscowość:", Lookups::Towns)
                                     .AnyText()
                                     .Choose(card.FromPlace(siMiasta, "miasto", "Wybierz miasto"))}};
             },
         .CanApply = MayShareSortCode},
        {.SysId = siUS,
         .Caption = "Urzędy skarbowe",
         .Group = group,
         .Icon = "taxes-finances",
         .Right = "PL_SL_URZEDY_SKARB",
         .Select = "SELECT U.*, B.nazwa AS BankLK FROM US U LEFT JOIN bankidef B ON U.Bank = B.GUID",
         .Alias = "U",
         .Key = "GUID",
         .Order = "symbol",
         .Columns = {TaxOfficeSymbol(), Col("nazwa", "Nazwa", 40), Col("kod_urzedu", "Kod", 6),
                     Col("KodPocztowy", "Kod poczt.", 7).OnSetText([](TField *field, const QString &text) {
                         field->SetValue(PolishZipCode(text.trimmed()));
                     }),
                     Col("miasto", "Miasto", 20), Col("ulica", "Ulica", 20), Col("NrDomu", "Nr domu"),
                     Col("BankLK", "Bank", 30).ReadOnly(), Col("KontoPDOF", "Konto PDOF", 34)},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{Field("symbol", "Symbol:").UpperCase().Width(20),
                             Field("nazwa", "Nazwa:").Width(50).Required(),
                             Lookup("kod_urzedu", "Kod urzędu:", Lookups::TaxOfficeCodes).AnyText().Width(8),
                             Row{Field("ulica", "Ulica:").Width(30), Field("NrDomu", "Nr domu:").Width(6)},
                             Row{Field("KodPocztowy", "Kod poczt.:").Width(7),
                                 Lookup("miasto", "Miasto:", Lookups::Towns)
                                     .AnyText()
                                     .Choose(card.FromPlace(siMiasta, "miasto", "Wybierz miasto"))},
                             Lookup("Bank", "Bank:", Lookups::BankDefinitions)
                                 .Choose(card.FromPlace(siBankiDef, "Bank", "Wybierz bank")),
                             Field("KontoPDOF", "Konto PDOF:").Width(40).Check(CheckAccount)};
             }},
        {.SysId = siRejestryVat,
         .Caption = "Rejestry VAT",
         .Group = group,
         .Icon = "view-categories-expenditures",
         .Right = "SL_FINANSE",
         .Select = "SELECT * FROM rejestry_vat",
         .Order = "idn",
         .Columns = {Col("idn", "Nr").ReadOnly(), Col("nazwa", "Nazwa", 50).Required(), Col("symbol", "Symbol", 10),
                     Col("lp", "Lp"), Col("status", "Status"), Col("idn_jpk", "Idn JPK")}},
        {.SysId = siRodzajeDowodow,
         .Caption = "Rodzaje dowodów",
         .Group = group,
         .Icon = "view-categories-expenditures",
         .Right = "SL_FINANSE",
         .Select = "SELECT * FROM rodzaje_dowodow",
         .Order = "symbol",
         .Columns = {Col("symbol", "Symbol", 12).Required(), Col("nazwa", "Nazwa", 50)}},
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

/// Prices that a class already has are not worked out anew when it begins to hold gross or net ones.
static bool AgreesToOtherPrices(const TDataSet &priceClass)
{
    const TField &gross = *priceClass["czy_ceny_brt"];
    const int prices =
        gross.Value() == gross.OldValue()
            ? 0
            : SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM cennik WHERE klasa = ?", priceClass["idn"]->Value()});
    return prices == 0 ||
           DBScreenApp->AskYesNo(QString("W tej klasie są już ceny (%1). Nie zostaną przeliczone, ale od teraz będą "
                                         "cenami %2.\nCzy zapisać?")
                                     .arg(prices)
                                     .arg(gross.AsBoolean() ? "brutto" : "netto"),
                                 false);
}

static QList<TDictionary> Goods()
{
    const QString group = "Towary";
    return {
        {.SysId = siJednostki,
         .Caption = "Jednostki",
         .Group = group,
         .Icon = "measure",
         .Right = "SL_TOWARY",
         .Select = "SELECT * FROM Jednostki",
         .Order = "Nazwa",
         .Columns = {Col("Nazwa", "Nazwa", 12).Required().OnValidate(OnlyOne("Jednostki", "idn")),
                     Col("Opis", "Opis", 40), Col("precyzja", "Precyzja").Required().Default("3"),
                     Col("Nazwa1", "Nazwa obcojęzyczna", 20), Col("EDI_index", "Index EDI", 10)}},
        {.SysId = siKlasyCen,
         .Caption = "Klasy cen",
         .Group = group,
         .Icon = "view-financial-list",
         .Right = "SL_TOWARY",
         .Select = "SELECT C.*, G.Nazwisko AS Grupa FROM klasycen C LEFT JOIN osoby G ON G.GUID = C.ugrpGUID "
                   "WHERE C.ugrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = @`session.CurrOsobaGUID`)",
         .Alias = "C",
         .Order = "idn",
         .Columns = {Col("idn", "Nr").ReadOnly(),
                     Col("nazwa", "Nazwa", 40).Required().OnValidate(OnlyOne("klasycen", "idn")),
                     YesNo("czy_ceny_brt", "Ceny brutto"), Col("Grupa", "Grupa upr.", 20).ReadOnly(),
                     Unseen("ugrpGUID").Default("'ALL'")},
         .Fields =
             [](TEEditRecord &) {
                 return WithParameterFields({Field("nazwa", "Nazwa:").Width(40).Required(),
                                             Field("czy_ceny_brt", "Ceny brutto").As(ekCheck),
                                             Lookup("ugrpGUID", "Grupa upr.:", Lookups::AccessGroups).Required()});
             },
         .CanApply = AgreesToOtherPrices},
        {.SysId = siMarki,
         .Caption = "Marki",
         .Group = group,
         .Icon = "tag-assigned",
         .Right = "SL_TOWARY",
         .Select = "SELECT * FROM marki WHERE nazwa <> ''",
         .Key = "Idn",
         .Order = "nazwa",
         .Columns = {Col("nazwa", "Nazwa marki", 40).Required(), Col("rodzaj", "Rodzaj").Default("0")}},
        {.SysId = siWyrozniki,
         .Caption = "Wyróżniki",
         .Group = group,
         .Icon = "tag",
         .Right = "PL_SL_WYROZNIKI",
         .Select = "SELECT * FROM wyrozniki WHERE app " + TSqlText(IsPayroll() ? "= 'Pl'" : "<> 'Pl'"),
         .Key = "symbol",
         .Order = "symbol",
         .Columns = {Col("symbol", "Symbol", 16).Required(), Col("nazwa", "Nazwa", 40), Col("kontofk", "Konto FK", 20),
                     YesNo("bez_wyceny", "Bez wyceny"), YesNo("narzedziownia", "Narzędziownia"),
                     Unseen("app").Default(qPrintable(u'\'' + ProgramName().left(2) + u'\''))}},
        {.SysId = siGwarancje,
         .Caption = "Gwarancje",
         .Group = group,
         .Icon = "documentinfo",
         .Right = "SL_TOWARY",
         .Select = "SELECT * FROM gwarancje",
         .Order = "nazwa",
         .Columns = {Col("nazwa", "Nazwa", 40).Required(), Col("czas", "Czas", 30)}},
        {.SysId = siWydzialyZmianyProd,
         .Caption = "Wydziały i zmiany produkcyjne",
         .Group = "Produkcja",
         .Icon = "group",
         .Right = "PR_WYDZIALY_I_ZM_PROD",
         .Select = "SELECT * FROM wydzialy_produkcyjne",
         .Key = "Idn",
         .Order = "symbol",
         .Columns = {Col("Idn", "ID wydziału", 8).ReadOnly(), Col("symbol", "Symbol wydziału/zmiany", 14).Required(),
                     Col("Nazwa", "Nazwa wydziału/zmiany", 40).Required(), Col("analityka", "Analityka", 14)}},
        // Cards of goods that people and machines take instead of a warehouse. The price of the last purchase is the
        // one that evidence shows.
        {.SysId = siProdRobociznaMedia,
         .Caption = "Robocizna i media",
         .Group = "Produkcja",
         .Icon = "player-time",
         .Right = "PR_SKLADNIKI",
         .Select = "SELECT * FROM TowrNg WHERE usluga IN (6, 7) AND deleted = 0 AND _Sees_Group(ugrpGUID)",
         .Key = "GUID",
         .Order = "Nazwa",
         .Deleted = "deleted",
         .Columns = {Col("symbol", "Symbol", 16).Required(), Col("Nazwa", "Nazwa", 44).Required().Default("'(nowa)'"),
                     Price("cenazkpnet", "Cena").Needs(PurchasePriceRights).Default("0").OnChange([](TField *price) {
                         price->DataSet()->FieldByName("cenaewid")->SetValue(price->Value());
                     }),
                     Price("cenaewid", "Cena ewid").Needs(PurchasePriceRights).ReadOnly(),
                     Col("usluga", "Typ karty", 12).OneOf({"Robocizna", "Energia"}, {"6", "7"}).Default("6"),
                     Unseen("vat").Default("15"), Unseen("jednostka").Default("3"), Unseen("opis"), Unseen("katcol0"),
                     Unseen("katcol1"), Unseen("katcol2"), Unseen("katcol3"), Unseen("katcol4")},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{
                     Field("symbol", "&Symbol:").Required(),
                     Field("Nazwa", "&Nazwa:").Wide().Required(),
                     Lookup("jednostka", "&Jednostka:", Lookups::Units)
                         .Width(12)
                         .Choose(card.FromPlace(siJednostki, "jednostka", "Wybierz jednostkę")),
                     Field("cenazkpnet", "Ostatnia cena nabycia w PLN:").Width(12),
                     Field("usluga", "&Typ karty:")
                         .Choices({{6, "Robocizna"}, {7, "Energia"}})
                         .Button("Kategorie kolumnowe", [&card] { EditRecordCatCols(cctGoods, *card.DataSet()); }),
                     Field("opis", "Opis:").Lines(3)};
             }},
        {.SysId = siSymbProdukcji,
         .Caption = "Symbole produkcji",
         .Group = group,
         .Icon = "tag",
         .Right = "SL_TOWARY",
         .Select = "SELECT * FROM symbole_produktow",
         .Order = "symbol",
         .Columns = {Col("symbol", "Symbol", 12).Required(), Col("nazwa", "Nazwa", 40)}},
        {.SysId = siKlasyfADR,
         .Caption = "Klasyfikacja ADR",
         .Group = group,
         .Icon = "dialog-warning",
         .Right = "SL_TOWARY",
         .Select = "SELECT * FROM klasyfikacja_adr",
         .Order = "opis",
         .Columns = {Col("opis", "Opis", 40).Required(), Col("ilosc_max", "Ilość max."),
                     Col("podstawa", "Podstawa", 20), Col("opis_UN", "Opis UN", 30), Col("uwagi", "Uwagi", 30)}},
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
         .Right = "SL_SPRZEDAZ",
         .Select = "SELECT * FROM powody_korekty",
         .Order = "nazwa",
         .Columns = {Col("nazwa", "Powód korekty...", 60).Required()}},
        {.SysId = siSpedycje,
         .Caption = "Sposoby dostawy",
         .Group = group,
         .Icon = "mail-send",
         .Right = "SL_SPRZEDAZ",
         // Shipments stand in the same table.
         .Select =
             "SELECT S.*, K.nazwa, CONCAT_WS(', ', R.DisplayValue, "
             "IF(S.RodzajSpedycji <> 0, T.DisplayValue, NULL)) AS Info1, "
             "IF(S.RodzajSpedycji <> 0, P.DisplayValue, '') AS Info2 FROM spedycje S "
             "LEFT JOIN kontrah K ON S.Spedytor = K.GUID "
             "LEFT JOIN slowniki_pierwotne R ON R.Slownik_GUID = 'RODZ_SPED' AND R.`Value` = S.RodzajSpedycji "
             "LEFT JOIN slowniki_pierwotne T ON T.Slownik_GUID = 'TYP_TRANSPORT' AND T.`Value` = S.TypTransportu "
             "LEFT JOIN slowniki_pierwotne P ON P.Slownik_GUID = 'PLATNOSC_SPED' AND P.`Value` = S.PlatnoscSpedycji "
             "WHERE S.RodzajSpedycji IS NOT NULL",
         .Alias = "S",
         .Order = "Opis",
         .Columns = {Col("Opis", "Opis", 30).Required(), Col("nazwa", "Spedytor", 30).ReadOnly(),
                     Col("Info1", "Dostawa", 24).ReadOnly(), Col("Info2", "Opłata", 14).ReadOnly(),
                     Col("Przyjmujacy", "Przyjmujący", 20), Col("PrzyjmujacyNr", "Nr przyjmującego", 16),
                     Unseen("RodzajSpedycji").Default("0"), Unseen("TypTransportu").Default("0"),
                     Unseen("PlatnoscSpedycji").Default("0")},
         .Fields =
             [](TEEditRecord &card) {
                 return Form{
                     Lookup("RodzajSpedycji", "Rodzaj spedycji:", Lookups::Dictionary("RODZ_SPED")).Required(),
                     Lookup("TypTransportu", "Typ transportu:", Lookups::Dictionary("TYP_TRANSPORT")).Required(),
                     Lookup("PlatnoscSpedycji", "Płatność spedycji:", Lookups::Dictionary("PLATNOSC_SPED")).Required(),
                     Field("Opis", "Opis:").Width(50).Required(),
                     Lookup("Spedytor", "Spedytor:", Lookups::Contractors("Spedytor"))
                         .Wide()
                         .Choose(card.FromPlace(siKontrahent, "Spedytor", "Wybierz spedytora")),
                     Field("Przyjmujacy", "Przyjmujący:").Width(50),
                     Field("PrzyjmujacyNr", "Nr Przyjmującego:").Width(50)};
             }},
        {.SysId = siPojazdy,
         .Caption = "Pojazdy",
         .Group = group,
         .Icon = "car",
         .Right = "SL_SPRZEDAZ",
         .Select = "SELECT * FROM erp_vehicles",
         .Key = "GUID",
         .Order = "Nr_rej",
         .Columns =
             {Col("Nr_rej", "Nr rej", 12).Required().OnValidate(OnlyOne("erp_vehicles", "GUID")),
              Col("veh_type", "Typ pojazdu", 16)
                  .OneOf({"Osobowy", "Dostawczy", "Ciężarowy", "Naczepa", "Ciągnik siodłowy", "Ciągnik rolniczy",
                          "Motocykl"})
                  .Default("0"),
              Col("eng_type", "Rodzaj paliwa", 12).OneOf({"Diesel", "Gas", "Benz", "Hybryda", "Elektr"}).Default("0"),
              Col("Opis", "Opis", 40), Col("veh_YM", "Data"), Col("eng_caps", "Pojemność silnika"),
              Col("veh_caps", "Ładowność"), Col("veh_status", "Status"), Col("uwagi", "Uwagi", 30)}},
    };
}

/// Values of one of the company's small code lists. Those that the program relies on stay as they are.
static TDictionary CodeList(int sysId, const char *caption, const char *group, const char *icon, TPlaceRight right,
                            const char *guid, const TFieldDefsCollection &columns, const QString &counted = {})
{
    TDictionary list{.SysId = sysId,
                     .Caption = QString::fromUtf8(caption),
                     .Group = QString::fromUtf8(group),
                     .Icon = QString::fromLatin1(icon),
                     .Right = right,
                     .Select = TSqlText("SELECT *, `Value` AS idn, DisplayValue AS nazwa FROM slowniki_pierwotne "
                                        "WHERE Slownik_GUID = ?",
                                        guid),
                     .Key = "Slownik_GUID;Value",
                     .Order = "lp;Value",
                     .Counted = counted,
                     .Columns = columns};
    const TColumnDef system =
        Unseen("System").Default("0").Rule("System = 0", "Jest to wartość systemowa i nie podlega edycji!");
    *list.Columns.Add() = system;
    *list.Columns.Add() = Unseen("Slownik_GUID").Default(qPrintable(QString("'%1'").arg(QLatin1String(guid))));
    return list;
}

static QList<TDictionary> CodeLists()
{
    const TFieldDefsCollection statuses{Col("Value", "Nr", 8).Required(), Col("DisplayValue", "Nazwa", 40).Required(),
                                        Col("lp", "Lp", 6), Col("ParamExtra", "Parametr", 20)};
    const TFieldDefsCollection values{Col("Value", "Wartość", 60).Required()};
    return {
        CodeList(siStatusOper, "Statusy dokumentów", "Statusy", "flag", "SL_SPRZEDAZ", "OperStatus", statuses),
        CodeList(siStatusZM, "Statusy zamówień", "Statusy", "flag", "SL_SPRZEDAZ", "zamwstatus", statuses),
        CodeList(siStatusZlecProd, "Statusy zleceń produkcyjnych", "Statusy", "flag", "PR_ZleceniaProdukcyjne",
                 "ZmZPStatus", statuses),
        CodeList(siAlergeny, "Alergeny", "Towary", "dialog-warning", "SL_TOWARY", "TOWR_ALERGENY", values),
        CodeList(siProdNieAkcept, "Produkty nieakceptowane", "Towary", "dialog-cancel", "SL_TOWARY",
                 "TOWR_PROD_NIE_AKCEPTOWALNY", values),
        CodeList(siZrodlaPozyskania, "Źródła pozyskania", "Sprzedaż", "view-pim-contacts", "SL_SPRZEDAZ",
                 "K_ZrodloPozyskania", {Col("Value", "Nr", 8).Required(), Col("DisplayValue", "Nazwa", 40).Required()},
                 "Value"),
    };
}

static QList<TDictionary> Attachments()
{
    return {
        {.SysId = siRodzDok,
         .Caption = "Rodzaje dokumentów",
         .Group = "Załączniki",
         .Icon = "mail-attachment",
         .Right = "SL_OGOLNE",
         .Select = "SELECT * FROM rodzaje_doc",
         .Order = "Opis",
         .Columns = {Col("Opis", "Opis", 40).Required(), Col("param1", "Dodatkowe informacje", 50)}},
        {.SysId = siTypyBloba,
         .Caption = "Typy plików",
         .Group = "Załączniki",
         .Icon = "mail-attachment",
         .Right = "SL_OGOLNE",
         .Select = "SELECT * FROM typy_bloba",
         .Order = "Ext",
         .Columns =
             {Col("Ext", "Rozszerzenie", 12).Required().Rule("Ext LIKE '.%'", "Rozszerzenie zaczyna się kropką."),
              Col("Opis", "Opis", 40).Required(), YesNo("Domyslny", "Domyślny").Default("1"),
              Col("InternalTyp", "Typ system.").Default("0")}},
    };
}

static QList<TDictionary> Organisation()
{
    return {
        {.SysId = siDzialy,
         .Caption = "Działy",
         .Group = "Organizacja",
         .Icon = "view-group",
         .Right = "PL_SL_DZIALY_FIRMOWE",
         .Select = "SELECT D.*, M.NazwaMiasta FROM dzialy D LEFT JOIN Miasta M ON M.idn = D.idnmiasta",
         .Alias = "D",
         .Order = "opis",
         .Columns = {Col("opis", "Pełna nazwa", 50).Required(), Col("NazwaMiasta", "Miasto", 20).ReadOnly()},
         .Fields =
             [](TEEditRecord &) {
                 return Form{Field("opis", "Pełna nazwa:").Width(50).Required(),
                             Lookup("idnmiasta", "Miasto:", Lookups::TownNumbers)};
             }},
    };
}

QList<TDictionary> PlainDictionaries()
{
    return Addresses() + Finances() + Goods() + Sales() + CodeLists() + Attachments() + Organisation();
}
