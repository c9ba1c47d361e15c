-- Lists for the office, the warehouse and the drivers that are about no single invoice.

DELIMITER //

-- An order as a contract.
CREATE OR REPLACE PROCEDURE fr_kelt_zmng(p_scenario varchar(100), p_order_guid varchar(38), p3 varchar(100),
                                         p4 varchar(255),
                                         p5 varchar(5), p6 varchar(255), p7 varchar(255), p8 varchar(255),
                                         p9 varchar(255))
  CASE p_scenario
  WHEN 'STZTMGZM_UMOWY' THEN
    SELECT N.nrzamw, N.datawystaw, N.terminrealizacji, N.kontrnazwa, N.kontradres_linie, N.kontrnip_podzial,
           N.zamawiajacy,
           N.uwagi, N.warunki_dostawy, N.SposobPlatnosci, N.netto_dok, N.vat_dok, N.brutto_dok, N.WalutaStr,
           P.LP, P.towrsymb, P.towrnazwa, P.ilosc, P.Jednostka, P.CenaNetWalzRab, P.wartnet
    FROM v_print_zmng N JOIN v_print_zmpo P ON P.idnNG = N.GUID
    WHERE N.GUID = p_order_guid AND P.opakowanie_zwrotne = 0 ORDER BY P.LP, P.GUID;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_zmng', p_scenario);
  END CASE //

-- What a trip carries. The last customer's goods are loaded first.
CREATE OR REPLACE PROCEDURE fr_kelt_wyjazdy(p_scenario varchar(100), p_trip_guid varchar(38), p3 varchar(255),
                                            p4 varchar(255),
                                            p5 varchar(255))
  CASE p_scenario
  WHEN 'R_KELT_LP1' THEN
    SELECT CONCAT(G.nr, ' · ', G.odbiorca) AS grupa, '' AS opis, G.towrsymb AS symbol, G.towrnazwa AS nazwa, G.ilosc,
           J.Nazwa AS Jednostka, G.waga, 0 AS kwota
    FROM v_print_trip_loaded G LEFT JOIN Jednostki J ON J.idn = G.Jednostka
    WHERE G.wyjazdGUID = p_trip_guid ORDER BY G.numer_na_trasie DESC, G.idn, grupa, G.LP;
  WHEN 'R_KELT_LP1B' THEN -- by goods
    SELECT '' AS grupa, '' AS opis, G.towrsymb AS symbol, G.towrnazwa AS nazwa, SUM(G.ilosc) AS ilosc,
           J.Nazwa AS Jednostka,
           SUM(G.waga) AS waga, 0 AS kwota
    FROM v_print_trip_goods G LEFT JOIN Jednostki J ON J.idn = G.Jednostka
    WHERE G.wyjazdGUID = p_trip_guid GROUP BY G.idntowr, G.towrsymb, G.towrnazwa, J.Nazwa ORDER BY G.towrsymb;
  WHEN 'R_KELT_LP1C' THEN -- by customer and place
    SELECT G.odbiorca AS grupa, '' AS opis, G.towrsymb AS symbol, G.towrnazwa AS nazwa, SUM(G.ilosc) AS ilosc,
           J.Nazwa AS Jednostka, SUM(G.waga) AS waga, 0 AS kwota
    FROM v_print_trip_loaded G LEFT JOIN Jednostki J ON J.idn = G.Jednostka
    WHERE G.wyjazdGUID = p_trip_guid
    GROUP BY G.numer_na_trasie, grupa, G.idntowr, G.towrsymb, G.towrnazwa, J.Nazwa
    ORDER BY G.numer_na_trasie, grupa, G.towrsymb;
  WHEN 'R_KELT_RK1' THEN -- what the driver has to collect, a group for each currency
    SELECT NULLIF(D.waluta, 'PLN') AS grupa, '' AS opis, D.nr AS symbol,
           CONCAT_WS(', ', D.kontrnazwa, NULLIF(D.miasto, ''), NULLIF(LOWER(D.platnosc), '')) AS nazwa,
           NULL AS ilosc, D.waluta AS Jednostka, NULL AS waga, D.kwota
    FROM v_print_trip D WHERE D.wyjazdGUID = p_trip_guid AND D.kwota <> 0 ORDER BY grupa, D.numer_na_trasie, D.idn;
  WHEN 'R_KELT_RK1B' THEN -- by the way in which it is paid
    SELECT CONCAT_WS(', ', D.platnosc, NULLIF(D.waluta, 'PLN')) AS grupa, '' AS opis, D.nr AS symbol,
           D.kontrnazwa AS nazwa, NULL AS ilosc,
           D.waluta AS Jednostka, NULL AS waga, D.kwota
    FROM v_print_trip D WHERE D.wyjazdGUID = p_trip_guid AND D.kwota <> 0 ORDER BY grupa, D.numer_na_trasie, D.idn;
  WHEN 'R_KELT_RK1C' THEN -- by customer
    SELECT NULLIF(D.waluta, 'PLN') AS grupa, '' AS opis, D.kontrsymbol AS symbol,
           CONCAT_WS(', ', D.kontrnazwa, NULLIF(LOWER(D.platnosc), '')) AS nazwa,
           NULL AS ilosc, D.waluta AS Jednostka, NULL AS waga, SUM(D.kwota) AS kwota
    FROM v_print_trip D WHERE D.wyjazdGUID = p_trip_guid AND D.kwota <> 0
    GROUP BY D.waluta, D.numer_na_trasie, D.kontrsymbol, D.kontrnazwa, D.platnosc
    ORDER BY grupa, D.numer_na_trasie, D.kontrsymbol, D.platnosc;
  WHEN 'R_KELT_ZM1' THEN -- the orders that it delivers
    SELECT '' AS grupa, '' AS opis, Z.nrzamw AS symbol, G.kontrnazwa AS nazwa, SUM(G.ilosc) AS ilosc,
           J.Nazwa AS Jednostka,
           SUM(G.waga) AS waga, 0 AS kwota
    FROM v_print_trip_goods G JOIN zmpo L ON G.GUIDzm <> '' AND L.GUID = G.GUIDzm
      JOIN zmng Z ON Z.GUID = L.idnNG LEFT JOIN Jednostki J ON J.idn = G.Jednostka
    WHERE G.wyjazdGUID = p_trip_guid GROUP BY Z.GUID, Z.nrzamw, G.kontrnazwa, J.Nazwa ORDER BY Z.nrzamw;
  WHEN 'R_KELT_ZM1B' THEN -- with their goods
    SELECT Z.nrzamw AS grupa, G.kontrnazwa AS opis, G.towrsymb AS symbol, G.towrnazwa AS nazwa, G.ilosc,
           J.Nazwa AS Jednostka,
           G.waga, 0 AS kwota
    FROM v_print_trip_goods G JOIN zmpo L ON G.GUIDzm <> '' AND L.GUID = G.GUIDzm
      JOIN zmng Z ON Z.GUID = L.idnNG LEFT JOIN Jednostki J ON J.idn = G.Jednostka
    WHERE G.wyjazdGUID = p_trip_guid ORDER BY Z.nrzamw, G.LP;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_wyjazdy', p_scenario);
  END CASE //

