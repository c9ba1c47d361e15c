-- The account number that a contractor alone pays to: its first digits are the bank's and the company's, the last ones his
-- number, and the two in front of all check them.

DELIMITER //

CREATE OR REPLACE FUNCTION GetNRBbyIDN(p_base varchar(40), p_kontr_idn int, p3 boolean) RETURNS varchar(40) DETERMINISTIC NO SQL
BEGIN
  DECLARE v_digits varchar(40) DEFAULT CONCAT(p_base, LPAD(p_kontr_idn, GREATEST(24 - CHAR_LENGTH(p_base), 0), '0'));
  IF IFNULL(p_base, '') = '' OR CHAR_LENGTH(v_digits) <> 24 OR CHAR_LENGTH(p_kontr_idn) > 24 - CHAR_LENGTH(p_base) THEN
    RETURN '';
  END IF;
  RETURN CONCAT(LPAD(98 - CAST(CONCAT(v_digits, '252100') AS decimal(30, 0)) MOD 97, 2, '0'), v_digits);
END //

DELIMITER ;
