-- What recipes cost. All of a run is reckoned in session tables, level by level of the recipes that they are made of,
-- and written at the end.
--
-- t_rc_run: the recipes of the run, each once, on the deepest level that it is used on
-- t_rc_items: their items with their new prices; t_rc_goods: goods that have got another price meanwhile

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_receptury_kalkulacja(p_action varchar(100), p_guid varchar(38), p3 varchar(255),
                                                    p4 varchar(255),
                                                    p5 varchar(255), p_option varchar(20))
BEGIN
  CASE p_action
  WHEN 'KALKULACJA.INIT' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_kalkulacja_receptur_N_IdnNG (IdnNG char(38) NOT NULL, KEY (IdnNG));
  WHEN 'KALKULACJA.dla.N.RcNg' THEN CALL _Recipes_Reckon(FALSE);
  WHEN 'KALKULACJA.dla.1.RcNg' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_kalkulacja_receptur_N_IdnNG (IdnNG char(38) NOT NULL, KEY (IdnNG)) AS
      SELECT GUID AS IdnNG FROM rcng WHERE GUID = p_guid
        OR GUID = (SELECT N.GUID FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG AND N.nieaktywna = 0
                   AND N.widoczna_w_zam > 0
                   WHERE P.IdnTowr = p_guid AND P.przychod = 1 ORDER BY P.priorytet, N.Priorytet, N.nazwa LIMIT 1);
    CALL _Recipes_Reckon(p_option = 'CHECK');
  ELSE
    CALL _Raise_Unknown_Action('pr_receptury_kalkulacja', p_action);
  END CASE;
END //

-- Amounts have four places, halves go to the even digit.
CREATE OR REPLACE FUNCTION _Even4(p_value decimal(38,14)) RETURNS decimal(24,4) DETERMINISTIC
BEGIN
  DECLARE v_units decimal(38,10) DEFAULT p_value * 10000;
  DECLARE v_floor decimal(30,0) DEFAULT FLOOR(v_units);
  RETURN (v_floor + (v_units - v_floor > 0.5 OR (v_units - v_floor = 0.5 AND MOD(v_floor, 2) <> 0))) / 10000;
END //

-- The recipes of t_kalkulacja_receptur_N_IdnNG and all that they are made of. What is made of them and has changed since it
-- was reckoned is reckoned with them.
CREATE OR REPLACE PROCEDURE _Recipes_Gather()
BEGIN
  DECLARE v_level, v_added int DEFAULT 0;
  CALL _Require_Transaction();
  CREATE OR REPLACE TEMPORARY TABLE t_rc_run (GUID char(38) PRIMARY KEY, level int NOT NULL, KEY (level)) AS
    WITH RECURSIVE made (GUID, chosen) AS (
      SELECT IdnNG, TRUE FROM t_kalkulacja_receptur_N_IdnNG
      UNION SELECT P.idnNG, FALSE FROM made M JOIN rcpo P ON P.idnng_merge = M.GUID AND P.przychod = 0)
    SELECT DISTINCT N.GUID, 0 AS level FROM made M JOIN rcng N ON N.GUID = M.GUID
      WHERE M.chosen OR N.status_calc = 'Zmieniona po kalkulacji';
  REPEAT
    INSERT INTO t_rc_run (GUID, level)
      SELECT DISTINCT P.idnng_merge, v_level + 1 FROM t_rc_run r
        JOIN rcpo P ON P.idnNG = r.GUID AND P.przychod = 0 AND P.idnng_merge <> ''
        JOIN rcng N ON N.GUID = P.idnng_merge WHERE r.level = v_level
      ON DUPLICATE KEY UPDATE level = v_level + 1;
    SET v_added = ROW_COUNT(), v_level = v_level + 1;
  UNTIL v_added = 0 OR v_level > 50 END REPEAT;
  IF v_level > 50 THEN
    CALL _Raise('Przekroczono maksymalny poziom zagnieżdżenia receptur!\nPrawdopodobnie jedna z receptur zawiera samą siebie lub swoją nadrzędną recepturę.');
  END IF;
END //

