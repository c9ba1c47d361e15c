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
    WHERE L.status <> 32 -- printed already
    ORDER BY L.Kat5, L.TowrSymb, L.nrzamw;
  WHEN 'ZM_KARTY_ZALADUNKOWE' THEN -- p4 the plan, or one of the warehouses that the session has chosen of a plan
    IF p4 REGEXP '^[0-9]+$' THEN
      SELECT L.* FROM v_print_loading L JOIN t_prn_plan_mag M ON M.plan = L.idnNG AND M.idnmagazynu = L.domagazynu
        JOIN t_prn_plan W ON W.wyroznik_zlecenia = L.wyroznik_zlecenia AND W.Checked
        JOIN t_prn_zlec_katcols C ON C.klucz = L.kat5 AND C.Checked
      WHERE L.domagazynu = p4 ORDER BY L.towrsymb;
    ELSE
      SELECT * FROM v_print_loading WHERE idnNG = p4 ORDER BY domagazynu, towrsymb;
    END IF;
  WHEN 'ZM_ALL_NG_DEFAULT' THEN -- p3 the order
    SELECT * FROM v_print_zmng WHERE GUID = p3;
  WHEN 'ZM_ALL_PO_DEFAULT' THEN -- p3 the order, p5 its tranche
    SELECT * FROM v_print_zmpo
    WHERE idnNG = p3 AND opakowanie_zwrotne = 0 AND transza_zamow = IF(p5 = '', transza_zamow, p5)
    ORDER BY LP, GUID;
  WHEN 'ZL_MATRYCA' THEN -- goods, and who ordered how much, in the categories that were chosen
    CALL _Orders_Matrix('', '');
  WHEN 'ZL_MATRYCASPEC' THEN -- p5 one category
    CALL _Orders_Matrix(p5, '');
  WHEN 'ZL_MATRYCASPECAKWIZYTOR' THEN -- p5 one sales agent
    CALL _Orders_Matrix('', p5);
  WHEN 'ZM_KROJCZY' THEN -- what is to be cut, day by day
    SELECT L.terminrealizacji, L.kategoria, L.towrsymb, L.towrnazwa, SUM(L.ilosc) AS ilosc, L.Jednostka, '' AS komentarz
    FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
      JOIN t_prn_zlec_katcols C ON C.klucz = L.kat5 AND C.Checked WHERE o.Checked
    GROUP BY L.terminrealizacji, L.kategoria, L.idntowr, L.towrnazwa, L.Jednostka
    ORDER BY L.terminrealizacji, L.kategoria, L.towrsymb;
  WHEN 'ZM_KROJCZY2' THEN -- the same for each order, with what was remarked
    SELECT L.terminrealizacji, L.nrzamw AS kategoria, L.towrsymb, L.towrnazwa, L.ilosc, L.Jednostka, L.komentarz
    FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
      JOIN t_prn_zlec_katcols C ON C.klucz = L.kat5 AND C.Checked WHERE o.Checked
    ORDER BY L.terminrealizacji, L.nrzamw, L.Lp;
  WHEN 'ZM_PAKOWACZ' THEN -- customer by customer, as the van passes them
    SELECT L.kontrnazwa AS grupa, CONCAT_WS(' · ', NULLIF(L.miasto, ''), L.nrzamw) AS opis, L.towrsymb, L.towrnazwa,
           SUM(L.ilosc) AS ilosc, L.Jednostka,
           SUM(L.opakowan) AS opakowan, SUM(L.waga) AS waga
    FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
      JOIN t_prn_zlec_katcols C ON C.klucz = L.kat5 AND C.Checked WHERE o.Checked
    GROUP BY L.numer_na_trasie, L.kontrnazwa, L.miasto, L.nrzamw, L.idntowr, L.towrnazwa, L.Jednostka
    ORDER BY L.numer_na_trasie, L.kontrnazwa, L.nrzamw, L.towrsymb;
  WHEN 'ZM_PAKOWACZ2' THEN -- p5 one goods item, or all: the orders that it goes into
    SELECT CONCAT(L.towrsymb, ' ', L.towrnazwa) AS grupa, '' AS opis, L.nrzamw AS towrsymb, L.kontrnazwa AS towrnazwa,
           L.ilosc, L.Jednostka,
           L.opakowan, L.waga
    FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
    WHERE o.Checked AND p5 IN ('', L.idntowr) ORDER BY L.towrsymb, L.towrnazwa, L.nrzamw;
  WHEN 'ZM_PAKOWACZ3' THEN -- by goods: who gets them
    SELECT CONCAT(L.towrsymb, ' ', L.towrnazwa) AS grupa, '' AS opis, L.kontrsymbol AS towrsymb,
           L.kontrnazwa AS towrnazwa,
           SUM(L.ilosc) AS ilosc, L.Jednostka, SUM(L.opakowan) AS opakowan, SUM(L.waga) AS waga
    FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
      JOIN t_prn_zlec_katcols C ON C.klucz = L.kat5 AND C.Checked WHERE o.Checked
    GROUP BY L.idntowr, L.towrsymb, L.towrnazwa, L.kontrsymbol, L.kontrnazwa, L.Jednostka
    ORDER BY L.towrsymb, L.towrnazwa, L.kontrsymbol;
  WHEN 'ZM_PAKOWACZ4' THEN -- the chosen goods by their category
    SELECT L.kategoria AS grupa, '' AS opis, L.towrsymb, L.towrnazwa, SUM(L.ilosc) AS ilosc, L.Jednostka,
           SUM(L.opakowan) AS opakowan, SUM(L.waga) AS waga
    FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
      JOIN t_prn_towr g ON g.GUID = L.idntowr AND g.Checked
    WHERE o.Checked GROUP BY L.kategoria, L.idntowr, L.towrsymb, L.towrnazwa, L.Jednostka
    ORDER BY L.kategoria, L.towrsymb;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_ZM', IF(p_action = '', p_mode, p_action));
  END CASE //

-- A line for each goods item, with the customers beside each other.
CREATE OR REPLACE PROCEDURE _Orders_Matrix(p_category varchar(20), p_agent varchar(38))
  SELECT m.kategoria, m.towrsymb, m.towrnazwa, m.Jednostka, SUM(m.ilosc) AS ilosc,
         GROUP_CONCAT(m.kontrsymbol, ': ', REPLACE(TRIM(TRAILING '.' FROM TRIM(TRAILING '0' FROM m.ilosc)), '.', ',')
                      ORDER BY m.numer_na_trasie, m.kontrsymbol SEPARATOR ' · ') AS odbiorcy
  FROM (SELECT L.kategoria, L.idntowr, L.towrsymb, L.towrnazwa, L.Jednostka, L.kontrsymbol, L.numer_na_trasie,
               SUM(L.ilosc) AS ilosc
        FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID
          JOIN t_prn_zlec_katcols c ON c.klucz = L.kat5 AND c.Checked
        WHERE o.Checked AND p_category IN ('', L.kat5) AND p_agent IN ('', L.akwizytorGUID)
        GROUP BY L.kategoria, L.idntowr, L.towrsymb, L.towrnazwa, L.Jednostka, L.kontrsymbol, L.numer_na_trasie) m
  GROUP BY m.kategoria, m.idntowr, m.towrsymb, m.towrnazwa, m.Jednostka ORDER BY m.kategoria, m.towrsymb //

DELIMITER ;
