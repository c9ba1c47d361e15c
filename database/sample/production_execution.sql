-- The cutting shop works with execution cards. Those of the columns are half done: the first drawing is cut, the second one
-- begun.
-- After: operations, teams

DELIMITER //
BEGIN NOT ATOMIC
  DECLARE v_columns char(38) DEFAULT '{60000000-0000-4000-8000-000000000003}';
  DECLARE v_person char(38) DEFAULT @session.CurrOsobaGUID;
  DECLARE v_day date;
  IF NOT EXISTS (SELECT 1 FROM pr_krng) THEN
    SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'mistrz');
    START TRANSACTION;
    CREATE OR REPLACE TEMPORARY TABLE t_krw AS SELECT 'D' AS TypKarty;
    CREATE OR REPLACE TEMPORARY TABLE t_krw_orders AS SELECT v_columns AS GUID, 1 AS Checked;
    CREATE OR REPLACE TEMPORARY TABLE t_krw_stages AS SELECT '' AS Etap, 1 AS Checked;
    CALL _KRz_Wizard_Departments();
    UPDATE t_krw_departments SET Checked = Wydzial = 'W-1';
    CALL _KRz_Wizard_Cards();
    CALL _KRz_Wizard_Issue();
    UPDATE pr_krng SET DataWyst = CURRENT_DATE - INTERVAL 14 DAY + INTERVAL 8 HOUR WHERE PodZlecGUID = v_columns;

    -- Every three days a part of the pieces, on a working day.
    FOR done IN (WITH days (ago, drawing, part) AS (VALUES (11, 'KS-01', 0.5), (8, 'KS-01', 1), (5, 'KS-02', 0.5), (2, 'KS-02', 0.2))
                 SELECT * FROM days) DO
      SET v_day = CURRENT_DATE - INTERVAL done.ago DAY, v_day = v_day - INTERVAL GREATEST(0, WEEKDAY(v_day) - 4) DAY;
      CALL _KRz_New_Booking();
      INSERT INTO t_krz_booking (krngGUID, krpoGUID, pieces, hours, area, workgroup, day)
        SELECT krngGUID, GUID, pieces,
               IF(pieces = Seria - SeriaDone, TimeCaps - TimeDone, ROUND(TimeCaps * pieces / Seria, 2)), AreaGUID,
               WorkgroupGUID, v_day
        FROM (SELECT *, CEILING((Seria - SeriaDone) * done.part) AS pieces FROM v_pr_krpo
              WHERE PodzlecGUID = v_columns AND Rys_SymbolNazwa LIKE CONCAT(done.drawing, ' %')) P WHERE pieces > 0;
      CALL _KRz_Book();
    END FOR;
    FOR card IN (SELECT GUID FROM pr_krng WHERE PodZlecGUID = v_columns) DO
      CALL pr_kr_Tool('PRINT_krng', card.GUID, '', 0, '', '', @session.CurrOsobaGUID, '');
    END FOR;
    COMMIT;
    SET @session.CurrOsobaGUID = v_person;
  END IF;
END //
DELIMITER ;
