-- The tree of events. A parent's dates, hours, progress, cost and sales are those of its live children, and for some
-- kinds its status too; nothing else computes them.
--
-- Saves that touch the tree take turns, and read it with locks: a plain read would show it as it was when the save
-- began. The procedures whose names begin with "_" use no temporary table and ask for no transaction, so that triggers
-- can call them.

DELIMITER //

CREATE OR REPLACE PROCEDURE crm_LockTree()
  INSERT INTO crm_tree_lock (idn) VALUES (1) ON DUPLICATE KEY UPDATE idn = 1 //

-- The event, its line of parents, and then all else of which any of them is a part; with commas, each once.
CREATE OR REPLACE FUNCTION crm_GetAncestors(p_event varchar(38)) RETURNS text READS SQL DATA
BEGIN
  DECLARE v_found text DEFAULT '';
  DECLARE v_waiting text DEFAULT p_event;
  DECLARE v_event, v_parent varchar(38);
  DECLARE v_wholes text;
  WHILE v_waiting <> '' DO
    SET v_event = SUBSTRING_INDEX(v_waiting, ',', 1), v_waiting = SUBSTRING(v_waiting, CHAR_LENGTH(v_event) + 2);
    IF NOT FIND_IN_SET(v_event, v_found) THEN
      SET v_found = _ConcatSTR(v_found, v_event, ',');
      SELECT MAX(ParentGUID) INTO v_parent FROM crm_commisions WHERE GUID = v_event LOCK IN SHARE MODE;
      SELECT GROUP_CONCAT(Link_To) INTO v_wholes FROM crm_commision_link
        WHERE Link_From = v_event AND Link_Typ = 1 LOCK IN SHARE MODE;
      SET v_waiting = _ConcatSTR(_ConcatSTR(v_parent, v_waiting, ','), v_wholes, ',');
    END IF;
  END WHILE;
  RETURN v_found;
END //

-- An event and its line of parents alone, with commas, for lists: it waits for nobody.
CREATE OR REPLACE FUNCTION crm_GetLine(p_event varchar(38)) RETURNS text READS SQL DATA
BEGIN
  DECLARE v_line text DEFAULT '';
  DECLARE v_event varchar(38) DEFAULT p_event;
  WHILE v_event <> '' AND NOT FIND_IN_SET(v_event, v_line) DO
    SET v_line = _ConcatSTR(v_line, v_event, ',');
    SET v_event = (SELECT ParentGUID FROM crm_commisions WHERE GUID = v_event);
  END WHILE;
  RETURN v_line;
END //

-- Sums

CREATE OR REPLACE PROCEDURE crm_UpdateAggTermsParentGUID(p_event_guid varchar(38), p_down boolean)
BEGIN
  CALL _Require_Transaction();
  IF p_down THEN
    CALL _Events_Sum_Subtree(p_event_guid);
  ELSE
    CALL _Events_Climb(p_event_guid);
  END IF;
  CALL _Work_Cards_Follow_Order(p_event_guid);
END //

CREATE OR REPLACE PROCEDURE _Events_Climb(p_event varchar(38))
BEGIN
  DECLARE v_waiting text;
  DECLARE v_event varchar(38);
  CALL crm_LockTree();
  SET v_waiting = crm_GetAncestors(p_event);
  WHILE v_waiting <> '' DO
    SET v_event = SUBSTRING_INDEX(v_waiting, ',', 1), v_waiting = SUBSTRING(v_waiting, CHAR_LENGTH(v_event) + 2);
    CALL _Events_Sum(v_event);
  END WHILE;
END //

-- Children before their parents. A circle of parents can only lead back to the root.
CREATE OR REPLACE PROCEDURE _Events_Sum_Subtree(p_root varchar(38))
BEGIN
  CALL crm_LockTree();
  FOR node IN (WITH RECURSIVE below AS (
                 SELECT GUID, 0 AS depth FROM crm_commisions WHERE GUID = p_root
                 UNION ALL
                 SELECT c.GUID, b.depth + 1 FROM below b JOIN v_crm_live c ON c.ParentGUID = b.GUID
                   AND c.GUID <> p_root)
               SELECT GUID FROM below ORDER BY depth DESC) DO
    CALL _Events_Sum(node.GUID);
  END FOR;
END //

