-- Texts, numbers and keys, for every other routine and many queries.

DELIMITER //

-- The value that a list like "&name=value&other=value&" gives to a name, empty when the name is missing.
CREATE OR REPLACE FUNCTION _Value_Of(p_values text, p_name varchar(64)) RETURNS text DETERMINISTIC NO SQL
BEGIN
  DECLARE v_list text DEFAULT CONCAT('&', SUBSTRING(p_values, LOCATE('&', p_values) + 1), '&');
  DECLARE v_from int DEFAULT LOCATE(CONCAT('&', p_name, '='), v_list);
  RETURN IF(v_from = 0, '', SUBSTRING_INDEX(SUBSTRING(v_list, v_from + CHAR_LENGTH(p_name) + 2), '&', 1));
END //

CREATE OR REPLACE FUNCTION _New_GUID() RETURNS char(38) NOT DETERMINISTIC NO SQL
  RETURN CONCAT('{', UPPER(UUID()), '}') //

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
            SUBSTRING_INDEX(SUBSTRING_INDEX(p_flags, CONCAT('<', p_section, '>'), -1), CONCAT('</', p_section, '>'),
                            1));
END //

-- Halves go away from zero. A DOUBLE 2.675 lies a trifle below its half, its decimal text does not.
CREATE OR REPLACE FUNCTION _Rnd2(p_value double) RETURNS double DETERMINISTIC NO SQL
  RETURN ROUND(CAST(p_value AS DECIMAL(38, 8)), 2) //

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

DELIMITER ;
