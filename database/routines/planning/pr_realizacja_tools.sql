-- What production takes and gives, by the recipes of the goods that are wanted. The caller fills t_pw_wanted.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_realizacja_tools(p_action varchar(100), p_guid varchar(38), p_warehouse int)
  CASE p_action
    WHEN 'INIT' THEN
      CREATE OR REPLACE TEMPORARY TABLE t_pw_wanted (
        lp int NOT NULL AUTO_INCREMENT PRIMARY KEY, idntowr char(38) NOT NULL, ilosc decimal(18,6) NOT NULL,
        RecepturaGUID char(38) NOT NULL DEFAULT '',
        ZamowienieGUID char(38) NOT NULL DEFAULT '', OsobaGUID char(38) NOT NULL DEFAULT '',
        nr_seryjny_do_instancji varchar(100) NOT NULL DEFAULT '',
        TerminRealizacji date, Wydzial int NOT NULL DEFAULT 1, Komentarz varchar(255) NOT NULL DEFAULT '', uwagi text,
        domagazynu int NOT NULL DEFAULT 0,
        KEY (RecepturaGUID));
    WHEN 'FROM.ORDER' THEN CALL _Production_Wants_Order(p_guid);
    WHEN 'RECIPES' THEN CALL _Production_Recipes();
    WHEN 'ORDER' THEN CALL _Production_Explode(FALSE, p_warehouse);
    WHEN 'ISSUE' THEN CALL _Production_Explode(TRUE, p_warehouse);
    ELSE CALL _Raise_Unknown_Action('pr_realizacja_tools', p_action);
  END CASE //

-- What is open of a customer's order, as far as there are recipes for it.
CREATE OR REPLACE PROCEDURE _Production_Wants_Order(p_order varchar(38))
  INSERT INTO t_pw_wanted (idntowr, ilosc, RecepturaGUID, ZamowienieGUID, OsobaGUID, nr_seryjny_do_instancji,
                           TerminRealizacji, Komentarz, uwagi)
    SELECT P.idntowr, P.ilosc - P.zrealizowano - P.zlecono, P.RecepturaGUID, P.GUID, P.osobaGUID,
           P.nr_seryjny_do_instancji,
           DATE(P.terminrealizacji), LEFT(IFNULL(P.komentarz, ''), 255), P.uwagi
    FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja
    WHERE P.idnNG = p_order AND P.idntowr <> '' AND P.TobGUID = '' AND P.ilosc > P.zrealizowano + P.zlecono
      AND EXISTS (SELECT 1 FROM rcpo R JOIN rcng G ON G.GUID = R.idnNG
                  WHERE R.IdnTowr = P.idntowr AND R.przychod <> 0 AND G.nieaktywna = 0
                    AND G.widoczna_w_zam > 0)
    ORDER BY P.Lp, P.idn //

-- A product takes the only recipe that the planner may see. Where there are none or several, or the one named does not
-- make it, somebody must decide.
CREATE OR REPLACE PROCEDURE _Production_Recipes()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_pw_recipes (PRIMARY KEY (idntowr, GUID)) AS
    SELECT DISTINCT P.IdnTowr AS idntowr, N.GUID,
           N.widoczna_w_zam > 0 AND N.ugrpGUID IN (SELECT grupaGUID FROM grupy_osob
                                                   WHERE osobaGUID = @session.CurrOsobaGUID) AS offered
    FROM (SELECT DISTINCT idntowr FROM t_pw_wanted) W
      JOIN rcpo P ON P.IdnTowr = W.idntowr AND P.przychod <> 0
      JOIN rcng N ON N.GUID = P.idnNG AND N.nieaktywna = 0 AND N.Top_oper_def_type = '';
  CREATE OR REPLACE TEMPORARY TABLE t_pw_ways (PRIMARY KEY (idntowr)) AS
    SELECT idntowr, COUNT(*) AS recipes, SUM(offered) AS offered, MIN(IF(offered, GUID, NULL)) AS one FROM t_pw_recipes
      GROUP BY idntowr;
  UPDATE t_pw_wanted W JOIN t_pw_ways R ON R.idntowr = W.idntowr AND R.offered = 1 SET W.RecepturaGUID = R.one
    WHERE W.RecepturaGUID = '';
  CREATE OR REPLACE TEMPORARY TABLE t_pw_unclear (PRIMARY KEY (lp)) AS
    SELECT W.lp, W.idntowr, T.Nazwa AS towrnazwa, W.RecepturaGUID, IFNULL(R.recipes, 0) AS recipes
    FROM t_pw_wanted W JOIN TowrNg T ON T.GUID = W.idntowr LEFT JOIN t_pw_ways R ON R.idntowr = W.idntowr
      LEFT JOIN t_pw_recipes G ON G.idntowr = W.idntowr AND G.GUID = W.RecepturaGUID
    WHERE G.GUID IS NULL;
  UPDATE t_pw_wanted W JOIN t_pw_unclear U ON U.lp = W.lp SET W.RecepturaGUID = '';
  SELECT * FROM t_pw_unclear ORDER BY lp;
  DROP TEMPORARY TABLE t_pw_recipes, t_pw_ways, t_pw_unclear;
