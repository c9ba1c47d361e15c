-- Events found by a condition, or by their place in the tree. No template is among them, and none that is deleted.

DELIMITER //

CREATE OR REPLACE PROCEDURE crm_Select_Tools(p_action varchar(100), p_event_guid varchar(38), p_condition longtext,
                                             p_person_guid varchar(38), p5 boolean, p6 text, p_detail varchar(5))
BEGIN
  CASE p_action
  WHEN 'CRM_SEARCH' THEN
    CALL _Events_Search(p_condition, p_person_guid);
  WHEN 'CRM_SELECT_DETAILS' THEN
    CALL _Events_Find_Below(p_event_guid, 1);
    CALL _Events_List_Below(p_condition, p_person_guid);
  WHEN 'CRM_SELECT_TREE_DOWN' THEN
    CALL _Events_Find_Below(p_event_guid, 100);
    CALL _Events_List_Below(p_condition, p_person_guid);
  WHEN 'CRM_SELECT_ONE' THEN
    CALL _Events_One(p_event_guid, p_person_guid);
  ELSE
    CALL _Raise_Unknown_Action('crm_Select_Tools', p_action);
  END CASE;
END //

-- The condition names the event "C". It comes first: whoever has seen thousands of events mostly looks for a few.
CREATE OR REPLACE PROCEDURE _Events_Search(p_condition longtext, p_person varchar(38))
BEGIN
  DECLARE v_statement longtext DEFAULT CONCAT(
    'CREATE OR REPLACE TEMPORARY TABLE t_events_found (PRIMARY KEY (GUID)) AS SELECT C.GUID FROM v_crm_live C WHERE ',
    _Check_Condition(p_condition));
  EXECUTE IMMEDIATE v_statement;
  SELECT 0 AS Checked, E.* FROM t_events_found f JOIN v_crm_events E ON E.GUID = f.GUID
  WHERE (SELECT 1 FROM v_crm_visible WHERE commisionGUID = f.GUID AND osobaGUID = p_person LIMIT 1) ORDER BY E.idn DESC;
END //

-- Fills t_events_below with the root and its children and parts, so many levels deep. An event that can be reached in
-- two ways stands there once, as high as it can.
CREATE OR REPLACE PROCEDURE _Events_Find_Below(p_root varchar(38), p_levels int)
BEGIN
  DECLARE v_level int DEFAULT 0;
  DECLARE v_found int;
  CREATE OR REPLACE TEMPORARY TABLE t_events_below (GUID char(38) PRIMARY KEY, Above char(38), Depth int, KEY (Depth));
  INSERT INTO t_events_below VALUES (p_root, '', 0);
  REPEAT
    INSERT IGNORE INTO t_events_below
      SELECT c.GUID, b.GUID, v_level + 1 FROM t_events_below b JOIN v_crm_live c ON c.ParentGUID = b.GUID
      WHERE b.Depth = v_level AND b.GUID <> ''
      UNION ALL
      SELECT c.GUID, b.GUID, v_level + 1 FROM t_events_below b
        JOIN crm_commision_link l ON l.Link_To = b.GUID AND l.Link_Typ = 1 JOIN v_crm_live c ON c.GUID = l.Link_From
      WHERE b.Depth = v_level;
    SET v_found = ROW_COUNT(), v_level = v_level + 1;
  UNTIL v_found = 0 OR v_level >= p_levels END REPEAT;
END //

-- Without a person, whoever is linked to them.
CREATE OR REPLACE PROCEDURE _Events_List_Below(p_condition longtext, p_person varchar(38))
BEGIN
  DECLARE v_statement longtext DEFAULT CONCAT(
    'SELECT 0 AS Checked, C.*, C.KontrahNazwa AS NazwaKontrah, C.RodzajNazwa AS RodzajOpisZdarzenia',
    ' FROM t_events_below b JOIN v_crm_events C ON C.GUID = b.GUID WHERE b.Depth > 0',
    ' AND (? = '''' OR (SELECT 1 FROM v_crm_visible WHERE commisionGUID = C.GUID AND osobaGUID = ? LIMIT 1)',
    IF(_Sees_All_Orders(), ' OR C.Rodzaj = 12)', ')'),
    ' AND ', _Check_Condition(p_condition), ' ORDER BY b.Depth, C.idn');
  EXECUTE IMMEDIATE v_statement USING p_person, p_person;
END //

CREATE OR REPLACE PROCEDURE _Events_One(p_event varchar(38), p_person varchar(38))
  SELECT E.*, ELT(Opoznienie_Status, 'Termin zakończenia upłynął',
                  'Ostateczny termin zakończenia został już przekroczony')
                AS Opoznienie_Text,
         CASE Opoznienie_Status WHEN 0 THEN 0
           ELSE TIMESTAMPDIFF(MINUTE, IF(Opoznienie_Status = 2, DeadLine, GREATEST(EndTime, AGG_EndTime)), NOW()) / 60
           END
           AS Opoznienie_Time
  FROM (SELECT C.*, CASE WHEN `Status` NOT IN (1, 2, 5) THEN 0 WHEN DeadLine < NOW() THEN 2
                         WHEN GREATEST(EndTime, AGG_EndTime) < NOW() THEN 1
                         ELSE 0 END AS Opoznienie_Status
        FROM v_crm_events C
        WHERE GUID = p_event
          AND (p_person = '' OR (SELECT 1 FROM v_crm_visible
                                 WHERE commisionGUID = GUID AND osobaGUID = p_person LIMIT 1))) E //

-- The root and what the person sees below it: with p_down all levels, else the first. An event whose parent he does not
-- see hangs under the root.
CREATE OR REPLACE PROCEDURE crm_GetComsTree(p_mode int, p_root_guid varchar(38), p_person_guid varchar(38), p4 boolean,
                                            p_down int, p6 int)
BEGIN
  CALL _Events_Find_Below(p_root_guid, IF(p_down = 1, 100, 1));
  DELETE FROM t_events_below
    WHERE (SELECT 1 FROM v_crm_visible WHERE commisionGUID = GUID AND osobaGUID = p_person_guid LIMIT 1) IS NULL;
  SELECT C.GUID AS ID, IF(b.Depth = 0, '', IFNULL(a.GUID, p_root_guid)) AS ParentID,
         EXISTS (SELECT 1 FROM t_events_below k WHERE k.Above = b.GUID) AS IsFolder, C.*,
         C.NazwiskoImie AS OsobyPostulujace, C.www_public AS Poufnosc_Info_value,
         (SELECT IF(MAX(poziom = 1), '1', '0') FROM v_crm_visible
          WHERE commisionGUID = C.GUID AND osobaGUID = p_person_guid) AS CzyOdpowiadam,
         (SELECT IF(MAX(poziom = 2), '2', '0') FROM v_crm_visible
          WHERE commisionGUID = C.GUID AND osobaGUID = p_person_guid) AS CzyMoje
  FROM t_events_below b JOIN v_crm_events C ON C.GUID = b.GUID LEFT JOIN t_events_below a ON a.GUID = b.Above
  ORDER BY b.Depth, C.StartTime, C.idn;
END //

DELIMITER ;
