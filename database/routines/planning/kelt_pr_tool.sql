DELIMITER //

-- Equal positions of a production order become one: the same goods, direction, warehouse and recipe. Those that
-- documents have begun to realise stay as they are, and so does the stock that they order or reserve.
CREATE OR REPLACE PROCEDURE _Order_Merge_Positions(p_order varchar(38))
BEGIN
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_merged (PRIMARY KEY (idn)) AS
    SELECT P.idn, MIN(P.idn) OVER same AS first_one, SUM(P.ilosc) OVER same AS ilosc, SUM(P.waga) OVER same AS waga,
           SUM(P.wartnet) OVER same AS wartnet, SUM(P.WartnetWal) OVER same AS WartnetWal,
           SUM(P.wartvat) OVER same AS wartvat,
           SUM(P.wartbrt) OVER same AS wartbrt, SUM(P.wartbrtWal) OVER same AS wartbrtWal
    FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja
    WHERE P.idnNG = p_order AND P.idntowr <> '' AND P.TobGUID = '' AND P.zrealizowano = 0
      AND NOT EXISTS (SELECT 1 FROM oppo O WHERE O.GUIDzm = P.GUID)
    WINDOW same AS (PARTITION BY P.idntowr, P.MagTyp, P.idnmagazyn, P.reserve, P.RecepturaGUID, P.idnvat, P.cenanet,
                    P.rabat);
  UPDATE zmpo P JOIN t_merged M ON M.idn = P.idn AND M.idn = M.first_one
  SET P.ilosc = M.ilosc, P.Ilosc_Pierwotna = M.ilosc, P.waga = M.waga, P.wartnet = M.wartnet,
      P.WartnetWal = M.WartnetWal,
      P.wartvat = M.wartvat, P.wartbrt = M.wartbrt, P.wartbrtWal = M.wartbrtWal;
  UPDATE t_merged M JOIN zmpo P ON P.idn = M.idn AND M.idn <> M.first_one JOIN zmpo F ON F.idn = M.first_one
    JOIN planprodpo W ON W.GuidZleceniaPo = P.GUID
  SET W.GuidZleceniaPo = F.GUID;
  DELETE P FROM zmpo P JOIN t_merged M ON M.idn = P.idn AND M.idn <> M.first_one;
  DROP TEMPORARY TABLE t_merged;
  CALL _Groups_Keep('zmpo', p_order);
  CALL _Order_Count_Positions(p_order);
END //

CREATE OR REPLACE PROCEDURE kelt_pr_tool(p_action varchar(100), p_order_guid varchar(38), p3 varchar(255),
                                         p4 varchar(255),
                                         p5 varchar(255), p6 varchar(255))
  CASE p_action
    WHEN 'AGG_ZLEC' THEN CALL _Order_Merge_Positions(p_order_guid);
    ELSE CALL _Raise_Unknown_Action('kelt_pr_tool', p_action);
  END CASE //

DELIMITER ;
