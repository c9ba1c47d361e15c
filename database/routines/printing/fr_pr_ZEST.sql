-- The statements of the shop floor: what was made, booked, handed on and sent, of one sub-order or of all that the user
-- sees.
-- Their rows come in the order in which they are printed, with the heading of their group in "Grupa";
-- production/statements/C_ShopFloorStatements.cpp says which columns are shown and added up.
--
-- The condition is SQL over what each SELECT calls its tables: "z" is the order, "vd1" and "vd2" the departments from
-- which and to which something went. Hours come from t_pr_hours alone (see production/hours.sql).

DELIMITER //

CREATE OR REPLACE PROCEDURE fr_pr_ZEST(p_code varchar(10), p_case_guid varchar(38), p_condition longtext,
                                       p4 varchar(255),
                                       p5 varchar(255))
BEGIN
  DECLARE v_condition longtext DEFAULT _Check_Condition(p_condition);
  CALL _Zest_Orders(IFNULL(p_case_guid, ''));
  CASE
    WHEN p_code IN ('Z00', 'Z01') THEN CALL _Zest_Progress(p_code, p_case_guid, v_condition);
    WHEN p_code IN ('Z03', 'Z04') THEN CALL _Zest_Centres(p_code, v_condition);
    WHEN p_code = 'Z05' THEN CALL _Zest_Bonuses(v_condition);
    WHEN p_code IN ('Z02', 'Z06', 'Z07', 'Z12', 'Z13', 'Z14', 'Z15', 'Z16', 'Z40')
      THEN CALL _Zest_Moves(p_code, v_condition);
    WHEN p_code IN ('Z08', 'Z09', 'Z10', 'Z11') THEN CALL _Zest_Shipments(p_code, v_condition);
    WHEN p_code = 'Z35' THEN CALL _Zest_Parcels(v_condition);
    WHEN p_code = 'Z17' THEN CALL _Zest_Elements(v_condition);
    WHEN p_code IN ('Z21', 'Z22', 'Z23') THEN CALL _Zest_Work_Cards(p_code, v_condition);
    WHEN p_code IN ('Z21A', 'Z22A', 'Z23A') THEN CALL _Zest_Execution_Cards(p_code, v_condition);
    WHEN p_code = 'Z31' THEN CALL _Zest_In_Progress(p_case_guid, v_condition);
    WHEN p_code = 'Z41' THEN CALL _Zest_Departments(p_case_guid, v_condition);
    ELSE CALL _Raise_Unknown_Action('fr_pr_ZEST', p_code);
  END CASE;
END //

-- t_st_orders: the sub-order asked for and its order, or all that the user sees.
CREATE OR REPLACE PROCEDURE _Zest_Orders(p_case varchar(38))
BEGIN
  DECLARE v_order varchar(38) DEFAULT IFNULL((SELECT zlecGUID FROM v_pr_orders WHERE GUID = p_case), '');
  DECLARE v_sees_all boolean DEFAULT _Sees_All_Orders();
  CREATE OR REPLACE TEMPORARY TABLE t_st_orders (PRIMARY KEY (GUID)) AS
    SELECT o.GUID, o.nrwewn, o.temat, o.IsSub, o.NrZlec AS nrzlec, o.NrKontr, o.kontrakt_temat, o.nrzlecenia AS konto,
           CONCAT_WS(' ', o.nrwewn, o.temat) AS zlecenie
    FROM v_pr_orders o
    WHERE IF(p_case = '', v_sees_all
               OR (SELECT 1 FROM v_crm_visible
                   WHERE commisionGUID = o.GUID AND osobaGUID = @session.CurrOsobaGUID LIMIT 1),
             o.GUID IN (p_case, v_order));
END //

