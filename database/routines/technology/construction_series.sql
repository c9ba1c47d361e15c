-- Series: equal details of one drawing that are made together. A series is an object below the drawing; its details
-- stay in their elements and name it in GUID_serii. Equal are position, assortment, parameters and certificate.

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
                         AND s.Atest_ID = d.Atest_ID
          WHERE d.GUID = p_detail_guid AND d.Def_Obj = 3) //

-- A detail in a series has the technology of the series. Operations of its own would be counted beside those, and no
-- editor would show them.
CREATE OR REPLACE PROCEDURE _TOB_Check_Series(p_series_guid varchar(38))
BEGIN
  DECLARE v_detail varchar(255) DEFAULT (
    SELECT CONCAT('Detal "', d.Symbol, '" w elemencie "', e.Symbol, '"') FROM pr_tob d JOIN pr_tob e ON e.GUID = d.ParentGUID
    WHERE d.GUID_serii = p_series_guid AND EXISTS (SELECT 1 FROM zmpo WHERE TobGUID = d.GUID AND rodzaj = 73) LIMIT 1);
  IF v_detail IS NOT NULL THEN
    CALL _Raise(CONCAT(v_detail, ' ma własne operacje. Skopiuj je do schowka i usuń, zanim włączysz go do serii.'));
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
  UPDATE pr_tob m JOIN pr_tob d USING (Rysunek_GUID, Def_Obj, Nr_Poz, Asortyment, ParamA, ParamB, Atest_ID)
    SET d.GUID_serii = v_series WHERE m.GUID = p_detail_guid AND d.GUID_serii = '';
  CALL _TOB_Check_Series(v_series);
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
  SET v_series = IF(p_add, pr_seria_For_Detal(p_detail_guid), '');
  IF v_series IS NULL THEN
    RETURN -1;
  ELSEIF NOT p_add AND (SELECT GUID_serii FROM pr_tob WHERE GUID = p_detail_guid) = '' THEN
    RETURN -3;
  END IF;
  UPDATE pr_tob SET GUID_serii = v_series WHERE GUID = p_detail_guid;
  IF p_add THEN
    CALL _TOB_Check_Series(v_series);
  END IF;
  CALL _TOB_Sum_Series(v_case);
  RETURN 0;
END //

DELIMITER ;
