-- The construction tree of a sub-order: its root, what is told of an object, and when one may go.

DELIMITER //

-- The object of that kind that a sub-order has once; empty when there is none.
CREATE OR REPLACE FUNCTION pr_GetPersistantTOB(p_case_guid varchar(38), p_def_obj int, p_create boolean)
RETURNS varchar(38)
BEGIN
  IF p_create THEN
    CALL pr_TOB_Lock(p_case_guid);
    INSERT INTO pr_tob (GUID, Case_GUID, Def_Obj, Symbol, Nazwa, Img_Idx)
      SELECT _New_GUID(), C.GUID, K.IDN, LEFT(C.nrwewn, 150), LEFT(C.Temat, 255), K.Img_Idx
      FROM v_crm_sub_orders C JOIN pr_techn_def_obj K ON K.IDN = p_def_obj AND K.Parent_Obj = 0
      WHERE C.GUID = p_case_guid
        AND NOT EXISTS (SELECT 1 FROM pr_tob WHERE Case_GUID = p_case_guid AND Def_Obj = p_def_obj);
  END IF;
  RETURN IFNULL((SELECT GUID FROM pr_tob WHERE Case_GUID = p_case_guid AND Def_Obj = p_def_obj ORDER BY idn LIMIT 1),
                '');
END //

CREATE OR REPLACE FUNCTION pr_GetPersistantTOB_ForCase_GUID(p_case_guid varchar(38), p_def_obj int, p3 boolean)
RETURNS varchar(38)
  RETURN pr_GetPersistantTOB(p_case_guid, p_def_obj, TRUE) //

CREATE OR REPLACE PROCEDURE TOB_AppendRootElement(p_case_guid varchar(38), p_def_obj int)
BEGIN
  DECLARE v_root varchar(38);
  IF NOT EXISTS (SELECT 1 FROM pr_tob WHERE Case_GUID = p_case_guid) THEN
    CALL _Zlec_Keep_Header(p_case_guid);
    SET v_root = pr_GetPersistantTOB(p_case_guid, p_def_obj, TRUE);
  END IF;
END //

-- The element of a detail; those of all details of a series; the members of a sub-assembly.
CREATE OR REPLACE FUNCTION pr_TOB_GetElementyParent(p_guid varchar(38), p_def_obj int, p3 varchar(255))
RETURNS varchar(255) READS SQL DATA
  RETURN LEFT(IFNULL(CASE p_def_obj
    WHEN 3 THEN (SELECT e.Symbol FROM pr_tob d JOIN pr_tob e ON e.GUID = d.ParentGUID WHERE d.GUID = p_guid)
    WHEN -2 THEN (SELECT GROUP_CONCAT(DISTINCT e.Symbol ORDER BY e.Symbol SEPARATOR ', ')
                  FROM pr_tob d JOIN pr_tob e ON e.GUID = d.ParentGUID WHERE d.GUID_serii = p_guid)
    WHEN -3 THEN (SELECT GROUP_CONCAT(Symbol ORDER BY Symbol SEPARATOR ', ') FROM pr_tob WHERE ParentGUID_tech = p_guid)
    END, ''), 255) //

CREATE OR REPLACE PROCEDURE pr_TOB_Create_Temp_Tob(p_case_guid varchar(38), p2 boolean)
  CREATE OR REPLACE TEMPORARY TABLE temp_pr_tob_view (PRIMARY KEY (GUID)) AS
    SELECT * FROM v_pr_tob WHERE Case_GUID = p_case_guid //

-- Lengths in millimetres.
CREATE OR REPLACE PROCEDURE pr_InfoAboutTOB(p_guid varchar(38))
  SELECT t.Kind, CONCAT_WS(' ', t.Def_ObjNazwa, NULLIF(t.Symbol, ''), NULLIF(t.Nazwa, '')) AS Nazwa_obj,
         IFNULL(C.Temat, '') AS ObiektNazwa, IFNULL(C.nrwewn, '') AS nr_obiektu, t.Ilosc_J, t.Ilosc_C,
         t.Rysunek_Symbol AS nr_rys, t.Wymiar_X * 1000 AS Wymiar_X, t.Wymiar_Y * 1000 AS Wymiar_Y,
         t.naddatek_minX * 1000 AS naddatek_minX, t.naddatek_maxX * 1000 AS naddatek_maxX,
         t.naddatek_minY * 1000 AS naddatek_minY, t.naddatek_maxY * 1000 AS naddatek_maxY, t.Nr_Poz, t.Symbol,
         t.Ilosc_Seria, t.shape, IFNULL(J.Nazwa, '') AS Jednostka, t.Asortyment_Nazwa, t.Atest_ID_Str AS Atest,
         t.ParamA_Str, t.marszruta, t.uwagi_techn
  FROM v_pr_tob t LEFT JOIN crm_commisions C ON C.GUID = t.Case_GUID LEFT JOIN Jednostki J ON J.idn = t.Jednostka
  WHERE t.GUID = p_guid //

