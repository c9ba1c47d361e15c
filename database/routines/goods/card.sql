-- What the card of goods asks of the server: barcodes of our own, and ingredients with their allergens marked.

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_towr_tool(p_action varchar(100), p_towr_guid varchar(38), p3 varchar(255),
                                           p4 varchar(255), p5 varchar(255), p6 varchar(255))
BEGIN
  CASE p_action
  WHEN 'BARCODE_CREATE' THEN
    SELECT _Goods_Free_Barcode(idn) AS kod_kreskowy FROM TowrNg WHERE GUID = p_towr_guid;
  -- A company that has columns of the card calculated names them in Init and computes them in Calc.
  WHEN 'Edit_Calc.Init' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_calc_edit_towrNg (
      rodzaj        int NOT NULL COMMENT '0 given by the card, 1 calculated',
      nazwa_kolumny varchar(64) NOT NULL,
      wartosc       text,
      PRIMARY KEY (rodzaj, nazwa_kolumny));
  WHEN 'Edit_Calc.Calc' THEN
    DO 0;
  WHEN 'Edit_Calc.End' THEN
    DROP TEMPORARY TABLE IF EXISTS t_calc_edit_towrNg;
  ELSE
    CALL _Raise_Unknown_Action('kelt_towr_tool', p_action);
  END CASE;
END //

-- EAN-13 of the range for use within a company: that of the card's number, or the next that nobody has.
CREATE OR REPLACE FUNCTION _Goods_Free_Barcode(p_number bigint) RETURNS char(13) READS SQL DATA
BEGIN
  DECLARE v_code varchar(13);
  DECLARE v_sum int;
  REPEAT
    SET v_code = CONCAT('20', LPAD(p_number, 10, '0')), v_sum = 0;
    FOR place IN 1 .. 12 DO
      SET v_sum = v_sum + SUBSTRING(v_code, place, 1) * IF(place % 2 = 0, 3, 1);
    END FOR;
    SET v_code = CONCAT(v_code, (10 - v_sum % 10) % 10), p_number = p_number + 1;
  UNTIL NOT EXISTS (SELECT 1 FROM TowrNg WHERE Kod_kreskowy = v_code OR kod_kreskowy1 = v_code
                    OR Kod_kreskowy2 = v_code)
  END REPEAT;
  RETURN v_code;
END //

-- p_param names two dictionaries of words (SP.1, SP.2) and the tags round the words of each (Tag.B.n, Tag.E.n).
CREATE OR REPLACE PROCEDURE C_Kelt_TowrNg_Skladniki(p_action varchar(100), p_towr_guid varchar(38), p3 varchar(255),
                                                    p4 varchar(255), INOUT p_param text, INOUT p_sklad longtext)
BEGIN
  DECLARE v_marked longtext;
  CASE p_action
  WHEN 'Alergeny->TowrNg' THEN
    SET v_marked = _Ingredients_Marked(p_sklad, p_param);
    UPDATE TowrNg
    SET sklad = p_sklad, sklad_tag = _Ingredients_Tagged(p_sklad, p_param),
        sklad_Alert = 100 * (LENGTH(v_marked) - LENGTH(REPLACE(v_marked, _Ingredients_Mark(1), '')))
                      + LENGTH(v_marked) - LENGTH(REPLACE(v_marked, _Ingredients_Mark(2), ''))
    WHERE GUID = p_towr_guid;
  ELSE
    CALL _Raise_Unknown_Action('C_Kelt_TowrNg_Skladniki', p_action);
  END CASE;
END //

CREATE OR REPLACE FUNCTION _Ingredients_Mark(p_number int) RETURNS char(1) DETERMINISTIC NO SQL
  RETURN CHAR(p_number USING utf8mb4) //

CREATE OR REPLACE FUNCTION _Ingredients_Param(p_param text, p_name varchar(64)) RETURNS text DETERMINISTIC NO SQL
  RETURN SUBSTRING_INDEX(SUBSTRING_INDEX(CONCAT('&', p_param), CONCAT('&', p_name, '='), -1), '&', 1) //

-- Whole words of dictionary n stand between the characters n and n + 2, in which no other word can be found.
CREATE OR REPLACE FUNCTION _Ingredients_Marked(p_text longtext, p_param text) RETURNS longtext READS SQL DATA
BEGIN
  DECLARE v_words longtext;
  SET p_text = IFNULL(p_text, '');
  FOR n IN 1 .. 2 DO
    SET v_words = (SELECT GROUP_CONCAT(REGEXP_REPLACE(`Value`, '([[:punct:]])', '\\\\\\1')
                                       ORDER BY CHAR_LENGTH(`Value`) DESC SEPARATOR '|')
                   FROM slowniki_pierwotne
                   WHERE Slownik_GUID = _Ingredients_Param(p_param, CONCAT('SP.', n)) AND `Value` <> '');
    IF v_words IS NOT NULL THEN
      SET p_text = REGEXP_REPLACE(p_text, CONCAT('(?i)(?<!\\p{L})(', v_words, ')(?!\\p{L})'),
                                  CONCAT(_Ingredients_Mark(n), '\\1', _Ingredients_Mark(n + 2)));
    END IF;
  END FOR;
  RETURN p_text;
END //

CREATE OR REPLACE FUNCTION _Ingredients_Tagged(p_text longtext, p_param text) RETURNS longtext READS SQL DATA
BEGIN
  SET p_text = REPLACE(REPLACE(REPLACE(_Ingredients_Marked(p_text, p_param), '&', '&amp;'), '<', '&lt;'), '>', '&gt;');
  FOR n IN 1 .. 2 DO
    SET p_text = REPLACE(p_text, _Ingredients_Mark(n), _Ingredients_Param(p_param, CONCAT('Tag.B.', n)));
    SET p_text = REPLACE(p_text, _Ingredients_Mark(n + 2), _Ingredients_Param(p_param, CONCAT('Tag.E.', n)));
  END FOR;
  RETURN p_text;
END //

DELIMITER ;