CREATE OR REPLACE PROCEDURE _Recipes_Reckon(p_only_report boolean)
BEGIN
  DECLARE v_level int;
  DECLARE v_text text;
  IF NOT p_only_report THEN
    CALL pr_receptury_Lock();
  END IF;
  CALL _Recipes_Gather();
  SET v_level = (SELECT IFNULL(MAX(level), -1) + 1 FROM t_rc_run);

  CREATE OR REPLACE TEMPORARY TABLE t_rc_goods (GUID char(38) PRIMARY KEY, price decimal(24,4) NOT NULL,
                                                average decimal(24,4) NOT NULL,
                                                least decimal(24,4));
  CREATE OR REPLACE TEMPORARY TABLE t_rc_items (GUID char(38) PRIMARY KEY, KEY (recipe, IdnTowr)) AS
    SELECT P.GUID, r.level, P.idnNG AS recipe, P.IdnTowr, P.przychod, P.priorytet, P.idn, P.Ilosc, P.idnng_merge,
           P.przepisac_cene_kalk,
           _Even4(P.cena_kalulacyjna) AS price, _Even4(P.sr_cena_kalulacyjna) AS average
    FROM t_rc_run r JOIN rcpo P ON P.idnNG = r.GUID AND P.IsTop = 0;
  CREATE OR REPLACE TEMPORARY TABLE t_rc_sums (recipe char(38) PRIMARY KEY, value decimal(24,4) NOT NULL,
                                               average decimal(24,4) NOT NULL);
  WHILE v_level > 0 DO
    SET v_level = v_level - 1;
    CALL _Recipes_Reckon_Level(v_level);
  END WHILE;

  IF NOT p_only_report THEN
    UPDATE t_rc_items i JOIN rcpo P ON P.GUID = i.GUID
      SET P.cena_kalulacyjna = i.price, P.sr_cena_kalulacyjna = i.average;
    UPDATE t_rc_sums s JOIN rcng N ON N.GUID = s.recipe
      SET N.wartosc_kalkulacyjna_poprz = IF(N.wartosc_kalkulacyjna = s.value, N.wartosc_kalkulacyjna_poprz,
                                            N.wartosc_kalkulacyjna),
          N.data_receptury_poprz = IF(N.wartosc_kalkulacyjna = s.value, N.data_receptury_poprz, N.data_kalkulacji),
          N.data_kalkulacji = CURRENT_DATE, N.status_calc = CONCAT('Skalkulowana ', CURRENT_DATE),
          N.sr_wartosc_kalkulacyjna = s.average, N.wartosc_kalkulacyjna = s.value;
    UPDATE t_rc_goods g JOIN TowrNg T ON T.GUID = g.GUID
      SET T.cenazkpnet = g.price, T.sr_cena_zakupu = g.average, T.cena_minimalna = IFNULL(g.least, T.cena_minimalna);
  END IF;
  SET v_text = (SELECT GROUP_CONCAT(N.nazwa, ': ', _Amount_Text(s.value), ' zł' SEPARATOR '\n')
                FROM t_rc_sums s JOIN rcng N ON N.GUID = s.recipe
                  JOIN t_kalkulacja_receptur_N_IdnNG k ON k.IdnNG = N.GUID);
  SELECT CASE WHEN (SELECT COUNT(*) FROM t_kalkulacja_receptur_N_IdnNG) > 1
                THEN CONCAT('Skalkulowano receptur: ', (SELECT COUNT(*) FROM t_rc_sums))
              WHEN v_text IS NULL THEN 'Nie ma receptury do kalkulacji.'
              ELSE CONCAT(IF(p_only_report, 'Hipotetyczna wartość kalkulacyjna\n', 'Wartość kalkulacyjna\n'), v_text)
                END AS MSG;
  DROP TEMPORARY TABLE t_kalkulacja_receptur_N_IdnNG, t_rc_run, t_rc_items, t_rc_goods, t_rc_sums;
END //

