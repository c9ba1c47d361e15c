#include "FR_HeaderPages.h"

#include "E_MultiCheckedDlg.h"
#include "E_OpngJPKDlg.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/engine/C_NgPo.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/header/C_HeaderTexts.h"
#include "documents/vat/C_NonDeductibleVat.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/editors/FieldHistory.h"
#include "framework/editors/TEData.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

namespace HeaderShows {

const TSetting<bool> GrossToNet("E_Sprzedaz", "Przeliczenie_B_N_Widoczne", false),

    VatDateBySettlement("", "data_VAT_wg_rozlicz_aktywne", true),
    NumberInCapitals("OPNGINFOPATH", "NrDokFin_tylko_duze_litery", false),
    NetToSettle("OPNGINFOPATH", "NettoDoRozrachWidoczne", false), EvidenceKind("FK", "Widoczny_rodzaj_dowodu", false),
    OneDateInWarehouse("", "Jedna_data_na_dok_mag", true),
    InternalCounter("", "Numer wewnetrzny licznik widoczny", false),
    MoreInfo("E_Sprzedaz", "WidocznaEdycjaPolInfo3_6", false), LedgerColumn("E_Sprzedaz", "WidocznaKolumnaKPiR", false),
    SettlingOfSales("E_Sprzedaz", "WidocznePodlegaRozliczeniomWSprzedazy", false),
    SettlingOfPurchases("E_Sprzedaz", "WidocznePodlegaRozliczeniomWZakupach", false),
    SettlingOfOtherPurchases("E_Sprzedaz", "WidocznePodlegaRozliczeniomWZPNN", false),
    DutyOfOtherPurchases("", "ZP_Clo_Widoczne", false), PayerOfSales("", "Wybor platnika w dokumentach ST", false),
    Agent("", "Wybor akwizytora w dokumentach ST", false);
const TSetting<int> AcquisitionCost("", "rozrzucanie_kosztu_nabycia_Typ", 0);

} // namespace HeaderShows

const TLookupSql
    Lookups::CostOrders("SELECT GUID, nr_zlecenia, nazwa FROM zlec ORDER BY nr_zlecenia", "GUID", "nr_zlecenia;nazwa",
                        "deleted = 0 AND nieaktywne = 0 AND IFNULL(data_zamkniecia, '2999-01-01') > NOW()");

/// What a kind of document has no use for is left out.
static TFormElement OnlyIf(bool shown, TFormElement element)
{
    return element.Visible([shown] { return shown; });
}

static TFormElement NumberField(const QString &name, const QString &caption, bool inCapitals = false)
{
    TFormElement field = Field(name, caption).Width(22);
    return inCapitals ? field.UpperCase() : field;
}

/// With a button that the editor may have an action for.
static TFormElement WithButton(TFormElement field, const QString &caption, const QString &hint,
                               const std::function<void(const QString &field)> &action)
{
    return action ? field.Button(
                        caption, [action, name = field.P.Name] { action(name); }, hint)
                  : field;
}

/// With the list of a place behind its button, for who may open that.
static TFormElement FromPlace(TDataSet &header, TFormElement field, int sysId, const QString &caption)
{
    const auto choose = [&header, name = field.P.Name, sysId, caption] {
        TPlaces::Place(sysId)->ChoiceForField(header[name], caption);
    };
    return field.Choose(TPlaces::CanOpen(sysId) ? std::function<void()>(choose) : nullptr, caption);
}

static void ChooseAccessGroup(TDataSet &header)
{
    TFlatCDSShell groups("SELECT GUID, idnuser AS loginname, Nazwisko AS user_name "
                         "FROM osoby "
                         "WHERE rodzaj = 0 AND deleted = 0 ORDER BY Nazwisko");
    groups.FieldDefs() = {Col("loginname", "Login", 20), Col("user_name", "Nazwa", 40)};
    groups.Reopen();
    groups.LocateKey(header["ugrpGUID"]->Value());
    if (EDBChoiceExecute("Wybór grupy odpowiedzialnych", groups) && groups.HasRecords())
        TFieldRef(header["ugrpGUID"]).Assign(groups.KeyValue());
}

/// Several values of a dictionary in one text.
static TFormElement CodesField(const QString &name, const QString &caption, const std::function<void()> &choose)
{
    return Field(name, caption + ":").Width(24).Choose(choose, caption);
}

