-- What a save has changed, field by field.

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
-- states 4 for a new, 8 for a changed and 2 for a deleted row; one of several changed rows has a RowName. Every changed
-- field becomes a row of logpo.
CREATE OR REPLACE PROCEDURE log_XML_convert(p_action varchar(100), p_log_idn int, p3 varchar(255), p4 varchar(255),
                                            p5 varchar(255), p6 varchar(255), p7 varchar(255), p8 varchar(255))
BEGIN
  DECLARE v_packet longtext DEFAULT (SELECT info FROM log WHERE idn = p_log_idn);
  DECLARE v_fields, v_row, v_new, v_old, v_left, v_tag longtext;
  DECLARE v_state, v_name, v_attribute varchar(100);
  DECLARE v_row_name varchar(255);
  DECLARE v_label, v_before, v_after text;
  DECLARE v_rights varchar(255);
  DECLARE v_summary longtext;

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
      SET v_row_name = LEFT(NULLIF(_XML_Attribute(v_new, 'RowName'), ''), 50);
      SET v_left = IF(v_state IN ('2', '4', '8'), v_fields, '');
      WHILE LOCATE('<FIELD ', v_left) > 0 DO
        SET v_left = SUBSTRING(v_left, LOCATE('<FIELD ', v_left) + 6);
        SET v_tag = SUBSTRING_INDEX(v_left, '<FIELD ', 1);
        SET v_attribute = _XML_Attribute(v_tag, 'attrname');
        SET v_name = v_attribute, v_label = NULL, v_rights = '';
        IF v_tag LIKE '%" %' THEN -- a new record has a hundred fields, and most have no more than their name
          SET v_name = IFNULL(_XML_Attribute(v_tag, 'fieldname'), v_attribute),
              v_label = _XML_Attribute(v_tag, 'DisplayLabel'),
              v_rights = IFNULL(_XML_Attribute(v_tag, 'Rights'), '');
        END IF;
        SET v_before = LEFT(IFNULL(_XML_Attribute(v_old, v_attribute), ''), 16000);
        SET v_after = LEFT(IF(v_state = '2', '', IFNULL(_XML_Attribute(v_new, v_attribute), '')), 16000);
        IF BINARY v_before <> BINARY v_after THEN
          SET v_label = IFNULL(CONCAT(LEFT(v_label, 45), ' (', v_row_name, ')'), v_label);
          INSERT INTO logpo (idnng, fld_name, fld_DisplayLabel, old, new, prawa)
            VALUES (p_log_idn, v_name, IFNULL(v_label, v_name), v_before, v_after, v_rights);
          -- Lists show what has a name for people; keys, what a new or deleted record has left blank, and what not
          -- everybody may know stay in the details.
          IF v_label IS NOT NULL AND v_rights = ''
             AND (v_state = '8' OR CONCAT(v_before, v_after) NOT REGEXP '^(Nie|0|0,00|[(]brak[)]|[{].{36}[}])$') THEN
            SET v_summary = CONCAT_WS('; ', v_summary, CONCAT(v_label, ': ', IF(v_state = '8',
              CONCAT_WS(' → ', IF(v_before = '', '(brak)', LEFT(v_before, 60)),
                        IF(v_after = '', '(brak)', LEFT(v_after, 60))),
              LEFT(CONCAT(v_before, v_after), 60))));
          END IF;
        END IF;
      END WHILE;
    END WHILE;
    SET v_summary = REGEXP_REPLACE(v_summary, '[{][-0-9A-F]{36}[}]', '(pozycja bez nazwy)');
    UPDATE log SET Info_View = IFNULL(LEFT(v_summary, 4000), 'Zmiana danych') WHERE idn = p_log_idn;
  END IF;
END //

DELIMITER ;
