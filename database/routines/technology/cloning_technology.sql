-- Cloning operations to the objects of the same symbols in another sub-order or drawing. The wizard's choices belong to
-- the connection and begin anew at step 0: ticked drawings and elements stand in clone_wizard_top, the rest in the
-- variables @clone_top.*.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_Clone_TOP_Wizard(p_step int, p_order_guid varchar(38), p_object varchar(38), p_flag int,
                                                p_scope int)
  CASE
  WHEN p_step = 0 THEN
    CREATE OR REPLACE TEMPORARY TABLE clone_wizard_top (GUID char(38) PRIMARY KEY);
    SET @clone_top.one_drawing = p_flag, @clone_top.target = '', @clone_top.drawing = '';
    CALL _Clone_TOP_Drawings(p_order_guid);
  WHEN p_step IN (1, 3) THEN
    DELETE FROM clone_wizard_top WHERE GUID = p_object OR (p_step = 1 AND @clone_top.one_drawing);
    INSERT INTO clone_wizard_top SELECT p_object FROM DUAL WHERE p_flag <> 0;
  WHEN p_step = 2 THEN
    SELECT e.GUID AS Element_GUID, r.Symbol AS Rysunek_Symbol, r.Nazwa AS Rysunek_Nazwa, e.Symbol AS Element_symbol,
           e.Nazwa AS Element_nazwa, CONCAT_WS(' ', r.Symbol, r.Nazwa) AS GridGrupa, ticked.GUID IS NOT NULL AS checked,
           e.Img_Idx
    FROM clone_wizard_top w JOIN pr_tob r ON r.GUID = w.GUID AND r.Def_Obj = 1
      JOIN pr_tob e ON e.Rysunek_GUID = r.GUID AND e.Def_Obj = 2
      LEFT JOIN clone_wizard_top ticked ON ticked.GUID = e.GUID
    ORDER BY r.Symbol, e.Symbol;
  WHEN p_step = 4 THEN
    SET @clone_top.target = p_order_guid, @clone_top.drawing = '';
    CALL _Clone_TOP_Drawings(p_order_guid);
  WHEN p_step = 5 THEN
    SET @clone_top.drawing = p_object;
  WHEN p_step = 6 THEN
    CALL _Clone_TOP_Run();
  WHEN p_step = 7 THEN
    UPDATE t_clone_pairs p JOIN pr_tob t ON t.GUID = p.target SET t.Status_Top = 3
      WHERE p_scope = 0 OR (p_scope = 2 AND t.Def_Obj IN (2, -3)) OR (p_scope = 3 AND t.Def_Obj IN (3, -2));
  ELSE
    CALL _Raise_Unknown_Action('pr_Clone_TOP_Wizard', p_step);
  END CASE //

CREATE OR REPLACE PROCEDURE _Clone_TOP_Drawings(p_case_guid varchar(38))
  SELECT GUID AS Rysunek_GUID, Symbol AS Rysunek_Symbol, Nazwa AS Rysunek_Nazwa, 0 AS checked, Img_Idx
  FROM pr_tob WHERE Case_GUID = p_case_guid AND Def_Obj = 1 ORDER BY Symbol //

-- Fills t_clone_pairs. A detail's operations are those of its series, if it is in one, on either side; sub-assemblies
-- are matched by their elements. A source without operations takes none away.
CREATE OR REPLACE PROCEDURE _Clone_TOP_Match()
BEGIN
  CALL _Clone_New_Pairs();
  INSERT INTO t_clone_pairs (source, target)
    WITH drawings AS (
      SELECT s.GUID AS source, t.GUID AS target
      FROM clone_wizard_top w JOIN pr_tob s ON s.GUID = w.GUID AND s.Def_Obj = 1
        JOIN pr_tob t ON t.Case_GUID = @clone_top.target AND t.Def_Obj = 1
      WHERE IF(@clone_top.one_drawing, t.GUID = @clone_top.drawing, t.Symbol = s.Symbol)),
    elements AS (
      SELECT s.GUID AS source, t.GUID AS target, s.ParentGUID_tech AS source_above, t.ParentGUID_tech AS target_above
      FROM drawings d JOIN pr_tob s ON s.Rysunek_GUID = d.source AND s.Def_Obj = 2
        JOIN clone_wizard_top w ON w.GUID = s.GUID
        JOIN pr_tob t ON t.Rysunek_GUID = d.target AND t.Def_Obj = 2 AND t.Symbol = s.Symbol),
    matched AS (
      SELECT source, target FROM drawings
      UNION SELECT source, target FROM elements
      UNION SELECT s.GUID, t.GUID FROM elements e JOIN pr_tob s ON s.GUID = e.source_above AND s.Def_Obj = -3
              JOIN pr_tob t ON t.GUID = e.target_above AND t.Def_Obj = -3
      UNION SELECT IF(s.GUID_serii = '', s.GUID, s.GUID_serii), IF(t.GUID_serii = '', t.GUID, t.GUID_serii)
      FROM elements e JOIN pr_tob s ON s.ParentGUID = e.source AND s.Def_Obj = 3
        JOIN pr_tob t ON t.ParentGUID = e.target AND t.Def_Obj = 3 AND t.Symbol = s.Symbol
          AND t.Nr_Poz = s.Nr_Poz)
    SELECT MIN(source), target FROM matched
    WHERE EXISTS (SELECT 1 FROM v_pr_operations WHERE TobGUID = matched.source) GROUP BY target;
END //

-- How many operations the targets have that would go.
CREATE OR REPLACE PROCEDURE pr_Clone_TOP_Replaced()
BEGIN
  CALL _Clone_TOP_Match();
  SELECT COUNT(*) FROM t_clone_pairs p JOIN v_pr_operations o ON o.TobGUID = p.target WHERE o.IsFree;
END //

CREATE OR REPLACE PROCEDURE _Clone_TOP_Run()
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(@clone_top.target);
  CALL _Clone_TOP_Match();
  IF NOT EXISTS (SELECT 1 FROM t_clone_pairs) THEN
    CALL _Raise('Nie ma czego klonować: wybrane pozycje nie mają operacji albo odpowiedników o tych samych symbolach.');
  ELSEIF EXISTS (SELECT 1 FROM t_clone_pairs a JOIN t_clone_pairs b ON b.source = a.target) THEN
    CALL _Raise('Nie można klonować technologii na nią samą. Wybierz inne zlecenie albo inny rysunek.');
  END IF;
  DELETE o FROM t_clone_pairs p JOIN v_pr_operations o ON o.TobGUID = p.target WHERE o.IsFree;
  CALL _Clone_Operations();
  CALL pr_TOB_Ustaw_Marszruty(@clone_top.target, '');
END //

DELIMITER ;
