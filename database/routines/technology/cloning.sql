-- Cloning a construction from one sub-order to another. The wizard's choices belong to the connection and begin anew at
-- step 0: the positions stand in clone_wizard_tob, the rest in the variables @clone_tob.*.

DELIMITER //

-- Modes: 0 ticked drawings, 1 one position below another, 2 all of the sub-order.
CREATE OR REPLACE PROCEDURE pr_Clone_TOB_Wizard(p_step int, p_mode int, p_order_guid varchar(38), p_object varchar(38),
                                                p_flag int, p_marker int, p_with_top int)
  CASE p_step
  WHEN 0 THEN
    CREATE OR REPLACE TEMPORARY TABLE clone_wizard_tob (GUID char(38) PRIMARY KEY);
    SET @clone_tob.source = p_order_guid, @clone_tob.target = '', @clone_tob.parent = '', @clone_tob.series = 0,
        @clone_tob.assemblies = 0;
  WHEN 5 THEN
    SET @clone_tob.series = IF(p_object = 'S', p_flag, @clone_tob.series),
        @clone_tob.assemblies = IF(p_object = 'P', p_flag, @clone_tob.assemblies);
  WHEN 10 THEN
    CALL _Clone_TOB_Sources(p_mode, p_marker);
  WHEN 20 THEN
    DELETE FROM clone_wizard_tob WHERE GUID = p_object OR p_flag = -1;
    INSERT INTO clone_wizard_tob SELECT p_object FROM DUAL WHERE p_flag <> 0;
  WHEN 30 THEN
    CALL _Clone_TOB_Targets(p_mode, p_order_guid);
  WHEN 40 THEN
    SET @clone_tob.parent = p_object;
  WHEN 80 THEN
    CALL _Clone_TOB_Run(p_mode, p_marker, p_with_top);
  ELSE
    CALL _Raise_Unknown_Action('pr_Clone_TOB_Wizard', p_step);
  END CASE //

-- Objects of the kinds named ("1,2"). The marker is the highest that is taken; -1 takes all.
CREATE OR REPLACE PROCEDURE _Clone_TOB_List(p_case_guid varchar(38), p_kinds varchar(20), p_marker int)
  SELECT t.GUID, t.ParentGUID, CONCAT_WS(' ', t.Def_ObjNazwa, t.Symbol, t.Nazwa) AS NazwaFull, t.Symbol, t.Nazwa,
         t.Case_GUID AS case_GUID, t.Rysunek_GUID, t.Rysunek_Symbol, t.Rysunek_Nazwa, t.Element_GUID, t.Element_Symbol,
         t.Element_Nazwa, t.Def_Obj, t.znacznik_tob AS Znacznik_tob, t.Clone_From_GUID, w.GUID IS NOT NULL AS Checked,
         0 AS Deleted, t.Img_Idx AS img_idx
  FROM v_pr_tob t LEFT JOIN clone_wizard_tob w ON w.GUID = t.GUID
  WHERE t.Case_GUID = p_case_guid AND FIND_IN_SET(t.Def_Obj, p_kinds) AND (p_marker < 0 OR t.znacznik_tob <= p_marker)
  ORDER BY t.Def_Obj <> 8, IF(t.Nr_Poz = '', t.Symbol, LPAD(t.Nr_Poz, 12, '0')) //

CREATE OR REPLACE PROCEDURE _Clone_TOB_Sources(p_mode int, p_marker int)
  IF p_mode = 2 THEN
    INSERT IGNORE INTO clone_wizard_tob
      SELECT t.GUID FROM pr_tob r JOIN pr_tob t ON t.ParentGUID = r.GUID
      WHERE r.Case_GUID = @clone_tob.source AND r.Def_Obj = 8 AND t.Def_Obj > 0;
  ELSE
    CALL _Clone_TOB_List(@clone_tob.source, IF(p_mode = 0, '1', '8,1,2,3'), p_marker);
  END IF //

