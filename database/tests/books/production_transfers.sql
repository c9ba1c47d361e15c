-- Out of no department go more pieces of an object than there are, and none that came back goes uncounted.
SELECT t.GUID, t.Symbol, w.divGUID FROM v_pr_made w JOIN pr_tob t ON t.GUID = w.tobGUID
GROUP BY t.GUID, w.divGUID HAVING SUM(w.ilosc) NOT BETWEEN 0 AND MIN(t.Ilosc_Seria);

-- No more pieces of an object are in parcels than there are.
SELECT t.GUID, t.Symbol FROM pr_kolie_po p JOIN pr_tob t ON t.GUID = p.TobGUID
GROUP BY t.GUID HAVING SUM(p.Ile_Tob) > MIN(t.Ilosc_Seria) OR MIN(p.Ile_Tob) < 0;

-- What a transfer hands over its receiver can settle; what rode on a shipment is settled.
SELECT w.GUID FROM v_pr_moved w LEFT JOIN v_pr_received z ON z.GUID = w.GUID AND z.Commision_GUID = w.GUID_Ng
WHERE w.PodRodzaj <> 9
  AND IF(w.GUID_WZ = '', NOT (z.ilosc <=> w.ilosc AND z.zrealizowano <= w.ilosc), z.GUID IS NOT NULL);

-- A transfer has the pieces of its lines.
SELECT C.GUID FROM v_crm_live C LEFT JOIN pr_przesuniecie_mw w ON w.GUID_Ng = C.GUID
WHERE C.Rodzaj = 14 AND C.PodRodzaj IN (4, 8) GROUP BY C.GUID HAVING MIN(C.pr_ilosc) <> IFNULL(SUM(w.ilosc), 0);

-- Pieces and nominal mass of a parcel are those of what it holds.
SELECT k.GUID, k.Nr_kolii FROM pr_kolie_ng k LEFT JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID
GROUP BY k.GUID HAVING MIN(k.Ilosc) <> IFNULL(SUM(p.Ile_Tob), 0)
  OR MIN(k.masa_nominalna) <> IFNULL(SUM(p.masa_nominalna), 0);

-- Nothing lies in a parcel that is gone.
SELECT GUID FROM pr_kolie_po WHERE GUID_Ng NOT IN (SELECT GUID FROM pr_kolie_ng);

-- A parcel rides on a shipment of its own order.
SELECT k.GUID, k.Nr_kolii FROM pr_kolie_ng k LEFT JOIN v_crm_shipments S ON S.GUID = k.GUID_WZ
  AND S.template_osoba = '' AND S.deleted = 0
WHERE k.GUID_WZ <> '' AND NOT S.case_guid <=> k.case_GUID;

-- A shipment weighs, in tonnes, what its parcels do.
SELECT S.GUID, S.nrwewn FROM v_crm_shipments S LEFT JOIN pr_kolie_ng k ON k.GUID_WZ = S.GUID
WHERE S.template_osoba = '' AND S.deleted = 0 GROUP BY S.GUID
  HAVING MIN(S.pr_ilosc) <> ROUND(IFNULL(SUM(k.masa_realna), 0) / 1000, 6);

-- With a shipment the finished goods' store gives out what its parcels hold, once; and nothing that never came in.
SELECT shipment, object FROM (
  SELECT k.GUID_WZ AS shipment, p.TobGUID AS object, p.Ile_Tob AS pieces FROM pr_kolie_ng k
    JOIN pr_kolie_po p ON p.GUID_Ng = k.GUID
  WHERE k.GUID_WZ <> '' AND p.TobGUID <> ''
  UNION ALL
  SELECT GUID_WZ, tobGUID, -ilosc FROM v_pr_moved WHERE GUID_WZ <> '' AND DivisionGUIDFrom = 'MWG') given
GROUP BY shipment, object HAVING SUM(pieces) <> 0
UNION ALL
SELECT '', tobGUID FROM v_pr_moved
GROUP BY tobGUID HAVING SUM(IF(DivisionGUIDFrom = 'MWG', ilosc, 0)) > SUM(IF(DivisionGUIDTo = 'MWG', ilosc, 0));
