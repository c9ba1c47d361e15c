-- Which elements were handed over to the paint shop, for the anti-corrosion card. What is ticked lives in the session.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_PokryciaAntykorozyjne(p_step int, p_key varchar(38), p_value int)
  CASE p_step
    WHEN 0 THEN CALL _Coating_Orders();
    WHEN 1 THEN UPDATE t_coating_orders SET checked = p_value WHERE GUID = p_key;
    WHEN 2 THEN
      CALL _Coating_Elements();
      CALL _Coating_Show(FALSE);
    WHEN 3 THEN UPDATE t_coating_elements SET checked = p_value WHERE GUID = p_key;
    WHEN 4 THEN
      CREATE TEMPORARY TABLE IF NOT EXISTS t_coating_elements (
        GUID char(38) PRIMARY KEY, checked int, ilosc decimal(18,6), przekazano decimal(18,6));
      CALL _Coating_Show(TRUE);
    WHEN 5 THEN
      IF p_value < 0 OR p_value > (SELECT ilosc FROM t_coating_elements WHERE GUID = p_key) THEN
        CALL _Raise(CONCAT('Element "', (SELECT Symbol FROM pr_tob WHERE GUID = p_key), '": podaj ilość od 0 do ',
                           (SELECT ROUND(ilosc) FROM t_coating_elements WHERE GUID = p_key), '.'));
      END IF;
      UPDATE t_coating_elements SET przekazano = p_value WHERE GUID = p_key;
    ELSE CALL _Raise_Unknown_Action('pr_PokryciaAntykorozyjne', p_step);
  END CASE //

-- The sub-orders in work that have something to coat.
CREATE OR REPLACE PROCEDURE _Coating_Orders()
BEGIN
  DECLARE v_sees_all boolean DEFAULT _Sees_All_Orders();
  CREATE OR REPLACE TEMPORARY TABLE t_coating_orders (PRIMARY KEY (GUID)) AS
    SELECT C.GUID, 0 AS checked FROM v_crm_sub_orders C
    WHERE C.deleted = 0 AND C.template_osoba = ''
      AND C.`Status` NOT IN (3, 4, 8, 11)
      AND pr_TOP_Coated_Area(C.GUID) > 0
      AND (v_sees_all OR (SELECT 1 FROM v_crm_visible
                          WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1));
  SELECT t.checked, C.GUID AS GUIDPodZlec, _Coating_Department() AS GUIDWydzialu, C.nrwewn AS NrPodzlec,
         C.Temat AS NazwaPodZlec,
         C.Opis AS OpisPodZlec
    FROM t_coating_orders t JOIN crm_commisions C ON C.GUID = t.GUID ORDER BY C.nrwewn;
END //

CREATE OR REPLACE FUNCTION _Coating_Department() RETURNS varchar(38) DETERMINISTIC READS SQL DATA
  RETURN (SELECT MIN(GUID) FROM erp_division_schema WHERE Symbol = _Production_Setting('Wydzial_malowania')) //

-- Begins with what live transfers have brought there.
CREATE OR REPLACE PROCEDURE _Coating_Elements()
  CREATE OR REPLACE TEMPORARY TABLE t_coating_elements (PRIMARY KEY (GUID)) AS
    SELECT e.GUID, 0 AS checked, e.Ilosc_Seria AS ilosc, LEAST(e.Ilosc_Seria, IFNULL(p.ilosc, 0)) AS przekazano
    FROM t_coating_orders o JOIN v_pr_tob e ON e.Case_GUID = o.GUID AND e.Def_Obj = 2 AND e.DoPokrycia_J > 0
      LEFT JOIN (SELECT w.tobGUID, SUM(w.ilosc) AS ilosc FROM v_pr_moved w
                 WHERE w.DivisionGUIDTo = _Coating_Department()
                   AND w.caseguid IN (SELECT GUID FROM t_coating_orders WHERE checked <> 0)
                 GROUP BY w.tobGUID) p ON p.tobGUID = e.GUID
    WHERE o.checked <> 0 //

CREATE OR REPLACE PROCEDURE _Coating_Show(p_ticked boolean)
  SELECT t.checked, e.GUID AS TobGUID, C.GUID AS GUIDPodZlec, _Coating_Department() AS GUIDWydzialu,
         C.nrwewn AS nrPodzlec,
         C.Temat AS NazwaPodzlec, CONCAT_WS(' ', e.Rysunek_Symbol, e.Rysunek_Nazwa) AS RysunekSymbolNazwa,
         e.Symbol AS ElemSymbol,
         t.ilosc AS ElemIlosc, CAST(t.przekazano AS int) AS Przekazano_Na_W3, e.Nazwa AS ElemNazwa,
         ROUND(e.Ilosc_J * t.przekazano, 2) AS masa, ROUND(e.DoPokrycia_J * t.przekazano, 2) AS powierzchnia,
         e.Warstw AS warstw
    FROM t_coating_elements t JOIN v_pr_tob e ON e.GUID = t.GUID JOIN crm_commisions C ON C.GUID = e.Case_GUID
    WHERE NOT p_ticked OR t.checked <> 0 AND t.przekazano > 0
    ORDER BY C.nrwewn, e.Rysunek_Symbol, NATURAL_SORT_KEY(e.Symbol) //

DELIMITER ;
