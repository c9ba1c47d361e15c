-- Settling work-execution cards. The foreman enters pieces, hours or changes of the pool in t_edit_pr_krpo_r, a table
-- of his session; here they are checked again against what others have booked meanwhile, and booked, all of them or
-- none.

DELIMITER //

-- One row for each position of a card, or the one position that was asked for; to change the pool of a whole card, one
-- row.
CREATE OR REPLACE PROCEDURE _KRz_Settle_Init(p_key varchar(150), p_day date, p_sign varchar(5), p_level varchar(5))
BEGIN
  DECLARE v_card, v_position varchar(38);
  DECLARE v_caps, v_done decimal(18,6);
  CALL _KRz_Find(p_key, v_card, v_position);
  SELECT SUM(TimeCaps), SUM(TimeDone) INTO v_caps, v_done FROM pr_krpo WHERE krngGUID = v_card AND `Status` < 4;
  CREATE OR REPLACE TEMPORARY TABLE t_edit_pr_krpo_r (
    ID int AUTO_INCREMENT PRIMARY KEY, Checked tinyint, ModifyStatus int, New_TimeDone decimal(18,6),
    New_SeriaDone decimal(18,6), New_TimeCaps decimal(18,6), New_AreaGUID char(38), New_WorkgroupGUID char(38),
    DateDone date, TimeCapsALL decimal(18,6), TimeDoneALL decimal(18,6), Waga decimal(18,6), TimeToDo decimal(18,6),
    TimeToDoRest decimal(18,6), SeriaToDo decimal(18,6), Status_Lock tinyint) AS
  SELECT 0 AS Checked, 0 AS ModifyStatus, 0 AS New_TimeDone, 0 AS New_SeriaDone, 0 AS New_TimeCaps,
         p.AreaGUID AS New_AreaGUID,
         p.WorkgroupGUID AS New_WorkgroupGUID, p_day AS DateDone, p.TobSymbolNazwa AS kp_Tob_SymbolNazwa,
         p.Rys_SymbolNazwa AS kp_Rys_SymbolNazwa, p.Elem_SymbolNazwa AS kp_Elem_SymbolNazwa, p.krngGUID AS KrNgGUID,
         p.GUID AS KrPoGUID, p.IDN AS kp_IDN, p.PodzlecGUID, p.AreaGUID, p.WorkgroupGUID, p.TobGUID AS kp_TobGUID,
         p.Progress AS kp_Progress, ROUND(100 * p.Progress, 2) AS kp_Progress100, p.StatusStr AS kp_StatusStr,
         p.`Status` AS kp_Status, p.TimeCaps AS kp_TimeCaps, p.TimeDone AS kp_TimeDone,
         IFNULL(ROUND(p.TimeDone / NULLIF(p.TimeCaps, 0), 6), 0) AS kp_TimeDoneProc,
         IFNULL(ROUND(100 * p.TimeDone / NULLIF(p.TimeCaps, 0), 2), 0) AS kp_TimeDoneProc100, p.Seria AS kp_Seria,
         p.SeriaDone AS kp_SeriaDone, p.Marszruta_G AS kp_Marszruta_G, p.AsortymentNazwa, p.Gat_Stali AS gat_stali,
         p.Atest AS atest, IF(p_sign = '+', 'PULA', 'ROZLICZENIE') AS LogType, v_caps AS TimeCapsALL,
         (SELECT SUM(x.TimeCaps) FROM pr_krpo x WHERE x.TobGUID = p.TobGUID AND x.`Status` < 4) AS TimeCapsALLTob,
         v_done AS TimeDoneALL,
         (SELECT SUM(x.TimeDone) FROM pr_krpo x WHERE x.TobGUID = p.TobGUID AND x.`Status` < 4) AS TimeDoneALLTob,
         p.Waga,
         LEAST(p.TimeCaps - p.TimeDone,
               IF(p.Seria = 0, p.TimeCaps, ROUND(p.TimeCaps * (p.Seria - p.SeriaDone) / p.Seria, 6))) AS TimeToDo,
         p.TimeCaps - p.TimeDone AS TimeToDoRest, p.Seria - p.SeriaDone AS SeriaToDo, p.Status_Lock
  FROM v_pr_krpo p
  WHERE p.krngGUID = v_card AND v_position IN ('', p.GUID) AND p.`Status` < 4
  ORDER BY p.lp_int;
  IF p_sign = '+' AND p_level = 'Ng' THEN
    DELETE FROM t_edit_pr_krpo_r WHERE ID > 1;
    UPDATE t_edit_pr_krpo_r t JOIN v_pr_krng K ON K.GUID = t.KrNgGUID
      SET t.KrPoGUID = '', t.kp_IDN = 0, t.kp_TobGUID = '', t.kp_Tob_SymbolNazwa = '', t.kp_Rys_SymbolNazwa = '',
          t.kp_Elem_SymbolNazwa = '', t.kp_TimeCaps = v_caps, t.kp_TimeDone = v_done, t.kp_Status = K.`Status`,
          t.kp_StatusStr = K.StatusStr, t.kp_Progress = K.Progress, t.kp_Progress100 = ROUND(100 * K.Progress, 2),
          t.Status_Lock = 0;
  END IF;
