-- How far orders are realised, and what they hold in stock.

DELIMITER //

-- What documents have moved for a position of an order; a standing one is never realised. Of an internal order only that
-- side of a transfer counts which is in its own warehouse.
CREATE OR REPLACE FUNCTION _Order_Position_Realised(p_position varchar(38)) RETURNS decimal(18,6)
  READS SQL DATA
  RETURN IFNULL((
    SELECT SUM(ABS(o.ilosc) * IF(z.MagTyp = 2, 1, -1)
               * ((d.StockDir IN (1, 2) AND (z.rodzaj <> 91 OR o.zmagazynu = z.idnmagazyn))
                  - (d.StockDir IN (0, 1) AND (z.rodzaj <> 91 OR o.domagazynu = z.idnmagazyn))))
    FROM zmpo z JOIN oppo o ON o.GUIDzm = z.GUID AND o.Tymczasowa = 0 JOIN operdoc d ON d.rodzaj = o.rodzaj
    WHERE z.GUID = p_position AND z.permanentne <> 1), 0) //

-- How far an order position can be realised from stock.
CREATE OR REPLACE FUNCTION GetRealizowalnoscInfo(p_position_guid varchar(38)) RETURNS varchar(100)
  READS SQL DATA
  RETURN (SELECT CASE WHEN MogeZrealizowac >= DoRealizacji THEN 'całość' WHEN MogeZrealizowac > 0 THEN 'część' ELSE 'brak' END
          FROM v_zmpo_realizacja WHERE GUID = p_position_guid) //

-- Adds what is open of an order to stock, or with -1 takes it off. Its goods are locked.
CREATE OR REPLACE PROCEDURE _Order_Hold_Open(p_order varchar(38), p_goods json, p_sign int)
BEGIN
  DECLARE v_stock json;
  SELECT JSON_ARRAYAGG(JSON_ARRAY(idntowr, magazyn, 0, zamowiono, zamowiono_OO, zarezerwowano)) INTO v_stock
  FROM (SELECT idntowr, magazyn, p_sign * SUM(zamowiono) AS zamowiono, p_sign * SUM(zamowiono_OO) AS zamowiono_OO,
               p_sign * SUM(zarezerwowano) AS zarezerwowano
        FROM v_zmpo_stan WHERE idnNG = p_order GROUP BY idntowr, magazyn) s;
  CALL oper_Delta_Write(p_goods, IFNULL(v_stock, '[]'), '[]', '[]', TRUE, FALSE);
END //

-- Deleted orders order and reserve nothing.
CREATE OR REPLACE PROCEDURE _Order_Set_Deleted(p_order varchar(38), p_deleted bool)
BEGIN
  DECLARE v_goods json DEFAULT (SELECT JSON_ARRAYAGG(idntowr) FROM (SELECT DISTINCT idntowr FROM zmpo WHERE idnNG = p_order) g);
  DECLARE v_realised int;
  CALL _Require_Transaction();
  CALL _Lock_Goods(IFNULL(v_goods, '[]')); -- before the order, as documents do that realise it
  SELECT COUNT(*) INTO v_realised FROM zmpo p STRAIGHT_JOIN oppo o ON o.GUIDzm = p.GUID WHERE p.idnNG = p_order AND o.ilosc <> 0;
  IF p_deleted AND v_realised > 0 THEN
    CALL _Raise('Nie mogę usunąć tego zamówienia, gdyż jest już realizowane.');
  END IF;
  IF (SELECT deleted <> p_deleted FROM zmng WHERE GUID = p_order FOR UPDATE) THEN
    CALL _Order_Hold_Open(p_order, IFNULL(v_goods, '[]'), IF(p_deleted, -1, 1));
    UPDATE zmng SET deleted = p_deleted WHERE GUID = p_order;
    CALL _Plan_Order_Deleted(p_order, p_deleted);
  END IF;
END //

CREATE OR REPLACE PROCEDURE zmng_tools(p_action varchar(100), p_order varchar(38))
  CASE p_action
    WHEN 'DELETE' THEN CALL _Order_Set_Deleted(p_order, TRUE);
    WHEN 'RESTORE' THEN CALL _Order_Set_Deleted(p_order, FALSE);
    ELSE CALL _Raise_Unknown_Action('zmng_tools', p_action);
  END CASE //

DELIMITER ;
