-- The status of the construction or of the technology, for an object and what stands below it.

DELIMITER //

-- Steps: 0 begins, 1 lists the kinds of operations that the objects have, 2 chooses one of them, 3 sets the status.
-- With operations chosen, only objects that have one of them get it. Mode: 0 construction, 1 technology.
CREATE OR REPLACE PROCEDURE pr_TOBTOP_Status_Wizard(p_step int, p_guid varchar(38), p_scope int, p_mode int,
                                                    p_status int,
                                                    p_recursive int, p_operation_guid varchar(38))
  CASE p_step
    WHEN 0 THEN CREATE OR REPLACE TEMPORARY TABLE t_status_operations (rcpoGUID char(38) PRIMARY KEY);
    WHEN 1 THEN
      CALL _TOB_Branch_In_Scope(p_guid, p_scope, 1);
      SELECT o.rcpoGUID AS GUID, 0 AS Checked, MIN(o.towrsymb) AS towrsymb, MIN(o.towrnazwa) AS towrnazwa,
             COUNT(DISTINCT o.TobGUID) AS Obiekty
      FROM t_tob_branch b JOIN v_pr_operations o ON o.TobGUID = b.GUID GROUP BY o.rcpoGUID ORDER BY 3;
    WHEN 2 THEN INSERT IGNORE INTO t_status_operations VALUES (p_operation_guid);
    WHEN 3 THEN CALL _TOB_Set_Status(p_guid, p_scope, p_mode, p_status, p_recursive);
    ELSE CALL _Raise(CONCAT('pr_TOBTOP_Status_Wizard: nieznany krok ', p_step));
  END CASE //

CREATE OR REPLACE PROCEDURE _TOB_Set_Status(p_guid varchar(38), p_scope int, p_mode int, p_status int, p_recursive int)
BEGIN
  CALL _Require_Transaction();
  CALL pr_TOB_Lock((SELECT Case_GUID FROM pr_tob WHERE GUID = p_guid));
  CALL _TOB_Branch_In_Scope(p_guid, p_scope, p_recursive);
  IF EXISTS (SELECT 1 FROM t_status_operations) THEN
    DELETE FROM t_tob_branch WHERE NOT EXISTS (
      SELECT 1 FROM v_pr_operations o JOIN t_status_operations USING (rcpoGUID) WHERE o.TobGUID = t_tob_branch.GUID);
  END IF;
  IF p_mode = 0 THEN
    UPDATE t_tob_branch b JOIN pr_tob t ON t.GUID = b.GUID SET t.Status_Tob = p_status;
  ELSE
    UPDATE t_tob_branch b JOIN pr_tob t ON t.GUID = b.GUID SET t.Status_Top = p_status;
    -- The technology of a series is that of its details.
    UPDATE t_tob_branch b JOIN pr_tob t ON t.GUID_serii = b.GUID SET t.Status_Top = p_status WHERE b.Def_Obj = -2;
  END IF;
END //

DELIMITER ;