END //

CREATE OR REPLACE PROCEDURE _KRz_Settle_Apply()
BEGIN
  CALL _KRz_New_Booking();
  INSERT INTO t_krz_booking (krngGUID, krpoGUID, pieces, hours, pool, area, workgroup, day)
    SELECT KrNgGUID, KrPoGUID, IFNULL(New_SeriaDone, 0), IFNULL(New_TimeDone, 0), IFNULL(New_TimeCaps, 0),
           IFNULL(NULLIF(New_AreaGUID, ''), AreaGUID), IFNULL(New_WorkgroupGUID, ''), DateDone
    FROM t_edit_pr_krpo_r
    WHERE ModifyStatus = 1
      AND (IFNULL(New_SeriaDone, 0) <> 0 OR IFNULL(New_TimeDone, 0) <> 0 OR IFNULL(New_TimeCaps, 0) <> 0);
  CALL _KRz_Book();
END //

-- The pool of one position becomes so many hours.
CREATE OR REPLACE PROCEDURE _KRz_Set_Pool(p_position int, p_hours decimal(18,6))
BEGIN
  DECLARE v_card varchar(38) DEFAULT (SELECT krngGUID FROM pr_krpo WHERE IDN = p_position);
  CALL _KRz_Lock(v_card, FALSE);
  CALL _KRz_New_Booking();
  INSERT INTO t_krz_booking (krngGUID, krpoGUID, pool, area, workgroup, day)
    SELECT krngGUID, GUID, p_hours - TimeCaps, AreaGUID, WorkgroupGUID, CURRENT_DATE
    FROM pr_krpo WHERE IDN = p_position AND TimeCaps <> p_hours;
  CALL _KRz_Book();
END //

-- Makes the empty table of what _KRz_Book is to book. A change of the pool without a position is the whole card's.
CREATE OR REPLACE PROCEDURE _KRz_New_Booking()
  CREATE OR REPLACE TEMPORARY TABLE t_krz_booking (
    krngGUID char(38) NOT NULL, krpoGUID char(38) NOT NULL, pieces decimal(18,6) NOT NULL DEFAULT 0,
    hours decimal(18,6) NOT NULL DEFAULT 0, pool decimal(18,6) NOT NULL DEFAULT 0, area char(38) NOT NULL,
    workgroup char(38) NOT NULL, day date, PRIMARY KEY (krpoGUID)) //

CREATE OR REPLACE PROCEDURE _KRz_Book()
BEGIN
  FOR c IN (SELECT DISTINCT krngGUID FROM t_krz_booking ORDER BY krngGUID) DO
    CALL _KRz_Lock(c.krngGUID, FALSE);
  END FOR;
  CALL _KRz_Share_Pool();
  CALL _KRz_Round_Hours();
  CALL _KRz_Check_Booking();
  INSERT INTO pr_krpo_r (krngGUID, krpoGUID, logtype, DateDone, OsobaGUID, Seria, SeriaDone, TimeCaps, TimeDone,
                         AreaGUID,
                         WorkgroupGUID)
    SELECT P.krngGUID, P.GUID, IF(b.pool <> 0, 'PULA', 'ROZLICZENIE'), b.day, @session.CurrOsobaGUID, P.Seria, b.pieces,
           b.pool,
           b.hours, b.area, b.workgroup
    FROM t_krz_booking b STRAIGHT_JOIN pr_krpo P ON P.GUID = b.krpoGUID ORDER BY P.lp_int;
  INSERT INTO crm_money_changes (GUID) SELECT DISTINCT K.PodZlecGUID FROM t_krz_booking b
    JOIN pr_krng K ON K.GUID = b.krngGUID;
  -- Hours that come back to an empty pool are worth what the operations' are.
  UPDATE t_krz_booking b STRAIGHT_JOIN pr_krpo P ON P.GUID = b.krpoGUID
    SET P.wartosc = P.wartosc + ROUND(b.pool * IFNULL(IF(P.TimeCaps <> 0, P.wartosc / P.TimeCaps,
      (SELECT SUM(o.wartnet) / NULLIF(SUM(o.ilosc), 0) FROM zmpo o WHERE o.pr_krpo_GUID = P.GUID)), 0), 4)
        WHERE b.pool <> 0;
  UPDATE t_krz_booking b STRAIGHT_JOIN pr_krpo P ON P.GUID = b.krpoGUID
    SET P.SeriaDone = P.SeriaDone + b.pieces, P.TimeDone = P.TimeDone + b.hours, P.TimeCaps = P.TimeCaps + b.pool;
  UPDATE t_krz_booking b STRAIGHT_JOIN pr_krpo P ON P.GUID = b.krpoGUID
    SET P.Progress = IFNULL(IF(P.Seria = 0, P.TimeDone / NULLIF(P.TimeCaps, 0), P.SeriaDone / P.Seria), 0),
        P.`Status` = CASE WHEN P.SeriaDone = 0 AND P.TimeDone = 0 THEN 0
                          WHEN P.SeriaDone = P.Seria AND P.TimeDone = P.TimeCaps THEN 2 ELSE 1 END;
  FOR c IN (SELECT DISTINCT krngGUID FROM t_krz_booking) DO
    CALL _KRz_Sum(c.krngGUID);
  END FOR;
  DROP TEMPORARY TABLE t_krz_booking;
