-- Lists for the office, the warehouse and the drivers that are about no single invoice.

DELIMITER //

-- An order as a contract.
CREATE OR REPLACE PROCEDURE fr_kelt_zmng(p_scenario varchar(100), p_order_guid varchar(38), p3 varchar(100), p4 varchar(255),
                                         p5 varchar(5), p6 varchar(255), p7 varchar(255), p8 varchar(255), p9 varchar(255))
  CASE p_scenario
  WHEN 'STZTMGZM_UMOWY' THEN
    SELECT N.nrzamw, N.datawystaw, N.terminrealizacji, N.kontrnazwa, N.kontradres_linie, N.kontrnip_podzial, N.zamawiajacy,
           N.uwagi, N.warunki_dostawy, N.SposobPlatnosci, N.netto_dok, N.vat_dok, N.brutto_dok, N.WalutaStr,
           P.LP, P.towrsymb, P.towrnazwa, P.ilosc, P.Jednostka, P.CenaNetWalzRab, P.wartnet
    FROM v_print_zmng N JOIN v_print_zmpo P ON P.idnNG = N.GUID
    WHERE N.GUID = p_order_guid AND P.opakowanie_zwrotne = 0 ORDER BY P.LP, P.GUID;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_zmng', p_scenario);
  END CASE //

-- What a trip carries. The last customer's goods are loaded first.
CREATE OR REPLACE PROCEDURE fr_kelt_wyjazdy(p_scenario varchar(100), p_trip_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                            p5 varchar(255))
  CASE p_scenario
  WHEN 'R_KELT_LP1' THEN
    SELECT D.nr AS grupa, CONCAT_WS(', ', D.kontrnazwa, NULLIF(D.miasto, '')) AS opis, P.towrsymb AS symbol, P.towrnazwa AS nazwa,
           P.ilosc, J.Nazwa AS Jednostka, P.waga, 0 AS kwota
    FROM v_print_trip D JOIN oppo P ON P.idnoper = D.GUID LEFT JOIN Jednostki J ON J.idn = P.Jednostka
    WHERE D.wyjazdGUID = p_trip_guid AND P.usluga <> 1 ORDER BY D.numer_na_trasie DESC, D.idn, P.LP;
  WHEN 'R_KELT_LP1B' THEN -- by goods
    SELECT '' AS grupa, '' AS opis, P.towrsymb AS symbol, P.towrnazwa AS nazwa, SUM(P.ilosc) AS ilosc, J.Nazwa AS Jednostka,
           SUM(P.waga) AS waga, 0 AS kwota
    FROM v_print_trip D JOIN oppo P ON P.idnoper = D.GUID LEFT JOIN Jednostki J ON J.idn = P.Jednostka
    WHERE D.wyjazdGUID = p_trip_guid AND P.usluga <> 1 GROUP BY P.idntowr, P.towrsymb, P.towrnazwa, J.Nazwa ORDER BY P.towrsymb;
  WHEN 'R_KELT_LP1C' THEN -- by customer
    SELECT D.kontrnazwa AS grupa, D.miasto AS opis, P.towrsymb AS symbol, P.towrnazwa AS nazwa, SUM(P.ilosc) AS ilosc,
           J.Nazwa AS Jednostka, SUM(P.waga) AS waga, 0 AS kwota
    FROM v_print_trip D JOIN oppo P ON P.idnoper = D.GUID LEFT JOIN Jednostki J ON J.idn = P.Jednostka
    WHERE D.wyjazdGUID = p_trip_guid AND P.usluga <> 1
    GROUP BY D.numer_na_trasie, D.kontrnazwa, D.miasto, P.idntowr, P.towrsymb, P.towrnazwa, J.Nazwa
    ORDER BY D.numer_na_trasie, D.kontrnazwa, P.towrsymb;
  WHEN 'R_KELT_RK1' THEN -- what the driver has to collect
    SELECT '' AS grupa, '' AS opis, D.nr AS symbol, CONCAT_WS(', ', D.kontrnazwa, NULLIF(D.miasto, '')) AS nazwa, NULL AS ilosc,
           '' AS Jednostka, NULL AS waga, D.kwota
    FROM v_print_trip D WHERE D.wyjazdGUID = p_trip_guid AND D.kwota <> 0 ORDER BY D.numer_na_trasie, D.idn;
  WHEN 'R_KELT_RK1B' THEN -- by the way in which it is paid
    SELECT D.platnosc AS grupa, '' AS opis, D.nr AS symbol, D.kontrnazwa AS nazwa, NULL AS ilosc, '' AS Jednostka, NULL AS waga, D.kwota
    FROM v_print_trip D WHERE D.wyjazdGUID = p_trip_guid AND D.kwota <> 0 ORDER BY D.platnosc, D.numer_na_trasie, D.idn;
  WHEN 'R_KELT_RK1C' THEN -- by customer
    SELECT '' AS grupa, '' AS opis, D.kontrsymbol AS symbol, D.kontrnazwa AS nazwa, NULL AS ilosc, '' AS Jednostka, NULL AS waga,
           SUM(D.kwota) AS kwota
    FROM v_print_trip D WHERE D.wyjazdGUID = p_trip_guid AND D.kwota <> 0
    GROUP BY D.numer_na_trasie, D.kontrsymbol, D.kontrnazwa ORDER BY D.numer_na_trasie, D.kontrsymbol;
  WHEN 'R_KELT_ZM1' THEN -- the orders that it delivers
    SELECT '' AS grupa, '' AS opis, Z.nrzamw AS symbol, D.kontrnazwa AS nazwa, SUM(P.ilosc) AS ilosc, J.Nazwa AS Jednostka,
           SUM(P.waga) AS waga, 0 AS kwota
    FROM v_print_trip D JOIN oppo P ON P.idnoper = D.GUID AND P.GUIDzm <> '' JOIN zmpo L ON L.GUID = P.GUIDzm
      JOIN zmng Z ON Z.GUID = L.idnNG LEFT JOIN Jednostki J ON J.idn = P.Jednostka
    WHERE D.wyjazdGUID = p_trip_guid GROUP BY Z.GUID, Z.nrzamw, D.kontrnazwa, J.Nazwa ORDER BY Z.nrzamw;
  WHEN 'R_KELT_ZM1B' THEN -- with their goods
    SELECT Z.nrzamw AS grupa, D.kontrnazwa AS opis, P.towrsymb AS symbol, P.towrnazwa AS nazwa, P.ilosc, J.Nazwa AS Jednostka,
           P.waga, 0 AS kwota
    FROM v_print_trip D JOIN oppo P ON P.idnoper = D.GUID AND P.GUIDzm <> '' JOIN zmpo L ON L.GUID = P.GUIDzm
      JOIN zmng Z ON Z.GUID = L.idnNG LEFT JOIN Jednostki J ON J.idn = P.Jednostka
    WHERE D.wyjazdGUID = p_trip_guid ORDER BY Z.nrzamw, P.LP;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_wyjazdy', p_scenario);
  END CASE //

