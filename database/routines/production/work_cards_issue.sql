-- How work cards are issued: for one sub-order and department, or for many at once. What is ticked in the wizard lives
-- in the session; the cards are made in the last step, in one save.

DELIMITER //

-- The departments whose work centres have work on a sub-order.
CREATE OR REPLACE PROCEDURE pr_KartyPracy_Wydzialy_z_TOP(p_case_guid varchar(38), p2 boolean)
  SELECT d.GUID AS Wydzial_GUID, CONCAT_WS(' - ', d.Symbol, d.Nazwa) AS Wydzial,
         GROUP_CONCAT(DISTINCT g.Symbol ORDER BY g.Symbol SEPARATOR ', ') AS Gniazda,
         GROUP_CONCAT(DISTINCT IF(o.IsFree, NULL, g.Symbol) ORDER BY g.Symbol SEPARATOR ', ') AS GniazdaKarty,
         GROUP_CONCAT(DISTINCT o.Operacja ORDER BY o.Operacja SEPARATOR ', ') AS Operacje,
         GROUP_CONCAT(DISTINCT IF(o.IsFree, NULL, o.Operacja) ORDER BY o.Operacja SEPARATOR ', ') AS OperacjeKarty
  FROM v_pr_labour o JOIN erp_division_schema d ON d.GUID = o.divGUID JOIN erp_area_nodes g ON g.GUID = o.areaGUID
  WHERE o.PodzlecGUID = p_case_guid
  GROUP BY d.GUID, d.Symbol, d.Nazwa ORDER BY d.Symbol //

