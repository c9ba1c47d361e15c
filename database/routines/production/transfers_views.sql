-- How far the objects of a sub-order have been made and handed on between departments.
--
-- A production department is done with an object when all of its pieces have left it; the finished goods' store (MWG)
-- when all have come in.

DELIMITER //

-- Registered transfers, a row for each line. Status: 0 all, 1 not confirmed, 2 confirmed.
CREATE OR REPLACE PROCEDURE pr_przesunieciaMW_GetView(p1 int, p_case_guid varchar(38), p_kind varchar(5), p_status int)
  SELECT w.GUID, w.GUID_Ng AS crm_GUID, w.idn AS IDN, w.nrwewn, w.Data, w.`Status` AS status,
         s.statusName AS NameStatus,
         CASE w.PodRodzaj WHEN 8 THEN 2 WHEN 4 THEN 3 ELSE 8 END AS Def_Obj, t.Symbol AS symbol, t.Nazwa AS Tob_Nazwa,
         t.Rysunek_Symbol AS rysunek, t.Element_Symbol, t.Asortyment_Nazwa AS asortyment_nazwa,
         CONCAT_WS(' / ', NULLIF(t.ParamA_Str, ''), NULLIF(t.Atest_ID_Str, '')) AS Gat_Stali_Atest,
         IFNULL(f.Symbol, w.DivisionGUIDFrom) AS Z_Wydzialu, IFNULL(d.Symbol, w.DivisionGUIDTo) AS Do_Wydzialu,
         w.ilosc, t.Ilosc_Seria, t.Ilosc_J, w.masa, w.opis
  FROM v_pr_moved w
    LEFT JOIN v_pr_tob t ON t.GUID = w.tobGUID
    LEFT JOIN `status` s ON s.statusID = w.`Status`
    LEFT JOIN erp_division_schema f ON f.GUID = w.DivisionGUIDFrom
    LEFT JOIN erp_division_schema d ON d.GUID = w.DivisionGUIDTo
  WHERE w.caseguid = p_case_guid
    AND w.PodRodzaj IN (SELECT `Value`
                        FROM (SELECT 8 AS `Value`, 'E' AS kind UNION SELECT 4, 'D' UNION SELECT 9, 'M') kinds
                        WHERE p_kind IN ('', kind))
    AND (p_status = 0 OR (w.`Status` = 3) = (p_status = 2))
  ORDER BY w.Data, w.idn, t.Rysunek_Symbol, t.Element_Symbol, LPAD(t.Symbol, 20, ' ') //

-- t_pmw_steps: for each object of that kind in the sub-orders of t_pmw_cases, the departments that it passes: by its
-- operations, or because it was handed over to them.
CREATE OR REPLACE PROCEDURE _PMW_Steps(p_def_obj int)
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_steps (PRIMARY KEY (TobGUID, divGUID)) AS
    SELECT s.TobGUID, s.divGUID, MAX(t.Ilosc_Seria) AS pieces, SUM(s.moved) AS moved, MAX(s.day) AS day
    FROM (SELECT r.TobGUID, r.divGUID, 0 AS moved, NULL AS day FROM t_pmw_cases c
          JOIN v_pr_route r ON r.Case_GUID = c.GUID
          UNION ALL
          SELECT w.tobGUID, w.divGUID, w.ilosc, IF(w.ilosc > 0, w.Data, NULL) FROM t_pmw_cases c
            JOIN v_pr_made w ON w.caseguid = c.GUID
          UNION ALL
          SELECT m.tobGUID, m.DivisionGUIDTo, 0, NULL FROM t_pmw_cases c JOIN v_pr_moved m ON m.caseguid = c.GUID
          UNION ALL
          SELECT e.GUID, 'MWG', 0, NULL FROM t_pmw_cases c JOIN pr_tob e ON e.Case_GUID = c.GUID WHERE e.Def_Obj = 2) s
      JOIN pr_tob t ON t.GUID = s.TobGUID AND t.Def_Obj = p_def_obj
    GROUP BY s.TobGUID, s.divGUID //

