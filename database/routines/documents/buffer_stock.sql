-- What saving the buffer does to stock, to the deliveries that positions name and to the orders that they realise.
-- oper_Delta_Write writes it.

DELIMITER //

-- A position goes the way that its document's kind says. Corrections and stock-takings hold differences, whose sign
-- decides. One that realises an order or corrects another stays in the warehouse that it has; what has left none, as a
-- fixed asset that was sold, comes back to none.
-- An UPDATE locks all that it joins, so the header is read before.
CREATE OR REPLACE PROCEDURE _Buffer_Place(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_place (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT g.GUID, IF(g.ilosc <> 0 OR g.counts, g.kind, g.own) AS rodzaj,
           IF(k.StockDir = 0, 0, IF(k.StockDir = 1, g.z, IF(k.StockDir = 2, g.wh, 0))) AS z,
           IF(k.StockDir = 0, g.wh, IF(k.StockDir = 1, g.d, 0)) AS d, g.rodzaj_typ, g.datawystaw, g.datasprzed,
           g.datawplywu, g.Tymczasowa, g.kontridn
    FROM (SELECT w.*, IF(h.StockDir = 0 AND w.d <> 0 OR w.z = 0, w.d, w.z) AS wh, h.SubType = 2 AS counts,
                 CASE WHEN h.RaisesAs < 0 THEN w.own WHEN w.ilosc > 0 OR w.ilosc = 0
                   AND (h.SubType = 2 OR w.wartnet > 0) THEN h.RaisesAs ELSE h.LowersAs END AS kind
          FROM (SELECT p.GUID, p.ilosc, p.wartnet, n.rodzaj_typ, n.datawystaw, n.datasprzed, n.datawplywu, n.Tymczasowa,
                       n.kontridn, n.rodzaj AS own,
                       CASE WHEN o.zmagazynu + o.domagazynu = 0 THEN 0
                            WHEN CONCAT(p.GUIDzm, p.GUID_ZmPo_MM, p.guidkorpo) <> ''
                              AND (p.zmagazynu <> 0 OR p.domagazynu <> 0) THEN p.zmagazynu ELSE n.zmagazynu END AS z,
                       CASE WHEN o.zmagazynu + o.domagazynu = 0 THEN 0
                            WHEN CONCAT(p.GUIDzm, p.GUID_ZmPo_MM, p.guidkorpo) <> ''
                              AND (p.zmagazynu <> 0 OR p.domagazynu <> 0) THEN p.domagazynu ELSE n.domagazynu END AS d
                FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper LEFT JOIN oppo o ON o.GUID = NULLIF(p.guidkorpo, '')
                WHERE p.idnoper = p_guid) w
            JOIN operdoc h ON h.rodzaj = w.own) g
      JOIN operdoc k ON k.rodzaj = g.kind;
  UPDATE t_buffer_place t STRAIGHT_JOIN oppo_e p FORCE INDEX (GUID) ON p.GUID = t.GUID
    SET p.rodzaj = t.rodzaj, p.zmagazynu = t.z, p.domagazynu = t.d, p.rodzaj_typ = t.rodzaj_typ,
        p.datawystaw = t.datawystaw,
        p.datasprzed = t.datasprzed, p.datawplywu = t.datawplywu, p.Tymczasowa = t.Tymczasowa, p.kontridn = t.kontridn,
        p.idnoperfin = IF(p.idnWZ = '', p.idnoper, p.idnoperfin), p.`localtime` = p.`localtime`;
END //

-- The document, and with an invoice the delivery notes that it changes.
CREATE OR REPLACE PROCEDURE _Buffer_Documents(p_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_documents (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT GUID FROM _ng_e_rec WHERE GUID = p_guid OR handle_oper = 'LENT' AND handle_FROM = p_guid //

-- Positions as they are stored (znak -1) and as they will be (1), without those that move as before.
CREATE OR REPLACE PROCEDURE _Buffer_Changes(p_guid varchar(38))
BEGIN
  CALL _Buffer_Documents(p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_stored (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT p.GUID, p.idntowr, k.StockDir AS kierunek, p.zmagazynu, p.domagazynu, p.ilosc, p.GUID_dostawy, p.GUIDzm,
           p.usluga > 0 AS usluga,
           p.Tymczasowa <> 0 AS tymczasowa
    FROM t_buffer_documents d STRAIGHT_JOIN oppo p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
      JOIN operdoc k ON k.rodzaj = p.rodzaj;
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_changes (KEY (GUID)) ENGINE = MEMORY
    SELECT 1 AS znak, p.GUID, p.idntowr, k.StockDir AS kierunek, p.zmagazynu, p.domagazynu, p.ilosc, p.GUID_dostawy,
           p.GUIDzm,
           p.usluga > 0 AS usluga, p.Tymczasowa <> 0 AS tymczasowa
    FROM t_buffer_documents d STRAIGHT_JOIN oppo_e p FORCE INDEX (idnoper) ON p.idnoper = d.GUID
      JOIN operdoc k ON k.rodzaj = p.rodzaj
    WHERE p.idntowr <> '';
  DELETE n, o FROM t_buffer_changes n JOIN t_buffer_stored o ON o.GUID = n.GUID
    WHERE (n.idntowr, n.kierunek, n.zmagazynu, n.domagazynu, n.ilosc, n.GUID_dostawy, n.GUIDzm, n.usluga,
           n.tymczasowa) =
          (o.idntowr, o.kierunek, o.zmagazynu, o.domagazynu, o.ilosc, o.GUID_dostawy, o.GUIDzm, o.usluga, o.tymczasowa);
  INSERT INTO t_buffer_changes SELECT -1, o.* FROM t_buffer_stored o;
END //

-- t_buffer_sides: what leaves a warehouse or enters one. t_buffer_orders: what is realised more. t_buffer_delta: what
-- becomes of stock.
CREATE OR REPLACE PROCEDURE _Buffer_Moves(p_guid varchar(38))
BEGIN
  CALL _Buffer_Changes(p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_sides (KEY (idntowr)) ENGINE = MEMORY
    SELECT znak, GUID, GUIDzm, GUID_dostawy, usluga, idntowr, zmagazynu AS magazyn, -znak * ABS(ilosc) AS ilosc
      FROM t_buffer_changes
      WHERE kierunek IN (1, 2) AND tymczasowa = 0 AND ilosc <> 0
    UNION ALL
    SELECT znak, GUID, GUIDzm, GUID_dostawy, usluga, idntowr, domagazynu, znak * ABS(ilosc) FROM t_buffer_changes
      WHERE kierunek IN (0, 1) AND tymczasowa = 0 AND ilosc <> 0;
  -- All of it, also what goes beyond the order. A standing one only holds its goods.
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_orders ENGINE = MEMORY
    SELECT z.GUID, z.zrealizowano AS bylo, SUM(CASE WHEN z.permanentne = 1 THEN 0 WHEN z.MagTyp = 2 THEN -s.ilosc
                                                    ELSE s.ilosc END) AS difference,
           z.ilosc, z.idntowr, z.idnmagazyn, z.MagTyp,
           z.reserve <> 0 AND z.MagTyp <> 0 AND k.Side IN (1, 2) AS reserves, -- what is made holds no stock
           z.usluga <= 0 AND z.idntowr <> '' AND z.idnmagazyn > 0 AND z.Tymczasowa = 0 AND k.Side < 4 AS in_stock
    FROM t_buffer_sides s STRAIGHT_JOIN zmpo z ON z.GUID = s.GUIDzm STRAIGHT_JOIN operdoc k ON k.rodzaj = z.rodzaj
    WHERE s.GUIDzm <> '' AND (k.Side <> 1 OR z.idnmagazyn = s.magazyn)
    GROUP BY z.GUID;
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_delta ENGINE = MEMORY
    SELECT idntowr, magazyn, SUM(ilosc) AS ilosc, SUM(zamowiono) AS zamowiono, SUM(zamowiono_OO) AS zamowiono_OO,
           SUM(zarezerwowano) AS zarezerwowano
    FROM (SELECT idntowr, magazyn, ilosc, 0 AS zamowiono, 0 AS zamowiono_OO, 0 AS zarezerwowano
          FROM t_buffer_sides WHERE usluga = 0 AND idntowr <> '' AND magazyn <> 0
          UNION ALL
          SELECT idntowr, idnmagazyn, 0, IF(MagTyp = 2, 0, o), IF(MagTyp = 2, o, 0), IF(reserves, o, 0)
          FROM (SELECT t.*, GREATEST(ilosc - bylo - difference, 0) - GREATEST(ilosc - bylo, 0) AS o
                FROM t_buffer_orders t) open_part
          WHERE in_stock) parts
    GROUP BY idntowr, magazyn;
END //

-- Deliveries that the changes name, and the changed positions themselves: others may have issued from them. Whoever
-- takes more can't have what has gone back to the supplier.
CREATE OR REPLACE PROCEDURE _Buffer_Deliveries(p_guid varchar(38))
BEGIN
  DECLARE v_correction boolean DEFAULT (SELECT k.SubType = 1 OR n.KorektaGUID <> '' FROM opng_e n
                                        JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_guid);
  CREATE OR REPLACE TEMPORARY TABLE t_buffer_deliveries (PRIMARY KEY (GUID)) ENGINE = MEMORY
    SELECT o.GUID, o.wydano AS bylo, t.difference, o.towrsymb,
           IFNULL(w.own, ABS(o.ilosc)) - IF(t.difference > 0 AND o.domagazynu <> 0, IFNULL((
             SELECT SUM(v.ilosc) FROM oppo k FORCE INDEX (guidkorpo)
               STRAIGHT_JOIN oppo_wycena v FORCE INDEX (PRIMARY) ON v.idn = k.idn
             WHERE k.guidkorpo = o.GUID AND v.zmagazynu = o.domagazynu), 0), 0) AS ilosc
    FROM (SELECT GUID, SUM(difference) AS difference
          FROM (SELECT GUID_dostawy AS GUID, znak * ABS(ilosc) * IF(v_correction AND kierunek = 0, -1, 1) AS difference
                FROM t_buffer_changes WHERE GUID_dostawy <> '' AND kierunek <= 2
                UNION ALL SELECT GUID, 0 FROM t_buffer_changes WHERE znak = -1) named GROUP BY GUID) t
      STRAIGHT_JOIN oppo o FORCE INDEX (GUID) ON o.GUID = t.GUID
      LEFT JOIN (SELECT b.GUID,
                        IFNULL(MAX(IF(a.idntowr = b.idntowr AND a.domagazynu = b.domagazynu
                                      AND a.tymczasowa <= b.tymczasowa, ABS(a.ilosc), 0)), 0) AS own
                 FROM t_buffer_changes b LEFT JOIN t_buffer_changes a ON a.GUID = b.GUID AND a.znak = 1
                 WHERE b.znak = -1 GROUP BY b.GUID) w ON w.GUID = o.GUID;
END //

-- What orders and deliveries (_Buffer_Deliveries) say to these moves.
CREATE OR REPLACE PROCEDURE _Check_Stock(p_guid varchar(38))
BEGIN
  DECLARE v_text, v_exceeded text;
  -- A colleague may have taken out of the order what this document is for.
  SELECT CONCAT('Te pozycje usunięto w tym czasie z zamówienia na innym stanowisku: ',
                GROUP_CONCAT(p.towrsymb ORDER BY p.LP SEPARATOR ', '),
                '.\nUsuń je także z dokumentu albo wpisz w nim na nowo.') INTO v_text
    FROM opng_e n JOIN oppo_e p ON p.idnoper = n.GUID WHERE n.GUID = p_guid AND n.KorektaGUID = '' AND p.GUIDzm <> ''
    AND NOT EXISTS (SELECT 1 FROM zmpo WHERE GUID = p.GUIDzm)
      AND NOT EXISTS (SELECT 1 FROM oppo WHERE GUID = p.GUID AND GUIDzm = p.GUIDzm);
  CALL _Check_Says(v_text IS NOT NULL, 'Stop', v_text);
  SELECT CONCAT('Zamówienie ', GROUP_CONCAT(DISTINCT n.nrzamw ORDER BY n.nrzamw SEPARATOR ', '),
                ' jest już anulowane albo usunięte.\nCzy mimo to zapisać dokument?') INTO v_text
    FROM t_buffer_orders o JOIN zmpo z ON z.GUID = o.GUID JOIN zmng n ON n.GUID = z.idnNG
    WHERE o.difference > 0 AND (n.`status` = 4 OR n.deleted <> 0);
  CALL _Check_Says(v_text IS NOT NULL, 'ZmZrealizowane', v_text);
  -- Or he has realised it himself, or changed it. Whoever delivers more than was ordered of his own will is only told.
  SELECT GROUP_CONCAT('\n', z.towrsymb, ': zamówiono ', _Quantity_Text(o.ilosc), ', zrealizowano ',
                      _Quantity_Text(o.bylo + o.difference) ORDER BY z.Lp SEPARATOR ''),
         CONCAT('Zamówienie ', IF(MAX(o.ordered > o.ilosc), 'zmieniono', 'zrealizowano'),
                ' w tym czasie na innym stanowisku:',
           GROUP_CONCAT(IF(o.was < o.bylo OR o.ordered > o.ilosc,
                           CONCAT('\n', z.towrsymb, ': zamówiono ', _Quantity_Text(o.ilosc),
                                  IF(o.ordered > o.ilosc, CONCAT(' (było ', _Quantity_Text(o.ordered), ')'), ''),
             ', zrealizowano już ', _Quantity_Text(o.bylo),
             IFNULL(CONCAT(' (', (SELECT IF(n.nrdokfin = '', n.nrdokmag, n.nrdokfin) FROM oppo d
                                  JOIN opng n ON n.GUID = d.idnoper
                                  WHERE d.GUIDzm = o.GUID AND d.idnoper <> p_guid
                                  ORDER BY d.idn DESC LIMIT 1), ')'), ''),
             ', ten dokument dodaje ', _Quantity_Text(o.difference)), NULL) ORDER BY z.Lp SEPARATOR ''))
    INTO v_exceeded, v_text
    FROM (SELECT t.*, p.was, p.ordered FROM t_buffer_orders t
            LEFT JOIN (SELECT GUIDzm, MIN(zm_zrealizowano) AS was, MAX(zm_ilosc) AS ordered
                       FROM oppo_e FORCE INDEX (idnoper) WHERE idnoper = p_guid GROUP BY GUIDzm) p ON p.GUIDzm = t.GUID
          WHERE t.difference > 0 AND t.bylo + t.difference > t.ilosc) o JOIN zmpo z ON z.GUID = o.GUID;
  CALL _Check_Says(v_text IS NOT NULL, 'ZmZrealizowane', CONCAT(v_text, '\nCzy mimo to zapisać dokument?'));
  CALL _Check_Says(v_exceeded IS NOT NULL AND v_text IS NULL, '',
                   CONCAT('W zamówieniu pole "zrealizowano" przekracza już wartość pola "Ilość"', v_exceeded));
  SELECT CONCAT('W zamówieniu zmieniono w tym czasie ceny, które ten dokument z niego przepisał:',
                GROUP_CONCAT('\n', p.towrsymb, ': było ', _Price_Text(p.zm_cena), ', jest ',
                             _Price_Text(z.CenaNetWalzRab) ORDER BY p.LP SEPARATOR ''),
                '\nCzy mimo to zapisać dokument?') INTO v_text
    FROM oppo_e p FORCE INDEX (idnoper) JOIN zmpo z ON z.GUID = p.GUIDzm
    WHERE p.idnoper = p_guid AND p.CenaNetWalzRab = p.zm_cena AND z.CenaNetWalzRab <> p.zm_cena;
  CALL _Check_Says(v_text IS NOT NULL, 'ZmZrealizowane', v_text);
  SET v_text = NULL;
  SELECT IF(d.difference > 0 AND o.domagazynu <> 0,
            CONCAT('Z dostawy ', _Delivery_Number(d.GUID), ' zostało ', _Quantity_Text(GREATEST(d.ilosc - d.bylo, 0)),
                   ', a ten dokument wydaje z niej ', _Quantity_Text(d.difference), '.\nTowar: ', d.towrsymb),
            CONCAT('Wydano z dostawy nie może zejść poniżej zera lub być większe od ilości w dostawie\nWydano: ',
                   _Quantity_Text(d.bylo + d.difference), ', Ilość: ', _Quantity_Text(d.ilosc), ' \nTowar: ',
                   d.towrsymb,
                   ' ')) INTO v_text
    FROM t_buffer_deliveries d JOIN oppo o ON o.GUID = d.GUID
    WHERE d.bylo + d.difference NOT BETWEEN 0 AND d.ilosc
      AND NOT EXISTS (SELECT 1 FROM t_braki b WHERE b.dostawa = d.GUID) LIMIT 1;
  CALL _Check_Says(v_text IS NOT NULL, 'Stop', v_text); -- unless it is told as a shortage, which can be mended
  -- A purchase takes goods back only because fewer came, or have gone already. Whoever waits for them must be told.
  SELECT GROUP_CONCAT('\n', g.symbol, ': zostanie ', _Quantity_Text(s.ilosc + d.ilosc), ', zarezerwowano ',
                      _Quantity_Text(s.zarezerwowano + d.zarezerwowano) ORDER BY g.symbol SEPARATOR '') INTO v_text
    FROM opng_e n JOIN operdoc k ON k.rodzaj = n.rodzaj AND k.Side = 0 JOIN t_buffer_delta d ON d.ilosc < 0
      JOIN TowrPo s ON s.idntowr = d.idntowr AND s.magazyn = d.magazyn JOIN TowrNg g ON g.GUID = d.idntowr
    WHERE n.GUID = p_guid AND s.ilosc + d.ilosc < s.zarezerwowano + d.zarezerwowano
      AND _Company_Number('OPNGINFOPATH', 'Rezerwacja aktywna', 0);
  CALL _Check_Says(v_text IS NOT NULL, 'Doubt',
                   CONCAT('Odbiorcom zarezerwowano więcej towaru, niż zostanie w magazynie:', v_text,
                          '\nCzy mimo to zapisać dokument?'));
END //

-- What the document takes and is not there. What it gives to a warehouse is there before it takes anything.
CREATE OR REPLACE PROCEDURE _Buffer_Shortages(p_guid varchar(38))
BEGIN
  DECLARE v_reserves boolean DEFAULT _Company_Number('OPNGINFOPATH', 'Rezerwacja aktywna', 0) AND EXISTS (
    -- a count finds what is there
    SELECT 1 FROM opng_e n JOIN operdoc k USING (rodzaj) WHERE n.GUID = p_guid AND k.Side IN (1, 2) AND k.SubType <> 2);
  CREATE OR REPLACE TEMPORARY TABLE t_braki ENGINE = MEMORY
    SELECT m.*, CAST('' AS char(38)) AS dostawa, v_reserves AS rezerwacje, p.GUID AS pozycja, p.LP,
           IFNULL(p.towrsymb, g.symbol) AS towrsymb, IFNULL(p.towrnazwa, g.Nazwa) AS towrnazwa
    FROM (SELECT s.idntowr, s.magazyn,
                 IFNULL(t.ilosc, 0) - IF(v_reserves AND IFNULL(own.reserved, 0) <= 0, IFNULL(t.zarezerwowano, 0),
                                         0) AS ilosc_przed,
                 SUM(s.ilosc) AS roznica
          FROM t_buffer_sides s
            LEFT JOIN TowrPo t ON t.idntowr = s.idntowr AND t.magazyn = s.magazyn
            LEFT JOIN (SELECT idntowr, idnmagazyn, SUM(ilosc) AS reserved FROM t_buffer_orders
                       WHERE reserves AND in_stock
                       GROUP BY idntowr, idnmagazyn) own ON own.idntowr = s.idntowr AND own.idnmagazyn = s.magazyn
          WHERE s.usluga = 0 AND s.idntowr <> '' AND s.magazyn <> 0
          GROUP BY s.idntowr, s.magazyn) m
      JOIN TowrNg g ON g.GUID = m.idntowr
      LEFT JOIN oppo_e p ON p.GUID = (SELECT e.GUID FROM oppo_e e WHERE e.idnoper = p_guid AND e.idntowr = m.idntowr
                                      ORDER BY e.ilosc > m.ilosc_przed DESC, e.LP DESC LIMIT 1)
    WHERE m.roznica < 0 AND m.ilosc_przed + m.roznica < 0;
END //

-- For who must know which position takes too much, and not only of what there is too little: each operation with what
-- it leaves, and how it can be mended (0 by hand, 1 it gets its former values, 2 it takes what is there); and the goods
-- of the document with what it gives and takes.
CREATE OR REPLACE PROCEDURE _Buffer_Explain_Shortages(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_braki_operacje ENGINE = MEMORY
    SELECT t.GUID, IFNULL(e.LP, o.LP) AS LP, t.znak, t.zostaje, t.zarezerwowano,
           IFNULL(o.towrsymb, e.towrsymb) AS bylo_symbol, IFNULL(o.towrnazwa, e.towrnazwa) AS bylo_nazwa,
           IFNULL(o.ilosc, 0) AS bylo_ilosc, IFNULL(e.towrsymb, o.towrsymb) AS jest_symbol,
           IFNULL(e.towrnazwa, o.towrnazwa) AS jest_nazwa, IFNULL(e.ilosc, 0) AS jest_ilosc,
           CASE WHEN e.GUID IS NULL OR (o.zmagazynu, o.domagazynu) <> (e.zmagazynu, e.domagazynu) THEN 0
                WHEN o.GUID IS NOT NULL THEN 1
                WHEN k.StockDir = 2 AND k.SubType = 0 THEN 2 ELSE 0 END AS reakcja
    FROM (SELECT s.GUID, s.znak, s.ilosc, IFNULL(p.zarezerwowano, 0) + IFNULL(c.zarezerwowano, 0) AS zarezerwowano,
                 b.ilosc_przed + SUM(GREATEST(s.ilosc, 0)) OVER (PARTITION BY s.idntowr, s.magazyn, b.dostawa)
                 + SUM(LEAST(s.ilosc, 0)) OVER (PARTITION BY s.idntowr, s.magazyn, b.dostawa
                                                ORDER BY -s.ilosc > b.ilosc_przed, q.LP, s.GUID, s.znak
                                                ROWS UNBOUNDED PRECEDING) AS zostaje
          FROM t_buffer_sides s JOIN t_braki b ON b.idntowr = s.idntowr AND b.magazyn = s.magazyn
            AND b.dostawa IN ('', s.GUID_dostawy) LEFT JOIN oppo_e q ON q.GUID = s.GUID
            LEFT JOIN TowrPo p ON p.idntowr = s.idntowr AND p.magazyn = s.magazyn
            LEFT JOIN t_buffer_delta c ON c.idntowr = s.idntowr AND c.magazyn = s.magazyn
          WHERE s.usluga = 0) t
      LEFT JOIN oppo o ON o.GUID = t.GUID LEFT JOIN oppo_e e ON e.GUID = t.GUID JOIN opng_e n ON n.GUID = p_guid
      JOIN operdoc k ON k.rodzaj = n.rodzaj
    WHERE t.ilosc < 0 AND t.zostaje < 0;
  CREATE OR REPLACE TEMPORARY TABLE t_braki_towary ENGINE = MEMORY
    SELECT g.symbol AS Symbol, g.Nazwa, s.magazyn AS Magazyn, SUM(GREATEST(s.ilosc, 0)) AS Oddaje,
           -SUM(LEAST(s.ilosc, 0)) AS Zabieram, SUM(s.ilosc) AS Wypadkowa,
           IFNULL(p.ilosc, 0) AS ilosc, IFNULL(p.zarezerwowano, 0) AS zarezerwowano,
           IFNULL(own.reserved, 0) AS MyReserve
    FROM t_buffer_sides s JOIN TowrNg g ON g.GUID = s.idntowr
      LEFT JOIN TowrPo p ON p.idntowr = s.idntowr AND p.magazyn = s.magazyn
      LEFT JOIN (SELECT idntowr, idnmagazyn, SUM(ilosc) AS reserved FROM t_buffer_orders WHERE reserves AND in_stock
                 GROUP BY idntowr, idnmagazyn) own
        ON own.idntowr = s.idntowr AND own.idnmagazyn = s.magazyn
    WHERE s.usluga = 0 AND s.magazyn <> 0 GROUP BY s.idntowr, s.magazyn;
END //

-- More than a delivery had is missing too, whatever else lies in the warehouse.
CREATE OR REPLACE PROCEDURE _Buffer_Short_Deliveries(p_guid varchar(38))
BEGIN
  CALL _Buffer_Deliveries(p_guid);
  INSERT INTO t_braki (idntowr, magazyn, ilosc_przed, roznica, dostawa, rezerwacje, pozycja, LP, towrsymb, towrnazwa)
    SELECT p.idntowr, p.zmagazynu, d.ilosc - d.bylo, -d.difference, d.GUID, 0, p.GUID, p.LP, p.towrsymb, p.towrnazwa
    FROM t_buffer_deliveries d
      JOIN oppo_e p ON p.GUID = (SELECT e.GUID FROM oppo_e e WHERE e.idnoper = p_guid AND e.GUID_dostawy = d.GUID
                                 ORDER BY e.LP DESC LIMIT 1)
    WHERE d.bylo + d.difference > d.ilosc AND p.zmagazynu <> 0
      AND NOT EXISTS (SELECT 1 FROM t_braki b WHERE b.idntowr = p.idntowr AND b.magazyn = p.zmagazynu);
END //

-- As of the document's day, without the document itself and with what later ones have taken already.
CREATE OR REPLACE PROCEDURE _Buffer_Shortages_On_Day(p_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_braki_na_dzien (LP int, towrsymb varchar(100), dostepne decimal(18,6),
                                                      ilosc decimal(18,6), brakuje decimal(18,6), rodzaj int)
    ENGINE = MEMORY;
  IF (SELECT Tymczasowa = 0 AND FVRUdoWZ = 0 FROM opng_e WHERE GUID = p_guid) THEN
    INSERT INTO t_braki_na_dzien
      SELECT LP, towrsymb, was - before_it, ilosc, was - before_it - ilosc, rodzaj
      FROM (SELECT n.rodzaj, p.LP, p.towrsymb, ABS(p.ilosc) AS ilosc,
                   IFNULL(SUM(ABS(p.ilosc)) OVER (PARTITION BY p.idntowr, p.zmagazynu
                                                  ORDER BY p.LP,
                                                    p.GUID ROWS BETWEEN UNBOUNDED PRECEDING AND 1 PRECEDING), 0)
                     AS before_it,
                   IFNULL((SELECT t.ilosc FROM TowrPo t WHERE t.idntowr = p.idntowr AND t.magazyn = p.zmagazynu), 0)
                   - IFNULL((SELECT SUM(m.ilosc) FROM oppo_mag m WHERE m.idntowr = p.idntowr AND m.magazyn = p.zmagazynu
                               AND (m.datawplywu > n.datawplywu OR m.IdnOper = p_guid)), 0) AS was
            FROM oppo_e p JOIN opng_e n ON n.GUID = p.idnoper
            WHERE p.idnoper = p_guid AND p.usluga <= 0 AND p.zmagazynu <> 0 AND p.ilosc <> 0
              AND (EXISTS (SELECT 1 FROM t_buffer_changes c WHERE c.GUID = p.GUID AND c.znak = 1)
                   OR EXISTS (SELECT 1 FROM opng o WHERE o.GUID = n.GUID AND o.datawplywu > n.datawplywu))) taken
      WHERE was - before_it - ilosc < 0;
  END IF;
END //

-- Nothing without one.
CREATE OR REPLACE FUNCTION _Shortages_On_Day_Text() RETURNS longtext READS SQL DATA
  RETURN (SELECT CONCAT('Istnieją już późniejsze dokumenty zawierające te towary.\nStworzenie dokumentu z taką datą spowoduje powstanie ',
                        'przejściowego niedoboru!\n\n',
                        GROUP_CONCAT('Lp. ', LP, ', Towar: ''', towrsymb, ''', Ilość dostępna: ''',
                                     _Quantity_Text(dostepne),
                        ''', Ilość: ''', _Quantity_Text(ilosc), ''', Braki: ''', _Quantity_Text(brakuje), ''' '
                          ORDER BY LP SEPARATOR '\n'))
          FROM t_braki_na_dzien) //

-- Corrections and counts say what has happened: they are mended by hand.
CREATE OR REPLACE FUNCTION _Can_Shrink(p_position varchar(38)) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM oppo_e e JOIN operdoc k USING (rodzaj)
                 WHERE e.GUID = p_position AND k.StockDir IN (1, 2) AND k.SubType = 0 AND e.ilosc > 0
                   AND e.guidkorpo = '') //

-- Issues shrink to what is there, the last positions first, and before them one that takes more than there is by itself:
-- it was mistyped, and the others are right. Of a delivery only those shrink that name it. What is left of none goes. A
-- value that was typed shrinks along, or the rest would cost more.
CREATE OR REPLACE PROCEDURE _Buffer_Shrink(p_guid varchar(38), p_goods varchar(38), p_warehouse int,
                                           p_delivery varchar(38), p_missing decimal(18,6))
BEGIN
  DECLARE v_less decimal(18,6);
  FOR p IN (SELECT e.GUID, e.ilosc FROM oppo_e e
            WHERE e.idnoper = p_guid AND e.idntowr = p_goods AND e.zmagazynu = p_warehouse
              AND p_delivery IN ('', e.GUID_dostawy) AND _Can_Shrink(e.GUID)
            ORDER BY e.ilosc > SUM(e.ilosc) OVER () - p_missing DESC, e.LP DESC) DO
    SET v_less = LEAST(p.ilosc, p_missing), p_missing = p_missing - v_less;
    UPDATE oppo_e
      SET wartnetWal = ROUND(wartnetWal * (p.ilosc - v_less) / p.ilosc, 2),
          wartvat = ROUND(wartvat * (p.ilosc - v_less) / p.ilosc, 2),
          wartbrt = ROUND(wartbrt * (p.ilosc - v_less) / p.ilosc, 2), ilosc = p.ilosc - v_less
      WHERE GUID = p.GUID AND v_less > 0;
    DELETE FROM oppo_e WHERE GUID = p.GUID AND ilosc = 0 AND v_less > 0;
  END FOR;
END //

CREATE OR REPLACE PROCEDURE _Buffer_Repair(p_guid varchar(38))
BEGIN
  CALL _ng_e_rec_do('Need.Update', p_guid, '', '');
  CALL _Buffer_Place(p_guid);
  CALL _Buffer_Moves(p_guid);
  CALL _Buffer_Deliveries(p_guid);
  FOR d IN (SELECT t.GUID, o.idntowr, o.domagazynu, t.bylo + t.difference - t.ilosc AS missing
            FROM t_buffer_deliveries t JOIN oppo o ON o.GUID = t.GUID
            WHERE t.bylo + t.difference > t.ilosc) DO
    CALL _Buffer_Shrink(p_guid, d.idntowr, d.domagazynu, d.GUID, d.missing);
  END FOR;
  CALL _Buffer_Moves(p_guid);
  CALL _Buffer_Shortages(p_guid);
  FOR shortage IN (SELECT * FROM t_braki) DO
    CALL _Buffer_Shrink(p_guid, shortage.idntowr, shortage.magazyn, '', -(shortage.ilosc_przed + shortage.roznica));
  END FOR;
  CALL _Buffer_Compute(p_guid);
END //

-- What a clerk is asked about it stays until he has answered, also when the buffer is given back.
CREATE OR REPLACE PROCEDURE _Buffer_Look_At_Stock(p_guid varchar(38))
BEGIN
  CALL _Correction_Write(p_guid);
  CALL _Buffer_Place(p_guid);
  CALL _Buffer_Moves(p_guid);
  CALL _Buffer_Shortages(p_guid);
  CALL _Buffer_Short_Deliveries(p_guid);
  CALL _Buffer_Shortages_On_Day(p_guid);
  IF EXISTS (SELECT 1 FROM t_braki) THEN
    CALL _Buffer_Explain_Shortages(p_guid);
  END IF;
END //

CREATE OR REPLACE PROCEDURE oper_Delta_Tools(p_action varchar(100), p_doc_guid varchar(38), p_option varchar(50),
                                             p4 varchar(255), p5 varchar(255),
                                             p6 varchar(255), p7 varchar(255))
  CASE p_action
    WHEN 'OP.Check.`oppo_e`.`oppo`.Before.Apply' THEN CALL _Buffer_Look_At_Stock(p_doc_guid);
    WHEN 'OP.Check.`oppo_e`.Probuj.naprawic' THEN CALL _Buffer_Repair(p_doc_guid);
    WHEN 'OP.delta.Check.SELECT.Braki' THEN
      SELECT NOT _Company_Number('OPNGINFOPATH', 'Akceptuj niedobor', 0)
        OR EXISTS (SELECT 1 FROM t_braki d WHERE d.dostawa <> '') AS Blokuj, LP, towrsymb, towrnazwa,
             (SELECT CONCAT(m.Opis, IF(dostawa = '', '', CONCAT(', z dostawy ', _Delivery_Number(dostawa))))
              FROM Magazyny m
              WHERE m.IdnMagazynu = t_braki.magazyn) AS magazyn, ilosc_przed, roznica,
             ilosc_przed + roznica AS ilosc_po, rezerwacje, pozycja,
             MAX(_Can_Shrink(pozycja)) OVER () AS naprawialne FROM t_braki ORDER BY LP;
    WHEN 'OP.delta.Check.SELECT.Operacje' THEN SELECT * FROM t_braki_operacje ORDER BY LP, GUID, znak;
    WHEN 'OP.delta.Check.SELECT.Towary' THEN
      SELECT ROW_NUMBER() OVER (ORDER BY Symbol, Magazyn) AS LP, t.*,
             ilosc - IF(MyReserve > 0, 0, zarezerwowano) AS Dostepne,
             ilosc - IF(MyReserve > 0, 0, zarezerwowano) + Wypadkowa AS DostepneWypadkowa
               FROM t_braki_towary t ORDER BY LP;
    WHEN 'OP.delta.Check.SELECT.Braki.Na.Dzien' THEN
      -- Level 2 refuses all but a stock-taking, of which the clerk is asked.
      SELECT IFNULL(CONCAT(IF(MIN(rodzaj) = 39 AND _Company_Number('OPNGINFOPATH', 'KontrolaStanowNaDzien', 0) = 2,
                              'ALERT', ''), _Shortages_On_Day_Text()), '') AS ErrMsg
        FROM t_braki_na_dzien;
    ELSE CALL _Raise_Unknown_Action('oper_Delta_Tools', p_action);
  END CASE //

CREATE OR REPLACE FUNCTION _Delivery_Number(p_position varchar(38)) RETURNS varchar(255) READS SQL DATA
  RETURN (SELECT IF(n.nrdokmag = '', n.nrdokfin, n.nrdokmag) FROM oppo p JOIN opng n ON n.GUID = p.idnoper
          WHERE p.GUID = p_position) //

CREATE OR REPLACE FUNCTION _Quantity_Text(p_quantity decimal(18,6)) RETURNS varchar(40) DETERMINISTIC NO SQL
  RETURN REPLACE(TRIM(TRAILING '.' FROM TRIM(TRAILING '0' FROM p_quantity)), '.', ',') //

DELIMITER ;