-- The recipes of one level: what goes in, and what each product that comes out has cost. Labour, and what nobody has
-- bought lately, has no average price: it costs what it costs now.
CREATE OR REPLACE PROCEDURE _Recipes_Reckon_Level(p_level int)
BEGIN
  DECLARE v_book_prices boolean DEFAULT _Company_Number('Produkcja', 'Kalkukacja receptury wg. cen ewidencyjnych', 0);
  DECLARE v_main_only boolean DEFAULT _Company_Number('Produkcja', 'KalkulacjaTylkoDlaProduktuGlownego', 1);
  CREATE OR REPLACE TEMPORARY TABLE t_rc_inputs (GUID char(38) PRIMARY KEY) AS
    SELECT i.GUID,
           _Even4(IFNULL(CASE WHEN i.idnng_merge <> '' THEN c.price WHEN v_book_prices THEN T.cenaewid
                              ELSE IFNULL(g.price, _Cost_Of_Goods(T.GUID, T.cenazkpnet)) END, 0)) AS price,
           _Even4(IFNULL(IF(i.idnng_merge <> '', c.average,
                            COALESCE(g.average, NULLIF(T.sr_cena_zakupu, 0),
                                     _Cost_Of_Goods(T.GUID, T.cenazkpnet))), 0)) AS average
    FROM t_rc_items i LEFT JOIN TowrNg T ON T.GUID = i.IdnTowr LEFT JOIN t_rc_goods g ON g.GUID = i.IdnTowr
      LEFT JOIN (SELECT recipe, IdnTowr, MAX(price) AS price, MAX(average) AS average FROM t_rc_items
                 WHERE przychod = 1 GROUP BY recipe, IdnTowr) c
        ON c.recipe = i.idnng_merge AND c.IdnTowr = i.IdnTowr
    WHERE i.level = p_level AND i.przychod = 0;
  UPDATE t_rc_items i JOIN t_rc_inputs n ON n.GUID = i.GUID SET i.price = n.price, i.average = n.average;
  INSERT INTO t_rc_sums
    SELECT r.GUID, IFNULL(SUM(_Even4(i.Ilosc * i.price)), 0), IFNULL(SUM(_Even4(i.Ilosc * i.average)), 0)
    FROM t_rc_run r LEFT JOIN t_rc_items i ON i.recipe = r.GUID AND i.przychod = 0 WHERE r.level = p_level
    GROUP BY r.GUID;

  -- By their worth at book prices, in their order; the last one, which is the main product, takes what is left.
  CREATE OR REPLACE TEMPORARY TABLE t_rc_outputs (GUID char(38) PRIMARY KEY) AS
    SELECT o.*, _Even4(o.value * o.part) AS share, _Even4(o.average_value * o.part) AS average_share
    FROM (SELECT i.GUID, i.recipe, i.IdnTowr, i.przepisac_cene_kalk, ROUND(i.Ilosc, 4) AS pieces, s.value,
                 s.average AS average_value,
                 _Even4(ROUND(i.Ilosc, 4) * IFNULL(T.cenaewid, 0) / w.worth) AS part,
                 ROW_NUMBER() OVER (PARTITION BY i.recipe ORDER BY i.priorytet, i.idn DESC) = 1 AS is_last
          FROM t_rc_items i JOIN t_rc_sums s ON s.recipe = i.recipe LEFT JOIN TowrNg T ON T.GUID = i.IdnTowr
            JOIN (SELECT o.recipe, IFNULL(NULLIF(_Even4(SUM(o.Ilosc * IFNULL(G.cenaewid, 0))), 0), 1) AS worth
                  FROM t_rc_items o LEFT JOIN TowrNg G ON G.GUID = o.IdnTowr WHERE o.level = p_level AND o.przychod = 1
                  GROUP BY o.recipe) w
              ON w.recipe = i.recipe
          WHERE i.level = p_level AND i.przychod = 1 AND ROUND(i.Ilosc, 4) <> 0 AND i.idnng_merge = ''
            AND NOT (v_main_only AND i.priorytet = 1)) o;
  CREATE OR REPLACE TEMPORARY TABLE t_rc_others AS
    SELECT recipe, SUM(share) AS share, SUM(average_share) AS average_share FROM t_rc_outputs WHERE NOT is_last
      GROUP BY recipe;
  UPDATE t_rc_outputs o LEFT JOIN t_rc_others t ON t.recipe = o.recipe
    SET o.share = o.value - IFNULL(t.share, 0), o.average_share = o.average_value - IFNULL(t.average_share, 0)
      WHERE o.is_last;
  UPDATE t_rc_items i JOIN t_rc_outputs o ON o.GUID = i.GUID
    SET i.price = _Even4(o.share / o.pieces), i.average = _Even4(o.average_share / o.pieces);

  -- The goods card of the main product bears the company's costs too.
  INSERT INTO t_rc_goods (GUID, price, average, least)
    SELECT i.IdnTowr, IF(o.is_last, ROUND(i.price * (1 + N.narzut_kosztow / 100), 3), i.price),
           IF(o.is_last, ROUND(i.average * (1 + N.narzut_kosztow / 100), 3), i.average),
           IF(N.narzutDoCenyMin = 0, NULL, i.price * (100 + N.narzutDoCenyMin) / 100)
    FROM t_rc_items i JOIN t_rc_outputs o ON o.GUID = i.GUID JOIN rcng N ON N.GUID = i.recipe
    WHERE i.przepisac_cene_kalk <> 0 AND i.IdnTowr <> ''
  ON DUPLICATE KEY UPDATE price = VALUES(price), average = VALUES(average), least = VALUES(least);
  DROP TEMPORARY TABLE t_rc_inputs, t_rc_outputs, t_rc_others;
END //

DELIMITER ;
