-- After: production_workcards

-- What the shop floor has booked on its cards, of both systems: the time sheets of work cards and the log of
-- work-execution cards. Pula is what an entry added to the technical hours, WartoscPuli its value as far as the card's
-- own lacks it.
-- Wpis is the entry's number in its log. Statements and analyses take the worked hours from here alone.
CREATE OR REPLACE VIEW v_pr_booked_on_work_cards AS
  SELECT C.GUID AS KartaGUID, 0 AS IsKRz, C.case_guid AS PodzlecGUID,
         IF(L.areaGUID = '', C.areaGUID, L.areaGUID) AS AreaGUID,
         C.PodRodzaj = 7 AS IsOBUN, DATE(IFNULL(L.time_sheet_when, L.modify_date)) AS Dzien, L.Time_Sheet AS Godziny,
         L.time_duration AS Pula, IF(L.Time_Sheet = 0, 0, L.wartosc) AS Wartosc,
         IF(L.Time_Sheet = 0, L.wartosc, 0) AS WartoscPuli,
         0 AS Sztuk, '' AS WorkgroupGUID, L.osobaguid AS OsobaGUID, L.idn AS Wpis
  FROM v_pr_work_cards C JOIN crm_log L ON L.commissionguid = C.GUID AND L.zmiana_dotyczy = 'TIME_SHEET'
  WHERE C.deleted = 0;

CREATE OR REPLACE VIEW v_pr_booked_on_execution_cards AS
  SELECT K.GUID AS KartaGUID, 1 AS IsKRz, K.PodZlecGUID AS PodzlecGUID,
         IF(R.AreaGUID = '', K.AreaGUID, R.AreaGUID) AS AreaGUID, IFNULL(P.IsOBUN, 0) AS IsOBUN,
         DATE(R.DateDone) AS Dzien, R.TimeDone AS Godziny, R.TimeCaps AS Pula,
         IFNULL(ROUND(R.TimeDone * P.wartosc / NULLIF(P.TimeCaps, 0), 4), 0) AS Wartosc, 0 AS WartoscPuli,
         R.SeriaDone AS Sztuk, R.WorkgroupGUID, R.OsobaGUID, R.IDN AS Wpis
  FROM pr_krng K JOIN pr_krpo_r R ON R.krngGUID = K.GUID AND R.logtype <> 'PRINT'
    LEFT JOIN pr_krpo P ON P.GUID = R.krpoGUID;

-- For few of them. Who adds up all asks the two above, one by one: of both together the server first makes a table.
CREATE OR REPLACE VIEW v_pr_booked_work AS
  SELECT * FROM v_pr_booked_on_work_cards UNION ALL SELECT * FROM v_pr_booked_on_execution_cards;

-- The hours of v_pr_booked_work by card and month: few rows, where the log has many.
CREATE OR REPLACE VIEW v_pr_worked_months AS
  SELECT KartaGUID, PodzlecGUID, AreaGUID, WorkgroupGUID, IsOBUN, YEAR(Dzien) AS rok, MONTH(Dzien) AS mc,
         SUM(Godziny) AS Godziny,
         SUM(Wartosc) AS Wartosc
  FROM v_pr_booked_work WHERE Godziny <> 0 GROUP BY 1, 2, 3, 4, 5, 6, 7;

-- Sub-orders and orders with the numbers that statements call them by. A sub-order hangs on an order, an order on a
-- contract.
CREATE OR REPLACE VIEW v_pr_orders AS
  SELECT C.GUID, C.nrwewn, C.Temat AS temat, C.PodRodzaj = 1 AS IsSub,
         IF(C.PodRodzaj = 0, C.GUID, IFNULL(O.GUID, '')) AS zlecGUID,
         IF(C.PodRodzaj = 0, C.nrwewn, IFNULL(O.nrwewn, '')) AS NrZlec, IFNULL(K.GUID, '') AS kontrGUID,
         IFNULL(K.nrwewn, '') AS NrKontr,
         IFNULL(K.Temat, '') AS kontrakt_temat, IFNULL(A.nr_zlecenia, '') AS nrzlecenia
  FROM crm_commisions C
    LEFT JOIN crm_commisions O ON O.GUID = C.ParentGUID AND C.PodRodzaj = 1 AND O.Rodzaj = 12
    LEFT JOIN crm_commisions K ON K.GUID = IFNULL(O.ParentGUID, C.ParentGUID) AND K.Rodzaj = 0
    LEFT JOIN zlec A ON A.GUID = C.GUID
  WHERE C.Rodzaj = 12 AND C.deleted = 0 AND C.template_osoba = '';

