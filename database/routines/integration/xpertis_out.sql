-- What the outside ERP Xpertis gets: the hours of work-execution cards (out_krz_wyst) and the materials that sub-orders
-- need (out_materialy). It takes them by calls that cannot be undone, so each row remembers how far its call has come:
--
--   stan  0 prepared, 1 sent, its answer not yet known, 2 accepted, 9 refused
--
-- "sending.update.one.before.send" is written before a call and "...after.send" after it. A row that stays at 1 belongs
-- to a program that died or never heard the answer: "sending.select.unanswered" shows it, and "sending.decide" says
-- what a person has found out in Xpertis. One workstation sends at a time, from "prepare" or that question to
-- "sending.end".

DELIMITER //

CREATE OR REPLACE PROCEDURE xpertis_out_krz_wyst(p_action varchar(100), p_case_guid varchar(38), p_id varchar(20),
                                                 p_call varchar(255), p_answer varchar(255))
  CASE p_action
  WHEN 'sending.select.unanswered' THEN
    CALL _Xpertis_Begin('hours');
    SELECT ID, CONCAT(Nr_Zlec, ', karta ', Symbol_Karty, ', pozycja ', Pozycja_oper, ', ', Stanowisko_Pracy, ': ',
                      IF(stan = 1, CONCAT(_Hours_Text(Liczba_Godzin_zreal), ' godz. z dnia ',
                                          DATE_FORMAT(`Data`, '%d.%m.%Y')),
                         CONCAT(_Hours_Text(Liczba_Godzin), ' godz. planu'))) AS opis, IF(stan = 1, '',
                         'plan') AS wywolanie
    FROM out_krz_wyst WHERE 1 IN (stan, stan_planu) AND p_case_guid IN ('', podzlecGUID) ORDER BY ID;
  WHEN 'prepare' THEN CALL _Xpertis_Prepare_Hours(p_case_guid, FALSE);
  WHEN 'prepare.for.all.zlec' THEN CALL _Xpertis_Prepare_Hours('', TRUE);
  WHEN 'sending.select' THEN CALL _Xpertis_Hours_To_Send(p_case_guid, FALSE);
  WHEN 'sending.select.for.all.zlec' THEN CALL _Xpertis_Hours_To_Send('', TRUE);
  WHEN 'sending.update.one.before.send' THEN
    CALL _Xpertis_Check_Turn('hours');
    IF p_call = 'plan' THEN
      UPDATE out_krz_wyst SET stan_planu = 1, sent_at = NOW()
        WHERE ID = p_id AND stan_planu IN (0, 9) AND stan IN (0, 9);
    ELSE
      UPDATE out_krz_wyst SET stan = 1, sent_at = NOW() WHERE ID = p_id AND stan_planu = 2 AND stan IN (0, 9);
    END IF;
    CALL _Xpertis_Check_Row(ROW_COUNT());
  WHEN 'sending.update.one.after.send' THEN
    UPDATE out_krz_wyst SET stan_planu = IF(p_call = 'plan', IF(p_answer = 'ERR', 9, 2), stan_planu),
                            stan = IF(p_call = 'plan', stan, IF(p_answer = 'ERR', 9, 2)) WHERE ID = p_id;
  WHEN 'sending.decide' THEN
    UPDATE out_krz_wyst SET stan_planu = IF(stan_planu = 1, IF(p_answer = 'ERR', 9, 2), stan_planu),
                            stan = IF(stan = 1, IF(p_answer = 'ERR', 9, 2), stan) WHERE ID = p_id;
  WHEN 'sending.end' THEN DO RELEASE_LOCK(_Xpertis_Lock('hours'));
  ELSE CALL _Raise_Unknown_Action('xpertis_out_krz_wyst', p_action);
  END CASE //

