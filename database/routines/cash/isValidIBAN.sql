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

-- The account into which one contractor pays: the bank's base number and his own, behind two check digits.
CREATE OR REPLACE FUNCTION GetNRBbyIDN(p_base varchar(40), p_kontr_idn int, p3 boolean)
RETURNS varchar(40) DETERMINISTIC NO SQL
BEGIN
  DECLARE v_digits varchar(24) DEFAULT CONCAT(p_base, LPAD(p_kontr_idn, 24 - CHAR_LENGTH(p_base), '0'));
  DECLARE v_rest int DEFAULT CAST(CONCAT(v_digits, '252100') AS decimal(30)) % 97;
  RETURN IF(IFNULL(p_base, '') = '', '', CONCAT(LPAD(98 - v_rest, 2, '0'), v_digits));
END //

DELIMITER ;
