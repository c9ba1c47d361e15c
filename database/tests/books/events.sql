-- No event is its own ancestor.
SELECT C.GUID, C.Temat FROM crm_commisions C
WHERE FIND_IN_SET(C.GUID, crm_GetAncestors(C.ParentGUID))
   OR EXISTS (SELECT 1 FROM crm_commision_link L
              WHERE L.Link_From = C.GUID AND L.Link_Typ = 1 AND FIND_IN_SET(C.GUID, crm_GetAncestors(L.Link_To)));

-- A parent exists, and so do both ends of a link.
SELECT GUID FROM v_crm_live WHERE ParentGUID <> '' AND ParentGUID NOT IN (SELECT GUID FROM crm_commisions)
UNION ALL
SELECT Link_From FROM crm_commision_link
WHERE Link_From NOT IN (SELECT GUID FROM crm_commisions) OR Link_To NOT IN (SELECT GUID FROM crm_commisions);

-- A parent's dates, hours, progress, cost and sales are those of its live children; an event without any has its own.
SELECT C.GUID, C.Temat FROM v_crm_live C
  LEFT JOIN (SELECT ParentGUID, MIN(AGG_StartTime) AS begins, MAX(AGG_EndTime) AS finishes, SUM(AGG_Duration) AS hours,
                    SUM(AGG_Progress * AGG_Duration) AS done, SUM(koszt_calkowity) AS cost,
                    SUM(sprzedaz_calkowita) AS sold
             FROM v_crm_live GROUP BY ParentGUID) K ON K.ParentGUID = C.GUID
WHERE NOT (C.AGG_StartTime <=> IFNULL(K.begins, C.StartTime) AND C.AGG_EndTime <=> IFNULL(K.finishes, C.EndTime))
   OR C.AGG_Duration <> C.Duration + IFNULL(K.hours, 0)
   OR C.koszt_calkowity <> C.Koszt + C.koszt_wlasny + IFNULL(K.cost, 0)
     OR C.sprzedaz_calkowita <> C.sprzedaz + IFNULL(K.sold, 0)
   OR C.kwota_zysk <> IF(C.Rodzaj = 11 AND C.PodRodzaj = 1, C.Kwota, C.sprzedaz_calkowita) - C.koszt_calkowity
   OR ABS(C.AGG_Progress - CASE WHEN K.hours <> 0 THEN K.done / K.hours
                                WHEN C.`Status` IN (3, 4, 8, 11) THEN 100 ELSE C.Progress END) > 0.0001;

-- Persons, log entries and budgets belong to an event that exists.
SELECT commisionGUID FROM crm_usr_links WHERE typ <> 1001 AND commisionGUID NOT IN (SELECT GUID FROM crm_commisions)
UNION ALL
SELECT commissionguid FROM crm_log WHERE commissionguid NOT IN (SELECT GUID FROM crm_commisions)
UNION ALL
SELECT idnoper FROM oppo_budzet WHERE idnoper NOT IN (SELECT GUID FROM crm_commisions);

-- A contract or an order is called by the same number and subject in its event and in zlec.
SELECT C.GUID, C.nrwewn, z.nr_zlecenia, C.Temat FROM v_crm_cost_orders C JOIN zlec z ON z.GUID = C.GUID
WHERE C.template_osoba = '' AND C.deleted = 0
  AND (C.nrwewn <> z.nr_zlecenia OR C.Temat <> LEFT(IF(C.Rodzaj = 0, IFNULL(z.uwagi, ''), z.opis), 255));

-- An offer is worth its goods, unless its order document has been saved since anybody looked at events.
SELECT C.GUID, C.Kwota, z.netto FROM v_crm_live C JOIN zmng z ON z.GUID = C.GUID AND z.deleted = 0
WHERE C.Rodzaj = 11 AND C.PodRodzaj = 1 AND C.Kwota <> z.netto AND C.GUID NOT IN (SELECT GUID FROM crm_money_changes);

-- An event's sales are those of the documents that name it.
SELECT C.GUID, C.sprzedaz, k.sold
  FROM (SELECT zlecenieGUID, SUM(sprzedaz) AS sold FROM v_kwoty_zdarzen GROUP BY zlecenieGUID) k
  JOIN crm_commisions C ON C.GUID = k.zlecenieGUID
WHERE C.sprzedaz <> k.sold AND C.GUID NOT IN (SELECT GUID FROM crm_money_changes);

-- A contract or an order costs what the documents that name it say, and the workshop's hours.
SELECT C.GUID, C.nrwewn, C.koszt_wlasny, IFNULL(k.cost, 0) AS documents, r.cost AS reported, b.cost AS booked
FROM crm_commisions C JOIN zlec z ON z.GUID = C.GUID
  LEFT JOIN (SELECT zlecenieGUID, SUM(koszt) AS cost FROM v_kwoty_zdarzen
             GROUP BY zlecenieGUID) k ON k.zlecenieGUID = C.GUID
  LEFT JOIN (SELECT PodzlecGUID, ROUND(SUM(Platne * StawkaZlecenia) / 60, 2) AS cost FROM v_pr_reported
             GROUP BY PodzlecGUID) r
    ON r.PodzlecGUID = C.GUID
  LEFT JOIN (SELECT PodzlecGUID, ROUND(SUM(Wartosc), 2) AS cost FROM v_pr_booked_work
             GROUP BY PodzlecGUID) b ON b.PodzlecGUID = C.GUID
WHERE C.koszt_wlasny <> IFNULL(k.cost, 0) + GREATEST(IFNULL(r.cost, 0), IFNULL(b.cost, 0))
  AND C.GUID NOT IN (SELECT GUID FROM crm_money_changes);
