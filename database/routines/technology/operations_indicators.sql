-- Indicator operations: work that is planned for a whole sub-order from its tonnes, square metres and pieces, and
-- stands on the root of its tree. Marking stands on the elements.

DELIMITER //

-- What is to be coated of a sub-order.
CREATE OR REPLACE FUNCTION pr_TOP_Coated_Area(p_case_guid varchar(38)) RETURNS decimal(18,6) READS SQL DATA
  RETURN (SELECT IFNULL(SUM(Ilosc_Seria * DoPokrycia_J), 0) FROM v_pr_tob
          WHERE Case_GUID = p_case_guid AND Def_Obj = 2) //

-- t_top_indicators: what each template is reckoned from, in tonnes, square metres or pieces of the whole sub-order. The
-- classes of pressing go by the mass of one piece.
CREATE OR REPLACE PROCEDURE _TOP_Indicators(p_case_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_top_indicators (PRIMARY KEY (rcpoGUID)) AS
    SELECT r.GUID AS rcpoGUID, CAST(IFNULL(SUM(CASE r.GUID
        WHEN 'rcpo_PAL' THEN IF(t.Ilosc_J <= 100, t.ilosc_C_total / 1000, 0)
        WHEN 'rcpo_PAL1' THEN IF(t.Ilosc_J > 100 AND t.Ilosc_J <= 500, t.ilosc_C_total / 1000, 0)
        WHEN 'rcpo_PAL2' THEN IF(t.Ilosc_J > 500 AND t.Ilosc_J <= 2000, t.ilosc_C_total / 1000, 0)
        WHEN 'rcpo_PAL3' THEN IF(t.Ilosc_J > 2000, t.ilosc_C_total / 1000, 0)
        WHEN 'rcpo_LS' THEN IF(t.wyroznik_grubosc = 0, t.pow_pokr_C, 0)
        WHEN 'rcpo_LAP' THEN IF(t.wyroznik_grubosc = 1, t.Ilosc_Seria * t.DoPokrycia_J, 0)
        WHEN 'rcpo_RC3' THEN t.Ilosc_Seria
        ELSE IF(r.GUID IN ('rcpo_KPL', 'rcpo_TR'), t.ilosc_C_total / 1000, t.Ilosc_Seria * t.DoPokrycia_J) END),
          0) AS decimal(18,6)) AS Ilosc_We
    FROM rcpo r LEFT JOIN v_pr_tob t ON t.Case_GUID = p_case_guid
      AND t.Def_Obj = IF(r.GUID IN ('rcpo_LS', 'rcpo_LAP'), 3, 2)
    WHERE r.GUID IN ('rcpo_PAL', 'rcpo_PAL1', 'rcpo_PAL2', 'rcpo_PAL3', 'rcpo_KPL', 'rcpo_LS', 'rcpo_LAP', 'rcpo_LAP1',
                     'rcpo_MH_MR', 'rcpo_TR', 'rcpo_RC3')
    GROUP BY r.GUID //

CREATE OR REPLACE PROCEDURE pr_InfoMasyPowTOB(p_case_guid varchar(38), p2 varchar(255))
BEGIN
  CALL _TOP_Indicators(p_case_guid);
  SELECT * FROM t_top_indicators;
END //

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
  ELSEIF p_quantity <= (SELECT SUM(QuantityOnCards) FROM v_pr_pieces
                        WHERE TobGUID = v_root AND rcpoGUID = p_rcng_guid AND NOT IsFree) THEN
    CALL _Raise(CONCAT('Operacja "', v_name, '" jest już na karcie w takiej ilości i nie można jej naliczyć na nowo.'));
  END IF;
  CALL _TOP_Indicators(p_case_guid);
  CALL _TOP_Plan_Indicator(p_case_guid, v_root, p_rcng_guid, p_quantity);
END //

-- Ilosc_Pierwotna is the quantity while that is what t_top_indicators says.
CREATE OR REPLACE PROCEDURE _TOP_Plan_Indicator(p_case_guid varchar(38), p_root varchar(38), p_template varchar(38),
                                                p_quantity decimal(18,6))
BEGIN
  DELETE FROM v_pr_operations WHERE TobGUID = p_root AND rcpoGUID = p_template AND IsFree;
  CALL _TOP_New_Operations();
  INSERT INTO t_top_new (TobGUID, rcpoGUID, input)
    SELECT GUID, p_template, ROUND(p_quantity / IF(Ilosc_Seria = 0, 1, Ilosc_Seria), 6) FROM pr_tob WHERE GUID = p_root;
  CALL _TOP_Leave_Cards();
  CALL _TOP_Add_Operations();
  UPDATE v_pr_operations o LEFT JOIN t_top_indicators i ON i.rcpoGUID = o.rcpoGUID AND i.Ilosc_We = p_quantity
    SET o.Ilosc_Pierwotna = IFNULL(i.Ilosc_We, 0)
    WHERE o.TobGUID = p_root AND o.rcpoGUID = p_template;
  CALL pr_TOB_Ustaw_Marszruty(p_case_guid, p_root);
END //

-- The operation that waits gets what isn't on cards; its norm, place and remarks are the technologist's. False when
-- there is none to give it to.
CREATE OR REPLACE FUNCTION _TOP_Follow_Quantity(p_tob varchar(38), p_template varchar(38), p_quantity decimal(18,6),
                                                p_reckoned decimal(18,6))
  RETURNS boolean MODIFIES SQL DATA
BEGIN
  DECLARE v_free int;
  DECLARE v_operation varchar(38);
  DECLARE v_rest decimal(18,6);
  SELECT SUM(IsFree), MAX(IF(IsFree, GUID, '')), p_quantity - SUM(QuantityOnCards) INTO v_free, v_operation, v_rest
    FROM v_pr_pieces WHERE TobGUID = p_tob AND rcpoGUID = p_template;
  IF v_free <> 1 OR v_rest <= 0 THEN
    RETURN FALSE;
  END IF;
  UPDATE zmpo SET pr_ilosc_in = ROUND(v_rest / IF(pr_ilosc_seria = 0, 1, pr_ilosc_seria), 6) WHERE GUID = v_operation;
  UPDATE zmpo SET ilosc = pr_TOP_Hours(pr_ilosc_mul, pr_ilosc_in, pr_ilosc_seria, pr_ilosc_add),
                  wartnet = ROUND(pr_TOP_Hours(pr_ilosc_mul, pr_ilosc_in, pr_ilosc_seria, pr_ilosc_add) * cenanet, 4)
                    WHERE GUID = v_operation;
  UPDATE v_pr_operations SET Ilosc_Pierwotna = p_reckoned WHERE TobGUID = p_tob AND rcpoGUID = p_template;
  RETURN TRUE;
END //

-- After a change of the tree: what was reckoned from its masses and areas is reckoned anew, but for quantities that
-- somebody has typed.
CREATE OR REPLACE PROCEDURE _TOP_Indicators_Follow(p_case_guid varchar(38))
  IF EXISTS (SELECT 1 FROM v_pr_pieces WHERE Case_GUID = p_case_guid AND IsReckoned) THEN
    CALL _TOP_Indicators(p_case_guid);
    FOR o IN (SELECT i.rcpoGUID, i.Ilosc_We, p.TobGUID FROM t_top_indicators i JOIN (
                SELECT o.TobGUID, o.rcpoGUID, MAX(o.Ilosc_Pierwotna) AS reckoned, SUM(o.PlannedQuantity) AS planned,
                       SUM(o.QuantityOnCards) AS on_cards
                FROM v_pr_pieces o JOIN pr_tob t ON t.GUID = o.TobGUID AND t.Def_Obj = 8
                WHERE o.Case_GUID = p_case_guid AND o.IsReckoned
                GROUP BY o.TobGUID, o.rcpoGUID) p USING (rcpoGUID)
              WHERE i.Ilosc_We <> p.reckoned
                AND (ABS(p.planned - GREATEST(p.reckoned, p.on_cards)) < 0.001 OR ABS(p.planned - i.Ilosc_We) < 0.001))
                  DO
      IF NOT _TOP_Follow_Quantity(o.TobGUID, o.rcpoGUID, o.Ilosc_We, o.Ilosc_We) THEN
        CALL _TOP_Plan_Indicator(p_case_guid, o.TobGUID, o.rcpoGUID, o.Ilosc_We);
      END IF;
    END FOR;
    CALL _TOP_Transport_Follow(p_case_guid);
  END IF //

CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Create_MH_MR(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  IF NOT EXISTS (SELECT 1 FROM pr_tob t JOIN v_pr_operations o ON o.TobGUID = t.GUID
                 WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 8 AND o.rcpoGUID = 'rcpo_MH_MR') THEN
    CALL pr_TOP_WSK_Create_(p_case_guid, '', 'rcpo_MH_MR', '', pr_TOP_Coated_Area(p_case_guid), 1, 0, '', TRUE);
  END IF;
END //

-- The series of this operation is the pieces to be marked.
CREATE OR REPLACE PROCEDURE pr_TOP_WSK_Create_RC(p_case_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(p_case_guid);
  DELETE o FROM pr_tob t JOIN v_pr_operations o ON o.TobGUID = t.GUID
    WHERE t.Case_GUID = p_case_guid AND t.Def_Obj = 2 AND o.rcpoGUID = 'rcpo_RC3' AND o.IsFree;
  CALL _TOP_New_Operations();
  INSERT INTO t_top_new (TobGUID, rcpoGUID, input, pieces)
    SELECT GUID, 'rcpo_RC3', 1, LEAST(Ilosc_do_cechowania, Ilosc_Seria) FROM pr_tob
    WHERE Case_GUID = p_case_guid AND Def_Obj = 2 AND Ilosc_do_cechowania > 0;
  CALL _TOP_Leave_Cards();
  CALL _TOP_Add_Operations();
  CALL pr_TOB_Ustaw_Marszruty(p_case_guid, '');
END //

DELIMITER ;
