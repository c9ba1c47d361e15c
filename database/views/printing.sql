-- What printouts say of documents and orders. Both have the same columns, so one template serves both. Values are those
-- of the document's own currency, as they were stored; the ones that end in "pln" are in the home currency.
-- After: contacts, dictionaries, planning

-- The orders that the positions of documents realise.
CREATE OR REPLACE VIEW v_print_ordered AS
  SELECT o.idnoper, o.idnWZ, z.idn, z.nrzamw, z.zamawiajacy, z.warunki_dostawy, z.uwagi
  FROM oppo o JOIN zmpo l ON l.GUID = o.GUIDzm JOIN zmng z ON z.GUID = l.idnNG
  WHERE o.GUIDzm <> '';

CREATE OR REPLACE VIEW v_print_opng AS
  SELECT N.*, N.kurs <> 1 AS Walutowa, IF(N.kurs <> 1, N.nettoWal, N.netto) AS netto_dok,
         IF(N.kurs <> 1, N.BruttoWal - N.nettoWal, N.vat) AS vat_dok,
         IF(N.kurs <> 1, N.BruttoWal, N.brutto) AS brutto_dok,
         IFNULL(W.Symbol, 'PLN') AS WalutaStr, IFNULL(d.Symbol, '') AS oddzial_symbol,
         IFNULL(d.Nazwa, '') AS oddzial_nazwa,
         IFNULL(area.Nazwa, '') AS AreaOpis, IFNULL(t.DisplayValue, '') AS TranszaStr,
         IFNULL(ak.nazwa, '') AS AkwizytorNazwa,
         -- Terms of payment
         p.rodzaj AS rodzaj_platnosci, p.rodzaj AS RodzajPlatnosci, IFNULL(p.nazwa, '') AS SposobPlatnosciSimple,
         IFNULL(IF(LOCATE('%d', p.nazwa) > 0, REPLACE(p.nazwa, '%d', p.dni),
                   CONCAT(p.nazwa, IF(p.dni > 1, CONCAT(' ', p.dni, ' dni'), IF(p.dni = 1, ' 1 dzień', '')))),
                   '') AS SposobPlatnosci,
         -- The contractor and who pays for him
         REGEXP_REPLACE(N.kontradres, ', ([^,]*)$', '\n\\1') AS kontradres_linie,
         _Print_TaxNumber(N.kontrnip, N.kontrpodzialnip) AS kontrnip_podzial, IFNULL(k.regon, '') AS kontrREGON,
         IFNULL(k.pesel, '') AS kontrPESEL,
         IFNULL(c.NAZWA, '') AS kontrPanstwo, IFNULL(k.IsoCountryCode, '') AS kontrKraj,
         IFNULL(k.W_ulica, '') AS W_kontrUlica, IFNULL(k.W_ZipCode, '') AS W_kontrKod,
         IFNULL(k.W_NazwaMiasta, '') AS W_kontrMiasto, IFNULL(pl.Symbol, '') AS platnik_symbol,
         IFNULL(pl.nazwa, '') AS platnik_nazwa,
         IFNULL(CONCAT(pl.ulica, '\n', pl.zipcode, ' ', pl.NazwaMiasta), '') AS platnik_adres,
         IFNULL(_Print_TaxNumber(pl.nip, pl.podzialnip), '') AS platnik_nip,
         IFNULL(k.UwagiNaFV, '') AS UwagiNaFV, IFNULL(k.uwagi, '') AS uwagikontrah,
         IFNULL(k.wysylacFVviaMail, 0) AS wysylacFVviaMail, IFNULL(pl.wysylacFVviaMail, 0) AS platnik_wysylacFVviaMail,
         IFNULL(k.ilosc_kopii, 0) AS ilosc_kopii, IFNULL(k.ilosc_kopiiWZ, 0) AS ilosc_kopiiWZ,
         IFNULL(k.WydrukWZpostac, 0) AS WydrukWZpostac, IFNULL(k.rabat_na_FV, 0) AS drukuj_rabat,
         IFNULL(k.DomyslnyBank, 0) AS DomyslnyBank,
         IFNULL(k.Druk_zaleglosci_na_FV, 0) AS Druk_zaleglosci_na_FV, IFNULL(i.druk_KP_z_WZ_FV, 0) AS druk_KP_z_WZ_FV,
         IFNULL(r.NrRachunku, '') AS kontr_bank_numer, IFNULL(r.NazwaKonta, '') AS kontr_bank_nazwa,
         IF(N.kontofk = '', '', IFNULL(_Account_Text(N.kontofk, N.datawystaw), '')) AS kontofk_fmt,
         -- Who issued it
         IFNULL(TRIM(CONCAT(u.Imie1, ' ', u.Nazwisko)), '') AS UserName, IFNULL(u.stanowisko, '') AS User_Stanowisko,
         -- Where the goods go; a supplier delivers to us, not to himself
         IFNULL(zm.Opis, '') AS ZMagazynuOpis, IFNULL(dm.Opis, '') AS DoMagazynuOpis, IFNULL(s.Opis, '') AS SpedycjaStr,
         COALESCE(_Print_Address_For(N.GUID, 'Dost'),
                  IF(N.grupaoper IN (1, 4), '',
                     CONCAT_WS(', ', NULLIF(k.W_ulica, ''),
                               NULLIF(TRIM(CONCAT(k.W_ZipCode, ' ', k.W_NazwaMiasta)), ''))), '') AS adres_dostawy,
         IFNULL(_Print_Address_For(N.GUID, 'Odbior'), '') AS adres_odbioru,
         IF(pl.GUID = k.GUID, '', IFNULL(_Print_Payer(pl.GUID, N.lang_id), '')) AS inny_platnik,
         -- Warehouse documents on an invoice, and the orders that it realises
         (SELECT GROUP_CONCAT(DISTINCT w.nrdokmag ORDER BY w.datawystaw, w.idn SEPARATOR ', ')
          FROM oppo o JOIN opng w ON w.GUID = o.idnoper WHERE N.FVRUdoWZ AND o.idnWZ = N.GUID) AS lista_wz,
         (SELECT GROUP_CONCAT(DISTINCT w.nrdokmag, ' (', w.datawystaw, ')' ORDER BY w.datawystaw, w.idn SEPARATOR ', ')
          FROM oppo o JOIN opng w ON w.GUID = o.idnoper WHERE N.FVRUdoWZ AND o.idnWZ = N.GUID) AS lista_wz_z_data,
         (SELECT CONCAT('od ', MIN(w.datawystaw), ' do ', MAX(w.datawystaw))
          FROM oppo o JOIN opng w ON w.GUID = o.idnoper WHERE N.FVRUdoWZ AND o.idnWZ = N.GUID) AS zakres_dat_wz,
         _Print_Orders(IF(_Is_Advance(kor.GUID), kor.GUID, N.GUID)) AS lista_zamowien,
         IFNULL((SELECT GROUP_CONCAT(DISTINCT NULLIF(zamawiajacy, '') ORDER BY idn SEPARATOR ', ')
                 FROM v_print_ordered WHERE idnoper = N.GUID OR idnWZ = N.GUID), '') AS lista_zamawiajacych,
         IFNULL((SELECT GROUP_CONCAT(DISTINCT NULLIF(warunki_dostawy, '') ORDER BY idn SEPARATOR '; ')
                 FROM v_print_ordered WHERE idnoper = N.GUID OR idnWZ = N.GUID), '') AS lista_warunki_dostawy_zm,
         IFNULL((SELECT GROUP_CONCAT(DISTINCT NULLIF(uwagi, '') ORDER BY idn SEPARATOR '; ')
                 FROM v_print_ordered WHERE idnoper = N.GUID OR idnWZ = N.GUID), '') AS lista_uwagi_zm,
         IFNULL((SELECT GROUP_CONCAT(DISTINCT COALESCE(NULLIF(o.nrzamwkontr, ''),
                                                       IF((SELECT Partner FROM operdoc WHERE rodzaj = z.rodzaj) = 1,
                                                          NULLIF(z.nrzamwkontr, ''), NULL)) SEPARATOR ', ')
                 FROM oppo o LEFT JOIN zmpo l ON o.GUIDzm <> '' AND l.GUID = o.GUIDzm
                   LEFT JOIN zmng z ON z.GUID = l.idnNG
                 WHERE o.idnoper = N.GUID OR o.idnWZ = N.GUID), '') AS lista_nr_zamowien_kontrah,
         (SELECT COUNT(*) FROM oppo o WHERE o.idnoper = N.GUID AND o.usluga IN (1, 8)) AS ilepozusl,
         -- An advance invoice tells when it was paid, and the final one which of them it deducts. Before the payment is
         -- booked, the day that the clerk has typed is that of an advance which came earlier.
         _Is_Advance(N.GUID) AS zaliczkowa,
         DATE(IFNULL((SELECT MIN(w.datawystaw) FROM rozrach r JOIN opng w ON w.GUID = r.idnoper2
                      WHERE r.idnoper = N.GUID), IF(N.datasprzed < N.datawystaw, N.datasprzed, NULL))) AS data_zaplaty,
         IFNULL(_Print_Advances(N.GUID), '') AS lista_zaliczek,
         -- What is taxed where the buyer is, he settles himself.
         N.grupaoper IN (0, 3) AND N.kontrnip REGEXP '^[A-Z]{2}' AND N.kontrnip NOT LIKE 'PL%'
           AND EXISTS (SELECT 1 FROM opng_vat t WHERE t.idnoper = N.GUID AND t.idVat = 5) AS odwrotne_obciazenie,
         EXISTS (SELECT 1 FROM opng_vat t WHERE t.idnoper = N.GUID AND t.idVat = 2) AS stawka_zerowa,
         WEEK(N.datawystaw, 3) AS tydzienrealizacji, N.`localtime` AS LastModified,
         -- What it corrects, and who has done so before
         kor.rodzaj AS RodzajDocKor, IF(kor.grupaoper = 2, kor.nrdokmag, kor.nrdokfin) AS NrdokfinDocKor,
         kor.datawystaw AS DataWystawDocKor,
         IFNULL(kor.numerKSeF, '') AS NumerKSeFDocKor, _Is_Advance(kor.GUID) AS ZaliczkowaDocKor,
         (SELECT GROUP_CONCAT(IF(w.grupaoper = 2, w.nrdokmag, w.nrdokfin) ORDER BY w.idn SEPARATOR ', ') FROM opng w
          WHERE w.KorektaGUID = kor.GUID AND w.grupaoper = N.grupaoper AND w.deleted = 0
            AND w.idn < N.idn) AS DotychczasoweKorekty,
         -- Why there is no tax, and what a new vehicle has done: the buyer's office wants both on the invoice
         IF(x.jpkP19 = 1, CONCAT_WS('; ', NULLIF(x.jpkP19a, ''), NULLIF(x.jpkP19b, ''), NULLIF(x.jpkP19c, '')),
            '') AS zwolnienie_vat,
         CONCAT_WS(', ', CONCAT('dopuszczony do użytku ', x.jpkP22a), CONCAT('przebieg ', NULLIF(x.jpkP22b, '')),
                   CONCAT('godziny pracy ', NULLIF(x.jpkP22c, ''))) AS nowy_pojazd,
         -- What the company takes from its own stock for, or where it comes from
         IF((SELECT OwnUse FROM operdoc WHERE rodzaj = N.rodzaj),
            CONCAT_WS('\n', NULLIF(N.opis, ''), CONCAT('Zlecenie ', NULLIF(zl.nr_zlecenia, ''))), '') AS przeznaczenie
  FROM opng N
    LEFT JOIN zlec zl ON zl.GUID = NULLIF(N.zlecenieGUID, '')
    LEFT JOIN opng_ext x ON x.guid = N.GUID
    LEFT JOIN opng kor ON kor.GUID = NULLIF(N.KorektaGUID, '')
    LEFT JOIN waluty W ON W.IDN = N.Waluta
    LEFT JOIN platnosc p ON p.idn = N.sposobplatn
    LEFT JOIN kontrah k ON k.GUID = N.KontrGUID
    LEFT JOIN kontrah pl ON pl.GUID = IF(N.rodzaj = 0 OR N.platnikGUID = '', N.KontrGUID, N.platnikGUID)
    LEFT JOIN kontrah ak ON ak.GUID = NULLIF(N.AkwizytorGUID, '')
    LEFT JOIN kelt_kontrah_info i ON i.KontrGUID = N.KontrGUID
    LEFT JOIN Kraje c ON c.idn_kraju = k.IsoCountryCode
    -- Unless the document names one, the first account of whoever is paid.
    LEFT JOIN rachbankowe r ON r.idn = IF(N.IdnRachunku > 0, N.IdnRachunku, (
      SELECT MIN(idn) FROM rachbankowe WHERE KontrGUID = pl.GUID AND nieaktywny = 0 AND waluta = N.Waluta))
    LEFT JOIN osoby u ON N.idnuser <> '' AND u.idnuser = N.idnuser AND u.rodzaj = 1 AND u.user_type = 1
    LEFT JOIN erp_division_schema d ON d.GUID = N.ugrpGUID
    LEFT JOIN erp_area_nodes area ON area.GUID = NULLIF(N.areaGUID, '')
    LEFT JOIN Magazyny zm ON zm.IdnMagazynu = N.zmagazynu
    LEFT JOIN Magazyny dm ON dm.IdnMagazynu = N.domagazynu
    LEFT JOIN slowniki_pierwotne t ON t.Slownik_GUID = 'ZM_TRANSZE' AND t.MasterKey = '' AND t.`Value` = N.transza_zamow
    LEFT JOIN spedycje s ON N.spedycja > 0 AND s.idn = N.spedycja;

