-- The hours and masses of sub-orders, once for all that shows them: the list of sub-orders to close, the analysis of
-- work centres, the statements Z. Technical hours are the pools of the cards, worked hours what was booked on them;
-- reports of the brigades tell of overtime and of who worked. A period counts cards by the day of their issue.

DELIMITER //

-- A day as a call writes it. Day 0 of the old calendar, or none, leaves a period open.
CREATE OR REPLACE FUNCTION _Period_Day(p_day varchar(30), p_otherwise date) RETURNS date DETERMINISTIC
  RETURN IF(IFNULL(p_day, '') IN ('', '1899-12-30'), p_otherwise, CAST(p_day AS date)) //

-- t_pr_hours: a row for each sub-order and work centre, of one sub-order or (p_case '') of all.
CREATE OR REPLACE PROCEDURE _pr_Hours(p_case varchar(38), p_from varchar(30), p_to varchar(30))
BEGIN
  DECLARE v_from date DEFAULT _Period_Day(p_from, '1000-01-01');
  DECLARE v_to date DEFAULT _Period_Day(p_to, '9999-12-31');
  CREATE OR REPLACE TEMPORARY TABLE t_pr_hours (PRIMARY KEY (PodzlecGUID, AreaGUID)) AS
  SELECT SQL_BIG_RESULT x.PodzlecGUID, x.AreaGUID, IFNULL(MAX(a.divGUID), '') AS divGUID,
         SUM(x.seria) AS Seria, SUM(x.seria_done) AS SeriaDone, SUM(IF(x.IsOBUN, 0, x.caps)) AS Caps,
         SUM(IF(x.IsOBUN, x.caps, 0)) AS CapsOBUN,
         SUM(IF(x.IsOBUN, 0, x.done)) AS Done, SUM(IF(x.IsOBUN, x.done, 0)) AS DoneOBUN,
         SUM(IF(x.IsOBUN, 0, x.value_caps)) AS Value,
         SUM(IF(x.IsOBUN, x.value_caps, 0)) AS ValueOBUN, SUM(x.value_done) AS ValueDone,
         SUM(IF(x.IsKRz, x.cards, 0)) AS krz_C, SUM(IF(x.IsKRz, x.finished, 0)) AS krz_C_Done,
         SUM(IF(x.IsKRz, 0, x.cards)) AS kpr_C,
         SUM(IF(x.IsKRz AND NOT x.IsOBUN, x.caps, 0)) AS krz_TimeCaps,
         SUM(IF(x.IsKRz AND x.IsOBUN, x.caps, 0)) AS krz_TimeCapsOBUN,
         SUM(IF(x.IsKRz AND NOT x.IsOBUN, x.done, 0)) AS krz_TimeDone,
         SUM(IF(x.IsKRz AND x.IsOBUN, x.done, 0)) AS krz_TimeDoneOBUN,
         SUM(IF(x.within, x.seria, 0)) AS Seria_Okres, SUM(IF(x.within, x.seria_done, 0)) AS SeriaDone_Okres,
         SUM(IF(x.within AND NOT x.IsOBUN, x.caps, 0)) AS Caps_Okres,
         SUM(IF(x.within AND x.IsOBUN, x.caps, 0)) AS CapsOBUN_Okres,
         SUM(IF(x.within AND NOT x.IsOBUN, x.done, 0)) AS Done_Okres,
         SUM(IF(x.within AND x.IsOBUN, x.done, 0)) AS DoneOBUN_Okres,
         SUM(IF(x.within, x.value_caps, 0)) AS Value_Okres, SUM(IF(x.within, x.value_done, 0)) AS ValueDone_Okres
  FROM (
    SELECT C.case_guid AS PodzlecGUID, C.areaGUID AS AreaGUID, 0 AS IsKRz, C.PodRodzaj = 7 AS IsOBUN,
           DATE(C.Data) BETWEEN v_from AND v_to AS within,
           1 AS cards, C.Progress = 100 AS finished, C.pr_ilosc AS seria, C.pr_ilosc_work AS seria_done,
           C.Duration AS caps, 0 AS done,
           C.Kwota AS value_caps, 0 AS value_done
    FROM v_pr_work_cards C WHERE C.deleted = 0 AND p_case IN ('', C.case_guid)
    UNION ALL
    SELECT K.PodZlecGUID, P.AreaGUID, 1, P.IsOBUN, DATE(K.DataWyst) BETWEEN v_from AND v_to, COUNT(*),
           SUM(P.`Status` >= 2), SUM(P.Seria), 0,
           SUM(P.TimeCaps), 0, SUM(P.wartosc), 0
    FROM pr_krng K JOIN pr_krpo P ON P.krngGUID = K.GUID AND P.`Status` < 4 WHERE p_case IN ('', K.PodZlecGUID)
    GROUP BY 1, 2, 4, 5
    UNION ALL
    -- Summed first: years of bookings would make a table too large for the memory.
    SELECT w.PodzlecGUID, w.AreaGUID, w.IsKRz, w.IsOBUN, w.Dzien BETWEEN v_from AND v_to, 0, 0, 0, SUM(w.Sztuk), 0,
           SUM(w.Godziny), SUM(w.WartoscPuli), SUM(w.Wartosc)
    FROM v_pr_booked_on_work_cards w WHERE p_case IN ('', w.PodzlecGUID) GROUP BY 1, 2, 3, 4, 5
    UNION ALL
    SELECT w.PodzlecGUID, w.AreaGUID, w.IsKRz, w.IsOBUN, w.Dzien BETWEEN v_from AND v_to, 0, 0, 0, SUM(w.Sztuk), 0,
           SUM(w.Godziny), SUM(w.WartoscPuli), SUM(w.Wartosc)
    FROM v_pr_booked_on_execution_cards w WHERE p_case IN ('', w.PodzlecGUID) GROUP BY 1, 2, 3, 4, 5
  ) x LEFT JOIN v_pr_centre a ON a.GUID = x.AreaGUID
  WHERE x.PodzlecGUID <> '' GROUP BY x.PodzlecGUID, x.AreaGUID;
