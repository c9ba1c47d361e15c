-- Series: equal details of one drawing that are made together. A series is an object below the drawing; its details
-- stay in their elements and name it in GUID_serii. Equal are position, assortment, parameters, certificate and size.

DELIMITER //

CREATE OR REPLACE PROCEDURE Init_temp_tob_rys(p_drawing_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE temp_tob_rys (PRIMARY KEY (GUID)) AS
    SELECT GUID, GUID_serii, Nr_Poz AS nr_poz, Asortyment, Ilosc FROM pr_tob
    WHERE Rysunek_GUID = p_drawing_guid AND Def_Obj = 3 //

CREATE OR REPLACE PROCEDURE Drop_temp_tob_rys()
  DROP TEMPORARY TABLE IF EXISTS temp_tob_rys //

-- The series that would take the detail; NULL when its drawing has none.
CREATE OR REPLACE FUNCTION pr_seria_For_Detal(p_detail_guid varchar(38)) RETURNS varchar(38) READS SQL DATA
  RETURN (SELECT MIN(s.GUID) FROM pr_tob d
            JOIN pr_tob s ON s.ParentGUID = d.Rysunek_GUID AND s.Def_Obj = -2 AND s.Nr_Poz = d.Nr_Poz
                         AND s.Asortyment = d.Asortyment AND s.ParamA = d.ParamA AND s.ParamB = d.ParamB
                         AND s.Atest_ID = d.Atest_ID AND s.Wymiar_X = d.Wymiar_X AND s.Wymiar_Y = d.Wymiar_Y
                         AND s.Wymiar_Z = d.Wymiar_Z
          WHERE d.GUID = p_detail_guid AND d.Def_Obj = 3) //

-- What is to be done with an object, however many pieces it has.
CREATE OR REPLACE FUNCTION _TOP_Work(p_guid varchar(38)) RETURNS mediumtext READS SQL DATA
  RETURN (SELECT GROUP_CONCAT(DISTINCT CONCAT_WS(' ', lp_int, rcpoGUID, areaGUID, pr_ilosc_mul, pr_ilosc_in,
                                                 pr_ilosc_add, cenanet)
                              ORDER BY lp_int, rcpoGUID SEPARATOR ';')
          FROM v_pr_operations WHERE TobGUID = p_guid) //

-- Whether the detail has nothing that its series lacks: no operations, or free ones that are just those of the series.
CREATE OR REPLACE FUNCTION _TOB_Works_Like(p_detail_guid varchar(38), p_series_guid varchar(38))
  RETURNS boolean READS SQL DATA
  RETURN NOT EXISTS (SELECT 1 FROM v_pr_pieces WHERE TobGUID = p_detail_guid AND NOT IsFree)
     AND (_TOP_Work(p_detail_guid) IS NULL OR _TOP_Work(p_detail_guid) <=> _TOP_Work(p_series_guid)) //

-- A detail in a series has the technology of the series. Operations of its own would be counted beside those, and no
-- editor would show them.
CREATE OR REPLACE PROCEDURE _TOB_Check_Series(p_case_guid varchar(38), p_series_guid varchar(38))
BEGIN
  DECLARE v_detail varchar(255) DEFAULT (
    SELECT CONCAT('Detal "', d.Symbol, '" w elemencie "', e.Symbol, '"') FROM pr_tob d
      JOIN pr_tob e ON e.GUID = d.ParentGUID
    WHERE d.GUID_serii = p_series_guid AND NOT _TOB_Works_Like(d.GUID, p_series_guid) LIMIT 1);
  IF v_detail IS NOT NULL THEN
    CALL _Raise(CONCAT(v_detail, ' ma własne operacje. Skopiuj je do schowka i usuń, zanim włączysz go do serii.'));
  END IF;
  DELETE o FROM pr_tob d STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = d.GUID WHERE d.GUID_serii = p_series_guid;
  IF ROW_COUNT() > 0 THEN
    CALL pr_TOB_Ustaw_Marszruty(p_case_guid, '');
  END IF;
END //

-- The details that t_clone_pairs names beside their series leave it, and take its operations along for their own
-- pieces.
CREATE OR REPLACE PROCEDURE _TOB_Leave_Series(p_case_guid varchar(38))
BEGIN
  UPDATE t_clone_pairs p STRAIGHT_JOIN pr_tob d ON d.GUID = p.target SET d.GUID_serii = '';
  CALL _Clone_Operations();
  CALL pr_TOB_Ustaw_Marszruty(p_case_guid, '');
END //

-- A detail that was given another position, material, size or drawing leaves its series, and returns when it is like
-- the others again and nobody has changed its work meanwhile. When all of them were, the series goes with the first.
CREATE OR REPLACE PROCEDURE _TOB_Keep_Series_Equal(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_series_left AS
    SELECT d.GUID, d.GUID_serii
    FROM (SELECT s.ParentGUID AS drawing,
                 IFNULL(MIN(IF((d.Nr_Poz, d.Asortyment, d.ParamA, d.ParamB, d.Atest_ID, d.Wymiar_X, d.Wymiar_Y,
                                d.Wymiar_Z)
                             = (s.Nr_Poz, s.Asortyment, s.ParamA, s.ParamB, s.Atest_ID, s.Wymiar_X, s.Wymiar_Y,
                                s.Wymiar_Z),
                               d.idn, NULL)), MIN(d.idn)) AS idn
          FROM pr_tob s JOIN pr_tob d ON d.GUID_serii = s.GUID
          WHERE s.Case_GUID = p_case_guid AND s.Def_Obj = -2 GROUP BY s.idn) models
      STRAIGHT_JOIN pr_tob m ON m.idn = models.idn STRAIGHT_JOIN pr_tob d ON d.GUID_serii = m.GUID_serii
    WHERE (d.Rysunek_GUID, d.Nr_Poz, d.Asortyment, d.ParamA, d.ParamB, d.Atest_ID, d.Wymiar_X, d.Wymiar_Y, d.Wymiar_Z)
       <> (models.drawing, m.Nr_Poz, m.Asortyment, m.ParamA, m.ParamB, m.Atest_ID, m.Wymiar_X, m.Wymiar_Y, m.Wymiar_Z);
  IF EXISTS (SELECT 1 FROM t_series_left) THEN
    CALL _Clone_New_Pairs();
    INSERT INTO t_clone_pairs (source, target) SELECT GUID_serii, GUID FROM t_series_left;
    UPDATE t_series_left l STRAIGHT_JOIN pr_tob d ON d.GUID = l.GUID SET d.GUID_serii_byla = l.GUID_serii;
    CALL _TOB_Leave_Series(p_case_guid);
  END IF;
  DROP TEMPORARY TABLE t_series_left;
  UPDATE pr_tob d JOIN pr_tob s ON s.GUID = d.GUID_serii_byla SET d.GUID_serii = s.GUID
    WHERE d.Case_GUID = p_case_guid AND d.GUID_serii = ''
      AND (d.Rysunek_GUID, d.Nr_Poz, d.Asortyment, d.ParamA, d.ParamB, d.Atest_ID, d.Wymiar_X, d.Wymiar_Y, d.Wymiar_Z)
        = (s.ParentGUID, s.Nr_Poz, s.Asortyment, s.ParamA, s.ParamB, s.Atest_ID, s.Wymiar_X, s.Wymiar_Y, s.Wymiar_Z)
      AND _TOB_Works_Like(d.GUID, s.GUID);
  DELETE o FROM pr_tob d STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = d.GUID
    WHERE d.Case_GUID = p_case_guid AND d.GUID_serii <> '' AND d.GUID_serii = d.GUID_serii_byla;
  IF ROW_COUNT() > 0 THEN
    CALL pr_TOB_Ustaw_Marszruty(p_case_guid, '');
  END IF;
END //

-- All free details like the given one join their series, which is made when the drawing has none.
CREATE OR REPLACE PROCEDURE pr_seria_Create_Seria_For_Rys(p_case_guid varchar(38), p_detail_guid varchar(38),
                                                          p_drawing_guid varchar(38), p_position varchar(50),
                                                          p_assortment varchar(38))
BEGIN
  DECLARE v_series varchar(38);
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  IF NOT EXISTS (SELECT 1 FROM pr_tob WHERE GUID = p_detail_guid AND Def_Obj = 3 AND Case_GUID = p_case_guid
                   AND Rysunek_GUID = p_drawing_guid AND Nr_Poz = p_position AND Asortyment = p_assortment) THEN
    CALL _Raise('Ktoś zmienił albo usunął ten detal. Odśwież dane.');
  END IF;
  SET v_series = pr_seria_For_Detal(p_detail_guid);
  IF v_series IS NULL THEN
    SET v_series = _New_GUID();
    INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj, Img_Idx, Symbol, Nazwa, Nr_Poz,
                        znacznik_tob)
      SELECT v_series, p_drawing_guid, p_drawing_guid, p_case_guid, -2, 4, Symbol, Nazwa, Nr_Poz, znacznik_tob
      FROM pr_tob WHERE GUID = p_detail_guid;
  END IF;
  UPDATE pr_tob m
    JOIN pr_tob d
      USING (Rysunek_GUID, Def_Obj, Nr_Poz, Asortyment, ParamA, ParamB, Atest_ID, Wymiar_X, Wymiar_Y, Wymiar_Z)
    SET d.GUID_serii = v_series WHERE m.GUID = p_detail_guid AND d.GUID_serii = '';
  CALL _TOB_Check_Series(p_case_guid, v_series);
  CALL _TOB_Sum_Series(p_case_guid);
END //

-- 0 done, -1 the drawing has no series for it, -2 no such detail, -3 it was in no series.
CREATE OR REPLACE FUNCTION pr_seria_Add_Detal_To_Seria(p_detail_guid varchar(38), p_add boolean) RETURNS int
BEGIN
  DECLARE v_case varchar(38) DEFAULT (SELECT Case_GUID FROM pr_tob WHERE GUID = p_detail_guid AND Def_Obj = 3);
  DECLARE v_series varchar(38);
  IF v_case IS NULL THEN
    RETURN -2;
  END IF;
  CALL pr_TOB_Lock(v_case);
  SET v_series = IF(p_add, pr_seria_For_Detal(p_detail_guid), (SELECT GUID_serii FROM pr_tob
                                                               WHERE GUID = p_detail_guid));
  IF v_series IS NULL THEN
    RETURN -1;
  ELSEIF v_series = '' THEN
    RETURN -3;
  ELSEIF p_add THEN
    UPDATE pr_tob SET GUID_serii = v_series WHERE GUID = p_detail_guid;
    CALL _TOB_Check_Series(v_case, v_series);
  ELSE
    CALL _Clone_New_Pairs();
    INSERT INTO t_clone_pairs (source, target) VALUES (v_series, p_detail_guid);
    CALL _TOB_Leave_Series(v_case);
    UPDATE pr_tob SET GUID_serii_byla = '' WHERE GUID = p_detail_guid;
  END IF;
  CALL _TOB_Sum_Series(v_case);
  RETURN 0;
END //

DELIMITER ;
