-- Small tables that are worked out for one record, such as a contractor's turnover. The company may add its own.

DELIMITER //

CREATE OR REPLACE PROCEDURE OLAP_Functions(p_place varchar(255), p_function_id varchar(50))
  SELECT ID, Nazwa FROM olap_funkcje WHERE p_place IN ('', Grupa) AND p_function_id IN ('', ID) ORDER BY lp, ID //

-- The statement has one "?" for the key. Any workstation can write one, so it runs with the caller's privileges.
CREATE OR REPLACE PROCEDURE OLAP_showfunction(p_function_id varchar(50), p2 int, p_key varchar(38), p4 varchar(255),
                                              p5 varchar(255)) SQL SECURITY INVOKER
BEGIN
  DECLARE v_statement text DEFAULT (SELECT sql_text FROM olap_funkcje WHERE ID = p_function_id);
  IF IFNULL(v_statement, '') = '' THEN
    SIGNAL SQLSTATE '45000' SET MESSAGE_TEXT = 'Nie ma takiej funkcji analitycznej.';
  END IF;
  EXECUTE IMMEDIATE v_statement USING p_key;
END //

DELIMITER ;
