-- After: planning
-- What is listed for goods: "today" is what documents charge. Functions are asked for promotions and for classes, not for
-- each of some 100,000 prices.
CREATE OR REPLACE VIEW v_listed_prices AS
  SELECT C.idn, C.idntowr, C.goods_bytes, C.klasa, C.waluta, C.czyzakup, C.cena,
         IF(C.Cena_promocyjna = 0, C.cena,
            _Listed_Price(C.cena, C.Cena_promocyjna, C.waznoscod, C.waznoscdo, CURRENT_DATE)) AS today,
         C.czyzakup = 0 AND C.klasa IN (SELECT idn FROM klasycen WHERE _Class_Is_Gross(idn)) AS is_gross,
         IFNULL(V.`value`, 0) AS vat
  FROM cennik C JOIN TowrNg T ON T.GUID = C.idntowr LEFT JOIN v_erp_vat V ON V.ID = T.vat;

CREATE OR REPLACE VIEW v_prices AS
  SELECT P.*, P.today / IF(P.is_gross, 1 + P.vat, 1) AS net, P.today * IF(P.is_gross, 1, 1 + P.vat) AS gross
    FROM v_listed_prices P;

-- What one piece of an offer costs: net, at home, less the offer's own discount.
CREATE OR REPLACE VIEW v_offered_prices AS
  SELECT O.idn, ROUND(O.cena * (100 - O.rabat) * R.kurs / IF(O.cenazaile > 0, O.cenazaile, 1) / 100
                      / IF(O.czy_ceny_brt, 1 + IFNULL(V.`value`, 0), 1), 4) AS net
  FROM oferty O
    LEFT JOIN TowrNg T ON T.GUID = O.idntowr
    LEFT JOIN v_erp_vat V ON V.ID = T.vat
    LEFT JOIN kursy_calc R ON R.idnwaluty1 = O.waluta AND R.idnwaluty2 = 0 AND R.Idn_tab_kurs = 0;

-- What a label says about goods, once for each price class: ask for one class.
CREATE OR REPLACE VIEW v_goods_label AS
  SELECT T.GUID, T.idn, T.ugrpGUID, KC.idn AS klasa, T.symbol, T.symbol AS towrsymbol, T.Nazwa AS nazwa,
         T.Nazwa AS towrnazwa, T.Kod_kreskowy AS kod_kreskowy,
         T.Kod_kreskowy REGEXP '^([0-9]{8}|[0-9]{12,13})$' AS ean, T.waga, SUBSTRING_INDEX(T.sklad, '|', -1) AS sklad,
         T.jednostka, J.Nazwa AS JednostkaStr, T.jednostka_pom, JP.Nazwa AS JednostkaPomStr, T.przelicznik_l,
         T.przelicznik_m, C.today AS cena_cennik, IF(C.is_gross, 'brutto', 'netto') AS rodzaj_ceny,
         ROUND(C.today / NULLIF(m.kg, 0), 2) AS cena_waga, ROUND(C.today / NULLIF(m.kg, 0), 2) AS cena_jednostkipom
  FROM TowrNg T
    JOIN v_towr_kg m ON m.GUID = T.GUID
    JOIN klasycen KC
    LEFT JOIN v_prices C ON C.idntowr = T.GUID AND C.czyzakup = 0 AND C.klasa = KC.idn AND C.waluta = 0
    LEFT JOIN Jednostki J ON J.idn = T.jednostka
    LEFT JOIN Jednostki JP ON JP.idn = T.jednostka_pom;

-- Fixed assets with their place, kind, keeper and the last rate of depreciation.
CREATE OR REPLACE VIEW v_fixed_assets AS
  SELECT ST.idn, ST.GUID, ST.ugrpGUID, ST.symbol, ST.Nazwa, ST.sww, ST.opis, ST.Kod_kreskowy AS kod_kreskowy,
         CONCAT(LEFT(ST.opis, 40), IF(CHAR_LENGTH(ST.opis) > 40, '...', '')) AS trajler, ST.data_zalozenia,
         ST.analitykaFK, ST.uzytkownikNazwa, ST.st_lp, ST.st_lp_miejsce, ST.st_opis_miejsca, ST.st_klasyfikacja,
         ST.st_grupa, ST.st_sprzedany, ST.st_ilosc, ST.st_cena, ST.st_numer_faktury AS faktura_nr, ST.st_datanabycia,
         ST.st_datawdrozenia, ST.st_datazamortyzowania, ST.st_datalikwidacji, ST.st_jednorazowe, ST.st_metody_amor,
         ST.st_wartpocz, ST.st_wartosc, ST.st_wartumozenia, ST.st_wartosc - ST.st_wartumozenia AS st_pozost_fin,
         ST.st_wartosc_podatk - ST.st_wartumozenia_podatk AS st_pozost_podatk, IFNULL(ST.st_wzordekr, '') AS wzor_dekr,
         R.symbol AS rodzaj_symbol, R.nazwa AS rodzaj, M.nazwa AS miejsce, S.nazwa AS status_srodka,
         IFNULL(S.naliczac_amort, 0) AS amortyzowany, CONCAT(OS.Nazwisko, ' ', OS.Imiona) AS osobaName,
         K.nazwa AS dostawca_nazwa, CONCAT_WS(', ', NULLIF(K.ulica, ''), NULLIF(K.NazwaMiasta, '')) AS dostawca_adres,
         TA.nazwa AS nazwa_stawki,
         (SELECT procent FROM tabodsetki WHERE tabelaGUID = TA.GUID ORDER BY data DESC LIMIT 1) AS stawka
  FROM TowrNg ST
    LEFT JOIN kontrah K ON K.GUID = ST.uzytkownikGUID
    LEFT JOIN st_miejsca M ON M.idn = ST.st_miejsce
    LEFT JOIN st_rodzaje R ON R.idn = ST.st_rodzaj
    LEFT JOIN st_status S ON S.idn = ST.st_sprzedany
    LEFT JOIN tabeleodsetek TA ON TA.idn = ST.st_TabelaAmortF
    LEFT JOIN osoby OS ON OS.GUID = ST.osobaGUID
  WHERE ST.usluga = 5;