-- Where the count of a stock-taking differs from the stock.
CREATE OR REPLACE PROCEDURE C_Dunel_Mag_Inwentaryzacja(p_action varchar(100), p_doc_guid varchar(38), p3 varchar(255), p4 varchar(255),
                                                       p5 varchar(255), p6 varchar(255), p7 varchar(255), p8 varchar(255))
  CASE p_action
  WHEN 'WWW.Inwent.SELECT.okno.rozbieznosci' THEN
    SELECT N.nrdokmag, N.datawystaw, M.Opis AS Magazyn, P.towrsymb, P.towrnazwa, J.Nazwa AS Jednostka, P.iloscbylo, P.iloscjest,
           P.iloscjest - P.iloscbylo AS roznica, P.cenamag, ROUND((P.iloscjest - P.iloscbylo) * P.cenamag, 2) AS wartosc
    FROM opng N JOIN oppo P ON P.idnoper = N.GUID LEFT JOIN Jednostki J ON J.idn = P.Jednostka
      LEFT JOIN Magazyny M ON M.IdnMagazynu = N.zmagazynu
    WHERE N.GUID = p_doc_guid AND P.iloscjest <> P.iloscbylo ORDER BY P.towrsymb, P.LP;
  ELSE
    CALL _Raise_Unknown_Action('C_Dunel_Mag_Inwentaryzacja', p_action);
  END CASE //

DELIMITER ;