END //

-- Hours for a whole card go to its unfinished positions as their pools are; hours taken away, as far as they are
-- unused.
CREATE OR REPLACE PROCEDURE _KRz_Share_Pool()
BEGIN
  DECLARE v_card, v_area varchar(38);
  DECLARE v_change, v_total decimal(18,6);
  DECLARE v_day date;
  SELECT krngGUID, pool, area, day INTO v_card, v_change, v_area, v_day FROM t_krz_booking WHERE krpoGUID = '';
  IF v_card IS NOT NULL THEN
    DELETE FROM t_krz_booking WHERE krpoGUID = '';
    CREATE OR REPLACE TEMPORARY TABLE t_krz_shares (PRIMARY KEY (GUID)) AS
      SELECT GUID, WorkgroupGUID, CAST(SUM(share) OVER (ORDER BY lp_int, IDN) AS decimal(18,6)) AS upto, share
      FROM (SELECT GUID, WorkgroupGUID, lp_int, IDN,
                   IF(v_change < 0, TimeCaps - TimeDone, GREATEST(TimeCaps, 0.01)) AS share
            FROM pr_krpo WHERE krngGUID = v_card AND `Status` < 2 AND Status_Lock = 0) open;
    SELECT SUM(share) INTO v_total FROM t_krz_shares;
    IF IFNULL(v_total, 0) = 0 OR -v_change > v_total THEN
      CALL _Raise(IF(v_change > 0, 'Na tej karcie nie ma już pozycji, którym można dodać godziny.',
                     CONCAT('Z puli tej karty można odjąć najwyżej ', _Hours_Text(IFNULL(v_total, 0)), ' godz.')));
    END IF;
    INSERT INTO t_krz_booking (krngGUID, krpoGUID, pool, area, workgroup, day)
      SELECT v_card, GUID, change_here, v_area, WorkgroupGUID, v_day
      FROM (SELECT GUID, WorkgroupGUID,
                   ROUND(v_change * upto / v_total, 6) - ROUND(v_change * (upto - share) / v_total, 6) AS change_here
            FROM t_krz_shares) shares
      WHERE change_here <> 0;
    DROP TEMPORARY TABLE t_krz_shares;
  END IF;
END //

-- The last piece takes the rest of the hours, and taken back it gives them all back. What a foreman reads has two
-- places: the thousandths behind them follow.
CREATE OR REPLACE PROCEDURE _KRz_Round_Hours()
  UPDATE t_krz_booking b STRAIGHT_JOIN pr_krpo P ON P.GUID = b.krpoGUID
    SET b.hours = CASE
      WHEN b.pieces <> 0 AND P.SeriaDone + b.pieces = P.Seria THEN P.TimeCaps - P.TimeDone
      WHEN b.pieces <> 0 AND P.SeriaDone + b.pieces = 0 THEN -P.TimeDone
      WHEN b.hours = 0 THEN 0
      WHEN ABS(P.TimeDone + b.hours - P.TimeCaps) < 0.01 THEN P.TimeCaps - P.TimeDone
      WHEN ABS(P.TimeDone + b.hours) < 0.01 THEN -P.TimeDone
      ELSE b.hours END //