-- The current positions of production orders that are to be made, each with what its strip and its list say.
CREATE OR REPLACE VIEW v_production_lines AS
  SELECT P.GUID, P.idnNG, P.status, P.towrsymb AS TowrSymb, P.towrnazwa AS TowrNazwa, P.ilosc, J.Nazwa AS JednostkaStr,
         CASE WHEN IFNULL(R.jednostka_prod_przelicznik, 0) = 0 THEN P.ilosc
              WHEN R.jednostka_prod_calcInteger THEN CEILING(P.ilosc / R.jednostka_prod_przelicznik)
              ELSE P.ilosc / R.jednostka_prod_przelicznik END AS Ilosc_Prod,
         IF(IFNULL(R.jednostka_prod, 0) = 0, J.Nazwa, JP.Nazwa) AS Jednostka_ProdStr, P.komentarz AS Komentarz,
         P.uwagi AS Uwagi, P.wydzial, P.idnfazy, P.MagTyp, P.kat5 AS Kat5,
         (SELECT MAX(valuex) FROM katcols WHERE typ = 1 AND colnr = 1 AND klucz = P.kat5) AS Grupa_towaru,
         W.Nazwa AS Wydzial_Nazwa, N.nrzamw, N.kontrsymbol, N.terminrealizacji AS TerminRealizacji, N.datawystaw,
         N.datawystaw AS datapozycji, DATE(IFNULL(P.terminrealizacji, N.terminrealizacji)) AS termin_pozycji,
         N.idnuser, N.transza_zamow,
         (SELECT MAX(DisplayValue) FROM slowniki_pierwotne
          WHERE Slownik_GUID = 'ZM_TRANSZE' AND `Value` = CONCAT(N.transza_zamow)) AS TranszaStr,
         (SELECT MAX(CONCAT(Imie1, ' ', Nazwisko)) FROM osoby WHERE idnuser = N.idnuser AND idnuser <> '') AS user_name
  FROM zmng N
    JOIN zmpo P ON P.idnNG = N.GUID AND P.wersja = N.wersja AND P.MagTyp = 0
      AND N.rodzaj <> 28 -- what is ordered from suppliers, nobody makes
    LEFT JOIN rcpo R ON R.idn = (SELECT MIN(idn) FROM rcpo WHERE idnNG = P.RecepturaGUID AND IdnTowr = P.idntowr)
    LEFT JOIN Jednostki J ON J.idn = P.jednostka
    LEFT JOIN Jednostki JP ON JP.idn = R.jednostka_prod
    LEFT JOIN wydzialy_produkcyjne W ON W.Idn = P.wydzial + 1
  WHERE N.deleted = 0 AND N.`status` <> 4;

-- Remarks on numbered pieces that nobody has dealt with, with whoever holds the piece.
CREATE OR REPLACE VIEW v_instance_remarks AS
  SELECT U.idn, U.guid_instancji, U.Msg, T.Nazwa AS towrnazwa, K.Symbol AS kont_symbol, K.extraA, O.Imiona, O.Nazwisko,
         I.opis AS nazwa_egzemplarza, I.kod_kreskowy, T.symboludost AS SymbolUDostawcy,
         T.SymbolProducenta AS SymbolUProducenta, O.nazwa_dzialu, O.info1, O.info2
  FROM erp_instancje_uwagi U
    JOIN towrng_instancje I ON I.GUID = U.guid_instancji
    JOIN TowrNg T ON T.GUID = I.idntowr
    LEFT JOIN osoby O ON O.GUID = I.osobaGUID_przypisana
    LEFT JOIN kontrah K ON K.GUID = O.kontrGUID
  WHERE U.zamknieta = 0;

-- What goods can be scanned or typed by. The card's own code counts for most, then the supplier's and that of the bulk
-- package.
CREATE OR REPLACE VIEW v_goods_codes AS
  SELECT Kod_kreskowy AS code, GUID AS idntowr, 1 AS place FROM TowrNg WHERE Kod_kreskowy <> '' AND deleted = 0
  UNION ALL SELECT kod_kreskowy1, GUID, 2 FROM TowrNg WHERE kod_kreskowy1 <> '' AND deleted = 0
  UNION ALL SELECT Kod_kreskowy2, GUID, 3 FROM TowrNg WHERE Kod_kreskowy2 <> '' AND deleted = 0;