END //

-- t_pr_reports: what the brigades of a department have reported, in hours.
CREATE OR REPLACE PROCEDURE _pr_Reports(p_case varchar(38), p_from varchar(30), p_to varchar(30))
BEGIN
  DECLARE v_from date DEFAULT _Period_Day(p_from, '1000-01-01'); -- and not for each row
  DECLARE v_to date DEFAULT _Period_Day(p_to, '9999-12-31');
  CREATE OR REPLACE TEMPORARY TABLE t_pr_reports (PRIMARY KEY (PodzlecGUID, divGUID, rodzaj)) AS
    SELECT PodzlecGUID, divGUID, rodzaj, SUM(Minuty) / 60 AS worked, SUM(Nadliczbowe) / 60 AS overtime,
           SUM(PlatneNadliczbowe * Stawka) / 60 AS overtime_value, SUM(Platne * Stawka) / 60 AS worked_value,
           SUM(IF(Dzien BETWEEN v_from AND v_to, Minuty, 0)) / 60 AS worked_Okres,
           SUM(IF(Dzien BETWEEN v_from AND v_to, Nadliczbowe, 0)) / 60 AS overtime_Okres
    FROM v_pr_reported WHERE PodzlecGUID <> '' AND p_case IN ('', PodzlecGUID) GROUP BY PodzlecGUID, divGUID, rodzaj;
END //

-- t_pr_masses: what a department has handed on, and what has come into the finished goods' store; corrections included.
CREATE OR REPLACE PROCEDURE _pr_Masses(p_case varchar(38), p_from varchar(30), p_to varchar(30))
BEGIN
  DECLARE v_from date DEFAULT _Period_Day(p_from, '1000-01-01');
  DECLARE v_to date DEFAULT _Period_Day(p_to, '9999-12-31');
  CREATE OR REPLACE TEMPORARY TABLE t_pr_masses (PRIMARY KEY (PodzlecGUID, divGUID)) AS
    SELECT caseguid AS PodzlecGUID, divGUID, SUM(masa) AS mass,
           SUM(IF(DATE(Data) BETWEEN v_from AND v_to, masa, 0)) AS mass_Okres
    FROM v_pr_made WHERE caseguid <> '' AND p_case IN ('', caseguid) GROUP BY caseguid, divGUID;
END //

-- The sub-orders in which a department, or any, has had a share in the period. Technical hours are those of the
-- documentation: on cards, and those that wait for one.
CREATE OR REPLACE PROCEDURE pr_KartyPracy_Lista_Zlecen_Czynnych(p_mode int, p_div_guid varchar(38),
                                                                p_date_from varchar(30),
                                                               p_date_to varchar(30))