THeaderPages::THeaderPages(TDataSet &header, TFEditNgKontrah &party, const THeaderEditing &editing)
    : FHeader(header), FParty(party), FEditing(editing)
{
    party.ShowsPlatnik = IsOrder() || IsPurchase() || (IsSale() && HeaderShows::PayerOfSales());
    party.ShowsAkwizytor = IsOrder() || HeaderShows::Agent();
    party.ShowsOdbior = editing.Kind.StockDir == sdIssue;
    party.ShowsFinancialKind = editing.Kind.Kind == dkWZ;
}

void THeaderPages::Describe(TEditorPages &pages) const
{
    Row tables{};
    for (const TFormElement &table : FEditing.Tables)
        tables.Children.push_back(Column{table});
    TFormElement &document = pages.Page(" &1 Dokument ");
    if (FEditing.HasContractor)
        document.Children.push_back(FParty.KontrahRow());
    document.Children.insert(document.Children.end(),
                             {Row{Numbers(), Dates(), Payment(), Currency()}, Correction(),
                              Remembered(Field("opis", "&Opis:").As(ekText), siSprzedaz, FEditing.Kind.Kind).Wide(),
                              tables});
    if (FEditing.HasContractor)
        pages.Page(" &2 Klient ", FParty.Describe());
    pages.Page(" &3 Księgowość ", Row{Accounting(), Tax()});
    pages.Page(" &4 Informacje dodatkowe ", Information());
    pages.Page(" &5 Warunki dostawy ", Delivery());
}

TFormElement THeaderPages::Numbers() const
{
    const bool inWarehouse = IsOf({dgWarehouse});
    const auto warehouse = [this](const char *name, const QString &caption) {
        return OnlyIf(FEditing.HasPositions && FHeader[name]->AsInteger() != 0,
                      Lookup(name, caption, Lookups::Warehouses).Width(24).ReadOnly());
    };
    const QString drawn = "Puste pole: numer zostanie nadany przy zapisie";
    const TFormElement number =
        NumberField("nrdokfin", IsPurchase() ? "Nr u dostawcy:" : "Numer:", HeaderShows::NumberInCapitals())
            .Hint(IsPurchase() ? QString() : drawn);
    return Group{"Dokument",
                 OnlyIf(!inWarehouse,
                        IsPurchase() ? number : WithButton(number, "…", "Nadaj numer już teraz", FEditing.DrawNumber)),
                 OnlyIf(FEditing.HasPositions, NumberField("nrdokmag", "Nr magazynowy:").Hint(drawn)),
                 warehouse("zmagazynu", "Z magazynu:"),
                 warehouse("domagazynu", "Do magazynu:"),
                 OnlyIf(FEditing.HasPositions,
                        Field("Tymczasowa", "Tymczasowa")
                            .As(ekCheck)
                            .Hint("Dokument tymczasowy nie zmienia stanów magazynowych")
                            .Enabled([] { return User->HasRight("Wystawianie_Dokumentow_Nietymczasowych"); }))};
}

TFormElement THeaderPages::Dates() const
{
    const int kind = FEditing.Kind.Kind;
    // MM to -KZ, and the two sides of a transfer
    const bool oneDate =
        HeaderShows::OneDateInWarehouse() && ((kind >= dkMM && kind <= 19) || kind == 102 || kind == 103);
    const auto copyDate = [&header = FHeader] {
        for (const char *const other : {"datasprzed", "datawplywu"})
            TFieldRef(header[other]).Assign(header["datawystaw"]->Value());
    };
    TFormElement issued = Field("datawystaw", "Wystawienia:").Required();
    // Stock moves on the day of receipt: where that is not shown, it must not stay behind.
    oneDate ? issued.OnChange(copyDate) : issued.Button("=", copyDate, "Ta sama data sprzedaży i wpływu");
    return Group{"Daty", issued, OnlyIf(!oneDate, Field("datasprzed", "Sprzedaży:")),
                 OnlyIf(!oneDate, Field("datawplywu", IsSale() ? "Wydania:" : "Wpływu:")),
                 OnlyIf(FEditing.HasVat || kind == dkRachunekPozostaly, Field("data_vat", "&Rozliczeń VAT:"))};
}

