#include "OperacjeColumns.h"

#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_DocKinds.h"

/// Sales know their sums. Of warehouse documents only those positions count that no invoice has taken over. Goods that
/// go back to a supplier may earn something, too. The index tells which positions issue nothing: most purchases aren't
/// read at all.
static TSqlText OfIssues(const char *sale, const char *positions)
{
    const TSqlText issues = IsKindThat([](const TDocKindRec &kind) { return kind.Side == sdIssue; }, "P");
    const TSqlText earned = TSqlText("(SELECT ") + positions +
                            " FROM v_obroty P WHERE P.idnoperfin = O.GUID AND (P.zmagazynu <> 0 OR " + issues +
                            ") AND ";
    return "ROUND(CASE IF(O.Tymczasowa = 0, O.grupaoper, NULL) WHEN 0 THEN " + TSqlText(sale) + " WHEN 1 THEN " +
           earned + "P.zysk <> 0) WHEN 2 THEN " + earned + "(P.Side = 2 OR P.zysk <> 0)) END, 2)";
}

TSqlText ProfitSQL()
{
    return OfIssues("O.netto_bez_zaliczki - O.ewidenc", "SUM(P.zysk)");
}

TSqlText AsCorrected(const TSqlText &amount)
{
    return "IF(O.KorektaGUID = '', (SELECT TypedSign FROM operdoc WHERE rodzaj = O.rodzaj), 1) * " + amount;
}

static TSqlText MarginSQL()
{
    return OfIssues("IF(O.netto_bez_zaliczki = 0, 0, 100 - 100 * O.ewidenc / O.netto_bez_zaliczki)",
                    "IF(SUM(P.zysk + P.koszt) = 0, 0, 100 * SUM(P.zysk) / SUM(P.zysk + P.koszt))");
}

