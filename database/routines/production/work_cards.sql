-- A work card (v_pr_work_cards) gives operations of one sub-order to one work centre; zmpo.Commision_GUID names it. Its pool of hours (Duration) is theirs and the
-- changes logged since, its hours done (Work_Duration) are those of its log (crm_log).

DELIMITER //

-- Changes the pool, or books worked hours; pr_KartaPracy_Log_Resume follows in the same save. A finished card takes
-- only corrections (p_correction 1): of two foremen who settle the last hours at once, one hears that it is done.
CREATE OR REPLACE PROCEDURE pr_KartaPracy_Log_Insert(p_card_guid varchar(38), p_duration_change decimal(18,6),
                                                     p_hours decimal(18,6),
                                                     p_area_guid varchar(38), p_correction int, p_date varchar(30))
BEGIN
  DECLARE v_case, v_area, v_department, v_own_department varchar(38);
  DECLARE v_kind, v_status int;
  DECLARE v_pool, v_done decimal(18,6);
  DECLARE v_day date DEFAULT _Day_Of(p_date);
  CALL _Require_Transaction();
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  END IF;
  SELECT case_guid, PodRodzaj, IFNULL(NULLIF(p_area_guid, ''), areaGUID),
         (SELECT divGUID FROM v_pr_centre WHERE GUID = areaGUID), `Status`,
         Duration, Work_Duration
    INTO v_case, v_kind, v_area, v_own_department, v_status, v_pool, v_done
    FROM v_pr_work_cards WHERE GUID = p_card_guid AND deleted = 0 FOR UPDATE;
  SET v_department = (SELECT divGUID FROM v_pr_centre WHERE GUID = v_area AND deleted = 0);
  CASE
    WHEN v_case IS NULL THEN CALL _Raise('Tej karty pracy już nie ma: ktoś ją usunął.');
    WHEN v_day IS NULL THEN CALL _Raise_For('DataRozlicz', 'Podaj datę rozliczenia.');
    WHEN v_day > CURRENT_DATE THEN
      CALL _Raise_For('DataRozlicz', 'Data rozliczenia jest późniejsza niż dzisiejsza.');
    WHEN v_department IS NULL THEN CALL _Raise('Wybierz miejsce, na którym wykonano pracę.');
    WHEN v_status = 3 AND p_correction = 0 THEN
      CALL _Raise('Karta pracy jest już zrealizowana. Zmienić ją może tylko korekta.');
    WHEN ABS(p_hours) >= 100000 OR ABS(p_duration_change) >= 100000 THEN
      CALL _Raise('Tylu godzin nie ma żadna karta. Czy w polu godzin nie zeskanowano numeru?');
    WHEN v_done + p_hours < 0 THEN
      CALL _Raise(CONCAT('Na karcie rozliczono ', _Hours_Text(v_done), ' godz.: nie można wycofać więcej.'));
    WHEN p_duration_change < 0 AND v_pool + p_duration_change < v_done THEN
      CALL _Raise(CONCAT('Z puli karty zostało ', _Hours_Text(GREATEST(v_pool - v_done, 0)),
                         ' godz. technologicznych: nie można odjąć więcej.'));
    ELSE DO 0;
  END CASE;
  -- Neither the card's department nor the one that worked may have closed; "Bez przydziału" belongs to none, and what a
  -- deviation asks for is done after the closing too.
  IF p_hours <> 0 AND v_area <> 'NoName' AND v_kind = 6 THEN
    CALL _div_links_Check_Open(v_case, v_own_department, v_day);
    CALL _div_links_Check_Open(v_case, v_department, v_day);
  END IF;
  INSERT INTO crm_log (guid, commissionguid, osobaguid, modify_date, zmiana_dotyczy, jest, Time_Sheet, time_duration,
                       time_sheet_when, areaGUID, wartosc)
    SELECT _New_GUID(), p_card_guid, @session.CurrOsobaGUID, NOW(6), 'TIME_SHEET',
           IF(p_duration_change = 0, '', 'Zmiana puli godzin'), p_hours, p_duration_change, v_day, v_area,
           IFNULL(ROUND((p_hours + p_duration_change) * SUM(wartnet) / NULLIF(SUM(ilosc), 0), 4), 0)
    FROM v_pr_operations WHERE Commision_GUID = p_card_guid;
  CALL _Event_Money_Changed(v_case);
END //

-- A day as callers write it; NULL for what is none.
CREATE OR REPLACE FUNCTION _Day_Of(p_text varchar(30)) RETURNS date DETERMINISTIC
  RETURN IF(p_text REGEXP '^[12][0-9]{3}-[0-9]{2}-[0-9]{2}', STR_TO_DATE(LEFT(p_text, 10), '%Y-%m-%d'), NULL) //