TFormElement THeaderPages::Payment() const
{
    return OnlyIf(FEditing.Kind.SettlementKind != seNone || FEditing.Kind.Kind == dkWZ,
                  Group{"Płatność", PaymentMethod("Sposób:"), Field("dataplatnosci", "Term&in:"),
                        OnlyIf(FEditing.HasVat, Field("split_payment", "Podzielona płatność").As(ekCheck))});
}

TFormElement THeaderPages::PaymentMethod(const QString &caption) const
{
    return FromPlace(FHeader, Lookup("sposobplatn", caption, Lookups::PaymentMethods).Width(15), siPlatnosc,
                     "Wybierz płatność");
}

TFormElement THeaderPages::Currency() const
{
    const auto isForeign = [&header = FHeader] { return header["Waluta"]->AsInteger() != 0; };
    const auto isPaidInAnother = [&header = FHeader] {
        return header["Waluta_rozliczen"]->AsInteger() != header["Waluta"]->AsInteger();
    };
    const bool mayBeForeign = FEditing.Kind.CurrencyMode != cmNeverAsked || IsSale() || IsPurchase();
    TFormElement box =
        Group{"Waluta",
              Row{Lookup("Waluta", "Waluta:", Lookups::Currencies).Width(5).ReadOnly(),
                  Button("Zmień walutę", FEditing.ChangeCurrency).Hint("F7").Enabled(FEditing.CanChangeCurrency)},
              Row{Field("kurs", "Kurs:").Format("0.0000##").Width(8).Check(CheckRate),
                  Button("Pobierz kurs", FEditing.GetRate)}
                  .Visible(isForeign)
                  .Enabled(FEditing.CanChangeCurrency)};
    if (!IsOrder())
        box.Children.insert(
            box.Children.end(),
            {Field("nettoWal", "Netto do rozrach.:").Format(MoneyFormat).Width(12).ReadOnly().Visible([isForeign] {
                 return isForeign() || HeaderShows::NetToSettle();
             }),
             Field("datawaluty", "Z dnia:").ReadOnly().Visible(isForeign),
             Field("tabela_kursow", "Tabela:").Width(16).ReadOnly().Visible(isForeign),
             Row{Lookup("Waluta_rozliczen", "Rozliczenie:", Lookups::Currencies).Width(5).ReadOnly(),
                 Field("kurs_rozliczen", "po kursie:").Format("0.0000##").Width(8).ReadOnly()}
                 .Visible(isPaidInAnother)});
    return box.Visible([=] { return mayBeForeign || isForeign(); }); // its currency may be changed by key as well
}

TFormElement THeaderPages::Correction() const
{
    return OnlyIf(FEditing.Kind.SubType == dtCorrection || FEditing.Kind.SettlementKind == seReceivableCorrection,
                  Row{Field("korektanrdokfin", "Korekta do:").Width(22), Field("korektadata", "z dnia:"),
                      Lookup("korektatytulem", "Tytułem:", Lookups::CorrectionReasons).AnyText().Wide(),
                      Field("korekta_data_potw", "Potwierdzona:")});
}

/// Nobody owes it, and it stands in both VAT registers.
static bool IsInternalInvoice(const TDocKindRec &kind)
{
    return kind.IsOneOf({dkFakturaWewnetrzna, dkKorektaWewnetrzna});
}

