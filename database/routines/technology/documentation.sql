-- What the technologist asks of a whole sub-order: what is still to do, who answers for it, where its drawings go.

DELIMITER //

-- A detail in a series has the series' technology.
CREATE OR REPLACE PROCEDURE pr_TOP_GetTOB_BezTechnologii(p_order_guid varchar(38))
  SELECT GUID, Symbol, Nazwa, Def_Obj AS Def_obj, Def_ObjNazwa, Rysunek_Symbol AS Rysunek, Element_Symbol AS Element
  FROM v_pr_tob t
  WHERE Case_GUID = p_order_guid AND Def_Obj IN (2, 3, -2, -3) AND no_technology <> 1 AND GUID_serii = ''
    AND NOT EXISTS (SELECT 1 FROM v_pr_operations WHERE TobGUID = t.GUID)
  ORDER BY Rysunek_Symbol, Element_Symbol, t.Def_Obj, LPAD(Nr_Poz, 12, '0'), Symbol //

-- Objects whose construction or technology is in that status.
CREATE OR REPLACE PROCEDURE pr_TOBTOP_Status_GetForStatus(p_order_guid varchar(38), p_status int, p3 int,
                                                          p_kind varchar(5))
  SELECT t.GUID, t.Def_ObjNazwa AS typ, CONCAT_WS(' ', NULLIF(t.Symbol, ''), t.Nazwa) AS symbolnazwa,
         t.Rysunek_Symbol AS Rysunek, t.Element_Symbol AS Element, b.DisplayValue AS Status_tob_str,
         p.DisplayValue AS Status_top_str, t.Def_Obj
  FROM v_pr_tob t
    LEFT JOIN slowniki_pierwotne b ON b.Slownik_GUID = 'PROD_STATUSY_TOB' AND b.`Value` = CAST(t.Status_Tob AS CHAR)
    LEFT JOIN slowniki_pierwotne p ON p.Slownik_GUID = 'PROD_STATUSY_TOP' AND p.`Value` = CAST(t.Status_Top AS CHAR)
  WHERE t.Case_GUID = p_order_guid AND t.Def_Obj <> -4 AND p_status IN (t.Status_Tob, t.Status_Top)
    AND p_kind IN ('', t.Kind)
  ORDER BY t.Rysunek_Symbol, t.Element_Symbol, t.Def_Obj, LPAD(t.Nr_Poz, 12, '0'), t.Symbol //

-- The persons of one level, of a group or (NULL) of any: the key of one, and the names of all.
CREATE OR REPLACE PROCEDURE _Zlec_Persons(p_order_guid varchar(38), p_level int, p_group_guid varchar(38),
                                          OUT p_guid varchar(38), OUT p_text varchar(255))
  SELECT IFNULL(MIN(o.GUID), ''),
         LEFT(IFNULL(GROUP_CONCAT(DISTINCT o.Nazwisko, ' ', o.Imie1 ORDER BY o.Nazwisko SEPARATOR ', '), ''), 255)
    INTO p_guid, p_text
  FROM crm_usr_links l JOIN osoby o ON o.GUID = l.osoba AND o.rodzaj = 1
  WHERE l.commisionGUID = p_order_guid AND l.poziom = p_level
    AND (p_group_guid IS NULL OR o.GUID IN (SELECT osobaGUID FROM grupy_osob WHERE grupaGUID = p_group_guid)) //

CREATE OR REPLACE PROCEDURE pr_GetOsobyProw_TOBTOP(p_order_guid varchar(38), OUT p_tob_guid varchar(38),
                                                   OUT p_tob_text varchar(255), OUT p_top_guid varchar(38),
                                                   OUT p_top_text varchar(255), OUT p_author_guid varchar(38),
                                                   OUT p_author_text varchar(255))
BEGIN
  CALL _Zlec_Persons(p_order_guid, 1, IFNULL(@GR_TOB, ''), p_tob_guid, p_tob_text);
  CALL _Zlec_Persons(p_order_guid, 1, IFNULL(@GR_TOP, ''), p_top_guid, p_top_text);
  CALL _Zlec_Persons(p_order_guid, 0, NULL, p_author_guid, p_author_text);
END //