-- The positions of a document; those of an invoice made from delivery notes have it as "idnWZ". What somebody has typed
-- of a service says what was done. What it cost to bring the goods is not on the supplier's paper. Stock that comes back
-- has a minus, also on documents that are typed without one.
CREATE OR REPLACE VIEW v_print_oppo AS
  SELECT P.GUID, P.idnoper, P.idnWZ, P.idnoperfin, P.LP, P.rodzaj, P.usluga, P.opakowanie_zwrotne, P.idntowr,
         P.towrsymb,
         _With_Description(_Name_Of_Goods(P.idntowr, P.towrnazwa, N.lang_id), P.towrnazwa2, P.usluga,
                           P.uwagi) AS towrnazwa,
         P.towrnazwa AS towrnazwa_org, P.towrnazwa2, P.pkwiu, P.pcn,
         IF(P.guidkorpo = '', D.TypedSign, 1) * P.ilosc AS ilosc, P.iloscbylo, P.iloscjest, P.Iloscdo,
         IF(P.iloscjest = 0, 0,
            _Print_Price(P.cenanet, P.iloscjest,
                         _Counted_Value(P.idnoper, P.idntowr, P.iloscjest, P.cenanet))) AS cena_spisu,
         _Counted_Value(P.idnoper, P.idntowr, P.iloscjest, P.cenanet) AS wartosc_spisu,
         P.rabat, P.cenanet,
         _Print_Price(P.CenaNetWalzRab, P.ilosc,
                      IF(P.kurs <> 1, P.wartnetWal, P.wartnet - P.koszt_nabycia)) AS CenaNetWalzRab,
         _Print_Price(IF(P.kurs <> 1, 0, P.cenabrt), P.ilosc,
                      IF(P.kurs <> 1, P.wartbrtWal, P.wartbrt - P.koszt_nabycia)) AS cenabrt,
         P.IdnVat AS idnvat, P.kurs,
         IF(P.kurs <> 1, P.wartnetWal, P.wartnet - P.koszt_nabycia) AS wartnet,
         IF(P.kurs <> 1, P.wartbrtWal - P.wartnetWal, P.wartvat) AS wartvat,
         IF(P.kurs <> 1, P.wartbrtWal, P.wartbrt - P.koszt_nabycia) AS wartbrt,
         P.wartnet - P.koszt_nabycia AS wartnetpln,
         P.wartvat AS wartvatpln, P.wartbrt - P.koszt_nabycia AS wartbrtpln, P.wartnetWal, P.wartbrtWal, P.cenamag,
         IF(P.guidkorpo = '', D.TypedSign, 1) * IF(P.ilosc < 0, -ABS(P.wartmag), P.wartmag) AS wartmag,
         IF(P.guidkorpo = '', D.TypedSign, 1) * IF(P.waga = 0, P.ilosc * IFNULL(m.kg, 0), P.waga) AS waga,
         P.waga_jedn, P.uwagi, P.uwagi2,
         P.info, P.info2, P.info3, P.info4, P.nrseryjny, P.termin_waznosci, P.nrzamwkontr, P.GUIDzm,
         P.OsobaGuid AS osobaGUID,
         P.ilewopakowaniu, P.IleOpakowan, P.kat0, P.kat1, P.kat2, P.kat3, P.kat4, P.kat5, P.kat6, P.kat7, P.kat8,
         P.kat9,
         _Print_Rate(v.ID, v.shortname) AS VatStr, v.`Value` AS Vat_Value,
         _Name_Of_Unit(J.Nazwa, J.Nazwa1, N.lang_id) AS Jednostka,
         w.nrdokmag AS nr_wz, w.datawystaw AS data_wz, w.idn AS idn_wz, z.nrzamw, T.kod_kreskowy,
         T.symboludost AS symbol_producenta,
         IFNULL(area.Nazwa, '') AS lokalizacja, IFNULL(CONCAT(os.Imie1, ' ', os.Nazwisko), '') AS osoba,
         IF(P.usluga > 0, '', _Other_Warehouse(P.zmagazynu, P.domagazynu, w.zmagazynu, w.domagazynu)) AS Magazyn,
         P.grp_GUID, g.grp_TowrSymb, g.grp_TowrNazwa, g.grp_Ilosc,
         _Name_Of_Unit(gj.Nazwa, gj.Nazwa1, N.lang_id) AS grp_JednostkaStr
  FROM oppo P
    JOIN opng w ON w.GUID = P.idnoper
    JOIN operdoc D ON D.rodzaj = w.rodzaj
    JOIN opng N ON N.GUID = IF(P.idnWZ = '', P.idnoper, P.idnWZ)
    LEFT JOIN TowrNg T ON T.GUID = P.idntowr
    LEFT JOIN v_towr_kg m ON m.GUID = P.idntowr
    LEFT JOIN Jednostki J ON J.idn = P.Jednostka
    LEFT JOIN v_erp_vat v ON v.ID = P.IdnVat
    LEFT JOIN zmpo l ON P.GUIDzm <> '' AND l.GUID = P.GUIDzm
    LEFT JOIN zmng z ON z.GUID = l.idnNG
    LEFT JOIN erp_area_nodes area ON area.GUID = NULLIF(P.areaGUID, '')
    LEFT JOIN osoby os ON os.GUID = NULLIF(P.OsobaGuid, '')
    LEFT JOIN oppo g ON P.grp_GUID <> '' AND g.GUID = P.grp_GUID
    LEFT JOIN Jednostki gj ON gj.idn = g.grp_Jednostka;