-- With the pieces that each of them takes.
CREATE OR REPLACE PROCEDURE pr_TOB_GetMyParents(p_guid varchar(38))
  SELECT p.Symbol AS symbol, SUM(t.Ilosc_Seria) AS Ilosc_seria, p.Nazwa
  FROM pr_tob t JOIN pr_tob p ON p.GUID = t.ParentGUID
  WHERE (t.GUID = p_guid AND t.Def_Obj <> -2) OR (t.GUID_serii = p_guid AND p_guid <> '')
  GROUP BY p.GUID, p.Symbol, p.Nazwa ORDER BY p.Symbol //

-- Symbols that stand twice below one object. The same position in two elements is the same detail, and no fault.
CREATE OR REPLACE PROCEDURE pr_TOB_Get_Powtorzone_Symbole(p_case_guid varchar(38))
  SELECT K.Nazwa AS Obiekt, CAST(w.times AS CHAR) AS Ile, w.Symbol, IFNULL(R.Symbol, '') AS Rysunek,
         IF(P.Def_Obj = 2, P.Symbol, '') AS Element
  FROM (SELECT ParentGUID, Def_Obj, Symbol, COUNT(*) AS times FROM pr_tob
        WHERE Case_GUID = p_case_guid AND Def_Obj > 0 AND Symbol <> ''
        GROUP BY ParentGUID, Def_Obj, Symbol HAVING times > 1) w
    JOIN pr_techn_def_obj K ON K.IDN = w.Def_Obj
    LEFT JOIN pr_tob P ON P.GUID = w.ParentGUID LEFT JOIN pr_tob R ON R.GUID = P.Rysunek_GUID
  ORDER BY 4, 5, 3 //

CREATE OR REPLACE FUNCTION pr_TOB_Is_In_Production(p_guid varchar(38)) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM zmpo WHERE TobGUID = p_guid AND (IFNULL(Commision_GUID, '') <> '' OR pr_krpo_GUID <> ''))
      OR EXISTS (SELECT 1 FROM pr_krpo WHERE TobGUID = p_guid)
      OR EXISTS (SELECT 1 FROM pr_przesuniecie_mw WHERE tobGUID = p_guid)
      OR EXISTS (SELECT 1 FROM pr_kolie_po WHERE TobGUID = p_guid)
      OR EXISTS (SELECT 1 FROM crm_commisions WHERE pr_TobGUID = p_guid AND Rodzaj = 14 AND deleted = 0) //

-- Says so when more pieces of the object stand on cards than it has any more; else NULL.
CREATE OR REPLACE FUNCTION pr_TOB_More_On_Cards(p_guid varchar(38)) RETURNS text READS SQL DATA
  RETURN (SELECT CONCAT(t.Def_ObjNazwa, ' ', t.Symbol,
                        IFNULL(CONCAT(' w ', NULLIF(pr_TOB_GetElementyParent(t.GUID, t.Def_Obj, ''), '')), ''),
                        ': na kartach ', 0 + CAST(o.pieces AS double), ' szt., w dokumentacji ',
                        0 + CAST(t.Ilosc_Seria AS double))
          FROM v_pr_tob t JOIN (SELECT SUM(OnCards) AS pieces FROM v_pr_pieces WHERE TobGUID = p_guid
                                GROUP BY rcpoGUID, lp_int ORDER BY pieces DESC LIMIT 1) o
          WHERE t.GUID = p_guid AND t.Def_Obj IN (2, 3, -2, -3) AND o.pieces > t.Ilosc_Seria) //