-- Nothing can stand below a detail. A sub-order without a construction gets its root, to have something to clone to.
CREATE OR REPLACE PROCEDURE _Clone_TOB_Targets(p_mode int, p_case_guid varchar(38))
BEGIN
  SET @clone_tob.target = p_case_guid;
  CALL TOB_AppendRootElement(p_case_guid, 8);
  IF p_mode = 1 THEN
    CALL _Clone_TOB_List(p_case_guid, '8,1,2', -1);
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Clone_TOB_Run(p_mode int, p_marker int, p_with_top int)
BEGIN
  DECLARE v_case varchar(38) DEFAULT @clone_tob.target;
  DECLARE v_parent, v_drawing varchar(38);
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(v_case);
  SET v_parent = IF(p_mode = 1, @clone_tob.parent, pr_GetPersistantTOB(v_case, 8, FALSE));
  SET v_drawing = (SELECT Rysunek_GUID FROM pr_tob WHERE GUID = v_parent AND Case_GUID = v_case
                   AND Def_Obj IN (8, 1, 2));
  IF v_drawing IS NULL THEN
    CALL _Raise('Nie ma obiektu, do którego miało być sklonowane.');
  ELSEIF EXISTS (SELECT 1 FROM clone_wizard_tob w JOIN pr_tob t ON t.GUID = w.GUID WHERE t.Def_Obj = 8) THEN
    CALL _Raise('Nie można klonować całego obiektu tą opcją.');
  END IF;
  CALL _Clone_TOB_Choose(p_marker, v_drawing);
  IF p_mode = 2 THEN
    CALL _Clone_TOB_Root(v_parent);
  END IF;
  CALL _Clone_TOB_Objects(v_case, v_parent, v_drawing, p_with_top);
  CALL _TOB_Recalc(v_case);
  IF p_with_top THEN
    DELETE FROM t_clone_pairs
      WHERE EXISTS (SELECT 1 FROM v_pr_operations WHERE TobGUID = t_clone_pairs.target AND is_new = 0);
    -- A detail whose series has stayed behind takes the operations of the series.
    INSERT INTO t_clone_pairs (source, target)
      SELECT s.GUID_serii, p.target FROM t_clone_pairs p JOIN pr_tob s ON s.GUID = p.source
        JOIN pr_tob t ON t.GUID = p.target
      WHERE s.GUID_serii <> '' AND t.GUID_serii = '';
    CALL _Clone_Operations();
    CALL pr_TOB_Ustaw_Marszruty(v_case, '');
  END IF;
END //

-- Fills t_clone_pairs with all that is cloned and the keys of the copies. Details that go to a drawing which has their
-- series already join that one.
CREATE OR REPLACE PROCEDURE _Clone_TOB_Choose(p_marker int, p_drawing_guid varchar(38))
BEGIN
  CALL _Clone_New_Pairs();
  INSERT INTO t_clone_pairs (source, target)
    WITH RECURSIVE branch AS (
      SELECT t.GUID FROM clone_wizard_tob w JOIN pr_tob t ON t.GUID = w.GUID
      WHERE p_marker < 0 OR t.znacznik_tob <= p_marker
      UNION ALL
      SELECT t.GUID FROM branch b JOIN pr_tob t ON t.ParentGUID = b.GUID
      WHERE t.Def_Obj > 0 AND (p_marker < 0 OR t.znacznik_tob <= p_marker))
    SELECT GUID, _New_GUID() FROM branch;
  IF ROW_COUNT() = 0 THEN
    CALL _Raise('Nie ma czego klonować: w wybranym zakresie nie ma żadnej pozycji.');
  END IF;
  IF @clone_tob.assemblies THEN
    INSERT INTO t_clone_pairs (source, target)
      SELECT a.GUID, _New_GUID()
      FROM t_clone_pairs p JOIN pr_tob a ON a.ParentGUID = p.source AND a.Def_Obj = -3
      WHERE EXISTS (SELECT 1 FROM pr_tob m JOIN t_clone_pairs q ON q.source = m.GUID WHERE m.ParentGUID_tech = a.GUID);
  END IF;
  IF @clone_tob.series THEN
    INSERT INTO t_clone_pairs (source, target, is_new)
      SELECT s.GUID, IFNULL(MIN(e.GUID), _New_GUID()), MIN(e.GUID) IS NULL
      FROM (SELECT DISTINCT d.GUID_serii FROM t_clone_pairs p JOIN pr_tob d ON d.GUID = p.source) used
        JOIN pr_tob s ON s.GUID = used.GUID_serii
        LEFT JOIN t_clone_pairs drawing ON drawing.source = s.ParentGUID
        LEFT JOIN pr_tob e ON drawing.source IS NULL AND e.ParentGUID = p_drawing_guid AND e.Def_Obj = -2
          AND (e.Nr_Poz, e.Asortyment, e.ParamA, e.ParamB, e.Atest_ID, e.Wymiar_X, e.Wymiar_Y, e.Wymiar_Z)
              = (s.Nr_Poz, s.Asortyment, s.ParamA, s.ParamB, s.Atest_ID, s.Wymiar_X, s.Wymiar_Y, s.Wymiar_Z)
      WHERE drawing.source IS NOT NULL OR p_drawing_guid <> ''
      GROUP BY s.GUID;
  END IF;
