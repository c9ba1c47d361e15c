-- What people did, what they changed, and which statements failed.

DELIMITER //

-- One attribute of an XML tag; NULL when the tag lacks it.
CREATE OR REPLACE FUNCTION _XML_Attribute(p_tag longtext, p_name varchar(100)) RETURNS longtext DETERMINISTIC NO SQL
BEGIN
  DECLARE v_from int DEFAULT LOCATE(CONCAT(' ', p_name, '="') COLLATE utf8mb4_bin, p_tag);
  DECLARE v_text longtext;
  IF v_from = 0 THEN
    RETURN NULL;
  END IF;
  SET v_text = SUBSTRING_INDEX(SUBSTRING(p_tag, v_from + CHAR_LENGTH(p_name) + 3), '"', 1);
  IF LOCATE('&', v_text) = 0 THEN
    RETURN v_text;
  END IF;
  SET v_text = REPLACE(REPLACE(REPLACE(v_text, '&#9;', '\t'), '&#10;', '\n'), '&#13;', '\r');
  RETURN REPLACE(REPLACE(REPLACE(REPLACE(v_text, '&lt;', '<'), '&gt;', '>'), '&quot;', '"'), '&amp;', '&');
END //

-- Changed rows arrive as a packet of a dataset: <ROW RowState="8" name="new"><ORIGINAL name="old"/></ROW>, with the
-- states 4 for a new, 8 for a changed and 2 for a deleted row. Every changed field becomes a row of logpo.
CREATE OR REPLACE PROCEDURE log_XML_convert(p_action varchar(100), p_log_idn int, p3 varchar(255), p4 varchar(255),
                                            p5 varchar(255), p6 varchar(255), p7 varchar(255), p8 varchar(255))
BEGIN
  DECLARE v_packet longtext DEFAULT (SELECT info FROM log WHERE idn = p_log_idn);
  DECLARE v_fields, v_row, v_new, v_old, v_tag longtext;
  DECLARE v_state, v_name, v_attribute varchar(100);
  DECLARE v_field int;

  IF p_action <> 'XML2logpo.idn' THEN
    CALL _Raise_Unknown_Action('log_XML_convert', p_action);
  END IF;
  IF v_packet LIKE '%<DATAPACKET%<ROWDATA>%' THEN
    SET v_fields = SUBSTRING_INDEX(v_packet, '</FIELDS>', 1);
    SET v_packet = SUBSTRING_INDEX(v_packet, '<ROWDATA>', -1);
    WHILE LOCATE('<ROW ', v_packet) > 0 DO
      SET v_packet = SUBSTRING(v_packet, LOCATE('<ROW ', v_packet) + 4);
      SET v_row = SUBSTRING_INDEX(v_packet, '<ROW ', 1);
      SET v_new = SUBSTRING_INDEX(v_row, '>', 1);
      SET v_old = IF(LOCATE('<ORIGINAL', v_row) = 0, '', SUBSTRING_INDEX(v_row, '<ORIGINAL', -1));
      SET v_state = IFNULL(_XML_Attribute(v_new, 'RowState'), '0');
      SET v_field = IF(v_state IN ('2', '4', '8'), 2, 0);
      WHILE v_field > 0 DO
        SET v_tag = SUBSTRING_INDEX(SUBSTRING_INDEX(v_fields, '<FIELD ', v_field), '<FIELD ', -1);
        SET v_tag = CONCAT(' ', v_tag);
        SET v_attribute = _XML_Attribute(v_tag, 'attrname');
        SET v_name = IFNULL(_XML_Attribute(v_tag, 'fieldname'), v_attribute);
        INSERT INTO logpo (idnng, fld_name, fld_DisplayLabel, old, new)
          SELECT p_log_idn, v_name, IFNULL(_XML_Attribute(v_tag, 'DisplayLabel'), v_name), LEFT(IFNULL(old, ''), 16000),
                 LEFT(IFNULL(new, ''), 16000)
          FROM (SELECT _XML_Attribute(v_old, v_attribute) AS old,
                       IF(v_state = '2', NULL, _XML_Attribute(v_new, v_attribute)) AS new) changed
          WHERE NOT old <=> new;
        SET v_field = IF(SUBSTRING_INDEX(v_fields, '<FIELD ', v_field) = v_fields, 0, v_field + 1);
      END WHILE;
    END WHILE;
    -- What lists show of it.
    UPDATE log SET Info_View = (SELECT GROUP_CONCAT(CONCAT(fld_DisplayLabel, ': ', LEFT(old, 60), ' → ', LEFT(new, 60))
                                                    ORDER BY idn SEPARATOR '; ')
                                FROM logpo WHERE idnng = p_log_idn)
      WHERE idn = p_log_idn;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _logpo_tools(p_action varchar(100), p_log_idn varchar(20), p3 varchar(255), p4 varchar(255))
BEGIN
  IF p_action <> 'select' THEN
    CALL _Raise_Unknown_Action('_logpo_tools', p_action);
  END IF;
  SELECT idn, idnng, fld_name, fld_DisplayLabel, old, new FROM logpo WHERE idnng = p_log_idn ORDER BY idn;
END //

CREATE OR REPLACE PROCEDURE log_Insert(p_action varchar(100), OUT p_log_idn int, p_user_guid varchar(38),
                                       p_place_id varchar(20), p_activity int, p_link_guid varchar(38),
                                       p_ip varchar(100), p_info longtext, p9 varchar(255))
BEGIN
  IF p_action <> 'INS.Session' THEN
    CALL _Raise_Unknown_Action('log_Insert', p_action);
  END IF;
  INSERT INTO log (useridn, osobaguid, miejsce, czynnosc, guidlink, ip, info, table_link, sessionid)
    VALUES (IFNULL((SELECT login FROM _user_accounts WHERE osobaGUID = p_user_guid), ''), IFNULL(p_user_guid, ''),
            _varINT_NOTNULL(p_place_id), p_activity, IFNULL(p_link_guid, ''), IFNULL(p_ip, ''), p_info,
            IFNULL((SELECT tabela FROM log_miejsca WHERE idn = _varINT(p_place_id)), ''), CONNECTION_ID());
  SET p_log_idn = LAST_INSERT_ID();
END //

-- Keeps a failed statement. Nothing that goes wrong here reaches the user, who already has an error before him.
CREATE OR REPLACE PROCEDURE _Report_Error(p_version varchar(255), p_source varchar(50), p_sql longtext, p4 text, p5 text)
BEGIN
  DECLARE CONTINUE HANDLER FOR SQLEXCEPTION BEGIN END;
  -- Statements of the log-on carry digests by which somebody else could log on.
  IF NOT IFNULL(p_sql, '') REGEXP '_authorization|_user_accounts|_sys_db_logons|_sessions_APP|IDENTIFIED|haslo|datas' THEN
    INSERT INTO _db_errors (Con_ID, osobaGUID, wersja, zrodlo, tresc, arg4, arg5)
      VALUES (CONNECTION_ID(), IFNULL(@session.CurrOsobaGUID, ''), REPLACE(IFNULL(p_version, ''), '::', ':'),
              LEFT(IFNULL(p_source, ''), 32), REPLACE(p_sql, '::', ':'), p4, p5);
  END IF;
END //

DELIMITER ;
