-- A work-execution card gives one work centre the operations that it has in a sub-order (zmpo.pr_krpo_GUID names the
-- position that they stand on). A position is an object of the construction: its pieces (Seria), and the hours of all
-- its operations there (TimeCaps). What was done, and every change of the hours, is a row of the log pr_krpo_r.
--
--   status   0 new, 1 begun, 2 finished: all pieces done and exactly its hours used, 3 settled, 4 cancelled
--   logtype  ROZLICZENIE pieces and hours done, PULA hours added, PRINT
--
-- Whoever changes a card locks its row of pr_krng first, and before that the sub-order (pr_TOB_Lock) when he gives
-- operations or takes them away.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_kr_Tool(p_action varchar(100), p_key varchar(50), p3 varchar(255), p4 int,
                                       p5 varchar(255),
                                       p6 varchar(255), p_person_guid varchar(38), p_flag varchar(5))
BEGIN
  DECLARE v_card, v_position varchar(38);
  CASE p_action
  WHEN 'FIND' THEN
    CALL _KRz_Find(p_key, v_card, v_position);
    SELECT v_card AS KrNgGUID;
  WHEN 'EDIT' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_pr_krng (PRIMARY KEY (GUID)) AS SELECT * FROM v_pr_krng WHERE GUID = p_key;
    CREATE OR REPLACE TEMPORARY TABLE t_pr_krpo (PRIMARY KEY (GUID)) AS SELECT * FROM v_pr_krpo WHERE krngGUID = p_key;
  WHEN 'EDIT_krng' THEN
    SELECT K.*, ROUND(100 * K.Progress, 2) AS progress100 FROM v_pr_krng K WHERE K.GUID = p_key;
  WHEN 'DEATAL_krng' THEN
    CALL _KRz_Positions(p_key);
  WHEN 'DELETE_krng' THEN
    CALL _KRz_Delete(p_key);
  WHEN 'CANCEL_krng' THEN
    CALL _KRz_Cancel(p_key);
  WHEN 'PRINT_krng' THEN
    INSERT INTO pr_krpo_r (krngGUID, logtype, DateDone, OsobaGUID)
      SELECT GUID, 'PRINT', NOW(), p_person_guid FROM pr_krng WHERE GUID = p_key;
  ELSE
    CALL _Raise_Unknown_Action('pr_kr_Tool', p_action);
  END CASE;
END //

-- By the number of a card, which is its barcode, or by the visible id of a position or card: these never meet. None
-- begins with 0, as workers' numbers do.
CREATE OR REPLACE PROCEDURE _KRz_Find(p_key varchar(255), OUT p_card varchar(38), OUT p_position varchar(38))
BEGIN
  SET p_key = TRIM(p_key), p_position = '';
  SET p_card = IFNULL((SELECT GUID FROM pr_krng WHERE NrWewn = p_key AND p_key <> '' LIMIT 1), '');
  IF p_card = '' AND p_key REGEXP '^[1-9][0-9]{0,8}$' THEN
    SET p_position = IFNULL((SELECT GUID FROM pr_krpo WHERE IDN = CAST(p_key AS int)), '');
    SET p_card = IFNULL(IF(p_position = '', (SELECT GUID FROM pr_krng WHERE idn = CAST(p_key AS int)),
                           (SELECT krngGUID FROM pr_krpo WHERE GUID = p_position)), '');
  END IF;
END //