namespace {

using TRareColumns = std::vector<TRareColumn>;

TSqlText OfPayer(const TSqlText &column)
{
    return "(SELECT " + column + " FROM kontrah K WHERE K.GUID = O.platnikGUID)";
}

TSqlText CodeName(const TSqlText &dictionary, const char *column)
{
    return "(SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = " + dictionary +
           " AND `Value` = CONCAT(" + column + "))";
}

/// A code's name in the company's dictionary for purchases, or the one for sales.
TSqlText CodeNameBySide(const QString &dictionary, const char *column)
{
    return CodeName({"IF(O.grupaoper IN (1, 4), ?, ?)", dictionary + "_Z", dictionary + "_S"}, column);
}

/// The document's own address of that type, where the company keeps such.
TSqlText LinkedAddress(const char *type, const TSqlText &otherwise = "''")
{
    return TSqlText("COALESCE((SELECT MAX(A.Adres) "
                    "FROM geo_int_adr_link A "
                    "WHERE A.objGUID = O.GUID AND CONCAT(';', A.AdrTyp, ';') LIKE ? "
                    "AND @`session.globals.DOC_with_AdrLink` > 0), ",
                    QString("%;") + type + ";%") +
           otherwise + ")";
}

TRareColumn Amount(const QString &name, const QString &label)
{
    return {Money(name, label).Sum(), AsCorrected(TSqlText::Name("O." + name))};
}

TRareColumns HeaderColumns()
{
    return {
        {Col("idn", "IDN")},
        {Col("nrdokfin", "Nr dok. finansowego", 18)},
        {Col("nrwewn", "Nr wewnętrzny", 16)},
        {Col("nrdokkas", "Nr dok. kasowego", 16)},
        {Col("nrraportu", "Nr raportu", 12)},
        {Col("rodzaj_typ_str", "Typ", 24),
         "(SELECT CONCAT(nazwa, ' ', opis) FROM operdoc_typy WHERE rodzaj = O.rodzaj AND typ = O.rodzaj_typ)"},
        {Col("datawystaw", "Data|wystawienia")},
        {Col("datasprzed", "Data|sprzedaży")},
        {Col("datawplywu_rzeczywista", "Data|wpływu rzeczywista")},
        {Col("data_nast_kontaktu", "Data|nast. kontaktu")},
        {IsSet("tymczasowa", "Tymczasowa")},
        {IsSet("zrealizowana", "Zrealizowana")},
        {Col("status_opis", "Opis statusu", 20)},
        {Col("status_obiegu", "Status obiegu", 16), CodeName("'STATUSY_OBIEGU'", "O.status_obieg")},
        {Col("ilepoz", "Pozycji")},
        {Col("opis", "Opis", 30)},
        {Col("opis_dotyczy", "Opis i dotyczy", 30), "LEFT(CONCAT_WS(' ', O.opis, O.dotyczy), 100)"},
        {Col("Dotyczy", "Dotyczy", 24), "LEFT(O.dotyczy, 40)"},
        {Col("uwagi", "Uwagi", 30), "LEFT(O.uwagi, 250)"},
        {Col("info1", "Informacje|1", 16)},
        {Col("info2", "Informacje|2", 16)},
        {Col("info3", "Informacje|3", 16)},
        {Col("info4", "Informacje|4", 16)},
        {Col("info5", "Informacje|5", 16)},
        {Col("info6", "Informacje|6", 16)},
        CategoryColumn(cctContractors, "O", 0),
        CategoryColumn(cctContractors, "O", 1),
        CategoryColumn(cctContractors, "O", 2),
        CategoryColumn(cctContractors, "O", 3),
        CategoryColumn(cctContractors, "O", 4),
        {Col("korektanrdokfin", "Korekta|do dokumentu", 16)},
        {Col("korektadata", "Korekta|z dnia")},
        {Col("nr_zlecenia", "Zlecenie", 14), "(SELECT nr_zlecenia FROM zlec WHERE GUID = O.zlecenieGUID)"},
        {Col("NazwaDzialu", "Dział", 15), "(SELECT opis FROM dzialy WHERE idn = O.dzial)"},
        {Col("AreaOpis", "Miejsce", 16), "(SELECT Nazwa FROM erp_area_nodes WHERE GUID = O.areaGUID)"},
        {Col("symbol_produktu", "Symbol produktu", 10)},
        {Col("lp_ks_podawcza_str", "Lp. w księdze podawczej", 12)},
        {Col("IleDoc", "Załączniki"), "(SELECT COUNT(*) FROM dokumenty WHERE Tabela = 'opng' AND Klucz = O.GUID)"},
        {Col("GrupaDostep", "Grupa dostępu", 18), "(SELECT Nazwisko FROM osoby WHERE GUID = O.ugrpGUID)"},
        {Col("OsobaOdpowiedzialna", "Osoba odpowiedzialna", 20),
         "(SELECT CONCAT_WS(' ', Nazwisko, Imiona) FROM osoby WHERE GUID = O.ogk_GUID)"},
        {Col("idnuser", "Wystawił", 12)},
        {Col("create_at", "Utworzono")},
        {Col("localtime", "Zmieniono")},
        {Col("remotetime", "Zmieniono zdalnie")},
    };
}

TRareColumns ContractorColumns()
{
    const TSqlText payersAddress = OfPayer("CONCAT(K.ulica, ', ', K.zipcode, ' ', K.NazwaMiasta)");
    const TSqlText addressee =
        "IF(IFNULL((SELECT MAX(ValueI) FROM IReg WHERE idkey = 'wysylacFVMailZPlatnika'), 1) = 1, "
        "O.platnikGUID, O.KontrGUID)";
    const TSqlText byMail = "(SELECT wysylacFVviaMail FROM kontrah WHERE GUID = " + addressee + ")";
    return {
        {Col("Kontrahent", "Nazwa kontrahenta", 36), "O.kontrnazwa"},
        {Col("nip", "NIP", 13), "O.kontrnip"},
        {Col("regon", "REGON", 11), "(SELECT regon FROM kontrah WHERE GUID = O.KontrGUID)"},
        {Col("Adres", "Adres", 30), LinkedAddress("F", payersAddress)},
        {Col("Adres_K", "Adres|kontrahenta", 30), LinkedAddress("K", payersAddress)},
        {Col("Adres_D", "Adres|dostawy", 30), LinkedAddress("Dost")},
        {Col("Adres_OD", "Adres|odbioru", 30), LinkedAddress("Odbior")},
        {Col("Adres_P", "Adres|płatnika", 30), LinkedAddress("P", payersAddress)},
        {Col("SymbolPlatnika", "Płatnik|Symbol", 14), OfPayer("K.Symbol")},
        {Col("NazwaPlatnika", "Płatnik|Nazwa", 30), OfPayer("K.nazwa")},
        {Col("platniknip", "Płatnik|NIP", 13), OfPayer("K.nip")},
        {IsSet("platnikPodatkuVat", "Płatnik|Podatnik VAT"), OfPayer("K.vat")},
        {Col("idnkraju", "Płatnik|Kraj"), OfPayer("K.IsoCountryCode")},
        {Col("TreeNodeK", "Płatnik|Klasyfikacja", 24), OfPayer("K.TreeNode")},
        {Col("Analityka", "Płatnik|Analityka", 10), OfPayer("K.Analityka")},
        {Col("nr_umowy", "Płatnik|Nr umowy", 14), OfPayer("K.nr_umowy")},
        {Col("odp_za_zam", "Płatnik|Odpowiada za zamówienia", 14), OfPayer("K.odp_za_zam")},
        {IsSet("samofakturowanie", "Płatnik|Samofakturowanie"), OfPayer("K.samofakturowanie")},
        {Col("numer_na_trasie", "Płatnik|Numer na trasie"), OfPayer("K.numer_na_trasie")},
        {Col("opis_dzialalnosci", "Płatnik|Działalność", 24), OfPayer("LEFT(K.opis_dzialalnosci, 250)")},
        {Col("zatrudnienie", "Płatnik|Zatrudnienie"), OfPayer("K.zatrudnienie")},
        {Col("stawkaPodatkuDzialGosp", "Płatnik|Stawka podatku"), OfPayer("K.stawkaPodatkuDzialGosp")},
        {Col("extraA", "Płatnik|Pole dodatkowe", 14), OfPayer("K.extraA")},
        {Col("UwagiKontrah", "Płatnik|Uwagi", 30), OfPayer("LEFT(K.uwagi, 250)")},
        {Col("AkwizytorSymb", "Akwizytor", 14), "(SELECT Symbol FROM kontrah WHERE GUID = O.AkwizytorGUID)"},
        {Col("KlasyCen", "Klasa cenowa", 16), "(SELECT nazwa FROM klasycen WHERE idn = O.kontrklasacenowa)"},
        {Percent("kontrrabat", "Rabat")},
        {Col("ubezpieczycielStr", "Ubezpieczyciel", 16), CodeName("'UBEZPIECZYCIELE'", "O.ubezpieczyciel")},
        {IsSet("wysylacFVviaMail", "E-faktura|Zgoda"), byMail},
        {Col("email_eFaktura", "E-faktura|Adres", 26),
         "IF(" + byMail + ", IFNULL(_Mail_Address_Of(O.KontrGUID, TRUE), ''), '')"},
        {Col("FormaOtrzymaniaDok", "Forma otrzymania", 16), CodeNameBySide("STATUSY_EMAIL", "O.statusEmail")},
        {Col("validvat_date", "Status VAT|sprawdzono")},
        {Col("validvat_dateStr", "Status VAT|wynik", 30),
         "(SELECT LEFT(CONCAT(DATE(L.czas), ' ', L.info), 250) "
         "FROM log L "
         "WHERE L.guidlink = O.GUID AND L.miejsce = 2000 AND L.czynnosc = 300 ORDER BY L.idn DESC LIMIT 1)"},
    };
}

TRareColumns GoodsColumns()
{
    const TSqlText positions = " FROM oppo P WHERE P.idnoper = O.GUID";
    const TSqlText ordered = " FROM oppo P JOIN zmpo Z ON Z.GUID = P.GUIDzm JOIN zmng N ON N.GUID = Z.idnNG";
    return {
        {Col("zmagazynuStr", "Z magazynu", 20), "(SELECT Opis FROM Magazyny WHERE IdnMagazynu = O.zmagazynu)"},
        {Col("domagazynuStr", "Do magazynu", 20), "(SELECT Opis FROM Magazyny WHERE IdnMagazynu = O.domagazynu)"},
        Amount("ewidenc", "Wartość magazynowa"),
        {Percent("Marza", "Marża"), MarginSQL()},
        Amount("netto_bez_zaliczki", "Netto bez zaliczek"),
        Amount("koszt_nabycia", "Koszt nabycia"),
        Amount("akcyza", "Akcyza"),
        {Quantity("waga", "Waga").Sum(), AsCorrected("O.waga")},
        {Quantity("objetosc", "Objętość").Sum(),
         AsCorrected("(SELECT SUM(P.ilosc * (SELECT objetosc FROM TowrNg WHERE GUID = P.idntowr))" + positions + ")")},
        {IsSet("fvrudowz", "Do dok. magazynowych")},
        {Col("niefakturowana", "Pozycje nie do fakturowania"),
         "(SELECT COUNT(*)" + positions + " AND P.idnWZ = 'niefakturowana')"},
        {Col("NumeryZamowien", "Zamówienia", 20),
         "(SELECT LEFT(GROUP_CONCAT(DISTINCT N.nrzamw SEPARATOR ', '), 250)" + ordered + " WHERE P.idnoper = O.GUID)"},
        {Col("transza_zamow", "Transza zamówień")},
        {Col("Wyjazd", "Wyjazd", 14), "(SELECT nrwewn FROM crm_commisions WHERE GUID = O.wyjazdGUID)"},
        {Col("NrKasyFisk", "Nr kasy fiskalnej", 12),
         "(SELECT pr_typ_zmiany FROM crm_commisions WHERE GUID = O.wyjazdGUID)"},
        {Col("nr_list_przewozowy", "Nr listu przewozowego", 16)},
    };
}

TRareColumns PaymentColumns()
{
    const TSqlText account = " FROM rachbankowe R WHERE R.idn = O.IdnRachunku)";
    return {
        {Col("dataplatnosci", "Termin|płatności")},
        {Col("dataplatnosci_oczekiwana", "Termin|oczekiwany")},
        {Col("datarozliczenia", "Rozliczono dnia")},
        {Col("Dni", "Dni po terminie"),
         "IF(O.rozrachunek = 1 AND O.Tymczasowa = 0, DATEDIFF(IF(O.nierozliczony, CURRENT_DATE, "
         "O.datarozliczenia), O.dataplatnosci), NULL)"},
        {Col("nazwaplatnosci", "Płatność", 16),
         "(SELECT " + PaymentName("P") + " FROM platnosc P WHERE P.idn = O.sposobplatn)"},
        {Col("rodzajplatnosci", "Rodzaj płatności").OneOf({"gotówka", "przelew", "karta", "faktoring", "PayLink"}),
         "(SELECT rodzaj FROM platnosc WHERE idn = O.sposobplatn)"},
        {IsSet("rozrachunek", "Podlega rozliczeniom")},
        Amount("zaplacono", "Zapłacono"),
        {IsSet("split_payment", "Split payment")},
        {Col("rachbank", "Rachunek kontrahenta", 40), "(SELECT CONCAT(R.NazwaKonta, ' ', R.NrRachunku)" + account},
        {Col("SymbolWalutyRachBank", "Waluta rachunku", 10),
         "IFNULL((SELECT (SELECT Symbol FROM waluty WHERE IDN = R.waluta)" + account + ", 'Brak rach.')"},
        {Col("status_przelewu", "Przelew|status")},
        {Col("przelew_przez", "Przelew|z rachunku", 30), "IFNULL((SELECT CONCAT_WS(' ', NazwaKonta, NazwaBanku, Konto) "
                                                         "FROM banki WHERE Idn = O.wyslano_przelew), 'brak')"},
        {Col("akcept_platnStr", "Akceptacja płatności", 24), "LEFT(O.akcept_platn_uwagi, 200)"},
        {Col("NazwaKasy", "Bank", 20), "(SELECT NazwaBanku FROM banki WHERE Idn = O.nrkasy)"},
        {Col("pozycjawyciagu", "Wyciąg|pozycja", 8)},
        {Col("podpozycja", "Wyciąg|podpozycja", 8)},
        {IsSet("niekrajowa", "Zagraniczny"), "(SELECT Abroad FROM operdoc WHERE rodzaj = O.rodzaj)"},
        {Money("NettoWal", "W walucie|Netto"), AsCorrected("O.nettoWal")},
        {Money("BruttoWal", "W walucie|Brutto"),
         AsCorrected("IF(O.kurs > 0, IF(O.BruttoWal <> 0, O.BruttoWal, ROUND(O.brutto / O.kurs, 2)), O.brutto)")},
        {Money("CKwotaWal", "W walucie|Do rozliczenia"), "O.CKwotaWal"},
        {Money("CRozliczoneWal", "W walucie|Rozliczono"), "O.CRozliczoneWal"},
        {Col("SymbWalRozlicz", "Waluta rozliczeń", 6), "(SELECT Symbol FROM waluty WHERE IDN = O.Waluta_rozliczen)"},
        {Price("kurs", "Kurs")},
        {Col("datawaluty", "Data kursu")},
        {Col("tabela_kursow", "Tabela kursów", 12)},
    };
}

TRareColumns TaxColumns()
{
    TRareColumns columns{
        {Col("RV_Nazwa", "Rejestr VAT", 24), "(SELECT nazwa FROM rejestry_vat WHERE idn = O.RV_Id)"},
        {Col("data_vat", "Data VAT")},
        {Col("TypDokumentu", "JPK|Typ dokumentu", 16), CodeNameBySide("JPK_TYP", "O.jpkTyp")},
        {Col("jpkgtu", "JPK|Grupy towarów", 12)},
        {Col("jpkflags", "JPK|Oznaczenia", 12)},
        {Col("numerKSeF", "KSeF|Numer", 24)},
        {Col("statusKSeFStr", "KSeF|Status", 16), CodeName("'STATUSY_KSef'", "O.statusKSeF")},
        {Col("statusEDD", "Status EDI", 14), CodeName("'Status_EDI'", "O.statusEDI")},
        {Col("paragon_printed", "Paragon").OneOf({"", "wydrukowany", "w druku"})},
        {Money("bezodliczen", "Bez odliczeń|Kwota").Sum(), "IF(O.tabwartnetto13 = 0, O.bezodliczen, O.tabwartnetto13)"},
        Amount("netto_dla_vat_bez_odliczenia", "Bez odliczeń|Netto"),
        Amount("vat_bez_odliczenia_paliwo", "Bez odliczeń|VAT od paliwa"),
        Amount("vat_bez_odliczenia_pojazd", "Bez odliczeń|VAT od pojazdu"),
        {Percent("ryczalt_stawka", "Stawka ryczałtu")},
        {Percent("stawka_podat_dodatk", "Stawka podatku dodatkowego")},
        {IsSet("zaksiegowana", "Zadekretowany")},
        {Col("datadekretacji", "Data dekretacji")},
        {Col("wzordekr", "Wzór dekretacji", 12)},
        {Col("RodzajDowodu", "Rodzaj dowodu", 8)},
        {Col("symboper", "Symbol operacji", 10)},
        {Col("kontofk", "Konto|1", 14)},
        {Col("kontofk2", "Konto|2", 14)},
        {Col("kolumnaKPR", "KPR|Kolumna")},
        {Col("LpKpr", "KPR|Lp.")},
        Amount("koszty_sam_KPR", "KPR|Koszty samochodu"),
    };
    const std::pair<int, QString> rates[]{{10, "23 %"},     {11, "8 %"},        {9, "5 %"},  {5, "0 %"},
                                          {6, "Zwolnione"}, {4, "Nie podlega"}, {1, "22 %"}, {2, "7 %"},
                                          {3, "3 %"},       {7, "12 %"},        {8, "6 %"}};
    for (const auto &[slot, rate] : rates) {
        columns.push_back(Amount(QString("tabwartnetto%1").arg(slot), rate + "|Netto"));
        if (!rate.endsWith(u'%') || rate == "0 %")
            continue;
        columns.push_back(Amount(QString("tabwartvat%1").arg(slot), rate + "|VAT"));
        columns.push_back(Amount(QString("tabwartbrutto%1").arg(slot), rate + "|Brutto"));
    }
    return columns;
}

} // namespace

std::vector<TRareColumn> RareDocumentColumns()
{
    TRareColumns all;
    for (const TRareColumns &some :
         {HeaderColumns(), ContractorColumns(), GoodsColumns(), PaymentColumns(), TaxColumns()})
        all.insert(all.end(), some.begin(), some.end());
    return all;
}
