-- Indicator operations: work that is planned for a whole sub-order from its tonnes, square metres and pieces, and
-- stands on the root of its tree. Marking stands on the elements.

DELIMITER //

-- What is to be coated of a sub-order.
CREATE OR REPLACE FUNCTION pr_TOP_Coated_Area(p_case_guid varchar(38)) RETURNS decimal(18,6) READS SQL DATA
  RETURN (SELECT IFNULL(SUM(Ilosc_Seria * DoPokrycia_J), 0) FROM v_pr_tob WHERE Case_GUID = p_case_guid AND Def_Obj = 2) //

-- Kilograms and square metres. The classes go by the mass of one piece.
CREATE OR REPLACE PROCEDURE pr_InfoMasyPowTOB(p_case_guid varchar(38), p2 varchar(255))
  SELECT IFNULL(SUM(IF(Def_Obj = 2 AND Ilosc_J <= 100, ilosc_C_total, 0)), 0) AS Element_Masa_Do_A,
         IFNULL(SUM(IF(Def_Obj = 2 AND Ilosc_J > 100 AND Ilosc_J <= 500, ilosc_C_total, 0)), 0) AS Element_Masa_Do_B,
         IFNULL(SUM(IF(Def_Obj = 2 AND Ilosc_J > 500 AND Ilosc_J <= 2000, ilosc_C_total, 0)), 0) AS Element_Masa_Do_C,
         IFNULL(SUM(IF(Def_Obj = 2 AND Ilosc_J > 2000, ilosc_C_total, 0)), 0) AS Element_Masa_Do_D,
         IFNULL(SUM(IF(Def_Obj = 2, ilosc_C_total, 0)), 0) AS Element_Masa_W_Zleceniu,
         IFNULL(SUM(IF(Def_Obj = 3 AND wyroznik_grubosc = 0, pow_pokr_C, 0)), 0) AS Detal_PowPokrycia_LS,
         IFNULL(SUM(IF(Def_Obj = 3 AND wyroznik_grubosc = 1, pow_pokr_C, 0)), 0) AS Detal_PowPokrycia_LAP,
         pr_TOP_Coated_Area(p_case_guid) AS Element_PowPokrycia,
         IFNULL(SUM(IF(Def_Obj = 2, Ilosc_Seria, 0)), 0) AS Element_Ilosc
  FROM pr_tob WHERE Case_GUID = p_case_guid //

-- In place of the template's earlier one. The quantity is that of the whole sub-order.
CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Create_(p_case_guid varchar(38), p2 varchar(255), p_rcng_guid varchar(38),
                                               p4 varchar(255), p_quantity decimal(18,6), p6 int, p7 int,
                                               p8 varchar(255), p9 boolean)
BEGIN
  DECLARE v_root varchar(38);
  DECLARE v_name varchar(255) DEFAULT (SELECT opis FROM rcpo WHERE GUID = p_rcng_guid AND IsTop = 1);
  CALL _Require_Transaction();
  SET v_root = pr_GetPersistantTOB(p_case_guid, 8, TRUE);
  IF v_root = '' OR v_name IS NULL THEN
    CALL _Raise('Nie ma takiego podzlecenia albo takiej definicji operacji.');
  ELSEIF p_quantity < 0 THEN
    CALL _Raise(CONCAT('Ilość dla operacji "', v_name, '" nie może być ujemna.'));
  ELSEIF EXISTS (SELECT 1 FROM zmpo WHERE TobGUID = v_root AND rcpoGUID = p_rcng_guid
                   AND (IFNULL(Commision_GUID, '') <> '' OR pr_krpo_GUID <> '')) THEN
    CALL _Raise(CONCAT('Operacja "', v_name, '" jest już na karcie i nie można jej naliczyć na nowo.'));
  END IF;
  DELETE FROM zmpo WHERE TobGUID = v_root AND rodzaj = 73 AND rcpoGUID = p_rcng_guid;
  CALL _TOP_New_Operations();
  INSERT INTO t_top_new (TobGUID, rcpoGUID, input)
    SELECT GUID, p_rcng_guid, ROUND(p_quantity / IF(Ilosc_Seria = 0, 1, Ilosc_Seria), 6) FROM pr_tob WHERE GUID = v_root;
  CALL _TOP_Add_Operations();
  CALL pr_TOB_Ustaw_Marszruty(p_case_guid, v_root);
END //

CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Create_MH_MR(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  IF NOT EXISTS (SELECT 1 FROM pr_tob t JOIN zmpo o ON o.TobGUID = t.GUID
                 WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 8 AND o.rcpoGUID = 'rcpo_MH_MR') THEN
    CALL pr_TOP_WSK_Create_(p_case_guid, '', 'rcpo_MH_MR', '', pr_TOP_Coated_Area(p_case_guid), 1, 0, '', TRUE);
  END IF;
END //

-- Its series is the pieces to be marked. An element whose marking stands on a card keeps that.
CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Create_RC(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  DELETE zmpo FROM pr_tob t JOIN zmpo ON zmpo.TobGUID = t.GUID
    WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 2 AND zmpo.rcpoGUID = 'rcpo_RC3'
      AND IFNULL(zmpo.Commision_GUID, '') = '' AND zmpo.pr_krpo_GUID = '';
  CALL _TOP_New_Operations();
  INSERT INTO t_top_new (TobGUID, rcpoGUID, input, pieces)
    SELECT GUID, 'rcpo_RC3', 1, Ilosc_do_cechowania FROM pr_tob t
    WHERE Case_GUID = p_case_guid AND Def_Obj = 2 AND Ilosc_do_cechowania > 0
      AND NOT EXISTS (SELECT 1 FROM zmpo WHERE TobGUID = t.GUID AND rcpoGUID = 'rcpo_RC3');
  CALL _TOP_Add_Operations();
  CALL pr_TOB_Ustaw_Marszruty(p_case_guid, '');
END //

DELIMITER ;
