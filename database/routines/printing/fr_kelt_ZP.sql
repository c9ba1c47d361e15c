-- Printouts of production orders.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_ZP(p_action varchar(100), p_order_guid varchar(38), p_scenario varchar(100),
                                       p_option varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255))
  CASE p_action
  WHEN 'MODE01' THEN
    SELECT * FROM v_production_lines WHERE idnNG = p_order_guid ORDER BY Kat5, TowrSymb;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_ZP', p_action);
  END CASE //

DELIMITER ;
