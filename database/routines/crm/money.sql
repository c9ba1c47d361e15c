-- What events cost and earn. The definition is v_kwoty_zdarzen and _Order_Labour; the result stands in koszt_wlasny and
-- sprzedaz of the event, from where the tree sums it up (tree.sql), and there lists, cards and papers read it.
--
-- A save of documents or hours only notes the event in crm_money_changes: it must not wait for whoever changes the tree
-- of events. The next who opens a list or card of events has the sums follow.

DELIMITER //

CREATE OR REPLACE PROCEDURE _Event_Money_Changed(p_event varchar(38))
  INSERT INTO crm_money_changes (GUID) SELECT p_event FROM DUAL WHERE p_event <> '' //

-- Whose cost an event's is in the end: the nearest contract's, or else that of the topmost order above it.
CREATE OR REPLACE FUNCTION _Event_Bearer(p_event varchar(38)) RETURNS varchar(38) READS SQL DATA SQL SECURITY INVOKER
  RETURN IFNULL((
    WITH RECURSIVE above AS (
      SELECT GUID, ParentGUID, _Is_Contract(Rodzaj, PodRodzaj) AS is_contract, 0 AS steps FROM crm_commisions
        WHERE GUID = p_event
      UNION ALL
      SELECT P.GUID, P.ParentGUID, _Is_Contract(P.Rodzaj, P.PodRodzaj), a.steps + 1
      FROM above a JOIN crm_commisions P ON P.GUID = a.ParentGUID WHERE NOT a.is_contract AND a.steps < 20)
    SELECT a.GUID FROM above a JOIN zlec z ON z.GUID = a.GUID ORDER BY a.steps DESC LIMIT 1), p_event) //

-- What an event's documents have issued or sold of products that were made (PW, kind 13) for an order, through whatever
-- warehouses they have gone. The order's material and hours have cost them already, so their value is taken off: within
-- a contract off the taker, else off the order.
CREATE OR REPLACE PROCEDURE _Event_Find_Taken(p_event varchar(38))
BEGIN
  DECLARE v_bearer varchar(38) DEFAULT _Event_Bearer(p_event);
  DELETE FROM crm_money_taken WHERE taker = p_event;
  INSERT INTO crm_money_taken (taker, idnoper, zlecenieGUID, koszt)
    WITH RECURSIVE origins AS (
      SELECT STRAIGHT_JOIN idn, idnoper, CAST(koszt AS decimal(38,20)) AS koszt, 0 AS steps FROM v_rozchody_zdarzen
        WHERE zlecenieGUID = p_event
      UNION ALL
      SELECT IFNULL(r.dostawa, w.zrodlo), o.idnoper, CAST(o.koszt * IFNULL(r.wartosc / w.koszt, 1) AS decimal(38,20)),
             o.steps + 1
      FROM origins o JOIN oppo p ON p.idn = o.idn AND p.rodzaj <> 13 JOIN oppo_wycena w ON w.idn = o.idn
        LEFT JOIN oppo_rozchody r ON r.rozchod = w.idn
      WHERE IFNULL(r.dostawa, w.zrodlo) <> 0 AND o.steps < 20) -- goods may go in a circle
    SELECT p_event, o.idnoper, IF(_Event_Bearer(n.zlecenieGUID) = v_bearer, p_event, n.zlecenieGUID) AS borne,
           ROUND(SUM(o.koszt), 2)
    FROM origins o JOIN oppo p ON p.idn = o.idn AND p.rodzaj = 13
      JOIN opng n ON n.GUID = p.idnoper AND n.zlecenieGUID <> ''
    GROUP BY o.idnoper, borne;
END //

-- The events that have taken products which a document brought in from the workshop; other documents have none.
CREATE OR REPLACE PROCEDURE _Event_Money_Taken_From(p_document varchar(38))
  INSERT INTO crm_money_changes (GUID)
    WITH RECURSIVE takers AS (
      SELECT idn FROM oppo WHERE idnoper = p_document AND rodzaj = 13
      UNION SELECT r.rozchod FROM takers t JOIN oppo_rozchody r ON r.dostawa = t.idn
      UNION SELECT w.idn FROM takers t JOIN oppo_wycena w ON w.zrodlo = t.idn)
    SELECT DISTINCT n.zlecenieGUID
    FROM takers t JOIN oppo p ON p.idn = t.idn
      -- with IN or OR all documents would be read
      JOIN mag_kierunek z JOIN opng n ON n.GUID = IF(z.znak = 1, p.idnoper, p.idnoperfin)
    WHERE n.zlecenieGUID <> '' //

