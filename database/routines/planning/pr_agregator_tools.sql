-- The month of the brigades' reports: it is settled step by step, and its hours and costs are summed into
-- pr_agregator_godz.
--
-- From "Zamknij raporty brygad" on the reports of the month stay as they are, so the sums stay true. Reports and months
-- lock the month's row, so that nobody adds hours while it is being closed.

DELIMITER //

CREATE OR REPLACE PROCEDURE pr_agregator_tools(p_action varchar(100), p_operation int, p_year int, p_month int,
                                               p5 varchar(255),
                                               p6 varchar(5), p_rate varchar(30), p8 varchar(255),
                                               p_person_guid varchar(38))
BEGIN
  CASE p_action
  WHEN 'SELECT_YEAR_MONTH_CHOICE' THEN
    SELECT CAST(rok AS char(15)) AS Grupa_Rok, rok = YEAR(CURRENT_DATE)
      AND mc = MONTH(CURRENT_DATE) AS ToDay, rok, mc AS Mc,
           rok * 100 + mc AS RokMc, _Month_Name(mc) AS McStr, CONCAT(_Month_Name(mc), ' ', rok) AS RokMcStr,
           `status` AS `Status`,
           alocaltime AS `localtime`, Msg_CurrentState, `status` = 4 AS IsFinish
    FROM v_pr_agregator ORDER BY rok DESC, mc DESC;
  WHEN 'WIZ_INIT' THEN
    SELECT m.rok * 100 + m.mc AS RokMc, m.Msg_CurrentState, m.rok, m.mc, o.ID_Oper AS ID, m.`status` AS Status_Current,
           o.ID_Oper,
           m.Msg_CurrentState AS Msg_Current, o.Msg_Prev_Done, o.Msg_Oper, o.Msg_Group,
           CONCAT('Agregator_', o.ID_Oper) AS Upr_to_ID_Oper,
           NOT (FIND_IN_SET(m.`status`, o.From_Status) > 0
                AND _Holds_Right(CONCAT('Agregator_', o.ID_Oper))) AS InvalidUpr,
           m.stawka_min AS stawka
    FROM v_pr_agregator m JOIN v_pr_agregator_oper o WHERE m.rok = p_year AND m.mc = p_month ORDER BY o.ID_Oper;
  WHEN 'WIZ_GETLOG' THEN
    SELECT czas, useridn, info FROM log WHERE miejsce = 40003 AND czynnosc = 130
      AND guidlink = _Month_Key(p_year, p_month)
    ORDER BY idn DESC;
  WHEN 'SET_STATUS' THEN CALL _Month_Step(p_operation, p_year, p_month, p_rate);
  WHEN 'WIZ_FINISH' THEN SELECT Msg_CurrentState AS MsgTxt FROM v_pr_agregator WHERE rok = p_year AND mc = p_month;
  WHEN 'AGREGATOR_EXECUTE' THEN CALL _Month_Sum_Up(p_year, p_month);
  ELSE
    CALL _Raise_Unknown_Action('pr_agregator_tools', p_action);
  END CASE;
END //

CREATE OR REPLACE FUNCTION _Month_Name(p_month int) RETURNS varchar(20) DETERMINISTIC
  RETURN ELT(p_month, 'Styczeń', 'Luty', 'Marzec', 'Kwiecień', 'Maj', 'Czerwiec', 'Lipiec', 'Sierpień', 'Wrzesień',
             'Październik',
             'Listopad', 'Grudzień') //

-- What the log calls a month.
CREATE OR REPLACE FUNCTION _Month_Key(p_year int, p_month int) RETURNS varchar(20) DETERMINISTIC
  RETURN CONCAT('Agregator ', p_year, '-', LPAD(p_month, 2, '0')) //

-- The month's row, locked. The first report or operation makes it.
CREATE OR REPLACE PROCEDURE _Month_Lock(p_year int, p_month int, OUT p_status int)
BEGIN
  CALL _Require_Transaction();
  IF p_month NOT BETWEEN 1 AND 12 OR p_year NOT BETWEEN 1990 AND 2999 THEN
    CALL _Raise('Wybierz miesiąc.');
  END IF;
  INSERT INTO pr_agregator (rok, mc) VALUES (p_year, p_month) ON DUPLICATE KEY UPDATE rok = pr_agregator.rok;
  SELECT `status` INTO p_status FROM pr_agregator WHERE rok = p_year AND mc = p_month FOR UPDATE;
END //