BEGIN
  DECLARE v_department char(38) DEFAULT _Whole_Department(p_div_guid);
  DECLARE v_sees_all boolean DEFAULT _Sees_All_Orders();
  IF p_mode <> 2 THEN
    CALL _Raise_Unknown_Action('pr_KartyPracy_Lista_Zlecen_Czynnych', p_mode);
  END IF;
  CALL _pr_Hours('', p_date_from, p_date_to);
  CALL _pr_Reports('', p_date_from, p_date_to);
  CALL _pr_Masses('', p_date_from, p_date_to);
  CREATE OR REPLACE TEMPORARY TABLE t_PodZelcOkres (PRIMARY KEY (PodzlecGUID)) AS
    SELECT l.commisionGUID AS PodzlecGUID, CAST(MIN(l.`Status`) = 0 AS int) AS Grupa,
           IF(MIN(l.`Status`) = 0, '1. Czynne', '2. Zamknięte') AS GrupaStr, C.nrwewn AS NrWewn, C.Temat,
           IFNULL((SELECT SUM(t.ilosc_C_total) FROM pr_tob t WHERE t.Case_GUID = C.GUID AND t.Def_Obj = 2),
                  0) AS Masa_Zlec_do_wyk,
           CAST(0 AS decimal(18,4)) AS Masa_Zlec_wyk_narast, CAST(0 AS decimal(18,4)) AS Masa_Zlec_wyk_proc,
           CAST(0 AS decimal(18,4)) AS Masa_Zlec_wyk_okres, CAST(0 AS decimal(18,4)) AS GPrac_Przepr_Okres,
           CAST(0 AS decimal(18,4)) AS GPrac_Nadlicz_Okres, CAST(0 AS decimal(18,4)) AS GTechnZ,
           CAST(0 AS decimal(18,4)) AS GTechnOBUNZ,
           CAST(0 AS decimal(18,4)) AS GTechn_na_tone, CAST(0 AS decimal(18,4)) AS GPrac_Przepr_tone,
           CAST(0 AS decimal(18,4)) AS GPrac_Przepr_Narast, CAST(0 AS decimal(18,4)) AS GPrac_Nadlicz_Narast,
           CAST(0 AS decimal(18,4)) AS GPrac_Przepr_Narast_Proc, CAST(0 AS decimal(18,4)) AS GP_Okres,
           CAST(0 AS decimal(18,4)) AS GN_Okres,
           CAST(0 AS decimal(18,4)) AS GP_Narast, CAST(0 AS decimal(18,4)) AS GN_Narast,
           CAST(0 AS decimal(18,4)) AS GPa_Narast,
           CAST(0 AS decimal(18,4)) AS GPd_Narast, CAST(0 AS decimal(18,4)) AS GPz_Narast,
           CAST(0 AS decimal(18,4)) AS GPza_Narast,
           CAST(0 AS decimal(18,4)) AS GPzd_Narast, CAST('' AS char(64)) AS Okres, DATE(C.StartTime) AS OkresOd,
           MAX(l.Date_close) AS OkresDo,
           CAST(0 AS decimal(18,4)) AS Hut_PZ, CAST(0 AS decimal(18,4)) AS Hut_RWT, CAST(0 AS decimal(18,4)) AS Hut_RW
    FROM crm_div_links l JOIN crm_commisions C ON C.GUID = l.commisionGUID AND C.deleted = 0
      LEFT JOIN (SELECT DISTINCT PodzlecGUID, divGUID FROM t_pr_hours WHERE Done_Okres <> 0 OR DoneOBUN_Okres <> 0) w
        ON w.PodzlecGUID = l.commisionGUID AND w.divGUID = l.divGUID
    WHERE v_department IN ('', l.divGUID)
      AND (v_sees_all OR (SELECT 1 FROM v_crm_visible
                          WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
      -- Work may begin before the sub-order's day, and follow the closing.
      AND (w.divGUID IS NOT NULL
           OR IFNULL(C.StartTime, '1000-01-01') < _Period_Day(p_date_to, '9999-12-30') + INTERVAL 1 DAY
              AND (l.`Status` = 0 OR l.Date_close >= _Period_Day(p_date_from, '1000-01-01')))
    GROUP BY l.commisionGUID;
  UPDATE t_PodZelcOkres o STRAIGHT_JOIN (
      SELECT PodzlecGUID, SUM(Caps) AS caps, SUM(CapsOBUN) AS caps_obun, SUM(Done + DoneOBUN) AS done,
             SUM(Done_Okres + DoneOBUN_Okres) AS done_okres
      FROM t_pr_hours WHERE v_department IN ('', divGUID) GROUP BY PodzlecGUID) h ON h.PodzlecGUID = o.PodzlecGUID
    SET o.GTechnZ = h.caps, o.GTechnOBUNZ = h.caps_obun, o.GPrac_Przepr_Narast = h.done,
        o.GPrac_Przepr_Okres = h.done_okres;
  UPDATE t_PodZelcOkres o STRAIGHT_JOIN (
      SELECT PodzlecGUID, SUM(IF(ObunGUID = '', Godziny, 0)) AS waiting,
             SUM(IF(ObunGUID = '', 0, Godziny)) AS waiting_obun
      FROM v_pr_labour WHERE IsFree AND v_department IN ('', divGUID)
      GROUP BY PodzlecGUID) w ON w.PodzlecGUID = o.PodzlecGUID
    SET o.GTechnZ = o.GTechnZ + w.waiting, o.GTechnOBUNZ = o.GTechnOBUNZ + w.waiting_obun;
  UPDATE t_PodZelcOkres o STRAIGHT_JOIN (
      SELECT PodzlecGUID, SUM(mass) AS mass, SUM(mass_Okres) AS mass_okres FROM t_pr_masses
      WHERE IF(v_department = '', 'MWG', v_department) = divGUID
      GROUP BY PodzlecGUID) m ON m.PodzlecGUID = o.PodzlecGUID
    SET o.Masa_Zlec_wyk_narast = m.mass, o.Masa_Zlec_wyk_okres = m.mass_okres;
  UPDATE t_PodZelcOkres o STRAIGHT_JOIN (
      SELECT PodzlecGUID, SUM(worked) AS worked, SUM(overtime) AS overtime, SUM(worked_Okres) AS worked_okres,
             SUM(overtime_Okres) AS overtime_okres,
             SUM(IF(rodzaj < 4, worked, 0)) AS piecework, SUM(IF(rodzaj = 4, worked, 0)) AS day_wage,
             SUM(IF(rodzaj IN (5, 6), worked, 0)) AS outside,
             SUM(IF(rodzaj = 5, worked, 0)) AS outside_piecework, SUM(IF(rodzaj = 6, worked, 0)) AS outside_day_wage
      FROM t_pr_reports WHERE v_department IN ('', divGUID) GROUP BY PodzlecGUID) r ON r.PodzlecGUID = o.PodzlecGUID
    SET o.GPrac_Nadlicz_Okres = r.overtime_okres, o.GPrac_Nadlicz_Narast = r.overtime, o.GP_Okres = r.worked_okres,
        o.GN_Okres = r.overtime_okres,
        o.GP_Narast = r.worked, o.GN_Narast = r.overtime, o.GPa_Narast = r.piecework, o.GPd_Narast = r.day_wage,
        o.GPz_Narast = r.outside,
        o.GPza_Narast = r.outside_piecework, o.GPzd_Narast = r.outside_day_wage;
  -- Kilograms that came in for the order and were issued to it, without those returned, beside what its technology asks
  -- for.
  UPDATE t_PodZelcOkres o STRAIGHT_JOIN (
      SELECT zlecenieGUID, SUM(IF(bought, mass, 0)) AS received, SUM(IF(bought, 0, -mass)) AS issued
      FROM (SELECT N.zlecenieGUID, D.Partner = 2 AS bought, ABS(P.ilosc) * K.kg * IF(P.domagazynu <> 0, 1, -1) AS mass
            FROM opng N JOIN operdoc D ON D.rodzaj = N.rodzaj JOIN oppo P ON P.idnoper = N.GUID
              JOIN v_towr_kg K ON K.GUID = P.idntowr
            WHERE (D.Partner = 2 AND D.grupa IN (1, 2) OR N.rodzaj IN (11, 14)) AND N.zlecenieGUID <> ''
              AND N.deleted = 0 AND N.Tymczasowa = 0) moved
      GROUP BY zlecenieGUID) d ON d.zlecenieGUID = o.PodzlecGUID
    SET o.Hut_PZ = d.received, o.Hut_RW = d.issued;
  UPDATE t_PodZelcOkres o
    SET o.GPrac_Przepr_Narast_Proc = IFNULL(100 * o.GPrac_Przepr_Narast / NULLIF(o.GTechnZ + o.GTechnOBUNZ, 0), 0),
        o.Hut_RWT = IFNULL((SELECT SUM(t.Ilosc_Seria * t.Masa_Komas) FROM pr_tob t
                            WHERE t.Case_GUID = o.PodzlecGUID AND t.Def_Obj = 3), 0),
        o.Masa_Zlec_wyk_proc = IFNULL(100 * o.Masa_Zlec_wyk_narast / NULLIF(o.Masa_Zlec_do_wyk, 0), 0),
        o.GTechn_na_tone = IFNULL(1000 * (o.GTechnZ + o.GTechnOBUNZ) / NULLIF(o.Masa_Zlec_do_wyk, 0), 0),
        o.GPrac_Przepr_tone = IFNULL(1000 * o.GPrac_Przepr_Narast / NULLIF(o.Masa_Zlec_wyk_narast, 0), 0),
        o.Okres = CONCAT(IFNULL(DATE_FORMAT(o.OkresOd, '%d.%m.%Y'), ''), ' - ',
                         IF(o.Grupa = 0, IFNULL(DATE_FORMAT(o.OkresDo, '%d.%m.%Y'), ''), ''));
END //

-- The analysis of work centres, now or with a period beside it. Modes: '' a row for each sub-order and work centre, 'G'
-- for each work centre, 'P' for each sub-order.
CREATE OR REPLACE PROCEDURE ad_pr_Tool(p_action varchar(100), p2 varchar(255), p3 varchar(255), p_date_from varchar(30),
                                       p_date_to varchar(30), p_mode varchar(10), p7 varchar(255))
BEGIN
  DECLARE v_sees_all boolean DEFAULT _Sees_All_Orders();
  IF p_action NOT IN ('GNIAZDA_Stan', 'GNIAZDA_okres') THEN
    CALL _Raise_Unknown_Action('ad_pr_Tool', p_action);
  END IF;
  CALL _pr_Hours('', p_date_from, p_date_to);
  -- Shares are written out: _Share() for each row would take as long as all the rest.
  CREATE OR REPLACE TEMPORARY TABLE t_ad_gniazda_okres AS
    SELECT IF(p_mode = 'G', '', C.nrwewn) AS NrPodZlec, IF(p_mode = 'G', '', IFNULL(z.NrZlec, '')) AS NrZlec,
           IF(p_mode = 'G', '', IFNULL(z.NrKontr, '')) AS NrKontr,
           IF(p_mode = 'P', '', IFNULL(CONCAT_WS(' - ', g.Symbol, g.Nazwa), 'Bez gniazda')) AS AreaName,
           IF(p_mode = 'P', '', IFNULL(CONCAT_WS(' - ', d.Symbol, d.Nazwa), 'Bez wydziału')) AS DivName,
           CONCAT_WS(' / ', IFNULL(d.Symbol, 'Bez wydziału'), IFNULL(s.statusName, ''),
                     C.nrwewn) AS WydzialStatusNrPodZlec,
           SUM(h.Seria) AS Seria, SUM(h.SeriaDone) AS SeriaDone,
           IFNULL(SUM(h.SeriaDone) / NULLIF(SUM(h.Seria), 0), 0) AS Progress,
           SUM(h.Caps) AS TimeCaps, SUM(h.Done) AS TimeDone, SUM(h.CapsOBUN) AS TimeCapsOBUN,
           SUM(h.DoneOBUN) AS TimeDoneOBUN,
           SUM(h.Caps + h.CapsOBUN) AS TimeCaps_ALL, SUM(h.Done + h.DoneOBUN) AS TimeDone_ALL,
           IF(p_mode = 'G', '', h.PodzlecGUID) AS PodzlecGUID, IF(p_mode = 'P', '', h.AreaGUID) AS AreaGUID,
           IF(p_mode = 'P', '', h.divGUID) AS divGUID, IF(p_mode = 'P', '', IFNULL(g.NawaGUID, '')) AS div_NawaGUID,
           IFNULL(SUM(h.Done + h.DoneOBUN) / NULLIF(SUM(h.Caps + h.CapsOBUN), 0), 0) AS TimeDoneProc,
           SUM(h.Value + h.ValueOBUN) AS Wartosc,
           SUM(h.krz_TimeCaps) AS krz_TimeCaps, SUM(h.krz_TimeCapsOBUN) AS krz_TimeCapsOBUN,
           SUM(h.krz_TimeDone) AS krz_TimeDone,
           SUM(h.krz_TimeDoneOBUN) AS krz_TimeDoneOBUN, SUM(h.krz_C) AS krz_C, SUM(h.krz_C_Done) AS krz_C_Done,
           SUM(h.Caps - h.krz_TimeCaps) AS kpr_TimeCaps, SUM(h.CapsOBUN - h.krz_TimeCapsOBUN) AS kpr_TimeCapsOBUN,
           SUM(h.Done - h.krz_TimeDone) AS kpr_TimeDone, SUM(h.DoneOBUN - h.krz_TimeDoneOBUN) AS kpr_TimeDoneOBUN,
           SUM(h.kpr_C) AS kpr_C,
           MAX(C.`Status`) AS `Status`,
           SUM(h.Seria_Okres) AS Seria_Okres, SUM(h.SeriaDone_Okres) AS SeriaDone_Okres,
           IFNULL(SUM(h.SeriaDone_Okres) / NULLIF(SUM(h.Seria), 0), 0) AS Progress_Okres,
           SUM(h.Caps_Okres) AS TimeCaps_Okres, SUM(h.Done_Okres) AS TimeDone_Okres,
           SUM(h.CapsOBUN_Okres) AS TimeCapsOBUN_Okres, SUM(h.DoneOBUN_Okres) AS TimeDoneOBUN_Okres,
           SUM(h.Caps_Okres + h.CapsOBUN_Okres) AS TimeCaps_Okres_ALL,
           SUM(h.Done_Okres + h.DoneOBUN_Okres) AS TimeDone_Okres_ALL,
           IFNULL(SUM(h.Done + h.DoneOBUN) / NULLIF(SUM(h.Caps + h.CapsOBUN), 0), 0) AS TimeDoneProc_ALL,
           IFNULL(SUM(h.Done_Okres + h.DoneOBUN_Okres) / NULLIF(SUM(h.Caps + h.CapsOBUN), 0),
                  0) AS TimeDoneProc_Okres_ALL,
           SUM(h.Caps + h.CapsOBUN - h.Done - h.DoneOBUN) AS Time_pozostalo,
           SUM(h.Value + h.ValueOBUN) AS WartoscCaps_ALL,
           SUM(h.ValueDone) AS WartoscDone_ALL, SUM(h.Value_Okres) AS WartoscCaps_Okres_ALL,
           SUM(h.ValueDone_Okres) AS WartoscDone_Okres_ALL
    FROM t_pr_hours h
      JOIN crm_commisions C ON C.GUID = h.PodzlecGUID AND C.deleted = 0
      LEFT JOIN v_pr_orders z ON z.GUID = C.GUID
      LEFT JOIN `status` s ON s.statusID = C.`Status`
      LEFT JOIN v_pr_centre g ON g.GUID = h.AreaGUID
      LEFT JOIN erp_division_schema d ON d.GUID = h.divGUID
    WHERE (v_sees_all OR (SELECT 1 FROM v_crm_visible
                          WHERE commisionGUID = C.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1))
    GROUP BY IF(p_mode = 'G', '', h.PodzlecGUID), IF(p_mode = 'P', '', h.AreaGUID)
    ORDER BY NrPodZlec, DivName, AreaName;
  IF p_action = 'GNIAZDA_Stan' THEN
    CREATE OR REPLACE TEMPORARY TABLE t_ad_pr_gniazda_zlec AS SELECT * FROM t_ad_gniazda_okres;
  END IF;
END //

CREATE OR REPLACE FUNCTION _Share(p_part decimal(24,6), p_whole decimal(24,6)) RETURNS decimal(18,6) DETERMINISTIC
  RETURN IFNULL(p_part / NULLIF(p_whole, 0), 0) //

DELIMITER ;