CREATE OR REPLACE PROCEDURE xpertis_out_materialy(p_action varchar(100), p_case_guid varchar(38), p_id varchar(20),
                                                  p_call varchar(255), p_answer varchar(255))
  CASE p_action
  WHEN 'sending.select.unanswered' THEN
    CALL _Xpertis_Begin('materials');
    SELECT ID, CONCAT(Nr_Zlec, ': ', CONCAT_WS(', ', NULLIF(Indeks, ''), Nazwa), ', ', _Statement_Amount(Ilosc, 3), ' ',
                      Jednostka) AS opis,
           '' AS wywolanie
    FROM out_materialy WHERE stan = 1 AND podzlecGUID = p_case_guid ORDER BY ID;
  WHEN 'prepare' THEN CALL _Xpertis_Prepare_Materials(p_case_guid);
  WHEN 'sending.select' THEN
    SELECT ID, Nr_Zlec AS xpertis_Nr_Zlec, Asortyment AS xpertis_Asortyment, gatunek AS xpertis_gatunek,
           Indeks AS xpertis_Indeks,
           Nazwa AS xpertis_Nazwa, Jednostka AS xpertis_Jednostka, Ilosc AS xpertis_Ilosc,
           IFNULL(Uwagi, '') AS xpertis_Uwagi
    FROM out_materialy WHERE podzlecGUID = p_case_guid AND stan IN (0, 9) ORDER BY ID;
  WHEN 'sending.update.one.before.send' THEN
    CALL _Xpertis_Check_Turn('materials');
    UPDATE out_materialy SET stan = 1, sent_at = NOW() WHERE ID = p_id AND stan IN (0, 9);
    CALL _Xpertis_Check_Row(ROW_COUNT());
  WHEN 'sending.update.one.after.send' THEN UPDATE out_materialy SET stan = IF(p_answer = 'ERR', 9, 2) WHERE ID = p_id;
  WHEN 'sending.decide' THEN UPDATE out_materialy SET stan = IF(p_answer = 'ERR', 9, 2) WHERE ID = p_id AND stan = 1;
  WHEN 'sending.end' THEN DO RELEASE_LOCK(_Xpertis_Lock('materials'));
  ELSE CALL _Raise_Unknown_Action('xpertis_out_materialy', p_action);
  END CASE //

-- Every entry of the log that has hours is a row. The planned hours of its position go before the first one, and what
-- has been added to them since before the next one: Xpertis adds up what it gets. Rows of which Xpertis has nothing are
-- made anew.
CREATE OR REPLACE PROCEDURE _Xpertis_Prepare_Hours(p_case varchar(38), p_all boolean)
BEGIN
  CALL _Require_Transaction();
  CALL _Xpertis_Begin('hours');
  DELETE FROM out_krz_wyst WHERE (p_all OR podzlecGUID = p_case) AND stan IN (0, 9)
    AND (stan_planu IN (0, 9) OR Liczba_Godzin = 0);
  INSERT INTO out_krz_wyst (krpo_rIDN, podzlecGUID, Nr_Zlec, Symbol_Karty, Pozycja_oper, Stanowisko_Pracy,
                            Liczba_Godzin, stan_planu,
                            Liczba_Godzin_zreal, `Data`)
    SELECT entry, PodzlecGUID, sub_order, card, position, centre, plan, IF(plan = 0, 2, 0), Godziny, Dzien
    FROM (
      SELECT w.Wpis AS entry, w.PodzlecGUID, C.nrwewn AS sub_order, K.NrWewn AS card, IFNULL(P.lp_vc, '') AS position,
             IFNULL(a.Symbol, '') AS centre,
             IF(ROW_NUMBER() OVER (PARTITION BY r.krpoGUID ORDER BY r.IDN) = 1,
                IFNULL(P.TimeCaps, 0) - IFNULL(told.hours, 0), 0) AS plan,
             w.Godziny, w.Dzien
      FROM v_pr_booked_work w
        JOIN pr_krpo_r r ON r.IDN = w.Wpis
        JOIN pr_krng K ON K.GUID = w.KartaGUID
        JOIN crm_commisions C ON C.GUID = w.PodzlecGUID
        LEFT JOIN pr_krpo P ON P.GUID = r.krpoGUID
        LEFT JOIN erp_area_nodes a ON a.GUID = w.AreaGUID
        LEFT JOIN (SELECT e.krpoGUID, SUM(o.Liczba_Godzin) AS hours FROM out_krz_wyst o
                   JOIN pr_krpo_r e ON e.IDN = o.krpo_rIDN
                   GROUP BY e.krpoGUID) told ON told.krpoGUID = r.krpoGUID
      WHERE w.IsKRz = 1 AND w.Godziny <> 0 AND (p_all OR w.PodzlecGUID = p_case)
        AND NOT EXISTS (SELECT 1 FROM out_krz_wyst o WHERE o.krpo_rIDN = w.Wpis)) booked
    ORDER BY entry;
END //

