-- Places of the company: warehouses built up of racks, sections and floors, and kinds of locations.

DELIMITER //

CREATE OR REPLACE PROCEDURE erp_area_nodes_Magazyny_Regaly(p_action varchar(100), p_new_guid varchar(38),
                                                           p_parent_guid varchar(38), p_symbol varchar(100),
                                                           p_name varchar(255), p6 varchar(255), p7 varchar(255),
                                                           p_racks int, p_sections int, p_floors int, p11 varchar(255),
                                                           p12 varchar(255))
BEGIN
  DECLARE v_department char(38) DEFAULT (SELECT Dzial FROM erp_area_nodes WHERE GUID = p_parent_guid AND deleted = 0);
  IF v_department IS NULL THEN
    CALL _Raise('Nie ma już miejsca, w którym miały powstać nowe.');
  END IF;
  CASE p_action
  WHEN 'create.Magazyn' THEN
    CALL _Places_New_Warehouse(p_new_guid, p_parent_guid, v_department, p_symbol, p_name);
  WHEN 'create.Regaly' THEN
    CALL _Places_New_Racks(p_parent_guid, v_department, p_racks, p_sections, p_floors);
  ELSE
    CALL _Raise_Unknown_Action('erp_area_nodes_Magazyny_Regaly', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Places_New_Warehouse(p_new_guid varchar(38), p_parent_guid varchar(38),
                                                  p_department char(38), p_symbol varchar(100), p_name varchar(255))
BEGIN
  IF TRIM(p_symbol) = '' THEN
    CALL _Raise('Magazyn musi mieć symbol.');
  END IF;
  INSERT INTO erp_area_nodes (GUID, ParentGUID, `Type`, Symbol, Nazwa, Dzial)
    VALUES (p_new_guid, p_parent_guid, 'MAG', p_symbol, p_name, p_department);
END //

CREATE OR REPLACE PROCEDURE _Places_New_Racks(p_parent_guid varchar(38), p_department char(38), p_racks int,
                                              p_sections int, p_floors int)
BEGIN
  DECLARE v_last int;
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
           CAST(CONCAT('R', v_last + r.seq) AS CHAR(100)) AS Symbol,
           CAST(CONCAT('Regał ', v_last + r.seq) AS CHAR(255)) AS Nazwa
    FROM seq_1_to_10000 r WHERE r.seq <= p_racks;
  INSERT INTO t_new_places
    SELECT _New_GUID(), t.GUID, 'SEK', CONCAT(t.Symbol, '-S', s.seq), CONCAT(t.Nazwa, ', sekcja ', s.seq)
    FROM t_new_places t JOIN seq_1_to_10000 s WHERE t.`Type` = 'REG' AND s.seq <= p_sections;
  INSERT INTO t_new_places
    SELECT _New_GUID(), t.GUID, 'POL', CONCAT(t.Symbol, '-P', f.seq), CONCAT(t.Nazwa, ', piętro ', f.seq)
    FROM t_new_places t JOIN seq_1_to_10000 f WHERE t.`Type` = 'SEK' AND f.seq <= p_floors;
  INSERT INTO erp_area_nodes (GUID, ParentGUID, `Type`, Symbol, Nazwa, Dzial)
    SELECT GUID, ParentGUID, `Type`, Symbol, Nazwa, p_department FROM t_new_places;
  DROP TEMPORARY TABLE t_new_places;
END //

CREATE OR REPLACE PROCEDURE erp_area_nodes_tools(p_action varchar(100), p2 varchar(255), p3 varchar(255),
                                                 p4 varchar(255),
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