CREATE OR REPLACE PROCEDURE _Month_Log(p_year int, p_month int, p_text varchar(255))
BEGIN
  DECLARE v_log int;
  CALL log_Insert('INS.Session', v_log, @session.CurrOsobaGUID, '40003', 130, _Month_Key(p_year, p_month), '', p_text,
                  '');
END //

-- One operation, for whoever holds its right, in a month that is ready for it.
CREATE OR REPLACE PROCEDURE _Month_Step(p_operation int, p_year int, p_month int, p_rate varchar(30))
BEGIN
  DECLARE v_status int;
  DECLARE v_name varchar(100) DEFAULT (SELECT Msg_Oper FROM v_pr_agregator_oper WHERE ID_Oper = p_operation);
  IF v_name IS NULL THEN
    CALL _Raise('Nie ma takiej operacji agregatora.');
  ELSEIF NOT _Holds_Right(CONCAT('Agregator_', p_operation)) THEN
    CALL _Raise(CONCAT('Nie masz uprawnień do operacji „', v_name, '”.'));
  END IF;
  CALL _Month_Lock(p_year, p_month, v_status);
  IF NOT EXISTS (SELECT 1 FROM v_pr_agregator_oper WHERE ID_Oper = p_operation
                 AND FIND_IN_SET(v_status, From_Status) > 0) THEN
    CALL _Raise(CONCAT('Operacji „', v_name, '” nie można teraz wykonać. Stan miesiąca: ',
                       (SELECT Msg_CurrentState FROM v_pr_agregator WHERE rok = p_year AND mc = p_month), '.'));
  END IF;
  CASE p_operation
  WHEN 1 THEN
    IF NOT IFNULL(p_rate, '') REGEXP '^[0-9]{1,9}([.][0-9]*)?$' THEN
      CALL _Raise('Minimalna stawka miesięczna musi być liczbą nie mniejszą od zera.');
    END IF;
    UPDATE pr_agregator SET stawka_min = CAST(p_rate AS decimal(18,6)) WHERE rok = p_year AND mc = p_month;
  WHEN 2 THEN
    UPDATE akord_drp_ng SET zamkniety = 1
      WHERE data_wykonania >= _Month_Begin(p_year, p_month)
        AND data_wykonania < _Month_Begin(p_year, p_month) + INTERVAL 1 MONTH;
  WHEN 3 THEN
    CALL _Month_Keep_Rates(_Month_Begin(p_year, p_month), TRUE);
    CALL _Month_Write_Sums(p_year, p_month);
  WHEN 4 THEN -- with what was handed on since they were reckoned
    CALL _Month_Write_Sums(p_year, p_month);
  WHEN 6 THEN -- the brigades correct what the second step had closed
    CALL _Month_Keep_Rates(_Month_Begin(p_year, p_month), FALSE);
    UPDATE akord_drp_ng SET zamkniety = 0
      WHERE data_wykonania >= _Month_Begin(p_year, p_month)
        AND data_wykonania < _Month_Begin(p_year, p_month) + INTERVAL 1 MONTH;
  ELSE
    BEGIN END;
  END CASE;
  UPDATE pr_agregator SET `status` = (SELECT To_Status FROM v_pr_agregator_oper WHERE ID_Oper = p_operation)
    WHERE rok = p_year AND mc = p_month;
  CALL _Month_Log(p_year, p_month, v_name);
END //

CREATE OR REPLACE FUNCTION _Month_Begin(p_year int, p_month int) RETURNS date DETERMINISTIC
  RETURN CAST(CONCAT(p_year, '-', p_month, '-1') AS date) //

-- What an hour of each worker costs stays as it is while the month is counted, whatever he earns later.
CREATE OR REPLACE PROCEDURE _Month_Keep_Rates(p_begin date, p_keep boolean)
BEGIN
  DECLARE v_end date DEFAULT p_begin + INTERVAL 1 MONTH;
  UPDATE akord_drp_ng n JOIN akord_drp_po p ON p.GUID_ng = n.GUID SET p.stawka = NULL
    WHERE n.data_wykonania >= p_begin AND n.data_wykonania < v_end;
  IF p_keep THEN
    CREATE OR REPLACE TEMPORARY TABLE t_month_rates (PRIMARY KEY (GUID)) SELECT GUID, Stawka FROM v_pr_reported
      WHERE Dzien >= p_begin AND Dzien < v_end;
    UPDATE t_month_rates t JOIN akord_drp_po p ON p.GUID = t.GUID SET p.stawka = t.Stawka;
    DROP TEMPORARY TABLE t_month_rates;
  END IF;
  INSERT INTO crm_money_changes (GUID)
    SELECT DISTINCT podzlecGUID FROM akord_drp_ng WHERE data_wykonania >= p_begin AND data_wykonania < v_end
      AND podzlecGUID <> '';
