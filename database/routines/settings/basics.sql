-- What every other routine and many queries use: messages, conditions, texts, numbers and server-wide settings.

DELIMITER //

-- Stops the statement with a message for the user.
CREATE OR REPLACE PROCEDURE _Raise(p_message text)
BEGIN
  SIGNAL SQLSTATE '45000' SET MESSAGE_TEXT = p_message;
END //

CREATE OR REPLACE PROCEDURE _Raise_Unknown_Action(p_routine varchar(64), p_action varchar(255))
BEGIN
  CALL _Raise(CONCAT('Procedura ', p_routine, ' nie zna czynności "', IFNULL(p_action, ''), '".'));
END //

-- The value that a list like "&name=value&other=value&" gives to a name, empty when the name is missing.
CREATE OR REPLACE FUNCTION _Value_Of(p_values text, p_name varchar(64)) RETURNS text DETERMINISTIC NO SQL
BEGIN
  DECLARE v_list text DEFAULT CONCAT('&', SUBSTRING(p_values, LOCATE('&', p_values) + 1), '&');
  DECLARE v_from int DEFAULT LOCATE(CONCAT('&', p_name, '='), v_list);
  RETURN IF(v_from = 0, '', SUBSTRING_INDEX(SUBSTRING(v_list, v_from + CHAR_LENGTH(p_name) + 2), '&', 1));
END //

CREATE OR REPLACE FUNCTION _New_GUID() RETURNS char(38) NOT DETERMINISTIC NO SQL
  RETURN CONCAT('{', UPPER(UUID()), '}') //

