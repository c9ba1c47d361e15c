-- The one way in which stock, deliveries and orders follow positions: by adding differences, each under a condition
-- that fails when another workstation was first. Whoever writes positions calls it first in his save.

DELIMITER //

CREATE OR REPLACE PROCEDURE _Delta_Write_Stock(p_stock json, p_accept_shortage bool)
BEGIN
  DECLARE v_short text;
  DECLARE v_closed varchar(255);
  CREATE OR REPLACE TEMPORARY TABLE temp_delta ENGINE = MEMORY
    SELECT * FROM JSON_TABLE(p_stock, '$[*]' COLUMNS (
      idntowr char(38) COLLATE utf8mb4_polish_ci PATH '$[0]', magazyn int PATH '$[1]', ilosc decimal(18,6) PATH '$[2]',
      zamowiono decimal(18,6) PATH '$[3]', zamowiono_OO decimal(18,6) PATH '$[4]',
      zarezerwowano decimal(18,6) PATH '$[5]')) d;
  SELECT MIN(m.Opis) INTO v_closed FROM temp_delta d JOIN Magazyny m ON m.IdnMagazynu = d.magazyn
    WHERE d.ilosc > 0 AND m.`Status` <> 0;
  IF v_closed IS NOT NULL THEN
    CALL _Raise(CONCAT('Magazyn "', v_closed,
                       '" jest nieaktywny i nie przyjmuje towaru.\nDokument nie został zapisany.'));
  END IF;
  -- Only the missing rows are inserted: meeting one that is there would lock the gap before it, which is other goods'.
  INSERT INTO TowrPo (idntowr, magazyn)
    SELECT d.idntowr, d.magazyn FROM temp_delta d
      LEFT JOIN TowrPo s FORCE INDEX (idntowr_magazyn) ON s.idntowr = d.idntowr AND s.magazyn = d.magazyn
    WHERE s.idn IS NULL
    ON DUPLICATE KEY UPDATE TowrPo.magazyn = TowrPo.magazyn;
  UPDATE temp_delta d STRAIGHT_JOIN TowrPo s FORCE INDEX (idntowr_magazyn) ON s.idntowr = d.idntowr
    AND s.magazyn = d.magazyn
    SET s.ilosc = s.ilosc + d.ilosc, s.zamowiono = s.zamowiono + d.zamowiono,
        s.zamowiono_OO = s.zamowiono_OO + d.zamowiono_OO, s.zarezerwowano = s.zarezerwowano + d.zarezerwowano;
  SELECT GROUP_CONCAT(g.symbol ORDER BY g.symbol SEPARATOR ', ' LIMIT 3) INTO v_short
    FROM temp_delta d STRAIGHT_JOIN TowrPo s FORCE INDEX (idntowr_magazyn) ON s.idntowr = d.idntowr
      AND s.magazyn = d.magazyn
      STRAIGHT_JOIN TowrNg g ON g.GUID = d.idntowr
    WHERE d.ilosc < 0 AND s.ilosc < 0 AND NOT p_accept_shortage;
  IF v_short IS NOT NULL THEN
    CALL _Raise(CONCAT('Towaru zabrakło w magazynie, bo w tym czasie wydano go na innym stanowisku: ', v_short,
                       '.\nDokument nie został zapisany.'));
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Delta_Write_Deliveries(p_deliveries json, p_accept_shortage bool)
  FOR d IN (SELECT * FROM JSON_TABLE(p_deliveries, '$[*]' COLUMNS (
              GUID char(38) COLLATE utf8mb4_polish_ci PATH '$[0]', was decimal(18,6) PATH '$[1]',
              difference decimal(18,6) PATH '$[2]')) d ORDER BY GUID) DO
    BEGIN
      DECLARE v_found int;
      SELECT COUNT(*) INTO v_found FROM oppo
        WHERE GUID = d.GUID AND wydano = d.was
          AND (d.difference = 0 OR wydano + d.difference <= ABS(ilosc)
               AND (wydano + d.difference >= 0 OR p_accept_shortage))
        FOR UPDATE;
      IF v_found = 0 THEN
        CALL _Raise(CONCAT('BŁĄD:\nWydano z dostawy nie może zejść poniżej zera lub być większe od ilości w dostawie\n',
                           'Dostawę zmieniono w tym czasie na innym stanowisku. Zapisz dokument ponownie.'));
      END IF;
      UPDATE oppo SET wydano = wydano + d.difference WHERE GUID = d.GUID;
    END;
  END FOR //

