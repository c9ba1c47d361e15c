-- Numbered pieces of goods.

DELIMITER //

CREATE OR REPLACE PROCEDURE erp_instancje_tools(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                p4 varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'descr.select.msgs' THEN
    SELECT * FROM v_instance_remarks WHERE guid_instancji = p_guid ORDER BY idn;
  WHEN 'descr.select.msgs.terminal' THEN
    SELECT * FROM v_instance_remarks
    WHERE kod_kreskowy <> '' AND kod_kreskowy IN (SELECT kod_kreskowy FROM temp_terminal)
    ORDER BY towrnazwa, idn;
  ELSE
    CALL _Raise_Unknown_Action('erp_instancje_tools', p_action);
  END CASE //

DELIMITER ;
