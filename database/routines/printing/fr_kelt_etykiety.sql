-- Labels of goods, a row for each. They show the price of the class p_price_class.

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_kelt_etykiety(p_action varchar(100), p_guid varchar(38), p_scenario varchar(100),
                                             p_price_class varchar(255), p5 varchar(255), p6 varchar(255))
  CASE p_action
  WHEN 'TOWR_NALEPKI' THEN
    SELECT * FROM v_goods_label WHERE GUID = p_guid AND klasa = p_price_class AND _Sees_Group(ugrpGUID);
  WHEN 'TOWR_NALEPKI_SERYJNIE' THEN
    SELECT L.* FROM t_towr chosen JOIN v_goods_label L ON L.GUID = chosen.GUID
    WHERE L.klasa = p_price_class AND _Sees_Group(L.ugrpGUID)
    ORDER BY chosen.lp;
  WHEN 'OP2' THEN
    SELECT L.*, O.ilosc, O.datawystaw, O.termin_waznosci, O.nrseryjny
    FROM oppo O JOIN v_goods_label L ON L.GUID = O.idntowr
    WHERE O.idnoper = p_guid AND O.usluga <= 0 AND L.klasa = p_price_class AND _Sees_Group(L.ugrpGUID)
    ORDER BY O.LP;
  ELSE
    CALL _Raise_Unknown_Action('fr_kelt_etykiety', p_action);
  END CASE //

DELIMITER ;