CREATE OR REPLACE FUNCTION _Hours_Text(p_hours decimal(18,6)) RETURNS varchar(40) DETERMINISTIC
  RETURN _Statement_Amount(p_hours, 2) //

-- Computes a card from its log, or a transfer from its lines. Done is what was said to be done, or has used its pool;
-- that was on the last day somebody worked on it.
CREATE OR REPLACE PROCEDURE pr_KartaPracy_Log_Resume(p_guid varchar(38), p_done boolean)
BEGIN
  DECLARE v_kind int;
  CALL _Require_Transaction();
  SELECT PodRodzaj INTO v_kind FROM crm_commisions WHERE GUID = p_guid AND Rodzaj = 14 FOR UPDATE;
  CASE
    WHEN v_kind IN (6, 7) THEN CALL _Work_Card_Sum(p_guid, p_done);
    WHEN v_kind IN (4, 8) THEN CALL _Transfer_Sum(p_guid);
    ELSE CALL _Raise('Tej karty ani przekazu już nie ma.');
  END CASE;
END //

-- Who saves the lines of a transfer of details.
CREATE OR REPLACE PROCEDURE pr_KartaPracy_Log_Resume_from_zmpo(p_guid varchar(38))
  CALL pr_KartaPracy_Log_Resume(p_guid, FALSE) //

CREATE OR REPLACE PROCEDURE _Work_Card_Sum(p_guid varchar(38), p_done boolean)
BEGIN
  DECLARE v_pool, v_worked, v_pieces, v_value, v_progress decimal(18,6);
  DECLARE v_first, v_last datetime;
  DECLARE v_reopened varchar(38);
  SELECT IFNULL(SUM(hours), 0), IFNULL(SUM(value), 0), IFNULL(SUM(pieces), 0) INTO v_pool, v_value, v_pieces
    FROM (SELECT SUM(hours) AS hours, SUM(value) AS value, MAX(pieces) AS pieces
          FROM (SELECT o.TobGUID, SUM(o.ilosc) AS hours, SUM(o.wartnet) AS value,
                       _TOP_Pieces_Together(SUM(o.pr_ilosc_seria), MAX(o.pr_ilosc_seria), MIN(t.Ilosc_Seria)) AS pieces
                FROM v_pr_operations o JOIN pr_tob t ON t.GUID = o.TobGUID
                WHERE o.Commision_GUID = p_guid GROUP BY o.TobGUID, o.rcpoGUID, o.lp_int) operations
          GROUP BY TobGUID) objects;
  SELECT v_pool + IFNULL(SUM(time_duration), 0), IFNULL(SUM(Time_Sheet), 0),
         MIN(IF(Time_Sheet > 0, time_sheet_when, NULL)),
         MAX(IF(Time_Sheet > 0, time_sheet_when, NULL)) INTO v_pool, v_worked, v_first, v_last
    FROM crm_log WHERE commissionguid = p_guid AND zmiana_dotyczy = 'TIME_SHEET';
  SET v_progress = IF(p_done OR v_worked > 0 AND v_worked >= v_pool, 100,
                      IFNULL(LEAST(99.99, ROUND(100 * v_worked / NULLIF(v_pool, 0), 2)), 0));
  SET v_reopened = (SELECT case_guid FROM crm_commisions WHERE GUID = p_guid AND Progress = 100 AND v_progress < 100);
  UPDATE crm_commisions
    SET Duration = v_pool, Work_Duration = v_worked, pr_ilosc = v_pieces,
        pr_ilosc_work = FLOOR(v_pieces * v_progress / 100),
        Kwota = v_value, Progress = v_progress,
        `Status` = CASE WHEN v_progress = 100 THEN 3 WHEN v_worked > 0 OR `Status` = 3 THEN 2 ELSE `Status` END,
        Work_StartTime = IF(v_worked > 0, v_first, NULL),
        Work_EndTime = IF(v_progress = 100, COALESCE(v_last, Work_EndTime, NOW()), NULL)
    WHERE GUID = p_guid;
  IF v_reopened IS NOT NULL THEN
    CALL _Work_Cards_Follow_Order(v_reopened);
  END IF;
  CALL _Events_Sum(p_guid);
END //