-- An event has gone to another contract, with all below it: who bears what was made there, or is taken there, may be
-- another now.
CREATE OR REPLACE PROCEDURE _Event_Money_Moved(p_event varchar(38))
  FOR below IN (WITH RECURSIVE below AS (
                  SELECT GUID FROM crm_commisions WHERE GUID = p_event
                  UNION SELECT C.GUID FROM below b JOIN crm_commisions C ON C.ParentGUID = b.GUID)
                SELECT b.GUID FROM below b JOIN zlec z ON z.GUID = b.GUID) DO
    CALL _Event_Money_Changed(below.GUID);
    FOR made IN (SELECT GUID FROM opng WHERE zlecenieGUID = below.GUID) DO
      CALL _Event_Money_Taken_From(made.GUID);
    END FOR;
  END FOR //

-- The workshop's hours for an order. The brigades' reports and the work cards tell of the same work, so the greater of
-- the two counts: paid hours, overtime at 150 and 200 %, at the rate of the order or else of the workers, or what was
-- booked on the cards.
CREATE OR REPLACE PROCEDURE _Order_Labour(p_order varchar(38), OUT p_reported decimal(18,4), OUT p_booked decimal(18,4))
BEGIN
  SELECT ROUND(IFNULL(SUM(Platne * StawkaZlecenia) / 60, 0), 2) INTO p_reported FROM v_pr_reported
    WHERE PodzlecGUID = p_order;
  SELECT ROUND(IFNULL(SUM(Wartosc), 0), 2) INTO p_booked FROM v_pr_booked_work WHERE PodzlecGUID = p_order;
END //

-- An event's own money, without that of its children. What visits and tasks cost is their performers' business
-- (StoreOwnCost).
CREATE OR REPLACE PROCEDURE _Event_Reckon(p_event varchar(38))
BEGIN
  DECLARE v_cost, v_sold, v_reported, v_booked decimal(18,4);
  SELECT IFNULL(SUM(koszt), 0), IFNULL(SUM(sprzedaz), 0) INTO v_cost, v_sold FROM v_kwoty_zdarzen
    WHERE zlecenieGUID = p_event;
  CALL _Order_Labour(p_event, v_reported, v_booked);
  UPDATE crm_commisions C LEFT JOIN zmng z ON z.GUID = C.GUID AND z.deleted = 0 AND C.Rodzaj = 11 AND C.PodRodzaj = 1
    SET C.koszt_wlasny = IF(C.Rodzaj IN (5, 8), C.koszt_wlasny, v_cost + GREATEST(v_reported, v_booked)),
        C.sprzedaz = v_sold,
        C.Kwota = IFNULL(z.netto, C.Kwota)
    WHERE C.GUID = p_event;
END //

-- Reckons the events in t_reckon, and whoever has made what they take, or had until now.
CREATE OR REPLACE PROCEDURE _Events_Reckon_Found()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_takers (PRIMARY KEY (GUID)) SELECT GUID FROM t_reckon;
  INSERT IGNORE INTO t_reckon SELECT m.zlecenieGUID FROM t_takers t JOIN crm_money_taken m ON m.taker = t.GUID;
  FOR event IN (SELECT GUID FROM t_takers) DO
    CALL _Event_Find_Taken(event.GUID);
  END FOR;
  INSERT IGNORE INTO t_reckon SELECT m.zlecenieGUID FROM t_takers t JOIN crm_money_taken m ON m.taker = t.GUID;
  FOR event IN (SELECT GUID FROM t_reckon) DO
    CALL _Event_Reckon(event.GUID);
  END FOR;
END //

