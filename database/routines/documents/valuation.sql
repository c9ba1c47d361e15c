-- The value of stock: first in, first out, for each goods and warehouse, by datawplywu and then idn.
--
-- Who takes what
--   - An issue that names a delivery (GUID_dostawy, or the purchase that it corrects) has it before all others.
--   - The rest of the issues take the rest of the deliveries, both in their order. So a shortage is covered by the
--     deliveries that come after it.
-- What it is worth
--   - A purchase: its net value, at the price that its corrections have made of it.
--   - A part of a delivery: its share, rounded so that the parts add up to the whole.
--   - A transfer, a return, a corrected quantity: what those goods cost where they come from. What a correction added
--     to an issue comes back before the rest of it.
--   - A shortage, and a return that names no issue: the last purchase price.
--
-- oppo_wycena keeps each position as it was valued, so comparing a document with it tells which goods have changed and
-- from where in their order. Only what follows that place is valued anew, with the few deliveries that it needs: the
-- work does not grow with the history. Every join goes from the few rows of a session table through a named index,
-- because a scan would wait for the rows of everybody else. Connections read what is committed, so whoever has locked
-- the goods sees all that was done to them.

DELIMITER //

-- Whoever moves or values goods holds them until his save ends. Taken at once and in one order, they give no deadlock.
CREATE OR REPLACE PROCEDURE _Lock_Goods(p_goods json)
BEGIN
  DECLARE v_locked int;
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_locked_goods ENGINE = MEMORY
    SELECT GUID FROM JSON_TABLE(p_goods, '$[*]'
      COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$')) goods ORDER BY GUID;
  SELECT COUNT(*) INTO v_locked
    FROM t_locked_goods t STRAIGHT_JOIN TowrNg g FORCE INDEX (GUID) ON g.GUID = t.GUID FOR UPDATE;
END //

-- What carriage and duty have added to the value of a purchase.
CREATE OR REPLACE FUNCTION _Valuation_Costs(p_idn int) RETURNS decimal(18,4) READS SQL DATA
  RETURN (SELECT _Costs_Within(idnoper, Rodzaj_Przeliczenia, wartnet, wartnetWal, kurs, koszt_nabycia, WartClo)
          FROM oppo WHERE idn = p_idn) //

-- What all that a purchase brought is worth at the price that its corrections have made of it; as it was when nothing is
-- left. They change what the supplier gets, and not what the carriage and duty of each piece have cost.
CREATE OR REPLACE FUNCTION _Valuation_Of_Purchase(p_idn int) RETURNS decimal(30,12) READS SQL DATA
BEGIN
  DECLARE v_value, v_quantity, v_corrected, v_costs decimal(18,6);
  DECLARE v_difference decimal(18,4);
  SELECT wartnet, ilosc INTO v_value, v_quantity FROM oppo_wycena WHERE idn = p_idn;
  SELECT SUM(k.wartnet), v_quantity + SUM(IF(k.domagazynu <> 0, k.ilosc, -k.ilosc)) INTO v_difference, v_corrected
    FROM oppo_wycena w STRAIGHT_JOIN oppo_wycena k FORCE INDEX (zrodlo) ON k.zrodlo = w.idn AND k.idntowr = w.idntowr
    WHERE w.idn = p_idn AND k.sposob = 2;
  IF v_corrected > 0 THEN
    SET v_costs = _Valuation_Costs(p_idn);
    RETURN GREATEST(0, (v_value - v_costs + v_difference) * v_quantity / v_corrected + v_costs);
  END IF;
  RETURN v_value;
END //

-- As of a place in the order of valuation; that of the goods' card before their first purchase.
CREATE OR REPLACE FUNCTION _Last_Purchase_Price(p_goods char(38), p_before bigint) RETURNS decimal(30,12) READS SQL DATA
BEGIN
  DECLARE v_price decimal(30,12);
  DECLARE CONTINUE HANDLER FOR NOT FOUND BEGIN END;
  SELECT _Valuation_Of_Purchase(idn) / ilosc INTO v_price FROM oppo_wycena FORCE INDEX (zakupy)
    WHERE sposob = 1 AND idntowr = p_goods AND kolejnosc < p_before AND wartnet > 0 ORDER BY kolejnosc DESC LIMIT 1;
  IF v_price IS NULL THEN
    SELECT cenazkpnet INTO v_price FROM TowrNg WHERE GUID = p_goods;
  END IF;
  RETURN IFNULL(v_price, 0);
END //

-- What goods cost now: as their card says, or else their recipe, or the last that came in. Not all were ever bought.
CREATE OR REPLACE FUNCTION _Cost_Of_Goods(p_goods char(38), p_of_card decimal(18,6)) RETURNS decimal(18,6)
  READS SQL DATA
  RETURN COALESCE(NULLIF(p_of_card, 0),
                  (SELECT P.cena_kalulacyjna FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG AND N.nieaktywna = 0
                   WHERE P.IdnTowr = p_goods AND P.przychod <> 0 AND P.cena_kalulacyjna > 0
                   ORDER BY N.data_kalkulacji DESC, P.idn DESC LIMIT 1),
                  _Last_Purchase_Price(p_goods, 9223372036854775807)) //

-- The caller fills t_val_now with positions as they are, and t_val_before with those that stood in their place.
CREATE OR REPLACE PROCEDURE _Valuation_Begin()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_val_now (
    idntowr char(38), kolejnosc bigint, idn int PRIMARY KEY, idnoper char(38), zmagazynu int, domagazynu int,
    ilosc decimal(18,6), sposob tinyint, zrodlo int, wartnet decimal(18,4)) ENGINE = MEMORY;
  CREATE OR REPLACE TEMPORARY TABLE t_val_before (idn int PRIMARY KEY) ENGINE = MEMORY;
  CREATE OR REPLACE TEMPORARY TABLE t_val_changed (idn int PRIMARY KEY) ENGINE = MEMORY;
  CREATE OR REPLACE TEMPORARY TABLE t_val_documents (GUID char(38) PRIMARY KEY) ENGINE = MEMORY;
END //

CREATE OR REPLACE PROCEDURE _Valuation_Compare()
  INSERT INTO t_val_changed
    SELECT n.idn FROM t_val_now n LEFT JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = n.idn
      WHERE w.idn IS NULL
        OR (w.idntowr, w.kolejnosc, w.idnoper, w.zmagazynu, w.domagazynu, w.ilosc, w.sposob, w.zrodlo, w.wartnet) <>
           (n.idntowr, n.kolejnosc, n.idnoper, n.zmagazynu, n.domagazynu, n.ilosc, n.sposob, n.zrodlo, n.wartnet)
    UNION ALL SELECT b.idn FROM t_val_before b LEFT JOIN t_val_now n ON n.idn = b.idn WHERE n.idn IS NULL //

CREATE OR REPLACE PROCEDURE _Valuation_Work_Tables()
BEGIN
  -- Valued anew from "od" on; read so far from "wczytane" on.
  CREATE OR REPLACE TEMPORARY TABLE t_val_goods (
    towar int AUTO_INCREMENT PRIMARY KEY, idntowr char(38) UNIQUE, od bigint,
    wczytane bigint DEFAULT 9223372036854775807, zakupy bool) ENGINE = MEMORY;
  -- Positions to value anew (runda above 0), and earlier ones that they need. "wolne" is what a delivery has for them.
  -- A value is NULL until it is known.
  CREATE OR REPLACE TEMPORARY TABLE t_val_moves (
    idn int PRIMARY KEY, towar int, kolejnosc bigint, zmagazynu int, domagazynu int, ilosc decimal(18,6),
    sposob tinyint DEFAULT 0, zrodlo int DEFAULT 0, wartnet decimal(18,4) DEFAULT 0, runda int DEFAULT 0,
    wolne decimal(18,6), koszt decimal(18,4), wartosc decimal(18,4)) ENGINE = MEMORY;
  CREATE OR REPLACE TEMPORARY TABLE t_val_takes (
    rozchod int, dostawa int, ilosc decimal(18,6), wartosc decimal(18,4), KEY (rozchod), KEY (dostawa)) ENGINE = MEMORY;
  -- What the issues to be valued anew had taken.
  CREATE OR REPLACE TEMPORARY TABLE t_val_given_back (rozchod int, dostawa int, ilosc decimal(18,6)) ENGINE = MEMORY;
  -- By how much more a position takes out and brings in than it did.
  CREATE OR REPLACE TEMPORARY TABLE t_val_differences (
    idntowr char(38), zmagazynu int, koszt decimal(18,4), domagazynu int, wartosc decimal(18,4)) ENGINE = MEMORY;
END //

-- Notes from where each goods has to be valued anew, and brings the changed positions into oppo_wycena.
CREATE OR REPLACE PROCEDURE _Valuation_Note_Changes()
BEGIN
  DECLARE v_goods json;
  CREATE OR REPLACE TEMPORARY TABLE t_val_touched ENGINE = MEMORY
    SELECT w.idn, w.idntowr, w.kolejnosc, w.zmagazynu, w.sposob, w.zrodlo
      FROM t_val_changed c STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = c.idn
    UNION ALL SELECT n.idn, n.idntowr, n.kolejnosc, n.zmagazynu, n.sposob, n.zrodlo
      FROM t_val_changed c STRAIGHT_JOIN t_val_now n ON n.idn = c.idn;
  INSERT INTO t_val_goods (idntowr, od, zakupy)
    SELECT idntowr, MIN(kolejnosc), MAX(sposob > 0) FROM t_val_touched GROUP BY idntowr;
  SELECT IFNULL(JSON_ARRAYAGG(idntowr), '[]') INTO v_goods FROM t_val_goods;
  CALL _Lock_Goods(v_goods);

  -- A claim or a correction changes its delivery for all who took from it.
  INSERT INTO t_val_goods (idntowr, od)
    SELECT t.idntowr, w.kolejnosc
      FROM t_val_touched t STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = t.zrodlo
        AND w.idntowr = t.idntowr
      WHERE t.zmagazynu <> 0 OR t.sposob = 2
    ON DUPLICATE KEY UPDATE od = LEAST(od, VALUES(od));
  CALL _Valuation_Include_Dependants();

  INSERT INTO t_val_given_back
    SELECT r.rozchod, r.dostawa, r.ilosc
      FROM t_val_changed c STRAIGHT_JOIN oppo_rozchody r FORCE INDEX (PRIMARY) ON r.rozchod = c.idn;
  INSERT INTO t_val_differences
    SELECT w.idntowr, w.zmagazynu, -w.koszt, w.domagazynu, -w.wartosc
      FROM t_val_changed c STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = c.idn;
  DELETE w FROM t_val_changed c STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = c.idn;
  INSERT INTO oppo_wycena (idntowr, kolejnosc, idn, idnoper, zmagazynu, domagazynu, ilosc, sposob, zrodlo, wartnet)
    SELECT n.* FROM t_val_changed c STRAIGHT_JOIN t_val_now n ON n.idn = c.idn;
END //

-- Moves the start back to earlier positions that hang on those of t_val_touched: issues that these deliveries have
-- covered, and whatever names them as its source. Those that are read already are no earlier ones.
CREATE OR REPLACE PROCEDURE _Valuation_Include_Dependants()
  INSERT INTO t_val_goods (idntowr, od)
    SELECT * FROM (
      SELECT w.idntowr, w.kolejnosc
        FROM t_val_touched t STRAIGHT_JOIN oppo_rozchody r FORCE INDEX (dostawa) ON r.dostawa = t.idn
          STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = r.rozchod
        WHERE r.rozchod NOT IN (SELECT idn FROM t_val_moves)
      UNION ALL SELECT w.idntowr, w.kolejnosc
        FROM t_val_touched t STRAIGHT_JOIN oppo_wycena w FORCE INDEX (zrodlo) ON w.zrodlo = t.idn
          AND w.idntowr = t.idntowr
    ) dependants
    ON DUPLICATE KEY UPDATE od = LEAST(od, VALUES(od)) //

-- Reads the positions from the start on, until no earlier one hangs on them.
CREATE OR REPLACE PROCEDURE _Valuation_Read_Moves()
BEGIN
  DECLARE v_round int DEFAULT 0;
  REPEAT
    SET v_round = v_round + 1;
    -- Goods by goods: a join would read all their history and then compare.
    FOR goods IN (SELECT towar, idntowr, od, wczytane FROM t_val_goods WHERE od < wczytane) DO
      INSERT INTO t_val_moves (idn, towar, kolejnosc, zmagazynu, domagazynu, ilosc, sposob, zrodlo, wartnet, runda,
                               wolne)
        SELECT idn, goods.towar, kolejnosc, zmagazynu, domagazynu, ilosc, sposob, zrodlo, wartnet, v_round,
               IF(domagazynu = 0, 0, ilosc)
        FROM oppo_wycena FORCE INDEX (kolejnosc)
        WHERE idntowr = goods.idntowr AND kolejnosc >= goods.od AND kolejnosc < goods.wczytane;
    END FOR;
    UPDATE t_val_goods SET wczytane = od;

    DELETE FROM t_val_touched;
    INSERT INTO t_val_touched (idn, idntowr)
      SELECT m.idn, g.idntowr FROM t_val_moves m STRAIGHT_JOIN t_val_goods g ON g.towar = m.towar
        WHERE m.runda = v_round;
    CALL _Valuation_Include_Dependants();
    -- Shortages that these deliveries may cover.
    INSERT INTO t_val_goods (idntowr, od)
      SELECT w.idntowr, w.kolejnosc
        FROM (SELECT DISTINCT g.idntowr, m.domagazynu FROM t_val_moves m
              STRAIGHT_JOIN t_val_goods g ON g.towar = m.towar
                WHERE m.runda = v_round AND m.domagazynu <> 0) d
          STRAIGHT_JOIN oppo_rozchody r FORCE INDEX (dostawa)
            ON r.dostawa = 0 AND r.idntowr = d.idntowr AND r.magazyn = d.domagazynu
          STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = r.rozchod
      ON DUPLICATE KEY UPDATE od = LEAST(od, VALUES(od));
  UNTIL NOT EXISTS (SELECT 1 FROM t_val_goods WHERE od < wczytane) END REPEAT;
END //

-- The oldest deliveries that are open before the start, as many as the issues can need: a few, then more and more.
CREATE OR REPLACE PROCEDURE _Valuation_Find_Open_Deliveries()
BEGIN
  DECLARE v_count bigint DEFAULT 2;
  CREATE OR REPLACE TEMPORARY TABLE t_val_demands (nr int AUTO_INCREMENT PRIMARY KEY) ENGINE = MEMORY
    SELECT g.idntowr, g.od, m.zmagazynu, SUM(m.ilosc) AS ilosc
      FROM t_val_moves m STRAIGHT_JOIN t_val_goods g ON g.towar = m.towar WHERE m.zmagazynu <> 0
      GROUP BY m.towar, m.zmagazynu;
  CREATE OR REPLACE TEMPORARY TABLE t_val_open (idn int PRIMARY KEY, nr int, ilosc decimal(18,6), KEY (nr)) ENGINE =
    MEMORY;
  WHILE EXISTS (SELECT 1 FROM t_val_demands) DO
    FOR d IN (SELECT nr, idntowr, od, zmagazynu FROM t_val_demands) DO
      INSERT IGNORE INTO t_val_open
        SELECT idn, d.nr, iloscpozost FROM oppo_wycena FORCE INDEX (otwarta)
        WHERE otwarta = 1 AND idntowr = d.idntowr AND domagazynu = d.zmagazynu AND kolejnosc < d.od
        ORDER BY kolejnosc LIMIT v_count;
    END FOR;
    DELETE FROM t_val_demands
      WHERE (SELECT COUNT(*) < v_count OR SUM(o.ilosc) >= t_val_demands.ilosc FROM t_val_open o
             WHERE o.nr = t_val_demands.nr);
    SET v_count = v_count * 4;
  END WHILE;
END //

-- The issues from which goods come back, each with what corrections added to it and with all that has come back. "stan"
-- is the quantity that is still out after it.
CREATE OR REPLACE PROCEDURE _Valuation_Find_Returns()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_val_returned (zrodlo int PRIMARY KEY, idntowr char(38), GUID char(38)) ENGINE =
    MEMORY
    SELECT DISTINCT w.idn AS zrodlo, w.idntowr, p.GUID
      FROM t_val_moves m STRAIGHT_JOIN t_val_goods g ON g.towar = m.towar
        STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = m.zrodlo AND w.idntowr = g.idntowr
        STRAIGHT_JOIN oppo p FORCE INDEX (PRIMARY) ON p.idn = w.idn
      WHERE m.zmagazynu = 0 AND m.domagazynu <> 0 AND w.zmagazynu <> 0;
  CREATE OR REPLACE TEMPORARY TABLE t_val_out (KEY (zrodlo)) ENGINE = MEMORY
    SELECT zrodlo, idn, kolejnosc, ilosc, SUM(ilosc) OVER (PARTITION BY zrodlo ORDER BY kolejnosc) AS stan
      FROM (SELECT t.zrodlo, w.idn, 0 AS kolejnosc, w.ilosc
              FROM t_val_returned t STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = t.zrodlo
            UNION ALL SELECT t.zrodlo, w.idn, w.kolejnosc, w.ilosc
              FROM t_val_returned t STRAIGHT_JOIN oppo k FORCE INDEX (guidkorpo) ON k.guidkorpo = t.GUID
                STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = k.idn AND w.idntowr = t.idntowr
              WHERE w.zmagazynu <> 0 AND w.domagazynu = 0
            UNION ALL SELECT t.zrodlo, w.idn, w.kolejnosc, -w.ilosc
              FROM t_val_returned t
                STRAIGHT_JOIN oppo_wycena w FORCE INDEX (zrodlo) ON w.zrodlo = t.zrodlo AND w.idntowr = t.idntowr
              WHERE w.zmagazynu = 0 AND w.domagazynu <> 0) parts;
END //

-- Takes back what the positions had taken, and reads the earlier ones that they need: deliveries and sources.
CREATE OR REPLACE PROCEDURE _Valuation_Reopen_Deliveries()
BEGIN
  INSERT INTO t_val_given_back
    SELECT r.rozchod, r.dostawa, r.ilosc
      FROM t_val_moves m STRAIGHT_JOIN oppo_rozchody r FORCE INDEX (PRIMARY) ON r.rozchod = m.idn
      WHERE m.idn NOT IN (SELECT idn FROM t_val_changed);
  INSERT INTO t_val_moves (idn, towar, kolejnosc, zmagazynu, domagazynu, ilosc, wolne, koszt, wartosc)
    SELECT w.idn, g.towar, w.kolejnosc, w.zmagazynu, w.domagazynu, w.ilosc, w.iloscpozost + needed.ilosc, w.koszt,
           w.wartosc
      FROM (SELECT idn, SUM(ilosc) AS ilosc
              FROM (SELECT idn, 0 AS ilosc FROM t_val_open
                    UNION ALL SELECT dostawa, ilosc FROM t_val_given_back
                    UNION ALL SELECT zrodlo, 0 FROM t_val_moves WHERE zrodlo <> 0
                    UNION ALL SELECT idn, 0 FROM t_val_out WHERE ilosc > 0) parts
              GROUP BY idn) needed
        STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = needed.idn
        STRAIGHT_JOIN t_val_goods g ON g.idntowr = w.idntowr
      WHERE w.kolejnosc < g.od;
END //

CREATE OR REPLACE PROCEDURE _Valuation_Take_Claimed()
  INSERT INTO t_val_takes (rozchod, dostawa, ilosc)
    SELECT * FROM (
      SELECT i.idn AS rozchod, d.idn AS dostawa,
             LEAST(i.ilosc, d.wolne + i.ilosc - SUM(i.ilosc) OVER (PARTITION BY d.idn ORDER BY i.kolejnosc)) AS ilosc
        FROM t_val_moves i STRAIGHT_JOIN t_val_moves d ON d.idn = i.zrodlo
        WHERE i.zmagazynu <> 0 AND d.towar = i.towar AND d.domagazynu = i.zmagazynu) claims
    WHERE ilosc > 0 //

-- The deliveries of a warehouse are laid end to end, and so are its issues. Between two neighbouring ends, of whichever
-- row, lies a quantity that one issue takes from one delivery, or lacks.
CREATE OR REPLACE PROCEDURE _Valuation_Take_In_Order()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_val_queue (PRIMARY KEY (towar, magazyn, dostawa, nr)) ENGINE = MEMORY
    SELECT towar, magazyn, dostawa, idn, ROW_NUMBER() OVER queue AS nr, SUM(ilosc) OVER queue AS koniec
      FROM (SELECT towar, domagazynu AS magazyn, 1 AS dostawa, idn, kolejnosc,
                   wolne - (SELECT IFNULL(SUM(t.ilosc), 0) FROM t_val_takes t WHERE t.dostawa = m.idn) AS ilosc
              FROM t_val_moves m WHERE wolne > 0
            UNION ALL SELECT towar, zmagazynu, 0, idn, kolejnosc,
                   ilosc - (SELECT IFNULL(SUM(t.ilosc), 0) FROM t_val_takes t WHERE t.rozchod = m.idn)
              FROM t_val_moves m WHERE runda > 0 AND zmagazynu <> 0) sides
      WHERE ilosc > 0
      WINDOW queue AS (PARTITION BY towar, magazyn, dostawa ORDER BY kolejnosc);
  INSERT INTO t_val_takes (rozchod, dostawa, ilosc)
    SELECT i.idn, IFNULL(d.idn, 0), s.ilosc
      FROM (SELECT towar, magazyn, koniec - IFNULL(LAG(koniec) OVER ends, 0) AS ilosc,
                   CAST(SUM(dostawa) OVER ends + 1 - dostawa AS signed) AS nr_dostawy,
                   CAST(SUM(1 - dostawa) OVER ends + dostawa AS signed) AS nr_rozchodu
              FROM t_val_queue WINDOW ends AS (PARTITION BY towar, magazyn ORDER BY koniec, dostawa)) s
        STRAIGHT_JOIN t_val_queue i ON i.towar = s.towar AND i.magazyn = s.magazyn AND i.dostawa = 0
          AND i.nr = s.nr_rozchodu
        LEFT JOIN t_val_queue d ON d.towar = s.towar AND d.magazyn = s.magazyn AND d.dostawa = 1 AND d.nr = s.nr_dostawy
      WHERE s.ilosc > 0;
END //

-- What needs no other value: purchases, shortages, returns from nowhere.
CREATE OR REPLACE PROCEDURE _Valuation_Own_Values()
BEGIN
  UPDATE t_val_moves m
      LEFT JOIN (SELECT DISTINCT zrodlo, towar FROM t_val_moves WHERE sposob = 2) k
        ON k.zrodlo = m.idn AND k.towar = m.towar
    SET m.wartosc = IF(k.zrodlo IS NULL, m.wartnet, ROUND(_Valuation_Of_Purchase(m.idn), 2))
    WHERE m.sposob = 1;
  -- What a correction adds to a purchase is worth the rest, so that all of it is worth what was paid.
  UPDATE (SELECT c.idn, c.ilosc, d.ilosc AS kupiono, _Valuation_Of_Purchase(d.idn) - _Valuation_Costs(d.idn) AS wartosc,
                 d.ilosc + (SELECT SUM(k.ilosc) FROM oppo_wycena k FORCE INDEX (zrodlo)
                            WHERE k.zrodlo = d.idn AND k.idntowr = d.idntowr AND k.sposob = 2 AND k.domagazynu <> 0
                              AND k.kolejnosc <= c.kolejnosc) AS razem
            FROM t_val_moves c STRAIGHT_JOIN t_val_goods g ON g.towar = c.towar
              STRAIGHT_JOIN oppo_wycena d FORCE INDEX (PRIMARY) ON d.idn = c.zrodlo AND d.idntowr = g.idntowr
            WHERE c.sposob = 2 AND c.domagazynu <> 0 AND d.sposob = 1) n
      STRAIGHT_JOIN t_val_moves m ON m.idn = n.idn
    SET m.wartosc = ROUND(n.wartosc * n.razem / n.kupiono, 2)
      - ROUND(n.wartosc * (n.razem - n.ilosc) / n.kupiono, 2);
  UPDATE t_val_takes t STRAIGHT_JOIN t_val_moves i ON i.idn = t.rozchod STRAIGHT_JOIN t_val_goods g ON g.towar = i.towar
    SET t.wartosc = ROUND(t.ilosc * _Last_Purchase_Price(g.idntowr, i.kolejnosc), 2)
    WHERE t.dostawa = 0;
  UPDATE t_val_moves m STRAIGHT_JOIN t_val_goods g ON g.towar = m.towar
      LEFT JOIN t_val_moves s ON s.idn = m.zrodlo AND s.towar = m.towar AND s.ilosc > 0
    SET m.wartosc = ROUND(m.ilosc * _Last_Purchase_Price(g.idntowr, m.kolejnosc), 2)
    WHERE m.wartosc IS NULL AND m.domagazynu <> 0 AND m.zmagazynu = 0 AND s.idn IS NULL;
END //

-- Goods that left in a shortage and came back to cover it: the price of each follows from those of the others, and
-- where none of them was bought, from the last purchase price. Each takes the mean of what it is made of, until nothing
-- changes any more.
CREATE OR REPLACE PROCEDURE _Valuation_Find_Circular_Prices()
BEGIN
  DECLARE v_sweeps int DEFAULT 0;
  CREATE OR REPLACE TEMPORARY TABLE t_val_circular (
    idn int PRIMARY KEY, cena decimal(30,12), koszt bool, wartosc bool,
    zmiana decimal(30,12) DEFAULT 1) ENGINE = MEMORY;
  INSERT INTO t_val_circular (idn, cena, koszt, wartosc)
    SELECT m.idn, _Last_Purchase_Price(g.idntowr, m.kolejnosc), m.koszt IS NULL AND m.zmagazynu <> 0, m.wartosc IS NULL
      AND m.domagazynu <> 0
    FROM t_val_moves m STRAIGHT_JOIN t_val_goods g ON g.towar = m.towar
    WHERE m.koszt IS NULL AND m.zmagazynu <> 0 OR m.wartosc IS NULL AND m.domagazynu <> 0;
  WHILE v_sweeps < 1000 AND EXISTS (SELECT 1 FROM t_val_circular WHERE ABS(zmiana) > 0.000001) DO
    UPDATE (SELECT c.idn, SUM(IFNULL(t.wartosc, t.ilosc * d.cena)) / SUM(t.ilosc) AS cena
              FROM t_val_circular c STRAIGHT_JOIN t_val_takes t ON t.rozchod = c.idn
                LEFT JOIN t_val_circular d ON d.idn = t.dostawa
              GROUP BY c.idn
            UNION ALL SELECT c.idn, s.cena
              FROM t_val_circular c STRAIGHT_JOIN t_val_moves m ON m.idn = c.idn
                STRAIGHT_JOIN t_val_circular s ON s.idn = m.zrodlo
              WHERE m.zmagazynu = 0) n
        STRAIGHT_JOIN t_val_circular c ON c.idn = n.idn
      SET c.zmiana = n.cena - c.cena, c.cena = n.cena;
    SET v_sweeps = v_sweeps + 1;
  END WHILE;
END //

-- A transfer brings in just what it takes out: where rounding parts them, all that followed is worked out once more.
CREATE OR REPLACE PROCEDURE _Valuation_Guess_Again()
BEGIN
  UPDATE t_val_guessed g STRAIGHT_JOIN t_val_moves m ON m.idn = g.idn SET g.wartosc = m.koszt WHERE m.zmagazynu <> 0;
  UPDATE t_val_takes t STRAIGHT_JOIN t_val_circular c ON c.idn = t.dostawa AND c.wartosc SET t.wartosc = NULL;
  UPDATE t_val_moves m STRAIGHT_JOIN t_val_circular c ON c.idn = m.idn
    SET m.koszt = IF(c.koszt, NULL, m.koszt), m.wartosc = IF(c.wartosc, NULL, m.wartosc);
  UPDATE t_val_guessed g STRAIGHT_JOIN t_val_moves m ON m.idn = g.idn SET m.wartosc = g.wartosc;
END //

-- Values pass from deliveries to their issues, and from these to the deliveries that they become, one step at a time.
CREATE OR REPLACE PROCEDURE _Valuation_Pass_Values_On()
BEGIN
  DECLARE v_returned, v_rounds int DEFAULT 0;
  CREATE OR REPLACE TEMPORARY TABLE t_val_guessed (idn int PRIMARY KEY, wartosc decimal(18,4)) ENGINE = MEMORY;
  -- With how much of its delivery is gone after each take.
  CREATE OR REPLACE TEMPORARY TABLE t_val_shares (PRIMARY KEY (rozchod, dostawa)) ENGINE = MEMORY
    SELECT t.rozchod, t.dostawa, d.ilosc - d.wolne + SUM(t.ilosc) OVER (PARTITION BY t.dostawa
                                                                        ORDER BY i.kolejnosc) AS zuzyto
      FROM t_val_takes t STRAIGHT_JOIN t_val_moves i ON i.idn = t.rozchod
        STRAIGHT_JOIN t_val_moves d ON d.idn = t.dostawa;
  -- How much of each issue has come back after each return: the last that went out comes back first.
  CREATE OR REPLACE TEMPORARY TABLE t_val_back (KEY (zwrot)) ENGINE = MEMORY
    SELECT zwrot, rozchod, wrocilo, IFNULL(LAG(wrocilo) OVER (PARTITION BY rozchod ORDER BY kolejnosc), 0) AS przedtem
      FROM (SELECT r.idn AS zwrot, i.idn AS rozchod, r.kolejnosc,
                   LEAST(i.stan - LEAST(i.stan, MIN(r.stan) OVER (PARTITION BY i.idn ORDER BY r.kolejnosc)),
                         IF(i.idn = i.zrodlo, 999999999999, i.ilosc)) AS wrocilo
              FROM t_val_out i STRAIGHT_JOIN t_val_out r ON r.zrodlo = i.zrodlo AND r.kolejnosc > i.kolejnosc
              WHERE i.ilosc > 0) parts;
  steps: LOOP
    UPDATE t_val_takes t STRAIGHT_JOIN t_val_moves d ON d.idn = t.dostawa
        STRAIGHT_JOIN t_val_shares s ON s.rozchod = t.rozchod AND s.dostawa = t.dostawa
      SET t.wartosc = ROUND(d.wartosc * s.zuzyto / d.ilosc, 2) - ROUND(d.wartosc * (s.zuzyto - t.ilosc) / d.ilosc, 2)
      WHERE t.wartosc IS NULL AND d.wartosc IS NOT NULL;
    UPDATE t_val_moves m
      SET koszt = (SELECT IF(COUNT(t.wartosc) = COUNT(*), SUM(t.wartosc), NULL) FROM t_val_takes t
                   WHERE t.rozchod = m.idn)
      WHERE koszt IS NULL AND zmagazynu <> 0;
    IF NOT EXISTS (SELECT 1 FROM t_val_moves WHERE wartosc IS NULL AND domagazynu <> 0) THEN
      SET v_rounds = v_rounds + 1;
      IF v_rounds > 20 OR NOT EXISTS (SELECT 1 FROM t_val_guessed g STRAIGHT_JOIN t_val_moves m ON m.idn = g.idn
                                      WHERE m.zmagazynu <> 0 AND m.koszt <> m.wartosc) THEN
        LEAVE steps;
      END IF;
      CALL _Valuation_Guess_Again();
      ITERATE steps;
    END IF;
    UPDATE (SELECT b.zwrot,
                   SUM(ROUND(i.koszt * b.wrocilo / i.ilosc, 2) - ROUND(i.koszt * b.przedtem / i.ilosc, 2)) AS wartosc
              FROM t_val_back b STRAIGHT_JOIN t_val_moves i ON i.idn = b.rozchod
              WHERE b.wrocilo > b.przedtem GROUP BY b.zwrot HAVING COUNT(i.koszt) = COUNT(*)) b
        STRAIGHT_JOIN t_val_moves m ON m.idn = b.zwrot
      SET m.wartosc = b.wartosc WHERE m.wartosc IS NULL;
    SET v_returned = ROW_COUNT();
    UPDATE t_val_moves m STRAIGHT_JOIN t_val_moves s ON s.idn = IF(m.zmagazynu <> 0, m.idn, m.zrodlo)
      SET m.wartosc = IF(m.zmagazynu <> 0, s.koszt, ROUND(s.wartosc * m.ilosc / s.ilosc, 2))
      WHERE m.wartosc IS NULL AND m.domagazynu <> 0
        AND IF(m.zmagazynu <> 0, s.koszt, IF(s.zmagazynu = 0, s.wartosc, NULL)) IS NOT NULL;
    IF v_returned + ROW_COUNT() = 0 THEN
      IF NOT EXISTS (SELECT 1 FROM t_val_guessed) THEN
        CALL _Valuation_Find_Circular_Prices();
      END IF;
      INSERT INTO t_val_guessed
        SELECT m.idn, ROUND(m.ilosc * c.cena, 2)
        FROM (SELECT MIN(kolejnosc) % 10000000000 AS idn FROM t_val_moves
                WHERE wartosc IS NULL AND domagazynu <> 0 GROUP BY towar) first
          STRAIGHT_JOIN t_val_moves m ON m.idn = first.idn STRAIGHT_JOIN t_val_circular c ON c.idn = m.idn;
      UPDATE t_val_guessed g STRAIGHT_JOIN t_val_moves m ON m.idn = g.idn SET m.wartosc = g.wartosc
        WHERE m.wartosc IS NULL;
    END IF;
  END LOOP;
END //

-- Only what has changed: a purchase may be followed by years in which few values differ.
CREATE OR REPLACE PROCEDURE _Valuation_Write_Positions()
BEGIN
  DELETE r FROM t_val_given_back b
      STRAIGHT_JOIN oppo_rozchody r FORCE INDEX (PRIMARY) ON r.rozchod = b.rozchod AND r.dostawa = b.dostawa
    WHERE r.rozchod IN (SELECT idn FROM t_val_changed)
      OR NOT EXISTS (SELECT 1 FROM t_val_takes t WHERE t.rozchod = r.rozchod AND t.dostawa = r.dostawa
                       AND t.ilosc = r.ilosc AND t.wartosc = r.wartosc);
  INSERT INTO oppo_rozchody (rozchod, dostawa, idntowr, magazyn, ilosc, wartosc)
    SELECT t.rozchod, t.dostawa, g.idntowr, i.zmagazynu, t.ilosc, t.wartosc
      FROM t_val_takes t STRAIGHT_JOIN t_val_moves i ON i.idn = t.rozchod
        STRAIGHT_JOIN t_val_goods g ON g.towar = i.towar
        LEFT JOIN oppo_rozchody r FORCE INDEX (PRIMARY) ON r.rozchod = t.rozchod AND r.dostawa = t.dostawa
      WHERE r.rozchod IS NULL;
  -- From here on "wolne" is what is left.
  UPDATE t_val_moves m
    SET wolne = wolne - (SELECT IFNULL(SUM(t.ilosc), 0) FROM t_val_takes t WHERE t.dostawa = m.idn) WHERE wolne > 0;
  CREATE OR REPLACE TEMPORARY TABLE t_val_results ENGINE = MEMORY
    SELECT r.*
      FROM (SELECT idn, ilosc, runda, IFNULL(koszt, 0) AS koszt, IFNULL(wartosc, 0) AS wartosc,
                   IFNULL(IF(zmagazynu <> 0, koszt, wartosc), 0) AS wartmag, wolne AS iloscpozost,
                   IF(wolne > 0, wartosc - ROUND(wartosc * (ilosc - wolne) / ilosc, 2), 0) AS wartpozost,
                   ilosc - (SELECT IFNULL(SUM(IF(t.dostawa = 0, t.ilosc, 0)), 0) FROM t_val_takes t
                            WHERE t.rozchod = m.idn) AS ilosczreal
              FROM t_val_moves m
              -- An earlier delivery from which nothing was or is taken stays as it is.
              WHERE runda > 0 OR idn IN (SELECT dostawa FROM t_val_takes)
                OR idn IN (SELECT dostawa FROM t_val_given_back)) r
        STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = r.idn
      WHERE (w.koszt, w.wartosc, w.iloscpozost, w.wartpozost) <> (r.koszt, r.wartosc, r.iloscpozost, r.wartpozost)
        OR r.idn IN (SELECT idn FROM t_val_changed)
        OR r.ilosczreal <> r.ilosc OR r.idn IN (SELECT rozchod FROM t_val_given_back WHERE dostawa = 0);
  INSERT IGNORE INTO t_val_documents
    SELECT IF(z.znak = 1, p.idnoper, p.idnoperfin)
      FROM t_val_results r STRAIGHT_JOIN oppo p FORCE INDEX (PRIMARY) ON p.idn = r.idn STRAIGHT_JOIN mag_kierunek z
      WHERE r.runda > 0 AND p.wartmag <> r.wartmag;
  INSERT INTO t_val_differences
    SELECT w.idntowr, w.zmagazynu, r.koszt - w.koszt, w.domagazynu, r.wartosc - w.wartosc
      FROM t_val_results r STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = r.idn WHERE r.runda > 0;
  UPDATE t_val_results r STRAIGHT_JOIN oppo_wycena w FORCE INDEX (PRIMARY) ON w.idn = r.idn
    SET w.koszt = r.koszt, w.wartosc = r.wartosc, w.iloscpozost = r.iloscpozost, w.wartpozost = r.wartpozost,
        w.otwarta = r.iloscpozost > 0;
  UPDATE t_val_results r STRAIGHT_JOIN oppo p FORCE INDEX (PRIMARY) ON p.idn = r.idn
    SET p.wartmag = r.wartmag, p.cenamag = IF(r.ilosc = 0, 0, ROUND(r.wartmag / r.ilosc, 6)),
        p.iloscpozost = r.iloscpozost, p.wartpozost = r.wartpozost,
        p.ilosczreal = IF(r.runda > 0, SIGN(p.ilosc) * r.ilosczreal, p.ilosczreal),
        p.zrealizowana = IF(r.runda > 0, r.ilosczreal > 0, p.zrealizowana);
END //

-- Stock is worth what came in less what went out: what is left of its deliveries, or below nothing its shortage.
CREATE OR REPLACE PROCEDURE _Valuation_Write_Stock()
  UPDATE (SELECT idntowr, magazyn, SUM(wartosc) AS wartosc
            FROM (SELECT idntowr, domagazynu AS magazyn, wartosc FROM t_val_differences WHERE wartosc <> 0
                  UNION ALL SELECT idntowr, zmagazynu, -koszt FROM t_val_differences WHERE koszt <> 0) sides
            GROUP BY idntowr, magazyn) d
      STRAIGHT_JOIN TowrPo s FORCE INDEX (idntowr_magazyn) ON s.idntowr = d.idntowr AND s.magazyn = d.magazyn
    SET s.wartosc = s.wartosc + d.wartosc //

-- Over as many months as the company has set, for the goods whose purchases have changed.
CREATE OR REPLACE PROCEDURE _Valuation_Write_Average_Prices()
BEGIN
  DECLARE v_months int;
  DECLARE v_price decimal(18,6);
  SELECT (SELECT ValueI FROM IReg WHERE idpath = 'Ovra\\SYSTEM\\VEROLAN' AND idkey = 'ilosc_msc_sr_cena_zakupu'
            AND Rok IN (0, YEAR(CURRENT_DATE)) ORDER BY Rok DESC LIMIT 1) INTO v_months;
  FOR goods IN (SELECT idntowr FROM t_val_goods WHERE zakupy AND v_months > 0) DO
    SELECT ROUND(SUM(wartosc) / SUM(ilosc), 6) INTO v_price FROM oppo_wycena FORCE INDEX (zakupy)
      WHERE sposob = 1 AND idntowr = goods.idntowr
        AND kolejnosc >= TO_DAYS(CURRENT_DATE - INTERVAL v_months MONTH) * 10000000000;
    UPDATE TowrNg SET sr_cena_zakupu = v_price WHERE GUID = goods.idntowr AND sr_cena_zakupu <> v_price;
  END FOR;
END //

-- Values what t_val_changed touches, and adds to t_val_documents those whose values have changed.
CREATE OR REPLACE PROCEDURE _Valuation_Run()
BEGIN
  CALL _Valuation_Work_Tables();
  CALL _Valuation_Note_Changes();
  CALL _Valuation_Read_Moves();
  CALL _Valuation_Find_Open_Deliveries();
  CALL _Valuation_Find_Returns();
  CALL _Valuation_Reopen_Deliveries();
  CALL _Valuation_Take_Claimed();
  CALL _Valuation_Take_In_Order();
  CALL _Valuation_Own_Values();
  CALL _Valuation_Pass_Values_On();
  CALL _Valuation_Write_Positions();
  CALL _Valuation_Write_Stock();
  CALL _Valuation_Write_Average_Prices();
END //

DELIMITER ;
