-- The persons of an event, who may open it, and its log.

DELIMITER //

-- Who sees an event in his calendar unless he says otherwise: whoever a term is about, who leads a meeting or a visit
-- and who takes part.
CREATE OR REPLACE FUNCTION _Is_In_Calendar(p_kind int, p_level int) RETURNS boolean DETERMINISTIC NO SQL
  RETURN p_kind IN (9, 10) OR p_kind IN (4, 5) AND p_level IN (1, 2) OR p_kind = 3 AND p_level = 2 //

-- Links the person with his contractor and hourly rate: 1, or 0 when he stood on that level already. What he links
-- himself to he has read.
CREATE OR REPLACE FUNCTION crm_Insert_crm_usr_links(p_event_guid varchar(38), p_person_guid varchar(38), p_level int,
                                                    p_link_type int) RETURNS int MODIFIES SQL DATA
BEGIN
  IF IFNULL(p_person_guid, '') = '' OR EXISTS (SELECT 1 FROM crm_usr_links WHERE commisionGUID = p_event_guid
                                               AND osoba = p_person_guid AND poziom = p_level) THEN
    RETURN 0;
  END IF;
  INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, typ, KontrGUID, Stawka_h, stan, w_terminarzu)
    SELECT p_event_guid, p_person_guid, p_level, p_link_type, IFNULL(MAX(o.kontrGUID), ''), IFNULL(MAX(o.stawka_h), 0),
           p_person_guid <=> @session.CurrOsobaGUID,
           IFNULL((SELECT _Is_In_Calendar(Rodzaj, p_level) FROM crm_commisions WHERE GUID = p_event_guid), 0)
    FROM osoby o WHERE o.GUID = p_person_guid;
  RETURN 1;
END //

CREATE OR REPLACE PROCEDURE crm_usr_links_INSERT(p_action varchar(100), p_event_guid varchar(38), p3 varchar(255),
                                                 p_person_guid varchar(38), p_level int, p_link_type int,
                                                 p7 varchar(255), p8 varchar(255), p9 varchar(255), p10 varchar(255))
BEGIN
  IF p_action <> 'insert.distinct.poziom' THEN
    CALL _Raise_Unknown_Action('crm_usr_links_INSERT', p_action);
  END IF;
  DO crm_Insert_crm_usr_links(p_event_guid, p_person_guid, p_level, p_link_type);
END //

-- What p_guid and p3 are depends on the action.
CREATE OR REPLACE PROCEDURE crm_Tools(p_action varchar(100), p_guid varchar(38), p3 text, p_person_guid varchar(38),
                                      p_date varchar(30), p_text longtext, p_hours varchar(20), p8 varchar(255))
BEGIN
  CASE
  WHEN p_action = 'USER_ACCESS_COMMS' THEN
    SELECT EXISTS (SELECT 1 FROM v_crm_visible WHERE commisionGUID = p_guid AND osobaGUID = p3)
           OR EXISTS (SELECT 1 FROM osoby WHERE GUID = p3 AND administrator <> 0) AS ACCESS_OK;
  WHEN p_action IN ('CRM_LOG_DETAL', 'CRM_LOG_DETAL.Full') THEN
    CALL _Events_Log(p_guid, p3);
  WHEN p_action = 'CRM_LOG_ADD_TIME_SHEET' THEN
    INSERT INTO crm_log (guid, commissionguid, osobaguid, modify_date, time_sheet_when, zmiana_dotyczy, jest,
                         Time_Sheet)
      VALUES (_New_GUID(), p3, p_person_guid, p_date, p_date, 'TIME_SHEET', p_text, p_hours);
  WHEN p_action = 'CRM_LOG_CHANGE_OPIS' THEN
    UPDATE crm_log SET jest = p3 WHERE guid = p_guid;
  WHEN p_action = 'CRM_LOG_MAKE_PUBLIC' THEN
    UPDATE crm_log SET publiczny = (p3 = '1') WHERE guid = p_guid;
  ELSE
    CALL _Raise_Unknown_Action('crm_Tools', p_action);
  END CASE;
