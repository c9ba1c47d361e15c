-- What the cards of events ask about what stands below an event.

DELIMITER //

-- How many children and parts of the event the user sees.
CREATE OR REPLACE PROCEDURE crm_SubComms(p1 int, p_event_guid varchar(38))
  SELECT COUNT(*) AS IleComms
  FROM (SELECT GUID FROM v_crm_live WHERE ParentGUID = p_event_guid AND p_event_guid <> ''
        UNION
        SELECT c.GUID FROM crm_commision_link l JOIN v_crm_live c ON c.GUID = l.Link_From
        WHERE l.Link_To = p_event_guid AND l.Link_Typ = 1) s
  WHERE GUID IN (SELECT commisionGUID FROM v_crm_visible WHERE osobaGUID = @session.CurrOsobaGUID) //

CREATE OR REPLACE PROCEDURE crm_budowy(p_action varchar(100), p_event_guid varchar(38), p3 varchar(255),
                                       p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                       p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'SUM' THEN CALL _Events_Budget(p_event_guid);
  WHEN 'BELOW' THEN CALL _Events_Find_Below(p_event_guid, 100); -- into t_events_below, for lists of what belongs to them
  ELSE CALL _Raise_Unknown_Action('crm_budowy', p_action);
  END CASE;
END //

-- The positions that were written for the events in t_events_below, into t_events_positions. One belongs to the event of its own document, and
-- one of a delivery note that names none to that of its invoice. What corrects a position belongs where that does, whatever its document says.
CREATE OR REPLACE PROCEDURE _Events_Find_Positions()
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_events_positions (PRIMARY KEY (GUID))
    SELECT p.GUID FROM t_events_below b JOIN opng n ON n.zlecenieGUID = b.GUID AND b.GUID <> '' JOIN oppo p ON p.idnoper = n.GUID AND p.guidkorpo = ''
    UNION
    SELECT p.GUID FROM t_events_below b JOIN opng n ON n.zlecenieGUID = b.GUID AND b.GUID <> '' AND n.FVRUdoWZ = 1
      JOIN oppo p ON p.idnoperfin = n.GUID AND p.guidkorpo = '' JOIN opng w ON w.GUID = p.idnoper AND w.zlecenieGUID = '';
  INSERT INTO t_events_positions SELECT k.GUID FROM t_events_positions t JOIN oppo k ON k.guidkorpo = t.GUID;
END //

-- Of an event and all below it: what was sold for it, what was planned, and what it has really cost so far, which is the stock issued to it and
-- the paid hours of the workshop at the rates of their orders.
CREATE OR REPLACE PROCEDURE _Events_Budget(p_event varchar(38))
BEGIN
  CALL _Events_Find_Below(p_event, 100);
  CALL _Events_Find_Positions();
  SELECT
    (SELECT IFNULL(SUM(p.wartnet), 0) FROM t_events_positions t JOIN v_sprzedaz_pozycje p ON p.GUID = t.GUID) AS sprzedaz,
    (SELECT IFNULL(SUM(p.netto), 0) FROM t_events_below b JOIN oppo_budzet p ON p.idnoper = b.GUID AND b.GUID <> '')
      AS netto,
    (SELECT IFNULL(SUM(w.koszt), 0) FROM t_events_below b JOIN v_wydane_na_zlecenia w ON w.zlecenieGUID = b.GUID)
    + (SELECT IFNULL(ROUND(SUM(r.Platne / 60 * z.stawka_godz), 2), 0)
       FROM t_events_below b JOIN v_pr_reported r ON r.PodzlecGUID = b.GUID AND b.GUID <> '' JOIN zlec z ON z.GUID = b.GUID) AS kosztrzeczywisty;
END //

DELIMITER ;
