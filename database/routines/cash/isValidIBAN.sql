-- Numbers of bank accounts.

DELIMITER //

-- The rule of ISO 13616, for a number without blanks that begins with its country.
CREATE OR REPLACE FUNCTION isValidIBAN(p_account varchar(50)) RETURNS int DETERMINISTIC NO SQL
BEGIN
  DECLARE v_turned varchar(50) DEFAULT UPPER(CONCAT(SUBSTRING(p_account, 5), LEFT(p_account, 4)));
  DECLARE v_rest, v_value int DEFAULT 0;
  IF NOT IFNULL(UPPER(p_account), '') REGEXP '^(PL[0-9]{26}|(?!PL)[A-Z]{2}[0-9]{2}[A-Z0-9]{1,30})$' THEN
    RETURN 0;
  END IF;
  FOR i IN 1 .. CHAR_LENGTH(v_turned) DO
    SET v_value = CONV(SUBSTRING(v_turned, i, 1), 36, 10);
    SET v_rest = (v_rest * IF(v_value > 9, 100, 10) + v_value) % 97;
  END FOR;
  RETURN v_rest = 1;
END //

DELIMITER ;
