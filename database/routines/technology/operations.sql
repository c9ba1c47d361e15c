-- The technology of an object is its operations (v_pr_operations). Whatever stands on a work card
-- or a work-execution card stays as it is. The program computes the same hours and values while the technologist types
-- (production/technology/C_TOPRules.cpp).

DELIMITER //

CREATE OR REPLACE FUNCTION pr_TOP_Hours(p_norm decimal(18,6), p_input decimal(18,6), p_pieces decimal(18,6),
                                        p_setup decimal(18,6)) RETURNS decimal(18,6) DETERMINISTIC
  RETURN ROUND(p_norm * p_input * p_pieces + p_setup, 6) //

CREATE OR REPLACE FUNCTION pr_TOB_Get_Top_oper_def_type_Jednostka(p_oper_def_type varchar(20), p_unit int)
RETURNS varchar(50) READS SQL DATA
  RETURN LEFT(CONCAT_WS(' / ', (SELECT MIN(DisplayValue) FROM slowniki_pierwotne
                                WHERE Slownik_GUID = 'TOP_OPER_DEF_TYPE' AND `Value` = p_oper_def_type),
                        NULLIF(GetJednostkaStr(p_unit), '')), 50) //

-- An operation may stand in several rows: what is on cards, and pieces that came later (_TOB_Operations_Follow). They
-- have one number and one definition, unless the later pieces were given another; then they are for all pieces only
-- together. This is the first of them, by its idn. Whoever copies a technology leaves the others out.
CREATE OR REPLACE FUNCTION pr_TOP_First(p_guid varchar(38)) RETURNS int DETERMINISTIC READS SQL DATA
  RETURN (SELECT MIN(f.idn)
          FROM zmpo o JOIN pr_tob t ON t.GUID = o.TobGUID
            JOIN zmpo f ON f.TobGUID = o.TobGUID AND f.lp_int = o.lp_int AND f.rodzaj = 73
          WHERE o.GUID = p_guid
            AND (f.rcpoGUID = o.rcpoGUID
                 OR t.Ilosc_Seria = (SELECT SUM(a.pr_ilosc_seria) FROM zmpo a
                                     WHERE a.TobGUID = o.TobGUID AND a.lp_int = o.lp_int AND a.rodzaj = 73))) //

-- The pieces of rows that are one operation: later pieces add to the first ones, but of a quantity that was planned in
-- parts each row is for all pieces.
CREATE OR REPLACE FUNCTION _TOP_Pieces_Together(p_sum decimal(18,6), p_most decimal(18,6), p_of_object decimal(18,6))
RETURNS decimal(18,6) DETERMINISTIC
  RETURN LEAST(p_sum, GREATEST(p_most, p_of_object)) //

-- Makes the empty table of operations that _TOP_Add_Operations is to write. Without pieces they are the object's, and
-- without a number they come behind the operations that it has already.
CREATE OR REPLACE PROCEDURE _TOP_New_Operations()
  CREATE OR REPLACE TEMPORARY TABLE t_top_new (
    nr int AUTO_INCREMENT PRIMARY KEY, TobGUID char(38) NOT NULL, rcpoGUID char(38) NOT NULL,
    input decimal(18,6) NOT NULL, pieces decimal(18,6), lp_int int, lp_vc varchar(20)) //

