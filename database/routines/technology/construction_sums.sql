-- Pieces, masses and areas along the construction tree of a sub-order. The program shows the same while the designer
-- types (production/construction/C_TOBRules.cpp).

DELIMITER //

-- Whoever changes a tree waits for the one before him.
CREATE OR REPLACE PROCEDURE pr_TOB_Lock(p_case_guid varchar(38))
BEGIN
  DECLARE v_found int;
  SELECT COUNT(*) INTO v_found FROM zmng WHERE GUID = p_case_guid FOR UPDATE;
END //

CREATE OR REPLACE PROCEDURE pr_Recalc_TOB_After_Edit(p_case_guid varchar(38), p2 varchar(255))
BEGIN
  CALL _Require_Transaction();
  CALL _TOB_Recalc(p_case_guid);
END //

-- Only rows that come out differently are written, and each of them once.
CREATE OR REPLACE PROCEDURE _TOB_Recalc(p_case_guid varchar(38))
BEGIN
  CALL pr_TOB_Lock(p_case_guid);
  CALL _TOB_Count_Down(p_case_guid);
  CALL _TOB_Sum_Up(p_case_guid);
  CALL _TOB_Operations_Follow();
  UPDATE t_tob_sums s STRAIGHT_JOIN pr_tob t ON t.idn = s.idn
    SET t.Rysunek_GUID = s.drawing, t.ParentGUID_tech = IF(s.adrift, t.ParentGUID, t.ParentGUID_tech),
        t.GUID_serii = IF(s.series_gone, '', t.GUID_serii), t.Ilosc_Seria = s.pieces, t.Objetosc = s.size,
        t.Ilosc_J = s.mass, t.Ilosc_C = ROUND(s.quantity * s.mass, 6), t.ilosc_C_total = ROUND(s.pieces * s.mass, 6),
        t.Masa_Komas = ROUND(s.mass * t.wsp_komas, 6),
        t.Ilosc_C_Agg = IF(s.kind = 3, ROUND(s.pieces * s.mass, 6), s.mass_below),
        t.Pow_Pokr = s.area, t.pow_pokr_J = s.area, t.pow_pokr_C = ROUND(s.pieces * s.area, 6),
        t.Pow_Pokr_Agg = s.area_below, t.pow_pokr_C_Agg = ROUND(s.pieces * IF(s.kind = 3, s.area, s.area_below), 6);
  DROP TEMPORARY TABLE t_tob_sums;
  CALL _TOB_Sum_Series(p_case_guid);
  CALL _TOB_Sum_Coated(p_case_guid);
  CALL _TOP_Indicators_Follow(p_case_guid);
  CALL _PMW_Check_Order(p_case_guid);
  CALL _Kolie_Follow(p_case_guid);
END //

