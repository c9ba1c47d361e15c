-- What a month has summed up are the hours of its reports, as long as these cannot change any more.
SELECT a.rok, a.mc, a.summed, r.reported
FROM (SELECT m.rok, m.mc, IFNULL(SUM(g.godz), 0) AS summed FROM pr_agregator m
        LEFT JOIN pr_agregator_godz g ON g.rok = m.rok AND g.mc = m.mc WHERE m.`status` >= 3 GROUP BY m.rok, m.mc) a
  LEFT JOIN (SELECT YEAR(N.data_wykonania) AS rok, MONTH(N.data_wykonania) AS mc,
                    SUM(P.godz + P.GodzNocne + P.godz150 + P.godz200) / 60 AS reported
             FROM akord_drp_ng N JOIN akord_drp_po P ON P.GUID_ng = N.GUID
             GROUP BY 1, 2) r ON r.rok = a.rok AND r.mc = a.mc
WHERE ABS(a.summed - IFNULL(r.reported, 0)) > 0.001;

-- Reported hours are booked on an order, by somebody who exists.
SELECT N.GUID, N.konto_zlecenia FROM akord_drp_ng N WHERE N.podzlecGUID NOT IN (SELECT GUID FROM zlec);
SELECT P.GUID FROM akord_drp_po P WHERE P.GUID_ng NOT IN (SELECT GUID FROM akord_drp_ng)
  OR P.GUID_pracownika NOT IN (SELECT GUID FROM Pracownicy);

-- A day has 24 hours.
SELECT N.data_wykonania, P.GUID_pracownika FROM akord_drp_ng N JOIN akord_drp_po P ON P.GUID_ng = N.GUID
GROUP BY N.data_wykonania, P.GUID_pracownika
  HAVING SUM(P.godz + P.GodzNocne + P.godz150 + P.godz200) NOT BETWEEN 0 AND 24 * 60;