CREATE OR REPLACE PROCEDURE _Transfer_Sum(p_guid varchar(38))
BEGIN
  DECLARE v_pieces, v_received decimal(18,6);
  SELECT IFNULL(SUM(ilosc), 0), IFNULL(SUM(zrealizowano), 0) INTO v_pieces, v_received
    FROM v_pr_received WHERE Commision_GUID = p_guid;
  IF (SELECT `Status` FROM crm_commisions WHERE GUID = p_guid) = 3 THEN
    SET v_received = v_pieces; -- it was confirmed as a whole
  END IF;
  UPDATE crm_commisions
    SET pr_ilosc_work = v_received, Progress = IFNULL(LEAST(100, ROUND(100 * v_received / NULLIF(v_pieces, 0), 2)), 0),
        `Status` = IF(v_received > 0 AND v_received = v_pieces, 3, `Status`)
    WHERE GUID = p_guid;
  CALL _Events_Sum(p_guid);
END //

-- Takes over pieces of a transfer's line. The settlement's number stands in the transfer's log.
CREATE OR REPLACE PROCEDURE pr_Create_oppo_rozlicz_zmpo(p_zmpo_guid varchar(38), p_transfer_guid varchar(38),
                                                        p_number varchar(50),
                                                        p_quantity decimal(18,6))
BEGIN
  DECLARE v_left decimal(18,6);
  DECLARE v_name text;
  CALL _Require_Transaction();
  IF NOT EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = p_transfer_guid AND Rodzaj = 14 AND PodRodzaj IN (4, 8)
                 AND deleted = 0
                 FOR UPDATE) THEN
    CALL _Raise('Tego przekazu już nie ma: ktoś go usunął.');
  END IF;
  SELECT ilosc - zrealizowano, CONCAT_WS(' ', towrsymb, towrnazwa) INTO v_left, v_name
    FROM v_pr_received WHERE GUID = p_zmpo_guid AND Commision_GUID = p_transfer_guid FOR UPDATE;
  IF v_left IS NULL OR p_quantity <= 0 OR p_quantity > v_left THEN
    CALL _Raise(CONCAT('Z pozycji "', IFNULL(v_name, ''), '" można przyjąć najwyżej ', _Hours_Text(IFNULL(v_left, 0)),
                       ' szt.'));
  END IF;
  UPDATE zmpo SET zrealizowano = zrealizowano + p_quantity WHERE GUID = p_zmpo_guid;
  INSERT INTO crm_log (guid, commissionguid, osobaguid, modify_date, zmiana_dotyczy, jest)
    VALUES (_New_GUID(), p_transfer_guid, IFNULL(@session.CurrOsobaGUID, ''), NOW(6), 'ROZLICZENIE',
            CONCAT(p_number, ': ', v_name, ', ', _Hours_Text(p_quantity), ' szt.'));
END //

CREATE OR REPLACE FUNCTION erp_GetNextNr_NumWewn_Simple(p_rodzaj int, p_magazyn int) RETURNS int MODIFIES SQL DATA
BEGIN
  INSERT IGNORE INTO numwewn (Rodzaj, Magazyn) VALUES (p_rodzaj, p_magazyn);
  UPDATE numwewn SET Nr = LAST_INSERT_ID(Nr + 1) WHERE Rodzaj = p_rodzaj AND Magazyn = p_magazyn AND Rok = 0;
  RETURN LAST_INSERT_ID();
END //

