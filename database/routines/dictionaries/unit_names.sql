-- What units are called.

DELIMITER //

CREATE OR REPLACE FUNCTION GetJednostkaStr(p_unit int) RETURNS varchar(50) READS SQL DATA
  RETURN IFNULL((SELECT Nazwa FROM Jednostki WHERE idn = p_unit), '') //

-- The unit of a norm: "godz/szt".
CREATE OR REPLACE FUNCTION GetJednostki2Str(p_unit int, p_unit_in int, p3 varchar(255))
  RETURNS varchar(100) READS SQL DATA
  RETURN CONCAT_WS('/', NULLIF(GetJednostkaStr(p_unit), ''), NULLIF(GetJednostkaStr(p_unit_in), '')) //

DELIMITER ;