-- The months of the brigades' reports, and what can be done to them: closed step by step, and taken back.
CREATE OR REPLACE VIEW v_pr_agregator_oper AS
  SELECT 1 AS ID_Oper, '0,1' AS From_Status, 1 AS To_Status, 'Rozliczenie miesiąca' AS Msg_Group,
         'Ustal minimalną stawkę miesięczną' AS Msg_Oper,
         'Miesiąc otwarty' AS Msg_Prev_Done
  UNION ALL SELECT 2, '1', 2, 'Rozliczenie miesiąca', 'Zamknij raporty brygad', 'Ustalono minimalną stawkę'
  UNION ALL SELECT 3, '2,3', 3, 'Rozliczenie miesiąca', 'Nalicz godziny i koszty', 'Raporty brygad zamknięte'
  UNION ALL SELECT 4, '3', 4, 'Rozliczenie miesiąca', 'Zatwierdź miesiąc', 'Godziny i koszty naliczone'
  UNION ALL SELECT 5, '4', 3, 'Cofanie', 'Cofnij zatwierdzenie', 'Miesiąc zatwierdzony'
  UNION ALL SELECT 6, '2,3', 1, 'Cofanie', 'Wróć do raportów brygad', 'Raporty brygad zamknięte';

CREATE OR REPLACE VIEW v_pr_agregator AS
  SELECT m.rok, m.mc, IFNULL(a.`status`, 0) AS `status`, IFNULL(a.stawka_min, 0) AS stawka_min, a.alocaltime,
         ELT(1 + IFNULL(a.`status`, 0), 'Miesiąc otwarty', 'Ustalono minimalną stawkę', 'Raporty brygad zamknięte',
             'Godziny i koszty naliczone', 'Miesiąc zatwierdzony') AS Msg_CurrentState
  FROM (SELECT YEAR(CURRENT_DATE) AS rok, MONTH(CURRENT_DATE) AS mc
        UNION SELECT YEAR(data_wykonania), MONTH(data_wykonania) FROM akord_drp_ng
        UNION SELECT rok, mc FROM pr_agregator) m
    LEFT JOIN pr_agregator a ON a.rok = m.rok AND a.mc = m.mc;

-- The least that an hour of the company's own people costs: the month's minimum, shared by its working hours. Feasts
-- and free days are left out. Named by one number, as by two the server would reckon it anew for each row that asks.
CREATE OR REPLACE VIEW v_pr_least_rate AS
  SELECT 100 * d.rok + d.mc AS RokMc,
         CAST(d.stawka_min /
              NULLIF(8 * SUM(IF(k.data IS NULL OR k.swieto = 0 AND k.RodzSwieta = 2, WEEKDAY(d.day) < 5,
                                k.roboczy = 1)), 0)
                           AS decimal(18,6)) AS Stawka
  FROM (SELECT a.rok, a.mc, a.stawka_min, CAST(CONCAT(a.rok, '-', a.mc, '-1') AS date) + INTERVAL s.seq DAY AS day
        FROM pr_agregator a JOIN seq_0_to_30 s) d
    LEFT JOIN kalendarz k ON k.data = d.day
  WHERE MONTH(d.day) = d.mc GROUP BY d.rok, d.mc;

-- What the brigades have reported, a row for each worker, in minutes. Overtime is paid at 150 and 200 %; Stawka is the
-- rate of an hour, for the company's own at least the month's minimum. The cost is SUM(Platne * Stawka) / 60. The order
-- is charged StawkaZlecenia for it: its own rate, and that of the workers when it has none. Once a month is counted,
-- nobody's rise changes its cost.
CREATE OR REPLACE VIEW v_pr_reported AS
  SELECT P.GUID, N.podzlecGUID AS PodzlecGUID, IFNULL(v.GUID_Wydzialu, N.GUID_division) AS divGUID,
         N.GUID_workgroup AS workgroupGUID,
         P.GUID_pracownika AS PracGUID, N.rodzaj, N.data_wykonania AS Dzien,
         P.godz + P.GodzNocne + P.godz150 + P.godz200 AS Minuty,
         P.godz150 + P.godz200 AS Nadliczbowe, P.GodzNocne AS Nocne,
         P.godz + P.GodzNocne + 1.5 * P.godz150 + 2 * P.godz200 AS Platne,
         1.5 * P.godz150 + 2 * P.godz200 AS PlatneNadliczbowe,
         IFNULL(P.stawka, GREATEST(IFNULL(S.stawka_h, 0), IF(N.rodzaj IN (5, 6), 0, IFNULL(M.Stawka, 0)))) AS Stawka,
         COALESCE(NULLIF(Z.stawka_godz, 0), P.stawka,
                  GREATEST(IFNULL(S.stawka_h, 0), IF(N.rodzaj IN (5, 6), 0, IFNULL(M.Stawka, 0)))) AS StawkaZlecenia
  FROM akord_drp_ng N JOIN akord_drp_po P ON P.GUID_ng = N.GUID
    LEFT JOIN zlec Z ON Z.GUID = NULLIF(N.podzlecGUID, '')
    LEFT JOIN osoby S ON S.GUID = P.GUID_pracownika
    LEFT JOIN v_pr_division v ON v.GUID = N.GUID_division
    LEFT JOIN v_pr_least_rate M ON M.RokMc = EXTRACT(YEAR_MONTH FROM N.data_wykonania);