TFormElement THeaderPages::Accounting() const
{
    const TDocKindRec &kind = FEditing.Kind;
    const bool isInternal = IsInternalInvoice(kind);
    const bool choosesSettling = kind.IsImport() || isInternal || (IsOf({dgSales}) && HeaderShows::SettlingOfSales()) ||
                                 ((IsPurchase() || IsOf({dgOtherSales})) && HeaderShows::SettlingOfPurchases()) ||
                                 (IsPurchase() && HeaderShows::SettlingOfOtherPurchases());
    const bool paysDuty = kind.Kind == dkNabycieUslugUE && HeaderShows::DutyOfOtherPurchases();
    const bool hasCosts = HeaderShows::AcquisitionCost() > 0 && (IsOf({dgPurchases}) || kind.Kind == dkPZ);
    const auto workOutCarCosts = [&header = FHeader] {
        TDecimal costs;
        for (const char *const part :
             {"netto", "bezodliczen", "vat_bez_odliczenia_paliwo", "vat_bez_odliczenia_pojazd"})
            costs += header[part]->AsDecimal();
        TFieldRef(header["koszty_sam_KPR"]).Assign(QVariant::fromValue(PercentOfVat(costs, 75)));
    };
    const bool typesAmounts = !FEditing.HasPositions && (IsOf({dgOtherPurchases, dgInternal}) || !FEditing.HasVat ||
                                                         FHeader["bezodliczen"]->AsDecimal() != 0);
    TChoices settlementGroups;
    for (const QString &name : SettlementGroupNames)
        settlementGroups.append({int(settlementGroups.size()), name});
    TFormElement box = Group{
        "Ewidencja",
        WithButton(NumberField("nrwewn", "Nr wewnętrzny:", InternalNumberInCapitals()), "…", "Nadaj następny numer",
                   FEditing.DrawInternalNumber),
        OnlyIf(HeaderShows::InternalCounter(), Field("nrwewn_int", "Licznik:")),
        OnlyIf(kind.Abroad && IsOf({dgPurchases}), WithButton(NumberField("NrFVWewn", "Nr FV wewn."), "…",
                                                              "Nadaj następny numer", FEditing.DrawInternalNumber)),
        OnlyIf(HeaderShows::EvidenceKind(), Lookup("RodzajDowodu", "Rodzaj dowodu:", Lookups::EvidenceKinds)),
        Lookup("dzial", "Dział:", Lookups::Departments),
        OnlyIf(IsOf({dgWarehouse, dgSales, dgPurchases, dgOtherSales, dgOtherPurchases}) || InternalMovesNeedOrder(),
               FromPlace(FHeader, Lookup("zlecenieGUID", "Zlecenie:", Lookups::CostOrders), siZlec,
                         "Wybór numeru zlecenia")),
        Lookup("wzordekr", "Wzór dekretacji:", Lookups::ValuesUsed("operdoc", "wzordekr"))
            .AnyText()
            .Visible(
                [&header = FHeader] { return PostingTemplateIsNeeded() || !header["wzordekr"]->AsString().isEmpty(); }),
        OnlyIf(HasSeveralRateTables(), Lookup("Idn_tab_kurs", "Tabela kursu:", Lookups::RateTables)),
        OnlyIf(hasCosts || paysDuty, Field("koszt_nabycia", "Koszt nabycia:").Format(MoneyFormat)),
        OnlyIf(kind.Kind == dkPZ || kind.IsImport() || paysDuty, Field("wartclo", "Wartość cła:").Format(MoneyFormat)),
        OnlyIf(typesAmounts, Field("bezodliczen", "+ wartość bez &odliczeń:").Format(MoneyFormat)),
        OnlyIf(choosesSettling, Field("rozrachunek", "Podlega rozliczeniom").As(ekCheck)),
        OnlyIf(HeaderShows::InternalCounter() && IsOf({dgInternal}),
               Field("gruparozrach_wymus", "Grupa rozrachunków:").Choices(settlementGroups)),
        OnlyIf(IsOf({dgSales}) && kind.SubType != dtCorrection, Field("usluga_ciagla", "Usługa ciągła").As(ekCheck)),
        OnlyIf(HeaderShows::LedgerColumn() && (FEditing.HasVat || IsOf({dgInternal})),
               Row{Field("kolumnaKPR", "Kolumna KPiR:")
                       .Choices({{0, "Poza księgą"},
                                 {7, "7. Sprzedaż towarów i usług"},
                                 {8, "8. Pozostałe przychody"},
                                 {10, "10. Zakup towarów i materiałów"},
                                 {11, "11. Koszty uboczne zakupu"},
                                 {12, "12. Wynagrodzenia"},
                                 {13, "13. Pozostałe wydatki"},
                                 {14, "14. Inne wydatki"}}),
                   OnlyIf(IsPurchase(), Field("koszty_sam_KPR", "Koszty samochodu:")
                                            .Format(MoneyFormat)
                                            .Width(12)
                                            .Button("Wylicz", workOutCarCosts, "75 % kwoty dokumentu"))})};
    const std::vector<TFormElement> responsibility = Responsibility();
    box.Children.insert(box.Children.end(), responsibility.begin(), responsibility.end());
    return box;
}

