-- After its closing day a department books nothing on a sub-order, but for those who may settle closed cards.
SELECT w.KartaGUID, l.divGUID, w.Dzien FROM crm_div_links l
  JOIN v_pr_booked_work w ON w.PodzlecGUID = l.commisionGUID AND w.Dzien > l.Date_close
  JOIN erp_area_nodes a ON a.GUID = w.AreaGUID AND a.Dzial = l.divGUID
WHERE l.`Status` > 0 AND w.OsobaGUID NOT IN (
  SELECT GUID FROM osoby WHERE administrator = 1
  UNION ALL SELECT g.osobaGUID FROM grupy_osob g
    JOIN uprawnienia u ON u.osobaguid = g.grupaGUID AND u.miejsce = 'PrzetwarzanieZamkKart' AND u.poziom > 0);

-- Whoever has a card of a sub-order has a share in it, open or closed.
SELECT c.GUID, c.Dzial FROM (
  SELECT C.GUID, C.case_guid, a.Dzial FROM crm_commisions C JOIN erp_area_nodes a ON a.GUID = C.areaGUID
  WHERE C.Rodzaj = 14 AND C.PodRodzaj IN (6, 7) AND C.deleted = 0
  UNION ALL SELECT K.GUID, K.PodZlecGUID, a.Dzial FROM pr_krng K JOIN erp_area_nodes a ON a.GUID = K.AreaGUID) c
  LEFT JOIN crm_div_links l ON l.commisionGUID = c.case_guid AND l.divGUID = c.Dzial
WHERE c.Dzial <> '' AND l.divGUID IS NULL;
