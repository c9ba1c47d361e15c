-- What people did, what they changed, and which statements failed.

DELIMITER //

-- Workstations: call
CREATE OR REPLACE PROCEDURE _logpo_tools(p_action varchar(100), p_log_idn varchar(20), p3 varchar(255), p4 varchar(255))
BEGIN
  IF p_action <> 'select' THEN
    CALL _Raise_Unknown_Action('_logpo_tools', p_action);
  END IF;
  SELECT idn, idnng, fld_name, fld_DisplayLabel, old, new, prawa FROM logpo WHERE idnng = p_log_idn ORDER BY idn;
END //

CREATE OR REPLACE PROCEDURE log_Insert(p_action varchar(100), OUT p_log_idn int, p_user_guid varchar(38),
                                       p_place_id varchar(20), p_activity int, p_link_guid varchar(38),
                                       p_ip varchar(100), p_info longtext, p9 varchar(255))
BEGIN
  IF p_action <> 'INS.Session' THEN
    CALL _Raise_Unknown_Action('log_Insert', p_action);
  END IF;
  INSERT INTO log (useridn, osobaguid, miejsce, czynnosc, guidlink, ip, info, table_link, sessionid)
    VALUES (IFNULL((SELECT login FROM user_logins WHERE osobaGUID = p_user_guid), ''), IFNULL(p_user_guid, ''),
            _varINT_NOTNULL(p_place_id), p_activity, IFNULL(p_link_guid, ''), IFNULL(p_ip, ''), p_info,
            IFNULL((SELECT tabela FROM log_miejsca WHERE idn = _varINT(p_place_id)), ''), CONNECTION_ID());
  SET p_log_idn = LAST_INSERT_ID();
END //

-- Keeps a failed statement. Nothing that goes wrong here reaches the user, who already has an error before him.
-- Workstations: call
CREATE OR REPLACE PROCEDURE _Report_Error(p_version varchar(255), p_source varchar(50), p_sql longtext, p4 text,
                                          p5 text)
BEGIN
  DECLARE CONTINUE HANDLER FOR SQLEXCEPTION BEGIN END;
  -- Statements of the log-on carry digests by which somebody else could log on.
  IF NOT IFNULL(p_sql, '') REGEXP '_authorization|_user_accounts|_sys_db_logons|_sessions_APP|IDENTIFIED|haslo|Ticket'
    THEN
    INSERT INTO _db_errors (Con_ID, osobaGUID, wersja, zrodlo, tresc, arg4, arg5)
      VALUES (CONNECTION_ID(), IFNULL(@session.CurrOsobaGUID, ''), REPLACE(IFNULL(p_version, ''), '::', ':'),
              LEFT(IFNULL(p_source, ''), 32), REPLACE(p_sql, '::', ':'), p4, p5);
  END IF;
END //

DELIMITER ;