-- What of them is packed and carried.
CREATE OR REPLACE VIEW v_print_packed AS
  SELECT P.* FROM v_print_oppo P WHERE P.usluga <= 0 AND P.ilosc <> 0;

-- What an order comes to: an advance is a part of the price of what else it names.
CREATE OR REPLACE VIEW v_zmpo_liczone AS
  SELECT P.GUID, P.idnNG, P.idnvat, P.WartnetWal, P.wartbrtWal
  FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja
  WHERE P.usluga <> 8 OR NOT EXISTS (SELECT 1 FROM zmpo o
                                     WHERE o.idnNG = P.idnNG AND o.wersja = P.wersja AND o.usluga <> 8);

CREATE OR REPLACE VIEW v_print_vat AS
  SELECT t.idnoper, t.idVat AS IdVat, v.name AS Name, _Print_Rate(v.ID, v.shortname) AS Stawka, v.`Value` AS Vat_Value,
         v.IdOrder AS IdVatOrder,
         t.netto AS Netto, t.vat AS Vat, t.brutto AS Brutto, t.NettoWal, t.VatWal, t.BruttoWal
  FROM opng_vat t JOIN v_erp_vat v ON v.ID = t.idVat
  WHERE t.brutto <> 0 OR t.netto <> 0
  UNION ALL
  SELECT t.idnNG, t.IdVat, v.name, _Print_Rate(v.ID, v.shortname), v.`Value`, v.IdOrder, t.netto, t.vat, t.brutto,
         p.netto, p.brutto - p.netto, p.brutto
  FROM zmng_vat t
    JOIN v_erp_vat v ON v.ID = t.IdVat
    JOIN (SELECT P.idnNG, P.idnvat, SUM(P.WartnetWal) AS netto, SUM(P.wartbrtWal) AS brutto
          FROM v_zmpo_liczone P GROUP BY P.idnNG, P.idnvat) p
      ON p.idnNG = t.idnNG AND p.idnvat = t.IdVat
  WHERE t.brutto <> 0 OR t.netto <> 0;