END //

-- The sums alone, at any time until the month is approved.
CREATE OR REPLACE PROCEDURE _Month_Sum_Up(p_year int, p_month int)
BEGIN
  DECLARE v_status int;
  IF NOT _Holds_Right('Agregator_3') THEN
    CALL _Raise('Nie masz uprawnień do naliczania godzin miesiąca.');
  END IF;
  CALL _Month_Lock(p_year, p_month, v_status);
  IF v_status = 4 THEN
    CALL _Raise('Miesiąc jest zatwierdzony: jego godzin nie można naliczyć od nowa.');
  ELSEIF v_status = 3 THEN
    CALL _Month_Keep_Rates(_Month_Begin(p_year, p_month), TRUE);
  END IF;
  CALL _Month_Write_Sums(p_year, p_month);
  CALL _Month_Log(p_year, p_month, 'Agregator');
END //

-- Replaces what was summed before. What a department
-- made of a sub-order is shared out by the hours worked on it; the last row takes the rest.
CREATE OR REPLACE PROCEDURE _Month_Write_Sums(p_year int, p_month int)
BEGIN
  DECLARE v_begin date DEFAULT _Month_Begin(p_year, p_month);
  DELETE FROM pr_agregator_godz WHERE rok = p_year AND mc = p_month;
  CALL _pr_Masses('', v_begin, v_begin + INTERVAL 1 MONTH - INTERVAL 1 DAY);
  CREATE OR REPLACE TEMPORARY TABLE t_month_work AS
    SELECT R.PodzlecGUID AS podzlecGUID, R.divGUID, IFNULL(B.areaGUID, '') AS areaGUID, R.workgroupGUID,
           IF(R.rodzaj IN (5, 6), '', R.PracGUID) AS PracGUID, R.rodzaj, SUM(R.Minuty) / 60 AS godz,
           SUM(R.Nadliczbowe) / 60 AS godz_nadl,
           SUM(R.Nocne) / 60 AS godz_nocne, SUM(R.Platne * R.Stawka) / 60 AS koszt
    FROM v_pr_reported R LEFT JOIN erp_workgroups B ON B.GUID = R.workgroupGUID
    WHERE R.Dzien >= v_begin AND R.Dzien < v_begin + INTERVAL 1 MONTH GROUP BY 1, 2, 3, 4, 5, 6;
  INSERT INTO pr_agregator_godz (rok, mc, podzlecGUID, divGUID, areaGUID, workgroupGUID, PracGUID, rodzaj, godz,
                                 godz_nadl,
                                 godz_nocne, koszt, masa)
    SELECT p_year, p_month, w.podzlecGUID, w.divGUID, w.areaGUID, w.workgroupGUID, w.PracGUID, w.rodzaj, w.godz,
           w.godz_nadl,
           w.godz_nocne, w.koszt,
           IFNULL(ROUND(m.mass_Okres * w.upto / w.total, 6) - ROUND(m.mass_Okres * (w.upto - w.godz) / w.total, 6), 0)
    FROM (SELECT t.*, SUM(godz) OVER (PARTITION BY podzlecGUID, divGUID
                                      ORDER BY workgroupGUID, PracGUID, rodzaj, areaGUID
                                      ROWS UNBOUNDED PRECEDING) AS upto,
                 NULLIF(SUM(godz) OVER (PARTITION BY podzlecGUID, divGUID), 0) AS total FROM t_month_work t) w
      LEFT JOIN t_pr_masses m ON m.PodzlecGUID = w.podzlecGUID AND m.divGUID = w.divGUID;
  INSERT INTO pr_agregator_godz (rok, mc, podzlecGUID, divGUID, masa)
    SELECT p_year, p_month, m.PodzlecGUID, m.divGUID, m.mass_Okres FROM t_pr_masses m
    WHERE m.mass_Okres <> 0 AND NOT EXISTS (SELECT 1 FROM t_month_work t
                                            WHERE t.podzlecGUID = m.PodzlecGUID AND t.divGUID = m.divGUID
                                            GROUP BY t.divGUID HAVING SUM(t.godz) <> 0);
  DROP TEMPORARY TABLE t_month_work;
END //

