-- A department's share in a sub-order (crm_div_links) is open from its first card until the department closes it. From
-- the day after Date_close it books nothing more on the sub-order.
--
-- Whoever makes a card calls _div_links_Ensure; whoever books hours or pieces on one calls _div_links_Check_Open first,
-- in the same transaction. Both take the department of the card's work centre, or '' when there is none; the share is
-- that of the whole department, with its bays.

DELIMITER //

CREATE OR REPLACE FUNCTION _Whole_Department(p_div_guid varchar(38)) RETURNS char(38) DETERMINISTIC READS SQL DATA
  RETURN IFNULL((SELECT GUID_Wydzialu FROM v_pr_division WHERE GUID = p_div_guid), p_div_guid) //

CREATE OR REPLACE PROCEDURE pr_div_links_Tool(p_action varchar(100), p_case_guid varchar(38), p_div_guid varchar(38),
                                              p_date varchar(30), p5 varchar(255), p6 varchar(255), p7 varchar(255))
  CASE p_action
    WHEN 'CLOSE' THEN CALL _div_links_Close(p_case_guid, _Whole_Department(p_div_guid),
                                            CAST(NULLIF(p_date, '') AS date));
    WHEN 'REOPEN' THEN
      UPDATE crm_div_links SET `Status` = 0, Date_close = NULL
        WHERE commisionGUID = p_case_guid AND divGUID = _Whole_Department(p_div_guid);
    ELSE CALL _Raise_Unknown_Action('pr_div_links_Tool', p_action);
  END CASE //

-- The open row of a department that gets its first card. One that has closed stays closed, and gets cards of deviations
-- alone: nobody could settle others.
CREATE OR REPLACE PROCEDURE _div_links_Ensure(p_case_GUID char(38), p_div_GUID char(38), p_deviation boolean)
  IF IFNULL(p_case_GUID, '') <> '' AND IFNULL(p_div_GUID, '') <> '' THEN
    IF NOT p_deviation THEN
      CALL _div_links_Check_Open(p_case_GUID, p_div_GUID, CURRENT_DATE);
    END IF;
    INSERT INTO crm_div_links (commisionGUID, divGUID) VALUES (p_case_GUID, _Whole_Department(p_div_GUID))
      ON DUPLICATE KEY UPDATE divGUID = crm_div_links.divGUID;
  END IF //

-- Refuses work of that day when the department has closed before it, but not to whoever may settle the cards of closed
-- departments. Work that goes to "Bez przydziału" is nobody's: call this with '' as the department. The department
-- cannot close until the caller's transaction has ended.
CREATE OR REPLACE PROCEDURE _div_links_Check_Open(p_case_GUID char(38), p_div_GUID char(38), p_day date)
BEGIN
  DECLARE v_department char(38) DEFAULT _Whole_Department(p_div_GUID);
  DECLARE v_closed date DEFAULT (SELECT Date_close FROM crm_div_links
    WHERE commisionGUID = p_case_GUID AND divGUID = v_department AND `Status` > 0 LOCK IN SHARE MODE);
  IF IFNULL(p_day, CURRENT_DATE) > v_closed AND NOT _Holds_Right('PrzetwarzanieZamkKart') THEN
    CALL _Raise(CONCAT('Wydział ', (SELECT Symbol FROM erp_division_schema WHERE GUID = v_department),
                       ' zamknął zlecenie ', (SELECT nrwewn FROM crm_commisions WHERE GUID = p_case_GUID), ' z dniem ',
                       DATE_FORMAT(v_closed, '%d.%m.%Y'), ' i nie może już nic na nie rozliczyć.'));
  END IF;
END //

