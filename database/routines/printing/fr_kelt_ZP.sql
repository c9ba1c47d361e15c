-- Printouts of production orders.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_ZP(p_action varchar(100), p_order_guid varchar(38), p_scenario varchar(100),
                                       p_option varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255))
  CASE p_action
  WHEN 'MODE01' THEN
    SELECT * FROM v_production_lines WHERE idnNG = p_order_guid ORDER BY Kat5, TowrSymb;
  WHEN 'ZP_ALL_NG_DEFAULT' THEN
    SELECT * FROM v_print_zmng WHERE GUID = p_order_guid;
  WHEN 'ZP_ALL_PO_DEFAULT' THEN
    SELECT * FROM v_print_zmpo
    WHERE idnNG = p_order_guid AND opakowanie_zwrotne = 0 AND transza_zamow = IF(p_option = '', transza_zamow, p_option)
    ORDER BY MagTyp, LP, GUID;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_ZP', p_action);
  END CASE //

DELIMITER ;