-- One card as its windows show it. Whoever looks for a card to work on wants only those that live (p_live 1).
CREATE OR REPLACE PROCEDURE pr_KartyPracy_View(p_idn int, p2 varchar(255), p_live int)
  SELECT C.idn, C.Temat, C.nrwewn, IF(C.PodRodzaj = 7, C.pr_nr_zmiany, 'Nie dotyczy') AS Obun, C.Progress, C.Data,
         g.Symbol AS Gniazdo_Symbol, g.Nazwa AS Gniazdo_Nazwa, g.Wydzial AS Wydzial_Symbol,
         g.NazwaWydzialu AS Wydzial_Nazwa,
         (SELECT GROUP_CONCAT(DISTINCT o.towrsymb ORDER BY o.towrsymb SEPARATOR ' - ') FROM v_pr_operations o
          WHERE o.Commision_GUID = C.GUID) AS Operacje,
         CONCAT_WS(' / ', g.Wydzial, CONCAT_WS(' - ', g.Symbol, g.Nazwa)) AS WydzialMiejsce, s.sevName AS PriorytetLK,
         t.statusName AS StatusStr, C.`Status` AS `status`, C.deleted AS Deleted, C.case_guid AS Case_GUID, C.GUID,
         C.Rodzaj,
         C.PodRodzaj AS Podrodzaj, C.Duration, C.Work_Duration, C.EndTime,
         CAST(0 AS decimal(18,6)) AS Edit_Odstepstwo, CAST(0 AS decimal(18,6)) AS Edit_DurationChange,
         CAST(0 AS decimal(18,6)) AS Edit_czaspracy, CAST(0 AS decimal(18,6)) AS Edit_procent,
         CAST(C.Duration - C.Work_Duration AS decimal(18,6)) AS Edit_pozostalo, CURRENT_DATE AS Edit_DataRozlicz,
         C.areaGUID AS Edit_AreaGUID, IF(l.`Status` > 0, 'Zamknięte', '') AS Div_status, l.Date_close AS Div_Date_close,
         l.Date_close AS Div_Date_LastDay, IFNULL(C.PodRodzaj = 6 AND l.`Status` > 0
                                                  AND CURRENT_DATE > l.Date_close, 0) AS Div_CurrDayIsNotValid
  FROM v_pr_work_cards C
    LEFT JOIN `status` t ON t.statusID = C.`Status`
    LEFT JOIN severity s ON s.sevID = C.Priorytet
    LEFT JOIN v_pr_centre g ON g.GUID = C.areaGUID AND g.deleted = 0
    LEFT JOIN crm_div_links l ON l.commisionGUID = C.case_guid AND l.divGUID = g.divGUID
  WHERE C.idn = p_idn AND (p_live = 0 OR C.deleted = 0) //

-- Cards go with all that was marked before (2), or none of them. Kinds 1 and 11 answer with those that may not:
-- whatever was settled, printed or finished. Other kinds are for those who may delete any card.
CREATE OR REPLACE PROCEDURE pr_KartyPracy_Delete(p_step int, p_idn int, p_kind int, INOUT p_message varchar(255))
BEGIN
  SET p_message = '';
  CREATE TEMPORARY TABLE IF NOT EXISTS t_kp_delete (idn int PRIMARY KEY);
  CASE p_step
    WHEN 2 THEN
      IF p_idn = 0 THEN
        DELETE FROM t_kp_delete;
      ELSE
        INSERT IGNORE INTO t_kp_delete VALUES (p_idn);
      END IF;
    WHEN 1 THEN CALL _Work_Cards_Delete(p_kind IN (1, 11), p_message);
    WHEN 0 THEN DROP TEMPORARY TABLE t_kp_delete;
    ELSE CALL _Raise_Unknown_Action('pr_KartyPracy_Delete', p_step);
  END CASE;
END //

CREATE OR REPLACE PROCEDURE _Work_Cards_Delete(p_only_new boolean, INOUT p_message varchar(255))
BEGIN
  CALL _Require_Transaction();
  FOR c IN (SELECT DISTINCT C.case_guid FROM t_kp_delete d JOIN crm_commisions C ON C.idn = d.idn
            ORDER BY C.case_guid) DO
    CALL pr_TOB_Lock(c.case_guid);
  END FOR;
  CREATE OR REPLACE TEMPORARY TABLE t_kp_going (PRIMARY KEY (GUID)) AS
    SELECT C.GUID, C.idn, C.case_guid, C.nrwewn, C.Temat, C.`Status`, C.Work_Duration, C.pr_TobGUID
    FROM t_kp_delete d JOIN v_pr_work_cards C ON C.idn = d.idn WHERE C.deleted = 0 FOR UPDATE;
  IF p_only_new AND EXISTS (SELECT 1 FROM t_kp_going WHERE `Status` <> 1 OR Work_Duration <> 0) THEN
    SET p_message = 'Karty zostały już wydrukowane, rozliczone lub zakończone.';
  ELSE
    UPDATE t_kp_going g STRAIGHT_JOIN crm_commisions C ON C.GUID = g.GUID SET C.deleted = 1;
    UPDATE t_kp_going g STRAIGHT_JOIN v_pr_operations o ON o.Commision_GUID = g.GUID SET o.Commision_GUID = NULL;
    FOR c IN (SELECT DISTINCT case_guid FROM t_kp_going) DO
      CALL _Operations_Freed(c.case_guid);
      CALL _Event_Money_Changed(c.case_guid);
    END FOR;
  END IF;
  IF p_only_new THEN
    SELECT idn, nrwewn, Temat, (SELECT statusName FROM `status` s WHERE s.statusID = g.`Status`) AS NameStatus,
           Work_Duration
      FROM t_kp_going g WHERE p_message <> '' AND (`Status` <> 1 OR Work_Duration <> 0) ORDER BY idn;
  END IF;
END //

