-- How far orders are realised, and what they hold in stock.

DELIMITER //

-- How far an order position can be realised from stock.
CREATE OR REPLACE FUNCTION GetRealizowalnoscInfo(p_position_guid varchar(38)) RETURNS varchar(100)
  READS SQL DATA
  RETURN (SELECT CASE WHEN MogeZrealizowac >= DoRealizacji THEN 'całość' WHEN MogeZrealizowac > 0 THEN 'część'
                      ELSE 'brak' END
          FROM v_zmpo_realizacja WHERE GUID = p_position_guid) //

-- An order is about to be written. What it holds in stock is remembered, with all its goods locked: those that it had
-- and those that it will have.
CREATE OR REPLACE PROCEDURE _Order_Begin_Save(p_order varchar(38), p_goods json)
BEGIN
  DECLARE v_goods json;
  DECLARE v_counts boolean;
  SELECT JSON_ARRAYAGG(GUID) INTO v_goods
    FROM (SELECT idntowr AS GUID FROM zmpo WHERE idnNG = p_order AND idntowr <> ''
          UNION SELECT GUID
          FROM JSON_TABLE(p_goods, '$[*]' COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$')) g) goods;
  CALL _Lock_Goods(IFNULL(v_goods, '[]'));
  SELECT MAX(deleted = 0) INTO v_counts FROM zmng WHERE GUID = p_order;
  CREATE OR REPLACE TEMPORARY TABLE t_order_held ENGINE = MEMORY
    SELECT idntowr, magazyn, -zamowiono AS zamowiono, -zamowiono_OO AS zamowiono_OO, -zarezerwowano AS zarezerwowano
      FROM v_zmpo_stan WHERE idnNG = p_order AND v_counts;
  CREATE OR REPLACE TEMPORARY TABLE t_order_before ENGINE = MEMORY
    SELECT p.GUID, p.ilosc, p.zrealizowano, p.idntowr, p.RecepturaGUID,
           DATE(IFNULL(p.terminrealizacji, n.terminrealizacji)) AS termin
    FROM zmpo p JOIN zmng n ON n.GUID = p.idnNG WHERE p.idnNG = p_order;
END //

-- The order was written: it holds what is open now. Documents may have realised it since the clerk was told how far it
-- is realised.
CREATE OR REPLACE PROCEDURE _Order_Hold_Changed(p_order varchar(38))
BEGIN
  DECLARE v_stock json;
  DECLARE v_below int;
  DECLARE v_counts boolean;
  SELECT COUNT(*) INTO v_below FROM t_order_before r LEFT JOIN zmpo p ON p.GUID = r.GUID
    WHERE r.zrealizowano > 0 AND (p.GUID IS NULL OR p.ilosc < r.zrealizowano AND p.ilosc < r.ilosc);
  IF v_below > 0 THEN
    CALL _Raise('BŁĄD: pozycję zamówienia zrealizowano w tym czasie na innym stanowisku. Zapisz dokument ponownie.');
  END IF;
  SELECT MAX(deleted = 0) INTO v_counts FROM zmng WHERE GUID = p_order;
  INSERT INTO t_order_held SELECT idntowr, magazyn, zamowiono, zamowiono_OO, zarezerwowano FROM v_zmpo_stan
    WHERE idnNG = p_order AND v_counts;
  SELECT JSON_ARRAYAGG(JSON_ARRAY(idntowr, magazyn, 0, zamowiono, zamowiono_OO, zarezerwowano)) INTO v_stock
  FROM (SELECT idntowr, magazyn, SUM(zamowiono) AS zamowiono, SUM(zamowiono_OO) AS zamowiono_OO,
               SUM(zarezerwowano) AS zarezerwowano
        FROM t_order_held GROUP BY idntowr, magazyn HAVING (zamowiono, zamowiono_OO, zarezerwowano) <> (0, 0, 0)) s;
  IF v_stock IS NOT NULL THEN
    CALL _Delta_Write_Stock(v_stock, TRUE);
  END IF;
END //

-- An offer whose order has been deleted may be ordered again, unless that has been done already.
CREATE OR REPLACE PROCEDURE _Offer_Follow_Order(p_order varchar(38))
BEGIN
  DECLARE v_status int;
  DECLARE v_offer varchar(38) DEFAULT (
    SELECT MAX(n.GUID) FROM crm_obj_links l JOIN zmng n ON n.GUID = l.commisionGUID AND n.rodzaj = 87
    WHERE l.Tabela = 'zmng' AND l.Klucz = p_order AND n.GUID <> p_order);
  SELECT IF(COUNT(*) > 0, 2, 0) INTO v_status FROM crm_obj_links l JOIN zmng n ON n.GUID = l.Klucz AND n.deleted = 0
    WHERE l.Tabela = 'zmng' AND l.commisionGUID = v_offer AND n.GUID <> v_offer;
  UPDATE zmng SET `status` = v_status WHERE GUID = v_offer AND `status` & 6 = 2 - v_status;
END //

-- Deleted orders order and reserve nothing.
CREATE OR REPLACE PROCEDURE _Order_Set_Deleted(p_order varchar(38), p_deleted bool)
BEGIN
  DECLARE v_realised int;
  CALL crm_LockTree(); -- an event may follow
  CALL _Order_Begin_Save(p_order, '[]'); -- locks the goods before the order, as documents do that realise it
  SELECT COUNT(*) INTO v_realised FROM zmpo p STRAIGHT_JOIN oppo o ON o.GUIDzm = p.GUID
    WHERE p.idnNG = p_order AND o.ilosc <> 0;
  IF p_deleted AND v_realised > 0 THEN
    CALL _Raise('Nie mogę usunąć tego zamówienia, gdyż jest już realizowane.');
  END IF;
  IF (SELECT deleted <> p_deleted FROM zmng WHERE GUID = p_order FOR UPDATE) THEN
    UPDATE zmng SET deleted = p_deleted WHERE GUID = p_order;
    CALL _Offer_Follow_Order(p_order);
    CALL _Order_Hold_Changed(p_order);
    CALL _Plan_Order_Deleted(p_order, p_deleted);
    CALL _Plan_Share_Out(p_order, NOT p_deleted);
  END IF;
END //

CREATE OR REPLACE PROCEDURE zmng_tools(p_action varchar(100), p_order varchar(38), p_goods json)
  CASE p_action
    WHEN 'BEFORE.APPLY' THEN CALL _Order_Begin_Save(p_order, p_goods);
    WHEN 'DELETE' THEN CALL _Order_Set_Deleted(p_order, TRUE);
    WHEN 'RESTORE' THEN CALL _Order_Set_Deleted(p_order, FALSE);
    ELSE CALL _Raise_Unknown_Action('zmng_tools', p_action);
  END CASE //

DELIMITER ;