CREATE OR REPLACE VIEW v_print_zmng AS
  SELECT N.GUID, N.idn, N.rodzaj, N.rodzaj2, N.rodzaj_typ, N.grupaoper, N.`status`, N.wersja, N.transza_zamow,
         N.lang_id,
         N.ugrpguid AS ugrpGUID, N.nrzamw, N.nrzamw AS nrdokfin, '' AS nrdokmag, '' AS nrdokkas, N.nrzamwkontr,
         N.datawystaw,
         N.datawystaw AS datasprzed, DATE(N.terminrealizacji) AS terminrealizacji, CAST(NULL AS date) AS dataplatnosci,
         N.datawaluty, N.tabela_kursow, N.kurs, N.waluta AS Waluta, N.zamawiajacy, N.zamawiajacy AS odbierajacy,
         -- Those of an offer are the clerk's own notes about the event.
         IF(N.rodzaj = 87 AND EXISTS (SELECT 1 FROM crm_commisions c WHERE c.GUID = N.GUID), '', N.uwagi) AS uwagi,
         N.uwagi AS dotyczy,
         N.info1, N.info2, N.info3, N.info4, N.info5, N.info6, N.warunki_dostawy, N.waga, N.ilepoz,
         N.magazynwys AS zmagazynu, N.idnmagazyn AS domagazynu, N.kontrGUID AS KontrGUID, N.platnikGUID,
         N.idn_kontrah AS kontridn,
         N.kontrsymbol, N.idnuser, 0 AS FVRUdoWZ, 0 AS split_payment, 0 AS kontrupowaznienie, 0 AS usluga_ciagla,
         0 AS nrkasy,
         0 AS paragon_printed, '' AS numerKSeF, '' AS jpkTyp, '' AS korektatytulem, '' AS kontofk,
         N.netto, N.vat, N.brutto, N.kurs <> 1 AS Walutowa, N.nettowal AS nettoWal,
         IFNULL((SELECT SUM(P.wartbrtWal) FROM v_zmpo_liczone P WHERE P.idnNG = N.GUID), 0) AS BruttoWal,
         IF(N.kurs <> 1, N.nettowal, N.netto) AS netto_dok, 
         IF(N.kurs <> 1, (SELECT SUM(P.wartbrtWal) FROM v_zmpo_liczone P WHERE P.idnNG = N.GUID) - N.nettowal,
            N.vat) AS vat_dok,
         IF(N.kurs <> 1, (SELECT SUM(P.wartbrtWal) FROM v_zmpo_liczone P WHERE P.idnNG = N.GUID),
            N.brutto) AS brutto_dok,
         0 AS CKwotaWal, 0 AS CKwota, 0 AS zaplacono,
         IF(N.kontrnazwa = '', IFNULL(k.nazwa, ''), N.kontrnazwa) AS kontrnazwa,
         REGEXP_REPLACE(IF(N.kontradres = '', IFNULL(CONCAT(k.ulica, ', ', k.zipcode, ' ', k.NazwaMiasta), ''),
                           N.kontradres),
                        ', ([^,]*)$', '\n\\1') AS kontradres_linie,
         _Print_TaxNumber(IF(N.kontrnip = '', IFNULL(k.nip, ''), N.kontrnip),
                          IFNULL(k.podzialnip, 0)) AS kontrnip_podzial,
         IFNULL(k.regon, '') AS kontrREGON, IFNULL(k.pesel, '') AS kontrPESEL, IFNULL(c.NAZWA, '') AS kontrPanstwo,
         IFNULL(k.IsoCountryCode, '') AS kontrKraj,
         IFNULL(W.Symbol, 'PLN') AS WalutaStr, IFNULL(d.Symbol, '') AS oddzial_symbol,
         IFNULL(d.Nazwa, '') AS oddzial_nazwa, IFNULL(area.Nazwa, '') AS AreaOpis,
         IFNULL(z.nr_zlecenia, '') AS nr_zlecenia,
         IFNULL(tr.DisplayValue, '') AS TranszaStr, IFNULL(ak.nazwa, '') AS AkwizytorNazwa,
         p.rodzaj AS rodzaj_platnosci,
         p.rodzaj AS RodzajPlatnosci, IFNULL(p.nazwa, '') AS SposobPlatnosciSimple,
         IFNULL(IF(LOCATE('%d', p.nazwa) > 0, REPLACE(p.nazwa, '%d', p.dni),
                   CONCAT(p.nazwa, IF(p.dni > 1, CONCAT(' ', p.dni, ' dni'), IF(p.dni = 1, ' 1 dzień', '')))),
                   '') AS SposobPlatnosci,
         IFNULL(pl.Symbol, '') AS platnik_symbol, IFNULL(pl.nazwa, '') AS platnik_nazwa,
         IFNULL(CONCAT(pl.ulica, '\n', pl.zipcode, ' ', pl.NazwaMiasta), '') AS platnik_adres,
         IFNULL(_Print_TaxNumber(pl.nip, pl.podzialnip), '') AS platnik_nip, IFNULL(k.W_ulica, '') AS W_kontrUlica,
         IFNULL(k.W_ZipCode, '') AS W_kontrKod, IFNULL(k.W_NazwaMiasta, '') AS W_kontrMiasto,
         IFNULL(k.UwagiNaFV, '') AS UwagiNaFV,
         IFNULL(k.uwagi, '') AS uwagikontrah, 0 AS wysylacFVviaMail, 0 AS platnik_wysylacFVviaMail, 0 AS ilosc_kopii,
         0 AS ilosc_kopiiWZ, 0 AS WydrukWZpostac, IFNULL(k.rabat_na_Zm, 0) AS drukuj_rabat,
         IFNULL(k.DomyslnyBank, 0) AS DomyslnyBank, 0 AS Druk_zaleglosci_na_FV, 0 AS druk_KP_z_WZ_FV,
         IFNULL(TRIM(CONCAT(u.Imie1, ' ', u.Nazwisko)), '') AS UserName, IFNULL(u.stanowisko, '') AS User_Stanowisko,
         IFNULL(zm.Opis, '') AS ZMagazynuOpis, IFNULL(dm.Opis, '') AS DoMagazynuOpis,
         IFNULL(s.Opis, '') AS SpedycjaStr,
         COALESCE(_Print_Address_For(N.GUID, 'Dost'),
                  IF((SELECT Partner FROM operdoc WHERE rodzaj = N.rodzaj) = 2, '',
                     CONCAT_WS(', ', NULLIF(k.W_ulica, ''),
                               NULLIF(TRIM(CONCAT(k.W_ZipCode, ' ', k.W_NazwaMiasta)), ''))), '') AS adres_dostawy,
         IFNULL(_Print_Address_For(N.GUID, 'Odbior'), '') AS adres_odbioru,
         IF(pl.GUID = k.GUID, '', IFNULL(_Print_Payer(pl.GUID, N.lang_id), '')) AS inny_platnik,
         IFNULL(TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)), '') AS osoba_przypisana,
         '' AS lista_wz, '' AS lista_wz_z_data, '' AS zakres_dat_wz, '' AS lista_zamowien,
         '' AS lista_nr_zamowien_kontrah,
         '' AS lista_zamawiajacych, '' AS lista_warunki_dostawy_zm, '' AS lista_uwagi_zm,
         0 AS ilepozusl, 0 AS zaliczkowa, CAST(NULL AS date) AS data_zaplaty, '' AS lista_zaliczek,
         0 AS odwrotne_obciazenie, 0 AS stawka_zerowa,
         N.warunki_dostawy AS warunki_dostawy_2, '' AS nr_list_przewozowy,
         WEEK(N.terminrealizacji, 3) AS tydzienrealizacji, N.`localtime` AS LastModified,
         '' AS zwolnienie_vat, '' AS nowy_pojazd, '' AS przeznaczenie
  FROM zmng N
    LEFT JOIN waluty W ON W.IDN = N.waluta
    LEFT JOIN platnosc p ON p.idn = N.sposobplatn
    LEFT JOIN kontrah k ON k.GUID = N.kontrGUID
    LEFT JOIN Kraje c ON c.idn_kraju = k.IsoCountryCode
    LEFT JOIN kontrah pl ON pl.GUID = IF(N.platnikGUID = '', N.kontrGUID, N.platnikGUID)
    LEFT JOIN kontrah ak ON ak.GUID = NULLIF(N.akwizytorGUID, '')
    LEFT JOIN zlec z ON z.GUID = NULLIF(N.ZlecenieGUID, '')
    LEFT JOIN osoby u ON N.idnuser <> '' AND u.idnuser = N.idnuser AND u.rodzaj = 1 AND u.user_type = 1
    LEFT JOIN osoby o ON o.GUID = NULLIF(N.ogk_GUID, '')
    LEFT JOIN erp_division_schema d ON d.GUID = N.ugrpguid
    LEFT JOIN erp_area_nodes area ON area.GUID = NULLIF(N.areaGUID, '')
    LEFT JOIN Magazyny zm ON zm.IdnMagazynu = IF(N.rodzaj = 91, N.idnmagazyn, N.magazynwys)
    LEFT JOIN Magazyny dm ON dm.IdnMagazynu = IF(N.rodzaj = 91, N.magazynwys, N.idnmagazyn)
    LEFT JOIN slowniki_pierwotne tr ON tr.Slownik_GUID = 'ZM_TRANSZE' AND tr.MasterKey = ''
      AND tr.`Value` = N.transza_zamow
    LEFT JOIN spedycje s ON N.spedycja > 0 AND s.idn = N.spedycja;

