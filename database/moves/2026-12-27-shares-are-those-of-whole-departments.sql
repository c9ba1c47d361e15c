-- A bay had a share of its own in a sub-order. Now its department has one, open as long as any of them was; what is handed on goes
-- from department to department too.
INSERT INTO crm_div_links (commisionGUID, divGUID, `Status`, Date_close)
  SELECT l.commisionGUID, d.GUID_Wydzialu, MIN(l.`Status`), IF(MIN(l.`Status`) = 0, NULL, MAX(l.Date_close))
  FROM crm_div_links l JOIN v_pr_division d ON d.GUID = l.divGUID
  WHERE d.GUID_Wydzialu IN (SELECT GUID_Wydzialu FROM v_pr_division WHERE GUID <> GUID_Wydzialu)
  GROUP BY l.commisionGUID, d.GUID_Wydzialu
ON DUPLICATE KEY UPDATE `Status` = VALUES(`Status`), Date_close = VALUES(Date_close);
DELETE l FROM crm_div_links l JOIN v_pr_division d ON d.GUID = l.divGUID WHERE d.GUID <> d.GUID_Wydzialu;

UPDATE pr_przesuniecie_mw w LEFT JOIN v_pr_division f ON f.GUID = w.DivisionGUIDFrom LEFT JOIN v_pr_division t ON t.GUID = w.DivisionGUIDTo
  SET w.DivisionGUIDFrom = IFNULL(f.GUID_Wydzialu, w.DivisionGUIDFrom), w.DivisionGUIDTo = IFNULL(t.GUID_Wydzialu, w.DivisionGUIDTo)
  WHERE (f.GUID <> f.GUID_Wydzialu OR t.GUID <> t.GUID_Wydzialu) AND NOT f.GUID_Wydzialu <=> t.GUID_Wydzialu;
