-- Printouts made from many orders at once. The oldest of them names its action in p_mode.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_ZM(p_mode varchar(20), p_action varchar(100), p3 varchar(255), p4 varchar(100),
                                       p5 text, p6 varchar(255), p7 varchar(255))
  CASE IF(p_action = '', p_mode, p_action)
  WHEN 'PaskiOld' THEN -- p4 the day, p5 categories, p6 one order, p7 'All': also what has been printed
    SELECT * FROM v_production_lines
    WHERE TerminRealizacji >= DATE(p4) AND TerminRealizacji < DATE(p4) + INTERVAL 1 DAY
      AND FIND_IN_SET(Kat5, REPLACE(p5, ' ', '')) AND p6 IN ('', idnNG) AND (status <> 32 OR p7 = 'All')
    ORDER BY Kat5, TowrSymb, nrzamw;
  WHEN 'ZL_PASKI' THEN
    SELECT L.* FROM v_production_lines L
      JOIN t_prn_zmng orders ON orders.GUID = L.idnNG AND orders.Checked
      JOIN t_prn_zlec_katcols categories ON categories.klucz = L.Kat5 AND categories.Checked
    ORDER BY L.Kat5, L.TowrSymb, L.nrzamw;
  WHEN 'ZM_KARTY_ZALADUNKOWE' THEN -- p4 the plan
    SELECT N.terminrealizacji, P.domagazynu, M.Opis AS Magazyn, P.towrsymb, P.towrnazwa, SUM(P.ilosc) AS ilosc,
           SUM(P.Drugi_Rzut) AS Drugi_Rzut, J.Nazwa AS JednostkaStr
    FROM planprodng N
      JOIN planprodpo P ON P.idnNG = N.GUID
      LEFT JOIN Magazyny M ON M.IdnMagazynu = P.domagazynu
      LEFT JOIN Jednostki J ON J.idn = P.jednostka
    WHERE N.GUID = p4
    GROUP BY P.domagazynu, P.towrsymb, P.idnTowr, P.jednostka;
  WHEN 'ZM_ALL_NG_DEFAULT' THEN -- p3 the order
    SELECT * FROM v_print_zmng WHERE GUID = p3;
  WHEN 'ZM_ALL_PO_DEFAULT' THEN -- p3 the order, p5 its tranche
    SELECT * FROM v_print_zmpo
    WHERE idnNG = p3 AND opakowanie_zwrotne = 0 AND transza_zamow = IF(p5 = '', transza_zamow, p5)
    ORDER BY LP, GUID;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_ZM', IF(p_action = '', p_mode, p_action));
  END CASE //

DELIMITER ;