-- For operations that an object has once: of what stands on a card only the rest is to be written, with its number.
-- That is for the later pieces, or what all pieces have more of.
CREATE OR REPLACE PROCEDURE _TOP_Leave_Cards()
BEGIN
  UPDATE t_top_new n STRAIGHT_JOIN pr_tob t ON t.GUID = n.TobGUID
    SET n.pieces = COALESCE(n.pieces, NULLIF(t.Ilosc_Seria, 0), 1);
  CREATE OR REPLACE TEMPORARY TABLE t_top_on_cards (PRIMARY KEY (nr)) AS
    SELECT n.nr, MIN(o.lp_int) AS lp_int, MIN(o.lp_vc) AS lp_vc, SUM(o.OnCards) AS pieces,
           SUM(o.QuantityOnCards) AS quantity
    FROM t_top_new n STRAIGHT_JOIN v_pr_pieces o ON o.TobGUID = n.TobGUID AND o.rcpoGUID = n.rcpoGUID
    WHERE NOT o.IsFree GROUP BY n.nr;
  DELETE n FROM t_top_new n JOIN t_top_on_cards c USING (nr) WHERE n.input * n.pieces <= c.quantity;
  UPDATE t_top_new n JOIN t_top_on_cards c USING (nr)
    SET n.lp_int = c.lp_int, n.lp_vc = c.lp_vc,
        n.input = (n.input * n.pieces - c.quantity) / IF(n.pieces > c.pieces, n.pieces - c.pieces, n.pieces),
        n.pieces = IF(n.pieces > c.pieces, n.pieces - c.pieces, n.pieces);
  DROP TEMPORARY TABLE t_top_on_cards;
END //

-- Each as its definition has it.
CREATE OR REPLACE PROCEDURE _TOP_Add_Operations()
BEGIN
  INSERT INTO zmpo (GUID, rodzaj, MagTyp, wydzial, idnNG, TobGUID, lp_int, lp_vc, rcpoGUID, idntowr, towrsymb,
                    towrnazwa,
                    areaGUID, Res_Type, pr_Top_oper_def_type, pr_podtyp_oper, jednostka, pr_jednostka_in, pr_ilosc_mul,
                    pr_ilosc_in, pr_ilosc_seria, pr_ilosc_add, ilosc, cenanet, wartnet)
    SELECT _New_GUID(), 73, 4, 1, n.Case_GUID, n.TobGUID, n.lp,
           IFNULL(n.lp_vc, LPAD(n.lp, GREATEST(3, LENGTH(n.lp)), '0')), P.GUID,
           P.IdnTowr, P.towrsymb, P.opis, P.areaGUID, IFNULL(P.Res_Type, 'W'), P.Top_oper_def_type, P.pr_podtyp_oper,
           P.jednostka, P.pr_jednostka_in, P.Ilosc, n.input, n.pieces, P.TPZ,
           pr_TOP_Hours(P.Ilosc, n.input, n.pieces, P.TPZ), P.cena_kalulacyjna,
           ROUND(pr_TOP_Hours(P.Ilosc, n.input, n.pieces, P.TPZ) * P.cena_kalulacyjna, 4)
    FROM (SELECT w.nr, w.TobGUID, w.rcpoGUID, w.input, w.lp_vc, t.Case_GUID,
                 COALESCE(w.pieces, NULLIF(t.Ilosc_Seria, 0), 1) AS pieces,
                 IFNULL(w.lp_int, 5 * ((SELECT IFNULL(MAX(lp_int), 0) DIV 5 FROM zmpo WHERE TobGUID = w.TobGUID)
                      + ROW_NUMBER() OVER (PARTITION BY w.TobGUID ORDER BY w.nr))) AS lp
          FROM t_top_new w JOIN pr_tob t ON t.GUID = w.TobGUID) n
      JOIN rcpo P ON P.GUID = n.rcpoGUID
    ORDER BY n.nr;
  DROP TEMPORARY TABLE t_top_new;
END //

-- Operations made while their definition had no work centre have none either, and no card takes them. They get it as
-- soon as there is one.
CREATE OR REPLACE PROCEDURE pr_TOP_Take_Centre(p_definition varchar(38))
BEGIN
  DECLARE v_centre varchar(38) DEFAULT (SELECT areaGUID FROM rcpo WHERE GUID = p_definition);
  CALL _Require_Transaction();
  FOR o IN (SELECT DISTINCT idnNG FROM zmpo
            WHERE rcpoGUID = p_definition AND rodzaj = 73 AND areaGUID = '' AND v_centre <> '' ORDER BY idnNG) DO
    CALL pr_TOB_Lock(o.idnNG);
    UPDATE zmpo SET areaGUID = v_centre
      WHERE idnNG = o.idnNG AND rcpoGUID = p_definition AND rodzaj = 73 AND areaGUID = '';
    CALL pr_TOB_Ustaw_Marszruty(o.idnNG, '');
  END FOR;
