-- After its closing day a department books nothing on a sub-order, but what a deviation asks for, and for those who may
-- settle closed cards.
SELECT w.KartaGUID, l.divGUID, w.Dzien FROM crm_div_links l
  JOIN v_pr_booked_work w ON w.PodzlecGUID = l.commisionGUID AND w.Dzien > l.Date_close
    AND (w.Godziny <> 0 OR w.Sztuk <> 0)
    AND NOT w.IsOBUN
  JOIN v_pr_centre a ON a.GUID = w.AreaGUID AND a.divGUID = l.divGUID
WHERE l.`Status` > 0 AND w.OsobaGUID NOT IN (
  SELECT GUID FROM osoby WHERE administrator = 1
  UNION ALL SELECT g.osobaGUID FROM grupy_osob g
    JOIN uprawnienia u ON u.osobaguid = g.grupaGUID AND u.miejsce = 'PrzetwarzanieZamkKart' AND u.poziom > 0);

-- Whoever has a card of a sub-order has a share in it, open or closed.
SELECT c.GUID, c.divGUID FROM (
  SELECT C.GUID, C.case_guid, a.divGUID FROM v_pr_work_cards C JOIN v_pr_centre a ON a.GUID = C.areaGUID
  WHERE C.deleted = 0
  UNION ALL SELECT K.GUID, K.PodZlecGUID, a.divGUID FROM pr_krng K JOIN v_pr_centre a ON a.GUID = K.AreaGUID) c
  LEFT JOIN crm_div_links l ON l.commisionGUID = c.case_guid AND l.divGUID = c.divGUID
WHERE c.divGUID <> '' AND l.divGUID IS NULL;

-- Shares and transfers are those of whole departments, not of their bays.
SELECT l.commisionGUID, l.divGUID FROM crm_div_links l
  JOIN v_pr_division d ON d.GUID = l.divGUID AND d.GUID_Wydzialu <> d.GUID
UNION ALL SELECT w.GUID, d.GUID FROM v_pr_moved w
  JOIN v_pr_division d ON d.GUID IN (w.DivisionGUIDFrom, w.DivisionGUIDTo) AND d.GUID_Wydzialu <> d.GUID;
