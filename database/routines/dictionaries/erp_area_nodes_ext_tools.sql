-- The bonuses of places are edited year by year, as a table with a column for each month that the session keeps.

DELIMITER //

CREATE OR REPLACE PROCEDURE erp_area_nodes_ext_tools(p_action varchar(100), p_area_guid varchar(38), p_year varchar(10),
                                                     p4 varchar(255), p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'area_nodes_ext.select' THEN
    CALL _Bonuses_Prepare(p_year);
  WHEN 'area_nodes_ext.add' THEN
    -- Without a place, all of the company's own.
    INSERT INTO erp_area_nodes_ext (areaGUID, rok, miesiac)
      SELECT GUID, p_year, m.seq FROM erp_area_nodes JOIN seq_1_to_12 m
      WHERE p_area_guid = GUID OR p_area_guid = '' AND KontrGUID = '' AND deleted = 0
      ON DUPLICATE KEY UPDATE areaGUID = erp_area_nodes_ext.areaGUID;
  WHEN 'area_nodes_ext.delete' THEN
    DELETE FROM erp_area_nodes_ext WHERE areaGUID = p_area_guid AND rok = p_year;
  WHEN 'area_nodes_ext.update' THEN
    CALL _Bonuses_Apply();
  ELSE
    CALL _Raise_Unknown_Action('erp_area_nodes_ext_tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Bonuses_Prepare(p_year varchar(10))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE erp_area_nodes_extRtoC (
    idn int NOT NULL, areaGUID char(38) NOT NULL PRIMARY KEY, Symbol varchar(100) NOT NULL, Nazwa varchar(255) NOT NULL,
    rok int NOT NULL, modified int NOT NULL DEFAULT 0, read_at timestamp(6) NOT NULL,
    msc_proc1 decimal(18,4) NOT NULL DEFAULT 0, msc_proc2 decimal(18,4) NOT NULL DEFAULT 0,
    msc_proc3 decimal(18,4) NOT NULL DEFAULT 0, msc_proc4 decimal(18,4) NOT NULL DEFAULT 0,
    msc_proc5 decimal(18,4) NOT NULL DEFAULT 0, msc_proc6 decimal(18,4) NOT NULL DEFAULT 0,
    msc_proc7 decimal(18,4) NOT NULL DEFAULT 0, msc_proc8 decimal(18,4) NOT NULL DEFAULT 0,
    msc_proc9 decimal(18,4) NOT NULL DEFAULT 0, msc_proc10 decimal(18,4) NOT NULL DEFAULT 0,
    msc_proc11 decimal(18,4) NOT NULL DEFAULT 0, msc_proc12 decimal(18,4) NOT NULL DEFAULT 0)
  SELECT a.idn, a.GUID AS areaGUID, a.Symbol, a.Nazwa, e.rok, 0 AS modified, MAX(e.alocaltime) AS read_at,
         SUM(e.proc_premii * (e.miesiac = 1)) AS msc_proc1, SUM(e.proc_premii * (e.miesiac = 2)) AS msc_proc2,
         SUM(e.proc_premii * (e.miesiac = 3)) AS msc_proc3, SUM(e.proc_premii * (e.miesiac = 4)) AS msc_proc4,
         SUM(e.proc_premii * (e.miesiac = 5)) AS msc_proc5, SUM(e.proc_premii * (e.miesiac = 6)) AS msc_proc6,
         SUM(e.proc_premii * (e.miesiac = 7)) AS msc_proc7, SUM(e.proc_premii * (e.miesiac = 8)) AS msc_proc8,
         SUM(e.proc_premii * (e.miesiac = 9)) AS msc_proc9, SUM(e.proc_premii * (e.miesiac = 10)) AS msc_proc10,
         SUM(e.proc_premii * (e.miesiac = 11)) AS msc_proc11, SUM(e.proc_premii * (e.miesiac = 12)) AS msc_proc12
  FROM erp_area_nodes_ext e JOIN erp_area_nodes a ON a.GUID = e.areaGUID
  WHERE e.rok = p_year
  GROUP BY a.GUID;
END //

-- A row goes back with all its months: those that somebody else has set meanwhile would be lost.
CREATE OR REPLACE PROCEDURE _Bonuses_Apply()
BEGIN
  DECLARE v_place text;
  SELECT MIN(t.Nazwa) INTO v_place
    FROM erp_area_nodes_extRtoC t JOIN erp_area_nodes_ext e ON e.areaGUID = t.areaGUID AND e.rok = t.rok
    WHERE t.modified = 1 AND e.alocaltime > t.read_at FOR UPDATE;
  IF v_place IS NOT NULL THEN
    CALL _Raise(CONCAT('Premie miejsca "', v_place, '" zmienił w tym czasie ktoś inny. Odśwież dane i wprowadź zmiany '
                       'ponownie.'));
  END IF;
  INSERT INTO erp_area_nodes_ext (areaGUID, rok, miesiac, proc_premii)
    SELECT t.areaGUID, t.rok, m.seq,
           ELT(m.seq, msc_proc1, msc_proc2, msc_proc3, msc_proc4, msc_proc5, msc_proc6, msc_proc7, msc_proc8, msc_proc9,
               msc_proc10, msc_proc11, msc_proc12)
    FROM erp_area_nodes_extRtoC t JOIN seq_1_to_12 m WHERE t.modified = 1
    ON DUPLICATE KEY UPDATE proc_premii = VALUES(proc_premii);
  UPDATE erp_area_nodes_extRtoC SET modified = 0, read_at = NOW(6) WHERE modified = 1;
END //

DELIMITER ;