-- A sub-order, or those of an order; "???" is all open ones.
CREATE OR REPLACE PROCEDURE _PMW_Cases(p_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_pmw_cases (PRIMARY KEY (GUID)) AS
    SELECT GUID FROM v_crm_sub_orders WHERE GUID = p_guid
    UNION SELECT GUID FROM v_crm_sub_orders WHERE ParentGUID = p_guid AND p_guid <> '' AND deleted = 0
    UNION SELECT GUID FROM v_crm_podzlecenia_open WHERE p_guid = '???' //

-- Kind E elements, D details. Mode 0: a row for each object with six columns for every department: _T pieces to hand
-- on, _F those of them that are left, _D the last day, the pieces handed on, and both masses. Mode 1: a row for each
-- department.
CREATE OR REPLACE PROCEDURE pr_przesunieciaMW_Create_Temp_Zestawienie(p_mode int, p_case_guid varchar(38),
                                                                      p_kind varchar(5),
                                                                      p_text varchar(255))
BEGIN
  DECLARE v_bands text;
  CALL _PMW_Cases(p_case_guid);
  CALL _PMW_Steps(IF(p_kind = 'D', 3, 2));
  IF p_mode = 1 THEN
    SELECT CONCAT_WS(' ', NULLIF(t.Symbol, ''), t.Nazwa) AS TobNazwaSymbol,
           CONCAT_WS(' / ', NULLIF(t.Rysunek_Symbol, ''), NULLIF(t.Element_Symbol, '')) AS RysunekElementSymbol,
           d.Symbol AS DivSymbol,
           t.ilosc_C_total AS Masa_Total, s.moved AS ILE, s.pieces AS W_T, GREATEST(s.pieces - s.moved, 0) AS W_F,
           s.day AS W_D,
           ROUND(s.moved * t.Ilosc_J, 6) AS Masa, t.marszruta AS Route, t.GUID AS TobGUID, t.Def_Obj,
           t.Symbol AS TobSymbol,
           CONCAT_WS(' ', t.Rysunek_Symbol, t.Rysunek_Nazwa) AS GroupBySymbol,
           CAST(ROW_NUMBER() OVER (ORDER BY t.Rysunek_Symbol, t.Element_Symbol, LPAD(t.Symbol, 20, ' '), t.idn,
                                   d.Symbol = 'MWG', d.Symbol) AS int) AS LP
    FROM t_pmw_steps s JOIN v_pr_tob t ON t.GUID = s.TobGUID JOIN erp_division_schema d ON d.GUID = s.divGUID
    ORDER BY LP;
  ELSEIF p_mode = 0 THEN
    SET v_bands = (
      SELECT GROUP_CONCAT(REPLACE(REPLACE("SUM(IF(s.divGUID = '#', s.pieces, 0)) AS @_T,
          SUM(IF(s.divGUID = '#', GREATEST(s.pieces - s.moved, 0), 0)) AS @_F, MAX(IF(s.divGUID = '#', s.day, NULL)) AS @_D,
          SUM(IF(s.divGUID = '#', s.moved, 0)) AS @, ROUND(SUM(IF(s.divGUID = '#', s.pieces, 0)) * t.Ilosc_J, 6) AS Masa_To_@,
          ROUND(SUM(IF(s.divGUID = '#', s.moved, 0)) * t.Ilosc_J, 6) AS Masa_@", '#', division), '@', REPLACE(division, '-', ''))
        ORDER BY nr SEPARATOR ', ')
      FROM (SELECT seq AS nr, ELT(seq, 'W-1', 'W-2', 'W-3', 'W-4', 'W-5', 'W-6', 'W-7', 'KOO', 'MWG') AS division
            FROM seq_1_to_9) bands);
    EXECUTE IMMEDIATE CONCAT("
      SELECT CONCAT_WS(' ', NULLIF(t.Symbol, ''), t.Nazwa) AS TobSymbol,
             CONCAT_WS(' / ', NULLIF(t.Rysunek_Symbol, ''), NULLIF(t.Element_Symbol, '')) AS RysunekElementSymbol, t.Def_Obj,
             t.Ilosc_Seria AS Szt, t.Ilosc_J, t.ilosc_C_total AS Masa_Total, ", v_bands, ", t.marszruta AS Route, t.Nazwa AS TobNazwa,
             t.GUID AS TobGUID
      FROM t_pmw_steps s JOIN v_pr_tob t ON t.GUID = s.TobGUID
      GROUP BY t.GUID ORDER BY t.Rysunek_Symbol, t.Element_Symbol, LPAD(t.Symbol, 20, ' '), t.idn");
  ELSE
    CALL _Raise_Unknown_Action('pr_przesunieciaMW_Create_Temp_Zestawienie', p_mode);
  END IF;
END //

-- t_pr_pmw_przekazane_z: elements and the departments that have ("zrobione") or have not ("niezrobione") handed all on.
CREATE OR REPLACE PROCEDURE pr_pmw_przekazane_z(p_state varchar(20), p_case_guid varchar(38), p_div_guid varchar(38),
                                                p_def_obj int, p5 varchar(255), p6 varchar(255))
BEGIN
  IF p_state NOT IN ('ALL', 'zrobione', 'niezrobione') THEN
    CALL _Raise_Unknown_Action('pr_pmw_przekazane_z', p_state);
  END IF;
  CALL _PMW_Cases(p_case_guid);
  CALL _PMW_Steps(p_def_obj);
  CREATE OR REPLACE TEMPORARY TABLE t_pr_pmw_przekazane_z (PRIMARY KEY (guid)) AS
    SELECT CONCAT(s.TobGUID, s.divGUID) AS guid, C.nrwewn AS NrPodzlec, t.Rysunek_Symbol, t.Symbol, t.Nazwa,
           d.Symbol AS Wydzial,
           s.pieces AS Ilosc_Seria, s.moved AS Ilosc_Przekazana, GREATEST(s.pieces - s.moved, 0) AS Ilosc_Pozostala,
           t.ilosc_C_total AS Masa_Total, ROUND(s.moved * t.Ilosc_J, 6) AS Masa_Przekazana, s.day AS Data_Przekazu
    FROM t_pmw_steps s JOIN v_pr_tob t ON t.GUID = s.TobGUID JOIN crm_commisions C ON C.GUID = t.Case_GUID
      JOIN erp_division_schema d ON d.GUID = s.divGUID
    WHERE p_div_guid IN ('', s.divGUID) AND (p_state = 'ALL' OR (s.moved >= s.pieces) = (p_state = 'zrobione'));
END //

-- Completeness on W-1: an element is complete when W-1 has handed on all pieces of all its details. What needs no
-- technology or is made elsewhere is not waited for. Modes: 0 all, 1 complete, 2 incomplete elements; 3 details handed
-- on, 4 not, 5 all.
CREATE OR REPLACE PROCEDURE pr_Kompletacja_GetView(p_mode int, p_view int, p_case_guid varchar(38), p4 varchar(255),
                                                   p5 varchar(255), p6 varchar(255))
BEGIN
  IF p_mode NOT BETWEEN 0 AND 5 THEN
    CALL _Raise_Unknown_Action('pr_Kompletacja_GetView', p_mode);
  END IF;
  CREATE OR REPLACE TEMPORARY TABLE temp_pr_kompletacja_detale (PRIMARY KEY (GUID), KEY (Element_GUID)) AS
    SELECT t.GUID, t.Element_GUID, t.Rysunek_Symbol, t.Element_Symbol, t.Symbol AS Detal_Symbol, t.Nazwa AS Detal_Nazwa,
           t.Asortyment_Nazwa, t.Wymiar_XYZ AS Wymiar_XYZ_Str,
           CONCAT_WS(' / ', NULLIF(t.ParamA_Str, ''), NULLIF(t.Atest_ID_Str, '')) AS Gat_Stali_Atest, t.Ilosc_J,
           t.Ilosc_Seria,
           t.ilosc_C_total AS Masa_Calkowita,
           CAST(GREATEST(t.Ilosc_Seria - IFNULL(m.pieces, 0), 0) AS decimal(18,6)) AS ilosc_dowykonania,
           CAST(IFNULL(m.pieces, 0) AS decimal(18,6)) AS ilosc_wykonana,
           ROUND(IFNULL(m.pieces, 0) * t.Ilosc_J, 6) AS Masa_Wykonana
    FROM v_pr_tob t
      LEFT JOIN (SELECT tobGUID, SUM(ilosc) AS pieces FROM v_pr_made
                 WHERE caseguid = p_case_guid AND divGUID = 'W-1' GROUP BY tobGUID) m ON m.tobGUID = t.GUID
      LEFT JOIN (SELECT TobGUID, MAX(divGUID = 'W-1') AS here FROM v_pr_route WHERE Case_GUID = p_case_guid
                 GROUP BY TobGUID) r
        ON r.TobGUID = t.GUID
    WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 3 AND (IFNULL(r.here, t.no_technology = 0) OR m.pieces > 0);
  DELETE FROM temp_pr_kompletacja_detale WHERE (p_mode = 3 AND ilosc_dowykonania > 0)
    OR (p_mode = 4 AND ilosc_dowykonania = 0);

  CREATE OR REPLACE TEMPORARY TABLE temp_pr_kompletacja_elementy (PRIMARY KEY (GUID)) AS
    SELECT e.GUID, e.Rysunek_Symbol, e.Symbol AS Element_Symbol, e.Nazwa AS Element_Nazwa,
           IFNULL(e.Numery_Kart, '') AS Numery_Kart,
           e.Ilosc_J, e.Ilosc_Seria, e.ilosc_C_total AS Ilosc_C_Total
    FROM v_pr_tob e
      LEFT JOIN (SELECT Element_GUID, SUM(ilosc_dowykonania) AS to_do FROM temp_pr_kompletacja_detale
                 GROUP BY Element_GUID) d
        ON d.Element_GUID = e.GUID
    WHERE e.Case_GUID = p_case_guid AND e.Def_Obj = 2
      AND CASE p_mode WHEN 0 THEN TRUE WHEN 1 THEN IFNULL(d.to_do, 0) = 0 WHEN 2 THEN d.to_do > 0
                      ELSE d.Element_GUID IS NOT NULL END;
  DELETE d FROM temp_pr_kompletacja_detale d LEFT JOIN temp_pr_kompletacja_elementy e ON e.GUID = d.Element_GUID
    WHERE e.GUID IS NULL;
END //

DELIMITER ;