CREATE OR REPLACE PROCEDURE _KRz_Positions(p_card varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_pr_krpo_r (PRIMARY KEY (idn), KEY (krpoGUID)) AS
    SELECT r.IDN AS idn, r.krpoGUID, _KRz_Log_Name(r.logtype) AS LogType, r.DateDone,
           CONCAT_WS(' ', o.Nazwisko, o.Imiona) AS NazwiskoImiona, r.Seria, r.SeriaDone,
           IFNULL(ROUND(100 * r.SeriaDone / NULLIF(r.Seria, 0), 2), 0) AS PROGRESS100,
           CONCAT_WS(' - ', g.Symbol, NULLIF(g.Nazwa, g.Symbol)) AS GNIAZDO,
           CONCAT_WS(' - ', b.Nazwa, NULLIF(b.Symbol, b.Nazwa)) AS BRYGADA, r.TimeCaps, r.TimeDone
    FROM pr_krpo_r r LEFT JOIN osoby o ON o.GUID = r.OsobaGUID LEFT JOIN erp_area_nodes g ON g.GUID = r.AreaGUID
      LEFT JOIN erp_workgroups b ON b.GUID = r.WorkgroupGUID
    WHERE r.krngGUID = p_card;
  SELECT p.*, ROUND(100 * p.Progress, 2) AS Progress100, ROUND(p.TimeCaps, 2) AS R_TimeCaps,
         ROUND(p.TimeDone, 2) AS R_TimeDone,
         IFNULL(ROUND(p.TimeDone / NULLIF(p.TimeCaps, 0), 6), 0) AS TimeDoneProc,
         IFNULL(ROUND(100 * p.TimeDone / NULLIF(p.TimeCaps, 0), 2), 0) AS TimeDoneProc100,
         (SELECT GROUP_CONCAT(DATE_FORMAT(r.DateDone, '%d.%m.%Y'), '  ', RPAD(r.LogType, 11, ' '),
                              LPAD(CONCAT(_Pieces_Text(r.SeriaDone), ' szt.'), 11, ' '),
                              LPAD(CONCAT(_Hours_Text(IF(r.TimeCaps = 0, r.TimeDone, r.TimeCaps)), ' h'), 10, ' '),
                              '  ',
                              r.NazwiskoImiona ORDER BY r.idn SEPARATOR '\n')
          FROM t_pr_krpo_r r WHERE r.krpoGUID = p.GUID) AS Log_info
  FROM v_pr_krpo p WHERE p.krngGUID = p_card ORDER BY p.lp_int;
END //

CREATE OR REPLACE FUNCTION _KRz_Log_Name(p_logtype varchar(16)) RETURNS varchar(32) DETERMINISTIC
  RETURN CASE p_logtype WHEN 'PULA' THEN 'Pula godzin' WHEN 'PRINT' THEN 'Wydruk' ELSE 'Rozliczenie' END //

CREATE OR REPLACE FUNCTION _Pieces_Text(p_pieces decimal(18,6)) RETURNS varchar(40) DETERMINISTIC
  RETURN REPLACE(TRIM(TRAILING '.' FROM TRIM(TRAILING '0' FROM p_pieces)), '.', ',') //

-- Only the first to come may go on: whoever waits here sees what he has left.
CREATE OR REPLACE PROCEDURE _KRz_Lock(p_card varchar(38), p_with_operations boolean)
BEGIN
  DECLARE v_status int;
  CALL _Require_Transaction();
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  IF p_with_operations THEN
    CALL pr_TOB_Lock((SELECT PodZlecGUID FROM pr_krng WHERE GUID = p_card));
  END IF;
  SELECT `Status` INTO v_status FROM pr_krng WHERE GUID = p_card FOR UPDATE;
  CASE
    WHEN v_status IS NULL THEN CALL _Raise('Tej karty realizacji pracy już nie ma: ktoś ją usunął.');
    WHEN v_status = 4 THEN CALL _Raise('Ta karta realizacji pracy jest anulowana.');
    ELSE DO 0;
  END CASE;
END //

-- A card on which something was settled stays. What the time clock has registered on another is free for the next
-- import.
CREATE OR REPLACE PROCEDURE _KRz_Delete(p_card varchar(38))
BEGIN
  DECLARE v_entries, v_positions, v_operations int DEFAULT 0;
  DECLARE v_case varchar(38) DEFAULT (SELECT PodZlecGUID FROM pr_krng WHERE GUID = p_card);
  CALL _Require_Transaction();
  CALL pr_TOB_Lock(v_case);
  SELECT GUID INTO p_card FROM pr_krng WHERE GUID = p_card FOR UPDATE;
  SET v_entries = (SELECT COUNT(*) FROM pr_krpo_r WHERE krngGUID = p_card AND logtype <> 'PRINT');
  IF v_entries = 0 THEN
    UPDATE pr_krpo P JOIN zmpo o ON o.pr_krpo_GUID = P.GUID SET o.pr_krpo_GUID = '' WHERE P.krngGUID = p_card;
    SET v_operations = ROW_COUNT();
    DELETE FROM pr_krpo WHERE krngGUID = p_card;
    SET v_positions = ROW_COUNT();
    DELETE FROM pr_krpo_r WHERE krngGUID = p_card;
    UPDATE in_rejestracje r JOIN pr_krwork w ON w.RCP = r.REFERENCE SET r.przeniesiony = 0 WHERE w.kngGUID = p_card;
    DELETE FROM pr_krwork WHERE kngGUID = p_card;
    DELETE FROM pr_krng WHERE GUID = p_card;
    CALL _Operations_Freed(v_case);
  END IF;
  SELECT v_entries = 0 AS `Status`, v_entries AS C_pr_krpo_r, v_positions AS C_krpo, v_operations AS C_zmpo
    FROM DUAL WHERE v_case IS NOT NULL;
END //

-- Operations that nobody has begun get another card; finished ones stay on this one. Those in between would lose what
-- was done or do it twice.
CREATE OR REPLACE PROCEDURE _KRz_Cancel(p_card varchar(38))
BEGIN
  DECLARE v_begun text;
  CALL _KRz_Lock(p_card, TRUE);
  SELECT GROUP_CONCAT(TobSymbolNazwa ORDER BY lp_int SEPARATOR ', ') INTO v_begun
    FROM v_pr_krpo WHERE krngGUID = p_card AND `Status` < 2 AND (SeriaDone <> 0 OR TimeDone <> 0);
  IF v_begun IS NOT NULL THEN
    CALL _Raise(CONCAT('Nie można anulować karty, bo część pracy jest rozpoczęta: ', LEFT(v_begun, 300),
                       '. Rozlicz te pozycje do końca albo wycofaj to, co na nich rozliczono.'));
  END IF;
  UPDATE pr_krpo P JOIN zmpo o ON o.pr_krpo_GUID = P.GUID SET o.pr_krpo_GUID = ''
    WHERE P.krngGUID = p_card AND P.`Status` < 2;
  UPDATE pr_krpo SET `Status` = 4 WHERE krngGUID = p_card AND `Status` < 2;
  UPDATE pr_krng SET `Status` = 4 WHERE GUID = p_card;
  CALL _Operations_Freed((SELECT PodZlecGUID FROM pr_krng WHERE GUID = p_card));
END //

-- A card's progress counts its positions by their hours; without any hours they count alike.
CREATE OR REPLACE PROCEDURE _KRz_Sum(p_card varchar(38))
  UPDATE pr_krng K JOIN (
      SELECT krngGUID, SUM(TimeCaps) AS caps, SUM(TimeDone) AS done, SUM(Progress * TimeCaps) AS weighted,
             AVG(Progress) AS plain,
             SUM(wartosc) AS wartosc, MIN(`Status`) AS lowest, MAX(`Status`) AS highest
      FROM pr_krpo WHERE krngGUID = p_card AND `Status` < 4 GROUP BY krngGUID) P ON P.krngGUID = K.GUID
    SET K.Progress = IF(P.caps = 0, P.plain, P.weighted / P.caps), K.TimeDoneProc = IF(P.caps = 0, 0, P.done / P.caps),
        K.wartosc = P.wartosc, K.`Status` = IF(P.lowest >= 2, P.lowest, P.highest > 0)
    WHERE K.GUID = p_card //

DELIMITER ;
