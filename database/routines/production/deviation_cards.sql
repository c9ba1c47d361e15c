DELIMITER //

-- Deletes a deviation card with its operations; answers how many cards stand in the way.
CREATE OR REPLACE FUNCTION pr_OBUN_Deleted(p_guid varchar(38), p2 boolean) RETURNS int MODIFIES SQL DATA
BEGIN
  DECLARE v_cards int;
  CALL pr_TOB_Lock((SELECT Case_GUID FROM pr_tob WHERE GUID = p_guid AND Def_Obj = -4));
  SELECT COUNT(DISTINCT IF(o.pr_krpo_GUID = '', o.Commision_GUID, IFNULL(P.krngGUID, o.pr_krpo_GUID))) INTO v_cards
    FROM v_pr_operations o LEFT JOIN pr_krpo P ON P.GUID = o.pr_krpo_GUID AND o.pr_krpo_GUID <> ''
    WHERE o.TobGUID = p_guid AND NOT o.IsFree;
  IF v_cards = 0 THEN
    DELETE FROM pr_tob WHERE GUID = p_guid AND Def_Obj = -4;
  END IF;
  RETURN v_cards;
END //

DELIMITER ;