END //

-- An input behind another of the same number, which it can stand in for. It is not made for that; and what is made
-- needs no other.
CREATE OR REPLACE FUNCTION _Stands_In(p_item int, p_for_made boolean) RETURNS boolean READS SQL DATA
  RETURN EXISTS (SELECT 1 FROM rcpo P JOIN rcpo O ON O.idnNG = P.idnNG AND O.przychod = 0 AND O.pomin = 0
                 AND O.lp = P.lp
                 WHERE P.idn = p_item AND (O.priorytet < P.priorytet OR O.priorytet = P.priorytet AND O.idn < P.idn)
                   AND (NOT p_for_made OR O.idnng_merge <> '')) //

-- The first line that is short of each goods, and all that what is left would not do for, give way to what stands in
-- for them. The others are looked at again.
CREATE OR REPLACE PROCEDURE _Production_Exchange(p_turn int, OUT p_exchanged int)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_pw_exchange (PRIMARY KEY (id)) AS
    SELECT id, other FROM (
      SELECT id, other, brak, ilosc > stan - SUM(IF(brak = 0, ilosc, 0)) OVER (PARTITION BY IdnTowr) AS hopeless,
             ROW_NUMBER() OVER (PARTITION BY IdnTowr ORDER BY brak = 0, other IS NULL, turn, id) AS place
      FROM (SELECT L.*, (SELECT MIN(S.id) FROM t_pw_spare S
                         WHERE S.run = L.run AND S.lp = L.lp AND S.id > L.id) AS other FROM t_pw_lines L) L) L
    WHERE brak > 0 AND other IS NOT NULL AND (hopeless OR place = 1);
  SET p_exchanged = (SELECT COUNT(*) FROM t_pw_exchange);
  DELETE L FROM t_pw_lines L JOIN t_pw_exchange E ON E.id = L.id;
  UPDATE t_pw_spare S JOIN t_pw_exchange E ON E.other = S.id SET S.turn = p_turn;
  INSERT INTO t_pw_lines SELECT S.* FROM t_pw_spare S JOIN t_pw_exchange E ON E.other = S.id;
  DROP TEMPORARY TABLE t_pw_exchange;
END //