-- What technologist and foreman must look at after the construction was changed, a line for each: details that are no
-- longer like their series, objects with fewer pieces than stand on cards, and what those on cards are like. Lines that
-- were there before the change say nothing new.
CREATE OR REPLACE FUNCTION pr_TOB_To_Look_At(p_case_guid varchar(38)) RETURNS mediumtext READS SQL DATA
  RETURN IFNULL((
    WITH on_cards AS (
      SELECT t.GUID, t.Def_Obj, t.Rysunek_Symbol, o.most > t.Ilosc_Seria AS more,
             CONCAT(t.Def_ObjNazwa, ' ', t.Symbol) AS object,
             CONCAT_WS(' ', NULLIF(t.Asortyment_Nazwa, ''), NULLIF(t.ParamA_Str, ''), NULLIF(CONCAT(CONCAT_WS(' x ',
               NULLIF(0 + CAST(t.Wymiar_X * 1000 AS double), 0), NULLIF(0 + CAST(t.Wymiar_Y * 1000 AS double), 0),
               NULLIF(0 + CAST(t.Wymiar_Z * 1000 AS double), 0)), ' mm'), ' mm')) AS made_of
      FROM (SELECT TobGUID, MAX(pieces) AS most
            FROM (SELECT TobGUID, SUM(OnCards) AS pieces FROM v_pr_pieces WHERE Case_GUID = p_case_guid
                  GROUP BY TobGUID, rcpoGUID, lp_int) operations
            GROUP BY TobGUID HAVING most > 0) o
        JOIN v_pr_tob t ON t.GUID = o.TobGUID
      WHERE t.Def_Obj IN (2, 3, -2, -3))
    SELECT GROUP_CONCAT(line ORDER BY line SEPARATOR '\n') FROM (
      SELECT CONCAT('Detal ', d.Symbol, ' w ', e.Symbol,
                    ': inny niż reszta swojej serii, ma teraz własne operacje') AS line
      FROM pr_tob d JOIN pr_tob s ON s.GUID = d.GUID_serii_byla JOIN pr_tob e ON e.GUID = d.ParentGUID
      WHERE d.Case_GUID = p_case_guid AND d.GUID_serii = ''
        AND EXISTS (SELECT 1 FROM v_pr_operations WHERE TobGUID = d.GUID)
      UNION SELECT pr_TOB_More_On_Cards(GUID) FROM on_cards WHERE more
      UNION SELECT CONCAT(object, ' rysunku ', Rysunek_Symbol, ': na kartach, a teraz to ', made_of)
      FROM on_cards WHERE Def_Obj IN (3, -2)
    ) noted), '') //

CREATE OR REPLACE PROCEDURE pr_TOB_Check_Enable_Delete(p_guid varchar(38))
  SELECT NOT pr_TOB_Is_In_Production(t.GUID) AS Enabled,
         (SELECT COUNT(*) FROM pr_tob WHERE ParentGUID = t.GUID) AS IlePotomkow,
         (SELECT COUNT(*) FROM v_pr_operations WHERE TobGUID = t.GUID) AS Ile_TOP,
         t.Status_Tob AS StatusTOB, t.Status_Top AS StatusTOP
  FROM pr_tob t WHERE t.GUID = p_guid //

CREATE OR REPLACE TRIGGER pr_tob_before_delete BEFORE DELETE ON pr_tob FOR EACH ROW
BEGIN
  IF pr_TOB_Is_In_Production(OLD.GUID) THEN
    CALL _Raise(CONCAT('Nie można usunąć obiektu "', OLD.Symbol, '": jest na karcie, przekazie albo w kolii.'));
  END IF;
  DELETE FROM v_pr_operations WHERE TobGUID = OLD.GUID;
END //

-- Fills t_tob_branch with the object and all that stands below it, in the construction or in the technology.
CREATE OR REPLACE PROCEDURE _TOB_Branch(p_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_tob_branch (PRIMARY KEY (GUID)) AS
    WITH RECURSIVE branch AS (
      SELECT GUID, Def_Obj FROM pr_tob WHERE GUID = p_guid
      UNION SELECT c.GUID, c.Def_Obj FROM branch b JOIN pr_tob c ON c.ParentGUID = b.GUID
      UNION SELECT c.GUID, c.Def_Obj FROM branch b JOIN pr_tob c ON c.ParentGUID_tech = b.GUID)
    SELECT GUID, Def_Obj FROM branch //

CREATE OR REPLACE PROCEDURE pr_wyrozniki_Set(p1 int, p_guid varchar(38), p_marker int)
BEGIN
  CALL _TOB_Branch(p_guid);
  UPDATE t_tob_branch b JOIN pr_tob t ON t.GUID = b.GUID SET t.znacznik_tob = p_marker;
END //

-- Fills t_tob_branch, without deviation cards. Scope: 0 all, 2 elements and sub-assemblies, 3 details and series.
CREATE OR REPLACE PROCEDURE _TOB_Branch_In_Scope(p_guid varchar(38), p_scope int, p_recursive int)
BEGIN
  CALL _TOB_Branch(p_guid);
  DELETE FROM t_tob_branch
    WHERE (p_recursive = 0 AND GUID <> p_guid) OR Def_Obj = -4
       OR (p_scope = 2 AND Def_Obj NOT IN (2, -3)) OR (p_scope = 3 AND Def_Obj NOT IN (3, -2));
END //

-- What stands on a card stays.
CREATE OR REPLACE PROCEDURE pr_TOP_Delete_TOP(p_guid varchar(38), p_deep int, p_scope int)
BEGIN
  DECLARE v_case varchar(38) DEFAULT (SELECT Case_GUID FROM pr_tob WHERE GUID = p_guid);
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(v_case);
  CALL _TOB_Branch_In_Scope(p_guid, p_scope, p_deep);
  DELETE o FROM t_tob_branch b JOIN v_pr_operations o ON o.TobGUID = b.GUID WHERE o.IsFree;
  CALL pr_TOB_Ustaw_Marszruty(v_case, '');
END //

DELIMITER ;