-- The positions of an order's present version.
CREATE OR REPLACE VIEW v_print_zmpo AS
  SELECT P.GUID, P.idnNG, P.Lp AS LP, P.rodzaj, P.usluga, P.opakowanie_zwrotne, P.transza_zamow, P.idntowr, P.towrsymb,
         P.MagTyp,
         IFNULL((SELECT M.Opis FROM Magazyny M WHERE M.IdnMagazynu = IF(P.MagTyp = 0, P.magazynwys, P.idnmagazyn)
                 AND P.usluga = 0), '') AS Magazyn,
         _With_Description(_Name_Of_Goods(P.idntowr, P.towrnazwa, N.lang_id), '', P.usluga, P.uwagi) AS towrnazwa,
         P.towrnazwa AS towrnazwa_org, '' AS towrnazwa2, T.pkwiu, T.pcn, P.ilosc, P.zrealizowano, P.iloscdo AS Iloscdo,
         P.rabat, P.cenanet,
         _Print_Price(P.CenaNetWalzRab, P.ilosc, IF(P.kurs <> 1, P.WartnetWal, P.wartnet)) AS CenaNetWalzRab,
         _Print_Price(IF(P.kurs <> 1, 0, P.cenabrt), P.ilosc, IF(P.kurs <> 1, P.wartbrtWal, P.wartbrt)) AS cenabrt,
         P.idnvat, P.kurs,
         IF(P.kurs <> 1, P.WartnetWal, P.wartnet) AS wartnet,
         IF(P.kurs <> 1, P.wartbrtWal - P.WartnetWal, P.wartvat) AS wartvat,
         IF(P.kurs <> 1, P.wartbrtWal, P.wartbrt) AS wartbrt, P.wartnet AS wartnetpln, P.wartvat AS wartvatpln,
         P.wartbrt AS wartbrtpln, P.WartnetWal AS wartnetWal, P.wartbrtWal, 0 AS cenamag, 0 AS wartmag, P.waga,
         P.waga_jedn,
         P.uwagi, P.uwagi2, P.infozm AS info, P.info2, P.info3, P.info4, P.nrseryjny, P.osobaGUID,
         DATE(P.terminrealizacji) AS terminrealizacji,
         P.ilewopakowaniu, P.kat0, P.kat1, P.kat2, P.kat3, P.kat4, P.kat5, P.kat6, P.kat7, P.kat8, P.kat9,
         _Print_Rate(v.ID, v.shortname) AS VatStr, v.`Value` AS Vat_Value,
         _Name_Of_Unit(J.Nazwa, J.Nazwa1, N.lang_id) AS Jednostka,
         '' AS nr_wz, N.nrzamw, T.kod_kreskowy, T.symboludost AS symbol_producenta, '' AS lokalizacja,
         IFNULL(CONCAT(os.Imie1, ' ', os.Nazwisko), '') AS osoba,
         P.grp_GUID, g.grp_TowrSymb, g.grp_TowrNazwa, g.grp_Ilosc,
         _Name_Of_Unit(gj.Nazwa, gj.Nazwa1, N.lang_id) AS grp_JednostkaStr
  FROM zmpo P
    JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja
    LEFT JOIN TowrNg T ON T.GUID = P.idntowr
    LEFT JOIN Jednostki J ON J.idn = P.jednostka
    LEFT JOIN v_erp_vat v ON v.ID = P.idnvat
    LEFT JOIN osoby os ON os.GUID = NULLIF(P.osobaGUID, '')
    LEFT JOIN zmpo g ON P.grp_GUID <> '' AND g.GUID = P.grp_GUID
    LEFT JOIN Jednostki gj ON gj.idn = g.grp_Jednostka;