-- Where the count of a stock-taking differs from the stock.
CREATE OR REPLACE PROCEDURE C_Dunel_Mag_Inwentaryzacja(p_action varchar(100), p_doc_guid varchar(38), p3 varchar(255),
                                                       p4 varchar(255),
                                                       p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                                       p8 varchar(255))
  CASE p_action
  WHEN 'WWW.Inwent.SELECT.okno.rozbieznosci' THEN
    SELECT N.nrdokmag, N.datawystaw, M.Opis AS Magazyn, P.towrsymb, P.towrnazwa, J.Nazwa AS Jednostka, P.iloscbylo,
           P.iloscjest,
           P.iloscjest - P.iloscbylo AS roznica, P.cenamag, ROUND((P.iloscjest - P.iloscbylo) * P.cenamag, 2) AS wartosc
    FROM opng N JOIN oppo P ON P.idnoper = N.GUID LEFT JOIN Jednostki J ON J.idn = P.Jednostka
      LEFT JOIN Magazyny M ON M.IdnMagazynu = N.zmagazynu
    WHERE N.GUID = p_doc_guid AND P.iloscjest <> P.iloscbylo ORDER BY P.towrsymb, P.LP;
  ELSE
    CALL _Raise_Unknown_Action('C_Dunel_Mag_Inwentaryzacja', p_action);
  END CASE //

-- A declaration of VAT as it was sent: what it is, what it declares, and the sums of the registers behind it.
CREATE OR REPLACE PROCEDURE e_dekl_jpk(p_action varchar(100), p_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                       p5 varchar(255),
                                       p6 varchar(255), p7 varchar(255), p8 varchar(255), p9 varchar(255),
                                       p10 varchar(255),
                                       p11 varchar(255), p12 varchar(255), p13 varchar(255))
  CASE p_action
  WHEN 'PRINT' THEN
    SELECT GUID, typ, rok, miesiac, `status`, data_wyslania, nr_ref, EXTRACTVALUE(tresc, '//NIP') AS NIP,
           EXTRACTVALUE(tresc, '//PelnaNazwa') AS PelnaNazwa
    FROM e_dekl WHERE GUID = p_guid;
  WHEN 'PRINT2' THEN -- the fields P_10 to P_62, as far as they are filled
    SELECT f.pole, IFNULL(n.nazwa, '') AS nazwa, f.wartosc
    FROM (SELECT s.seq, CONCAT('P_', s.seq) AS pole, -- EXTRACTVALUE wants to know its paths beforehand
                 SUBSTRING_INDEX(SUBSTRING(d.tresc, LOCATE(CONCAT('P_', s.seq, '>'), d.tresc) + 5), '<', 1) AS wartosc
          FROM e_dekl d JOIN seq_10_to_62 s
          WHERE d.GUID = p_guid AND LOCATE(CONCAT('P_', s.seq, '>'), d.tresc) > 0) f
      LEFT JOIN (SELECT 37 AS nr, 'Podstawa opodatkowania razem' AS nazwa UNION ALL SELECT 38, 'Podatek należny razem'
                 UNION ALL
                 SELECT 48, 'Podatek naliczony do odliczenia razem' UNION ALL SELECT 51, 'Podatek do wpłaty' UNION ALL
                 SELECT 53, 'Nadwyżka podatku naliczonego nad należnym' UNION ALL SELECT 54, 'Kwota do zwrotu' UNION ALL
                 SELECT 62, 'Kwota do przeniesienia na następny okres') n ON n.nr = f.seq
    WHERE f.wartosc <> '' ORDER BY f.seq;
  WHEN 'PRINT3' THEN
    SELECT EXTRACTVALUE(tresc, '//LiczbaWierszySprzedazy') AS sprzedaz_wierszy,
           EXTRACTVALUE(tresc, '//PodatekNalezny') AS podatek_nalezny,
           EXTRACTVALUE(tresc, '//LiczbaWierszyZakupow') AS zakup_wierszy,
           EXTRACTVALUE(tresc, '//PodatekNaliczony') AS podatek_naliczony
    FROM e_dekl WHERE GUID = p_guid;
  ELSE
    CALL _Raise_Unknown_Action('e_dekl_jpk', p_action);
  END CASE //

DELIMITER ;