END //

-- A private entry is for its author alone.
CREATE OR REPLACE PROCEDURE _Events_Log(p_event varchar(38), p_person varchar(38))
  SELECT L.idn, L.guid, L.commissionguid, L.modify_date, L.osobaguid,
         TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS NazwiskoImie, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)) AS osoba,
         CASE L.zmiana_dotyczy WHEN 'ADD_COMMENT' THEN '1. Komentarze' WHEN 'TIME_SHEET' THEN '2. Czas pracy'
                               ELSE '3. Zmiany' END AS Dotyczy_sortable,
         L.publiczny, L.zmiana_dotyczy, L.bylo, L.jest, L.log_urgent, L.log_private, L.Time_Sheet
  FROM crm_log L LEFT JOIN osoby o ON o.GUID = L.osobaguid
  WHERE L.commissionguid = p_event AND (L.log_private = 0 OR L.osobaguid = p_person)
  ORDER BY L.modify_date DESC, L.idn DESC //

-- The progress of an event that gets this status. What is done or only to be checked has all of it; what is open again or
-- rejected doesn't keep that, but has what it had before.
CREATE OR REPLACE FUNCTION _Progress_With_Status(p_status int, p_progress decimal(18,6), p_before decimal(18,6))
  RETURNS decimal(18,6) DETERMINISTIC NO SQL
  RETURN CASE WHEN p_status IN (3, 7, 13) THEN 100
              WHEN p_status IN (1, 2, 5, 8, 10, 12) AND p_progress = 100 THEN IF(p_before < 100, p_before, 0)
              ELSE p_progress END //

-- Whoever changes the status: the program, an order, or the events below. Who writes the progress too knows it.
CREATE OR REPLACE TRIGGER crm_commisions_progress BEFORE UPDATE ON crm_commisions FOR EACH ROW
  IF NEW.`Status` <> OLD.`Status` AND NEW.Progress = OLD.Progress THEN
    SET NEW.Progress = _Progress_With_Status(NEW.`Status`, OLD.Progress, OLD.Progress);
  END IF //

-- For triggers and callers outside the program, which saves a status with the event's history.
CREATE OR REPLACE PROCEDURE _Event_Set_Status(p_event varchar(38), p_status int, p_person varchar(38))
BEGIN
  CALL crm_LockTree();
  INSERT INTO crm_log (guid, commissionguid, osobaguid, modify_date, zmiana_dotyczy, bylo, jest)
    SELECT _New_GUID(), c.GUID, p_person, NOW(6), 'CHANGE_STATUS', was.statusName, now.statusName
    FROM crm_commisions c JOIN `status` now ON now.statusID = p_status
      LEFT JOIN `status` was ON was.statusID = c.`Status`
    WHERE c.GUID = p_event AND c.`Status` <> now.statusID;
  UPDATE crm_commisions SET `Status` = p_status WHERE GUID = p_event;
  CALL _Events_Climb(p_event);
END //

CREATE OR REPLACE PROCEDURE crm_web_tools(p_action varchar(100), p_event_guid varchar(38), p_status varchar(10),
                                          p_person_guid varchar(38), p5 varchar(255))
BEGIN
  IF p_action <> 'ZmienStatusDlaGUID' THEN
    CALL _Raise_Unknown_Action('crm_web_tools', p_action);
  END IF;
  CALL _Require_Transaction();
  IF NOT EXISTS (SELECT 1 FROM `status` WHERE statusID = p_status) THEN
    CALL _Raise(CONCAT('Nie ma statusu nr ', p_status, '.'));
  END IF;
  CALL _Event_Set_Status(p_event_guid, p_status, p_person_guid);
  CALL crm_CheckStatus(p_event_guid, p_status);
END //

DELIMITER ;
