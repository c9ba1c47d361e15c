-- Each piece received from a production order typed by hand had taken a reservation off that nobody had made.
UPDATE TowrPo s LEFT JOIN (SELECT v.idntowr, v.magazyn, SUM(v.zarezerwowano) AS reserved FROM v_zmpo_stan v JOIN zmng n ON n.GUID = v.idnNG
                              WHERE n.deleted = 0 GROUP BY v.idntowr, v.magazyn) o
    ON o.idntowr = s.idntowr AND o.magazyn = s.magazyn
  SET s.zarezerwowano = IFNULL(o.reserved, 0) WHERE s.zarezerwowano <> IFNULL(o.reserved, 0);