CREATE OR REPLACE PROCEDURE pr_KartyPracy_CreateTemp_karty_pracy(p_case_guid varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE temp_karty_pracy (PRIMARY KEY (GUID)) AS
    SELECT GUID, areaGUID, `Status` AS `status`, Duration, Work_Duration FROM v_pr_work_cards
    WHERE case_guid = p_case_guid AND deleted = 0 AND Progress < 100 //

CREATE OR REPLACE PROCEDURE pr_KartyPracy_Wizard(p_step int, p_obun int, p_key varchar(38), p_tick int,
                                                 p_date_from varchar(30),
                                                 p_date_to varchar(30), p7 varchar(255))
  CASE p_step
    WHEN 0 THEN CALL _Work_Cards_Orders(p_obun, p_key, _Day_Of(p_date_from), _Day_Of(p_date_to));
    WHEN 1 THEN UPDATE t_kp_orders SET Checked = p_tick WHERE GUID = p_key;
    WHEN 2 THEN CALL _Work_Cards_Departments(p_obun);
    WHEN 3 THEN UPDATE t_kp_departments SET Checked = p_tick WHERE GUID = p_key;
    WHEN 4 THEN
      CALL _Work_Cards_Prepare(p_obun);
      SELECT C.nrwewn AS NrPodzelc, C.Temat AS temat, d.Symbol AS wydzial, k.pula AS pula_karty, k.ileoperacji,
             k.wartosc AS wartosc_karty,
             k.ObunNr AS extra_nr_karty, CONCAT_WS(' - ', g.Symbol, g.Nazwa) AS miejsce, k.operacje, k.commision_guid,
             k.areaGUID,
             k.ObunGUID <> '' AS IsOBUN, k.Checked, k.ID
        FROM t_kp_cards k JOIN crm_commisions C ON C.GUID = k.PodzlecGUID
          JOIN erp_division_schema d ON d.GUID = k.divGUID
          JOIN erp_area_nodes g ON g.GUID = k.areaGUID
        ORDER BY C.nrwewn, k.ID;
    WHEN 5 THEN UPDATE t_kp_cards SET Checked = p_tick WHERE ID = p_key;
    WHEN 6 THEN CALL _Work_Cards_Issue();
    WHEN 7 THEN
      SELECT C.GUID IS NOT NULL AS IsCreated, IFNULL(C.nrwewn, '') AS NrWewn, k.commision_guid, k.areaGUID,
             k.ObunGUID <> '' AS IsOBUN,
             k.PodzlecGUID AS Case_GUID, C.idn, C.Duration, g.Nazwa AS miejsce
        FROM t_kp_cards k LEFT JOIN crm_commisions C ON C.GUID = k.commision_guid
          LEFT JOIN erp_area_nodes g ON g.GUID = k.areaGUID
        WHERE k.Checked <> 0 ORDER BY C.idn;
    ELSE CALL _Raise_Unknown_Action('pr_KartyPracy_Wizard', p_step);
  END CASE //

-- One sub-order, or those opened in the period that have free work and that the planner sees.
CREATE OR REPLACE PROCEDURE _Work_Cards_Orders(p_obun int, p_key varchar(38), p_from date, p_to date)
BEGIN
  DECLARE v_sees_all boolean DEFAULT _Sees_All_Orders();
  CREATE OR REPLACE TEMPORARY TABLE t_kp_orders (PRIMARY KEY (GUID)) AS
    SELECT C.GUID, p_key <> '' AS Checked, COUNT(o.GUID) AS IleOp
    FROM v_crm_sub_orders C LEFT JOIN v_pr_labour o ON o.PodzlecGUID = C.GUID AND o.IsFree
      AND (p_obun = 0 OR o.ObunGUID <> '')
    WHERE C.deleted = 0 AND C.template_osoba = ''
      AND IF(p_key = '', C.StartTime >= p_from AND C.StartTime < p_to + INTERVAL 1 DAY, C.GUID = p_key)
      AND (v_sees_all OR (SELECT 1 FROM v_crm_visible
                          WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
    GROUP BY C.GUID HAVING p_key <> '' OR IleOp > 0;
  SELECT C.nrwewn, C.Temat AS temat, C.StartTime, C.CloseTime, t.IleOp, C.Opis AS opis, t.Checked, t.GUID
    FROM t_kp_orders t JOIN crm_commisions C ON C.GUID = t.GUID ORDER BY C.nrwewn;
END //

CREATE OR REPLACE PROCEDURE _Work_Cards_Departments(p_obun int)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_kp_departments (PRIMARY KEY (GUID)) AS
    SELECT DISTINCT o.divGUID AS GUID, 0 AS Checked
    FROM t_kp_orders t JOIN v_pr_labour o ON o.PodzlecGUID = t.GUID AND (p_obun = 0 OR o.ObunGUID <> '')
    WHERE t.Checked <> 0 AND o.divGUID <> '';
  SELECT d.GUID AS Wydzial_GUID, d.Symbol AS Wydzial, d.Nazwa AS WydzialNazwa,
         GROUP_CONCAT(DISTINCT g.Symbol ORDER BY g.Symbol SEPARATOR ', ') AS Gniazda,
         GROUP_CONCAT(DISTINCT IF(o.IsFree, NULL, g.Symbol) ORDER BY g.Symbol SEPARATOR ', ') AS GniazdaKarty,
         COUNT(DISTINCT g.GUID) AS Ile_Gniazd, GROUP_CONCAT(DISTINCT o.Operacja
                                                            ORDER BY o.Operacja SEPARATOR ', ') AS Operacje,
         GROUP_CONCAT(DISTINCT IF(o.IsFree, NULL, o.Operacja) ORDER BY o.Operacja SEPARATOR ', ') AS OperacjeKarty,
         COUNT(*) AS Ile_Op, SUM(o.IsFree) AS Ile_Op_BezKart, SUM(NOT o.IsFree) AS Ile_Op_ZKart, '' AS Commision_GUID,
         w.Checked
    FROM t_kp_orders t JOIN v_pr_labour o ON o.PodzlecGUID = t.GUID AND (p_obun = 0 OR o.ObunGUID <> '')
      JOIN t_kp_departments w ON w.GUID = o.divGUID JOIN erp_division_schema d ON d.GUID = w.GUID
      JOIN erp_area_nodes g ON g.GUID = o.areaGUID
    WHERE t.Checked <> 0 GROUP BY d.GUID, d.Symbol, d.Nazwa, w.Checked ORDER BY d.Symbol;
END //

-- A card for each sub-order and work centre; the work of a deviation card has one of its own.
CREATE OR REPLACE PROCEDURE _Work_Cards_Prepare(p_obun int)
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_kp_operations (PRIMARY KEY (GUID), KEY (PodzlecGUID, areaGUID, ObunGUID)) AS
    SELECT o.GUID, o.PodzlecGUID, o.areaGUID, o.ObunGUID, o.ObunNr, o.Operacja, o.Opis, o.Godziny, o.Wartosc, o.divGUID
    FROM t_kp_orders t JOIN v_pr_labour o ON o.PodzlecGUID = t.GUID JOIN t_kp_departments w ON w.GUID = o.divGUID
    WHERE t.Checked <> 0 AND w.Checked <> 0 AND o.IsFree AND (p_obun = 0 OR o.ObunGUID <> '');
  CREATE OR REPLACE TEMPORARY TABLE t_kp_cards (ID int AUTO_INCREMENT PRIMARY KEY) AS
    SELECT PodzlecGUID, areaGUID, divGUID, ObunGUID, MIN(ObunNr) AS ObunNr, 1 AS Checked,
           CAST('' AS char(38)) AS commision_guid,
           COUNT(*) AS ileoperacji, SUM(Godziny) AS pula, SUM(Wartosc) AS wartosc,
           GROUP_CONCAT(DISTINCT Operacja ORDER BY Operacja SEPARATOR ', ') AS operacje,
           GROUP_CONCAT(DISTINCT Opis ORDER BY Operacja SEPARATOR ', ') AS opisy
    FROM t_kp_operations GROUP BY PodzlecGUID, areaGUID, divGUID, ObunGUID
    ORDER BY PodzlecGUID, (SELECT Symbol FROM erp_division_schema WHERE GUID = divGUID),
             (SELECT Symbol FROM erp_area_nodes WHERE GUID = areaGUID), ObunNr;
END //

-- The technologist's save and that of another planner hold the same rows: what has gone onto a card meanwhile, or moved
-- to another work centre, is refused.
CREATE OR REPLACE PROCEDURE _Work_Cards_Issue()
BEGIN
  DECLARE v_taken int;
  CALL _Require_Transaction();
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  FOR c IN (SELECT DISTINCT PodzlecGUID FROM t_kp_cards WHERE Checked <> 0 ORDER BY PodzlecGUID) DO
    CALL pr_TOB_Lock(c.PodzlecGUID);
  END FOR;
  SELECT IFNULL(SUM(o.GUID IS NULL OR o.areaGUID <> k.areaGUID OR IFNULL(o.Commision_GUID, '') <> ''
                    OR o.pr_krpo_GUID <> ''), 0)
    INTO v_taken
    FROM t_kp_cards k JOIN t_kp_operations w USING (PodzlecGUID, areaGUID, ObunGUID) LEFT JOIN zmpo o ON o.GUID = w.GUID
    WHERE k.Checked <> 0 FOR UPDATE;
  IF v_taken > 0 THEN
    CALL _Raise('Część operacji trafiła tymczasem na inne karty albo się zmieniła. Wróć i przygotuj karty na nowo.');
  END IF;

  UPDATE t_kp_cards SET commision_guid = _New_GUID() WHERE Checked <> 0;
  INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, case_guid, areaGUID, nrwewn, Temat, Data, StartTime, `Status`,
                              pr_symbol, pr_TobGUID, pr_nr_zmiany)
    SELECT k.commision_guid, 14, IF(k.ObunGUID = '', 6, 7), k.PodzlecGUID, k.areaGUID,
           CONCAT(C.nrwewn, '/KP-', LPAD(ROW_NUMBER() OVER (PARTITION BY k.PodzlecGUID ORDER BY k.ID)
             + (SELECT COUNT(*) FROM v_pr_work_cards WHERE case_guid = k.PodzlecGUID), 3, '0')),
           LEFT(k.opisy, 255), NOW(), NOW(), 1, LEFT(k.operacje, 100), k.ObunGUID, LEFT(k.ObunNr, 20)
    FROM t_kp_cards k JOIN crm_commisions C ON C.GUID = k.PodzlecGUID
    WHERE k.Checked <> 0 ORDER BY k.ID;
  UPDATE t_kp_cards k JOIN t_kp_operations w USING (PodzlecGUID, areaGUID, ObunGUID)
    STRAIGHT_JOIN zmpo o ON o.GUID = w.GUID
    SET o.Commision_GUID = k.commision_guid WHERE k.Checked <> 0;
  FOR c IN (SELECT commision_guid, PodzlecGUID, divGUID, ObunGUID FROM t_kp_cards WHERE Checked <> 0) DO
    CALL _div_links_Ensure(c.PodzlecGUID, c.divGUID, c.ObunGUID <> '');
    CALL _Work_Card_Sum(c.commision_guid, FALSE);
  END FOR;
  FOR c IN (SELECT DISTINCT PodzlecGUID FROM t_kp_cards WHERE Checked <> 0) DO
    CALL _Work_Cards_Follow_Order(c.PodzlecGUID);
    CALL _Cards_Of_Objects(c.PodzlecGUID);
  END FOR;
END //

-- Cards are due when their sub-order is, and as urgent, until they are done.
CREATE OR REPLACE PROCEDURE _Work_Cards_Follow_Order(p_case_guid varchar(38))
BEGIN
  DECLARE v_term datetime;
  DECLARE v_priority int;
  SELECT DeadLine, Priorytet INTO v_term, v_priority FROM crm_commisions WHERE GUID = p_case_guid;
  UPDATE crm_commisions
    SET DeadLine = v_term, Priorytet = v_priority, EndTime = IF(v_term > NOW(), v_term, NULL), AGG_EndTime = EndTime
    WHERE case_guid = p_case_guid AND Rodzaj = 14 AND PodRodzaj IN (6, 7) AND Progress < 100
      AND v_priority IS NOT NULL AND NOT (DeadLine <=> v_term AND Priorytet = v_priority);
END //

DELIMITER ;
