-- What the cards of events ask about what stands below an event.

DELIMITER //

-- How many children and parts of the event the user sees.
CREATE OR REPLACE PROCEDURE crm_SubComms(p1 int, p_event_guid varchar(38))
  SELECT COUNT(*) AS IleComms
  FROM (SELECT GUID, Rodzaj FROM v_crm_live WHERE ParentGUID = p_event_guid AND p_event_guid <> ''
        UNION
        SELECT c.GUID, c.Rodzaj FROM crm_commision_link l JOIN v_crm_live c ON c.GUID = l.Link_From
        WHERE l.Link_To = p_event_guid AND l.Link_Typ = 1) s
  WHERE (SELECT 1 FROM v_crm_visible WHERE commisionGUID = GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1)
    OR Rodzaj = 12 AND (SELECT _Sees_All_Orders()) //

CREATE OR REPLACE PROCEDURE crm_budowy(p_action varchar(100), p_event_guid varchar(38), p3 varchar(255),
                                       p4 varchar(255), p5 varchar(255), p6 varchar(255), p7 varchar(255),
                                       p8 varchar(255))
BEGIN
  CASE p_action
  WHEN 'SUM' THEN CALL _Events_Budget(p_event_guid);
  WHEN 'RECKON' THEN CALL _Events_Reckon_Below(p_event_guid);
  WHEN 'FOLLOW' THEN CALL _Events_Follow_Money(); -- before anybody reads events
  -- into t_events_below, for lists of what belongs to them
  WHEN 'BELOW' THEN CALL _Events_Find_Below(p_event_guid, 100);
  WHEN 'GOODS' THEN CALL _Events_Find_Positions(p_event_guid);
  ELSE CALL _Raise_Unknown_Action('crm_budowy', p_action);
  END CASE;
END //

-- The positions of documents that belong to an event and to all below it, into t_positions_below.
CREATE OR REPLACE PROCEDURE _Events_Find_Positions(p_event varchar(38))
BEGIN
  DECLARE v_event varchar(38);
  CALL _Events_Find_Below(p_event, 100);
  CREATE OR REPLACE TEMPORARY TABLE t_positions_below (idn int NOT NULL);
  FOR below IN (SELECT GUID FROM t_events_below WHERE GUID <> '') DO
    SET v_event = below.GUID; -- with a field of the cursor the server would read the positions of all events
    INSERT INTO t_positions_below (idn) SELECT idn FROM v_pozycje_zdarzen WHERE zlecenieGUID = v_event;
  END FOR;
END //

-- What was sold for an event and all below it, what was planned, and what it has really cost so far.
CREATE OR REPLACE PROCEDURE _Events_Budget(p_event varchar(38))
BEGIN
  CALL _Events_Follow_Money();
  CALL _Events_Find_Below(p_event, 100);
  SELECT IFNULL(SUM(C.sprzedaz), 0) AS sprzedaz, IFNULL(SUM(C.koszt_wlasny), 0) AS kosztrzeczywisty,
         (SELECT IFNULL(SUM(p.netto), 0) FROM t_events_below b
          JOIN oppo_budzet p ON p.idnoper = b.GUID AND b.GUID <> '') AS netto
  FROM t_events_below b JOIN crm_commisions C ON C.GUID = b.GUID;
END //

DELIMITER ;
