-- Every condition that reaches a routine as text passes here before it becomes part of a statement. Outside quoted
-- texts nothing may end the statement, hide its rest, close the brackets, assign to a variable, name a table of
-- accounts, read or write files, or keep the server busy.

DELIMITER //

CREATE OR REPLACE FUNCTION _Check_Condition(p_condition longtext) RETURNS longtext DETERMINISTIC NO SQL
BEGIN
  -- Names in backquotes stay: functions can be called by them.
  DECLARE v_plain longtext DEFAULT REGEXP_REPLACE(p_condition,
    '(`[^`]*+`)|''(?:[^''\\\\]|\\\\.|'''')*+''|"(?:[^"\\\\]|\\\\.|"")*+"', '\\1 ');
  DECLARE v_bare longtext DEFAULT REGEXP_REPLACE(v_plain, '`[^`]*+`', ' ');
  DECLARE v_refused text DEFAULT REGEXP_SUBSTR(v_plain,
    '(?i)(?<![a-z_])(INTO|LOAD_FILE|SLEEP|BENCHMARK|_user_accounts|user_account|_db_logons|com_mailer_queue)\\b');

  IF TRIM(IFNULL(p_condition, '')) = '' THEN
    RETURN '1';
  END IF;
  IF v_refused = '' THEN
    SET v_refused = REGEXP_SUBSTR(v_bare, ';|:=|--|#|/\\*|[''"`]');
  END IF;
  IF v_refused = '' AND NOT REGEXP_REPLACE(v_bare, '[^()]++', '') REGEXP '^(\\((?1)*+\\))*+$' THEN
    SET v_refused = '( )';
  END IF;
  IF v_refused <> '' THEN
    CALL _Raise(CONCAT('Warunek zawiera niedozwolony fragment: ', v_refused));
  END IF;
  RETURN CONCAT('(', p_condition, ')');
END //

DELIMITER ;