END //

-- A sub-order has one root. One that holds nothing yet becomes the copy of the source's.
CREATE OR REPLACE PROCEDURE _Clone_TOB_Root(p_root_guid varchar(38))
BEGIN
  DECLARE v_model varchar(38) DEFAULT pr_GetPersistantTOB(@clone_tob.source, 8, FALSE);
  IF NOT EXISTS (SELECT 1 FROM pr_tob WHERE ParentGUID = p_root_guid) THEN
    UPDATE pr_tob t JOIN pr_tob s ON s.GUID = v_model
      SET t.Ilosc = s.Ilosc, t.ilosc_warstw = s.ilosc_warstw, t.Normy = IFNULL(t.Normy, s.Normy),
          t.Clone_From_GUID = s.GUID
      WHERE t.GUID = p_root_guid;
    INSERT INTO t_clone_pairs (source, target, is_new) VALUES (v_model, p_root_guid, 0);
  END IF;
END //

-- A copy has all that describes its model, and nothing of its history.
CREATE OR REPLACE PROCEDURE _Clone_TOB_Objects(p_case_guid varchar(38), p_parent_guid varchar(38),
                                               p_drawing_guid varchar(38), p_with_top int)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_clone_rows AS
    SELECT t.* FROM t_clone_pairs p STRAIGHT_JOIN pr_tob t ON t.GUID = p.source WHERE p.is_new ORDER BY t.idn;
  UPDATE t_clone_rows t STRAIGHT_JOIN t_clone_pairs own ON own.source = t.GUID
      LEFT JOIN t_clone_pairs parent ON parent.source = t.ParentGUID
      LEFT JOIN t_clone_pairs tech ON tech.source = t.ParentGUID_tech
      LEFT JOIN t_clone_pairs series ON series.source = t.GUID_serii
    SET t.idn = 0, t.Clone_From_GUID = own.source, t.GUID = own.target, t.Case_GUID = p_case_guid,
        t.ParentGUID = IFNULL(parent.target, IF(t.Def_Obj = -2, p_drawing_guid, p_parent_guid)),
        t.ParentGUID_tech = COALESCE(tech.target, parent.target, IF(t.Def_Obj = -2, p_drawing_guid, p_parent_guid)),
        t.GUID_serii = IFNULL(series.target, ''), t.GUID_serii_byla = '', t.Status = 0, t.Status_Tob = 3,
        t.Status_Top = IF(p_with_top, 3, 0),
        t.marszruta = '', t.ver = '1.0', t.nr_zmiany = '', t.Typ_Zmiany = '',
        t.Numery_Kart = NULL, t.koliaGUID = '', t.DeadLine = NULL, t.date_loco = NULL, t.alocaltime = NOW(6);
  INSERT INTO pr_tob SELECT * FROM t_clone_rows;
  DROP TEMPORARY TABLE t_clone_rows;
END //

-- Models and their copies; is_new is 0 for one that was there before.
CREATE OR REPLACE PROCEDURE _Clone_New_Pairs()
  CREATE OR REPLACE TEMPORARY TABLE t_clone_pairs (source char(38) NOT NULL, target char(38) NOT NULL,
                                                   is_new bool NOT NULL DEFAULT 1, PRIMARY KEY (source, target)) //