-- From the root down: pieces, the drawing, and what a detail weighs. An element follows its details until somebody
-- types another mass. Members of a series or sub-assembly that is gone are free again.
CREATE OR REPLACE PROCEDURE _TOB_Count_Down(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_tob_sums (
    idn int PRIMARY KEY, parent int, depth int, kind int, drawing varchar(38) CHARACTER SET ascii,
    quantity decimal(18,6), pieces decimal(18,6), former_pieces decimal(18,6), size decimal(24,12), mass decimal(18,6),
    area decimal(18,6), mass_follows bool, area_follows bool, adrift bool, series_gone bool,
    mass_below decimal(18,6) DEFAULT 0, area_below decimal(18,6) DEFAULT 0) ENGINE = MEMORY;
  INSERT INTO t_tob_sums (idn, parent, depth, kind, drawing, quantity, pieces, former_pieces, size, mass, area,
                          mass_follows, area_follows, adrift, series_gone)
    WITH RECURSIVE tree AS (
      SELECT idn, GUID, Def_Obj, 0 AS parent, 0 AS depth, Ilosc AS pieces, IF(Def_Obj = 1, GUID, '') AS drawing
      FROM pr_tob WHERE Case_GUID = p_case_guid AND ParentGUID = '' AND Def_Obj > 0
      UNION ALL
      SELECT c.idn, c.GUID, c.Def_Obj, p.idn, p.depth + 1, ROUND(p.pieces * c.Ilosc, 6),
             IF(c.Def_Obj = 1, c.GUID, p.drawing)
      FROM tree p JOIN pr_tob c ON c.ParentGUID = p.GUID
      WHERE p.Def_Obj <> 3 AND c.Def_Obj NOT IN (-2, -4))
    SELECT t.idn, p.parent, p.depth, t.Def_Obj, p.drawing, t.Ilosc, p.pieces, t.Ilosc_Seria,
           IF(t.Def_Obj <> 3 OR (t.Wymiar_X, t.Wymiar_Y, t.Wymiar_Z) = (0, 0, 0), 0,
              ROUND(IF(t.Wymiar_X = 0, 1, t.Wymiar_X) * IF(t.Wymiar_Y = 0, 1, t.Wymiar_Y)
                    * IF(t.Wymiar_Z = 0, 1, t.Wymiar_Z), 12)),
           t.Ilosc_J, t.pow_pokr_J,
           t.Def_Obj <> 2 OR t.ilosc_j_iscustom = 0 OR t.Ilosc_J IN (0, t.Ilosc_C_Agg),
           t.Def_Obj <> 2 OR t.pow_pokr_J_auto = 1,
           t.ParentGUID_tech <> t.ParentGUID AND NOT EXISTS (SELECT 1 FROM pr_tob x WHERE x.GUID = t.ParentGUID_tech),
           t.GUID_serii <> '' AND NOT EXISTS (SELECT 1 FROM pr_tob x WHERE x.GUID = t.GUID_serii)
    FROM tree p STRAIGHT_JOIN pr_tob t ON t.idn = p.idn;
  -- A mass factor of 0 keeps the mass that was typed.
  UPDATE t_tob_sums s STRAIGHT_JOIN pr_tob t ON t.idn = s.idn
    SET s.mass = CASE WHEN s.kind <> 3 THEN IF(s.mass_follows, 0, s.mass)
                      WHEN t.wsp_mas * t.wsp_kor_masy = 0 THEN s.mass
                      ELSE ROUND(s.size * t.wsp_mas * t.wsp_kor_masy, 6) END,
        s.area = IF(s.kind = 3, ROUND(s.size * t.wsp_pow, 6), IF(s.area_follows, 0, s.area));
END //

-- From the details up, level by level. A sub-assembly weighs what its elements do, and adds nothing to its drawing.
CREATE OR REPLACE PROCEDURE _TOB_Sum_Up(p_case_guid varchar(38))
BEGIN
  DECLARE v_depth int DEFAULT (SELECT MAX(depth) FROM t_tob_sums);
  WHILE v_depth > 0 DO
    UPDATE (SELECT parent, SUM(ROUND(quantity * mass, 6)) AS mass, SUM(ROUND(quantity * area, 6)) AS area
            FROM t_tob_sums WHERE depth = v_depth AND kind > 0 GROUP BY parent) below
      STRAIGHT_JOIN t_tob_sums s ON s.idn = below.parent
      SET s.mass_below = below.mass, s.area_below = below.area, s.mass = IF(s.mass_follows, below.mass, s.mass),
          s.area = IF(s.area_follows, below.area, s.area);
    SET v_depth = v_depth - 1;
  END WHILE;
  UPDATE (SELECT a.idn, ROUND(SUM(e.quantity * e.mass) / a.Ilosc, 6) AS mass,
                 ROUND(SUM(e.quantity * e.area) / a.Ilosc, 6) AS area
          FROM pr_tob a JOIN pr_tob m ON m.ParentGUID_tech = a.GUID JOIN t_tob_sums e ON e.idn = m.idn
          WHERE a.Case_GUID = p_case_guid AND a.Def_Obj = -3 AND a.Ilosc > 0 AND m.Def_Obj = 2
          GROUP BY a.idn, a.Ilosc) members
    STRAIGHT_JOIN t_tob_sums s ON s.idn = members.idn
    SET s.mass = members.mass, s.mass_below = members.mass, s.area = members.area, s.area_below = members.area;
END //

-- Operations that were planned for all pieces of their object still are. One that stands on a card stays as it is:
-- pieces that come later get an operation of their own beside it, with the same number, and so a card. When pieces
-- went, there may be more on cards than the object has. What was planned for some of them, such as marking, is for no
-- more than are left. The objects are those of t_tob_sums, and still have their former pieces in pr_tob.
CREATE OR REPLACE PROCEDURE _TOB_Operations_Follow()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_top_follow (PRIMARY KEY (GUID)) AS
    SELECT GUID, CAST(_New_GUID() AS char(38)) AS later, is_free, is_alone,
           IF(is_free, planned, 0) + pieces - all_planned AS pieces
    FROM (SELECT *, SUM(planned) OVER one AS all_planned, SUM(IF(is_free, 0, planned)) OVER one AS on_cards,
                 COUNT(*) OVER one = 1 AS is_alone,
                 ROW_NUMBER() OVER (PARTITION BY TobGUID, lp_int, definition
                                    ORDER BY is_free DESC, planned DESC, idn) AS nr
          FROM (SELECT o.GUID, o.idn, o.TobGUID, o.lp_int, o.Planned AS planned, o.IsFree AS is_free, s.pieces,
                       s.former_pieces,
                       -- as pr_TOP_First has it, for a whole tree at once
                       IF(SUM(o.Planned) OVER (PARTITION BY o.TobGUID, o.lp_int) = t.Ilosc_Seria, '',
                          o.rcpoGUID) AS definition
                FROM t_tob_sums s STRAIGHT_JOIN pr_tob t ON t.idn = s.idn
                  STRAIGHT_JOIN v_pr_pieces o ON o.TobGUID = t.GUID
                WHERE s.pieces <> s.former_pieces) planned
          WINDOW one AS (PARTITION BY TobGUID, lp_int, definition)) o
    WHERE nr = 1 AND (all_planned = GREATEST(former_pieces, on_cards) AND (pieces > all_planned OR is_free)
                      OR is_free AND all_planned > pieces AND all_planned <= former_pieces);
  DELETE o FROM t_top_follow n STRAIGHT_JOIN zmpo o ON o.GUID = n.GUID WHERE n.pieces <= 0 AND NOT n.is_alone;
  CREATE OR REPLACE TEMPORARY TABLE t_top_later AS
    SELECT o.* FROM t_top_follow n STRAIGHT_JOIN zmpo o ON o.GUID = n.GUID WHERE NOT n.is_free;
  UPDATE t_top_follow n STRAIGHT_JOIN t_top_later l ON l.GUID = n.GUID
    SET l.idn = 0, l.GUID = n.later, l.Commision_GUID = NULL, l.pr_krpo_GUID = '', l.zrealizowano = 0;
  INSERT INTO zmpo SELECT * FROM t_top_later;
  UPDATE t_top_follow n STRAIGHT_JOIN zmpo o ON o.GUID = IF(n.is_free, n.GUID, n.later)
    SET o.pr_ilosc_seria = n.pieces, o.ilosc = pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, n.pieces, o.pr_ilosc_add),
        o.wartnet = ROUND(pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, n.pieces, o.pr_ilosc_add) * o.cenanet, 4);
  UPDATE t_tob_sums s STRAIGHT_JOIN pr_tob t ON t.idn = s.idn
    SET t.Ilosc_do_cechowania = s.pieces
    WHERE s.pieces <> s.former_pieces AND t.Ilosc_do_cechowania > 0
      AND (t.Ilosc_do_cechowania > s.pieces OR t.Ilosc_do_cechowania = s.former_pieces);
  DROP TEMPORARY TABLE t_top_follow, t_top_later;
