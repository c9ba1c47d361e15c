-- After: printing, events
-- Offers: the order document that goes with an event (its key is the event's), with contractor, payer and terms.
CREATE OR REPLACE VIEW v_crm_offers AS
  SELECT Z.GUID AS commisionGUID, Z.uwagi AS opis, IFNULL(K.koszt_dostawy, 0) AS koszt_dostawy, Z.terminrealizacji,
         Z.GUID,
         Z.datawystaw, Z.nrzamw, Z.nrzamwkontr, Z.kontrsymbol, Z.kontrGUID, IFNULL(K.nazwa, Z.kontrnazwa) AS Kontrahent,
         IFNULL(K.odp_za_zam, '') AS odp_za_zam, IFNULL(K.Spedycja, 0) AS Spedycja, p.idn AS sposplat,
         LEFT(IF(K.GUID IS NULL, Z.kontradres,
                 CONCAT_WS(', ', NULLIF(K.ulica, ''), NULLIF(TRIM(CONCAT(K.zipcode, ' ', K.NazwaMiasta)), ''))),
                 70) AS kontradres,
         IFNULL(K.nip, Z.kontrnip) AS kontrnip, IFNULL(K.podzialnip, 0) AS kontrpodzialnip,
         IFNULL(K.klasacenowa, 1) AS kontrklasacenowa, IFNULL(K.rabat, 0) AS kontrrabat, Z.nettowal AS NettoWal,
         Z.netto,
         Z.zamawiajacy, Z.uwagi, Z.wersja, IFNULL(W.Symbol, 'PLN') AS WalutaStr,
         IFNULL(IF(LOCATE('%d', p.nazwa) > 0, REPLACE(p.nazwa, '%d', p.dni),
                   CONCAT(p.nazwa, IF(p.dni > 1, CONCAT(' ', p.dni, ' dni'), IF(p.dni = 1, ' 1 dzień', '')))),
                   '') AS PlatnoscStr,
         IFNULL(_Name_Of_Country(pl.IsoCountryCode, Z.lang_id), '') AS platnik_kraj,
         IFNULL(pl.nazwa, '') AS platnik_nazwa, IFNULL(pl.NazwaMiasta, '') AS platnik_NazwaMiasta,
         IFNULL(pl.ulica, '') AS platnik_ulica, IFNULL(pl.zipcode, '') AS platnik_zipcode,
         IFNULL(_Print_TaxNumber(pl.nip, pl.podzialnip), '') AS platnik_nip
  FROM zmng Z
    LEFT JOIN kontrah K ON K.GUID = Z.kontrGUID
    -- What was agreed for this offer goes before what is usual with him.
    LEFT JOIN platnosc p ON p.idn = IF(Z.sposobplatn > 0, Z.sposobplatn, K.sposplat)
    LEFT JOIN waluty W ON W.IDN = Z.waluta
    LEFT JOIN kontrah pl ON pl.GUID = IF(Z.platnikGUID = '', Z.kontrGUID, Z.platnikGUID);

-- An offer's goods in all versions; prices and values are those of its currency.
CREATE OR REPLACE VIEW v_crm_offer_positions AS
  SELECT P.GUID, P.idnNG, P.wersja, P.Lp, P.usluga, P.idntowr, P.towrsymb,
         _Name_Of_Goods(P.idntowr, P.towrnazwa, N.lang_id) AS towrnazwa, P.ilosc AS Ilosc, P.iloscdo AS IloscDo,
         P.zrealizowano, P.rabat, P.kurs, N.waluta, P.cenanet AS CenaJednostkowa,
         IF(P.ilosc = 0, 0, ROUND(P.wartnet / P.ilosc, 2)) AS cenanet,
         IF(P.ilosc = 0, 0, ROUND(P.WartnetWal / P.ilosc, 4)) AS cenanetwal, P.wartnet, P.wartvat, P.wartbrt,
         P.WartnetWal AS wartnetwal, P.waga, P.wspolplatnosc, P.oplata_produktowa, P.terminrealizacji, P.idnvat,
         _Print_Rate(v.ID, v.shortname) AS idnVatStr,
         IF(IFNULL(J.Nazwa, '') = '', '', CONCAT('/', J.Nazwa)) AS Jednostka,
         IFNULL(CONCAT('/', NULLIF(_Name_Of_Unit(J.Nazwa, J.Nazwa1, N.lang_id), '')), '') AS JednostkaStr,
         P.jednostka AS JednostkaIdn,
         T.treenode, T.symbol, T.pkwiu, T.sww, P.uwagi AS Uwagi, N.lang_id, P.CzasOczekiwania, P.min_ord_quant,
         IFNULL(c.DisplayValue, '') AS CzasOczekiwaniaStr, P.infozm AS info, P.info2
  FROM zmpo P
    JOIN zmng N ON N.GUID = P.idnNG
    LEFT JOIN TowrNg T ON T.GUID = P.idntowr
    LEFT JOIN Jednostki J ON J.idn = P.jednostka
    LEFT JOIN v_erp_vat v ON v.ID = P.idnvat
    LEFT JOIN slowniki_pierwotne c ON c.Slownik_GUID = 'CZAS_OCZEK_ZAM' AND c.MasterKey = ''
      AND c.`Value` = CONCAT(CAST(P.CzasOczekiwania AS SIGNED));

-- A complaint with who brought it, and those who answer for it, for their signatures.
CREATE OR REPLACE VIEW v_print_complaints AS
  SELECT C.*, IFNULL((SELECT CONCAT(o.Imiona, ' ', o.Nazwisko) FROM osoby o WHERE o.GUID = C.osoba), '') AS kontrosoba,
         IFNULL(k.nazwa, '') AS kontrnazwa,
         CONCAT_WS(', ', NULLIF(k.ulica, ''), NULLIF(k.NazwaMiasta, '')) AS kontradres,
         _Nth_Responsible(C.GUID, 1) AS Podpis1, _Nth_Responsible(C.GUID, 2) AS Podpis2,
         _Nth_Responsible(C.GUID, 3) AS Podpis3, _Nth_Responsible(C.GUID, 4) AS Podpis4,
         C.kreator AS Wprowadzil
  FROM v_crm_events C LEFT JOIN kontrah k ON k.GUID = C.KontrGUID;