-- Gives each target of t_clone_pairs the operations of its source: free, and for those of its own pieces that don't
-- stand on a card already. What does keeps its number, and the rest of the operation gets the same. Marking of some
-- pieces is for no more than it was, and transport for the drawing's own mass. What is planned for the whole object is
-- for all its tonnes or square metres.
CREATE OR REPLACE PROCEDURE _Clone_Operations()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_clone_on_cards (PRIMARY KEY (target, model)) AS
    SELECT target, model, SUM(OnCards) AS pieces, MIN(lp_int) AS number, MIN(lp_vc) AS number_text
    FROM (SELECT p.target, k.OnCards, k.lp_int, k.lp_vc,
                 (SELECT pr_TOP_First(s.GUID) FROM v_pr_operations s
                  WHERE s.TobGUID = p.source AND s.rcpoGUID = k.rcpoGUID
                  ORDER BY s.lp_int <> k.lp_int, s.lp_int, s.idn LIMIT 1) AS model
          FROM t_clone_pairs p STRAIGHT_JOIN v_pr_pieces k ON k.TobGUID = p.target AND NOT k.IsFree) k
    WHERE model IS NOT NULL GROUP BY target, model;
  INSERT INTO zmpo (GUID, rodzaj, idnNG, TobGUID, ver, pr_ilosc_seria, ilosc, wartnet, pr_ilosc_in, pr_ilosc_mul,
                    pr_ilosc_add, cenanet, idntowr, towrnazwa, towrsymb, usluga, MagTyp, jednostka, pr_jednostka_in, Lp,
                    lp_int, lp_vc, wydzial, areaGUID, Res_Type, pr_Top_oper_def_type, pr_podtyp_oper, rcpoGUID,
                    RcNgGuid,
                    komentarz, uwagi, uwagi2, info, Ilosc_Pierwotna)
    SELECT _New_GUID(), 73, to_case, to_object, '1.0', pieces - on_cards,
           pr_TOP_Hours(pr_ilosc_mul, input, pieces - on_cards, pr_ilosc_add),
           ROUND(pr_TOP_Hours(pr_ilosc_mul, input, pieces - on_cards, pr_ilosc_add) * cenanet, 4), input,
           pr_ilosc_mul, pr_ilosc_add, cenanet, idntowr, towrnazwa, towrsymb, usluga, MagTyp, jednostka,
           pr_jednostka_in, Lp, IFNULL(number, lp_int), IFNULL(number_text, lp_vc), wydzial, areaGUID, Res_Type,
           pr_Top_oper_def_type, pr_podtyp_oper,
           rcpoGUID, RcNgGuid, komentarz, uwagi, uwagi2, info, IF(is_whole, Ilosc_Pierwotna, 0)
    FROM (SELECT o.*, t.Case_GUID AS to_case, t.GUID AS to_object, t.Def_Obj = 8 AS is_whole,
                 IF(t.Def_Obj = 8,
                    (SELECT SUM(PlannedQuantity) FROM v_pr_pieces w WHERE w.TobGUID = o.TobGUID
                     AND w.rcpoGUID = o.rcpoGUID AND w.lp_int = o.lp_int)
                    / IF(t.Ilosc_Seria = 0, 1, t.Ilosc_Seria), o.pr_ilosc_in) AS input,
                 IF(o.rcpoGUID = 'rcpo_RC3' AND t.Def_Obj = 2,
                    (SELECT LEAST(IF(SUM(Planned) < s.Ilosc_Seria, SUM(Planned), t.Ilosc_Seria), t.Ilosc_Seria)
                     FROM v_pr_pieces m WHERE m.TobGUID = o.TobGUID AND m.rcpoGUID = o.rcpoGUID),
                    t.Ilosc_Seria) AS pieces,
                 IFNULL(c.pieces, 0) AS on_cards, c.number, c.number_text
          FROM t_clone_pairs p STRAIGHT_JOIN pr_tob t ON t.GUID = p.target STRAIGHT_JOIN pr_tob s ON s.GUID = p.source
            STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = p.source
            LEFT JOIN t_clone_on_cards c ON c.target = p.target AND c.model = o.idn
          WHERE o.idn = pr_TOP_First(o.GUID) AND NOT (o.rcpoGUID = 'rcpo_TR' AND t.Def_Obj = 1)) models
    WHERE on_cards = 0 OR pieces > on_cards;
  DROP TEMPORARY TABLE t_clone_on_cards;
  CALL _TOP_New_Operations();
  INSERT INTO t_top_new (TobGUID, rcpoGUID, input)
    SELECT DISTINCT t.GUID, o.rcpoGUID, ROUND(t.Ilosc_J / 1000, 6)
    FROM t_clone_pairs p JOIN pr_tob t ON t.GUID = p.target AND t.Def_Obj = 1
      JOIN v_pr_operations o ON o.TobGUID = p.source AND o.rcpoGUID = 'rcpo_TR';
  CALL _TOP_Leave_Cards();
  CALL _TOP_Add_Operations();
  UPDATE t_clone_pairs p STRAIGHT_JOIN v_pr_operations s ON s.TobGUID = p.source AND s.rcpoGUID = 'rcpo_TR'
      STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = p.target AND o.rcpoGUID = 'rcpo_TR' AND o.IsFree
    SET o.areaGUID = s.areaGUID, o.info = s.info;
  -- It goes on following the mass of its drawing.
  UPDATE t_clone_pairs p STRAIGHT_JOIN pr_tob t ON t.GUID = p.target AND t.Def_Obj = 1
      STRAIGHT_JOIN v_pr_operations s ON s.TobGUID = p.source AND s.rcpoGUID = 'rcpo_TR' AND s.Ilosc_Pierwotna > 0
      STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = t.GUID AND o.rcpoGUID = 'rcpo_TR'
    SET o.Ilosc_Pierwotna = ROUND(t.Ilosc_J / 1000, 6);
END //

DELIMITER ;