-- An event and all below it from nothing.
CREATE OR REPLACE PROCEDURE _Events_Reckon_Below(p_event varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL crm_LockTree();
  CALL _Events_Find_Below(p_event, 100);
  CREATE OR REPLACE TEMPORARY TABLE t_reckon (PRIMARY KEY (GUID))
    SELECT C.GUID FROM t_events_below b JOIN crm_commisions C ON C.GUID = b.GUID WHERE C.Rodzaj <> 14;
  CALL _Events_Reckon_Found();
  CALL _Events_Sum_Subtree(p_event);
  CALL _Events_Climb(p_event);
  FOR other IN (SELECT r.GUID FROM t_reckon r LEFT JOIN t_events_below b ON b.GUID = r.GUID WHERE b.GUID IS NULL) DO
    CALL _Events_Climb(other.GUID);
  END FOR;
END //

CREATE OR REPLACE PROCEDURE _Events_Reckon_Changed()
BEGIN
  CALL _Require_Transaction();
  CALL crm_LockTree();
  -- Those that a save has only begun to write are not among them.
  CREATE OR REPLACE TEMPORARY TABLE t_money_changes (PRIMARY KEY (idn)) SELECT idn, GUID FROM crm_money_changes;
  CREATE OR REPLACE TEMPORARY TABLE t_reckon (PRIMARY KEY (GUID)) SELECT DISTINCT GUID FROM t_money_changes;
  CALL _Events_Reckon_Found();
  FOR changed IN (SELECT GUID FROM t_reckon) DO
    CALL _Events_Climb(changed.GUID);
  END FOR;
  DELETE c FROM t_money_changes t STRAIGHT_JOIN crm_money_changes c ON c.idn = t.idn;
END //

-- Nobody waits here: while somebody saves events, they are read as they were, and the next reader has them follow.
-- Within a save, others' sums are none of its business.
CREATE OR REPLACE PROCEDURE _Events_Follow_Money()
BEGIN
  DECLARE v_usual, v_error int DEFAULT @@innodb_lock_wait_timeout;
  DECLARE EXIT HANDLER FOR SQLEXCEPTION
  BEGIN
    GET DIAGNOSTICS CONDITION 1 v_error = MYSQL_ERRNO;
    ROLLBACK;
    SET SESSION innodb_lock_wait_timeout = v_usual;
    IF v_error NOT IN (1205, 1213) THEN -- locked, deadlocked
      RESIGNAL;
    END IF;
  END;
  IF NOT @@in_transaction AND EXISTS (SELECT 1 FROM crm_money_changes) THEN
    SET SESSION innodb_lock_wait_timeout = 0;
    START TRANSACTION;
    CALL _Events_Reckon_Changed();
    COMMIT;
    SET SESSION innodb_lock_wait_timeout = v_usual;
  END IF;
END //

-- All that documents or hours name, offers with their goods, and whatever these are a part of.
CREATE OR REPLACE PROCEDURE _All_Event_Money_Changed()
  INSERT INTO crm_money_changes (GUID)
    WITH RECURSIVE money AS (
      SELECT zlecenieGUID AS GUID FROM opng WHERE zlecenieGUID <> ''
      UNION SELECT podzlecGUID FROM akord_drp_ng WHERE podzlecGUID <> ''
      UNION SELECT PodzlecGUID FROM v_pr_booked_work WHERE PodzlecGUID <> ''
      UNION SELECT C.GUID FROM v_crm_live C JOIN zmng z ON z.GUID = C.GUID WHERE C.Rodzaj = 11 AND C.PodRodzaj = 1
      UNION SELECT C.ParentGUID FROM money m JOIN crm_commisions C ON C.GUID = m.GUID WHERE C.ParentGUID <> '')
    SELECT GUID FROM money //

-- A document that leaves an event for another, or is deleted. One that is saved is told of by _Ng_Sum_Documents.
CREATE OR REPLACE TRIGGER opng_money_after_update AFTER UPDATE ON opng FOR EACH ROW
  IF (NEW.zlecenieGUID, NEW.deleted) <> (OLD.zlecenieGUID, OLD.deleted) THEN
    CALL _Event_Money_Changed(OLD.zlecenieGUID);
    CALL _Event_Money_Changed(NEW.zlecenieGUID);
    CALL _Event_Money_Taken_From(NEW.GUID);
  END IF //

CREATE OR REPLACE TRIGGER opng_money_after_delete AFTER DELETE ON opng FOR EACH ROW
  CALL _Event_Money_Changed(OLD.zlecenieGUID) //

-- A rate holds for all the hours that the brigades have reported, but those of months that have been counted.
CREATE OR REPLACE TRIGGER osoby_money_after_update AFTER UPDATE ON osoby FOR EACH ROW
  IF NEW.stawka_h <> OLD.stawka_h THEN
    INSERT INTO crm_money_changes (GUID)
      SELECT DISTINCT n.podzlecGUID FROM akord_drp_po p JOIN akord_drp_ng n ON n.GUID = p.GUID_ng
      WHERE p.GUID_pracownika = NEW.GUID AND n.podzlecGUID <> '';
  END IF //

CREATE OR REPLACE TRIGGER pr_agregator_money_after_update AFTER UPDATE ON pr_agregator FOR EACH ROW
  IF NEW.stawka_min <> OLD.stawka_min THEN
    INSERT INTO crm_money_changes (GUID)
      SELECT DISTINCT podzlecGUID FROM akord_drp_ng
      WHERE data_wykonania >= _Month_Begin(NEW.rok, NEW.mc)
        AND data_wykonania < _Month_Begin(NEW.rok, NEW.mc) + INTERVAL 1 MONTH
        AND podzlecGUID <> '';
  END IF //

DELIMITER ;