-- The transport of drawings that stands on no card.
CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Delete_TR(p_order_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_order_guid);
  DELETE o FROM pr_tob t JOIN v_pr_operations o ON o.TobGUID = t.GUID
    WHERE t.Case_GUID = p_order_guid AND t.Def_Obj = 1 AND o.rcpoGUID = 'rcpo_TR' AND o.IsFree;
  CALL pr_TOB_Ustaw_Marszruty(p_order_guid, '');
END //

-- One operation for each drawing, by its mass in tonnes.
CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Create_TR(p_order_guid varchar(38))
BEGIN
  CALL pr_TOP_WSK_Delete_TR(p_order_guid);
  CALL _TOP_New_Operations();
  INSERT INTO t_top_new (TobGUID, rcpoGUID, input)
    SELECT GUID, 'rcpo_TR', ROUND(Ilosc_J / 1000, 6) FROM pr_tob WHERE Case_GUID = p_order_guid AND Def_Obj = 1;
  CALL _TOP_Leave_Cards();
  CALL _TOP_Add_Operations();
  UPDATE pr_tob t STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = t.GUID AND o.rcpoGUID = 'rcpo_TR'
    SET o.Ilosc_Pierwotna = ROUND(t.Ilosc_J / 1000, 6)
    WHERE t.Case_GUID = p_order_guid AND t.Def_Obj = 1;
END //

-- Drawings that weigh something else than their transport was planned for, unless somebody has typed another quantity
-- there.
CREATE OR REPLACE PROCEDURE _TOP_Transport_Follow(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_top_weighed (PRIMARY KEY (GUID)) AS
    SELECT t.GUID, ROUND(t.Ilosc_J / 1000, 6) AS tonnes, MAX(GREATEST(t.Ilosc_Seria, 1)) AS pieces,
           MAX(o.areaGUID) AS areaGUID, MAX(o.info) AS info
    FROM pr_tob t JOIN v_pr_pieces p ON p.TobGUID = t.GUID AND p.rcpoGUID = 'rcpo_TR' AND p.IsReckoned
      JOIN zmpo o ON o.GUID = p.GUID
    WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 1
    GROUP BY t.GUID
    HAVING tonnes <> MAX(p.Ilosc_Pierwotna)
      AND ABS(SUM(p.PlannedQuantity) - GREATEST(MAX(p.Ilosc_Pierwotna * GREATEST(t.Ilosc_Seria, 1)),
                                                SUM(p.QuantityOnCards))) < 0.001;
  DELETE FROM t_top_weighed WHERE _TOP_Follow_Quantity(GUID, 'rcpo_TR', tonnes * pieces, tonnes);
  IF EXISTS (SELECT 1 FROM t_top_weighed) THEN
    DELETE o FROM t_top_weighed w STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = w.GUID
      WHERE o.rcpoGUID = 'rcpo_TR' AND o.IsFree;
    CALL _TOP_New_Operations();
    INSERT INTO t_top_new (TobGUID, rcpoGUID, input) SELECT GUID, 'rcpo_TR', tonnes FROM t_top_weighed;
    CALL _TOP_Leave_Cards();
    CALL _TOP_Add_Operations();
    UPDATE t_top_weighed w STRAIGHT_JOIN v_pr_operations o ON o.TobGUID = w.GUID
      SET o.Ilosc_Pierwotna = w.tonnes, o.areaGUID = w.areaGUID, o.info = w.info WHERE o.rcpoGUID = 'rcpo_TR';
    CALL pr_TOB_Ustaw_Marszruty(p_case_guid, '');
  END IF;
  DROP TEMPORARY TABLE t_top_weighed;
END //

CREATE OR REPLACE PROCEDURE pr_TOP_TransportNaNawy(p_order_guid varchar(38), p_drawing_guid varchar(38),
                                                   p_area_guid varchar(38), p_bay int)
BEGIN
  CALL _Require_Transaction();
  UPDATE pr_tob SET AreaGUID = p_area_guid WHERE GUID = p_drawing_guid AND Case_GUID = p_order_guid;
  UPDATE v_pr_operations SET areaGUID = p_area_guid, info = CONCAT('Nawa ', p_bay)
    WHERE p_area_guid <> '' AND TobGUID = p_drawing_guid AND idnNG = p_order_guid AND rcpoGUID = 'rcpo_TR' AND IsFree;
  CALL pr_TOB_Ustaw_Marszruty(p_order_guid, p_drawing_guid);
END //

DELIMITER ;