CREATE OR REPLACE PROCEDURE _Xpertis_Hours_To_Send(p_case varchar(38), p_all boolean)
  SELECT ID, Nr_Zlec AS xpertis_Nr_Zlec, Symbol_Karty AS xpertis_Symbol_Karty, Pozycja_oper AS xpertis_Pozycja_oper,
         Stanowisko_Pracy AS xpertis_Stanowisko_Pracy, Liczba_Godzin AS xpertis_Liczba_Godzin, `Data` AS xpertis_Data,
         Liczba_Godzin_zreal AS xpertis_Liczba_Godzin_zreal, stan_planu = 2 AS plan_przyjety
  FROM out_krz_wyst WHERE (p_all OR podzlecGUID = p_case) AND stan IN (0, 9) AND stan_planu <> 1 ORDER BY ID //

-- The mass that is to be drawn from the store for the details, as the statement W5u has it, less what Xpertis has got.
CREATE OR REPLACE PROCEDURE _Xpertis_Prepare_Materials(p_case varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL _Xpertis_Begin('materials');
  DELETE FROM out_materialy WHERE podzlecGUID = p_case AND stan IN (0, 9);
  INSERT INTO out_materialy (podzlecGUID, Nr_Zlec, Asortyment, gatunek, Indeks, Nazwa, Jednostka, Ilosc, Uwagi)
    SELECT p_case, C.nrwewn, d.Asortyment, d.gatunek, d.Indeks, d.Nazwa, d.Jednostka, ROUND(SUM(d.Ilosc), 3), d.Uwagi
    FROM (
      SELECT LEFT(t.Asortyment_Nazwa, 150) AS Asortyment, LEFT(t.ParamA_Str, 150) AS gatunek, t.SymbolTowrNg AS Indeks,
             IFNULL(g.Nazwa, LEFT(TRIM(CONCAT(t.Asortyment_Nazwa, ' ', t.ParamA_Str)), 255)) AS Nazwa,
             'kg' AS Jednostka,
             t.Ilosc_Seria * t.Masa_Komas AS Ilosc, t.Atest_ID_Str AS Uwagi
      FROM v_pr_tob t LEFT JOIN TowrNg g ON g.GUID = t.GUIDTowrNg WHERE t.Case_GUID = p_case AND t.Def_Obj = 3
      UNION ALL
      SELECT Asortyment, gatunek, Indeks, Nazwa, Jednostka, -Ilosc, IFNULL(Uwagi, '') FROM out_materialy
      WHERE podzlecGUID = p_case) d
      JOIN crm_commisions C ON C.GUID = p_case
    GROUP BY d.Asortyment, d.gatunek, d.Indeks, d.Nazwa, d.Jednostka, d.Uwagi
    HAVING ROUND(SUM(d.Ilosc), 3) <> 0
    ORDER BY NATURAL_SORT_KEY(d.Asortyment), d.gatunek, d.Indeks;
END //

-- One workstation at a time: the lock ends with its connection.

CREATE OR REPLACE FUNCTION _Xpertis_Lock(p_what varchar(20)) RETURNS varchar(64) DETERMINISTIC
  RETURN CONCAT(DATABASE(), '.Xpertis.', p_what) //

-- True also for whoever has it already.
CREATE OR REPLACE FUNCTION _Xpertis_Take_Turn(p_what varchar(20)) RETURNS boolean
  RETURN IFNULL(IS_USED_LOCK(_Xpertis_Lock(p_what)) = CONNECTION_ID(), FALSE)
    OR GET_LOCK(_Xpertis_Lock(p_what), 0) = 1 //

CREATE OR REPLACE PROCEDURE _Xpertis_Begin(p_what varchar(20))
  IF @session.CurrOsobaGUID IS NULL THEN
    CALL _Raise('Nikt nie jest zalogowany.');
  ELSEIF NOT _Xpertis_Take_Turn(p_what) THEN
    CALL _Raise('Inne stanowisko wymienia właśnie te dane z Xpertis. Spróbuj za chwilę.');
  END IF //

CREATE OR REPLACE PROCEDURE _Xpertis_Check_Turn(p_what varchar(20))
  IF NOT IFNULL(IS_USED_LOCK(_Xpertis_Lock(p_what)) = CONNECTION_ID(), FALSE) THEN
    CALL _Raise('Połączenie z bazą danych było przerwane. Zacznij wymianę z Xpertis od nowa.');
  END IF //

CREATE OR REPLACE PROCEDURE _Xpertis_Check_Row(p_found int)
  IF p_found = 0 THEN
    CALL _Raise('Ta pozycja została już wysłana do Xpertis.');
  END IF //

DELIMITER ;