-- The book of revenue and expenses: one line for a document, its amount in the column that it names. What is paid in
-- advance is revenue when the goods are sold. Goods that came before their invoice cost on the day when they came.
CREATE OR REPLACE VIEW v_print_kpir AS
  SELECT k.*, k.col7 + k.col8 AS col9, k.col12 + k.col13 AS col14
  FROM (SELECT a.idn, a.datawplywu, a.nr, a.numerKSeF, a.kontrnazwa, a.kontradres, a.kontrnip, a.opis,
               IF(a.kolumnaKPR = 7, a.kwota, 0) AS col7,
               IF(a.kolumnaKPR = 8, a.kwota, 0) AS col8, IF(a.kolumnaKPR = 10, a.kwota, 0) AS col10,
               IF(a.kolumnaKPR = 11, a.kwota, 0) AS col11, IF(a.kolumnaKPR = 12, a.wydatki, 0) AS col12,
               IF(a.kolumnaKPR IN (13, 14), a.wydatki, 0) AS col13
        FROM (SELECT idn, IF(grupaoper = 1 AND FVRUdoWZ <> 0, LEAST(IFNULL(datasprzed, datawplywu), datawplywu),
                             datawplywu) AS datawplywu,
                     COALESCE(NULLIF(nrdokfin, ''), NULLIF(nrdokkas, ''), nrwewn) AS nr, numerKSeF,
                     kontrnazwa, kontradres, kontrnip,
                     IF(opis <> '', opis,
                        ELT(FIELD(kolumnaKPR, 7, 8, 10, 11, 12, 13, 14), 'Sprzedaż towarów i usług',
                            'Pozostałe przychody',
                                              'Zakup towarów i materiałów', 'Koszty uboczne zakupu', 'Wynagrodzenia',
                                              'Pozostałe wydatki', 'Pozostałe wydatki')) AS opis,
                     kolumnaKPR, IF(grupaoper = 0, netto_bez_zaliczki, netto) + bezodliczen +
                       vat_bez_odliczenia_paliwo + vat_bez_odliczenia_pojazd AS kwota,
                     IF(koszty_sam_KPR <> 0, koszty_sam_KPR,
                        netto + bezodliczen + vat_bez_odliczenia_paliwo + vat_bez_odliczenia_pojazd) AS wydatki
              FROM opng WHERE deleted = 0 AND Tymczasowa = 0 AND kolumnaKPR <> 0
                AND NOT (grupaoper = 0 AND netto <> 0 AND netto_bez_zaliczki = 0)) a) k;

