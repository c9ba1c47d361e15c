-- What a technologist groups: details that could form a series, and elements that are put together into a sub-assembly.
-- A sub-assembly stands below a drawing; its elements name it as their parent in the technology.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_seria_PotencjalneDetaleWSeriach(p_case_guid varchar(38))
  SELECT '0' AS Checked, MIN(d.GUID) AS Detal_GUID, MIN(R.Symbol) AS Symbol_Rysunku,
         IFNULL(MIN(S.Symbol), '') AS Symbol_Serii,
         d.Nr_Poz AS nr_poz, MIN(d.Nazwa) AS Nazwa, COUNT(*) AS Ilosc_detali,
         SUM(d.GUID_serii <> '') AS Ilosc_detali_w_Serii,
         SUM(d.GUID_serii = '') AS Ilosc_detali_bez_serii,
         SUM(IF(d.GUID_serii = '', 0, d.Ilosc_Seria)) AS Ilosc_seria_w_Serii, SUM(d.Ilosc_Seria) AS Ilosc, d.Asortyment,
         IFNULL(MIN(A.Nazwa), '') AS Asortyment_Nazwa, d.ParamA, d.ParamB, d.Atest_ID AS atest_id,
         d.Rysunek_GUID AS GUID_Rysunku, MIN(d.Wymiar_XYZ) AS Wymiar_XYZ,
         SUM(d.GUID_serii = ''
             AND EXISTS (SELECT 1 FROM v_pr_operations WHERE TobGUID = d.GUID)) AS Ilosc_detali_z_operacjami,
         CAST(GROUP_CONCAT(DISTINCT E.Symbol ORDER BY E.Symbol SEPARATOR ', '
                           LIMIT 20) AS CHAR(3100)) AS Symbol_Elementu
  FROM pr_tob d JOIN pr_tob R ON R.GUID = d.Rysunek_GUID JOIN pr_tob E ON E.GUID = d.ParentGUID
    LEFT JOIN pr_tob S ON S.GUID = d.GUID_serii LEFT JOIN erp_asort_types A ON A.GUID = d.Asortyment
  WHERE d.Case_GUID = p_case_guid AND d.Def_Obj = 3 AND d.Nr_Poz NOT IN ('', '?')
  GROUP BY d.Rysunek_GUID, d.Nr_Poz, d.Asortyment, d.ParamA, d.ParamB, d.Atest_ID, d.Wymiar_X, d.Wymiar_Y, d.Wymiar_Z
  HAVING Ilosc_detali > 1
  ORDER BY MAX(d.GUID_serii <> ''), Symbol_Rysunku, LPAD(d.Nr_Poz, 12, '0') //

CREATE OR REPLACE PROCEDURE pr_TOB_Podzespol_Create(p_new_guid varchar(38), p_drawing_guid varchar(38),
                                                    p_symbol varchar(255), p_name varchar(255))
BEGIN
  INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Rysunek_GUID, Case_GUID, Def_Obj, Img_Idx, Symbol, Nazwa,
                      Ilosc_Seria, znacznik_tob)
    SELECT p_new_guid, GUID, GUID, GUID, Case_GUID, -3, 5, p_symbol, p_name, Ilosc_Seria, znacznik_tob
    FROM pr_tob WHERE GUID = p_drawing_guid AND Def_Obj = 1;
  IF ROW_COUNT() = 0 THEN
    CALL _Raise('Podzespół musi należeć do rysunku.');
  END IF;
END //

CREATE OR REPLACE PROCEDURE pr_TOB_Podzespol_GetElementy(p_guid varchar(38), p_case_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE temp_podzespol (PRIMARY KEY (TobGUID)) AS
    SELECT CAST(e.ParentGUID_tech = p_guid AS INT) AS Checked, p_guid AS GUIDpodzespol, e.GUID AS TobGUID,
           e.Symbol AS SymbolElementu, e.Nazwa, e.Ilosc AS IleSztElementu, IFNULL(R.Symbol, '') AS Rysunek_Symbol,
           IFNULL(P.Symbol, '') AS Podzespol
    FROM pr_tob e LEFT JOIN pr_tob R ON R.GUID = e.Rysunek_GUID
      LEFT JOIN pr_tob P ON P.GUID = e.ParentGUID_tech AND P.Def_Obj = -3
    WHERE e.Case_GUID = p_case_guid AND e.Def_Obj = 2 //

-- Only an element of this sub-assembly is taken out. The caller has the tree summed anew.
CREATE OR REPLACE PROCEDURE pr_TOB_Podzespol_Add_To_Podzespol(p_guid varchar(38), p_element_guid varchar(38),
                                                              p_add boolean)
  UPDATE pr_tob e JOIN pr_tob P ON P.GUID = p_guid AND P.Def_Obj = -3 AND P.Case_GUID = e.Case_GUID
    SET e.ParentGUID_tech = IF(p_add, p_guid, e.ParentGUID)
    WHERE e.GUID = p_element_guid AND e.Def_Obj = 2 AND (p_add OR e.ParentGUID_tech = p_guid) //

DELIMITER ;