-- One event from its own values and the sums that its children have already. Children without hours, such as notes,
-- tell nothing of its progress.
CREATE OR REPLACE PROCEDURE _Events_Sum(p_event varchar(38))
BEGIN
  DECLARE v_children int;
  DECLARE v_start, v_end datetime;
  DECLARE v_hours, v_progress, v_cost, v_sold decimal(18, 6);
  SELECT COUNT(*), MIN(AGG_StartTime), MAX(AGG_EndTime), IFNULL(SUM(AGG_Duration), 0),
         IFNULL(ROUND(SUM(AGG_Progress * AGG_Duration) / NULLIF(SUM(AGG_Duration), 0), 4), 0),
         IFNULL(SUM(koszt_calkowity), 0), IFNULL(SUM(sprzedaz_calkowita), 0)
    INTO v_children, v_start, v_end, v_hours, v_progress, v_cost, v_sold
    FROM v_crm_live WHERE ParentGUID = p_event LOCK IN SHARE MODE;
  IF v_children > 0 THEN
    CALL _Events_Follow_Status(p_event);
  END IF;
  -- Each assignment sees those before it.
  UPDATE crm_commisions
    SET AGG_StartTime = IFNULL(v_start, StartTime), AGG_EndTime = IFNULL(v_end, EndTime),
        AGG_Duration = Duration + v_hours,
        AGG_Progress = CASE WHEN v_hours <> 0 THEN v_progress WHEN `Status` IN (3, 4, 8, 11) THEN 100 ELSE Progress END,
        Duration_ToDo = ROUND(AGG_Duration * (100 - LEAST(GREATEST(AGG_Progress, 0), 100)) / 100, 6),
        koszt_calkowity = Koszt + koszt_wlasny + v_cost,
        koszt_calkowity_progress = ROUND(koszt_calkowity * AGG_Progress / 100, 4),
        sprzedaz_calkowita = sprzedaz + v_sold,
        kwota_zysk = IF(Rodzaj = 11 AND PodRodzaj = 1, Kwota, sprzedaz_calkowita) - koszt_calkowity
    WHERE GUID = p_event;
END //

-- Plans, contracts, stages, requests, conclusions, tasks, orders and "other" events are as far as their children are,
-- unless somebody wants them not to follow. A deleted one stays rejected, as does one that nobody works on any more.
CREATE OR REPLACE PROCEDURE _Events_Follow_Status(p_event varchar(38))
BEGIN
  DECLARE v_all, v_working, v_done, v_to_check, v_highest int;
  SELECT COUNT(*), SUM(`Status` IN (2, 5, 12)), SUM(`Status` IN (3, 4, 8, 11)), SUM(`Status` IN (7, 13)), MAX(`Status`)
    INTO v_all, v_working, v_done, v_to_check, v_highest
    FROM v_crm_live WHERE ParentGUID = p_event AND no_participate_in_calc_parent < 1 LOCK IN SHARE MODE;
  UPDATE crm_commisions
    SET `Status` = CASE WHEN v_all = 1 AND v_highest IN (5, 8, 9, 10, 11, 12) THEN v_highest
                        WHEN v_done = v_all THEN IF(`Status` = 8, 8, 3)
                        WHEN v_done + v_to_check = v_all THEN 7
                        WHEN v_working + v_done + v_to_check > 0 THEN 2
                        ELSE 1 END
    WHERE GUID = p_event AND v_all > 0 AND deleted = 0 AND no_calc_children < 1
      AND (Rodzaj IN (0, 1, 2, 3, 8, 13) OR Rodzaj = 12 AND PodRodzaj = 0);
END //

-- A status that somebody has chosen stands, or he learns why it does not.
CREATE OR REPLACE PROCEDURE crm_CheckStatus(p_event_guid varchar(38), p_status int)
  IF (SELECT `Status` FROM crm_commisions WHERE GUID = p_event_guid) <> p_status THEN
    CALL _Raise(IF(p_status = 8,
      'Temu zdarzeniu podlegają inne, których jeszcze nie zakończono.\nNajpierw zakończ je albo usuń.',
      'Status tego zdarzenia wynika ze statusów zdarzeń podległych.\nZmień ich status, a ten zmieni się sam.'));
  END IF //

-- Places in the tree

