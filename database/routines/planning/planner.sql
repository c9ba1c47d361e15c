-- Production plans: what customers have ordered becomes positions of a plan, and these become production orders.
-- t_plan_ordered: which order positions each proposed row stands for

DELIMITER //

CREATE OR REPLACE PROCEDURE kelt_CreateTemp_ZamowieniaDlaPlannera(p_by_warehouse boolean, p2 boolean, p_condition longtext)
BEGIN
  DECLARE v_sql longtext DEFAULT CONCAT(
    'CREATE TEMPORARY TABLE t_plan_open (PRIMARY KEY (GUID)) AS
     SELECT p.GUID, p.idntowr, p.RecepturaGUID, IF(p.magazynwys > 0, p.magazynwys, p.idnmagazyn) AS magazyn, V.otwarte,
            DATE(IFNULL(p.terminrealizacji, n.terminrealizacji)) AS termin, p.rodzaj, n.datawystaw, n.KontrGUID, p.osobaGUID, p.uwagi
     FROM v_zam_do_planu V JOIN zmpo p ON p.GUID = V.GUID JOIN zmng n ON n.GUID = p.idnNG WHERE ', _Check_Condition(p_condition));
  DROP TEMPORARY TABLE IF EXISTS t_plan_open;
  EXECUTE IMMEDIATE v_sql;
  CREATE OR REPLACE TEMPORARY TABLE t_plan_ordered (PRIMARY KEY (GUID), KEY (first_one)) AS
    SELECT GUID, otwarte, ROW_NUMBER() OVER same AS lp, FIRST_VALUE(GUID) OVER same AS first_one FROM t_plan_open
    WINDOW same AS (PARTITION BY idntowr, RecepturaGUID, IF(p_by_warehouse, magazyn, 0) ORDER BY termin, GUID);
  CREATE OR REPLACE TEMPORARY TABLE temp_zam_dla_plannera AS
    SELECT ROW_NUMBER() OVER (ORDER BY T.symbol, O.RecepturaGUID, O.magazyn) AS idn, CONCAT('{', UPPER(UUID()), '}') AS GUID, O.rodzaj AS Rodzaj,
           O.idntowr, T.symbol AS towrsymb, T.Nazwa AS towrnazwa, DATE(O.datawystaw) AS datawystaw, O.termin AS terminrealizacji,
           1 AS zmagazynu, O.magazyn AS domagazynu, IF(S.customers = 1, O.KontrGUID, '') AS kontrGUID, 0 AS Wydzial, '' AS faza,
           S.ilosc AS Ilosc, S.ilosc AS Ilosc_pre, CAST(0 AS decimal(18,6)) AS zlecono, T.usluga, T.jednostka AS Jednostka,
           T.jednostka AS Jednostka_Prod, CAST('' AS char(38)) AS Wyroznik_Zlecenia, CAST('' AS char(255)) AS komentarz, T.katcol0 AS katCol,
           O.RecepturaGUID, CAST(0 AS decimal(18,6)) AS Drugi_Rzut, IF(S.persons = 1, O.osobaGUID, '') AS OsobaGUID, O.uwagi, O.GUID AS zmpoGUID
    FROM (SELECT W.first_one, SUM(W.otwarte) AS ilosc, COUNT(DISTINCT X.KontrGUID) AS customers, COUNT(DISTINCT X.osobaGUID) AS persons
          FROM t_plan_ordered W JOIN t_plan_open X ON X.GUID = W.GUID GROUP BY W.first_one) S
      JOIN t_plan_open O ON O.GUID = S.first_one JOIN TowrNg T ON T.GUID = O.idntowr;
  DROP TEMPORARY TABLE t_plan_open;
  SELECT * FROM temp_zam_dla_plannera ORDER BY idn;
END //

CREATE OR REPLACE PROCEDURE kelt_planner_prod_WIZ_Tools(p_action varchar(100), p2 varchar(255), p3 varchar(255), p_plan_guid varchar(38),
                                                        p5 varchar(255), p6 varchar(255))
  CASE p_action
    WHEN 'delete.from.planprodpo' THEN CALL _Plan_Delete_Positions(p_plan_guid);
    WHEN 'joined' THEN CALL _Plan_Joined(p_plan_guid, p2, p3);
    WHEN 'saved' THEN CALL _Plan_Saved(p_plan_guid);
    WHEN 'ordered' THEN CALL _Plan_Ordered(p_plan_guid, p2, p3);
    ELSE CALL _Raise_Unknown_Action('kelt_planner_prod_WIZ_Tools', p_action);
  END CASE //

-- What is being made for customers who still wait would be proposed, and made, once more.
CREATE OR REPLACE PROCEDURE _Plan_Delete_Positions(p_plan varchar(38))
BEGIN
  CALL _Require_Transaction();
  IF EXISTS (SELECT 1 FROM planprodpo P JOIN planprodpo_zam Z ON Z.planpoGUID = P.GUID JOIN zmpo O ON O.GUID = Z.zmpoGUID
             WHERE P.idnNG = p_plan AND P.GuidZleceniaPo <> '' AND O.ilosc > O.zrealizowano) THEN
    CALL _Raise('Pozycje tego planu są na zleceniach produkcyjnych, a zamówień klientów jeszcze nie zrealizowano.\nŻeby usunąć plan, najpierw ustaw jego pozycje jako nierealizowane.');
  END IF;
  DELETE Z FROM planprodpo_zam Z JOIN planprodpo P ON P.GUID = Z.planpoGUID WHERE P.idnNG = p_plan;
  DELETE FROM planprodpo WHERE idnNG = p_plan;
END //

-- A position that was joined to another leaves it its orders, or they would be planned twice.
CREATE OR REPLACE PROCEDURE _Plan_Joined(p_plan varchar(38), p_gone varchar(38), p_kept varchar(38))
BEGIN
  CALL _Require_Transaction();
  INSERT INTO planprodpo_zam (planpoGUID, zmpoGUID, ilosc, lp, grupa)
    SELECT * FROM (SELECT K.GUID, Z.zmpoGUID, Z.ilosc, Z.lp + (SELECT IFNULL(MAX(L.lp), 0) FROM planprodpo_zam L WHERE L.planpoGUID = K.GUID) AS lp,
                          K.ZamowienieGUID
                   FROM planprodpo_zam Z JOIN planprodpo K ON K.GUID = p_kept AND K.idnNG = p_plan AND K.ZamowienieGUID <> ''
                   WHERE Z.planpoGUID = p_gone AND NOT EXISTS (SELECT 1 FROM planprodpo G WHERE G.GUID = p_gone)) theirs
    ON DUPLICATE KEY UPDATE ilosc = LEAST(planprodpo_zam.ilosc + VALUES(ilosc), (SELECT GREATEST(O.ilosc - O.zrealizowano, 0) FROM zmpo O WHERE O.GUID = planprodpo_zam.zmpoGUID));
  DELETE Z FROM planprodpo_zam Z LEFT JOIN planprodpo G ON G.GUID = Z.planpoGUID WHERE Z.planpoGUID = p_gone AND G.GUID IS NULL;
END //

-- New positions take what they were proposed for, or what others of the same proposal no longer make. Somebody else may have
-- planned it meanwhile: then nothing is saved.
CREATE OR REPLACE PROCEDURE _Plan_Saved(p_plan varchar(38))
BEGIN
  DECLARE v_taken text;
  CALL _Require_Transaction();
  CREATE TEMPORARY TABLE IF NOT EXISTS t_plan_ordered (GUID char(38) PRIMARY KEY, otwarte decimal(20,6), lp int, first_one char(38), KEY (first_one));
  CREATE OR REPLACE TEMPORARY TABLE t_plan_new (PRIMARY KEY (GUID)) AS
    SELECT P.GUID, P.idn, P.ZamowienieGUID AS grupa, P.towrsymb, LEAST(P.ilosc, P.ilosc_pre) AS wanted,
           -- of one that was split before its first save, each part takes what it makes
           IF(COUNT(*) OVER (PARTITION BY P.ZamowienieGUID) > 1, LEAST(P.ilosc, P.ilosc_pre), P.ilosc_pre) AS ilosc,
           EXISTS (SELECT 1 FROM planprodpo_zam Z LEFT JOIN planprodpo Q ON Q.GUID = Z.planpoGUID
                   WHERE Z.grupa = P.ZamowienieGUID AND IFNULL(Q.idnNG, p_plan) = p_plan) AS known
    FROM planprodpo P
    WHERE P.idnNG = p_plan AND P.ZamowienieGUID <> '' AND NOT EXISTS (SELECT 1 FROM planprodpo_zam Z WHERE Z.planpoGUID = P.GUID);
  CREATE OR REPLACE TEMPORARY TABLE t_plan_for (PRIMARY KEY (grupa, zmpo), KEY (zmpo)) AS
    SELECT grupa, zmpo, MIN(lp) AS lp
    FROM (SELECT Z.grupa, Z.zmpoGUID AS zmpo, Z.lp FROM planprodpo_zam Z JOIN t_plan_new N ON N.grupa = Z.grupa
          UNION ALL SELECT W.first_one, W.GUID, W.lp FROM t_plan_ordered W JOIN t_plan_new N ON N.grupa = W.first_one
          UNION ALL SELECT grupa, grupa, 1 FROM t_plan_new) positions
    GROUP BY grupa, zmpo;
  -- Looked for without locks: other plans are saved at the same time.
  CREATE OR REPLACE TEMPORARY TABLE t_plan_gone (PRIMARY KEY (planpoGUID, zmpoGUID)) AS
    SELECT Z.planpoGUID, Z.zmpoGUID FROM planprodpo_zam Z LEFT JOIN planprodpo P ON P.GUID = Z.planpoGUID AND P.ZamowienieGUID = Z.grupa
    WHERE P.GUID IS NULL;
  DELETE Z FROM t_plan_gone G JOIN planprodpo_zam Z ON Z.planpoGUID = G.planpoGUID AND Z.zmpoGUID = G.zmpoGUID;
  IF EXISTS (SELECT 1 FROM t_plan_new) THEN
    DO (SELECT COUNT(*) FROM (SELECT P.idn FROM zmpo P JOIN t_plan_for F ON F.zmpo = P.GUID ORDER BY P.idn FOR UPDATE) locked);
    -- Both laid end to end: each position takes the part of the orders that lies beside it.
    INSERT INTO planprodpo_zam (planpoGUID, zmpoGUID, ilosc, lp, grupa)
      SELECT I.GUID, O.zmpo, LEAST(I.till, O.till) - GREATEST(I.till - I.ilosc, O.till - O.otwarte), O.lp, I.grupa
      FROM (SELECT GUID, grupa, ilosc, SUM(ilosc) OVER (PARTITION BY grupa ORDER BY idn) AS till FROM t_plan_new) I
        JOIN (SELECT F.grupa, F.zmpo, F.lp, V.otwarte, SUM(V.otwarte) OVER (PARTITION BY F.grupa ORDER BY F.lp, F.zmpo) AS till
              FROM t_plan_for F JOIN v_zam_do_planu V ON V.GUID = F.zmpo) O
          ON O.grupa = I.grupa AND O.till > I.till - I.ilosc AND O.till - O.otwarte < I.till;
    SET v_taken = (SELECT GROUP_CONCAT(DISTINCT N.towrsymb ORDER BY N.towrsymb SEPARATOR ', ') FROM t_plan_new N
                   WHERE NOT N.known AND N.wanted > (SELECT IFNULL(SUM(Z.ilosc), 0) FROM planprodpo_zam Z WHERE Z.planpoGUID = N.GUID));
    IF v_taken <> '' THEN
      CALL _Raise(CONCAT('Te zamówienia zaplanowano albo zrealizowano w tym czasie na innym stanowisku: ', v_taken,
                         '.\nWczytaj pozycje z zamówień jeszcze raz.'));
    END IF;
  END IF;
  DROP TEMPORARY TABLE t_plan_new, t_plan_for, t_plan_gone;
END //

-- A production order was made of what the plan has under this marker. What an order has already stays there.
CREATE OR REPLACE PROCEDURE _Plan_Ordered(p_plan varchar(38), p_order varchar(38), p_marker varchar(255))
BEGIN
  CALL _Require_Transaction();
  UPDATE planprodpo P
    SET P.zlecono = P.ilosc,
        P.GuidZleceniaPo = (SELECT Z.GUID FROM zmpo Z WHERE Z.idnNG = p_order AND Z.idntowr = P.idnTowr AND Z.MagTyp = 0
                            ORDER BY Z.RecepturaGUID = P.RecepturaGUID DESC, Z.ZamowienieGUID = P.ZamowienieGUID DESC, Z.idn DESC LIMIT 1)
    WHERE P.idnNG = p_plan AND P.wyroznik_zlecenia = p_marker AND P.GuidZleceniaPo = ''
      AND EXISTS (SELECT 1 FROM zmpo Z WHERE Z.idnNG = p_order AND Z.idntowr = P.idnTowr AND Z.MagTyp = 0);
  UPDATE planprodpo P JOIN zmpo Z ON Z.GUID = P.GuidZleceniaPo SET P.RecepturaGUID = Z.RecepturaGUID
    WHERE P.idnNG = p_plan AND P.RecepturaGUID = '' AND P.GuidZleceniaPo <> '';
END //

DELIMITER ;