-- Every condition that reaches a routine as text passes here before it becomes part of a statement. Outside quoted
-- texts nothing may end the statement, hide its rest, close the brackets, read or write files, or keep the server busy.
CREATE OR REPLACE FUNCTION _Check_Condition(p_condition longtext) RETURNS longtext DETERMINISTIC NO SQL
BEGIN
  -- Names in backquotes stay: functions can be called by them.
  DECLARE v_plain longtext DEFAULT REGEXP_REPLACE(p_condition,
    '(`[^`]*+`)|''(?:[^''\\\\]|\\\\.|'''')*+''|"(?:[^"\\\\]|\\\\.|"")*+"', '\\1 ');
  DECLARE v_bare longtext DEFAULT REGEXP_REPLACE(v_plain, '`[^`]*+`', ' ');
  DECLARE v_refused text DEFAULT REGEXP_SUBSTR(v_plain, '(?i)\\b(INTO|LOAD_FILE|SLEEP|BENCHMARK)\\b');

  IF TRIM(IFNULL(p_condition, '')) = '' THEN
    RETURN '1';
  END IF;
  IF v_refused = '' THEN
    SET v_refused = REGEXP_SUBSTR(v_bare, ';|--|#|/\\*|[''"`]');
  END IF;
  IF v_refused = '' AND NOT REGEXP_REPLACE(v_bare, '[^()]++', '') REGEXP '^(\\((?1)*+\\))*+$' THEN
    SET v_refused = '( )';
  END IF;
  IF v_refused <> '' THEN
    CALL _Raise(CONCAT('Warunek zawiera niedozwolony fragment: ', v_refused));
  END IF;
  RETURN CONCAT('(', p_condition, ')');
END //

CREATE OR REPLACE FUNCTION _ConcatSTR(p_a text, p_b text, p_separator varchar(50)) RETURNS text DETERMINISTIC NO SQL
  RETURN IFNULL(CONCAT_WS(p_separator, NULLIF(p_a, ''), NULLIF(p_b, '')), '') //

CREATE OR REPLACE FUNCTION _ConcatSTR_NotEqu(p_a text, p_b text, p_separator varchar(50)) RETURNS text
  DETERMINISTIC NO SQL
  RETURN IF(p_a = p_b, p_a, IFNULL(CONCAT_WS(p_separator, NULLIF(p_a, ''), NULLIF(p_b, '')), '')) //

CREATE OR REPLACE FUNCTION ifnullempty(p_value text, p_replacement text) RETURNS text DETERMINISTIC NO SQL
  RETURN IF(p_value IS NULL OR p_value = '', p_replacement, p_value) //

-- One section of texts like "<Err>...</Err><War>...</War>".
CREATE OR REPLACE FUNCTION _ExtFlags(p_action varchar(100), p_flags longtext, p_section varchar(20), p4 varchar(255),
                                     p5 varchar(255)) RETURNS text DETERMINISTIC NO SQL
BEGIN
  IF p_action <> 'GET.Content' THEN
    CALL _Raise_Unknown_Action('_ExtFlags', p_action);
  END IF;
  RETURN IF(IFNULL(LOCATE(CONCAT('<', p_section, '>'), p_flags), 0) = 0, '',
            SUBSTRING_INDEX(SUBSTRING_INDEX(p_flags, CONCAT('<', p_section, '>'), -1), CONCAT('</', p_section, '>'), 1));
END //

-- Halves go away from zero. A DOUBLE 2.675 lies a trifle below its half, its decimal text does not.
CREATE OR REPLACE FUNCTION _Rnd2(p_value double) RETURNS double DETERMINISTIC NO SQL
  RETURN ROUND(CAST(p_value AS DECIMAL(38, 9)), 2) //

CREATE OR REPLACE FUNCTION _Time_From(p_unit varchar(20), p_value decimal(18, 6)) RETURNS time DETERMINISTIC NO SQL
BEGIN
  IF p_unit <> 'SECOND' THEN
    CALL _Raise_Unknown_Action('_Time_From', p_unit);
  END IF;
  RETURN SEC_TO_TIME(p_value);
END //

-- The _var functions give computed columns a type. A text counts by the number it begins with.
CREATE OR REPLACE FUNCTION _varDOUBLE(p_value varchar(255)) RETURNS double DETERMINISTIC NO SQL
  RETURN IF(p_value IS NULL, NULL,
            IFNULL(NULLIF(REGEXP_SUBSTR(p_value, '^\\s*[-+]?(\\d+\\.?\\d*|\\.\\d+)([eE][-+]?\\d+)?'), ''), 0)) //

CREATE OR REPLACE FUNCTION _varINT(p_value varchar(255)) RETURNS int DETERMINISTIC NO SQL
  RETURN IF(p_value IS NULL, NULL, IFNULL(NULLIF(REGEXP_SUBSTR(p_value, '^\\s*[-+]?\\d+(\\.\\d+)?'), ''), 0)) //

CREATE OR REPLACE FUNCTION _varINT_NOTNULL(p_value varchar(255)) RETURNS int DETERMINISTIC NO SQL
  RETURN IFNULL(NULLIF(REGEXP_SUBSTR(p_value, '^\\s*[-+]?\\d+(\\.\\d+)?'), ''), 0) //

CREATE OR REPLACE FUNCTION _varStr(p_value longtext) RETURNS varchar(255) DETERMINISTIC NO SQL
  RETURN LEFT(p_value, 255) //

CREATE OR REPLACE FUNCTION _varSTR_NOTNULL(p_value longtext) RETURNS varchar(255) DETERMINISTIC NO SQL
  RETURN IFNULL(LEFT(p_value, 255), '') //

CREATE OR REPLACE FUNCTION _varText(p_value longtext) RETURNS text DETERMINISTIC NO SQL
  RETURN p_value //

-- Server-wide settings as variables of this connection. Names of variables cannot be computed, so each has its line.
CREATE OR REPLACE PROCEDURE SetGlobals()
BEGIN
  SELECT MAX(IF(`Key` = 'Owner', `Value`, NULL)), MAX(IF(`Key` = 'OPER.DELTA.Ver', `Value`, NULL)),
         MAX(IF(`Key` = 'DOC_with_AdrLink', `Value`, NULL)), MAX(IF(`Key` = 'DOC_with_AdrLink_Odbior', `Value`, NULL)),
         MAX(IF(`Key` = 'LOGON.user_accounts_Mode', `Value`, NULL))
    INTO @session.globals.Owner, @session.globals.OPER.DELTA.Ver,
         @session.globals.DOC_with_AdrLink, @session.globals.DOC_with_AdrLink_Odbior,
         @session.globals.LOGON.user_accounts_Mode
    FROM _db_globals;
  -- The groups responsible for construction and technology.
  SELECT MAX(IF(idnuser = 'TOB', GUID, NULL)), MAX(IF(idnuser = 'TOP', GUID, NULL)) INTO @GR_TOB, @GR_TOP
    FROM osoby WHERE idnuser IN ('TOB', 'TOP') AND rodzaj = 0;
END //

-- Forms of events, kept by version; the number at the end of its name tells which version is the newest.
CREATE OR REPLACE PROCEDURE xml_form_values_tools(p_action varchar(100), p_model varchar(100), p_owner_guid varchar(38),
                                                  p_ver_from varchar(50), p_ver_to varchar(50), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'CLONE_VER' THEN
    INSERT INTO xml_form_values (GUID, Model, IsDef, Ver, Parent_GUID, Pak_FieldName, Pak_DataType, Pak_FieldType,
                                 ftString, ftBlob, ftInteger, ftFloat, ftDateTime)
      SELECT _New_GUID(), Model, IsDef, p_ver_to, Parent_GUID, Pak_FieldName, Pak_DataType, Pak_FieldType,
             ftString, ftBlob, ftInteger, ftFloat, ftDateTime
      FROM xml_form_values
      WHERE Model = p_model AND Parent_GUID = p_owner_guid AND IsDef = 0 AND Ver = p_ver_from
        AND NOT EXISTS (SELECT 1 FROM xml_form_values n
                        WHERE n.Model = p_model AND n.Parent_GUID = p_owner_guid AND n.IsDef = 0 AND n.Ver = p_ver_to);
  WHEN 'SELECT_VALUES' THEN
    SELECT Pak_FieldName, Pak_FieldType, Ver AS ver, ftString, ftBlob, ftInteger, ftFloat, ftDateTime
    FROM xml_form_values
    WHERE Model = p_model AND Parent_GUID = p_owner_guid AND IsDef = 0
      AND Ver = (SELECT v.Ver FROM xml_form_values v
                 WHERE v.Model = p_model AND v.Parent_GUID = p_owner_guid AND v.IsDef = 0
                 ORDER BY CAST(CONCAT('0', REGEXP_SUBSTR(v.Ver, '\\d+$')) AS UNSIGNED) DESC, v.Ver DESC LIMIT 1)
    ORDER BY Pak_FieldName;
  ELSE
    CALL _Raise_Unknown_Action('xml_form_values_tools', p_action);
  END CASE;
END //

DELIMITER ;