-- What was made in an approved month stays as it was summed up. Nobody approves it before the caller's transaction ends.
CREATE OR REPLACE PROCEDURE _Month_Check_Approved(p_day date)
  IF (SELECT `status` FROM pr_agregator WHERE rok = YEAR(p_day) AND mc = MONTH(p_day) LOCK IN SHARE MODE) = 4 THEN
    CALL _Raise_For('data', CONCAT('Miesiąc ', _Month_Name(MONTH(p_day)), ' ', YEAR(p_day),
                                   ' jest zatwierdzony: jego przekazy już się nie zmieniają.'));
  END IF //

-- Whoever saves a report calls this in the same transaction, with the day that it has now: its month must be open, and
-- so must the report.
CREATE OR REPLACE PROCEDURE pr_drp_Check_Open(p_report_guid varchar(38), p_day date)
BEGIN
  DECLARE v_status int;
  CALL _Month_Lock(YEAR(p_day), MONTH(p_day), v_status);
  IF v_status >= 2 THEN
    CALL _Raise(CONCAT('Miesiąc ', _Month_Name(MONTH(p_day)), ' ', YEAR(p_day),
                       ' jest rozliczony: jego raportów nie można już zmieniać.'));
  ELSEIF (SELECT zamkniety FROM akord_drp_ng WHERE GUID = p_report_guid FOR UPDATE) = 1 THEN
    CALL _Raise('Zapis zamknięty nie podlega edycji');
  END IF;
  CALL _Report_Costs(p_report_guid); -- the order that it may leave
END //

-- A report's hours are part of what the order costs.
CREATE OR REPLACE PROCEDURE _Report_Costs(p_report_guid varchar(38))
  INSERT INTO crm_money_changes (GUID) SELECT podzlecGUID FROM akord_drp_ng
    WHERE GUID = p_report_guid AND podzlecGUID <> '' //

-- Called when it is written: nobody has more hours than the day, over all of its reports. Answers who has, and nobody
-- else; the report isn't saved then.
CREATE OR REPLACE PROCEDURE pr_drp_Check_Hours(p_report_guid varchar(38))
BEGIN
  CALL _Report_Costs(p_report_guid);
  SELECT w.GUID_pracownika, CONCAT(O.Nazwisko, ' ', O.Imiona, ' ma w raportach tego dnia ', w.minutes DIV 60,
                                   ' godz. ', w.minutes MOD 60, ' min.') AS refusal
    FROM (SELECT P.GUID_pracownika, SUM(P.godz + P.GodzNocne + P.godz150 + P.godz200) AS minutes
          FROM akord_drp_ng N JOIN akord_drp_po P ON P.GUID_ng = N.GUID
          WHERE N.data_wykonania = (SELECT data_wykonania FROM akord_drp_ng WHERE GUID = p_report_guid)
            AND P.GUID_pracownika IN (SELECT GUID_pracownika FROM akord_drp_po WHERE GUID_ng = p_report_guid)
          GROUP BY P.GUID_pracownika HAVING minutes > 24 * 60 LIMIT 1) w JOIN osoby O ON O.GUID = w.GUID_pracownika;
END //

-- Answers whether there was an open report without workers, which is gone now.
CREATE OR REPLACE PROCEDURE pr_drp_Delete_Empty(p_report_guid varchar(38))
BEGIN
  DELETE FROM akord_drp_ng WHERE GUID = p_report_guid AND zamkniety = 0
    AND NOT EXISTS (SELECT 1 FROM akord_drp_po WHERE GUID_ng = p_report_guid);
  SELECT ROW_COUNT() AS gone;
END //

-- Opens a closed report again.
CREATE OR REPLACE PROCEDURE pr_drp_Open(p_report_guid varchar(38))
BEGIN
  DECLARE v_status int;
  DECLARE v_day date DEFAULT (SELECT data_wykonania FROM akord_drp_ng WHERE GUID = p_report_guid);
  IF NOT _Holds_Right('PL_KD_AKORD_DRP_OTWORZ') THEN
    CALL _Raise('Nie masz uprawnień do otwierania raportów brygad.');
  END IF;
  CALL _Month_Lock(YEAR(v_day), MONTH(v_day), v_status);
  IF v_status >= 2 THEN
    CALL _Raise(CONCAT('Miesiąc ', _Month_Name(MONTH(v_day)), ' ', YEAR(v_day),
                       ' jest rozliczony: jego raportów nie można otworzyć.'));
  END IF;
  UPDATE akord_drp_ng SET zamkniety = 0 WHERE GUID = p_report_guid;
END //

DELIMITER ;