CREATE OR REPLACE PROCEDURE crm_LinkToParentGUID(p_event_guid varchar(38), p_parent_guid varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL _Events_Move(p_event_guid, p_parent_guid);
END //

CREATE OR REPLACE PROCEDURE crm_Link_Tools(p_action varchar(100), p_event_guid varchar(38), p_parent_guid varchar(38),
                                           p_only_orphan varchar(255), p5 varchar(255))
BEGIN
  CALL _Require_Transaction();
  CASE p_action
  WHEN 'Link_To' THEN
    CALL _Events_Move(p_event_guid, p_parent_guid);
  WHEN 'Unlink_From' THEN
    CALL _Events_Unlink(p_event_guid, p_parent_guid);
  WHEN 'Set_Parent' THEN
    CALL _Events_Set_Parent(p_event_guid, p_parent_guid, p_only_orphan = '1');
  WHEN 'Forget' THEN
    CALL _Events_Forget(p_event_guid, p_parent_guid);
  ELSE
    CALL _Raise_Unknown_Action('crm_Link_Tools', p_action);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Events_Set_Parent(p_event varchar(38), p_parent varchar(38), p_only_orphan boolean)
BEGIN
  DECLARE v_former varchar(38);
  DECLARE v_found int;
  CALL crm_LockTree();
  SELECT MAX(ParentGUID) INTO v_former FROM crm_commisions WHERE GUID = p_event FOR UPDATE;
  SELECT COUNT(*) INTO v_found FROM crm_commisions WHERE GUID = p_parent LOCK IN SHARE MODE;
  IF v_former IS NULL THEN
    CALL _Raise('Tego zdarzenia już nie ma.');
  ELSEIF p_parent <> '' AND v_found = 0 THEN
    CALL _Raise('Zdarzenia nadrzędnego już nie ma.');
  ELSEIF FIND_IN_SET(p_event, crm_GetAncestors(p_parent)) THEN
    CALL _Raise('Zdarzenie nie może podlegać samemu sobie ani zdarzeniu, które mu podlega.');
  END IF;
  IF v_former = '' OR NOT p_only_orphan THEN
    UPDATE crm_commisions SET ParentGUID = p_parent WHERE GUID = p_event;
    CALL _Events_Climb(p_event);
    IF v_former <> p_parent THEN
      CALL _Events_Climb(v_former);
    END IF;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Events_Move(p_event varchar(38), p_parent varchar(38))
BEGIN
  CALL crm_LockTree();
  DELETE l FROM crm_commision_link l JOIN crm_commisions c ON c.GUID = l.Link_From AND c.ParentGUID = l.Link_To
    WHERE l.Link_From = p_event AND l.Link_Typ = 1 AND l.Link_To <> p_parent;
  CALL _Events_Set_Parent(p_event, p_parent, FALSE);
  IF p_parent <> '' THEN
    INSERT INTO crm_commision_link (Link_From, Link_To, Link_Typ) VALUES (p_event, p_parent, 1)
      ON DUPLICATE KEY UPDATE Link_Typ = 1;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Events_Unlink(p_event varchar(38), p_whole varchar(38))
BEGIN
  CALL crm_LockTree();
  DELETE FROM crm_commision_link WHERE Link_From = p_event AND Link_To = p_whole AND Link_Typ = 1;
  UPDATE crm_commisions SET ParentGUID = '' WHERE GUID = p_event AND ParentGUID = p_whole;
  CALL _Events_Climb(p_whole);
END //

-- The row of an event has been removed: what hung on it goes too, and its children have no parent any more.
CREATE OR REPLACE PROCEDURE _Events_Forget(p_event varchar(38), p_parent varchar(38))
BEGIN
  CALL crm_LockTree();
  IF p_event = '' OR EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = p_event) THEN
    CALL _Raise('Błąd programu: to zdarzenie nie zostało usunięte.');
  END IF;
  DELETE FROM crm_usr_links WHERE commisionGUID = p_event;
  DELETE FROM crm_log WHERE commissionguid = p_event;
  DELETE FROM oppo_budzet WHERE idnoper = p_event;
  DELETE FROM crm_commision_link WHERE Link_From = p_event OR Link_To = p_event;
  UPDATE crm_commisions SET ParentGUID = '' WHERE ParentGUID = p_event;
  CALL _Events_Climb(p_parent);
END //

DELIMITER ;
