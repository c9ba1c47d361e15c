-- Counters beside those of the documents' own numbers: the mail book, internal invoices.

DELIMITER //

CREATE OR REPLACE PROCEDURE auto_num_tools(p_action varchar(100), p_target varchar(50), p_rodzaj int, p4 varchar(20),
                                           p5 varchar(20), p6 varchar(20), p_type varchar(50), p_year int, p_month int,
                                           p10 varchar(255), p11 varchar(255), p12 varchar(255), p_type_2 varchar(50),
                                           p14 varchar(255), p15 varchar(255), p16 varchar(255), OUT p_number int,
                                           OUT p_text varchar(100))
BEGIN
  CASE p_action
  WHEN 'INC_NUM_TEXT' THEN
    CALL _Auto_Num_Draw(p_target, p_rodzaj, p_type, p_year, p_month, p_number, p_text);
  WHEN 'NRFVWEWN' THEN
    IF IFNULL(p_target, '') = '' THEN
      CALL _Auto_Num_Draw('NRFVWEWN', 0, '', YEAR(CURRENT_DATE), MONTH(CURRENT_DATE), p_number, p_text);
    ELSE
      SET p_number = 0, p_text = p_target;
    END IF;
    SELECT p_text AS numer;
  ELSE
    CALL _Raise_Unknown_Action('auto_num_tools', p_action);
  END CASE;
END //

-- The counter stays locked until the caller's transaction ends. Everybody queues at its definition: two who waited for a
-- new counter that is taken back could not both go on.
CREATE OR REPLACE PROCEDURE _Auto_Num_Draw(p_name varchar(255), p_kind int, p_key varchar(64), p_year int, p_month int,
                                           OUT p_number int, OUT p_text varchar(100))
BEGIN
  DECLARE v_mask varchar(64) DEFAULT '%NNNNNN/%YYYY';
  DECLARE v_year int DEFAULT p_year;
  DECLARE v_month int DEFAULT 0;
  FOR def IN (SELECT mask, wg_roku, wg_miesiaca FROM auto_num_def
              WHERE nazwa = p_name AND rodzaj IN (p_kind, 0) ORDER BY rodzaj DESC LIMIT 1 FOR UPDATE) DO
    SET v_mask = def.mask,
        v_month = IF(def.wg_miesiaca OR LOCATE('%W', def.mask), p_month, 0),
        v_year = IF(def.wg_roku OR v_month, p_year, 0);
  END FOR;
  INSERT INTO auto_num (nazwa, rodzaj, klucz, rok, miesiac, nr)
  VALUES (p_name, p_kind, p_key, v_year, v_month, LAST_INSERT_ID(1))
  ON DUPLICATE KEY UPDATE nr = LAST_INSERT_ID(nr + 1);
  SET p_number = LAST_INSERT_ID();
  SET p_text = _Auto_Num_Text(v_mask, p_number, p_year, p_month, p_key);
END //

-- A tag is "%" and a letter, repeated to the width of its number: N the number, Y the year, W the month, O the key.
CREATE OR REPLACE FUNCTION _Auto_Num_Text(p_mask varchar(64), p_number int, p_year int, p_month int, p_key varchar(64))
  RETURNS varchar(100) DETERMINISTIC
BEGIN
  DECLARE v_text, v_tag, v_value varchar(100) DEFAULT '';
  DECLARE v_width int;
  LOOP
    SET v_tag = REGEXP_SUBSTR(p_mask, '(?-i)%([A-Z])\\1*'), v_width = CHAR_LENGTH(v_tag) - 1;
    IF v_tag = '' THEN
      RETURN CONCAT(v_text, p_mask);
    END IF;
    SET v_value = CASE SUBSTRING(v_tag, 2, 1)
                  WHEN 'N' THEN LPAD(p_number, GREATEST(v_width, CHAR_LENGTH(p_number)), '0')
                  WHEN 'W' THEN LPAD(p_month, GREATEST(v_width, CHAR_LENGTH(p_month)), '0')
                  WHEN 'Y' THEN RIGHT(p_year, v_width)
                  WHEN 'O' THEN p_key
                  ELSE '' END;
    SET v_text = CONCAT(v_text, LEFT(p_mask, LOCATE(v_tag, p_mask) - 1), v_value),
        p_mask = SUBSTRING(p_mask, LOCATE(v_tag, p_mask) + v_width + 1);
  END LOOP;
END //

DELIMITER ;
