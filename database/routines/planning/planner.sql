-- Production plans: what customers have ordered becomes positions of a plan, and these become production orders.
-- t_plan_ordered: which order positions each proposed row stands for
-- t_plan_to_order: what of a plan goes to a production order; the caller fills it within the order's save
-- t_plan_joined: positions that become one with another; the caller fills it before he saves them

DELIMITER //

-- A plan that is filled anew is named: what it has, and no order yet, is proposed again.
CREATE OR REPLACE PROCEDURE kelt_CreateTemp_ZamowieniaDlaPlannera(p_by_warehouse boolean, p_plan varchar(38),
                                                                  p_condition longtext)
BEGIN
  DECLARE v_sql longtext DEFAULT CONCAT(
    'CREATE TEMPORARY TABLE t_plan_open (PRIMARY KEY (GUID)) AS
     SELECT p.GUID, p.idntowr, p.RecepturaGUID, IF(p.magazynwys > 0, p.magazynwys, p.idnmagazyn) AS magazyn,
            V.oczekiwane - V.zaplanowano + IFNULL(W.ilosc, 0) AS otwarte,
            DATE(IFNULL(p.terminrealizacji, n.terminrealizacji)) AS termin, p.rodzaj, n.datawystaw, n.KontrGUID, p.osobaGUID, p.uwagi
     FROM v_zam_oczekiwane V JOIN zmpo p ON p.GUID = V.GUID JOIN zmng n ON n.GUID = p.idnNG LEFT JOIN t_plan_anew W ON W.zmpoGUID = V.GUID
     WHERE V.oczekiwane + IFNULL(W.ilosc, 0) > V.zaplanowano AND ', _Check_Condition(p_condition));
  DROP TEMPORARY TABLE IF EXISTS t_plan_open;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_anew (PRIMARY KEY (zmpoGUID)) AS
    SELECT zmpoGUID, SUM(ilosc) AS ilosc FROM v_planprodpo_zam WHERE idnNG = p_plan AND GuidZleceniaPo = ''
      GROUP BY zmpoGUID;
  EXECUTE IMMEDIATE v_sql;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_ordered (PRIMARY KEY (GUID), KEY (first_one)) AS
    SELECT GUID, otwarte, ROW_NUMBER() OVER same AS lp, FIRST_VALUE(GUID) OVER same AS first_one FROM t_plan_open
    WINDOW same AS (PARTITION BY idntowr, RecepturaGUID, IF(p_by_warehouse, magazyn, 0) ORDER BY termin, GUID);
  CREATE OR REPLACE TEMPORARY TABLE temp_zam_dla_plannera AS
    SELECT ROW_NUMBER() OVER (ORDER BY T.symbol, O.RecepturaGUID, O.magazyn) AS idn,
           CONCAT('{', UPPER(UUID()), '}') AS GUID, O.rodzaj AS Rodzaj,
           O.idntowr, T.symbol AS towrsymb, GetProductText(O.idntowr, O.RecepturaGUID) AS towrnazwa,
           DATE(O.datawystaw) AS datawystaw, O.termin AS terminrealizacji,
           1 AS zmagazynu, O.magazyn AS domagazynu, IF(S.customers = 1, O.KontrGUID, '') AS kontrGUID, 0 AS Wydzial,
           '' AS faza,
           S.ilosc AS Ilosc, S.ilosc AS Ilosc_pre, CAST(0 AS decimal(18,6)) AS zlecono, T.usluga,
           T.jednostka AS Jednostka,
           T.jednostka AS Jednostka_Prod, CAST('' AS char(38)) AS Wyroznik_Zlecenia, CAST('' AS char(255)) AS komentarz,
           T.katcol0 AS katCol,
           O.RecepturaGUID, CAST(0 AS decimal(18,6)) AS Drugi_Rzut, IF(S.persons = 1, O.osobaGUID, '') AS OsobaGUID,
           O.uwagi, O.GUID AS zmpoGUID
    FROM (SELECT W.first_one, SUM(W.otwarte) AS ilosc, COUNT(DISTINCT X.KontrGUID) AS customers,
                 COUNT(DISTINCT X.osobaGUID) AS persons
          FROM t_plan_ordered W JOIN t_plan_open X ON X.GUID = W.GUID GROUP BY W.first_one) S
      JOIN t_plan_open O ON O.GUID = S.first_one JOIN TowrNg T ON T.GUID = O.idntowr;
  DROP TEMPORARY TABLE t_plan_open, t_plan_anew;
  SELECT * FROM temp_zam_dla_plannera ORDER BY idn;
END //

CREATE OR REPLACE PROCEDURE kelt_planner_prod_WIZ_Tools(p_action varchar(100), p2 varchar(255), p3 varchar(255),
                                                        p_plan_guid varchar(38),
                                                        p5 varchar(255), p6 varchar(255))
  CASE p_action
    WHEN 'delete.from.planprodpo' THEN CALL _Plan_Delete_Positions(p_plan_guid);
    WHEN 'to.join' THEN
      CREATE OR REPLACE TEMPORARY TABLE t_plan_joined (
        gone char(38) PRIMARY KEY, kept char(38) NOT NULL,
        grupa char(38) NOT NULL COMMENT 'ZamowienieGUID of the one that is kept');
    WHEN 'joined' THEN CALL _Plan_Joined();
    WHEN 'saved' THEN CALL _Plan_Saved(p_plan_guid);
    WHEN 'to.order' THEN
      CREATE OR REPLACE TEMPORARY TABLE t_plan_to_order (
        GUID char(38) PRIMARY KEY COMMENT 'plan position, one for all that were summed',
          ilosc decimal(18,6) NOT NULL COMMENT 'their sum',
        zostaje decimal(18,6) NOT NULL COMMENT 'what of it waits for another order',
        zlecono decimal(18,6) NOT NULL COMMENT 'what the order makes',
        zmpoGUID char(38) NOT NULL COMMENT 'position of the order');
    WHEN 'ordered' THEN CALL _Plan_Ordered(p_plan_guid);
    ELSE CALL _Raise_Unknown_Action('kelt_planner_prod_WIZ_Tools', p_action);
  END CASE //

-- What is being made, or has been made for customers who still wait, would be proposed, and made, once more.
CREATE OR REPLACE PROCEDURE _Plan_Delete_Positions(p_plan varchar(38))
BEGIN
  CALL _Require_Transaction();
  IF EXISTS (SELECT 1 FROM planprodpo P JOIN zmpo W ON W.GUID = P.GuidZleceniaPo
               LEFT JOIN planprodpo_zam Z ON Z.planpoGUID = P.GUID LEFT JOIN zmpo O ON O.GUID = Z.zmpoGUID
             WHERE P.idnNG = p_plan AND (W.ilosc > W.zrealizowano OR O.ilosc > O.zrealizowano)) THEN
    CALL _Raise('Pozycje tego planu są na zleceniach produkcyjnych, a jeszcze ich nie wykonano albo czekają na nie klienci.\nŻeby usunąć plan, najpierw ustaw jego pozycje jako nierealizowane.');
  END IF;
  DELETE FROM planprodpo_zam WHERE idnNG = p_plan;
  DELETE FROM planprodpo WHERE idnNG = p_plan;
END //

-- Positions that are about to be joined to others leave them their orders, or these would be planned twice.
CREATE OR REPLACE PROCEDURE _Plan_Joined()
BEGIN
  CALL _Require_Transaction();
  INSERT INTO t_plan_joined (gone, kept, grupa) SELECT DISTINCT kept, kept, grupa FROM t_plan_joined;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_made (PRIMARY KEY (kept, zmpoGUID)) AS
    SELECT J.kept, V.idnNG, V.zmpoGUID, J.grupa, SUM(V.ilosc) AS ilosc, MIN(V.lp) AS lp FROM t_plan_joined J
      JOIN v_planprodpo_zam V ON V.planpoGUID = J.gone
    WHERE V.ilosc > 0 GROUP BY J.kept, V.zmpoGUID;
  DO (SELECT COUNT(*)
      FROM (SELECT P.idn FROM zmpo P JOIN t_plan_made M ON M.zmpoGUID = P.GUID ORDER BY P.idn FOR UPDATE) locked);
  DELETE Z FROM t_plan_joined J JOIN planprodpo_zam Z ON Z.planpoGUID = J.gone;
  INSERT INTO planprodpo_zam (planpoGUID, idnNG, zmpoGUID, ilosc, lp, grupa)
    SELECT kept, idnNG, zmpoGUID, ilosc, ROW_NUMBER() OVER (PARTITION BY kept ORDER BY lp, zmpoGUID), grupa
      FROM t_plan_made;
  DROP TEMPORARY TABLE t_plan_joined, t_plan_made;
END //

-- Positions that were reduced give back the last of their orders. New ones and those that were raised take what they
-- were proposed for, as far as it is open. Somebody else may have planned all that is new meanwhile: then nothing is
-- saved.
CREATE OR REPLACE PROCEDURE _Plan_Saved(p_plan varchar(38))
BEGIN
  DECLARE v_taken text;
  CALL _Require_Transaction();
  CREATE TEMPORARY TABLE IF NOT EXISTS t_plan_ordered (GUID char(38) PRIMARY KEY, otwarte decimal(20,6), lp int,
                                                       first_one char(38), KEY (first_one));
  CREATE OR REPLACE TEMPORARY TABLE t_plan_new (PRIMARY KEY (GUID)) AS
    SELECT P.GUID, P.idn, P.ZamowienieGUID AS grupa, P.towrsymb, LEAST(P.ilosc, P.ilosc_pre) AS wanted,
           LEAST(P.ilosc, P.ilosc_pre) - IFNULL((SELECT SUM(Z.ilosc) FROM planprodpo_zam Z
                                                 WHERE Z.planpoGUID = P.GUID AND Z.grupa = P.ZamowienieGUID),
                                                   0) AS ilosc,
           P.GuidUsunietegoPo <> '' OR EXISTS (SELECT 1 FROM planprodpo_zam Z
                                               WHERE Z.idnNG = p_plan AND Z.grupa = P.ZamowienieGUID) AS known
    FROM planprodpo P WHERE P.idnNG = p_plan AND P.ZamowienieGUID <> '' AND P.GuidZleceniaPo = '' HAVING ilosc > 0;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_for (PRIMARY KEY (grupa, zmpo), KEY (zmpo)) AS
    SELECT grupa, zmpo, MIN(lp) AS lp
    FROM (SELECT Z.grupa, Z.zmpoGUID AS zmpo, Z.lp FROM planprodpo_zam Z JOIN t_plan_new N ON N.grupa = Z.grupa
          UNION ALL SELECT W.first_one, W.GUID, W.lp FROM t_plan_ordered W JOIN t_plan_new N ON N.grupa = W.first_one
          UNION ALL SELECT grupa, grupa, 1 FROM t_plan_new) positions
    GROUP BY grupa, zmpo;
  -- Before anything is written, as documents do that deliver them.
  DO (SELECT COUNT(*)
      FROM (SELECT P.idn FROM zmpo P JOIN t_plan_for F ON F.zmpo = P.GUID ORDER BY P.idn FOR UPDATE) locked);
  -- Looked for without locks: other plans are saved at the same time.
  CREATE OR REPLACE TEMPORARY TABLE t_plan_gone (PRIMARY KEY (planpoGUID, zmpoGUID)) AS
    SELECT Z.planpoGUID, Z.zmpoGUID FROM planprodpo_zam Z
      LEFT JOIN planprodpo P ON P.GUID = Z.planpoGUID AND P.ZamowienieGUID = Z.grupa
    WHERE Z.idnNG = p_plan AND P.GUID IS NULL;
  DELETE Z FROM t_plan_gone G JOIN planprodpo_zam Z ON Z.planpoGUID = G.planpoGUID AND Z.zmpoGUID = G.zmpoGUID;
  UPDATE planprodpo_zam Z
    JOIN (SELECT Y.planpoGUID, Y.zmpoGUID,
                 GREATEST(P.ilosc + Y.ilosc - SUM(Y.ilosc) OVER (PARTITION BY P.GUID ORDER BY Y.lp, Y.zmpoGUID),
                          0) AS most
          FROM planprodpo P JOIN planprodpo_zam Y ON Y.planpoGUID = P.GUID
          WHERE P.idnNG = p_plan) S ON S.planpoGUID = Z.planpoGUID AND S.zmpoGUID = Z.zmpoGUID
    SET Z.ilosc = S.most WHERE Z.ilosc > S.most;
  IF EXISTS (SELECT 1 FROM t_plan_new) THEN
    -- Both laid end to end: each position takes the part of the orders that lies beside it.
    INSERT INTO planprodpo_zam (planpoGUID, idnNG, zmpoGUID, ilosc, lp, grupa)
      SELECT I.GUID, p_plan, O.zmpo, LEAST(I.till, O.till) - GREATEST(I.till - I.ilosc, O.till - O.otwarte), O.lp,
             I.grupa
      FROM (SELECT GUID, grupa, ilosc, SUM(ilosc) OVER (PARTITION BY grupa ORDER BY idn) AS till FROM t_plan_new) I
        JOIN (SELECT F.grupa, F.zmpo, F.lp, V.otwarte, SUM(V.otwarte) OVER (PARTITION BY F.grupa
          ORDER BY F.lp, F.zmpo) AS till
              FROM t_plan_for F JOIN v_zam_do_planu V ON V.GUID = F.zmpo) O
          ON O.grupa = I.grupa AND O.till > I.till - I.ilosc AND O.till - O.otwarte < I.till
      ON DUPLICATE KEY UPDATE ilosc = planprodpo_zam.ilosc + VALUES(ilosc);
    SET v_taken = (SELECT GROUP_CONCAT(DISTINCT N.towrsymb ORDER BY N.towrsymb SEPARATOR ', ') FROM t_plan_new N
                   WHERE NOT N.known AND N.wanted > (SELECT IFNULL(SUM(Z.ilosc), 0) FROM planprodpo_zam Z
                                                     WHERE Z.planpoGUID = N.GUID));
    IF v_taken <> '' THEN
      CALL _Raise(CONCAT('Te zamówienia zaplanowano albo zrealizowano w tym czasie na innym stanowisku: ', v_taken,
                         '.\nWczytaj pozycje z zamówień jeszcze raz.'));
    END IF;
  END IF;
  DROP TEMPORARY TABLE t_plan_new, t_plan_for, t_plan_gone;
END //

-- What t_plan_rest has of each position becomes one of its own, which waits for a production order. Whoever ends with
-- _Plan_Saved gives it the last of the customers.
CREATE OR REPLACE PROCEDURE _Plan_Split_Off()
BEGIN
  -- what was proposed for customers stays with the first part
  CREATE OR REPLACE TEMPORARY TABLE t_plan_split (PRIMARY KEY (GUID)) AS
    SELECT R.GUID, R.ilosc, LEAST(R.ilosc, GREATEST(P.ilosc_pre - P.ilosc + R.ilosc, 0)) AS proposed FROM t_plan_rest R
      JOIN planprodpo P ON P.GUID = R.GUID;
  INSERT INTO planprodpo (GUID, idnNG, idnTowr, katcol, terminrealizacji, towrsymb, towrnazwa, ilosc, ilosc_pre,
                          jednostka, domagazynu, osobaguid, RecepturaGUID,
                          Rodzaj, datawystaw, zmagazynu, kontrGUID, Wydzial, faza, usluga, jednostka_prod,
                          wyroznik_zlecenia, komentarz, ZamowienieGUID, uwagi,
                          GuidUsunietegoPo)
    SELECT CONCAT('{', UPPER(UUID()), '}'), P.idnNG, P.idnTowr, P.katcol, P.terminrealizacji, P.towrsymb, P.towrnazwa,
           R.ilosc, R.proposed,
           P.jednostka, P.domagazynu, P.osobaguid, P.RecepturaGUID, P.Rodzaj, P.datawystaw, P.zmagazynu, P.kontrGUID,
           P.Wydzial,
           P.faza, P.usluga, P.jednostka_prod, P.wyroznik_zlecenia, P.komentarz, P.ZamowienieGUID, P.uwagi,
           IF(P.GuidZleceniaPo = '', P.GuidUsunietegoPo, P.GuidZleceniaPo)
    FROM t_plan_split R JOIN planprodpo P ON P.GUID = R.GUID;
  UPDATE planprodpo P JOIN t_plan_split R ON R.GUID = P.GUID
    SET P.ilosc = P.ilosc - R.ilosc, P.ilosc_pre = P.ilosc_pre - R.proposed;
  DROP TEMPORARY TABLE t_plan_rest, t_plan_split;
END //

-- t_plan_made tells how many pieces production orders make more, or less, than plans count on. What they make less goes
-- back to the plans, the last of their positions first. What they make more they take back, if nobody has ordered that
-- meanwhile.
CREATE OR REPLACE PROCEDURE _Plan_Move_Pieces()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_plan_moved (PRIMARY KEY (GUID)) AS
    SELECT P.GUID, P.idnNG, M.GUID AS zmpoGUID, M.more, P.ilosc AS whole,
           LEAST(P.zlecono, M.ilosc + P.zlecono - SUM(P.zlecono) OVER (PARTITION BY M.GUID
                                                                       ORDER BY P.idn DESC)) AS ilosc
    FROM t_plan_made M JOIN planprodpo P ON P.GuidZleceniaPo = M.GUID WHERE NOT M.more
    UNION ALL
    SELECT P.GUID, P.idnNG, M.GUID, M.more, P.ilosc,
           LEAST(P.ilosc, M.ilosc + P.ilosc - SUM(P.ilosc) OVER (PARTITION BY M.GUID ORDER BY P.idn))
    FROM t_plan_made M JOIN zmpo Z ON Z.GUID = M.GUID
      JOIN planprodpo P ON P.GuidZleceniaPo = '' AND P.idnTowr = Z.idntowr
        AND (P.RecepturaGUID = '' OR Z.RecepturaGUID IN ('', P.RecepturaGUID))
      JOIN t_order_before B ON B.GUID = P.GuidUsunietegoPo
    WHERE M.more;
  DELETE FROM t_plan_moved WHERE ilosc <= 0;
  IF EXISTS (SELECT 1 FROM t_plan_moved) THEN
    CREATE OR REPLACE TEMPORARY TABLE t_plan_rest (PRIMARY KEY (GUID)) AS
      SELECT GUID, IF(more, whole - ilosc, ilosc) AS ilosc FROM t_plan_moved WHERE ilosc < whole;
    CALL _Plan_Split_Off();
    UPDATE planprodpo P JOIN t_plan_moved M ON M.GUID = P.GUID
      SET P.zlecono = IF(M.more, M.ilosc, P.zlecono - M.ilosc),
          P.GuidZleceniaPo = IF(M.more OR M.ilosc < M.whole, M.zmpoGUID, ''),
          P.GuidUsunietegoPo = IF(M.more OR M.ilosc < M.whole, '', M.zmpoGUID);
    FOR plan IN (SELECT DISTINCT idnNG FROM t_plan_moved) DO
      CALL _Plan_Saved(plan.idnNG);
    END FOR;
  END IF;
  DROP TEMPORARY TABLE t_plan_made, t_plan_moved;
END //

-- What the order makes of that product beyond what plans count on and it takes itself; less than nothing when plans
-- have to give pieces up. What no plan has ordered is made for others, but first for the order.
CREATE OR REPLACE FUNCTION _Plan_Spare_In_Order(p_position varchar(38)) RETURNS decimal(18,6) READS SQL DATA
  RETURN (SELECT SUM(IF(planned, ilosc - IFNULL(zlecono, 0), 0)) -
                 GREATEST(SUM(IF(planned, 0, IF(MagTyp = 2, ilosc, -ilosc))), 0)
          FROM (SELECT O.MagTyp, O.ilosc, SUM(P.zlecono) AS zlecono, O.GUID = Z.GUID OR COUNT(P.GUID) > 0 AS planned
                FROM zmpo Z JOIN zmpo O ON O.idnNG = Z.idnNG AND O.idntowr = Z.idntowr AND O.MagTyp IN (0, 2)
                  LEFT JOIN planprodpo P ON P.GuidZleceniaPo = O.GUID
                WHERE Z.GUID = p_position GROUP BY O.GUID) made) //

-- Whatever a production order makes more than in t_order_before, it takes from what its positions have given back to
-- the plans, or left there: a position may have been divided, or typed anew. What the order takes itself of its
-- half-products is made for no plan.
CREATE OR REPLACE PROCEDURE _Plan_Take_Back(p_order varchar(38))
  IF EXISTS (SELECT 1 FROM t_order_before B JOIN planprodpo P ON P.GuidUsunietegoPo = B.GUID AND P.GuidZleceniaPo = '')
    THEN
    FOR z IN (SELECT Z.GUID,
                     LEAST(Z.ilosc - IFNULL(B.ilosc, 0),
                           Z.ilosc - (SELECT IFNULL(SUM(P.zlecono), 0) FROM planprodpo P
                                      WHERE P.GuidZleceniaPo = Z.GUID)) AS ilosc
              FROM v_plan_products Z LEFT JOIN t_order_before B ON B.GUID = Z.GUID
              WHERE Z.idnNG = p_order
              HAVING ilosc > 0 ORDER BY Z.idn) DO
      CREATE OR REPLACE TEMPORARY TABLE t_plan_made (PRIMARY KEY (GUID)) AS
        SELECT GUID, TRUE AS more, LEAST(z.ilosc, _Plan_Spare_In_Order(GUID)) AS ilosc FROM zmpo WHERE GUID = z.GUID;
      CALL _Plan_Move_Pieces();
    END FOR;
  END IF //

-- Quantities of a production order were changed; t_order_before has the former ones.
CREATE OR REPLACE PROCEDURE _Plan_Order_Changed(p_order varchar(38))
BEGIN
  INSERT INTO t_order_before (GUID) VALUES (p_order); -- stands for positions that are gone (zmpo_after_delete)
  -- The hall gets new strips.
  UPDATE t_order_before B JOIN zmpo Z ON Z.GUID = B.GUID SET Z.`status` = 0
    WHERE Z.rodzaj = 73 AND Z.`status` = 32
      AND (Z.ilosc, Z.idntowr, Z.RecepturaGUID) <> (B.ilosc, B.idntowr, B.RecepturaGUID);
  UPDATE t_order_before B JOIN planprodpo P ON P.GuidZleceniaPo = B.GUID
    JOIN zmpo Z ON Z.GUID = B.GUID AND Z.idntowr <> P.idnTowr
    SET P.GuidUsunietegoPo = B.GUID, P.GuidZleceniaPo = '', P.zlecono = 0; -- it makes other goods now
  UPDATE t_order_before B JOIN planprodpo P ON P.GuidZleceniaPo = B.GUID
    JOIN zmpo Z ON Z.GUID = B.GUID AND Z.RecepturaGUID NOT IN ('', P.RecepturaGUID)
    SET P.RecepturaGUID = Z.RecepturaGUID, P.towrnazwa = LEFT(Z.towrnazwa, 255);
  CREATE OR REPLACE TEMPORARY TABLE t_plan_made (PRIMARY KEY (GUID)) AS
    -- What a position no longer has, and then what the order has begun to take itself.
    SELECT GUID, FALSE AS more,
           lost + LEAST(fewer - lost,
                        GREATEST(lacking + fewer - lost -
                                 SUM(fewer - lost) OVER (PARTITION BY idntowr ORDER BY idn DESC), 0)) AS ilosc
    FROM (SELECT M.*, -_Plan_Spare_In_Order(M.GUID) - SUM(lost) OVER (PARTITION BY idntowr) AS lacking
          FROM (SELECT Z.GUID, Z.idn, Z.idntowr, B.ilosc - Z.ilosc AS fewer,
                       LEAST(B.ilosc - Z.ilosc, GREATEST(SUM(P.zlecono) - Z.ilosc, 0)) AS lost
                FROM t_order_before B JOIN v_plan_products Z ON Z.GUID = B.GUID AND Z.ilosc < B.ilosc
                  JOIN planprodpo P ON P.GuidZleceniaPo = Z.GUID
                GROUP BY Z.GUID) M) N;
  CALL _Plan_Move_Pieces();
  CALL _Plan_Take_Back(p_order);
  CALL _Plan_Came_Back();
END //

-- Positions that have come back from the order of t_order_before make only what customers still wait for: these may
-- have given up meanwhile.
CREATE OR REPLACE PROCEDURE _Plan_Came_Back()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_plan_back (PRIMARY KEY (GUID)) AS
    SELECT P.GUID FROM t_order_before B JOIN planprodpo P ON P.GuidUsunietegoPo = B.GUID AND P.GuidZleceniaPo = ''
      AND P.ZamowienieGUID <> '';
  FOR o IN (SELECT DISTINCT N.GUID FROM t_plan_back B JOIN planprodpo_zam L ON L.planpoGUID = B.GUID
            JOIN zmpo Z ON Z.GUID = L.zmpoGUID
            JOIN zmng N ON N.GUID = Z.idnNG WHERE N.deleted <> 0 OR N.`status` = 4) DO
    CALL _Plan_Share_Out(o.GUID, FALSE);
  END FOR;
  UPDATE t_plan_back B JOIN planprodpo P ON P.GUID = B.GUID
      JOIN (SELECT C.GUID, IFNULL(SUM(L.ilosc), 0) AS ilosc FROM t_plan_back C
            LEFT JOIN planprodpo_zam L ON L.planpoGUID = C.GUID GROUP BY C.GUID) W ON W.GUID = P.GUID
    SET P.ilosc = P.ilosc - (LEAST(P.ilosc, P.ilosc_pre) - W.ilosc), P.ilosc_pre = W.ilosc
      WHERE LEAST(P.ilosc, P.ilosc_pre) > W.ilosc;
  DELETE P FROM t_plan_back B JOIN planprodpo P ON P.GUID = B.GUID AND P.ilosc = 0;
  DROP TEMPORARY TABLE t_plan_back;
END //

-- A production order that is called off makes no more than it has made.
CREATE OR REPLACE PROCEDURE _Plan_Order_Called_Off(p_order varchar(38), p_off boolean)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_order_before ENGINE = MEMORY
    SELECT GUID, IF(p_off, ilosc, CAST(0 AS decimal(18,6))) AS ilosc, zrealizowano FROM zmpo WHERE idnNG = p_order;
  IF p_off THEN
    CREATE OR REPLACE TEMPORARY TABLE t_plan_made (PRIMARY KEY (GUID)) AS
      SELECT Z.GUID, FALSE AS more, SUM(P.zlecono) - Z.zrealizowano AS ilosc
      FROM v_plan_products Z JOIN planprodpo P ON P.GuidZleceniaPo = Z.GUID
      WHERE Z.idnNG = p_order
      GROUP BY Z.GUID;
    CALL _Plan_Move_Pieces();
    CALL _Plan_Came_Back();
  ELSE
    CALL _Plan_Take_Back(p_order);
  END IF;
END //

-- A production order is saved that was made of these positions. What the planner left for later becomes a position of
-- its own, which takes over its customers. Once they are on the order, further saves of it change nothing here.
CREATE OR REPLACE PROCEDURE _Plan_Ordered(p_plan varchar(38))
this_order: BEGIN
  CALL _Require_Transaction();
  DO (SELECT COUNT(*) FROM (SELECT idn FROM planprodpo WHERE idnNG = p_plan ORDER BY idn FOR UPDATE) locked);
  IF EXISTS (SELECT 1 FROM t_plan_to_order T JOIN planprodpo P ON P.GuidZleceniaPo = T.zmpoGUID WHERE T.zmpoGUID <> '')
    THEN
    LEAVE this_order;
  END IF;
  IF EXISTS (SELECT 1 FROM t_plan_to_order T JOIN zmpo P ON P.GUID = T.zmpoGUID JOIN zmng N ON N.GUID = P.idnNG
             WHERE N.status & 6) THEN -- realised, cancelled
    CALL _Raise('To zlecenie zrealizowano albo anulowano w tym czasie na innym stanowisku.\nZbuduj nowe.');
  END IF;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_parts (PRIMARY KEY (GUID)) AS
    SELECT P.GUID, T.GUID AS first_one, T.zmpoGUID, P.ilosc, SUM(P.ilosc) OVER same - P.ilosc AS before_it,
           T.ilosc - T.zostaje AS till, T.zlecono
    FROM t_plan_to_order T JOIN planprodpo R ON R.GUID = T.GUID JOIN TowrNg G ON G.GUID = R.idnTowr
      JOIN planprodpo P ON P.idnNG = p_plan AND P.idnTowr = R.idnTowr AND P.RecepturaGUID = R.RecepturaGUID
        AND P.wyroznik_zlecenia = R.wyroznik_zlecenia
        AND P.GuidZleceniaPo = '' AND (G.nie_agg_z_planer_do_zlec = 0 OR P.GUID = R.GUID)
    WINDOW same AS (PARTITION BY T.GUID ORDER BY P.idn);
  IF EXISTS (SELECT 1 FROM t_plan_to_order T
             LEFT JOIN (SELECT first_one, SUM(ilosc) AS ilosc FROM t_plan_parts
                        GROUP BY first_one) S ON S.first_one = T.GUID
             WHERE NOT T.ilosc <=> S.ilosc) THEN
    CALL _Raise('Pozycje tego planu zlecono albo zmieniono w tym czasie na innym stanowisku.\nZamknij zlecenie bez zapisywania i zbuduj je jeszcze raz.');
  END IF;
  -- What no customer waits for now is for stock: should it come back, nobody has given it up.
  UPDATE planprodpo P
    JOIN (SELECT S.GUID, IFNULL(SUM(L.ilosc), 0) AS ilosc FROM t_plan_parts S
            LEFT JOIN planprodpo_zam L ON L.planpoGUID = S.GUID GROUP BY S.GUID) W ON W.GUID = P.GUID
    SET P.ilosc_pre = W.ilosc WHERE LEAST(P.ilosc, P.ilosc_pre) > W.ilosc AND P.ZamowienieGUID <> '';
  -- The order takes what is left for later, too, should it make more.
  UPDATE planprodpo P JOIN t_plan_parts S ON S.GUID = P.GUID SET P.GuidUsunietegoPo = S.zmpoGUID;
  DELETE FROM t_plan_parts WHERE zmpoGUID = '' OR till <= 0 OR (before_it >= till AND ilosc > 0);
  CREATE OR REPLACE TEMPORARY TABLE t_plan_rest (PRIMARY KEY (GUID)) AS
    SELECT GUID, before_it + ilosc - till AS ilosc FROM t_plan_parts WHERE ilosc > 0 AND before_it + ilosc > till;
  CALL _Plan_Split_Off();
  UPDATE planprodpo P JOIN t_plan_parts S ON S.GUID = P.GUID JOIN zmpo Z ON Z.GUID = S.zmpoGUID
    SET P.GuidZleceniaPo = S.zmpoGUID, P.GuidUsunietegoPo = '',
        P.zlecono = LEAST(GREATEST(S.zlecono - S.before_it, 0), S.ilosc, S.till - S.before_it),
        P.RecepturaGUID = IF(P.RecepturaGUID = '', Z.RecepturaGUID, P.RecepturaGUID);
  UPDATE planprodpo_zam Z JOIN t_plan_parts S ON S.GUID = Z.planpoGUID SET Z.wydano = 0;
  DROP TEMPORARY TABLE t_plan_parts;
  CALL _Plan_Saved(p_plan);
END //

-- t_delta_orders tells what customers are given, or give back. It comes from their plans as soon as these have made it,
-- or found it in stock. Until then it comes from elsewhere, and the plans still make theirs; unless stock was short,
-- and the receipt is only written later.
CREATE OR REPLACE PROCEDURE _Plan_Delivered()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_plan_deliveries (KEY (GUID)) AS
    SELECT D.GUID, D.difference FROM t_delta_orders D
      WHERE EXISTS (SELECT 1 FROM planprodpo_zam Z WHERE Z.zmpoGUID = D.GUID)
    UNION
    SELECT C.GUID,
           LEAST(D.difference, -S.ilosc, C.zrealizowano - (SELECT SUM(Y.wydano) FROM planprodpo_zam Y
                                                           WHERE Y.zmpoGUID = C.GUID))
    FROM t_delta_orders D JOIN planprodpo P ON P.GuidZleceniaPo = D.GUID JOIN zmpo O ON O.GUID = D.GUID
      JOIN TowrPo S ON S.idntowr = O.idntowr AND S.magazyn = O.idnmagazyn AND S.ilosc < 0
      JOIN planprodpo_zam Z ON Z.planpoGUID = P.GUID JOIN zmpo C ON C.GUID = Z.zmpoGUID
    WHERE D.difference > 0;
  IF EXISTS (SELECT 1 FROM t_plan_deliveries) THEN
    CREATE OR REPLACE TEMPORARY TABLE t_plan_given (PRIMARY KEY (planpoGUID, zmpoGUID)) AS
      SELECT planpoGUID, zmpoGUID,
             IF(difference > 0,
                LEAST(ready, GREATEST(difference + ready - SUM(ready) OVER (PARTITION BY zmpoGUID ORDER BY idn), 0)),
                -LEAST(wydano,
                       GREATEST(wydano - difference - SUM(wydano) OVER (PARTITION BY zmpoGUID ORDER BY idn DESC),
                                0))) AS ilosc
      FROM (SELECT planpoGUID, zmpoGUID, idn, difference, wydano,
                   GREATEST(LEAST(ilosc, made - before_it) - wydano, 0) AS ready
            FROM (SELECT Z.planpoGUID, Z.zmpoGUID, P.idn, D.difference, Z.wydano, Z.ilosc,
                         (SELECT IFNULL(SUM(Y.ilosc), 0) FROM planprodpo_zam Y
                          WHERE Y.planpoGUID = Z.planpoGUID
                            AND (Y.lp < Z.lp OR Y.lp = Z.lp AND Y.zmpoGUID < Z.zmpoGUID)) AS before_it,
                         IF(O.zrealizowano >= O.ilosc, P.ilosc,
                            P.ilosc - P.zlecono + LEAST(P.zlecono, GREATEST(O.zrealizowano -
                           (SELECT IFNULL(SUM(Q.zlecono), 0) FROM planprodpo Q
                            WHERE Q.GuidZleceniaPo = P.GuidZleceniaPo AND Q.idn < P.idn), 0))) AS made
                  FROM (SELECT GUID, SUM(difference) AS difference FROM t_plan_deliveries GROUP BY GUID) D
                    JOIN planprodpo_zam Z ON Z.zmpoGUID = D.GUID
                    JOIN planprodpo P ON P.GUID = Z.planpoGUID AND P.GuidZleceniaPo <> ''
                    JOIN zmpo O ON O.GUID = P.GuidZleceniaPo) L) L;
    UPDATE planprodpo_zam Z JOIN t_plan_given G ON G.planpoGUID = Z.planpoGUID AND G.zmpoGUID = Z.zmpoGUID
      SET Z.wydano = Z.wydano + G.ilosc;
    DROP TEMPORARY TABLE t_plan_given;
  END IF;
  DROP TEMPORARY TABLE t_plan_deliveries;
END //

-- Plans follow the order that they make something for. What they make beyond what a position still waits for, or for
-- one that is gone or has other goods now, is for others of the same goods in the order. The rest nobody wants: plans
-- make less of it, unless it is on a production order already. But what was delivered from elsewhere they still make: a
-- position gives up no more than it was reduced by (t_order_before).
CREATE OR REPLACE PROCEDURE _Plan_Share_Out(p_order varchar(38), p_awaited boolean)
BEGIN
  DECLARE v_surplus, v_open, v_part decimal(18,6);
  CREATE TEMPORARY TABLE IF NOT EXISTS t_order_before (GUID char(38), ilosc decimal(18,6),
                                                       zrealizowano decimal(18,6)) ENGINE = MEMORY;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_covered (PRIMARY KEY (GUID, idntowr)) ENGINE = MEMORY
    SELECT GUID, idntowr, MAX(idn) AS idn,
           IF(MAX(awaited), GREATEST(SUM(waits) - SUM(planned), -SUM(reduced)), -SUM(planned)) AS otwarte
    FROM (SELECT Z.GUID, Z.idntowr, Z.idn, TRUE AS awaited, GREATEST(Z.ilosc - Z.zrealizowano, 0) AS waits,
                 GREATEST(IFNULL(B.ilosc, 0) - Z.ilosc, 0) AS reduced, 0 AS planned
          FROM zmpo Z JOIN zmng N ON N.GUID = Z.idnNG AND N.wersja = Z.wersja
            LEFT JOIN t_order_before B ON B.GUID = Z.GUID
          WHERE Z.idnNG = p_order AND Z.TobGUID = '' AND p_awaited
          UNION ALL SELECT L.zmpoGUID, P.idnTowr, Z.idn, FALSE, 0, 0, L.ilosc - IF(P.GuidZleceniaPo = '', 0, L.wydano)
          FROM zmpo Z STRAIGHT_JOIN planprodpo_zam L ON L.zmpoGUID = Z.GUID
            STRAIGHT_JOIN planprodpo P ON P.GUID = L.planpoGUID WHERE Z.idnNG = p_order
          UNION ALL SELECT L.zmpoGUID, P.idnTowr, 0, FALSE, 0, 0, L.ilosc
          FROM planprodpo_zam L STRAIGHT_JOIN planprodpo P ON P.GUID = L.planpoGUID WHERE L.zmpoGUID = p_order) covered
    GROUP BY GUID, idntowr;
  FOR pair IN (SELECT m.GUID AS more, l.GUID AS less, m.idntowr FROM t_plan_covered m
               JOIN t_plan_covered l ON l.idntowr = m.idntowr AND l.otwarte > 0
               WHERE m.otwarte < 0 ORDER BY m.idn, l.idn) DO
    FOR link IN (SELECT L.planpoGUID, L.idnNG, L.ilosc - L.wydano AS wolne, L.lp, L.grupa
                 FROM planprodpo_zam L JOIN planprodpo P ON P.GUID = L.planpoGUID AND P.idnTowr = pair.idntowr
                 WHERE L.zmpoGUID = pair.more AND L.ilosc > L.wydano ORDER BY L.lp DESC) DO
      SELECT -MIN(otwarte), MAX(otwarte) INTO v_surplus, v_open FROM t_plan_covered
        WHERE GUID IN (pair.more, pair.less) AND idntowr = pair.idntowr;
      SET v_part = LEAST(v_surplus, v_open, link.wolne);
      IF v_part > 0 THEN
        UPDATE planprodpo_zam SET ilosc = ilosc - v_part WHERE planpoGUID = link.planpoGUID AND zmpoGUID = pair.more;
        INSERT INTO planprodpo_zam (planpoGUID, idnNG, zmpoGUID, ilosc, lp, grupa)
          VALUES (link.planpoGUID, link.idnNG, pair.less, v_part, link.lp, link.grupa)
          ON DUPLICATE KEY UPDATE ilosc = ilosc + v_part;
        DELETE FROM planprodpo_zam WHERE planpoGUID = link.planpoGUID AND zmpoGUID = pair.more AND ilosc = 0;
        UPDATE t_plan_covered SET otwarte = otwarte + IF(GUID = pair.more, v_part, -v_part)
          WHERE GUID IN (pair.more, pair.less) AND idntowr = pair.idntowr;
      END IF;
    END FOR;
  END FOR;
  IF EXISTS (SELECT 1 FROM t_plan_covered WHERE otwarte < 0) THEN
    CALL _Plan_Make_Less(p_order);
  END IF;
END //

-- The last of the positions that wait for a production order give way first.
CREATE OR REPLACE PROCEDURE _Plan_Make_Less(p_order varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_plan_unwanted (PRIMARY KEY (planpoGUID, zmpoGUID)) AS
    SELECT L.planpoGUID, L.zmpoGUID,
           LEAST(L.ilosc,
                 GREATEST(L.ilosc - C.otwarte - SUM(L.ilosc) OVER (PARTITION BY L.zmpoGUID, P.idnTowr
                                                                   ORDER BY P.idn DESC), 0)) AS ilosc
    FROM t_plan_covered C JOIN planprodpo_zam L ON L.zmpoGUID = C.GUID
      JOIN planprodpo P ON P.GUID = L.planpoGUID AND P.idnTowr = C.idntowr
    WHERE C.otwarte < 0 AND P.GuidZleceniaPo = '';
  UPDATE planprodpo P
    JOIN (SELECT planpoGUID, SUM(ilosc) AS ilosc FROM t_plan_unwanted GROUP BY planpoGUID) U ON U.planpoGUID = P.GUID
    SET P.ilosc = GREATEST(P.ilosc - U.ilosc, 0), P.ilosc_pre = GREATEST(P.ilosc_pre - U.ilosc, 0);
  UPDATE planprodpo_zam L JOIN t_plan_unwanted U USING (planpoGUID, zmpoGUID) SET L.ilosc = L.ilosc - U.ilosc;
  DELETE L FROM t_plan_covered C JOIN planprodpo_zam L ON L.zmpoGUID = C.GUID
    JOIN planprodpo P ON P.GUID = L.planpoGUID AND P.idnTowr = C.idntowr
    LEFT JOIN zmpo Z ON Z.GUID = L.zmpoGUID
    WHERE L.ilosc = 0 OR Z.GUID IS NULL OR Z.idntowr <> P.idnTowr;
  DELETE P FROM t_plan_unwanted U JOIN planprodpo P ON P.GUID = U.planpoGUID AND P.ilosc = 0; -- nothing to make
  DROP TEMPORARY TABLE t_plan_unwanted;
END //

-- A plan makes its goods for the first day on which one of the customers wants them, unless the planner has chosen
-- another. What is on a production order has that one's day.
CREATE OR REPLACE PROCEDURE _Plan_Follow_Days(p_order varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_plan_days (PRIMARY KEY (GUID)) AS
    SELECT P.GUID, P.terminrealizacji AS planned,
           MIN(DATE(IFNULL(Z.terminrealizacji, N.terminrealizacji))) AS wanted,
           MIN(IFNULL(B.termin, DATE(IFNULL(Z.terminrealizacji, N.terminrealizacji)))) AS former
    FROM (SELECT DISTINCT L.planpoGUID FROM zmpo O JOIN planprodpo_zam L ON L.zmpoGUID = O.GUID
          WHERE O.idnNG = p_order) plans
      JOIN planprodpo P ON P.GUID = plans.planpoGUID AND P.GuidZleceniaPo = ''
      JOIN planprodpo_zam L ON L.planpoGUID = P.GUID JOIN zmpo Z ON Z.GUID = L.zmpoGUID
      JOIN zmng N ON N.GUID = Z.idnNG LEFT JOIN t_order_before B ON B.GUID = Z.GUID
    GROUP BY P.GUID HAVING planned = former AND wanted <> former;
  UPDATE t_plan_days D STRAIGHT_JOIN planprodpo P ON P.GUID = D.GUID SET P.terminrealizacji = D.wanted;
  DROP TEMPORARY TABLE t_plan_days;
END //

-- What a deleted order was to make can be ordered again. One that is restored gets back what nobody has ordered
-- meanwhile.
CREATE OR REPLACE PROCEDURE _Plan_Order_Deleted(p_order varchar(38), p_deleted boolean)
  IF p_deleted THEN
    UPDATE zmpo Z JOIN planprodpo P ON P.GuidUsunietegoPo = Z.GUID SET P.GuidUsunietegoPo = ''
      WHERE Z.idnNG = p_order AND P.GuidZleceniaPo = '';
    UPDATE zmpo Z JOIN planprodpo P ON P.GuidZleceniaPo = Z.GUID
      SET P.GuidUsunietegoPo = Z.GUID, P.GuidZleceniaPo = '', P.zlecono = 0
      WHERE Z.idnNG = p_order AND Z.rodzaj = 73;
    CALL _Plan_Came_Back();
  ELSE
    UPDATE planprodpo P
      JOIN (SELECT Q.GUID, Z.GUID AS zmpoGUID, Z.ilosc - SUM(Q.ilosc) OVER (PARTITION BY Z.GUID
        ORDER BY Q.idn) + Q.ilosc AS zostalo
            FROM zmpo Z JOIN planprodpo Q ON Q.GuidUsunietegoPo = Z.GUID AND Q.idnTowr = Z.idntowr
            WHERE Z.idnNG = p_order AND Q.GuidZleceniaPo = '') S ON S.GUID = P.GUID
      SET P.GuidZleceniaPo = S.zmpoGUID, P.GuidUsunietegoPo = '', P.zlecono = GREATEST(LEAST(S.zostalo, P.ilosc), 0);
  END IF //

CREATE OR REPLACE TRIGGER zmpo_after_delete AFTER DELETE ON zmpo FOR EACH ROW
  IF OLD.rodzaj = 73 AND OLD.MagTyp = 0 AND OLD.TobGUID = '' THEN
    UPDATE planprodpo SET GuidUsunietegoPo = OLD.idnNG, GuidZleceniaPo = '', zlecono = 0
      WHERE GuidZleceniaPo = OLD.GUID;
    UPDATE planprodpo SET GuidUsunietegoPo = OLD.idnNG WHERE GuidUsunietegoPo = OLD.GUID; -- others may make it later
  -- until _Plan_Share_Out it is for the order as a whole
  ELSEIF EXISTS (SELECT 1 FROM planprodpo_zam WHERE zmpoGUID = OLD.GUID) THEN
    INSERT INTO planprodpo_zam (planpoGUID, idnNG, zmpoGUID, ilosc, lp, grupa)
      SELECT * FROM (SELECT planpoGUID, idnNG, OLD.idnNG AS zmng, ilosc AS made, lp, grupa FROM planprodpo_zam
                     WHERE zmpoGUID = OLD.GUID) gone
      ON DUPLICATE KEY UPDATE ilosc = ilosc + made;
    DELETE FROM planprodpo_zam WHERE zmpoGUID = OLD.GUID;
  END IF //

DELIMITER ;
