-- The technical hours of a sub-order, with its deviations and the logged changes of pools, are those on its cards and
-- those without one.
WITH work AS (
  SELECT idnNG, SUM(ilosc) AS hours, SUM(IF(IsFree, ilosc, 0)) AS free FROM v_pr_operations GROUP BY idnNG),
cards AS (
  SELECT C.case_guid, C.Duration AS pool, (SELECT SUM(time_duration) FROM crm_log
                                           WHERE commissionguid = C.GUID) AS changed
  FROM v_pr_work_cards C WHERE C.deleted = 0
  UNION ALL SELECT PodzlecGUID, TimeCaps, (SELECT SUM(TimeCaps) FROM pr_krpo_r WHERE krpoGUID = P.GUID) FROM pr_krpo P
  WHERE `Status` < 4)
SELECT w.idnNG, w.hours, w.free, k.pool, k.changed
FROM work w LEFT JOIN (SELECT case_guid, SUM(pool) AS pool, IFNULL(SUM(changed), 0) AS changed FROM cards
                       GROUP BY case_guid) k ON k.case_guid = w.idnNG
WHERE w.hours + IFNULL(k.changed, 0) <> w.free + IFNULL(k.pool, 0);

-- The card that it stands on is there: a live one of its sub-order and its work centre.
SELECT o.GUID FROM v_pr_operations o LEFT JOIN v_pr_work_cards C ON C.GUID = o.Commision_GUID AND C.deleted = 0
WHERE o.Commision_GUID <> '' AND NOT ((C.case_guid, C.areaGUID) <=> (o.idnNG, o.areaGUID));

-- The pool of a live work card is the hours of its operations and the changes logged since; its hours done are those of
-- its log.
SELECT C.GUID, C.nrwewn, C.Duration, C.Work_Duration FROM v_pr_work_cards C
  LEFT JOIN (SELECT Commision_GUID, SUM(ilosc) AS hours FROM v_pr_operations
             GROUP BY Commision_GUID) o ON o.Commision_GUID = C.GUID
  LEFT JOIN (SELECT commissionguid, SUM(time_duration) AS pool, SUM(Time_Sheet) AS done FROM crm_log
             GROUP BY commissionguid) L
    ON L.commissionguid = C.GUID
WHERE C.deleted = 0
  AND (C.Duration <> IFNULL(o.hours, 0) + IFNULL(L.pool, 0) OR C.Work_Duration <> IFNULL(L.done, 0));

-- A live work card is done when, and only when, it is finished; its pieces lie between 0 and the planned ones.
SELECT GUID, nrwewn, Progress, `Status` FROM v_pr_work_cards
WHERE deleted = 0
  AND ((Progress = 100) <> (`Status` = 3) OR Progress NOT BETWEEN 0 AND 100 OR Work_Duration < 0
       OR pr_ilosc_work NOT BETWEEN 0 AND pr_ilosc);

-- The department of a work card has its share in the sub-order.
SELECT C.GUID, C.nrwewn FROM v_pr_work_cards C JOIN v_pr_centre a ON a.GUID = C.areaGUID
  LEFT JOIN crm_div_links l ON l.commisionGUID = C.case_guid AND l.divGUID = a.divGUID
WHERE C.deleted = 0 AND l.divGUID IS NULL;

-- A deviation card hangs below its sub-order's whole object.
SELECT t.GUID, t.nr_zmiany FROM pr_tob t LEFT JOIN pr_tob m ON m.GUID = t.ParentGUID AND m.Case_GUID = t.Case_GUID
  AND m.Def_Obj = 8
WHERE t.Def_Obj = -4 AND m.GUID IS NULL;

-- The duration of a task-card event follows its start and end.
SELECT idn FROM pr_k_zad_time_events WHERE duration_sec <> IFNULL(TIMESTAMPDIFF(SECOND, StartTime, EndTime), 0)
  OR duration_sec < 0;