-- What was ordered and not called off, with who gets it: for lists that are made from many orders.
CREATE OR REPLACE VIEW v_print_order_lines AS
  SELECT P.GUID, P.idnNG, P.Lp, N.nrzamw, DATE(N.terminrealizacji) AS terminrealizacji, N.akwizytorGUID, N.kontrsymbol,
         IFNULL(k.nazwa, '') AS kontrnazwa, IFNULL(k.NazwaMiasta, '') AS miasto,
         IFNULL(k.numer_na_trasie, 0) AS numer_na_trasie,
         P.kat5, IFNULL(c.valuex, '') AS kategoria, P.idntowr, P.towrsymb, P.towrnazwa, P.ilosc, J.Nazwa AS Jednostka,
         P.komentarz,
         P.ilosc * IFNULL(m.kg, 0) AS waga, IFNULL(m.kg, 0) AS kg, IFNULL(T.ilewopakowaniu, 0) AS ilewopakowaniu,
         GREATEST(P.ilosc - P.zrealizowano, 0) AS zostalo, P.cenanet, P.wartnet, P.wartbrt, P.RecepturaGUID,
         N.transza_zamow, P.usluga
  FROM zmng N
    JOIN zmpo P ON P.idnNG = N.GUID AND P.wersja = N.wersja AND P.opakowanie_zwrotne = 0
    LEFT JOIN kontrah k ON k.GUID = N.kontrGUID
    LEFT JOIN TowrNg T ON T.GUID = P.idntowr
    LEFT JOIN v_towr_kg m ON m.GUID = P.idntowr
    LEFT JOIN Jednostki J ON J.idn = P.jednostka
    LEFT JOIN katcols c ON c.typ = 1 AND c.colnr = 1 AND c.klucz = P.kat5 AND c.rok = 0 AND c.klucz <> 0
  WHERE N.deleted = 0 AND N.`status` <> 4;

-- And what of it is still to be made, packed and carried.
CREATE OR REPLACE VIEW v_print_order_goods AS
  SELECT L.GUID, L.idnNG, L.Lp, L.nrzamw, L.terminrealizacji, L.akwizytorGUID, L.kontrsymbol, L.kontrnazwa, L.miasto,
         L.numer_na_trasie, L.kat5,
         L.kategoria, L.idntowr, L.towrsymb, L.towrnazwa, L.zostalo AS ilosc, L.Jednostka, L.komentarz,
         IF(L.ilewopakowaniu > 0, CEILING(L.zostalo / L.ilewopakowaniu), 0) AS opakowan, L.zostalo * L.kg AS waga
  FROM v_print_order_lines L WHERE L.usluga <= 0 AND L.zostalo > 0;

-- What whoever brings the goods collects for them: all that is paid at once, and still open. A provisional document claims
-- nothing.
CREATE OR REPLACE VIEW v_print_collected AS
  SELECT N.GUID, IF(N.CWN AND N.Tymczasowa = 0 AND IFNULL(p.at_once, 1), N.CKwotaWal - N.CRozliczoneWal, 0) AS kwota,
         IFNULL(w.Symbol, 'PLN') AS waluta
  FROM opng N LEFT JOIN platnosc p ON p.idn = N.sposobplatn LEFT JOIN waluty w ON w.IDN = N.Waluta_rozliczen;

