-- What is realised on an order is the positions of its documents. Standing positions are never done.
SELECT z.GUID, z.zrealizowano, IFNULL(p.ilosc, 0) AS documents
FROM zmpo z
  JOIN zmng n ON n.GUID = z.idnNG AND n.rodzaj IN (27, 28, 52, 73, 74, 91) AND n.wersja = z.wersja
  LEFT JOIN (SELECT p.GUIDzm, SUM(ABS(p.ilosc)) AS ilosc
             FROM oppo p LEFT JOIN opng o ON o.GUID = p.idnoper
             WHERE p.GUIDzm <> '' AND p.Tymczasowa = 0 AND IFNULL(o.deleted, 0) = 0 GROUP BY p.GUIDzm) p ON p.GUIDzm = z.GUID
WHERE z.TobGUID = '' AND z.zrealizowano <> IF(z.permanentne = 1, 0, IFNULL(p.ilosc, 0));

-- A document realises positions that are there.
SELECT p.GUID, p.GUIDzm FROM oppo p LEFT JOIN zmpo z ON z.GUID = p.GUIDzm WHERE p.GUIDzm <> '' AND z.idn IS NULL;