-- All recipes at once, level by level. An input with a recipe of its own is made too, unless that recipe is on the way
-- to itself. An order lists what comes out and what goes in, a warehouse document (p_issue) only materials, from what
-- is in stock. A half-product that its recipe no longer makes is a material, too. Items that name no warehouse are of
-- the one given, and products of the one that waits for them; what is issued, all is.
CREATE OR REPLACE PROCEDURE _Production_Explode(p_issue boolean, p_warehouse int)
BEGIN
  DECLARE v_substitutes boolean DEFAULT _Company_Number('Produkcja', 'RecepturyAktywneZamiennikiWgLP', 0);
  DECLARE v_turn, v_exchanged int DEFAULT 0;

  CREATE OR REPLACE TEMPORARY TABLE t_pw_runs (PRIMARY KEY (id), KEY (recipe)) AS
    WITH RECURSIVE runs AS (
      SELECT W.lp AS wanted, 0 AS level, N.GUID AS recipe, W.idntowr AS goods,
             CAST(W.ilosc AS decimal(24,8)) AS quantity,
             CAST(CONCAT(',', N.idn, ',') AS char(600)) AS way
      FROM t_pw_wanted W JOIN rcng N ON N.GUID = W.RecepturaGUID WHERE W.ilosc > 0
      UNION ALL
      SELECT R.wanted, R.level + 1, N.GUID, P.IdnTowr,
             CAST(IF(P.IloscIsConst = 1, P.Ilosc, P.Ilosc * IFNULL(R.quantity / NULLIF(
               (SELECT SUM(O.Ilosc) FROM rcpo O WHERE O.idnNG = R.recipe AND O.przychod <> 0 AND O.IdnTowr = R.goods
                AND O.pomin = 0), 0), 1) + P.TPZ) AS decimal(24,8)),
             CONCAT(R.way, N.idn, ',')
      FROM runs R JOIN rcpo P ON P.idnNG = R.recipe AND P.przychod = 0 AND P.pomin = 0 AND P.idnng_merge <> ''
        JOIN rcng N ON N.GUID = P.idnng_merge
      WHERE EXISTS (SELECT 1 FROM rcpo O WHERE O.idnNG = R.recipe AND O.przychod <> 0 AND O.IdnTowr = R.goods
                    AND O.pomin = 0)
        AND R.level < 50 AND INSTR(R.way, CONCAT(',', N.idn, ',')) = 0
          AND NOT (v_substitutes AND _Stands_In(P.idn, FALSE))
    )
    SELECT ROW_NUMBER() OVER (ORDER BY wanted, level) AS id, runs.*,
           (SELECT SUM(O.Ilosc) FROM rcpo O WHERE O.idnNG = runs.recipe AND O.przychod <> 0 AND O.IdnTowr = runs.goods
            AND O.pomin = 0) AS output
    FROM runs;

  CREATE OR REPLACE TEMPORARY TABLE t_pw_lines (PRIMARY KEY (id)) AS
    SELECT ROW_NUMBER() OVER (ORDER BY R.id, P.przychod = 0, P.lp, P.priorytet, P.idn) AS id, R.id AS run, R.wanted,
           P.idn AS item, P.IdnTowr, P.przychod <> 0 AS receipt,
           P.lp, P.NieKompensowac AS apart, IF(P.przychod <> 0, W.OsobaGUID, '') AS OsobaGUID, P.idnng_merge <> ''
             AND P.przychod = 0 AS made,
           CASE WHEN P.przychod = 0 THEN P.idnng_merge WHEN P.IdnTowr = R.goods THEN P.idnNG ELSE '' END AS made_by,
           P.idnng_merge <> '' AND P.przychod = 0 AND INSTR(R.way, CONCAT(',', N.idn, ',')) > 0 AS circle,
           R.level = 0 AND P.przychod <> 0 AND P.IdnTowr = R.goods AS wanted_itself,
           CAST(IF(P.przychod = 0 AND P.IloscIsConst = 1, P.Ilosc,
                   P.Ilosc * IFNULL(R.quantity / NULLIF(R.output, 0), 1) + IF(P.przychod = 0, P.TPZ,
                     0)) AS decimal(24,8)) AS ilosc,
           CAST(0 AS decimal(24,8)) AS brak, IF(G.usluga IN (0, 8, 9), IFNULL(S.ilosc, 0), NULL) AS stan, 0 AS turn,
           CASE WHEN NOT p_issue AND P.Magazyn > 0 THEN P.Magazyn
                -- Half-products lie where they are taken from.
                WHEN P.przychod <> 0 AND R.level = 0 AND W.domagazynu > 0 THEN W.domagazynu
                ELSE p_warehouse END AS magazyn
    FROM t_pw_runs R JOIN rcpo P ON P.idnNG = R.recipe AND P.pomin = 0 JOIN t_pw_wanted W ON W.lp = R.wanted
      LEFT JOIN rcng N ON N.GUID = P.idnng_merge
      LEFT JOIN TowrNg G ON G.GUID = P.IdnTowr LEFT JOIN TowrPo S ON S.idntowr = P.IdnTowr AND S.magazyn = p_warehouse
    WHERE R.output IS NOT NULL
      AND (NOT p_issue OR P.przychod = 0 AND (P.idnng_merge = '' OR INSTR(R.way, CONCAT(',', N.idn, ',')) > 0
      OR NOT EXISTS (SELECT 1 FROM rcpo O WHERE O.idnNG = P.idnng_merge AND O.przychod <> 0 AND O.IdnTowr = P.IdnTowr
                     AND O.pomin = 0)))
      AND NOT (v_substitutes AND P.przychod = 0 AND _Stands_In(P.idn, TRUE));

  -- Inputs with equal numbers stand in for each other: the first that there is enough of, else the last one is missing.
  -- Those that are not taken wait in t_pw_spare and use up nothing.
  IF v_substitutes THEN
    CREATE OR REPLACE TEMPORARY TABLE t_pw_spare (PRIMARY KEY (id), KEY (run, lp)) AS
      SELECT L.* FROM t_pw_lines L
        JOIN (SELECT id, ROW_NUMBER() OVER (PARTITION BY run, lp ORDER BY id) AS choice FROM t_pw_lines
              WHERE NOT receipt) C
        ON C.id = L.id WHERE C.choice > 1;
    DELETE L FROM t_pw_lines L JOIN t_pw_spare S ON S.id = L.id;
  END IF;
  IF p_issue THEN -- all that needs the same goods shares what there is
    REPEAT
      UPDATE t_pw_lines L
        JOIN (SELECT id, SUM(ilosc) OVER (PARTITION BY IdnTowr ORDER BY turn, id) - ilosc AS before_it
              FROM t_pw_lines) B ON B.id = L.id
        SET L.brak = GREATEST(L.ilosc - GREATEST(L.stan - B.before_it, 0), 0) WHERE L.stan IS NOT NULL;
      SET v_turn = v_turn + 1;
      IF v_substitutes THEN
        CALL _Production_Exchange(v_turn, v_exchanged);
      END IF;
    UNTIL v_exchanged = 0 END REPEAT;
  END IF;

  -- Lines of the same goods and person are set off, unless the recipe keeps them apart. What is missing stays a line of
  -- its own, and so does what each recipe makes of a product, where it is known for all of it.
  CREATE OR REPLACE TEMPORARY TABLE t_pw_net (PRIMARY KEY (place)) AS
    SELECT MIN(id) AS place, SUM(IF(receipt, ilosc, -ilosc)) AS net, MAX(circle) AS circles,
           MAX(wanted_itself) AS wanted_itself,
           MIN(IF(receipt, id, NULL)) AS receipt, MIN(IF(receipt, NULL, id)) AS issue
    FROM t_pw_lines L
      LEFT JOIN (SELECT IdnTowr FROM t_pw_lines GROUP BY IdnTowr HAVING MIN(made_by) <> '') known USING (IdnTowr)
    GROUP BY L.IdnTowr, OsobaGUID, IF(apart OR brak > 0, id, 0), IF(known.IdnTowr IS NULL, '', made_by);
  SELECT ROW_NUMBER() OVER (ORDER BY G.place) AS lp, C.IdnTowr, T.symbol AS Symbol, T.Nazwa, T.jednostka AS Jednostka,
         J.Nazwa AS JednostkaStr, T.usluga,
         IF(C.brak > 0, 0, ROUND(ABS(G.net), 6)) AS Ilosc, ROUND(C.brak, 6) AS IloscBrak, C.receipt AS PZStatus,
         C.brak > 0 AS status,
         IF(C.receipt, P.idnNG, P.idnng_merge) AS RecepturaGUID, P.idnNG AS RcNgGuid, P.GUID,
         IF(C.receipt, W.ZamowienieGUID, '') AS ZamowienieGUID,
         C.OsobaGUID, IF(C.receipt, W.Komentarz, '') AS Komentarz, IF(C.receipt, W.uwagi, NULL) AS uwagi, W.Wydzial,
         C.magazyn AS Magazyn, M.Opis AS MagazynStr,
         W.TerminRealizacji, P.kreuj_instancje, IF(C.receipt, W.nr_seryjny_do_instancji, '') AS nr_seryjny_do_instancji,
         P.idnfazy,
         LEFT(IFNULL(P.opislong, ''), 250) AS opislong, P.lp AS info, P.TPZ, T.opakowanie_d, P.cena_kalulacyjna AS cena,
         IF(T.usluga IN (1, 6, 7), NULL, IFNULL(S.ilosc, 0)) AS Ilosc_W_Magazynie,
         CASE WHEN C.brak > 0 THEN -ROUND(C.brak, 6) WHEN C.receipt OR T.usluga IN (1, 6, 7) THEN 0
              ELSE IFNULL(S.ilosc, 0) - ROUND(ABS(G.net), 6) END AS Braki,
         S.zamowiono AS Zamowiono, G.circles AS krag, G.wanted_itself AS zadany, N.nazwa AS Receptura
  FROM t_pw_net G JOIN t_pw_lines C ON C.id = IF(G.net > 0, G.receipt, G.issue) JOIN rcpo P ON P.idn = C.item
    JOIN t_pw_wanted W ON W.lp = C.wanted JOIN TowrNg T ON T.GUID = C.IdnTowr JOIN rcng N ON N.GUID = P.idnNG
    LEFT JOIN Jednostki J ON J.idn = T.jednostka
    LEFT JOIN Magazyny M ON M.IdnMagazynu = C.magazyn AND T.usluga NOT IN (1, 6, 7)
    LEFT JOIN TowrPo S ON S.idntowr = C.IdnTowr AND S.magazyn = C.magazyn
  WHERE ROUND(G.net, 6) <> 0 OR C.brak > 0 ORDER BY lp;
  DROP TEMPORARY TABLE IF EXISTS t_pw_runs, t_pw_lines, t_pw_net, t_pw_spare;
END //

DELIMITER ;