-- Gives operations the pieces of t_top_pieces.
CREATE OR REPLACE PROCEDURE _TOP_Set_Pieces()
BEGIN
  UPDATE t_top_pieces n STRAIGHT_JOIN zmpo o ON o.GUID = n.GUID
    SET o.pr_ilosc_seria = n.pieces, o.ilosc = pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, n.pieces, o.pr_ilosc_add),
        o.wartnet = ROUND(pr_TOP_Hours(o.pr_ilosc_mul, o.pr_ilosc_in, n.pieces, o.pr_ilosc_add) * o.cenanet, 4);
  DROP TEMPORARY TABLE t_top_pieces;
END //

-- Operations have left their cards. Pieces that had come later are no longer apart from the first ones, unless somebody
-- has planned them otherwise. And the object may have fewer by now than stood on the card; operations that the program
-- plans by tonnes or for some pieces have quantities of their own.
CREATE OR REPLACE PROCEDURE _Operations_Freed(p_case_guid varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_top_pieces (PRIMARY KEY (GUID)) AS
    SELECT GUID, ROW_NUMBER() OVER (PARTITION BY nr_first ORDER BY idn) AS nr, pieces
    FROM (SELECT o.GUID, o.idn, MIN(o.idn) OVER one AS nr_first, COUNT(*) OVER one AS together,
                 SUM(o.pr_ilosc_seria) OVER one AS pieces, t.Ilosc_Seria
          FROM v_pr_operations o JOIN pr_tob t ON t.GUID = o.TobGUID
          WHERE o.idnNG = p_case_guid AND o.IsFree
          WINDOW one AS (PARTITION BY o.TobGUID, o.rcpoGUID, o.lp_int, o.areaGUID, o.pr_ilosc_mul, o.pr_ilosc_in,
                                      o.pr_ilosc_add, o.cenanet, o.nr_zmiany, o.uwagi)) o
    WHERE together > 1 AND pieces <= Ilosc_Seria;
  DELETE j, o FROM t_top_pieces j STRAIGHT_JOIN zmpo o ON o.GUID = j.GUID WHERE j.nr > 1;
  CALL _TOP_Set_Pieces();
  CREATE OR REPLACE TEMPORARY TABLE t_top_pieces (PRIMARY KEY (GUID)) AS
    SELECT p.GUID,
           GREATEST(LEAST(p.Planned,
                          t.Ilosc_Seria - SUM(IF(q.GUID <> p.GUID AND (NOT q.IsFree OR q.idn < p.idn), q.Planned, 0))),
                          0) AS pieces,
           SUM(q.OnCards) AS on_cards, p.Planned
    FROM v_pr_pieces p JOIN pr_tob t ON t.GUID = p.TobGUID AND t.Def_Obj IN (2, 3, -2, -3)
      JOIN v_pr_pieces q ON q.TobGUID = p.TobGUID AND q.rcpoGUID = p.rcpoGUID AND q.lp_int = p.lp_int
    WHERE p.Case_GUID = p_case_guid AND p.IsFree AND p.rcpoGUID NOT LIKE 'rcpo\\_%' AND p.Ilosc_Pierwotna = 0
    GROUP BY p.GUID HAVING pieces < p.Planned;
  DELETE n, o FROM t_top_pieces n STRAIGHT_JOIN zmpo o ON o.GUID = n.GUID WHERE n.pieces = 0 AND n.on_cards > 0;
  CALL _TOP_Set_Pieces();
  CALL _Cards_Of_Objects(p_case_guid);
END //

-- Objects name the cards that their operations stand on, as their papers do.
CREATE OR REPLACE PROCEDURE _Cards_Of_Objects(p_case_guid varchar(38))
  UPDATE pr_tob t
    LEFT JOIN (SELECT o.TobGUID, GROUP_CONCAT(DISTINCT IFNULL(C.idn, K.NrWewn)
                                              ORDER BY IFNULL(C.idn, K.idn) SEPARATOR ', ') AS cards
               FROM zmpo o LEFT JOIN crm_commisions C ON C.GUID = o.Commision_GUID
                 LEFT JOIN pr_krpo P ON P.GUID = o.pr_krpo_GUID AND o.pr_krpo_GUID <> ''
                 LEFT JOIN pr_krng K ON K.GUID = P.krngGUID
               WHERE o.idnNG = p_case_guid GROUP BY o.TobGUID) c ON c.TobGUID = t.GUID
    SET t.Numery_Kart = c.cards
    WHERE t.Case_GUID = p_case_guid AND NOT t.Numery_Kart <=> c.cards //

DELIMITER ;
