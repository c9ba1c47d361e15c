-- The wizard that issues work-execution cards: what is ticked lives in the session, the cards are made in its last
-- step. The same routine takes what foremen settle.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_kr_Wizard(p_action varchar(100), p_key varchar(150), p_tick int, p4 varchar(30),
                                         p5 varchar(30),
                                         p6 varchar(255), p7 varchar(255))
  CASE p_action
  WHEN 'INIT_WIZARD' THEN CALL _KRz_Wizard_Begin(p_key);
  WHEN 'INIT_PODZLECENIA' THEN CALL _KRz_Wizard_Orders(_Day_Of(p4), _Day_Of(p5), TRIM(p6));
  WHEN 'CHECK_ZLECENIE' THEN UPDATE t_krw_orders SET Checked = p_tick WHERE GUID = p_key;
  WHEN 'SELECT_ETAPY' THEN CALL _KRz_Wizard_Stages();
  WHEN 'CHECK_ETAPY' THEN UPDATE t_krw_stages SET Checked = p_tick WHERE Etap = p_key;
  WHEN 'SELECT_WYDZIALY' THEN CALL _KRz_Wizard_Departments();
  WHEN 'CHECK_WYDZIALY' THEN UPDATE t_krw_departments SET Checked = p_tick WHERE GUID = p_key;
  WHEN 'SELECT_INFO' THEN CALL _KRz_Wizard_Cards();
  WHEN 'CHECK_KARTY_KRNG' THEN UPDATE t_krw_cards SET Checked = p_tick WHERE ID = p_key;
  WHEN 'CREATE_KRNG' THEN CALL _KRz_Wizard_Issue();
  WHEN 'SELECT_FINAL' THEN
    SELECT K.GUID IS NOT NULL AS IsCreated, IFNULL(K.NrWewn, '') AS NrWewn, c.krngGUID AS commision_guid, c.areaGUID,
           c.ObunGUID <> '' AS IsOBUN, c.PodzlecGUID AS Case_GUID, K.NrPodZlec, K.Gniazdo, c.pula AS pula_karty
      FROM t_krw_cards c LEFT JOIN v_pr_krng K ON K.GUID = c.krngGUID WHERE c.Checked <> 0 ORDER BY K.idn;
  WHEN 'ROZLICZ_krpo_INIT' THEN CALL _KRz_Settle_Init(p_key, IFNULL(_Day_Of(p5), CURRENT_DATE), p6, p7);
  WHEN 'ROZLICZ_krpo_Apply' THEN CALL _KRz_Settle_Apply();
  WHEN 'Wstaw_korekte_Time_Caps_dlaKrPo' THEN CALL _KRz_Set_Pool(p_key, p4);
  ELSE CALL _Raise_Unknown_Action('pr_kr_Wizard', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE _KRz_Wizard_Begin(p_type varchar(150))
BEGIN
  IF p_type NOT IN ('D', 'E', 'O', 'Z', 'P') THEN
    CALL _Raise('Wybierz typ karty.');
  END IF;
  CREATE OR REPLACE TEMPORARY TABLE t_krw (TypKarty char(1) PRIMARY KEY) AS SELECT p_type AS TypKarty;
END //

-- Sub-orders opened in the period that have free work for such cards and that the planner sees. Whoever types the whole
-- number of one means that, also before it begins. Deviations come long after that day, and are few: they are offered of
-- all periods.
CREATE OR REPLACE PROCEDURE _KRz_Wizard_Orders(p_from date, p_to date, p_prefix varchar(255))
BEGIN
  DECLARE v_sees_all boolean DEFAULT _Sees_All_Orders();
  CREATE OR REPLACE TEMPORARY TABLE t_krw_orders (PRIMARY KEY (GUID)) AS
    SELECT C.GUID, 0 AS Checked, COUNT(*) AS IleOp
    FROM t_krw w JOIN v_crm_sub_orders C JOIN v_pr_krz_labour o ON o.PodzlecGUID = C.GUID AND o.TypKarty = w.TypKarty
      AND o.IsFree
    WHERE C.deleted = 0 AND C.template_osoba = ''
      AND (w.TypKarty = 'O'
           OR C.nrwewn = p_prefix
           OR C.StartTime >= p_from AND C.StartTime < p_to + INTERVAL 1 DAY
             AND LEFT(C.nrwewn, CHAR_LENGTH(p_prefix)) = p_prefix)
      AND (v_sees_all OR (SELECT 1 FROM v_crm_visible
                          WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
    GROUP BY C.GUID;
  SELECT t.Checked, C.nrwewn, C.Temat AS temat, C.StartTime, C.CloseTime, t.IleOp, C.Opis AS opis, t.GUID
    FROM t_krw_orders t JOIN crm_commisions C ON C.GUID = t.GUID ORDER BY C.nrwewn;
END //

CREATE OR REPLACE PROCEDURE _KRz_Wizard_Stages()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_krw_stages (PRIMARY KEY (Etap)) AS
    SELECT o.Etap, 1 AS Checked, COUNT(*) AS IleOp,
           LEFT(CONCAT_WS(': ', IF(o.Etap = '', 'Bez etapu', NULL),
                          GROUP_CONCAT(DISTINCT r.Symbol ORDER BY r.Symbol SEPARATOR ', ')), 255) AS Opis
    FROM t_krw w JOIN t_krw_orders t ON t.Checked <> 0
      JOIN v_pr_krz_labour o ON o.PodzlecGUID = t.GUID AND o.TypKarty = w.TypKarty
      LEFT JOIN pr_tob r ON r.GUID = o.Rysunek_GUID
    GROUP BY o.Etap;
  SELECT * FROM t_krw_stages ORDER BY Etap;
END //

-- Work that the technologist has not finished is counted, and may be issued all the same.
CREATE OR REPLACE PROCEDURE _KRz_Wizard_Departments()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_krw_operations (PRIMARY KEY (GUID)) AS
    SELECT o.*, 0 AS card FROM t_krw w JOIN t_krw_orders t ON t.Checked <> 0
      JOIN v_pr_krz_labour o ON o.PodzlecGUID = t.GUID AND o.TypKarty = w.TypKarty
      JOIN t_krw_stages e ON e.Etap = o.Etap AND e.Checked <> 0;
  CREATE OR REPLACE TEMPORARY TABLE t_krw_departments (PRIMARY KEY (GUID)) AS
    SELECT d.GUID, 0 AS Checked, d.Symbol AS Wydzial, d.Nazwa AS WydzialNazwa,
           GROUP_CONCAT(DISTINCT g.Symbol ORDER BY g.Symbol SEPARATOR ', ') AS Gniazda,
           IFNULL(GROUP_CONCAT(DISTINCT IF(o.IsFree, g.Symbol, NULL) ORDER BY g.Symbol SEPARATOR ', '),
                  '') AS GniazdaKarty,
           COUNT(DISTINCT g.GUID) AS Ile_Gniazd, GROUP_CONCAT(DISTINCT o.Operacja
                                                              ORDER BY o.Operacja SEPARATOR ', ') AS Operacje,
           IFNULL(GROUP_CONCAT(DISTINCT IF(o.IsFree, o.Operacja, NULL) ORDER BY o.Operacja SEPARATOR ', '),
                  '') AS OperacjeKarty,
           COUNT(*) AS Ile_Op, SUM(o.IsFree) AS Ile_Op_BezKart,
           SUM(o.IsFree AND NOT o.IsReady) AS Ile_Op_BezKart_StatusLock,
           SUM(NOT o.IsFree) AS Ile_Op_ZKart, MIN(o.PodzlecGUID) AS Commision_GUID, SUM(o.IsFree) = 0 AS IsDisabled
    FROM t_krw_operations o JOIN erp_division_schema d ON d.GUID = o.divGUID
      JOIN erp_area_nodes g ON g.GUID = o.areaGUID
    GROUP BY d.GUID;
  SELECT GUID AS Wydzial_GUID, t.* FROM t_krw_departments t ORDER BY Wydzial;
END //

-- A card for each sub-order and work centre; the work of a deviation card has one of its own.
CREATE OR REPLACE PROCEDURE _KRz_Wizard_Cards()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_krw_cards (ID int AUTO_INCREMENT PRIMARY KEY,
                                                 krngGUID char(38) NOT NULL DEFAULT '') AS
    SELECT 1 AS Checked, o.PodzlecGUID, o.areaGUID, o.divGUID, o.ObunGUID, MIN(o.ObunNr) AS ObunNr,
           COUNT(*) AS ileoperacji, SUM(o.Godziny) AS pula, SUM(o.Wartosc) AS wartosc,
           GROUP_CONCAT(DISTINCT o.Operacja ORDER BY o.Operacja SEPARATOR ', ') AS operacje,
           GROUP_CONCAT(DISTINCT o.Opis ORDER BY o.Operacja SEPARATOR ', ') AS opisy
    FROM t_krw_operations o JOIN t_krw_departments d ON d.GUID = o.divGUID AND d.Checked <> 0
    WHERE o.IsFree GROUP BY o.PodzlecGUID, o.areaGUID, o.divGUID, o.ObunGUID
    ORDER BY o.PodzlecGUID, o.divGUID, o.areaGUID, ObunNr;
  UPDATE t_krw_operations o LEFT JOIN t_krw_cards c USING (PodzlecGUID, areaGUID, ObunGUID)
    SET o.card = IF(o.IsFree, IFNULL(c.ID, 0), 0);
  SELECT k.Checked, C.nrwewn AS NrPodzelc, C.Temat AS temat, d.Symbol AS wydzial, k.pula AS pula_karty, k.ileoperacji,
         k.wartosc AS wartosc_karty, k.ObunNr AS extra_nr_karty, CONCAT_WS(' - ', g.Symbol, g.Nazwa) AS miejsce,
         k.operacje,
         k.krngGUID AS commision_guid, k.areaGUID, k.ObunGUID <> '' AS IsOBUN, k.ID
    FROM t_krw_cards k JOIN crm_commisions C ON C.GUID = k.PodzlecGUID JOIN erp_division_schema d ON d.GUID = k.divGUID
      JOIN erp_area_nodes g ON g.GUID = k.areaGUID
    ORDER BY C.nrwewn, d.Symbol, g.Symbol, k.ObunNr;
END //

-- The technologist's save and that of another planner hold the same rows: what has gone onto a card meanwhile, or moved
-- to another work centre, is refused.
CREATE OR REPLACE PROCEDURE _KRz_Wizard_Issue()
BEGIN
  DECLARE v_taken, v_number int;
  DECLARE v_text varchar(100);
  CALL _Require_Transaction();
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  FOR c IN (SELECT DISTINCT PodzlecGUID FROM t_krw_cards WHERE Checked <> 0 ORDER BY PodzlecGUID) DO
    CALL pr_TOB_Lock(c.PodzlecGUID);
  END FOR;
  SELECT IFNULL(SUM(o.GUID IS NULL OR o.areaGUID <> w.areaGUID OR o.ilosc <> w.Godziny
                    OR IFNULL(o.Commision_GUID, '') <> ''
                    OR o.pr_krpo_GUID <> ''), 0) INTO v_taken
    FROM t_krw_cards c JOIN t_krw_operations w ON w.card = c.ID LEFT JOIN zmpo o ON o.GUID = w.GUID
    WHERE c.Checked <> 0 FOR UPDATE;
  IF v_taken > 0 THEN
    CALL _Raise('Część operacji trafiła tymczasem na inne karty albo się zmieniła. Wróć i przygotuj karty na nowo.');
  END IF;

  CREATE OR REPLACE TEMPORARY TABLE t_krw_positions (PRIMARY KEY (card, TobGUID)) AS
    SELECT card, PositionGUID AS TobGUID, _New_GUID() AS GUID, SUM(hours) AS hours, SUM(wartosc) AS wartosc,
           MAX(IF(TobGUID = PositionGUID, pieces, 0)) AS pieces -- marking is of some only
    FROM (SELECT w.card, w.PositionGUID, w.TobGUID, SUM(w.Godziny) AS hours, SUM(w.Wartosc) AS wartosc,
                 _TOP_Pieces_Together(SUM(w.Sztuk), MAX(w.Sztuk), MIN(t.Ilosc_Seria)) AS pieces
          FROM t_krw_cards c JOIN t_krw_operations w ON w.card = c.ID JOIN pr_tob t ON t.GUID = w.TobGUID
          WHERE c.Checked <> 0 GROUP BY w.card, w.PositionGUID, w.TobGUID, w.rcpoGUID, w.lp_int) operations
    GROUP BY card, PositionGUID;
  UPDATE t_krw_cards SET krngGUID = _New_GUID() WHERE Checked <> 0;
  INSERT INTO pr_krng (GUID, PodZlecGUID, AreaGUID, WorkgroupGUID, DataWyst, Opis, TypKarty, divGUID)
    SELECT c.krngGUID, c.PodzlecGUID, c.areaGUID,
           IFNULL((SELECT IF(COUNT(*) = 1, MIN(GUID), '') FROM erp_workgroups b WHERE b.areaGUID = c.areaGUID), ''),
           NOW(),
           LEFT(CONCAT_WS(': ', NULLIF(c.ObunNr, ''), c.opisy), 255), w.TypKarty, c.divGUID
    FROM t_krw_cards c JOIN t_krw w WHERE c.Checked <> 0 ORDER BY c.ID;
  INSERT INTO pr_krpo (GUID, krngGUID, PodzlecGUID, TobGUID, AreaGUID, WorkgroupGUID, Seria, TimeCaps, wartosc, Rodzaj,
                       IsOBUN,
                       Marszruta_G, lp_int, lp_vc)
    SELECT GUID, krngGUID, PodzlecGUID, TobGUID, areaGUID, WorkgroupGUID, Seria, hours, wartosc, 73, IsOBUN, marszruta,
           lp, LPAD(lp, 3, '0')
    FROM (SELECT p.GUID, c.krngGUID, c.PodzlecGUID, p.TobGUID, c.areaGUID, K.WorkgroupGUID,
                 COALESCE(NULLIF(p.pieces, 0), NULLIF(t.Ilosc_Seria, 0), 1) AS Seria,
                 p.hours, p.wartosc, c.ObunGUID <> '' AS IsOBUN, t.marszruta, c.ID,
                 ROW_NUMBER() OVER (PARTITION BY c.ID ORDER BY t.Rysunek_Symbol, t.Element_Symbol,
                                    LPAD(t.Nr_Poz, 12, '0'), t.Symbol, t.idn) AS lp
          FROM t_krw_positions p JOIN t_krw_cards c ON c.ID = p.card JOIN pr_krng K ON K.GUID = c.krngGUID
            JOIN v_pr_tob t ON t.GUID = p.TobGUID) positions
    ORDER BY ID, lp;
  UPDATE t_krw_positions p JOIN t_krw_operations w ON w.card = p.card AND w.PositionGUID = p.TobGUID
    STRAIGHT_JOIN zmpo o ON o.GUID = w.GUID
    SET o.pr_krpo_GUID = p.GUID;
  FOR c IN (SELECT krngGUID, PodzlecGUID, divGUID, ObunGUID FROM t_krw_cards WHERE Checked <> 0 ORDER BY ID) DO
    CALL _div_links_Ensure(c.PodzlecGUID, c.divGUID, c.ObunGUID <> '');
    CALL _KRz_Sum(c.krngGUID);
  END FOR;
  -- Last, because everybody waits for the counter.
  FOR c IN (SELECT krngGUID FROM t_krw_cards WHERE Checked <> 0 ORDER BY ID) DO
    CALL _Auto_Num_Draw('pr_krng', 0, '', YEAR(CURRENT_DATE), MONTH(CURRENT_DATE), v_number, v_text);
    UPDATE pr_krng SET NrWewn = v_text WHERE GUID = c.krngGUID;
  END FOR;
  FOR c IN (SELECT DISTINCT PodzlecGUID FROM t_krw_cards WHERE Checked <> 0) DO
    CALL _Cards_Of_Objects(c.PodzlecGUID);
  END FOR;
  DROP TEMPORARY TABLE t_krw_positions;
END //

DELIMITER ;