-- The documents of a trip.
CREATE OR REPLACE VIEW v_print_trip AS
  SELECT N.GUID, N.idn, N.wyjazdGUID, COALESCE(NULLIF(N.nrdokfin, ''), N.nrdokmag) AS nr, N.kontrsymbol, N.kontrnazwa,
         IFNULL(k.NazwaMiasta, '') AS miasto, IFNULL(k.numer_na_trasie, 0) AS numer_na_trasie,
         IFNULL(REPLACE(p.nazwa, '%d', p.dni), '') AS platnosc, c.waluta, c.kwota
  FROM opng N
    JOIN v_print_collected c ON c.GUID = N.GUID
    LEFT JOIN kontrah k ON k.GUID = N.KontrGUID
    LEFT JOIN platnosc p ON p.idn = N.sposobplatn
  WHERE N.deleted = 0 AND N.wyjazdGUID <> '';

-- What lies on the vehicle: the goods of its documents, and of an invoice also those of its delivery notes, unless
-- these go along themselves or went with another trip that was not called off.
CREATE OR REPLACE VIEW v_print_trip_goods AS
  SELECT D.*, P.LP, P.idntowr, P.towrsymb, P.towrnazwa, P.ilosc, P.Jednostka,
         IF(P.waga = 0, P.ilosc * IFNULL(m.kg, 0), P.waga) AS waga, P.GUIDzm, P.idnoper
  FROM v_print_trip D JOIN oppo P ON P.idnoper = D.GUID LEFT JOIN v_towr_kg m ON m.GUID = P.idntowr
  WHERE P.usluga <= 0
  UNION ALL
  SELECT D.*, P.LP, P.idntowr, P.towrsymb, P.towrnazwa, P.ilosc, P.Jednostka,
         IF(P.waga = 0, P.ilosc * IFNULL(m.kg, 0), P.waga), P.GUIDzm, P.idnoper
  FROM v_print_trip D JOIN oppo P ON P.idnoperfin = D.GUID AND P.idnoper <> D.GUID JOIN opng W ON W.GUID = P.idnoper
    LEFT JOIN v_towr_kg m ON m.GUID = P.idntowr
  WHERE P.usluga <= 0 AND (W.wyjazdGUID = '' OR W.deleted <> 0
                          OR EXISTS (SELECT 1 FROM crm_commisions t WHERE t.GUID = W.wyjazdGUID
                                     AND (t.deleted <> 0 OR t.`Status` = 8)));

-- With who gets them, and where: the delivery notes on one invoice may go to different places.
CREATE OR REPLACE VIEW v_print_trip_loaded AS
  SELECT G.*, CONCAT_WS(', ', G.kontrnazwa,
                        COALESCE(_Print_Address_For(G.GUID, 'Dost'), _Print_Address_For(G.idnoper, 'Dost'),
                                                     NULLIF(N.adres_dostawy, ''), N.kontradres)) AS odbiorca
  FROM v_print_trip_goods G JOIN v_print_opng N ON N.GUID = G.GUID;

-- With what, by whom and when goods are taken.
CREATE OR REPLACE VIEW v_print_trip_vehicle AS
  SELECT c.GUID, CONCAT_WS(' + ', v.Nr_rej, t.Nr_rej) AS pojazd, TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko)) AS kierowca,
         CONCAT_WS(' · ', NULLIF(c.nrwewn, ''), NULLIF(c.Temat, ''),
                   DATE_FORMAT(c.StartTime, IF(TIME(c.StartTime) = 0, '%Y-%m-%d', '%Y-%m-%d %H:%i')), v.Nr_rej,
                   t.Nr_rej,
                   TRIM(CONCAT(o.Imie1, ' ', o.Nazwisko))) AS opis
  FROM v_crm_spedycje c
    LEFT JOIN erp_vehicles v ON v.GUID = NULLIF(c.Veh_GUID, '')
    LEFT JOIN erp_vehicles t ON t.GUID = NULLIF(c.Veh_GUID_2, '')
    LEFT JOIN osoby o ON o.GUID = c.KierowcaGUID;

-- A consignment: who carries it, who pays him, and what he is to collect.
CREATE OR REPLACE VIEW v_print_consignment AS
  SELECT N.GUID, s.RodzajSpedycji = 1 OR t.GUID IS NOT NULL AND f.GUID IS NULL AS wlasny, s.PlatnoscSpedycji AS oplaca,
         CONCAT_WS('\n', f.nazwa, f.ulica, CONCAT(f.zipcode, ' ', f.NazwaMiasta),
                   CONCAT(c.NAZWA, ' (', c.idn_kraju, ')'),
                   CONCAT('NIP ', NULLIF(_Print_TaxNumber(f.nip, f.podzialnip), ''))) AS przewoznik,
         IFNULL(t.pojazd, '') AS pojazd, IFNULL(t.kierowca, '') AS kierowca,
         CONCAT(kc.NAZWA, ' (', kc.idn_kraju, ')') AS kraj_odbiorcy,
         IFNULL(_Print_Country_For(N.GUID, 'Dost'), CONCAT(kc.NAZWA, ' (', kc.idn_kraju, ')')) AS kraj_dostawy,
         IFNULL(_Print_Country_For(N.GUID, 'Odbior'), '') AS kraj_odbioru, d.kwota AS pobranie, d.waluta
  FROM opng N
    JOIN v_print_collected d ON d.GUID = N.GUID
    LEFT JOIN kontrah k ON k.GUID = N.KontrGUID
    LEFT JOIN Kraje kc ON kc.idn_kraju = k.IsoCountryCode
    LEFT JOIN spedycje s ON N.spedycja > 0 AND s.idn = N.spedycja
    LEFT JOIN kontrah f ON f.GUID = NULLIF(s.Spedytor, '')
    LEFT JOIN Kraje c ON c.idn_kraju = f.IsoCountryCode
    LEFT JOIN v_print_trip_vehicle t ON t.GUID = NULLIF(N.wyjazdGUID, '');