-- How many positions an order has, and how many of them are realised.
CREATE OR REPLACE PROCEDURE _Order_Count_Positions(p_order varchar(38))
BEGIN
  DECLARE v_version, v_all, v_realised int;
  SELECT MAX(wersja) INTO v_version FROM zmng WHERE GUID = p_order FOR UPDATE;
  SELECT COUNT(*), IFNULL(SUM(zrealizowano >= ilosc), 0) INTO v_all, v_realised
    FROM zmpo WHERE idnNG = p_order AND wersja = v_version;
  UPDATE zmng SET ilepoz = v_all, ilepozzreal = v_realised WHERE GUID = p_order;
END //

CREATE OR REPLACE PROCEDURE _Delta_Write_Orders(p_orders json, p_close_orders bool)
BEGIN
  DECLARE v_deleted varchar(64);
  CREATE OR REPLACE TEMPORARY TABLE t_delta_orders ENGINE = MEMORY
    SELECT * FROM JSON_TABLE(p_orders, '$[*]' COLUMNS (
      GUID char(38) COLLATE utf8mb4_polish_ci PATH '$[0]', was decimal(18,6) PATH '$[1]',
      difference decimal(18,6) PATH '$[2]')) d;
  FOR d IN (SELECT * FROM t_delta_orders ORDER BY GUID) DO
    UPDATE zmpo SET zrealizowano = zrealizowano + d.difference WHERE GUID = d.GUID AND zrealizowano = d.was;
    IF ROW_COUNT() = 0 THEN
      CALL _Raise('BŁĄD: pozycję zamówienia zrealizowano w tym czasie na innym stanowisku. Zapisz dokument ponownie.');
    END IF;
  END FOR;
  CALL _Plan_Delivered();
  -- What a deleted order held in stock has been given back already.
  SELECT MAX(n.nrzamw) INTO v_deleted FROM t_delta_orders d STRAIGHT_JOIN zmpo p ON p.GUID = d.GUID
    STRAIGHT_JOIN zmng n ON n.GUID = p.idnNG WHERE n.deleted = 1 AND d.difference > 0;
  IF v_deleted IS NOT NULL THEN
    CALL _Raise(CONCAT('Zamówienie ', v_deleted,
                       ' usunięto w tym czasie na innym stanowisku.\nDokument nie został zapisany.'));
  END IF;
  FOR z IN (SELECT DISTINCT p.idnNG FROM t_delta_orders d STRAIGHT_JOIN zmpo p ON p.GUID = d.GUID ORDER BY p.idnNG) DO
    CALL _Order_Count_Positions(z.idnNG);
    UPDATE zmng SET status = 2 WHERE GUID = z.idnNG AND p_close_orders AND ilepoz = ilepozzreal;
  END FOR;
END //

-- The caller has locked all goods that the document has or had (_Lock_Goods).
-- p_stock:      [[goods, warehouse, ilosc, zamowiono, zamowiono_OO, zarezerwowano], ...], differences
-- p_deliveries: [[position, wydano as it was read, difference], ...]; without a difference it only has to be as it was
-- p_orders:     [[order position, zrealizowano as it was read, difference], ...]
CREATE OR REPLACE PROCEDURE oper_Delta_Write(p_stock json, p_deliveries json, p_orders json,
                                             p_accept_shortage bool, p_close_orders bool)
BEGIN
  CALL _Require_Transaction();
  IF JSON_LENGTH(p_deliveries) > 0 THEN
    CALL _Delta_Write_Deliveries(p_deliveries, p_accept_shortage);
  END IF;
  IF JSON_LENGTH(p_orders) > 0 THEN
    CALL _Delta_Write_Orders(p_orders, p_close_orders);
  END IF;
  CALL _Delta_Write_Stock(p_stock, p_accept_shortage);
END //

DELIMITER ;
