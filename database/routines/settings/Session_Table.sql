-- The workstation's own temporary table as a statement that makes it again; no rows while there is none.

DELIMITER //

CREATE OR REPLACE PROCEDURE Session_Table(p_name varchar(64)) SQL SECURITY INVOKER
BEGIN
  DECLARE CONTINUE HANDLER FOR SQLEXCEPTION BEGIN END;
  EXECUTE IMMEDIATE CONCAT('SHOW CREATE TABLE `', REPLACE(p_name, '`', '``'), '`');
END //

DELIMITER ;