-- Z00 and Z01: how far each department is, in masses, hours and money.
CREATE OR REPLACE PROCEDURE _Zest_Progress(p_code varchar(10), p_case varchar(38), p_condition longtext)
BEGIN
  CALL _pr_Hours(p_case, '', '');
  CALL _pr_Reports(p_case, '', '');
  CALL _pr_Masses(p_case, '', '');
  -- "pa" has a row for each kind of work, so that a condition can leave kinds out.
  CREATE OR REPLACE TEMPORARY TABLE t_st_work (KEY (PodzlecGUID, divguid)) AS
    SELECT PodzlecGUID, divGUID AS divguid, 'Karty pracy' AS rodzajpracy_str, SUM(Caps) AS caps,
           SUM(CapsOBUN) AS caps_obun,
           SUM(Done + DoneOBUN) AS done, SUM(Value) AS value, SUM(ValueOBUN) AS value_obun,
           SUM(ValueDone) AS value_done,
           CAST(0 AS decimal(18,4)) AS reported, CAST(0 AS decimal(18,4)) AS value_reported,
           CAST(0 AS decimal(18,4)) AS overtime,
           CAST(0 AS decimal(18,4)) AS value_overtime, CAST('' AS char(64)) AS nrzlecenia
    FROM t_pr_hours GROUP BY PodzlecGUID, divGUID
    UNION ALL
    SELECT PodzlecGUID, divGUID,
           ELT(1 + rodzaj, 'Akord', 'PP', 'PZ', 'PZS', 'Dniówka', 'Zewnętrzni akord', 'Zewnętrzni dniówka'), 0, 0, 0, 0,
           0, 0,
           worked, worked_value, overtime, overtime_value, '' FROM t_pr_reports
    UNION ALL
    -- What was handed on without any card
    SELECT m.PodzlecGUID, m.divGUID, 'Karty pracy', 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, ''
    FROM t_pr_masses m LEFT JOIN t_pr_hours h ON h.PodzlecGUID = m.PodzlecGUID AND h.divGUID = m.divGUID
    WHERE h.divGUID IS NULL GROUP BY m.PodzlecGUID, m.divGUID;
  UPDATE t_st_work w JOIN t_st_orders o ON o.GUID = w.PodzlecGUID SET w.nrzlecenia = LEFT(o.konto, 64);
  EXECUTE IMMEDIATE CONCAT("
    SELECT ", IF(p_code = 'Z00', "CONCAT_WS(' ', 'Kontrakt', ifnullempty(x.NrKontr, 'nieprzypisany'), x.kontrakt_temat)", "x.zlecenie"), " AS Grupa,
           x.nrwewn AS nrzlecenia, x.temat AS nazwa_zlec, IFNULL(d.Symbol, 'Bez wydziału') AS wydzial_pr, x.masa_zlec, IFNULL(m.mass, 0) AS masa_pmw,
           IFNULL(ready.mass, 0) AS masa_pmw_zlec, x.caps AS karty_godz_techn, x.caps_obun AS karty_godz_techn_obun,
           x.caps + x.caps_obun AS karty_godz_techn_razem, x.done AS karty_godz, x.reported AS drp_godz, x.value AS karty_wart_techn,
           x.value_obun AS karty_wart_techn_obun, x.value + x.value_obun AS karty_wart_techn_razem, x.value_done AS karty_wart,
           x.value_reported AS drp_wart, 100 * _Share(x.done, x.caps + x.caps_obun) AS procent_czas,
           100 * _Share(x.value_done, x.value + x.value_obun) AS procent_wart, x.overtime AS godz_n, x.value_overtime AS wart_n,
           100 * _Share(IFNULL(m.mass, 0), x.masa_zlec) AS procent_real
    FROM (SELECT zlec.GUID, zlec.nrwewn, zlec.temat, zlec.zlecenie, zlec.NrKontr, zlec.kontrakt_temat, pa.divguid AS division,
                 IFNULL((SELECT SUM(ilosc_C_total) FROM pr_tob WHERE Case_GUID = zlec.GUID AND Def_Obj = 2), 0) AS masa_zlec,
                 SUM(pa.caps) AS caps, SUM(pa.caps_obun) AS caps_obun, SUM(pa.done) AS done, SUM(pa.value) AS value, SUM(pa.value_obun) AS value_obun,
                 SUM(pa.value_done) AS value_done, SUM(pa.reported) AS reported, SUM(pa.value_reported) AS value_reported,
                 SUM(pa.overtime) AS overtime, SUM(pa.value_overtime) AS value_overtime
          FROM t_st_orders zlec JOIN t_st_work pa ON pa.PodzlecGUID = zlec.GUID
            JOIN (SELECT GUID AS podzlecGUID, nrwewn FROM t_st_orders) podzlec ON podzlec.podzlecGUID = zlec.GUID
            JOIN (SELECT GUID AS kontraktGUID, NrKontr AS nrwewn FROM t_st_orders) kontrakt ON kontrakt.kontraktGUID = zlec.GUID
          WHERE ", p_condition, " GROUP BY zlec.GUID, pa.divguid) x
      LEFT JOIN t_pr_masses m ON m.PodzlecGUID = x.GUID AND m.divGUID = x.division
      LEFT JOIN (SELECT caseguid, SUM(masa) AS mass FROM v_pr_made WHERE divGUID = 'MWG' GROUP BY caseguid) ready ON ready.caseguid = x.GUID
      LEFT JOIN erp_division_schema d ON d.GUID = x.division
    ORDER BY ", IF(p_code = 'Z00', "x.NrKontr, ", ""), "x.nrwewn, wydzial_pr");
END //

-- Z03 and Z04: what each work centre has booked in each month; Z04 for each sub-order.
CREATE OR REPLACE PROCEDURE _Zest_Centres(p_code varchar(10), p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT CONCAT(LPAD(mc, 2, '0'), '.', rok) AS Grupa, wydzial, gniazdo, nazwa_gniazda, podzlecenie, nazwa_zlec, COUNT(DISTINCT KartaGUID) AS kart,
           SUM(Godziny) AS godziny, SUM(IF(IsOBUN, Godziny, 0)) AS godziny_obun, SUM(Wartosc) AS wartosc
    FROM (SELECT a.divGUID AS guid, w.AreaGUID, w.mc, w.rok, w.KartaGUID, w.IsOBUN, w.Godziny, w.Wartosc, a.Symbol AS gniazdo,
                 a.Nazwa AS nazwa_gniazda, a.Wydzial AS wydzial, o.nrwewn AS podzlecenie, o.temat AS nazwa_zlec
          FROM v_pr_worked_months w JOIN t_st_orders o ON o.GUID = w.PodzlecGUID JOIN v_pr_centre a ON a.GUID = w.AreaGUID) work
    WHERE ", p_condition, " GROUP BY rok, mc, AreaGUID", IF(p_code = 'Z04', ", podzlecenie", ""), "
    ORDER BY rok, mc, wydzial, gniazdo, podzlecenie") //

-- Z05: what brigades have earned by the piece, and the supplement that their work centre's bonus of the month adds.
CREATE OR REPLACE PROCEDURE _Zest_Bonuses(p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT CONCAT(LPAD(mc, 2, '0'), '.', rok) AS Grupa, wydzial, brygada, gniazdo, SUM(Godziny) AS godziny, SUM(Wartosc) AS wartosc, premia,
           ROUND(SUM(Wartosc) * premia / 100, 2) AS doplata
    FROM (SELECT a.divGUID AS divguid, w.mc, w.rok, w.WorkgroupGUID AS homeworkgroupguid, w.AreaGUID, w.Godziny, w.Wartosc,
                 a.Symbol AS gniazdo, a.Wydzial AS wydzial, IF(b.GUID IS NULL, 'Bez brygady', CONCAT_WS(' - ', b.Symbol, b.Nazwa)) AS brygada,
                 IFNULL(e.proc_premii, 0) AS premia
          FROM v_pr_worked_months w JOIN t_st_orders o ON o.GUID = w.PodzlecGUID JOIN v_pr_centre a ON a.GUID = w.AreaGUID
            LEFT JOIN erp_workgroups b ON b.GUID = w.WorkgroupGUID
            LEFT JOIN erp_area_nodes_ext e ON e.areaGUID = w.AreaGUID AND e.rok = w.rok AND e.miesiac = w.mc) work
    WHERE ", p_condition, " GROUP BY rok, mc, homeworkgroupguid, AreaGUID ORDER BY rok, mc, wydzial, brygada, gniazdo") //

-- Masses and pieces handed on. An order's own mass is what is finished (Z02, Z06, Z07). A correction belongs to that,
-- and stands beside what departments have made (Z14, Z15). The details of a drawing are one row, whichever elements
-- they are for (Z13).
CREATE OR REPLACE PROCEDURE _Zest_Moves(p_code varchar(10), p_condition longtext)
BEGIN
  DECLARE v_rows, v_groups, v_kind, v_order text;
  DECLARE v_is_made boolean DEFAULT p_code IN ('Z02', 'Z06', 'Z07', 'Z14', 'Z15');
  CASE
  WHEN p_code = 'Z02' THEN
    SET v_rows = "z.zlecenie AS Grupa, ng.starttime AS dzien, SUM(ng.ilosc) AS ilosc, SUM(ng.masa) AS masa",
        v_groups = "z.GUID, ng.starttime", v_kind = "ng.divGUID = 'MWG'", v_order = "z.nrwewn, ng.starttime";
  WHEN p_code IN ('Z06', 'Z07') THEN
    SET v_rows = "ifnullempty(z.nrzlec, 'Bez zlecenia') AS Grupa, z.nrwewn AS podzlecenie, z.temat AS nazwa_zlec, MIN(ng.starttime) AS od, MAX(ng.starttime) AS do_dnia,
        (SELECT IFNULL(SUM(ilosc_C_total), 0) FROM pr_tob WHERE Case_GUID = z.GUID AND Def_Obj = 2) AS masa_zlec, SUM(ng.masa) AS masa,
        100 * _Share(SUM(ng.masa), (SELECT SUM(ilosc_C_total) FROM pr_tob WHERE Case_GUID = z.GUID AND Def_Obj = 2)) AS procent",
        v_groups = "z.GUID", v_kind = "ng.divGUID = 'MWG'", v_order = "z.nrzlec, z.nrwewn";
  WHEN p_code IN ('Z12', 'Z13') THEN
    SET v_rows = "z.zlecenie AS Grupa, t.Rysunek_Symbol AS rysunek, IF(t.Def_Obj = 3, t.Nr_Poz, t.Symbol) AS symbol, t.Nazwa, vd1.Symbol AS z_wydzialu,
        IFNULL(vd2.Symbol, '') AS do_wydzialu, SUM(ng.ilosc) AS ilosc, t.Ilosc_J, SUM(ng.masa) AS masa",
        v_groups = CONCAT(IF(p_code = 'Z12', "ng.tobGUID", "z.GUID, t.Rysunek_Symbol, t.Nr_Poz, t.Nazwa, t.Ilosc_J"),
                          ", ng.DivisionGUIDFrom, ng.DivisionGUIDTo"),
        v_kind = IF(p_code = 'Z12', "ng.PodRodzaj = 8", "ng.PodRodzaj = 4 AND ng.DivisionGUIDFrom = 'W-1'"),
        v_order = "z.nrwewn, rysunek, LPAD(t.Nr_Poz, 20, ' '), NATURAL_SORT_KEY(t.Symbol), z_wydzialu";
  WHEN p_code = 'Z14' THEN
    SET v_rows = "'Wydział W-3' AS Grupa, z.nrwewn AS podzlecenie, z.temat AS nazwa_zlec, SUM(ng.ilosc) AS ilosc,
        SUM(IF(ng.PodRodzaj = 9, ng.masa, 0)) AS korekty, SUM(IF(ng.PodRodzaj = 9, 0, ng.masa)) AS masa",
        v_groups = "z.GUID", v_kind = "(ng.divGUID = 'W-3' OR ng.PodRodzaj = 9)", v_order = "z.nrwewn";
  WHEN p_code = 'Z15' THEN
    SET v_rows = "CONCAT_WS(' ', 'Wydział', ifnullempty(vd1.Symbol, '?')) AS Grupa, z.nrwewn AS podzlecenie, z.temat AS nazwa_zlec, SUM(ng.ilosc) AS ilosc,
        SUM(IF(ng.PodRodzaj = 9, ng.masa, 0)) AS korekty, SUM(IF(ng.PodRodzaj = 9, 0, ng.masa)) AS masa",
        v_groups = "vd1.GUID, z.GUID", v_kind = "TRUE", v_order = "vd1.Symbol, z.nrwewn";
  WHEN p_code = 'Z16' THEN
    SET v_rows = "DATE_FORMAT(ng.starttime, '%d.%m.%Y') AS Grupa, vd1.Symbol AS z_wydzialu, z.nrwewn AS podzlecenie, z.temat AS nazwa_zlec,
        SUM(ng.ilosc) AS ilosc, SUM(ng.masa) AS masa",
        v_groups = "ng.starttime, vd1.GUID, z.GUID", v_kind = "TRUE", v_order = "ng.starttime, vd1.Symbol, z.nrwewn";
  ELSE
    SET v_rows = "z.zlecenie AS Grupa, ng.idn, ng.nr_przekazu, ng.starttime AS dzien, IFNULL(vd1.Symbol, '') AS z_wydzialu,
        IFNULL(vd2.Symbol, '') AS do_wydzialu, ng.przedmiot, SUM(ng.ilosc) AS ilosc, SUM(ng.masa) AS masa, s.statusName AS stan",
        v_groups = "ng.GUID_Ng", v_kind = "TRUE", v_order = "z.nrwewn, ng.starttime, ng.idn";
  END CASE;
  EXECUTE IMMEDIATE CONCAT("
    SELECT ", v_rows, "
    FROM (SELECT GUID_Ng, caseguid, tobGUID, ", CASE WHEN p_code = 'Z15' THEN "divGUID AS " WHEN v_is_made THEN "divGUID, " ELSE "" END, "DivisionGUIDFrom,
                 DivisionGUIDTo, ilosc, masa, idn, nrwewn AS nr_przekazu, PodRodzaj, `Status` AS stan,
                 DATE(Data) AS starttime, CASE PodRodzaj WHEN 4 THEN 'Detale' WHEN 8 THEN 'Elementy' ELSE 'Korekta mas' END AS przedmiot
          FROM ", IF(v_is_made, 'v_pr_made', 'v_pr_moved'), ") ng
      JOIN t_st_orders z ON z.GUID = ng.caseguid
      LEFT JOIN v_pr_tob t ON t.GUID = ng.tobGUID
      LEFT JOIN `status` s ON s.statusID = ng.stan
      LEFT JOIN v_pr_division vd1 ON vd1.GUID = ng.DivisionGUIDFrom
      LEFT JOIN v_pr_division vd2 ON vd2.GUID = ng.DivisionGUIDTo
    WHERE ", v_kind, " AND ", p_condition, " GROUP BY ", v_groups, " ORDER BY ", v_order);
END //

-- Shipments belong to orders. Z08 lists what is in them.
CREATE OR REPLACE PROCEDURE _Zest_Shipments(p_code varchar(10), p_condition longtext)
BEGIN
  DECLARE v_group, v_groups, v_order text;
  SET v_group = CASE p_code
    WHEN 'Z08' THEN "CONCAT_WS('    ', s.nr_spedycji, DATE_FORMAT(s.starttime, '%d.%m.%Y'), IF(s.nr_wz = '', NULL, CONCAT('WZ ', s.nr_wz)), z.zlecenie)"
    WHEN 'Z10' THEN "IFNULL(DATE_FORMAT(s.DeadLine, '%d.%m.%Y'), 'Bez terminu')"
    ELSE "z.zlecenie" END,
      v_groups = CASE p_code WHEN 'Z08' THEN "s.GUID, k.GUID, p.TobGUID" WHEN 'Z10' THEN "s.DeadLine, z.GUID"
                             WHEN 'Z11' THEN "z.GUID" ELSE "s.GUID" END,
      v_order = CASE p_code
        WHEN 'Z08' THEN "s.starttime, s.idn, NATURAL_SORT_KEY(kolia), rysunek, NATURAL_SORT_KEY(symbol)"
        WHEN 'Z10' THEN "s.DeadLine, z.nrwewn" ELSE "z.nrwewn, s.starttime, s.idn" END;
  EXECUTE IMMEDIATE CONCAT("
    SELECT ", v_group, " AS Grupa, z.nrwewn AS zlecenie, z.temat AS nazwa_zlec, s.nr_spedycji, s.starttime AS dzien, s.DeadLine AS termin, s.nr_wz,
           IF(s.typ = 1, 'Depozyt', 'Spedycja') AS rodzaj, s.odbiorca, s.pojazd, IFNULL(k.Nr_kolii, '') AS kolia, IFNULL(t.Rysunek_Symbol, '') AS rysunek,
           IFNULL(t.Symbol, '') AS symbol, COALESCE(t.Nazwa, p.uwagi, k.opis, '') AS Nazwa, COUNT(DISTINCT s.GUID) AS spedycji,
           COUNT(DISTINCT k.GUID) AS kolii, IFNULL(SUM(p.Ile_Tob), 0) AS ilosc, IFNULL(SUM(p.masa_nominalna), 0) AS masa
    FROM (SELECT C.GUID, C.idn, C.nrwewn AS nr_spedycji, C.typ, DATE(C.StartTime) AS starttime, DATE(C.DeadLine) AS DeadLine, C.case_guid AS zlecGUID,
                 IFNULL(x.nr_wz, '') AS nr_wz, IFNULL(x.adresat_nazwa, '') AS odbiorca, IFNULL(x.nr_tr, '') AS pojazd
          FROM v_crm_shipments C LEFT JOIN spedycje x ON x.GUID = C.GUID WHERE C.deleted = 0) s
      JOIN t_st_orders z ON z.GUID = s.zlecGUID
      LEFT JOIN (SELECT GUID, GUID_WZ, Nr_kolii, opis FROM pr_kolie_ng WHERE GUID_WZ <> '') k ON k.GUID_WZ = s.GUID
      LEFT JOIN (SELECT GUID_Ng, TobGUID, uwagi, Ile_Tob, masa_nominalna FROM pr_kolie_po) p ON p.GUID_Ng = k.GUID
      LEFT JOIN (SELECT GUID, Rysunek_Symbol, Symbol, Nazwa FROM v_pr_tob) t ON t.GUID = p.TobGUID
    WHERE ", p_condition, " GROUP BY ", v_groups, " ORDER BY ", v_order);
END //

CREATE OR REPLACE PROCEDURE _Zest_Parcels(p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT z.zlecenie AS Grupa, DATE(k.data_utworzenia) AS dzien, k.Nr_kolii AS kolia, k.opis AS Nazwa, k.Ilosc AS ilosc, k.masa_nominalna AS masa,
           k.masa_realna AS masa_realna, IFNULL(s.nrwewn, '') AS nr_spedycji
    FROM pr_kolie_ng k JOIN t_st_orders z ON z.GUID = k.case_GUID
      LEFT JOIN (SELECT GUID, nrwewn FROM crm_commisions) s ON s.GUID = k.GUID_WZ AND k.GUID_WZ <> ''
    WHERE ", p_condition, " ORDER BY z.nrwewn, k.data_utworzenia, NATURAL_SORT_KEY(k.Nr_kolii)") //

-- Z17: each element and how far it has come.
CREATE OR REPLACE PROCEDURE _Zest_Elements(p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT e.drawing AS Grupa, e.Symbol AS symbol, e.Nazwa, e.marszruta, e.Ilosc_Seria AS ilosc, e.Ilosc_J, e.mass AS masa,
           (SELECT IFNULL(SUM(w.ilosc), 0) FROM v_pr_made w WHERE w.tobGUID = e.element_guid AND w.divGUID = 'MWG') AS gotowe,
           (SELECT IFNULL(SUM(p.Ile_Tob), 0) FROM pr_kolie_po p WHERE p.TobGUID = e.element_guid) AS w_koliach,
           (SELECT IFNULL(SUM(p.Ile_Tob), 0) FROM pr_kolie_po p JOIN pr_kolie_ng k ON k.GUID = p.GUID_Ng AND k.GUID_WZ <> ''
            WHERE p.TobGUID = e.element_guid) AS wyslane
    FROM (SELECT t.GUID AS element_guid, t.Rysunek_GUID AS rysunek_guid, t.Case_GUID, TRIM(CONCAT(t.Rysunek_Symbol, ' ', t.Rysunek_Nazwa)) AS drawing, t.Symbol, t.Nazwa,
                 t.marszruta, t.Ilosc_Seria, t.Ilosc_J, t.ilosc_C_total AS mass FROM v_pr_tob t WHERE t.Def_Obj = 2) e
      JOIN t_st_orders z ON z.GUID = e.Case_GUID
    WHERE ", p_condition, " ORDER BY z.nrwewn, e.drawing, NATURAL_SORT_KEY(e.Symbol)") //

-- A condition on "endtime" asks for the day on which a card was finished. Z21 lists the work cards, Z22 adds them up by
-- sub-order, Z23 by work centre.
CREATE OR REPLACE PROCEDURE _Zest_Work_Cards(p_code varchar(10), p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT ", IF(p_code = 'Z23', "CONCAT_WS(' ', 'Wydział', ifnullempty(vd1.Symbol, '?'))", "z.zlecenie"), " AS Grupa, c.idn, c.nr_karty, c.opis_karty AS opis,
           IFNULL(vd1.Symbol, '') AS wydzial, IFNULL(a.Symbol, '') AS gniazdo, IFNULL(a.Nazwa, '') AS nazwa_gniazda, c.starttime AS wystawiona,
           c.termin, s.statusName AS stan, COUNT(*) AS kart, SUM(c.Duration) AS godz_techn, SUM(c.Work_Duration) AS godziny,
           100 * _Share(SUM(c.Work_Duration), SUM(c.Duration)) AS procent
    FROM (SELECT idn, GUID, nrwewn AS nr_karty, Temat AS opis_karty, case_guid AS podzlecGUID, areaGUID, `Status` AS `status`, DATE(StartTime) AS starttime,
                 DATE(EndTime) AS termin, DATE(Work_EndTime) AS endtime, Duration, Work_Duration
          FROM v_pr_work_cards WHERE deleted = 0) c
      JOIN t_st_orders z ON z.GUID = c.podzlecGUID
      LEFT JOIN (SELECT GUID, divGUID, Symbol, Nazwa FROM v_pr_centre) a ON a.GUID = c.areaGUID
      LEFT JOIN v_pr_division vd1 ON vd1.GUID = a.divGUID
      LEFT JOIN (SELECT statusID, statusName FROM `status`) s ON s.statusID = c.`status`
    WHERE ", p_condition, " GROUP BY ", CASE p_code WHEN 'Z21' THEN "c.GUID" WHEN 'Z22' THEN "z.GUID, a.GUID" ELSE "a.GUID" END, "
    ORDER BY Grupa, ", IF(p_code = 'Z21', "c.idn", "wydzial, gniazdo")) //

-- The statements of work-execution cards. A condition on "rr" chooses the days whose hours are counted.
CREATE OR REPLACE PROCEDURE _Zest_Execution_Cards(p_code varchar(10), p_condition longtext)
  EXECUTE IMMEDIATE CONCAT("
    SELECT ", IF(p_code = 'Z23A', "CONCAT_WS(' ', 'Wydział', ifnullempty(x.wydzial, '?'))", "x.zlecenie"), " AS Grupa, x.idn, x.nr_karty, x.opis, x.wydzial,
           x.gniazdo, x.nazwa_gniazda, x.wystawiona, x.stan, COUNT(*) AS kart, SUM(x.caps) AS godz_techn, SUM(x.done) AS godziny,
           100 * _Share(SUM(x.done), SUM(x.caps)) AS procent
    FROM (SELECT z.zlecenie, z.GUID AS podzlecGUID, kn.GUID, kn.idn, kn.nr_karty, kn.opis, IFNULL(vd1.Symbol, '') AS wydzial, kn.areaguid AS gniazdoGUID,
                 IFNULL(a.Symbol, '') AS gniazdo, IFNULL(a.Nazwa, '') AS nazwa_gniazda, DATE(kn.datawyst) AS wystawiona,
                 IFNULL(s.DisplayValue, kn.`status`) AS stan, kn.caps, IFNULL(SUM(rr.done), 0) AS done
          FROM (SELECT K.idn, K.GUID, K.NrWewn AS nr_karty, K.Opis AS opis, K.PodZlecGUID, K.AreaGUID AS areaguid, K.`Status` AS `status`, K.DataWyst AS datawyst,
                       (SELECT SUM(P.TimeCaps) FROM pr_krpo P WHERE P.krngGUID = K.GUID AND P.`Status` < 4) AS caps,
                       (SELECT DATE(MAX(R.DateDone)) FROM pr_krpo_r R WHERE R.krngGUID = K.GUID AND (R.TimeDone > 0 OR R.SeriaDone > 0)
                          AND K.`Status` BETWEEN 2 AND 3) AS endtime
                FROM pr_krng K) kn
            JOIN t_st_orders z ON z.GUID = kn.PodZlecGUID
            LEFT JOIN (SELECT krngGUID, DATE(DateDone) AS datedone, SUM(TimeDone) AS done FROM pr_krpo_r WHERE logtype <> 'PRINT'
                       GROUP BY krngGUID, DATE(DateDone)) rr ON rr.krngGUID = kn.GUID
            LEFT JOIN (SELECT GUID, divGUID, Symbol, Nazwa FROM v_pr_centre) a ON a.GUID = kn.areaguid
            LEFT JOIN v_pr_division vd1 ON vd1.GUID = a.divGUID
            LEFT JOIN (SELECT `Value`, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = 'PR_STATUS_KRz') s ON s.`Value` = CAST(kn.`status` AS char)
          WHERE ", p_condition, " GROUP BY kn.GUID) x
    GROUP BY ", CASE p_code WHEN 'Z21A' THEN "x.GUID" WHEN 'Z22A' THEN "x.podzlecGUID, x.gniazdoGUID" ELSE "x.gniazdoGUID" END, "
    ORDER BY Grupa, ", IF(p_code = 'Z21A', "x.idn", "x.wydzial, x.gniazdo")) //

-- Z31: what lies in the welding shop: its details have come, its elements have not left.
CREATE OR REPLACE PROCEDURE _Zest_In_Progress(p_case varchar(38), p_condition longtext)
BEGIN
  DECLARE v_department varchar(38) DEFAULT IFNULL((SELECT GUID FROM erp_division_schema
    WHERE Symbol = _Production_Setting('Wydzial_spawania') LIMIT 1), 'W-2');
  CALL _pr_Hours(p_case, '', '');
  EXECUTE IMMEDIATE CONCAT("
    SELECT x.nrwewn AS podzlecenie, x.temat AS nazwa_zlec, x.came AS masa_przyjeta, x.went AS masa, GREATEST(x.came - x.went, 0) AS w_toku,
           IFNULL(h.caps, 0) AS godz_techn, IFNULL(h.done, 0) AS godziny, 100 * _Share(h.done, h.caps) AS procent
    FROM (SELECT z.GUID, z.nrwewn, z.temat, SUM(IF(ng.DivisionGUIDTo = ", QUOTE(v_department), ", ng.masa, 0)) AS came,
                 SUM(IF(ng.DivisionGUIDFrom = ", QUOTE(v_department), ", ng.masa, 0)) AS went
          FROM t_st_orders z LEFT JOIN (SELECT caseguid, DivisionGUIDFrom, DivisionGUIDTo, masa, DATE(Data) AS starttime FROM v_pr_moved) ng ON ng.caseguid = z.GUID
          WHERE z.IsSub AND ", p_condition, " GROUP BY z.GUID) x
      LEFT JOIN (SELECT PodzlecGUID, SUM(Caps + CapsOBUN) AS caps, SUM(Done + DoneOBUN) AS done FROM t_pr_hours
                 WHERE divGUID = ", QUOTE(v_department), " GROUP BY PodzlecGUID) h ON h.PodzlecGUID = x.GUID
    WHERE x.came > x.went OR h.done < h.caps ORDER BY x.nrwewn");
END //

-- Z41: the mass of each sub-order on each of its departments.
CREATE OR REPLACE PROCEDURE _Zest_Departments(p_case varchar(38), p_condition longtext)
BEGIN
  CALL _pr_Masses(p_case, '', '');
  EXECUTE IMMEDIATE CONCAT("
    SELECT zlec.zlecenie AS Grupa, IFNULL(d.Symbol, m.divGUID) AS wydzial, IFNULL(d.Nazwa, '') AS nazwa_wydzialu, o.mass AS masa_zlec, m.mass AS masa,
           GREATEST(o.mass - m.mass, 0) AS pozostalo, 100 * _Share(m.mass, o.mass) AS procent
    FROM t_st_orders zlec JOIN t_pr_masses m ON m.PodzlecGUID = zlec.GUID
      LEFT JOIN (SELECT Case_GUID, SUM(ilosc_C_total) AS mass FROM pr_tob WHERE Def_Obj = 2 GROUP BY Case_GUID) o ON o.Case_GUID = zlec.GUID
      LEFT JOIN (SELECT GUID, Symbol, Nazwa FROM erp_division_schema) d ON d.GUID = m.divGUID
    WHERE ", p_condition, " ORDER BY zlec.nrwewn, wydzial");
END //

DELIMITER ;