CREATE OR REPLACE PROCEDURE _KRz_Check_Booking()
BEGIN
  DECLARE v_refusal, v_field text;
  SELECT CONCAT(IFNULL(CONCAT('Pozycja ', P.IDN, ' (', P.TobSymbolNazwa, '): '), ''), reason),
         CONCAT_WS(' ', field, P.IDN)
    INTO v_refusal, v_field
  FROM (SELECT b.krpoGUID,
               CASE WHEN b.day IS NULL OR b.day > CURRENT_DATE THEN 'DateDone'
                    WHEN b.pool <> 0 THEN 'New_TimeCaps'
                    WHEN P.SeriaDone + b.pieces BETWEEN 0 AND P.Seria THEN 'New_TimeDone'
                    ELSE 'New_SeriaDone' END AS field,
               CASE
          WHEN P.GUID IS NULL THEN 'Tej pozycji karty już nie ma: ktoś ją usunął.'
          WHEN P.`Status` > 2 THEN 'jest już rozliczona albo anulowana i nie można jej zmieniać.'
          WHEN P.Status_Lock = 1 THEN 'został przekroczony czas do rozliczenia, pozycja jest zablokowana.'
          WHEN b.day IS NULL THEN 'podaj datę realizacji.'
          WHEN b.day > CURRENT_DATE THEN 'data realizacji jest późniejsza niż dzisiejsza.'
          WHEN P.SeriaDone + b.pieces > P.Seria THEN
            CONCAT('do wykonania zostało ', _Pieces_Text(P.Seria - P.SeriaDone), ' szt., a nie ',
                   _Pieces_Text(b.pieces), '.')
          WHEN P.SeriaDone + b.pieces < 0 THEN
            CONCAT('wykonano ', _Pieces_Text(P.SeriaDone), ' szt., nie można wycofać ', _Pieces_Text(-b.pieces), '.')
          WHEN P.TimeDone + b.hours > P.TimeCaps + b.pool THEN
            CONCAT('w puli zostało ', _Hours_Text(P.TimeCaps - P.TimeDone), ' godz.',
                   IF(b.pool < 0, ' i nie można odjąć więcej.', CONCAT(', a nie ', _Hours_Text(b.hours), '.')))
          WHEN P.TimeDone + b.hours < 0 THEN
            CONCAT('rozliczono ', _Hours_Text(P.TimeDone), ' godz., nie można wycofać ', _Hours_Text(-b.hours), '.')
          END AS reason
        FROM t_krz_booking b LEFT JOIN pr_krpo P ON P.GUID = b.krpoGUID) checked
    LEFT JOIN v_pr_krpo P ON P.GUID = checked.krpoGUID
  WHERE reason IS NOT NULL ORDER BY P.lp_int LIMIT 1;
  IF v_refusal IS NOT NULL THEN
    CALL _Raise_For(v_field, v_refusal);
  END IF;
  -- Of the card's department and of the one that did the work; "Bez przydziału" belongs to none, and what a deviation
  -- asks for is done after the closing too.
  FOR d IN (SELECT DISTINCT K.PodZlecGUID, IF(side.seq = 1, K.divGUID, a.Dzial) AS division, b.day
            FROM t_krz_booking b JOIN pr_krng K ON K.GUID = b.krngGUID JOIN erp_area_nodes a ON a.GUID = b.area
              JOIN seq_1_to_2 side
            WHERE b.area <> 'NoName' AND K.TypKarty <> 'O') DO
    CALL _div_links_Check_Open(d.PodZlecGUID, d.division, d.day);
  END FOR;
END //

-- Locking positions against settlement: what is ticked among those that a sub-order and a department have, or all.
CREATE OR REPLACE PROCEDURE pr_krpo_Status_Lock(p_action varchar(100), p_case_guid varchar(38), p_div_guid varchar(38),
                                                p4 varchar(255), p5 varchar(255))
BEGIN
  SET p_div_guid = _Whole_Department(p_div_guid);
  CASE
  WHEN p_action IN ('LOCK_Prepare', 'UNLOCK_Prepare') THEN
    CREATE OR REPLACE TEMPORARY TABLE t_pr_krpo_Locked_tob (PRIMARY KEY (GUID)) AS
      SELECT 0 AS checked, P.Seria AS Ile_Tob, P.Elem_SymbolNazwa, P.TobSymbolNazwa AS Tob_SymbolNazwa, P.Marszruta_G,
             P.GUID,
             P.PodzlecGUID, K.GUID_Wydzialu AS divGUID, P.Status_Lock, K.NawaWydzial AS Nazwa_Wydzialu,
             P.Rys_SymbolNazwa, K.NrWewn, P.lp_int
      FROM v_pr_krpo P JOIN v_pr_krng K ON K.GUID = P.krngGUID
      WHERE P.Status_Lock = (p_action = 'UNLOCK_Prepare') AND P.`Status` < 3
        AND p_case_guid IN ('', P.PodzlecGUID) AND p_div_guid IN ('', K.GUID_Wydzialu);
  WHEN p_action = 'Apply' THEN
    UPDATE t_pr_krpo_Locked_tob t STRAIGHT_JOIN pr_krpo P ON P.GUID = t.GUID SET P.Status_Lock = 1 - t.Status_Lock
      WHERE t.checked <> 0;
  ELSE
    CALL _Raise_Unknown_Action('pr_krpo_Status_Lock', p_action);
  END CASE;
END //

DELIMITER ;