END //

-- Departments and work centres in the order of the operations; one that the work does not leave is named once. Without
-- an object, of all that the sub-order has.
CREATE OR REPLACE PROCEDURE pr_TOB_Ustaw_Marszruty(p_case_guid varchar(38), p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_top_routes (PRIMARY KEY (TobGUID)) AS
    SELECT TobGUID, LEFT(GROUP_CONCAT(NULLIF(step, '') ORDER BY lp_int, idn SEPARATOR '-'), 255) AS route
    FROM (SELECT o.TobGUID, o.lp_int, o.idn,
                 CONCAT_WS('-', IF(G.divGUID <=> LAG(G.divGUID) OVER in_order, NULL, NULLIF(G.Wydzial, '')),
                           IF(G.GUID <=> LAG(G.GUID) OVER in_order OR G.Symbol = G.Wydzial, NULL, G.Symbol)) AS step
          FROM v_pr_operations o JOIN v_pr_centre G ON G.GUID = o.areaGUID
          WHERE o.idnNG = p_case_guid AND (p_guid = '' OR o.TobGUID = p_guid)
          WINDOW in_order AS (PARTITION BY o.TobGUID ORDER BY o.lp_int, o.idn)) steps
    GROUP BY TobGUID;
  UPDATE pr_tob t LEFT JOIN t_top_routes r ON r.TobGUID = t.GUID SET t.marszruta = IFNULL(r.route, '')
    WHERE t.Case_GUID = p_case_guid AND (p_guid = '' OR t.GUID = p_guid);
  DROP TEMPORARY TABLE t_top_routes;
END //

-- The session's clipboard of operations. 0 empties it, 1 copies an operation, 2 all of an object; 3 pastes into an
-- object, 4 answers with the rows as they would be pasted there.
CREATE OR REPLACE PROCEDURE pr_Clone_TOP(p_mode int, p_operation_guid varchar(38), p_source_guid varchar(38),
                                         p_target_guid varchar(38))
BEGIN
  DECLARE v_case varchar(38) DEFAULT (SELECT Case_GUID FROM pr_tob WHERE GUID = p_target_guid);
  CREATE TEMPORARY TABLE IF NOT EXISTS t_top_clipboard LIKE zmpo;
  CASE p_mode
    WHEN 0 THEN DELETE FROM t_top_clipboard;
    WHEN 1 THEN
      -- What came later is the same operation as the first pieces.
      IF NOT EXISTS (SELECT 1 FROM t_top_clipboard WHERE pr_TOP_First(GUID) = pr_TOP_First(p_operation_guid)) THEN
        REPLACE INTO t_top_clipboard SELECT * FROM zmpo WHERE GUID = p_operation_guid AND TobGUID <> '';
      END IF;
    WHEN 2 THEN REPLACE INTO t_top_clipboard SELECT * FROM zmpo
      WHERE TobGUID = p_source_guid AND TobGUID <> '' AND rodzaj = 73 AND idn = pr_TOP_First(GUID);
    WHEN 3 THEN
      CALL _Require_Transaction();
      CALL pr_TOB_Lock(v_case);
      IF v_case IS NULL THEN
        CALL _Raise('Tego obiektu już nie ma: ktoś go usunął.');
      END IF;
      CALL _TOP_Clipboard_For(p_target_guid);
      INSERT INTO zmpo SELECT * FROM t_top_pasted_rows;
      CALL pr_TOB_Ustaw_Marszruty(v_case, p_target_guid);
    WHEN 4 THEN
      CALL _TOP_Clipboard_For(p_target_guid);
      SELECT * FROM t_top_pasted_rows ORDER BY lp_int;
    ELSE CALL _Raise(CONCAT('pr_Clone_TOP: nieznany tryb ', p_mode));
  END CASE;
END //

-- Fills t_top_pasted_rows: new, free operations for the pieces of the object, numbered behind those that it has. Those of
-- a deviation, which may not be saved yet, keep their own pieces.
CREATE OR REPLACE PROCEDURE _TOP_Clipboard_For(p_guid varchar(38))
BEGIN
  DECLARE v_last int DEFAULT (SELECT IFNULL(MAX(lp_int), 0) DIV 5 FROM zmpo WHERE TobGUID = p_guid);
  DECLARE v_case varchar(38) DEFAULT (SELECT Case_GUID FROM pr_tob WHERE GUID = p_guid);
  DECLARE v_pieces decimal(18,6) DEFAULT (SELECT IF(Ilosc_Seria = 0, 1, Ilosc_Seria) FROM pr_tob
                                          WHERE GUID = p_guid AND Def_Obj <> -4);
  CREATE OR REPLACE TEMPORARY TABLE t_top_pasted_rows AS SELECT * FROM t_top_clipboard;
  UPDATE t_top_pasted_rows o JOIN (SELECT idn, ROW_NUMBER() OVER (ORDER BY lp_int, idn) AS nr FROM t_top_clipboard) c
    USING (idn)
    SET o.lp_int = 5 * (v_last + c.nr);
  UPDATE t_top_pasted_rows
    SET idn = 0, GUID = _New_GUID(), idnNG = IFNULL(v_case, ''), TobGUID = p_guid, Commision_GUID = NULL, pr_krpo_GUID = '',
        zrealizowano = 0, rodzaj_typ = 0, ver = '', typ_zmiany = '', nr_zmiany = '', `localtime` = NOW(6),
        lp_vc = CONCAT(REGEXP_REPLACE(lp_vc, '[0-9]', ''), LPAD(lp_int, GREATEST(3, LENGTH(lp_int)), '0')),
        pr_ilosc_seria = IFNULL(v_pieces, pr_ilosc_seria),
        ilosc = pr_TOP_Hours(pr_ilosc_mul, pr_ilosc_in, pr_ilosc_seria, pr_ilosc_add),
        wartnet = ROUND(ilosc * cenanet, 4);
END //

CREATE OR REPLACE PROCEDURE pr_GetOneTOBAndChild(p_guid varchar(38))
  SELECT t.Symbol, t.Nazwa, t.GUID
  FROM (SELECT p_guid AS GUID UNION SELECT GUID FROM pr_tob WHERE ParentGUID = p_guid AND p_guid <> ''
        UNION SELECT GUID FROM pr_tob WHERE ParentGUID_tech = p_guid AND p_guid <> '') near
    JOIN pr_tob t ON t.GUID = near.GUID
  WHERE t.Def_Obj <> -4 ORDER BY t.GUID <> p_guid, t.Def_Obj DESC, LPAD(t.Nr_Poz, 12, '0'), t.Symbol //

CREATE OR REPLACE PROCEDURE pr_TOP_Create_Temp_Top(p_order_guid varchar(38), p2 boolean, p3 boolean)
  CREATE OR REPLACE TEMPORARY TABLE temp_pr_top_view AS
    SELECT o.GUID, o.TobGUID, t.Rysunek_GUID, o.towrsymb AS operacja, o.towrnazwa AS kod_op, o.rcpoGUID,
           o.IsFree AS is_free
    FROM pr_tob t JOIN v_pr_operations o ON o.TobGUID = t.GUID
    WHERE t.Case_GUID = p_order_guid AND t.Def_Obj <> -4 //

DELIMITER ;