std::vector<TFormElement> THeaderPages::Responsibility() const
{
    std::vector<TFormElement> fields{
        Lookup("ugrpGUID", "Grupa odpowiedzialnych:", Lookups::AccessGroups)
            .Required()
            .Choose([&header = FHeader] { ChooseAccessGroup(header); }, "Wybór grupy odpowiedzialnych")};
    for (int column = 0; column < 5; ++column)
        if (const QString name = DSlownPierw->GetCatColName(cctContractors, column); !name.isEmpty())
            fields.push_back(
                Lookup(QString("KatCol%1").arg(column), name + ":", DSlownPierw->CatColValues(cctContractors, column)));
    return fields;
}

TFormElement THeaderPages::Tax() const
{
    static const TLookupSql registers("SELECT idn, nazwa FROM rejestry_vat ORDER BY lp, idn", "idn", "nazwa");
    static const TLookupSql typesOfBoth("SELECT DISTINCT Value, DisplayValue FROM v_jpk_typ ORDER BY Value", "Value",
                                        "DisplayValue");
    const auto part = [this](const QString &name, const QString &caption) {
        return WithButton(Field(name, caption).Format(MoneyFormat).Width(12), "Wylicz", {}, FEditing.WorkOutVat);
    };
    const auto chooseGoodsGroups = [&header = FHeader] {
        EditMultiChecked(header["jpkgtu"], *TDSlowniki::OpenJPKGTU(), "Kody GTU", u',');
    };
    const auto chooseMarks = [&header = FHeader, group = FEditing.Kind.Group] {
        EditMultiChecked(header["jpkflags"], *TDSlowniki::OpenJPKFlags(group), "Kody transakcji");
    };
    return OnlyIf(
        FEditing.HasVat,
        Group{"VAT i JPK", Lookup("RV_Id", "Rejestr VAT:", registers).Width(30),
              OnlyIf(HeaderShows::VatDateBySettlement() && FHeader["data_vat"]->IsNull(),
                     Field("data_VAT_wg_rozlicz", "Data VAT wg rozliczenia").As(ekCheck)),
              OnlyIf(HeaderShows::GrossToNet() && IsOf({dgSales}),
                     Field("Przeliczenie_B_N", "Przeliczaj od cen brutto").As(ekCheck)),
              Lookup("jpkTyp", "Typ dokumentu JPK:",
                     IsInternalInvoice(FEditing.Kind) ? typesOfBoth
                                                      : Lookups::Dictionary(IsPurchase() ? "JPK_TYP_Z" : "JPK_TYP_S")),
              OnlyIf(IsSale(), CodesField("jpkgtu", "Kody GTU", chooseGoodsGroups)),
              CodesField("jpkflags", "Kody transakcji", chooseMarks),
              Button("Dodatkowe dane do JPK", [&header = FHeader] { EditOpngJPK(header["GUID"]->AsString()); })
                  .Enabled(FEditing.CanChange),
              OnlyIf(IsPurchase(), Column{part("vat_bez_odliczenia_paliwo", "VAT bez odliczenia, paliwo:"),
                                          part("vat_bez_odliczenia_pojazd", "VAT bez odliczenia, pojazdy:")})});
}

TFormElement THeaderPages::Information() const
{
    static const TLookupSql productSymbols("SELECT symbol, nazwa FROM symbole_produktow ORDER BY symbol", "symbol",
                                           "symbol;nazwa");
    const auto info = [](int number) {
        return Field(QString("info%1").arg(number), QString("Info %1:").arg(number)).Wide();
    };
    return Column{
        Field("uwagi", "Uwagi:").Lines(4),
        Field("dotyczy", "Dotyczy:").Lines(2),
        info(1),
        info(2),
        OnlyIf(HeaderShows::MoreInfo(), Column{info(3), info(4), info(5), info(6)}),
        Row{Lookup("lang_id", "Język:", Lookups::Languages),
            Lookup("symbol_produktu", "Symbol produktu:", productSymbols),
            OnlyIf(IsSale(), Lookup("ubezpieczyciel", "Ubezpieczyciel:", Lookups::Dictionary("UBEZPIECZYCIELE")))}};
}

TFormElement THeaderPages::Forwarding() const
{
    return FromPlace(FHeader, Lookup("spedycja", "Spedycja:", Lookups::Forwardings).Width(40), siSpedycje, "Spedycja");
}

TFormElement THeaderPages::Delivery() const
{
    return Column{Forwarding(), Field("nr_list_przewozowy", "List przewozowy:").Width(30),
                  Field("warunki_dostawy_2", "Warunki dostawy:").Lines(5)};
}
