-- Places of the company: their bonuses month by month, and warehouses built up of racks, sections and floors.

DELIMITER //

-- The bonuses of a year are edited as a table with a column for each month, kept by the session.
CREATE OR REPLACE PROCEDURE erp_area_nodes_ext_tools(p_action varchar(100), p_area_guid varchar(38), p_year varchar(10),
                                                     p4 varchar(255), p5 varchar(255), p6 varchar(255))
BEGIN
  DECLARE v_place text;
  CASE p_action
  WHEN 'area_nodes_ext.select' THEN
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
  WHEN 'area_nodes_ext.add' THEN
    -- Without a place, all that there are.
    INSERT INTO erp_area_nodes_ext (areaGUID, rok, miesiac)
      SELECT GUID, p_year, m.seq FROM erp_area_nodes JOIN seq_1_to_12 m
      WHERE p_area_guid IN ('', GUID)
      ON DUPLICATE KEY UPDATE areaGUID = erp_area_nodes_ext.areaGUID;
  WHEN 'area_nodes_ext.delete' THEN
    DELETE FROM erp_area_nodes_ext WHERE areaGUID = p_area_guid AND rok = p_year;
  WHEN 'area_nodes_ext.update' THEN
    -- A row goes back with all its months: those that somebody else has set meanwhile would be lost.
    SELECT MIN(t.Nazwa) INTO v_place
      FROM erp_area_nodes_extRtoC t JOIN erp_area_nodes_ext e ON e.areaGUID = t.areaGUID AND e.rok = t.rok
      WHERE t.modified = 1 AND e.alocaltime > t.read_at;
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
  ELSE
    CALL _Raise_Unknown_Action('erp_area_nodes_ext_tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE erp_area_nodes_Magazyny_Regaly(p_action varchar(100), p_new_guid varchar(38),
                                                           p_parent_guid varchar(38), p_symbol varchar(100),
                                                           p_name varchar(255), p6 varchar(255), p7 varchar(255),
                                                           p_racks int, p_sections int, p_floors int, p11 varchar(255),
                                                           p12 varchar(255))
BEGIN
  DECLARE v_department char(38) DEFAULT (SELECT Dzial FROM erp_area_nodes WHERE GUID = p_parent_guid AND deleted = 0);
  DECLARE v_last int;
  IF v_department IS NULL THEN
    CALL _Raise('Nie ma już miejsca, w którym miały powstać nowe.');
  END IF;
  CASE p_action
  WHEN 'create.Magazyn' THEN
    IF TRIM(p_symbol) = '' THEN
      CALL _Raise('Magazyn musi mieć symbol.');
    END IF;
    INSERT INTO erp_area_nodes (GUID, ParentGUID, `Type`, Symbol, Nazwa, Dzial)
      VALUES (p_new_guid, p_parent_guid, 'MAG', p_symbol, p_name, v_department);
  WHEN 'create.Regaly' THEN
    IF LEAST(p_racks, p_sections, p_floors) < 0 THEN
      CALL _Raise('Ilości regałów, sekcji i pięter nie mogą być ujemne.');
    END IF;
    IF p_racks * (1 + CAST(p_sections AS DECIMAL(20)) * (1 + p_floors)) > 10000 THEN
      CALL _Raise('Można utworzyć najwyżej 10 000 miejsc naraz.');
    END IF;
    -- Racks are numbered on from those that stand there.
    SELECT IFNULL(MAX(CAST(SUBSTRING(Symbol, 2) AS UNSIGNED)), 0) INTO v_last
      FROM erp_area_nodes WHERE ParentGUID = p_parent_guid AND `Type` = 'REG' AND Symbol REGEXP '^R[0-9]{1,6}$';
    CREATE OR REPLACE TEMPORARY TABLE t_new_places (KEY (`Type`)) AS
      SELECT _New_GUID() AS GUID, p_parent_guid AS ParentGUID, 'REG' AS `Type`,
             CAST(CONCAT('R', v_last + r.seq) AS CHAR(100)) AS Symbol, CAST(CONCAT('Regał ', v_last + r.seq) AS CHAR(255)) AS Nazwa
      FROM seq_1_to_10000 r WHERE r.seq <= p_racks;
    INSERT INTO t_new_places
      SELECT _New_GUID(), t.GUID, 'SEK', CONCAT(t.Symbol, '-S', s.seq), CONCAT(t.Nazwa, ', sekcja ', s.seq)
      FROM t_new_places t JOIN seq_1_to_10000 s WHERE t.`Type` = 'REG' AND s.seq <= p_sections;
    INSERT INTO t_new_places
      SELECT _New_GUID(), t.GUID, 'POL', CONCAT(t.Symbol, '-P', f.seq), CONCAT(t.Nazwa, ', piętro ', f.seq)
      FROM t_new_places t JOIN seq_1_to_10000 f WHERE t.`Type` = 'SEK' AND f.seq <= p_floors;
    INSERT INTO erp_area_nodes (GUID, ParentGUID, `Type`, Symbol, Nazwa, Dzial)
      SELECT GUID, ParentGUID, `Type`, Symbol, Nazwa, v_department FROM t_new_places;
    DROP TEMPORARY TABLE t_new_places;
  ELSE
    CALL _Raise_Unknown_Action('erp_area_nodes_Magazyny_Regaly', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE erp_area_nodes_tools(p_action varchar(100), p2 varchar(255), p3 varchar(255), p4 varchar(255),
                                                 p5 varchar(255), p6 varchar(255))
BEGIN
  IF p_action <> 'select.lokalizacje.podtypy' THEN
    CALL _Raise_Unknown_Action('erp_area_nodes_tools', p_action);
  END IF;
  -- Kinds of contractors' locations, and what people have called them so far.
  SELECT 'Biuro' AS symbol UNION SELECT 'Budowa' UNION SELECT 'Magazyn' UNION SELECT 'Zakład'
  UNION SELECT Symbol FROM erp_area_nodes WHERE `Type` = 'LOC' AND deleted = 0 AND Symbol <> ''
  ORDER BY symbol;
END //

DELIMITER ;