END //

-- A series has the pieces of all its details, and the material and size of the first.
CREATE OR REPLACE PROCEDURE _TOB_Sum_Series(p_case_guid varchar(38))
BEGIN
  CALL _TOB_Keep_Series_Equal(p_case_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_tob_sums (idn int PRIMARY KEY, pieces decimal(18,6), former_pieces decimal(18,6),
                                                model int) ENGINE = MEMORY;
  INSERT INTO t_tob_sums
    SELECT s.idn, IFNULL(SUM(d.Ilosc_Seria), 0), s.Ilosc_Seria, IFNULL(MIN(d.idn), s.idn)
    FROM pr_tob s LEFT JOIN pr_tob d ON d.GUID_serii = s.GUID
    WHERE s.Case_GUID = p_case_guid AND s.Def_Obj = -2 GROUP BY s.idn, s.Ilosc_Seria;
  CALL _TOB_Operations_Follow();
  UPDATE t_tob_sums n STRAIGHT_JOIN pr_tob s ON s.idn = n.idn STRAIGHT_JOIN pr_tob d ON d.idn = n.model
    SET s.Rysunek_GUID = s.ParentGUID, s.Ilosc = n.pieces, s.Ilosc_Seria = n.pieces, s.Nr_Poz = d.Nr_Poz,
        s.Asortyment = d.Asortyment, s.ParamA = d.ParamA, s.ParamB = d.ParamB, s.Atest_ID = d.Atest_ID,
        s.Jednostka = d.Jednostka,
        s.wyroznik_grubosc = d.wyroznik_grubosc, s.GUIDTowrNg = d.GUIDTowrNg, s.SymbolTowrNg = d.SymbolTowrNg,
        s.wsp_mas = d.wsp_mas, s.wsp_kor_masy = d.wsp_kor_masy, s.wsp_pow = d.wsp_pow, s.wsp_komas = d.wsp_komas,
        s.Wymiar_X = d.Wymiar_X, s.Wymiar_Y = d.Wymiar_Y, s.Wymiar_Z = d.Wymiar_Z, s.Wymiar_XYZ = d.Wymiar_XYZ,
        s.Objetosc = d.Objetosc, s.Ilosc_J = d.Ilosc_J, s.Masa_Komas = d.Masa_Komas,
        s.Ilosc_C = ROUND(n.pieces * d.Ilosc_J, 6), s.ilosc_C_total = ROUND(n.pieces * d.Ilosc_J, 6),
        s.Ilosc_C_Agg = ROUND(n.pieces * d.Ilosc_J, 6), s.Pow_Pokr = d.Pow_Pokr, s.pow_pokr_J = d.pow_pokr_J,
        s.pow_pokr_C = ROUND(n.pieces * d.pow_pokr_J, 6), s.pow_pokr_C_Agg = ROUND(n.pieces * d.pow_pokr_J, 6);
  DROP TEMPORARY TABLE t_tob_sums;
END //

-- What is to be coated of drawings, sub-assemblies and the whole object is that of their elements, of a series that of
-- its details.
CREATE OR REPLACE PROCEDURE _TOB_Sum_Coated(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_tob_coated AS
    SELECT Def_Obj, Rysunek_GUID, ParentGUID_tech, GUID_serii, Ilosc_Seria * DoPokrycia_J AS area FROM v_pr_tob
    WHERE Case_GUID = p_case_guid AND Def_Obj IN (2, 3);
  UPDATE pr_tob t LEFT JOIN (
      SELECT GUID, SUM(area) AS area FROM (
        SELECT Rysunek_GUID AS GUID, area FROM t_tob_coated WHERE Def_Obj = 2
        UNION ALL SELECT ParentGUID_tech, area FROM t_tob_coated WHERE Def_Obj = 2 AND ParentGUID_tech <> Rysunek_GUID
        UNION ALL SELECT GUID_serii, area FROM t_tob_coated WHERE Def_Obj = 3 AND GUID_serii <> ''
        UNION ALL SELECT '', area FROM t_tob_coated WHERE Def_Obj = 2) parts
      GROUP BY GUID) s ON s.GUID = IF(t.Def_Obj = 8, '', t.GUID)
    SET t.pow_pokr_Elem = IFNULL(ROUND(s.area / NULLIF(t.Ilosc_Seria, 0), 6), 0)
    WHERE t.Case_GUID = p_case_guid AND t.Def_Obj NOT IN (2, 3);
  DROP TEMPORARY TABLE t_tob_coated;
END //

-- Works off the sub-orders that this session has put into t_todo_case.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _ToDo()
BEGIN
  DECLARE v_case varchar(38);
  CREATE TEMPORARY TABLE IF NOT EXISTS t_todo_case (Case_GUID char(38) PRIMARY KEY);
  queue: LOOP
    SET v_case = (SELECT MIN(Case_GUID) FROM t_todo_case);
    IF v_case IS NULL THEN
      LEAVE queue;
    END IF;
    CALL pr_Recalc_TOB_After_Edit(v_case, '');
    DELETE FROM t_todo_case WHERE Case_GUID = v_case;
  END LOOP;
END //

DELIMITER ;
