-- What a document has settled is the sum of its rows, and never more than its amount.
SELECT n.GUID, n.rodzaj, n.CKwota, n.CRozliczone, n.CKwotaWal, n.CRozliczoneWal, r.kwota, r.kwotawal
FROM opng n
  LEFT JOIN (SELECT idnoper, SUM(kwota) AS kwota, SUM(kwotawal) AS kwotawal FROM rozrach GROUP BY idnoper) r
    ON r.idnoper = n.GUID
WHERE NOT (n.rozrachunek = 1 AND n.kurs_rozliczen = 0 AND n.CKwotaWal = 0)
  AND (n.CRozliczone <> IFNULL(r.kwota, 0) OR n.CRozliczoneWal <> IFNULL(r.kwotawal, 0)
       OR n.CRozliczone NOT BETWEEN LEAST(0, IF(n.CWN, n.CKwota, -n.CKwota)) AND GREATEST(0,
         IF(n.CWN, n.CKwota, -n.CKwota)));

-- A document says whether anything of it is open.
SELECT GUID, rodzaj, nierozliczony, CPozostalo, CRozliczone FROM v_rozrachunki
WHERE deleted = 0 AND nierozliczony <> IF(CPozostalo = 0, 0, IF(CRozliczone = 0, 2, 1));

-- Both documents of a settlement hold the same amount of one currency, on opposite sides, and one who buys or pays on
-- both.
SELECT idnoper, idnoper2, SUM(kwotawal) FROM rozrach
GROUP BY LEAST(idnoper, idnoper2), GREATEST(idnoper, idnoper2)
HAVING SUM(kwotawal) <> 0 OR COUNT(DISTINCT idnoper) <> 2;
SELECT r.idn FROM rozrach r LEFT JOIN opng a ON a.GUID = r.idnoper LEFT JOIN opng b ON b.GUID = r.idnoper2
WHERE NOT IFNULL((r.platnikGUID = a.platnikGUID
                  OR _Settles_With(a.platnikGUID, a.KontrGUID, b.platnikGUID, b.KontrGUID))
                 AND (a.Waluta_rozliczen, a.deleted, b.deleted) = (b.Waluta_rozliczen, 0, 0), FALSE);