-- A month is closed by its first day. Work that was booked later in it then moves the closing day to the last of it.
-- That of deviations may follow the closing.
CREATE OR REPLACE PROCEDURE _div_links_Close(p_case_guid varchar(38), p_div_guid varchar(38), p_day date)
BEGIN
  DECLARE v_last date;
  CALL _Require_Transaction();
  IF p_day IS NULL OR NOT EXISTS (SELECT 1 FROM erp_division_schema WHERE GUID = p_div_guid)
     OR NOT EXISTS (SELECT 1 FROM crm_commisions WHERE GUID = p_case_guid) THEN
    CALL _Raise('Aby zamknąć zlecenie, wskaż podzlecenie, wydział i dzień zamknięcia.');
  END IF;
  -- Bookings hold this row, so that none is overlooked.
  INSERT INTO crm_div_links (commisionGUID, divGUID, `Status`, Date_close) VALUES (p_case_guid, p_div_guid, 1, p_day)
    ON DUPLICATE KEY UPDATE `Status` = 1, Date_close = p_day;
  SET v_last = (SELECT MAX(w.Dzien) FROM v_pr_booked_work w JOIN v_pr_centre a ON a.GUID = w.AreaGUID
                WHERE w.PodzlecGUID = p_case_guid AND a.divGUID = p_div_guid AND NOT w.IsOBUN
                  AND (w.Godziny <> 0 OR w.Sztuk <> 0));
  IF v_last > p_day THEN
    IF DAY(p_day) > 1 OR v_last > LAST_DAY(p_day) THEN
      CALL _Raise(CONCAT('Nie można zamknąć zlecenia ', (SELECT nrwewn FROM crm_commisions WHERE GUID = p_case_guid),
                         ' na wydziale ', (SELECT Symbol FROM erp_division_schema WHERE GUID = p_div_guid), ' z dniem ',
                         DATE_FORMAT(p_day, '%d.%m.%Y'), ': ostatnią pracę rozliczono ',
                         DATE_FORMAT(v_last, '%d.%m.%Y'),
                         '.'));
    END IF;
    UPDATE crm_div_links SET Date_close = v_last WHERE commisionGUID = p_case_guid AND divGUID = p_div_guid;
  END IF;
END //

-- Closing and reopening in bulk, by transfers: a department is done with what it has passed on.
CREATE OR REPLACE PROCEDURE crm_div_links_CloseOpen_tool(p_action varchar(100), p2 varchar(255), p3 varchar(255),
                                                         p4 varchar(255), p5 varchar(255), p6 varchar(255),
                                                         p7 varchar(255))
  CASE p_action
    WHEN 'SELECT.Opened.na.podstawie.zrealizowanych.przekazow' THEN CALL _div_links_Candidates(0);
    WHEN 'SELECT.Closed.na.podstawie.zrealizowanych.przekazow' THEN CALL _div_links_Candidates(1);
    WHEN 'APPLY.Close' THEN
      CALL _Require_Transaction();
      FOR c IN (SELECT PodzlecGUID, divGUID FROM t_crm_div_links_kandydaci_do_close_open WHERE checked <> 0
                ORDER BY PodzlecGUID, divGUID) DO
        CALL _div_links_Close(c.PodzlecGUID, c.divGUID, CURRENT_DATE);
      END FOR;
    WHEN 'APPLY.Open' THEN
      UPDATE crm_div_links l JOIN t_crm_div_links_kandydaci_do_close_open c
          ON c.PodzlecGUID = l.commisionGUID AND c.divGUID = l.divGUID AND c.checked <> 0
        SET l.`Status` = 0, l.Date_close = NULL;
    ELSE CALL _Raise_Unknown_Action('crm_div_links_CloseOpen_tool', p_action);
  END CASE //

-- Open departments all of whose transfers have been received, or closed ones that again have some on the way.
CREATE OR REPLACE PROCEDURE _div_links_Candidates(p_closed boolean)
  CREATE OR REPLACE TEMPORARY TABLE t_crm_div_links_kandydaci_do_close_open (PRIMARY KEY (PodzlecGUID, divGUID)) AS
    SELECT 0 AS checked, C.nrwewn AS NrWewn, IFNULL(z.nr_zlecenia, C.nrwewn) AS Nr_Sprawy, d.Nazwa AS Wydzial_Nazwa,
           d.Symbol AS Wydzial_Symbol, l.commisionGUID AS PodzlecGUID, l.divGUID
    FROM crm_div_links l
      JOIN crm_commisions C ON C.GUID = l.commisionGUID AND C.deleted = 0
      JOIN erp_division_schema d ON d.GUID = l.divGUID
      LEFT JOIN zlec z ON z.GUID = C.GUID
      JOIN (SELECT caseguid, DivisionGUIDFrom, MAX(`Status` <> 3) AS on_the_way FROM v_pr_moved
            GROUP BY caseguid, DivisionGUIDFrom) p
        ON p.caseguid = l.commisionGUID AND p.DivisionGUIDFrom = l.divGUID AND p.on_the_way = p_closed
    WHERE (l.`Status` > 0) = p_closed //

DELIMITER ;
